/*
 * Checks which question a group gets next, with tables of states for stroke play, single matches
 * and matches of pairs. Each state is played from scratch: Ask builds a game, adds the scores,
 * loads it into the engine, and passes the resulting matches and the earlier questions to Next.
 * The subcases share one check, which compares the answer with the expected question. Strokes are
 * chosen so that the standing of a match can be worked out by hand.
 */
#include "Lark/GameSession/Model/RoundQuestion.h"

#include <string>
#include <utility>
#include <vector>

#include <doctest/doctest.h>

#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"

using namespace Lark;
using namespace Lark::GameSession;
using Game::HoleScore;
using Game::UnplayedHole;

namespace {

// One player's strokes on each of these holes.
struct Line {
    // With the defaults, a line of only a player is a full round with 4 strokes on each hole.
    int64_t Player = 0;
    int FirstHole = 1;
    int LastHole = 18;
    int Strokes = 4;
    UnplayedHole Unplayed = UnplayedHole::No;
};

struct State {
    std::string What;
    // Added in this order, so a later line can correct a hole of an earlier one.
    std::vector<Line> Scores;
    RoundQuestion Expected; // Without the group.
    // The cases put questions that were answered in the first list, and those that were dismissed
    // without an answer in the second.
    AskedQuestions Asked = {};
    bool IsEndedByPartner = false;
    Handicaps::WHSRoundStatus Card = Handicaps::WHSRoundStatus::NONE; // The first player's, for the handicap.
};

// The ids also name the expected matches, because Ask turns a team into its first player.
constexpr int64_t Maja = 1, Owen = 2, Pia = 3, Gus = 4;
constexpr int64_t GroupId = 70;

RoundQuestion None() { return {}; }
RoundQuestion WhoHasWon(int64_t match) { return {RoundQuestion::Kind::WhoHasWon, GroupId, match, ""}; }
RoundQuestion PlayOn(int64_t match, std::string standing)
{
    return {RoundQuestion::Kind::PlayOn, GroupId, match, std::move(standing)};
}
RoundQuestion EndRound() { return {RoundQuestion::Kind::EndRound, GroupId}; }

// On the phone of the first player.
RoundQuestion Ask(int64_t format, std::vector<int64_t> const& players, State const& state)
{
    Game::GameFixture fixture(format);
    // Without handicaps, the strokes alone decide who wins a hole.
    fixture.Round->PrimaryConfig.UseHandicaps = false;
    auto const group = fixture.AddGroupOf(players);
    group->SetId(GroupId);
    for (auto const& team : fixture.Game->GetTeams())
        team->UpdateTeamGroupsForRound(*fixture.Game, fixture.Round->Id());
    for (auto const& line : state.Scores) {
        // The decision of a match is a single score on a special hole number, so its line must not
        // run on to LastHole.
        bool const isDecision = line.FirstHole == HoleScore::MatchPlayEndHole;
        for (int hole = line.FirstHole; hole <= (isDecision ? line.FirstHole : line.LastHole); ++hole) {
            auto const score = std::make_shared<HoleScore>();
            score->RoundId = fixture.Round->Id();
            score->UserId = line.Player;
            score->HoleNumber = hole;
            score->Strokes = line.Strokes;
            score->Unplayed = line.Unplayed;
            fixture.Game->TryAddHoleScore(score, /*ignoreEvents=*/false);
        }
    }
    group->Status = state.IsEndedByPartner ? Game::RoundGroupStatus::Closed : Game::RoundGroupStatus::Open;
    group->Players[0].HcpStatus = state.Card;
    // The bridge is called without an object, so the game has to be loaded, with its scores and
    // statuses complete, before the leaderboard is asked for.
    REQUIRE_FALSE(Game::GameEngineBridge::LoadGame(*fixture.Game, fixture.Round->Id(), GroupId));
    auto const board = Game::GameEngineBridge::GetLeaderboard(/*primary=*/true);
    REQUIRE(board);
    GroupRound const round{fixture.Game, fixture.Round, group, board->MatchUps, players.front()};
    // A copy, because KeepDue is called on it and the state is const. It comes before Next, which
    // takes what is left as already asked.
    auto asked = state.Asked;
    asked.KeepDue(round);
    auto question = Next(round, asked);
    for (auto const id : players) { // A team goes by its first player here.
        if (question.Match != 0 && question.Match == fixture.TeamOf(id))
            question.Match = id;
    }
    return question;
}

}

TEST_CASE("What a group is asked next follows from its scores, its matches, and what was answered")
{
    constexpr int Decision = HoleScore::MatchPlayEndHole;
    // The group isn't compared, so the expected questions needn't agree with it.
    auto const check = [](int64_t format, std::vector<int64_t> const& players, std::vector<State> const& states) {
        for (auto const& state : states) {
            CAPTURE(state.What);
            auto const question = Ask(format, players, state);
            CHECK(question.What == state.Expected.What);
            CHECK(question.Match == state.Expected.Match);
            CHECK(question.Standing == state.Expected.Standing);
        }
    };
    SUBCASE("stroke play")
    {
        // An open group is asked to end only when each of the three has all 18 holes. Once a
        // partner has closed it, the question returns only for a golfer whose card is still MARKED
        // and whose own scores are complete; then it doesn't matter that Pia stopped after 14.
        check(Game::GameFormat::StrokePlayIndividual, {Maja, Owen, Pia},
            {
                {"nobody has begun", {}, None()},
                {"a score is missing", {{Maja}, {Owen}, {Pia, 1, 17}}, None()},
                {"all have played", {{Maja}, {Owen}, {Pia}}, EndRound()},
                {"nobody wants to end it yet", {{Maja}, {Owen}, {Pia}}, None(), {{}, {EndRound()}}},
                {"one has gone home, or enters later", {{Maja}, {Owen}, {Pia, 1, 14}}, None()},
                {"one has come late", {{Maja}, {Owen}, {Pia, 4, 18}}, None()},
                {"the first hole was cleared to correct it", {{Maja, 2, 18}, {Owen}, {Pia}}, None()},
                {"the golfer enters later than the others", {{Maja, 1, 14}, {Owen}, {Pia}}, None()},
                {"a partner has ended it", {{Maja}, {Owen}, {Pia}}, None(), {}, true},
                {"a partner has ended it before the golfer's handicap card was sent", {{Maja}, {Owen}, {Pia}},
                    EndRound(), {}, true, Handicaps::WHSRoundStatus::MARKED},
                {"the same, without somebody who had gone home", {{Maja}, {Owen}, {Pia, 1, 14}}, EndRound(), {}, true,
                    Handicaps::WHSRoundStatus::MARKED},
                {"the same, before the golfer had entered all scores", {{Maja, 1, 15}, {Owen}, {Pia}}, None(), {}, true,
                    Handicaps::WHSRoundStatus::MARKED},
            });
    }
    SUBCASE("one match")
    {
        // Fills holes 11 to 18 without strokes. Together with the same line for Owen, it leaves no
        // hole open, so only the end of the round remains to be asked.
        Line const stopped{Maja, 11, 18, 0, UnplayedHole::Decided};
        // With 3 against 4 on each hole, Maja is 9 up after 9 with 9 to play, which isn't decided
        // yet. After 10 she is 10 up with 8 to play, hence "10&8". Correcting Owen's first hole to
        // 3 halves it and makes that "9&8", a new standing that is asked about again despite the
        // earlier answer.
        check(Game::GameFormat::MatchPlayIndividual, {Maja, Owen},
            {
                {"is going on", {{Maja, 1, 9, 3}, {Owen, 1, 9}}, None()},
                {"is decided", {{Maja, 1, 10, 3}, {Owen, 1, 10}}, PlayOn(Maja, "10&8")},
                {"goes on, by the answer", {{Maja, 1, 10, 3}, {Owen, 1, 10}}, None(), {{PlayOn(Maja, "10&8")}, {}}},
                {"wasn't answered", {{Maja, 1, 10, 3}, {Owen, 1, 10}}, None(), {{}, {PlayOn(Maja, "10&8")}}},
                {"goes on, by a partner's score", {{Maja, 1, 11, 3}, {Owen, 1, 10}}, None()},
                {"was stopped", {{Maja, 1, 10, 3}, {Owen, 1, 10}, stopped, {Owen, 11, 18, 0, UnplayedHole::Decided}},
                    EndRound()},
                {"has another standing than the one that was answered",
                    {{Maja, 1, 10, 3}, {Owen, 1, 10}, {Owen, 1, 1, 3}}, PlayOn(Maja, "9&8"),
                    {{PlayOn(Maja, "10&8")}, {}}},
                {"is all square", {{Maja}, {Owen}}, WhoHasWon(Maja)},
                {"stays a tie", {{Maja}, {Owen}}, EndRound(), {{WhoHasWon(Maja)}, {}}},
                {"stays a tie, as a partner says",
                    {{Maja}, {Owen}, {Maja, Decision, Decision, -1, UnplayedHole::Shared}}, EndRound()},
                {"was won on extra holes", {{Maja}, {Owen}, {Owen, Decision, Decision, 18}}, EndRound()},
            });
    }
    SUBCASE("a match of pairs")
    {
        // Partners count one by one here: a single player who lacks holes holds back the question,
        // even though the pair may have a score from the other.
        check(Game::GameFormat::MatchPlayBetterBall, {Maja, Owen, Pia, Gus},
            {
                {"is all square", {{Maja}, {Owen}, {Pia}, {Gus}}, WhoHasWon(Maja)},
                {"is all square as long as one enters nothing", {{Maja}, {Owen}, {Pia}, {Gus, 1, 12}}, None()},
                {"lacks a score of the last hole", {{Maja}, {Owen}, {Pia}, {Gus, 1, 17}}, None()},
            });
    }
    SUBCASE("two matches")
    {
        // Both matches stand at 10 up with 8 holes to play.
        std::vector<Line> const decided{{Maja, 1, 10, 3}, {Owen, 1, 10}, {Pia, 1, 10, 3}, {Gus, 1, 10}};
        // The matches are asked about in turn, Maja's first. An answer there lets Pia's follow,
        // while a dismissal keeps back both. In the last case Pia has won all 18 holes, so only
        // the tied match needs a winner.
        check(Game::GameFormat::MatchPlayIndividual, {Maja, Owen, Pia, Gus},
            {
                {"are decided", decided, PlayOn(Maja, "10&8")},
                {"of which one was answered", decided, PlayOn(Pia, "10&8"), {{PlayOn(Maja, "10&8")}, {}}},
                {"of which the first question was dismissed", decided, None(), {{}, {PlayOn(Maja, "10&8")}}},
                {"of which one is all square", {{Maja}, {Owen}, {Pia, 1, 18, 3}, {Gus}}, WhoHasWon(Maja)},
            });
    }
}
