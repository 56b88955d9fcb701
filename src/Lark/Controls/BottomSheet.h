#pragma once

#include "Stage/Component.h"

namespace Lark::Controls {

class DraggablePanel;
class SlideAnimationComponent;

// A sheet with any content: resources/Controls/BottomSheet.xml. A drag or a tap beside it closes it.
class BottomSheet : public Stage::Component {
public:
    static MemberTable const& Members();

    void Open();
    void Close();
    bool IsOpen() const;

protected:
    void OnCreate() override;

private:
    void Hide();

    Handle<SlideAnimationComponent> _slide;
    Handle<DraggablePanel> _panel;
};

}
