#pragma once

#include "Lark/Game/Model/Engine/EngineResults.h"

namespace Lark::Game {

class GameEvent;

}

namespace Lark::Results {

class ScorecardBuilder;

// The rows that cards share. Each function adds those of one nine, Front9 or Back9, with Out or In as the last column.
namespace ScorecardRows {

int FirstHole(Game::HolesType nine);

// A position or a standing of the engine, made fit for a narrow column: "t3." becomes "T3", and "2 up" "2UP".
std::string Compact(std::string_view text);

// Clears the grid, and shows it if a card of these holes has that nine. Returns whether it does.
bool Begin(ScorecardBuilder& grid, Game::HolesType holes, Game::HolesType nine);

enum class ScoreLook { Stickers, Plain };

// Hole, stroke index, par, score and, if the card has them, net strokes or points.
void AddStrokePlay(
    ScorecardBuilder& grid, Game::Scorecard const& card, Game::HolesType nine, ScoreLook look = ScoreLook::Stickers);

// Hole, in the colour of the leading side; par; the scores of both sides; the standing.
void AddMatchPlay(
    ScorecardBuilder& grid, Game::GameEvent const* game, Game::MatchplayData const& match, Game::HolesType nine);

}

}
