/*
 * Opens the page with three rounds and filters them as a golfer would, by tapping texts and icons.
 */
#include "RoundsPage.h"

#include "Lark/Shell/ShellTest.h"

#include <doctest/doctest.h>

using namespace Lark;

TEST_CASE_FIXTURE(Shell::ShellTest, "A page shows rounds by month, of a kind, and since a day")
{
    auto const page = Canvas->OpenResourceToView<Play::RoundsPage>("UI/Play/Rounds");
    // Only the second round names its holes, 9; the other two get 18, so the tab leaves them out.
    page->Setup({{"Old Course Varne", DateTime(2026, 4, 9)}, {"Ternholm Links", DateTime(2026, 4, 2), 9},
        {"Heath at Birkmoor", DateTime(2026, 3, 28)}});
    CHECK(Shows("March 2026"));
    Tap("9 holes");
    CHECK(Shows("Ternholm Links"));
    CHECK_FALSE(Shows("Heath at Birkmoor"));
    Tap("All");

    Tap("icon:tune");
    Wait(0.5f);
    Tap("Any day");
    Wait(0.5f);
    Tap("Choose"); // Where the wheels stand: the day of the first round.
    Wait(0.5f);
    CHECK(Shows("28 March 2026"));
}
