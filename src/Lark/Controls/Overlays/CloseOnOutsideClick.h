#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class Toggle;

}

namespace Lark::Controls {

// Switches the toggle of a panel off when a press goes neither to the panel nor to the toggle.
class CloseOnOutsideClick : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnUpdate() override;

private:
    bool IsClickOnToggle() const;

    Handle<Stage::Toggle> _toggle;
};

}
