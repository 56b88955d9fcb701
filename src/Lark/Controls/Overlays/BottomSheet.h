#pragma once

#include "Core/Event.h"
#include "Core/ViewInterfaces.h"
#include "Stage/ControlEvent.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class DraggablePanel;
class SlideAnimationComponent;

// A sheet with any content: resources/Controls/BottomSheet.xml. A drag, a tap beside it or the back key closes it.
class BottomSheet : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    void Open();
    void Close();
    bool IsOpen() const;

    bool AllowClose() const override { return !IsOpen(); }
    void OnBackNavigationRequested() override { Close(); }

    Stage::ControlEvent<> OnClosing; // It begins to slide out. A drag takes it away without this.
    Stage::ControlEvent<> OnClosed; // It has gone, in whatever way.

protected:
    void OnCreate() override;

private:
    void Hide();

    Handle<SlideAnimationComponent> _slide;
    Handle<DraggablePanel> _panel;
    Subscription _navigation;
};

}
