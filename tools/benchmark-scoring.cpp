// The work that tools/benchmark-scoring counts the instructions of.
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>

#include <pugixml.hpp>

#include "Scoring/Answer.h"
#include "Scoring/TestRound.h"

using namespace Lark::Scoring;

// Builds the same field for the same arguments, so that instruction counts can be compared. Scores
// run from 3 to 6: player 1 has 3 + 7 % 4 = 6 on the first hole and 3 + 12 % 4 = 3 on the second.
static TestRound MakeField(int players, int holes)
{
    TestRound round;
    round.Format = 3;
    round.SideFormat = 13;
    round.SideParams = {{"SKINS-1", "1"}, {"SKINS-2", "1"}};
    for (int id = 1; id <= players; ++id) {
        std::string scores;
        for (int hole = 0; hole < holes; ++hole)
            scores += std::to_string(3 + (id * 7 + hole * 5) % 4) + " ";
        round.Players.push_back({.Id = id, .Handicap = id % 30 + 0.5, .Scores = scores, .Group = 1 + (id - 1) / 4});
    }
    return round;
}

// The value goes first, as it may point to memory of its own, and next is read before its node is
// freed.
template<typename Node, typename Fn>
static void GiveBack(Node* node, Fn&& giveBackRest)
{
    while (node) {
        giveBackRest(node->value);
        Node* const next = node->next;
        ge_plugin_free_c_allocated_memory(node);
        node = next;
    }
}

// Frees from the inside out: holes and texts before their player's node, and the board last, since
// the pointers to the rest are in it.
static void ReadBoard(int primary)
{
    LeaderboardStruct* const board = ge_plugin_get_leaderboard(primary);
    GiveBack(board->players, [](ScorecardStruct const& card) {
        GiveBack(card.holes, [](ScorecardHoleStruct const&) {});
        for (char const* const text : {card.position, card.score, card.activeToPar, card.totalToPar, card.thru})
            ge_plugin_free_c_allocated_memory(text);
    });
    ge_plugin_free_leaderboard_struct(board->lbStruct);
    ge_plugin_free_c_allocated_memory(board);
}

static long GetMemoryInKilobytes()
{
    std::ifstream status("/proc/self/status");
    std::string line;
    while (std::getline(status, line) && !line.starts_with("VmRSS:")) {}
    return std::atol(line.c_str() + 6);
}

// Arguments are the task, the turns, the players and the holes. A task other than "parse" or
// "first" loads without dropping the engine.
int main(int, char** arguments)
{
    std::string const task = arguments[1];
    int const turns = std::atoi(arguments[2]);
    TestRound round = MakeField(std::atoi(arguments[3]), std::atoi(arguments[4]));
    // Two texts take turns, so that a load doesn't repeat the one before. They differ in the first
    // player's first score, 6 against 9.
    std::string texts[2]{round.ToText(), {}};
    if (!round.Players[0].Scores.empty())
        round.Players[0].Scores[0] = '9';
    texts[1] = round.ToText();
    long memory = 0;
    for (int turn = 0; turn < turns; ++turn) {
        // Memory is first read after a tenth of the turns, at turn 10 of 100, so that what the
        // warm-up takes doesn't count as growth.
        if (turn == turns / 10)
            memory = GetMemoryInKilobytes();
        std::string const& text = texts[turn % 2];
        if (task == "parse") {
            pugi::xml_document document;
            document.load_buffer(text.data(), text.size());
        } else {
            if (task == "first")
                ge_plugin_drop_game_engine();
            ge_plugin_configure_default();
            ge_plugin_load_game_data(text.c_str(), TestRoundId, 1);
            ReadBoard(1);
            ReadBoard(0);
        }
    }
    std::printf("%ld\n", GetMemoryInKilobytes() - memory);
}
