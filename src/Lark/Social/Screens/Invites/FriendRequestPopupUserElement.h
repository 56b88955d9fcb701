/*
 * Declares a reusable row whose fields fall into two groups: those listed in Members() for the
 * template system, and the rest, which belong to the user it currently shows. SetupForUser must
 * come before any click, because the handlers use the user and the callbacks it stores.
 */
#pragma once

#include <functional>

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Lark/Social/Screens/Community/MutualFriendsWidget.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/LatestLoad.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenSlot.h"

namespace Lark::Social {

// Somebody who has asked for friendship, in the FriendRequestPopupOverlay.
class FriendRequestPopupUserElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Both must be set, as they are called without a check; an empty std::function throws.
    struct Callbacks {
        std::function<void()> OnViewProfile;
        std::function<void()> OnGone; // The request is answered, and the row has shrunk and gone back to the pool.
    };
    void SetupForUser(Api::UserObjectPtr user, Callbacks callbacks);

private:
    // Both answers share one path, so they lock, fail and shrink alike.
    Task<> OnClick_AcceptRequest() { return HandleReceivedRequest(RelationshipAction::Accept); }
    Task<> OnClick_RefuseRequest() { return HandleReceivedRequest(RelationshipAction::Reject); }
    void OnClick_ViewProfile() { _callbacks.OnViewProfile(); }
    Task<> HandleReceivedRequest(RelationshipAction action);
    void FadeAndHide(float delay);
    void SetShare(float share);

    Handle<Media::UserAvatar> _avatar; // Shows the name, too.
    Handle<Stage::Label> _infoText;
    Handle<MutualFriendsWidget> _mutualFriendsWidget;
    Handle<Stage::CanvasGroup> _fadeGroup;
    Handle<Stage::LayoutElement> _layoutElement;
    Handle<Stage::Node> _acceptButtonText;
    Handle<Stage::Node> _acceptButtonIcon;
    // Height of a full row; SetShare multiplies it by the share still left.
    float _height = 0;
    float _animationDuration = 0.3f;

    Api::UserObjectPtr _user;
    Callbacks _callbacks;
    Stage::TweenSlot _shrinking;
    Stage::LatestLoad _change{this};
};

}
