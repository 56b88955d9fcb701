#pragma once

#include <string_view>

#include "Lark/Shell/AnalyticsService.h"

// What happens on a screen:
//
//     Shell::Analytics::Log("SelectCourse", {{"hcp_class", band}});
//
// Nothing happens without the service, as in tests.
namespace Lark::Shell::Analytics {

void Log(std::string_view category, AnalyticsService::Properties const& properties = {});
void LogError(ErrorPtr const& error, AnalyticsService::Properties const& properties = {}); // Of none nothing.

}
