#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"
#include "Stage/Input/Input.h"

namespace Lark::Shell {

class ViewBase;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// The keypad for handicaps: "12.4", and "+2.1" for those who give strokes. There is one for the whole application, which
// lies above everything else, and takes what is typed on a real keyboard too:
//
//     HcpInputKeyboard::Show(hcp, [this](std::string const& value) { ... }, [this] { ... });
class HcpInputKeyboard : public Stage::Component, public IAndroidBackButtonOverride, public Stage::TextInputHandler {
public:
    static constexpr int CharacterLimit = 5;

    static MemberTable const& Members();

    // onInputChanged gets the value after every key. With overwrite the first key replaces the whole value. Without a
    // label of the caller the keypad shows the value itself. A tap outside closes it if wanted, and only tells the
    // caller with callbackOnFocusLost.
    static void Show(std::string_view hcpValue, std::function<void(std::string const&)> onInputChanged,
        std::function<void()> onKeyboardClosed = {}, bool closeOnFocusLost = true, bool overwrite = true,
        Stage::Label* textField = nullptr, bool callbackOnFocusLost = false);
    static void Close();
    static void ClearInput(); // One backspace.
    static bool IsValid(std::string_view input); // Also what only begins like a handicap.

    void InputValue(std::string key);
    void InputPlus();
    void Clear();
    void ClearAll();
    void OnSubmit();
    void OnLostFocus();

    // The back key closes it like a tap outside. Where that isn't wanted, it is the key of the page.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override;

    void OnTextInput(std::string const& text) override;
    void OnComposition(std::string const&, int) override {}
    bool OnKeyDown(Stage::KeyEvent const& key) override;

protected:
    void OnLateUpdate() override;
    void OnDisable() override { Forget(); }

private:
    static HcpInputKeyboard* Instance();
    void Place();
    void SlideTo(float y, std::function<void()> whenDone = {});
    void Forget();
    void Refresh();
    void Changed();

    Handle<Stage::Node> _BGButton;
    Handle<Stage::Node> _inputRow;
    Handle<Stage::Label> _keyboardDisplay;
    Handle<Stage::Node> _selection;
    Handle<Stage::Node> _rect;

    bool _isOpen = false; // Not any more while it slides out.
    std::string _inputString;
    bool _overwrite = true;
    bool _closeOnFocusLost = true;
    bool _callbackOnFocusLost = false;
    std::optional<Shell::ViewBase*> _view; // Which asked for it, known from the next frame on.
    Handle<Stage::Label> _textField;
    std::function<void(std::string const&)> _onInputChanged;
    std::function<void()> _onKeyboardClosed;

    static inline Handle<HcpInputKeyboard> s_instance;
};

}
