/*
 * Supplies the hole map tests with a signed-in golfer, a course and the steps of a round: start
 * it, open the map, walk, enter a score. Play comes before OpenMap, whose buttons are on the score
 * entry screen that Play opens. Vectors hold the longitude in X and the latitude in Y. Expected
 * distances are computed here with a formula of their own, so they don't lean on the code under
 * test.
 */
#pragma once

#include <cmath>
#include <numbers>

#include "Device/IdGenerator.h"
#include "Device/Location.h"
#include "Lark/AppTest.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Maps/Screens/MapManager.h"
#include "Stage/Text/Label.h"

namespace Lark::Maps {

// A course of the server's world that has positions. Tiles come only after RestoreTiles, since drawing them takes long.
struct HoleMapTest : Testing::AppTest {
    static constexpr char Tiles[] = "GET static/tiles/*/*/*/*";

    // Initialised before the constructor's body runs, so the golfer is signed in when the first
    // course is fetched.
    int64_t const Me = SignIn();
    Courses::CoursePtr Course;

    HoleMapTest()
    {
        Server.Disconnect(Tiles);
        FindCourse(1001);
    }

    void FindCourse(int64_t firstId)
    {
        // Cleared so that the search fetches firstId first, even when the present course would
        // fit.
        Course = nullptr;
        // Goes up through the ids until a course has both 18 holes and fairway positions. The test
        // for null comes first, as there is no course to ask on the first pass.
        for (auto id = firstId; !Course || !Course->Scorecard->HasFairwayGPS() || Course->Holes != "18"; ++id)
            Course = Await(Services::Need<Courses::CourseAPI>().FetchById(id)).Value();
    }

    void RestoreTiles() { Server.Restore(Tiles); }

    // Opens score entry for a round alone, which the server knows.
    void Play()
    {
        using GameSession::GameManager::SetGame;
        DateTime const start(2999, 6, 1, 8);
        auto const game = std::make_shared<Game::GameEvent>(Device::IdGenerator::Next(), "Saturday", Me, "WHS", start);
        auto const round = game->AddRound(Device::IdGenerator::Next(), start, *Course, /*ignoreEvent=*/true);
        game->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, Game::GameFormat::StrokePlayIndividual);
        game->SetFormatWithDefaultOptions(round, /*primaryGame=*/false, Game::GameFormat::NoSide);
        auto const group = Game::GroupUtils::AddGroupToRound(*game, round, /*ignoreEvent=*/true);
        REQUIRE(game->AddPlayer(round, Game::GameFixture::MakePlayer(Me), group, -10.0, nullptr, 0,
            /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, round->DefaultTeeboxId().Men));
        game->SetIsConfigured(true);
        // Makes the game the current one, which the sync, the current hole and the round id in the
        // route below rely on.
        SetGame(game, round, group, /*invokeEvents=*/true);
        REQUIRE(!Await(GameSession::GameManager::ForceIndependentSync()));
        GameSession::GameManager::SetCurrentHole(1);
        Open("/enterscore/" + std::to_string(GameSession::GameManager::CurrentRoundId()));
        Settle();
    }

    // The location is off in a new installation, and the map switches it on.
    void OpenMap()
    {
        // The button's name depends on whether the location is on, so this also works when a test
        // opens the map a second time.
        TapNode(FindNode("MapButton") ? "MapButton" : "GpsOff");
        Wait(1.5f);
    }

    void EnterScore(int hole)
    {
        auto const score = std::make_shared<Game::HoleScore>();
        score->RoundId = GameSession::GameManager::CurrentRoundId();
        score->HoleNumber = hole;
        score->UserId = Me;
        score->Strokes = 4;
        GameSession::GameManager::Current()->TryAddHoleScore(score, /*ignoreEvents=*/false);
        Wait(1);
    }

    // A point on the line from the tee (0) to the green (1).
    Stage::Vec2 Along(int hole, float share) const
    {
        // The hole must have positions, since the optional is read without a check. Halfway is a
        // share of 0.5.
        auto const ends = *Course->GetHole(hole).FairwayGps;
        return Lerp(ends.Teebox.AsVector2(), ends.Green.AsVector2(), share);
    }

    void WalkTo(Stage::Vec2 place)
    {
        // The receiver takes the latitude first, so Y goes before X. The wait gives the position
        // time to reach the screen.
        Phone<Device::SimulatedLocation>().SetPosition({place.Y, place.X, 5, 5});
        Wait(2);
    }

    static double Haversine(Stage::Vec2 a, Stage::Vec2 b)
    {
        // Distance in metres over a sphere with a radius of 6,371 km. A hundredth of a degree of
        // latitude comes to about 1,112 m.
        double const radian = std::numbers::pi / 180;
        double const north = std::sin((double(b.Y) - a.Y) * radian / 2);
        double const east = std::sin((double(b.X) - a.X) * radian / 2);
        return 2 * 6'371'000
            * std::asin(std::sqrt(north * north + std::cos(a.Y * radian) * std::cos(b.Y * radian) * east * east));
    }

    std::string TextOf(std::string_view name)
    {
        auto const node = FindNode(name);
        REQUIRE_MESSAGE(node, name, " doesn't show:\n", Screen());
        return node->GetComponent<Stage::Label>()->Text();
    }
    // Reads the number at the start of the text and ignores a unit behind it. A label that shows
    // only a dash makes stod throw.
    double NumberIn(std::string_view name) { return std::stod(TextOf(name)); }

    static Stage::Vec2 OnScreen(Stage::Vec2 place) { return MapManager::Instance().Control().GetScreenPosition(place); }
};

}
