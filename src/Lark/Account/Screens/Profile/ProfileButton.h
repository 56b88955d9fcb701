#pragma once

#include <string>
#include <string_view>

#include "Stage/Component.h"

namespace Lark::Stage {

class Graphic;
class Label;

}

namespace Lark::Account {

// A button that opens a link, in the colours that its owner has chosen: resources/UI/Profile/LinkButton.xml.
class ProfileButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The colours are written as in HTML. One that can't be read leaves the present one.
    void Setup(std::string_view text, std::string_view buttonColor, std::string_view textColor, std::string url);

private:
    void OnClick();

    Handle<Stage::Label> _buttonText;
    Handle<Stage::Graphic> _buttonBG;
    std::string _url;
};

}
