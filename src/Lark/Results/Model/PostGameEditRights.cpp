#include "Lark/Results/Model/PostGameEditRights.h"

#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"

namespace Lark::Results {

using namespace Game;

PostGameEditRights PostGameEditRights::For(GameEvent const& game, EventRoundPtr const& round, int64_t userId)
{
    bool const isTooOld = GameTimeUtils::GetAdjustedTimeForRound(game, round).Year() < EditCutoffYear;
    bool const isBusiness = TournamentUtils::IsBusinessTournament(&game);
    bool const isCreator = game.CreatorId == userId;

    bool const isEndedByCreator = !isCreator && round && round->IsCompleted.value_or(false);

    PostGameEditRights rights{.CanEditScores = !isTooOld && !isBusiness && !isEndedByCreator};
    if (!rights.CanEditScores)
        rights.WhyNot = isBusiness ? Reason::Organizer : isTooOld ? Reason::TooOld : Reason::Ended;

    if (TournamentUtils::IsUserTournament(&game) || TournamentUtils::IsRvBTournament(&game)) {
        rights.CanEditGame = rights.CanDelete = isCreator;
        if (rights.CanEditScores)
            rights.WhyNot = Reason::CreatorOnly;
    } else if (game.Competition.IsActive()) {
        rights.WhyNot = Reason::Competition;
    } else if (isCreator) {
        rights.CanEditGame = !isTooOld;
        rights.CanDelete = true;
    } else {
        rights.WhyNot = Reason::CreatorOnly;
    }
    return rights;
}

}
