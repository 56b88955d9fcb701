#pragma once

#include <cstdint>
#include <string>

#include "Stage/Component.h"

namespace Lark::Controls {
class InputFieldWrapper;
}

namespace Lark::Stage {
class InputField;
}

namespace Lark::Tournaments {

// A text of an event that is being edited. It follows the stored text only until the user changes it.
class DraftField final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Drops what was typed, but not for the same event that is still being set up: its maker has gone a step back.
    void Begin(std::string const& stored, int64_t newEventId = 0);
    void Follow(std::string const& stored);
    std::string const& Text() const;
    bool Validate(); // Shows the error if a required text is empty.

private:
    void OnCreate() override;
    void SetText(std::string const& text);

    Handle<Stage::InputField> _inputField;
    Handle<Controls::InputFieldWrapper> _required; // Optional: the form field around a text that may not be empty.
    std::string _missingTerm;

    std::string _stored;
    int64_t _newEventId = 0;
};

}
