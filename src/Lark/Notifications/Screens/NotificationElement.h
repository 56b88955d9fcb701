#pragma once

#include <functional>

#include "Core/Task.h"
#include "Lark/Notifications/Model/InAppNotification.h"
#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Media {

class MediaCacheImage;
class UserAvatar;

}

namespace Lark::Social {

enum class RelationshipAction;

}

namespace Lark::Stage {

class Graphic;
class Label;

}

namespace Lark::Notifications {

// A row of the notifications. A tap opens what it is about, or the sender when it hits the name.
class NotificationElement final : public Stage::Component, public Stage::PointerClickHandler {
public:
    static MemberTable const& Members();

    // Called when the row's size has changed. With `discard` it was swiped away, and the notification should be
    // removed.
    using LayoutChanged = std::function<void(bool discard)>;
    void SetPostData(InAppNotificationPtr data, LayoutChanged onLayoutChanged);
    void OfferToFollow(); // Until the row is filled again.

    void OnPointerClick(Stage::PointerEvent& event) override;
    Task<> OnClick_OpenDeeplink(); // Loads the round first, if it is about one.
    void OnClick_OpenSenderProfile();
    Task<> OnClick_AcceptFriendRequest();
    Task<> OnClick_DenyFriendRequest();
    Task<> OnClick_SendMessage();
    Task<> OnClick_StartFollow();

protected:
    void OnDisable() override;

private:
    void ShowText();
    void ShowReaction();
    void ShowButtons(bool isRequest, bool isAccepted, float scale = 1);
    void SetColor(bool isNew);
    Task<> SetRelationshipStatus(Social::RelationshipAction action);
    void ShowAccepted();
    void SlideAway();

    Handle<Stage::Graphic> _background;
    Handle<Stage::Node> _separator; // Under what was read.
    Handle<Stage::Node> _newMark;
    Handle<Stage::Node> _content; // Slides away.
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _text;
    Handle<Stage::Label> _date;
    Handle<Stage::Node> _like;
    Handle<Stage::Label> _reaction; // All others.
    Handle<Media::MediaCacheImage> _shoutOut;
    Handle<Media::MediaCacheImage> _preview;
    Handle<Stage::Node> _followButton;
    Handle<Stage::Node> _requestButtons;
    Handle<Stage::Node> _acceptedButtons;
    float _acceptFriendRequestAnimationTime = 0.24f;
    float _denyFriendRequestAnimationTime = 0.24f;

    InAppNotificationPtr _data;
    LayoutChanged _onLayoutChanged;
    Stage::LatestLoad _opening{this};
    bool _isRunning = false; // The relationship is changing, or the row shows that it has.
    Stage::TweenSlot _change;
};

}
