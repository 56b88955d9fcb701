#pragma once

#include <functional>
#include <memory>

#include "Core/Event.h"
#include "Device/Provided.h"

namespace Lark::Device {

// The application's lifecycle events. They are raised by the window on a desktop, or by a test.
class Lifecycle : public Provided<Lifecycle> {
public:
    // False when the application was sent to the background, true when it is back. Not raised at start.
    Event<bool> OnFocus;
    Event<> OnQuit;
    Event<> OnLowMemory;
    // The user asked to quit from inside the application. The window's owner closes it.
    Event<> OnQuitRequested;

    // Sends the application to the background without quitting. Set by the window's owner.
    std::function<void()> MoveToBack;

    static std::unique_ptr<Lifecycle> Create();
};

}
