#include "Lark/Setup/Model/StartingHoles.h"

#include <algorithm>
#include <set>

namespace Lark::Setup {

using namespace Game;
using HolesTypeExtensions::Includes;

namespace {

// Where the group has begun, by its scores. 0 if they don't tell.
int FindFirstPlayedHole(GameEvent const& game, RoundGroup const& group)
{
    std::set<int> played;
    for (auto const& score : game.PlayedHoles) {
        if (score->RoundId == group.RoundId() && score->IsPlayed() && score->Unplayed == UnplayedHole::No
            && game.GetGroupByUserId(group.RoundId(), score->UserId).get() == &group)
            played.insert(score->HoleNumber);
    }
    int first = 0;
    for (int const hole : played) {
        if (played.contains(HolesTypeExtensions::GetPreviousHole(HolesType::Full18, hole)))
            continue;
        if (first != 0)
            return 0;
        first = hole;
    }
    return first;
}

}

FormerStarts::FormerStarts(GameEvent const& game, EventRound const& round) : _startHole(round.StartHole())
{
    for (auto const& group : game.GetGroups(round.Id()))
        _groups.emplace_back(GroupLayout::GroupKey(game, *group), group->StartHole());
}

void FormerStarts::BringBack(GameEvent const& game, EventRound& round) const
{
    if (Includes(round.HolesType(), _startHole))
        round.SetStartHole(_startHole);
    for (auto const& [key, startHole] : _groups) {
        if (auto const group = key.Find(game, round); group && Includes(round.HolesType(), startHole))
            group->SetStartHole(startHole);
    }
}

void PlayHoles(GameEvent const& game, EventRound& round, HolesType holes)
{
    auto const firstOf = [](HolesType type) { return type == HolesType::Back9 ? 10 : 1; };
    int const formerFirst = firstOf(round.HolesType());
    bool const hasScores = std::ranges::any_of(
        game.PlayedHoles, [&](HoleScorePtr const& score) { return score->RoundId == round.Id() && score->IsPlayed(); });
    auto const fit = [&](int startHole) {
        return Includes(holes, startHole) && (hasScores || startHole != formerFirst) ? startHole : firstOf(holes);
    };
    auto const former = round.HolesType();
    round.SetHolesType(holes);
    round.SetStartHole(fit(round.StartHole()));
    for (auto const& group : game.GetGroups(round.Id())) {
        int const first = FindFirstPlayedHole(game, *group);
        bool const isPlayedAgain = !Includes(former, first) && Includes(holes, first);
        group->SetStartHole(isPlayedAgain ? first : fit(group->StartHole()));
    }
}

}
