/*
 * Picks one tab's challenges: hidden ones are dropped first, then the active are sorted by start
 * time and the rest by end time, both descending.
 */
#include "Lark/Achievements/Screens/Challenges/List/ChallengeListType.h"

namespace Lark::Achievements {

using namespace ChallengeExtensions;

ChallengeList ListChallenges(ChallengesById const& challenges, ChallengeListType type)
{
    auto const shown = NotHidden(All(challenges));
    return type == ChallengeListType::Active ? OrderByDescStartTime(Active(shown))
                                             : OrderByDescEndTime(NotActive(shown));
}

}
