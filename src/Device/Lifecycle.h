#pragma once

#include <functional>
#include <memory>

#include "Core/Event.h"
#include "Device/Provided.h"

namespace Lark::Device {

// What the system does with this application. Whoever receives the system's messages raises the events:
// the window on a desktop, a test by hand.
class Lifecycle : public Provided<Lifecycle> {
public:
    // False when the application was sent to the background, true when it is back. Not raised at start.
    Event<bool> OnFocus;
    Event<> OnQuit;
    Event<> OnLowMemory;
    // The user leaves from inside the application. Whoever runs its window closes it.
    Event<> OnQuitRequested;

    // Puts the application behind the others; it goes on running. Whoever runs its window sets it.
    std::function<void()> MoveToBack;

    static std::unique_ptr<Lifecycle> Create();
};

}
