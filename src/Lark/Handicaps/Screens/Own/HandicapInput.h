#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Task.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// The signed-in user's handicap with a keypad that edits and saves it.
class HandicapInput final : public Stage::Component {
public:
    static MemberTable const& Members();

    // None for what the keypads allow on the way to a number: nothing, or a plus alone.
    static std::optional<Handicap> Read(std::string_view typed);

    void Setup(std::function<void()> onSubmit); // Shows the saved handicap. The callback isn't called if saving fails.
    void Select(); // The next key replaces the text.
    void KeepTyped(); // When the golfer leaves without "Done".

private:
    void SetOverwrite(bool overwrites);
    void OnKeyboard_Input(std::string input);
    void InputPlus();
    void OnKeyboard_Backspace();
    void OnKeyboard_Clear();
    Task<> OnClick_Submit();

    Handle<Stage::Label> _hcpField;
    Handle<Stage::Node> _selection;
    std::function<void()> _onSubmit;
    bool _overwrite = false;
    bool _isTyped = false;
};

}
