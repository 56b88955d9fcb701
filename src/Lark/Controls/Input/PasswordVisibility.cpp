/*
 * Two ways to show or hide a typed password. The first flips the state of its field and derives
 * its icons from that; the second takes the state from a toggle and passes it on to its field.
 */
#include "Lark/Controls/Input/PasswordVisibility.h"

#include "Stage/Controls/Control.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Controls {

using namespace Stage;

// The field itself holds the state, so nothing here can get out of step with it as long as
// ShowIcon follows each change.
void InputFieldPasswordToggle::OnClick_TogglePasswordVisibility()
{
    _inputField->SetShowsPassword(!_inputField->ShowsPassword());
    ShowIcon();
}

void InputFieldPasswordToggle::ShowIcon()
{
    // Without a field this is false, and the icon for a readable password is shown. One icon is on
    // exactly when the other is off.
    bool const hides = _inputField && !_inputField->ShowsPassword();
    SceneNodeExtensions::SetActiveIfNeeded(_hiddenIcon, hides);
    SceneNodeExtensions::SetActiveIfNeeded(_visibleIcon, !hides);
}

// Each time the form opens, the toggle starts in the position for a hidden password.
void PasswordVisibilityToggle::OnEnable()
{
    if (_toggle)
        _toggle->SetIsOn(false);
}

void PasswordVisibilityToggle::UpdatePasswordVisibility()
{
    if (!_input || !_toggle)
        return;
    // The content type is set on every call, so the field needn't have been set up for passwords
    // beforehand.
    _input->SetContent(TextContent::Password);
    _input->SetShowsPassword(_toggle->IsOn());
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
