/*
 * Routes to a target when the button on its node is clicked, and registers itself as a disabler of
 * ad input between pointer down and up. RemoteRouterButton differs only in where the target comes
 * from: it reads a setting, then relies on the base class for the rest.
 */
#include "Lark/Controls/Input/Buttons/RouterButton.h"

#include "Core/Text.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/DynamicAdInputController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::Router;

void RouterButton::OnEnable()
{
    if (auto const button = GetComponent<Button>())
        button->OnClick.Add(this, &RouterButton::OnClick);
}

void RouterButton::OnDisable()
{
    if (auto const button = GetComponent<Button>())
        button->OnClick.Remove(this, &RouterButton::OnClick);
    Shell::DynamicAdInputController::UnregisterDisabler(this); // It may go while it is held.
}

void RouterButton::OnPointerDown(PointerEvent&) { Shell::DynamicAdInputController::RegisterDisabler(this); }

void RouterButton::OnPointerUp(PointerEvent&) { Shell::DynamicAdInputController::UnregisterDisabler(this); }

void RouterButton::OnClick()
{
    // Routing may destroy this component, so the handle is checked before its events are raised
    // below.
    Handle<RouterButton> const self(this);
    // Happens before routing, so going back with an empty _targetId also works on the cleared
    // history.
    if (_clearHistory)
        Router::History().Clear(/*keepLatest=*/false);
    if (_targetId.empty())
        Router::PreviousOrDefault(_ignoreIfAlreadyOpen);
    else if (Text::ToLower(_targetId) == "supportlark")
        Shell::Support::OpenSupport();
    else
        Router::Next(_targetId, _ignoreIfAlreadyOpen);
    if (self)
        _onClickEvents();
}

void RemoteRouterButton::OnEnable()
{
    auto const settings = Services::Get<Settings::AppSettingsService>();
    // Read at each enabling, and replaces a _targetId from the template. Without the settings
    // service it is empty, and a click leads back.
    _targetId = settings ? settings->GetString(_remoteKey) : "";
    // The base version subscribes to the click; without this call the button would do nothing.
    RouterButton::OnEnable();
}

MemberTable const& RouterButton::Members()
{
    static auto const table = MemberTable::Of<RouterButton>({
        Field<&RouterButton::_targetId>(),
        Field<&RouterButton::_clearHistory>(),
        Field<&RouterButton::_ignoreIfAlreadyOpen>(),
        Field<&RouterButton::_onClickEvents>(),
    });
    return table;
}

MemberTable const& RemoteRouterButton::Members()
{
    static auto const table = MemberTable::Of<RemoteRouterButton, RouterButton>({
        Field<&RemoteRouterButton::_remoteKey>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<RouterButton>("RouterButton"),
    ComponentType::Add<RemoteRouterButton>("RemoteRouterButton"),
};

}
