/*
 * Feeds 600 random inputs of 500 bytes to the fuzzer's entry point; the fixed seed makes them the
 * same in every run.
 */
#include <random>
#include <vector>

#include <doctest/doctest.h>

#include "Scoring/Fuzz.h"

TEST_CASE("The engine survives random rounds and damaged documents")
{
    std::mt19937 random(20);
    for (int turn = 0; turn < 600; ++turn) {
        std::vector<uint8_t> choices(500);
        for (uint8_t& choice : choices)
            choice = uint8_t(random());
        LLVMFuzzerTestOneInput(choices.data(), choices.size());
    }
}
