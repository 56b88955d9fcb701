/*
 * Hands the same facts to both halves of a place, with the frame set up each time and the line
 * only when there is a player to write on it.
 */
#include "Lark/Tournaments/Screens/Pool/PlayerPlace.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

void PlayerPlace::Setup(PlayerFacts const& facts, Placement::Place place, Placement const& placement, bool isRequired)
{
    GetNode()->SetActive(true);
    // The facts decide: a place without a player gets 0, whatever id the caller put in.
    place.UserId = facts.Player ? facts.Player->UserId : 0;
    _frame->Setup(place, placement, isRequired);
    if (facts.Player)
        _line->Setup(facts);
}

MemberTable const& PlayerPlace::Members()
{
    static auto const table = MemberTable::Of<PlayerPlace>({
        Field<&PlayerPlace::_frame>(),
        Field<&PlayerPlace::_line>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerPlace>("PlayerPlace");

}
