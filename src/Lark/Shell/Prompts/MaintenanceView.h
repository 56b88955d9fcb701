#pragma once

#include <functional>

#include "Stage/Component.h"

namespace Lark::Stage {
class Canvas;
}

namespace Lark::Shell {

// Covers everything while the servers are being worked on.
class MaintenanceView final : public Stage::Component {
public:
    static MaintenanceView* Instance(); // Null without its template.
    static void Dispose();

    void Show(std::function<void()> tryAgain);
    void Hide();
    static bool IsShown();

    void OnClick_TryAgain();
    // Ten taps on the picture let developers in, until the program ends.
    void OnClick_EnableDeveloperMode();

    static MemberTable const& Members();

private:
    Handle<Stage::Canvas> _canvas;
    std::function<void()> _tryAgain;
    int _taps = 0;
    bool _isDeveloper = false;

    static inline Handle<MaintenanceView> _instance;
};

}
