#include <cstdint>
#include <string>
#include <utility>

#include "Core/Error.h"
#include "Core/StringExtensions.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Controls/Lists/RowList.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Lark/Social/Screens/Community/PeopleRows.h"
#include "Lark/Social/Screens/FriendRequestElements.h"
#include "Lark/Social/Screens/UserElement.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Shell::SignedInUserId;
using Texts::ScriptLocalization::Get;

// A page that is one list of people: UI/Social/People/Page.
class PeopleListView : public Shell::ViewBase {
public:
    static MemberTable const& Members();

protected:
    virtual Task<> Load() = 0;

    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        auto const userId = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
        if (std::exchange(_userId, userId) != userId || !isPrevious)
            _list->ShowLoading();
        _communityChanged =
            CommunityAPI::OnUserCommunityChanged().Add([this](int64_t ownerId, CommunityListPtr const&) {
                if (ownerId == SignedInUserId() && !_load.IsWaiting())
                    Reload();
            });
        Reload();
    }

    void OnClose(bool /*isRoutingBack*/) override { _communityChanged.End(); }

    void ShowFailed(ErrorPtr const& error)
    {
        Analytics::LogError(error);
        _list->ShowFailed(error);
    }

    Handle<Controls::ItemList> _list;
    Handle<UserElement> _userTemplate;
    int64_t _userId = 0;
    LatestLoad _load{this};

private:
    void Reload() { TaskUtils::Forget(Load()); }
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Subscription _communityChanged;
};

// All followers of a golfer, or all whom they follow.
class CommunityFollowsView final : public PeopleListView {
public:
    static MemberTable const& Members();

private:
    Task<> Load() override
    {
        bool const showsFollowers = ViewContext().GetParamOrDefault("filter") == "followers";
        _title->SetTerm(showsFollowers ? "Followers" : "Following");
        auto const community = co_await _load.Only(CommunityAPI::UserCommunityByID(_userId));
        if (community.HasError())
            co_return ShowFailed(community.Error());
        auto const flag = showsFollowers ? &Api::UserObject::IsFollower : &Api::UserObject::IsFollowed;
        Controls::RowList rows;
        for (auto const& user : PeopleRows::Select(community.Value(), flag)) {
            rows.AddWith(_userTemplate, [user, ownerId = _userId](UserElement& row) {
                PeopleRows::FillMember(row, user, ownerId, PeopleRows::Section::Follows);
            });
        }
        _list->Show(std::move(rows));
    }

    Handle<Label> _title;
};

// The requests for friendship that the signed-in user has received and sent.
class CommunityRequestsView final : public PeopleListView {
public:
    static MemberTable const& Members();

private:
    Task<> Load() override
    {
        auto const community = co_await _load.Only(CommunityAPI::UserCommunityByID(SignedInUserId()));
        if (community.HasError())
            co_return ShowFailed(community.Error());
        Controls::RowList rows;
        if (auto const received = Relationships::Requesters(); !received.empty()) {
            rows.Add(_headerTemplate, Get("CommunityFriendsView_05"));
            PeopleRows::AddRequests(rows, _requestTemplate, received);
        }
        if (auto const sent = PeopleRows::Select(community.Value(), &Api::UserObject::HasFriendRequest);
            !sent.empty()) {
            rows.Add(_headerTemplate, Get("CommunityFriendsView_04"));
            for (auto const& user : sent) {
                rows.AddWith(_userTemplate, [user](UserElement& row) {
                    row.SetUserData(user);
                    row.SetFriendsAndFollowersButtons(
                        /*showBeFriends=*/false, /*showFollow=*/false, /*followInstead=*/false);
                    row.ShowOkMarkButton(false);
                    row.ShowSubmenu(UserElement::SubmenuType::SentFriendRequest);
                });
            }
        }
        _list->Show(std::move(rows));
    }

    Handle<Controls::ListHeader> _headerTemplate;
    Handle<FriendRequestListElement> _requestTemplate;
};

// The friends that the signed-in user has in common with another golfer.
class MutualFriendsView final : public PeopleListView {
public:
    static MemberTable const& Members();

private:
    Task<> Load() override
    {
        auto const friends = co_await _load.Only(CommunityAPI::GetCommonFriends(_userId));
        if (friends.HasError())
            co_return ShowFailed(friends.Error());
        Controls::RowList rows;
        for (auto const& user : friends.Value()) {
            rows.AddWith(_userTemplate, [user](UserElement& row) {
                row.SetUserData(user);
                row.SetFriendsAndFollowersButtons(
                    /*showBeFriends=*/false, /*showFollow=*/false, /*followInstead=*/false);
            });
        }
        _list->Show(std::move(rows));
    }
};

// Who likes a post.
class UILikesView final : public PeopleListView {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        auto const postId = context.GetParamOrDefault("postid");
        if (std::exchange(_postId, postId) != postId)
            _list->ShowLoading();
        PeopleListView::OnOpen(context, isPrevious);
    }

    Task<> Load() override
    {
        auto const reactions = co_await _load.Only(SocialAPI::ReactionsLoad(_postId));
        if (reactions.HasError())
            co_return ShowFailed(reactions.Error());
        Controls::RowList rows;
        for (auto const& user : reactions.Value().Like.Data)
            rows.AddWith(_userTemplate, [user](UserElement& row) { row.SetUserData(user); });
        _list->Show(std::move(rows));
    }

    std::string _postId;
};

MemberTable const& PeopleListView::Members()
{
    static auto const table = MemberTable::Of<PeopleListView, ViewBase>({
        Field<&PeopleListView::_list>(),
        Field<&PeopleListView::_userTemplate>(),
        Handler<&PeopleListView::Reload>(),
        Handler<&PeopleListView::OnClick_Back>(),
    });
    return table;
}

MemberTable const& CommunityFollowsView::Members()
{
    static auto const table = MemberTable::Of<CommunityFollowsView, PeopleListView>({
        Field<&CommunityFollowsView::_title>(),
    });
    return table;
}

MemberTable const& CommunityRequestsView::Members()
{
    static auto const table = MemberTable::Of<CommunityRequestsView, PeopleListView>({
        Field<&CommunityRequestsView::_headerTemplate>(),
        Field<&CommunityRequestsView::_requestTemplate>(),
    });
    return table;
}

MemberTable const& MutualFriendsView::Members()
{
    static auto const table = MemberTable::Of<MutualFriendsView, PeopleListView>({});
    return table;
}

MemberTable const& UILikesView::Members()
{
    static auto const table = MemberTable::Of<UILikesView, PeopleListView>({});
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<CommunityFollowsView>("CommunityFollowsView"),
    ComponentType::Add<CommunityRequestsView>("CommunityRequestsView"),
    ComponentType::Add<MutualFriendsView>("MutualFriendsView"),
    ComponentType::Add<UILikesView>("UILikesView"),
};

}
