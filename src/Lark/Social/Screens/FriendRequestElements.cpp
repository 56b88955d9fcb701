/*
 * Presents requests for friendship as a row per golfer with buttons to answer, a row that leads to
 * the pending ones, and a badge with their number. An answer goes through Relationships::Change,
 * and on success the row puts a text in place of its buttons. Both numbers come from CountRequests
 * over the signed-in user's community. The badge counts again when that community or a
 * relationship changes, while the pending row counts only in Setup.
 */
#include "Lark/Social/Screens/FriendRequestElements.h"

#include "Core/Hub.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;
using Texts::ScriptLocalization::Get;

namespace {

// A community that isn't there counts as no requests, so callers may pass null.
int CountRequests(CommunityListPtr const& community) { return community ? community->CountReceivedRequests() : 0; }

}

// ---- FriendRequestListElement

void FriendRequestListElement::Setup(Api::UserObjectPtr user)
{
    // Compared by id, because the same golfer may arrive as a new object, and before the move
    // below overwrites _user.
    bool const isSame = _user && user && _user->UserId == user->UserId;
    _user = std::move(user);
    if (isSame && _change.IsWaiting())
        return; // The list has come again before the golfer's answer has arrived, which then shows.
    // From here the row may stand for someone else, so the outcome of an earlier answer must not
    // reach it.
    _change.Cancel();
    SceneNodeExtensions::SetActive(_resolutionText, false);
    SceneNodeExtensions::SetActiveIfNeeded(_loadingIndicator, false);
    // An empty row loses its buttons, text of the outcome and indicator, but the avatar and the
    // info text keep what they had.
    if (!_user) {
        ShowButtons(/*isReceived=*/false, /*isSent=*/false);
        return;
    }
    _avatar->Setup(_user);
    _infoText->SetText(Relationships::HandicapAndClub(*_user));
    // A sent request takes precedence: if both golfers have asked, the arguments are false and
    // true, and only the button to cancel shows. If neither has, both groups hide.
    ShowButtons(!_user->HasFriendRequest && _user->HasRequestedMyFriendship, _user->HasFriendRequest);
}

void FriendRequestListElement::ShowButtons(bool isReceived, bool isSent)
{
    SceneNodeExtensions::SetActiveIfNeeded(_receivedRequestButtons, isReceived);
    SceneNodeExtensions::SetActiveIfNeeded(_sentRequestButtons, isSent);
}

Task<> FriendRequestListElement::OnClick_AcceptRequest() { return Resolve(RelationshipAction::Accept); }
Task<> FriendRequestListElement::OnClick_RefuseRequest() { return Resolve(RelationshipAction::Reject); }
Task<> FriendRequestListElement::OnClick_CancelSentFriendRequest() { return Resolve(RelationshipAction::Cancel); }

Task<> FriendRequestListElement::Resolve(RelationshipAction action)
{
    // Setup may replace _user during the wait, so this copy keeps the golfer whom the change is
    // about.
    auto const user = _user;
    if (!user)
        co_return;
    SceneNodeExtensions::SetActiveIfNeeded(_loadingIndicator, true);
    // With Announcement::None, the row's own text is what tells the golfer the outcome.
    auto const changed = co_await _change.Only(
        Relationships::Change(action, user, "FriendRequestListElement", Relationships::Announcement::None));
    SceneNodeExtensions::SetActiveIfNeeded(_loadingIndicator, false);
    // The buttons were never hidden, so after a failure the golfer can simply press again.
    if (changed.HasError())
        co_return;
    ShowButtons(/*isReceived=*/false, /*isSent=*/false);
    // Refusing a received request and cancelling a sent one share the second text.
    _resolutionText->SetText(action == RelationshipAction::Accept
            ? Get("FriendRequest_Accepted", "Great! You are now friends.")
            : Get("FriendRequest_Refused", "Friend request removed."));
    SceneNodeExtensions::SetActive(_resolutionText, true);
}

void FriendRequestListElement::OnClick_OpenProfile()
{
    if (_user)
        Shell::Router::Next("/profile/" + std::to_string(_user->UserId));
}

MemberTable const& FriendRequestListElement::Members()
{
    static auto const table = MemberTable::Of<FriendRequestListElement>({
        Field<&FriendRequestListElement::_avatar>(),
        Field<&FriendRequestListElement::_infoText>(),
        Field<&FriendRequestListElement::_receivedRequestButtons>(),
        Field<&FriendRequestListElement::_sentRequestButtons>(),
        Field<&FriendRequestListElement::_loadingIndicator>(),
        Field<&FriendRequestListElement::_resolutionText>(),
        Handler<&FriendRequestListElement::OnClick_AcceptRequest>(),
        Handler<&FriendRequestListElement::OnClick_RefuseRequest>(),
        Handler<&FriendRequestListElement::OnClick_CancelSentFriendRequest>(),
        Handler<&FriendRequestListElement::OnClick_OpenProfile>(),
    });
    return table;
}

// ---- PendingFriendsListElement

void PendingFriendsListElement::Setup()
{
    _text->SetText(Get("PendingFriendRequests", "Pending friend requests"));
    // Taken once: the number stays as it is until Setup runs again.
    _requestIndicator->SetInAppNotificationCount(CountRequests(CommunityAPI::SessionUserCommunity()));
}

void PendingFriendsListElement::OnClick_OpenPendingRequests()
{
    // For user 42 this is /profile/42/community/requests.
    Shell::Router::Next("/profile/" + std::to_string(Shell::SignedInUserId()) + "/community/requests");
}

MemberTable const& PendingFriendsListElement::Members()
{
    static auto const table = MemberTable::Of<PendingFriendsListElement>({
        Field<&PendingFriendsListElement::_text>(),
        Field<&PendingFriendsListElement::_requestIndicator>(),
        Handler<&PendingFriendsListElement::OnClick_OpenPendingRequests>(),
    });
    return table;
}

// ---- UIFriendRequestBadge

void UIFriendRequestBadge::OnEnable()
{
    _communityChanged =
        CommunityAPI::OnUserCommunityChanged().Add([this](int64_t userId, CommunityListPtr const& community) {
            // The event also carries other users' ids, and their lists would put a wrong number on
            // this badge.
            if (userId == Shell::SignedInUserId())
                SetRequestCount(community);
        });
    Hub::Subscribe<RelationshipChangedMessage>(*this, [this](auto const&) { Refresh(); }); // Silent changes too.
    // Changes that came while the badge was disabled went unheard, so it counts at once.
    Refresh();
}

void UIFriendRequestBadge::OnDisable()
{
    // Both callbacks capture this badge, so neither may stay subscribed once it is disabled.
    Hub::Unsubscribe<RelationshipChangedMessage>(*this);
    _communityChanged.End();
    UINewMessagesBadge::OnDisable();
}

void UIFriendRequestBadge::Refresh() { SetRequestCount(CommunityAPI::SessionUserCommunity()); }

void UIFriendRequestBadge::SetRequestCount(CommunityListPtr const& community)
{
    SetInAppNotificationCount(CountRequests(community));
}

MemberTable const& UIFriendRequestBadge::Members()
{
    // The empty list adds nothing to the members of UINewMessagesBadge, which is named as the
    // base.
    static auto const table = MemberTable::Of<UIFriendRequestBadge, UINewMessagesBadge>({});
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<FriendRequestListElement>("FriendRequestListElement"),
    ComponentType::Add<PendingFriendsListElement>("PendingFriendsListElement"),
    ComponentType::Add<UIFriendRequestBadge>("UIFriendRequestBadge"),
};

}
