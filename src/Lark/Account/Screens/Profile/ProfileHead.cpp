#include "Lark/Account/Screens/Profile/ProfileHead.h"

#include "Core/Text.h"
#include "Lark/Account/Screens/Profile/ProfileRules.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Text/TextLayout.h"

namespace Lark::Account {

using namespace Stage;

// The mark of a developer or an ambassador.
class ProfileBadge final : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ProfileBadge>({Field<&ProfileBadge::_badge>()});
        return table;
    }

    void Setup(Api::UserObject const* user)
    {
        GetNode()->SetActive(user && (user->IsDeveloper() || user->IsAmbassador()));
        _badge->SetIcon(user && user->IsDeveloper() ? "settings" : "star");
    }

private:
    Handle<Label> _badge;
};

void ProfileHead::ShowUser(Api::UserObjectPtr const& user, Api::UserExtraProperties const& extras)
{
    _user = user;
    auto const coverUrl = ProfileRules::CoverUrl(user.get());
    if (coverUrl.empty())
        _cover->Clear();
    else if (coverUrl != _coverUrl || !_cover->Texture())
        _cover->SetImage(coverUrl);
    _coverUrl = coverUrl;

    _avatar->Setup(user);
    _profileBadge->Setup(user.get());
    _verifiedBadge->SetActive(user && user->GetUserType() == Api::UserType::Special);
    _name->SetText(user ? Texts::Outside(user->FullName()) : "");

    bool const isGolfer = user && !user->IsBusinessUser();
    _info->SetText(isGolfer ? ProfileRules::InfoLine(*user) : Texts::Outside(extras.ProfileSubtitle));
    _description->SetText(isGolfer ? RichText::Escape(user->Description) : "");
    _description->GetNode()->SetActive(!Text::IsBlank(_description->Text()));
}

void ProfileHead::OnClick_OpenAvatar()
{
    if (auto const texture = _avatar->Texture())
        Media::MediaViewBridge::OpenMediaView(texture);
}

void ProfileHead::OnClick_OpenCover()
{
    if (auto const texture = _cover->Texture())
        Media::MediaViewBridge::OpenMediaView(texture);
}

MemberTable const& ProfileHead::Members()
{
    static auto const table = MemberTable::Of<ProfileHead>({
        Field<&ProfileHead::_cover>(),
        Field<&ProfileHead::_avatar>(),
        Field<&ProfileHead::_name>(),
        Field<&ProfileHead::_profileBadge>(),
        Field<&ProfileHead::_verifiedBadge>(),
        Field<&ProfileHead::_info>(),
        Field<&ProfileHead::_description>(),
        Handler<&ProfileHead::OnClick_OpenAvatar>(),
        Handler<&ProfileHead::OnClick_OpenCover>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ProfileBadge>("ProfileBadge");

}
