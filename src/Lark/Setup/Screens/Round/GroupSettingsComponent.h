/*
 * Declares the controls for the start times and start holes of a round's groups.
 * TeeTimeIntervalComponent works on the round as a whole, GroupSettingsComponent on one group,
 * whose button opens the GroupSettingsPicker overlay. Each has to be given its game data through
 * Init or Setup before its actions have any effect.
 */
#pragma once

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class PickerInt;
class TimePicker;

}

namespace Lark::Stage {

class Button;
class Label;

}

// When and where the groups of a round start.
namespace Lark::Setup {

// The minutes from one group to the next.
class TeeTimeIntervalComponent final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);
    void OnClick_SetInterval();

private:
    Handle<Stage::Label> _interval;
    Game::GameEventPtr _game;
    Game::EventRoundPtr _round;
};

// A group's start hole and tee time: UI/Setup/GroupSettings.
class GroupSettingsComponent final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
        bool viewOnly);
    // Edits both values in the overlay, whereas SetStartingHole below asks for the hole alone.
    void SetStartingHoleAndTeeTime();
    void SetStartingHole();

private:
    void OnStartHolePicked(int hole);

    Handle<Stage::Node> _arrowIcon;
    Handle<Stage::Button> _configButton;
    Handle<Stage::Label> _startHole;
    Handle<Stage::Label> _teeTime;
    // These three are replaced together by Setup, and only when none of them is null.
    Game::GameEventPtr _game;
    Game::EventRoundPtr _round;
    Game::RoundGroupPtr _group;
};

// The overlay with a wheel for each of the two.
class GroupSettingsPicker final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open(
        Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);
    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);
    void OnClick_Done();
    void OnClick_Cancel() { Close(); }
    void Close();

private:
    Handle<Controls::PickerInt> _startHolePicker;
    Handle<Controls::TimePicker> _teeTimePicker;
    Game::GameEventPtr _game;
    // Identifies the group across the time the overlay is open, when its object may be replaced.
    GroupLayout::GroupKey _group;
    // The values at opening. They tell a wheel that the user turned from one left alone.
    int _formerHole = 0;
    TimeSpan _formerTime;
};

}
