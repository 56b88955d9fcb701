#include "Lark/Results/Model/BoardContext.h"

#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Setup/Model/GameHelper.h"

namespace Lark::Results {

std::string BoardContext::FormatTitle() const
{
    bool const isRvb = Lark::Game::TournamentUtils::IsRvBTournament(Game.get());
    return Setup::GameHelper::GetFittedGameFormatTitle(Format(), Config().UseHandicaps, isRvb);
}

bool IsDecided(Game::GameEvent const& game, Game::EventRound const& round, Game::MatchplayData const& match)
{
    auto const group = game.GetGroupByUserId(round.Id(), match.LeftPlayerId);
    return match.IsEnded || game.IsCompleted || round.IsCompleted == true
        || (group && group->Status == Game::RoundGroupStatus::Closed);
}

}
