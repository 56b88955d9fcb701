#include "Lark/Tournaments/Screens/Landing/EventOrganizerElement.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/EventBase.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

namespace CommunityAPI = Social::CommunityAPI;

void EventOrganizerElement::Setup(Game::EventBase const& event)
{
    _load.Cancel();
    _creatorId = event.CreatorId;
    UpdateAddFriendButton();
    if (auto const player = event.GetPlayer(_creatorId)) {
        _organizerAvatar->Setup(player);
        _organizer->SetText(Texts::Outside(player->FullName()));
    } else {
        TaskUtils::Forget(FetchOrganizer());
    }
}

Task<> EventOrganizerElement::FetchOrganizer()
{
    _organizerAvatar->Clear();
    _organizer->SetText("-");
    auto const user = co_await _load.Only(Services::Need<Api::UserAPI>().GetByID(_creatorId));
    EventScreens::ShowAndReport(user.Error(), "EventOrganizerElement::FetchOrganizer");
    if (!user.Value())
        co_return;
    _organizerAvatar->Setup(user.Value());
    _organizer->SetText(Texts::Outside(user.Value()->FullName()));
}

void EventOrganizerElement::UpdateAddFriendButton()
{
    auto const community = CommunityAPI::SessionUserCommunity();
    bool const isKnown =
        community && std::ranges::any_of(*community, [this](auto const& user) { return user->UserId == _creatorId; });
    bool const isPending = CommunityAPI::HasFriendRequest(_creatorId);
    _addFriendButton->GetNode()->SetActive(_creatorId != Shell::SignedInUserId() && (!isKnown || isPending));
    _addFriendButton->SetInteractable(!isPending);
    _addFriendButtonText->SetTerm(isPending ? "PlayerCard_FriendRequestSent" : "PlayerCard_AddFriend");
    _addFriendButtonText->SetColor(Shell::ColorManager::GetColor(isPending ? "CV_TEXT_GRAY" : "CVGREEN"));
}

Task<> EventOrganizerElement::OnClick_AddFriend()
{
    (void)co_await Social::Relationships::Change(Social::RelationshipAction::Request, _creatorId, _source);
    UpdateAddFriendButton();
}

MemberTable const& EventOrganizerElement::Members()
{
    static auto const table = MemberTable::Of<EventOrganizerElement>({
        Field<&EventOrganizerElement::_organizerAvatar>(),
        Field<&EventOrganizerElement::_organizer>(),
        Field<&EventOrganizerElement::_addFriendButton>(),
        Field<&EventOrganizerElement::_addFriendButtonText>(),
        Field<&EventOrganizerElement::_source>(),
        Handler<&EventOrganizerElement::OnClick_AddFriend>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<EventOrganizerElement>("EventOrganizerElement");

}
