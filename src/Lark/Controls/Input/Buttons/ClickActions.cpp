/*
 * Gives buttons ready-made actions that templates can configure: popups, device settings, URLs and
 * analytics events. ClickAction subscribes to the Button on its node when enabled and unsubscribes
 * when disabled, and each subclass supplies only OnClick and its fields. Without a Button on the
 * node the component does nothing.
 */
#include "Lark/Controls/Input/Buttons/ClickActions.h"

#include "Core/Text.h"
#include "Device/Links.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Controls/Control.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void ClickAction::OnEnable()
{
    // The member pointer names a virtual method, so the click lands in the subclass's override. A
    // subclass that overrides OnEnable must call this one to receive clicks.
    if (auto const button = GetComponent<Button>())
        button->OnClick.Add(this, &ClickAction::OnClick);
}

void ClickAction::OnDisable()
{
    // Takes the same object and method as Add, or the action would go on answering clicks while
    // disabled.
    if (auto const button = GetComponent<Button>())
        button->OnClick.Remove(this, &ClickAction::OnClick);
}

void PopupButton::OnClick()
{
    if (_popupId.empty())
        Shell::PopupManager::Hide();
    else
        Shell::PopupManager::Show(_popupId);
}

void OpenDeviceSettingsButton::OnCreate()
{
    if (!Device::Links::Get().HasSettings())
        GetNode()->SetActive(false);
}

void OpenDeviceSettingsButton::OnClick()
{
    Analytics::Log("OpenDeviceSettings");
    if (auto const device = Services::Get<Shell::DeviceManager>())
        device->OpenNativeSettings();
    // Comes last because the overlay may contain this button. It is released even if there was no
    // DeviceManager to open the settings.
    if (_hideAfterRouting && _overlayRoot)
        PoolingSystem::Release(_overlayRoot.Get());
}

void OpenURLButton::OnClick()
{
    if (!_targetURL.empty())
        Shell::URL::Open(_targetURL);
}

void AnalyticsButton::OnClick()
{
    // An event name of nothing but whitespace counts as missing and logs nothing, while an empty
    // _event_action is still sent.
    if (!Text::IsBlank(_event))
        Analytics::Log(_event, {{"event_action", _event_action}});
}

MemberTable const& PopupButton::Members()
{
    static auto const table = MemberTable::Of<PopupButton>({Field<&PopupButton::_popupId>()});
    return table;
}

MemberTable const& OpenDeviceSettingsButton::Members()
{
    static auto const table = MemberTable::Of<OpenDeviceSettingsButton>({
        Field<&OpenDeviceSettingsButton::_hideAfterRouting>(),
        Field<&OpenDeviceSettingsButton::_overlayRoot>().Optional(),
    });
    return table;
}

MemberTable const& OpenURLButton::Members()
{
    static auto const table = MemberTable::Of<OpenURLButton>({Field<&OpenURLButton::_targetURL>()});
    return table;
}

MemberTable const& AnalyticsButton::Members()
{
    static auto const table = MemberTable::Of<AnalyticsButton>({
        Field<&AnalyticsButton::_event>(),
        Field<&AnalyticsButton::_event_action>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<PopupButton>("PopupButton"),
    ComponentType::Add<OpenDeviceSettingsButton>("OpenDeviceSettingsButton"),
    ComponentType::Add<OpenURLButton>("OpenURLButton"),
    ComponentType::Add<AnalyticsButton>("AnalyticsButton"),
};

}
