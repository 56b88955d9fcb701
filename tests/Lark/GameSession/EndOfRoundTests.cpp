/*
 * Plays rounds through the app's screens and checks how they end: when a match is decided or
 * halved, who is asked about it, and what an answer writes into the scores. A test enters strokes
 * for players by index, starts the resolver or the end-of-round popup, taps a button by its text
 * and reads the strokes back. There -1 means a hole without a score, and 0 a hole that was filled
 * without strokes. Answers are stored as scores too, so partners can change them and they can meet
 * others on the server. The last tests check which hole is offered next.
 */
#include <array>
#include <random>

#include <fmt/format.h>

#include "Core/TaskUtils.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Model/ScoringUnits.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/MatchPlayResolver.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::GameSession {

namespace {

using namespace Game::GameFormat;

// Scores under this number hold the verdict of a match instead of strokes. 18 on a player's score
// names that player the winner, even against the lead, so a golfer who gives up shows as 18 on the
// opponent's score. Without a named winner, Strokes gives -1 here.
constexpr int Decision = Game::HoleScore::MatchPlayEndHole;

struct MatchTest : RoundTest {
    // The resolver's task stays open while its question waits for a button, so it is let go here.
    // Waiting for it would leave the test no chance to tap the answer.
    void Resolve() { TaskUtils::Forget(Games.MatchPlay.Resolve()); }
    bool IsResolved() { return !Games.MatchPlay.Next().IsAboutMatch(); }
    // Both golfers take as many strokes on each hole. The question about the end, if there is one, stays open.
    void PlaySingles(int lastHole, int strokes, int othersStrokes, Game::HolesType holes = Game::HolesType::Full18)
    {
        Start(MatchPlayIndividual, 2);
        Round()->SetHolesType(holes);
        Enter(0, 1, lastHole, strokes);
        Enter(1, 1, lastHole, othersStrokes);
        Resolve();
    }
    void Answer(std::string_view button)
    {
        // The tap only starts the answer. Settling lets it reach the scores before a test reads
        // them.
        Tap(button);
        Settle();
    }
};

}

TEST_CASE_FIXTURE(MatchTest, "The scorer names the winner of a tied match, and a dismissed question changes nothing")
{
    PlaySingles(18, 4, 4);
    Answer("Guest 1");
    CHECK(Strokes(0, Decision) == -1);
    CHECK(Strokes(1, Decision) == 18);
    CHECK(IsResolved());

    // AskAgainWhoHasWon puts the question although the match already has an answer, which Resolve
    // wouldn't do. Going back must leave the 18 in place, while "Tie" below takes it away again.
    TaskUtils::Forget(Games.MatchPlay.AskAgainWhoHasWon());
    REQUIRE(Sees("Who won the match?"));
    PressBack();
    Settle();
    CHECK(Strokes(1, Decision) == 18);

    TaskUtils::Forget(Games.MatchPlay.AskAgainWhoHasWon());
    Answer("Tie");
    CHECK(Strokes(1, Decision) == -1);
}

TEST_CASE_FIXTURE(MatchTest, "Nobody is asked about a match whose golfers have left during the question about another")
{
    Start(MatchPlayIndividual, 4);
    // Equal strokes on all 18 holes halve both matches, so two questions are due, one after the
    // other.
    for (int const player : {0, 1, 2, 3})
        Enter(player, 1, 18, 4);
    TaskUtils::Forget(Games.MatchPlay.AskAgainWhoHasWon());
    REQUIRE(Sees("Who won the match?"));
    // The first question is still open when the second match loses its golfers. What comes next
    // must therefore be worked out after the answer, not from a list made before the first
    // question.
    for (int const player : {2, 3})
        Current->DeletePlayer(Ids.at(size_t(player)));
    Settle();
    Answer("Tie");
    CHECK(!Shows("Who won the match?"));
}

TEST_CASE_FIXTURE(MatchTest, "What a partner has answered about a halved match isn't asked again")
{
    PlaySingles(18, 4, 4);
    REQUIRE(Sees("Who won the match?"));
    // Both cases write what a partner's phone would have stored: 18 for a winner, or a score
    // marked as shared for a tie. Either one has to close the open question without a tap here.
    SUBCASE("a winner") { Enter(1, Decision, Decision, 18); }
    SUBCASE("a tie")
    {
        auto const tie = std::make_shared<Game::HoleScore>();
        tie->RoundId = Round()->Id();
        tie->HoleNumber = Decision;
        tie->UserId = Ids[0];
        tie->Unplayed = Game::UnplayedHole::Shared;
        Current->TryAddHoleScore(tie, /*ignoreEvents=*/false);
        Settle();
    }
    CHECK(!Shows("Who won the match?"));

    // A new pass has to read the partner's answer from the scores, as nobody answered on this
    // phone.
    Resolve();
    Settle();
    CHECK(!Shows("Who won the match?"));
}

TEST_CASE_FIXTURE(MatchTest, "A question is asked again after a look at another round only if it has no answer")
{
    // Golfer 0 wins each of the ten holes and is 10 up with 8 to play, so the match is decided
    // before its last hole.
    PlaySingles(10, 3, 4);
    bool isAnswered = false;
    SUBCASE("answered") { isAnswered = true; }
    SUBCASE("dismissed") {}
    REQUIRE(Sees("The match is decided"));
    if (isAnswered)
        Answer("Keep scoring");
    else
        PressBack();
    Settle();
    // Clearing the game and setting it again is the look at another round. An answer must survive
    // that, while a question closed with the back button counts as not answered and returns.
    GameManager::Clear();
    Settle();
    GameManager::SetGame(Current, Round(), Group(), /*invokeEvents=*/true);
    Resolve();
    Settle();
    CHECK(Shows("The match is decided") != isAnswered);
}

TEST_CASE_FIXTURE(MatchTest, "Stopping after one match has ended early leaves the group's other match alone")
{
    Start(MatchPlayIndividual, 4);
    // Golfer 0 is 10 up with 8 to play, while golfers 2 and 3 have halved all ten holes. Only the
    // first match is decided, so only its holes 11 to 18 may be filled with 0.
    Enter(0, 1, 10, 3);
    for (int const player : {1, 2, 3})
        Enter(player, 1, 10, 4);
    Resolve();
    Answer("Stop here");
    CHECK(Strokes(0, 10) == 3);
    CHECK(Strokes(0, 11) == 0);
    CHECK(Strokes(1, 18) == 0);
    CHECK(Strokes(2, 11) == -1);

    // Five holes won from 11 to 15 make the second match 5 up with 3 to play. It gets a question
    // of its own, and "Keep scoring" must leave hole 16 empty.
    Enter(2, 11, 15, 3);
    Enter(3, 11, 15, 4);
    Resolve();
    Answer("Keep scoring");
    CHECK(Strokes(2, 16) == -1);
    CHECK(IsResolved());
}

TEST_CASE_FIXTURE(MatchTest, "A match that is halved after nine holes and goes on to eighteen can end early")
{
    // The tie belongs to a match over nine holes. With eighteen, the old answer must not hide the
    // new state: holes 10 to 14 give 5 up with 4 to play.
    PlaySingles(9, 4, 4, Game::HolesType::Front9);
    Answer("Tie");
    Round()->SetHolesType(Game::HolesType::Full18);
    Enter(0, 10, 14, 4);
    Enter(1, 10, 14, 5);
    Resolve();
    CHECK(Sees("The match is decided"));
}

TEST_CASE_FIXTURE(MatchTest, "A match that a partner's correction has opened again can be decided again")
{
    PlaySingles(10, 3, 4);
    Answer("Keep scoring");
    // The correction turns holes 5 and 6 from won to lost, 3 strokes against 2. The lead falls
    // from 10 to 8 - 2 = 6 with 8 to play, so the match is open. Winning holes 11 and 12 makes it
    // 8 up with 6 to play, and the earlier "Keep scoring" must not silence this new decision.
    Enter(1, 5, 6, 2);
    Resolve();
    Enter(0, 11, 12, 3);
    Enter(1, 11, 12, 4);
    Resolve();
    CHECK(Sees("The match is decided"));
}

TEST_CASE_FIXTURE(MatchTest, "The question about the end goes when a partner opens the match again, or plays on")
{
    PlaySingles(10, 3, 4);
    REQUIRE(Sees("The match is decided"));
    // No button is tapped here. The lead drops to 6 with 8 to play, and the question that no
    // longer fits has to close by itself.
    Enter(1, 5, 6, 2);
    CHECK(!Shows("The match is decided"));
    Enter(0, 11, 12, 3);
    Enter(1, 11, 12, 4);
    Resolve();
    REQUIRE(Sees("The match is decided"));
    // A score on the next hole shows that a partner plays on, which counts as the answer "Keep
    // scoring": the question closes, hole 14 stays empty and Resolve doesn't ask again.
    Enter(0, 13, 13, 4);
    CHECK(!Shows("The match is decided"));
    CHECK(Strokes(0, 14) == -1);
    Resolve();
    CHECK(!Shows("The match is decided"));
}

// In both cases this phone changes something while it is cut off, and a partner writes to the same
// hole on the server meanwhile. After the sync the partner's 18 must stand, as the phone only had
// a tie or an emptied hole to set against it.
TEST_CASE_FIXTURE(MatchTest, "What was answered about a match's end without a network takes nothing from partners")
{
    bool isStopped = false;
    SUBCASE("calls it a tie, while a partner names the winner")
    {
        PlaySingles(18, 4, 4);
        Server.Disconnect();
        Answer("Tie");
    }
    SUBCASE("stops, and corrects a score, while a partner plays on")
    {
        isStopped = true;
        PlaySingles(10, 3, 4);
        // This answer is given while the network is still there. It fills holes 11 to 18 with 0,
        // and only the correction after it is made offline.
        Answer("Stop here");
        Server.Disconnect();
        Enter(1, 5, 6, 2);
        // The lead is now 6 with 8 to play, so the filled holes are needed again. Freeing them has
        // to bring hole 11 back to -1, not leave the 0 of the stopped match.
        CHECK(Games.MatchPlay.FreeNeededHoles(Current));
        REQUIRE(Strokes(1, 11) == -1);
    }

    int const hole = isStopped ? 11 : Decision;
    // One body serves both cases. On the verdict's number 18 names the winner, while on hole 11 it
    // is merely a count of strokes that is easy to recognise.
    Server.Send("henrik.sandell",
        fmt::format("PATCH 3/game/{}/playedholes?joinCode={}", Current->Id(), Current->GameCode),
        fmt::format(R"([{{"RoundId":{},"HoleNumber":{},"UserId":{},"Strokes":18}}])", Round()->Id(), hole, Ids[1]));
    Server.Restore();
    // Once no unsent game is left, the phone has sent its own changes. The sync after that fetches
    // what the server made of both sides.
    CHECK(WaitUntil([&] { return Games.LocalEventStore.GetLocalGames().empty(); }));
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    CHECK(Strokes(1, hole) == 18);
}

TEST_CASE_FIXTURE(MatchTest, "The question about a halved match goes when a partner chooses more holes")
{
    PlaySingles(9, 4, 4, Game::HolesType::Front9);
    REQUIRE(Sees("Who won the match?"));
    Round()->SetHolesType(Game::HolesType::Full18);
    Settle();
    CHECK(!Shows("Who won the match?"));
}

TEST_CASE_FIXTURE(MatchTest, "A match that was given up keeps its winner when the group's other match is decided")
{
    Start(MatchPlayIndividual, 4);
    Enter(0, 1, 3, 3);
    Enter(1, 1, 3, 4);
    // Golfer 0 is 3 up but gives the match away, so the winner is golfer 1. This match is over
    // without being played out, and its holes must stay at -1 when the other one is stopped.
    Enter(1, Decision, Decision, 18);
    Enter(2, 1, 10, 3);
    Enter(3, 1, 10, 4);
    Resolve();
    Answer("Stop here");
    CHECK(!Shows("The match is decided"));
    CHECK(Strokes(1, Decision) == 18);
    CHECK(Strokes(0, 11) == -1);
    CHECK(Strokes(2, 11) == 0);
}

TEST_CASE_FIXTURE(MatchTest, "Of two matches, only the one that a correction has opened is asked about again")
{
    Start(MatchPlayIndividual, 4);
    for (int const winner : {0, 2})
        Enter(winner, 1, 10, 3);
    for (int const loser : {1, 3})
        Enter(loser, 1, 10, 4);
    Resolve();
    // Two matches are decided, each 10 up with 8 to play, so two questions have to be answered.
    Answer("Keep scoring");
    Answer("Keep scoring");

    // Only the second match changes: 6 up with 8 to play, then 8 up with 6 after hole 12. The
    // single answer below must reach holes 13 and later of that match and leave the first one
    // alone.
    Enter(3, 5, 6, 2);
    Resolve();
    Enter(2, 11, 12, 3);
    Enter(3, 11, 12, 4);
    Resolve();
    Answer("Stop here");
    CHECK(Strokes(2, 13) == 0);
    CHECK(Strokes(0, 13) == -1);
}

// Compares the leaderboard before and after the open holes are filled, over twelve generated
// rounds. Format, round length, start hole, holes played and missing scores all vary, and a
// failing case can be repeated from its captured seed.
TEST_CASE_FIXTURE(MatchTest, "Whatever scores are missing, leaving the open holes of a match keeps its lead")
{
    auto const match = [] { return Game::GameEngineBridge::GetLeaderboard(/*primary=*/true)->MatchUps.at(0); };
    for (int seed = 1; seed <= 12; ++seed) {
        std::mt19937 random{unsigned(seed)};
        // Gives 0 to count - 1. The standard fixes the numbers of mt19937 but not those of its
        // distributions, so the remainder keeps the rounds the same on every platform.
        auto const pick = [&](int count) { return int(random() % unsigned(count)); };
        auto const format = std::array{MatchPlayIndividual, MatchPlayBetterBall, MatchPlayFoursome}[size_t(pick(3))];
        Make(format, format == MatchPlayIndividual ? 2 : 4);
        Round()->SetHolesType(pick(2) ? Game::HolesType::Full18 : Game::HolesType::Front9);
        int const count = Game::HolesTypeExtensions::HoleCount(Round()->HolesType());
        Group()->SetStartHole(1 + pick(count));
        int const played = 1 + pick(count);
        for (auto const id : GetScoringUnits(*Current, *Group())) {
            // Only the partner has a score there. A hole that is still being played would count later.
            bool const hasGap = format == MatchPlayBetterBall && played > 4 && pick(2);
            // The gap lies at place 0 to played - 4, so at least three later places follow it.
            // With 6 holes played it is one of the places 0, 1 and 2.
            int const gap = hasGap ? pick(played - 3) : -1;
            for (int place = 0; place < played; ++place) {
                auto const score = std::make_shared<Game::HoleScore>();
                score->RoundId = Round()->Id();
                score->UserId = id;
                // Counts on from the start hole and wraps at the end of the round. From hole 17 of
                // 18, the places 0, 1 and 2 are holes 17, 18 and 1.
                score->HoleNumber = (Group()->StartHole() - 1 + place) % count + 1;
                // One draw in eight gives 0, a hole without counted strokes; the others give 3 to
                // 6.
                score->Strokes = pick(8) ? 3 + pick(4) : 0;
                if (place != gap)
                    Current->TryAddHoleScore(score, /*ignoreEvents=*/false);
            }
        }
        Settle();
        auto const before = match();
        Games.MatchPlay.FillHoleScores(Current, Round()->Id());
        Settle();
        auto const after = match();
        CAPTURE(seed);
        CAPTURE(before->WinScore);
        CAPTURE(after->WinScore);
        CHECK(after->IsEnded);
        CHECK(after->Winner == before->Winner);
        // An open match gets its final score only through the filling, so just the first
        // character, where the lead begins, can be compared. If the match had ended before, the
        // whole text has to stay.
        CHECK(after->WinScore[0] == before->WinScore[0]);
        if (before->IsEnded)
            CHECK(after->WinScore == before->WinScore);
    }
}

TEST_CASE_FIXTURE(RoundTest, "Sharing the open holes fills both matches, although no question was asked before")
{
    Start(MatchPlayIndividual, 4);
    // Only one of four players has scores, and only on two holes. Sharing must fill the rest for
    // everybody and still keep the 5 that was entered.
    Enter(0, 1, 2, 5);
    GamePopups::TryEndGame();
    Tap("Share the holes");
    Settle();
    CHECK(Strokes(0, 2) == 5);
    CHECK(GameScoringUtils::IsHoleScoresEnteredForGroup(Current, Group()->Id()));
    CHECK(OpenRoute() == fmt::format("/scorecard/{}/{}/true/false", Me, Round()->Id()));
}

TEST_CASE_FIXTURE(RoundTest, "Who is asked which pair has won reads the players' names")
{
    Start(MatchPlayBetterBall, 4);
    for (int const player : {0, 1, 2, 3})
        Enter(player, 1, 18, 4);
    TaskUtils::Forget(Games.MatchPlay.Resolve());
    CHECK(Sees("Nora & Guest"));
    Tap("Guest 2. & Guest 3.");
    Settle();
    CHECK(Game::GameEngineBridge::GetLeaderboard(/*primary=*/true)->MatchUps.at(0)->Winner
        == Game::MatchPlayWinner::Right);
}

TEST_CASE_FIXTURE(RoundTest, "Sharing the open holes of one match leaves the other to the side that is still there")
{
    Start(MatchPlayIndividual, 4);
    Enter(0, 1, 3, 3);
    Enter(1, 1, 3, 4);
    // Golfer 0 leads by 3 in both cases but is out, through the verdict or the status. Sharing the
    // holes would hand the first match to that lead, so it must go to the right side instead. The
    // second match keeps its 5 up and goes to the left.
    SUBCASE("after a concession") { Enter(1, Decision, Decision, 18); }
    SUBCASE("after a withdrawal") { Current->Players[0]->SetStatus("WD"); }
    Enter(2, 1, 5, 3);
    Enter(3, 1, 5, 4);
    GamePopups::TryEndGame();
    Tap("Share the holes");
    Settle();
    CHECK(Strokes(2, 6) == 0);
    auto const matches = Game::GameEngineBridge::GetLeaderboard(/*primary=*/true)->MatchUps;
    CHECK(matches.at(0)->Winner == Game::MatchPlayWinner::Right);
    CHECK(matches.at(1)->Winner == Game::MatchPlayWinner::Left);
}

TEST_CASE_FIXTURE(MatchTest, "Holes that a pair has played without one of its balls count as they were played")
{
    Start(MatchPlayBetterBall, 4);
    auto const getScore = [] {
        return Game::GameEngineBridge::GetLeaderboard(/*primary=*/true)->MatchUps.at(0)->WinScore;
    };
    // The first pair's 4 beats the 5 of the one ball left to the second pair, so a hole without
    // the last player still counts as won.
    auto const play = [&](int firstHole, int lastHole, int strokes) { // The last player has no score there.
        Enter(0, firstHole, lastHole, strokes);
        Enter(1, firstHole, lastHole, strokes);
        Enter(2, firstHole, lastHole, 5);
    };
    Enter(3, 1, 1, 5);
    SUBCASE("when it has been decided")
    {
        play(1, 10, 4);
        Enter(3, 10, 10, 5);
        Resolve();
        Answer("Stop here");
        // Ten holes won with 8 to play. Hole 5, which was played without the last player, stays
        // empty, while the unplayed hole 18 is filled.
        CHECK(getScore() == "10&8");
        CHECK(Strokes(3, 5) == -1);
        CHECK(Strokes(3, 18) == 0);
    }
    SUBCASE("when its open holes are shared")
    {
        play(1, 3, 4);
        play(4, 4, 5);
        GamePopups::TryEndGame();
        Tap("Share the holes");
        Settle();
        // Three holes won and the fourth halved with 5 each leave a lead of 3. With the rest
        // shared, hole 15 still has 3 to play, and after hole 16 only 2 remain, so the match ends
        // there as 3&2.
        CHECK(getScore() == "3&2");
    }
}

TEST_CASE_FIXTURE(
    RoundTest, "Who ends a round with a won match isn't asked to decide it, although no question was answered")
{
    Start(MatchPlayIndividual, 2);
    Enter(0, 1, 10, 3);
    Enter(1, 1, 10, 4);
    GamePopups::TryEndGame();
    // The numbers are the holes that each golfer still lacks: 18 - 10 = 8.
    CHECK(Sees("Nora (8), Guest (8)"));
}

TEST_CASE_FIXTURE(MatchTest, "After the end of a match Lark doesn't say that all holes were played")
{
    PlaySingles(10, 3, 4);
    Answer("Stop here");
    GamePopups::TryEndGame();
    CHECK(Sees("The match is decided"));
    CHECK(Shows("End round"));
}

TEST_CASE_FIXTURE(RoundTest, "An old question about the end of nine holes neither shares nor ends eighteen")
{
    Start(MatchPlayIndividual, 2);
    Round()->SetHolesType(Game::HolesType::Front9);
    Enter(0, 1, 8, 4);
    Enter(1, 1, 8, 4);
    GamePopups::TryEndGame();
    REQUIRE(Sees("Share the holes"));
    // The round grows while the popup is still open. Its button was offered for one missing hole
    // of nine, so a tap must neither fill holes 10 to 18 nor leave for the scorecard.
    Round()->SetHolesType(Game::HolesType::Full18);
    Settle();
    Tap("Share the holes");
    Settle();
    CHECK(Strokes(0, 10) == -1);
    CHECK(!OpenRoute().starts_with("/scorecard/"));
    PressBack();

    Round()->SetHolesType(Game::HolesType::Front9);
    Enter(0, 9, 9, 4);
    Enter(1, 9, 9, 5);
    GamePopups::TryEndGame();
    REQUIRE(Sees("All holes played"));
    Round()->SetHolesType(Game::HolesType::Full18);
    Settle();
    Tap("End round");
    Settle();
    CHECK(!OpenRoute().starts_with("/scorecard/"));
}

TEST_CASE_FIXTURE(RoundTest, "A withdrawn player doesn't keep the group from finishing")
{
    Start(StrokePlayIndividual, 2);
    Enter(0, 1, 18, 4);
    CHECK(!GameScoringUtils::IsHoleScoresEnteredForGroup(Current, Group()->Id()));
    // The second golfer has no score at all, so the group would stay incomplete; with this status
    // those holes are no longer waited for.
    Group()->Players[1].Status = "WD";
    GamePopups::TryEndGame();
    CHECK(Sees("All holes played"));
    Tap("End round");
    CHECK(WaitUntil([&] { return OpenRoute().starts_with("/scorecard/"); }));
}

TEST_CASE_FIXTURE(RoundTest, "A partial round with others can be left open")
{
    Start(StrokePlayIndividual, 2);
    Enter(0, 1, 3, 4);
    GamePopups::TryEndGame();
    // Three of 18 holes are entered for the first golfer and none for the second, hence 15 and 18.
    CHECK(Sees("Nora (15), Guest (18)"));
    Tap("Save and leave");
    CHECK(WaitUntil([] { return GameManager::Current()->Id() == 0; }));
    CHECK(Group()->Status != Game::RoundGroupStatus::Closed);
}

TEST_CASE_FIXTURE(RoundTest, "The next hole follows the group's order of play, and skips those whom others score")
{
    Start(StrokePlayIndividual, 2);
    Group()->SetStartHole(10);
    auto const next = [&] { return GameScoringUtils::GetFirstHoleWithoutScore(Current, Round(), Group()); };
    Enter(0, 10, 10, 4);
    // Hole 10 comes again because the second golfer has no score there. Once that golfer can't be
    // edited on this phone, only the first one's scores count and hole 11 follows.
    CHECK(next() == 10);
    Games.RoundConfigStore.Set(Round()->Id(), {.NotEditablePlayers = {Ids[1]}});
    CHECK(next() == 11);
    Enter(0, 11, 14, 4);
    // A 0 counts as entered, so these holes aren't offered again. After hole 18 the order goes on
    // with hole 1.
    Enter(0, 15, 18, 0);
    Enter(0, 1, 1, 4);
    CHECK(next() == 2);
    Enter(0, 2, 9, 4);
    // With nothing left open, the start hole is the answer. Entering -1 below removes a score and
    // opens its hole again.
    CHECK(next() == 10);
    Enter(0, 7, 7, -1);
    CHECK(next() == 7);
}

TEST_CASE_FIXTURE(RoundTest, "A group of an event that was sent to another hole comes to the planned one last")
{
    Start(StrokePlayIndividual, 2);
    Current->TournamentType = "org";
    Group()->SetStartHole(10);
    auto const next = [&] { return GameScoringUtils::GetFirstHoleWithoutScore(Current, Round(), Group()); };
    CHECK(next() == 10);
    Enter(0, 12, 13, 4);
    Enter(1, 12, 13, 4);
    // Holes 10 and 11 are open but lie behind the group, which began on 12. They are offered only
    // after 14 to 18 and 1 to 9 are full.
    CHECK(next() == 14);
    for (int const player : {0, 1}) {
        Enter(player, 14, 18, 4);
        Enter(player, 1, 9, 4);
    }
    CHECK(next() == 10);
}

TEST_CASE_FIXTURE(RoundTest, "Who comes late or goes home doesn't lead the group back to an old hole")
{
    Start(StrokePlayIndividual, 4);
    auto const next = [&] { return GameScoringUtils::GetFirstHoleWithoutScore(Current, Round(), Group()); };
    Enter(0, 1, 6, 4);
    Enter(1, 1, 6, 4);
    Enter(2, 1, 3, 4); // Goes home.
    CHECK(next() == 7); // The last player hasn't come yet.
    Enter(3, 6, 6, 4);
    CHECK(next() == 7);
    // Golfer 1 has scores on both sides of hole 5, so this gap is an oversight and is offered at
    // once. Holes missing before a first score or after a last one, as with the other two golfers,
    // don't lead the group back.
    Enter(1, 5, 5, -1);
    CHECK(next() == 5); // Forgotten.
    Enter(1, 5, 18, 4);
    Enter(0, 7, 18, 4);
    Enter(3, 7, 18, 4);
    // Nothing ahead is open any more, so the search returns to the earliest hole that lacks a
    // score.
    CHECK(next() == 1);
}

TEST_CASE_FIXTURE(RoundTest, "Who enters later than the partners finds the own next hole, on the own phone")
{
    Make(StrokePlayIndividual, 2);
    auto const next = [&] { return GameScoringUtils::GetFirstHoleWithoutScore(Current, Round(), Group()); };
    Enter(1, 1, 3, 4);
    // Golfer 0 owns this phone. The partner's three holes, and later all eighteen, must not push
    // the owner's next hole forward.
    CHECK(next() == 1);
    Enter(0, 1, 1, 4);
    CHECK(next() == 2);
    Enter(1, 4, 18, 4);
    CHECK(next() == 2);
    Games.RoundConfigStore.Set(Round()->Id(), {.NotEditablePlayers = {Ids[1]}});
    CHECK(next() == 2);
}

TEST_CASE_FIXTURE(RoundTest, "Who joins in mid-round begins on the hole that the group plays, and isn't led past it")
{
    Make(StrokePlayIndividual, 3);
    auto const next = [&] { return GameScoringUtils::GetFirstHoleWithoutScore(Current, Round(), Group()); };
    int late = 3;
    SUBCASE("on a partner's phone") {}
    SUBCASE("on the own phone")
    {
        late = 0;
        // Here the phone's owner is the one who joins late, so the owner leaves the game first and
        // is added again below.
        Current->DeletePlayer(Me);
    }
    for (int const player : {1, 2})
        Enter(player, 1, 2, 4);
    if (late == 3) {
        Enter(0, 1, 2, 4);
        Enter(0, 3, 3, 4); // The others haven't entered theirs yet.
    }
    auto const player = Game::GameFixture::MakePlayer(late == 0 ? Me : Device::IdGenerator::Next());
    REQUIRE(Current->AddPlayer(Round(), player, Group(), -10.0, nullptr, 0, /*addToNewTeam=*/false,
        Handicaps::WHSRoundStatus::NONE, Round()->DefaultTeeboxId().Men));
    // The player list has changed, so the indices are read anew and the late golfer is looked up
    // by id. Later calls to Enter depend on it.
    ReadIds();
    late = int(std::ranges::find(Ids, player->UserId) - Ids.begin());
    CHECK(next() == 3);
    for (int other = 0; other < std::ssize(Ids); ++other) {
        if (other != late)
            Enter(other, 3, 3, 4);
    }
    // All others have hole 3 now, but the late golfer doesn't. The hole must stay until that score
    // is in, and holes 1 and 2, played before the golfer came, are never offered.
    CHECK(next() == 3);
    Enter(late, 3, 3, 7);
    CHECK(next() == 4);
}

}
