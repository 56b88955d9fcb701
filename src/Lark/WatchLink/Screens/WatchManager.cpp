/*
 * Links the events of the phone app to those of a watch. Sign-ins, synced games and leaving a game
 * are sent to the watch as they occur; what the watch sends comes in through OnWatchEvent, which
 * hands it on by name. A changed game from the watch makes the phone refresh its own game and, if
 * score entry is open on a played hole, move on. A counter that OnWatchGameChanged and
 * OnGameSyncedToServer share keeps that refresh from being sent back to the watch.
 */
#include "Lark/WatchLink/Screens/WatchManager.h"

#include "Core/EnumNames.h"
#include "Core/Format.h"
#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Device/WatchService.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Play/Screens/Entry/GameEnterScoreView.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/WatchLink/Model/WatchPayloads.h"

#include <algorithm>

namespace Lark::WatchLink {

namespace Events = WatchServiceEvents;
namespace GameManager = GameSession::GameManager;

namespace {

// Both ids must match, as a tournament has several rounds under one event id.
bool IsChangedEventSameAsCurrentGame(GameChangedEvent const& event)
{
    return GameManager::Current()->Id() == event.EventId && GameManager::CurrentRoundId() == event.RoundId;
}

// Null while another screen is shown. It is asked for afresh at each use, since the view may be
// gone after a wait.
Play::GameEnterScoreView* OpenScoreEntry()
{
    return dynamic_cast<Play::GameEnterScoreView*>(Shell::RouteViewController::CurrentView());
}

// A text without its quotation marks; anything else as JSON.
std::string ToText(JsonValue const& value)
{
    auto const json = Json::Write(value);
    // Reading the text back also undoes its escapes, which cutting off the marks would not. The
    // text "par" becomes par, and the number 4 stays 4.
    return json.starts_with('"') ? Json::Read<std::string>(json).Value() : json;
}

}

WatchManager::WatchManager(Analytics::AnalyticsService& analytics, Device::IWatchService& watchService,
    Api::ISession& session, std::string mixpanelToken)
    : _analytics(analytics), _watchService(watchService), _session(session), _mixpanelToken(std::move(mixpanelToken))
{
    // The handlers hold `this`. As the last member, _subscriptions is destroyed before the other
    // members that the handlers use.
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const& data) {
        if (data.IsValid())
            SendSession(data);
    });
    _subscriptions += watchService.OnWatchEvent.Add(std::bind_front(&WatchManager::OnWatchEvent, this));
    _subscriptions +=
        GameManager::OnGameSyncedToServer().Add(std::bind_front(&WatchManager::OnGameSyncedToServer, this));
    _subscriptions += GameManager::OnExitGame().Add([this] { _watchService.SendEvent(Events::GameExit, ""); });
    // Comes after the subscriptions, so that an event raised during the start isn't missed.
    watchService.Initialize();
}

// ---- To the watch

void WatchManager::SendSession(Api::SessionData const& data)
{
    SessionDataForWatch const payload{data, EnumText(Api::APIRequest::GetServer()), _mixpanelToken};
    _watchService.SendEvent(Events::Session, Json::Write(payload));
}

void WatchManager::OnGameSyncedToServer(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group)
{
    // The refresh in OnWatchGameChanged may itself lead here. Sending then would tell the watch of
    // its own change, which it could answer in turn.
    if (_unhandledWatchGameChangedCount > 0) {
        return Log::Info(Format::Text("WatchManager::OnGameSyncedToServer: Unhandled game changed event count: {0}",
            _unhandledWatchGameChangedCount));
    }
    // A game or round whose id is below 1 isn't reported.
    if (!game || !round || game->Id() < 1 || round->Id() < 1)
        return;
    // One of three signs is enough: the game is completed, the round is, or the group is closed.
    // So a player whose own group has finished gets true while others still play.
    bool const isCompleted = game->IsCompleted || round->IsCompleted.value_or(false)
        || (group && group->Status == Game::RoundGroupStatus::Closed);
    _watchService.SendEvent(Events::GameChanged,
        Json::Write(GameChangedEvent{game->Id(), round->Id(), group ? group->Id() : 0, isCompleted}));
}

// ---- From the watch

void WatchManager::OnWatchEvent(std::string const& eventName, std::string const& eventPayload)
{
    if (eventName == Events::Session || eventName == Events::RefreshSession) {
        Log::Info("WatchManager::OnWatchEvent: " + eventName); // The payload may hold the old token.
        SendSession(_session.Data());
    } else if (eventName == Events::Analytics) {
        OnWatchAnalytics(eventPayload);
    } else if (eventName == Events::GameChanged) {
        // Nobody awaits this task, so it takes the payload by value: the caller's string may be
        // gone when it resumes.
        TaskUtils::Forget(OnWatchGameChanged(eventPayload));
    } else if (eventName == Events::Initialized) {
        _analytics.Log("WatchInitialized", {{"result", eventPayload}});
    } else if (eventName == Events::WatchSessionActivated) {
        OnWatchSessionActivated(eventPayload);
    } else {
        Log::Warning("WatchManager::OnWatchEvent: Unknown event received: " + eventName);
    }
}

void WatchManager::OnWatchAnalytics(std::string const& eventPayload)
{
    Log::Info("WatchManager::OnWatchEvent:Analytics: " + eventPayload);
    auto const event = Json::Read<WatchAnalyticsEvent>(eventPayload);
    if (event.HasError()) {
        Log::Warning("WatchManager::OnWatchEvent:Analytics: Failed to parse event: " + eventPayload);
        return _analytics.Log(
            "WatchAnalyticsParseError", {{"error", event.Error()->Message}, {"eventPayload", eventPayload}});
    }
    Analytics::AnalyticsService::Properties properties;
    // Values may be of different JSON types, but properties are texts, so each is converted.
    for (auto const& [key, value] : event.Value().EventPayload)
        properties.emplace_back(key, ToText(value));
    _analytics.Log(event.Value().EventName, properties);
}

void WatchManager::OnWatchSessionActivated(std::string const& eventPayload)
{
    // Logged before the payload is parsed, so the activation is counted even if the device info
    // can't be read.
    _analytics.Log("AppleWatchSessionActivated", {{"result", eventPayload}});
    Log::Info("WatchManager::OnWatchEvent:WatchSessionActivated: " + eventPayload);
    auto const info = Json::Read<WatchDeviceInfo>(eventPayload);
    if (info.HasError()) {
        Log::Warning("WatchManager::OnWatchEvent:WatchSessionActivated: Failed to parse event: " + eventPayload);
        // The user's properties keep their former values in this case.
        _analytics.Log("WatchDeviceInfoError", {{"error", info.Error()->Message}});
    } else if (_watchService.IsAppleWatch()) {
        _analytics.SetUserProp("Apple Watch Model", info.Value().WatchModel);
        _analytics.SetUserProp("Apple Watch OS Version", info.Value().OSVersion);
    }
}

// Applies a score entered on the watch: it refreshes the game, waits briefly and then moves score
// entry on. Reports for another game or round are dropped, as are those that arrive while score
// entry isn't open.
Task<> WatchManager::OnWatchGameChanged(std::string eventPayload)
{
    Log::Info("WatchManager::OnWatchGameChanged: Payload: " + eventPayload);
    if (GameManager::Current()->Id() <= 0)
        co_return Log::Info("WatchManager::OnWatchGameChanged: No game loaded, ignoring event");
    if (!OpenScoreEntry())
        co_return Log::Info("WatchManager::OnWatchGameChanged: No enter score view loaded, ignoring event");
    auto const event = Json::Read<GameChangedEvent>(eventPayload);
    if (event.HasError()) {
        Log::Warning("WatchManager::OnWatchGameChanged: Failed to parse event: " + eventPayload);
        co_return _analytics.Log(
            "WatchGameChangedParseError", {{"error", event.Error()->Message}, {"eventPayload", eventPayload}});
    }
    if (!IsChangedEventSameAsCurrentGame(event.Value()))
        co_return;

    // A count and not a flag, because reports can overlap. With two under way it is 2, and when
    // the first is done it is still 1, so nothing is sent until the second is done too.
    ++_unhandledWatchGameChangedCount;
    co_await GameManager::ForceRefreshCurrentGame();
    co_await TaskUtils::SafeDelay(10); // The screen has the new scores by then.
    --_unhandledWatchGameChangedCount;
    // The user may have changed the round or the screen during the waits, so both are checked
    // again. If the current hole has no score yet, the report was about another hole and the
    // screen stays.
    if (IsChangedEventSameAsCurrentGame(event.Value()) && OpenScoreEntry() && HasPlayedCurrentHole())
        OpenScoreEntry()->AdvanceToNextHole(/*stopAtPlayed=*/true);
}

// The golfer, or their team where it plays one ball.
bool WatchManager::HasPlayedCurrentHole() const
{
    auto const& game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    if (!round)
        return false;
    // Where a team plays one ball, scores are kept under the team's id, and a search by the user's
    // id would miss them. A user without a team then counts as not having played.
    auto scorerId = _session.Data().UserId;
    if (Game::GameFormatSettings::IsCombinedTeamGame({round->PrimaryGame()})) {
        auto const team = Game::PlayedGroups::GetTeam(*game, round->Id(), scorerId);
        if (!team)
            return false;
        scorerId = team->Id;
    }
    // An entry for the hole isn't enough, since a cleared score also leaves one; IsPlayed tells
    // them apart.
    return std::ranges::any_of(game->GetHoleScoresByUserId(round->Id(), scorerId),
        [](auto const& score) { return score->HoleNumber == GameManager::CurrentHole() && score->IsPlayed(); });
}

}
