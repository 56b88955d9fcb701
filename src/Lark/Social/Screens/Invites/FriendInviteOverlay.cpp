/*
 * Steps through requests for friendship on one sheet, with _current as the place in the list. Open
 * drops empty and repeated users and shows the first card. An answer is logged before the next
 * card appears, and the sheet closes after the last. Accepting waits first for the change and then
 * for a pause, and _accepting blocks Ignore during both.
 */
#include "Lark/Social/Screens/Invites/FriendInviteOverlay.h"

#include <algorithm>
#include <string>
#include <utility>

#include "Core/Format.h"
#include "Core/MainLoop.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Social/Services/Relationships.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;

void FriendInviteOverlay::Open(CommunityList const& users)
{
    CommunityList invites;
    for (auto const& user : users) {
        // Keeps the first of each id in order, so users 5, 8, 5 give two cards. The null check
        // comes first because the search reads the id.
        if (user && std::ranges::find(invites, user->UserId, &Api::UserObject::UserId) == invites.end())
            invites.push_back(user);
    }
    if (invites.empty())
        return;
    auto const overlay = Take<FriendInviteOverlay>("UI/Overlays/FriendInviteOverlay");
    overlay->_invites = std::move(invites);
    overlay->_current = 0;
    overlay->SlideIn();
    // Clears the card before ShowInviter starts the first fade, so nothing from earlier use shows
    // through.
    overlay->_inviteElement->ResetElement();
    overlay->ShowInviter();
}

void FriendInviteOverlay::ShowInviter()
{
    // The second of three reads 2/3, and a lone request has no count.
    _requestCount->SetText(_invites.size() < 2 ? "" : Format::Text("{0}/{1}", int(_current + 1), int(_invites.size())));
    _inviteElement->Setup(_invites[_current]);
}

void FriendInviteOverlay::ShowNext()
{
    // Tested before the step, so _current never runs past the end of the list.
    if (_current + 1 == _invites.size())
        return Close();
    ++_current;
    ShowInviter();
}

void FriendInviteOverlay::LogAnswer(bool isAccepted) const
{
    Analytics::Log("QRFriendRequest",
        {{"target", std::to_string(_invites[_current]->UserId)}, {"accepted", isAccepted ? "true" : "false"}});
}

// After a failure the card stays, to be tried again or passed over.
Task<> FriendInviteOverlay::OnClick_Accept()
{
    auto const inviter = _invites[_current];
    auto const answer =
        co_await _accepting.Only(Relationships::Change(RelationshipAction::Accept, inviter, "FriendInviteOverlay"));
    if (answer.HasError())
        co_return;
    LogAnswer(/*isAccepted=*/true);
    _inviteElement->OnInviteAccepted(*inviter);
    // This wait also goes through _accepting, so Ignore can't answer the same card a second time
    // while the acceptance is on show.
    co_await _accepting.Only(MainLoop::Delay(AcceptDelay));
    ShowNext();
}

void FriendInviteOverlay::OnClick_Ignore()
{
    if (_accepting.IsWaiting())
        return;
    // Logged before ShowNext, because LogAnswer reads the golfer at _current.
    LogAnswer(/*isAccepted=*/false);
    ShowNext();
}

MemberTable const& FriendInviteOverlay::Members()
{
    static auto const table = MemberTable::Of<FriendInviteOverlay, SheetOverlay>({
        Field<&FriendInviteOverlay::_inviteElement>(),
        Field<&FriendInviteOverlay::_requestCount>(),
        Handler<&FriendInviteOverlay::OnClick_Accept>(),
        Handler<&FriendInviteOverlay::OnClick_Ignore>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FriendInviteOverlay>("FriendInviteOverlay");

}
