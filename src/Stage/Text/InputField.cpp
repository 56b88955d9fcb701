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
    OnEndEdit(Text(), reason);
    if (alive)
        OnSelectionChanged(/*isSelected=*/false);
}

void TextField::Began() { OnSelected(Text()); }

void TextField::Ended(EndEditReason reason)
{
    Handle<TextField> const alive(this);
    if (reason == EndEditReason::KeyboardDone || reason == EndEditReason::KeyboardNext)
        OnSubmitted(Text());
    if (alive)
        OnEndEdit(Text());
    if (alive)
        OnDeselected(Text());
}

}
