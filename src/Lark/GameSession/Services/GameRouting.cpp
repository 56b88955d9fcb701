#include "Lark/GameSession/Services/GameRouting.h"

#include <algorithm>

#include <fmt/format.h>

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::GameSession {

using namespace Game;
using Shell::Router;

namespace {

int64_t OrCurrent(int64_t roundId) { return roundId != 0 ? roundId : GameManager::CurrentRoundId(); }

bool IsGroupClosed(GameEvent const& game, int64_t roundId, int64_t userId)
{
    auto const group = game.GetGroupByUserId(roundId, userId);
    return group && group->Status == RoundGroupStatus::Closed;
}

bool HasFinished(GameEvent const& game, EventRound const& round, int64_t userId)
{
    return game.IsCompleted || round.IsCompleted.value_or(false) || IsGroupClosed(game, round.Id(), userId);
}

bool HasOpened(GameEvent const& game, int64_t roundId)
{
    auto const course = game.GetCourseByRoundId(roundId);
    return GameTimeUtils::IsRoundOpen(game.StartTime(), course ? course->ClubTimezone : Timezone());
}

Task<Result<GameEventPtr>> LoadBehindIndicator(int64_t gameId, int64_t userId)
{
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    LoadOptions const options{.PlayerId = userId};
    co_return co_await GameManager::LoadById(std::to_string(gameId), GameIdType::Event, options);
}

}

void GameRouting::RouteToEnterScore(int64_t roundId)
{
    Router::Next(fmt::format("/enterscore/{}", OrCurrent(roundId)));
}

void GameRouting::RouteToLeaderboards(int64_t roundId, int64_t playerId)
{
    if (playerId < 1)
        Router::Next(fmt::format("/leaderboards/{}", OrCurrent(roundId)));
    else
        Router::Next(fmt::format("/leaderboards/{}/{}", OrCurrent(roundId), playerId));
}

void GameRouting::RouteToRoundSummaryView(int64_t roundId, int64_t userId)
{
    Router::Next(fmt::format("/roundsummaryview/{}/{}", roundId, userId));
}

void GameRouting::RouteToGroupSelection() { Router::Next("/groupselection/join"); }

void GameRouting::RouteToMultiroundLandingPage() { Router::Next("/multiround/landingpage"); }

void GameRouting::RouteToMultiroundGroupsList() { Router::Next("/multiround/groupslist"); }

void GameRouting::RouteToMultiroundRoundSelect(int64_t roundId)
{
    Router::Next(fmt::format("/multiround/selectround/{}", OrCurrent(roundId)));
}

void GameRouting::RouteToMultiroundRoundManagement(int64_t roundId)
{
    Router::Next(fmt::format("/multiround/roundmanagement/{}", OrCurrent(roundId)));
}

void GameRouting::RouteToMultiroundGroupSelect(int64_t roundId)
{
    Router::Next(fmt::format("/multiround/selectgroup/{}", OrCurrent(roundId)));
}

void GameRouting::RouteToRvBLandingPage(int64_t superGameId)
{
    Router::Next(fmt::format("/rvb/landingpage/{}", superGameId));
}

void GameRouting::RouteToRvBRound(int64_t gameId) { Router::Next(fmt::format("/rvb/round/{}", gameId)); }

void GameRouting::RouteToRvBRoundSelect(int64_t superGameId)
{
    Router::Next(fmt::format("/rvb/selectround/{}", superGameId));
}

void GameRouting::RouteToRvBGroupSelect(int64_t roundId)
{
    Router::Next(fmt::format("/rvb/selectgroup/{}", OrCurrent(roundId)));
}

Task<ErrorPtr> GameRouting::OpenRound(Results::LegacyRoundPtr legacyRound, int64_t userId, std::string source)
{
    if (!legacyRound)
        co_return Error::InvalidRound();
    if (legacyRound->RoundId == 0 && legacyRound->TournamentType == "rvb") { // The event itself, without a round.
        RouteToRvBLandingPage(legacyRound->EventId);
        co_return nullptr;
    }
    auto const loaded = co_await LoadBehindIndicator(legacyRound->EventId, userId);
    if (loaded.HasError()) {
        _analytics.Log("OpenPlayedGame_Failed", {{"CurrentView", source}, {"Error", loaded.Error()->ToString()}});
        co_return loaded.Error();
    }
    _analytics.Log("OpenPlayedGame", {{"CurrentView", source}, {"IsOrganizer", legacyRound->CreatorId == Me()}});
    co_return TryOpenRound(loaded.Value(), legacyRound->RoundId, userId);
}

ErrorPtr GameRouting::TryOpenRound(GameEventPtr const& game, int64_t roundId, int64_t userId)
{
    if (!game)
        return Error::InvalidGame();
    auto const round = game->GetRoundById(roundId);
    if (!round)
        return roundId == 0 ? TryOpenUserTournament() : Error::InvalidRound();

    auto const type = game->GetGameEventType();
    bool const isOwn = userId == Me();
    if (type == GameEventType::Organization) {
        // In a friend's list, a game that both are still to play opens as in the own one.
        bool const isShared =
            game->HasPlayer(Me()) && !HasFinished(*game, *round, userId) && !HasFinished(*game, *round, Me());
        if (isOwn || isShared)
            return TryOpenOwnBusinessTournamentGame(*game, *round, Me());
        GameManager::UpdateSpectateState(/*forceSpectate=*/true);
    }

    bool const isAdmin = game->IsCreator(Me()) || GamePermissions::IsAllowedToEditAppTournament(game);
    bool const hasCardToSend =
        isOwn && Handicaps::WHSGameUtils::IsPlayingHCPRound(game, userId, GameManager::CurrentRoundId());
    bool const isFinished = (game->IsCompleted || IsGroupClosed(*game, roundId, userId)) && !hasCardToSend;
    if (isFinished && type == GameEventType::UserTournament) {
        OpenCompletedUserTournament(*game, roundId, userId, isAdmin);
    } else if (isFinished) {
        RouteToRoundSummaryView(roundId, userId);
    } else if (!isAdmin && !game->HasPlayer(Me())) {
        bool const playsOn = game->HasPlayerInRound(Me(), roundId); // Whoever has left the event can finish the round.
        GameManager::UpdateSpectateState(/*forceSpectate=*/!playsOn);
        if (playsOn)
            RouteToEnterScore(roundId);
        else
            RouteToLeaderboards(roundId);
    } else if (type == GameEventType::RedsVsBlue && isAdmin) {
        RouteToRvBLandingPage(game->Parent.Id);
    } else if (type == GameEventType::RedsVsBlue) {
        RouteToRvBRound(game->Id());
    } else if (type == GameEventType::Organization && game->IsMultiround) {
        RouteToMultiroundRoundSelect(roundId);
    } else {
        bool const plays = isOwn || (type != GameEventType::Organization && game->HasPlayer(Me()));
        bool const isOpen = plays || (isAdmin && HasOpened(*game, roundId));
        GameManager::TryRouteUser(game, std::to_string(roundId), GameIdType::Round, /*spectate=*/!isOpen);
    }
    return nullptr;
}

ErrorPtr GameRouting::TryOpenOwnBusinessTournamentGame(GameEvent const& game, EventRound const& round, int64_t userId)
{
    if (HasFinished(game, round, userId))
        RouteToRoundSummaryView(round.Id(), userId);
    else if (game.IsMultiround)
        RouteToMultiroundRoundSelect(round.Id());
    else
        return Error::TallisGameNotOpen();
    return nullptr;
}

void GameRouting::OpenCompletedUserTournament(GameEvent const& game, int64_t roundId, int64_t userId, bool isAdmin)
{
    auto const hasPlayers = [](auto const& group) { return !group->GetPlayers().empty(); };
    auto const hasGroups = [](auto const& team) { return !team->TeamGroups.empty(); };
    bool const isSetUp =
        std::ranges::any_of(game.GetGroups(roundId), hasPlayers) && std::ranges::any_of(game.GetTeams(), hasGroups);
    if (isAdmin && !isSetUp)
        RouteToMultiroundLandingPage();
    else
        RouteToRoundSummaryView(roundId, userId);
}

ErrorPtr GameRouting::TryOpenUserTournament()
{
    auto const& game = *GameManager::Current();
    if (game.GetGameEventType() == GameEventType::RedsVsBlue)
        RouteToRvBLandingPage(game.Parent.Id != 0 ? game.Parent.Id : game.Id());
    else if (game.GetGameEventType() == GameEventType::UserTournament)
        RouteToMultiroundLandingPage();
    else
        return Error::InvalidGame();
    return nullptr;
}

Task<ErrorPtr> GameRouting::JoinWithCode(std::string code)
{
    auto const loaded = co_await GameManager::LoadById(code, GameIdType::Code);
    if (loaded.HasError())
        co_return Api::Connection::IsMissing(*loaded.Error()) ? Error::GameNotFoundForCode() : loaded.Error();
    Happenings::Report(Happening::Round); // A golfer who has deleted it from their rounds has it back.
    co_return Join(loaded.Value(), code);
}

ErrorPtr GameRouting::Join(GameEventPtr const& game, std::string const& code)
{
    auto const type = game->GetGameEventType();
    auto const round = game->GetRoundById(GameManager::CurrentRoundId());
    if (type == GameEventType::RedsVsBlue) {
        JoinRvBWithGameCode(game);
    } else if (type == GameEventType::UserTournament && game->Rounds.size() == 1 && GameManager::IsSpectating()) {
        RouteToLeaderboards(game->Rounds.front()->Id());
    } else if (type == GameEventType::UserTournament) {
        RouteToMultiroundRoundSelect(game->Rounds.empty() ? 0 : game->Rounds.front()->Id());
    } else if (!round) {
        return Error::InvalidRound();
    } else if (type == GameEventType::Organization) {
        JoinOrganizationGameWithCode(game, round);
    } else if (GameManager::IsSpectating()) {
        TaskUtils::Forget(JoinWithCodeAsSpectating(code, game, round));
    } else if (round->GenericConfig.IsScoringDisabled) {
        GameManager::Clear();
        return Error::TallisGameNotOpen();
    } else {
        _analytics.TrackJoinGame(game, round);
        RouteToGroupSelection();
    }
    return nullptr;
}

Task<> GameRouting::JoinWithCodeAsSpectating(std::string code, GameEventPtr game, EventRoundPtr round)
{
    if (!game->IsCompleted || Text::ToUpper(game->ViewCode) == Text::ToUpper(code)) {
        RouteToLeaderboards(round->Id());
        _analytics.Log(game, round, "Spectate", {{"roundId", round->Id()}, {"userId", Me()}});
        co_return;
    }
    auto const answer = co_await Shell::PopupManager::Show("JoinCodeViewOnly");
    if (answer != "OK")
        co_return;
    if (game->HasPlayerInRound(Me(), round->Id()))
        RouteToRoundSummaryView(round->Id(), Me());
    else
        RouteToEnterScore();
}

void GameRouting::JoinOrganizationGameWithCode(GameEventPtr const& game, EventRoundPtr const& round)
{
    _analytics.TrackJoinGame(game, round);
    if (game->IsMultiround)
        RouteToMultiroundRoundSelect(round->Id());
    else if (game->HasPlayerInRound(Me(), round->Id()))
        RouteToEnterScore();
    else
        RouteToGroupSelection();
}

void GameRouting::JoinRvBWithGameCode(GameEventPtr const& superGame)
{
    _analytics.TrackJoinGame(superGame, nullptr);
    if (GamePermissions::IsAllowedToEditAppTournament(superGame))
        RouteToRvBLandingPage(superGame->Id());
    else
        RouteToRvBRoundSelect(superGame->Id());
}

Task<ErrorPtr> GameRouting::RejoinMinimizedGame(MinimizedGameData data)
{
    if (data.RoundId == 0)
        co_return Error::InvalidRound();
    if (data.GroupId == 0)
        co_return Error::InvalidGroup();
    LoadOptions const options{.Spectate = data.Spectator};
    auto const loaded = co_await GameManager::LoadById(std::to_string(data.RoundId), GameIdType::Round, options);
    if (loaded.HasError())
        co_return loaded.Error();

    auto const game = loaded.Value();
    auto const round = GameManager::CurrentRound();
    if (!round)
        co_return Error::InvalidRound();
    if (round->GenericConfig.IsScoringDisabled) {
        GameManager::Clear();
        co_return Error::TallisGameNotOpen();
    }
    bool const plays = game->HasPlayer(Me()) || game->HasPlayerInRound(Me(), round->Id());
    if (data.IsOwnGroup && !plays && !game->IsCreator(Me())) {
        GameManager::Clear();
        Tell(LostRound::Removed);
        co_return nullptr;
    }
    if (!game->HasPlayerInRound(Me(), round->Id())) { // The user keeps the scores of this group.
        auto const group = game->GetGroupById(data.GroupId);
        bool const hasGroup = group && !group->IsDeleted();
        if (hasGroup && group != GameManager::CurrentGroup())
            GameManager::SetCurrentHole(GameScoringUtils::GetFirstHoleWithoutScore(game, round, group));
        GameManager::SetCurrentGroupId(hasGroup ? group->Id() : 0);
    }
    if (GameManager::CurrentGroup() && !GameManager::IsSpectating())
        RouteToEnterScore();
    else
        RouteToLeaderboards();
    co_return nullptr;
}

int64_t GameRouting::Me() const { return _session.Data().UserId; }

}
