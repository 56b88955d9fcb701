/*
 * Counts what opening the notifications costs twice in one run, signing in and drawing beforehand
 * so that neither falls into the first count.
 */
#include "ScreenBenchmarks/Instructions.h"

using namespace Lark;
using namespace Lark::Benchmarks;

TEST_CASE_FIXTURE(Testing::AppTest, "Opening the notifications")
{
    SignIn();
    DrawNow(*this);
    auto const open = [this] { OpenAndDraw(*this, "/notifications"); };
    CheckInstructions("The notifications, opened the first time", CountInstructions(open), FirstOpeningGoal);
    PressBack();
    Settle();
    CheckInstructions("The notifications, opened again", CountInstructions(open), LaterOpeningGoal);
}
