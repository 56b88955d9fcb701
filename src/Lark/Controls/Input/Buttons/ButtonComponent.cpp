/*
 * Styles one button by a ButtonState and forwards its clicks to a callback. OnCreate subscribes to
 * the Button; Setup stores the callback, then passes the state through ShowState, which decides
 * visibility and interactability, and SetStyling, which decides colours, icon and border. Enabling
 * the component restyles it as _defaultState, so a look set earlier lasts only until the next
 * enabling.
 */
#include "Lark/Controls/Input/Buttons/ButtonComponent.h"

#include "Core/EnumNames.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

EnumNames const& NamesOf(ButtonState)
{
    static EnumNames const names{{"Hidden", ButtonState::Hidden}, {"Inactive", ButtonState::Inactive},
        {"Default", ButtonState::Default}, {"Outline", ButtonState::Outline}, {"Cancel", ButtonState::Cancel},
        {"TextOnly", ButtonState::TextOnly}};
    return names;
}

void ButtonComponent::OnCreate()
{
    if (!_button)
        _button = GetComponent<Button>();
    if (_button)
        _button->OnClick.Add(this, &ButtonComponent::OnClick);
}

void ButtonComponent::OnClick()
{
    if (_hapticType != Device::HapticType::None)
        Device::IHaptic::Get().SetHaptic(_hapticType);
    // The call goes through a copy, because a Setup inside the callback replaces _onClickCallback
    // while it is still running.
    if (auto const callback = _onClickCallback) // It may set the button up anew.
        callback();
}

void ButtonComponent::Setup(ButtonState state, std::function<void()> onClickCallback, std::string_view text,
    std::string_view icon, std::optional<Color> const& color)
{
    _onClickCallback = std::move(onClickCallback);
    // Activating the node can run OnEnable, which applies the default styling, so SetStyling has
    // to follow for the requested state to win.
    ShowState(state);
    SetStyling(state, icon, color);
    SetText(text);
}

void ButtonComponent::SetupAsDefault(
    std::string_view text, std::function<void()> onClickCallback, std::optional<Color> const& color)
{
    _onClickCallback = std::move(onClickCallback);
    // ShowState isn't called here: a button that was hidden or made inactive before stays so.
    SetStyling(_defaultState, {}, color);
    SetText(text);
}

void ButtonComponent::SetState(ButtonState state)
{
    ShowState(state);
    // Without icon and colour arguments this hides the icon and goes back to the standard colours,
    // whatever Setup was given.
    SetStyling(state);
}

void ButtonComponent::ShowState(ButtonState state)
{
    GetNode()->SetActive(state != ButtonState::Hidden);
    if (_button)
        _button->SetInteractable(state != ButtonState::Inactive);
}

void ButtonComponent::SetText(std::string_view text)
{
    if (_text)
        _text->SetText(text);
}

void ButtonComponent::SetStyling(ButtonState state, std::string_view icon, std::optional<Color> const& color)
{
    auto const green = Shell::ColorManager::GetColor("CVGREEN");
    bool const hasLine = state == ButtonState::Outline;
    bool const hasPlate = !hasLine && state != ButtonState::TextOnly;
    // A passed colour reaches the text only where there is no plate. Without one, Outline,
    // TextOnly and Cancel get green text, and the remaining states white text.
    auto const textColor = !hasPlate ? color.value_or(green) : state == ButtonState::Cancel ? green : Color::White();
    GraphicExtensions::SetColor(_text.Get(), textColor);
    if (_icon) {
        _icon->SetIcon(icon);
        _icon->SetColor(textColor);
        _icon->GetNode()->SetActive(!icon.empty());
    }
    // Text and icon are already coloured here; the flag protects only the box, its border
    // included.
    if (!_background || _ignoreBackgroundColorSetup)
        return;
    auto const plate = state == ButtonState::Cancel ? Shell::ColorManager::GetColor("BACKGROUND_LIGHT_GRAY") : green;
    // Outline gives an opaque white box with a border of 4, TextOnly a box of alpha 0 without a
    // border. Default without a colour gets a green plate, Cancel a light grey one.
    _background->SetColor(hasPlate ? color.value_or(plate) : Color::White().WithAlpha(hasLine ? 1 : 0));
    _background->SetBorder(hasLine ? 4 : 0, color.value_or(green));
}

MemberTable const& ButtonComponent::Members()
{
    static auto const table = MemberTable::Of<ButtonComponent>({
        Field<&ButtonComponent::_defaultState>(),
        Field<&ButtonComponent::_text>().Optional(),
        Field<&ButtonComponent::_background>().Optional(),
        Field<&ButtonComponent::_icon>().Optional(),
        Field<&ButtonComponent::_button>().Optional(),
        Field<&ButtonComponent::_ignoreBackgroundColorSetup>(),
        Field<&ButtonComponent::_hapticType>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ButtonComponent>("ButtonComponent");

}
