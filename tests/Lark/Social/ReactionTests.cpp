/*
 * Tests reactions to a round, from the service that keeps their totals to the sheet of those who
 * reacted and the emoji picker. The fixture signs in one golfer and builds the key of another's
 * round, which the service tests and the sheet share. Other golfers react by direct requests to
 * the server. Answers are held or failed to check that late or missing ones spoil neither the
 * cached totals nor the sheet.
 */
#include <doctest/doctest.h>

#include "Backend/Database.h"
#include "Lark/AppTest.h"
#include "Lark/Social/Screens/Reactions/BottomMenuReactionsOverlay.h"
#include "Lark/Social/Services/ReactionService.h"
#include "Stage/Node.h"

using namespace Lark;
using namespace Lark::Social;
using State = BottomMenuReactionsOverlay::PanelState;

namespace {

// Nora looks at Henrik's first public round.
struct ReactionTest : Testing::AppTest {
    // Members are initialised in the order they are declared: the round is looked up with Henrik's
    // id, and the key is made from both. Moving one above what it uses would read an unset value.
    int64_t const Nora = SignIn();
    int64_t const Henrik = Server.UserId("henrik.sandell");
    int64_t const RoundId = Server.Db().SelectInt("SELECT RoundId FROM UserRounds JOIN Games ON GameId = Id "
                                                  "WHERE UserId = ? AND NOT IsPrivate ORDER BY StartTime",
        Henrik);
    std::string const Key = ReactionService::CreateRoundUserKey(RoundId, Henrik);
    ReactionService& Reactions = Services::Need<ReactionService>();

    BottomMenuReactionsOverlay* OpenReactors()
    {
        return BottomMenuReactionsOverlay::Open(Reactions.GetReactorPagerForKey(Key));
    }
};

}

TEST_CASE_FIXTURE(
    ReactionTest, "A reaction replaces the former one, counts beside those of others, and is told to the player")
{
    Server.Send("maja.forsell", "PUT 3/user/me/reaction/" + Key + "/clap?override=True");
    CHECK(!Await(Reactions.PutReactionForKey(Key, "like")).HasError());
    // The clap takes the place of the like, leaving one kind of reaction. Its count is 2: Maja's
    // from before and this one.
    auto const totals = Await(Reactions.PutReactionForKey(Key, "clap")).Value();
    CHECK(totals.Reactions.size() == 1);
    CHECK(totals.Reactions.at("clap").Count == 2);
    CHECK(totals.Viewer.Reactions == std::vector<std::string>{"clap"});
    CHECK(Server.Send("henrik.sandell", "GET 2/user/me/notifications").find("\"Reaction\":\"clap\"")
        != std::string::npos);

    // Keys that are lengthened or cut short must give an error, not empty totals.
    for (auto const& key : {Key + "x", Key + "9", std::string("r"), std::string("u1")})
        CHECK(Await(Reactions.GetReactionsForKey(key)).HasError());
    Server.Fail("DELETE clap");
    CHECK(Await(Reactions.DeleteReactionForKey(Key, "clap")).HasError());
    // After the failed removal the cache must still count both claps.
    CHECK(Reactions.GetCached(Key)->Reactions.at("clap").Count == 2);
    Server.Restore();
    CHECK(Await(Reactions.DeleteReactionForKey(Key, "clap")).Value().Viewer.Reactions.empty());
}

TEST_CASE_FIXTURE(ReactionTest, "Totals that were asked for before a reaction don't take it back")
{
    Server.Hold("GET reactions/*");
    auto const early = Reactions.GetReactionsForKey(Key);
    // Lets the first request get under way before the reaction is sent, so that its answer comes
    // last.
    Step(2);
    CHECK(!Await(Reactions.PutReactionForKey(Key, "clap")).HasError());
    Server.Release();
    CHECK(Await(early).Value().Reactions.contains("clap"));
    CHECK(Reactions.GetCached(Key)->Reactions.contains("clap"));
}

TEST_CASE_FIXTURE(ReactionTest, "The sheet of those who reacted follows the finger, and closes with a failed fetch")
{
    Server.Send("maja.forsell", "PUT 3/user/me/reaction/" + Key + "/lit");
    auto const sheet = OpenReactors();
    REQUIRE(Sees("Maja Forsell"));
    CHECK(Shows("🔥"));
    Settle();
    // The sheet starts out low. Dragging up by 310 opens it fully, down by 200 brings it back to
    // Minimal, and down again by 190 closes it.
    Drag({540, 690}, {540, 1000}, 30);
    Settle();
    CHECK(sheet->State() == State::Open);
    // With nothing to scroll back to, a downward drag that starts on the list moves the sheet.
    Drag({540, 900}, {540, 700}, 30); // The list is at its top.
    Settle();
    CHECK(sheet->State() == State::Minimal);
    Drag({540, 690}, {540, 500}, 30);
    CHECK(Gone("Maja Forsell"));
    Settle();

    Server.Fail("GET reactors/*");
    auto const failing = OpenReactors();
    Settle();
    CHECK(failing->State() == State::Closed);
    CHECK(Shows("Our server has a problem"));
}

TEST_CASE_FIXTURE(ReactionTest, "A late answer doesn't fill the sheet's next opening")
{
    Server.Send("maja.forsell", "PUT 3/user/me/reaction/" + Key + "/lit");
    Server.Hold("GET reactors/*");
    auto const first = OpenReactors();
    Step(2);
    first->OnClick_Close();
    Wait(1);
    auto const unliked = Server.Db().SelectText("SELECT Id FROM Posts WHERE Type = 'comment'");
    // The sheet is one object used again, so the held answer for the round could still reach it.
    // It must show the state of the post opened last, which has no reactions.
    CHECK(BottomMenuReactionsOverlay::Open(unliked) == first);
    Server.Release();
    Settle();
    CHECK(Shows("No reactions yet"));
    CHECK(!Shows("Maja Forsell"));
}

TEST_CASE_FIXTURE(Testing::AppTest, "Lifting the finger over an emoji picks it; a press elsewhere picks none")
{
    Open("/template/UI/Developers/SpecimenReactions");
    // Opens the picker and waits for it to come to rest, as the position returned is where the
    // next press starts.
    auto const open = [&] {
        TapNode("React");
        Settle();
        return FindNode("Emojis/Like")->WorldPosition();
    };
    REQUIRE(Sees("3"));
    CHECK(!Shows("👏"));
    auto const first = open();
    // The press begins on one emoji and is lifted over another; the latter counts, and the total
    // goes from 3 to 4.
    Drag(first, FindNode("Emojis/Lit")->WorldPosition());
    Settle();
    CHECK(!FindNode("Emojis"));
    CHECK(Shows("4"));
    CHECK(FindNode("Row/Lit"));

    // A press 700 units below the emojis closes the picker and leaves the total at 4.
    Tap(open() - Stage::Vec2{0, 700});
    Settle();
    CHECK(!FindNode("Emojis"));
    CHECK(Shows("4"));
}
