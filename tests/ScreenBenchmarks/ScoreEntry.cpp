#include <algorithm>

#include "Lark/GameSession/RoundTest.h"
#include "ScreenBenchmarks/Instructions.h"
#include "Stage/Drawing/DrawList.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Benchmarks;

namespace {

constexpr int64_t Goal = 12'000'000;
constexpr int Golfers = 4;
constexpr int FramesOfAPress = 3; // The engine takes a score in the frame after the key.

// A four-ball in a game that the server has.
struct FourBall : GameSession::RoundTest {
    explicit FourBall(int64_t format)
    {
        Stage::Templates::ForgetDefined("UI/Play/GameEnterScore"); // The real one, not the fixture's blank.
        Server.ChangeUser("nora.lindqvist", R"({"CollectStats":false})");
        RefreshUser();
        // A phone has drawn the home page by now, and so has scaled the logo, which popups show too.
        REQUIRE(FindNode("Logo"));
        Stage::DrawList().Build(GetScene(), Stage::View::WholeScreen(GetScene()));
        Start(format, Golfers);
        Open("/enterscore/" + std::to_string(Round()->Id()));
        Settle();
    }

    int64_t CountPress(std::string_view key)
    {
        auto const middle = FindNode(key)->WorldRect().Center();
        GetScene().GetInput().PointerDown(0, middle);
        DrawFrames(*this);
        auto const count = CountInstructions([&] {
            GetScene().GetInput().PointerUp(0, middle);
            DrawFrames(*this, FramesOfAPress);
        });
        Settle();
        return count;
    }

    // The dearest of the four presses. The last one also closes the keyboard and fills the rows again.
    int64_t CountHole(int hole)
    {
        REQUIRE(GameSession::GameManager::CurrentHole() == hole);
        TapNode("Rows/Row/Tile");
        Settle();
        int64_t most = 0;
        for (int golfer = 0; golfer < Golfers; ++golfer) {
            most = std::max(most, CountPress("Key5"));
            REQUIRE(Strokes(golfer, hole) == 5);
        }
        return most;
    }

    void PlayHole()
    {
        TapNode("Rows/Row/Tile");
        for (int golfer = 0; golfer < Golfers; ++golfer)
            TapNode("Key5");
        Settle();
        DrawFrames(*this);
    }
};

}

TEST_CASE("From a key of the score keyboard to the draw list")
{
    for (auto const& [format, name] :
        {std::pair<int64_t, std::string>{Game::GameFormat::StrokePlayIndividual, "stroke play"},
            {Game::GameFormat::MatchPlayBetterBall, "a better-ball match"}}) {
        FourBall round(format);
        CheckInstructions("A score on the first hole of " + name, round.CountHole(1), Goal);
        for (int hole = 2; hole < 18; ++hole)
            round.PlayHole();
        CheckInstructions("A score on the 18th hole of " + name, round.CountHole(18), Goal);
    }
}
