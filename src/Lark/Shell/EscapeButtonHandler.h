#pragma once

#include "Core/Event.h"
#include "Lark/Shell/RoutingHistory.h"
#include "Stage/Component.h"

namespace Lark::Shell {

// What the back key does: it closes the popup, then the overlays, then asks the open view, then goes back, and at the
// start leaves the application. Views and overlays with an answer of their own implement IAndroidBackButtonOverride.
class EscapeButtonHandler : public Stage::Component {
public:
    static void HandleBack();
    static void Quit();

protected:
    void OnEnable() override;
    void OnDisable() override { _back.End(); }

private:
    static bool CloseOverlays(); // False when there are none.
    static bool GoBack(HistoryItem const& previous, HistoryItem const& latest);

    Subscription _back;
};

}
