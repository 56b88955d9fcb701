/*
 * Plays seeded random rounds through the scoring library and works out the expected results a
 * second time with small functions of its own. Each test draws a round from RandomGolf and loads
 * it; the library's answers speak of the game loaded last, so Load has to come before GetBoard and
 * the ge_plugin calls. The strokes are read back from the score text that the library gets, and
 * GetPlayingHandicap, GetStrokesReceived and GetNet turn them into net scores. CheckPositions
 * holds the order of a board against totals kept in the order of the player ids.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <sstream>

#include "Scoring/Answer.h"
#include "Scoring/TestRound.h"

// Random rounds, checked against what the rules of golf alone say. Nothing here knows how the engine works.
using namespace Lark::Scoring;

namespace {

constexpr int RoundsPerFormat = 150;

// The same seed gives the same rounds on each run, so a failure can be repeated. An added or
// dropped draw changes the rounds that come after it.
struct RandomGolf {
    std::mt19937 Numbers;

    explicit RandomGolf(unsigned seed) : Numbers(seed) {}

    int Between(int lowest, int highest) { return std::uniform_int_distribution<int>(lowest, highest)(Numbers); }

    // Strokes for the first holes, as the test round wants them.
    std::string Scores(int holes, bool withPickUps)
    {
        std::string scores;
        for (int i = 0; i < holes; ++i) {
            int const strokes = std::max(1, TestPars[i] + Between(-1, 3));
            scores += withPickUps && Between(0, 11) == 0 ? "x " : std::to_string(strokes) + " ";
        }
        return scores;
    }

    TestRound Round(int format, int players, int holes, bool withPickUps)
    {
        TestRound round;
        round.Format = format;
        // Drawn in tenths and divided, so that each value has one decimal: ratings from 68.0 to
        // 75.0, and handicaps below from -4.0, a plus player, to 54.0.
        round.Teeboxes = {{.Id = 1, .RatingMen = Between(680, 750) / 10.0, .SlopeMen = Between(80, 150)}};
        for (int i = 0; i < players; ++i) {
            double const handicap = Between(-40, 540) / 10.0;
            // Ids run from 1 without gaps; CheckPositions relies on this to find a result at index
            // id - 1.
            round.Players.push_back({.Id = i + 1, .Handicap = handicap, .Scores = Scores(holes, withPickUps)});
        }
        return round;
    }
};

// Strokes on each played hole; 0 for a ball picked up.
std::vector<int> GetStrokes(TestRound::Player const& player)
{
    std::vector<int> strokes;
    std::istringstream words(player.Scores);
    for (std::string word; words >> word;)
        strokes.push_back(word == "x" ? 0 : std::stoi(word));
    return strokes;
}

// Index x slope / 113 + (rating - par), a half going up: in whole numbers, so that no decimal gets lost.
int GetPlayingHandicap(TestRound const& round, TestRound::Player const& player)
{
    auto const& tee = round.Teeboxes[0];
    // The sum is the unrounded playing handicap times 1130. Doubling it and adding 1130 before the
    // division by 2260 adds the half that floor needs. With slope 113 and rating 72.0 an index of
    // 0.5 gives 565 and then 2260 / 2260 = 1, while -0.5 gives 0 / 2260 = 0.
    long const sum = std::lround(player.Handicap * 10) * tee.SlopeMen + (std::lround(tee.RatingMen * 10) - 720) * 113;
    return int(std::floor((2.0 * double(sum) + 1130) / 2260));
}

// Strokes received on a hole by somebody who gets so many on eighteen. Plus players give them from the easiest hole.
int GetStrokesReceived(int playingHandicap, int strokeIndex)
{
    if (playingHandicap >= 0)
        return playingHandicap / 18 + (strokeIndex <= playingHandicap % 18 ? 1 : 0);
    // Turned positive first, because / and % round towards zero. A playing handicap of -3 gives a
    // stroke back on index 16, 17 and 18, where 19 - index is 3, 2 and 1.
    int const given = -playingHandicap;
    return -(given / 18 + (19 - strokeIndex <= given % 18 ? 1 : 0));
}

// Takes the hole as an index from 0, whereas the ge_plugin calls count from 1. A ball picked up
// has to be sorted out before, as its 0 would pass for a very low score.
int GetNet(TestRound const& round, TestRound::Player const& player, int hole, int strokes)
{
    return strokes - GetStrokesReceived(GetPlayingHandicap(round, player), TestStrokeIndexes[hole]);
}

// Whoever has a better result stands further up, and the same position means the same result.
void CheckPositions(BoardAnswer const& board, std::vector<int> const& results)
{
    // Lower is better here, so a game of points has to pass them negated. Comparing neighbours is
    // enough, since order and equality carry on along the board; with one card or none there is
    // nothing to compare.
    for (std::size_t i = 1; i < board.Cards.size(); ++i) {
        int const above = results[std::size_t(board.Cards[i - 1].playerId) - 1];
        int const below = results[std::size_t(board.Cards[i].playerId) - 1];
        CHECK(above <= below);
        CHECK((board.Cards[i - 1].Position == board.Cards[i].Position) == (above == below));
    }
}

}

TEST_CASE("Stroke play: net is gross less the strokes received, and these add up to the playing handicap")
{
    RandomGolf golf(1);
    for (int number = 0; number < RoundsPerFormat; ++number) {
        CAPTURE(number);
        TestRound const round = golf.Round(2, golf.Between(1, 6), 18, false);
        round.Load();
        BoardAnswer const board = GetBoard();
        std::vector<int> totals;
        for (auto const& player : round.Players) {
            CAPTURE(player.Id);
            CardAnswer const& card = board.GetCard(player.Id);
            auto const strokes = GetStrokes(player);
            int received = 0;
            int net = 0;
            REQUIRE(card.Holes.size() == 18);
            for (int hole = 0; hole < 18; ++hole) {
                int const advance = ge_plugin_get_advance_for_hole(player.Id, hole + 1);
                CHECK(card.Holes[std::size_t(hole)].score == strokes[std::size_t(hole)]);
                CHECK(card.Holes[std::size_t(hole)].netScore == strokes[std::size_t(hole)] - advance);
                CHECK(
                    card.Holes[std::size_t(hole)].netScore == GetNet(round, player, hole, strokes[std::size_t(hole)]));
                received += advance;
                net += strokes[std::size_t(hole)] - advance;
            }
            CHECK(received == GetPlayingHandicap(round, player));
            CHECK(card.outNetScore + card.inNetScore == net);
            CHECK(ge_plugin_get_topar(player.Id) == net - 72);
            totals.push_back(net);
        }
        CheckPositions(board, totals);
    }
}

TEST_CASE("Stableford: two points for a net par, one more for each stroke less, never below none")
{
    RandomGolf golf(2);
    for (int number = 0; number < RoundsPerFormat; ++number) {
        CAPTURE(number);
        TestRound const round = golf.Round(3, golf.Between(1, 6), 18, true);
        round.Load();
        BoardAnswer const board = GetBoard();
        std::vector<int> missing;
        for (auto const& player : round.Players) {
            CAPTURE(player.Id);
            auto const strokes = GetStrokes(player);
            int points = 0;
            for (int hole = 0; hole < 18; ++hole) {
                // A ball picked up is stored as 0 and must not reach the formula, which would give
                // 2 + 4 - 0 = 6 points on a par 4 without a stroke received.
                if (strokes[std::size_t(hole)] > 0)
                    points += std::max(0, 2 + TestPars[hole] - GetNet(round, player, hole, strokes[std::size_t(hole)]));
            }
            CHECK(board.GetCard(player.Id).Score == std::to_string(points));
            missing.push_back(-points);
        }
        CheckPositions(board, missing);
    }
}

TEST_CASE("Skins: those won and those carried over are the holes played")
{
    RandomGolf golf(3);
    for (int number = 0; number < RoundsPerFormat; ++number) {
        CAPTURE(number);
        int const holes = golf.Between(1, 17);
        TestRound round = golf.Round(13, golf.Between(2, 4), holes, false);
        round.Params = {{"SKINS-1", "1"}, {"SKINS-2", "1"}};
        round.Load();
        int won = 0;
        for (auto const& player : round.Players)
            won += ge_plugin_get_skins_won_for_player(player.Id);
        // The answer is one more than the skins carried over. With five holes played and three of
        // them won it has to be 3, which leaves two carried.
        int const carried = ge_plugin_get_skins_carry_over(1) - 1;
        CHECK(won + carried == holes);
    }
}

TEST_CASE("Matches: what one side wins the other loses, and the match is over when nobody can catch up")
{
    RandomGolf golf(4);
    for (int number = 0; number < RoundsPerFormat; ++number) {
        CAPTURE(number);
        TestRound round = golf.Round(23, 2, golf.Between(1, 18), false);
        round.Params["MATCHPLAY_HANDICAPS_INDIVIDUAL"] = "1";
        round.Teams = {{.Id = 100, .Players = {1, 2}}};
        auto const left = GetStrokes(round.Players[0]);
        auto const right = GetStrokes(round.Players[1]);
        int const leftHandicap = GetPlayingHandicap(round, round.Players[0]);
        int const rightHandicap = GetPlayingHandicap(round, round.Players[1]);
        // The lower player gets nothing and the other the difference: 5 and 21 become 0 and 16.
        // Neither is negative, even between plus players.
        int const lowest = std::min(leftHandicap, rightHandicap);

        round.Load();
        BoardAnswer const board = GetBoard();
        REQUIRE(board.Matches.size() == 1);
        MatchAnswer const& match = board.Matches[0];

        int lead = 0; // Holes that the left side is up.
        int played = 0;
        // Stops after the hole that decides the match, as later ones have no say in it. Two up
        // with two to play goes on, since 2 <= 2; three up with two to play stops.
        while (played < int(left.size()) && std::abs(lead) <= 18 - played) {
            int const strokeIndex = TestStrokeIndexes[played];
            int const leftNet = left[std::size_t(played)] - GetStrokesReceived(leftHandicap - lowest, strokeIndex);
            int const rightNet = right[std::size_t(played)] - GetStrokesReceived(rightHandicap - lowest, strokeIndex);
            int const winner = leftNet < rightNet ? GE_WINNER_LEFT
                : leftNet > rightNet              ? GE_WINNER_RIGHT
                                                  : GE_WINNER_TIED;
            CHECK(match.Holes[std::size_t(played)].holeWinner == winner);
            lead += winner == GE_WINNER_LEFT ? 1 : winner == GE_WINNER_RIGHT ? -1 : 0;
            ++played;
        }
        int const left18 = 18 - played;
        bool const isEnded = left18 == 0 || std::abs(lead) > left18;
        CHECK(match.ended == isEnded);
        CHECK(match.winner == (lead > 0 ? GE_WINNER_LEFT : lead < 0 ? GE_WINNER_RIGHT : GE_WINNER_TIED));
        std::string const up = std::to_string(std::abs(lead));
        // The text gives the size of the lead but not whose it is; winner says that. A match won
        // on the last hole has none left and so reads "1 up".
        CHECK(match.Score
            == (lead == 0                   ? "AS"
                    : isEnded && left18 > 0 ? up + "&" + std::to_string(left18)
                                            : up + " up"));
    }
}
