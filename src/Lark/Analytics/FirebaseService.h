#pragma once

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"

namespace Lark::Analytics {

// Signals when analytics and crash reporting are ready. Each event is raised once, at the earliest one frame after
// start-up; late subscribers check IsInitialized.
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
