#include "Lark/Courses/Screens/Reviews/CourseReviewSuggestionOverlay.h"
#include "Lark/GameSession/Screens/PostRoundNotifications.h"

#include "Core/TaskUtils.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Services/CompetitionService.h"
#include "Lark/Shell/Prompts/RateAppManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/Invites/PostRoundFriendSuggestionsOverlay.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Setup/Screens/Competitions/CompetitionNotices.h"

namespace Lark::GameSession::PostRoundUtils {

namespace MemoryCache = Storage::MemoryCache;

namespace {

Task<bool> ShowCompetitionNotification(int64_t competitionId)
{
    auto const competition = co_await Services::Need<Setup::CompetitionService>().API.Get(competitionId);
    if (competition.HasError()) {
        competition.Error()->Log("PostRoundUtils::ShowCompetitionNotification: ");
        co_return false;
    }
    Setup::WeeklyCompetitionEndOverlay::Open(competition.Value(), ShowNotifications);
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
    // TODO(Ads): if AdManager::HasAd(PostRound, fetchIfNotFound), show it in "Ads/FullscreenAdOverlayObject" for the
    // setting "Lark_Ad_PostRound_ShowTime" (6000 ms).
}

Task<> ShowNext()
{
    bool isShown = false;
    if (auto const competitionId = TakeCompetitionId(); competitionId != 0)
        isShown = co_await ShowCompetitionNotification(competitionId);
    else if (ShowSuggestions())
        isShown = true;
    else
        isShown = co_await Shell::RateAppManager::TryOpen();
    if (!isShown)
        ShowPostRoundAd();
}

}

void ShowNotifications() { TaskUtils::Forget(ShowNext()); }

}
