#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/EventRound.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// Which holes the current round is played on, and where its groups start.
class MultiroundCourseConfigHoles final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::EventRoundPtr const& round);

private:
    void OnClick_PickHoleFormat();
    void OnClick_PickStartingHole();
    Task<> OnStartingHolePicked(int hole);

    Handle<Stage::Label> _holeFormat;
    Handle<Stage::Label> _startingHole;
    bool _sendsChanges = true; // At once. Otherwise the overlay sends them.
    Game::EventRoundPtr _round;
};

}
