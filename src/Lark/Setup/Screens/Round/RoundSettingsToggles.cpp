#include "Lark/Setup/Screens/Round/RoundSettingsToggles.h"

#include "Core/TaskUtils.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Controls/Overlays/Menus/ButtonListButtonConfig.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Setup/Screens/Round/GameSettingsWidgets.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;
using namespace GameSession;
using Controls::ButtonType;
using Handicaps::WHSService;
using Shell::PopupManager;
namespace ScriptLocalization = Texts::ScriptLocalization;

// ---- EventRoundTypeButton

void EventRoundTypeButton::Setup(GameEventPtr const& game, EventRoundPtr const& round, bool allowedToMakeChanges)
{
    _game = game;
    _round = round;
    _allowedToMakeChanges = allowedToMakeChanges;
    _privateIcon->SetActive(game && game->IsPrivate());
    _simulatorIcon->SetActive(round && round->IsSimulator());
}

void EventRoundTypeButton::OnClick_OpenRoundTypes()
{
    if (!_game || !_round)
        return;
    _isPrivate.reset();
    _isSimulator.reset();
    _menu = Controls::BottomMenuOverlay::Open(
        ScriptLocalization::Get("GameSetup_RoundTypes"), /*showCloseButton=*/true, MenuRows());
    SyncWhenMenuCloses();
}

std::vector<Controls::ButtonListButtonConfig> EventRoundTypeButton::MenuRows()
{
    auto const call = [this](void (EventRoundTypeButton::*action)(bool)) {
        return [self = Handle(this), action](bool value) {
            if (self)
                (self.Get()->*action)(value);
        };
    };
    return {
        {.Type = ButtonType::Toggle,
            .Term = "GameSetupView_3",
            .Sprite = "lock",
            .Selected = _isPrivate.value_or(_game->IsPrivate()),
            .InfoKey = "PrivateGameInfo",
            .OnClickCallback = call(&EventRoundTypeButton::PrivateGamePressed)},
        {.Type = ButtonType::Toggle,
            .Term = "SimulatorRound",
            .Sprite = "videocam",
            .SpriteColor = Shell::ColorManager::GetColor("SIMULATOR_BLUE"),
            .Selected = _isSimulator.value_or(_round->IsSimulator()),
            .OnClickCallback = call(&EventRoundTypeButton::SimulatorGamePressed)},
    };
}

void EventRoundTypeButton::SyncWhenMenuCloses()
{
    _menu->AddOnCloseCallback([self = Handle(this)] {
        if (self)
            self->SyncToggleValues();
    });
}

void EventRoundTypeButton::RefreshMenu()
{
    if (!_menu)
        return;
    _menu->RefreshButtons(ScriptLocalization::Get("GameSetup_RoundTypes"), /*showCloseButton=*/true, MenuRows());
    SyncWhenMenuCloses();
}

void EventRoundTypeButton::Refuse(ErrorPtr const& error)
{
    PopupManager::Error(error);
    RefreshMenu();
}

void EventRoundTypeButton::PrivateGamePressed(bool value)
{
    if (!_allowedToMakeChanges)
        return Refuse(Error::NoPermissions());
    if (!_game->IsCreator(Shell::SignedInUserId())) {
        PopupManager::Show("PrivateToggleError");
        return RefreshMenu();
    }
    _isPrivate = value;
}

void EventRoundTypeButton::SimulatorGamePressed(bool value)
{
    auto const& handicaps = Services::Need<WHSService>().GameUtils;
    if (!_allowedToMakeChanges)
        return Refuse(Error::NoPermissions());
    if (handicaps.IsOwnHCPRoundLocked(_game, GameManager::CurrentRoundId())) {
        PopupManager::Ok(
            ScriptLocalization::Get("ActiveHCPRound"), ScriptLocalization::Get("GameSetup_HandicapToggle_HCPError"));
        return RefreshMenu();
    }
    if (value && handicaps.IsOwnHCPRound(_game, GameManager::CurrentRoundId()))
        return TaskUtils::Forget(ForceSimulatorRound());
    _isSimulator = value;
    Services::Need<GameService>().Analytics.Log(value ? "SimulatorRound_On" : "SimulatorRound_Off");
}

// A simulator round can't count for the handicap.
Task<> EventRoundTypeButton::ForceSimulatorRound()
{
    if (co_await PopupManager::Confirm(ScriptLocalization::Get("GameSetup_DisableHCPRound_Title"),
            ScriptLocalization::Get("GameSetup_DisableHCPRound_Text"), ScriptLocalization::Get("Continue"))) {
        Shell::LoadingIndicator::Scope const loading({.PreventInput = true});
        auto& whs = Services::Need<WHSService>();
        auto const error =
            co_await whs.Rounds.ToggleHandicapRound(_game, /*enabled=*/false, GameManager::CurrentRoundId());
        if (!error) {
            _isSimulator = true;
        } else {
            whs.Analytics.LogError(error);
            error->DebugLog("EventRoundTypeButton::ForceSimulatorRound");
            PopupManager::Error(error);
        }
    }
    RefreshMenu();
}

void EventRoundTypeButton::SyncToggleValues()
{
    if (!std::exchange(_menu, {}) || !_game || !_round)
        return;
    if (_isPrivate)
        _game->SetIsPrivate(*_isPrivate);
    if (_isSimulator)
        _round->SetIsSimulator(*_isSimulator);
}

MemberTable const& EventRoundTypeButton::Members()
{
    static auto const table = MemberTable::Of<EventRoundTypeButton>({
        Field<&EventRoundTypeButton::_privateIcon>(),
        Field<&EventRoundTypeButton::_simulatorIcon>(),
        Handler<&EventRoundTypeButton::OnClick_OpenRoundTypes>(),
    });
    return table;
}

// ---- EventOtherSettingsWidget

void EventOtherSettingsWidget::Setup(GameEventPtr const& game, EventRoundPtr const& round, bool allowedToMakeChanges)
{
    _roundTypeButton->Setup(game, round, allowedToMakeChanges);
    if (round)
        _contestButton->Setup(*round);
}

MemberTable const& EventOtherSettingsWidget::Members()
{
    static auto const table = MemberTable::Of<EventOtherSettingsWidget>({
        Field<&EventOtherSettingsWidget::_roundTypeButton>(),
        Field<&EventOtherSettingsWidget::_contestButton>(),
    });
    return table;
}

// ---- EventPrivateToggle

void EventPrivateToggle::Setup(GameEventPtr const& game, bool allowedToMakeChanges)
{
    _game = game;
    _toggle->SetIsOnWithoutNotify(game && game->IsPrivate());
    _toggle->SetInteractable(allowedToMakeChanges);
    _inputBlock->SetActive(game && game->Competition.IsActive());
}

void EventPrivateToggle::PrivateGamePressed(bool value)
{
    if (!_game)
        return;
    if (GamePermissions::IsAllowedToEditGame(_game, {.ShowError = true}) && _game->IsCreator(Shell::SignedInUserId()))
        return _game->SetIsPrivate(value);
    _toggle->SetIsOnWithoutNotify(_game->IsPrivate());
    PopupManager::Show("PrivateToggleError");
}

void EventPrivateToggle::OnClick_OpenInfo() { PopupManager::Show("PrivateGameInfo"); }

MemberTable const& EventPrivateToggle::Members()
{
    static auto const table = MemberTable::Of<EventPrivateToggle>({
        Field<&EventPrivateToggle::_toggle>(),
        Field<&EventPrivateToggle::_inputBlock>(),
        Handler<&EventPrivateToggle::PrivateGamePressed>(),
        Handler<&EventPrivateToggle::OnClick_OpenInfo>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<EventRoundTypeButton>("EventRoundTypeButton"),
    Stage::ComponentType::Add<EventOtherSettingsWidget>("EventOtherSettingsWidget"),
    Stage::ComponentType::Add<EventPrivateToggle>("EventPrivateToggle"),
};

}
