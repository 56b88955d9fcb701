#pragma once

#include <string>
#include <string_view>

#include "Stage/ControlEvent.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// Makes the links of a label work: <link="route:/courses/show/7">, and likewise url, user, email, call, open and
// customAction. The label has to catch the pointer.
class TextLinkHandler : public Stage::Component, public Stage::PointerClickHandler {
public:
    static MemberTable const& Members();

    void OnPointerClick(Stage::PointerEvent& event) override;
    void Follow(std::string_view link);

    Stage::ControlEvent<> OnCustomAction; // Every link that begins with customAction.

private:
    Handle<Stage::Label> _text; // Defaults to the one on the node.
};

}
