/*
 * Keeps one WHSSession for the federation of the user's country and brings its handicap into the
 * user's profile. A refreshed user can switch the provider, and a changed account list gives the
 * session its account and reloads its data. The handicap then goes from UpdateHandicap through
 * HcpFloat to SaveHcp. ChangeProvider resets the shared state, by which work that is still waiting
 * can tell that its provider is gone.
 */
#include "Lark/Handicaps/Services/WHSProviderManager.h"

#include "Core/MathUtils.h"
#include "Core/ScopeGuard.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Lark/Handicaps/Services/OwnHandicap.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/CurrentUser.h"

namespace Lark::Handicaps {

using WHSProviderExtensions::ToServerString;

namespace {

// The error must not be null.
void Report(std::string const& operation, ErrorPtr const& error)
{
    error->DebugLog("WHSProviderManager::" + operation + ": ");
    Analytics::LogError(error);
}

}

WHSProviderManager::WHSProviderManager(WHSService& service, Api::ISession& session, Shell::CurrentUser& currentUser)
    : _service(service), _currentUser(currentUser), _api(session)
{
    // The user may not be loaded yet; then nothing happens until OnRefresh brings one.
    InitProviderByUserCountry(currentUser.User());
    _subscriptions +=
        currentUser.OnRefresh.Add([this](Api::UserObjectPtr const& user) { InitProviderByUserCountry(user); });
    _subscriptions += ProviderAPI::OnProvidersChanged().Add([this] { OnProviderSync(); });
}

void WHSProviderManager::OnUserGone()
{
    // Cleared before the switch, so that listeners to OnProviderChange don't find the former
    // user's error.
    _lastError = nullptr;
    ChangeProvider(WHSProvider::Lark);
}

std::vector<WHSRound> const& WHSProviderManager::RoundHistory() const
{
    // The result is a reference, so the empty list has to outlive the call. A reference to a
    // session's history doesn't outlive that session.
    static std::vector<WHSRound> const none;
    return _current && _current->History ? *_current->History : none;
}

std::string WHSProviderManager::Hcp() const { return HandicapData().value_or(WHSHandicapData()).CurrentHcp(); }

std::optional<float> WHSProviderManager::HcpFloat() const
{
    if (!_current || !_current->HasHandicapValue())
        return std::nullopt;
    return _current->Handicap->CurrentHcpAsFloat();
}

std::optional<float> WHSProviderManager::SeasonLowest() const
{
    auto const data = HandicapData();
    // The lowest handicap counts only with a full record of rounds; with fewer the result is
    // empty.
    return data && RoundHistory().size() >= HandicapHistory::FullRecord ? data->HcpLowest : std::nullopt;
}

void WHSProviderManager::ChangeProvider(WHSProvider provider)
{
    // A refreshed user from the same federation's country keeps the session and its loaded data.
    if (provider == ProviderType())
        return;
    _state.Reset(); // A sync with the former provider mustn't hold up the first with this one.
    _current = nullptr;
    if (provider != WHSProvider::Lark) {
        // The account can come from the stored list, so a known link works before the server has
        // answered.
        _current = std::make_unique<WHSSession>(_api, provider, ProviderAPI::GetLinkedProvider(provider),
            WHSSession::Callbacks{
                .OnLoggedIn = [this] { OnLoggedIn(); },
                .OnDataChanged = [this] { OnProviderDataChanged(); },
                .OnAllDataLoaded = [this] { OnProviderAllDataLoaded(); },
            });
    }
    // Raised last, so that listeners already see the new session, or none for Lark.
    OnProviderChange();
}

// Takes the operation as a member pointer, so the check for a missing session is made in one
// place.
Task<ErrorPtr> WHSProviderManager::WithSession(Task<ErrorPtr> (WHSSession::*operation)())
{
    return _current ? (*_current.*operation)() : Task<ErrorPtr>::FromValue(Error::WHSInvalidSession());
}

// The token is held by reference and must live until the login is done. Success needs both the
// link and the first loading of the data, so an error can also come back after the account has
// been linked.
Task<ErrorPtr> WHSProviderManager::Login(IProviderAuthToken const& token, bool forceOverride)
{
    if (!_current)
        co_return Error::WHSInvalidProvider();
    _lastError = co_await _current->Login(token, forceOverride);
    if (_lastError)
        co_return _lastError;
    if (!IsLoggedIn())
        co_return Error::WHSInvalidSession();
    _lastError = co_await UpdateAllData();
    co_return _lastError;
}

Task<ErrorPtr> WHSProviderManager::Logout()
{
    if (IsLoggedIn()) {
        auto const state = _state.Hold();
        auto const error = co_await ProviderAPI::Unlink(ToServerString(ProviderType()));
        // After a switch the error belongs to the former provider. It is returned, but neither
        // _lastError nor the listeners of the new one are touched.
        if (!state.IsCurrent())
            co_return error;
        if (error)
            co_return _lastError = error;
    }
    // Also reached without a login: nothing is unlinked then, but OnLoggedOut is still raised.
    _lastError = nullptr;
    OnLoggedOut();
    co_return nullptr;
}

Task<ErrorPtr> WHSProviderManager::CheckIfUserAvailable(std::string userID)
{
    // This also rules out a missing session, since ChangeProvider creates one for every provider
    // but Lark.
    if (ProviderType() != WHSProvider::RFEG)
        co_return Error::WHSInvalidProvider();
    _lastError = co_await _current->CheckIfUserAvailable(userID);
    co_return _lastError;
}

Task<> WHSProviderManager::InitProviderByUserCountry(Api::UserObjectPtr user)
{
    if (!user)
        co_return;
    ChangeProvider(WHSProviderExtensions::FromCountry(user->CountryId));
    // Held only after ChangeProvider, which resets the state at a switch. Held earlier, it would
    // be out of date at once and the error would be dropped.
    auto const state = _state.Hold();
    auto const error = co_await TrySyncHcpWithProvider();
    if (!error || !state.IsCurrent())
        co_return;
    _lastError = error;
    Report("InitProviderByUserCountry", error);
    bool const isInBrowser = ProviderType() == WHSProvider::DGU || ProviderType() == WHSProvider::GSI;
    // Only an expired token at DGU or GSI ends the link. Other errors are reported and leave the
    // user logged in.
    if (!isInBrowser || !error->CompareTo(Error::WHSExpiredToken(), true, /*compareStatusCode=*/true))
        co_return;
    OnTokenExpiredLogout();
    auto const logoutError = co_await Logout();
    Analytics::LogError(logoutError);
}

Task<> WHSProviderManager::OnProviderSync()
{
    auto const log = [this](std::string const& text) { _service.Log("WHSProviderManager::OnProviderSync: " + text); };
    log(ToServerString(ProviderType()));
    if (!_current)
        co_return log("Invalid provider.");
    // The account may be gone from the list, so the session has to take over the result before
    // IsLoggedIn is asked.
    _current->SetAccount(ProviderAPI::GetLinkedProvider(_current->Type));
    if (!IsLoggedIn())
        co_return log("Not logged in.");
    _lastError = co_await UpdateAllData();
    if (_lastError)
        Report("OnProviderSync", _lastError);
    else
        log("Success");
}

Task<ErrorPtr> WHSProviderManager::TrySyncHcpWithProvider()
{
    auto const state = _state.Hold();
    // A second call during a sync returns without an error and leaves the work to the first.
    if (!IsLoggedIn() || state->IsSyncingHcp)
        co_return nullptr;
    state->IsSyncingHcp = true;
    // Clears the flag on every way out. It captures the held state, so a sync that outlives its
    // provider can't clear the flag of the next one.
    ScopeGuard const done(this, [state] { state->IsSyncingHcp = false; });

    _lastError = co_await UpdateHandicap();
    auto const newHcp = HcpFloat();
    if (_lastError || !newHcp)
        co_return _lastError;
    // The handicap can arrive before the profile, which SaveHcp needs. The loop tries again after
    // a second until there is a user, and gives up when the provider changes or the login ends.
    while (!_currentUser.User()) {
        (void)co_await _currentUser.Refresh();
        if (!_currentUser.User())
            co_await TaskUtils::SafeDelay(TimeSpan::FromSeconds(1));
        if (!state.IsCurrent() || !IsLoggedIn())
            co_return nullptr;
    }
    co_return co_await SaveHcp(*newHcp);
}

Task<ErrorPtr> WHSProviderManager::SaveHcp(float newHcp)
{
    auto const state = _state.Hold();
    // Read before saving, which overwrites it. With 12.4 in the profile and 11.9 from the
    // federation, the callback gets 12.4 and 11.9. If the two are nearly equal, nothing is sent
    // and the callback isn't called.
    float const oldHcp = _currentUser.User()->Hcp;
    if (MathUtils::Approximately(oldHcp, newHcp))
        co_return nullptr;
    auto const error = co_await SaveOwnHandicap(_currentUser, newHcp);
    if (!error && state.IsCurrent() && OnHcpSyncCompleted)
        OnHcpSyncCompleted(oldHcp, newHcp);
    co_return error;
}

}
