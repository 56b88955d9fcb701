/*
 * Checks how an organiser puts players into teams, and players or teams into the groups of a
 * round. A case builds a tournament, opens the page, selects one place and then another, and
 * compares the seating as text, often a second time after a reload to see that the server agrees.
 * Between those steps the cases hold answers back, cut the network or change the game directly as
 * another device would. The first selection is remembered by the page, so the order of the Choose
 * and Tap calls is part of each scenario.
 */
#include "Lark/Tournaments/PlacingTest.h"

#include <map>
#include <set>

#include "Core/Format.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Operations/GameInvariants.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/GameSession/TestGame.h"
#include "Lark/Controls/Input/Pickers/PickerInt.h"
#include "Lark/Play/Screens/Entry/ScoreLines.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Setup/Screens/Round/GroupSettingsComponent.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Tournaments/Services/GroupPlacing.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"

using namespace Lark;
using namespace Lark::Tournaments;
using namespace Lark::Game::GameFormat;
namespace GameManager = GameSession::GameManager;

namespace {

struct TeamsTest : PlacingTest {
    // Pairs of the guests 1 and 2, 3 and 4, and so on. The golfer has no team.
    void MakePairs(int count, int64_t format = StrokePlayBetterBall)
    {
        // One more than the pairs need, for the golfer: three pairs make seven players. The guests
        // are added in order and no team is named, so consecutive numbers become partners.
        auto const game = MakeTournament(format, 2 * count + 1);
        for (int number = 1; number <= 2 * count; ++number)
            UserTournamentUtils::AddPlayerToTeam(game, Named(std::to_string(number)), nullptr, 0);
        Reload();
    }

    Game::GroupPlacementData TeamSlotOf(std::string const& name) const
    {
        auto const player = Named(name);
        // A place on the page of teams is told by player, team and order. On the page of groups,
        // ChooseTeam below gives the group in place of the player.
        return {.UserId = player->UserId, .TeamId = player->Team.Id, .Order = player->Team.Order};
    }

    // The team of that player, or a free place of the group.
    void ChooseTeam(std::string const& name)
    {
        auto const player = Named(name);
        // There is no group while the team is still in the pool. Group and order are then sent as
        // 0.
        auto const group = Current().GetGroupByUserId(GameManager::CurrentRoundId(), player->UserId);
        Choose({.GroupId = group ? group->Id() : 0,
            .TeamId = player->Team.Id,
            .Order = group ? group->GetPlayer(player->UserId).Order : 0});
    }
    void PlaceTeam(std::string const& name, size_t group)
    {
        Settle();
        ChooseTeam(name);
        // A group without a team stands for its free place, so the team selected before moves
        // there.
        Choose({.GroupId = Groups().at(group)->Id()});
        Settle();
    }

    void GroupThreePairs()
    {
        MakePairs(3);
        Open("/multiround/groupmanagement/teams");
        REQUIRE(Sees("Team pool (3)"));
        AddGroup();
        PlaceTeam("1", 0);
        PlaceTeam("3", 0);
        PlaceTeam("5", 1);
        // The first group is full with two pairs, the second has room for one more, and the golfer
        // is left without a team. The cases that start from here rely on this.
        REQUIRE(Seats() == "1 2 3 4|5 6");
    }
};

}

// ---- Teams

TEST_CASE_FIXTURE(TeamsTest, "One tap on a free slot, and the pool fills the team; a late id doesn't lose the slot")
{
    MakeTournament(StrokePlayBetterBall, 3);
    // With the server held, the new team has no lasting id yet when its slot is selected. The
    // selection has to survive the change of id.
    Server.Hold();
    Open("/multiround/teammanagement");
    Tap("Add player");
    CHECK(Sees("Pick a player below"));
    Server.Release();
    Settle();
    REQUIRE(Current().Teams.front()->Id > 0);
    TapPool(2);
    CHECK_FALSE(Shows("Pick a player below"));
    CHECK(Shows("Player pool (1)"));

    // Nothing is selected now, so this tap picks the golfer, the last one in the pool. The tap on
    // slot 1 then puts them in the place of guest 1.
    TapPool();
    TapNode("List/Slot1"); // Whoever is there goes back to the pool.
    Reload();
    CHECK(Named("me")->Team.Order == 1);
    CHECK(Named("2")->Team.Order == 2);
    CHECK(Named("1")->Team.Id == 0);

    TapNode("List/Slot2");
    TapPool(); // Nothing: a team's player stays selected.
    Tap("Back to pool");
    CHECK(Sees("Player pool (2)"));
}

TEST_CASE_FIXTURE(TeamsTest, "A team keeps the name that is typed while the server answers, as text")
{
    MakeTournament(StrokePlayBetterBall, 2);
    Server.Hold();
    Open("/multiround/teammanagement");
    TapNode("Rename");
    Type("<i>Sand");
    // The answer arrives in the middle of typing. It mustn't reset the field, or " Savers" would
    // be added to the wrong text.
    Server.Release();
    Settle();
    Type(" Savers");
    PressReturn();
    Reload();
    CHECK(Current().Teams.front()->Name() == "<i>Sand Savers");
    CHECK(Sees("<i>Sand Savers"));

    Tap("Add team");
    CHECK(Sees("Teams (2)"));
}

TEST_CASE_FIXTURE(TeamsTest, "The groups follow the teams, whenever the server answers and however the page is left")
{
    GroupThreePairs();
    Open("/multiround/teammanagement");
    REQUIRE(Sees("Teams (3)"));
    // Swapping 2 and 3 makes the teams 1/3 and 2/4, and the seats follow as "1 3 2 4". The second
    // pass swaps them back, with the slots read anew because both players have moved.
    for (std::string const seats : {"1 3 2 4|5 6", "1 2 3 4|5 6"}) { // Partners stay together, there and back.
        Choose(TeamSlotOf("2"));
        Choose(TeamSlotOf("3"));
        CHECK(Seats() == seats);
    }
    // Guests 1 and 6 change places, so the teams are now 6/2, 3/4 and 5/1.
    Choose(TeamSlotOf("1"));
    Choose(TeamSlotOf("6"));
    Reload();
    // The first team in the list is 6/2. Removing it empties the first two seats, while 3 and 4
    // keep theirs, hence "- - 3 4|5 1" at the end.
    SwipeAndDelete("TeamName");
    REQUIRE(Sees("will be removed"));
    Tap("Confirm");
    CHECK(Sees("Teams (2)"));
    PressBack();
    Reload();
    CHECK(Seats() == "- - 3 4|5 1");
    CHECK(Game::GameInvariants::FindFaults(Current()).empty());
}

TEST_CASE_FIXTURE(TeamsTest, "Shuffling deals everybody out to teams of the format's size, and asks once there are any")
{
    // Sorts the players by the id of their team. The key 0 collects those without one, so its
    // absence means that everybody was dealt out.
    auto const teamsOfPlayers = [] {
        std::map<int64_t, std::set<int64_t>> teams;
        for (auto const& player : Current().GetPlayers())
            teams[player->Team.Id].insert(player->UserId);
        return teams;
    };
    auto const shuffle = [&] {
        Settle();
        // Calls the page's handler by its name, looked up through the view's component type.
        // Renaming the handler therefore breaks this test at run time and not in the build.
        auto* const view = Shell::RouteViewController::CurrentView();
        auto const& type = *Stage::ComponentType::Of(*view);
        REQUIRE(type.Members()->FindHandler("RandomizeTeams")->Call(type.ObjectOf(view)));
    };
    MakeTournament(StrokePlayBetterBall, 3);
    Open("/multiround/teammanagement");
    shuffle();
    CHECK(Sees("Teams (2)"));
    Reload();
    auto const first = teamsOfPlayers();
    // Three players in teams of two need two teams, one of them with a single player.
    CHECK(first.size() == 2);
    CHECK_FALSE(first.contains(0));

    // A draw may happen to give the same teams again, so it is repeated until they differ, at most
    // 20 times. From the second shuffle on there are teams to lose, hence the question each time.
    for (int draw = 0; draw < 20 && teamsOfPlayers() == first; ++draw) {
        shuffle();
        REQUIRE(Sees("drawn anew"));
        Tap("Confirm");
        Reload();
    }
    CHECK(teamsOfPlayers() != first);
    CHECK(Current().GetTeams().size() == 2);
    CHECK(Game::GameInvariants::FindFaults(Current()).empty());
}

TEST_CASE_FIXTURE(TeamsTest, "A player whom another device moves while they are selected is put down")
{
    MakePairs(3);
    Open("/multiround/teammanagement");
    REQUIRE(Sees("Teams (3)"));
    Choose(TeamSlotOf("1"));
    // Guest 1 changes teams behind the page's back while being selected there.
    UserTournamentUtils::AddPlayerToTeam(GameManager::Current(), Named("1"), nullptr, 0); // As an answer.
    Settle();
    auto const team = Named("3")->Team.Id;
    Choose(TeamSlotOf("3"));
    // Had guest 1 still been selected, the tap on guest 3 would have swapped the two and changed
    // this team.
    CHECK(Named("3")->Team.Id == team);
}

TEST_CASE_FIXTURE(TeamsTest, "A handicap that was set for one round outlasts a change of other teams")
{
    GroupThreePairs();
    // Guest 3 is in neither of the teams that change below, but shares a group with one of them.
    // Rebuilding that group mustn't reset the handicap.
    Current().UpdateGroupPlayer(Named("3"), Groups()[0]->Id(), -3.0, Handicaps::WHSRoundStatus::NONE, 0);
    Reload();
    Open("/multiround/teammanagement");
    REQUIRE(Sees("Teams (3)"));
    Choose(TeamSlotOf("1"));
    Choose(TeamSlotOf("6"));
    PressBack();
    Reload();
    CHECK(Groups()[0]->GetPlayer(Named("3")->UserId).Hcp == -3.0);
}

TEST_CASE_FIXTURE(TeamsTest, "A substitute plays the rounds to come, and a round that is over stays as it was")
{
    GroupThreePairs();
    // A copy of team and order, so that it can still be compared after guest 1 has left the team,
    // and its id used after the team is deleted.
    auto const team = Named("1")->Team;
    // Guest 1 has the better ball of the team, 3 against the partner's 9. Losing the former
    // player's score would thus show in the result.
    for (auto const& [name, strokes] : {std::pair("1", 3), {"2", 9}, {"3", 4}, {"4", 5}})
        Testing::EnterScore(Current(), Named(name)->UserId, 1, strokes);
    Reload();
    auto const resultOfTeam = [&] {
        // Loads the current game into the engine before asking, so that the answer reflects the
        // latest change.
        REQUIRE(!Game::GameEngineBridge::LoadGame(Current(), GameManager::CurrentRoundId(), 0));
        return Game::GameEngineBridge::GetResult(team.Id, 1, /*primary=*/true);
    };
    // The group's teams, the players whose scores can be entered, those of the team, and the card that its former player
    // finds.
    auto const shownOfRound = [&] {
        auto const& game = Current();
        auto const roundId = GameManager::CurrentRoundId();
        std::string text;
        for (auto const& inGroup : GroupPlacing::GetTeams(game, *Groups()[0]))
            text += std::to_string(inGroup->Id) + ": ";
        for (auto const& block : Play::ArrangeGroup(game, *game.GetRoundById(roundId), *Groups()[0])) {
            for (auto const& line : block.Lines)
                text += line.Title + " " + line.Subtitle + ", ";
        }
        text += Setup::GameHelper::BuildFormatSubtitleForTeamGame(&game, roundId, team.Id, "nobody",
            /*isPrimary=*/true, /*isHandicapsDisabled=*/true, /*addFirstName=*/true, ", ");
        // Reads what the engine loaded last, so resultOfTeam has to be called before this, as it
        // is throughout the case.
        auto const leaderboard = Game::GameEngineBridge::GetLeaderboard(/*primary=*/true);
        auto const cards =
            GameSession::LeaderboardWrapperExtensions::GetScorecards(*leaderboard, game, roundId, Named("1")->UserId)
                .Cards;
        return text + (cards.empty() ? ": no card" : ": a card");
    };
    auto const result = resultOfTeam();
    auto const shown = shownOfRound();
    CHECK(shown.ends_with(": a card"));
    // What the round shows was recorded above, before closing. From here on, changes to the teams
    // mustn't alter it.
    REQUIRE(!Await(GameManager::ToggleCloseRound(GameManager::CurrentRoundId(), /*close=*/true)));

    Open("/multiround/teammanagement");
    // The golfer comes from the pool and takes the place of guest 1, who goes back there. Then 2
    // and 4 swap, which changes the other team of the same group too.
    Choose({.UserId = Me});
    Choose(TeamSlotOf("1"));
    Choose(TeamSlotOf("2"));
    Choose(TeamSlotOf("4"));
    // The first pass checks the game as the page has left it, the second the same after the page
    // is closed and the server's state loaded.
    for (bool isFromServer : {false, true}) {
        INFO(isFromServer);
        CHECK(Named("me")->Team == team);
        CHECK(Named("1")->Team.Id == 0);
        CHECK(Seats() == "1 2 3 4|5 6");
        CHECK(resultOfTeam() == result);
        CHECK(shownOfRound() == shown);
        if (isFromServer)
            break;
        PressBack();
        Reload();
    }
    CHECK(Game::GameInvariants::FindFaults(Current()).empty());

    Open("/multiround/groupmanagement/teams");
    CHECK(Sees("The round is completed"));
    CHECK_FALSE(Shows("Add team"));
    TapNode("Team1");
    CHECK(Sees("Done")); // The players' cards.
    Tap("Done");

    // The organiser hasn't played, and corrects the cards all the same.
    Open(Format::Text("/roundsummaryview/{0}/{1}", GameManager::CurrentRoundId(), Named("1")->UserId));
    Settle();
    Tap("Edit");
    Tap("Scores and stat");
    CHECK(WaitUntil([] { return OpenRoute().starts_with("/editscores/"); }));

    // First the one team goes, then the rest. The closed round has to show its result without the
    // teams it was played in.
    for (bool areAllDeleted : {false, true}) {
        INFO(areAllDeleted);
        if (areAllDeleted)
            Current().DeleteTeams(/*ignoreEvent=*/true);
        else
            Current().DeleteTeam(Current().GetTeamById(team.Id), /*ignoreEvent=*/true);
        CHECK(resultOfTeam() == result);
        CHECK(shownOfRound() == shown);
    }
}

// ---- Groups of teams

TEST_CASE_FIXTURE(TeamsTest, "Teams swap and move with their handicaps, and never into a full group")
{
    GroupThreePairs();
    Current().UpdateGroupPlayer(Named("1"), Groups()[0]->Id(), -3.0, Handicaps::WHSRoundStatus::NONE, 0);
    Settle();
    // Two teams selected one after the other change places, and the handicap of guest 1 goes along
    // into the other group.
    ChooseTeam("1");
    ChooseTeam("5");
    CHECK(Seats() == "5 6 3 4|1 2");
    CHECK(Groups()[1]->GetPlayer(Named("1")->UserId).Hcp == -3.0);

    // The first group has four players, 5 6 3 4, so the team of guest 1 has to stay where it is.
    PlaceTeam("1", 0); // Another phone has filled it, say.
    CHECK(Seats() == "5 6 3 4|1 2");
    // The second group still has two free places after 1 and 2, so here the same move succeeds.
    PlaceTeam("5", 1);
    CHECK(Seats() == "- - 3 4|1 2 5 6");

    ChooseTeam("3");
    Tap("Back to pool");
    CHECK(Sees("Team pool (1)"));
    TapNode("PoolHead");
    CHECK(Sees("Some players have no team yet"));

    // The first group lost its last team to the pool. The list counts one group, so the empty one
    // is left out.
    Open("/multiround/groupslist");
    CHECK(Sees("Groups (1)"));
}

// ---- Groups of players

TEST_CASE_FIXTURE(PlacingTest, "Players fill a group slot by slot, move and swap, and can score at once")
{
    MakeTournament(StrokePlayIndividual, 6);
    Open("/multiround/groupmanagement/individual");
    TapNode("List/Slot1");
    // One selected slot is enough for four taps: after each player the selection goes on to the
    // next free slot.
    TapPool(4);
    CHECK(Seats() == "1 2 3 4");
    CHECK_FALSE(Shows("Pick a player below"));
    AddGroup();
    // Starts at the second slot, so the first stays free and the last two players get slots 2 and
    // 3.
    ChooseSlot(1, 2);
    TapPool(2);
    CHECK(Seats() == "1 2 3 4|- 5 me");

    Current().UpdateGroupPlayer(Named("1"), Groups()[0]->Id(), -3.0, Handicaps::WHSRoundStatus::NONE, 0);
    // Two taken slots swap, 1 with 5. After that a free slot is chosen first and guest 4 second,
    // which moves 4 into it: "5 2 3|4 1 me".
    ChooseSlot(0, 1);
    ChooseSlot(1, 2);
    ChooseSlot(1, 1);
    ChooseSlot(0, 4);
    CHECK(Seats() == "5 2 3|4 1 me");
    // Guest 1 goes to the pool and from there into the other group. The handicap set for the round
    // has to survive this detour as well.
    ChooseSlot(1, 2);
    Tap("Back to pool");
    ChooseSlot(0, 4);
    TapPool();
    CHECK(Seats() == "5 2 3 1|4 - me");
    CHECK(Groups()[0]->GetPlayer(Named("1")->UserId).Hcp == -3.0);
    for (auto const& group : Groups()) // The organiser may leave the page open.
        CHECK(group->GetEligiblePlayersInOrder(Current(), *Current().Rounds[0]).size() == group->GetPlayers().size());

    PressBack();
    Reload();
    std::set<std::pair<int64_t, int>> teamSlots;
    for (auto const& player : Current().Players) {
        // Players of an individual format have teams too. Six different pairs of team and order
        // for six players mean that no two share a place.
        CHECK(player->Team.Id > 0);
        teamSlots.emplace(player->Team.Id, player->Team.Order);
    }
    CHECK(teamSlots.size() == 6);
}

TEST_CASE_FIXTURE(
    PlacingTest, "What is selected is put down by the back key, and once another device has taken the place")
{
    MakeTournament(StrokePlayIndividual, 3);
    Open("/multiround/groupmanagement/individual");
    auto const page = OpenRoute();
    ChooseSlot(0, 1);
    REQUIRE(Sees("Pick a player below"));
    // The first press of the back key only puts down the selection, so the route has to be the
    // same afterwards.
    PressBack();
    CHECK(Gone("Pick a player below"));
    CHECK(OpenRoute() == page);

    ChooseSlot(0, 1);
    Groups()[0]->AddPlayer(
        Named("me"), 0, /*order=*/1, Handicaps::WHSRoundStatus::NONE, /*teeboxId=*/0); // As an answer.
    Settle();
    // The slot was taken while it was selected, so the selection is gone and this tap places
    // nobody. Otherwise guest 1 would push out the golfer.
    TapPool();
    CHECK(Seats() == "me");
}

TEST_CASE_FIXTURE(PlacingTest, "A group that finishes while the organiser is asked about its removal stays")
{
    MakeTournament(StrokePlayIndividual, 3);
    Open("/multiround/groupmanagement/individual");
    TapNode("List/Slot1");
    TapPool(2);
    Reload();
    // The case runs from its start for either subcase, so the removal of one group and that of all
    // are both tried on a fresh tournament.
    SUBCASE("alone") { SwipeAndDelete("GroupName"); }
    SUBCASE("with all others")
    {
        Tap("icon:tune");
        Tap("Remove all groups");
    }
    REQUIRE(Sees("Confirm"));
    Testing::EnterScore(Current(), Named("1")->UserId, 1, 5); // On another phone.
    // The group is closed after the question was put, so the check has to be made on confirming
    // and not just before asking.
    Groups()[0]->Status = Game::RoundGroupStatus::Closed;
    Tap("Confirm");
    CHECK(Sees("This group has finished"));
    Tap("OK");
    Reload();
    CHECK(Seats() == "1 2");
}

TEST_CASE_FIXTURE(
    PlacingTest, "A group that plays takes who comes late, and lets anybody go with their scores until it has finished")
{
    MakeTournament(StrokePlayIndividual, 6);
    Open("/multiround/groupmanagement/individual");
    TapNode("List/Slot1");
    TapPool(2);
    Settle();
    for (int const hole : {1, 2, 3})
        Testing::EnterScore(Current(), Named("1")->UserId, hole, 5);
    Reload();
    Settle();
    ChooseSlot(0, 3);
    TapPool();
    CHECK(Seats() == "1 2 3");
    PressBack();
    Reload();
    CHECK(Seats() == "1 2 3");
    // The group has scores on holes 1 to 3, so who joins now begins at hole 4.
    CHECK(Groups()[0]->GetPlayer(Named("3")->UserId).FirstHole == 4);

    Open("/multiround/groupmanagement/individual");
    Settle();
    // Guest 2 leaves and guest 1 moves to a new group, although the group is playing. Guest 3
    // keeps slot 3, and the three scores go with guest 1.
    ChooseSlot(0, 2);
    Tap("Back to pool");
    AddGroup();
    ChooseSlot(0, 1);
    ChooseSlot(1, 2);
    CHECK(Seats() == "- - 3|- 1");
    PressBack();
    Reload();
    CHECK(Seats() == "- - 3|- 1");
    CHECK(Current().GetHoleScoresByUserId(GameManager::CurrentRoundId(), Named("1")->UserId).size() == 3);

    // Once the group is closed, the same move that worked a moment ago is refused.
    Groups()[1]->Status = Game::RoundGroupStatus::Closed;
    Open("/multiround/groupmanagement/individual");
    Settle();
    ChooseSlot(1, 2);
    Tap("Back to pool");
    CHECK(Sees("This group has finished"));
}

TEST_CASE_FIXTURE(TeamsTest, "A partner who comes late plays in the group of the team, and can be taken back")
{
    auto const game = MakeTournament(StrokePlayBetterBall, 4);
    // The guests 1 and 2 fill a team and 3 is alone in the next, which leaves a place for the
    // golfer to take later.
    for (auto const* const name : {"1", "2", "3"})
        UserTournamentUtils::AddPlayerToTeam(game, Named(name), nullptr, 0);
    Reload();
    Open("/multiround/groupmanagement/teams");
    PlaceTeam("1", 0);
    PlaceTeam("3", 0);
    REQUIRE(Seats() == "1 2 3");
    for (auto const* const name : {"1", "2", "3"})
        Testing::EnterScore(Current(), Named(name)->UserId, 1, 5);
    Reload();
    // The golfer joins the team in the first pass and is taken out in the second. Each time the
    // seating is checked at once and again after a reload.
    for (bool const isIn : {true, false}) {
        Open("/multiround/teammanagement");
        Settle();
        if (isIn) {
            Choose({.UserId = Me});
            // Order 2 is the free place beside guest 3. The group's seat has to follow, though it
            // has begun to play.
            Choose({.TeamId = Named("3")->Team.Id, .Order = 2});
        } else {
            Choose(TeamSlotOf("me"));
            Tap("Back to pool");
        }
        CHECK(Seats() == (isIn ? "1 2 3 me" : "1 2 3"));
        PressBack();
        Reload();
        CHECK(Seats() == (isIn ? "1 2 3 me" : "1 2 3"));
    }
}

TEST_CASE_FIXTURE(PlacingTest, "Hiding full groups counts only who is there, and a removed group frees its players")
{
    MakeTournament(StrokePlayIndividual, 5);
    Open("/multiround/groupmanagement/individual");
    TapNode("List/Slot1");
    TapPool(4);
    // Holds the server so that the removal of guest 1 is known on this phone alone when full
    // groups are hidden. Three are left in the group, so it has to stay visible.
    Server.Hold();
    TapNode("List/Slot1");
    Tap("Back to pool");
    Tap("icon:tune");
    Tap("Hide full groups");
    PressBack();
    CHECK(Sees("Guest 2"));
    Server.Release();

    SwipeAndDelete("GroupName");
    Tap("Confirm");
    CHECK(Sees("Player pool (5)"));
    // The sole group was removed, yet one is there: the round isn't left without any.
    CHECK(Groups().size() == 1);
}

TEST_CASE_FIXTURE(PlacingTest, "A new group gets the hole that was chosen while the server gave it its id")
{
    MakeTournament(StrokePlayIndividual, 2);
    Open("/multiround/groupmanagement/individual");
    Settle();
    // Without the server the new group can't get its id. The notice about that is dismissed, and
    // the picker for its start is opened before the id arrives.
    Server.Disconnect();
    Tap("Add group");
    Settle();
    Tap("OK");
    auto const start = FindNode("List")->GetComponentsInChildren<Setup::GroupSettingsComponent>().back();
    start->SetStartingHoleAndTeeTime();
    Settle();
    Server.Restore();
    // Now the group gets its id while the picker is open. The hole chosen there still has to reach
    // this group.
    REQUIRE(!Await(GameManager::ForceRefreshCurrentGame()));
    Settle();
    // Sets the picker to hole 10 within 1 to 18, in place of turning it by hand.
    FindNode("Hole")->GetComponent<Controls::PickerInt>()->Setup("", 1, 18, {}, {}, 0, 10);
    TapNode("DoneButton");
    Reload();
    CHECK(Groups().back()->StartHole() == 10);
}

TEST_CASE_FIXTURE(PlacingTest, "Who is replaced in one round keeps the team that another round scores them in")
{
    MakeTournament(StrokePlayIndividual, 2, /*roundCount=*/2);
    for (auto const roundId : {Current().Rounds[0]->Id(), Current().Rounds[1]->Id()}) {
        Open("/landingpage");
        GameManager::SetCurrentRoundId(roundId);
        Open("/multiround/groupmanagement/individual");
        TapNode("List/Slot1");
        TapPool();
    }
    // Filling slot 1 has moved the selection on to slot 2, so this tap puts it down. The next one
    // picks the golfer from the pool, who then replaces guest 1 in slot 1.
    TapNode("List/Slot2");
    TapPool();
    TapNode("List/Slot1");
    Settle();
    CHECK(Seats() == "me");
    // Guest 1 is out of the second round but still seated in the first, whose scores need the
    // team.
    CHECK(Named("1")->Team.Id != 0);
}

TEST_CASE_FIXTURE(PlacingTest, "Joining a group opens its score entry")
{
    MakeTournament(StrokePlayIndividual, 2);
    Open("/multiround/groupmanagement/individual");
    TapNode("List/Slot1");
    TapPool(2);
    auto const roundId = Current().Rounds.front()->Id();
    Open("/multiround/selectgroup/" + std::to_string(roundId));
    TapNode("Plate");
    Tap("Join group");
    Settle();
    // Score entry works on the current group, so joining has to set that as well as open the page.
    CHECK(GameManager::CurrentGroupId() == Groups().front()->Id());
    CHECK(OpenRoute() == "/enterscore/" + std::to_string(roundId));
}

TEST_CASE_FIXTURE(PlacingTest, "The pool is swiped through its pages, flung down, and comes back for a free slot")
{
    MakeTournament(StrokePlayIndividual, 7);
    Open("/multiround/groupmanagement/individual");
    Settle();
    // The golfer comes last of seven and is on the second page of the pool, hence the swipe to the
    // left.
    CHECK_FALSE(Shows("Lindqvist"));
    Drag({900, 300}, {200, 300});
    Tap("Lindqvist");
    TapNode("List/Slot4");
    Settle();
    CHECK(Seats() == "- - - me");
    CHECK(Shows("G5")); // Still the second page.

    // A drag downwards lowers the pool, and the button to raise it appears. Choosing a free slot
    // needs the pool again, so that tap has to bring it back up.
    Drag({540, 680}, {540, 200});
    Settle();
    CHECK(FindNode("Raise"));
    CHECK_FALSE(Shows("G5"));
    TapNode("List/Slot1");
    Settle();
    CHECK(FindNode("Lower"));
}
