/*
 * Opens a game by its id, leads the user to the fitting screen, and leaves or ends the game again.
 * LoadById lets Find choose between the object that the device holds, the server's answer and a
 * stored copy, and then makes the result current. OpenGame adds the loading indicator and the
 * routing. Exit sends or ends the game, clears it and goes to the landing page. Much can change
 * during each wait, so the session number, the current game and the ids are looked at again
 * afterwards.
 */
#include "Lark/GameSession/Services/GameOpener.h"

#include "Core/StringExtensions.h"
#include "Core/WaitAtMost.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/PostRoundUtils.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/Feed.h"

namespace Lark::GameSession {

using Game::GameEventPtr;
using Game::GameEventType;
using Shell::LoadingIndicator;
using Shell::Router;

namespace {

// Five seconds, for a plain exit only. Ending a game or forcing a refresh waits for the answer.
constexpr int ExitPatience = 5000; // Milliseconds. The sending goes on afterwards.

}

// ---- Opening ----

Task<Result<GameEventPtr>> GameOpener::LoadById(std::string id, GameIdType idType, LoadOptions options)
{
    _games.Analytics.LoadById(id, idType, options.Spectate, options.RouteToGame);
    // "0" is the id of the empty game that stands for none, so it is turned down like a blank one.
    if (auto const error = CheckRequest(_session, !Text::IsBlank(id) && id != "0"))
        co_return error;
    // Compared again after the wait: a game fetched in a session that has ended must not become
    // current in the next.
    auto const sessionNumber = _games.SessionNumber();
    // The user may go elsewhere meanwhile, perhaps to set up another game.
    auto const found = co_await _opening.Only(Shell::WhilePageIsOpen(Find(id, idType)));
    if (sessionNumber != _games.SessionNumber())
        co_return SessionErrors::Ended();
    if (found.HasError()) {
        Report("GameManager::LoadById: ", found.Error());
        co_return found.Error();
    }
    _games.Current.Load(found.Value().Game, found.Value().RoundId, options, idType);
    // The game is opened despite the server's refusal. If one player is the cause, the user is
    // offered to send without them; otherwise everything is sent again and nobody waits for it.
    if (found.Value().IsRefused) { // Now the user can be told.
        auto const sender = _games.Sync.Hold(_games.Current.Get());
        if (sender->Local()->RefusedPlayer != 0) {
            TaskUtils::Forget(_games.OfferToSendWithout(sender));
        } else {
            sender->TellAgain();
            TaskUtils::Forget(sender->Send());
        }
    }
    // Not the object that was found: Load may have made another one of the same game current.
    co_return _games.Current.Get();
}

// Looks for an object with unsent changes first, then asks the server, and turns to a stored copy
// when that fails. The order matters, as a fresh answer opened beside a held object would hide the
// user's unsent edits.
Task<Result<GameOpener::Found>> GameOpener::Find(std::string id, GameIdType idType)
{
    auto roundId = idType == GameIdType::Round ? std::optional(StringExtensions::AsLong(id)) : std::nullopt;
    // A copy helps when the server can't be reached. If the server rejects the request, the copy
    // is deleted and the error returned.
    auto const fallBack = [&](ErrorPtr const& error) -> Result<Found> {
        auto const copy = _games.Sync.FindCopy(id, idType);
        if (copy && !IsRejection(error))
            return Found{copy, roundId};
        if (copy)
            _games.LocalEventStore.RemoveCopy(copy->Id());
        return error;
    };
    auto held = _games.Sync.Find(id, idType);
    if (!held) {
        // It may be a game that was made here and whose real id never arrived. Opened beside that, it would be two.
        auto const error = co_await _games.Sync.SendNewGames();
        // Sending may have given a new game its real id, so the same search can succeed now, even
        // if another game failed to go out.
        held = _games.Sync.Find(id, idType);
        if (error && !held)
            co_return fallBack(error);
    }
    if (!held) {
        auto const answer = co_await _games.GameAPI.LoadById(id, idType);
        auto const& game = answer.Value();
        if (answer.HasError())
            co_return fallBack(answer.Error());
        if (!game || game->Id() == 0)
            co_return Error::InvalidGame();
        // Negative ids are made on the device. With -3 the server's game has no such round, so the
        // choice is left to Load.
        if (roundId.value_or(0) < 0)
            roundId.reset(); // The server has found the game by an id that it has replaced since.
        // The first search went by the given id, which may name a round. Now the game's own id is
        // known, and the device may hold it after all.
        held = _games.Sync.Find(std::to_string(game->Id()), GameIdType::Event);
        if (!held)
            co_return Found{game, roundId};
    }
    co_return co_await RefreshHeld(held, roundId);
}

// The device's own object is opened even if the server can't be reached.
Task<Result<GameOpener::Found>> GameOpener::RefreshHeld(GameSenderPtr held, std::optional<int64_t> roundId)
{
    auto const game = held->GetGame();
    // Taken before the refresh, which may replace ids: a round asked for as -2 is then found under
    // its new number.
    FormerIds const formerIds(*game);
    auto const error = co_await held->Refresh();
    Report("GameManager::LoadById: ", error);
    if (roundId.value_or(0) < 0)
        roundId = formerIds.FindRound(*game, *roundId);
    // By now another object may stand for the game.
    auto const present = _games.Sync.Find(std::to_string(game->Id()), GameIdType::Event);
    // Any other error still opens the device's object, so a game can be continued without a
    // network.
    if (!present && error == Error::InvalidSession())
        co_return error; // The user has removed it meanwhile.
    bool const isRefused = error && (Api::Connection::IsForbidden(*error) || Api::Connection::IsMissing(*error));
    co_return Found{present ? present->GetGame() : game, roundId, isRefused};
}

Task<ErrorPtr> GameOpener::OpenGame(std::string id, GameIdType type, std::optional<int64_t> playerId, bool spectate)
{
    _games.Analytics.OpenGame(id, type, spectate);
    // Held in an optional so that it can end before the routing and before an error is returned.
    std::optional<LoadingIndicator::Scope> loading(std::in_place);
    auto const game = co_await LoadById(id, type, {.PlayerId = playerId, .Spectate = spectate, .RouteToGame = true});
    loading.reset();
    if (game.HasError())
        co_return game.Error();
    // The round that Load has chosen is used, since the given id need not be that of a round.
    TryRouteUser(game.Value(), std::to_string(_games.Current.RoundId()), type, spectate, playerId);
    co_return nullptr;
}

void GameOpener::TryRouteUser(GameEventPtr const& game, std::string const& roundId, GameIdType type, bool spectate,
    std::optional<int64_t> playerId)
{
    auto& current = _games.Current;
    auto const userId = _session.Data().UserId;
    auto const user = Shell::SignedInUser();
    bool const isCreator = game->IsCreator(userId);
    bool const isSupport = user && user->IsUserTournamentSupport();

    // Tested before spectating, so the players, creator and support of such a tournament reach its
    // own pages even if they asked only to watch.
    if (game->GetGameEventType() == GameEventType::UserTournament
        && (isSupport || isCreator || game->HasPlayer(userId))) {
        current.IsEditing = isCreator || isSupport;
        if (isSupport)
            current.IsSpectating = false;
        // The creator lands on the overview in any case. Others who came by a round go straight to
        // it: "57" leads to "/multiround/roundstatus/57".
        if (type != GameIdType::Round || isCreator)
            _games.Routing.RouteToMultiroundLandingPage();
        else
            Router::Next("/multiround/roundstatus/" + std::to_string(StringExtensions::AsLong(roundId)));
    } else if (spectate || current.IsSpectating) {
        // Used when no round id is given; a game without rounds passes 0.
        auto const firstRoundId = game->Rounds.empty() ? 0 : game->Rounds.front()->Id();
        _games.Routing.RouteToLeaderboards(
            Text::IsBlank(roundId) ? firstRoundId : StringExtensions::AsLong(roundId), playerId.value_or(0));
    } else {
        RouteToPlay(*game);
    }
}

// The first match decides. Once the group has a score, play goes on even if the group is
// incomplete. Before that, a creator without players goes to the groups and one who doesn't play
// to the set-up, and everyone else needs a valid group to start scoring.
void GameOpener::RouteToPlay(Game::GameEvent const& game)
{
    auto const userId = _session.Data().UserId;
    auto const roundId = _games.Current.RoundId();
    auto const group = game.GetGroupById(_games.Current.GroupId());
    if (game.IsMultiround)
        _games.Routing.RouteToMultiroundRoundSelect(roundId);
    else if (GameScoringUtils::IsAnyScoresEnteredForGroup(
                 _games.Current.Get(), group)) // Missing players won't come now.
        _games.Routing.RouteToEnterScore(0);
    else if (game.IsCreator(userId) && !game.HasPlayers(roundId))
        Router::Next("/groupmanagement/wizard");
    else if (game.IsCreator(userId) && !game.HasPlayer(userId))
        Router::Next("/gamesetup/wizard");
    else if (Game::GroupUtils::IsValidGroupForGameFormats(game, game.GetRoundById(roundId), group))
        _games.Routing.RouteToEnterScore(0);
    else
        Router::Next("/groupmanagement/wizard");
}

// ---- Leaving ----

Task<ErrorPtr> GameOpener::Exit(ExitOptions options)
{
    auto const game = _games.Current.Get();
    auto const sessionNumber = _games.SessionNumber();
    // Remembered to tell after the wait whether the user is still on the page where they chose to
    // leave.
    Handle<Shell::ViewBase> const page(Shell::RouteViewController::CurrentView());
    _games.Analytics.ExitGame(game, options.EndGame, options.RouteToLandingPage, options.ForceRefreshTheGame);

    ErrorPtr error;
    if (game->Id() != 0) {
        LoadingIndicator::Scope const loading;
        // Ending takes precedence over refreshing. A plain exit gives no error, as whatever wasn't
        // sent in time remains unsent.
        if (options.EndGame)
            error = co_await EndGame(); // Its answer is the server's present game.
        else if (options.ForceRefreshTheGame)
            error = co_await _games.Sync.Hold(game)->Refresh(HoldBack::ForSetUp);
        else
            co_await WaitAtMost(ExitPatience, _games.Sync.Hold(game)->Send());
        Report("GameManager::Exit: ", error);
    }
    if (sessionNumber != _games.SessionNumber())
        co_return SessionErrors::Ended();

    // The user may have opened another game meanwhile, or be about to set up the next one.
    bool const isStillOpen = _games.Current.Get()->Id() == game->Id();
    if (isStillOpen || _games.Current.Get()->Id() == 0) {
        if (options.RouteToLandingPage) {
            Clear(/*retainSuperGame=*/false);
            if (auto const challenges = Services::Get<Achievements::ChallengesAPI>())
                TaskUtils::Forget(challenges->UpdateChallengeStates());
            bool const isOnPageOfGame = isStillOpen && Router::History().GetLatestEntry().IsGameView;
            // Someone who has moved on to a page outside the game isn't pulled back to the landing
            // page.
            if (page == Shell::RouteViewController::CurrentView() || isOnPageOfGame) {
                Router::History().Clear(/*keepLatest=*/false);
                Router::Next("/landingpage", /*ignoreIfAlreadyOpen=*/true);
            }
        }
        // Left alone if another game has been opened meanwhile, because the flag then belongs to
        // that one.
        _games.Current.IsEditing = false;
    }
    Social::Feed::DeleteInstance(Social::PostSource::RoundFeed);
    OnExitGame();
    co_return error;
}

// Closes the user's group, sends the whole game and prepares what follows a round. The changes are
// made before sending so that they go out with it.
Task<ErrorPtr> GameOpener::EndGame()
{
    auto const game = _games.Current.Get();
    auto const sessionNumber = _games.SessionNumber();
    auto const sender = _games.Sync.Hold(game);
    auto const round = _games.Current.Round();
    auto group = _games.Current.Group();

    // Only an explicit false is reset; true and unset stay as they are.
    if (round && round->IsCompleted == false)
        round->IsCompleted.reset(); // The server decides.
    if (group) {
        group->Status = Game::RoundGroupStatus::Closed;
        // A group with a negative id is unknown to the server, so only real ids are noted for
        // closing.
        if (game->GetGameEventType() == GameEventType::Organization && group->Id() > 0)
            sender->Local()->GroupsToClose.push_back(group->Id());
    }
    // Has to be taken before sending, as the answer may replace the group and its id.
    FormerIds const formerIds(*game);
    sender->TellAgain();
    auto const error = co_await sender->SendWholeGame(HoldBack::Never);
    if (sessionNumber != _games.SessionNumber())
        co_return error;

    if (round) {
        bool const hasJoined = game->Competition.IsJoined(_session.Data().UserId);
        PostRoundUtils::SetEndRoundConditions(
            round->HolesType() == Game::HolesType::Full18, hasJoined ? game->Competition.Id : 0);
    }
    // The old pointer may no longer belong to the game: a group sent as -4 is looked up by the id
    // that it has now.
    if (group)
        group = game->GetGroupById(formerIds.FindGroup(*game, group->Id()));
    // This happens after a failed sending, too, and the group may be null here.
    PostRoundUtils::SuggestAfter(game, group);
    co_return error;
}

void GameOpener::Clear(bool retainSuperGame)
{
    if (auto const handicaps = Services::Get<Handicaps::WHSService>())
        handicaps->Rounds.Reset();
    // Asked before Current is cleared, as the type of the game is lost afterwards.
    if (!retainSuperGame && _games.Current.Get()->GetGameEventType() == GameEventType::RedsVsBlue)
        _games.RvBService.Clear();
    _games.Current.Clear();
}

// A null error is ignored, so callers can pass on any outcome unchecked.
void GameOpener::Report(std::string const& prefix, ErrorPtr const& error)
{
    if (!error)
        return;
    error->DebugLog(prefix);
    _games.Analytics.Error(error);
}

}
