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

// The keypad for handicaps: "12.4", or "+2.1" for a plus handicap. There is one for the whole application. It is drawn
// above everything else, and also accepts a hardware keyboard:
//
//     HcpInputKeyboard::Show(hcp, [this](std::string const& value) { ... }, [this] { ... });
class HcpInputKeyboard : public Stage::Component, public IAndroidBackButtonOverride, public Stage::TextInputHandler {
public:
    static constexpr int CharacterLimit = 5;

    static MemberTable const& Members();

    // onInputChanged gets the value after every key. With overwrite, the first key replaces the whole value. If the
    // caller passes no label, the keypad shows the value itself. A tap outside can close it, which is like "Done" unless
    // callbackOnFocusLost is off.
    static void Show(std::string_view hcpValue, std::function<void(std::string const&)> onInputChanged,
        std::function<void()> onKeyboardClosed = {}, bool closeOnFocusLost = true, bool overwrite = true,
        Stage::Label* textField = nullptr, bool callbackOnFocusLost = true);
    static void Close();
    static void ClearInput(); // One backspace.
    static bool IsValid(std::string_view input); // Also true for the beginning of a valid handicap.

    void InputValue(std::string key);
    void InputPlus();
    void Clear();
    void ClearAll();
    void OnSubmit();
    void OnLostFocus();

    // The back key closes it like a tap outside. If that is switched off, the page handles the key.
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
    std::optional<Shell::ViewBase*> _view; // The view that opened it; known from the next frame on.
    Handle<Stage::Label> _textField;
    std::function<void(std::string const&)> _onInputChanged;
    std::function<void()> _onKeyboardClosed;

    static inline Handle<HcpInputKeyboard> _instance;
};

}
