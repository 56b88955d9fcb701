/*
 * Loads the friends' rounds through ActivityService, lays them out as a horizontal list of rows
 * and picks what to show in its place when there are none. Data comes by two paths: the service's
 * event brings the activities, while Sync only learns whether the request failed. Both lead to
 * ShowState, which works out what is visible from _activities, _friendsCount, _hasFailed and the
 * service. Opening the page subscribes and reuses what the service already holds; loading starts a
 * fetch.
 */
#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Labels/TextElement.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Lists/RowList.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Api/Model/RoundActivity.h"
#include "Lark/Social/Screens/OnCourse/FriendsOnCourseWidgetPlayerElement.h"
#include "Lark/Social/Services/ActivityService.h"
#include "Stage/Component.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"
#include "Stage/LatestLoad.h"

namespace Lark::Social {

using namespace Stage;
using Shell::PopupManager;
using Shell::Router;

// The strip of friends who are playing or have just finished, on the home page.
class FriendsOnCourseWidget final : public Component, public Controls::IHomeWidget {
public:
    static MemberTable const& Members();

    void OnHomeOpened(Visit const& visit) override;
    void Load(int64_t userId, bool forceRefresh) override;
    void SetExtraData(Api::UserExtraProperties const& props) override;
    void ResetPosition() override;
    void Reset() override;

private:
    // Up to this many friends, an empty strip leads to the prompt in OpenList.
    static constexpr int LowFriendCount = 2;

    void ShowActivities(std::vector<Api::RoundActivity> const& activities);
    Task<> Sync(bool forceRefresh);
    void ShowState();
    Task<> OpenList();
    void OnClick_FriendsOnCourse() { TaskUtils::Forget(OpenList()); }

    Handle<LayoutElement> _layout;
    Handle<Controls::ItemList> _list;
    Handle<Node> _noActivePlayers;
    Handle<Node> _noFriends;
    Handle<Node> _failed;
    Handle<Label> _outdated;
    Handle<Controls::TextElement> _viewAllTemplate;
    Handle<FriendsOnCourseWidgetPlayerElement> _playerTemplate;
    Handle<Node> _dividerTemplate;
    float _defaultHeight = 430;
    float _noContentHeight = 330;
    float _animDuration = 0.5f;

    std::vector<Api::RoundActivity> _activities;
    int _friendsCount = 0;
    bool _hasFailed = false;
    LatestLoad _sync{this, LatestLoad::Until::Released};
    Subscription _activityChanged;
    TweenSlot _resizing;
    TweenSlot _scrolling;
};

void FriendsOnCourseWidget::OnHomeOpened(Visit const& visit)
{
    auto& service = Services::Need<ActivityService>();
    _activityChanged = service.OnRoundActivityChanged.Add([this, &service](auto const& activities) {
        _hasFailed = service.IsOutdated();
        ShowActivities(activities);
        // ShowActivities returns early when nothing has changed, so a new _hasFailed needs its own
        // call.
        ShowState();
    });
    // Whatever the service holds already is shown at once, before any fetch is answered.
    if (auto const activities = service.GetActiveUsers(); activities && !visit.IsPrevious)
        ShowActivities(*activities);
    if (visit.IsRefresh && !visit.IsRecentlyReloaded)
        TaskUtils::Forget(Sync(/*forceRefresh=*/false));
}

void FriendsOnCourseWidget::Load(int64_t /*userId*/, bool forceRefresh) { TaskUtils::Forget(Sync(forceRefresh)); }

// The activities themselves come by the service's event.
Task<> FriendsOnCourseWidget::Sync(bool forceRefresh)
{
    auto const synced = co_await _sync.Only(Services::Need<ActivityService>().SyncCommunityActivity(forceRefresh));
    _hasFailed = synced.HasError();
    // Needed even when no activities arrive, since a failed fetch only shows through _hasFailed.
    ShowState();
}

void FriendsOnCourseWidget::SetExtraData(Api::UserExtraProperties const& props)
{
    _friendsCount = props.FriendsCount;
    // The count may come after the activities, and it decides between the two notices for an empty
    // strip.
    ShowState();
}

void FriendsOnCourseWidget::Reset()
{
    _friendsCount = 0;
    _hasFailed = false;
    // An answer still on its way belongs to the state being cleared and mustn't set _hasFailed
    // afterwards.
    _sync.Cancel();
    ShowActivities({});
}

void FriendsOnCourseWidget::ShowActivities(std::vector<Api::RoundActivity> const& activities)
{
    // Equal data keeps the rows and the scroll position as they are.
    if (std::ranges::equal(activities, _activities, &Api::RoundActivity::Equals))
        return;
    _activities = activities;
    Controls::RowList rows;
    rows.AddWith(_viewAllTemplate,
        [count = activities.size()](Controls::TextElement& row) { row.Setup(std::to_string(count)); });
    // Rows are set up by callbacks that may outlast the argument, so they share one copy of the
    // list instead of each holding its own.
    auto const shared = std::make_shared<std::vector<Api::RoundActivity>>(activities);
    for (std::size_t i = 0; i < activities.size(); ++i) {
        // Playing, playing, finished, finished puts the divider before index 2; a list of finished
        // rounds gets none, as the first has nothing before it. This counts on those still playing
        // coming first, since another switch would add another divider.
        bool const isFirstFinished = i > 0 && activities[i].IsCompleted && !activities[i - 1].IsCompleted;
        if (isFirstFinished)
            rows.Add(_dividerTemplate);
        rows.AddWith(_playerTemplate, [shared, i](FriendsOnCourseWidgetPlayerElement& row) {
            // Null at both ends and across the divider. For i = 0, i - 1 wraps round to the
            // largest size_t, which fails the test against size(), so it needs no case of its own.
            auto const neighbour = [&](std::size_t index) {
                bool const isBeside =
                    index < shared->size() && (*shared)[index].IsCompleted == (*shared)[i].IsCompleted;
                return isBeside ? &(*shared)[index] : nullptr;
            };
            row.Setup((*shared)[i], neighbour(i - 1), neighbour(i + 1));
        });
    }
    _list->Show(std::move(rows));
    ShowState();
    ResetPosition();
}

void FriendsOnCourseWidget::ShowState()
{
    bool const isEmpty = _activities.empty();
    // Without a list from the service, neither notice may claim that nobody is playing.
    bool const isKnown = !_hasFailed && Services::Need<ActivityService>().GetActiveUsers();
    _list->GetNode()->SetActive(!isEmpty);
    _noActivePlayers->SetActive(isEmpty && isKnown && _friendsCount > 0);
    _noFriends->SetActive(isEmpty && isKnown && _friendsCount == 0);
    _failed->SetActive(isEmpty && _hasFailed);
    _outdated->GetNode()->SetActive(!isEmpty && _hasFailed);
    if (_hasFailed)
        _outdated->SetText(Services::Need<ActivityService>().ExplainTime());
    // Starts from the present height, so a change halfway goes on from there: emptied at 430 it
    // heads for 330, and refilled at 380 it turns back to 430. If the height is right already, a
    // resize that would still move it is stopped.
    if (auto const height = isEmpty ? _noContentHeight : _defaultHeight; height != _layout->PreferredHeight())
        _resizing = Tweens::Value(_layout->PreferredHeight(), height, _animDuration, [this](float value) {
            _layout->SetGiven(1, value);
        })->SetOwner(this);
    else
        _resizing.Kill();
}

void FriendsOnCourseWidget::ResetPosition()
{
    // With no rows, or with the list at its start, there is nothing to scroll back.
    if (_activities.empty() || _list->Scroll().ViewportPosition() <= 0)
        return;
    _scrolling = Tweens::Value(_list->Scroll().HorizontalPosition(), 0.f, 0.25f,
        [this](float position) { _list->Scroll().SetHorizontalPosition(position); })
                     ->SetEase(Ease::Linear)
                     ->SetOwner(this);
}

Task<> FriendsOnCourseWidget::OpenList()
{
    // With nobody playing, 3 friends still open the list, but 2 bring up the prompt.
    if (!_activities.empty() || _friendsCount > LowFriendCount) {
        Router::Next("/friendsoncourse", /*ignoreIfAlreadyOpen=*/true);
        co_return;
    }
    auto const answer = co_await PopupManager::Show("FriendsOnCourseNoFriends");
    if (answer == "OK")
        Router::Next("/findusers", /*ignoreIfAlreadyOpen=*/true);
}

MemberTable const& FriendsOnCourseWidget::Members()
{
    static auto const table = MemberTable::Of<FriendsOnCourseWidget>({
        Field<&FriendsOnCourseWidget::_layout>(),
        Field<&FriendsOnCourseWidget::_list>(),
        Field<&FriendsOnCourseWidget::_noActivePlayers>(),
        Field<&FriendsOnCourseWidget::_noFriends>(),
        Field<&FriendsOnCourseWidget::_failed>(),
        Field<&FriendsOnCourseWidget::_outdated>(),
        Field<&FriendsOnCourseWidget::_viewAllTemplate>(),
        Field<&FriendsOnCourseWidget::_playerTemplate>(),
        Field<&FriendsOnCourseWidget::_dividerTemplate>(),
        Field<&FriendsOnCourseWidget::_defaultHeight>(),
        Field<&FriendsOnCourseWidget::_noContentHeight>(),
        Field<&FriendsOnCourseWidget::_animDuration>(),
        Handler<&FriendsOnCourseWidget::OnClick_FriendsOnCourse>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FriendsOnCourseWidget>("FriendsOnCourseWidget");

}
