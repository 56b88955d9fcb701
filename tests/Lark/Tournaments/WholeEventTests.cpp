// Both kinds of event from the play menu to their final standings, by tapping.
#include "Lark/Tournaments/PlacingTest.h"

#include <map>

#include "Stage/Text/Label.h"

using namespace Lark;
namespace GameManager = GameSession::GameManager;

namespace {

// The steps for both tests, in the order they need: Begin, AddRound for each round,
// AddSevenGuests, then MakeGroups and PlayRound once per round. Strokes gives what a player takes
// on a hole, by the name that NameOf returns: "1" to "7" for the guests and "me" for the signed-in
// golfer.
struct WholeEventTest : Tournaments::PlacingTest {
    using Strokes = std::function<int(std::string const& name, int hole)>;

    // Takes a node's name, where Tap takes a text on the screen, and settles so that the next step
    // finds the finished page.
    void Press(std::string_view node)
    {
        TapNode(node);
        Settle();
    }

    void Begin(int page, std::string_view button)
    {
        BeginFromPlayMenu(page, button);
        Tap("Next");
    }

    // Without handicaps, so that strokes can be counted by hand.
    void AddRound(std::string_view button, std::string_view format = {})
    {
        Tap(button);
        REQUIRE(Sees("When do you tee off?"));
        // The number of pages differs between the kinds of event, so the loop goes on until "Done"
        // shows instead of counting them.
        for (Settle(); !Shows("Done"); Settle()) {
            // A press toggles the switch, so this relies on the tap below leaving the page. A
            // second pass over the same page would turn handicaps on again.
            if (FindNode("Handicaps/Switch"))
                Press("Handicaps/Switch");
            // A page without "Next" is left by choosing the format. An event whose format is
            // already chosen passes none, and then each page has to offer "Next".
            Tap(Shows("Next") ? "Next" : format);
        }
        Tap("Done");
        Settle();
    }

    void AddSevenGuests()
    {
        // Seven guests and the golfer make eight players, which fills two groups of four. The
        // number goes in as the last name, and the stroke functions tell the guests apart by it.
        Press("Players");
        Tap("Add players");
        for (int number = 1; number <= 7; ++number) {
            Tap("Add temporary player");
            Type("First name", "Guest");
            Type("Last name", std::to_string(number));
            Tap("Add player");
        }
        Tap("Done");
        REQUIRE(Sees("Update handicaps"));
        Press("BackButton");
    }

    // The pool's order decides.
    void MakeGroups(std::string_view round)
    {
        // Opening the round also makes it the current one, which the loop below and PlayRound both
        // read.
        Tap(round);
        Press("Groupings");
        while (Current().GetUnassignedPlayersByRoundId(GameManager::CurrentRoundId()).size() > 0) {
            // Checked before a player is placed, not after, so that the fifth of eight opens the
            // second group and the eighth leaves no empty third one.
            if (Groups().back()->Players.size() == 4)
                AddGroup();
            // The pool may still be open from the player before. In a team event a red seat is
            // preferred as long as one is offered.
            if (!Shows("Pick a"))
                Tap(Shows("Add red player") ? "Add red player" : "Add player");
            TapPool();
        }
        Press("BackButton");
    }

    void PlayGroup(Strokes const& strokes)
    {
        Settle();
        for (int hole = 1; hole <= 18; ++hole) {
            // Nothing here turns to the next hole: the page has to move on by itself once the last
            // player's strokes are in.
            REQUIRE(GameManager::CurrentHole() == hole);
            TapNode("Rows/Row/Tile");
            // The keys say nothing about whose strokes they are, so the players must come in the
            // order in which the page asks for them.
            for (auto const& entry : GameManager::CurrentGroup()->GetPlayersInOrder()) {
                Press("Key" + std::to_string(strokes(NameOf(entry.UserId), hole)));
                if (Shows("Done")) // The golfer's statistics.
                    Tap("Done");
            }
            Settle();
        }
        Wait(3);
        // Asked only in some matches, so it is answered only when it shows. The tests let no match
        // end level that should have a winner.
        if (Shows("Who won the match?"))
            Tap("Tie");
        Wait(3);
        if (Shows("All holes played"))
            Tap("Back"); // The organiser ends the round for both groups.
    }

    // Needs the round to be current, as MakeGroups leaves it. One phone joins both groups in turn
    // and enters everybody's strokes, then ends the round as the organiser. The kind is the start
    // of the event's routes, such as "/rvb".
    void PlayRound(std::string const& kind, Strokes const& strokes)
    {
        auto const roundId = std::to_string(GameManager::CurrentRoundId());
        for (auto const* const group : {"Group 1", "Group 2"}) {
            Open(kind + "/selectgroup/" + roundId);
            Tap(group);
            Tap("Join group");
            PlayGroup(strokes);
        }
        Open(kind + "/landingpage");
        CHECK(Sees("Tournament live"));
        Open(kind + "/roundmanagement/" + roundId);
        Tap("End round for all groups");
        Tap("Confirm");
        Settle();
        // A round that is still open would spoil the standings, so the test stops here.
        REQUIRE(GameManager::CurrentRound()->IsCompleted == true);
    }

    static std::string TextOf(Stage::Node const* node) { return node->GetComponent<Stage::Label>()->Text(); }
    std::string Read(std::string_view node) { return TextOf(FindNode(node)); }

    // Position, name and strokes over par, from the top.
    std::string ReadBoard()
    {
        // Sorted by height on the screen, since the order of the children need not be the order
        // shown. Y grows upwards, so it is negated: a row at 900 gets the key -900 and comes
        // before one at 800.
        std::map<float, std::string> rows;
        for (auto const& row : FindNode("Board/List/Rows")->Children()) {
            // Skips hidden rows and children that aren't a player's row.
            if (row->IsSelfActive() && row->FindDeep("ToPar")) {
                rows[-row->WorldPosition().Y] = TextOf(row->FindDeep("Position")) + " " + TextOf(row->FindDeep("Name"))
                    + " " + TextOf(row->FindDeep("ToPar"));
            }
        }
        std::string text;
        for (auto const& [top, row] : rows)
            text += (text.empty() ? "" : ", ") + row;
        return text;
    }
};

}

TEST_CASE_FIXTURE(WholeEventTest, "A tournament of two rounds and eight players ends with the sums of their strokes")
{
    Begin(/*page=*/1, "Set up a tournament");
    Tap("Stroke play");
    Press("Handicaps/Switch");
    Press("SelectButton");
    Press("DoneButton");
    AddRound("Set up the first round");
    AddRound("Add round");
    AddSevenGuests();

    // Fours make par. Guest n takes n fives in the first round, and the golfer one eight in the second.
    MakeGroups("Round 1");
    // Guest 3 takes fives on holes 1 to 3 and fours after that, which is 3 over par. "me" is ruled
    // out first because std::stoi throws on a name that isn't a number.
    PlayRound("/multiround",
        [](std::string const& name, int hole) { return name != "me" && hole <= std::stoi(name) ? 5 : 4; });
    Open("/multiround/landingpage");
    MakeGroups("Round 2");
    PlayRound("/multiround", [](std::string const& name, int hole) { return name == "me" && hole == 1 ? 8 : 4; });
    Open("/multiround/landingpage");
    Tap("Round 2");
    Tap("View round");
    Settle();
    // Both rounds count: Guest 4 has 4 + 0 and the golfer 0 + 4. Though level, they are listed at
    // positions 4 and 5 instead of sharing one.
    CHECK(ReadBoard()
        == "1 Guest 1 +1, 2 Guest 2 +2, 3 Guest 3 +3, 4 Guest 4 +4, 5 Nora Lindqvist +4, 6 Guest 5 +5, 7 Guest 6 +6, "
           "8 Guest 7 +7");
}

TEST_CASE_FIXTURE(WholeEventTest, "An event of singles and four-balls ends with a point for each match")
{
    Begin(/*page=*/2, "Set up a team event");
    AddRound("Set up the first round", "Singles");
    AddRound("Add round", "Better ball");
    AddSevenGuests();
    Press("Teams");
    // Each pass gives one player to either side, so four passes share out all eight.
    for (int pair = 0; pair < 4; ++pair) {
        Press("Pool/ToRed");
        Press("Pool/ToBlue");
    }
    Tap("Done");

    // The odd guests are red. They win two singles, halve one and lose one; then they win a four-ball and halve the other.
    MakeGroups("Round 1");
    // The points depend on who meets whom, so the seats are pinned first. Neighbours play each
    // other: 1 and 2, 3 and 4, 5 and 6, 7 and me.
    REQUIRE(Seats() == "1 2 3 4|5 6 7 me");
    PlayRound("/rvb", [](std::string const& name, int hole) {
        return hole == 18 && (name == "1" || name == "3" || name == "me") ? 3 : 4;
    });
    Open("/rvb/landingpage");
    MakeGroups("Round 2");
    // In a four-ball the first two of a group are the red pair and the last two the blue pair.
    REQUIRE(Seats() == "1 3 2 4|5 7 6 me");
    PlayRound("/rvb", [](std::string const& name, int hole) { return hole == 18 && name == "3" ? 3 : 4; });
    Open("/rvb/landingpage");
    Settle();
    CHECK(Read("StandingTitle") == "Final");
    // Red has 2.5 from the singles, 1 for the four-ball won and 0.5 for the one halved. Blue has
    // 1.5 and 0.5. Together that is 6, one for each of the four singles and two four-balls.
    CHECK(Read("Red/Points") == "4");
    CHECK(Read("Blue/Points") == "2");
}
