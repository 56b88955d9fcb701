/*
 * Loads the theme and checks the templates by name, reporting each error as a failure of its own
 * without stopping at the first.
 */
#include "Stage/StageTest.h"

#include "Stage/Templates/Template.h"
#include "Stage/Templates/Theme.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "Every template and the theme load without a fault")
{
    for (auto const& error : Theme::Load())
        FAIL_CHECK(error);
    for (auto const& name : Templates::Names()) {
        for (auto const& error : Templates::Check(name))
            FAIL_CHECK(error);
    }
}
