#include "Lark/GameSession/Model/GroupRound.h"

#include <algorithm>
#include <map>
#include <utility>

#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/PlayerUtils.h"
#include "Lark/GameSession/Model/ScoringUnits.h"

namespace Lark::GameSession {

using namespace Game;

namespace {

constexpr char Conceded[] = "conc."; // In place of a match's score.
constexpr size_t MaxMatchesInGroup = 2;
constexpr int LastHole = 18;

std::vector<int64_t> GetEligibleUnits(GroupRound const& round)
{
    auto ids = GetScoringUnits(*round.Event, *round.Group);
    auto const own = GetScoringUnit(*round.Event, *round.Round, round.UserId);
    std::erase_if(ids, [&](int64_t id) {
        return !PlayerUtils::IsEligibleForScoring(*round.Event, round.Round.get(), id)
            || (round.IsClosed() && id != own); // Whose handicap card may still be to come.
    });
    return ids;
}

// Which holes a player or team has played, as places in the group's order of play.
struct Progress {
    std::vector<int> Missing;
    int First = LastHole;
    int Reached = 0; // The place after the last score.
    bool IsOwn = false; // The user's, who is there to enter the next score.
};

// A player who has come late or gone home doesn't hold up the others. Once all are through, what was played before
// somebody was added comes after all.
bool IsAwaited(std::vector<Progress> const& group, Progress const& player, int place)
{
    if (place < player.First && player.Reached > 0) {
        return std::ranges::none_of(group, [&](Progress const& other) { return other.First <= place; })
            || std::ranges::all_of(group, [](Progress const& other) {
                   return std::ranges::all_of(other.Missing, [&](int missing) { return missing < other.First; });
               });
    }
    auto const isAhead = [&](Progress const& other) { return other.Reached >= player.Reached + 2; };
    auto const ahead = size_t(std::ranges::count_if(group, isAhead));
    return place < player.Reached || player.IsOwn || ahead < std::clamp<size_t>(group.size() - 1, 1, 2);
}

}

bool GroupRound::IsClosed() const
{
    return Event->IsCompleted || Round->IsCompleted == true || Group->Status == RoundGroupStatus::Closed;
}

std::vector<std::pair<int64_t, size_t>> GroupRound::CountMissing() const
{
    std::vector<std::pair<int64_t, size_t>> missing;
    for (auto const id : GetEligibleUnits(*this)) {
        if (auto const holes = GetHolesWithoutScore(*Event, *Round, id); !holes.empty())
            missing.emplace_back(id, holes.size());
    }
    return missing;
}

std::vector<OpenHole> GroupRound::OpenHoles(std::vector<int64_t> const& scoredElsewhere) const
{
    auto const count = HolesTypeExtensions::HoleCount(Round->HolesType());
    auto const start = std::max(Group->StartHole(), 1);
    auto const placeOf = [&](int hole) { return (hole - start + count) % count; };
    auto const unitOf = [&](int64_t userId) { return GetScoringUnit(*Event, *Round, userId); };
    auto const own = unitOf(UserId);
    std::map<int64_t, int> begins; // The place of who has joined the group on its way.
    for (auto const& entry : Group->Players) {
        int const place = entry.FirstHole == 0 ? 0 : placeOf(entry.FirstHole);
        auto const unit = begins.try_emplace(unitOf(entry.UserId), place).first;
        unit->second = std::min(unit->second, place);
    }
    std::vector<Progress> players;
    int begun = count; // The first place where anybody has a score.
    for (auto const id : GetEligibleUnits(*this)) {
        Progress player{.IsOwn = id == own};
        for (auto const& score : Event->GetHoleScoresByUserId(Round->Id(), id)) {
            if (score->Unplayed != UnplayedHole::No)
                continue; // Those who have finished a match early aren't ahead of the others.
            player.First = std::min(player.First, placeOf(score->HoleNumber));
            player.Reached = std::max(player.Reached, placeOf(score->HoleNumber) + 1);
        }
        begun = std::min(begun, player.First);
        if (std::ranges::count(scoredElsewhere, id) > 0 || (!player.IsOwn && PlayedGroups::HasLeft(*Event, id)))
            continue;
        for (auto const hole : GetHolesWithoutScore(*Event, *Round, id))
            player.Missing.push_back(placeOf(hole));
        if (player.Reached == 0 && begins[id] > 0)
            player.First = player.Reached = begins[id];
        else if (player.First == begins[id] + 1)
            player.First = begins[id]; // Nobody is late for a single hole: its score was cleared, or forgotten.
        players.push_back(std::move(player));
    }
    std::map<int, bool> places; // And whether somebody is awaited there.
    for (auto const& player : players) {
        for (auto const place : player.Missing)
            places[place] |= IsAwaited(players, player, place);
    }
    std::vector<OpenHole> holes, late;
    for (auto const& [place, isAwaited] : places) {
        // A group of an event can't change where it starts. Sent to another hole, it plays the planned one last.
        bool const isLate = place < begun && begun < count && Event->GetGameEventType() != GameEventType::Single;
        (isLate ? late : holes).push_back({HolesTypeExtensions::Convert(Round->HolesType(), start + place), isAwaited});
    }
    holes.insert(holes.end(), late.begin(), late.end());
    std::ranges::stable_partition(holes, &OpenHole::IsAwaited);
    return holes;
}

bool GroupRound::AwaitsLastScores() const
{
    if (IsClosed())
        return false; // Only a handicap card is left to send, perhaps that of somebody who went home early.
    int const last = HolesTypeExtensions::GetAdjustedLastHole(Round->HolesType(), Group->StartHole());
    return std::ranges::any_of(
        OpenHoles(), [last](OpenHole const& hole) { return hole.IsAwaited && hole.Number == last; });
}

bool GroupRound::IsOver() const
{
    auto const matches = GroupMatches();
    return IsComplete() || (!matches.empty() && std::ranges::all_of(matches, &MatchplayData::IsEnded));
}

Matches GroupRound::GroupMatches() const
{
    std::set<int64_t> ids;
    for (auto const& player : Group->Players)
        ids.insert(player.UserId);
    for (auto const& team : Event->GetTeamsByGroupId(Group->Id()))
        ids.insert(team->Id);
    auto matches = Board;
    std::erase_if(matches, [&](auto const& match) { return !match->HasAnyPlayer(ids); });
    matches.resize(std::min(matches.size(), MaxMatchesInGroup));
    return matches;
}

std::vector<int64_t> GroupRound::UnitsOf(MatchplayData const& match) const
{
    auto ids = GetScoringUnits(*Event, *Group);
    if (!GameFormatSettings::IsTeamGame({Round->PrimaryGame()}))
        std::erase_if(ids, [&](int64_t id) { return !match.HasPlayer(id); });
    return ids;
}

std::set<int> GroupRound::UnneededHoles(MatchplayData const& match) const
{
    auto const placeOf = [&](int hole) { return (hole - Group->StartHole() + LastHole) % LastHole; };
    auto const& holes = match.Card.Holes;
    auto const deciding = std::ranges::find(holes, match.WinScore, &MatchplayHole::Standing);
    std::set<int> unneeded;
    if (!match.IsEnded || deciding == holes.end())
        return unneeded;
    for (auto const& hole : holes) {
        if (placeOf(hole.HoleNumber) > placeOf(deciding->HoleNumber))
            unneeded.insert(hole.HoleNumber);
    }
    return unneeded;
}

bool HasEndedEarly(MatchplayData const& match)
{
    return match.IsEnded && !IsConceded(match) && !HasNeededAllHoles(match);
}

bool IsConceded(MatchplayData const& match) { return match.WinScore == Conceded; }

bool HasNeededAllHoles(MatchplayData const& match)
{
    return std::ranges::none_of(match.Card.Holes, [](auto const& hole) { return hole.Standing.empty(); });
}

}
