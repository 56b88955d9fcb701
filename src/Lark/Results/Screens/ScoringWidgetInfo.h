#pragma once

#include <string>
#include <string_view>

#include "Stage/Color.h"

namespace Lark::Game {
class EventRound;
class GameEvent;
struct Scorecard;
}

namespace Lark::Results {

enum class ToParElementLocation { AfterScore = 0, AfterNet = 1, NotShown = 2 };

// The summary of a player's or team's result, ready to be shown.
struct ScoringWidgetInfo {
    ScoringWidgetInfo(Game::Scorecard const& scorecard, Game::EventRound const& round, bool isPrimaryGame,
        Game::GameEvent const& game);

    static std::string ShowPosition(std::string_view position); // "T3" for "t3."
    static bool IsRanked(std::string_view position); // Not without a score, nor with "WD".

    std::string ScoreTitle;
    std::string ScoreValue; // The points where points count, else the strokes.
    bool DisplayNetElement = false;
    std::string NetTitle;
    std::string NetValue; // The strokes where points count, else the net score.
    std::string PositionValue; // Empty while final holes are hidden.
    int PositionComparisonValue = 0; // The number of competitors.
    bool DisplayPositionElement = false;
    std::string ToParValue;
    Stage::Color ToParElementColor;
    ToParElementLocation ToParElement = ToParElementLocation::NotShown;
};

}
