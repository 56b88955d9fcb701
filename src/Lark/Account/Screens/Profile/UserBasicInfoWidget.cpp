#include "Core/ViewInterfaces.h"
#include "Lark/Account/Screens/Profile/ProfileHead.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

namespace CommunityAPI = Social::CommunityAPI;

// The head of anybody's profile, with the buttons for a friend or somebody whom the user follows.
class UserBasicInfoWidget final : public ProfileHead, public Controls::IProfileWidget {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UserBasicInfoWidget, ProfileHead>({
            Field<&UserBasicInfoWidget::_favoriteStar>(),
            Field<&UserBasicInfoWidget::_buttonGroup>(),
            Field<&UserBasicInfoWidget::_chatButton>(),
            Field<&UserBasicInfoWidget::_friendsButton>(),
            Field<&UserBasicInfoWidget::_followingButton>(),
            Handler<&UserBasicInfoWidget::OnClick_OpenChat>(),
            Handler<&UserBasicInfoWidget::OnClick_ShowExtraSettings>(),
        });
        return table;
    }

    void ShowProfile(Controls::ShownProfile const& profile) override
    {
        ShowUser(profile.User, profile.Extras);
        auto const userId = _user ? _user->UserId : 0;
        bool const isBlocked = _user && _user->IsBlocked(); // A blocked friend is one again once unblocked.
        bool const isFriend = !isBlocked && CommunityAPI::IsFriend(userId);
        bool const isFollowed = !isBlocked && CommunityAPI::IsFollowed(userId);
        _favoriteStar->SetActive(CommunityAPI::IsFavorite(userId));
        _buttonGroup->SetActive(isFriend || isFollowed);
        _chatButton->SetActive(isFriend);
        _friendsButton->SetActive(isFriend);
        _followingButton->SetActive(isFollowed);
    }

private:
    Task<> OnClick_OpenChat()
    {
        auto const opened = co_await Services::Need<Chat::ConversationManager>().OpenConversation(
            _user->UserId, /*clearRouteHistory=*/true);
        Shell::PopupManager::Error(opened.Error());
    }

    void OnClick_ShowExtraSettings() { GetNode()->GetComponentInParent<IExtraSettings>()->Open(); }

    Handle<Stage::Node> _favoriteStar;
    Handle<Stage::Node> _buttonGroup;
    Handle<Stage::Node> _chatButton;
    Handle<Stage::Node> _friendsButton;
    Handle<Stage::Node> _followingButton;
};

static auto const Registered = Stage::ComponentType::Add<UserBasicInfoWidget>("UserBasicInfoWidget");

}
