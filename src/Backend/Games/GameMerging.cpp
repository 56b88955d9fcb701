#include "Backend/Games/GameMerging.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <set>
#include <utility>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/EventSeating.h"
#include "Backend/Games/GameRecord.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Backend/Games/ThreeWayMerge.h"
#include "Backend/Time.h"

namespace Lark::Backend {

namespace {

constexpr int64_t UsualInterval = 600; // Seconds from group to group.

// Two phones may have put a golfer into different groups of a round. They stay where the sender has put them, and
// whoever isn't in the game, or not any more, has no place.
void KeepOnePlace(KnownGame const& sent, EditedGame const& merged)
{
    std::map<std::pair<int64_t, int64_t>, PlaceView<Json>> places; // By round and golfer.
    for (auto const group : merged.Groups()) {
        auto const own = sent.FindGroup(group.Id());
        for (auto const place : group.Places()) {
            if (!merged.FindPlayer(place.UserId())) {
                place.SetIn(false);
                continue;
            }
            auto const [other, isFirst] = places.emplace(std::pair(group.RoundId(), place.UserId()), place);
            if (!isFirst)
                (own.FindPlace(place.UserId()) ? std::exchange(other->second, place) : place).SetIn(false);
        }
    }
}

// While one phone removed the last player of a team, the other may have put friends into it.
void KeepTeamsOfPlayers(EditedGame const& merged)
{
    for (auto const player : merged.Players()) {
        if (auto const team = FindIn(merged.AllTeams(), player.TeamId()); team && !team.IsIn())
            team.SetIn(true);
    }
}

using Places = std::map<std::pair<int64_t, int64_t>, PlaceView<Json const>>; // By round and golfer.

Places FindPlacesOfGolfers(KnownGame const& game)
{
    Places places;
    for (auto const group : game.Groups()) {
        for (auto const place : group.Places())
            places.emplace(std::pair(group.RoundId(), place.UserId()), place);
    }
    return places;
}

// One phone may have corrected a golfer's handicap while another moved the golfer to a new place, with the former one.
void KeepCorrectionsOfMoved(
    KnownGame const& base, KnownGame const& sent, KnownGame const& current, EditedGame const& merged)
{
    Places const formerPlaces = FindPlacesOfGolfers(base);
    Places const sentPlaces = FindPlacesOfGolfers(sent);
    Places const otherPlaces = FindPlacesOfGolfers(current);
    for (auto const group : merged.AllGroups()) {
        for (auto const place : group.Places()) {
            std::pair const key(group.RoundId(), place.UserId());
            auto const former = formerPlaces.find(key);
            auto const own = sentPlaces.find(key);
            auto const other = otherPlaces.find(key);
            if (former == formerPlaces.end() || own == sentPlaces.end() || other == otherPlaces.end())
                continue;
            for (char const* name : {"Hcp", "HcpStatus", "TeeboxId"}) {
                Json const value =
                    MergeChanges(former->second.Get(name), own->second.Get(name), other->second.Get(name));
                if (!value.is_null())
                    place.Set(name, value);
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

Seats FindSeats(KnownGame const& game)
{
    Seats seats;
    for (auto const player : game.Players())
        seats[player.UserId()].TeamId = player.TeamId();
    for (auto const group : game.Groups()) {
        for (auto const place : group.Places())
            seats[place.UserId()].Groups.insert(group.Id());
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

bool HasOtherFormats(KnownGame const& former, KnownGame const& present)
{
    auto const differ = [](auto const& one, auto const& other) {
        return one && other
            && (one.Number("PrimaryGame") != other.Number("PrimaryGame")
                || one.Number("SecondaryGame") != other.Number("SecondaryGame"));
    };
    return differ(former.Template(), present.Template())
        || std::ranges::any_of(
            former.AllRounds(), [&](auto const& round) { return differ(round, present.FindRound(round.Id())); });
}

// Two devices may have chosen the formats of a tournament. The sender's stand whole, and count as new, so that all rounds
// get them.
void KeepFormatsOfTournament(
    KnownGame const& base, KnownGame const& sent, KnownGame const& current, EditedGame const& merged)
{
    auto const own = sent.Template(), other = current.Template();
    if (!own || !other)
        return;
    auto const formats = merged.Template();
    int64_t const choices = own.Number("Version") - base.Template().Number("Version");
    formats.Set("Version", other.Number("Version") + std::max<int64_t>(choices, 0));
    if (!HasOtherFormats(base, sent) || !HasOtherFormats(base, current))
        return;
    for (char const* name : Formats) {
        if (!own.Get(name).is_null())
            formats.Set(name, own.Get(name));
    }
}

// Everybody whom the choice knows sits where it says.
void SeatByChoice(KnownGame const& chosen, EditedGame const& merged)
{
    Seats const seats = FindSeats(chosen);
    for (auto const player : merged.AllPlayers()) {
        if (seats.contains(player.UserId()))
            player.Set("Team", chosen.FindPlayer(player.UserId()).Get("Team"));
    }
    for (auto const team : merged.AllTeams()) {
        if (auto const known = FindIn(chosen.AllTeams(), team.Id()))
            team.SetIn(known.IsIn());
    }
    for (auto const group : merged.AllGroups()) {
        auto const known = chosen.FindGroup(group.Id());
        bool isManned = false;
        for (auto const place : group.AllPlaces()) {
            auto const seat = seats.find(place.UserId());
            if (seat == seats.end())
                continue;
            bool const isHere = seat->second.Groups.contains(group.Id());
            place.SetIn(isHere);
            if (isHere)
                place.Set("Order", known.FindPlace(seat->first).Get("Order"));
            isManned |= isHere;
        }
        if (!isManned)
            continue;
        for (auto const place : group.AllPlaces()) { // Some may have left a removed group for another.
            if (!group.IsIn() && !seats.contains(place.UserId()) && merged.HasPlace(group.RoundId(), place.UserId()))
                place.SetIn(false);
        }
        group.SetIn(true);
    }
}

// Two phones may have chosen formats at once, or other teams or groups for the same players. Half of each choice would be
// pairs of three, or a side format that doesn't go with the primary one. So the sender's stands whole, but the teams come
// with a new format.
void KeepChoiceWhole(KnownGame const& base, KnownGame const& sent, KnownGame const& current, EditedGame const& merged)
{
    bool const isTournament = bool(merged.Template()); // The server passes its formats on.
    bool const hasSentFormats = HasOtherFormats(base, sent);
    bool const hadOtherFormats = HasOtherFormats(base, current);
    if (hasSentFormats && hadOtherFormats && !isTournament) {
        for (auto const round : merged.AllRounds()) {
            auto const own = sent.FindRound(round.Id());
            for (char const* name : Formats) {
                if (own)
                    round.Set(name, own.Get(name));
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
// Or it has kept a course for long, whose tees the club has replaced. Then the usual ones count.
void KeepCourseWhole(Database& database, KnownGame const& base, JsonObject& record)
{
    EditedGame const merged(record);
    for (auto const round : merged.AllRounds()) {
        auto const former = base.FindRound(round.Id());
        int64_t const courseId = round.Number("CourseId");
        if (courseId == 0)
            continue;
        bool const isOther = former && courseId != former.Number("CourseId");
        Json const scorecard = ReadCourseOfRound(database, record, *round.Data).at("Scorecard");
        auto const settle = [&](ItemView<Json> const& chooser, char const* name, Json const& usual) {
            int64_t const tee = chooser.Number(name);
            if (tee != 0 && Find(List(scorecard, "Teeboxes"), "Id", tee).is_null())
                chooser.Set(name, usual);
        };
        if (isOther && List(scorecard, "Holes").size() < 18 && round.Get("GenericConfig").is_object())
            round.Data->at("GenericConfig").as_object()["HolesToPlay"] = "f9";
        if (round.Get("DefaultTeeboxId").is_object()) {
            for (char const* name : {"Men", "Women"})
                settle({&round.Data->at("DefaultTeeboxId")}, name, Member(Member(scorecard, "DefaultTeeboxId"), name));
        }
        for (auto const group : merged.AllGroups()) {
            if (group.RoundId() != round.Id())
                continue;
            for (auto const place : group.AllPlaces())
                settle(place, "TeeboxId", UsualTee(round, merged.FindPlayer(place.UserId())));
        }
    }
}

// A player who comes back to a group that the other phone has emptied may have lost the tee there.
void KeepTees(EditedGame const& merged)
{
    for (auto const group : merged.AllGroups()) {
        auto const round = merged.FindRound(group.RoundId());
        for (auto const place : group.Places()) {
            Json const& tee = UsualTee(round, merged.FindPlayer(place.UserId()));
            if (place.Number("TeeboxId") == 0 && !tee.is_null())
                place.Set("TeeboxId", tee);
        }
    }
}

// While one phone chose nine holes, the other may have chosen one of the other nine for a start. That is now on the first
// hole.
void KeepHolesOfRound(EditedGame const& merged)
{
    for (auto const round : merged.AllRounds()) {
        std::string const holes = Text(round.Get("GenericConfig"), "HolesToPlay");
        if (holes != "f9" && holes != "b9")
            continue;
        int64_t const first = holes == "f9" ? 1 : 10;
        auto const isPlayed = [&](int64_t hole) { return hole >= first && hole < first + 9; };
        auto const settle = [&](ItemView<Json> const& starting, char const* name) {
            if (!isPlayed(starting.Number(name)))
                starting.Set(name, first);
        };
        settle({&round.Data->at("GenericConfig")}, "DefaultStartHole");
        for (auto const group : merged.AllGroups()) {
            if (group.RoundId() == round.Id())
                settle(group, "StartHole");
        }
    }
}

// While one phone moved a round to another day, the other may have added a group, or chosen the tee time of one. Its
// distance from the start of the round stays. Of two groups that both phones let start together without knowing, the one
// waits that only one of them has, but never one that has ended for one that hasn't.
void KeepTeeTimes(KnownGame const& base, KnownGame const& sent, KnownGame const& current, EditedGame const& merged)
{
    std::map<int64_t, int64_t> lastTimes; // By round.
    for (auto const group : merged.AllGroups()) {
        auto const own = FindIn(sent.AllGroups(), group.Id()).StartTime();
        bool const isOwn = own && own != FindIn(base.AllGroups(), group.Id()).StartTime();
        auto const planned = FindIn((isOwn ? sent : current).AllRounds(), group.RoundId()).StartTime();
        auto const start = FindIn(merged.AllRounds(), group.RoundId()).StartTime();
        auto const time = group.StartTime();
        if (planned && start && time && planned != start)
            group.Set("StartTime", ToIso(*time + *start - *planned));
        if (group.IsIn())
            lastTimes[group.RoundId()] = std::max(lastTimes[group.RoundId()], group.StartTime().value_or(0));
    }
    auto const startTogether = [&](KnownGame const& game, auto const& one, auto const& other) {
        auto const first = game.FindGroup(one.Id()), second = game.FindGroup(other.Id());
        return first && second && first.StartTime() == second.StartTime();
    };
    for (auto const group : merged.Groups()) {
        bool const isKnown = std::ranges::all_of(
            std::array{base, sent, current}, [&](auto const& game) { return bool(game.FindGroup(group.Id())); });
        auto const waitsFor = [&](auto const& other) {
            return other.RoundId() == group.RoundId() && other.Id() != group.Id()
                && other.Number("StartHole") == group.Number("StartHole") && other.StartTime() == group.StartTime()
                && !startTogether(sent, group, other) && !startTogether(current, group, other)
                && (other.HasEnded() == group.HasEnded() ? !isKnown : other.HasEnded());
        };
        if (std::ranges::none_of(merged.Groups(), waitsFor))
            continue;
        auto const round = merged.FindRound(group.RoundId());
        int64_t const interval = Integer(round.Get("GenericConfig"), "StartTimeInterval");
        int64_t& lastTime = lastTimes[group.RoundId()];
        lastTime += interval < 1 ? UsualInterval : interval;
        group.Set("StartTime", ToIso(lastTime));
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
    KnownGame const former(base), own(sent), other(current);
    EditedGame const next(merged);
    bool const isTournament = Text(game.Record, "TournamentType") == "user";
    KeepFormatsOfTournament(former, own, other, next);
    if (!IsOfEvent(game) || (isTournament && (TeamSizeIn(base) > 1 || TeamSizeIn(merged) > 1)))
        KeepChoiceWhole(former, own, other, next);
    KeepOnePlace(own, next);
    if (isTournament)
        SettleTournament(database, game, base, sent, current, merged);
    else
        KeepTeamsOfPlayers(next);
    KeepCorrectionsOfMoved(former, own, other, next);
    KeepCourseWhole(database, former, merged);
    if (base != current)
        KeepTees(next);
    KeepHolesOfRound(next);
    KeepRoundsInOrder(current, merged);
    if (IsMatchUnderWay(game))
        SettleMatches(database, game.Id, sent, merged, HasOtherFormats(former, own) || HasOtherFormats(former, other));
    return merged;
}

void KeepFixedFormats(Database& database, Game const& game, JsonObject const& base, JsonObject& sent)
{
    KnownGame const former(base), stored(game.Record);
    EditedGame const own(sent);
    bool const isTournament = Text(game.Record, "TournamentType") == "user";
    if ((!isTournament && game.ParentId == 0) || !HasOtherFormats(former, KnownGame(sent)))
        return;
    int64_t const teamSize = TeamSizeIn(sent);
    bool const hasOtherTeams = teamSize > 1 && teamSize != TeamSizeIn(base);
    std::set<int64_t> const finished = FindFinishedGroups(database, game);
    auto const isFixed = [&](auto const& group) {
        auto const round = stored.FindRound(group.RoundId());
        return round && finished.contains(group.Id())
            && ((isTournament && (hasOtherTeams || IsRoundCompleted(game, *round.Data))) || !own.FindGroup(group.Id()));
    };
    if (std::ranges::none_of(stored.AllGroups(), isFixed))
        return;
    if (isTournament)
        sent["RoundTemplate"] = Member(base, "RoundTemplate");
    for (auto const round : own.AllRounds()) {
        auto const before = former.FindRound(round.Id());
        for (char const* name : Formats) {
            if (before)
                round.Set(name, before.Get(name));
        }
    }
    for (auto const player : own.AllPlayers()) {
        if (auto const before = FindIn(former.AllPlayers(), player.UserId()))
            player.Set("Team", before.Get("Team"));
    }
    for (char const* list : {"Groups", "Teams"})
        sent[list] = List(base, list);
}

void ScheduleGroups(JsonObject const& base, JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    KeepTeeTimes(KnownGame(base), KnownGame(sent), KnownGame(current), EditedGame(merged));
    KeepNumbersOfGroups(merged);
}

}
