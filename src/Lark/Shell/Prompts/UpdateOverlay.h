#pragma once

#include <optional>
#include <vector>

#include "Core/ViewInterfaces.h"
#include "Lark/Shell/Overlays/OverlayBase.h"
#include "Stage/Color.h"

namespace Lark::Shell {

// Asks for a newer version of the application; forced, it can't be closed. It comes at most once a run.
class UpdateOverlay : public OverlayBase, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    static void Open(bool forced);
    static bool IsForcedUpdate() { return _isForcedUpdate; }
    static void ResetAll() { _wasShown = _isForcedUpdate = false; } // For tests.

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override;
    void OnClick_OpenStore();
    void OnClick_Close();

private:
    using OverlayBase::Open;
    void Show(bool isForced);

    std::vector<Handle<Stage::Node>> _forcedElements;
    std::vector<Handle<Stage::Node>> _normalElements;
    std::optional<Stage::Color> _originalStatusBarColor;

    static inline bool _isForcedUpdate = false;
    static inline bool _wasShown = false;
};

}
