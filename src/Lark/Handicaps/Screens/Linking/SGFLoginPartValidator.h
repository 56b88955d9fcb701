#pragma once

#include <string>

#include "Stage/Component.h"

namespace Lark::Controls {
class InputFieldWrapper;
}

namespace Lark::Handicaps {

// Beside the field for one part of a Swedish golf id, 123456-789. A full field passes the focus on to its next field, or
// closes the keyboard if it has none.
class SGFLoginPartValidator final : public Stage::Component {
public:
    static MemberTable const& Members();

    bool IsValid() const;
    std::string const& Value() const;
    void Reset();

private:
    void OnCreate() override;
    void OnValueChanged(std::string text);

    Handle<Controls::InputFieldWrapper> _inputField;
    int _length = 0; // In digits.
};

}
