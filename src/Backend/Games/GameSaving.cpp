#include "Backend/Games/GameSaving.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <utility>

#include <fmt/format.h>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/GameChecks.h"
#include "Backend/Games/GameResults.h"
#include "Backend/Games/LocalIds.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Backend/Games/ThreeWayMerge.h"
#include "Backend/Handicaps/HandicapRounds.h"
#include "Backend/Social/Conversations.h"
#include "Backend/Social/Notifications.h"
#include "Backend/Users/Users.h"

namespace Lark::Backend {

namespace {

// What clients send of a game. All else is made here.
constexpr std::array Sent{"Name", "IsPrivate", "IsConfigured", "StartTime", "PlayerLimit", "Description",
    "NameDisplayMode", "ForceRoundScoreVerification", "Competition", "RoundTemplate", "Rounds", "Groups", "Teams",
    "SuperTeams", "SlopeRule", "TournamentType", "Players"};

// The part of a record that clients write.
JsonObject SentPart(JsonObject const& game)
{
    JsonObject part;
    for (char const* name : Sent) {
        if (game.contains(name))
            part[name] = game.at(name);
    }
    return part;
}

// A player without an account: somebody's guest.
int64_t AddGuest(Database& database, Json const& player)
{
    std::string const gender = Text(player, "Gender");
    std::string const firstName = Text(player, "FirstName");
    return AddUser(database,
        {{"firstName", IsBlank(firstName) ? "Guest" : firstName}, {"lastName", Text(player, "LastName")},
            {"Gender",
                gender == "male"         ? 1
                    : gender == "female" ? 2
                    : gender == "other"  ? 3
                                         : 0},
            {"Hcp", std::clamp(Real(player, "Hcp", -54), -54.0, 10.0)}, {"IsTemporary", true},
            {"ContactEmail", Text(player, "Email")}},
        "");
}

void GiveRealIds(Database& database, LocalIds& ids, int64_t gameId, JsonObject const& sent)
{
    for (std::string_view const list : NumberedLists) {
        for (Json const& item : List(sent, list))
            ids.Add(Integer(item, "Id"), [&] {
                int64_t const id = list.ends_with("Teams") ? MakeTeamId(database) : MakeGameId(database);
                AddGamePart(database, gameId, list, id);
                return id;
            });
    }
    ids.Add(Integer(Member(sent, "RoundTemplate"), "Id"), [&] { return MakeGameId(database); });
    for (Json const& player : List(sent, "Players"))
        ids.Add(Integer(player, "UserId"), [&] { return AddGuest(database, player); });
}

// What the phone has changed: the record that it has sent last, if it hasn't taken a newer version since (the answer
// may have been lost); else the version that it names.
JsonObject FindBase(Database& database, Game const& game, std::string const& device, int64_t version)
{
    if (Row const body = database.SelectOne(
            "SELECT Record FROM GameBodies WHERE GameId = ? AND Device = ? AND Version = ?", game.Id, device, version))
        return body.Object("Record");
    if (version == 0)
        return {};
    Row const known =
        database.SelectOne("SELECT Record FROM GameVersions WHERE GameId = ? AND Version = ?", game.Id, version);
    return SentPart(known ? known.Object("Record") : game.Record);
}

// Two phones may have put a golfer into different groups of a round. They stay where the sender has put them.
void KeepOnePlace(JsonObject const& sent, JsonObject& merged)
{
    if (!merged.contains("Groups"))
        return;
    std::map<std::pair<int64_t, int64_t>, JsonObject*> places; // By round and golfer.
    for (Json& group : EditList(merged, "Groups")) {
        Json const& own = Find(List(sent, "Groups"), "Id", Integer(group, "Id"));
        for (Json& place : EditList(group.as_object(), "Players")) {
            int64_t const userId = Integer(place, "UserId");
            if (IsDeleted(group) || IsDeleted(place))
                continue;
            JsonObject* leaving = &place.as_object();
            auto const [other, isFirst] = places.emplace(std::pair(Integer(group, "RoundId"), userId), leaving);
            if (isFirst)
                continue;
            if (!Find(List(own, "Players"), "UserId", userId).is_null())
                std::swap(leaving, other->second);
            (*leaving)["IsDeleted"] = true;
        }
    }
}

using Memberships = std::map<int64_t, int64_t>; // The team of each player, or the group.

Memberships FindTeams(JsonObject const& game)
{
    Memberships teams;
    for (Json const& player : List(game, "Players")) {
        if (!IsDeleted(player))
            teams[Integer(player, "UserId")] = Integer(Member(player, "Team"), "Id");
    }
    return teams;
}

Memberships FindGroups(JsonObject const& game)
{
    Memberships groups;
    for (Json const& group : List(game, "Groups")) {
        for (Json const& place : List(group, "Players")) {
            if (!IsDeleted(group) && !IsDeleted(place))
                groups[Integer(place, "UserId")] = Integer(group, "Id");
        }
    }
    return groups;
}

// Newcomers don't count.
bool HasMoved(Memberships const& former, Memberships const& present)
{
    return std::ranges::any_of(former, [&](auto const& membership) {
        auto const found = present.find(membership.first);
        return found != present.end() && found->second != membership.second;
    });
}

constexpr std::array Formats{"PrimaryGame", "PrimaryConfig", "SecondaryGame", "SecondaryConfig"};

bool HasOtherFormats(JsonObject const& former, JsonObject const& present)
{
    return std::ranges::any_of(List(former, "Rounds"), [&](Json const& round) {
        Json const& other = Find(List(present, "Rounds"), "Id", Integer(round, "Id"));
        return !other.is_null()
            && (Integer(other, "PrimaryGame") != Integer(round, "PrimaryGame")
                || Integer(other, "SecondaryGame") != Integer(round, "SecondaryGame"));
    });
}

// Two phones may have chosen formats or teams at once. Half of each choice would be pairs of three, or a side format that
// doesn't go with the primary one. So the sender's stands whole, but the teams come with a new format.
void KeepTeamsWhole(JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    bool const hasSentFormats = HasOtherFormats(base, sent);
    bool const hadOtherFormats = HasOtherFormats(base, current);
    if (hasSentFormats && hadOtherFormats) {
        for (Json& round : EditList(merged, "Rounds")) {
            Json const& own = Find(List(sent, "Rounds"), "Id", Integer(round, "Id"));
            for (char const* name : Formats) {
                if (!own.is_null())
                    round.as_object()[name] = Member(own, name);
            }
        }
    } else if (auto const teams = FindTeams(base);
        !HasMoved(teams, FindTeams(sent)) || !HasMoved(teams, FindTeams(current))) {
        return;
    }

    JsonObject const& chosen = hadOtherFormats && !hasSentFormats ? current : sent;
    if (HasMoved(FindGroups(chosen), FindGroups(merged)))
        return; // A team must not be torn apart.
    for (Json& player : EditList(merged, "Players")) {
        Json const& known = Find(List(chosen, "Players"), "UserId", Integer(player, "UserId"));
        if (!known.is_null())
            player.as_object()["Team"] = Member(known, "Team");
    }
    for (Json& team : EditList(merged, "Teams")) {
        Json const& known = Find(List(chosen, "Teams"), "Id", Integer(team, "Id"));
        if (!known.is_null())
            team.as_object()["IsDeleted"] = IsDeleted(known);
    }
}

// While one phone chose another course, the other may have chosen tees of the former one, or added players there.
void KeepTeesOfCourse(Database& database, JsonObject const& base, JsonObject& merged)
{
    if (!merged.contains("Rounds") || !merged.contains("Groups"))
        return;
    for (Json& round : EditList(merged, "Rounds")) {
        Json const& former = Find(List(base, "Rounds"), "Id", Integer(round, "Id"));
        int64_t const courseId = Integer(round, "CourseId");
        if (former.is_null() || courseId == 0 || courseId == Integer(former, "CourseId"))
            continue;
        Json const scorecard = ShowCourse(database, courseId, CourseDetail::WithScorecard).at("Scorecard");
        auto const settle = [&](Json& place, char const* name, Json const& usual) {
            int64_t const tee = Integer(place, name);
            if (tee != 0 && Find(List(scorecard, "Teeboxes"), "Id", tee).is_null())
                place.as_object()[name] = usual;
        };
        Json& tees = round.as_object()["DefaultTeeboxId"];
        for (char const* name : {"Men", "Women"}) {
            if (tees.is_object())
                settle(tees, name, Member(Member(scorecard, "DefaultTeeboxId"), name));
        }
        for (Json& group : EditList(merged, "Groups")) {
            if (Integer(group, "RoundId") != Integer(round, "Id"))
                continue;
            for (Json& place : EditList(group.as_object(), "Players")) {
                Json const& player = Find(List(merged, "Players"), "UserId", Integer(place, "UserId"));
                settle(place, "TeeboxId", Member(tees, Text(player, "Gender") == "female" ? "Women" : "Men"));
            }
        }
    }
}

// Only the organiser opens a round again.
void KeepEndedRounds(JsonObject& merged, JsonObject const& current)
{
    if (!merged.contains("Rounds"))
        return;
    for (Json& round : EditList(merged, "Rounds")) {
        if (Flag(Find(List(current, "Rounds"), "Id", Integer(round, "Id")), "IsCompleted"))
            round.as_object()["IsCompleted"] = true;
    }
}

// A tournament's rounds are played in the formats of its template. A round that is new has just got them. Returns those
// that have changed.
std::set<int64_t> PassOnFormats(Game const& game, JsonObject& merged, JsonObject const& current)
{
    Json const formats = Member(merged, "RoundTemplate");
    if (Integer(formats, "Version") <= Integer(Member(current, "RoundTemplate"), "Version")
        || !merged.contains("Rounds"))
        return {};
    std::set<int64_t> changed;
    for (Json& round : EditList(merged, "Rounds")) {
        Json const& former = Find(List(current, "Rounds"), "Id", Integer(round, "Id"));
        if (former.is_null() || IsRoundCompleted(game, former))
            continue;
        for (char const* name : {"PrimaryConfig", "SecondaryConfig"})
            round.as_object()[name] = Member(formats, name);
        changed.insert(Integer(round, "Id"));
    }
    return changed;
}

// Who has a place in which round, once the game has been set up.
std::set<std::pair<int64_t, int64_t>> FindPlaces(JsonObject const& game)
{
    std::set<std::pair<int64_t, int64_t>> places;
    if (!Flag(game, "IsConfigured"))
        return places;
    for (Json const& group : List(game, "Groups")) {
        for (Json const& place : List(group, "Players")) {
            if (!IsDeleted(group) && !IsDeleted(place))
                places.emplace(Integer(group, "RoundId"), Integer(place, "UserId"));
        }
    }
    return places;
}

void TellNewPlayers(Request& request, Game const& game, JsonObject const& former)
{
    auto const before = FindPlaces(former);
    for (auto const& place : FindPlaces(game.Record)) {
        if (before.contains(place))
            continue;
        auto const& [roundId, userId] = place;
        bool const isOfTournament = Text(game.Record, "TournamentType") == "user";
        std::string const link = game.ParentId != 0 ? fmt::format("corvelapp://rvb/round/{}", game.Id)
            : isOfTournament                        ? fmt::format("corvelapp://multiround/roundstatus/{}", roundId)
                                                    : fmt::format("corvelapp://enterscore/{}", roundId);
        Notify(request, userId, "added you to the round", "round", link, {.RoundId = roundId});
    }
}

// Who had a place in a round that has been removed before it was over.
void TellPlayersOfRemovedRounds(Request& request, Game const& game, JsonObject const& former)
{
    std::set<int64_t> userIds;
    for (auto const& [roundId, userId] : FindPlaces(former)) {
        Json const& round = Find(List(former, "Rounds"), "Id", roundId);
        bool const isRemoved = !round.is_null() && Find(List(game.Record, "Rounds"), "Id", roundId).is_null();
        if (isRemoved && !IsRoundCompleted(game, round))
            userIds.insert(userId);
    }
    for (int64_t const userId : userIds)
        Notify(request, userId, "has called off a round of: " + Text(game.Record, "Name"), "round",
            fmt::format("corvelapp://multiround/landingpage/{}", game.Id), {});
}

// The captain can still change the matches of such a round, with their scores.
bool IsMatchUnderWay(Game const& game)
{
    auto const isOver = [&](Json const& round) { return IsRoundCompleted(game, round); };
    return game.ParentId != 0 && std::ranges::none_of(List(game.Record, "Rounds"), isOver);
}

}

Game SaveGame(Request& request, int64_t id, Json sent, int64_t parentId)
{
    if (!sent.is_object())
        throw Refusal(400, 400, 1000, "This is no game");
    Database& database = request.Db;
    LocalIds ids(request);
    int64_t const gameId = ids.Add(id, [&] {
        int64_t const newId = MakeGameId(database);
        AddEmptyGame(database, newId, request.UserId);
        return newId;
    });
    Game game = ReadGame(request, gameId, GameRight::Edit);
    bool const isAdopted = parentId != 0 && game.ParentId != parentId;
    if (isAdopted) {
        if (game.ParentId != 0 || game.CreatorId != request.UserId || IsParentEvent(game))
            throw Refusal(400, 400, 1000, "This game can't become a round of the event");
        game.ParentId = parentId;
        game.Record["Parent"] = JsonObject{{"Id", parentId}, {"TournamentType", "rvb"}}; // For lists of rounds.
        database.Execute("UPDATE Games SET ParentId = ? WHERE Id = ?", parentId, gameId);
    }

    Json changes = IsReadOnly(game, request.UserId) ? JsonObject() : SentPart(sent.as_object());
    CheckShape(changes.as_object());
    GiveRealIds(database, ids, gameId, changes.as_object());
    ids.Replace(changes);

    int64_t const version = Integer(sent, "ConfigVersion");
    JsonObject const base = FindBase(database, game, ids.Device(), version);
    JsonObject const current = SentPart(game.Record);
    JsonObject theirs = base;
    Merge(theirs, changes.as_object());
    JsonObject merged = MergeChanges(base, theirs, current).as_object();
    KeepOnePlace(theirs, merged);
    if (!IsOfEvent(game))
        KeepTeamsWhole(base, theirs, current, merged);
    KeepTeesOfCourse(database, base, merged);
    if (IsMatchUnderWay(game))
        SettleMatches(database, game.Id, theirs, merged);
    if (!game.IsOrganiser)
        KeepEndedRounds(merged, current);
    auto const newFormats = PassOnFormats(game, merged, current);
    if (merged != current || isAdopted) {
        CheckGame(request, game, merged);
        // The version rises even if nothing is left of the change: the phone's copy is another one.
        if (!IsMatchUnderWay(game))
            KeepPlayedGroups(database, game, merged, newFormats);
        KeepSides(database, game, merged);
        Merge(game.Record, merged);
        WriteGame(database, game);
        PassOnPlayers(database, game, List(current, "Players"));
        FollowPlayers(request, game, current);
        TellNewPlayers(request, game, current);
        TellPlayersOfRemovedRounds(request, game, current);
    }
    database.Execute("INSERT OR REPLACE INTO GameBodies VALUES (?, ?, ?, ?)", gameId, ids.Device(), version,
        boost::json::serialize(theirs));

    for (char const* kind : {"PlayedHoles", "ContestResults"})
        FillResults(request, game, kind, List(sent, kind), ids);
    MarkHandicapRounds(database, game);
    return game;
}

}
