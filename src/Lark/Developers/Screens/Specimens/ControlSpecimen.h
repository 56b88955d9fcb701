/*
 * Declares a page component whose handlers each open or start one control. Two of them take an
 * argument, which lets several buttons share a handler. The handles point at controls that lie in
 * the page itself; the other controls are created when their handler runs.
 */
#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Controls {

// Names are enough for the handles below; the source file includes the full types.
class BottomSheet;
class DragToCloseBehavior;
class FadeOverlayCutOut;
class FloatDrivenToastMessage;
class ToastMessage;

}

namespace Lark::Developers {

// Shows the controls that only code can open. Its page is resources/UI/Developers/SpecimenMoving.xml.
class ControlSpecimen : public Stage::Component {
public:
    static MemberTable const& Members();

private:
    void OnClick_OkPopup();
    void OnClick_Info();
    void OnClick_Confirmation(bool isFullscreen);
    void OnClick_Loading();
    void OnClick_Toast();
    void OnClick_FloatingToast();
    void OnClick_Permission();
    void OnClick_Update();
    void OnClick_Welcome();
    void OnClick_Route();
    void OnClick_Sheet();
    void OnClick_Hint();
    void OnClick_Photo();
    void OnClick_Menu(int kind);

    Handle<Controls::ToastMessage> _toast;
    Handle<Controls::FloatDrivenToastMessage> _floatingToast;
    Handle<Controls::BottomSheet> _sheet;
    Handle<Controls::FadeOverlayCutOut> _hint;
    Handle<Controls::DragToCloseBehavior> _photo;
    // Holds the photo's drag callback between taps; OnClick_Photo sets it anew each time.
    Subscription _photoClosed;
};

}
