#pragma once

#include <vector>

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Screens/ContestEvents.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class DropMenuComponent;
}

namespace Lark::Stage {
class Label;
class Toggle;
}

namespace Lark::Setup {

class ContestViewHoleElement;

// One contest with the holes that can carry it: UI/Setup/Contests/Block. It reports through ContestEvents.
class ContestViewContestElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::EventRoundPtr const& round, Game::ContestType type, Courses::GameCourse const& course);
    void UpdateCurrentHoles(Game::EventRoundPtr const& round);
    void ResetUI();

    // Closest to the pin is played on par 3s, the drives on longer holes.
    static std::vector<int> GetHolesForContest(
        Game::ContestType type, Courses::GameCourse const& course, Game::HolesType holesType);
    static ContestHoleState GetContestHoleState(Game::ContestConfig const& contests, Game::ContestType type, int hole);

protected:
    void OnCreate() override;

private:
    Task<> OnToggle_MeasureContestResults(bool isOn);

    Handle<Stage::Label> _contestName;
    Handle<Stage::Label> _selectedHolesText;
    Handle<Stage::Label> _icon;
    Handle<Controls::DropMenuComponent> _dropMenu;
    Handle<Stage::Node> _holeElementsContainer;
    Handle<Stage::Node> _holeElement;
    Handle<Stage::Node> _noHoles;
    Handle<Stage::Node> _measureToggleElement;
    Handle<Stage::Toggle> _measureToggle;
    std::vector<Handle<ContestViewHoleElement>> _holeElements;
    Subscription _opening;
    Game::EventRoundPtr _round;
    Game::ContestType _type = Game::ContestType::None;
};

}
