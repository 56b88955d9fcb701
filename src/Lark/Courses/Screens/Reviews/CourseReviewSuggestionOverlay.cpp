/*
 * Asks a golfer after a round to review the course or to renew an older review. Enqueue checks the
 * round on the spot and queues TryOpen, which fetches the golfer's review, and the round total if
 * there is none, and then opens the overlay. From there the golfer writes a review, closes the
 * overlay or drags it away. The queue entry has to be finished on whichever path is taken, and
 * _isClosing settles which handler does it.
 */
#include "Lark/Courses/Screens/Reviews/CourseReviewSuggestionOverlay.h"

#include <algorithm>

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Device/Preferences.h"
#include "Lark/Courses/Screens/Reviews/CourseWriteReviewOverlay.h"
#include "Lark/Courses/Services/CourseReviewAPI.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/HomeSuggestions.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Shell::SignedInUserId;
using Texts::ScriptLocalization::Get;

namespace {

// Enqueue and FinishEntry must use the same id, or the entry is not marked finished.
constexpr char QueueId[] = "CourseReviewSuggestionOverlay";

void FinishEntry() { Shell::ActionQueue::ActionFinished(QueueId); }

// Under it, the Unix seconds of the last suggestion: as a text, since they outgrow an int.
std::string SuggestionKey(int64_t courseId) { return "CourseReviewSuggestion_" + std::to_string(courseId); }

bool IsRecent(int64_t unixSeconds)
{
    constexpr int IntervalDays = 60;
    // Day 59 counts as recent, and exactly day 60 no longer does. A stored 0 lies so far back that
    // it is not recent.
    return DateTime::FromUnixSeconds(double(unixSeconds)).AddDays(IntervalDays) > Device::Clock::Get().UtcNow();
}

// 0 when the round gives no reason to ask.
int64_t CourseToAskAbout(Game::GameEventPtr const& game, Game::RoundGroupPtr const& group)
{
    constexpr int FewestHoles = 9;
    if (!game || !group || !Services::Need<Settings::AppSettingsService>().GetBool("CourseReviewSuggestionEnabled"))
        return 0;
    if (Device::Preferences::Get().HasKey(Social::SkipHomePromptsKey))
        return 0;
    auto const round = game->GetRoundById(group->RoundId());
    auto const course = game->GetCourseByRoundId(group->RoundId());
    if (!round || !course || round->IsSimulator())
        return 0;
    auto const played = std::ranges::count_if(
        game->PlayedHoles, [](auto const& hole) { return hole->UserId == SignedInUserId() && hole->IsPlayed(); });
    // Nine holes of the golfer's own are enough. With 7 it depends on the group's scores having
    // been entered.
    if (played < FewestHoles && !GameSession::GameScoringUtils::IsHoleScoresEnteredForGroup(game, group->Id()))
        return 0;
    // Counts from the last suggestion for this course, whatever the golfer did with it.
    return IsRecent(StringExtensions::AsLong(Device::Preferences::Get().GetString(SuggestionKey(course->Id))))
        ? 0
        : course->Id;
}

}

bool CourseReviewSuggestionOverlay::Enqueue(Game::GameEventPtr const& game, Game::RoundGroupPtr const& group)
{
    auto const courseId = CourseToAskAbout(game, group);
    if (courseId < 1)
        return false;
    // Captures the id alone, so the queued action does not depend on the game or group still being
    // there.
    Shell::ActionQueue::Enqueue(QueueId, [courseId] { TaskUtils::Forget(TryOpen(courseId)); }, /*priority=*/-2);
    return true;
}

Task<> CourseReviewSuggestionOverlay::TryOpen(int64_t courseId)
{
    auto const userId = SignedInUserId();
    auto const own = co_await CourseReviewAPI::GetUserReview(courseId, userId);
    // A failed request is no occasion to ask, and neither is a review from the last 60 days.
    if (own.HasError() || (own.Value() && IsRecent(own.Value()->CreatedAt)))
        co_return FinishEntry();

    bool isFirstRound = false;
    // The total matters only for the wording without a review, so an existing one saves the
    // request.
    if (!own.Value()) {
        auto const totals = co_await Services::Need<Results::UserRoundsService>().StatsAPI.UserGameStats(userId);
        if (totals.HasError())
            co_return FinishEntry();
        isFirstRound = totals.Value().TotalRoundsPlayed == 1;
    }
    // The golfer may have gone on meanwhile, into the next round for example.
    if (userId != SignedInUserId() || Shell::Router::History().GetLatestEntry().IsGameView)
        co_return FinishEntry();
    // From here on the entry stays open, and the overlay's handlers have to finish it.
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<CourseReviewSuggestionOverlay>(
            "UI/Overlays/CourseReviewSuggestionOverlay", /*ignoreStatusBarAndSafeArea=*/true)
        ->Open(courseId, own.Value(), isFirstRound);
}

void CourseReviewSuggestionOverlay::OnCreate()
{
    _slideAnimation->OnClose.Add(this, &CourseReviewSuggestionOverlay::OnClose);
}

void CourseReviewSuggestionOverlay::Open(int64_t courseId, ReviewRatingDataPtr const& ownReview, bool isFirstRound)
{
    _courseId = courseId;
    _existingStars = ownReview ? ownReview->Overall : 0;
    _isClosing = false;
    _courseRatingElement->SetStarAmount(_existingStars);
    _updateButtonsContainer->SetActive(ownReview != nullptr);
    // Builds the text keys: CourseReviewSuggestion_Update_Title for an existing review,
    // CourseReviewSuggestion_FirstRound_Title after a first round, CourseReviewSuggestion_Title
    // otherwise.
    std::string terms = "CourseReviewSuggestion_";
    if (ownReview)
        terms += "Update_";
    else if (isFirstRound)
        terms += "FirstRound_";
    _title->SetText(Get(terms + "Title"));
    _description->SetText(Get(terms + "Description"));

    auto& preferences = Device::Preferences::Get();
    // Stored on showing, not on an answer, so a suggestion that is dragged away also starts the 60
    // days.
    preferences.SetString(
        SuggestionKey(courseId), std::to_string(int64_t(Device::Clock::Get().UtcNow().UnixSeconds())));
    preferences.Save();

    Stage::Layout::Rebuild(_slideAnimation->GetNode()); // It comes from as far below as it is high.
    // Leaves _isClosing false, by which OnClose can tell a drag from a tap.
    _draggablePanel->Setup([this] { _slideAnimation->Hide(/*skipMovementAnimation=*/true); });
    _slideAnimation->Open();
}

void CourseReviewSuggestionOverlay::OnClick_UpdateOrWriteReview(int starAmount)
{
    if (std::exchange(_isClosing, true))
        return;
    _courseRatingElement->SetStarAmount(starAmount);
    _slideAnimation->CloseAndHide();
    // The entry is finished when the write overlay reports back, whether or not a review was
    // completed, so the queue waits until then. The callback captures nothing, since this
    // component may have been released by that time.
    CourseWriteReviewOverlay::Open("landingpage", _courseId, [](bool) { FinishEntry(); }, starAmount);
}

void CourseReviewSuggestionOverlay::OnClick_Close()
{
    if (std::exchange(_isClosing, true))
        return;
    _slideAnimation->CloseAndHide();
    FinishEntry();
}

void CourseReviewSuggestionOverlay::OnClose()
{
    // After a tap the flag is already true and the entry is dealt with there; a drag finds it
    // false. It is read before Release, which gives the component away.
    bool const wasDraggedAway = !std::exchange(_isClosing, true);
    Stage::PoolingSystem::Release(this);
    if (wasDraggedAway)
        FinishEntry();
}

MemberTable const& CourseReviewSuggestionOverlay::Members()
{
    static auto const table = MemberTable::Of<CourseReviewSuggestionOverlay>({
        Field<&CourseReviewSuggestionOverlay::_title>(),
        Field<&CourseReviewSuggestionOverlay::_description>(),
        Field<&CourseReviewSuggestionOverlay::_draggablePanel>(),
        Field<&CourseReviewSuggestionOverlay::_slideAnimation>(),
        Field<&CourseReviewSuggestionOverlay::_courseRatingElement>(),
        Field<&CourseReviewSuggestionOverlay::_updateButtonsContainer>(),
        Handler<&CourseReviewSuggestionOverlay::OnClick_UpdateOrWriteReview>(),
        Handler<&CourseReviewSuggestionOverlay::OnClick_UpdateExistingReview>(),
        Handler<&CourseReviewSuggestionOverlay::OnClick_Close>(),
    });
    return table;
}

static auto const Registered =
    Stage::ComponentType::Add<CourseReviewSuggestionOverlay>("CourseReviewSuggestionOverlay");

}
