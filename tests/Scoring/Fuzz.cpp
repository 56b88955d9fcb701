/*
 * Turns arbitrary bytes into a round or a document, loads it and asks the engine about boards,
 * payments, status and handicaps. Choices hands out the bytes one by one, MakeRound draws a round
 * from them, and Damage draws its changes from what is left. The engine's nodes and texts are
 * given back on the way, so that a sanitizer can notice leaks and double releases. Where an answer
 * breaks a rule that callers rely on, abort ends the program.
 */
#include "Scoring/Fuzz.h"

#include <algorithm>
#include <cstdlib>

#include "Scoring/TestRound.h"
#include "Scoring/ge.h"

using namespace Lark::Scoring;

namespace {

class Choices {
public:
    Choices(uint8_t const* data, size_t size) : _data(data), _end(data + size) {}

    // One byte gives a number from 0 to count - 1, so count has to be at least 1, and beyond 256
    // the upper numbers can't come up. Once the bytes have run out the answer is 0, which lets a
    // short input make a complete round.
    int Next(int count) { return _data < _end ? *_data++ % count : 0; }

private:
    uint8_t const* _data;
    uint8_t const* _end;
};

std::string MakeScores(Choices& choices)
{
    std::string scores;
    for (int hole = choices.Next(19); hole > 0; --hole) {
        int const choice = choices.Next(16);
        // 0 and 1 give the two marks, 2 gives "2e", 3 gives "2" and 15 gives "8".
        scores += choice == 0 ? ". " : choice == 1 ? "x " : std::to_string(choice / 2 + 1) + (choice == 2 ? "e " : " ");
    }
    return scores;
}

std::map<std::string, std::string> MakeParams(Choices& choices)
{
    std::map<std::string, std::string> params;
    for (char const* const name : {"HCP", "SLOPEHCP", "HCP_PERCENTAGE", "TIEBREAK", "show_tied_positions",
             "use_lowest_slope", "rudevLivesFor9", "rudevLivesFor18", "SKINS-1", "SKINS-2", "STABLEFORDTYPE",
             "use_custom_hcp_percentages", "custom_hcp_percentages", "MATCHPLAY_HANDICAPS_INDIVIDUAL", "NUMTOSELECT"}) {
        // 0 leaves the parameter out, which is another case than a value of "0"; 1 to 6 become "0"
        // to "5".
        if (int const value = choices.Next(7))
            params[name] = std::to_string(value - 1);
    }
    return params;
}

TestRound MakeRound(Choices& choices)
{
    TestRound round;
    round.Format = choices.Next(30);
    round.SideFormat = choices.Next(30);
    round.Params = MakeParams(choices);
    round.SideParams = MakeParams(choices);
    char const* const rules[]{"WHS", "US", "EU", "WHS_PHCP"};
    round.SlopeRule = rules[choices.Next(4)];
    round.Holes = 1 + choices.Next(3);
    round.HiddenFinalHoles = choices.Next(20);
    round.ActiveGroup = choices.Next(4);
    round.StartHoles = {{1, choices.Next(20)}, {2, choices.Next(20)}};
    round.Teeboxes = {{1, 60.0 + choices.Next(200) / 10.0, 55 + choices.Next(100), 35.2, 0}};
    int const players = choices.Next(10);
    // Handicaps go from -10 to 53.5 in steps of a half.
    for (int id = 1; id <= players; ++id) {
        round.Players.push_back({.Id = id,
            .Handicap = choices.Next(128) / 2.0 - 10,
            .Scores = MakeScores(choices),
            .Gender = choices.Next(2) ? "male" : "female",
            .Status = choices.Next(8) ? "" : "out",
            .Group = 1 + choices.Next(3)});
    }
    for (int team = choices.Next(5); team > 0; --team) {
        // Ids of 1 to 4 may collide with those of players. Members are drawn from 1 to 10 though
        // there are at most nine players, so a team may name somebody twice or somebody unknown.
        round.Teams.push_back({.Id = choices.Next(2) ? team : 100 + team, .Scores = MakeScores(choices)});
        for (int member = choices.Next(6); member > 0; --member)
            round.Teams.back().Players.push_back(1 + choices.Next(10));
    }
    if (choices.Next(4) == 0)
        round.MatchEnd = {{1 + choices.Next(4), choices.Next(2)}, {101, 18}};
    if (choices.Next(4) == 0)
        round.EarlierRounds = {{1, 1, "+3"}, {2, 1, "-"}, {101, 1, "E"}};
    return round;
}

// Breaks a document in a few places, so that most of it still is what the engine expects.
std::string Damage(std::string text, Choices& choices)
{
    for (int places = 1 + choices.Next(4); places > 0; --places) {
        // One byte reaches just 256 places, so two are combined. The remainder needs a text that
        // isn't empty: at most four times a hundred characters are removed, which a document of
        // more than 400 survives.
        size_t const at = size_t(choices.Next(256) * 256 + choices.Next(256)) % text.size();
        if (choices.Next(2))
            text[at] = "0123456789-<>\"& x"[choices.Next(17)];
        else
            text.erase(at, size_t(1 + choices.Next(100)));
    }
    return text;
}

template<typename Node, typename Fn>
void TakeAll(Node* node, Fn&& take)
{
    while (node) {
        take(node->value);
        Node* const next = node->next;
        ge_plugin_free_c_allocated_memory(node);
        node = next;
    }
}

void Free(std::initializer_list<char const*> texts)
{
    for (char const* const text : texts)
        ge_plugin_free_c_allocated_memory(text);
}

void AskForBoard(int primary)
{
    LeaderboardStruct* const board = ge_plugin_get_leaderboard(primary);
    if (!board)
        return;
    TakeAll(board->players, [&](ScorecardStruct const& card) {
        size_t holes = 0;
        // The holes are counted while they go back, since the list can't be walked again
        // afterwards.
        TakeAll(card.holes, [&](ScorecardHoleStruct const&) { ++holes; });
        if (holes != 9 && holes != 18)
            std::abort(); // The application has no room for others.
        Free({card.position, card.score, card.activeToPar, card.totalToPar, card.thru});
        ge_plugin_get_topar(card.playerId);
        ge_plugin_get_skins_won_for_player(card.playerId);
        ge_plugin_get_playing_hcp_for_player(card.playerId, card.hcp, card.teeboxId, primary);
        ge_plugin_get_playing_hcp_for_player(card.playerId, 0, 0, primary);
        // Goes beyond both ends of the 18 holes, where an unchecked index would leave its array.
        for (int hole = -1; hole <= 20; ++hole) {
            ge_plugin_get_advance_for_hole(card.playerId, hole);
            ge_plugin_get_duplicate_multiplier(card.playerId, hole);
            Free({ge_plugin_get_result(card.playerId, hole, primary)});
        }
    });
    TakeAll(board->matchUps, [](LeaderboardMatchPlayStruct const& match) {
        TakeAll(match.scorecard.holes, [](MatchplayHoleStruct const& hole) { Free({hole.standing}); });
        Free({match.thru, match.winnerScore});
        if (match.winner < GE_WINNER_LEFT || match.winner > GE_WINNER_RIGHT)
            std::abort();
    });
    // The inner struct goes first, because its pointer is read from the board.
    ge_plugin_free_leaderboard_struct(board->lbStruct);
    ge_plugin_free_c_allocated_memory(board);
}

}

int LLVMFuzzerTestOneInput(uint8_t const* data, size_t size)
{
    if (size < 2)
        return 0;
    ge_plugin_configure_default();
    if (data[0] % 4 == 0) {
        // The copy gets the closing zero that the bytes lack; a zero among them ends the document
        // early.
        std::string const text(reinterpret_cast<char const*>(data) + 1, size - 1);
        ge_plugin_load_game_data(text.c_str(), TestRoundId, 1);
    } else {
        Choices choices(data + 1, size - 1);
        TestRound const round = MakeRound(choices);
        std::string const text = round.ToText();
        // 1 damages the document, while 2 and 3 leave it whole, and then the engine must accept
        // it. If the round has used up the bytes, Damage draws zeros and removes just the first
        // character.
        if (data[0] % 4 == 1)
            ge_plugin_load_game_data(Damage(text, choices).c_str(), TestRoundId, round.ActiveGroup);
        else if (!ge_plugin_load_game_data(text.c_str(), TestRoundId, round.ActiveGroup))
            std::abort(); // Nothing is wrong with it.
    }

    // This is also reached after a load that failed: the engine has to answer then, too.
    AskForBoard(1);
    AskForBoard(0);
    if (ExtraGameLeaderboardStruct* const payments = ge_plugin_get_extra_game_leaderboard()) {
        TakeAll(payments->primary, [](ExtraGamePlayerStruct const& player) { Free({player.position}); });
        TakeAll(payments->side, [](ExtraGamePlayerStruct const& player) { Free({player.position}); });
        ge_plugin_free_c_allocated_memory(payments);
    }
    InternalPluginStatusStruct* const status = ge_plugin_get_status();
    Free({status->version, status->error});
    ge_plugin_free_c_allocated_memory(status);
    ge_plugin_get_skins_carry_over(1);

    // The numbers of a playing handicap come from callers, who may be wrong.
    if (size >= 9) {
        double values[1];
        // Eight bytes of input can form any double, infinity and NaN included. They come after the
        // first byte, hence the size of 9.
        std::copy_n(data + 1, sizeof(values), reinterpret_cast<uint8_t*>(values));
        int const whole = int(data[1] << 24 | data[2] << 16 | data[3]);
        ge_plugin_get_playing_hcp(whole, data[4] % 6, values[0], values[0], values[0], whole);
        ge_plugin_get_playing_hcp_for_player(whole, float(values[0]), whole, 1);
        ge_plugin_get_playing_hcp(72, data[4] % 6, 70, values[0], values[0], whole);
    }
    return 0;
}
