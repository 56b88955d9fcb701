#pragma once

#include "Stage/Component.h"

namespace Lark::Controls {

// A component that is one section of a longer page: of the home page, a profile, a round's summary.
class IWidget {
public:
    virtual ~IWidget() = default;

    // What the page scrolls to in order to show the widget. By default the component's own node.
    virtual Stage::Node* Rect() const { return dynamic_cast<Stage::Component const&>(*this).GetNode(); }
    // Back to how it was before it showed anything.
    virtual void Reset() {}
};

}
