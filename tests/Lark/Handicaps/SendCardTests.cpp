/*
 * Plays handicap rounds and sends their cards to a federation, from linking the account to the new
 * index. The fixture prepares played or already sent rounds, and the tests steer the screens from
 * there. To act while a request is under way, a test holds its answer, changes something such as
 * the golfer, the page or the open round, and then releases it. Other tests cover refusals,
 * conflicting tee times and accounts that were unlinked during the round.
 */
#include "Lark/Base/Happenings.h"
#include "Lark/Handicaps/HandicapRoundTest.h"

#include "Core/TaskUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/Handicaps/LinkingTest.h"
#include "Lark/Handicaps/Screens/Rounds/HandicapSubmissionView.h"
#include "Lark/Handicaps/Screens/Rounds/WHSSubmit.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"

using namespace Lark;
using namespace Lark::Handicaps;

namespace {

struct SendCardTest : HandicapRoundTest {
    using HandicapRoundTest::HandicapRoundTest;

    // Leaves the golfer on the page for sending, with nothing sent yet. The round is made a
    // handicap round before its holes are played, and RoundId then names this new round.
    void OpenPlayedCard(int64_t start)
    {
        OpenNewGame(start);
        REQUIRE_FALSE(Await(Toggle(true)));
        PlayPars(18);
        Open("/handicap/sendscorecard");
    }

    // Too soon after the first, as the server says once the held answer is released.
    void SendSecondCard(std::string_view held = "POST hcp/submit/*")
    {
        // The first card must be sent before the hold is set, or its own request would be held as
        // well. The second round starts an hour after the first, which is what the server refuses.
        OpenNewGame(Now - Hour);
        PlayPars(18);
        REQUIRE_FALSE(Send());
        OpenPlayedCard(Now);
        Server.Hold(held);
        SendWithMarker(*this);
    }

    // An index takes three rounds. This one is far better than the two before it.
    void SendThirdRound()
    {
        // Needs a linked account and an open game without scores. The old scores are removed so
        // that exactly two remain beside the round played here.
        auto const before = Shell::SignedInUser()->Hcp;
        auto& db = Server.Db();
        // The scores are filed under the federation's member, not under the app's user id.
        auto const member = db.SelectInt("SELECT Id FROM FederationMembers WHERE UserId = ?", UserId);
        db.Execute("DELETE FROM FederationScores WHERE Member = ?", member);
        for (int const time : {1, 2}) {
            db.Execute("INSERT INTO FederationScores (Member, TeeTime, Differential, Record, Holes) "
                       "VALUES (?, ?, 60, '{}', '[]')",
                member, time);
        }
        PlayPars(18);
        Open("/handicap/sendscorecard");
        SendWithMarker(*this);
        CHECK(Sees("Scorecard sent"));
        // The marker's name has to travel with the card.
        CHECK(Server.Last("POST hcp/submit/*").Body.find("Owen") != std::string::npos);
        Tap("Done");
        CHECK(Sees("Your new handicap"));
        // Stored handicaps are negated, so a better one is the greater number.
        CHECK(Shell::SignedInUser()->Hcp > before);
    }
};

}

TEST_CASE("A new user links the account from a round, sends its card and is told the new index")
{
    // The test runs once for each subcase, and the golfer must be chosen before the app is built.
    // The empty subcase for Finland is what causes the second run.
    bool isSwede = false;
    SUBCASE("in Sweden") { isSwede = true; }
    SUBCASE("in Finland") {}
    SendCardTest app(isSwede ? "elsa.norrman" : "aino.korpela");
    app.GetScene().GetInput().SimulatedKeyboardHeight = 0.42f; // The sheets with fields stand on it.
    app.OpenNewGame(app.Now);
    app.Open("/enterscore/" + std::to_string(app.RoundId));
    app.TapNode("HandicapSwitch");
    if (isSwede)
        SignInWithGolfId(app, "010901", "021");
    else
        SignInWithGolferId(app, "fi-12-1177");
    app.Tap("Yes, that's me");
    app.Tap("Make it count");
    // The badge shows that the switch has taken effect; the card is played and sent only after
    // that.
    CHECK(app.WaitUntil([&] { return app.FindNode("PlayerBadge"); }));

    app.SendThirdRound();
}

TEST_CASE("Golfers of the federations with a login screen of their own send cards in too")
{
    std::string golfer;
    SUBCASE("in Spain") { golfer = "marta.quintanar"; }
    SUBCASE("in Iceland") { golfer = "birna.sigurdsdottir"; }
    SUBCASE("in Denmark") { golfer = "emil.thygesen"; }
    SendCardTest app(golfer);
    app.TapNode("HandicapButton");
    app.TapNode("Actions/Link");
    if (golfer == "marta.quintanar") {
        app.TapNode("Number");
        // The blanks and the small letters must not keep the number from being found.
        app.Type(" am02781903 "); // As a phone's keyboard writes it.
        app.TapNode("LinkButton");
    } else if (golfer == "emil.thygesen") {
        // The Danish golfer has to consent before the browser opens; the Icelandic one gets there
        // directly.
        app.TapNode("ConsentSwitch");
        app.Tap("Continue");
        SignInInBrowser(app, "52-1830");
    } else {
        SignInInBrowser(app, "7-4412");
    }
    app.Tap("Yes, that's me");
    REQUIRE(app.WaitUntil([&] { return app.FindNode("ProfileCard"); }));

    app.OpenNewGame(app.Now);
    app.Open("/enterscore/" + std::to_string(app.RoundId));
    app.TapNode("HandicapSwitch");
    app.Tap("Make it count");
    CHECK(app.WaitUntil([&] { return app.FindNode("PlayerBadge"); }));
    app.SendThirdRound();
}

TEST_CASE_FIXTURE(SendCardTest, "The switch explains a handicap round first, until the golfer has had enough")
{
    OpenNewGame(Now);
    Open("/enterscore/" + std::to_string(RoundId));
    auto const tapSwitch = [&] {
        Tap("Handicap round"); // Its words.
        Settle();
    };
    tapSwitch();
    // Cancelling leaves the round as it was, and the explanation comes again at the next tap.
    Tap("Cancel");
    Settle();
    CHECK(Status() == WHSRoundStatus::NONE);

    tapSwitch();
    TapNode("NoMore");
    Tap("Make it count");
    Settle();
    CHECK(Status() == WHSRoundStatus::TOGGLED_ON);

    // From here on the switch works without a question in both directions: off, then on again.
    tapSwitch();
    CHECK(Status() == WHSRoundStatus::NONE);
    tapSwitch();
    CHECK(Status() == WHSRoundStatus::TOGGLED_ON);
}

TEST_CASE_FIXTURE(
    SendCardTest, "A refused card stays with its marker or ends without a handicap, and a double tap sends it once")
{
    // The helper has already tapped the button once and its answer is held, so the next tap is the
    // second of a double tap.
    SendSecondCard();
    Tap("Send scorecard");
    CHECK(Shows("Sending your scorecard"));
    Server.Release("POST hcp/submit/*");
    CHECK(Sees("2 hours"));
    Tap("Cancel");
    CHECK(Sees("Owen Hartley"));
    // One of the two requests belongs to the first round, so the double tap has sent only one.
    CHECK(Server.Count("POST hcp/submit/*") == 2);

    Tap("Send scorecard");
    Tap("End without handicap");
    CHECK(WaitUntil([] { return OpenRoute() == "/legacyroundsummary"; }));
}

TEST_CASE_FIXTURE(SendCardTest, "The marker stays while the golfer signs in again, and is asked about a corrected card")
{
    OpenPlayedCard(Now);
    // Makes the federation turn the login down although the app still takes the account for
    // linked.
    Server.Db().Execute("UPDATE FederationMembers SET Trouble = 'expired' WHERE UserId = ?", UserId);
    SendWithMarker(*this);
    Tap("OK");
    Tap("Send scorecard");
    Settle();
    SignInWithGolfId(*this, "881009", "014");
    Tap("Yes, that's me");
    CHECK(WaitUntil([] { return OpenRoute() == "/handicap/sendscorecard"; }));
    CHECK(Sees("Owen Hartley"));

    auto const score = GameManager::Current()->GetHoleScoresByUserId(RoundId, UserId).front();
    // The score is shared with the game, so a copy is corrected and handed in. Changing it in
    // place would alter the game's own score before the correction arrives.
    auto const corrected = std::make_shared<Game::HoleScore>(*score);
    ++corrected->Strokes;
    // With events on, the open page hears of the correction. The marker had agreed to the old
    // scores, so the choice is dropped.
    GameManager::Current()->TryAddHoleScore(corrected, /*ignoreEvents=*/false);
    CHECK(Sees("Your scores have been corrected"));
    Tap("OK");
    CHECK(Sees("Not chosen yet"));
}

TEST_CASE_FIXTURE(SendCardTest, "The next golfer on the phone doesn't hear that a card was refused")
{
    SendSecondCard();
    SignOut();
    SignIn("amina.yusuf");
    // The refusal arrives only now, when another golfer is signed in.
    Server.Release("POST hcp/submit/*");
    Settle();
    CHECK_FALSE(Shows("2 hours"));
}

TEST_CASE_FIXTURE(SendCardTest, "Who leaves the page while a card is being sent hears that it was refused")
{
    std::string held;
    SUBCASE("with the card on its way") { held = "POST hcp/submit/*"; }
    // Here the golfer leaves before the card itself has gone out; the refusal must still reach
    // them on another page.
    SUBCASE("with the scores on their way") { held = "GET game/*"; }
    SendSecondCard(held);
    Settle();
    // Makes sure the sending is still going on, or leaving the page would prove nothing.
    REQUIRE(Shows("Sending your scorecard"));
    Open("/landingpage");
    Server.Release(held);
    CHECK(Sees("2 hours"));
}

TEST_CASE_FIXTURE(SendCardTest, "A handicap round whose account was unlinked meanwhile ends only after a question")
{
    OpenNewGame(Now);
    REQUIRE_FALSE(Await(Toggle(true)));
    PlayPars(18);
    REQUIRE_FALSE(Await(Service.Manager.Logout())); // As when its login has expired.
    // Started without waiting for it: it ends only when the question is answered, and this test
    // has yet to tap the answer.
    TaskUtils::Forget(GameSession::GamePopups::EndConfirmed());
    REQUIRE(Sees("your handicap account isn't linked any more"));
    SUBCASE("linked again")
    {
        Tap("Link account");
        Settle();
        SignInWithGolfId(*this, "881009", "014");
        Tap("Yes, that's me");
        CHECK(WaitUntil([] { return OpenRoute() == "/handicap/sendscorecard"; }));
        SendWithMarker(*this);
        CHECK(Sees("Scorecard sent"));
    }
    SUBCASE("without a handicap")
    {
        Tap("End without handicap");
        CHECK(WaitUntil([] { return OpenRoute().starts_with("/scorecard/"); }));
        SUBCASE("on the final cards") { Tap("End round"); }
        SUBCASE("beside the shared card")
        {
            TapNode("Share");
            Tap("End game");
        }
        Settle();
        CHECK(Status() == WHSRoundStatus::NONE);
    }
    SUBCASE("in a country without a federation")
    {
        // Closes the first question without ending the round, so that it can be asked again for
        // the changed country.
        Tap("Keep playing");
        // Without a federation in the golfer's country there is nothing to link, so the offer to
        // do so must be gone.
        Server.ChangeUser("nora.lindqvist", R"({"CountryId":164,"CountryCode":"NO"})");
        RefreshUser();
        TaskUtils::Forget(GameSession::GamePopups::EndConfirmed());
        CHECK(Sees("This card can't be sent"));
        CHECK_FALSE(Shows("Link account"));
    }
}

TEST_CASE_FIXTURE(SendCardTest, "Conflicting tee times only ask whether to send again")
{
    OpenNewGame(Now);
    PlayPars(18);
    REQUIRE_FALSE(Send());
    OpenPlayedCard(Now);
    SendWithMarker(*this);
    CHECK(Sees("Same tee time"));
    // Gives a wrong follow-up time to appear: the question must neither turn into a success nor
    // keep the sending notice up.
    Wait(5);
    CHECK_FALSE(Shows("Scorecard sent"));
    CHECK_FALSE(Shows("Sending your scorecard"));
    CHECK(Shows("Owen Hartley"));

    // This asks for a confirmation first. Cancelling leads back to the choice with "Send anyway";
    // the same words tapped once more confirm it.
    Tap("Withdraw the round");
    SUBCASE("sent")
    {
        Tap("Cancel");
        Tap("Send anyway");
        CHECK(Sees("Scorecard sent"));
    }
    SUBCASE("withdrawn")
    {
        Tap("Withdraw the round");
        CHECK(WaitUntil([] { return OpenRoute() == "/legacyroundsummary"; }));
        CHECK(Server.Count("DELETE hcp/status") == 1);
    }
}

TEST_CASE_FIXTURE(SendCardTest, "What follows on a sent card waits while a link leads to another round")
{
    OpenNewGame(Now - 5 * Hour);
    // Kept because opening the next game overwrites RoundId.
    auto const other = RoundId;
    bool isConflict = false;
    SUBCASE("its end") {}
    SUBCASE("a conflict") { isConflict = true; }
    if (isConflict) {
        PlayPars(18);
        REQUIRE_FALSE(Send());
    }
    // A conflict needs the very same tee time as the card already sent.
    OpenPlayedCard(isConflict ? Now - 5 * Hour : Now);
    SendWithMarker(*this);
    char const* const question = isConflict ? "Same tee time" : "Scorecard sent";
    REQUIRE(Sees(question));

    REQUIRE(Shell::Overlays::LeaveFor("/enterscore/" + std::to_string(other)));
    Settle();
    CHECK(GameManager::CurrentRoundId() == other);
    CHECK_FALSE(Shows(question)); // Its buttons would end the other round.
    Shell::Router::Previous();
    CHECK(Sees(question));
    // Going back must also make the sent round current again, because the question's buttons act
    // on the current round.
    CHECK(WaitUntil([&] { return GameManager::CurrentRoundId() == RoundId; }));
}

TEST_CASE_FIXTURE(SendCardTest, "A round that a link opens while the handicap of another one is settled goes on")
{
    OpenNewGame(Now - 5 * Hour);
    auto const other = "/enterscore/" + std::to_string(RoundId);
    OpenPlayedCard(Now);
    std::string held;
    SUBCASE("by ending without it")
    {
        held = "DELETE hcp/status";
        Server.Hold(held);
        TaskUtils::Forget(WHSSubmit::EndWithoutHandicap());
    }
    SUBCASE("by sending its card all the same")
    {
        held = "POST hcp/submit/*";
        Server.Hold(held);
        // Brings up the question directly, so the hold catches the request that "Send anyway"
        // makes.
        Service.Rounds.OnHcpSendingFailed("Owen Hartley");
        Tap("Send anyway");
    }
    Settle();
    REQUIRE(Shell::Overlays::LeaveFor(other));
    Settle();
    // The answer for the first round comes while the other is open. It may settle its own round
    // but must not navigate away.
    Server.Release(held);
    Settle();
    CHECK(OpenRoute() == other);
    CHECK_FALSE(Shows("Scorecard sent")); // Its button ends the open round.
}

TEST_CASE_FIXTURE(SendCardTest, "The final card of a handicap round has the tee's ratings")
{
    OpenNewGame(Now);
    PlayPars(18);
    Open("/scorecard/" + std::to_string(UserId) + "/" + std::to_string(RoundId) + "/false/true");
    CHECK(Sees("| Playing HCP"));
    CHECK(Shows("Slope"));
}

TEST_CASE_FIXTURE(SendCardTest, "A failed take-over of the new index shows the result again")
{
    Storage::MemoryCache::Set(
        "sent", HandicapSubmissionView::Data{.NewHandicapValue = "2.3", .OldHandicapValue = "-54"});
    // The last part of the route is the key under which the result was cached. Its values are in
    // the server's notation, so 2.3 is shown as +2.3 and -54 as 54.0.
    Open("/handicap/submission/sent");
    Happenings::Report(Happening::Round);
    Server.Disconnect();
    Tap("Update profile");
    Tap("OK");
    CHECK(Sees("+2.3"));
    CHECK(Shows("54.0"));
    Server.Restore();
    // The result page must still be usable after the failure, without the card being sent again.
    Tap("Update profile");
    CHECK(WaitUntil([] { return OpenRoute() == "/landingpage"; }));
}
