#include "Lark/GameSession/Services/PostRoundUtils.h"

#include <utility>

#include "Lark/Base/PerUser.h"
#include "Lark/Shell/Prompts/RateAppManager.h"

namespace Lark::GameSession::PostRoundUtils {

namespace {

struct Conditions {
    int64_t CompetitionId = 0;
    bool PostRoundAd = false;
};

PerUser<Conditions> s_conditions;

}

void SetEndRoundConditions(bool is18Holes, int64_t competitionId)
{
    *s_conditions = {.CompetitionId = competitionId, .PostRoundAd = true};
    Shell::RateAppManager::SetConditions(is18Holes, competitionId);
}

int64_t CompetitionId() { return s_conditions->CompetitionId; }

int64_t TakeCompetitionId() { return std::exchange(s_conditions->CompetitionId, 0); }

bool TakePostRoundAdCondition() { return std::exchange(s_conditions->PostRoundAd, false); }

}
