#include "Lark/Setup/Screens/Round/EventHandicapToggle.h"

#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Rounds/HandicapRoundToggleNotification.h"
#include "Lark/Handicaps/Screens/Rounds/WHSRoundInfo.h"
#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;
using Handicaps::Whs;
using Handicaps::WHSService;
using Shell::LoadingIndicator;
using Shell::PopupManager;
namespace GameManager = GameSession::GameManager;
namespace ScriptLocalization = Texts::ScriptLocalization;

namespace {

bool IsOwnHCPRound(GameEventPtr const& game)
{
    return Whs().GameUtils.IsOwnHCPRound(game, GameManager::CurrentRoundId());
}

void Vibrate() { Services::Need<Shell::DeviceManager>().SetHaptic(Shell::HapticType::Light); }

}

void EventHandicapToggle::Setup(GameEventPtr const& game, EventRoundPtr const& round)
{
    if (!game || !round || _isChanging)
        return;
    bool const isActive = IsActive(game);
    bool const isJoined = game->Competition.IsActive() && game->Competition.IsJoined(Shell::SignedInUserId());
    bool const isForced = isJoined && game->Competition.ForceHandicapRound;
    GetNode()->SetActive(Whs().AllowClientHCPRounds() && isActive);
    _inputBlock->OnClick.RemoveAll();
    _toggle->SetIsOnWithoutNotify(IsOwnHCPRound(game));

    if (game->IsCompleted || round->IsCompleted.value_or(false) || round->IsSimulator()) {
        _inputBlock->GetNode()->SetActive(true);
        if (isActive && _toggle->IsOn() && !isForced)
            _inputBlock->OnClick.Add(this, [this] { TaskUtils::Forget(OnClick_OpenHcpDisableConfirmation()); });
        return;
    }
    _inputBlock->GetNode()->SetActive(false);
    bool const isBlocked = isJoined && SetInputBlock(game, isForced);
    if (isActive && !isBlocked)
        TaskUtils::Forget(TryCheckCompetition(game));
}

bool EventHandicapToggle::IsActive(GameEventPtr const& game)
{
    return Whs().Manager.Current() && Whs().Rounds.IsHCPGamesEnabled() && game->HasPlayer(Shell::SignedInUserId());
}

// True if the round has to count but can't be marked yet, for want of a login.
bool EventHandicapToggle::SetInputBlock(GameEventPtr const& game, bool forceUserHCPRound)
{
    _inputBlock->GetNode()->SetActive(forceUserHCPRound || GameSession::GameScoringUtils::IsScoringStarted(game));
    _inputBlock->OnClick.Add(this, &EventHandicapToggle::OnClick_OpenToggleLockInfo);
    if (!forceUserHCPRound || Whs().Manager.IsLoggedIn())
        return false;
    _toggle->SetIsOnWithoutNotify(true);
    return true;
}

void EventHandicapToggle::SetToggle(bool isOn, bool force)
{
    if (force)
        _toggle->SetIsOnWithoutNotify(isOn);
    else
        _toggle->SetIsOn(isOn);
}

void EventHandicapToggle::ToggleInteractable(bool isInteractable) { _toggle->SetInteractable(isInteractable); }

Task<> EventHandicapToggle::TryCheckCompetition(GameEventPtr game)
{
    if (IsOwnHCPRound(game) || !game->Competition.IsJoined(Shell::SignedInUserId())
        || !game->Competition.ForceHandicapRound)
        co_return;
    LoadingIndicator::Scope const loading;
    _isChanging = true;
    co_await Whs().Rounds.ToggleHandicapRound(game, /*enabled=*/true, GameManager::CurrentRoundId());
    _isChanging = false;
    _toggle->SetIsOnWithoutNotify(IsOwnHCPRound(game));
}

Task<> EventHandicapToggle::OnToggle_ValueChange(bool isOn)
{
    Vibrate();
    auto const error = co_await Change(isOn);
    if (!error)
        co_return;
    if (error->CompareTo(Error::WHSInvalidSession())) {
        Whs().OpenProviderLogin(WHSService::RoutingIdentifierScoreEntry, Whs().Rounds.OnHcpOverlayRequested);
    } else if (error->CompareTo(Error::WHSInvalidTeebox())) {
        PopupManager::Ok(ScriptLocalization::Get("Popup_HCPRound_InvalidTeebox_Title"),
            ScriptLocalization::Get("Popup_HCPRound_InvalidTeebox_Content"));
    } else {
        Vibrate();
        HandleNormalError(error);
    }
}

Task<ErrorPtr> EventHandicapToggle::Change(bool isOn)
{
    LoadingIndicator::Scope const loading;
    auto const game = GameManager::Current();
    _isChanging = true;
    _inputBlock->OnClick.RemoveAll();
    _inputBlock->GetNode()->SetActive(true);
    auto const change = isOn ? TryEnableHcpRound(game)
                             : Whs().Rounds.ToggleHandicapRound(game, /*enabled=*/false, GameManager::CurrentRoundId());
    auto const error = co_await change;
    _isChanging = false;
    if (!isOn && !error)
        Whs().Analytics.Log("HcpRoundToggleDisabled");
    Setup(GameManager::Current(), GameManager::CurrentRound());
    co_return error;
}

Task<ErrorPtr> EventHandicapToggle::TryEnableHcpRound(GameEventPtr game)
{
    if (auto const error =
            co_await Whs().Rounds.IsGameHCPViable(game, GameManager::CurrentRoundId(), /*ignoreLoginMessage=*/false)) {
        _toggle->SetIsOnWithoutNotify(false);
        co_return error;
    }
    auto const onAccept = [self = Handle<EventHandicapToggle>(this), game] {
        if (self)
            TaskUtils::Forget(self->EnableHCPRound(game, /*handleError=*/true));
    };
    if (Handicaps::HandicapRoundToggleNotification::TryOpen(onAccept))
        co_return nullptr; // The switch is off until then.
    co_return co_await EnableHCPRound(game, /*handleError=*/false);
}

Task<ErrorPtr> EventHandicapToggle::EnableHCPRound(GameEventPtr game, bool handleError)
{
    auto const error = co_await Whs().Rounds.ToggleHandicapRound(game, /*enabled=*/true, GameManager::CurrentRoundId());
    if (handleError)
        HandleNormalError(error);
    _toggle->SetIsOnWithoutNotify(!error);
    co_return error;
}

void EventHandicapToggle::HandleNormalError(ErrorPtr const& error)
{
    if (!error)
        return;
    if (error->Source.empty())
        error->Source = "EventHandicapToggle::OnToggle_ValueChange";
    error->DebugLog("EventHandicapToggle::OnToggle_ValueChange: ");
    Whs().Analytics.LogError(error);
    PopupManager::Error(error);
}

void EventHandicapToggle::OnClick_OpenToggleLockInfo()
{
    PopupManager::Ok(
        ScriptLocalization::Get("ActiveHCPRound"), ScriptLocalization::Get("GameSetup_HandicapToggle_HCPError"));
}

Task<> EventHandicapToggle::OnClick_OpenHcpDisableConfirmation()
{
    if (co_await PopupManager::Confirm(ScriptLocalization::Get("HandicapDisablePopup_Title"),
            ScriptLocalization::Get("HandicapDisablePopup_Description"), ScriptLocalization::Get("TurnOff")))
        _toggle->SetIsOn(false);
}

void EventHandicapToggle::OnClick_OpenInfo() { Handicaps::WHSRoundInfo::Open(); }

MemberTable const& EventHandicapToggle::Members()
{
    static auto const table = MemberTable::Of<EventHandicapToggle>({
        Field<&EventHandicapToggle::_toggle>(),
        Field<&EventHandicapToggle::_inputBlock>(),
        Handler<&EventHandicapToggle::OnToggle_ValueChange>(),
        Handler<&EventHandicapToggle::OnClick_OpenInfo>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<EventHandicapToggle>("EventHandicapToggle");

}
