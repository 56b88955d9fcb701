#pragma once

#include <cstdint>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Notifications/Screens/CountBadges.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Media {

class UserAvatar;

}

namespace Lark::Social {

// A golfer who has asked for friendship, or who was asked. See resources/Controls/FriendRequestRow.xml.
class FriendRequestListElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Api::UserObjectPtr user);

    Task<> OnClick_AcceptRequest();
    Task<> OnClick_RefuseRequest();
    Task<> OnClick_CancelSentFriendRequest();
    void OnClick_OpenProfile();

private:
    void ShowButtons(bool isReceived, bool isSent);
    Task<> Resolve(RelationshipAction action);

    Handle<Media::UserAvatar> _avatar; // Shows the name, too.
    Handle<Stage::Label> _infoText;
    Handle<Stage::Node> _receivedRequestButtons;
    Handle<Stage::Node> _sentRequestButtons;
    Handle<Stage::Node> _loadingIndicator;
    Handle<Stage::Label> _resolutionText; // In place of the buttons.
    Api::UserObjectPtr _user;
    Stage::LatestLoad _change{this, Stage::LatestLoad::Until::Released};
};

// Leads to the requests that wait for an answer. See resources/Controls/PendingFriendsRow.xml.
class PendingFriendsListElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup();
    void OnClick_OpenPendingRequests();

private:
    Handle<Stage::Label> _text;
    Handle<Notifications::UINewMessagesBadge> _requestIndicator;
};

// Counts those who have asked the signed-in user for friendship.
class UIFriendRequestBadge final : public Notifications::UINewMessagesBadge {
public:
    static MemberTable const& Members();

    void Refresh() override;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void SetRequestCount(CommunityListPtr const& community);

    Subscription _communityChanged;
};

}
