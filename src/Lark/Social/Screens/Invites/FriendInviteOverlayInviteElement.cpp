/*
 * Animates a card with two slots that take turns, so one golfer can fade out while the next fades
 * in. Setup and OnInviteAccepted both begin with BeginChange, which settles the running animation,
 * starts a new sequence and sends the active slot away. They then insert their own tweens at time
 * 0, so all parts move together.
 */
#include "Lark/Social/Screens/Invites/FriendInviteOverlayInviteElement.h"

#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Texts::Outside;

namespace {

// Each slot needs a UserAvatar below it, as the result is dereferenced directly.
Media::UserAvatar& AvatarOf(CanvasGroup const& slot)
{
    return *slot.GetNode()->GetComponentInChildren<Media::UserAvatar>();
}

}

void FriendInviteOverlayInviteElement::ResetElement()
{
    // A running fade would otherwise go on to overwrite the alphas set below.
    if (_animation)
        _animation->Kill();
    for (auto const& group : {_slots[0], _slots[1], _acceptedFadeGroup})
        group->SetAlpha(0);
    _inviteButtonsFadeGroup->SetAlpha(1);
}

void FriendInviteOverlayInviteElement::Fade(CanvasGroup& group, bool isShown)
{
    // Input switches at once and not at the end of the fade, so buttons on their way out no longer
    // respond. The tween joins _animation, which BeginChange must have created.
    group.IsInteractable = isShown;
    _animation->Insert(0, Tweens::Fade(&group, isShown ? 1 : 0, _animationDuration));
}

void FriendInviteOverlayInviteElement::Setup(Api::UserObjectPtr const& user)
{
    BeginChange();
    // Flips between 0 and 1. BeginChange has to come first, because it fades out the slot that is
    // active until now.
    _activeInviteIndex = 1 - _activeInviteIndex;
    auto& slot = *_slots[_activeInviteIndex];
    AvatarOf(slot).Setup(user);
    // The slot's avatar was shrunk to _minAvatarScale when it last left, so it needs its full size
    // back.
    AvatarOf(slot).GetNode()->SetLocalScale(1);
    Fade(slot, /*isShown=*/true);
    Fade(*_inviteButtonsFadeGroup, /*isShown=*/true);
    Fade(*_acceptedFadeGroup, /*isShown=*/false);
}

void FriendInviteOverlayInviteElement::OnInviteAccepted(Api::UserObject const& user)
{
    BeginChange();
    _acceptedUserName->SetText(Outside(user.FullName()));
    // Sets where the turn begins: with the default angle the icon goes from 90 to 0 as it fades
    // in.
    _acceptedIconRect->SetRotation(_startAngle);
    _animation->Insert(0, Tweens::Rotation(_acceptedIconRect.Get(), 0, _animationDuration));
    Fade(*_inviteButtonsFadeGroup, /*isShown=*/false);
    Fade(*_acceptedFadeGroup, /*isShown=*/true);
}

// The golfer who shows leaves.
void FriendInviteOverlayInviteElement::BeginChange()
{
    // Completing jumps to the end values, so the new tweens don't start from a half-faded card.
    if (_animation && _animation->IsActive())
        _animation->Complete();
    _animation = Tweens::NewSequence();
    _animation->SetOwner(this);
    auto& slot = *_slots[_activeInviteIndex];
    // After an acceptance this slot is already gone, and the next Setup fades it from 0 to 0
    // without visible effect.
    Fade(slot, /*isShown=*/false);
    _animation->Insert(0, Tweens::Scale(AvatarOf(slot).GetNode(), _minAvatarScale, _animationDuration));
}

MemberTable const& FriendInviteOverlayInviteElement::Members()
{
    // The angle, the scale and the duration are bound too, so the values in the class are only
    // defaults.
    static auto const table = MemberTable::Of<FriendInviteOverlayInviteElement>({
        Field<&FriendInviteOverlayInviteElement::_slots>(),
        Field<&FriendInviteOverlayInviteElement::_acceptedFadeGroup>(),
        Field<&FriendInviteOverlayInviteElement::_inviteButtonsFadeGroup>(),
        Field<&FriendInviteOverlayInviteElement::_acceptedUserName>(),
        Field<&FriendInviteOverlayInviteElement::_acceptedIconRect>(),
        Field<&FriendInviteOverlayInviteElement::_startAngle>(),
        Field<&FriendInviteOverlayInviteElement::_minAvatarScale>(),
        Field<&FriendInviteOverlayInviteElement::_animationDuration>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FriendInviteOverlayInviteElement>("FriendInviteOverlayInviteElement");

}
