/*
 * Limits the height that a label asks for in the layout, and animates that limit. Everything turns
 * on _maxHeight: Sizes reports it, and SetMaxHeight changes it and marks the layout for a rebuild.
 * Init starts from the closed state, and a click then moves the limit between _closedSize and the
 * full height of the text.
 */
#include "Lark/Controls/Labels/ExpandableTextField.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;

float ExpandableTextFieldComponent::TextHeight() const
{
    auto const label = GetComponent<Label>();
    return label ? label->PreferredHeight() : 0;
}

LayoutSize ExpandableTextFieldComponent::Sizes(int axis) const
{
    // A text that is shorter than the limit asks only for its own height. With a limit of 270, a
    // text of 180 gets 180 and one of 900 gets 270. The width is left at the defaults.
    auto const height = std::min(TextHeight(), _maxHeight);
    return axis == 0 ? LayoutSize{} : LayoutSize{.Min = height, .Preferred = height};
}

void ExpandableTextFieldComponent::SetMaxHeight(float height)
{
    _maxHeight = height;
    Layout::MarkForRebuild(GetNode());
}

void ExpandableTextFieldComponent::ShowButton()
{
    // Compares with the closed size and not the current limit, so the button remains for closing
    // an expanded text.
    SceneNodeExtensions::SetActiveIfNeeded(_expandButton, TextHeight() > float(_closedSize));
}

void ExpandableTextFieldComponent::Init(std::string_view text, std::optional<Color> const& color)
{
    // Must come before the new text is set, because it empties the label.
    Reset();
    auto const label = GetComponent<Label>();
    if (!label)
        return;
    label->SetText(text);
    if (color)
        GraphicExtensions::SetColor(label, *color);
    ShowButton();
}

void ExpandableTextFieldComponent::Reset()
{
    // A tween that is still running would go on changing the limit after it is set below.
    TweenHelpers::Kill(GetNode());
    _isExpanded = false;
    if (auto const label = GetComponent<Label>())
        label->SetText("");
    SetMaxHeight(float(_closedSize));
    if (_expandButtonLabel)
        _expandButtonLabel->SetTerm(_expandLocalizationTerm);
}

void ExpandableTextFieldComponent::OnDisable()
{
    _isExpanded = false;
    ToggleExpansion(false);
}

void ExpandableTextFieldComponent::OnClick_ToggleExpansion()
{
    _isExpanded = !_isExpanded;
    ToggleExpansion(_isExpanded);
}

// Doesn't touch _isExpanded; a caller has to keep that in step itself.
void ExpandableTextFieldComponent::ToggleExpansion(bool open)
{
    // Starts from the limit as it is now, which may lie between the two sizes.
    TweenHelpers::To(
        _maxHeight, open ? TextHeight() : float(_closedSize), _animationDuration, 0,
        [this](float height, bool) { SetMaxHeight(height); }, GetNode(), _animationEase,
        [this, open] {
            // The button's text changes only when the movement is over.
            if (_expandButtonLabel)
                _expandButtonLabel->SetTerm(open ? _contractLocalizationTerm : _expandLocalizationTerm);
        });
}

MemberTable const& ExpandableTextFieldComponent::Members()
{
    static auto const table = MemberTable::Of<ExpandableTextFieldComponent>({
        Field<&ExpandableTextFieldComponent::_expandButton>(),
        Field<&ExpandableTextFieldComponent::_expandButtonLabel>().Optional(),
        Field<&ExpandableTextFieldComponent::_closedSize>(),
        Field<&ExpandableTextFieldComponent::_animationDuration>(),
        Field<&ExpandableTextFieldComponent::_animationEase>(),
        Field<&ExpandableTextFieldComponent::_expandLocalizationTerm>(),
        Field<&ExpandableTextFieldComponent::_contractLocalizationTerm>(),
        Handler<&ExpandableTextFieldComponent::OnClick_ToggleExpansion>(),
    });
    return table;
}

static ComponentType const Registered =
    ComponentType::Add<ExpandableTextFieldComponent>("ExpandableTextFieldComponent");

}
