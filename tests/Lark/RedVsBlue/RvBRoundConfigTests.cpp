/*
 * Walks through the pages on which a round of a team event is set up, and compares what the player
 * sees with what the server has stored. All but the last test make an event with a first round,
 * then add a new round from the landing page or open the existing one at a given page. Holding,
 * cutting off and counting requests on Server ties a write to the tap that should cause it.
 */
#include "Lark/Tournaments/RoundConfigTest.h"

#include "Backend/Database.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/RedVsBlue/Screens/Formats/RvBFormatChange.h"
#include "Lark/RedVsBlue/Screens/Rounds/RvBRoundConfig.h"

using namespace Lark;
using namespace Lark::RedVsBlue;
using namespace Lark::Game::GameFormat;
using enum RoundConfigPage;
namespace GameManager = GameSession::GameManager;

namespace {

struct RvBRoundTest : Tournaments::RoundConfigTest {
    int64_t CountGames() { return Server.Db().SelectInt("SELECT COUNT(*) FROM Games"); }

    void OpenNewRound()
    {
        Open("/rvb/landingpage");
        Tap("Add round");
        Settle();
    }

    // Starts at the first page of a new round: two steps to the list of formats, where a tap on a
    // row moves on by itself, then three to the summary.
    void GoToSummary(std::string_view format)
    {
        Next(2);
        CHECK(!FindNode("NextPage")); // A format is chosen by its row.
        Tap(format);
        Next(3);
        REQUIRE(Shows("Summary"));
    }
};

}

TEST_CASE_FIXTURE(RvBRoundTest, "A new round is added to the event once, with all that was chosen")
{
    MakeEvent(4);
    AddEventRound();
    auto const before = CountGames();
    OpenNewRound();
    GoToSummary("Singles");
    Press("CourseSummary");
    // Counts from zero: 2 picks hole 3, which StartHole gives below.
    PickStartingHole(2);
    Next();
    Press("FormatSummary");
    CHECK(!FindNode("PreviousPage"));
    Press("PrimaryCard/ChangeButton");
    Tap("Foursome");
    Next(2);
    CHECK(Shows("Summary"));
    CHECK(CountGames() == before);

    // The first attempt fails and the second goes through. With the count after the restart this
    // shows that the retry leaves one new round, not two.
    Server.Disconnect("POST children");
    Next();
    DismissError();
    Server.Restore();
    Next();
    CHECK(!IsSheetOpen());
    CHECK(Events.CurrentSuperGameEvent()->Children.size() == 2);
    auto const stored = OnServer();
    CHECK(stored->IsConfigured());
    CHECK(stored->Rounds.front()->PrimaryGame() == MatchPlayFoursome);
    CHECK(stored->Rounds.front()->StartHole() == 3);
    Restart();
    Settle();
    CHECK(CountGames() == before + 1);
}

TEST_CASE_FIXTURE(RvBRoundTest, "A new round that is added while another page covers its set-up leaves none behind")
{
    MakeEvent(4);
    AddEventRound();
    OpenNewRound();
    GoToSummary("Singles");
    // The other page opens while the round is still being added. When the answer comes the covered
    // sheet has to close, or Back would uncover it again.
    Server.Hold("POST children");
    TapNode("NextPage");
    Open("/conversations");
    Settle();
    Server.Release("POST children");
    Settle();
    PressBack();
    CHECK(!IsSheetOpen());
    CHECK(Events.CurrentSuperGameEvent()->Children.size() == 2);
}

TEST_CASE_FIXTURE(RvBRoundTest, "A new round that isn't finished never reaches the server")
{
    auto const eventId = MakeEvent(4)->Id();
    AddEventRound();
    auto const before = CountGames();
    OpenNewRound();
    GoToSummary("Singles");
    // doctest runs the whole test once for each subcase, so both ways out begin with an event of
    // their own and meet at the count below.
    SUBCASE("Cancelled")
    {
        Press("CancelRound");
        Tap("Discard");
        CHECK(!IsSheetOpen());
        CHECK(Events.CurrentSuperGameEvent()->Id() == eventId);
    }
    SUBCASE("The application ends") { Restart(); }
    Settle();
    CHECK(CountGames() == before);
}

TEST_CASE_FIXTURE(RvBRoundTest, "The first round can't be left, and is sent instead of added again")
{
    MakeEvent(4);
    auto const game = AddEventRound();
    RvBRoundConfig::Open(game, Round(), Date, {.IsNewRound = true, .IsFirstRound = true});
    PressBack();
    REQUIRE(IsSheetOpen());
    CHECK(!FindNode("PreviousPage"));
    Next(2);
    Tap("Foursome");
    Next();
    Press("PreviousPage"); // To the list, not to the settings.
    CHECK(FindNode("ListPage"));
    Tap("Greensome");
    Next(3);
    CHECK(!FindNode("CancelRound"));
    CHECK(OnServer()->Rounds.front()->PrimaryGame() == MatchPlayIndividual);
    Next();
    // The round existed before the sheet opened, so finishing it must not add to the one POST that
    // made it.
    CHECK(Server.Count("POST children") == 1);
    CHECK(OnServer()->Rounds.front()->PrimaryGame() == MatchPlayGreensome);
}

TEST_CASE_FIXTURE(RvBRoundTest, "Edits of a round wait for Done, which is taken once")
{
    MakeEvent(4);
    auto const game = AddEventRound();
    RvBRoundConfig::Open(game, Round(), Course);
    int const before = Server.Count("PATCH game/*");
    PickStartingHole(6);
    CHECK(Server.Count("PATCH game/*") == before);

    // Done is tapped but not answered yet, so Back must not close the sheet; the wait gives a
    // wrong close time to show. The count then proves a single request.
    Server.Hold("PATCH game/*");
    TapNode("NextPage");
    PressBack();
    Wait(1);
    CHECK(FindNode("CoursePage"));
    Server.Release("PATCH game/*");
    CHECK(!IsSheetOpen());
    CHECK(Server.Count("PATCH game/*") == before + 1);
    CHECK(OnServer()->Rounds.front()->StartHole() == 7);
}

TEST_CASE_FIXTURE(RvBRoundTest, "A tee that is held back is sent when the overlay is left without Done")
{
    MakeEvent(4);
    auto const game = AddEventRound();
    auto const former = Round()->DefaultTeeboxId().Men;
    RvBRoundConfig::Open(game, Round(), Course);
    Press("MenTee");
    Canvas()->GetComponentInChildren<Controls::PickerString>()->GotoIndex(0);
    Press("SetButton");
    auto const chosen = Round()->DefaultTeeboxId().Men;
    // If the picker's first tee were the one already set, the checks against the server couldn't
    // tell a sent tee from an unsent one.
    REQUIRE(chosen != former);
    CHECK(OnServer()->Rounds.front()->DefaultTeeboxId().Men == former);
    PressBack();
    CHECK(!IsSheetOpen());
    CHECK(OnServer()->Rounds.front()->DefaultTeeboxId().Men == chosen);
}

TEST_CASE_FIXTURE(RvBRoundTest, "A side game is added through its settings, and ended by its row alone")
{
    MakeEvent(4);
    auto const game = AddEventRound();
    RvBRoundConfig::Open(game, Round(), GameFormats);
    Press("SideCard/NoSideGame");
    Tap("Stableford");
    Next();
    CHECK(Round()->SecondaryGame() == StablefordIndividual);
    CHECK(Round()->PrimaryGame() == MatchPlayIndividual);
    Press("SideCard/ChangeButton");
    Tap("No side game");
    Next();
    CHECK(!IsSheetOpen());
    CHECK(OnServer()->Rounds.front()->SecondaryGame() == NoSide);
}

TEST_CASE_FIXTURE(RvBRoundTest, "A change of format says what it costs, and resets no match that has finished")
{
    // The first two rows use the same round and still expect different questions: what is asked
    // depends on the pair of formats, not on the round alone.
    struct {
        char const* Game;
        int64_t From;
        int64_t To;
        char const* Question;
    } const cases[] = {
        {"Friends' Cup Round 1", MatchPlayIndividual, MatchPlayBetterBall, "A group has finished"},
        {"Friends' Cup Round 1", MatchPlayBetterBall, MatchPlayScramble, "Lose the scores?"},
        {"Friends' Cup Round 2", MatchPlayBetterBall, MatchPlayIndividual, "Reset the groups?"},
    };
    for (auto const& change : cases) {
        CAPTURE(change.Question);
        auto const game = Load(change.Game);
        // Written straight into the loaded round, which puts the starting format in place without
        // a question.
        Round()->PrimaryConfig.Id = change.From;
        auto const isSet = TrySetFormat(/*isPrimary=*/true, Game::GameFormatSettings::GetDefaultConfig(change.To));
        CHECK(Sees(change.Question));
        PressBack();
        CHECK(!Await(isSet));
        CHECK(Round()->PrimaryGame() == change.From);
        Settle();
    }

    // Round 2 is still loaded from the last row, with MatchPlayBetterBall. This time the change is
    // confirmed, and its price is that the groups are gone.
    auto const isSet =
        TrySetFormat(/*isPrimary=*/true, Game::GameFormatSettings::GetDefaultConfig(MatchPlayIndividual));
    Tap("Confirm");
    CHECK(Await(isSet));
    Settle();
    CHECK(OnServer()->Rounds.front()->PrimaryGame() == MatchPlayIndividual);
    CHECK(OnServer()->GetGroups().empty());
}
