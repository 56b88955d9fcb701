#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Controls {

// An element that can be shown and hidden, and reports when it is.
class CollapsableElement : public Stage::Component {
public:
    static MemberTable const& Members();

    Event<bool> OnStateChanged;

    void Show();
    void Hide();
    virtual void Toggle();
};

}
