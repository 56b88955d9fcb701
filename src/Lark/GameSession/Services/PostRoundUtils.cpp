/*
 * Holds what an ended round leaves behind: the game and group go to the memory cache, the
 * competition and the ad flag to a value per user. The Take functions read and reset in one step,
 * while CompetitionId only looks.
 */
#include "Lark/GameSession/Services/PostRoundUtils.h"

#include <utility>

#include "Lark/Base/PerUser.h"
#include "Lark/Shell/Prompts/RateAppManager.h"
#include "Lark/Storage/MemoryCache.h"

namespace Lark::GameSession::PostRoundUtils {

namespace {

struct Conditions {
    int64_t CompetitionId = 0;
    bool PostRoundAd = false;
};

PerUser<Conditions> s_conditions;

}

void SuggestAfter(Game::GameEventPtr const& game, Game::RoundGroupPtr const& group)
{
    Storage::MemoryCache::Set(PostRoundGameKey, game);
    Storage::MemoryCache::Set(PostRoundGroupKey, group);
}

// Replaces both fields, so a competition left over from an earlier round doesn't outlast the next
// one.
void SetEndRoundConditions(bool is18Holes, int64_t competitionId)
{
    *s_conditions = {.CompetitionId = competitionId, .PostRoundAd = true};
    Shell::RateAppManager::SetConditions(is18Holes, competitionId);
}

int64_t CompetitionId() { return s_conditions->CompetitionId; }

int64_t TakeCompetitionId() { return std::exchange(s_conditions->CompetitionId, 0); }

bool TakePostRoundAdCondition() { return std::exchange(s_conditions->PostRoundAd, false); }

}
