/*
 * Adds match play to the base scorecard: Refresh fills both nines from one match, while
 * GetWinnerColor is static and needs no card.
 */
#pragma once

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Results/Screens/RoundSummaryScorecardBase.h"

namespace Lark::Results {

// The card of one match: UI/Results/MatchCard.
class RoundSummaryMatchPlayScorecard final : public RoundSummaryScorecardBase {
public:
    void Refresh(Game::GameEvent const* game, Game::MatchplayData const& match);

    static Stage::Color GetWinnerColor(Game::MatchPlayWinner winner);
};

}
