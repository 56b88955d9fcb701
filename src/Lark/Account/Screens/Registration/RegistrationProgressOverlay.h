#pragma once

#include <functional>

#include "Core/Event.h"
#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"

namespace Lark::Shell {

struct HistoryItem;

}

namespace Lark::Stage {

class Slider;

}

namespace Lark::Account {

// The back button and progress bar shared by all registration pages. A singleton. It hides at the next route change,
// unless the new view displays it again when it opens.
class RegistrationProgressOverlay : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static RegistrationProgressOverlay* Display(
        bool showProgressBar, float progressBarValue, std::function<void()> onBackButtonClicked);
    static void Close(); // Hides it.

    void Setup(bool showProgressBar, float progressBarValue, std::function<void()> onBackButtonClicked);
    void OnClick_Previous();

    // The phone's back key does the same as the button.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Previous(); }

    static MemberTable const& Members();

protected:
    void OnDisable() override { _routing.End(); }

private:
    void OnRouterHistoryUpdated();
    Stage::Routine EndDisplay();

    Handle<Stage::Node> _backButton;
    Handle<Stage::Slider> _progressBar;

    bool _displayFlag = false; // It was displayed in this frame.
    std::function<void()> _onBackButtonClicked;
    Subscription _routing;

    static inline Handle<RegistrationProgressOverlay> _instance;
};

}
