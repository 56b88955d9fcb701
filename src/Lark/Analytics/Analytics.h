#pragma once

#include <string_view>

#include "Lark/Analytics/AnalyticsService.h"

// What happens on a screen:
//
//     Analytics::Log("SelectCourse", {{"hcp_class", band}});
//
// Nothing happens without the service, as in tests.
namespace Lark::Analytics {

void Log(std::string_view category, AnalyticsService::Properties const& properties = {});
void LogError(ErrorPtr const& error, AnalyticsService::Properties const& properties = {}); // Of none nothing.

}
