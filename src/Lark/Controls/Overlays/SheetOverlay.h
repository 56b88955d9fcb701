#pragma once

#include <string_view>

#include "Core/ViewInterfaces.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/DraggablePanel.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Component.h"

namespace Lark::Controls {

// A sheet that is an overlay of its own: Controls/SheetOverlay. A drag, a tap beside it or the back key closes it,
// and then it goes back to the pool.
class SheetOverlay : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    void Close();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { Close(); }

protected:
    // Null when there is no such template.
    template<typename T>
    static T* Take(std::string_view path)
    {
        return Shell::AppCanvas::Instance()->OpenResourceToView<T>(path, /*ignoreStatusBarAndSafeArea=*/true);
    }

    void SlideIn(); // Once it is filled.
    void SetAside(bool isAside); // It waits out of sight, and takes neither taps nor the back key.
    bool IsOpen() const { return _slide->IsOpen; }
    virtual void OnOpened() {} // It has come to rest.
    virtual void OnClosing() {} // The golfer has closed it.
    virtual void OnClosed() {} // However that has come about, also at a sign-out.

    void OnCreate() override;
    void OnDisable() override;

private:
    void Release();
    void Finish();

    Handle<SlideAnimationComponent> _slide;
    Handle<DraggablePanel> _panel;
    bool _isShown = false;
    bool _isAside = false;
    PerUser<> _user{[this] {
        if (_isShown)
            Release();
    }};
};

}
