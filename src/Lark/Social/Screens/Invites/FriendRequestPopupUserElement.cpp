/*
 * Shows one requester and carries out the answer to the request. A click locks the row, sends the
 * change and waits; on an error the row is unlocked, on success it shrinks, returns to the pool
 * and then tells the overlay through OnGone. Because rows are reused, SetupForUser has to undo
 * what the last use left behind.
 */
#include "Lark/Social/Screens/Invites/FriendRequestPopupUserElement.h"

#include <utility>

#include "Lark/Social/Services/Relationships.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Social {

using namespace Stage;

namespace {

// Leaves the icon of an accepted request time to be seen before the row shrinks.
constexpr float AnimationDelayAccept = 0.8f;
constexpr float AnimationDelayDecline = 0.01f;

}

void FriendRequestPopupUserElement::SetupForUser(Api::UserObjectPtr user, Callbacks callbacks)
{
    _user = std::move(user);
    _callbacks = std::move(callbacks);
    // Stopped before the share goes back to 1: a shrink left from the last use would otherwise go
    // on and release the row under its new user.
    _shrinking.Kill();
    SetShare(1);
    _fadeGroup->IsInteractable = true;
    _acceptButtonText->SetActive(true);
    _acceptButtonIcon->SetActive(false);
    _avatar->Setup(_user);
    _infoText->SetText(Relationships::HandicapAndClub(*_user));
    _mutualFriendsWidget->Setup(_user->UserId);
}

Task<> FriendRequestPopupUserElement::HandleReceivedRequest(RelationshipAction action)
{
    _fadeGroup->IsInteractable = false;
    auto const answer = co_await _change.Only(Relationships::Change(action, _user, "FriendRequestPopupUserElement"));
    if (answer.HasError()) {
        _fadeGroup->IsInteractable = true;
        co_return;
    }
    bool const isAccepted = action == RelationshipAction::Accept;
    _acceptButtonText->SetActive(!isAccepted);
    _acceptButtonIcon->SetActive(isAccepted);
    FadeAndHide(isAccepted ? AnimationDelayAccept : AnimationDelayDecline);
}

void FriendRequestPopupUserElement::FadeAndHide(float delay)
{
    // With the default duration of 0.3, an accepted row is gone after 0.8 + 0.3 = 1.1 and a
    // declined one after 0.01 + 0.3 = 0.31.
    _shrinking = Tweens::Value(1.f, 0.f, _animationDuration, [this](float share) { SetShare(share); })
                     ->SetDelay(delay)
                     ->SetEase(Ease::OutCubic)
                     ->SetOwner(this)
                     ->OnComplete([this] {
                         // Copied first, since a released row may be set up for somebody else,
                         // which replaces _callbacks.
                         auto const onGone = _callbacks.OnGone;
                         PoolingSystem::Release(this);
                         onGone();
                     });
}

// Scales the content and the height given to the layout together, so that the list closes up: at
// 0.5 a row of height 120 takes 60.
void FriendRequestPopupUserElement::SetShare(float share)
{
    _fadeGroup->GetNode()->SetLocalScale(share);
    _layoutElement->SetGiven(1, _height * share);
}

MemberTable const& FriendRequestPopupUserElement::Members()
{
    static auto const table = MemberTable::Of<FriendRequestPopupUserElement>({
        Field<&FriendRequestPopupUserElement::_avatar>(),
        Field<&FriendRequestPopupUserElement::_infoText>(),
        Field<&FriendRequestPopupUserElement::_mutualFriendsWidget>(),
        Field<&FriendRequestPopupUserElement::_fadeGroup>(),
        Field<&FriendRequestPopupUserElement::_layoutElement>(),
        Field<&FriendRequestPopupUserElement::_acceptButtonText>(),
        Field<&FriendRequestPopupUserElement::_acceptButtonIcon>(),
        Field<&FriendRequestPopupUserElement::_height>(),
        Field<&FriendRequestPopupUserElement::_animationDuration>(),
        Handler<&FriendRequestPopupUserElement::OnClick_AcceptRequest>(),
        Handler<&FriendRequestPopupUserElement::OnClick_RefuseRequest>(),
        Handler<&FriendRequestPopupUserElement::OnClick_ViewProfile>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FriendRequestPopupUserElement>("FriendRequestPopupUserElement");

}
