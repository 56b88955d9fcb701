#include "ScreenBenchmarks/Instructions.h"

using namespace Lark;
using namespace Lark::Benchmarks;

TEST_CASE_FIXTURE(Testing::AppTest, "Opening the notifications")
{
    SignIn();
    DrawFrames(*this);
    auto const open = [this] {
        Open("/notifications");
        DrawFrames(*this, 3);
    };
    CheckInstructions("The notifications, opened the first time", CountInstructions(open), 50'000'000);
    PressBack();
    Settle();
    CheckInstructions("The notifications, opened again", CountInstructions(open), 15'000'000);
}
