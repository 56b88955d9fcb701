#pragma once

#include "Lark/Tournaments/Screens/Pool/PlaceFrame.h"
#include "Lark/Tournaments/Screens/Pool/PlayerLine.h"

namespace Lark::Tournaments {

// A place for one player: a tile of a pool or a team (UI/Tournaments/Pool/Tile), or a group's slot
// (UI/Tournaments/Groups/Slot).
class PlayerPlace final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The place's user id is that of the facts.
    void Setup(PlayerFacts const& facts, Placement::Place place, Placement const& placement, bool isRequired = false);
    void SetOnTap(std::function<void()> onTap) { _frame->OnTap = std::move(onTap); } // In place of selecting.

private:
    Handle<PlaceFrame> _frame;
    Handle<PlayerLine> _line;
};

}
