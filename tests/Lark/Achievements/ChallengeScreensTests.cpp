/*
 * Walks through the challenge screens against a simulated server: the list, a challenge's page,
 * its terms, leaderboards, celebrations and promotions. The fixture signs in before a test's first
 * line, and Named reaches the challenges that the service holds, so a test can compare the screen
 * with them or change them under it. Several tests hold, cut off or refuse a request and lift that
 * later, to see what a page does with a late or failed reply.
 */
#include "Backend/Database.h"
#include "Device/Clock.h"
#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Achievements/Screens/Challenges/Joining/ChallengeOptInElement.h"
#include "Lark/Achievements/ScreensTest.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Api/Connection.h"
#include "Lark/Shell/LocalizationService.h"
#include "Stage/Controls/Control.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Achievements;

namespace {

constexpr char Joins[] = "PUT subscription";

struct ChallengeScreensTest : ScreensTest {
    // Goes by the current name, which changes with the language, and ends the test if there is no
    // such challenge.
    static ChallengePtr Named(std::string_view name)
    {
        auto const all = ChallengeExtensions::All(Services::Need<ChallengesAPI>().Challenges());
        auto const found = std::ranges::find(all, name, &Challenge::Name);
        REQUIRE(found != all.end());
        return *found;
    }
    void OpenDetails(std::string_view name)
    {
        Open("/challenges/details/" + Named(name)->Id);
        Settle();
    }
    std::string TextOf(std::string_view node) { return FindNode(node)->GetComponent<Stage::Label>()->Text(); }

    int64_t const Me = SignIn();
};

}

TEST_CASE_FIXTURE(ChallengeScreensTest, "The days that are left end where the last day begins")
{
    // The end is at 23:00, endsIn days from today. For 2 the last day begins at the midnight after
    // tomorrow, less than two whole days from now, so 1 is left; for 1 it begins in less than a
    // day, so 0.
    auto const today = Device::Clock::Get().UtcNow().Date();
    for (auto const [endsIn, days] : {std::pair{-3, 0}, {0, 0}, {1, 0}, {2, 1}, {30, 29}})
        CHECK(DaysLeft({.EndTime = today + TimeSpan::FromHours(24 * endsIn + 23)}) == days);
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "The list has two tabs, and marks all challenges as seen")
{
    Server.Fail("challenges/refresh"); // No completions come in between.
    CHECK(FindNode("ChallengesBadge"));
    TapNode("Challenges");
    CHECK(Sees("Active (5)"));
    CHECK(Sees("Open to join"));
    CHECK_FALSE(FindNode("ChallengesBadge"));
    CHECK_FALSE(Shows("Members' birdies"));
    Tap("Ended (1)");
    Tap("The grand tour");
    REQUIRE(Reaches("/challenges/details/"));
    Tap("icon:close");
    // Closing the page returns to the tab from which it was opened.
    CHECK(Sees("Ended (1)"));
    CHECK(Sees("The grand tour"));
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "The best scores on a course have the signs of pars and birdies")
{
    OpenDetails("Master your course");
    CHECK(FindNode("ScorecardStickerPar"));
    CHECK_FALSE(FindNode("ScorecardStickerWorse"));
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "The texts of challenges follow the language, also on an open page")
{
    auto& localization = Services::Need<Shell::LocalizationService>();
    Server.Fail("challenges/refresh");
    OpenDetails("Ten rounds");
    localization.TryChangeLanguage("de");
    CHECK(Sees("Zehn Runden"));
    Open("/challenges");
    CHECK(Sees("Zehn Runden"));
    localization.TryChangeLanguage("en");
    CHECK(Sees("Ten rounds"));
    CHECK_FALSE(Shows("Zehn Runden"));
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "A challenge follows a round that its golfer removes on another phone")
{
    OpenDetails("Ten rounds");
    auto const before = TextOf("OwnScore");
    // The golfer's latest finished round, read straight from the server's database.
    auto const roundId = Server.Db().SelectInt(
        "SELECT RoundId FROM AllPlayedRounds WHERE UserId = ? AND IsOver AND Kind = 0 ORDER BY StartTime DESC LIMIT 1",
        Me);
    // Goes to the server without passing through the application, which has to hear of the removal
    // by itself.
    Server.Send("nora.lindqvist", "DELETE 2/user/me/round/" + std::to_string(roundId));
    CHECK(WaitUntil([&] { return TextOf("OwnScore") != before; }));

    // Now a report of a round finds no connection, and the score has to stay on the page.
    Server.Disconnect();
    Happenings::Report(Happening::Round);
    Settle();
    CHECK(FindNode("OwnScore"));
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "A completed challenge is celebrated once, on its own page")
{
    for (auto const* const golfer : {"lukas.brenner", "nora.lindqvist"}) { // His home page leaves a card over.
        SignOut();
        SignIn(golfer);
        Wait(3);
    }
    Server.Hold("GET challenges");
    Open("/challenges");
    // The page is left only once the request for completions is under way, so its reply arrives on
    // the main menu.
    REQUIRE(WaitUntil([&] { return Server.Last("GET challenges").Query.find("completions") != std::string::npos; }));
    Open("/mainmenu");
    Server.Release();
    Settle();
    CHECK_FALSE(Shows("Challenge completed!"));
    Open("/challenges");
    REQUIRE(Sees("Challenge completed!"));
    Tap("Close");
    CHECK(Sees("Birdie hunt"));
    Open("/mainmenu");
    Open("/challenges");
    Settle();
    CHECK_FALSE(Shows("Challenge completed!"));
}

TEST_CASE_FIXTURE(
    ChallengeScreensTest, "Without stored challenges the list says why it has failed, or that there are none")
{
    // Past the expiry the stored challenges no longer stand in for a failed list.
    AdvanceClock(ChallengesAPI::StoreExpiry + TimeSpan::FromMinutes(1));
    Server.Disconnect();
    Open("/challenges/list/true");
    CHECK(Sees("No connection"));
    Server.Restore();
    // An empty list is a good reply and gets another message than a lost connection.
    Server.Replace("GET challenges", "[]");
    Tap("Try again");
    CHECK(Sees("No challenges right now"));
    Tap("Ended (0)");
    CHECK(Sees("No ended challenges"));
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "A challenge with terms is joined with one request, and not when that fails")
{
    // The same object is watched throughout, and the join has to show on it.
    auto const challenge = Named("Birdie hunt");
    int const participants = challenge->ParticipantCount;
    SUBCASE("on its page") { OpenDetails("Birdie hunt"); }
    SUBCASE("on its card")
    {
        Server.Fail("challenges/refresh"); // No completions come in between.
        Open("/challenges");
        Settle();
    }
    TapNode("Join");
    CHECK(Sees("Trueroll gets your name"));
    Server.Fail(Joins);
    Tap("Accept and join");
    CloseError();
    CHECK_FALSE(challenge->HasJoined);

    // Lifts only this refusal; on the card the failing refresh stays in place.
    Server.Restore(Joins);
    Tap("Accept and join");
    CHECK(Gone("Accept and join"));
    Settle();
    // One refused and one accepted; the terms stayed open in between for a second try.
    CHECK(Server.Count(Joins) == 2);
    CHECK(challenge->ParticipantCount == participants + 1);
    CHECK_FALSE(FindNode("Join"));
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "Who is too late to join hears that the challenge has ended")
{
    OpenDetails("Birdie hunt");
    TapNode("Join");
    // Ends the challenge while its terms are already open, so the refusal gets its own explanation
    // instead of a general error.
    Named("Birdie hunt")->EndTime = Device::Clock::Get().UtcNow() - TimeSpan::FromMinutes(1);
    Server.Fail(Joins, {.Status = 403});
    Tap("Accept and join");
    CHECK(Sees("has just ended"));
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "Leaving takes the golfer off the leaderboards, and a refusal changes nothing")
{
    OpenDetails("Ten rounds");
    CHECK(TextOf("Ranking").find("<b>-") == std::string::npos);
    REQUIRE(Shows("Nora Lindqvist"));
    Tap("icon:info");
    CHECK(Sees("also those before you joined"));
    Server.Fail("DELETE subscription");
    Tap("Leave challenge");
    TapNode("ConfirmButton");
    CloseError();
    CHECK(Named("Ten rounds")->HasJoined);

    Server.Restore();
    Tap("Leave challenge");
    TapNode("ConfirmButton");
    CHECK(Gone("Leave challenge"));
    PressBack();
    CHECK(Sees("Join challenge"));
    CHECK_FALSE(Shows("Nora Lindqvist"));

    Tap("More");
    CHECK(Sees("also those before you joined"));
    PressBack();
    // This one has no terms, so a single tap joins.
    Tap("Join challenge");
    CHECK(Sees("Nora Lindqvist"));
}

TEST_CASE_FIXTURE(
    ChallengeScreensTest, "Without friends a challenge opens on everyone, whose rows lead to their profiles")
{
    // Cuts off the leaderboards alone: the page itself loads, and a failure must not look like an
    // empty list.
    Server.Disconnect("GET leaderboards");
    OpenDetails("Par collector");
    CHECK(Sees("No connection"));
    CHECK_FALSE(Shows("Nobody here yet"));
    Server.Restore();

    // Friends comes first but is empty, so the page opens on the second list.
    Server.Replace("GET leaderboards", R"([{"Type": "friends", "Entries": []}, {"Type": "all", "Entries": [
        {"User": {"UserId": 4711, "FirstName": "Ada", "LastName": "First"}, "PositionString": "1.", "Score": 12.5}]}])");
    Tap("Try again");
    CHECK(Sees("12.5"));
    Tap("Friends");
    CHECK(Sees("Nobody here yet"));
    Tap("Everyone");
    Tap("Ada First");
    CHECK(Reaches("/profile/4711"));
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "An unknown challenge says so, unless another has been opened meanwhile")
{
    for (std::string const route : {"/challenges/details/404", "/challenges/info/404/"}) {
        Open(route);
        CHECK(Sees("It may have been deleted"));
        CHECK(OpenRoute() == route);
    }

    for (std::string const route : {"/challenges/details/404", "/challenges/info/404/"}) {
        // The reply about 404 is held until another challenge is open, where it may change
        // nothing.
        Server.Hold("GET challenge/404");
        Open(route);
        OpenDetails("Par collector");
        Server.Release();
        Settle();
        CHECK(Shows("Par collector"));
        CHECK_FALSE(ShowsError());
    }
    // An id made of path parts gives an error and leaves the open page alone.
    OpenChallengeDetails("../../settings");
    CloseError();
    CHECK(Shows("Par collector"));
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "A challenge is promoted before a round, and the set-up follows")
{
    Tap("Play golf");
    Tap("Set up a round");
    REQUIRE(Sees("New challenge!"));
    SUBCASE("joined")
    {
        TapNode("Panel/Join");
        Tap("Accept and join");
        CHECK(Sees("Joined"));
        CHECK(Server.Count(Joins) == 1);
    }
    SUBCASE("skipped") { Tap("Skip"); }
    // A look at the challenge counts as its promotion, so the second tap goes straight to the
    // set-up.
    SUBCASE("looked at, and not promoted again")
    {
        Tap("icon:info");
        Tap("icon:close");
        Tap("Set up a round");
    }
    CHECK(Reaches("/coursesetup/wizard"));
    CHECK(Gone("New challenge!"));
}

TEST_CASE_FIXTURE(ChallengeScreensTest, "Terms of a tour are accepted with a tick, and a quick join leads back")
{
    Open("/template/UI/Developers/SpecimenChallenges");
    CHECK(Sees("-3"));
    CHECK(Sees("+2"));
    Tap("Terms of a tour");
    auto const accept = FindNode("Accept")->GetComponent<Stage::Button>();
    // Stays locked until the tick is set.
    CHECK_FALSE(accept->IsInteractable());
    TapNode("Consent");
    TapNode("Accept");
    CHECK(Sees("Accepted"));
    PressBack();

    Tap("Quick join");
    TapNode("Join");
    Tap("Accept and join");
    CHECK(Reaches("/template/"));

    TapNode("Answer");
    auto const question = FindNode("Question")->GetComponent<ChallengeOptInElement>();
    Type("1a2");
    // The question takes digits and drops the letter.
    CHECK(question->GetInputText() == "12");
    question->SetupImage(Named("Par collector")->LogoImageUrl);
    // The picture arrives later; its height tells that it has been laid out.
    CHECK(WaitUntil([&] { return question->GetNode()->Find("Picture")->Size().Y > 100; }));
}

TEST_CASE_FIXTURE(
    ChallengeScreensTest, "A leaderboard that has failed isn't asked for again while another challenge is opened")
{
    Server.Disconnect("GET leaderboards");
    OpenDetails("Ten rounds");
    CHECK(Sees("No connection"));
    Open("/notifications");
    Settle();
    // Tells the listeners that the connection is back while the failed page lies underneath.
    Api::Connection::OnBack()();
    Server.Hold("GET challenge/404");
    Open("/challenges/details/404");
    Settle();
    Server.Release();
    // The leaderboards are still cut off, so asking for them again would have failed again; what
    // shows is the reply about 404.
    CHECK(Sees("It may have been deleted"));
}
