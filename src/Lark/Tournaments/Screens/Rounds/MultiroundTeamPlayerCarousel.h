/*
 * Declares an overlay that is opened through the static Open() alone, which fills it with a card
 * for each team member. The pager and the position label come from the template, and the private
 * handlers answer its page changes and buttons.
 */
#pragma once

#include <cstdint>

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
class SnapPager;
}

namespace Lark::Tournaments {

// The cards of a team's players in one round, to swipe through.
class MultiroundTeamPlayerCarousel final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, int64_t groupId, int64_t teamId);

private:
    void AddCard(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, int64_t groupId,
        Game::PlayerPtr const& player);
    void OnPageChanged(int page);
    void OnClick_Move(int pages);
    void OnClick_Done();

    Handle<Stage::SnapPager> _carousel;
    Handle<Stage::Label> _position;
};

}
