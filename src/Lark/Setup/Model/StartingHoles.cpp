#include "Lark/Setup/Model/StartingHoles.h"

#include "Lark/Setup/Model/GroupLayout.h"

namespace Lark::Setup {

using namespace Game;

void PlayHoles(GameEvent const& game, EventRound& round, HolesType holes)
{
    auto const firstOf = [](HolesType type) { return type == HolesType::Back9 ? 10 : 1; };
    int const formerFirst = firstOf(round.HolesType());
    bool const hasScores = GroupLayout::HasScores(game, round);
    auto const fit = [&](int startHole) {
        bool const isChosen = hasScores || startHole != formerFirst;
        return isChosen && HolesTypeExtensions::Includes(holes, startHole) ? startHole : firstOf(holes);
    };
    round.SetHolesType(holes);
    round.SetStartHole(fit(round.StartHole()));
    for (auto const& group : game.GetGroups(round.Id()))
        group->SetStartHole(fit(group->StartHole()));
}

}
