#pragma once

#include <optional>
#include <vector>

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class BottomMenuOverlay;
struct ButtonListButtonConfig;

}

namespace Lark::Stage {

class Toggle;

}

namespace Lark::Setup {

class EventContestsButton;

// Opens a menu for private games and simulator rounds. What is switched there counts when the menu closes.
class EventRoundTypeButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, bool allowedToMakeChanges);

private:
    void OnClick_OpenRoundTypes();
    std::vector<Controls::ButtonListButtonConfig> MenuRows();
    void RefreshMenu();
    void SyncWhenMenuCloses();
    void Refuse(ErrorPtr const& error);
    void PrivateGamePressed(bool value);
    void SimulatorGamePressed(bool value);
    Task<> ForceSimulatorRound();
    void SyncToggleValues();

    Handle<Stage::Node> _privateIcon;
    Handle<Stage::Node> _simulatorIcon;
    Handle<Controls::BottomMenuOverlay> _menu;
    Game::GameEventPtr _game;
    Game::EventRoundPtr _round;
    bool _allowedToMakeChanges = false;
    std::optional<bool> _isPrivate; // These two if they were switched in the menu.
    std::optional<bool> _isSimulator;
};

// The card with the side contests and the round type.
class EventOtherSettingsWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, bool allowedToMakeChanges);

private:
    Handle<EventRoundTypeButton> _roundTypeButton;
    Handle<EventContestsButton> _contestButton;
};

// A switch for a private game, which only its creator may use: UI/Setup/PrivateToggle.
class EventPrivateToggle final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, bool allowedToMakeChanges);

private:
    void PrivateGamePressed(bool value);
    void OnClick_OpenInfo();

    Handle<Stage::Toggle> _toggle;
    Handle<Stage::Node> _inputBlock; // During a competition.
    Game::GameEventPtr _game;
};

}
