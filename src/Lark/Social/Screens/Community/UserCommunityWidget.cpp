#include <string>

#include "Core/Format.h"
#include "Core/NumericExtensions.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Device/ContactUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Component.h"
#include "Stage/Controls/Control.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;

// The counts on a profile, each leading to its list. A business has ways to reach it as well.
class UserCommunityWidget final : public Component, public Controls::IProfileWidget {
public:
    static MemberTable const& Members();

    void ShowProfile(Controls::ShownProfile const& profile) override;

private:
    void OnClick_Friends() { Router::Next(Format::Text("/profile/{0}/community/full/friends", _user->UserId)); }
    void OnClick_Follows() { Router::Next(Format::Text("/profile/{0}/community/full/followers", _user->UserId)); }
    void OnClick_PlayedRounds() { Router::Next(Format::Text("/profile/{0}/playedrounds/all", _user->UserId)); }
    void OnClick_BusinessAccount_Followers()
    {
        Router::Next(Format::Text("/profile/{0}/community/follows/followers", _user->UserId));
    }
    void OnClick_BusinessAccount_Follows()
    {
        Router::Next(Format::Text("/profile/{0}/community/follows/followees", _user->UserId));
    }
    void OnClick_SendEmail() { Device::ContactUtils::Email(_user->ContactEmail); }
    void OnClick_Call() { Device::ContactUtils::Call(_props.Phone); }
    void OnClick_OpenWebsite()
    {
        Shell::URL::Open(
            _props.ProfileURL.find("://") == std::string::npos ? "https://" + _props.ProfileURL : _props.ProfileURL);
    }
    Task<> OnClick_Follow();

    Handle<Node> _userStats;
    Handle<Button> _friendsButton;
    Handle<Button> _followsButton;
    Handle<Label> _followsTitle;
    Handle<Button> _playedRoundsButton;
    Handle<Node> _businessStats;
    Handle<Button> _businessFollowers;
    Handle<Button> _businessFollowing;
    Handle<Node> _businessUserButtons;
    Handle<Node> _businessEmailButton;
    Handle<Node> _businessCallButton;
    Handle<Node> _businessWebsiteButton;
    Handle<Node> _followUserButton;

    Api::UserObjectPtr _user;
    Api::UserExtraProperties _props;
    IRefreshable* _refreshable = nullptr; // The page around it.
    LatestLoad _change{this};
};

namespace {

void SetCommunityButton(Button& button, int count, bool isPublic)
{
    button.GetNode()->Find("Count")->GetComponent<Label>()->SetText(
        count > 0 ? NumericExtensions::FormatNumber(count) : "-");
    button.SetInteractable(count > 0 && isPublic);
}

}

void UserCommunityWidget::ShowProfile(Controls::ShownProfile const& profile)
{
    _user = profile.User;
    _props = _user ? profile.Extras : Api::UserExtraProperties();
    _refreshable = profile.Page;
    bool const isBusiness = _user && _user->IsBusinessUser();
    _userStats->SetActive(!isBusiness);
    _businessStats->SetActive(isBusiness);

    bool const hasFollowers = _props.FollowersCount > 0;
    _followsTitle->SetTerm(hasFollowers ? "Followers" : "Following");
    SetCommunityButton(*_friendsButton, _props.FriendsCount, profile.IsPublic);
    SetCommunityButton(*_followsButton, hasFollowers ? _props.FollowersCount : _props.FollowingCount, profile.IsPublic);
    SetCommunityButton(*_playedRoundsButton, _props.RoundCount, profile.IsPublic);
    SetCommunityButton(*_businessFollowers, _props.FollowersCount, /*isPublic=*/true);
    SetCommunityButton(*_businessFollowing, _props.FollowingCount, /*isPublic=*/true);

    bool const hasEmail = _user && !_user->ContactEmail.empty();
    _businessEmailButton->SetActive(hasEmail);
    _businessCallButton->SetActive(!_props.Phone.empty());
    _businessWebsiteButton->SetActive(!_props.ProfileURL.empty());
    _businessUserButtons->SetActive(isBusiness && (hasEmail || !_props.Phone.empty() || !_props.ProfileURL.empty()));
    _followUserButton->SetActive(_user && !_user->IsBlocked() && CommunityAPI::IsFollowable(_user.get()));
}

Task<> UserCommunityWidget::OnClick_Follow()
{
    auto const answer =
        co_await _change.Only(Relationships::Change(RelationshipAction::Follow, _user, "UserCommunityWidget"));
    if (answer.HasError())
        co_return;
    _followUserButton->SetActive(!answer.Value().IsFollowed);
    if (_refreshable)
        _refreshable->Refresh();
}

MemberTable const& UserCommunityWidget::Members()
{
    static auto const table = MemberTable::Of<UserCommunityWidget>({
        Field<&UserCommunityWidget::_userStats>(),
        Field<&UserCommunityWidget::_friendsButton>(),
        Field<&UserCommunityWidget::_followsButton>(),
        Field<&UserCommunityWidget::_followsTitle>(),
        Field<&UserCommunityWidget::_playedRoundsButton>(),
        Field<&UserCommunityWidget::_businessStats>(),
        Field<&UserCommunityWidget::_businessFollowers>(),
        Field<&UserCommunityWidget::_businessFollowing>(),
        Field<&UserCommunityWidget::_businessUserButtons>(),
        Field<&UserCommunityWidget::_businessEmailButton>(),
        Field<&UserCommunityWidget::_businessCallButton>(),
        Field<&UserCommunityWidget::_businessWebsiteButton>(),
        Field<&UserCommunityWidget::_followUserButton>(),
        Handler<&UserCommunityWidget::OnClick_Friends>(),
        Handler<&UserCommunityWidget::OnClick_Follows>(),
        Handler<&UserCommunityWidget::OnClick_PlayedRounds>(),
        Handler<&UserCommunityWidget::OnClick_BusinessAccount_Followers>(),
        Handler<&UserCommunityWidget::OnClick_BusinessAccount_Follows>(),
        Handler<&UserCommunityWidget::OnClick_SendEmail>(),
        Handler<&UserCommunityWidget::OnClick_Call>(),
        Handler<&UserCommunityWidget::OnClick_OpenWebsite>(),
        Handler<&UserCommunityWidget::OnClick_Follow>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<UserCommunityWidget>("UserCommunityWidget");

}
