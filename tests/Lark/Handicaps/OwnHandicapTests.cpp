/*
 * Drives the app through its screens to check how a golfer's own handicap is typed, saved and
 * refused, and how a new index leads to a goal. The fixture presses the keypad and announces an
 * index; the tests then compare the signed-in user, the labels and the server's data. Golfers read
 * 18.4 where the user object holds -18.4, so expected values have the opposite sign to the keys
 * pressed.
 */
#include "Lark/AppTest.h"

#include "Backend/Database.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Handicaps/Screens/Goal/WHSHandicapUpdated.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Handicaps;

namespace {

struct OwnHandicapTest : Testing::AppTest {
    // On the keypad that is open.
    void PressKeys(std::string_view keys, bool isDone = true)
    {
        Settle();
        // A key is found by the text of its label, so a character without such a label is passed
        // over silently.
        for (char const key : keys) {
            for (auto const label : FindNode("HcpKeys")->GetComponentsInChildren<Stage::Label>()) {
                if (label->Text() == std::string(1, key))
                    Tap(label->GetNode()->WorldRect().Center());
            }
        }
        // Without "Done" the keypad is left by the back key, which is a way of its own to save.
        if (isDone)
            Tap("Done");
        else
            PressBack();
        Settle();
    }

    // Takes both indexes as a golfer reads them and negates them for the handler. It returns once
    // the close button is fully faded in, so a test can tap it at once.
    void Announce(float oldIndex, float newIndex)
    {
        WHSHandicapUpdated::HandleHcpSyncCompletion(-oldIndex, -newIndex);
        REQUIRE(WaitUntil([&] {
            return FindNode("CloseButton") && FindNode("CloseButton")->GetComponent<Stage::CanvasGroup>()->Alpha() == 1;
        }));
    }

    // Asks the server anew, so that a check doesn't pass on a goal the app merely remembers.
    Statistics::UserMilestonePtr Goal()
    {
        auto& milestones = Services::Need<Statistics::MilestoneAPI>();
        return Await(milestones.GetUserMilestone(Shell::SignedInUserId(), "HCP_GOAL", /*forceRefresh=*/true)).Value();
    }
};

}

TEST_CASE_FIXTURE(OwnHandicapTest, "A typed handicap is saved within its limits")
{
    struct Case {
        char const* Keys;
        float Saved;
    };
    SignIn("harriet.wainscott");
    // The cases run in order on one user: the lone "+" expects the 10 that "+12" has just saved. A
    // "+" after a digit counts as a zero, so "2+" gives 20. Surplus points are dropped, so
    // ".5..25" gives 5.25, and "C" clears what came before it.
    for (auto const& [keys, saved] : {Case{"60", -54}, Case{"18.4", -18.4f}, Case{"0", 0}, Case{"+2.3", 2.3f},
             Case{"+12", 10}, Case{"+", 10}, Case{"2+", -20}, Case{".5..25", -5.25f}, Case{"12.3C7", -7}}) {
        CAPTURE(keys);
        TapNode("HandicapButton");
        PressKeys(keys);
        CHECK_FALSE(FindNode("HcpKeys"));
        RefreshUser();
        CHECK(Shell::SignedInUser()->Hcp == saved);
    }
}

TEST_CASE_FIXTURE(OwnHandicapTest, "A handicap that couldn't be saved isn't taken for saved")
{
    SignIn("harriet.wainscott");
    auto const before = Shell::SignedInUser()->Hcp;
    TapNode("HandicapButton");
    Server.Disconnect();
    // The keypad stays open with its text after a failure. The empty second round therefore only
    // taps "Done" again, and must fail just like the first.
    for (auto const keys : {"7.7", ""}) {
        PressKeys(keys);
        Tap("OK");
        CHECK(Sees("7.7"));
        CHECK(Shell::SignedInUser()->Hcp == before);
    }
    Server.Restore();
    // No key is pressed here either: the 7.7 typed while offline is what gets saved.
    PressKeys("");
    CHECK_FALSE(FindNode("HcpKeys"));
    CHECK(Shell::SignedInUser()->Hcp == -7.7f);
}

TEST_CASE_FIXTURE(OwnHandicapTest, "The profile's handicap changes only when it has been saved")
{
    SignIn("harriet.wainscott");
    Open("/ownprofile");
    Server.Disconnect();
    TapNode("OwnHandicap");
    PressKeys("+1.5");
    Tap("OK");
    // Unlike the keypad of the test above, this one has to be opened again after a failure, and
    // the label must not keep the unsaved value.
    CHECK(Gone("+1.5"));
    Server.Restore();
    TapNode("OwnHandicap");
    PressKeys("+1.5");
    Wait(1);
    CHECK(FindNode("OwnHandicap/OwnIndex")->GetComponent<Stage::Label>()->Text() == "+1.5");
}

TEST_CASE_FIXTURE(OwnHandicapTest, "A typed handicap is kept without \"Done\", and one that was only looked at stays")
{
    SignIn("harriet.wainscott");
    auto const leave = [&](std::string_view place, std::string_view keys) {
        TapNode(place);
        PressKeys(keys, /*isDone=*/false);
        CHECK_FALSE(FindNode("HcpKeys"));
        RefreshUser();
        return Shell::SignedInUser()->Hcp;
    };
    CHECK(leave("HandicapButton", "18.4") == -18.4f);
    // Leaving without a key must not save an empty entry as 0.
    CHECK(leave("HandicapButton", "") == -18.4f);
    Open("/ownprofile");
    CHECK(leave("OwnHandicap", "9.1") == -9.1f);
    CHECK(leave("OwnHandicap", "") == -9.1f);
}

TEST_CASE_FIXTURE(OwnHandicapTest, "The settings edit the handicap only once the federation's account is unlinked")
{
    SignIn();
    Open("/usersettings/personalinformation");
    Settle();
    auto const tapRow = [&](std::string_view name) {
        auto const row = Canvas()->FindDeep(name);
        REQUIRE(row);
        // Clicked directly rather than by a touch, so the row needn't be scrolled into view.
        row->GetComponent<Stage::Button>()->Click();
    };
    tapRow("HcpNumber");
    CHECK(Sees("Your handicap is official"));
    Tap("OK");
    Tap("Disconnect");
    Settle();
    tapRow("HcpNumber");
    PressKeys("18.4");
    PressBack();
    Settle();
    RefreshUser();
    CHECK(Shell::SignedInUser()->Hcp == -18.4f);
}

TEST_CASE_FIXTURE(OwnHandicapTest, "An official handicap stays official when Lark starts without a network")
{
    SignIn();
    Settle();
    Server.Disconnect();
    // With the server out of reach, the new start can only know of the link from what the phone
    // has stored.
    Restart();
    Settle();
    Open("/usersettings/personalinformation");
    Canvas()->FindDeep("HcpNumber")->GetComponent<Stage::Button>()->Click();
    CHECK(Sees("Your handicap is official"));
    Tap("OK");

    Server.Send("nora.lindqvist", "DELETE 2/user/me/linkedaccount/sgf"); // On her other phone.
    Server.Restore();
    CHECK(WaitUntil([] { return !Services::Need<WHSService>().Manager.IsLoggedIn(); }));
}

TEST_CASE_FIXTURE(OwnHandicapTest, "A golfer without a goal is offered one after a new index")
{
    SignIn("henrik.sandell");
    Server.ChangeUser("henrik.sandell", R"({"Hcp":-18})");
    RefreshUser();
    Announce(18.8f, 18);
    CHECK(Shows("-0.8"));
    // The back key must leave the sheet open, as its close button is tapped next.
    PressBack();
    TapNode("CloseButton");
    CHECK(Sees("14.4"));

    Server.Lose("POST milestones");
    Tap("Set goal");
    Tap("OK");
    Server.Restore();
    Tap("Set goal");
    CHECK(Gone("Your new handicap"));
    CHECK(Goal()->CustomTargetValue == -14.4f);
    // The first attempt ended in an error message. Trying again must still leave one goal in the
    // table, not two.
    CHECK(Server.Db().SelectInt("SELECT count(*) FROM Goals WHERE UserId = ?", Server.UserId("henrik.sandell")) == 1);
    CHECK_FALSE(Shell::ActionQueue::IsRunning());
}

TEST_CASE_FIXTURE(OwnHandicapTest, "A goal that can't be fetched isn't offered anew")
{
    SignIn();
    // Lets what was loaded at sign-in grow old before the network goes.
    AdvanceClock(TimeSpan::FromHours(1));
    Server.Disconnect();
    Announce(0.2f, -0.5f);
    TapNode("CloseButton");
    Settle();
    // An unknown goal must not be treated as a missing one, or a golfer who has a goal would be
    // offered another.
    CHECK_FALSE(Shows("Your new handicap"));
    CHECK_FALSE(Shows("Set goal"));
}

TEST_CASE_FIXTURE(OwnHandicapTest, "A goal that is reached is completed, and the next one offered")
{
    SignIn();
    // The target is stored negated and Announce negates once more, so the new index lands exactly
    // on the goal.
    Announce(14.2f, -*Goal()->CustomTargetValue);
    CHECK(Shows("100%"));
    CHECK(Goal()->IsCompleted());
    TapNode("CloseButton");
    CHECK(Sees("What comes next?"));
    Tap("Not now");
    CHECK(Gone("Goal reached!"));
}
