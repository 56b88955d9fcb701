#pragma once

#include <memory>
#include <string>

#include "Scoring/Game.h"

namespace Lark::Scoring {

// Reads the documents of games. Most of them come because of a new score and are otherwise as the one before; then only
// the scores are read again.
class GameReader {
public:
    // Nothing for a document that is refused; `error` says in a sentence what is wrong with it.
    std::shared_ptr<Game const> Read(char const* text, int activeRoundId, int activeGroupId, std::string& error);

    void Forget() { *this = {}; }

private:
    std::shared_ptr<Game const> ReadScoresOnly(char const* text) const;
    void Remember(char const* text, size_t playedHoles);

    // The document before, where its scores begin and end, and what it was read for.
    std::string _text;
    size_t _scoresBegin = 0; // 0: there are none that can be read alone.
    size_t _scoresEnd = 0;
    int _roundId = 0;
    int _groupId = 0;
    std::shared_ptr<Game const> _game;
};

}
