#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "Lark/AppTest.h"

// What screens cost in the whole application. A benchmark is a test case with any fixture of tests/Lark; run them with
// tools/benchmark-screens.
namespace Lark::Benchmarks {

// What the work costs the UI thread, without the server's part. The machine's load doesn't change it.
int64_t CountInstructions(std::function<void()> const& work);

// Frames that end with the triangles: the GPU's work isn't measured.
void DrawFrames(Testing::AppTest& app, int count = 1);

// Print the figure, and fail the benchmark when it is above its goal.
void CheckInstructions(std::string_view what, int64_t instructions, int64_t goal);
void CheckRatio(std::string_view what, int64_t large, int64_t small, double goal);

}
