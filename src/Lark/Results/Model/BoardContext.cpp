#include "Lark/Results/Model/BoardContext.h"

#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Setup/Model/GameHelper.h"

namespace Lark::Results {

std::string BoardContext::FormatTitle() const
{
    bool const isRvb = Lark::Game::TournamentUtils::IsRvBTournament(Game.get());
    return Setup::GameHelper::GetFittedGameFormatTitle(Format(), Config().UseHandicaps, isRvb);
}

}
