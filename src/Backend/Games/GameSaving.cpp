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

// Two phones may have put a golfer into different groups of a round. They stay where the sender has put them, and whoever
// has been removed from the game has no place.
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
            if (Json const* const player = FindItem(List(merged, "Players"), "UserId", userId);
                player && IsDeleted(*player)) {
                (*leaving)["IsDeleted"] = true;
                continue;
            }
            auto const [other, isFirst] = places.emplace(std::pair(Integer(group, "RoundId"), userId), leaving);
            if (isFirst)
                continue;
            if (!Find(List(own, "Players"), "UserId", userId).is_null())
                std::swap(leaving, other->second);
            (*leaving)["IsDeleted"] = true;
        }
    }
}

using Places = std::map<std::pair<int64_t, int64_t>, Json const*>; // By round and golfer.

Places FindPlacesOfGolfers(JsonObject const& game)
{
    Places places;
    for (Json const& group : List(game, "Groups")) {
        for (Json const& place : List(group, "Players")) {
            if (!IsDeleted(group) && !IsDeleted(place))
                places.emplace(std::pair(Integer(group, "RoundId"), Integer(place, "UserId")), &place);
        }
    }
    return places;
}

// One phone may have corrected a golfer's handicap while another moved the golfer to a new place, with the former one.
void KeepCorrectionsOfMoved(
    JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    if (!merged.contains("Groups"))
        return;
    Places const formerPlaces = FindPlacesOfGolfers(base);
    Places const sentPlaces = FindPlacesOfGolfers(sent);
    Places const otherPlaces = FindPlacesOfGolfers(current);
    for (Json& group : EditList(merged, "Groups")) {
        for (Json& place : EditList(group.as_object(), "Players")) {
            std::pair const key(Integer(group, "RoundId"), Integer(place, "UserId"));
            auto const former = formerPlaces.find(key);
            auto const own = sentPlaces.find(key);
            auto const other = otherPlaces.find(key);
            if (IsDeleted(place) || former == formerPlaces.end() || own == sentPlaces.end()
                || other == otherPlaces.end())
                continue;
            for (char const* name : {"Hcp", "HcpStatus", "TeeboxId"}) {
                Json value = MergeChanges(
                    Member(*former->second, name), Member(*own->second, name), Member(*other->second, name));
                if (!value.is_null())
                    place.as_object()[name] = std::move(value);
            }
        }
    }
}

using Seats = std::map<int64_t, std::pair<int64_t, int64_t>>; // The group and the team of each player, or 0.

Seats FindSeats(JsonObject const& game)
{
    Seats seats;
    for (Json const& player : List(game, "Players")) {
        if (!IsDeleted(player))
            seats[Integer(player, "UserId")].second = Integer(Member(player, "Team"), "Id");
    }
    for (Json const& group : List(game, "Groups")) {
        for (Json const& place : List(group, "Players")) {
            if (!IsDeleted(group) && !IsDeleted(place))
                seats[Integer(place, "UserId")].first = Integer(group, "Id");
        }
    }
    return seats;
}

// The groups in which players have been moved, or from which. Newcomers and those who have left don't count.
std::set<int64_t> FindRearranged(Seats const& former, Seats const& present)
{
    std::set<int64_t> groups;
    for (auto const& [userId, seat] : former) {
        if (auto const now = present.find(userId); now != present.end() && now->second != seat)
            groups.insert({seat.first, now->second.first});
    }
    return groups;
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

// Everybody whom the choice knows sits where it says.
void SeatPlayers(JsonObject const& chosen, JsonObject& merged)
{
    Seats const seats = FindSeats(chosen);
    for (Json& player : EditList(merged, "Players")) {
        if (seats.contains(Integer(player, "UserId")))
            player.as_object()["Team"] =
                Member(Find(List(chosen, "Players"), "UserId", Integer(player, "UserId")), "Team");
    }
    for (Json& team : EditList(merged, "Teams")) {
        if (Json const* const known = FindItem(List(chosen, "Teams"), "Id", Integer(team, "Id")))
            team.as_object()["IsDeleted"] = IsDeleted(*known);
    }
    for (Json& group : EditList(merged, "Groups")) {
        Json const& known = Find(List(chosen, "Groups"), "Id", Integer(group, "Id"));
        bool isManned = false;
        for (Json& place : EditList(group.as_object(), "Players")) {
            auto const seat = seats.find(Integer(place, "UserId"));
            if (seat == seats.end())
                continue;
            bool const isHere = seat->second.first == Integer(group, "Id");
            place.as_object()["IsDeleted"] = !isHere;
            if (isHere)
                place.as_object()["Order"] = Member(Find(List(known, "Players"), "UserId", seat->first), "Order");
            isManned |= isHere;
        }
        if (isManned)
            group.as_object()["IsDeleted"] = false;
    }
}

// Two phones may have chosen formats at once, or other teams or groups for the same players. Half of each choice would be
// pairs of three, or a side format that doesn't go with the primary one. So the sender's stands whole, but the teams come
// with a new format.
void KeepChoiceWhole(JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged)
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
    }
    Seats const former = FindSeats(base);
    auto const sentGroups = FindRearranged(former, FindSeats(sent));
    auto const otherGroups = FindRearranged(former, FindSeats(current));
    bool const areSame =
        std::ranges::any_of(sentGroups, [&](int64_t groupId) { return otherGroups.contains(groupId); });
    if (areSame || (hasSentFormats && !otherGroups.empty()) || (hadOtherFormats && !sentGroups.empty()))
        SeatPlayers(hadOtherFormats && !hasSentFormats ? current : sent, merged);
}

// The organiser of a tournament may use two devices. Who has been put into a place that the other one has given away stays
// there, and the former one gets the next free place of the group, or is in the pool again. So is a player whose team has
// been dissolved.
void SettleGroups(JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    if (!merged.contains("Groups"))
        return;
    for (Json& group : EditList(merged, "Groups")) {
        if (IsDeleted(group))
            continue;
        Json const& own = Find(List(sent, "Groups"), "Id", Integer(group, "Id"));
        std::map<int64_t, JsonObject*> slots;
        std::vector<JsonObject*> displaced;
        for (Json& place : EditList(group.as_object(), "Players")) {
            int64_t const userId = Integer(place, "UserId");
            int64_t const slot = Integer(place, "Order");
            Json* const player = FindItem(EditList(merged, "Players"), "UserId", userId);
            if (IsDeleted(place) || !player)
                continue;
            JsonObject* leaving = &place.as_object();
            Json& membership = player->as_object()["Team"];
            auto const findTeam = [&](Json const& team) {
                return FindItem(List(merged, "Teams"), "Id", Integer(team, "Id"));
            };
            if (Integer(place, "TeamId") == 0 && Integer(membership, "Id") == 0) {
                // One has taken the player out of the round, and out of the team, whom the other has moved.
                Json const& former = Member(Find(List(current, "Players"), "UserId", userId), "Team");
                Json const& chosen = Member(Find(List(sent, "Players"), "UserId", userId), "Team");
                Json const& kept = Integer(chosen, "Id") != 0 ? chosen : former;
                if (auto const* const team = findTeam(kept); team && !IsDeleted(*team))
                    membership = kept;
            } else if (auto const* const team = findTeam(membership);
                team && IsDeleted(*team) && Integer(place, "TeamId") == 0) {
                membership = JsonObject{{"Id", 0}, {"Order", 0}};
                (*leaving)["IsDeleted"] = true;
                continue;
            }
            auto const [other, isFree] = slots.emplace(slot, leaving);
            if (isFree || slot == 0)
                continue;
            if (Integer(Find(List(own, "Players"), "UserId", userId), "Order") == slot)
                std::swap(leaving, other->second);
            displaced.push_back(leaving);
        }
        Json const& round = Find(List(merged, "Rounds"), "Id", Integer(group, "RoundId"));
        int64_t const size = Integer(Member(round, "GenericConfig"), "GroupSize", 4);
        for (JsonObject* const place : displaced) {
            int64_t slot = 1;
            while (slots.contains(slot))
                ++slot;
            if (slot <= size)
                (*place)["Order"] = slot;
            else
                (*place)["IsDeleted"] = true;
            slots.emplace(slot, place);
        }
    }
}

// While one phone chose another course, the other may have chosen holes or tees of the former one, or added players there.
void KeepCourseWhole(Database& database, JsonObject const& base, JsonObject& merged)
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
        if (List(scorecard, "Holes").size() < 18 && round.as_object().contains("GenericConfig"))
            round.at("GenericConfig").as_object()["HolesToPlay"] = "f9";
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

// While one phone chose nine holes, the other may have chosen one of the other nine for a start or a contest.
void KeepHolesOfRound(JsonObject& merged)
{
    if (!merged.contains("Rounds") || !merged.contains("Groups"))
        return;
    for (Json& round : EditList(merged, "Rounds")) {
        std::string const holes = Text(Member(round, "GenericConfig"), "HolesToPlay");
        if (holes != "f9" && holes != "b9")
            continue;
        int64_t const first = holes == "f9" ? 1 : 10;
        auto const isPlayed = [&](int64_t hole) { return hole >= first && hole < first + 9; };
        auto const settle = [&](Json& starting, char const* name) {
            if (!isPlayed(Integer(starting, name)))
                starting.as_object()[name] = first;
        };
        settle(round.at("GenericConfig"), "DefaultStartHole");
        for (Json& group : EditList(merged, "Groups")) {
            if (Integer(group, "RoundId") == Integer(round, "Id"))
                settle(group, "StartHole");
        }
        if (!Member(round, "Contests").is_object())
            continue;
        for (char const* name : {"ClosestToPin", "LongestDrive", "StraightestDrive"}) {
            JsonArray& contests = EditList(round.at("Contests").as_object(), name);
            contests.erase(std::remove_if(contests.begin(), contests.end(),
                               [&](Json const& hole) { return !hole.is_int64() || !isPlayed(hole.as_int64()); }),
                contests.end());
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
        KeepChoiceWhole(base, theirs, current, merged);
    else if (Text(game.Record, "TournamentType") == "user")
        SettleGroups(theirs, current, merged);
    KeepCorrectionsOfMoved(base, theirs, current, merged);
    KeepCourseWhole(database, base, merged);
    KeepHolesOfRound(merged);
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
