#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Core/Result.h"

namespace Lark::Game {

class GameEvent;

// The hole under which the outcome of a match is entered: whoever has strokes there has won it.
inline constexpr int MatchplayEndHole = 20001;

// Writes games as the scoring engine reads them. It remembers what it has written, so that a new score costs little more
// than its own element.
class XMLConverter {
public:
    // The one that everybody shares, from its first use until it is disposed of.
    static XMLConverter& Instance();
    static void EnsureInstance() { Instance(); }
    static void DisposeInstance();

    XMLConverter();
    ~XMLConverter();

    // The game as it is scored in one of its rounds, or what it lacks.
    Result<std::string> TryConvert(GameEvent const& game, int64_t roundId);

private:
    struct Sections;

    std::string Convert(GameEvent const& game, int64_t roundId);

    std::unique_ptr<Sections> _sections;
};

namespace XMLConverterUtils {

inline constexpr int MaxPlayersPerTeam = 5;

ErrorPtr ValidateGame(GameEvent const& game, int64_t roundId);
int GetTeamSize(GameEvent const& game, int64_t teamId);

}

}
