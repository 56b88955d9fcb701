#pragma once

#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Stage {

class Box;

}

namespace Lark::Shell {

// The strip behind the phone's own status bar.
class StatusBar : public Stage::Component {
public:
    void Init(ViewBase::StatusBarSettings const& settings);
    void Init(bool isVisible, Stage::Color const& color, bool useWhiteIcons);

    Stage::Color StatusBarColor() const;
    void SetStatusBarColor(Stage::Color const& color) { SetStatusBarColor(color, color); }
    void SetStatusBarColor(Stage::Color const& left, Stage::Color const& right);
    // Views begin a little above its lower edge, so that no gap shows.
    float Height() const { return GetNode()->Height() - 2; }
    void SetSortingOverride(bool overridesSorting);

    // The phone's own bar.
    static void ForceToggleNativeStatusBar(bool isShown, bool useWhiteIcons = false);
    static void UpdateStatusBarColor(bool useWhiteIcons);

    static MemberTable const& Members();

private:
    Handle<Stage::Box> _backgroundImage;

    static inline bool _isShown = true;
    static inline bool _hasWhiteIcons = false;
};

}
