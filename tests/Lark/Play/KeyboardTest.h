/*
 * Gives the tests of score entry a round whose keyboard they can open, press and read back. The
 * constructor sets which statistics the user collects, before a test starts its game. After that a
 * test opens a hole, presses keys, and looks at Closings for how the keyboard closed or at
 * OnServer for what was sent.
 */
#pragma once

#include <string>
#include <vector>

#include "Lark/GameSession/RoundTest.h"
#include "Lark/Play/Screens/Keyboard/EnterScoreOverlayView.h"

namespace Lark::Play {

// A round with its score keyboard. Hole 1 is a par 4.
struct KeyboardTest : GameSession::RoundTest {
    // Declared before Closed, whose callback writes to it, so it exists before the first call and
    // is destroyed after the subscription.
    std::vector<ScoreEntryOutcome> Closings;
    Subscription const Closed = EnterScoreOverlayView::OnEnterScoreOverlayClosed().Add(
        [this](ScoreEntryOutcome const& outcome) { Closings.push_back(outcome); });

    KeyboardTest() { Collect(/*basic=*/false, /*advanced=*/false); }

    // Before the game is started.
    void Collect(bool basic, bool advanced)
    {
        std::string const detail = advanced ? "true" : "false";
        Server.ChangeUser("nora.lindqvist",
            R"({"CollectStats":)" + std::string(basic ? "true" : "false") + R"(,"CollectPenaltyStats":)" + detail
                + R"(,"CollectGreenMissStats":)" + detail + R"(,"CollectPuttLengthStats":)" + detail + "}");
        RefreshUser();
    }

    void OpenHole(int hole, int64_t id = 0)
    {
        // The hole is set first, as Open isn't told which one to show. An id of 0 stands for the
        // golfer's own.
        GameSession::GameManager::SetCurrentHole(hole);
        EnterScoreOverlayView::Open(Current, Round(), Group(), id ? id : Me);
        Settle();
    }

    void Press(int key) { TapNode("Key" + std::to_string(key)); }
    bool IsOpen() { return FindNode("HoleInfo") != nullptr; }

    // As the server has it once everything is sent. Not played if it has none.
    Game::HoleScore OnServer(int64_t id, int hole)
    {
        Settle();
        auto const game = Await(Games.GameAPI.LoadById(std::to_string(Current->Id()), GameSession::GameIdType::Event));
        for (auto const& score : game.Value()->GetHoleScoresByUserId(Round()->Id(), id)) {
            if (score->HoleNumber == hole)
                return *score;
        }
        return {};
    }
};

}
