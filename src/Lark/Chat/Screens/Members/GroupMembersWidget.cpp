#include "Lark/Chat/Screens/Members/GroupMembersWidget.h"

#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Chat {

using namespace Stage;

class GroupMemberElement final : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GroupMemberElement>({
            Field<&GroupMemberElement::_userName>(),
            Field<&GroupMemberElement::_avatar>(),
            Handler<&GroupMemberElement::OnClick_RemoveUser>(),
        });
        return table;
    }

    void Setup(Api::User const& user, std::function<void()> removeUser)
    {
        _userName->SetText(Texts::Outside(user.FirstName));
        _avatar->Setup(&user);
        _removeUser = std::move(removeUser);
    }

private:
    void OnClick_RemoveUser()
    {
        auto const removeUser = _removeUser; // It fills this element anew.
        removeUser();
    }

    Handle<Label> _userName;
    Handle<Media::UserAvatar> _avatar;

    std::function<void()> _removeUser;
};

void GroupMembersWidget::Setup(
    std::vector<Api::User> const& members, std::function<void(Api::User const&)> const& removeMember)
{
    auto const content = _scrollRect->Content.Get();
    PoolingSystem::ReleaseChildren(content);
    for (auto const& member : members) {
        PoolingExtensions::AddChildren(content, _userElement->GetNode())
            ->GetComponent<GroupMemberElement>()
            ->Setup(member, [=] { removeMember(member); });
    }
    Layout::Rebuild(content);

    _resizing = Tweens::Value(_layout->MinHeight(), members.empty() ? 0 : _height, _animDuration, [this](float height) {
        _layout->SetMinHeight(height);
        _layout->SetPreferredHeight(height);
    });
    _scrolling = Tweens::AnchoredX(content, std::min(0.f, GetNode()->Width() - content->Width()), _animDuration);
}

MemberTable const& GroupMembersWidget::Members()
{
    static auto const table = MemberTable::Of<GroupMembersWidget>({
        Field<&GroupMembersWidget::_layout>(),
        Field<&GroupMembersWidget::_scrollRect>(),
        Field<&GroupMembersWidget::_userElement>(),
        Field<&GroupMembersWidget::_height>(),
        Field<&GroupMembersWidget::_animDuration>(),
    });
    return table;
}

static auto const RegisteredElement = ComponentType::Add<GroupMemberElement>("GroupMemberElement");
static auto const Registered = ComponentType::Add<GroupMembersWidget>("GroupMembersWidget");

}
