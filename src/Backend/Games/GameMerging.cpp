#include "Backend/Games/GameMerging.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/GameChecks.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Backend/Games/ThreeWayMerge.h"
#include "Backend/Time.h"
#include "Scoring/Formats.h"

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
        if (isManned)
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

constexpr int64_t PlacesInGroup = 4;

JsonObject NoTeam() { return {{"Id", 0}, {"Order", 0}}; }

int64_t TeamOf(Json const& player) { return Integer(Member(player, "Team"), "Id"); }

// How many players of a tournament make a team, or 1 if they aren't put into teams before these are put into groups.
int64_t TeamSizeIn(JsonObject const& game)
{
    Json const& formats = Member(game, "RoundTemplate");
    int const primary = Scoring::TeamSizeOf(int(Integer(Member(formats, "PrimaryConfig"), "Id")));
    int const side = Scoring::TeamSizeOf(int(Integer(Member(formats, "SecondaryConfig"), "Id")));
    return primary > 1 && side > 1 ? std::min(primary, side) : std::max(primary, side);
}

// The organiser of a tournament may use two devices. Whom one has put into a team that the other has removed is in the pool
// again, in every round.
void SettleTeams(JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    if (!merged.contains("Groups"))
        return;
    std::set<int64_t> placed, freed;
    for (auto const& [key, place] : FindPlacesOfGolfers(merged)) {
        if (Integer(*place, "TeamId") == 0)
            placed.insert(key.second);
    }
    auto const findTeam = [&](Json const& membership) {
        return FindItem(List(merged, "Teams"), "Id", Integer(membership, "Id"));
    };
    for (Json& player : EditList(merged, "Players")) {
        int64_t const userId = Integer(player, "UserId");
        Json& membership = player.as_object()["Team"];
        if (Integer(membership, "Id") == 0 && placed.contains(userId)) {
            // One has taken the player out of the round, and out of the team, whom the other has moved.
            Json const& former = Member(Find(List(current, "Players"), "UserId", userId), "Team");
            Json const& chosen = Member(Find(List(sent, "Players"), "UserId", userId), "Team");
            Json const& kept = Integer(chosen, "Id") != 0 ? chosen : former;
            if (auto const* const team = findTeam(kept); team && !IsDeleted(*team))
                membership = kept;
        } else if (auto const* const team = findTeam(membership); team && IsDeleted(*team)) {
            membership = JsonObject{{"Id", 0}, {"Order", 0}};
            freed.insert(userId);
        }
    }
    for (Json& group : EditList(merged, "Groups")) {
        for (Json& place : EditList(group.as_object(), "Players")) {
            if (freed.contains(Integer(place, "UserId")) && Integer(place, "TeamId") == 0)
                place.as_object()["IsDeleted"] = true;
        }
    }
}

bool IsInSlot(JsonObject const& game, Json const& group, JsonObject const& place)
{
    Json const& there = Find(
        List(Find(List(game, "Groups"), "Id", Integer(group, "Id")), "Players"), "UserId", Integer(place, "UserId"));
    return Integer(there, "Order") == Integer(place, "Order");
}

// Who has been put into a place that the organiser's other device has given away stays there, and the former one gets the
// next free place of the group, or is in the pool again.
void SettleGroups(JsonObject const& sent, JsonObject& merged)
{
    if (!merged.contains("Groups"))
        return;
    for (Json& group : EditList(merged, "Groups")) {
        if (IsDeleted(group))
            continue;
        std::map<int64_t, JsonObject*> slots;
        std::vector<JsonObject*> displaced;
        for (Json& place : EditList(group.as_object(), "Players")) {
            int64_t const slot = Integer(place, "Order");
            if (IsDeleted(place))
                continue;
            JsonObject* leaving = &place.as_object();
            auto const [other, isFree] = slots.emplace(slot, leaving);
            if (isFree || slot == 0)
                continue;
            if (IsInSlot(sent, group, *leaving))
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

// Nobody can be scored without a team. Where players have no partners, any team does.
void EnsureTeams(Database& database, Game const& game, JsonObject& merged)
{
    JsonArray& teams = EditList(merged, "Teams");
    for (Json& player : EditList(merged, "Players")) {
        auto const isHere = [&](Json const& group) {
            Json const& place = Find(List(group, "Players"), "UserId", Integer(player, "UserId"));
            return !IsDeleted(group) && !place.is_null() && !IsDeleted(place) && Integer(place, "TeamId") == 0;
        };
        if (IsDeleted(player) || Flag(player, "HasLeft") || TeamOf(player) != 0
            || std::ranges::none_of(List(merged, "Groups"), isHere))
            continue;
        auto const hasRoom = [&](Json const& team) {
            auto const isMember = [&](Json const& other) { return TeamOf(other) == Integer(team, "Id"); };
            return std::ranges::count_if(List(merged, "Players"), isMember) < PlacesInGroup;
        };
        auto team = std::ranges::find_if(teams, hasRoom);
        if (team == teams.end()) {
            int64_t const id = MakeTeamId(database);
            AddGamePart(database, game.Id, "Teams", id);
            team = teams.insert(teams.end(), JsonObject{{"Id", id}, {"Name", ""}});
        }
        team->as_object()["IsDeleted"] = false;
        player.as_object()["Team"] = JsonObject{{"Id", Integer(*team, "Id")}, {"Order", 0}};
    }
}

// Both devices may have filled the same team. Those stay whom the sender has put there, as many as the formats allow, or as
// one of the devices has let in.
void LimitTeams(JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    int64_t const teamSize = TeamSizeIn(merged);
    if (teamSize < 2 || !merged.contains("Groups") || !merged.contains("Teams"))
        return;
    auto const countIn = [](JsonObject const& game, int64_t teamId) {
        return std::ranges::count_if(
            List(game, "Players"), [&](Json const& player) { return !IsDeleted(player) && TeamOf(player) == teamId; });
    };
    std::map<int64_t, std::vector<JsonObject*>> members;
    for (Json& player : EditList(merged, "Players")) {
        if (Flag(player, "HasLeft"))
            player.as_object()["Team"] = NoTeam();
        else if (!IsDeleted(player) && TeamOf(player) != 0)
            members[TeamOf(player)].push_back(&player.as_object());
    }
    for (auto& [teamId, players] : members) {
        std::ranges::stable_partition(players, [&, id = teamId](JsonObject* player) {
            return TeamOf(Find(List(sent, "Players"), "UserId", Integer(*player, "UserId"))) == id;
        });
        int64_t const limit = std::max({teamSize, countIn(sent, teamId), countIn(current, teamId)});
        for (size_t index = size_t(limit); index < players.size(); ++index)
            (*players[index])["Team"] = NoTeam();
    }
}

// Fills a group with whole teams. Who had a place there before finds it again.
void Fill(JsonObject& group, JsonObject const& merged, std::vector<int64_t> const& teams, auto const& isFree)
{
    JsonArray& places = EditList(group, "Players");
    Json const& tees = Member(Find(List(merged, "Rounds"), "Id", Integer(group, "RoundId")), "DefaultTeeboxId");
    std::vector<int64_t> seated; // Partners stand together.
    for (int64_t const teamId : teams) {
        for (Json const& player : List(merged, "Players")) {
            int64_t const userId = Integer(player, "UserId");
            if (IsDeleted(player) || Flag(player, "HasLeft") || TeamOf(player) != teamId || !isFree(userId))
                continue;
            seated.push_back(userId);
            if (!FindItem(places, "UserId", userId))
                places.push_back(JsonObject{{"UserId", userId}, {"Order", 0}, {"Hcp", Member(player, "Hcp")},
                    {"HcpStatus", "NONE"}, {"IsDeleted", true},
                    {"TeeboxId", Member(tees, Text(player, "Gender") == "female" ? "Women" : "Men")}});
        }
    }
    std::set<int64_t> slots;
    bool isChanged = false;
    for (Json const& place : places) {
        bool const isSeated = std::ranges::count(seated, Integer(place, "UserId")) > 0;
        isChanged |= isSeated == IsDeleted(place) || (isSeated && !slots.insert(Integer(place, "Order")).second);
    }
    if (!isChanged)
        return;
    for (Json& place : places) {
        auto const seat = std::ranges::find(seated, Integer(place, "UserId"));
        place.as_object()["IsDeleted"] = seat == seated.end();
        if (seat != seated.end())
            place.as_object()["Order"] = seat - seated.begin() + 1;
    }
}

// One device may have changed a team while the other put it into a group. Each team plays whole and in one group of a
// round, if there is room for it, and is in the pool otherwise.
void SeatTeams(JsonObject const& sent, JsonObject& merged, std::set<int64_t> const& fixed, int64_t teamSize)
{
    auto const teamAt = [&](Json const& place) {
        Json const& player = Find(List(merged, "Players"), "UserId", Integer(place, "UserId"));
        return IsDeleted(place) || player.is_null() || IsDeleted(player) ? 0 : TeamOf(player);
    };
    std::set<std::pair<int64_t, int64_t>> hasPlayed; // By round and golfer.
    std::map<std::pair<int64_t, int64_t>, int64_t> groups; // By round and team.
    for (Json const& group : List(merged, "Groups")) {
        Json const& own = Find(List(sent, "Groups"), "Id", Integer(group, "Id"));
        for (Json const& place : List(group, "Players")) {
            int64_t const roundId = Integer(group, "RoundId"), userId = Integer(place, "UserId");
            if (IsDeleted(group) || teamAt(place) == 0)
                continue;
            if (fixed.contains(Integer(group, "Id"))) {
                hasPlayed.emplace(roundId, userId);
                continue;
            }
            auto const [known, isFirst] = groups.emplace(std::pair(roundId, teamAt(place)), Integer(group, "Id"));
            Json const& chosen = Find(List(own, "Players"), "UserId", userId);
            if (!isFirst && !chosen.is_null() && !IsDeleted(chosen))
                known->second = Integer(group, "Id");
        }
    }
    for (Json& group : EditList(merged, "Groups")) {
        if (IsDeleted(group) || fixed.contains(Integer(group, "Id")))
            continue;
        int64_t const roundId = Integer(group, "RoundId");
        std::vector<std::pair<int64_t, int64_t>> teams; // With the slots of their players.
        for (Json const& place : List(group, "Players")) {
            int64_t const teamId = teamAt(place);
            if (teamId != 0 && groups.at({roundId, teamId}) == Integer(group, "Id"))
                teams.emplace_back(Integer(place, "Order"), teamId);
        }
        std::ranges::stable_sort(teams, {}, &std::pair<int64_t, int64_t>::first);
        std::vector<int64_t> seated;
        for (auto const& [slot, teamId] : teams) {
            if (std::ranges::count(seated, teamId) == 0 && std::ssize(seated) < PlacesInGroup / teamSize)
                seated.push_back(teamId);
        }
        Fill(group.as_object(), merged, seated, [&](int64_t userId) { return !hasPlayed.contains({roundId, userId}); });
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

// ---- The matches of a round, whose groups have four slots. Slots 1 and 2 share a team, and so do 3 and 4.

Json* FindPlayer(JsonObject& round, JsonObject const& place)
{
    return FindItem(EditList(round, "Players"), "UserId", Integer(place, "UserId"));
}

JsonObject& EditTeamOf(JsonObject& round, JsonObject const& place)
{
    Json& team = FindPlayer(round, place)->as_object()["Team"];
    return team.is_object() ? team.as_object() : team.emplace_object();
}

bool HasPlayers(JsonObject const& round, int64_t teamId)
{
    return std::ranges::any_of(List(round, "Players"),
        [&](Json const& player) { return !IsDeleted(player) && Integer(Member(player, "Team"), "Id") == teamId; });
}

// The one who stays takes the other's team, with its scores.
void MakeWay(JsonObject& round, JsonObject& leaving, JsonObject const& staying)
{
    leaving["IsDeleted"] = true;
    JsonObject& team = EditTeamOf(round, leaving);
    if (Integer(team, "Id") != 0)
        EditTeamOf(round, staying) = team;
    team = {{"Id", 0}, {"Order", 0}};
}

// Gives the players of two slots a team that nobody else has.
void ShareTeam(Database& database, int64_t gameId, JsonObject& round, std::vector<JsonObject*> const& teams)
{
    std::set<int64_t> formerIds;
    for (JsonObject* const team : teams) {
        formerIds.insert(Integer(*team, "Id"));
        (*team)["Id"] = 0;
    }
    formerIds.erase(0);
    if (teams.empty())
        return;
    auto const free = std::ranges::find_if(formerIds, [&](int64_t id) { return !HasPlayers(round, id); });
    int64_t const sharedId = free != formerIds.end() ? *free : MakeTeamId(database);
    for (JsonObject* const team : teams)
        (*team)["Id"] = sharedId;

    JsonArray& all = EditList(round, "Teams");
    if (free == formerIds.end()) {
        AddGamePart(database, gameId, "Teams", sharedId);
        all.push_back(JsonObject{{"Id", sharedId}, {"Name", ""}});
    } else if (Json* const team = FindItem(all, "Id", sharedId)) {
        team->as_object()["IsDeleted"] = false; // The other phone may have removed it.
    }
    for (int64_t const id : formerIds) {
        if (Json* const team = HasPlayers(round, id) ? nullptr : FindItem(all, "Id", id))
            team->as_object()["IsDeleted"] = true;
    }
}

// Opponents share a team in singles, and partners in all other formats.
int64_t SideOfSlot(JsonObject const& round, int64_t slot)
{
    bool const isSingles = Integer(List(round, "Rounds").at(0), "PrimaryGame") == Scoring::SinglesFormat;
    return (isSingles ? slot % 2 == 1 : slot <= 2) ? 1 : 2;
}

// Two phones may have changed the matches of a round at once. Of two players in one slot, the one stays whom the sender
// has put there, and each pair of slots gets a team of its own again. A match that one has made for the format that the
// other has changed loses whoever would play for the wrong side.
void SettleMatches(Database& database, int64_t gameId, JsonObject const& sent, JsonObject& merged, bool hasOtherFormat)
{
    if (!merged.contains("Groups"))
        return;
    for (Json& group : EditList(merged, "Groups")) {
        std::map<int64_t, JsonObject*> slots;
        for (Json& place : EditList(group.as_object(), "Players")) {
            int64_t const slot = Integer(place, "Order");
            JsonObject* player = &place.as_object();
            if (IsDeleted(group) || IsDeleted(place) || slot == 0 || !FindPlayer(merged, *player))
                continue;
            Json const& own = Find(List(sent, "Players"), "UserId", Integer(place, "UserId"));
            auto const sideOf = [](Json const& golfer) { return Integer(Member(golfer, "SuperTeam"), "Id"); };
            int64_t const side = sideOf(*FindPlayer(merged, *player));
            bool const hasOtherSide = !own.is_null() && sideOf(own) != side; // In the event, meanwhile.
            if (hasOtherSide || (hasOtherFormat && side != 0 && side != SideOfSlot(merged, slot))) {
                (*player)["IsDeleted"] = true;
                EditTeamOf(merged, *player) = {{"Id", 0}, {"Order", 0}};
                continue;
            }
            auto const [other, isFree] = slots.emplace(slot, player);
            if (isFree)
                continue;
            if (IsInSlot(sent, group, *player))
                std::swap(player, other->second);
            MakeWay(merged, *player, *other->second);
        }
        for (int64_t const first : {1, 3}) {
            std::vector<JsonObject*> teams;
            for (auto const& [slot, place] : slots) {
                if (slot == first || slot == first + 1)
                    teams.push_back(&EditTeamOf(merged, *place));
            }
            ShareTeam(database, gameId, merged, teams);
        }
    }
}

}

void SettlePlayers(Database& database, Game const& game, JsonObject const& sent, JsonObject& merged)
{
    if (Text(game.Record, "TournamentType") != "user" || !merged.contains("Groups") || !merged.contains("Teams"))
        return;
    int64_t const teamSize = TeamSizeIn(merged);
    if (teamSize < 2)
        return EnsureTeams(database, game, merged);
    std::set<int64_t> fixed = FindPlayedGroups(database, game);
    for (Json const& group : List(merged, "Groups")) {
        bool playsForFormerTeams = false, isWhole = true;
        for (Json const& place : List(group, "Players")) {
            playsForFormerTeams |= !IsDeleted(place) && Integer(place, "TeamId") != 0;
            Json const& team = Find(List(merged, "Teams"), "Id", TeamIdIn(merged, place));
            isWhole &= IsDeleted(place) || (!team.is_null() && !IsDeleted(team));
        }
        if (playsForFormerTeams && isWhole)
            fixed.insert(Integer(group, "Id"));
    }
    SeatTeams(sent, merged, fixed, teamSize);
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
    if (isTournament) {
        SettleTeams(sent, current, merged);
        SettleGroups(sent, merged);
    }
    if (isTournament && base != current) {
        LimitTeams(sent, current, merged);
        SettlePlayers(database, game, sent, merged);
    }
    KeepCorrectionsOfMoved(base, sent, current, merged);
    KeepCourseWhole(database, base, merged);
    KeepTees(base, current, merged);
    KeepHolesOfRound(merged);
    KeepRoundsInOrder(current, merged);
    if (IsMatchUnderWay(game))
        SettleMatches(database, game.Id, sent, merged, HasOtherFormats(base, sent) || HasOtherFormats(base, current));
    return merged;
}

void ScheduleGroups(JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    KeepTeeTimes(base, sent, current, merged);
    KeepNumbersOfGroups(merged);
}

}
