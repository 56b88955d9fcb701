#include "Lark/Controls/Input/PasswordVisibility.h"

#include "Stage/Controls/Control.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

using namespace Stage;

void InputFieldPasswordToggle::OnClick_TogglePasswordVisibility()
{
    bool const hides = _inputField->Content() == TextContent::Standard;
    _inputField->SetContent(hides ? TextContent::Password : TextContent::Standard);
    ShowIcon();
}

void InputFieldPasswordToggle::ShowIcon()
{
    bool const hides = _inputField && _inputField->Content() != TextContent::Standard;
    SceneNodeExtensions::SetActiveIfNeeded(_hiddenIcon, hides);
    SceneNodeExtensions::SetActiveIfNeeded(_visibleIcon, !hides);
}

void PasswordVisibilityToggle::OnEnable()
{
    if (_toggle)
        _toggle->SetIsOn(false);
}

void PasswordVisibilityToggle::UpdatePasswordVisibility()
{
    if (_input && _toggle)
        _input->SetContent(_toggle->IsOn() ? TextContent::Standard : TextContent::Password);
}

MemberTable const& InputFieldPasswordToggle::Members()
{
    static auto const table = MemberTable::Of<InputFieldPasswordToggle>({
        Field<&InputFieldPasswordToggle::_inputField>(),
        Field<&InputFieldPasswordToggle::_visibleIcon>(),
        Field<&InputFieldPasswordToggle::_hiddenIcon>(),
        Handler<&InputFieldPasswordToggle::OnClick_TogglePasswordVisibility>(),
    });
    return table;
}

MemberTable const& PasswordVisibilityToggle::Members()
{
    static auto const table = MemberTable::Of<PasswordVisibilityToggle>({
        Field<&PasswordVisibilityToggle::_input>(),
        Field<&PasswordVisibilityToggle::_toggle>(),
        Handler<&PasswordVisibilityToggle::UpdatePasswordVisibility>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<InputFieldPasswordToggle>("InputFieldPasswordToggle"),
    ComponentType::Add<PasswordVisibilityToggle>("PasswordVisibilityToggle"),
};

}
