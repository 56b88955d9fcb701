#pragma once

#include <set>
#include <string>

namespace Lark::Game {

class GameEvent;

// The consistency rules that every edit of a game must keep.
namespace GameInvariants {

// Checks these rules and returns a sentence for each violation:
// - no player is in two groups of a round, or twice in one;
// - everybody in a group is a player of the game, and not in a deleted team;
// - no team is larger than the formats of its round allow.
// Data from the server may already violate them.
std::set<std::string> FindFaults(GameEvent const& game);

// A scope guard for all code that changes who plays where. A debug build aborts with an explanation if the change adds
// a violation, or removes an item whose deletion the server still has to be told of.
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
    std::set<std::string> _known; // The items that the server has stored, whose deletion must be sent.
    bool _isOuter; // Only the outermost guard checks: nested ones see half-done changes.
#endif
};

}

}
