/*
 * Makes the popup from its template and checks that a tap on its button raises the number shown.
 */
#include "StrokesPopup.h"

#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE_FIXTURE(Stage::StageTest, "Each tap adds a stroke")
{
    auto const popup = Stage::Templates::Instantiate<Play::StrokesPopup>("UI/Play/StrokesPopup", Root);
    popup->Setup(4);
    Tap("One more");
    CHECK(Shows("5"));
}
