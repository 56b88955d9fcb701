/*
 * Reports what happens to games as analytics events. The Track functions and their like choose a
 * message and a few pairs of their own; the Log and Error overloads fill in the current game or a
 * null round where none is given, and Describe adds the properties of both before the event goes
 * to the analytics service. Super games take a path of their own, with properties for their child
 * games. The start of a game is also reported to AdjustManager and, if present, Firebase, once the
 * attribution data has been awaited.
 */
#include "Lark/GameSession/Services/GameAnalytics.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Analytics/FirebaseAnalyticsService.h"
#include "Lark/GameSession/Services/GameManager.h"

namespace Lark::GameSession {

using namespace Game;

namespace {

// Whoever knows a game's code may see it, or write into it.
std::string WithoutCode(std::string const& id, GameIdType type) { return type == GameIdType::Code ? "****" : id; }

using Properties = GameAnalytics::Properties;

// Adds at the end without looking for equal keys, so a key may occur twice, the caller's pair
// first. The two lists must be different objects, since inserting a vector's own range into it is
// undefined.
void Append(Properties& properties, Properties const& more)
{
    properties.insert(properties.end(), more.begin(), more.end());
}

// The empty game, with id 0, stands for no game. It becomes null here so that GetGameAnalytics
// reports hasActiveGame as false instead of describing an empty game. Negative ids, of games not
// yet created on the server, count as games.
GameEventPtr CurrentGameOrNull()
{
    auto const& game = GameManager::Current();
    return game->Id() != 0 ? game : nullptr;
}

// Shared by games and super games. The round count is passed in because a game counts its rounds
// and a super game its children.
Properties GetEventAnalytics(EventBase const& event, size_t roundCount)
{
    auto const type = event.GetGameEventType();
    return {{"gameName", event.Name()}, {"gameId", event.Id()}, {"roundCount", roundCount},
        {"organizerId", event.CreatorId}, {"description", event.Description()},
        {"hasConversation", !event.Conversation.IsNull()}, {"isPrivate", event.IsPrivate()},
        {"eventPlayersCount", event.GetPlayers().size()}, {"isUserTournament", type == GameEventType::UserTournament},
        {"isRvB", type == GameEventType::RedsVsBlue}};
}

Properties GetGameAnalytics(GameEventPtr const& game)
{
    // The key hasActiveGame is sent only with false; when there is a game, its own properties show
    // it.
    if (!game)
        return {{"hasActiveGame", false}};
    auto properties = GetEventAnalytics(*game, game->Rounds.size());
    properties.emplace_back("teamsCount", game->GetTeams().size());
    properties.emplace_back("groupsCount", game->Groups.size());
    return properties;
}

// Number of the round within its tournament. A null game is treated as a single one and gives 1.
int GetRoundNumber(GameEventPtr const& game, EventRoundPtr const& round)
{
    switch (game ? game->GetGameEventType() : GameEventType::Single) {
    case GameEventType::Organization:
    case GameEventType::UserTournament:
        return game->GetRoundOrder(round);
    case GameEventType::RedsVsBlue:
        // Taken from the game's first round, whichever round was passed: if that has Order 3, the
        // result is 3. Without rounds it is 0.
        return game->Rounds.empty() ? 0 : game->Rounds.front()->Order;
    default:
        return 1;
    }
}

// Works without a game too, but the course and the players are looked up through it, so those
// values are then empty strings. An empty roundPlayersCount therefore means unknown, not zero.
Properties GetRoundAnalytics(GameEventPtr const& game, EventRoundPtr const& round)
{
    if (!round)
        return {{"hasActiveRound", false}};
    auto const course = game ? game->GetCourseByRoundId(round->Id()) : nullptr;
    auto const contests = round->PlayedContests();
    return {{"roundId", round->Id()}, {"holesType", round->HolesType()},
        {"primaryGame", round->PrimaryConfig.GetRawFormatName()},
        {"sideGame", round->SecondaryConfig.GetRawFormatName()},
        {"contest_ClosestToPin", !contests.ClosestToPin.empty()},
        {"contest_LongestDrive", !contests.LongestDrive.empty()},
        {"contest_StraightestDrive", !contests.StraightestDrive.empty()},
        {"courseId", course ? std::to_string(course->Id) : ""}, {"courseName", course ? course->Name : ""},
        {"clubName", course ? course->ClubName : ""},
        {"roundPlayersCount", game ? std::to_string(game->GetPlayersByRoundId(round->Id()).size()) : ""},
        {"roundNumber", GetRoundNumber(game, round)}, {"isSimulator", round->IsSimulator()}};
}

// Describes a child by its first round only. The prefix keeps the children apart in one flat list:
// Order 2 gives "round_2_PrimaryGame", "round_2_CourseName" and so on. Children with the same
// Order would share their keys.
Properties GetChildEventAnalytics(RelatedGame const& child)
{
    if (child.Id == 0 || child.Rounds.empty())
        return {};
    auto const& round = child.Rounds.front();
    auto const prefix = "round_" + std::to_string(round.Order);
    return {{prefix + "_PrimaryGame", round.GetRawFormatName(/*isPrimary=*/true)},
        {prefix + "_SideGame", round.GetRawFormatName(/*isPrimary=*/false)},
        {prefix + "_CourseName", round.Course.Name}, {prefix + "_CourseCountry", round.Course.Country}};
}

Properties GetSuperGameAnalytics(SuperGameEventPtr const& superGame)
{
    if (!superGame)
        return {{"hasActiveSuperGame", false}};
    // Counts all children, including those for which GetChildEventAnalytics returns nothing
    // because they have no id or no rounds.
    auto properties = GetEventAnalytics(*superGame, superGame->Children.size());
    for (auto const& child : superGame->Children)
        Append(properties, GetChildEventAnalytics(child));
    return properties;
}

// Puts the caller's pairs first, then the game, then the round. Both pointers may be null, and
// isGameRelated is added even then.
Properties Describe(Properties pairs, GameEventPtr const& game, EventRoundPtr const& round)
{
    Append(pairs, GetGameAnalytics(game));
    Append(pairs, GetRoundAnalytics(game, round));
    pairs.emplace_back("isGameRelated", "true");
    return pairs;
}

}

// The services are held by reference and must outlive this object. Firebase may be null and is
// tested before use.
GameAnalytics::GameAnalytics(Analytics::AnalyticsService& analytics, Analytics::AdjustManager& adjustManager,
    Analytics::FirebaseAnalyticsService* firebaseAnalytics)
    : _analytics(analytics), _adjustManager(adjustManager), _firebaseAnalytics(firebaseAnalytics)
{
}

// Describes whichever game is current at the time of the call, with no round, so hasActiveRound is
// reported as false.
void GameAnalytics::Log(std::string_view msg, Properties pairs) { Log(CurrentGameOrNull(), msg, std::move(pairs)); }

void GameAnalytics::Log(GamePtr const& game, std::string_view msg, Properties pairs)
{
    Log(game, nullptr, msg, std::move(pairs));
}

void GameAnalytics::Log(GamePtr const& game, RoundPtr const& round, std::string_view msg, Properties pairs)
{
    _analytics.Log(msg, Describe(std::move(pairs), game, round));
}

// Doesn't pass through Describe, which knows only games and rounds, and so has to add
// isGameRelated itself.
void GameAnalytics::Log(SuperGameEventPtr const& superGame, std::string_view msg, Properties pairs)
{
    Append(pairs, GetSuperGameAnalytics(superGame));
    pairs.emplace_back("isGameRelated", "true");
    _analytics.Log(msg, pairs);
}

void GameAnalytics::Error(ErrorPtr const& err, Properties pairs) { Error(CurrentGameOrNull(), err, std::move(pairs)); }

void GameAnalytics::Error(GamePtr const& game, ErrorPtr const& err, Properties pairs)
{
    Error(game, nullptr, err, std::move(pairs));
}

// Describes the game and round exactly as Log does, but sends an error instead of a message.
void GameAnalytics::Error(GamePtr const& game, RoundPtr const& round, ErrorPtr const& err, Properties pairs)
{
    _analytics.LogError(err, Describe(std::move(pairs), game, round));
}

// Takes the pointers by value because the coroutine outlives the caller's references while it
// waits. Unlike GameStarted, this event doesn't depend on any score.
Task<> GameAnalytics::LogStartGame(GamePtr game, RoundPtr round)
{
    auto const attribution = co_await _adjustManager.GetAttributionAnalytics();
    Log(game, round, "StartGame", attribution);
}

// Reports the start of a round at its first score. Call it before the score is added to
// PlayedHoles, or it would find that very score and report nothing. With scores of round 7
// present, another for round 7 is skipped, while the first for round 8 is reported.
void GameAnalytics::TrySendGameStartAnalytics(GamePtr const& game, HoleScorePtr const& holeScore)
{
    if (!game || !holeScore)
        return;
    auto const isOfRound = [&](HoleScorePtr const& score) { return score->RoundId == holeScore->RoundId; };
    if (std::ranges::any_of(game->PlayedHoles, isOfRound))
        return;
    // A score whose round isn't in the game reports nothing. The caller doesn't wait for the task,
    // which still uses this object's members after its await, so this object must live until then.
    if (auto const round = game->GetRoundById(holeScore->RoundId))
        TaskUtils::Forget(LogGameStarted(game, round));
}

// The event is described only after the attribution has arrived, so it shows the game as it is by
// then.
Task<> GameAnalytics::LogGameStarted(GamePtr game, RoundPtr round)
{
    auto const attribution = co_await _adjustManager.GetAttributionAnalytics();
    Log(game, round, "GameStarted", attribution);
    _adjustManager.LogGameStart();
    if (_firebaseAnalytics)
        _firebaseAnalytics->LogGameStart();
}

void GameAnalytics::TrackScoreEntryOpen(GamePtr const& game, RoundPtr const& round)
{
    Log(game, round, "GameScoreEntryView");
}

// The event's name carries the choice; there is no separate property for it.
void GameAnalytics::TrackGpsUsage(bool useGps) { Log(useGps ? "HasUsedGPS" : "HasDisabledGPS"); }

void GameAnalytics::TrackHideResultsUsage(bool isHidden) { Log("HideResultsToggle", {{"Enabled", isHidden}}); }

void GameAnalytics::TrackShareScorecard(GamePtr const& game, RoundPtr const& round)
{
    Log(game, round, "ShareScorecard");
}

void GameAnalytics::TrackJoinGame(GamePtr const& game, RoundPtr const& round) { Log(game, round, "JoinGame"); }

void GameAnalytics::TrackUserTournamentCreate() { Log("UserTournamentCreate"); }

void GameAnalytics::TrackUserTournamentCreated(GamePtr const& game)
{
    // A tournament as a whole has no single round, so its template is described in that place. A
    // null game is allowed and gives a null round.
    Log(game, game ? game->RoundTemplate : nullptr, "UserTournamentCreated");
}

void GameAnalytics::TrackUserTournament(GamePtr const& game)
{
    Log(game, game ? game->RoundTemplate : nullptr, "UserTournamentSeen");
}

void GameAnalytics::TrackUserTournamentRoundView(
    GamePtr const& game, RoundPtr const& round, std::string_view roundStatus)
{
    Log(game, round, "UserTournamentRoundSeen", {{"roundStatus", roundStatus}});
}

void GameAnalytics::TrackUserTournamentRoundAdd(GamePtr const& game, RoundPtr const& round)
{
    Log(game, round, "UserTournamentRoundAdded");
}

// States the kind itself, since the game described along with it is the current one or none. If
// there is a current game, both keys occur a second time with that game's values.
void GameAnalytics::TrackRvBCreate() { Log("RvBCreate", {{"isUserTournament", "false"}, {"isRvB", "true"}}); }

void GameAnalytics::TrackRvBTournamentCreated(SuperGameEventPtr const& superGame) { Log(superGame, "RvBCreated"); }

void GameAnalytics::TrackRvBTournament(SuperGameEventPtr const& superGame) { Log(superGame, "RvBSeen"); }

void GameAnalytics::TrackRvBTournamentEventAdd(GamePtr const& game, RoundPtr const& round)
{
    Log(game, round, "RvBTournamentEventAdded");
}

void GameAnalytics::TrackRvBTournamentRoundView(
    GamePtr const& game, RoundPtr const& round, std::string_view roundStatus)
{
    Log(game, round, "RvBRoundSeen", {{"roundStatus", roundStatus}});
}

void GameAnalytics::SetGame(GamePtr const& game, RoundPtr const& round, RoundGroupPtr const& group)
{
    // Without a group the key is still sent, with an empty value.
    Log(game, round, "SetGame", {{"groupId", group ? std::to_string(group->Id()) : ""}});
}

void GameAnalytics::LoadGame(GamePtr const& game, std::optional<int64_t> roundId, bool spectate, bool autoRoute)
{
    // The round is known only by its id here, so it goes out as a pair of its own, while
    // hasActiveRound is false.
    Log(game, "LoadGame", {{"roundId", roundId}, {"spectate", spectate}, {"autoRoute", autoRoute}});
}

void GameAnalytics::LoadById(std::string const& id, GameIdType type, bool spectate, bool autoRoute)
{
    // The id is masked if it is a join code. The game described is the one current at the call,
    // not the one the id refers to.
    Log("LoadById", {{"id", WithoutCode(id, type)}, {"type", type}, {"spectate", spectate}, {"autoRoute", autoRoute}});
}

void GameAnalytics::OpenGame(std::string const& id, GameIdType type, bool spectate)
{
    Log("OpenGame", {{"id", WithoutCode(id, type)}, {"type", type}, {"spectate", spectate}});
}

// The game is passed in, so the event doesn't depend on whether it is still the current one.
void GameAnalytics::ExitGame(GamePtr const& game, bool endGame, bool autoRoute, bool forceRefreshTheGame)
{
    Log(game, "ExitGame",
        {{"endGame", endGame}, {"autoRoute", autoRoute}, {"forceRefreshTheGame", forceRefreshTheGame}});
}

// Accepts null as success and logs nothing then, so a load result can be passed on untested. It
// goes through Log, as an event with the error's parts as properties, not through Error.
void GameAnalytics::GameEngineLoadError(ErrorPtr const& err)
{
    if (!err)
        return;
    Log("GameEngineLoadError",
        {{"errorMessage", err->Message}, {"errorCode", err->Code}, {"errorSubCode", err->SubCode},
            {"errorStatusCode", err->StatusCode}});
}

}
