/*
 * Checks that a sticker is chosen by the strokes above or below par, and that one drawn on the
 * canvas neither shows a hidden hole's score nor keeps parts from an earlier use.
 */
#include "Lark/AppTest.h"
#include "Lark/GameSession/Screens/ScoreStickerUtils.h"
#include "Stage/PoolingSystem.h"

namespace Lark::GameSession {

using namespace ScoreStickerUtils;
using Testing::AppTest;

TEST_CASE("A score's sticker follows its distance from par")
{
    // -9 and 7 lie beyond the named scores and try the open end on either side.
    for (auto const& [goodness, name] : {std::pair(-9, "StickerBetter"), {-2, "StickerEagle"}, {0, "StickerPar"},
             {1, "StickerBogey"}, {2, "StickerDoubleBogey"}, {7, "StickerWorse"}})
        CHECK(GetTypeForGoodness(goodness).ends_with(name));
}

TEST_CASE_FIXTURE(AppTest, "A hidden hole doesn't show its score, and a reused sticker no earlier spent life")
{
    Game::ScorecardHole hole{.ToPar = 9, .Score = "137", .RudevUsed = true};
    GetStickerByGoodness(hole, Canvas(), {.IsHiddenHole = true});
    Step();
    CHECK(!Shows("137"));

    auto const sticker = GetStickerByGoodness(hole, Canvas());
    CHECK(Sees("137"));
    CHECK(FindNode("Life"));
    // Released first, so that the next call can get this sticker again.
    Stage::PoolingSystem::Release(sticker);
    hole.RudevUsed = false;
    GetStickerByGoodness(hole, Canvas());
    Step();
    CHECK(!FindNode("Life"));
}

}
