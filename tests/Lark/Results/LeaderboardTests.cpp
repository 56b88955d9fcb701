/*
 * Plays whole games through the leaderboard screen: a case starts a game with Begin, writes scores
 * with Enter, opens the board and then reads back what the nodes show. The fixture holds the game
 * in Current and the player ids in Ids, where index 0 is the signed-in golfer and index 1 is
 * "Guest 1". Node texts come joined by "|", so a comparison also fixes the order of the cells.
 * Changes that are written straight into the game model need a notice or a reopened board before
 * the screen can follow them. A few cases sign in as somebody else, or call the scorecard grid and
 * the history service directly.
 */
#include "Core/Format.h"
#include "Lark/Api/Pager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/Results/BoardTest.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Setup/Model/GameContestUtils.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"

using namespace Lark;
using namespace Lark::Game::GameFormat;
using Game::HolesType;
using Results::BoardTest;

// Enter takes a player index, the first and last hole, and the strokes for each of those holes, so
// Guest 1 has 4 + 4 = 8 and Guests 2 and 3 have 5 + 5 = 10 and tie for second.
TEST_CASE_FIXTURE(BoardTest, "The leaderboard follows the scores, and an open card stays open when its player moves")
{
    Begin({});
    Enter(1, 1, 2, 4);
    Enter(2, 1, 2, 5);
    Enter(3, 1, 2, 5);
    OpenBoard();
    CHECK(HeadOf("Guest 1").starts_with("1|"));
    CHECK(HeadOf("Guest 2").starts_with("T2|"));
    CHECK(!FindNode("Card"));

    Tap("Guest 2");
    CHECK(Sees("Total 10"));
    // Replaces the 5 on the first hole by a 1, so the total falls from 10 to 1 + 5 = 6 and passes
    // the 8 of Guest 1. Y grows upwards on this canvas, so the greater Y means that the row now
    // stands higher.
    Enter(2, 1, 1, 1);
    CHECK(HeadOf("Guest 2").starts_with("1|"));
    CHECK(RowOf("Guest 2")->WorldPosition().Y > RowOf("Guest 1")->WorldPosition().Y);
    CHECK(CardOf("Guest 2", "Out").ends_with("Score|1|5|6"));
    // Only the tapped row has a card, so the text of any other card is empty.
    CHECK(CardOf("Guest 1", "Card").empty());

    Tap("Guest 2");
    CHECK(Gone("Total 6"));
}

TEST_CASE_FIXTURE(BoardTest, "Who has no score yet has the tee time on the board, and a dash for the total")
{
    Begin({});
    OpenBoard();
    // The colon can only come from a clock time here, which spares the case from knowing the tee
    // time itself.
    CHECK(HeadOf("Guest 1").find(":") != std::string::npos);
    Tap("Guest 1");
    CHECK(Sees("Total -"));
}

TEST_CASE_FIXTURE(BoardTest, "The head of an open leaderboard names the course that another phone has chosen")
{
    Begin({});
    OpenBoard();
    auto const course = Game::GameFixture::MakeCourse(1002);
    course->CourseName = "Links";
    // The board is already open when the course changes, so its head has to take the new name
    // without being opened again.
    REQUIRE(!Current->SetCourse(Round(), course));
    CHECK(Sees("Links"));
}

TEST_CASE_FIXTURE(
    BoardTest, "The head of an open leaderboard offers the end of the round until another phone has ended it")
{
    Begin({.Players = 1, .Holes = HolesType::Front9});
    OpenBoard();
    CHECK(!FindNode("EndButton"));
    // With one player on a front nine, these nine scores complete the round, and only then does
    // the button appear.
    Enter(0, 1, 9, 4);
    CHECK(FindNode("EndButton"));
    // The status is set directly on the group, which tells nobody, so OnPropertyChanged has to be
    // raised by hand before the screen can react.
    Group()->Status = Game::RoundGroupStatus::Closed;
    Current->OnPropertyChanged();
    Settle();
    CHECK(!FindNode("EndButton"));
    CHECK(FindNode("BackButton"));
}

TEST_CASE_FIXTURE(BoardTest, "A place that an organiser lets golfers share is shared in the history too")
{
    // doctest runs the body once for each subcase, and the flag starts as false each time, so the
    // second subcase needs no code.
    bool isShared = false;
    SUBCASE("shared") { isShared = true; }
    SUBCASE("decided by the last nine") {}
    Begin({.Players = 2,
        .Change = [isShared](auto& game) { game.Rounds[0]->PrimaryConfig.ShowTiedPositions = isShared; }});
    // Both players reach 81, as 36 + 45 and as 45 + 36. Guest 1 has the better last nine, 36
    // against 45, and so wins alone when places aren't shared, which leaves the signed-in golfer
    // second.
    Enter(0, 1, 9, 4);
    Enter(0, 10, 18, 5);
    Enter(1, 1, 9, 5);
    Enter(1, 10, 18, 4);
    OpenBoard();
    CHECK(HeadOf("Guest 1").starts_with(isShared ? "T1|" : "1|"));
    Open(Format::Text("/roundsummaryview/{0}/{1}", Current->Rounds.front()->Id(), Me));
    CHECK(Sees(isShared ? "T1/2" : "2/2"));

    // The game is ended before the history is asked for, and the pager is told to refresh. Current
    // is the fixture's own handle, so the round id can still be read afterwards.
    REQUIRE(!Await(GameSession::GameManager::Exit({.EndGame = true})));
    auto& lists = Services::Need<Results::UserRoundsService>().ListsAPI;
    auto const pager = lists.GetPager(Results::RoundPagerType::All, 0, /*forceRefresh=*/true);
    Await(pager->Next());
    auto const roundId = Current->Rounds.front()->Id();
    auto const listed = std::ranges::find(pager->Data(), roundId, [](auto const& round) { return round->RoundId; });
    // Stops the case when the round isn't listed, since the end iterator must not be dereferenced
    // below.
    REQUIRE(listed != pager->Data().end());
    // The history has the place as a bare number without the T: 1 when the tie is shared, 2 when
    // the last nine decided it.
    CHECK((*listed)->Result == (isShared ? 1 : 2));
}

TEST_CASE_FIXTURE(BoardTest, "A card has the nines of its round, and the only card of a board is open")
{
    auto holes = HolesType::Front9;
    SUBCASE("front") {}
    SUBCASE("back") { holes = HolesType::Back9; }
    Begin({.Players = 1, .Holes = holes});
    bool const isBack = holes == HolesType::Back9;
    // Scores just the first hole of the nine in play, which is hole 1 or hole 10.
    Enter(0, isBack ? 10 : 1, isBack ? 10 : 1, 7);
    OpenBoard();

    auto const card = TextsOf(FindNode("Card"));
    CHECK(card.starts_with(isBack ? "Hole|10|11|12|13|14|15|16|17|18|In|" : "Hole|1|2|3|4|5|6|7|8|9|Out|"));
    // The first 7 is the hole and the second the sum. Holes without a score add no text to this
    // row.
    CHECK(card.find("Score|7|7|") != std::string::npos);
    // The search starts at index 1 to skip the heading that opens the card, so a further hit would
    // mean a second nine.
    CHECK(card.find("Hole|", 1) == std::string::npos);

    // The card was open without a tap, so this tap closes it, and the score that follows must not
    // open it again.
    TapNode("Rows/Head");
    CHECK(Gone("Total 7"));
    Enter(0, isBack ? 11 : 2, isBack ? 11 : 2, 4);
    CHECK(!FindNode("Card"));
}

TEST_CASE_FIXTURE(BoardTest, "Every format has a board with a card that opens")
{
    for (auto const& format : Game::GameFormatSettings::All()) {
        auto const id = Game::GameFormatSettings::GetCardId(&format);
        // Formats without a card id or not offered on mobile can't be started here, so they are
        // passed over.
        if (id == NoSide || format.UnavailableInMobileClient)
            continue;
        CAPTURE(format.Name);
        // Fills the game up to the format's capacity, but with no more than four players.
        int const players = std::min(4, format.MaxTeams * format.MaxPlayersInTeam);
        Begin({.Format = id, .Players = players, .UseHandicaps = true});
        // Built anew in each turn, after Begin, because it describes the game and round that Begin
        // has just made.
        Results::BoardContext const board{Current, Round()};
        for (auto const userId : Ids)
            Testing::EnterScore(*Current, board.IsOneBall() ? board.CardId(userId) : userId, 1, 9);
        OpenBoard("/" + std::to_string(Me));
        auto const front = TextsOf(FindNode("Out"));
        CHECK(front.starts_with("Hole|1|2|"));
        CHECK(front.find("|Par|") != std::string::npos);
        // Leaves the board before the next format replaces the game under it.
        Open("/landingpage");
    }
}

TEST_CASE_FIXTURE(BoardTest, "A match shows who leads, hole by hole, and then who has won")
{
    Begin({.Format = MatchPlayIndividual, .Players = 2, .GroupSize = 2});
    Enter(0, 1, 2, 4);
    Enter(1, 1, 2, 5);
    OpenBoard();
    // Two holes won by 4 against 5 give a lead of two after two holes.
    CHECK(TextsOf(FindNode("Head/Badge")) == "2UP|Thru 2");
    CHECK(TextsOf(FindNode("Out")).find("Match|1UP|2UP|-|") != std::string::npos);
    // The 8 is the sum of the two fours, so the stroke totals stay on the card of a match.
    CHECK(TextsOf(FindNode("Out")).find("|8|") != std::string::npos);
    CHECK(TextsOf(FindNode("In")).find("|0") == std::string::npos); // Nobody has begun that nine.
    CHECK(!FindNode("Columns"));

    // Winning holes 3 to 10 as well makes it ten up with eight to play, so the match is final as
    // 10&8 although holes 11 to 18 have no scores.
    Enter(0, 3, 10, 4);
    Enter(1, 3, 10, 5);
    CHECK(TextsOf(FindNode("Head/Badge")) == "10&8|Final");
    TapNode("Summary");
    CHECK(OpenRoute() == "/roundsummaryview/" + std::to_string(Round()->Id()) + "/" + std::to_string(Me));
}

TEST_CASE_FIXTURE(BoardTest, "The tabs show the side game with its winnings, and the contests without them")
{
    // The 5 is the hole on which the contest is held, as the row "Hole 5" shows further down.
    Begin({.Side = StrokePlaySkins, .Players = 2, .Change = [](auto& game) {
               game.Rounds[0]->Contests.StraightestDrive = {5};
           }});
    // Guest 1 wins the first hole by 4 against 5, which is the one skin that the side tab shows at
    // the end of the row.
    Enter(0, 1, 1, 5);
    Enter(1, 1, 1, 4);
    OpenBoard();
    CHECK(!FindNode("ExtraGames"));

    TapNode("Side");
    CHECK(HeadOf("Guest 1").ends_with("|1"));
    TapNode("ExtraGames");
    CHECK(Sees("Won and lost"));
    CHECK(TextsOf(FindNode("ExtraRows")).starts_with("1|Guest 1|"));
    PressBack();
    CHECK(Gone("Won and lost"));

    TapNode("ContestsTab");
    // The result goes into the game model behind the open tab, and Settle gives the screen time to
    // show it.
    Setup::GameContestUtils::AddContestResult(
        Current, {.RoundId = Round()->Id(), .HoleNumber = 5, .PlayerId = Ids[1], .Value = 1.8e9});
    Settle();
    CHECK(TextsOf(FindNode("ContestRows")) == "Straightest drive|Hole 5|1|Guest 1");
    CHECK(!FindNode("ExtraGames"));
    // The contests tab was the last one chosen, yet a route that names a player has to land on a
    // list of players.
    OpenBoard("/" + std::to_string(Ids[1])); // From the news of a birdie, say.
    CHECK(FindNode("List/Rows"));
}

TEST_CASE_FIXTURE(BoardTest, "A match of pairs beside an individual game names its players on the board and the card")
{
    Begin({.Side = MatchPlayBetterBall});
    Enter(0, 1, 1, 4);
    OpenBoard();
    TapNode("Side");
    CHECK(TextsOf(FindNode("List/Rows")).find("Guest 3") != std::string::npos);

    OpenFinalCards();
    TapNode("Side");
    // Looks only inside the last card of the pager, so a Guest 3 on another page can't satisfy the
    // check.
    auto const match = FindNode("Pager/Cards")->Children().back()->FindDeep("Match");
    CHECK(TextsOf(match).find("Guest 3") != std::string::npos);
}

TEST_CASE_FIXTURE(BoardTest, "A field of 156 opens at the player of the route, and a new score moves nothing")
{
    Begin({.Players = 156});
    for (int index = 0; index < 156; ++index)
        Testing::EnterScore(*Current, Ids[std::size_t(index)], 1, 2 + index / 20);
    OpenBoard("/" + std::to_string(Ids[100]));
    REQUIRE(Sees("Total 7"));
    Wait(5);
    // With 156 players and fewer than 30 row nodes, rows exist only for a part of the field at a
    // time.
    CHECK(FindNode("List/Rows")->ChildCount() < 30);

    auto const before = RowOf("Guest 100")->WorldPosition();
    // The score goes to a player far above the open row, where a rebuilt list would be likeliest
    // to shift what is in view.
    Enter(0, 2, 2, 3);
    CHECK(RowOf("Guest 100")->WorldPosition() == before);
    CHECK(Shows("Total 7"));
}

TEST_CASE_FIXTURE(BoardTest, "A name on the leaderboard is never mark-up")
{
    // The tags must come out letter by letter, since a label that read them as mark-up would show
    // only "Guest Bold".
    Begin({.Change = [](auto& game) { game.Players.back()->LastName = "<b>Bold</b>"; }});
    OpenBoard();
    CHECK(Sees("Guest <b>Bold</b>"));
}

TEST_CASE_FIXTURE(BoardTest, "The link to a leaderboard lets a stranger watch, also a private game")
{
    Begin({.Players = 2, .Change = [](Game::GameEvent& game) { game.SetIsPrivate(true); }});
    Enter(0, 1, 9, 5);
    // The stranger gets the game from the server, so it has to arrive there before the golfer
    // signs out.
    REQUIRE(!Await(GameSession::GameManager::ForceIndependentSync()));
    auto const round = std::to_string(Round()->Id());
    auto const link = "corvelapp://leaderboards/link/" + Current->ViewCode;
    SignOut();
    SignIn("mikko.rantanen");
    Open(link);
    CHECK(Sees("Guest 1"));
    CHECK(GameSession::GameManager::IsSpectating());

    // The figures of the round are open to whoever watches it, though the golfer's others are for friends.
    Open("/roundsummaryview/" + round + "/" + std::to_string(Me));
    Settle();
    // FindDeep also returns nodes that are switched off, so finding the statistics proves nothing
    // until their own state is checked.
    CHECK(FindNode("Column")->FindDeep("Statistics")->IsSelfActive());
    Open("/statistics/" + std::to_string(Me) + "/round/" + round + "/primary");
    Settle();
    CHECK(!FindNode("Failed"));
    // Failed calls elsewhere bring up a message with an OK button, so its absence means that
    // nothing was refused.
    CHECK(!Shows("OK"));
}

TEST_CASE_FIXTURE(BoardTest, "The leaderboard of a round that is gone says so")
{
    Open("/leaderboards/987654321");
    CHECK(Sees("It may have been deleted"));
    CHECK(FindNode("RetryButton"));
}

TEST_CASE_FIXTURE(
    BoardTest, "A card is liked with a tap, takes another reaction after a long press, and keeps it when a call fails")
{
    Begin({.Players = 1});
    OpenBoard();
    TapNode("LikeButton");
    Settle();
    CHECK(TextsOf(FindNode("Given/Count")) == "1");
    CHECK(Server.Count("PUT reaction/*/like") == 1);

    auto& input = GetScene().GetInput();
    auto const centerOf = [&](char const* name) { return FindNode(name)->WorldRect().Center(); };
    // The button has just been tapped, and without this the press below could be taken together
    // with that tap.
    input.ForgetLastTap();
    input.PointerDown(0, centerOf("LikeButton"));
    // Holding the pointer still for this long brings up the emojis, so the place of the clap can
    // only be read after it.
    Wait(1);
    auto const clap = centerOf("Emojis/Clap");
    input.PointerMove(0, clap);
    // Lets some frames pass with the pointer on the clap, so that it is the chosen one when the
    // finger lifts.
    Step(5);
    input.PointerUp(0, clap);
    Settle();
    CHECK(Server.Count("PUT reaction/*/clap") == 1);
    CHECK(TextsOf(FindNode("OwnEmoji")) == "👏");

    TapNode("LikeCount");
    CHECK(WaitUntil([&] { return TextsOf(FindNode("Sheet/List")).find("Nora Lindqvist") != std::string::npos; }));
    PressBack();

    // With a reaction given, the button takes it back through a DELETE. When that fails the count
    // must stay at 1, and after Restore the same tap clears it.
    Server.Fail("DELETE reaction/*/clap");
    TapNode("LikeButton");
    Tap("OK");
    CHECK(TextsOf(FindNode("Given/Count")) == "1");
    Server.Restore();
    TapNode("LikeButton");
    Settle();
    CHECK(TextsOf(FindNode("Given")).empty());
}

TEST_CASE_FIXTURE(BoardTest, "A stranger's card offers a friend request and takes it back; a guest's offers none")
{
    // The stranger has an account on the test server, which a guest lacks, and that decides
    // whether a request is offered.
    auto const stranger = Server.UserId("walter.pennick");
    Begin({.Players = 2, .Change = [&](Game::GameEvent& game) {
               auto const round = game.Rounds.front();
               game.AddPlayer(round, Game::GameFixture::MakePlayer(stranger), game.Groups.front(), -10.0, nullptr, 0,
                   /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, round->DefaultTeeboxId().Men);
           }});
    OpenBoard("/" + std::to_string(Ids[1]));
    CHECK(FindNode("Buttons/Statistics"));
    CHECK(!FindNode("AddFriend"));
    Tap("Guest 1");

    OpenBoard("/" + std::to_string(stranger));
    TapNode("AddFriend");
    // The request is made by a call to the server, so its outcome is waited for and not read at
    // once.
    CHECK(WaitUntil([&] { return Social::CommunityAPI::HasFriendRequest(stranger); }));
    TapNode("CancelRequest");
    CHECK(WaitUntil([&] { return !Social::CommunityAPI::HasFriendRequest(stranger); }));
}

TEST_CASE_FIXTURE(BoardTest, "An organiser who hasn't played an ended round corrects it from the leaderboard")
{
    Begin({.Players = 2});
    Enter(1, 1, 1, 7);
    // The signed-in golfer stays the creator but is no longer a player, so the summary can only be
    // reached through a guest's card.
    Current->DeletePlayer(Me);
    OpenBoard("/" + std::to_string(Ids[1]));
    CHECK(!FindNode("Buttons/Summary"));

    // The flag is set without any notice, so the board is opened again to read it.
    Round()->IsCompleted = true;
    OpenBoard("/" + std::to_string(Ids[1]));
    TapNode("Buttons/Summary");
    Tap("Edit");
    Tap("Scores and statistics");
    CHECK(Sees("Edit scores"));
    CHECK(Sees("Guest 1"));
}

TEST_CASE_FIXTURE(
    BoardTest, "The grid gives a row one sum, ignores rows that it lacks, and moves its titles to a sticky column")
{
    auto const create = [] {
        return Stage::Templates::Instantiate<Results::ScorecardBuilder>("UI/Results/Cards/Grid", Canvas());
    };
    auto const grid = create();
    auto const titles = create();
    grid->AddRow("Par");
    grid->AddCell("7", /*isLast=*/true);
    grid->AddCell("4");
    grid->AddRow("Putts");
    grid->AppendCellToRow("9", 0, /*isLast=*/true);
    // There are only rows 0 and 1, so this returns false and adds nothing. The 9 has taken the
    // place of the 7 as the sum of row 0, and the 5 lands in that row too, ahead of the sum,
    // although "Putts" was added later.
    CHECK(!grid->AppendCellToRow("1", 2, /*isLast=*/false));
    grid->AddCell("5");
    CHECK(TextsOf(grid->GetNode()) == "Par|4|5|9|Putts");

    // The titles are moved and not copied: they leave the grid, which keeps only its figures.
    grid->SetStickyFirstCells(*titles);
    CHECK(TextsOf(titles->GetNode()) == "Par|Putts");
    CHECK(TextsOf(grid->GetNode()) == "4|5|9");

    // Clear also ends the tie to the sticky column, since the next title appears in the grid
    // itself.
    grid->Clear();
    grid->AddRow("Hole");
    CHECK(TextsOf(grid->GetNode()) == "Hole");
}

TEST_CASE_FIXTURE(BoardTest, "A picked-up hole leaves its nine without a total, but keeps the points")
{
    Begin({.Format = StablefordIndividual, .Players = 1, .Holes = HolesType::Front9});
    Enter(0, 1, 1, 4);
    // Zero strokes stand for a ball picked up. The hole and the sum become dashes, the points
    // count 2 + 0 = 2, and the seven unplayed holes are blank cells in the row of points.
    Enter(0, 2, 2, 0);
    OpenBoard();
    CHECK(TextsOf(FindNode("Out")).ends_with("Score|4|-|-|Points|2|0| | | | | | | |2"));
}

TEST_CASE_FIXTURE(
    BoardTest, "A spectator with the view code gets the leaderboard, and pulls it down for the latest scores")
{
    Begin({.Players = 2});
    Enter(1, 1, 1, 7);
    auto const code = Current->ViewCode;
    Server.Disconnect("PATCH playedholes"); // The second score reaches the server only later.
    Enter(1, 2, 2, 6);
    // The server keeps the request that it cut off, so the same score can be delivered later in
    // the case.
    auto const late = Server.Last("PATCH playedholes");
    SignOut();
    SignIn("mikko.rantanen");
    REQUIRE(!Await(Games.Routing.JoinWithCode(code)));
    Tap("Guest 1");
    CHECK(Sees("Total 7"));

    // Sent in the name of the golfer who made it, which brings the total to 7 + 6 = 13 on the
    // server while the spectator's board still has 7.
    Server.Send("nora.lindqvist", "PATCH " + late.Path + "?" + late.Query, late.Body);
    // Y grows upwards, so going from 1400 to 400 pulls the list down.
    Drag({540, 1400}, {540, 400});
    CHECK(Sees("Total 13"));
}

TEST_CASE_FIXTURE(BoardTest, "The chosen tab and the status bar take the colours of the kind of game")
{
    Begin({});
    OpenBoard();
    auto const tabColor = [&] { return FindNode("Primary/Plate/Chosen")->GetComponent<Stage::Label>()->Color(); };
    auto const plain = tabColor();

    Current->TournamentType = "rvb";
    // The type is changed inside the same game object, so the event is raised by hand to make the
    // open board restyle itself.
    GameSession::GameManager::OnGameChanged()(Current, Round(), Group());
    auto const& style = Shell::ColorManager::GetGameLeaderboardStyle(Current.get());
    CHECK(tabColor() != plain);
    CHECK(tabColor() == style.HighlightedTabIndicatorTextColor);
    CHECK(Shell::AppCanvas::Instance()->GetStatusBar()->StatusBarColor() == style.StatusBarColor);
}
