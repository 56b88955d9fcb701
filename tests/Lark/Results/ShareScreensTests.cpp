/*
 * Drives the screens that share a scorecard's pictures and a game's codes, and checks what reaches
 * the phone's share sheet. The tests open a page by its route, tap or drag as a golfer would, and
 * then read the simulated sheet's list of shown contents. The pictures belong to the current
 * round, so a test has to begin a game before it opens them.
 */
#include "Device/ShareSheet.h"
#include "Lark/GameSession/Screens/Share/ShareEventMenu.h"
#include "Lark/Results/BoardTest.h"
#include "Lark/Results/Screens/Share/ScorecardShareTemplate.h"
#include "Lark/Settings/ABTestManager.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Renderer.h"
#include "Stage/Scene.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
namespace GameFormat = Game::GameFormat;

namespace {

struct ShareTest : Results::BoardTest {
    void OpenPictures(std::string const& suffix = {})
    {
        Open("/round/sharescorecard/" + std::to_string(Round()->Id()) + suffix);
        Settle();
    }

    // A letter for each page: G for a green one, P for a plain one.
    std::string Looks()
    {
        std::string looks;
        for (auto const page : FindNode("Pages")->GetComponentsInChildren<Results::ScorecardShareTemplate>())
            looks += page->GetNode()->FindDeep("Green")->IsSelfActive() ? 'G' : 'P';
        return looks;
    }

    // A reference to the phone's own list, so it grows with each share; a test compares sizes to
    // notice a new one.
    std::vector<Device::ShareContent> const& Shared = Phone<Device::SimulatedShareSheet>().Shown;
};

}

TEST_CASE_FIXTURE(ShareTest, "The experiment decides which picture of the card comes first")
{
    Begin({});
    // The style "green" puts the green page first and "white" the plain one, while a style that is
    // neither leaves a single green page.
    for (auto const& [style, looks] : {std::pair{"green", "GP"}, {"white", "PG"}, {"other", "G"}}) {
        Services::Need<Settings::ABTestManager>().AddOverride("first_scorecard", style);
        OpenPictures();
        CHECK(Looks() == looks);
        OpenBoard();
    }
}

TEST_CASE_FIXTURE(
    ShareTest, "The page in the middle is shared whole, and stays in the middle on the other format's tab")
{
    Begin({.Side = GameFormat::StablefordIndividual});
    OpenPictures();
    auto const renderer = Stage::Renderer::Create({});
    // Shares the page in the middle and returns the last pixel of its picture, which is enough to
    // tell the two looks apart. The count is taken before the click because the picture arrives
    // later: without the wait, back() could still be the previous one.
    auto const shareCorner = [&] {
        auto const count = Shared.size();
        FindNode("Share")->GetComponent<Stage::Button>()->Click();
        REQUIRE(WaitUntil([&] { return Shared.size() > count; }));
        CHECK(Shared.back().Attachments.at(0).FileName == "scorecard.png");
        auto const picture = Stage::Texture::Decode(Shared.back().Attachments.at(0).Bytes, /*isReadable=*/true);
        CHECK(picture->Size() == Stage::Vec2{1080, 1920});
        return picture->Pixels().back();
    };
    constexpr uint32_t Green = 0xff3d6611;
    constexpr uint32_t White = 0xffffffff;

    CHECK(shareCorner() == Green);
    Drag({900, 900}, {200, 900});
    Settle();
    CHECK(shareCorner() == White);
    Tap("Stableford");
    Settle();
    // The other tab has its pages in the same order, and its second one is in the middle without
    // another drag.
    CHECK(Looks() == "GP");
    CHECK(shareCorner() == White);

    OpenPictures("/side");
    CHECK(!FindNode("Formats"));
    CHECK(TextsOf(FindNode("ScoreTitle")) == "Points");
}

TEST_CASE_FIXTURE(
    ShareTest, "Beside the shared card a round ends once the group has all scores, and nothing is left to ask")
{
    Begin({.Players = 2, .Holes = Game::HolesType::Front9});
    Enter(0, 1, 9, 5);
    // The second player still lacks hole 9, so the round can't be ended yet.
    Enter(1, 1, 8, 5);
    OpenPictures();
    CHECK(!Shows("End game"));
    Enter(1, 9, 9, 5);
    // Each subcase runs the test again from its start, so a round closed in one is open in the
    // other.
    SUBCASE("from the leaderboard")
    {
        OpenBoard();
        OpenPictures();
        Tap("End game");
        CHECK(Sees("All holes played"));
        Tap("End round");
        CHECK(WaitUntil([] { return OpenRoute().starts_with("/scorecard/"); }));
        // Ending from the leaderboard leads to the scorecard with the group still open; ending
        // from the final cards closes it.
        CHECK(Group()->Status != "closed");
    }
    SUBCASE("from the final cards")
    {
        OpenFinalCards();
        TapNode("Share");
        Tap("End game");
        CHECK(WaitUntil([] { return OpenRoute() == "/landingpage"; }));
        CHECK(Group()->Status == "closed");
    }
}

TEST_CASE_FIXTURE(ShareTest, "Each button of a game's codes shares its own text")
{
    Begin({});
    Open("/gamesetup/sharegame/JOIN1/VIEW2");
    Tap("Share join code");
    Tap("Share view code");
    Tap("Share leaderboard link");
    REQUIRE(Shared.size() == 3);
    CHECK(Shared[0].Text == "Hi! Join to play some golf with me in Lark.\nJoin code: JOIN1");
    CHECK(Shared[1].Text == "Hi! View this round played in Lark.\nView code: VIEW2");
    CHECK(Shared[2].Text.find("leaderboards/link/VIEW2") != std::string::npos);

    auto const menu = Stage::Templates::Instantiate<GameSession::ShareEventMenu>("UI/Media/ShareEventMenu", Canvas());
    // The menu takes its codes from the game passed here, not from the route opened above, so the
    // shared text is compared with that game's own code.
    menu->Open(Current);
    TapNode("ViewCode/RoundButton");
    CHECK(Shared.back().Text == GameSession::GameManager::Current()->ViewCode);
    TapNode("JoinCode/IconButton");
    CHECK(Sees("Whoever has the join code"));
}

TEST_CASE_FIXTURE(ShareTest, "The join code isn't offered without a game")
{
    // No game was begun, so the join code in the route is held back while the view code still
    // shows.
    Open("/gamesetup/sharegame/JOIN1/VIEW2");
    CHECK(Sees("VIEW2"));
    CHECK(!Shows("JOIN1"));
}
