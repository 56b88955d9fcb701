#include <fmt/format.h>

#include "Backend/Games/GameRecord.h"
#include "Backend/Games/GameSaving.h"
#include "Backend/Games/LocalIds.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Backend/Social/Conversations.h"
#include "Backend/Social/Notifications.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

// What happens when a golfer leaves a game, deletes it, or deletes a round from their history.
namespace Lark::Backend {

namespace {

void RemoveGame(Database& database, int64_t gameId)
{
    for (int64_t const childId : ChildIds(database, gameId))
        RemoveGame(database, childId);
    database.Execute("DELETE FROM Games WHERE Id = ?", gameId);
    for (char const* table : {"CodeHolders", "FormerCodes", "GameVersions", "GameBodies", "HeldVersions", "GameParts",
             "GameRounds", "GamePlayers", "GameResults", "HiddenRounds"})
        database.Execute(("DELETE FROM " + std::string(table) + " WHERE GameId = ?").c_str(), gameId);
}

// Or isn't made yet. A golfer who began less than twelve hours ago may still be playing.
bool HasRoundAhead(Database& database, int64_t gameId)
{
    return database.SelectInt(
               "SELECT ifnull(max(StartTime = 0 OR StartTime > unixepoch() - 43200), 1) "
               "FROM GameRounds WHERE GameId = ?1 OR GameId IN (SELECT Id FROM Games WHERE ParentId = ?1)",
               gameId)
        != 0;
}

// Whether somebody may still be counting on the game.
bool IsAhead(Database& database, Game const& game)
{
    auto rounds = KnownGame(game.Record).Rounds();
    auto const isOver = [&](auto const& round) { return IsRoundCompleted(game, *round.Data); };
    return (rounds.empty() || !std::ranges::all_of(rounds, isOver)) && HasRoundAhead(database, game.Id);
}

// The page on which its organiser looks after it.
std::string LinkTo(Game const& game)
{
    std::string const type = Text(game.Record, "TournamentType");
    if (type == "user" || type == "rvb")
        return fmt::format("corvelapp://{}/landingpage/{}", type == "rvb" ? "rvb" : "multiround", game.Id);
    JsonArray const& rounds = List(game.Record, "Rounds");
    return rounds.empty() ? "corvelapp://openrounds"
                          : fmt::format("corvelapp://enterscore/{}", Integer(rounds.front(), "Id"));
}

// Its players, and those to whom it shows that a friend is on the course.
void TellFollowers(Request& request, Game const& game)
{
    std::set<int64_t> followers = PlayerIds(game.Record);
    for (int64_t const userId : request.Db.SelectInts(
             "SELECT Relations.UserId FROM PlayedRounds JOIN Relations ON TargetId = PlayedRounds.UserId "
             "WHERE GameId = ? AND HolesPlayed > 0 AND StartTime > ? AND (IsFriend OR IsFollowed)",
             game.Id, UnixNow() - LongestOpenRound))
        followers.insert(userId);
    for (int64_t const userId : followers)
        ReportHappening(request, userId, "Round");
}

// A phone may remove what it has made before it knows whether that has arrived. If it comes later, it is gone already.
Answer DeleteGame(Request& request)
{
    int64_t const gameId = LocalIds(request).Add(request.Id("game"), [&] { return MakeGameId(request.Db); });
    if (request.Id("game") < 0 && !request.Db.Exists("SELECT 1 FROM Games WHERE Id = ?", gameId))
        return {};
    Game game = ReadGame(request, gameId, GameRight::Delete);
    bool const isAhead = IsAhead(request.Db, game);
    for (int64_t const userId : PlayerIds(game.Record)) {
        if (isAhead)
            Notify(request, userId, "has called off: " + Text(game.Record, "Name"), "profile",
                "corvelapp://profile/" + std::to_string(request.UserId), {});
    }
    TellFollowers(request, game);
    RemoveGame(request.Db, game.Id);
    TouchParent(request.Db, game);
    NumberRounds(request.Db, game);
    return {};
}

void HideRounds(Request const& request, int64_t gameId, int64_t onlyRoundId)
{
    request.Db.Execute("INSERT OR IGNORE INTO HiddenRounds SELECT ?, RoundId, GameId, 0 FROM GameRounds "
                       "WHERE GameId = ? AND ? IN (0, RoundId)",
        request.UserId, gameId, onlyRoundId);
}

// The others keep it as it was played. One that is gone already needn't be hidden.
Answer HideRound(Request& request)
{
    int64_t const roundId = request.Id("round");
    if (!request.Db.Exists("SELECT 1 FROM GameRounds WHERE RoundId = ?", roundId))
        return {};
    HideRounds(request, ReadGameOfRound(request, roundId, GameRight::See).Id, roundId);
    ReportHappening(request, request.UserId, "Round");
    return {};
}

void TakeOut(Database& database, Game& game, int64_t userId)
{
    JsonObject changed = game.Record;
    auto const remove = [&](auto const& player) {
        if (player.UserId() == userId)
            player.SetIn(false);
    };
    std::ranges::for_each(EditedGame(changed).AllPlayers(), remove);
    std::ranges::for_each(EditedGame(changed).AllPlaces(), remove);
    KeepPlayedGroups(database, game, changed);
    game.Record = std::move(changed);
}

// Whether the caller has played it, outside an event: then it can only leave their history.
bool IsPlayedWithFriends(Request const& request, Game const& game)
{
    return !IsOfEvent(game) && HasScored(request.Db, game, request.UserId);
}

// Those who keep the game when the caller leaves it: its players, and whoever has made it without playing.
std::set<int64_t> FindOwners(Request const& request, Game const& game)
{
    Database& db = request.Db;
    std::set<int64_t> owners = PlayerIds(game.Record);
    if (game.CreatorId != request.UserId)
        owners.insert(game.CreatorId);
    for (int64_t const userId :
        db.SelectInts("SELECT UserId FROM GamePlayers JOIN Games ON Id = GameId WHERE ParentId = ?", game.Id))
        owners.insert(userId);
    std::erase_if(owners, [&](int64_t userId) {
        JsonObject const user = ReadUser(db, userId);
        return Flag(user, "IsTemporary") || Text(user, "Status") == "inactive"
            || (!IsOfEvent(game)
                && db.Exists("SELECT 1 FROM HiddenRounds WHERE GameId = ? AND UserId = ?", game.Id, userId));
    });
    return owners;
}

// Another player has to take over what the caller made, an event with all its rounds. A club's event is no player's.
void HandOn(Request const& request, Game& game, std::set<int64_t> const& owners)
{
    if (game.CreatorId != request.UserId || Text(game.Record, "TournamentType") == "org")
        return;
    int64_t const heir = request.QueryNumber("newCreatorId", 0);
    auto const isThere = [&](int64_t userId) {
        auto const player = KnownGame(game.Record).FindPlayer(userId);
        return userId != request.UserId && player && !player.HasLeft();
    };
    auto const next = std::ranges::find_if(owners, isThere);
    game.CreatorId = owners.contains(heir) ? heir : next != owners.end() ? *next : game.CreatorId;
    request.Db.Execute("UPDATE Games SET CreatorId = ? WHERE ParentId = ?", game.CreatorId, game.Id);
}

void Leave(Request& request, Game game)
{
    Database& db = request.Db;
    JsonObject const former = game.Record;
    if (IsPlayedWithFriends(request, game))
        HideRounds(request, game.Id, 0);
    else
        TakeOut(db, game, request.UserId);

    std::set<int64_t> const owners = FindOwners(request, game);
    if (owners.empty()) {
        RemoveGame(db, game.Id);
        return;
    }
    HandOn(request, game, owners);
    WriteGame(db, game);
    FollowGame(request, game, former);
}

// Whoever leaves an event leaves its rounds too. The organiser is told, also one who has just become it.
void LeaveWithRounds(Request& request, int64_t gameId)
{
    Game const game = ReadGame(request, gameId, GameRight::Edit);
    bool const isAwaited = IsAhead(request.Db, game) && !IsPlayedWithFriends(request, game);
    for (int64_t const childId : ChildIds(request.Db, game.Id))
        Leave(request, ReadGame(request, childId, GameRight::Edit));
    Leave(request, ReadGame(request, gameId, GameRight::Edit));
    int64_t const organiser = request.Db.SelectInt("SELECT CreatorId FROM Games WHERE Id = ?", game.Id);
    std::string const news =
        game.CreatorId == request.UserId ? "has left, and made you the organiser of: " : "no longer plays in: ";
    if (isAwaited && organiser != 0)
        Notify(request, organiser, news + Text(game.Record, "Name"), "cancellation", LinkTo(game), {});
}

Answer LeaveGame(Request& request)
{
    int64_t const gameId = request.Id("game");
    TellFollowers(request, ReadGame(request, gameId, GameRight::Edit));
    LeaveWithRounds(request, gameId);
    return {};
}

void AddCalls(Api& api)
{
    api.Add("DELETE", "3/game/{game}", Access::SignedIn, DeleteGame);
    api.Add("DELETE", "3/user/{me}/game/{game}", Access::SignedIn, LeaveGame);
    api.Add("DELETE", "2/user/{me}/round/{round}", Access::SignedIn, HideRound);
}

}

extern Feature const Leaving{"Leaving", "", AddCalls, nullptr};

void GiveUpGames(Request& request)
{
    for (int64_t const gameId :
        request.Db.SelectInts("SELECT Id FROM Games WHERE ParentId IS NULL AND (CreatorId = ?1 "
                              "OR Id IN (SELECT GameId FROM GamePlayers WHERE UserId = ?1 AND HasLeft IS NOT 1))",
            request.UserId)) {
        if (HasRoundAhead(request.Db, gameId)) {
            LeaveWithRounds(request, gameId);
            continue;
        }
        Game game = ReadGame(request, gameId, GameRight::Edit);
        if (game.CreatorId != request.UserId)
            continue;
        std::set<int64_t> owners = FindOwners(request, game);
        owners.erase(request.UserId);
        HandOn(request, game, owners);
        if (owners.empty() && !IsOfEvent(game))
            RemoveGame(request.Db, gameId);
        else if (game.CreatorId != request.UserId)
            WriteGame(request.Db, game);
    }
}

}
