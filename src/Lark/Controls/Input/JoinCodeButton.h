#pragma once

#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Button;
class Label;

}

namespace Lark::Controls {

// The button beside the field of a code: it can be tapped while there is a text.
class JoinCodeButton : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetVisibility(bool isVisible);

protected:
    void OnStart() override { SetVisibility(false); }

private:
    Handle<Stage::Button> _joinCodeButton;
    Stage::Color _textActiveColor;
    Stage::Color _textInactiveColor;
    Handle<Stage::Label> _buttonText;
};

}
