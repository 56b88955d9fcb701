/*
 * Builds the page of a golfer's rounds from a pager, the ongoing rounds and the stats, which load
 * independently. OnOpen sets the golfer, course and tab; ShowPager picks the pager that fits them
 * and the search text, and AddRows turns its rounds into rows. The loads write their results into
 * fields and then ask the list to update its rows. A deletion runs from the row through the
 * onSlide callback, which lets single-round titles leave too, to DeleteRound, which takes the
 * round out of the local lists.
 */
#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Ads/Services/AdsAPI.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/Pager.h"
#include "Lark/Api/PrivilegesAPI.h"
#include "Lark/Api/UntilLoaded.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Results/Model/RoundHistory.h"
#include "Lark/Results/Screens/History/DeleteRoundPopup.h"
#include "Lark/Results/Screens/History/PlayedRoundsRows.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/LocalizationService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

#include <algorithm>

namespace Lark::Results {

using Controls::RowList;
using RoundHistory::Rounds;
using Texts::ScriptLocalization::Get;

// A golfer's rounds by year and month, with a search; or the signed-in golfer's rounds on one course.
class PlayedRoundsView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;

    void Reload();
    void ShowPager();
    Task<> LoadStats();
    Task<> LoadOngoingRounds(bool forceRefresh);
    void SetTabs();
    void SetTab(int newTab, int prevTab);

    void AddRows(RowList& rows, Rounds const& rounds);
    void AddHistory(RowList& rows, Rounds const& ongoing, Rounds const& others);
    void AddHeader(RowList& rows, Handle<PlayedRoundsListHeader> const& header, std::string title, int64_t onlyRoundId);
    void AddRounds(RowList& rows, Rounds const& rounds);
    bool IsValidRoundForPager(LegacyRoundPtr const& round) const;
    void DeleteRound(LegacyRoundObject const& deleted);

    void OnSearchInputEndEdit(std::string text);
    void OnClick_Delete() { DeleteRoundPopup::Open(); }
    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    // Valid only after _tabs->Init, as the active tab is the one place where the type is kept.
    RoundPagerType Tab() const { return RoundPagerType(_tabs->ActiveTabIndex()); }
    // -1 stands for no course, so an id of 0 counts as a course.
    bool IsCourseMode() const { return _courseId >= 0; }
    bool CanEdit() const { return _userId == Shell::SignedInUserId(); }
    Controls::ListScrollRect& Scroller() const { return *_list->GetNode()->GetComponent<Controls::ListScrollRect>(); }
    static UserRoundsService& Service() { return Services::Need<UserRoundsService>(); }

    Handle<Controls::ItemList> _list;
    Handle<Controls::SlidingTabIndicator> _tabs;
    Handle<Stage::Node> _searchBlock;
    Handle<Stage::InputField> _searchInput;
    Handle<Stage::Node> _deleteHelpButton;
    Handle<PlayedRoundsHeader> _headerTemplate;
    Handle<Ads::AdBannerListElement> _adTemplate;
    Handle<PlayedRoundsListHeader> _yearTemplate;
    Handle<PlayedRoundsListHeader> _monthTemplate;
    Handle<PlayedRoundRow> _roundTemplate;
    Handle<Stage::Node> _emptyTemplate;
    Handle<Stage::Node> _ownEmptyTemplate;

    int64_t _userId = 0;
    int64_t _courseId = -1;
    std::string _filter;
    // Kept so that DeleteRound can also take rounds out of a search or course pager, whichever is
    // on show.
    RoundPagerPtr _activePager;
    Rounds _ongoingRounds;
    GameStats _userStats;
    bool _businessUser = false;
    bool _isOwnDeletion = false; // The rows are right already.
    Event<int64_t> _onRoundDeleted; // Its row begins to slide away.
    Stage::LatestLoad _statsLoad{this};
    Stage::LatestLoad _ongoingLoad{this};
};

void PlayedRoundsView::OnCreate()
{
    ViewBase::OnCreate();
    ReloadAfter({Happening::Round}, [this] {
        // The flag is used up by one event, so the next change to a round reloads as usual.
        if (!std::exchange(_isOwnDeletion, false))
            Reload();
    });
}

void PlayedRoundsView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    auto const courseId = StringExtensions::AsLong(context.GetParamOrDefault("courseid"), -1);
    auto userId = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
    // A missing, unreadable or negative user id means the signed-in golfer.
    if (userId <= 0)
        userId = Shell::SignedInUserId();

    // Going back to the same golfer and course keeps the tab, the search and the loaded pages.
    // Another id, or a fresh opening with the same ids, starts from the beginning.
    bool const isReturn = isPrevious && userId == _userId && courseId == _courseId;
    if (!isReturn) {
        _userId = userId;
        _courseId = courseId;
        // Left in place, the former golfer's counts and ongoing rounds would show until the new
        // ones arrive, and in course mode neither is loaded at all.
        _userStats = GameStats::Empty();
        _businessUser = false;
        _ongoingRounds.clear();
        _filter.clear();
        _searchInput->SetText("");
        auto const tab = context.GetParamOrDefault("tab");
        auto const type = tab == "Hcp" ? RoundPagerType::Hcp
            : tab == "Simulator"       ? RoundPagerType::Simulator
                                       : RoundPagerType::All;
        // Must come before SetTabs and ShowPager, which both read the active tab.
        _tabs->Init(int(type), [this](int newTab, int prevTab) { SetTab(newTab, prevTab); });
        _searchBlock->SetActive(!IsCourseMode());
        // Hidden until AddHistory knows that there is a round to delete.
        _deleteHelpButton->SetActive(false);
        _list->ShowLoading();
        SetTabs();
    }

    if (!isReturn) {
        Reload();
    } else {
        // Shows the rows at hand first; the two loads below then bring counts and ongoing rounds
        // up to date.
        _list->UpdateRows();
        TaskUtils::Forget(LoadStats());
        TaskUtils::Forget(LoadOngoingRounds(/*forceRefresh=*/false));
    }
}

void PlayedRoundsView::Reload()
{
    TaskUtils::Forget(LoadStats());
    TaskUtils::Forget(LoadOngoingRounds(/*forceRefresh=*/true));
    // One round can be in several of these lists, so all three are refreshed and not just the
    // active tab's.
    for (auto const type : {RoundPagerType::All, RoundPagerType::Hcp, RoundPagerType::Simulator}) {
        if (!IsCourseMode())
            Service().ListsAPI.Refresh(type, _userId);
    }
    ShowPager();
}

void PlayedRoundsView::ShowPager()
{
    auto& lists = Service().ListsAPI;
    // The course comes first, as that mode has no search. Otherwise a search text gets a pager of
    // its own, and an empty one leads back to the tab's usual pager.
    if (IsCourseMode())
        _activePager = lists.GetCoursePager(_userId, _courseId);
    else if (_filter.empty())
        _activePager = lists.GetPager(Tab(), _userId);
    else
        _activePager = lists.CreateSearchPager(Tab(), _userId, _filter);
    _list->ShowPages(_activePager, [this](RowList& rows, Rounds const& rounds) { AddRows(rows, rounds); });
}

// The rounds don't wait for this. Without it there are only no counts and no further tabs.
Task<> PlayedRoundsView::LoadStats()
{
    // Before the check for a course, so that a load begun for a full history can't write into the
    // page of one course.
    _statsLoad.Cancel();
    if (IsCourseMode())
        co_return;
    auto const stats = co_await _statsLoad.Only(Service().StatsAPI.UserGameStats(_userId));
    // After an error the counts from before stay.
    if (!stats.HasError())
        _userStats = stats.Value();
    // Shows the counts now, without waiting for the privileges.
    _list->UpdateRows();
    auto const privileges =
        co_await _statsLoad.Also(Api::PrivilegesAPI::FetchUserPrivilegeSet(_userId, /*force=*/false));
    // If the privileges can't be loaded, the golfer is treated as an ordinary one.
    _businessUser = !privileges.HasError() && privileges.Value().Lookup("BUSINESS_USER");
    SetTabs();
    // Only a business user needs the rows again, because IsValidRoundForPager now hides some of
    // them.
    if (_businessUser)
        _list->UpdateRows();
    if (stats.HasError()) {
        co_await _statsLoad.Also(Api::Connection::UntilBack());
        TaskUtils::Forget(LoadStats());
    }
}

Task<> PlayedRoundsView::LoadOngoingRounds(bool forceRefresh)
{
    _ongoingLoad.Cancel();
    // Only the signed-in golfer's own full history has ongoing rounds. Elsewhere the field stays
    // as OnOpen cleared it.
    if (IsCourseMode() || !CanEdit())
        co_return;
    auto const rounds = co_await Api::UntilLoaded(
        _ongoingLoad, [=, this] { return Service().GamesAPI.OngoingRounds(_userId, forceRefresh); });
    // Read without a check for an error, so UntilLoaded must come back only with a loaded result.
    _ongoingRounds = rounds.Value();
    _list->UpdateRows();
}

void PlayedRoundsView::SetTabs()
{
    // The active tab stays even when its count is 0, since the page can be opened on it before the
    // stats are known, or its last round can be deleted. With no rounds of either kind and the All
    // tab active, the whole bar is hidden.
    bool const isHcpEnabled = Services::Need<Handicaps::WHSService>().Rounds.IsHCPGamesEnabled();
    bool const hasHcp =
        (isHcpEnabled && !_businessUser && _userStats.HCPRoundsPlayed > 0) || Tab() == RoundPagerType::Hcp;
    bool const hasSimulator = _userStats.SimulatorRoundsPlayed > 0 || Tab() == RoundPagerType::Simulator;
    _tabs->GetNode()->SetActive(hasHcp || hasSimulator);
    _tabs->ToggleTab(int(RoundPagerType::Hcp), hasHcp);
    _tabs->ToggleTab(int(RoundPagerType::Simulator), hasSimulator);
    _tabs->UpdateIndicatorNextFrame();
}

void PlayedRoundsView::SetTab(int newTab, int prevTab)
{
    // A tap on the active tab only scrolls to the top; search and pager stay.
    if (newTab == prevTab)
        return _list->Scroll().ScrollToListItem(0, /*offset=*/0, /*scrollDelta=*/300);
    _list->ScrollToStart();
    if (Tab() == RoundPagerType::Hcp)
        Services::Need<GameSession::GameService>().Analytics.Log("UI/Views/PlayedRounds/HCPRounds");
    // Cleared before ShowPager, which would otherwise search the new tab for the old text.
    _filter.clear();
    _searchInput->SetText("");
    _list->ShowLoading();
    ShowPager();
}

void PlayedRoundsView::OnSearchInputEndEdit(std::string text)
{
    auto filter = std::string(Text::Trim(text));
    // Leaving the field without a change, or with only spaces added around the text, must not
    // start the same search again.
    if (filter == _filter)
        return;
    _filter = std::move(filter);
    _list->ShowLoading();
    ShowPager();
}

void PlayedRoundsView::AddRows(RowList& rows, Rounds const& rounds)
{
    // Search results are a flat list under one title, without counts, months or ongoing rounds.
    if (!_filter.empty()) {
        if (!rounds.empty())
            rows.AddHeader(Get("SearchResults"));
        AddRounds(rows, rounds);
        return;
    }

    if (!IsCourseMode())
        rows.Add(_headerTemplate, _userStats, Tab());

    Rounds ongoing;
    std::ranges::copy_if(
        _ongoingRounds, std::back_inserter(ongoing), [&](auto const& round) { return IsValidRoundForPager(round); });
    Rounds others;
    // A round in both lists is shown once, as ongoing: with 7 ongoing and a page of 7 and 5, only
    // 5 is left for the other sections. Null rounds drop out here too, so the code below can use
    // the pointers unchecked.
    std::ranges::copy_if(rounds, std::back_inserter(others), [&](auto const& round) {
        return IsValidRoundForPager(round)
            && std::ranges::count(ongoing, round->RoundId, &LegacyRoundObject::RoundId) == 0;
    });
    AddHistory(rows, ongoing, others);
}

void PlayedRoundsView::AddHistory(RowList& rows, Rounds const& ongoing, Rounds const& others)
{
    _deleteHelpButton->SetActive(CanEdit() && !(ongoing.empty() && others.empty()));
    auto const sections = RoundHistory::Split(others, ServerTime::Time());
    if (!ongoing.empty())
        rows.AddHeader(Get("History_Ongoing"));
    AddRounds(rows, ongoing);
    if (!sections.Upcoming.empty())
        rows.AddHeader(Get("UpcomingGames"));
    AddRounds(rows, sections.Upcoming);
    auto const user = Shell::SignedInUser();
    if (user && !user->HideAds && Services::Need<Ads::AdsAPI>().HasAd(Ads::PlacementLark::PlayedRoundsView))
        rows.Add(_adTemplate, Ads::PlacementLark::PlayedRoundsView);
    // Only the months count here, so the empty row also comes below rounds that are all ongoing or
    // upcoming.
    if (sections.Months.empty())
        rows.Add(CanEdit() ? _ownEmptyTemplate : _emptyTemplate);

    auto const culture = Services::Need<Shell::LocalizationService>().LanguageCulture();
    int year = 0;
    for (auto const& month : sections.Months) {
        // A title above a single round has to leave with it. If May holds only round 7 and is the
        // year's only month, both titles get id 7. If April has a round as well, the year gets 0
        // and stays.
        auto const onlyRoundId = month.Rounds.size() == 1 ? month.Rounds.front()->RoundId : 0;
        // The year starts at 0, so the first month opens a year title. The exchange has stored the
        // new year by the time the months are counted. Months of one year must be adjacent, or its
        // title would come twice.
        if (std::exchange(year, month.FirstDay.Year()) != month.FirstDay.Year()) {
            auto const months =
                std::ranges::count(sections.Months, year, [](auto const& other) { return other.FirstDay.Year(); });
            AddHeader(rows, _yearTemplate, std::to_string(year), months == 1 ? onlyRoundId : 0);
        }
        AddHeader(rows, _monthTemplate, Format::Date(month.FirstDay, "MMMM", culture), onlyRoundId);
        AddRounds(rows, month.Rounds);
    }
}

// The id is 0 above several rounds.
void PlayedRoundsView::AddHeader(
    RowList& rows, Handle<PlayedRoundsListHeader> const& header, std::string title, int64_t onlyRoundId)
{
    // Setup must run before CollapseWith, because it ends the row's subscription.
    rows.AddWith(header, [this, title = std::move(title), onlyRoundId](PlayedRoundsListHeader& row) {
        row.Setup(title);
        if (onlyRoundId != 0)
            row.CollapseWith(onlyRoundId, _onRoundDeleted, Scroller());
    });
}

void PlayedRoundsView::AddRounds(RowList& rows, Rounds const& rounds)
{
    for (auto const& round : rounds) {
        // Each callback holds its own pointer to the round, so the round outlives its removal from
        // the lists.
        rows.AddWith(_roundTemplate, [this, round](PlayedRoundRow& row) {
            row.Setup(round, _userId);
            if (CanEdit())
                row.AllowDeleting(
                    Scroller(),
                    [this, round] {
                        // Set before the event and the removal, so that the reload after this
                        // deletion is skipped and doesn't disturb the sliding row.
                        _isOwnDeletion = true;
                        _onRoundDeleted(round->RoundId);
                    },
                    [this, round] { DeleteRound(*round); });
        });
    }
}

bool PlayedRoundsView::IsValidRoundForPager(LegacyRoundPtr const& round) const
{
    // A business user's completed rounds without fellow players are left out, on each tab.
    if (!round || (_businessUser && round->GameCompleted && round->WithPlayers.empty()))
        return false;
    if (Tab() == RoundPagerType::Hcp)
        return round->HcpRoundStatus != Handicaps::WHSRoundStatus::NONE;
    // On the All tab the first test is true, so the round passes whether or not it was played on a
    // simulator.
    return Tab() != RoundPagerType::Simulator || round->IsSimulator;
}

void PlayedRoundsView::DeleteRound(LegacyRoundObject const& deleted)
{
    auto const isGone = [&](LegacyRoundPtr const& round) {
        // The test can match more than the deleted round itself, so it is applied to whole lists
        // and not to one id.
        return round && RoundHistory::IsDeletedWith(*round, deleted, _userId);
    };
    std::erase_if(_ongoingRounds, isGone);
    _activePager->RemoveAll(isGone);
    // The pager on show may be a search or a course, so the golfer's kept lists are cleared of the
    // round separately.
    Service().ListsAPI.RemoveAll(_userId, isGone);
    _list->UpdateRows();
    // Needed here because OnCreate skips the reload for the golfer's own deletion, and the counts
    // have changed.
    TaskUtils::Forget(LoadStats());
}

MemberTable const& PlayedRoundsView::Members()
{
    static auto const table = MemberTable::Of<PlayedRoundsView, ViewBase>({
        Field<&PlayedRoundsView::_list>(),
        Field<&PlayedRoundsView::_tabs>(),
        Field<&PlayedRoundsView::_searchBlock>(),
        Field<&PlayedRoundsView::_searchInput>(),
        Field<&PlayedRoundsView::_deleteHelpButton>(),
        Field<&PlayedRoundsView::_headerTemplate>(),
        Field<&PlayedRoundsView::_adTemplate>(),
        Field<&PlayedRoundsView::_yearTemplate>(),
        Field<&PlayedRoundsView::_monthTemplate>(),
        Field<&PlayedRoundsView::_roundTemplate>(),
        Field<&PlayedRoundsView::_emptyTemplate>(),
        Field<&PlayedRoundsView::_ownEmptyTemplate>(),
        Handler<&PlayedRoundsView::Reload>(),
        Handler<&PlayedRoundsView::OnSearchInputEndEdit>(),
        Handler<&PlayedRoundsView::OnClick_Delete>(),
        Handler<&PlayedRoundsView::OnClick_Back>(),
    });
    return table;
}

// Nothing else names this class outside the file; the page is found through this registration.
static auto const Registered = Stage::ComponentType::Add<PlayedRoundsView>("PlayedRoundsView");

}
