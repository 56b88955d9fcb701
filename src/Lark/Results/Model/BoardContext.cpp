#include "Lark/Results/Model/BoardContext.h"

#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Setup/Model/GameHelper.h"

namespace Lark::Results {

std::string BoardContext::FormatTitle() const
{
    bool const isRvb = Lark::Game::TournamentUtils::IsRvBTournament(Game.get());
    auto const title = Setup::GameHelper::GetFittedGameFormatTitle(Format(), Config().UseHandicaps, isRvb);
    auto const& other = IsPrimary ? Round->SecondaryConfig : Round->PrimaryConfig;
    bool const isModified = Config().StablefordType.value_or("").starts_with("modified");
    if (!isModified || Format() != other.Id || Config().UseHandicaps != other.UseHandicaps)
        return title; // No other board has it.
    auto const points = Lark::Game::GameFormatLocalizer().GetLocalizedValueForOption(
        Lark::Game::GameFormatSettingType::StablefordType, Config());
    return title + " " + points.substr(0, points.find(':')); // Without the table.
}

bool IsDecided(Game::GameEvent const& game, Game::EventRound const& round, Game::MatchplayData const& match)
{
    auto const group = game.GetGroupByUserId(round.Id(), match.LeftPlayerId);
    return match.IsEnded || game.IsCompleted || round.IsCompleted == true
        || (group && group->Status == Game::RoundGroupStatus::Closed);
}

}
