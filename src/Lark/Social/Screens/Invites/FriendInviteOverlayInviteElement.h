#pragma once

#include <vector>

#include "Lark/Api/Model/UserObject.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Social {

// The card of a FriendInviteOverlay. One golfer fades into the next, and an accepted one into a check mark.
class FriendInviteOverlayInviteElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void ResetElement();
    void Setup(Api::UserObjectPtr const& user);
    void OnInviteAccepted(Api::UserObject const& user);

private:
    void BeginChange();
    void Fade(Stage::CanvasGroup& group, bool isShown);

    std::vector<Handle<Stage::CanvasGroup>> _slots; // Two that take turns, each with an avatar.
    Handle<Stage::CanvasGroup> _acceptedFadeGroup;
    Handle<Stage::CanvasGroup> _inviteButtonsFadeGroup;
    Handle<Stage::Label> _acceptedUserName;
    Handle<Stage::Node> _acceptedIconRect;
    float _startAngle = 90;
    float _minAvatarScale = 0.6f;
    float _animationDuration = 0.25f;

    std::size_t _activeInviteIndex = 0;
    Stage::SequencePtr _animation;
};

}
