#pragma once

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"

namespace Lark::Analytics {

// Tells when analytics events and crash reports have a place to go. Either event comes once, a frame after the start at
// the earliest; who comes later asks IsInitialized.
class FirebaseService final : public IAppService, public Trackable {
public:
    FirebaseService();

    Event<> OnInitialized;
    Event<> OnInitializationFailed;

    bool IsInitialized() const { return _isInitialized; }

private:
    Task<> Start();

    bool _isInitialized = false;
};

}
