#pragma once

#include "Stage/ControlEvent.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class DraggablePanel;
class SlideAnimationComponent;

// A sheet with any content: resources/Controls/BottomSheet.xml. A drag, a tap beside it or the back key closes it.
class BottomSheet : public Stage::Component {
public:
    static MemberTable const& Members();

    void Open();
    void Close();
    bool IsOpen() const;
    static bool CloseLast(Stage::Node const& view); // False when none is open.

    Stage::ControlEvent<> OnClosed; // It has gone, in whatever way.

protected:
    void OnCreate() override;

private:
    void Hide();

    Handle<SlideAnimationComponent> _slide;
    Handle<DraggablePanel> _panel;
};

}
