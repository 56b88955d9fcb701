#include "Lark/Account/Screens/Profile/RelationshipChange.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using Social::RelationshipAction;

// On the profile of somebody who isn't a friend: the one button that changes that.
class ProfileRelationshipWidget final : public Stage::Component, public Controls::IProfileWidget {
public:
    static MemberTable const& Members()
    {
        using Widget = ProfileRelationshipWidget;
        static auto const table = MemberTable::Of<Widget>({
            Field<&Widget::_acceptRequestButton>(),
            Field<&Widget::_sendRequestButton>(),
            Field<&Widget::_cancelRequestButton>(),
            Field<&Widget::_unblockButton>(),
            Field<&Widget::OnChanged>(),
            Handler<&Widget::OnClick_SendFriendRequest>(),
            Handler<&Widget::OnClick_AcceptFriendRequest>(),
            Handler<&Widget::OnClick_CancelFriendRequest>(),
            Handler<&Widget::OnClick_Unblock>(),
        });
        return table;
    }

    void ShowProfile(Controls::ShownProfile const& profile) override
    {
        _targetProfile = profile.User;
        GetNode()->SetActive(_targetProfile && !profile.IsPublic);
        auto const chosen = GetNode()->IsSelfActive() ? ChooseButton(profile.Extras) : nullptr;
        for (auto const& button : {_acceptRequestButton, _sendRequestButton, _cancelRequestButton, _unblockButton})
            button->SetActive(button.Get() == chosen);
    }

private:
    Stage::Node* ChooseButton(Api::UserExtraProperties const& extras) const
    {
        auto const userId = _targetProfile->UserId;
        auto const community = Social::CommunityAPI::SessionUserCommunity();
        if (_targetProfile->IsBlocked())
            return _unblockButton.Get();
        if (!community || _targetProfile->IsDeleted())
            return nullptr;
        if (community->HasRequestedFriendship(userId) || extras.HasRequestedMyFriendship)
            return _acceptRequestButton.Get();
        if (community->HasFriendRequest(userId) || extras.HasFriendRequest)
            return _cancelRequestButton.Get();
        return extras.IsFriend ? nullptr : _sendRequestButton.Get();
    }

    Task<> OnClick_SendFriendRequest()
    {
        Storage::MemoryCache::Consume<int64_t>("qrLastScannedUserId");
        Analytics::Log("SendFriendRequestButton", {{"source", "ProfileRelationsshipWidget"}});
        return Change(RelationshipAction::Request);
    }
    Task<> OnClick_AcceptFriendRequest() { return Change(RelationshipAction::Accept); }
    Task<> OnClick_CancelFriendRequest() { return Change(RelationshipAction::Cancel); }
    Task<> OnClick_Unblock() { return Change(RelationshipAction::Unblock); }

    Task<> Change(RelationshipAction action)
    {
        (void)co_await ChangeRelationship(action, _targetProfile, "ProfileRelationshipWidget");
        OnChanged();
    }

    Handle<Stage::Node> _acceptRequestButton;
    Handle<Stage::Node> _sendRequestButton;
    Handle<Stage::Node> _cancelRequestButton;
    Handle<Stage::Node> _unblockButton;
    Stage::ControlEvent<> OnChanged; // Or was refused: the page asks the server how things stand.

    Api::UserObjectPtr _targetProfile;
};

static auto const Registered = Stage::ComponentType::Add<ProfileRelationshipWidget>("ProfileRelationshipWidget");

}
