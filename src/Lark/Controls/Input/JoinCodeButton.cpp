/*
 * Turns a button on or off and recolours its text to match, so that false leaves the button in
 * view but out of use.
 */
#include "Lark/Controls/Input/JoinCodeButton.h"

#include "Stage/Controls/Control.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void JoinCodeButton::SetVisibility(bool isVisible)
{
    // Without a button the text keeps its colour too.
    if (!_joinCodeButton)
        return;
    _joinCodeButton->SetInteractable(isVisible);
    GraphicExtensions::SetColor(_buttonText.Get(), isVisible ? _textActiveColor : _textInactiveColor);
}

MemberTable const& JoinCodeButton::Members()
{
    // Built on the first call and then kept, so the returned reference stays valid.
    static auto const table = MemberTable::Of<JoinCodeButton>({
        Field<&JoinCodeButton::_joinCodeButton>(),
        Field<&JoinCodeButton::_textActiveColor>(),
        Field<&JoinCodeButton::_textInactiveColor>(),
        Field<&JoinCodeButton::_buttonText>().Optional(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<JoinCodeButton>("JoinCodeButton");

}
