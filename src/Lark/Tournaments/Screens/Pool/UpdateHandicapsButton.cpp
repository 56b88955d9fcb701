/*
 * Runs a refresh given by the caller when tapped, and shows when the last one was. The tap locks
 * the button and starts a turn of the icon, then waits for the answer and reports its error. Setup
 * brings the row back to rest.
 */
#include "Lark/Tournaments/Screens/Pool/UpdateHandicapsButton.h"

#include "Lark/Base/TimeService.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Tournaments {

void UpdateHandicapsButton::Setup(Game::EventBase const& game, Refresh refresh)
{
    _refresh = std::move(refresh);
    // Sets the icon upright and unlocks the button, as at the end of a turn.
    Rotate(0, /*isComplete=*/true);
    ClearInfoUI();
    // A default DateTime stands for an event never refreshed. Its label is hidden and the text
    // left as it was.
    bool const wasRefreshed = game.LastHcpRefresh != DateTime();
    _lastUpdatedText->GetNode()->SetActive(wasRefreshed);
    if (!wasRefreshed)
        return;
    auto const local = TimezoneUtils::ToZone(game.LastHcpRefresh, TimezoneUtils::DeviceZone());
    _lastUpdatedText->SetText(
        Texts::ScriptLocalization::Get("LastUpdated") + " " + Texts::Globalization::ToLocalizedDateTime(local));
}

void UpdateHandicapsButton::ClearInfoUI() { _infoElement->SetActive(false); }

Task<> UpdateHandicapsButton::OnClick_UpdateHandicaps()
{
    StartLoadingAnimation();
    // Setup then assigns to _refresh while its task may still be running. A coroutine lambda finds
    // its captures in the function object, so the copy has to live until the await is over.
    auto const refresh = _refresh; // The answer fills this row anew.
    auto const error = co_await refresh();
    Lark::Setup::ReportError(error, "UpdateHandicapsButton", "OnClick_UpdateHandicaps");
}

void UpdateHandicapsButton::OnClick_ToggleInfo() { _infoElement->SetActive(!_infoElement->IsSelfActive()); }

void UpdateHandicapsButton::StartLoadingAnimation()
{
    // Locks at once, without waiting for the first step of the tween.
    _updateHandicapsButton->SetInteractable(false);
    Stage::TweenHelpers::To(
        0, _animationRotation, _animationLength, /*delay=*/0,
        [this](float rotation, bool isComplete) { Rotate(rotation, isComplete); }, GetNode());
}

void UpdateHandicapsButton::Rotate(float rotation, bool isComplete)
{
    // The sign turns the icon the other way: half of a turn of 360 gives -180. The last step sets
    // 0, so the icon ends upright even if the template sets an angle that is no full turn.
    _updateIconTransform->SetRotation(isComplete ? 0 : -rotation);
    // The lock lasts as long as the turn and doesn't depend on the answer.
    _updateHandicapsButton->SetInteractable(isComplete);
}

MemberTable const& UpdateHandicapsButton::Members()
{
    static auto const table = MemberTable::Of<UpdateHandicapsButton>({
        Field<&UpdateHandicapsButton::_infoElement>(),
        Field<&UpdateHandicapsButton::_lastUpdatedText>(),
        Field<&UpdateHandicapsButton::_updateIconTransform>(),
        Field<&UpdateHandicapsButton::_updateHandicapsButton>(),
        Field<&UpdateHandicapsButton::_animationLength>(),
        Field<&UpdateHandicapsButton::_animationRotation>(),
        Handler<&UpdateHandicapsButton::OnClick_UpdateHandicaps>(),
        Handler<&UpdateHandicapsButton::OnClick_ToggleInfo>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<UpdateHandicapsButton>("UpdateHandicapsButton");

}
