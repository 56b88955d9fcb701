#pragma once

#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class DraggablePanel;
class SlideAnimationComponent;
}

namespace Lark::Statistics {

// Base class of the overlays that are a sheet: UI/Statistics/Sheet. A drag, a tap beside it or the back key closes it.
class SheetOverlay : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    void Close();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { Close(); }

protected:
    void OnCreate() override;

    void SlideIn();
    virtual void OnOpened() {} // It has come to rest.
    virtual void OnClosing() {}

    Handle<Controls::SlideAnimationComponent> _slide;

private:
    void Release();

    Handle<Controls::DraggablePanel> _panel;
};

}
