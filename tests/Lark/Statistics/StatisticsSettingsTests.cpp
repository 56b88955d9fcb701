/*
 * Checks the switches that decide which statistics are collected, both on their settings page and
 * in the popup. The switches depend on each other, so turning one can turn others. The page saves
 * when it is left, the popup when Save is tapped. Whether something was saved is seen by reading
 * the user again, by opening the popup anew or by the next hole that is played.
 */
#include "Lark/Play/KeyboardTest.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/StatsSettingsPopup.h"
#include "Stage/Controls/Control.h"
#include "Stage/Text/Label.h"

using namespace Lark;

namespace {

constexpr char Route[] = "/settings/roundid/statistic";

struct StatisticsSettingsTest : Play::KeyboardTest {
    void Flip(std::string const& row) { TapNode(row + "/Switch"); }
    bool IsOn(std::string const& row) { return FindNode(row + "/Switch")->GetComponent<Stage::Toggle>()->IsOn(); }
};

}

TEST_CASE_FIXTURE(StatisticsSettingsTest, "The switches for statistics follow each other")
{
    Open(Route);
    Flip("Advanced");
    CHECK(IsOn("Collect"));
    // Advanced has turned its three parts on. It stays on while one is left, and goes off with the
    // last.
    Flip("Penalties");
    Flip("PuttLength");
    CHECK(IsOn("Advanced"));
    Flip("GreenMiss");
    CHECK_FALSE(IsOn("Advanced"));
    CHECK(Gone("Missed greens"));

    Flip("Advanced");
    // Turning Collect off takes Advanced with it, and turning it on again doesn't bring Advanced
    // back.
    Flip("Collect");
    Flip("Collect");
    CHECK_FALSE(IsOn("Advanced"));

    // The test doesn't know how this switch starts, so it is turned off only if needed.
    if (IsOn("OthersBasic"))
        Flip("OthersBasic");
    CHECK_FALSE(IsOn("OthersAdvanced"));
    Flip("OthersAdvanced");
    CHECK(IsOn("OthersBasic"));
}

TEST_CASE_FIXTURE(StatisticsSettingsTest, "The explanation of statistics names each page in a box that fits the name")
{
    Open(Route);
    TapNode("Collect/Info");
    Settle();
    auto const name = FindNode("PageName/Label")->GetComponent<Stage::Label>();
    CHECK(name->Text() == "Tee shot");
    auto const picture = FindNode("Window")->FindDeep("Pages")->WorldRect().Center();
    // Drags across the middle of the pages, wherever the window has placed them.
    Drag({picture.X + 300, picture.Y}, {picture.X - 300, picture.Y});
    Settle();
    CHECK(name->Text() == "Putts");
    // The second name differs in length from the first, so the box has to be measured again.
    CHECK(FindNode("PageName")->Width() == doctest::Approx(name->PreferredWidth()));

    Tap("Close");
    TapNode("OthersBasic/Info");
    Settle();
    CHECK_FALSE(FindNode("PageName"));
    CHECK(Shows("icon:group")); // Its only page, although the pager stood on the second.
}

TEST_CASE_FIXTURE(StatisticsSettingsTest, "Leaving the statistics settings saves them, and the next hole follows them")
{
    Start(Game::GameFormat::StrokePlayIndividual, 1);
    Open(Route);
    Flip("Collect");
    // The user that arrives here still has the old settings, and must not turn back the switch
    // that isn't saved yet.
    RefreshUser(); // As when the golfer comes back from another application.
    PressBack();
    Settle();
    CHECK(OpenRoute() != Route);
    // Reads the user from the server, so that a change kept only in memory wouldn't pass.
    RefreshUser();

    OpenHole(1);
    Press(4);
    Tap("Done");
    // Nobody has tapped the putts; the two are the keyboard's suggestion, stored because they are
    // now collected.
    CHECK(OnServer(Me, 1).Putts == 2);
}

TEST_CASE_FIXTURE(
    StatisticsSettingsTest, "A look at the statistics settings changes none, also while nothing is collected")
{
    // The switches themselves don't produce this pair, as Advanced turns Collect on. Merely
    // opening the page must not bring it into line and save it.
    Collect(/*basic=*/false, /*advanced=*/true);
    Open(Route);
    PressBack();
    Settle();
    CHECK(Shell::SignedInUser()->CollectPenaltyStats);
}

TEST_CASE_FIXTURE(StatisticsSettingsTest, "Statistics settings that are discarded or refused aren't shown as saved")
{
    int closings = 0;
    Statistics::StatsSettingsPopup::Open([&] { ++closings; });
    Flip("Collect");
    CHECK(Sees("Missed greens"));
    // The test runs from its start once for each subcase, with its own count of closings.
    SUBCASE("discarded") { Tap("Close"); }
    SUBCASE("refused")
    {
        Server.Fail("PATCH *", {.Status = 400});
        Tap("Save");
        Tap("OK");
    }
    Settle();
    CHECK(closings == 1);
    // The popup is built again from the stored settings, where the change must not be found.
    Statistics::StatsSettingsPopup::Open();
    Settle();
    CHECK_FALSE(IsOn("Collect"));
}
