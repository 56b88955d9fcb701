#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Stage/Component.h"
#include "Stage/Tween.h"

namespace Lark::Stage {
class CanvasGroup;
class Label;
}

namespace Lark::Social {

class ReactionElement;

// Picks a reaction: the emoji under the finger grows, and lifting the finger picks it. It only reports the pick.
// See resources/UI/Social/ReactionBar.xml.
class ReactionBar final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(std::function<void(std::string const& type)> onReactionToggled); // Leaves it closed.
    void Open();
    void Close();
    void Reset(); // Closes, and forgets the press that is under way.

    bool IsActive = false;

protected:
    void OnUpdate() override;

private:
    int FollowPointer(); // Returns the index of the element that grows, or -1.
    int IndexAt(Stage::Vec2 screenPoint) const;
    void Pick(ReactionElement& element);

    Handle<Stage::CanvasGroup> _canvasGroup;
    Handle<Stage::Node> _dragRectTransform;
    Handle<Stage::Node> _initialBlocker; // The button that opens the bar: the press on it picks nothing.
    Handle<Stage::Node> _barObject;
    Handle<Stage::Label> _animatedReaction;
    Handle<Stage::Node> _animatedTargetTransform; // Where the picked emoji flies.
    std::vector<Handle<ReactionElement>> _reactionElements;
    float _flyingAnimationDuration = 0.25f;
    float _flyingAnimationJumpPower = 1;
    int _jumpCount = 1;
    float _leftSidePadding = 0;
    float _barStartScale = 0.2f;
    float _barActivationTime = 0.14f;
    Stage::Ease _barActivationEase = Stage::Ease::OutCubic;
    float _pressCancelTime = 0.1f;

    std::function<void(std::string const&)> _onReactionToggled;
    int _lastIndex = -1;
    bool _pressedOutsideBar = false;
    bool _canReceiveDragInput = false;
    float _pressTimer = 0;
    Stage::TweenPtr _fading;
    Stage::TweenPtr _scaling;
};

}
