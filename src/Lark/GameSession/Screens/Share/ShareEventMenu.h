#pragma once

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class BottomSheet;

}

namespace Lark::GameSession {

class ShareEventMenuCodeElement;

// A sheet with the codes of the current event (template UI/Media/ShareEventMenu, the last node of its page).
class ShareEventMenu final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Open(Game::GameEventPtr const& game); // Stays closed without a game.

private:
    Handle<Controls::BottomSheet> _sheet;
    Handle<ShareEventMenuCodeElement> _joinCodeElement;
    Handle<ShareEventMenuCodeElement> _viewCodeElement;
};

}
