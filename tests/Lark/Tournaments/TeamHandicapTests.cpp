/*
 * Checks how the handicaps of a team are edited, shown and refreshed, from the key that is typed
 * to the value in the round or on the server. TeamTest prepares a tournament with one pair in one
 * group and reads the group again at each check; the later tests build their own games. Handicaps
 * are stored with the opposite sign to what is typed: 12.4 becomes -12.4, and a plus handicap of
 * +2 becomes 2.
 */
#include "Lark/Tournaments/RoundConfigTest.h"

#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/RedVsBlue/Screens/Rounds/RvBTeamHandicapOverlay.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundTeamHandicapOverlay.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundTeamPlayerCarousel.h"
#include "Lark/Tournaments/Services/MultiroundRoundHandicapUtils.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Tournaments;
namespace GameManager = GameSession::GameManager;

namespace {

// A pair of the golfer and a guest, in a group.
struct TeamTest : RoundConfigTest {
    // The tournament is a member with an initialiser, so it already exists when this body runs.
    // Both players join the same team and group with -20, which is the value the tests start from.
    TeamTest()
    {
        auto const group = Game::GroupUtils::AddGroupToRound(*Tournament, Round(), /*ignoreEvent=*/false);
        for (auto const& player : Tournament->GetPlayers())
            REQUIRE(Tournament->AddPlayer(Round(), player->UserId, group, /*hcp=*/-20, Team(), /*order=*/0, 0));
        Settle();
    }

    // Looked up at each call, so a check doesn't hold on to a team from before a change.
    Game::TeamPtr Team() const { return Tournament->GetTeamByUserId(Me); }
    Game::RoundGroupPtr Group() const { return Tournament->GetGroupByUserId(Round()->Id(), Me); }
    double MyHandicap() const { return Group()->GetPlayer(Me).Hcp; }

    Game::GameEventPtr const Tournament = MakeTournament(Game::GameFormat::StrokePlayScramble2Man, 2);
};

}

TEST_CASE_FIXTURE(TeamTest, "Each key of a real number becomes the player's handicap in the round")
{
    MultiroundTeamHandicapOverlay::Open(Tournament, Group(), Team(), /*showTeamHandicap=*/true);
    Settle();
    // A scramble of two fills two rows; a third would be a leftover of the layout.
    CHECK(!FindNode("Member3"));
    auto const teamHandicap = FindNode("TeamHandicap")->GetComponent<Stage::Label>();
    auto const before = teamHandicap->Text();
    // The cases build on each other. A lone "+" is no number, so -12.4 from the case before
    // remains; 60 is cut to 54; "+2" is better than scratch and so is stored as a positive number.
    struct {
        char const* Typed;
        double Stored;
    } const cases[] = {{"12.4", -12.4}, {"+", -12.4}, {"60", -54}, {"+2", 2}};
    for (auto const& [typed, stored] : cases) {
        CAPTURE(typed);
        Press("Member1/Edit");
        for (char const key : std::string_view(typed))
            Type(std::string(1, key));
        PressReturn();
        Settle();
        CHECK(MyHandicap() == stored);
    }
    CHECK(Shows("+2.0"));
    // The team's value is worked out from its members, so it has to move with the edits of one of
    // them.
    CHECK(teamHandicap->Text() != before);
    CHECK(MultiroundRoundHandicapUtils::GetHcp(Me) == 2);
}

TEST_CASE_FIXTURE(TeamTest, "Save leaves the rows alone that nobody has edited")
{
    MultiroundTeamHandicapOverlay::Open(Tournament, Group(), Team(), /*showTeamHandicap=*/false);
    auto const me = Tournament->GetPlayer(Me);
    // Comes after the overlay has opened with -20 in the row. If Save wrote every row back, it
    // would put the old -20 over the -7.
    Tournament->UpdateGroupPlayer(me, Group()->Id(), -7, Handicaps::WHSRoundStatus::NONE, 0); // As another phone might.
    Settle();
    CHECK(!Shows("Team HCP"));
    Tap("Save");
    CHECK(Gone("Save"));
    CHECK(MyHandicap() == -7);
}

TEST_CASE_FIXTURE(TeamTest, "The carousel has a card for each member, also without a network")
{
    Server.Disconnect();
    // The second opening must start at the first card again and have two cards, not four.
    for (int opening = 0; opening < 2; ++opening) {
        MultiroundTeamPlayerCarousel::Open(Tournament, Round(), Group()->Id(), Team()->Id);
        Settle();
        CHECK(Shows("1 / 2"));
        CHECK(FindNode("Cards")->ChildCount() == 2);
        // A drag to the left brings the next card.
        Drag({900, 900}, {100, 900});
        CHECK(Sees("2 / 2"));
        Tap("Done");
        CHECK(Gone("2 / 2"));
    }
}

TEST_CASE_FIXTURE(RoundConfigTest, "In a match the team's handicap keeps its star, and the event's handicap stays")
{
    auto const event = LoadEvent("Friends' Cup");
    auto const game = Load("Friends' Cup Round 2");
    // Set before the overlay opens, as the note and the star depend on it.
    Round()->PrimaryConfig.UseMatchplayHandicaps = true;
    auto const team = game->GetTeamByUserId(Me);
    // The first row belongs to the first member of the team, who needn't be the signed-in player,
    // so the check on the server asks for this id.
    auto const userId = game->GetPlayersByTeamId(team->Id).front()->UserId;
    RedVsBlue::RvBTeamHandicapOverlay::Open(game, Round(), game->GetGroupByUserId(Round()->Id(), Me), team);
    Press("Member1/Edit");
    Type("3");
    PressReturn();
    Settle();
    CHECK(FindNode("MatchPlayNote"));
    CHECK(FindNode("TeamHandicap")->GetComponent<Stage::Label>()->Text().ends_with("*"));
    CHECK(OnServer()->GetGroupByUserId(Round()->Id(), userId)->GetPlayer(userId).Hcp == -3);
    // The 3 was typed for this round only; the handicap in the event must not show it.
    CHECK(!Shows("HCP 3.0"));
}

TEST_CASE_FIXTURE(RoundConfigTest, "Updating handicaps asks the server, and shows a failure")
{
    SUBCASE("Tournament")
    {
        auto const game = MakeTournament(Game::GameFormat::StablefordIndividual, 2);
        Open("/multiround/playerpool/" + std::to_string(game->Id()));
    }
    SUBCASE("Red-vs-Blue")
    {
        MakeEvent(2);
        AddEventRound();
        Open("/rvb/playerpool");
    }
    // The failure comes first, so the error has to be closed before the button works again below.
    Server.Fail("POST refreshhcps");
    Tap("Update handicaps");
    DismissError();

    Server.Restore();
    // Changed on the server alone. The app can only have -3.5 after it has asked there.
    Server.ChangeUser("nora.lindqvist", R"({"Hcp":-3.5})");
    Tap("Update handicaps");
    Settle();
    CHECK(GameManager::Current()->GetPlayer(Me)->Hcp == -3.5);
}
