/*
 * Plays through the screens on which groups are filled, rearranged, deleted and chosen, with a
 * server that the tests can disconnect, hold back or change on behalf of another user. GroupsTest
 * adds shared steps to RoundTest. A test starts a game, taps and types by visible text or node
 * name, and then compares the screen, the route and the game itself, often through Names(). Where
 * a result arrives later, Settle or WaitUntil has to come before the check. Several tests change
 * the game or its ids while a form or question is open, to see that the answer still reaches the
 * right player or group.
 */
#include <fmt/format.h>

#include "Lark/GameSession/RoundTest.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Lark/Setup/Screens/Players/GamePlayersWidget.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Controls/Control.h"
#include "Stage/ScreenReader.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Game;
using namespace Lark::GameSession;
using namespace Lark::Setup;

namespace {

// Me is the id of the golfer who is signed in, Current the game, and Ids holds the players in
// order, so that Ids[1] is Guest 1.
struct GroupsTest : RoundTest {
    // The number of players includes the golfer: 4 gives the golfer and guests 1 to 3. The mode is
    // the last part of the route, and the checks on OpenRoute() depend on it.
    void OpenGroups(int64_t format, int players, std::string const& mode = "wizard")
    {
        Start(format, players);
        Open("/groupmanagement/" + mode);
        REQUIRE(Sees("Group 1"));
    }

    // The last names, group by group.
    std::string Names() const
    {
        // Each group begins with a bar and each name ends with a space, so "|me 2 3 |1 " means two
        // groups, and an empty group leaves a bare "|". The order within a group counts too.
        std::string text;
        for (auto const& group : Current->GetGroups()) {
            text += "|";
            for (auto const& entry : group->GetPlayersInOrder())
                text += entry.UserId == Me ? "me " : Current->GetPlayer(entry.UserId)->LastName + " ";
        }
        return text;
    }

    Api::UserObjectPtr Friend(size_t index) const
    {
        // The community also holds users who aren't friends, so the index counts friends only.
        // With too few of them, at() throws and the test fails.
        std::vector<Api::UserObjectPtr> friends;
        for (auto const& user : *Social::CommunityAPI::SessionUserCommunity()) {
            if (Social::CommunityAPI::IsFriend(user->UserId))
                friends.push_back(user);
        }
        return friends.at(index);
    }

    void TypeGuest(std::string const& lastName)
    {
        // Only fills in the form. The caller taps Create, and can set gender, handicap or e-mail
        // before that.
        Tap("Add temporary player");
        Type("First name", "Ada");
        Type("Last name", lastName);
    }

    void PickUp(std::string_view name)
    {
        // Leaves the screen waiting for a destination: the next tap goes to "Here", to another
        // player for a swap, or to CancelMove.
        Tap(name);
        Tap("Move player");
        REQUIRE(WaitUntil([&] { return FindNode("CancelMove") != nullptr; }));
    }

    void SwipeFirstCard()
    {
        // The height of the card is read from the scene, so nothing may be moving any more. The
        // swipe uncovers Delete, which opens a question that the caller has to answer.
        Settle();
        auto const start = FindNode("GroupName")->WorldPosition();
        Drag({900, start.Y}, {300, start.Y});
        TapNode("Delete");
    }
};

}

TEST_CASE_FIXTURE(GroupsTest, "A golfer who is found by name and a guest join the group, and the round starts")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 1);
    // A free place leads to the screen for adding players, where "1/4" counts the places taken in
    // this group.
    TapNode("Free");
    CHECK(Sees("1/4"));
    CHECK(Sees("Recently played with"));

    auto const partner = Friend(0);
    Type("Search players", partner->LastName());
    CHECK(Gone("Add temporary player"));
    Tap(partner->FullName());
    CHECK(Sees("2/4"));
    // The search has hidden the button for a temporary player, which TypeGuest needs next.
    TapNode("Search/Clear");

    TypeGuest("Byron");
    TapNode("Handicap");
    TapNode("ClearKey");
    PressBack(); // Nobody plays off scratch for want of a number.
    Settle();
    Tap("Female");
    TapNode("Create");
    CHECK(Sees("3/4"));
    Tap("Done");
    CHECK(Sees("Ada Byron"));
    TapNode("Free");
    Settle();
    CHECK(Stage::ScreenReader::FindText(GetScene(), "Ada Byron").size() == 1); // Though she is a recent partner by now.
    Tap("Done");
    Tap("Start round");
    Settle();
    CHECK(OpenRoute() == fmt::format("/enterscore/{}", Round()->Id()));
    CHECK(Names() == "|me " + partner->LastName() + " Byron ");
    auto const guest = Group()->GetPlayersInOrder().back();
    // A positive id is one that the server has given.
    CHECK(guest.UserId > 0);
    // The emptied handicap field ends as -54 and not as 0.
    CHECK(guest.Hcp == -54);
    CHECK(guest.TeeboxId == Round()->DefaultTeeboxId().Women);
}

TEST_CASE_FIXTURE(GroupsTest, "A former partner who only plays with friends is asked for friendship")
{
    // Both changes are made from the partner's side. Signing out and in again lets the golfer's
    // session begin with them.
    Server.ChangeUser("aino.korpela", R"({"AddToGameAudiencePolicy":"friends"})");
    Server.Send("aino.korpela", fmt::format("POST 2/user/me/relationship/{}/remove", Me));
    SignOut();
    SignIn();
    OpenGroups(GameFormat::StrokePlayIndividual, 1);
    TapNode("Free");
    REQUIRE(Sees("Recently played with"));
    Tap("Aino Korpela");
    Tap("Send request");
    Settle();
    // One request goes out, and the partner doesn't take a place in the meantime.
    CHECK(Server.Count("POST relationship/*/request") == 1);
    CHECK(Shows("1/4"));
}

TEST_CASE_FIXTURE(
    GroupsTest, "A former partner who has blocked the golfer isn't added, and the golfer hears who that is")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 1);
    TapNode("Free");
    REQUIRE(Sees("Aino Korpela"));
    // The block comes after the list is on the screen, so the name can still be tapped and the
    // refusal comes only on adding.
    Server.Send("aino.korpela", fmt::format("POST 2/user/me/relationship/{}/block", Me));
    Tap("Aino Korpela");
    CHECK(Sees("Aino Korpela can't be added"));
    Tap("OK");
    CHECK(Sees("1/4"));
}

TEST_CASE_FIXTURE(GroupsTest, "A friend who has changed the handicap meanwhile plays the round with the new one")
{
    // The test runs once for each subcase. With an empty answer for recent partners, the same
    // golfer is offered as a friend instead.
    SUBCASE("a recent partner") {}
    SUBCASE("from the list of friends") { Server.Replace("GET playedwith", "[]"); }
    OpenGroups(GameFormat::StrokePlayIndividual, 1);
    TapNode("Free");
    Settle();
    Tap("Done");
    // The lists have been shown once with the old handicap by now, so adding the friend has to
    // bring in the newer value.
    Server.Send("aino.korpela", "PATCH 2/user/me", R"({"Hcp":-23})");
    TapNode("Free");
    Settle();
    Tap("Aino Korpela");
    Settle();
    CHECK(Group()->GetPlayer(Server.UserId("aino.korpela")).Hcp == -23);
}

TEST_CASE_FIXTURE(
    GroupsTest, "A group that the server doesn't know is filled without a network, which may return meanwhile")
{
    // Four players fill the first group, so the only free places are in the group that is added
    // offline. Hence "0/4" below.
    Start(GameFormat::StrokePlayIndividual, 4);
    Server.Disconnect();
    GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    Open("/groupmanagement/wizard");
    TapNode("Free");
    CHECK(Sees("0/4"));
    TapNode("Unticked");
    CHECK(Sees("1/4"));
    TypeGuest("Byron");

    SUBCASE("It returns")
    {
        Server.Restore();
        // The group gets its server id while the guest's form is open. Create must still find the
        // group it was opened for.
        REQUIRE(!Await(GameManager::ForceIndependentSync()));
        REQUIRE(Current->Groups.back()->Id() > 0);
    }
    SUBCASE("It stays away") {}
    TapNode("Create");
    CHECK(Sees("2/4"));
    Tap("Done");
    Tap("Start round");
    CHECK(OpenRoute().starts_with("/enterscore/"));
    CHECK(Names().ends_with(" Byron "));
}

TEST_CASE_FIXTURE(
    GroupsTest, "Players are moved and swapped between groups, and the golfer's group stays the current one")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 4);
    Tap("Add group");
    CHECK(Sees("Group 2"));

    // A move can be given up with the button or with the back key. The latter must end the move
    // without leaving the screen.
    PickUp("Guest 1");
    TapNode("CancelMove");
    CHECK(Gone("Here"));
    PickUp("Guest 1");
    Settle(); // The menu has to be gone.
    PressBack();
    CHECK(Gone("Here"));
    CHECK(OpenRoute() == "/groupmanagement/wizard");

    PickUp("Guest 1");
    Tap("Here");
    Settle();
    // Guest 1 goes to the end of the second group, and the others close the gap.
    CHECK(Names() == "|me 2 3 |1 ");

    PickUp("Guest 1");
    // Tapping a player instead of a free place swaps the two: Guest 1 takes the golfer's first
    // place, and the golfer goes to the second group.
    Tap(Current->GetPlayer(Me)->FullName());
    Settle();
    CHECK(Names() == "|1 2 3 |me ");
    // The current group follows the golfer to the new place, or scores would be kept for the group
    // left behind.
    CHECK(GameManager::CurrentGroupId() == Current->Groups.back()->Id());
    CHECK_FALSE(FindNode("Swap"));
}

TEST_CASE_FIXTURE(GroupsTest, "A match that lacks a player starts only after a question, and its teams can be named")
{
    OpenGroups(GameFormat::MatchPlayBetterBall, 3);
    // Two teams of two need four players. With three, the empty place is marked.
    CHECK(Sees("Required"));
    TapNode("Modify");
    Type("Eagles");
    PressReturn();
    Settle();
    CHECK(Current->GetTeamByUserId(Me)->Name() == "Eagles");

    Tap("Start round");
    CHECK(Sees("Players are missing"));
    CHECK(OpenRoute() == "/groupmanagement/wizard");
    Tap("Continue");
    CHECK(WaitUntil([] { return OpenRoute().starts_with("/enterscore/"); }));
}

TEST_CASE_FIXTURE(GroupsTest, "The name of a team stays while it is typed, whatever the server answers")
{
    OpenGroups(GameFormat::MatchPlayBetterBall, 4);
    // The answer to "Eagles" is held back until "Hawks" is in the other field but not yet
    // confirmed with Return. Its arrival must not overwrite the text being typed.
    Server.Hold("PATCH game/*");
    TapNode("Modify");
    Type("Eagles");
    Tap("TEAM 2");
    Wait(5);
    Type("Hawks");
    Server.Release("PATCH game/*");
    Settle();
    PressReturn();
    Settle();
    CHECK(Shows("Eagles"));
    CHECK(Shows("Hawks"));
    CHECK(Current->GetTeams().back()->Name() == "Hawks");
}

TEST_CASE_FIXTURE(GroupsTest, "Deleting the only group empties it, and there is no going on without players")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 2, "edit");
    SwipeFirstCard();
    Tap("Keep it");
    Settle();
    CHECK(Names() == "|me 1 ");
    SwipeFirstCard();
    Tap("Confirm");
    Settle();
    // The single bar shows that the group itself remains, only without players.
    CHECK(Names() == "|");
    Tap("Done");
    CHECK(Sees("Players needed"));
}

TEST_CASE_FIXTURE(GroupsTest, "Who comes into a group during the question whether to delete it is asked about by name")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 3, "edit");
    Tap("Add group");
    REQUIRE(Sees("Group 2"));
    auto const second = Current->Groups.back()->Id();
    // Guest 2 starts out in the second group, so the first question concerns only the golfer and
    // Guest 1.
    REQUIRE(GroupLayout::MovePlayer(*Current, Round(), Ids[2], {.GroupId = second, .Order = 1}));
    Settle();
    REQUIRE(Names() == "|me 1 |2 ");

    SwipeFirstCard();
    CHECK(Sees("Delete the group?"));
    // Guest 2 joins the group while its question is open. Confirm therefore doesn't delete yet,
    // but leads to another question that names the newcomer.
    REQUIRE(GroupLayout::MovePlayer(*Current, Round(), Ids[2], {.GroupId = Group()->Id(), .Order = 3}));
    Tap("Confirm");
    CHECK(Sees("Guest 2"));
    Tap("Keep it");
    Settle();
    CHECK(Names() == "|me 1 2 |");

    SwipeFirstCard();
    Tap("Confirm");
    Settle();
    // Of the two groups, one empty one is left. Nobody has joined since this question opened, so
    // one confirmation is enough.
    CHECK(Names() == "|");
}

TEST_CASE_FIXTURE(GroupsTest, "A smaller group size is confirmed first, and neither hides nor moves anybody")
{
    OpenGroups(GameFormat::StrokePlayBetterBall, 3);
    Tap("Group settings");
    Tap("Group size");
    // One step down leads from 4 to 2 in this format.
    TapNode("Smaller");
    TapNode("SaveSize");
    CHECK(Sees("Some groups are larger"));
    CHECK(Round()->GroupSize() == 4);
    Tap("Confirm");
    Settle();
    CHECK(Round()->GroupSize() == 2);
    // All three stay in one group although its size is now 2, and the third must still be shown on
    // the screen.
    CHECK(Names() == "|me 1 2 ");
    Tap("Close");
    CHECK(Sees("Guest 2"));
}

TEST_CASE_FIXTURE(GroupsTest, "Removing a guest asks first")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 2);
    TapNode("Free");
    // Places count from 1 and the golfer has the first, so this is Guest 1.
    TapNode("Place2/Remove");
    CHECK(Sees("Remove this temporary player"));
    CHECK(Names() == "|me 1 ");
    TapNode("ConfirmButton");
    CHECK(WaitUntil([&] { return Names() == "|me "; }));
}

TEST_CASE_FIXTURE(GroupsTest, "A guest is removed although the server gives them their id during the question")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 1);
    // Without a server the guests have provisional ids, and the question about removal opens with
    // one of those. The sync replaces it before the answer.
    Server.Disconnect();
    TapNode("Free");
    TypeGuest("Byron");
    TapNode("Create");
    TypeGuest("Byron"); // His daughter has his name.
    Tap("Female");
    TapNode("Create");
    TapNode("Place2/Remove");
    CHECK(Sees("Remove this temporary player"));
    Server.Restore();
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    REQUIRE(Current->GetPlayers().back()->UserId > 0);
    TapNode("ConfirmButton");
    CHECK(WaitUntil([&] { return Names() == "|me Byron "; }));
    // Both guests are called Ada Byron, so only the gender tells that the first was removed and
    // the second kept.
    CHECK(Current->GetPlayers().back()->Gender == Gender::female);
    CHECK(Gone("Remove this temporary player"));
}

TEST_CASE_FIXTURE(GroupsTest, "The menu of a guest still leads to them when the server has given them their id")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 1);
    TapNode("Free");
    // Holding the answer keeps the guest on a provisional id until the menu is open. Its entries
    // must then work with the new id.
    Server.Hold("PATCH game/*");
    TypeGuest("Byron");
    TapNode("Create");
    Tap("Done");
    Tap("Ada Byron");
    REQUIRE(Sees("Player details"));
    Server.Release("PATCH game/*");
    Settle();
    REQUIRE(Current->GetPlayers().back()->UserId > 0);
    // Each subcase runs the test from the start, and the flag picks the menu entry to be tapped.
    bool isMoved = false;
    SUBCASE("to their card") {}
    SUBCASE("to another place") { isMoved = true; }
    Tap(isMoved ? "Move player" : "Player details");
    CHECK(Sees(isMoved ? "Cancel" : "Remove player"));
}

TEST_CASE_FIXTURE(GroupsTest, "A guest's address that belongs to a golfer offers that golfer")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 1);
    TapNode("Free");
    TypeGuest("Byron");
    Type("E-mail (optional)", Server.Email("henrik.sandell"));
    // Create doesn't add a guest here, but first offers the golfer to whom the address belongs.
    TapNode("Create");
    CHECK(Sees("Henrik Sandell"));
    Tap("Add this golfer");
    CHECK(Sees("2/4"));
    CHECK(Group()->HasPlayer(Server.UserId("henrik.sandell")));

    // The golfer is in the group by now, so the same address no longer leads to an offer and the
    // guest is created.
    TypeGuest("Sandell"); // His daughter.
    Type("E-mail (optional)", Server.Email("henrik.sandell"));
    TapNode("Create");
    CHECK(Sees("3/4"));
    CHECK(Sees("Ada Sandell"));
}

TEST_CASE_FIXTURE(GroupsTest, "The players of a competition are chosen before the first hole")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 3);
    CHECK(FindNode("ScoreTab"));
    // The competition is written straight into the local game. With the server disconnected, no
    // answer can replace it.
    Server.Disconnect();
    Current->Competition = {
        .Id = 7, .Players = {{Me, CompetitionStatus::JOINED}, {Ids[1], CompetitionStatus::ELIGIBLE}}};
    Open("/gamesetup/wizard");
    Tap("Next");
    CHECK(!FindNode("ScoreTab")); // The tabs would lead past the choice.
    // The first tap leads to the choice of players, since Guest 1 is eligible but hasn't joined.
    // Only the second tap, after the choice, opens the scores.
    Tap("Start round");
    CHECK(Sees("Has not joined the competition"));
    Tap("Guest 1");
    CHECK(Gone("Not selected"));
    CHECK(Current->Competition.IsJoined(Ids[1]));
    Tap("Start round");
    CHECK(OpenRoute().starts_with("/enterscore/"));
}

TEST_CASE_FIXTURE(GroupsTest, "The group picker lists groups that have players, and joins the chosen one")
{
    Start(GameFormat::StrokePlayIndividual, 2);
    // The second group gets Guest 1 and starts at hole 10, the third stays empty. The picker
    // should therefore leave out Group 3, and joining Group 2 should lead to hole 10.
    auto const second = GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    second->SetStartHole(10);
    REQUIRE(Current->AddPlayer(Round(), Ids[1], second, {}, nullptr, 0, Round()->DefaultTeeboxId().Men));
    GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    Settle();
    Open("/groupselection/join");
    Tap("Group 2");
    CHECK(Sees("Guest 1"));
    CHECK_FALSE(Shows("Group 3"));
    Tap("Join group");
    CHECK(OpenRoute().starts_with("/enterscore/"));
    CHECK(GameManager::CurrentGroupId() == Current->Groups[1]->Id());
    CHECK(GameManager::CurrentHole() == 10);

    Open("/groupmanagement/wizard");
    // Opened from the group screen, the picker has to return there when it is left without a
    // choice.
    Open("/groupselection/edit");
    PressBack();
    Settle();
    CHECK(OpenRoute() == "/groupmanagement/wizard");
    Open("/groupselection/edit");
    Tap("Group 1");
    Tap("Join group");
    Settle();
    CHECK(GameManager::CurrentGroupId() == Current->Groups[0]->Id());
}

TEST_CASE_FIXTURE(GroupsTest, "Who keeps the scores of one group and takes a place in another goes on with that one")
{
    Start(GameFormat::StrokePlayIndividual, 2);
    // Both players get 4 strokes on holes 1 to 3, so whoever joins their group goes on at hole 4.
    Enter(0, 1, 3, 4);
    Enter(1, 1, 3, 4);
    GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    Settle();
    SignOut();
    // This golfer has no place in the game and joins by code only to keep the scores.
    SignIn("henrik.sandell");
    REQUIRE(!Await(Games.Routing.JoinWithCode(Current->GameCode)));
    Tap("Join group");
    CHECK(GameManager::CurrentHole() == 4);
    auto const second = GameManager::Current()->Groups.back()->Id();
    Open("/gamesetup/groups/addplayer/" + std::to_string(second));
    Tap("Henrik Sandell");
    Settle();
    CHECK(GameManager::CurrentGroupId() == second);
    // The second group has no scores yet. Keeping hole 4 would carry over the progress of the
    // first.
    CHECK(GameManager::CurrentHole() == 1);
}

TEST_CASE_FIXTURE(GroupsTest, "The group picker names the game, and has a shadow while there are more groups below")
{
    Start(GameFormat::StrokePlayIndividual, 1);
    Open("/groupselection/join");
    CHECK(Sees("Saturday"));
    CHECK(!FindNode("BottomShadow"));

    Server.Disconnect();
    // Eight groups of one player each are added to the golfer's own, which is more than the screen
    // can show. They need players, because the picker leaves out empty groups.
    for (int index = 0; index < 8; ++index) {
        auto const group = GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
        REQUIRE(GroupLayout::AddPlayer(*Current, Round(), group, GameFixture::MakePlayer(9001 + index)));
    }
    Settle();
    CHECK(FindNode("BottomShadow"));
    // Dragging towards a larger Y scrolls down to the end of the list, where nothing is left for
    // the shadow to announce.
    Drag({540, 300}, {540, 1600});
    Settle();
    CHECK(!FindNode("BottomShadow"));
}

TEST_CASE_FIXTURE(GroupsTest, "The players widget shows sixteen players, and the rest on request")
{
    GameFixture large(GameFormat::StrokePlayIndividual);
    // The first ids run 9001, 9005, 9009, 9013 and 9017, which makes five groups of four, or 20
    // players.
    for (int first = 9001; first < 9020; first += 4)
        large.AddGroupOf({first, first + 1, first + 2, first + 3});
    auto const widget = Stage::Templates::Instantiate<GamePlayersWidget>("UI/Setup/Players/Widget", Canvas());
    auto const rowCount = [&] { return widget->GetNode()->GetComponentsInChildren<Social::UserElement>().size(); };
    widget->Setup(large.Game, large.Round);
    CHECK(rowCount() == 16);
    // The last button of the widget is the one that shows the remaining four.
    widget->GetNode()->GetComponentsInChildren<Stage::Button>().back()->Click();
    CHECK(rowCount() == 20);
    widget->Setup(large.Game, large.Round); // As after a score.
    CHECK(rowCount() == 20);
}

TEST_CASE_FIXTURE(GroupsTest, "The list of players shows those that it is handed, and goes back without any")
{
    Start(GameFormat::StrokePlayIndividual, 2);
    auto const before = OpenRoute();
    // The last part of the route is the key under which the players are looked up in the memory
    // cache. Nothing is stored there yet, so the route stays as it was.
    Open("/players/PlayerList");
    CHECK(OpenRoute() == before);
    Storage::MemoryCache::Set("PlayerList", Current->GetPlayers());
    Open("/players/PlayerList");
    CHECK(Sees("Guest 1"));
}

TEST_CASE_FIXTURE(GroupsTest, "The default starting hole and tee reach the groups and their players")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 2);
    // Turns the open wheel to a higher entry and confirms it. The position is read only after
    // settling, because the drag has to start on the wheel.
    auto const turnWheel = [&] {
        Settle();
        auto const middle = FindNode("Wheel")->WorldPosition();
        Drag({540, middle.Y}, {540, middle.Y + 130}, /*frames=*/60);
        Settle();
        TapNode("SetButton");
        Settle();
    };
    Tap("Group settings");
    Tap("Default starting hole");
    turnWheel();
    CHECK(Round()->StartHole() > 1);
    CHECK(Group()->StartHole() == Round()->StartHole());
    // Without scores, the current hole follows the starting hole.
    CHECK(GameManager::CurrentHole() == Round()->StartHole());
    // Holes 1 to 9 are filled for both players, so the current hole is 10 and a new starting hole
    // must not change that.
    for (int player : {0, 1})
        Enter(player, 1, 9, 4);
    Tap("Default starting hole");
    turnWheel();
    CHECK(GameManager::CurrentHole() == 10); // The scores go on.

    auto const guestsTee = [&] { return Group()->GetPlayer(Ids[1]).TeeboxId; };
    auto const before = guestsTee();
    Tap("Tee for men");
    turnWheel();
    // Setting the wheel isn't enough: players keep their tee until the change is confirmed.
    CHECK(guestsTee() == before);
    TapNode("ConfirmButton");
    Settle();
    CHECK(guestsTee() != before);
    CHECK(Round()->DefaultTeeboxId().Men == guestsTee());
}

TEST_CASE_FIXTURE(GroupsTest, "Somebody else's community doesn't change the friends that are offered")
{
    OpenGroups(GameFormat::StrokePlayIndividual, 1);
    // Without the recent partners, the list shows the friends from the golfer's own community,
    // which is what the test is about.
    Server.Fail("GET *played*");
    TapNode("Free");
    Settle();
    auto const before = Screen();
    REQUIRE(Shows("Friends"));
    // Loading the community of another user must not replace the session's own, so the whole
    // screen is compared with its earlier state.
    REQUIRE(!Await(Social::CommunityAPI::UserCommunityByID(Friend(0)->UserId)).HasError());
    Settle();
    CHECK(Screen() == before);
}
