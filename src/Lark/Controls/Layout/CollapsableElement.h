#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Controls {

// Something that can be shown and hidden, and tells so.
class CollapsableElement : public Stage::Component {
public:
    static MemberTable const& Members();

    Event<bool> OnStateChanged;

    void Show();
    void Hide();
    virtual void Toggle();
};

}
