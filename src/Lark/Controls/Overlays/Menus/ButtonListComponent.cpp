/*
 * Builds the list of rows in a menu from their configurations. Setup sets the title and close
 * button, returns the rows of the previous call to the pool, and adds one pooled row per
 * configuration from the template for its kind. Each row then receives its configuration and the
 * action to run when it is chosen. Setup can be called again on the same component to replace the
 * whole list.
 */
#include "Lark/Controls/Overlays/Menus/ButtonListComponent.h"

#include "Lark/Controls/Overlays/Menus/ButtonListElements.h"
#include "Stage/Controls/Control.h"
#include "Stage/PoolingSystem.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/TransformExtensions.h"

namespace Lark::Controls {

using namespace Stage;

// Three kinds share the plain button and differ in what the row does with its configuration. There
// is no default case, so a compiler can warn about a new kind without one; a value outside the
// enum gives null.
Node* ButtonListComponent::TemplateFor(ButtonType type) const
{
    switch (type) {
    case ButtonType::Regular:
    case ButtonType::ChatUser:
    case ButtonType::RegularNoAutoClose:
        return _buttonElement.Get();
    case ButtonType::Toggle:
        return _toggleElement.Get();
    case ButtonType::BigButton:
        return _bigButtonElement.Get();
    case ButtonType::Statistics:
        return _statisticsButtonElement.Get();
    case ButtonType::TextElement:
        return _textElement.Get();
    case ButtonType::Confirm:
        return _confirmElement.Get();
    case ButtonType::Spacer:
        return _spacerElement.Get();
    case ButtonType::ArrowButton:
        return _arrowButtonElement.Get();
    case ButtonType::LightToggle:
        return _lightToggleElement.Get();
    case ButtonType::Disabled:
        return _disabledButtonElement.Get();
    case ButtonType::Radio:
        return _radioElement.Get();
    }
    return nullptr;
}

void ButtonListComponent::Setup(std::vector<ButtonListButtonConfig> const& buttons,
    std::function<void()> onOptionSelected, std::string_view titleText, std::function<void()> closeAction)
{
    _title->SetText(titleText);
    // The row stays for a close button without a title, and goes when both are missing, as in the
    // chat edit menu. This must come before closeAction is moved from.
    SceneNodeExtensions::SetActiveIfNeeded(_titleRow, !titleText.empty() || closeAction);
    SetCloseButtonState(std::move(closeAction));

    // Also clears the list, so that it holds just the rows of this call and none is released
    // twice.
    PoolingSystem::Release(_instantiated, /*clearList=*/true);
    for (auto const& button : buttons) {
        auto const row = PoolingExtensions::AddChildren(_contentRoot.Get(), TemplateFor(button.Type));
        // A kind that yields no node is left out, and the rest of the menu is still built.
        if (!row)
            continue;
        _instantiated.emplace_back(row);
        // A row without this component is shown just as its template is.
        if (auto const element = row->GetComponent<ButtonListButton>())
            element->Setup(
                button, button.Type == ButtonType::RegularNoAutoClose ? std::function<void()>() : onOptionSelected);
    }
    // Comes after the last row, so one rebuild covers the whole list.
    TransformExtensions::ForceRebuildContent(GetNode());
}

void ButtonListComponent::SetCloseButtonState(std::function<void()> closeAction)
{
    SceneNodeExtensions::SetActive(_closeButton, bool(closeAction));
    if (!_closeButton)
        return;
    // The button outlives a single Setup, so without this an earlier menu's action would run along
    // with the new one.
    _closeButton->OnClick.RemoveAll();
    if (closeAction)
        _closeButton->OnClick.Add(this, std::move(closeAction));
}

MemberTable const& ButtonListComponent::Members()
{
    // The close button alone is marked optional, which is why SetCloseButtonState tests it for
    // null.
    static auto const table = MemberTable::Of<ButtonListComponent>({
        Field<&ButtonListComponent::_contentRoot>(),
        Field<&ButtonListComponent::_title>(),
        Field<&ButtonListComponent::_titleRow>(),
        Field<&ButtonListComponent::_closeButton>().Optional(),
        Field<&ButtonListComponent::_buttonElement>(),
        Field<&ButtonListComponent::_arrowButtonElement>(),
        Field<&ButtonListComponent::_bigButtonElement>(),
        Field<&ButtonListComponent::_toggleElement>(),
        Field<&ButtonListComponent::_lightToggleElement>(),
        Field<&ButtonListComponent::_statisticsButtonElement>(),
        Field<&ButtonListComponent::_confirmElement>(),
        Field<&ButtonListComponent::_textElement>(),
        Field<&ButtonListComponent::_spacerElement>(),
        Field<&ButtonListComponent::_disabledButtonElement>(),
        Field<&ButtonListComponent::_radioElement>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<ButtonListComponent>("ButtonListComponent");

}
