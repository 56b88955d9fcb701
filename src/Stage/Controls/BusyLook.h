#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

// Beside a Button: while it is busy, a turning ring replaces its text or icon, in the same colour. A button without
// this looks disabled instead.
class BusyLook : public Component {
public:
    static MemberTable const& Members();

    Handle<Node> Face; // What the ring replaces.

    void Show(bool isBusy);

private:
    Handle<Node> _ring; // Made when it is first needed.
    bool _isShown = false;
};

}
