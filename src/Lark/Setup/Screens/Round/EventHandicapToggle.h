#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Button;
class Toggle;

}

namespace Lark::Setup {

// Makes the current round count for the user's handicap: UI/Setup/HandicapToggle. It hides itself where it can't.
class EventHandicapToggle final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);
    static bool IsActive(Game::GameEventPtr const& game);
    void SetToggle(bool isOn, bool force); // With `force`, only the switch moves.
    void ToggleInteractable(bool isInteractable);

    Task<> TryCheckCompetition(Game::GameEventPtr game);
    Task<ErrorPtr> TryEnableHcpRound(Game::GameEventPtr game);
    Task<ErrorPtr> EnableHCPRound(Game::GameEventPtr game, bool handleError);
    static void HandleNormalError(ErrorPtr const& error);

private:
    bool SetInputBlock(Game::GameEventPtr const& game, bool forceUserHCPRound);
    Task<> OnToggle_ValueChange(bool isOn);
    Task<ErrorPtr> Change(bool isOn);
    void OnClick_OpenInfo();
    void OnClick_OpenToggleLockInfo();
    Task<> OnClick_OpenHcpDisableConfirmation();

    Handle<Stage::Toggle> _toggle;
    Handle<Stage::Button> _inputBlock; // Lies over the switch.
    bool _isChanging = false; // The game's changes don't move the switch meanwhile.
};

}
