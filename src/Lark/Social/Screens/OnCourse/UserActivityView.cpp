/*
 * Lists friends' rounds in two sections, first the running ones and then the finished ones.
 * Opening the page subscribes to the activity service, shows what that service already knows, and
 * starts both a load and a loop that syncs once a minute. The load and the service's change event
 * both end in ShowActivities, which stores the list, sets the title and rebuilds the rows. The
 * rows are built from _activities alone, so a late ad can have them built again without a new
 * load.
 */
#include <algorithm>
#include <utility>
#include <vector>

#include "Core/Format.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Ads/Model/InHouseAdUnit.h"
#include "Lark/Ads/Screens/NativeAdFeed.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/RoundActivity.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Lark/Controls/Lists/RowList.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/RoundActivityUserElement.h"
#include "Lark/Social/Services/ActivityService.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Texts::ScriptLocalization::Get;

// The friends who are playing now, and those who have just finished.
class UserActivityView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;

    Task<> RefreshView();
    void ShowActivities(std::vector<Api::RoundActivity> activities);
    Task<> Follow(); // Those who play, while the page is open.
    void BuildRows();
    void AddSection(Controls::RowList& rows, bool isCompleted) const;
    bool HasAd();
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Label> _title;
    Handle<Controls::ItemList> _list;
    Handle<Controls::ListHeader> _headerTemplate;
    Handle<RoundActivityUserElement> _userTemplate;
    Handle<Ads::NativeAdFeed> _adTemplate;

    // The list shown last, running and finished rounds together. BuildRows and the late ad
    // callback read it from here.
    std::vector<Api::RoundActivity> _activities;
    // Lives from OnOpen to OnClose. Its callback holds a bare this, so it must not outlast the
    // view.
    Subscription _activityChanged;
    LatestLoad _load{this};
    // Kept apart from _load, so the minute loop and a refresh of the page each have their own
    // wait.
    LatestLoad _following{this};
};

void UserActivityView::OnCreate()
{
    ViewBase::OnCreate();
    ReloadAfter({Happening::Round, Happening::Relationship}, [this] { TaskUtils::Forget(RefreshView()); });
}

void UserActivityView::OnOpen(Shell::ViewContext const& /*context*/, bool isPrevious)
{
    _activityChanged = Services::Need<ActivityService>().OnRoundActivityChanged.Add(
        [this](auto const& activities) { ShowActivities(activities); });
    // On the way back from a later page the old rows stay up while the refresh runs.
    if (!isPrevious) {
        auto const known = Services::Need<ActivityService>().GetActiveUsers();
        ShowActivities(known ? *known : std::vector<Api::RoundActivity>());
        // Null means that nothing is known yet, which differs from an empty list. ShowLoading has
        // to follow ShowActivities, because that call ends in _list->Show.
        if (!known)
            _list->ShowLoading();
    }
    TaskUtils::Forget(RefreshView());
    TaskUtils::Forget(Follow());
}

void UserActivityView::OnClose(bool /*isRoutingBack*/) { _activityChanged.End(); }

Task<> UserActivityView::Follow()
{
    constexpr int Milliseconds = 60000;
    while (true) {
        // One minute passes before the first sync, since OnOpen has already started a load of its
        // own.
        co_await _following.Only(TaskUtils::SafeDelay(Milliseconds));
        auto& service = Services::Need<ActivityService>();
        // The result is dropped, so this loop shows nothing itself. New rows reach the page
        // through the OnRoundActivityChanged subscription.
        if (!service.IsOutdated()) // An outdated list is fetched again once there is a network.
            (void)co_await _following.Only(service.SyncCommunityActivity(/*forceRefresh=*/true));
    }
}

Task<> UserActivityView::RefreshView()
{
    auto const activities = co_await _load.Only(Services::Need<ActivityService>().SyncCommunityActivity());
    // A failure changes only the list control. _activities and the title keep what the last
    // ShowActivities gave them.
    if (activities.HasError()) {
        Analytics::LogError(activities.Error());
        activities.Error()->Log("UserActivityView: ");
        _list->ShowFailed(activities.Error());
    } else {
        ShowActivities(*activities.Value());
    }
}

void UserActivityView::ShowActivities(std::vector<Api::RoundActivity> activities)
{
    _activities = std::move(activities);
    // Counts the entries whose IsCompleted is false. With three rounds of which one is finished,
    // the title ends in "(2)"; with none running it has no number.
    auto const playing = int(std::ranges::count(_activities, false, &Api::RoundActivity::IsCompleted));
    auto const title = Get("SocialView_FriendsTab");
    _title->SetText(playing > 0 ? Format::Text("{0} ({1})", title, playing) : title);
    BuildRows();
}

void UserActivityView::BuildRows()
{
    Controls::RowList rows;
    AddSection(rows, /*isCompleted=*/false);
    AddSection(rows, /*isCompleted=*/true);
    // Without friends to show there is no ad either, and HasAd is not even asked, so no ad is
    // fetched for an empty page.
    if (!_activities.empty() && HasAd())
        rows.AddWith(_adTemplate, [](Ads::NativeAdFeed& row) {
            row.Initialize(Ads::InHouseAdUnit::FriendsOnCourse, {.EnableSpacers = true});
        });
    _list->Show(std::move(rows));
}

// One that comes later joins the list if that still shows.
bool UserActivityView::HasAd()
{
    auto const user = Shell::SignedInUser();
    // The order matters: without a signed-in user, or with one who hides ads, the manager is not
    // called and so fetches nothing.
    return user && !user->HideAds
        && Services::Need<Ads::AdManager>().HasAd(Ads::InHouseAdUnit::FriendsOnCourse, /*fetchIfNotFound=*/true,
            [self = Handle<UserActivityView>(this)](auto const& ad) {
                // The answer may come after the view has gone or its list has become empty, hence
                // the handle and the checks. BuildRows then asks HasAd again, and that second
                // answer decides whether the row is added.
                if (ad && self && self->ShouldUpdate() && !self->_activities.empty())
                    self->BuildRows();
            });
}

void UserActivityView::AddSection(Controls::RowList& rows, bool isCompleted) const
{
    std::vector<Api::RoundActivity> section;
    // Copies in the order of _activities, so the order within a section is the one the service
    // gave.
    std::ranges::copy_if(_activities, std::back_inserter(section),
        [&](auto const& activity) { return activity.IsCompleted == isCompleted; });
    // An empty section gets no heading.
    if (section.empty())
        return;
    auto& service = Services::Need<ActivityService>();
    // While the data is outdated, the heading of the running rounds explains its time instead of
    // giving the number of friends.
    bool const isOld = service.IsOutdated() && !isCompleted; // A finished round has the same score today.
    rows.Add(_headerTemplate,
        isOld ? service.ExplainTime()
              : Get(isCompleted ? "FriendsScript_2" : "FriendsScript_1", "{0}", int(section.size())));
    for (auto const& activity : section)
        rows.Add(_userTemplate, activity);
}

MemberTable const& UserActivityView::Members()
{
    static auto const table = MemberTable::Of<UserActivityView, ViewBase>({
        Field<&UserActivityView::_title>(),
        Field<&UserActivityView::_list>(),
        Field<&UserActivityView::_headerTemplate>(),
        Field<&UserActivityView::_userTemplate>(),
        Field<&UserActivityView::_adTemplate>(),
        Handler<&UserActivityView::RefreshView>(),
        Handler<&UserActivityView::OnClick_Back>(),
    });
    return table;
}

// Exists for the effect of its initialiser, which registers the view under this name when the
// program's statics are set up.
static auto const Registered = ComponentType::Add<UserActivityView>("UserActivityView");

}
