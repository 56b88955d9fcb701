#include "Backend/Games/GameMerging.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <optional>
#include <set>
#include <utility>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/EventSeating.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Backend/Games/ThreeWayMerge.h"
#include "Backend/Time.h"

namespace Lark::Backend {

namespace {

constexpr int64_t UsualInterval = 600; // Seconds from group to group.

// Two phones may have put a golfer into different groups of a round. They stay where the sender has put them, and who isn't
// in the game, or not any more, has no place.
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
                !player || IsDeleted(*player)) {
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

struct Seat {
    std::set<int64_t> Groups; // One for each round.
    int64_t TeamId = 0;

    friend bool operator==(Seat const&, Seat const&) = default;
};

using Seats = std::map<int64_t, Seat>; // By golfer.

Seats FindSeats(JsonObject const& game)
{
    Seats seats;
    for (Json const& player : List(game, "Players")) {
        if (!IsDeleted(player))
            seats[Integer(player, "UserId")].TeamId = Integer(Member(player, "Team"), "Id");
    }
    for (Json const& group : List(game, "Groups")) {
        for (Json const& place : List(group, "Players")) {
            if (!IsDeleted(group) && !IsDeleted(place))
                seats[Integer(place, "UserId")].Groups.insert(Integer(group, "Id"));
        }
    }
    return seats;
}

// The players who have been moved, as negative ids, with the groups and teams concerned. Newcomers and those who have left
// don't count.
std::set<int64_t> FindRearranged(Seats const& former, Seats const& present)
{
    std::set<int64_t> changed;
    for (auto const& [userId, seat] : former) {
        auto const now = present.find(userId);
        if (now == present.end() || now->second == seat)
            continue;
        changed.insert(-userId);
        std::ranges::set_symmetric_difference(seat.Groups, now->second.Groups, std::inserter(changed, changed.end()));
        if (seat.TeamId != now->second.TeamId)
            changed.insert({seat.TeamId, now->second.TeamId});
    }
    changed.erase(0);
    return changed;
}

constexpr std::array Formats{"PrimaryGame", "PrimaryConfig", "SecondaryGame", "SecondaryConfig"};

bool HasOtherFormats(JsonObject const& former, JsonObject const& present)
{
    auto const differ = [](Json const& one, Json const& other) {
        return !one.is_null() && !other.is_null()
            && (Integer(one, "PrimaryGame") != Integer(other, "PrimaryGame")
                || Integer(one, "SecondaryGame") != Integer(other, "SecondaryGame"));
    };
    return differ(Member(former, "RoundTemplate"), Member(present, "RoundTemplate"))
        || std::ranges::any_of(List(former, "Rounds"), [&](Json const& round) {
               return differ(round, Find(List(present, "Rounds"), "Id", Integer(round, "Id")));
           });
}

// Two devices may have chosen the formats of a tournament. The sender's stand whole, and count as new, so that all rounds
// get them.
void KeepFormatsOfTournament(
    JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    Json const& own = Member(sent, "RoundTemplate");
    Json const& other = Member(current, "RoundTemplate");
    if (!own.is_object() || !other.is_object())
        return;
    JsonObject& formats = merged["RoundTemplate"].as_object();
    int64_t const choices = Integer(own, "Version") - Integer(Member(base, "RoundTemplate"), "Version");
    formats["Version"] = Integer(other, "Version") + std::max<int64_t>(choices, 0);
    if (!HasOtherFormats(base, sent) || !HasOtherFormats(base, current))
        return;
    for (char const* name : Formats) {
        if (!Member(own, name).is_null())
            formats[name] = Member(own, name);
    }
}

// Everybody whom the choice knows sits where it says.
void SeatByChoice(JsonObject const& chosen, JsonObject& merged)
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
            bool const isHere = seat->second.Groups.contains(Integer(group, "Id"));
            place.as_object()["IsDeleted"] = !isHere;
            if (isHere)
                place.as_object()["Order"] = Member(Find(List(known, "Players"), "UserId", seat->first), "Order");
            isManned |= isHere;
        }
        if (!isManned)
            continue;
        for (Json& place : EditList(group.as_object(), "Players")) { // Some may have left a removed group for another.
            int64_t const userId = Integer(place, "UserId");
            if (IsDeleted(group) && !seats.contains(userId) && HasPlace(merged, Integer(group, "RoundId"), userId))
                place.as_object()["IsDeleted"] = true;
        }
        group.as_object()["IsDeleted"] = false;
    }
}

// Two phones may have chosen formats at once, or other teams or groups for the same players. Half of each choice would be
// pairs of three, or a side format that doesn't go with the primary one. So the sender's stands whole, but the teams come
// with a new format.
void KeepChoiceWhole(JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    bool const isTournament = Member(merged, "RoundTemplate").is_object(); // The server passes its formats on.
    bool const hasSentFormats = HasOtherFormats(base, sent);
    bool const hadOtherFormats = HasOtherFormats(base, current);
    if (hasSentFormats && hadOtherFormats && !isTournament) {
        for (Json& round : EditList(merged, "Rounds")) {
            Json const& own = Find(List(sent, "Rounds"), "Id", Integer(round, "Id"));
            for (char const* name : Formats) {
                if (!own.is_null())
                    round.as_object()[name] = Member(own, name);
            }
        }
    }
    Seats const former = FindSeats(base);
    auto const rearranged = FindRearranged(former, FindSeats(sent));
    auto const others = FindRearranged(former, FindSeats(current));
    bool const areSame = std::ranges::any_of(rearranged, [&](int64_t id) { return others.contains(id); });
    bool const needsTeams =
        !isTournament && ((hasSentFormats && !others.empty()) || (hadOtherFormats && !rearranged.empty()));
    if (areSame || needsTeams)
        SeatByChoice(hadOtherFormats && !hasSentFormats ? current : sent, merged);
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

// Who comes back to a group that the other phone has emptied may have lost the tee there.
void KeepTees(JsonObject const& base, JsonObject const& current, JsonObject& merged)
{
    if (base == current || !merged.contains("Groups"))
        return;
    for (Json& group : EditList(merged, "Groups")) {
        Json const& round = Find(List(merged, "Rounds"), "Id", Integer(group, "RoundId"));
        for (Json& place : EditList(group.as_object(), "Players")) {
            Json const& player = Find(List(merged, "Players"), "UserId", Integer(place, "UserId"));
            char const* const gender = Text(player, "Gender") == "female" ? "Women" : "Men";
            Json const& tee = Member(Member(round, "DefaultTeeboxId"), gender);
            if (!IsDeleted(place) && Integer(place, "TeeboxId") == 0 && !tee.is_null())
                place.as_object()["TeeboxId"] = tee;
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

// While one phone moved a round to another day, the other may have added a group, or chosen the tee time of one. Its
// distance from the start of the round stays. Of two groups that both phones let start together without knowing, the one
// waits that only one of them has, but never one that has ended for one that hasn't.
void KeepTeeTimes(JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    if (!merged.contains("Rounds") || !merged.contains("Groups"))
        return;
    auto const timeOf = [](JsonObject const& game, char const* list, int64_t id) {
        Json const* const item = FindItem(List(game, list), "Id", id); // The other phone may have kept it.
        return item ? FromIso(Text(*item, "StartTime")) : std::nullopt;
    };
    std::map<int64_t, int64_t> lastTimes; // By round.
    for (Json& group : EditList(merged, "Groups")) {
        int64_t const id = Integer(group, "Id"), roundId = Integer(group, "RoundId");
        auto const own = timeOf(sent, "Groups", id);
        bool const isOwn = own && own != timeOf(base, "Groups", id);
        auto const planned = timeOf(isOwn ? sent : current, "Rounds", roundId);
        auto const start = timeOf(merged, "Rounds", roundId);
        auto const time = FromIso(Text(group, "StartTime"));
        if (planned && start && time && planned != start)
            group.as_object()["StartTime"] = ToIso(*time + *start - *planned);
        if (!IsDeleted(group))
            lastTimes[roundId] = std::max(lastTimes[roundId], FromIso(Text(group, "StartTime")).value_or(0));
    }
    auto const isIn = [](JsonObject const& game, int64_t id) {
        Json const& group = Find(List(game, "Groups"), "Id", id);
        return !group.is_null() && !IsDeleted(group);
    };
    auto const startTogether = [&](JsonObject const& game, int64_t one, int64_t other) {
        return isIn(game, one) && isIn(game, other) && timeOf(game, "Groups", one) == timeOf(game, "Groups", other);
    };
    auto const hasEnded = [](Json const& group) { return Text(group, "Status") == "closed"; };
    for (Json& group : EditList(merged, "Groups")) {
        int64_t const id = Integer(group, "Id"), roundId = Integer(group, "RoundId");
        bool const isKnown = isIn(base, id) && isIn(sent, id) && isIn(current, id);
        auto const waitsFor = [&](Json const& other) {
            return Integer(other, "RoundId") == roundId && !IsDeleted(other) && Integer(other, "Id") != id
                && Integer(other, "StartHole") == Integer(group, "StartHole")
                && FromIso(Text(other, "StartTime")) == FromIso(Text(group, "StartTime"))
                && !startTogether(sent, id, Integer(other, "Id")) && !startTogether(current, id, Integer(other, "Id"))
                && (hasEnded(other) == hasEnded(group) ? !isKnown : hasEnded(other));
        };
        if (IsDeleted(group) || std::ranges::none_of(List(merged, "Groups"), waitsFor))
            continue;
        Json const& round = Find(List(merged, "Rounds"), "Id", roundId);
        int64_t const interval = Integer(Member(round, "GenericConfig"), "StartTimeInterval");
        lastTimes[roundId] += interval < 1 ? UsualInterval : interval;
        group.as_object()["StartTime"] = ToIso(lastTimes[roundId]);
    }
}

// Both phones may have added a group by the same number, or one of them may have kept a group that the other has removed.
// The groups of the round are then numbered anew, in the order of their tee times.
void KeepNumbersOfGroups(JsonObject& merged)
{
    if (!merged.contains("Groups"))
        return;
    for (Json const& round : List(merged, "Rounds")) {
        JsonArray& groups = EditList(merged, "Groups");
        auto const isOfRound = [&](Json const& group) { return Integer(group, "RoundId") == Integer(round, "Id"); };
        std::set<std::string> names;
        bool const hasTwins = std::ranges::any_of(groups, [&](Json const& group) {
            std::string const name = Text(group, "Name");
            return isOfRound(group) && !IsDeleted(group) && !name.empty() && !names.insert(name).second;
        });
        if (!hasTwins)
            continue;
        auto const others = std::stable_partition(groups.begin(), groups.end(), isOfRound);
        std::stable_sort(groups.begin(), others, [](Json const& left, Json const& right) {
            return FromIso(Text(left, "StartTime")) < FromIso(Text(right, "StartTime"));
        });
        int number = 0;
        for (auto group = groups.begin(); group != others; ++group) {
            if (!IsDeleted(*group))
                group->as_object()["Name"] = "Group " + std::to_string(++number);
        }
    }
}

// Rounds stand in the order in which they are played, and a game begins with its first one.
void KeepRoundsInOrder(JsonObject const& current, JsonObject& merged)
{
    auto const startOf = [](Json const& round) { return FromIso(Text(round, "StartTime")).value_or(INT64_MAX); };
    auto const findStart = [&](JsonObject const& game) {
        int64_t first = INT64_MAX;
        for (Json const& round : List(game, "Rounds"))
            first = IsDeleted(round) ? first : std::min(first, startOf(round));
        return first;
    };
    if (!merged.contains("Rounds") || !std::ranges::is_sorted(List(current, "Rounds"), {}, startOf))
        return;
    std::ranges::stable_sort(EditList(merged, "Rounds"), {}, startOf);
    int64_t const start = findStart(merged), former = findStart(current);
    bool const followsRounds = former == INT64_MAX || former == startOf(current);
    if (followsRounds && startOf(merged) != start && start != INT64_MAX)
        merged["StartTime"] = ToIso(start);
}

}

JsonObject MergeGame(
    Database& database, Game const& game, JsonObject const& base, JsonObject const& sent, JsonObject const& current)
{
    JsonObject merged = MergeChanges(base, sent, current).as_object();
    bool const isTournament = Text(game.Record, "TournamentType") == "user";
    KeepFormatsOfTournament(base, sent, current, merged);
    if (!IsOfEvent(game) || (isTournament && (TeamSizeIn(base) > 1 || TeamSizeIn(merged) > 1)))
        KeepChoiceWhole(base, sent, current, merged);
    KeepOnePlace(sent, merged);
    if (isTournament)
        SettleTournament(database, game, base, sent, current, merged);
    KeepCorrectionsOfMoved(base, sent, current, merged);
    KeepCourseWhole(database, base, merged);
    KeepTees(base, current, merged);
    KeepHolesOfRound(merged);
    KeepRoundsInOrder(current, merged);
    if (IsMatchUnderWay(game))
        SettleMatches(database, game.Id, sent, merged, HasOtherFormats(base, sent) || HasOtherFormats(base, current));
    return merged;
}

void KeepFixedFormats(Database& database, Game const& game, JsonObject const& base, JsonObject& sent)
{
    if (Text(game.Record, "TournamentType") != "user" || !HasOtherFormats(base, sent))
        return;
    int64_t const teamSize = TeamSizeIn(sent);
    bool const hasOtherTeams = teamSize > 1 && teamSize != TeamSizeIn(base);
    std::set<int64_t> const played = FindPlayedGroups(database, game);
    auto const isFixed = [&](Json const& group) {
        Json const& round = Find(List(game.Record, "Rounds"), "Id", Integer(group, "RoundId"));
        return !round.is_null() && played.contains(Integer(group, "Id"))
            && (hasOtherTeams || IsRoundCompleted(game, round)
                || Find(List(sent, "Groups"), "Id", Integer(group, "Id")).is_null());
    };
    if (std::ranges::none_of(List(game.Record, "Groups"), isFixed))
        return;
    sent["RoundTemplate"] = Member(base, "RoundTemplate");
    for (Json& round : EditList(sent, "Rounds")) {
        Json const& former = Find(List(base, "Rounds"), "Id", Integer(round, "Id"));
        for (char const* name : Formats) {
            if (!former.is_null())
                round.as_object()[name] = Member(former, name);
        }
    }
    for (Json& player : EditList(sent, "Players")) {
        if (Json const* const former = FindItem(List(base, "Players"), "UserId", Integer(player, "UserId")))
            player.as_object()["Team"] = Member(*former, "Team");
    }
    for (char const* list : {"Groups", "Teams"})
        sent[list] = List(base, list);
}

void ScheduleGroups(JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    KeepTeeTimes(base, sent, current, merged);
    KeepNumbersOfGroups(merged);
}

}
