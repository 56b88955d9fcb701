/*
 * Shared steps for tests of the overlays that configure a round. The helpers press nodes and wait
 * for the app to settle, so a check can follow at once, while OnServer fetches the game anew to
 * show what was really sent.
 */
#pragma once

#include <algorithm>

#include <doctest/doctest.h>

#include "Lark/Controls/Input/Pickers/PickerInt.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Tournaments/EventTest.h"
#include "Stage/Node.h"

namespace Lark::Tournaments {

// For the overlays that configure a round.
struct RoundConfigTest : EventTest {
    using EventTest::EventTest;

    static Game::EventRoundPtr Round() { return GameSession::GameManager::CurrentRound(); }

    // The default is the game that is current at the time of the call. Pass an id when another
    // game may be open, or after a restart.
    Game::GameEventPtr OnServer(int64_t gameId = GameSession::GameManager::Current()->Id())
    {
        auto& api = Services::Need<GameSession::GameService>().GameAPI;
        auto const game = Await(api.LoadById(std::to_string(gameId), GameSession::GameIdType::Event));
        REQUIRE(!game.HasError());
        return game.Value();
    }

    void Press(std::string_view node)
    {
        TapNode(node);
        Settle();
    }

    // On the last page the same node finishes the overlay, so one press too many sends the round.
    void Next(int times = 1)
    {
        for (int count = 0; count < times; ++count)
            Press("NextPage");
    }

    // The index counts from zero within the holes played: 4 is hole 5 on a full round, and 2 is
    // hole 12 on the back nine.
    void PickStartingHole(int index)
    {
        Press("StartField");
        Canvas()->GetComponentInChildren<Controls::PickerInt>()->GotoIndex(index);
        Press("SetButton");
    }

    // The first hole that can carry it.
    void PickClosestToPin()
    {
        Tap("Closest to");
        Settle();
        auto const course = GameSession::GameManager::Current()->GetCourseByRoundId(Round()->Id());
        // The course of the current round needs at least one par 3.
        auto const hole = std::ranges::find(course->Holes, 3, &Courses::CourseHole::Par);
        Tap(std::to_string(hole->HoleNumber));
        Settle();
    }

    void DismissError() { Press("OkButton"); }

    bool IsSheetOpen()
    {
        Settle();
        return FindNode("FirstTitle") != nullptr;
    }
};

}
