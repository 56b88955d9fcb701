#include "Lark/GameSession/Screens/PostRoundNotifications.h"

#include "Core/TaskUtils.h"
#include "Lark/Ads/Screens/FullscreenAdOverlay.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Courses/Screens/Reviews/CourseReviewSuggestionOverlay.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Setup/Screens/Competitions/CompetitionNotices.h"
#include "Lark/Setup/Services/CompetitionService.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Prompts/RateAppManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/Invites/PostRoundFriendSuggestionsOverlay.h"
#include "Lark/Storage/MemoryCache.h"

namespace Lark::GameSession::PostRoundUtils {

namespace MemoryCache = Storage::MemoryCache;

namespace {

bool IsWhole()
{
    auto const game = MemoryCache::Get<Game::GameEventPtr>(PostRoundGameKey);
    auto const group = MemoryCache::Get<Game::RoundGroupPtr>(PostRoundGroupKey);
    return !group || GameScoringUtils::IsHoleScoresEnteredForPlayer(game, Shell::SignedInUserId(), group->RoundId());
}

Task<bool> ShowCompetitionNotification(int64_t competitionId)
{
    auto const competition =
        co_await Shell::WhilePageIsOpen(Services::Need<Setup::CompetitionService>().API.Get(competitionId));
    if (TakeCompetitionId() == 0) // Another call has shown it.
        co_return true;
    if (competition.HasError()) {
        competition.Error()->Log("PostRoundUtils::ShowCompetitionNotification: ");
        co_return false;
    }
    using Setup::WeeklyCompetitionEndOverlay;
    WeeklyCompetitionEndOverlay::Open(competition.Value(),
        IsWhole() ? WeeklyCompetitionEndOverlay::Played::AllHoles : WeeklyCompetitionEndOverlay::Played::SomeHoles,
        ShowNotifications);
    co_return true;
}

// False if there is nothing to suggest, or the suggestions have had their turn.
bool ShowSuggestions()
{
    auto const game = MemoryCache::Consume<Game::GameEventPtr>(PostRoundGameKey);
    auto const group = MemoryCache::Consume<Game::RoundGroupPtr>(PostRoundGroupKey);
    if (!game || !group)
        return false;
    bool const suggestsFriends = Social::PostRoundFriendSuggestionsOverlay::TryOpen(*game, *group, "/landingpage");
    return Courses::CourseReviewSuggestionOverlay::Enqueue(game, group) || suggestsFriends;
}

void ShowPostRoundAd()
{
    auto const user = Shell::SignedInUser();
    if (!user || !TakePostRoundAdCondition() || user->HideAds)
        return;
    using Ads::AdManager;
    if (!Services::Need<AdManager>().HasAd(Ads::InHouseAdUnit::PostRound, /*fetchIfNotFound=*/true))
        return;
    Ads::FullscreenAdOverlay::Open(Ads::InHouseAdUnit::PostRound,
        Services::Need<Settings::AppSettingsService>().GetInt(
            AdManager::AdDisplayDurationSettingKey, AdManager::DefaultAdDisplayDurationMs));
}

constexpr char QueueId[] = "AfterRound";

// A golfer who has gone on meanwhile is asked at the next visit.
bool IsHome() { return Shell::Router::History().GetLatestEntry().Uri == Shell::Router::DefaultRoute(); }

Task<> AskForRating()
{
    if (!co_await Shell::RateAppManager::TryOpen())
        ShowPostRoundAd();
    Shell::ActionQueue::ActionFinished(QueueId); // The next prompt waits until this one has gone.
}

Task<> ShowNext()
{
    if (!IsHome())
        co_return;
    if (auto const competitionId = CompetitionId(); competitionId != 0) {
        if (!co_await ShowCompetitionNotification(competitionId))
            ShowPostRoundAd();
    } else if (!ShowSuggestions()
        && !Shell::ActionQueue::IsRunning()) { // Else the rating and the ad wait for the next call.
        Shell::ActionQueue::EnqueueForHome(QueueId, [] { TaskUtils::Forget(AskForRating()); }, /*priority=*/-3);
    }
}

}

void ShowNotifications() { TaskUtils::Forget(ShowNext()); }

}
