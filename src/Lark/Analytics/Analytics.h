#pragma once

#include <string_view>

#include "Lark/Analytics/AnalyticsService.h"

// Logs analytics events from screens:
//
//     Analytics::Log("SelectCourse", {{"hcp_class", band}});
//
// Does nothing if the service isn't registered, as in tests.
namespace Lark::Analytics {

void Log(std::string_view category, AnalyticsService::Properties const& properties = {});
// Does nothing for a null error.
void LogError(ErrorPtr const& error, AnalyticsService::Properties const& properties = {});

}
