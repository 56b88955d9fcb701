/*
 * Turns the start and end of editing into each field's events; as a handler may destroy the field,
 * a handle is checked before its members are used again.
 */
#include "Stage/Text/InputField.h"

namespace Lark::Stage {

void InputField::Began()
{
    Handle<InputField> const alive(this);
    OnSelectionChanged(/*isSelected=*/true);
    if (alive)
        OnBeginEdit();
}

void InputField::Ended(EndEditReason reason)
{
    Handle<InputField> const alive(this);
    OnSelectionChanged(/*isSelected=*/false);
    if (alive)
        OnEndEdit(Text(), reason); // May select it again.
}

void TextField::Began() { OnSelected(Text()); }

void TextField::Ended(EndEditReason reason)
{
    Handle<TextField> const alive(this);
    OnDeselected(Text());
    if (!alive)
        return;
    // The other three reasons raise no OnSubmitted.
    if (reason == EndEditReason::KeyboardDone || reason == EndEditReason::KeyboardNext)
        OnSubmitted(Text());
    if (alive)
        OnEndEdit(Text());
}

}
