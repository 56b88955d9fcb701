#pragma once

#include <cstdint>

#include "Stage/ControlEvent.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {
class Box;
class Label;
}

namespace Lark::RedVsBlue {

// The switch between the reds and the blues of a pool.
class RvBPlayerPoolTeamToggle final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(); // On the reds, at once.
    void ChangeTeam(); // Raises nothing.
    int64_t ActiveTeam() const { return _activeTeam; }

    Stage::ControlEvent<> OnTeamChanged; // By the user.

private:
    void OnToggle_ChangeTeam(int64_t team);
    void Show(float blueShare);

    Handle<Stage::Box> _toggleImage;
    Handle<Stage::Label> _redsText;
    Handle<Stage::Label> _bluesText;
    float _transitionDuration = 0.25f;

    int64_t _activeTeam = 0;
    float _blueShare = 0;
    Stage::TweenSlot _tween;
};

}
