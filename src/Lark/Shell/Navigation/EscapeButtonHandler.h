#pragma once

#include "Core/Event.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Stage/Component.h"

namespace Lark::Shell {

// Handles the back key by trying these in order: close the popup, close the newest overlay, ask the open view and its
// parts, go back, leave the application. All of them customise this with IAndroidBackButtonOverride. During a round,
// where going back would lose it, IRoundNavigation decides.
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
    Subscription _back;
};

}
