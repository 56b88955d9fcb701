/*
 * Ties the handicap parts to the current provider: it opens the right login or information page
 * and decides whether a finished round may still be sent. The provider is asked for anew in each
 * call, so a change of federation takes effect at once. A login's route and its settings key come
 * from one table, which both the check and the navigation use.
 */
#include "Lark/Handicaps/Services/WHSService.h"

#include <algorithm>

#include "Core/Log.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"

namespace Lark::Handicaps {

using Shell::Router;

namespace {

struct LoginScreen {
    WHSProvider Provider;
    char const* Route;
    char const* EnabledKey;
};

// The other providers log in from the information page.
constexpr LoginScreen LoginScreens[] = {
    {WHSProvider::RFEG, "/provider/rfeg/login", "IsRFEGEnabled"},
    {WHSProvider::GSI, "/provider/gsi/login", "IsGSIEnabled"},
    {WHSProvider::DGU, "/provider/dgu/login", "IsDGUEnabled_2"},
};

LoginScreen const* FindLoginScreen(WHSProvider provider)
{
    auto const found = std::ranges::find(LoginScreens, provider, &LoginScreen::Provider);
    return found == std::end(LoginScreens) ? nullptr : found;
}

}

// Manager and Rounds receive this service while it is still being built. Analytics takes Manager,
// so Manager must stay declared before it. Rounds gets the member _config, since the parameter has
// been moved from by then.
WHSService::WHSService(Settings::AppSettingsService& settings, Api::ISession& session, Shell::CurrentUser& currentUser,
    Lark::Analytics::AnalyticsService& analytics, WHSProviderConfig config, bool logsEnabled)
    : _settings(settings),
      _currentUser(currentUser),
      _config(std::move(config)),
      _logsEnabled(logsEnabled),
      Manager(*this, session, currentUser),
      Analytics(Manager, analytics),
      Rounds(*this, settings, session, currentUser, _config),
      GameUtils(session)
{
}

bool WHSService::IsLoginEnabled() const
{
    auto const screen = FindLoginScreen(Manager.ProviderType());
    // A provider without a login screen of its own has no switch and counts as enabled.
    return !screen || _settings.GetBool(screen->EnabledKey);
}

void WHSService::OpenProvider(std::string const& fromView) const
{
    auto const screen = FindLoginScreen(Manager.ProviderType());
    std::string route = screen ? screen->Route : "/whs/info";
    // From "enterscore", DGU gives "/provider/dgu/login/from/enterscore", and a provider outside
    // the table "/whs/info/from/enterscore".
    if (!fromView.empty())
        route += "/from/" + fromView;
    Router::Next(route);
}

void WHSService::OpenHistory() const { Router::Next("/whs/history"); }

void WHSService::OpenProviderLogin(std::string const& fromView, std::function<void()> const& onRouteNotFound) const
{
    if (IsLoginEnabled())
        OpenProvider(fromView);
    else if (onRouteNotFound)
        onRouteNotFound();
}

bool WHSService::IsGameEligibleForHCPRound(
    WHSGameUtils::GamePtr const& game, int64_t roundId, int64_t currentRoundId) const
{
    auto const user = _currentUser.User();
    if (!AllowClientHCPRounds() || !game || !user || !game->GetGroupByUserId(roundId, user->UserId))
        return false;
    auto const status = WHSGameUtils::GetStatusInRound(game, user->UserId, roundId);
    // IsRoundHCPViable gives null for yes, hence the negation. The status is read for roundId, the
    // viability for currentRoundId.
    return (status == WHSRoundStatus::NONE || status == WHSRoundStatus::MARKED)
        && !Rounds.IsRoundHCPViable(game, currentRoundId);
}

void WHSService::Log(std::string_view message) const
{
    if (_logsEnabled)
        Lark::Log::Info(message);
}

}
