/*
 * Starts a routine at each press and lets any number of them run side by side, each logging under
 * its own number until the secondary press.
 */
#include "Lark/TestScenes/Screens/CoroutineTest.h"

#include "Core/CollectionExtensions.h"
#include "Core/MemberTable.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::TestScenes {

void CoroutineTest::OnUpdate()
{
    // The number, from 0 to 999,999,999, only tells the routines apart in the log.
    if (GetScene().GetInput().WasPressed())
        StartRoutine(
            Run(std::uniform_int_distribution<int64_t>(0, 999'999'999)(CollectionExtensions::RandomNumbers())));
}

Stage::Routine CoroutineTest::Run(int64_t id)
{
    Log("Start routine, " + std::to_string(id));
    while (!GetScene().GetInput().WasSecondaryPressed()) {
        Log("Running routine, " + std::to_string(id));
        // Gives the frame back. Without it the loop would keep testing the same frame's input.
        co_await Stage::NextFrame();
    }
    Log("Stop routine: " + std::to_string(id));
}

MemberTable const& CoroutineTest::Members()
{
    static auto const table = MemberTable::Of<CoroutineTest, TestBase>({});
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<CoroutineTest>("CoroutineTest");

}
