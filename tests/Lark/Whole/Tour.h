#pragma once

#include <map>
#include <string>
#include <vector>

#include "Lark/Shell/Navigation/RouteSet.h"
#include "Lark/Tournaments/EventTest.h"

namespace Lark::Testing {

// Gets to any screen of the route table, with the ids of Nora's games, posts and chats.
struct Tour : Tournaments::EventTest {
    explicit Tour(std::string_view golfer = "nora.lindqvist");

    std::vector<Shell::RouteObject> const Routes = Shell::RouteSet::Load().Routes;

    void BecomeNewGolfer(); // One who has just registered. The ids of games, posts and chats stay Nora's.

    // Makes current what the screen belongs to: a round to come, the tournament or the Red-vs-Blue event.
    // False when that is gone.
    bool Prepare(Shell::RouteObject const& route);
    static bool IsOfOwnRound(Shell::RouteObject const& route); // Its round is one that the golfer has set up.
    std::string UriOf(Shell::RouteObject const& route) const;

private:
    void MakeOwnRound();
    std::string ValueOf(std::string const& path, std::string const& parameter) const;

    std::map<std::string, std::string> _values; // See the constructor.
    int64_t _comingRoundId = 0;
    int64_t _ownRoundId = 0;
};

}
