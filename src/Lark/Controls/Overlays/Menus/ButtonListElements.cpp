/*
 * Fills the rows of a button list from their configs and turns clicks into calls. Setup stores the
 * config's callback and, except in the plain toggle row, the function that closes the menu. A
 * click handler then runs the callback first and the close function second. Handlers call local
 * copies, because the callback may run Setup on the same row and replace the stored functions. The
 * radio row builds on the toggle row and adds only the closing.
 */
#include "Lark/Controls/Overlays/Menus/ButtonListElements.h"

#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/SelectionLook.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

void ShowText(Label* label, ButtonListButtonConfig const& config)
{
    // A row whose template has no such label is left as it is.
    if (!label)
        return;
    label->SetText(Texts::ScriptLocalization::Get(config.Term));
    auto const color = config.Type == ButtonType::BigButton ? "CVGREEN"
        : config.Type == ButtonType::TextElement            ? "CV_TEXT_GRAY"
                                                            : "INK_DEFAULT";
    // A FontColor in the config wins over the colour chosen by type: a BigButton without one gets
    // CVGREEN, a Regular row INK_DEFAULT.
    label->SetColor(config.FontColor.value_or(Shell::ColorManager::GetColor(color)));
}

void ShowIcon(Label* label, ButtonListButtonConfig const& config)
{
    // The icon's node is switched on as well as off here, so a row that is set up again shows its
    // icon even if its former config had no sprite.
    SceneNodeExtensions::SetActive(label, !config.Sprite.empty());
    if (!label || config.Sprite.empty())
        return;
    label->SetIcon(config.Sprite);
    label->SetColor(config.SpriteColor.value_or(Shell::ColorManager::GetColor("CVGREEN")));
}

}

// ---- ButtonListButtonElement

void ButtonListButtonElement::Setup(ButtonListButtonConfig const& config, std::function<void()> onClose)
{
    _onClose = std::move(onClose);
    _callback = config.OnClickCallback;
    ShowText(_text.Get(), config);
    // The four types listed show the config's own sprite. The rest use the icon as a selection
    // mark and ignore Sprite and SpriteColor.
    switch (config.Type) {
    case ButtonType::Regular:
    case ButtonType::ArrowButton:
    case ButtonType::RegularNoAutoClose:
    case ButtonType::Disabled:
        ShowIcon(_icon.Get(), config);
        break;
    default: // It is a tick.
        SceneNodeExtensions::SetActive(_icon, config.Selected);
        if (_icon)
            _icon->SetIcon("check");
        // An explicit FontColor takes precedence, so the selection look is applied only to rows
        // without one.
        if (auto const look = GetComponent<SelectionLook>(); look && !config.FontColor)
            look->ShowSelected(config.Selected);
    }
}

void ButtonListButtonElement::OnClick()
{
    auto const onClose = _onClose; // The callback may give this row to another menu.
    // The local copy keeps the function alive while it runs, even if Setup overwrites _callback
    // meanwhile. A button has no state to report, so the argument is just true.
    if (auto const callback = _callback)
        callback(true);
    if (onClose)
        onClose();
}

MemberTable const& ButtonListButtonElement::Members()
{
    static auto const table = MemberTable::Of<ButtonListButtonElement>({
        Field<&ButtonListButtonElement::_text>(),
        Field<&ButtonListButtonElement::_icon>().Optional(),
        Handler<&ButtonListButtonElement::OnClick>(),
    });
    return table;
}

// ---- ButtonListConfirmElement

void ButtonListConfirmElement::Setup(ButtonListButtonConfig const& config, std::function<void()> onClose)
{
    _onClose = std::move(onClose);
    _callback = config.OnClickCallback;
    _confirmText->SetText(Texts::ScriptLocalization::Get(config.Term));
    // Without a FontColor the label's colour isn't touched; there is no fallback by type as in
    // ShowText.
    if (config.FontColor)
        _confirmText->SetColor(*config.FontColor);
}

void ButtonListConfirmElement::OnClick_Confirm()
{
    // Both functions are copied before either runs, so the close function called is the one that
    // belonged to this click.
    auto const onClose = _onClose;
    if (auto const callback = _callback)
        callback(true);
    if (onClose)
        onClose();
}

void ButtonListConfirmElement::OnClick_Close()
{
    // Declining closes the menu without running the callback.
    if (auto const onClose = _onClose)
        onClose();
}

MemberTable const& ButtonListConfirmElement::Members()
{
    static auto const table = MemberTable::Of<ButtonListConfirmElement>({
        Field<&ButtonListConfirmElement::_confirmText>(),
        Handler<&ButtonListConfirmElement::OnClick_Confirm>(),
        Handler<&ButtonListConfirmElement::OnClick_Close>(),
    });
    return table;
}

// ---- ButtonListToggleElement

void ButtonListToggleElement::Setup(ButtonListButtonConfig const& config, std::function<void()> /*onClose*/)
{
    // The close function is dropped on purpose: OnClick_Toggle has nothing to close with, and
    // ButtonListRadioElement stores its own.
    _callback = config.OnClickCallback;
    ShowText(_text.Get(), config);
    ShowIcon(_icon.Get(), config);
    // The state is set without a notification, so that filling the row doesn't count as a switch
    // by the user and run the callback.
    _toggle->SetIsOnWithoutNotify(config.Selected);
    // A LightToggle has no info button: its key is emptied even if the config has one, and the
    // empty key hides the button on the next line.
    _infoKey = config.Type == ButtonType::LightToggle ? std::string() : config.InfoKey;
    SceneNodeExtensions::SetActiveIfNeeded(_infoButton, !_infoKey.empty());
}

void ButtonListToggleElement::OnClick_Toggle()
{
    // The callback gets the state the toggle has at this moment, not the one from the config.
    if (auto const callback = _callback)
        callback(_toggle->IsOn());
    if (auto const device = Services::Get<Shell::DeviceManager>())
        device->SetHaptic(Shell::HapticType::Light);
}

void ButtonListToggleElement::OnClick_Info() { Shell::PopupManager::Show(_infoKey); }

MemberTable const& ButtonListToggleElement::Members()
{
    static auto const table = MemberTable::Of<ButtonListToggleElement>({
        Field<&ButtonListToggleElement::_text>(),
        Field<&ButtonListToggleElement::_icon>().Optional(),
        Field<&ButtonListToggleElement::_toggle>(),
        Field<&ButtonListToggleElement::_infoButton>().Optional(),
        Handler<&ButtonListToggleElement::OnClick_Toggle>(),
        Handler<&ButtonListToggleElement::OnClick_Info>(),
    });
    return table;
}

// ---- ButtonListRadioElement

void ButtonListRadioElement::Setup(ButtonListButtonConfig const& config, std::function<void()> onClose)
{
    // The base ignores its close function, so it gets an empty one and the real one is kept here.
    ButtonListToggleElement::Setup(config, {});
    _onClose = std::move(onClose);
}

void ButtonListRadioElement::OnClick_Toggle()
{
    // Copied before the base handler, which runs the callback and may thereby replace _onClose.
    auto const onClose = _onClose;
    ButtonListToggleElement::OnClick_Toggle();
    if (onClose)
        onClose();
}

MemberTable const& ButtonListRadioElement::Members()
{
    // The table adds nothing to the toggle's. Its OnClick_Toggle handler is virtual, so a switch
    // on a radio row reaches the override above.
    static auto const table = MemberTable::Of<ButtonListRadioElement, ButtonListToggleElement>({});
    return table;
}

// The array is there for the side effect of its initialisers, which add the row types under their
// names at program start.
static ComponentType const Registered[] = {
    ComponentType::Add<ButtonListButtonElement>("ButtonListButtonElement"),
    ComponentType::Add<ButtonListConfirmElement>("ButtonListConfirmElement"),
    ComponentType::Add<ButtonListToggleElement>("ButtonListToggleElement"),
    ComponentType::Add<ButtonListRadioElement>("ButtonListRadioElement"),
};

}
