#pragma once

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Results {

// Whose results a board or a card shows: a round, in its primary or its side format.
struct BoardContext {
    Lark::Game::GameEventPtr Game;
    Lark::Game::EventRoundPtr Round;
    bool IsPrimary = true;

    Game::GameFormatConfig const& Config() const { return IsPrimary ? Round->PrimaryConfig : Round->SecondaryConfig; }
    int64_t Format() const { return Config().Id; }
    std::string FormatTitle() const; // Short enough for a tab.
    bool IsTeamGame() const { return Game::GameFormatSettings::IsTeamGame({Format()}); }
    bool IsOneBall() const { return Game::GameFormatSettings::IsCombinedTeamGame({Format()}); }
    bool IsMatchPlay() const { return Game::GameFormatSettings::IsMatchPlayFormat({Format()}); }

    // The id on the player's card: that of the team in a team format.
    int64_t CardId(int64_t userId) const
    {
        auto const team = IsTeamGame() ? Game->GetTeamByUserId(userId) : nullptr;
        return team ? team->Id : userId;
    }
};

// The leader has won, too, once the group has ended its round.
bool IsDecided(Game::GameEvent const& game, Game::EventRound const& round, Game::MatchplayData const& match);

}
