#pragma once

#include <string>
#include <string_view>

#include "Core/Result.h"
#include "Lark/Base/Services.h"
#include "Lark/Handicaps/Model/AuthTokens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"

namespace Lark::Handicaps {

// What the handicap screens share.

WHSService& Whs();
std::string FederationName(); // Of the user's federation; empty without one.
bool HasActiveProvider(); // The user has a federation, and the settings don't switch it off.

inline constexpr Shell::LoadingIndicator::Options BlockingWait{.ForceShow = true, .PreventInput = true};

// Over the whole screen.
template<typename T>
T* OpenOverlay(std::string_view path)
{
    return Shell::AppCanvas::Instance()->OpenResourceToView<T>(path, /*ignoreStatusBarAndSafeArea=*/true);
}

// Login of the manager, for the screens. What an earlier try has linked counts too: its answer may have got lost.
Task<ErrorPtr> LinkAccount(IProviderAuthToken const& token, bool forceOverride);

void ShowInfo(std::string_view titleTerm, std::string_view textTerm);

// These do nothing without an error. `source` names the class and the method.
void ReportError(ErrorPtr const& error, std::string const& source); // To the log and to analytics.
void ShowError(ErrorPtr const& error, std::string const& source); // In a popup too.
void ShowError(
    Shell::ViewBase const& view, ErrorPtr const& error, std::string const& source); // While the view is open.

// An origin names the screen where linking began (WHSService::RoutingIdentifier...). It may be empty.
std::string WithOrigin(std::string const& route, std::string const& origin);
std::string GetReturnRoute(std::string const& origin); // Once the account is linked.

}
