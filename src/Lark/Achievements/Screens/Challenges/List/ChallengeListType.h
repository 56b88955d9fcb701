#pragma once

#include "Lark/Achievements/Model/Challenge.h"

namespace Lark::Achievements {

enum class ChallengeListType { Active, Past };

// Those of a tab that the golfer may see, in its order.
ChallengeList ListChallenges(ChallengesById const& challenges, ChallengeListType type);

}
