#include <string>
#include <utility>
#include <vector>

#include "Core/Error.h"
#include "Core/Format.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Controls/Lists/RowList.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Lark/Social/Screens/Community/PeopleRows.h"
#include "Lark/Social/Screens/FriendRequestElements.h"
#include "Lark/Social/Screens/Stars/StarsSuggestionGridView.h"
#include "Lark/Social/Screens/Stars/StarsSuggestionHorizontalScrollerWidget.h"
#include "Lark/Social/Screens/UserElement.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Social/Services/SearchAPI.h"
#include "Lark/Social/Services/SuggestionAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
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
namespace ActionQueue = Shell::ActionQueue;

// Searches for golfers by name, and suggests some while nothing is typed. With a filter in its route it lists all
// suggestions of one kind.
class FindUsersView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    static constexpr std::size_t ListedFriendRequestsLimit = 2;
    static constexpr std::size_t SuggestionsLimit = 10;

    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;

    void Reload();
    Task<> LoadSuggestions();
    Task<> StartUserSearch(std::string text);
    void RefreshContent();
    void AddCombined(Controls::RowList& rows);
    template<typename Person>
    void AddUsers(Controls::RowList& rows, std::vector<Person> const& users) const;
    bool IsSearching() const { return !Text::IsBlank(_searchInput->Text()) && Text::Length(_searchInput->Text()) > 1; }
    void OnEvent_SearchChanged();
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Controls::ItemList> _list;
    Handle<Label> _title;
    Handle<InputField> _searchInput;
    Handle<Label> _emptyTitle;
    Handle<Label> _emptyText;
    std::vector<Handle<Node>> _combinedParts; // The search and the invitation.
    Handle<Node> _topBarBackButton;
    Handle<Node> _bottomBarBackButton;
    Handle<StarsSuggestionGridView> _starsSuggestionGridView;
    Handle<UserElement> _userTemplate;
    Handle<Controls::ListHeader> _headerTemplate;
    Handle<FriendRequestListElement> _requestTemplate;
    Handle<StarsSuggestionHorizontalScrollerWidget> _starsTemplate;

    SuggestionType _activeTypes = SuggestionType::None;
    bool _isPromo = false;
    bool _hasSuggestions = false; // They have been asked for, with whatever result.
    ErrorPtr _suggestionsError;
    SuggestionAPI::Users _userSuggestions;
    SuggestionAPI::Users _clubSuggestions;
    CommunityListPtr _searchResults;
    Subscription _communityChanged;
    LatestLoad _suggestionsLoad{this};
    LatestLoad _searchLoad{this};
};

namespace {

std::pair<SuggestionType, char const*> TypeAndTitleOf(std::string const& filter)
{
    using enum SuggestionType;
    if (filter.empty())
        return {HomeClubAndUsersAndStars, "FindUsers_1"};
    if (filter == "homeclub")
        return {HomeClub, "FindUsersScript_5"};
    if (filter == "stars")
        return {Stars, "FindUsersScript_Stars_11"};
    return {Users, "FindUsersScript_6"};
}

}

void FindUsersView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    auto const [type, title] = TypeAndTitleOf(context.GetParamOrDefault("filter"));
    bool const isStars = type == SuggestionType::Stars;
    _isPromo = isStars && context.GetParamOrDefault("format") == "promo";
    _title->SetTerm(title);
    _title->SetMargins({.Left = _isPromo ? 36.f : 0}); // In line with the cards.
    _topBarBackButton->SetActive(!_isPromo);
    _bottomBarBackButton->SetActive(_isPromo);
    for (auto const& part : _combinedParts)
        part->SetActive(type == SuggestionType::HomeClubAndUsersAndStars);
    _list->GetNode()->SetActive(!isStars);
    _starsSuggestionGridView->GetNode()->SetActive(isStars);

    if (std::exchange(_activeTypes, type) != type || !isPrevious) {
        _hasSuggestions = false;
        _searchResults = nullptr;
        _searchInput->SetText("");
        _list->ShowLoading();
    }
    // A request may come or be withdrawn meanwhile.
    _communityChanged = CommunityAPI::OnUserCommunityChanged().Add([this](int64_t ownerId, CommunityListPtr const&) {
        if (ownerId == SignedInUserId() && _activeTypes != SuggestionType::Stars)
            RefreshContent();
    });
    Reload();
}

void FindUsersView::OnClose(bool /*isRoutingBack*/)
{
    _communityChanged.End();
    // Also when it is left forwards: the golfer may never come back, and the other prompts would wait for good.
    if (std::exchange(_isPromo, false))
        ActionQueue::ActionFinished(ActionQueue::StarsFeaturePromo);
}

void FindUsersView::Reload()
{
    if (_activeTypes == SuggestionType::Stars)
        return TaskUtils::Forget(_starsSuggestionGridView->Setup());
    TaskUtils::Forget(LoadSuggestions());
    if (IsSearching())
        TaskUtils::Forget(StartUserSearch(_searchInput->Text()));
}

Task<> FindUsersView::LoadSuggestions()
{
    auto& suggestions = Services::Need<SuggestionAPI>();
    auto const clubLoad = suggestions.GetClubSuggestions(SignedInUserId());
    auto const users = co_await _suggestionsLoad.Only(suggestions.GetUserSuggestions(SignedInUserId()));
    auto const members = co_await _suggestionsLoad.Only(clubLoad);
    _userSuggestions = users.HasError() ? SuggestionAPI::Users() : users.Value();
    _clubSuggestions = members.HasError() ? SuggestionAPI::Users() : members.Value();
    _suggestionsError = _activeTypes == SuggestionType::HomeClub ? members.Error() : users.Error();
    _hasSuggestions = true;
    RefreshContent();
}

void FindUsersView::OnEvent_SearchChanged()
{
    if (IsSearching())
        return TaskUtils::Forget(StartUserSearch(_searchInput->Text()));
    _searchLoad.Cancel();
    _searchResults = nullptr;
    RefreshContent();
}

Task<> FindUsersView::StartUserSearch(std::string text)
{
    auto& search = Services::Need<SearchAPI>();
    _searchLoad.Cancel();
    auto results = search.SearchUserNoFetch(text, /*failExpired=*/true, UserSearchType::All);
    if (!results) {
        auto const answer = co_await _searchLoad.Only(search.SearchUser(text, UserSearchType::All));
        if (answer.HasError()) {
            answer.Error()->Log("FindUsersContentFiller::StartUserSearch: ");
            _list->ShowFailed(answer.Error());
            _list->ScrollToStart();
            co_return;
        }
        results = answer.Value();
    }
    if (std::exchange(_searchResults, results) != results)
        _list->ScrollToStart();
    RefreshContent();
}

void FindUsersView::RefreshContent()
{
    Controls::RowList rows;
    if (_searchResults)
        AddUsers<Api::UserObjectPtr>(rows, *_searchResults);
    else if (!_hasSuggestions)
        return _list->ShowLoading();
    else if (_activeTypes == SuggestionType::HomeClubAndUsersAndStars)
        AddCombined(rows);
    else
        AddUsers(rows, _activeTypes == SuggestionType::HomeClub ? _clubSuggestions : _userSuggestions);
    _emptyTitle->SetTerm(_searchResults ? "FindUsers_Empty" : "InviteFriends_Title");
    _emptyText->SetTerm(_searchResults ? "FindUsers_EmptyText" : "InviteFriends_Text");
    bool const hasFailed = !_searchResults && _suggestionsError;
    _list->Show(std::move(rows));
    if (hasFailed)
        _list->ShowFailed(_suggestionsError);
}

void FindUsersView::AddCombined(Controls::RowList& rows)
{
    if (auto const requesters = Relationships::Requesters(); !requesters.empty()) {
        rows.Add(
            _headerTemplate, Get("FriendRequests"), Format::Text("/profile/{0}/community/requests", SignedInUserId()));
        PeopleRows::AddRequests(rows, _requestTemplate, PeopleRows::First(requesters, ListedFriendRequestsLimit));
    }
    if (!_userSuggestions.empty()) {
        rows.Add(_headerTemplate, Get("FindUsersScript_6"), "/findusers/suggestions");
        AddUsers(rows, PeopleRows::First(_userSuggestions, SuggestionsLimit));
    }
    if (auto& suggestions = Services::Need<SuggestionAPI>();
        suggestions.StarsUpdated() && suggestions.ShowStarsSuggestion()) {
        rows.AddWith(_starsTemplate, [this](StarsSuggestionHorizontalScrollerWidget& row) {
            TaskUtils::Forget(row.Setup({.SkipAnimation = true, .OnClose = [this] {
                                             Services::Need<SuggestionAPI>().HideStarsSuggestion();
                                             RefreshContent();
                                         }}));
        });
    }
    if (!_clubSuggestions.empty()) {
        rows.Add(_headerTemplate, Get("FindUsersScript_5"), "/findusers/homeclub");
        AddUsers(rows, PeopleRows::First(_clubSuggestions, SuggestionsLimit));
    }
}

template<typename Person>
void FindUsersView::AddUsers(Controls::RowList& rows, std::vector<Person> const& users) const
{
    for (auto const& user : users) {
        rows.AddWith(_userTemplate,
            [user, term = _searchInput->Text()](UserElement& row) { row.SetUserData(user, {.SearchTerm = term}); });
    }
}

MemberTable const& FindUsersView::Members()
{
    static auto const table = MemberTable::Of<FindUsersView, ViewBase>({
        Field<&FindUsersView::_list>(),
        Field<&FindUsersView::_title>(),
        Field<&FindUsersView::_searchInput>(),
        Field<&FindUsersView::_emptyTitle>(),
        Field<&FindUsersView::_emptyText>(),
        Field<&FindUsersView::_combinedParts>(),
        Field<&FindUsersView::_topBarBackButton>(),
        Field<&FindUsersView::_bottomBarBackButton>(),
        Field<&FindUsersView::_starsSuggestionGridView>(),
        Field<&FindUsersView::_userTemplate>(),
        Field<&FindUsersView::_headerTemplate>(),
        Field<&FindUsersView::_requestTemplate>(),
        Field<&FindUsersView::_starsTemplate>(),
        Handler<&FindUsersView::Reload>(),
        Handler<&FindUsersView::OnEvent_SearchChanged>(),
        Handler<&FindUsersView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FindUsersView>("FindUsersView");

}
