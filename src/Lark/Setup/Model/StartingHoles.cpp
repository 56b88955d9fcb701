#include "Lark/Setup/Model/StartingHoles.h"

#include <algorithm>

namespace Lark::Setup {

using namespace Game;
using HolesTypeExtensions::Includes;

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
    round.SetHolesType(holes);
    round.SetStartHole(fit(round.StartHole()));
    for (auto const& group : game.GetGroups(round.Id()))
        group->SetStartHole(fit(group->StartHole()));
}

}
