#pragma once

#include <set>
#include <string>

namespace Lark::Game {

class GameEvent;

// What always holds in a game, whatever is done to it.
namespace GameInvariants {

// What is wrong with the lists of the game, a sentence for each fault:
// - nobody stands in two groups of a round, or twice in one;
// - who stands in a group is a player of the game, and in no team that has gone;
// - no team is larger than the formats of its round allow.
// What the server sends can have faults of its own.
std::set<std::string> FindFaults(GameEvent const& game);

// To be held by everything that changes who plays where. In a debug build the program ends with an explanation when the
// change has brought in a fault, or has taken out something that the server doesn't know to be deleted.
class Check {
public:
#ifdef NDEBUG
    explicit Check(GameEvent const&) {}
#else
    explicit Check(GameEvent const& game);
    ~Check();

private:
    GameEvent const& _game;
    std::set<std::string> _faults;
    std::set<std::string> _known; // What the server knows and has to be told of.
    bool _isOuter; // Changes within a change are half done.
#endif
};

}

}
