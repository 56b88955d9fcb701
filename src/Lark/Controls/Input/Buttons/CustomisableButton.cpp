/*
 * Applies a title, colours, a rectangle and a click action chosen by the caller to one button.
 * OnCreate records the template's size and position, and Setup falls back to them, so the same
 * button can be set up repeatedly without keeping traces of the previous rectangle. It must
 * therefore be created before Setup runs.
 */
#include "Lark/Controls/Input/Buttons/CustomisableButton.h"

#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void CustomisableButton::OnCreate()
{
    _originalDimensions = GetNode()->Size();
    _originalPosition = GetNode()->AnchoredPosition();
}

void CustomisableButton::Setup(std::string_view term, std::string_view defaultText, std::optional<Color> const& border,
    std::optional<Color> const& background, std::optional<Color> const& title, Rect const& customRect,
    std::function<void()> onClickAction)
{
    if (_title) {
        // A default text alone is enough for a title. With neither, the label keeps its old text
        // but its node is hidden.
        bool const hasTitle = !term.empty() || !defaultText.empty();
        if (hasTitle)
            _title->SetText(Texts::ScriptLocalization::Get(term, defaultText));
        _title->GetNode()->SetActive(hasTitle);
    }
    GraphicExtensions::SetColor(_border.Get(), border.value_or(_defaultBorderColor));
    GraphicExtensions::SetColor(_background.Get(), background.value_or(_defaultBackgroundColor));
    GraphicExtensions::SetColor(_title.Get(), title.value_or(_defaultTitleColor));

    // One dimension other than 0 makes both count: a width of 200 with a height of 0 gives 200 by
    // 0, not the template's height.
    bool const hasSize = customRect.Width != 0 || customRect.Height != 0;
    GetNode()->SetSize(hasSize ? Vec2{customRect.Width, customRect.Height} : _originalDimensions);
    // Likewise 0, 40 is used as it is; only 0, 0 means the original position.
    bool const hasPlace = customRect.X != 0 || customRect.Y != 0;
    GetNode()->SetAnchoredPosition(hasPlace ? Vec2{customRect.X, customRect.Y} : _originalPosition);

    if (_button) {
        // Removes every handler of the button, not just the one from the last Setup, so that one
        // tap runs only the newest action.
        _button->OnClick.RemoveAll();
        if (onClickAction)
            _button->OnClick.Add(this, std::move(onClickAction));
    }
}

MemberTable const& CustomisableButton::Members()
{
    static auto const table = MemberTable::Of<CustomisableButton>({
        Field<&CustomisableButton::_button>().Optional(),
        Field<&CustomisableButton::_background>().Optional(),
        Field<&CustomisableButton::_border>().Optional(),
        Field<&CustomisableButton::_title>().Optional(),
        Field<&CustomisableButton::_defaultBorderColor>(),
        Field<&CustomisableButton::_defaultBackgroundColor>(),
        Field<&CustomisableButton::_defaultTitleColor>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<CustomisableButton>("CustomisableButton");

}
