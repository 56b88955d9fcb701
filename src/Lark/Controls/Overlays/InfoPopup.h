#pragma once

#include <string_view>

#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// A panel with an explanation, filled in by the code that opens it.
class InfoPopup : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string_view title, std::string_view content);
    void OnClickClose();

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _content;
};

}
