/*
 * Runs the achievements screen of one golfer, from loading to the way into a single achievement.
 * OnOpen settles whose list it is and whether to resume, SetupView or RefreshView fetches the
 * data, and PopulateView builds the rows and head pages from it. The filter, scroll position and
 * page are kept in fields, so they outlive the rows, which are released on close and rebuilt on
 * each load. A tap on an achievement first covers the screen with the transition sheet, and only
 * then opens the details.
 */
#include <algorithm>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "Core/ScopeGuard.h"
#include "Core/StringExtensions.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Achievements/Model/Achievement.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/List/AchievementCardElement.h"
#include "Lark/Achievements/Screens/List/AchievementCategoryRow.h"
#include "Lark/Achievements/Screens/List/AchievementTransition.h"
#include "Lark/Achievements/Screens/List/LatestAchievementPages.h"
#include "Lark/Achievements/Services/AchievementsAPI.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Controls/Overlays/ToastMessage.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/LatestLoad.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;

// All achievements of a golfer, by category.
class AchievementsView final : public Shell::ViewBase,
                               public IRefreshableWithAction,
                               public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    void Refresh(std::function<void()> whenDone) override { TaskUtils::Forget(RefreshView(std::move(whenDone))); }
    // Holds the view open from the moment Cover activates the sheet until Park switches it off,
    // both on the way out and on the way back.
    bool AllowClose() const override { return !_transition->IsShown(); }
    void OnBackNavigationRequested() override {}

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;
    Task<> SetupView();
    Task<> RefreshView(std::function<void()> whenDone);
    void PopulateView(FetchAllAchievementsResponse const& all);
    void CreateCategoryRows(std::vector<Achievement> const& achievements, bool isCurrentUser,
        AchievementCardElement::Callback const& onClick);
    void FilterCardElements(AchiFilters filter);
    void ShowAchievementInfo(Achievement const& achievement);
    void RememberPosition();
    void OnChosen_Filter(int index);
    void OnClick_Filter() { _filterSheet->Open(); }
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<ScrollView> _cardsScrollRect;
    Handle<AchievementCategoryRow> _achievementCategoryRow;
    Handle<Node> _achievementCategoryRowContainer;
    Handle<LatestAchievementPages> _latestPages;
    Handle<Node> _filterButtonParent;
    Handle<Graphic> _filterImage;
    Handle<Controls::BottomSheet> _filterSheet;
    Handle<Toggle> _allToggle;
    Handle<AchievementTransition> _transition;
    Handle<Controls::PageState> _state;
    Handle<Node> _refreshingInteractionBlocker;
    Handle<Controls::FloatDrivenToastMessage> _toastMessage;
    Color _filterColorInactive;
    Color _filterColorActive;

    // Rows from the pool, released on close and before each rebuild.
    std::vector<Handle<AchievementCategoryRow>> _achievementCategoryRows;
    AchiFilters _selectedFilter = AchiFilters::All;
    int64_t _userId = 0;
    // 1 is the top of the list.
    float _lastNormalizedScrollPosition = 1;
    int _lastPage = 0;
    // True from the end of the covering slide until the next opening. It tells OnClose to leave
    // the sheet in place.
    bool _animatedToSingleAchievement = false;
    LatestLoad _load{this};
};

void AchievementsView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    if (AreAchievementsDisabled())
        return OnClick_Back();
    auto const userId = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
    // The exchange comes first in the condition, so _userId takes the new value even when
    // isPrevious is false. Going back to the same golfer resumes; a new visit, or another golfer,
    // starts afresh.
    bool const isResumed = std::exchange(_userId, userId) == userId && isPrevious;
    _animatedToSingleAchievement = false;
    if (isResumed) {
        _transition->Uncover(); // Without waiting for the list, as it keeps the back key.
    } else {
        // A fresh start clears what the last visit may have left: the sheet, the filter, its
        // toggle and the position.
        _transition->Park();
        _selectedFilter = AchiFilters::All;
        _allToggle->SetIsOn(true);
        _lastNormalizedScrollPosition = 1;
        _lastPage = 0;
    }
    TaskUtils::Forget(SetupView());
}

void AchievementsView::OnClose(bool)
{
    // On the way to a single achievement the sheet stays, so that OnOpen can slide it away on the
    // return. On other ways out nothing would remove it, so it is parked here.
    if (!_animatedToSingleAchievement)
        _transition->Park();
    PoolingSystem::Release(_achievementCategoryRows, /*clearList=*/true);
    _latestPages->Clear();
}

Task<> AchievementsView::SetupView()
{
    _state->ShowLoading();
    // Hidden until PopulateView knows whose list it is, and so still hidden after a failed load.
    _filterButtonParent->SetActive(false);
    auto const all = co_await _load.Only(Services::Need<AchievementsAPI>().GetUserAchievements(_userId));
    if (all.HasError()) {
        Analytics::LogError(all.Error());
        co_return _state->ShowFailed(all.Error());
    }
    PopulateView(*all.Value());
}

Task<> AchievementsView::RefreshView(std::function<void()> whenDone)
{
    // Runs whenDone on every way out, including the early return and a failed load. As it is
    // declared before the other guard, it is destroyed after it, so the blocker is already gone
    // when whenDone runs.
    ScopeGuard const finish(this, std::move(whenDone));
    // A load under way will fill the view itself, so a second one isn't started.
    if (_load.IsWaiting())
        co_return;
    // Taken before the wait, as PopulateView replaces the rows and pages and then restores this
    // position.
    RememberPosition();
    _refreshingInteractionBlocker->SetActive(true);
    ScopeGuard const unblock(this, [this] { _refreshingInteractionBlocker->SetActive(false); });
    auto const all =
        co_await _load.Only(Services::Need<AchievementsAPI>().GetUserAchievements(_userId, /*forceRefresh=*/true));
    if (!all.HasError()) {
        PopulateView(*all.Value());
        co_return;
    }
    // The old rows stay on screen after a failed refresh, so a toast is enough. SetupView has no
    // content to fall back on and shows the failed state.
    Analytics::LogError(all.Error());
    _toastMessage->Show("Achievement_WidgetErrorLoading");
}

void AchievementsView::PopulateView(FetchAllAchievementsResponse const& all)
{
    bool const isCurrentUser = _userId == Shell::SignedInUserId();
    auto const onClick = [this](Achievement const& achievement) { ShowAchievementInfo(achievement); };
    _state->ShowContent();
    _filterButtonParent->SetActive(isCurrentUser);
    CreateCategoryRows(all.Achievements, isCurrentUser, onClick);
    // New rows know nothing of the filter, so the remembered one is applied again, which also
    // fills in their counts.
    FilterCardElements(_selectedFilter);
    _latestPages->Setup(all, isCurrentUser, onClick);

    // The scroll position is a share of the content's height, so the layout must be rebuilt with
    // the new rows and pages before it is set. Otherwise the same value could land on a different
    // place.
    Layout::Rebuild(_cardsScrollRect->Content.Get());
    _cardsScrollRect->SetVerticalPosition(_lastNormalizedScrollPosition);
    // Has to follow the setup of the pages, since the page is limited to the number there are now.
    _latestPages->SetPage(_lastPage);
}

void AchievementsView::CreateCategoryRows(
    std::vector<Achievement> const& achievements, bool isCurrentUser, AchievementCardElement::Callback const& onClick)
{
    std::vector<std::vector<Achievement>> groups; // In the order in which the categories first occur.
    for (auto const& achievement : achievements) {
        // Looks for a group whose first member has the same category, and opens a new group if
        // there is none. Categories A, B, A give the groups {A, A} and {B}. A group gets its first
        // member as soon as it is made, so front() is valid here and in the row's Setup.
        auto const group =
            std::ranges::find(groups, achievement.Category, [](auto const& it) { return it.front().Category; });
        (group == groups.end() ? groups.emplace_back() : *group).push_back(achievement);
    }
    PoolingSystem::Release(_achievementCategoryRows, /*clearList=*/true);
    for (auto const& group : groups) {
        _achievementCategoryRows.push_back(AddCopy(_achievementCategoryRowContainer, _achievementCategoryRow));
        _achievementCategoryRows.back()->Setup(group, isCurrentUser, onClick);
    }
}

void AchievementsView::OnChosen_Filter(int index)
{
    // The index is cast without a check, so the choices in the sheet must be numbered as in
    // AchiFilters, from 0 to 2.
    FilterCardElements(AchiFilters(index));
    _filterSheet->Close();
}

void AchievementsView::FilterCardElements(AchiFilters filter)
{
    // Remembered for the rows that a later load creates.
    _selectedFilter = filter;
    _filterImage->SetColor(filter == AchiFilters::All ? _filterColorInactive : _filterColorActive);
    for (auto const& row : _achievementCategoryRows)
        row->Filter(filter);
}

void AchievementsView::RememberPosition()
{
    _lastPage = _latestPages->Page();
    // At the top, or pulled beyond it, Y is 0 or less, and exactly 1 is stored. A Y of -40 during
    // a pull to refresh therefore brings the list back to its top.
    bool const isScrolled = _cardsScrollRect->Content->AnchoredPosition().Y > 0;
    _lastNormalizedScrollPosition = isScrolled ? _cardsScrollRect->VerticalPosition() : 1;
}

void AchievementsView::ShowAchievementInfo(Achievement const& achievement)
{
    // Must happen before the view closes, because OnClose clears the pages.
    RememberPosition();
    // The callback runs after the slide, so it holds a copy of the type rather than the reference,
    // whose card may have been released by then.
    _transition->Cover(achievement.Category, [this, type = achievement.Type] {
        // Set before the details open, as OnClose reads it.
        _animatedToSingleAchievement = true;
        OpenAchievementInfo(type, _userId);
    });
}

MemberTable const& AchievementsView::Members()
{
    static auto const table = MemberTable::Of<AchievementsView, ViewBase>({
        Field<&AchievementsView::_cardsScrollRect>(),
        Field<&AchievementsView::_achievementCategoryRow>(),
        Field<&AchievementsView::_achievementCategoryRowContainer>(),
        Field<&AchievementsView::_latestPages>(),
        Field<&AchievementsView::_filterButtonParent>(),
        Field<&AchievementsView::_filterImage>(),
        Field<&AchievementsView::_filterSheet>(),
        Field<&AchievementsView::_allToggle>(),
        Field<&AchievementsView::_transition>(),
        Field<&AchievementsView::_state>(),
        Field<&AchievementsView::_refreshingInteractionBlocker>(),
        Field<&AchievementsView::_toastMessage>(),
        Field<&AchievementsView::_filterColorInactive>(),
        Field<&AchievementsView::_filterColorActive>(),
        Handler<&AchievementsView::OnChosen_Filter>(),
        Handler<&AchievementsView::OnClick_Filter>(),
        Handler<&AchievementsView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementsView>("AchievementsView");

}
