/*
 * Offers newly unlocked achievements for collecting, one step at a time. TryOpen asks whether
 * something is uncollected and queues Open, which fetches the list, checks that the offer still
 * makes sense and sets up the overlay. From then on ShowCards draws the state, and RefreshCards
 * redraws it after a collection or a return to the home page. The action queue must be told when
 * the turn is over: Open does so if it shows nothing, otherwise Close does. _userId ties the
 * cards, requests and history checks to the golfer the overlay was opened for.
 */
#include "Lark/Achievements/Screens/Widgets/AchievementsEarnedOverlay.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/List/AchievementCardElement.h"
#include "Lark/Achievements/Services/AchievementsAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;
using Texts::ScriptLocalization::Get;

namespace ActionQueue = Shell::ActionQueue;

namespace {

// False if all of them have been shown before. A corrected round may unlock the same ones at another time.
bool MarkAsShown(int64_t userId, std::vector<Achievement> const& achievements)
{
    auto& data = Services::Need<Storage::AppData>();
    bool hasNew = false;
    // The loop does not stop at the first new one, because the level of each achievement has to be
    // recorded. Otherwise the rest would count as new the next time.
    for (auto const& achievement : achievements) {
        auto const key = Storage::AppData::OwnedKey(userId, "ShownBallMarker/" + EnumText(achievement.Type));
        int const level = achievement.GetHighestUnlockedLevel();
        // With 2 stored, a highest level of 2 is skipped, while 3 counts as new and is stored. The
        // stored level never goes down here, so losing a level and regaining it does not bring the
        // overlay back.
        if (level <= data.Get<int>(key))
            continue;
        hasNew = true;
        data.Set(key, level);
    }
    return hasNew;
}

}

Task<> AchievementsEarnedOverlay::TryOpen(int64_t userId, bool forceRefresh)
{
    auto const hasUncollected = co_await Services::Need<AchievementsAPI>().HasUncollected(userId, forceRefresh);
    // A failed request is treated like having nothing to collect. The lambda copies the user id
    // because the queue may run it after this coroutine has ended.
    if (!hasUncollected.HasError() && hasUncollected.Value())
        ActionQueue::Enqueue(ActionQueue::AchievementsUncollected, [=] { TaskUtils::Forget(Open(userId)); });
}

// Runs as the queue's current action, so each way out must lead to ActionFinished. The early
// return calls it directly, and an opened overlay leaves it to Close.
Task<> AchievementsEarnedOverlay::Open(int64_t userId)
{
    auto const uncollected = co_await Services::Need<AchievementsAPI>().GetUncollectedAchievements(userId);
    // A golfer who has gone on meanwhile is asked at the next visit.
    bool const isWanted =
        userId == Shell::SignedInUserId() && Router::History().GetLatestEntry().Uri == Router::DefaultRoute();
    // The order matters. Value is read only after the error check, and MarkAsShown comes last
    // because it writes: an offer dropped for an absent golfer must not be recorded as shown.
    if (uncollected.HasError() || !isWanted || !MarkAsShown(userId, uncollected.Value())) {
        ActionQueue::ActionFinished(ActionQueue::AchievementsUncollected);
        co_return;
    }
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<AchievementsEarnedOverlay>(
            "UI/Overlays/AchievementsEarnedOverlay", /*ignoreStatusBarAndSafeArea=*/true)
        ->Setup(userId, uncollected.Value());
}

void AchievementsEarnedOverlay::Setup(int64_t userId, std::vector<Achievement> const& achievements)
{
    _userId = userId;
    ShowCards(achievements);
    // The overlay goes back to a pool on Close, possibly with its controls still locked by a
    // collection, so they are unlocked for each new use.
    SetLocked(false);
    _history = Router::History().OnHistoryUpdated.Add(
        [this](Shell::HistoryItem const& item, bool) { OnHistoryUpdated(item.Uri); });
    // The layout is rebuilt after the cards and the container height are set and before the sheet
    // slides in, so the slide starts from the final size.
    Layout::Rebuild(_slideAnimation->GetNode());
    _slideAnimation->Open();
}

void AchievementsEarnedOverlay::ShowCards(std::vector<Achievement> const& achievements)
{
    // The old cards go back to the pool first, which lets this method run again for each refresh
    // without doubling them.
    PoolingSystem::Release(_achievementCards, /*clearList=*/true);
    for (auto const& achievement : achievements) {
        _achievementCards.push_back(AddCopy(_achievementCardsContainer, _achievementCardTemplate));
        _achievementCards.back()->SetupForOverlay(
            achievement, [this](Achievement const& tapped) { OpenAchievementInfo(tapped.Type, _userId); });
    }
    int const count = int(achievements.size());
    // Counts achievements, not levels: one with two uncollected levels adds 1. Four cards of which
    // one is open give the singular title, the multi-row height and a visible collect-all button.
    auto const open = std::ranges::count_if(achievements, &Achievement::HasUncollectedLevels);
    bool const isDone = open == 0;
    if (!isDone) // Else the last text stays.
        _title->SetText(open == 1 ? Get("Achievement_NewBallMarker")
                                  : Get("Achievement_NewBallMarkers", "{0} new ball markers", open));
    // One or two cards fit the single-row height, and three or more take the taller one.
    _achievementCardsContainerLayoutElement->SetGiven(
        /*axis=*/1, count < 3 ? _achievementCardsSingleRowHeight : _achievementCardsMultiRowHeight);
    // Hidden for a single card, where it would do no more than the card itself, and once nothing
    // is left to collect.
    _collectAllButtonContainer->SetActive(count > 1 && !isDone);
    _bottomButtonText->SetTerm(isDone ? "Done" : "Dismiss");
    _bottomButtonText->SetColor(isDone ? _bottomButtonTextColorDone : _bottomButtonTextColor);
    _bottomButtonBackground->SetColor(isDone ? _bottomButtonDoneColor : _bottomButtonNormalColor);
}

// Updates the cards already on the sheet and adds none, so an achievement unlocked meanwhile does
// not appear here. The cards keep their order, and one whose type is absent from the response is
// dropped.
Task<> AchievementsEarnedOverlay::RefreshCards()
{
    auto const all = co_await _refresh.Only(Services::Need<AchievementsAPI>().GetUserAchievements(_userId));
    // Unlocks before the error check, so after a failed refresh the old cards stay but the golfer
    // can still dismiss the sheet.
    SetLocked(false);
    if (all.HasError())
        co_return;
    auto const& achievements = all.Value()->Achievements;
    // Holds copies, because ShowCards releases the cards this loop reads from.
    std::vector<Achievement> shown;
    for (auto const& card : _achievementCards) {
        auto const fresh = std::ranges::find(achievements, card->GetAchievement().Type, &Achievement::Type);
        if (fresh != achievements.end())
            shown.push_back(*fresh);
    }
    ShowCards(shown);
}

// While another view is open it waits, inactive so that the back key belongs to that view.
void AchievementsEarnedOverlay::OnHistoryUpdated(std::string const& uri)
{
    // The overlay belongs to one golfer, so after a sign-out or a change of account it closes
    // instead of waiting for the home page.
    if (_userId != Shell::SignedInUserId())
        return Close();
    GetNode()->SetActive(uri == Router::DefaultRoute());
    if (uri != Router::DefaultRoute())
        return;
    // Moved in front of its siblings again, since views opened meanwhile may have been placed
    // above it. The refresh then picks up what was collected on those views.
    GetNode()->SetAsLastSibling();
    TaskUtils::Forget(RefreshCards());
}

void AchievementsEarnedOverlay::SetLocked(bool isLocked) { _controls->IsInteractable = !isLocked; }

Task<> AchievementsEarnedOverlay::OnClick_CollectAll()
{
    // Stays locked through the request and the animations. RefreshCards unlocks it at the end, so
    // a second tap cannot start another collection in between.
    SetLocked(true);
    std::vector<AchievementType> types;
    // Sends the types of all cards, including those with nothing left to collect. The animation
    // loop below does the filtering.
    for (auto const& card : _achievementCards)
        types.push_back(card->GetAchievement().Type);
    auto const collected =
        co_await _collecting.Only(Services::Need<AchievementsAPI>().CollectAchievements(types, _userId));
    if (collected.HasError()) {
        SetLocked(false);
        ShowAndReport(collected.Error(), "AchievementsEarnedOverlay::CollectAll: ");
        co_return;
    }
    _runningAnimations = 0;
    for (auto const& card : _achievementCards) {
        if (!card->GetAchievement().HasUncollectedLevels())
            continue;
        // Each animation started adds one and each finished one takes one away. With three
        // running, the count goes 2, 1, 0, and the last callback alone triggers the refresh.
        ++_runningAnimations;
        card->PlayCollectAnimation([this] {
            if (--_runningAnimations == 0)
                TaskUtils::Forget(RefreshCards());
        });
    }
    // With no animation started, no callback will come to refresh and unlock the sheet, so it is
    // dismissed instead.
    if (_runningAnimations == 0)
        OnClick_Dismiss();
}

void AchievementsEarnedOverlay::OnClick_Dismiss() { _slideAnimation->OnClick_Close(); }

// Ends at once, without the slide. Members also lists it as a handler, so the template can call
// it.
void AchievementsEarnedOverlay::Close()
{
    // Ended first, so that a later navigation cannot reactivate or refresh an overlay that is back
    // in the pool.
    _history.End();
    _slideAnimation->Close(/*skipAnimation=*/true);
    PoolingSystem::Release(_achievementCards, /*clearList=*/true);
    // Nothing after this line may touch a member, as the overlay has been given back. The queue is
    // told last, so that its next action does not start over an overlay still in place.
    PoolingSystem::Release(this);
    ActionQueue::ActionFinished(ActionQueue::AchievementsUncollected);
}

MemberTable const& AchievementsEarnedOverlay::Members()
{
    static auto const table = MemberTable::Of<AchievementsEarnedOverlay>({
        Field<&AchievementsEarnedOverlay::_slideAnimation>(),
        Field<&AchievementsEarnedOverlay::_controls>(),
        Field<&AchievementsEarnedOverlay::_title>(),
        Field<&AchievementsEarnedOverlay::_collectAllButtonContainer>(),
        Field<&AchievementsEarnedOverlay::_bottomButtonBackground>(),
        Field<&AchievementsEarnedOverlay::_bottomButtonText>(),
        Field<&AchievementsEarnedOverlay::_bottomButtonNormalColor>(),
        Field<&AchievementsEarnedOverlay::_bottomButtonDoneColor>(),
        Field<&AchievementsEarnedOverlay::_bottomButtonTextColor>(),
        Field<&AchievementsEarnedOverlay::_bottomButtonTextColorDone>(),
        Field<&AchievementsEarnedOverlay::_achievementCardTemplate>(),
        Field<&AchievementsEarnedOverlay::_achievementCardsContainer>(),
        Field<&AchievementsEarnedOverlay::_achievementCardsContainerLayoutElement>(),
        Field<&AchievementsEarnedOverlay::_achievementCardsSingleRowHeight>(),
        Field<&AchievementsEarnedOverlay::_achievementCardsMultiRowHeight>(),
        Handler<&AchievementsEarnedOverlay::OnClick_CollectAll>(),
        Handler<&AchievementsEarnedOverlay::OnClick_Dismiss>(),
        Handler<&AchievementsEarnedOverlay::Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<AchievementsEarnedOverlay>("AchievementsEarnedOverlay");

}
