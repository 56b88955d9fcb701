/*
 * Declares the kinds of rows a button list can hold, behind one abstract Setup that takes a config
 * and a function to close the menu. Setup has to run before a row's handlers do anything useful,
 * and it may run again to give the row another config. Each Members table names the fields and
 * handlers that are bound from outside the class.
 */
#pragma once

#include <functional>
#include <string>

#include "Lark/Controls/Overlays/Menus/ButtonListButtonConfig.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;
class Toggle;

}

// The rows of a menu; see ButtonListComponent.
namespace Lark::Controls {

class ButtonListButton : public Stage::Component {
public:
    // onClose may be empty; the handlers test it before the call.
    virtual void Setup(ButtonListButtonConfig const& config, std::function<void()> onClose) = 0;
};

class ButtonListButtonElement : public ButtonListButton {
public:
    static MemberTable const& Members();

    void Setup(ButtonListButtonConfig const& config, std::function<void()> onClose) override;
    void OnClick();

private:
    Handle<Stage::Label> _text;
    Handle<Stage::Label> _icon;
    // Gets true for a plain click. May be empty.
    std::function<void(bool)> _callback;
    std::function<void()> _onClose;
};

// A row that asks for confirmation before it acts.
class ButtonListConfirmElement : public ButtonListButton {
public:
    static MemberTable const& Members();

    void Setup(ButtonListButtonConfig const& config, std::function<void()> onClose) override;
    void OnClick_Confirm();
    void OnClick_Close();

private:
    Handle<Stage::Label> _confirmText;
    // Runs on OnClick_Confirm only, not on OnClick_Close.
    std::function<void(bool)> _callback;
    std::function<void()> _onClose;
};

// A row with a switch. The menu stays open when it is switched.
class ButtonListToggleElement : public ButtonListButton {
public:
    static MemberTable const& Members();

    void Setup(ButtonListButtonConfig const& config, std::function<void()> onClose) override;
    // Virtual so that the radio row can close the menu after the callback.
    virtual void OnClick_Toggle();
    void OnClick_Info();

private:
    Handle<Stage::Label> _text;
    Handle<Stage::Label> _icon;
    Handle<Stage::Toggle> _toggle;
    Handle<Stage::Node> _infoButton;
    std::function<void(bool)> _callback;
    // Empty when the row has no info; the info button is then hidden.
    std::string _infoKey;
};

// One of several; choosing it closes the menu.
class ButtonListRadioElement : public ButtonListToggleElement {
public:
    static MemberTable const& Members();

    void Setup(ButtonListButtonConfig const& config, std::function<void()> onClose) override;
    void OnClick_Toggle() override;

private:
    // Kept here because the base class doesn't store it.
    std::function<void()> _onClose;
};

}
