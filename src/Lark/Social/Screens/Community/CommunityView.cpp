#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Core/Event.h"
#include "Core/Format.h"
#include "Core/NumericExtensions.h"
#include "Core/StringExtensions.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Controls/Lists/RowList.h"
#include "Lark/Media/Screens/Qr/UserQRCodeOverlay.h"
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
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Shell::SignedInUserId;
using Texts::ScriptLocalization::Get;

// A golfer's friends on one tab, and their followers and those whom they follow on another.
class CommunityView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    static constexpr int FriendList = 0;
    static constexpr int FollowList = 1;
    static constexpr std::size_t LimitedFollowsAmount = 6;

    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;

    Task<> FetchCommunity();
    void SetupTabs();
    void SetActiveTab(int index);
    void FilterList();
    void AddMembers(
        Controls::RowList& rows, std::vector<Api::UserObjectPtr> const& users, PeopleRows::Section section) const;
    void AddFollows(Controls::RowList& rows, CommunityListPtr const& community, bool Api::UserObject::* flag,
        std::string const& title, char const* filter) const;
    bool IsOwn() const { return _userId == SignedInUserId(); }
    void OnEvent_SearchChanged()
    {
        FilterList();
        _list->ScrollToStart();
    }
    void OnClick_ShowCode() { Media::UserQRCodeOverlay::Show(); }
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Controls::ItemList> _list;
    Handle<Node> _tabSelection;
    std::vector<Handle<Toggle>> _tabs;
    Handle<Label> _followsTitle;
    Handle<InputField> _search;
    std::vector<Handle<Node>> _ownParts; // Only in the signed-in user's community.
    Handle<UserElement> _userTemplate;
    Handle<Controls::ListHeader> _headerTemplate;
    Handle<PendingFriendsListElement> _requestsTemplate;
    Handle<Node> _nothingTemplate;

    int64_t _userId = 0;
    int _activeTab = FriendList;
    bool _isLoaded = false;
    Subscriptions _events;
    LatestLoad _load{this};
};

namespace {

// The number is missing while the server can't be reached.
std::string WithCount(
    std::string const& title, Result<Api::UserExtraProperties> const& counts, int Api::UserExtraProperties::* count)
{
    return counts.HasError() ? title : title + " (" + NumericExtensions::FormatNumber(counts.Value().*count) + ")";
}

}

// The list itself follows by CommunityAPI.
void CommunityView::OnCreate()
{
    ViewBase::OnCreate();
    ReloadAfter({Happening::Relationship},
        [this] { TaskUtils::Forget(Services::Need<Api::UserAPI>().GetExtrasByID(_userId, /*forceRefresh=*/true)); });
}

void CommunityView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    auto const userId = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
    _events.Clear();
    _events += CommunityAPI::OnUserCommunityChanged().Add([this](int64_t ownerId, CommunityListPtr const&) {
        if (ownerId == _userId)
            FilterList();
    });
    _events += Api::UserAPI::OnUserRefresh().Add([this](Api::UserObjectPtr const& user) {
        if (!user || user->UserId == _userId)
            FilterList();
    });
    if (isPrevious && userId == _userId && _isLoaded)
        return FilterList();

    _userId = userId;
    _isLoaded = false;
    _search->SetText("");
    _tabSelection->SetActive(false);
    for (auto const& part : _ownParts)
        part->SetActive(IsOwn());
    _list->ShowLoading();
    if (IsOwn() && CommunityAPI::SessionUserCommunity())
        SetupTabs();
    TaskUtils::Forget(FetchCommunity());
}

void CommunityView::OnClose(bool /*isRoutingBack*/)
{
    _events.Clear();
    if (IsOwn())
        CommunityAPI::TriggerCommunityChanged(_userId);
}

Task<> CommunityView::FetchCommunity()
{
    auto const counts = Services::Need<Api::UserAPI>().GetExtrasByID(_userId, /*forceRefresh=*/true);
    auto const community = co_await _load.Only(CommunityAPI::UserCommunityByID(_userId, /*forceRefresh=*/true));
    (void)co_await _load.Only(counts);
    if (community.HasError())
        _list->ShowFailed(community.Error());
    else
        SetupTabs();
}

void CommunityView::SetupTabs()
{
    auto const community = CommunityAPI::UserCommunityByIDNoFetch(_userId);
    bool const hasFollows = community && (community->HasFollowers() || community->HasFollowees());
    _tabSelection->SetActive(hasFollows);
    _followsTitle->SetTerm(hasFollows && community->HasFollowers() ? "Followers" : "Following");
    auto const tab = ViewContext().GetParamOrDefault("tab");
    bool const wantsFollows = _isLoaded ? _activeTab == FollowList : tab == "followers" || tab == "following";
    _activeTab = hasFollows && wantsFollows ? FollowList : FriendList;
    _isLoaded = true;
    _tabs[std::size_t(_activeTab)]->SetIsOn(true);
    FilterList();
}

void CommunityView::SetActiveTab(int index)
{
    if (std::exchange(_activeTab, index) == index)
        return;
    FilterList();
    _list->ScrollToStart();
}

void CommunityView::FilterList()
{
    if (!_isLoaded)
        return;
    auto const community = CommunityAPI::UserCommunityByIDNoFetch(_userId);
    auto const counts = Services::Need<Api::UserAPI>().GetExtrasByIDNoFetch(_userId);
    using Counts = Api::UserExtraProperties;
    Controls::RowList rows;
    if (_activeTab == FollowList) {
        AddFollows(rows, community, &Api::UserObject::IsFollower,
            WithCount(Get("Followers"), counts, &Counts::FollowersCount), "followers");
        AddFollows(rows, community, &Api::UserObject::IsFollowed,
            WithCount(Get("Following"), counts, &Counts::FollowingCount), "followees");
    } else {
        bool const hasRequests = !Relationships::Requesters().empty()
            || !PeopleRows::Select(community, &Api::UserObject::HasFriendRequest).empty();
        if (IsOwn() && hasRequests)
            rows.Add(_requestsTemplate);
        if (!PeopleRows::Select(community, &Api::UserObject::IsFriend).empty()) {
            rows.Add(_headerTemplate, WithCount(Get("Friends"), counts, &Counts::FriendsCount));
            AddMembers(rows, PeopleRows::Select(community, &Api::UserObject::IsFriend, _search->Text()),
                PeopleRows::Section::Friends);
        }
    }
    _list->Show(std::move(rows));
}

// With both sections, each shows its first few and leads to the rest.
void CommunityView::AddFollows(Controls::RowList& rows, CommunityListPtr const& community, bool Api::UserObject::* flag,
    std::string const& title, char const* filter) const
{
    if (PeopleRows::Select(community, flag).empty())
        return;
    bool const isLimited = community->HasFollowers() && community->HasFollowees();
    auto const users = PeopleRows::Select(community, flag, _search->Text());
    rows.Add(
        _headerTemplate, title, isLimited ? Format::Text("/profile/{0}/community/follows/{1}", _userId, filter) : "");
    AddMembers(rows, isLimited ? PeopleRows::First(users, LimitedFollowsAmount) : users, PeopleRows::Section::Follows);
}

void CommunityView::AddMembers(
    Controls::RowList& rows, std::vector<Api::UserObjectPtr> const& users, PeopleRows::Section section) const
{
    if (users.empty())
        rows.Add(_nothingTemplate);
    for (auto const& user : users) {
        rows.AddWith(_userTemplate,
            [=, ownerId = _userId](UserElement& row) { PeopleRows::FillMember(row, user, ownerId, section); });
    }
}

MemberTable const& CommunityView::Members()
{
    static auto const table = MemberTable::Of<CommunityView, ViewBase>({
        Field<&CommunityView::_list>(),
        Field<&CommunityView::_tabSelection>(),
        Field<&CommunityView::_tabs>(),
        Field<&CommunityView::_followsTitle>(),
        Field<&CommunityView::_search>(),
        Field<&CommunityView::_ownParts>(),
        Field<&CommunityView::_userTemplate>(),
        Field<&CommunityView::_headerTemplate>(),
        Field<&CommunityView::_requestsTemplate>(),
        Field<&CommunityView::_nothingTemplate>(),
        Handler<&CommunityView::FetchCommunity>(),
        Handler<&CommunityView::SetActiveTab>(),
        Handler<&CommunityView::OnEvent_SearchChanged>(),
        Handler<&CommunityView::OnClick_ShowCode>(),
        Handler<&CommunityView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<CommunityView>("CommunityView");

}
