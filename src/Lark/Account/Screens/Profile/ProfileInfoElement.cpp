#include "Lark/Account/Screens/Profile/ProfileInfoElement.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/UntilLoaded.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

void ProfileInfoElement::Refresh()
{
    auto& user = Services::Need<Shell::CurrentUser>();
    _userRefresh = user.OnRefresh.Add([this](Api::UserObjectPtr const&) { Populate(); }); // For new counts too.
    Populate();
    TaskUtils::Forget(user.Refresh());
    TaskUtils::Forget(FetchCounts());
}

Task<> ProfileInfoElement::FetchCounts()
{
    auto& users = Services::Need<Api::UserAPI>();
    (void)co_await Api::UntilLoaded(
        _counts, [&users] { return users.GetExtrasByID(Shell::SignedInUserId(), /*forceRefresh=*/true); });
    Populate();
}

void ProfileInfoElement::Populate()
{
    auto const known = Services::Need<Api::UserAPI>().GetExtrasByIDNoFetch(Shell::SignedInUserId());
    auto const& extras = known.Value();
    auto const textOf = [&](int count) { return known.HasError() ? "-" : std::to_string(count); };
    ShowUser(Shell::SignedInUser(), extras);
    auto const type = _user ? _user->GetUserType() : Api::UserType::Ordinary;
    _followersElement->SetActive(type == Api::UserType::Special || type == Api::UserType::Business);
    _roundCount->SetText(textOf(extras.RoundCount));
    _friendCount->SetText(textOf(extras.FriendsCount));
    _followerCount->SetText(textOf(extras.FollowersCount));
}

void ProfileInfoElement::OpenList(char const* route) const
{
    if (_user)
        Shell::Router::Next(Format::Text(route, _user->UserId));
}

MemberTable const& ProfileInfoElement::Members()
{
    static auto const table = MemberTable::Of<ProfileInfoElement, ProfileHead>({
        Field<&ProfileInfoElement::_roundCount>(),
        Field<&ProfileInfoElement::_friendCount>(),
        Field<&ProfileInfoElement::_followerCount>(),
        Field<&ProfileInfoElement::_followersElement>(),
        Handler<&ProfileInfoElement::OnClick_OpenRoundsList>(),
        Handler<&ProfileInfoElement::OnClick_OpenFriendsList>(),
        Handler<&ProfileInfoElement::OnClick_OpenFollowersList>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ProfileInfoElement>("ProfileInfoElement");

}
