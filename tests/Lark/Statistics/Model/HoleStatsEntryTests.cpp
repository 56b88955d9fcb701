/*
 * Checks how the counts of one hole are kept in agreement with its strokes, its par and each
 * other. An entry is built from a score, a par and the choice of what is collected; it suggests or
 * corrects counts at once, takes presses, and gives the result back through ToScore. Much of what
 * is checked is that correction, as the strokes can change after the counts were entered.
 */
#include "Lark/Statistics/Model/HoleStatsEntry.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Statistics;
using enum StatCount;

namespace {

// With everything asked for, the entry offers all counts; the tests that pass {} instead look at a
// golfer who is asked for nothing.
constexpr CollectedStats Everything{.PuttLength = true, .GreenMiss = true, .Penalties = true};

Game::HoleScore Score(int strokes)
{
    Game::HoleScore score;
    score.Strokes = strokes;
    return score;
}

// Twenty presses are more than the limits in these tests, so the count that comes back is the
// limit, and the entry stays there. Presses beyond it must do no harm.
int IncreaseToLimit(HoleStatsEntry& entry, StatCount kind)
{
    for (int press = 0; press < 20; ++press)
        entry.Increase(kind);
    return entry.Count(kind);
}

}

TEST_CASE("The putts that are suggested follow from the score and the hole's own penalties")
{
    struct Case {
        int Par, Strokes, Penalties, Putts;
    };
    // A penalty count of -1 means not entered. In the last row three strokes less two penalties
    // leave one, so one putt is suggested although the hole was played in par.
    for (auto const test : {Case{4, 5, -1, 2}, {4, 4, 0, 2}, {4, 3, 0, 1}, {3, 1, 0, 1}, {3, 3, 2, 1}}) {
        auto score = Score(test.Strokes);
        score.Penalties = test.Penalties;
        CAPTURE(test.Strokes);
        CHECK(HoleStatsEntry(score, test.Par, Everything).Count(Putts) == test.Putts);
    }
}

TEST_CASE("The counts of a hole never need more strokes than were played")
{
    HoleStatsEntry entry(Score(5), 4, Everything);
    // Five strokes hold the two suggested putts, two penalties and one stroke that was really
    // played.
    CHECK(IncreaseToLimit(entry, Penalties) == 2);
    entry.Decrease(Penalties);
    // Two putts, one penalty and two chips fill the five strokes, so no further penalty fits.
    CHECK(IncreaseToLimit(entry, Chips) == 2);
    CHECK_FALSE(entry.CanIncrease(Penalties));

    auto corrected = entry.ToScore();
    // With three strokes the two putts and the penalty still fit, and both chips have to go.
    corrected.Strokes = 3;
    entry = HoleStatsEntry(corrected, 4, Everything);
    CHECK(entry.Count(Chips) == 0);
    CHECK(entry.Count(Putts) == 2);
    CHECK(entry.Count(Penalties) == 1);
}

TEST_CASE("An up-and-down is worked out again after every change of a count")
{
    HoleStatsEntry entry(Score(5), 4, Everything);
    entry.FirstPuttLength = 3;
    entry.Increase(Chips);
    // One chip and two putts are three strokes, one too many for an up-and-down. Chips and putts
    // together then go to 2, 3 and 2, and the answer follows each time.
    CHECK(entry.ToScore().UpAndDown == false);
    entry.Decrease(Putts);
    CHECK(entry.ToScore().UpAndDown == true);
    entry.Increase(Chips);
    CHECK(entry.ToScore().UpAndDown == false);
    entry.Decrease(Putts);
    CHECK(entry.ToScore().UpAndDown == true);
    // Without a putt there is no first putt, so its length of 3 is cleared.
    CHECK(entry.ToScore().FirstPuttLength == 0);
}

TEST_CASE("Who isn't asked for the short game leaves it as it was, as far as it still fits the score")
{
    auto stored = Score(6);
    stored.Putts = 2;
    stored.Chips = 1;
    stored.Penalties = 1;
    // The two putts stay. At three strokes one more fits, and here the chip is kept before the
    // penalty; at two strokes neither is left.
    for (auto const& [strokes, chips, penalties] : {std::tuple(7, 1, 1), std::tuple(3, 1, 0), std::tuple(2, 0, 0)}) {
        CAPTURE(strokes);
        stored.Strokes = strokes;
        auto const corrected = HoleStatsEntry(stored, 4, {}).ToScore();
        CHECK(corrected.Chips == chips);
        // A count that wasn't entered stays so, and isn't turned into zero.
        CHECK(corrected.Sands == -1);
        CHECK(corrected.Penalties == penalties);
    }
}

TEST_CASE("What can't have happened is dropped from a stored score")
{
    auto stored = Score(4);
    stored.Chips = 1;
    stored.UpAndDown = true;
    stored.InitialStroke = Game::FairwayHitType::Left;
    stored.GreenHit = Game::GreenHitType::Hit;

    auto const onParThree = HoleStatsEntry(stored, 3, {}).ToScore();
    // One chip and the two putts that four strokes suggest are too many for an up-and-down.
    CHECK(onParThree.UpAndDown == false);
    // A par 3 has no fairway to hit or miss from the tee.
    CHECK(onParThree.InitialStroke == Game::FairwayHitType::NotEntered);
    // Four strokes less two putts reach the green in two, one too late on a par 3.
    CHECK(onParThree.GreenHit == Game::GreenHitType::NotEntered);

    stored.GreenHit = Game::GreenHitType::Long;
    // On a par 4 the same two strokes reach the green in time, so the stored miss gives way to a
    // hit.
    CHECK(HoleStatsEntry(stored, 4, {}).ToScore().GreenHit == Game::GreenHitType::Hit);
}
