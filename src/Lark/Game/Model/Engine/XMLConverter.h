#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Core/Result.h"

namespace Lark::Game {

class GameEvent;

// Converts games to the scoring engine's XML. It caches its output, so that a new score costs little more than writing
// its own element.
class XMLConverter {
public:
    // The shared instance, created on first use.
    static XMLConverter& Instance();
    static void EnsureInstance() { Instance(); }
    static void DisposeInstance();

    XMLConverter();
    ~XMLConverter();

    // The XML for one round of the game, or an error that says what is missing.
    Result<std::string> TryConvert(GameEvent const& game, int64_t roundId);

private:
    struct Sections;

    std::string Convert(GameEvent const& game, int64_t roundId);

    std::unique_ptr<Sections> _sections;
};

}
