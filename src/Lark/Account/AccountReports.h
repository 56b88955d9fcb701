#pragma once

#include <string_view>

#include "Core/Error.h"
#include "Lark/Shell/AnalyticsService.h"

// What the screens of an account tell analytics and the user about themselves. Without the service nothing happens.
namespace Lark::Account {

void LogEvent(std::string_view name, Shell::AnalyticsService::Properties const& properties = {});
// The action names the screen or the button.
void LogError(ErrorPtr const& error, std::string_view action = {});

// True when the error says that there is no connection. Then the user has been told.
bool TryShowNoConnection(ErrorPtr const& error);

}
