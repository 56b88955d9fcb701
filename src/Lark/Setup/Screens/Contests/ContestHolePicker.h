#pragma once

#include <vector>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class ScrollView;
}

namespace Lark::Setup {

class ContestViewContestElement;

// Puts the three contests on holes of the current round: UI/Setup/Contests/Picker. An edit marks the game.
class ContestHolePicker final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round); // Empty without a course.
    void Update(Game::EventRoundPtr const& round); // After a change of the game. What is unfolded stays so.
    void Clear();

private:
    Task<> UpdateSelectedHoles(Game::ContestType type, int holeNumber, bool isSelected);

    Handle<Stage::ScrollView> _scrollRect;
    Handle<ContestViewContestElement> _closestToPin;
    Handle<ContestViewContestElement> _longestDrive;
    Handle<ContestViewContestElement> _straightestDrive;
    Subscriptions _events;
};

}
