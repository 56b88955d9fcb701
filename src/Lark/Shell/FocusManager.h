#pragma once

#include "Core/Event.h"
#include "Lark/Base/Services.h"

namespace Lark::Shell {

// Whether the application is in the foreground.
class FocusManager final : public IAppService {
public:
    FocusManager();

    bool HasFocus() const { return _hasFocus; }
    void TriggerEvent() const { OnFocus(_hasFocus); }

    Event<bool> OnFocus; // False when it goes to the background, true when it is back.
    Event<> OnQuit;

private:
    bool _hasFocus = true;
    Subscriptions _subscriptions;
};

}
