/*
 * Checks how hole scores are written, gathered in a list and reconciled with the server.
 * AddOrIgnoreDuplicate puts a score in place of the one of its hole and marks an edit as dirty,
 * GetDirty collects what is to be sent, and Merge takes the answer together with what was sent, so
 * that it can tell a newer edit from a settled one. The sent list therefore has to be fetched
 * before further edits are made. Statistics and the arithmetic of holes are checked on small
 * examples.
 */
#include <boost/pfr/core.hpp>
#include <doctest/doctest.h>

#include "Core/Json.h"
#include "Core/MemberTable.h"
#include "Lark/Game/Model/HoleScore.h"
#include "Lark/Game/Model/HolesType.h"

using namespace Lark;
using namespace Lark::Game;
using namespace Lark::Game::HoleScoreExtensions;

namespace {

HoleScorePtr Score(int hole, int strokes, int64_t userId = 7)
{
    auto const score = std::make_shared<HoleScore>();
    score->RoundId = 9;
    score->HoleNumber = hole;
    score->UserId = userId;
    score->Strokes = strokes;
    return score;
}

}

TEST_CASE("Every figure of a hole is in its table of members, so that it is stored and sent")
{
    // Boost.PFR counts the fields of the struct itself, so a field added without an entry in the
    // table makes the two numbers differ.
    CHECK(std::ranges::distance(HoleFigures::Members()) == boost::pfr::tuple_size_v<HoleFigures>);
}

TEST_CASE("A score writes what was entered, and nothing about sending")
{
    auto const score = Score(3, 5);
    score->InitialStroke = FairwayHitType::Fairway;
    score->IsDirty = true;
    auto const text = Json::Write(*score, {.ForRequest = true});
    CHECK(text.find(R"("GreenHit":"")") != std::string::npos);
    CHECK(text.find("IsDirty") == std::string::npos);

    auto const again = Json::Read<HoleScore>(text);
    REQUIRE(!again.HasError());
    // HasSameValues leaves out the dirty flag, which isn't written and so is lost in reading,
    // while == includes it.
    CHECK(again.Value().HasSameValues(*score));
    CHECK_FALSE(again.Value() == *score); // It is clean.
}

TEST_CASE("A score replaces the one of its hole and is to be sent, unless it says the same")
{
    HoleScores scores;
    CHECK(AddOrIgnoreDuplicate(scores, Score(1, 4), false));
    CHECK(AddOrIgnoreDuplicate(scores, Score(2, 4), false));
    // Hole 1 goes from 4 to 5 strokes in its old position, so the list stays at two entries.
    CHECK(AddOrIgnoreDuplicate(scores, Score(1, 5), false));
    REQUIRE(scores.size() == 2);
    CHECK(scores[0]->Strokes == 5);
    CHECK(GetDirty(scores).size() == 2);

    ResetDirtyFlagForHoles(scores, GetDirty(scores));
    CHECK_FALSE(AddOrIgnoreDuplicate(scores, Score(1, 5), false));
    CHECK(GetDirty(scores).empty());
}

TEST_CASE("Clearing a hole sends something only if it had a score here, so that it removes nobody else's")
{
    HoleScores scores;
    CHECK_FALSE(AddOrIgnoreDuplicate(scores, Score(1, -1), false));
    CHECK(GetDirty(scores).empty());

    // A merged score comes in clean, so the one dirty entry below is the clearing itself.
    AddOrIgnoreDuplicate(scores, Score(1, 4), /*isMerge=*/true);
    CHECK(AddOrIgnoreDuplicate(scores, Score(1, -1), false));
    CHECK(GetDirty(scores).size() == 1);

    // This hole takes -1 strokes without having had an entry, unlike hole 1 at the start.
    CHECK(AddOrIgnoreDuplicate(scores, Score(HoleScore::MatchPlayEndHole, -1), false)); // A match has been decided.
}

TEST_CASE("The server's answer replaces what was sent and leaves what has changed since")
{
    HoleScores scores;
    for (int hole = 1; hole <= 3; ++hole)
        AddOrIgnoreDuplicate(scores, Score(hole, 4), false);
    auto const sent = GetDirty(scores);
    AddOrIgnoreDuplicate(scores, Score(1, 6), false); // Corrected while the request is on its way.
    AddOrIgnoreDuplicate(scores, Score(4, 3), false); // New.

    // Holes 1 and 4 keep 6 and 3 and stay dirty, since they changed after the sent list was
    // fetched. Hole 2 is confirmed, hole 3 takes 5 instead of 4, and hole 5 is new; these three
    // are clean.
    CHECK(Merge(scores, {Score(1, 4), Score(2, 4), Score(3, 5), Score(4, 7), Score(5, 2)}, sent));

    int const strokes[]{6, 4, 5, 3, 2};
    bool const isDirty[]{true, false, false, true, false};
    REQUIRE(scores.size() == 5);
    for (size_t i = 0; i < 5; ++i) {
        CAPTURE(i);
        CHECK(scores[i]->Strokes == strokes[i]);
        CHECK(scores[i]->IsDirty == isDirty[i]);
    }
}

TEST_CASE("A score that is edited in place is to be sent, also while its former values are on their way")
{
    HoleScores scores;
    AddOrIgnoreDuplicate(scores, Score(1, 4), /*isMerge=*/false);
    auto const sent = GetDirty(scores);
    // doctest runs the test case again for each subcase; this empty one is the run in which no
    // answer has come before the edit.
    SUBCASE("before the answer") {}
    SUBCASE("after the answer") { CHECK_FALSE(Merge(scores, {Score(1, 4)}, sent)); }

    scores[0]->Putts = 2;
    // The argument is the very object in the list, so comparing it with the entry can't show the
    // edit, which has to be noticed all the same.
    CHECK(AddOrIgnoreDuplicate(scores, scores[0], /*isMerge=*/false));
    Merge(scores, {Score(1, 4)}, sent);

    CHECK(scores[0]->Putts == 2);
    CHECK(scores[0]->IsDirty);
}

TEST_CASE("Statistics count what was entered")
{
    // Hole 11 has no strokes and is left out of In, where hole 10 remains, yet its putts count: 2
    // + 0 + 3 = 5.
    HoleScores const scores{Score(9, 4), Score(10, 5), Score(11, -1)};
    scores[0]->Putts = 2;
    scores[1]->Putts = 0;
    scores[2]->Putts = 3;
    scores[1]->InitialStroke = FairwayHitType::Left;
    CHECK(Putts(scores) == 5);
    CHECK(PuttsOut(scores) == 2);
    CHECK(In(scores).size() == 1);
    // Left counts as an entered stroke in the total, but not as a fairway hit.
    CHECK(FairwayHitsTotal(scores) == 1);
    CHECK(FairwayHitsIn(scores) == 0);
    CHECK(HasStats(scores, 7));
    CHECK_FALSE(HasStats(scores, 8));

    // No entry is -1 and not 0, because 0 putts is a real figure.
    ResetStats(*scores[1]);
    CHECK(scores[1]->Putts == -1);
    CHECK(scores[1]->Strokes == 5);
    CHECK(scores[1]->IsDirty);
}

TEST_CASE("Holes go round")
{
    using namespace HolesTypeExtensions;
    CHECK(GetNextHole(HolesType::Back9, 18) == 10);
    CHECK(GetPreviousHole(HolesType::Front9, 1) == 9);
    // The back nine adds nine, 3 + 9 = 12, and a number past the end of a full round starts over,
    // 20 - 18 = 2.
    CHECK(Convert(HolesType::Back9, 3) == 12);
    CHECK(Convert(HolesType::Full18, 20) == 2);
    CHECK(GetAdjustedLastHole(HolesType::Full18, 10) == 9);
    CHECK(GetAdjustedLastHole(HolesType::Back9, 10) == 18);
    // With a start at hole 10, holes 7, 8 and 9 are the last three played; hole 6 comes before
    // them and stays visible.
    for (int const hole : {9, 8, 7})
        CHECK(IsHidden(HolesType::Full18, hole, 10, 3));
    CHECK_FALSE(IsHidden(HolesType::Full18, 6, 10, 3));
    CHECK_FALSE(IsHidden(HolesType::Full18, 9, 10, 0));
}
