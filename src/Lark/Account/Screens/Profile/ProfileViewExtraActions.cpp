#include "Lark/Account/Screens/Profile/ProfileViewExtraActions.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Profile/RelationshipChange.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using Api::UserType;
using Controls::ButtonListType;
using Social::RelationshipAction;
namespace CommunityAPI = Social::CommunityAPI;

namespace {

Controls::ButtonListButtonConfig MakeRow(ButtonListType type, std::function<void()> action)
{
    auto row = Controls::ButtonListHelper::Get(type, [action = std::move(action)](bool) { action(); }).value();
    row.Type = Controls::ButtonType::RegularNoAutoClose;
    return row;
}

Task<bool> IsConfirmed(RelationshipAction action)
{
    using Shell::PopupManager;
    using Texts::ScriptLocalization::Get;
    if (action == RelationshipAction::Remove)
        co_return co_await PopupManager::Confirm(
            Get("RemoveFriend"), Get("RemoveFriend_Confirmation_Description"), Get("Remove"), Get("Cancel"));
    if (action == RelationshipAction::Block)
        co_return co_await PopupManager::Confirm(
            Get("BlockAccount"), Get("BlockAccount_Confirmation_Description"), Get("Block"), Get("Cancel"));
    co_return true;
}

}

void ProfileViewExtraActions::Open(Api::UserObjectPtr user, std::function<void()> onChanged, std::string title)
{
    _user = std::move(user);
    _onChanged = std::move(onChanged);
    _title = std::move(title);
    if (!_user)
        return;
    _bottomMenuOverlay = Controls::BottomMenuOverlay::Open(_title, /*showCloseButton=*/true, BuildRows());
    _bottomMenuOverlay->AddOnCloseCallback([this] { _bottomMenuOverlay = {}; });
}

ProfileViewExtraActions::Rows ProfileViewExtraActions::BuildRows()
{
    auto const userId = _user->UserId;
    auto const type = _user->GetUserType();
    bool const isFriend = CommunityAPI::IsFriend(userId);
    Rows rows;
    if (!_hideFriendRelated && (type == UserType::Ordinary || type == UserType::Special))
        AddFriendRows(rows);

    bool const isFollowed = CommunityAPI::IsFollowed(userId);
    bool const mayFollow = (type == UserType::Special || type == UserType::Business || isFollowed) && !isFriend
        && !_user->IsBlocked() && !CommunityAPI::HasRequestedFriendship(userId);
    if (!_hideFollowRelated && mayFollow) {
        if (isFollowed)
            AddRow(rows, ButtonListType::RemoveFollow, RelationshipAction::Unfollow);
        else
            AddRow(rows, ButtonListType::Follow, RelationshipAction::Follow);
    }
    if (!_hideFavoriteRelated && isFriend) {
        if (CommunityAPI::IsFavorite(userId))
            AddRow(rows, ButtonListType::RemoveFavorite, RelationshipAction::Unfavorite);
        else
            AddRow(rows, ButtonListType::Favorite, RelationshipAction::Favorite);
    }
    if (!_hideReportRelated && !_user->IsSpecialBusinessUser())
        rows.push_back(MakeRow(ButtonListType::ReportAccount, [this] { Report(); }));
    if (!_hideBlockRelated) {
        if (_user->IsBlocked())
            AddRow(rows, ButtonListType::UnblockAccount, RelationshipAction::Unblock);
        else
            AddRow(rows, ButtonListType::Block, RelationshipAction::Block);
    }
    return rows;
}

void ProfileViewExtraActions::AddFriendRows(Rows& rows)
{
    auto const userId = _user->UserId;
    bool const takesRequests = _user->GetUserType() == UserType::Ordinary || CommunityAPI::IsFollower(userId)
        || _allowSpecialUserFriendRequest;
    if (CommunityAPI::IsFriend(userId)) {
        AddRow(rows, ButtonListType::RemoveFriend, RelationshipAction::Remove);
    } else if (CommunityAPI::HasRequestedFriendship(userId)) {
        AddRow(rows, ButtonListType::AcceptFriendRequest, RelationshipAction::Accept);
        AddRow(rows, ButtonListType::RejectFriendRequest, RelationshipAction::Reject);
    } else if (CommunityAPI::HasFriendRequest(userId)) {
        AddRow(rows, ButtonListType::CancelFriendRequest, RelationshipAction::Cancel);
    } else if (takesRequests && !_user->IsBlocked()) {
        AddRow(rows, ButtonListType::SendFriendRequest, RelationshipAction::Request);
    }
}

void ProfileViewExtraActions::AddRow(Rows& rows, ButtonListType type, RelationshipAction action)
{
    rows.push_back(MakeRow(type, [this, action] { TaskUtils::Forget(Run(action)); }));
}

void ProfileViewExtraActions::RefreshRows()
{
    if (_bottomMenuOverlay)
        _bottomMenuOverlay->RefreshButtons(_title, /*showCloseButton=*/true, BuildRows());
}

Task<> ProfileViewExtraActions::Run(RelationshipAction action)
{
    auto const target = _user;
    bool const isConfirmed = co_await IsConfirmed(action);
    if (!isConfirmed)
        co_return;
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const change = ChangeRelationship(action, target, "ProfileViewExtraActions");
    if (action == RelationshipAction::Unblock)
        RefreshRows();
    auto const error = co_await change;
    RefreshRows();
    if (!error && _onChanged)
        _onChanged();
}

void ProfileViewExtraActions::Report()
{
    if (_bottomMenuOverlay)
        _bottomMenuOverlay->OnClick_Close();
    Shell::Router::Next(Format::Text("/issuereport/{0}/User", _user->UserId));
}

MemberTable const& ProfileViewExtraActions::Members()
{
    static auto const table = MemberTable::Of<ProfileViewExtraActions>({
        Field<&ProfileViewExtraActions::_hideFavoriteRelated>(),
        Field<&ProfileViewExtraActions::_hideFriendRelated>(),
        Field<&ProfileViewExtraActions::_allowSpecialUserFriendRequest>(),
        Field<&ProfileViewExtraActions::_hideFollowRelated>(),
        Field<&ProfileViewExtraActions::_hideReportRelated>(),
        Field<&ProfileViewExtraActions::_hideBlockRelated>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ProfileViewExtraActions>("ProfileViewExtraActions");

}
