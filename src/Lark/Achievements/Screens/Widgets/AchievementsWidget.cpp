/*
 * Shows a golfer's unlocked achievements as a row of badges. The home page enters through Load,
 * which also triggers the overlay for uncollected ones, and profiles enter through ShowProfile.
 * Both end in Fill, which fetches the list and chooses between badges and a note, then subscribes
 * to updates that run it again. _isCurrentUser decides what is shown: the home page includes
 * uncollected badges and keeps the note visible, while a profile without badges hides the widget.
 * Reset undoes a fill, and a _userId of 0 means that nobody is shown.
 */
#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

#include "Core/Event.h"
#include "Core/Format.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Achievements/Model/Achievement.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/Widgets/AchievementsEarnedOverlay.h"
#include "Lark/Achievements/Screens/Widgets/AchievementsWidgetBadgeElement.h"
#include "Lark/Achievements/Services/AchievementsAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Controls/Lists/SkeletonLoader.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Component.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/LatestLoad.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;

// A strip of a golfer's badges, on the home page and on profiles: UI/Achievements/Widget. On the home page it also
// offers what is new for collecting.
class AchievementsWidget final : public Component,
                                 public Controls::IWidget,
                                 public Controls::IHomeWidget,
                                 public Controls::IProfileWidget {
public:
    static MemberTable const& Members();

    void Load(int64_t userId, bool forceRefresh) override;
    void ShowProfile(Controls::ShownProfile const& profile) override;
    void ResetPosition() override { _scrollRect->SetHorizontalPosition(0); }
    void Reset() override;

private:
    Task<> Fill(bool forceRefresh);
    void ShowBadges(std::vector<Achievement> achievements);
    void ShowNote(std::string_view titleTerm, std::string_view descriptionTerm);
    void OnConfigChanged();
    void OnWidgetClicked() { Router::Next(Format::Text("/achievements/{0}", _userId)); }

    Handle<CanvasGroup> _buttons;
    Handle<AchievementsWidgetBadgeElement> _badgeElementTemplate;
    Handle<Node> _badgeElementContainer;
    Handle<ScrollView> _scrollRect;
    Handle<Node> _annotationsContainer;
    Handle<Label> _titleText;
    Handle<Label> _descriptionText;
    Handle<Controls::SkeletonLoader> _skeletonLoader;

    std::vector<Handle<AchievementsWidgetBadgeElement>> _badgeElements;
    int64_t _userId = 0;
    bool _isCurrentUser = false; // On the home page.
    Subscription _updates;
    Subscription _config;
    LatestLoad _load{this, LatestLoad::Until::Released};
};

void AchievementsWidget::Load(int64_t userId, bool forceRefresh)
{
    _userId = userId;
    _isCurrentUser = true;
    // Subscribes before the check below, so a widget hidden by the configuration can still hear
    // that achievements have been turned on.
    _config = Services::Need<Settings::RemoteConfigManager>().OnConfigChanged.Add([this] { OnConfigChanged(); });
    GetNode()->SetActive(AreAchievementsEnabled());
    if (!AreAchievementsEnabled())
        return;
    TaskUtils::Forget(AchievementsEarnedOverlay::TryOpen(userId, forceRefresh));
    TaskUtils::Forget(Fill(forceRefresh));
}

void AchievementsWidget::OnConfigChanged()
{
    // The node's own active flag serves as the record of the last setting. Hidden and now enabled
    // gives true against false and loads afresh, while an unrelated change finds both equal and
    // does nothing. After Reset the id is 0 and no load starts.
    if (_userId > 0 && AreAchievementsEnabled() != GetNode()->IsSelfActive())
        Load(_userId, /*forceRefresh=*/true);
}

void AchievementsWidget::ShowProfile(Controls::ShownProfile const& profile)
{
    // A missing user, a private profile and disabled achievements all become 0, which clears the
    // widget and starts no load.
    int64_t const userId = profile.User && profile.IsPublic && AreAchievementsEnabled() ? profile.User->UserId : 0;
    // For the same golfer the badges stay until the new list arrives. For another one they go at
    // once, so one golfer's badges never stand on another's profile.
    if (userId != _userId)
        Reset();
    _userId = userId;
    if (userId > 0)
        TaskUtils::Forget(Fill(/*forceRefresh=*/false));
}

void AchievementsWidget::Reset()
{
    // The pending load and the update subscription are stopped first, since either could fill the
    // widget again after it has been cleared.
    _load.Cancel();
    _updates.End();
    _userId = 0;
    PoolingSystem::Release(_badgeElements, /*clearList=*/true);
    GetNode()->SetActive(false);
}

Task<> AchievementsWidget::Fill(bool forceRefresh)
{
    auto& api = Services::Need<AchievementsAPI>();
    // The skeleton appears only when there is nothing to look at. During a refresh the old badges
    // stay up until the new list is in.
    if (_badgeElements.empty()) {
        _annotationsContainer->SetActive(false);
        _skeletonLoader->Show();
    }
    auto const all = co_await _load.Only(api.GetUserAchievements(_userId, forceRefresh));
    _skeletonLoader->Hide();
    PoolingSystem::Release(_badgeElements, /*clearList=*/true);
    // The error check must come first, because the value is read only without one. An empty list
    // counts as a failure too and gets the same note.
    bool const hasFailed = all.HasError() || all.Value()->Achievements.empty();
    _buttons->IsInteractable = !hasFailed;
    if (hasFailed)
        ShowNote("Achievement_WidgetErrorLoading", {});
    else
        ShowBadges(all.Value()->Achievements);
    // ShowNote adds no badges, so on a profile both an error and an empty result hide the whole
    // widget. The home page leaves the note standing.
    if (!_isCurrentUser)
        GetNode()->SetActive(!_badgeElements.empty());
    // Subscribed after the first load has finished, so an update arriving during it does not start
    // a second one. Updates refill without forcing a refresh.
    _updates = api.OnAchievementsUpdated.Add([this] { TaskUtils::Forget(Fill(/*forceRefresh=*/false)); });
}

// Works on its own copy of the list, since it removes and reorders entries.
void AchievementsWidget::ShowBadges(std::vector<Achievement> achievements)
{
    std::erase_if(achievements, [](Achievement const& it) { return !it.HasUnlockedLevels(); });
    // On a profile at least one achievement must have a collected level. A golfer with two
    // unlocked and none collected sees two badges at home, while visitors see no widget.
    if (achievements.empty()
        || (!_isCurrentUser && std::ranges::none_of(achievements, &Achievement::HasCollectedLevels)))
        return ShowNote("Achievement_JourneyStartsHere", "Achievement_NoAchievementsCollected");
    // False sorts before true, so those without a collected level lead. Stability keeps the order
    // within each group: collected A, new B, collected C becomes B, A, C.
    std::ranges::stable_sort(achievements, {}, &Achievement::HasCollectedLevels); // The new ones first.
    for (auto const& achievement : achievements) {
        _badgeElements.push_back(AddCopy(_badgeElementContainer, _badgeElementTemplate));
        _badgeElements.back()->Setup(achievement, _isCurrentUser);
    }
    // Takes away a note left by an earlier fill, then scrolls to the start, where the new ones
    // are.
    _annotationsContainer->SetActive(false);
    ResetPosition();
}

// Fill has released the badges before this is called, so the note does not overlap them.
void AchievementsWidget::ShowNote(std::string_view titleTerm, std::string_view descriptionTerm)
{
    _annotationsContainer->SetActive(true);
    _titleText->SetTerm(titleTerm);
    _descriptionText->SetTerm(descriptionTerm);
}

MemberTable const& AchievementsWidget::Members()
{
    static auto const table = MemberTable::Of<AchievementsWidget>({
        Field<&AchievementsWidget::_buttons>(),
        Field<&AchievementsWidget::_badgeElementTemplate>(),
        Field<&AchievementsWidget::_badgeElementContainer>(),
        Field<&AchievementsWidget::_scrollRect>(),
        Field<&AchievementsWidget::_annotationsContainer>(),
        Field<&AchievementsWidget::_titleText>(),
        Field<&AchievementsWidget::_descriptionText>(),
        Field<&AchievementsWidget::_skeletonLoader>(),
        Handler<&AchievementsWidget::OnWidgetClicked>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementsWidget>("AchievementsWidget");

}
