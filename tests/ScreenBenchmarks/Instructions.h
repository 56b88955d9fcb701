#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "Lark/AppTest.h"

// What screens cost in the whole application. A benchmark is a test case with any fixture of tests/Lark; run them with
// tools/benchmark-screens.
namespace Lark::Benchmarks {

// What the work costs the UI thread, without the server's part. The machine's load doesn't change it.
int64_t CountInstructions(std::function<void()> const& work);

// Callgrind translates the program anew before and after each count. Hundreds of counts are quicker while one of these
// lives, though the work between them is slower.
struct Instrumentation {
    Instrumentation();
    ~Instrumentation();
};

// Frames that end with the triangles: the GPU's work isn't measured.
void DrawFrames(Testing::AppTest& app, int count = 1);
void DrawNow(Testing::AppTest& app); // One such frame, whether or not anything has changed.

// Opening is all that the UI thread does from the request until the screen is at rest: closing the former screen, reading
// the answers, and whatever is put off to later frames. Triangles are made for the first four frames and for the last;
// those of an animation between them fall under the goal for a frame.
void OpenAndDraw(Testing::AppTest& app, std::string const& route);
inline constexpr int64_t FirstOpeningGoal = 50'000'000;
inline constexpr int64_t LaterOpeningGoal = 15'000'000;

int64_t HeapBytes(); // In use by the whole process, with the server.

// Print the figure, and fail the benchmark when it is above its goal.
void CheckInstructions(std::string_view what, int64_t instructions, int64_t goal);
void CheckRatio(std::string_view what, int64_t large, int64_t small, double goal);

}
