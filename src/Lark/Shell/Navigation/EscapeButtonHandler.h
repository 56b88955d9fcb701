#pragma once

#include "Core/Event.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Stage/Component.h"

namespace Lark::Shell {

// What the back key does: it closes the popup, then the overlays, then asks the open view, then goes back, and at the
// start leaves the application. Views and overlays with an answer of their own implement IAndroidBackButtonOverride.
// Inside a round, where back would lose it, IRoundNavigation is asked.
class EscapeButtonHandler : public Stage::Component {
public:
    static void HandleBack();
    // Back through the history. False when it has nothing to go back to.
    static bool HandleCorvel(HistoryItem const& previous, HistoryItem const& latest);
    static void Quit();

    // That menu lies above the overlays. False when it isn't open.
    static inline bool (*CloseDeveloperMenu)() = nullptr;

protected:
    void OnEnable() override;
    void OnDisable() override { _back.End(); }

private:
    static bool CloseOverlays(); // False when there are none.

    Subscription _back;
};

}
