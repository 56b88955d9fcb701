#pragma once

#include "Stage/Component.h"

namespace Lark::Controls {

// Shows the controls that only code can open. Its page is resources/UI/SpecimenMoving.xml.
class ControlSpecimen : public Stage::Component {
public:
    static MemberTable const& Members();

private:
    void OnClick_OkPopup();
    void OnClick_Confirmation(bool isFullscreen);
};

}
