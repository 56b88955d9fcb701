/*
 * Passes the device's focus and quit events on, storing the focus first so that HasFocus() agrees
 * with what listeners of OnFocus are told.
 */
#include "Lark/Shell/FocusManager.h"

#include "Device/Lifecycle.h"

namespace Lark::Shell {

FocusManager::FocusManager()
{
    auto& lifecycle = Device::Lifecycle::Get();
    _subscriptions += lifecycle.OnFocus.Add([this](bool hasFocus) {
        _hasFocus = hasFocus;
        TriggerEvent();
    });
    _subscriptions += lifecycle.OnQuit.Add([this] { OnQuit(); });
}

}
