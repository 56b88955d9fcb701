#pragma once

#include "Stage/Text/EditableText.h"

namespace Lark::Stage {

// The text field for forms, chats and comments. It reports why editing ended.
class InputField : public EditableText {
public:
    static MemberTable const& Members();

    ControlEvent<> OnBeginEdit;
    ControlEvent<std::string, EndEditReason> OnEndEdit;
    ControlEvent<bool> OnSelectionChanged; // Whether it is being edited.

protected:
    void Began() override;
    void Ended(EndEditReason reason) override;
};

// A simpler text field. Each event carries the text.
class TextField : public EditableText {
public:
    static MemberTable const& Members();

    ControlEvent<std::string> OnSelected;
    ControlEvent<std::string> OnDeselected;
    ControlEvent<std::string> OnEndEdit;
    ControlEvent<std::string> OnSubmitted; // Ended by the keyboard's done or next key.

protected:
    void Began() override;
    void Ended(EndEditReason reason) override;
};

}
