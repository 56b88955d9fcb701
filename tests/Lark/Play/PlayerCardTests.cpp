/*
 * Tests the card of a golfer in a game: the handicap, the buttons for removal and friendship, and
 * what it shows without a network or when the player is locked. The fixture starts a round with a
 * guest and opens the page of the group, from where OpenCard taps its way to the card. Other tests
 * call PlayerCard::Open themselves, with the type that shows a tournament handicap. Changes are
 * mostly checked in the game and not on the screen.
 */
#include "Lark/Play/Screens/Players/PlayerCard.h"

#include "Lark/GameSession/RoundTest.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::GameSession;
using Play::PlayerCard;
using Play::PlayerCardType;

namespace {

struct CardTest : RoundTest {
    CardTest()
    {
        Start(Game::GameFormat::StrokePlayIndividual, 2);
        Open("/groupmanagement/wizard");
    }
    void OpenCard(std::string_view name)
    {
        Tap(name);
        Tap("Player details");
        REQUIRE(Sees("Tee box"));
        Settle();
    }
    // Looked up at each call, because a reference kept from before an answer of the server would
    // belong to a player who has since been replaced.
    Game::PlayerRef Guest() const { return Group()->GetPlayer(Ids[1]); }
    void TypeHandicap(std::string const& text)
    {
        TapNode("Handicap");
        Settle();
        Type(text);
        PressReturn();
        Settle();
    }
};

}

TEST_CASE_FIXTURE(CardTest, "A guest's card changes the handicap and removes the guest, without asking for a profile")
{
    OpenCard("Guest 1");
    CHECK(Shows("Primary game handicap"));
    CHECK(!Shows("Side Game Handicap"));
    CHECK(!FindNode("Community"));
    TypeHandicap("+2.5");
    // The sign depends on the plus: "+2.5" is kept as 2.5, while a plain "18" is kept as -18.
    CHECK(Guest().Hcp == 2.5);
    TypeHandicap("18"); // The server's answer has replaced the group and the player.
    CHECK(Guest().Hcp == -18);
    TypeHandicap("+"); // Not a number yet.
    CHECK(Guest().Hcp == -18);
    CHECK(FindNode("Index")->GetComponent<Stage::Label>()->Text() == "18.0");

    auto const score = std::make_shared<Game::HoleScore>();
    score->RoundId = GameManager::CurrentRoundId();
    score->UserId = Ids[1];
    score->HoleNumber = 1;
    score->Strokes = 5;
    // With a score on hole 1 the guest has something to lose. The card asks first, and the guest
    // stays in the group until Confirm is tapped.
    Current->TryAddHoleScore(score, /*ignoreEvents=*/false);
    Tap("Remove player");
    CHECK(Sees("The whole round: Guest 1"));
    CHECK(Guest().IsValid());
    Tap("Confirm");
    CHECK(Gone("Guest 1"));
    CHECK(!Guest().IsValid());
}

TEST_CASE_FIXTURE(CardTest, "Without a network the card of another golfer opens without a complaint")
{
    auto const golfer = Game::GameFixture::MakePlayer(Server.UserId("javier.olmedo"));
    REQUIRE(Current->AddPlayer(Round(), golfer, Group(), -10.0, nullptr, 0, /*addToNewTeam=*/false,
        Handicaps::WHSRoundStatus::NONE, Round()->DefaultTeeboxId().Men));
    // Lets the addition of the player finish before the connection for users is cut.
    Settle();
    Server.Disconnect("GET users");
    OpenCard("Javier Olmedo");
    // A failure that is reported comes with an OK to tap, as the failed friend request below does.
    CHECK(!Shows("OK"));
}

TEST_CASE_FIXTURE(CardTest, "Without a network an organiser can still edit and remove a player")
{
    auto const stranger = Game::GameFixture::MakePlayer(Server.UserId("javier.olmedo"));
    Server.Disconnect("GET users");
    PlayerCard::Open({.Type = PlayerCardType::Multiround,
        .Event = Current,
        .Player = stranger,
        .OnRemove = [](Game::PlayerPtr const&) {},
        .SetsTournamentHandicap = true});
    Settle();
    CHECK(!Shows("OK"));
    CHECK(Shows("Tournament handicap"));
    CHECK(Shows("Remove player"));
}

TEST_CASE_FIXTURE(CardTest, "A keypad that is closed without typing leaves the handicap round on")
{
    auto const status = Handicaps::WHSRoundStatus::TOGGLED_ON;
    // Kept in a variable so that it lives until the test ends, and covers both the status set on
    // the next line and the check on the last.
    auto const limiter = GameManager::RegisterAutoSyncLimiter();
    Current->UpdateGroupPlayer(Current->GetPlayer(Ids[1]), Group()->Id(), {}, status, 0);
    OpenCard("Guest 1");
    CHECK(Shows("Handicap round"));
    TapNode("Handicap");
    Settle();
    // Return with nothing typed must not count as a new handicap, which is why the status has to
    // come through unchanged.
    PressReturn();
    Settle();
    CHECK(Guest().HcpStatus == status);
}

TEST_CASE_FIXTURE(CardTest, "The card of a player in the competition is locked, also for the creator")
{
    // Puts the guest into a competition before the card is opened. Having started the game doesn't
    // get the golfer past the lock.
    Current->Competition = {.Id = 1, .Players = {{Ids[1], Game::CompetitionStatus::JOINED}}};
    OpenCard("Guest 1");
    CHECK(Shows("can only be edited by the game organizer"));
    CHECK(Shows("Weekly competition"));
    CHECK(!Shows("Remove player"));
}

TEST_CASE_FIXTURE(CardTest, "A friend request that fails can be sent again")
{
    auto const stranger = Game::GameFixture::MakePlayer(Server.UserId("javier.olmedo"));
    PlayerCard::Open({.Type = PlayerCardType::Multiround, .Event = Current, .Player = stranger});
    CHECK(Sees("Tournament handicap"));
    Server.Fail("relationship/*/*");
    Tap("Send friend request");
    Tap("OK");
    Server.Restore();
    Tap("Send friend request");
    Settle();
    CHECK(Shows("Request sent"));
    // The failed request is counted as well, so 2 stands for one failure and one success.
    CHECK(Server.Count("relationship/*/*") == 2);
}

TEST_CASE_FIXTURE(CardTest, "In a tournament the card asks before it removes a player who has a group")
{
    int removals = 0;
    PlayerCard::Open({.Type = PlayerCardType::Multiround,
        .Event = Current,
        .Player = Current->GetPlayer(Ids[1]),
        .OnRemove = [&](auto const&) { ++removals; }});
    Tap("Remove player");
    CHECK(Sees("rounds still to come"));
    // Going back answers the question with no. The player stays and OnRemove isn't called, so the
    // count ends at 1 although Remove player is tapped twice.
    PressBack();
    Settle();
    CHECK(Guest().IsValid());
    Tap("Remove player");
    Tap("Confirm");
    Settle();
    // OnRemove does nothing here but count, so it is the card itself that has taken the player out
    // of the game.
    CHECK(!Guest().IsValid());
    CHECK(removals == 1);
}

TEST_CASE_FIXTURE(CardTest, "A card doesn't stay over the page that a link opens")
{
    OpenCard("Guest 1");
    Open("/notifications");
    CHECK(Gone("Tee box"));
}
