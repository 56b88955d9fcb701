#include "Lark/Chat/Screens/Members/ConversationUserElement.h"

#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Social/Screens/UserElement.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Chat {

void ConversationUserElement::Setup(Api::User const& user, Options options)
{
    _options = std::move(options);
    _avatar->Setup(&user);
    _favoriteBadge->SetActive(Social::CommunityAPI::IsFavorite(user.Id));
    _info->SetText(Social::Relationships::HandicapAndClub(user.Hcp, Social::UserElement::HomeClubOf(user)));

    auto const pick = _options.Picking;
    _content->SetAlpha(pick == Pick::Locked ? _lockedAlpha : 1);
    _pickedIcon->SetActive(pick == Pick::Picked || pick == Pick::Locked);
    _notPickedIcon->SetActive(pick == Pick::Open);
    _adminMark->SetActive(_options.IsAdmin && !_options.OnAdminToggled);
    _adminToggle->GetNode()->SetActive(bool(_options.OnAdminToggled));
    _adminToggle->SetIsOnWithoutNotify(_options.IsAdmin);
    _removeButton->SetActive(bool(_options.OnRemove));
}

// An action may fill this row anew, so each is called on a copy.

void ConversationUserElement::OnClick_User()
{
    if (auto const action = _options.OnClick)
        action();
}

void ConversationUserElement::AdminToggled(bool isAdmin)
{
    if (auto const action = _options.OnAdminToggled)
        action(isAdmin);
}

void ConversationUserElement::OnClick_Remove()
{
    if (auto const action = _options.OnRemove)
        action();
}

MemberTable const& ConversationUserElement::Members()
{
    using Row = ConversationUserElement;
    static auto const table = MemberTable::Of<Row>({
        Field<&Row::_content>(),
        Field<&Row::_avatar>(),
        Field<&Row::_favoriteBadge>(),
        Field<&Row::_info>(),
        Field<&Row::_pickedIcon>(),
        Field<&Row::_notPickedIcon>(),
        Field<&Row::_adminMark>(),
        Field<&Row::_adminToggle>(),
        Field<&Row::_removeButton>(),
        Field<&Row::_lockedAlpha>(),
        Handler<&Row::OnClick_User>(),
        Handler<&Row::AdminToggled>(),
        Handler<&Row::OnClick_Remove>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ConversationUserElement>("ConversationUserElement");

}
