/*
 * Decides whether a round may count for the user's handicap, switches it on or off at the server,
 * and submits it to the federation. The checks go from near to far: the provider, the game format,
 * the course and the tee are judged on the device before the server is asked. Each check gives
 * null for yes, or the error that explains the no. Toggling and sending hold the per-user state
 * across their waits and look at it again before they go on with the game. The current game is
 * reached through callbacks, which must be set before a round is toggled.
 */
#include "Lark/Handicaps/Services/WHSRoundController.h"

#include <algorithm>

#include "Core/ScopeGuard.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"

namespace Lark::Handicaps {

using Game::GameEventType;

namespace {

ErrorPtr VerifyGameFormatEligibleness(Game::EventRound const& round)
{
    using namespace Game::GameFormatSettings;
    // One legal game is enough here: the primary game is tested as a primary one, the secondary
    // game as a secondary one.
    bool const isLegal =
        IsHcpLegal(/*primary=*/true, {round.PrimaryGame()}) || IsHcpLegal(/*primary=*/false, {round.SecondaryGame()});
    // The pair must fit together as well, so a legal primary game beside an incompatible secondary
    // one still gives the error.
    if (isLegal && IsHcpCompatible({round.PrimaryGame(), round.SecondaryGame()}))
        return nullptr;
    return Error::WHSHcpIncompatibleGameFormat();
}

// Courses that nobody has rated have either no values or the par and the standard slope.
bool IsRated(Courses::GameCourse const& course, Gender gender)
{
    constexpr std::size_t HolesOfShortCourse = 9;
    int const par = course.Par();
    bool const isShort = course.Holes.size() <= HolesOfShortCourse;
    // A course of up to 9 holes needs only half the minimum par. After that, one rated tee for
    // this gender is enough for the whole course.
    return par >= (isShort ? HCPConstants::MinimumValidPar / 2 : HCPConstants::MinimumValidPar)
        && std::ranges::any_of(course.Teeboxes, [&](Courses::Teebox const& tee) {
               double const rating = tee.GetRating(gender);
               int const slope = tee.GetSlope(gender);
               bool const isUnknown =
                   rating == HCPConstants::InvalidCrOrSlope || slope == HCPConstants::InvalidCrOrSlope;
               // Both values must be the standard ones to count as unrated. With par 72, a tee
               // with rating 72.0 and the default slope is unrated, while 71.3 with the same slope
               // is rated.
               return !isUnknown && !(rating == par && slope == HCPConstants::DefaultSlope);
           });
}

// 0 for who has no group or no tee.
int64_t TeeboxOf(Game::GameEvent const& game, int64_t roundId, int64_t userId)
{
    auto const group = game.GetGroupByUserId(roundId, userId);
    return group ? group->GetPlayer(userId).TeeboxId : 0;
}

}

WHSRoundController::WHSRoundController(WHSService& service, Settings::AppSettingsService& settings,
    Api::ISession& session, Shell::CurrentUser& currentUser, WHSProviderConfig const& config)
    : _service(service),
      _settings(settings),
      _session(session),
      _currentUser(currentUser),
      _config(config),
      _whsGameAPI(session)
{
}

bool WHSRoundController::IsHCPGamesEnabled() const
{
    auto const type = _service.Manager.ProviderType();
    auto const& key = _config.GetHCPGamesEnabledKey(type);
    // An empty key means that no setting governs this provider, so its games are on. Without a
    // federation the answer is no, whatever the settings say.
    return type != WHSProvider::Lark && (key.empty() || _settings.GetBool(key, true));
}

ErrorPtr WHSRoundController::IsRoundHCPViable(GamePtr const& game, int64_t currentRoundId) const
{
    // The null test has to stay first, because the other conditions read the game.
    if (!game || game->GetGameEventType() == GameEventType::RedsVsBlue
        || game->GetGameEventType() == GameEventType::Organization
        || game->Competition.IsJoined(_session.Data().UserId))
        return Error::InvalidGame();
    auto const round = game->GetRoundById(currentRoundId);
    if (!round)
        return Error::InvalidRound();
    if (round->IsSimulator())
        return Error::NotSupportedInSimulatorRounds();
    if (_service.Manager.ProviderType() == WHSProvider::Lark)
        return Error::WHSInvalidProvider();
    return VerifyGameFormatEligibleness(*round);
}

Task<ErrorPtr> WHSRoundController::IsGameHCPViable(GamePtr game, int64_t currentRoundId, bool ignoreLoginMessage)
{
    if (!game)
        co_return Error::InvalidGame();
    auto const round = game->GetRoundById(currentRoundId);
    if (!round)
        co_return Error::InvalidRound();
    if (!IsHCPGamesEnabled())
        co_return Error::WHSServiceDisabledForNow();
    // A missing login is reported before the format and the course are looked at, and may open the
    // login page on the way.
    if (auto const error = VerifyProvider(ignoreLoginMessage))
        co_return error;
    if (auto const error = VerifyGameFormatEligibleness(*round))
        co_return error;
    if (auto const error = VerifyCourseEligibleness(*game, *round))
        co_return error;
    // The server has the last word, and its error is passed on unchanged. It is asked only about
    // rounds that passed everything above.
    auto const error = co_await _whsGameAPI.IsRoundHCPValid(currentRoundId, _service.Manager.ProviderType());
    if (!error)
        _service.Analytics.Log("RoundAvailableCheckResult");
    co_return error;
}

ErrorPtr WHSRoundController::VerifyProvider(bool ignoreLoginMessage)
{
    if (_service.Manager.IsLoggedIn())
        return nullptr;
    // Nothing here waits for the login. The error is returned even when the page opens, so the
    // caller has to ask again afterwards. If the login is switched off, the overlay is requested
    // instead.
    if (!ignoreLoginMessage)
        _service.OpenProviderLogin(WHSService::RoutingIdentifierScoreEntry, OnHcpOverlayRequested);
    return Error::WHSInvalidSession();
}

ErrorPtr WHSRoundController::VerifyCourseEligibleness(Game::GameEvent const& game, Game::EventRound const& round) const
{
    auto const course = game.GetCourseById(round.CourseId());
    if (!course || course->Id == 0)
        return Error::WHSInvalidCourse();
    auto const teeboxId = TeeboxOf(game, round.Id(), _session.Data().UserId);
    if (teeboxId == 0)
        return Error::WHSInvalidTeebox();
    auto const user = _currentUser.User();
    if (!user)
        return Error::UnknownAccount();
    // Unlike elsewhere, the men's values are for men only.
    auto const gender = user->Gender == Gender::male ? Gender::male : Gender::female;
    // This passes if some tee of the course is rated. The player's own tee may be another one,
    // which is why it is checked separately below.
    if (!IsRated(*course, gender))
        return Error::InvalidCourse();
    return course->GetTeeboxById(teeboxId).IsValid(gender) ? nullptr : Error::WHSInvalidTeebox();
}

bool WHSRoundController::IsValidTeebox(GamePtr const& game, int64_t roundId, int64_t userId, int64_t currentRoundId)
{
    // The gender is that of the player in the game, whereas VerifyCourseEligibleness takes it from
    // the user's profile.
    auto const player = game ? game->GetPlayer(userId) : nullptr;
    return player
        && WHSGameUtils::IsValidTeeboxForHCPRound(
            game, userId, player->Gender, roundId, TeeboxOf(*game, roundId, userId), currentRoundId);
}

Task<ErrorPtr> WHSRoundController::ToggleHandicapRound(GamePtr game, bool enabled, int64_t currentRoundId)
{
    if (!game)
        co_return Error::InvalidGame();
    // Asking for the status that the round already has is a success and sends nothing.
    if (_service.GameUtils.IsOwnHCPRound(game, currentRoundId) == enabled)
        co_return nullptr;
    if (IsMarkingRound())
        co_return Error::UnknownError();
    if (!IsValidTeebox(game, currentRoundId, _session.Data().UserId, currentRoundId))
        co_return Error::WHSInvalidTeebox();

    // The state is held in a local so that the flag is cleared on the same object on which it was
    // set, even if Reset comes during a wait.
    auto const state = _state.Hold();
    Shell::LoadingIndicator::Scope const loading;
    state->IsMarkingRound = true;
    // Covers each co_return below. Locals are destroyed in reverse order, so the flag is cleared
    // while the state is still held.
    ScopeGuard const done(this, [&] { state->IsMarkingRound = false; });

    auto const request = enabled ? _whsGameAPI.ToggleHCPRoundOn(currentRoundId, _service.Manager.ProviderType())
                                 : _whsGameAPI.ToggleHCPRoundOff(currentRoundId);
    auto const error = co_await request;
    // Without a network, a round is switched off too: the server hears of it with the game.
    bool const isKept = error && !enabled && Api::Connection::StatusOf(*error) == 0;
    // Switching off without a network goes on to the edit, while switching on without one ends
    // here with the error. If only the state has changed, the error is null: the server has
    // accepted the toggle, and the game is left untouched.
    if ((error && !isKept) || !state.IsCurrent())
        co_return error;
    // The edit is handed over instead of made here, so that it is skipped when the game is no
    // longer open. It refers to locals of this coroutine, so it must run before the awaited task
    // ends.
    bool const isOpen = co_await OnForceIndependentSync(game, [&] {
        if (enabled)
            _service.Analytics.Log("HcpRoundStarted");
        SetOwnStatus(*game, currentRoundId, enabled);
    });
    // A switch-off that was kept without a network counts as a success once the edit is made,
    // although the error is still set.
    co_return isOpen ? nullptr : error; // A game that was left meanwhile gets the status from the server.
}

void WHSRoundController::SetOwnStatus(Game::GameEvent& game, int64_t roundId, bool enabled) const
{
    auto const userId = _session.Data().UserId;
    auto const group = game.GetGroupByUserId(roundId, userId);
    if (!group)
        return;
    std::optional<double> hcp;
    // The test is for the presence of a value, so an index of 0.0 is taken too. When switching
    // off, the handicap stays empty.
    if (auto const official = _service.Manager.HcpFloat(); official && enabled)
        hcp = Handicap(*official, /*isPlayingHcp=*/false).ToDecimal();
    game.UpdateGroupPlayer(game.GetPlayer(userId), group->Id(), hcp,
        enabled ? WHSRoundStatus::TOGGLED_ON : WHSRoundStatus::NONE, /*teeboxId=*/0);
}

// The marker is taken by value because it is needed again after the waits.
Task<ErrorPtr> WHSRoundController::SendRound(std::string marker, int64_t userId, int64_t currentRoundId, bool force)
{
    auto const state = _state.Hold();
    auto const error =
        co_await _whsGameAPI.SubmitHCPRound(currentRoundId, userId, marker, force, _service.Manager.ProviderType());
    if (!error) {
        Happenings::Report(Happening::Round);
        _service.Analytics.Log("WHSScoreCardSubmit");
        co_return nullptr;
    }
    // With force, a conflict goes back to the caller like other errors, without a refresh or a
    // sheet.
    if (force || !IsTeeTimeConflict(error))
        co_return error;
    // The federation's card may be this very one, sent by another phone, or with an answer that got lost.
    auto const game = co_await OnRefreshRequested(currentRoundId);
    if (!state.IsCurrent() || !game)
        co_return error;
    // The refreshed game shows the round as returned, so the conflict is no failure for the user.
    if (WHSGameUtils::GetStatusInRound(game, userId, currentRoundId) == WHSRoundStatus::RETURNED)
        co_return nullptr;
    // The sheet does not replace the result: the caller still receives the conflict as an error.
    if (OnHcpSendingFailed)
        OnHcpSendingFailed(marker);
    co_return error;
}

// The error must not be null, as it is dereferenced at once. SendRound calls this only after the
// success case has returned.
bool WHSRoundController::IsTeeTimeConflict(ErrorPtr const& error)
{
    return error->CompareTo(Error::WHSConflictingTeeTimes()) || error->CompareTo(Error::WHSConflictingTeeTimesLegacy());
}

void WHSRoundController::Reset()
{
    _service.Log("HCPRoundManager::Reset");
    _state.Reset();
}

}
