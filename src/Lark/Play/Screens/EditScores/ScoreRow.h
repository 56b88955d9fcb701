#pragma once

#include <functional>

#include "Lark/Courses/Model/Course.h"
#include "Lark/Game/Model/HoleScore.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Play {

// One hole of a player whose scores are corrected.
class ScoreRow final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(
        Game::HoleScore const& score, Courses::CourseHole const& hole, Gender gender, std::function<void()> onEdit);

private:
    void OnClick_EditScore() { _onEdit(); }

    Handle<Stage::Label> _hole;
    Handle<Stage::Label> _par;
    Handle<Stage::Label> _hcp;
    Handle<Stage::Label> _score;
    Handle<Stage::Node> _rudev;
    std::function<void()> _onEdit;
};

}
