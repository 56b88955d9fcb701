#include <random>
#include <vector>

#include <doctest/doctest.h>

#include "Scoring/Fuzz.h"
#include "Scoring/TestRound.h"

using namespace Lark::Scoring;

TEST_CASE("The engine survives random rounds and damaged documents")
{
    std::mt19937 random(20);
    auto const pick = [&](size_t count) { return size_t(random() % count); };
    for (int turn = 0; turn < 300; ++turn) {
        std::vector<uint8_t> choices(400);
        for (uint8_t& choice : choices)
            choice = uint8_t(random());
        LLVMFuzzerTestOneInput(choices.data(), choices.size());
    }

    TestRound round;
    round.Format = 24;
    round.Players = { { .Id = 1, .Scores = "4 5 3" }, { .Id = 2, .Scores = "4 4" }, { .Id = 3, .Scores = "5" } };
    round.Teams = { { .Id = 100, .Players = { 1, 2 } }, { .Id = 101, .Players = { 3 } } };
    round.EarlierRounds = { { 1, 1, "E" } };
    std::string const good = " " + round.ToText();
    for (int turn = 0; turn < 300; ++turn) {
        std::string text = good;
        for (size_t damage = pick(4) + 1; damage > 0; --damage) {
            size_t const at = 1 + pick(text.size() - 1);
            if (pick(2))
                text[at] = "0123456789-<>\"& x"[pick(17)];
            else
                text.erase(at, pick(40));
        }
        LLVMFuzzerTestOneInput(reinterpret_cast<uint8_t const*>(text.data()), text.size());
    }
}
