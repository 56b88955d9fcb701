/*
 * Runs one shared keypad that edits a short text and reports it to whoever called Show last. Keys
 * from the buttons and from a hardware keyboard meet in InputValue, which refuses what can't
 * become a handicap; Changed then calls back and redraws. Every way of closing ends in
 * OnLostFocus, which forgets the caller before the keypad has slid out, so keys that arrive during
 * the slide do nothing.
 */
#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"

#include <algorithm>

#include "Device/Haptics.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Scene.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;
using SceneNodeExtensions::SetActiveIfNeeded;

// Accepts digits with at most one point, after an optional plus. "", "+", "12." and ".5" pass,
// since more may follow; "1.2.3", "." and "+." don't.
bool HcpInputKeyboard::IsValid(std::string_view input)
{
    if (input.starts_with('+'))
        input.remove_prefix(1);
    bool const isNumber = std::ranges::all_of(
        input, [](char character) { return character == '.' || (character >= '0' && character <= '9'); });
    return isNumber && std::ranges::count(input, '.') <= 1 && input != ".";
}

HcpInputKeyboard* HcpInputKeyboard::Instance()
{
    // Made on first use, and again if the handle has become empty. It stays null if the resource
    // can't be instantiated, and Show then does nothing.
    if (!_instance) {
        _instance = SceneNodeUtils::InstantiateResource<HcpInputKeyboard>("UI/Overlays/HcpKeyboardLightOverlay");
        if (_instance)
            _instance->GetNode()->SetName("HcpInputKeyboard (Singleton)");
    }
    return _instance.Get();
}

// If the keypad is already open, the new caller simply replaces the old one, whose
// onKeyboardClosed isn't called.
void HcpInputKeyboard::Show(std::string_view hcpValue, std::function<void(std::string const&)> onInputChanged,
    std::function<void()> onKeyboardClosed, bool closeOnFocusLost, bool overwrite, Label* textField,
    bool callbackOnFocusLost)
{
    auto const keyboard = Instance();
    if (!keyboard)
        return;
    keyboard->_inputString = hcpValue;
    keyboard->_onInputChanged = std::move(onInputChanged);
    keyboard->_onKeyboardClosed = std::move(onKeyboardClosed);
    keyboard->_overwrite = overwrite;
    keyboard->_textField = textField;
    keyboard->_closeOnFocusLost = closeOnFocusLost;
    keyboard->_callbackOnFocusLost = callbackOnFocusLost;
    // Forgets the view of the previous caller, or else the next frame could take the new view for
    // a change and close the keypad.
    keyboard->_view.reset();
    keyboard->Refresh();
    keyboard->Place();
}

void HcpInputKeyboard::Place()
{
    // Closing takes the node off its parent, so it is put on the canvas each time.
    if (auto const canvas = Shell::AppCanvas::Instance())
        canvas->InjectRectToView(GetNode());
    SetActiveIfNeeded(_inputRow, !_textField);
    SetActiveIfNeeded(_BGButton, _closeOnFocusLost);
    _isOpen = true;
    bool const wasShown = GetNode()->IsSelfActive(); // For another player.
    GetNode()->SetActive(true);
    // The height is needed for the starting position below, so the layout is done first.
    Layout::Rebuild(_rect.Get());
    // Starts just below the edge. A keypad that is still shown slides on from where it is.
    if (!wasShown)
        _rect->SetAnchoredPosition({0, -_rect->Height()});
    SlideTo(Shell::DisplayManager::GetSafeAreaOffset().Bottom);
}

void HcpInputKeyboard::SlideTo(float y, std::function<void()> whenDone)
{
    TweenHelpers::To(
        _rect->AnchoredPosition().Y, y, 0.24f, 0,
        [this](float value, bool) {
            if (_rect)
                _rect->SetAnchoredY(value);
        },
        GetNode(), Ease::OutCubic, std::move(whenDone));
}

// Does nothing if no keypad was made yet, and doesn't make one. Whether the caller is told depends
// on its callbackOnFocusLost.
void HcpInputKeyboard::Close()
{
    if (_instance)
        _instance->OnLostFocus();
}

void HcpInputKeyboard::ClearInput()
{
    if (_instance)
        _instance->Clear();
}

void HcpInputKeyboard::Refresh()
{
    if (auto const label = _textField ? _textField.Get() : _keyboardDisplay.Get())
        label->SetText(_inputString);
    SetActiveIfNeeded(_selection, _overwrite);
}

void HcpInputKeyboard::Changed()
{
    // Called through a copy, as the callback may call Show or Close, which replace the member
    // while it runs. Refresh comes after it and so draws whatever it left behind.
    if (auto const callback = _onInputChanged)
        callback(_inputString);
    Refresh();
}

void HcpInputKeyboard::InputValue(std::string key)
{
    if (!_isOpen)
        return;
    if (_overwrite) {
        // The first key replaces the value: "12.4" and then 5 gives "5". A key that can't begin a
        // handicap, such as the point, leaves it empty.
        _inputString = IsValid(key) ? key : "";
        _overwrite = false;
    } else {
        // The whole result is checked, not just the key: "12." refuses a second point, "12" a
        // plus, and "+12.4" is full with its five characters. A refused key gives no haptic and no
        // callback.
        if (int(_inputString.size()) >= CharacterLimit || !IsValid(_inputString + key))
            return;
        _inputString += key;
    }
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    Changed();
}

// One key with two meanings: a plus where a value begins, and a zero after that, so "12" becomes
// "120".
void HcpInputKeyboard::InputPlus() { InputValue(_inputString.empty() || _overwrite ? "+" : "0"); }

void HcpInputKeyboard::Clear()
{
    // Also covers a closed keypad, whose text Forget has emptied.
    if (_inputString.empty())
        return;
    // While the value is still marked for replacing, it goes as a whole; otherwise "12.4" becomes
    // "12.".
    if (_overwrite)
        _inputString.clear();
    else
        _inputString.pop_back();
    Changed();
}

// Unlike Clear, this reports the value even if it was empty already.
void HcpInputKeyboard::ClearAll()
{
    if (!_isOpen)
        return;
    _inputString.clear();
    Changed();
}

void HcpInputKeyboard::OnSubmit()
{
    if (!_isOpen)
        return;
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    // Done tells the caller even if it asked not to hear of a tap outside.
    _callbackOnFocusLost = true;
    OnLostFocus();
}

void HcpInputKeyboard::OnLostFocus()
{
    if (!_isOpen)
        return;
    // Taken out before Forget, which would drop it. Forget also marks the keypad as closed, so a
    // second call returns above.
    auto const callback = _callbackOnFocusLost ? std::move(_onKeyboardClosed) : nullptr;
    Forget();
    SetActiveIfNeeded(_BGButton, false); // What lies behind can be tapped at once.
    // The node is only switched off and detached here, not destroyed, so the next Show can use it
    // again.
    auto const leave = [this] {
        GetNode()->SetActive(false);
        GetNode()->SetParent(nullptr);
    };
    if (_rect)
        SlideTo(-_rect->Height(), leave);
    else
        leave();
    // Called last, since Forget would otherwise wipe what a new Show has just set.
    if (callback)
        callback(); // It may show the keypad again, for the next player.
}

void HcpInputKeyboard::OnBackNavigationRequested()
{
    // The cast gives null if there is no view or it doesn't handle the back key; the router then
    // goes back. A page is asked only if a tap outside can't close the keypad.
    auto const page = dynamic_cast<IAndroidBackButtonOverride*>(Shell::RouteViewController::CurrentView());
    if (_closeOnFocusLost)
        OnLostFocus();
    else if (page && !page->AllowClose())
        page->OnBackNavigationRequested();
    else
        Shell::Router::PreviousOrDefault();
}

void HcpInputKeyboard::OnTextInput(std::string const& text)
{
    for (char character : text) {
        if (character == ',')
            character = '.'; // Many countries write it so.
        std::string const key(1, character);
        // Filtered here because InputValue would empty a value marked for replacing on a letter.
        // The point is let through by name, as IsValid refuses it on its own.
        if (character == '.' || IsValid(key))
            InputValue(key);
    }
}

// Returns true only for the keys it has used.
bool HcpInputKeyboard::OnKeyDown(KeyEvent const& key)
{
    if (key.Key == Key::Backspace)
        Clear();
    else if (key.Key == Key::Return)
        OnSubmit();
    else
        return false;
    return true;
}

void HcpInputKeyboard::OnLateUpdate()
{
    auto& input = GetScene().GetInput();
    // Takes the selection only when nothing else has it, so that a hardware keyboard reaches the
    // keypad.
    if (_isOpen && !input.Selected())
        input.Select(GetNode());
    auto const view = Shell::RouteViewController::CurrentView();
    // In the first frame after Show no view is stored, so value_or makes both sides equal and the
    // view is just remembered. A different view later closes the keypad.
    if (_view.value_or(view) != view)
        OnLostFocus();
    _view = view;
}

// Runs on closing and again when the node is disabled, so it must bear being repeated. It gives up
// the selection only if the keypad holds it.
void HcpInputKeyboard::Forget()
{
    _isOpen = false;
    if (auto& input = GetScene().GetInput(); input.Selected() == GetNode())
        input.Select(nullptr);
    _onInputChanged = {};
    _onKeyboardClosed = {};
    _textField = nullptr;
    _inputString.clear();
}

MemberTable const& HcpInputKeyboard::Members()
{
    static auto const table = MemberTable::Of<HcpInputKeyboard>({
        Field<&HcpInputKeyboard::_BGButton>(),
        Field<&HcpInputKeyboard::_inputRow>(),
        Field<&HcpInputKeyboard::_keyboardDisplay>(),
        Field<&HcpInputKeyboard::_selection>(),
        Field<&HcpInputKeyboard::_rect>(),
        Handler<&HcpInputKeyboard::InputValue>(),
        Handler<&HcpInputKeyboard::InputPlus>(),
        Handler<&HcpInputKeyboard::Clear>(),
        Handler<&HcpInputKeyboard::ClearAll>(),
        Handler<&HcpInputKeyboard::OnSubmit>(),
        Handler<&HcpInputKeyboard::OnLostFocus>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<HcpInputKeyboard>("HcpInputKeyboard");

}
