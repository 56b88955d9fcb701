/*
 * Plays rounds with BoardTest and checks the final cards: their order, totals and names, and the
 * ways to end a round from them. Begin sets the format, Enter gives a player the same strokes on a
 * range of holes, and a route opens the cards. The outcome is read from the cards, the open route
 * and the status of the group, which becomes "closed". The eclectic card is filled directly,
 * without a route.
 */
#include <set>

#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/MatchPlayResolver.h"
#include "Lark/Results/BoardTest.h"
#include "Lark/Results/Screens/Cards/EcleticScoreCard.h"

using namespace Lark;
using namespace Lark::Game::GameFormat;
using Game::HolesType;
using Results::BoardTest;

TEST_CASE_FIXTURE(BoardTest, "The final cards begin with that of the route's player, for each format")
{
    Begin({.Side = StablefordIndividual, .Players = 3});
    Enter(2, 1, 18, 5);
    Open("/scorecard/" + std::to_string(Ids[2]) + "/" + std::to_string(Round()->Id()) + "/false/false");
    Settle();
    auto const cards = FindNode("Pager/Cards");
    REQUIRE(cards->ChildCount() == 3);
    // The cards go round from the player in the route, so player 2 comes first and player 1 last.
    CHECK(TextsOf(cards->Child(0)->FindDeep("Name")) == "Guest 2");
    CHECK(TextsOf(cards->Child(2)->FindDeep("Name")) == "Guest 1");
    CHECK(TextsOf(cards->Child(2)->FindDeep("Handicap")).starts_with("HCP +4.0 (PHCP "));
    CHECK(Shows("90"));
    CHECK(!Shows("Points"));
    CHECK(!Shows("End round"));

    TapNode("Side");
    CHECK(Sees("Points"));
    TapNode("Share");
    CHECK(OpenRoute() == "/round/sharescorecard/" + std::to_string(Round()->Id()) + "/side/" + std::to_string(Ids[2]));
    CHECK(Sees("Guest 2"));
}

TEST_CASE_FIXTURE(BoardTest, "The final cards follow a correction and a change of format, and stay at their page")
{
    Begin({.Side = StablefordIndividual, .Players = 2});
    Enter(0, 1, 18, 5);
    Enter(1, 1, 18, 6);
    OpenFinalCards();
    auto const pager = FindNode("Pager")->GetComponentInChildren<Controls::UIPagingComponent>();
    pager->SetPage(1);
    // 17 holes of 6 and this 9 make 111. The entry comes while the cards are open at the second
    // page, which must not jump back to the first.
    Enter(1, 18, 18, 9);
    CHECK(Shows("111"));
    CHECK(pager->CurrentPage == 1);
    TapNode("Side");
    CHECK(pager->CurrentPage == 1);
}

TEST_CASE_FIXTURE(BoardTest, "The end of a match leads home")
{
    Begin({.Format = MatchPlayIndividual, .Players = 2});
    // Player 1 wins ten holes and eight are left, so the match is decided.
    Enter(0, 1, 10, 5);
    Enter(1, 1, 10, 4);
    OpenFinalCards();
    Tap("End round");
    CHECK(WaitUntil([&] { return OpenRoute() == "/landingpage"; }));
    CHECK(Group()->Status == "closed");
}

TEST_CASE_FIXTURE(BoardTest, "Final cards that are open don't end a match that a partner plays on")
{
    Begin({.Format = MatchPlayIndividual, .Players = 2});
    Enter(0, 1, 10, 5);
    Enter(1, 1, 10, 4);
    OpenFinalCards();
    // Player 0 now wins holes 9 and 10. The other falls from ten up to 8 - 2 = 6 up with eight to
    // play, and the match is open again.
    Enter(0, 9, 10, 3); // A partner's correction.
    Tap("End round");
    CHECK(Sees("The match isn't decided"));
    CHECK(Group()->Status != "closed");

    // After this answer the second tap on End round closes the group, and the board shows the
    // match as final at 6 up.
    Tap("Leave as it is");
    REQUIRE(WaitUntil([&] { return OpenRoute().starts_with("/scorecard/"); }));
    Tap("End round");
    CHECK(WaitUntil([&] { return Group()->Status == "closed"; }));
    OpenBoard();
    CHECK(TextsOf(FindNode("Head/Badge")) == "6UP|Final");
}

TEST_CASE_FIXTURE(BoardTest, "Nobody has a total on a nine that a match has left unplayed")
{
    Begin({.Format = MatchPlayIndividual, .Players = 2, .UseHandicaps = true});
    Enter(0, 1, 2, 5);
    Enter(1, 1, 2, 4);
    GameSession::GamePopups::TryEndGame();
    Tap("Share the holes");
    REQUIRE(WaitUntil([&] { return OpenRoute().starts_with("/scorecard/"); }));
    auto const cards = FindNode("Pager/Cards");
    REQUIRE(cards->ChildCount() == 3);
    for (auto const& card : cards->Children())
        CHECK((TextsOf(card.get()) + "|").find("|0|") == std::string::npos);
}

TEST_CASE_FIXTURE(BoardTest, "A round of nine holes ends on the home page, with its group closed")
{
    Begin({.Players = 1, .Holes = HolesType::Front9});
    Enter(0, 1, 9, 5);
    OpenFinalCards();
    Tap("End round");
    CHECK(WaitUntil([&] { return OpenRoute() == "/landingpage"; }));
    CHECK(Group()->Status == "closed");
}

TEST_CASE_FIXTURE(BoardTest, "A game that demands it ends only once the server has the verification")
{
    Begin({.Players = 1});
    Enter(0, 1, 18, 5);
    Current->SetForceRoundScoreVerification(true);
    // Without an argument Hold isn't tied to one request, so the verification stays unanswered
    // until Release.
    Server.Hold();
    OpenFinalCards();
    TapNode("Window/Continue");

    Tap("End round");
    TapNode("Window/Back");
    Tap("End round");
    TapNode("Window/Verify");
    Wait(1);
    CHECK(OpenRoute().starts_with("/scorecard/"));
    Server.Release();
    CHECK(WaitUntil([&] { return OpenRoute() == "/legacyroundsummary"; }));
}

TEST_CASE_FIXTURE(BoardTest, "The eclectic card reveals its scores, and stops when it gets others")
{
    auto const card =
        Stage::Templates::Instantiate<Results::EcleticScoreCard>("UI/Results/Cards/EclecticCard", Canvas());
    auto const scores = [&] {
        auto const texts = TextsOf(card->GetNode()->FindDeep("Out"));
        return texts.substr(texts.find("Score"));
    };
    // Holes 1 and 9 improve by one each, which makes the trend of 2; hole 19 with its 5 has no
    // part in it. The total 3 + 6 = 9 shows first, and hole 1 appears before hole 9.
    card->SetData(
        {{.HoleNumber = 1, .Strokes = "3", .RoundDelta = -1}, {.HoleNumber = 9, .Strokes = "6", .RoundDelta = -1},
            {.HoleNumber = 19, .Strokes = "4", .RoundDelta = -5}},
        *Game::GameFixture::MakeCourse(1001), /*showTrendAndDelta=*/true, /*useAnimatedScores=*/true);
    CHECK(scores() == "Score|9");
    CHECK(TextsOf(FindNode("Trend")) == "2");
    REQUIRE(WaitUntil([&] { return scores() == "Score|3|9"; }));

    Achievements::Challenge challenge;
    challenge.Unit.StatValue = "eclectic_course";
    challenge.TargetCourse = {.Eclectic = {{.HoleNumber = 1, .Strokes = "5", .Score = "1", .ToPar = "1", .Par = 4}}};
    // New data arrives in the middle of the reveal. The wait is there for a late step of the old
    // one, which would put the 6 of hole 9 into the row.
    card->SetData(challenge);
    Wait(5);
    CHECK(scores() == "Score|5|5");
    CHECK(TextsOf(card->GetNode()->FindDeep("ToPar")) == "To par|+1");
    CHECK(!FindNode("Trend"));
}

TEST_CASE_FIXTURE(BoardTest, "In a match of pairs everybody finds their own name above their scores")
{
    Begin({.Format = MatchPlayBetterBall});
    for (int player = 0; player < 4; ++player)
        Enter(player, 1, 18, 4 + player % 2);
    Open("/scorecard/" + std::to_string(Ids[2]) + "/" + std::to_string(Round()->Id()) + "/false/false");
    Settle();
    CHECK(TextsOf(FindNode("Pager/Cards")->Child(0)->FindDeep("Name")) == "Guest 2");
    std::set<std::string> names;
    for (auto const& card : FindNode("Pager/Cards")->Children()) {
        // Cards without a visible owner are passed over. The set drops repeated names, so four
        // means that all four players are there.
        if (card->FindDeep("Owner")->IsSelfActive())
            names.insert(TextsOf(card->FindDeep("Name")));
    }
    CHECK(names.size() == 4);
    CHECK(names.contains("Guest 3"));
}

TEST_CASE_FIXTURE(BoardTest, "The final card of a team has its handicap beside its name, which is never mark-up")
{
    Begin({.Format = StrokePlayScramble, .UseHandicaps = true});
    Current->Teams.front()->SetName("<i>Aces");
    OpenFinalCards();
    // The quote before the name is part of what Screen gives, so name and handicap must share one
    // text, with the tag shown as typed.
    CHECK(Screen().find("\"<i>Aces (HCP ") != std::string::npos);
    CHECK(!FindNode("Owner/Avatar"));
}
