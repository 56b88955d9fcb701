/*
 * Builds the two nines of a match card, each in its own grid, and gives the color for a match's
 * winner. AfterRefresh comes last, once both grids have been handled.
 */
#include "Lark/Results/Screens/RoundSummaryMatchPlayScorecard.h"

#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"
#include "Lark/Results/Screens/Cards/ScorecardRows.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Results {

using namespace Game;

void RoundSummaryMatchPlayScorecard::Refresh(GameEvent const* game, MatchplayData const& match)
{
    auto const build = [&](ScorecardBuilder& grid, HolesType nine) {
        // Rows are added only if Begin accepts this nine for the holes of the card.
        if (ScorecardRows::Begin(grid, match.Card.HolesType, nine))
            ScorecardRows::AddMatchPlay(grid, game, match, nine);
    };
    build(*_frontScorecardBuilder, HolesType::Front9);
    build(*_backScorecardBuilder, HolesType::Back9);
    AfterRefresh();
}

// Left is red and a tie black; any other value falls through to blue.
Stage::Color RoundSummaryMatchPlayScorecard::GetWinnerColor(MatchPlayWinner winner)
{
    if (winner == MatchPlayWinner::Tied)
        return Shell::ColorManager::GetColor("LEADERBOARD_BLACK");
    return Shell::ColorManager::GetColor(winner == MatchPlayWinner::Left ? "LEADERBOARD_RED" : "LEADERBOARD_BLUE");
}

static auto const Registered =
    Stage::ComponentType::Add<RoundSummaryMatchPlayScorecard>("RoundSummaryMatchPlayScorecard");

}
