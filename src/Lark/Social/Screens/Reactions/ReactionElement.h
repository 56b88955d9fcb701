#pragma once

#include <string>

#include "Stage/Component.h"

namespace Lark::Stage {
class Graphic;
class Label;
}

namespace Lark::Social {

// The emoji of one type of reaction, which can grow under a finger: resources/UI/Social/Reaction.xml.
class ReactionElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    std::string const& ReactionKey() const { return _reactionkey; }
    void UpdateProgress(bool grow); // One frame's step.
    void Reset();

protected:
    void OnCreate() override;

private:
    void Draw();

    std::string _reactionkey; // ReactionTypes
    Handle<Stage::Label> _reactionIcon;
    Handle<Stage::Graphic> _bg;
    float _animationDuration = 0.24f;
    float _animationIconEndScale = 1.25f;
    float _animationIconLocalMoveY = 50;
    float _animationBgEndScale = 0.25f;
    float _currentTime = 0;
};

}
