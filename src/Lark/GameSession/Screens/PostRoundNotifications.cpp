#include "Lark/GameSession/Screens/PostRoundNotifications.h"

#include "Core/TaskUtils.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Services/CompetitionService.h"
#include "Lark/Shell/Prompts/RateAppManager.h"
#include "Lark/Shell/SignedInUser.h"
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

// False if the suggestions have had their turn.
bool ShowSuggestions()
{
    // TODO(Social): while both keys are in the cache, enqueue "PostRoundFriendSuggestionsOverlay" with priority -1 and
    // answer true. That overlay consumes the keys, in place of these two lines.
    MemoryCache::Consume<Game::GameEventPtr>(PostRoundGameKey);
    MemoryCache::Consume<Game::RoundGroupPtr>(PostRoundGroupKey);
    // TODO(Courses): enqueue "CourseReviewSuggestionOverlay" for the game and group with priority -2.
    return false;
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
