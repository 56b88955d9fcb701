/*
 * Gives nodes a layout size taken from a text or from another node. AutoLayoutElement copies its
 * target's size into its own stored minimum each time Fit runs. The elements that follow a text
 * store nothing: they work out their answer from the label whenever layout calls Sizes, starting
 * from what LayoutElement reports and replacing one value. PreferLayoutGroup passes on the sizes
 * of the layout group beside it under a higher priority.
 */
#include "Lark/Controls/Layout/LayoutElements.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

// ---- AutoLayoutElement

void AutoLayoutElement::OnEnable()
{
    LayoutElement::OnEnable();
    Fit();
}

void AutoLayoutElement::Fit()
{
    // Without a target the minimum sizes stay as they were last set.
    if (!_targetRectTransform)
        return;
    // An axis whose flag is off is skipped, not cleared, so a minimum fitted earlier remains on
    // it.
    if (_autoFitHorizontal)
        SetMinWidth(_targetRectTransform->Width());
    if (_autoFitVertical)
        SetMinHeight(_targetRectTransform->Height());
}

void AutoLayoutElement::SetTargetRectTransform(Node* target)
{
    if (target == _targetRectTransform.Get())
        return;
    _targetRectTransform = Handle<Node>(target);
    Layout::MarkForRebuild(GetNode());
}

void AutoLayoutElement::SetAutoFitHorizontal(bool fits)
{
    // The exchange stores the new value and returns the old one, so setting the same value again
    // costs no rebuild.
    if (std::exchange(_autoFitHorizontal, fits) != fits)
        Layout::MarkForRebuild(GetNode());
}

void AutoLayoutElement::SetAutoFitVertical(bool fits)
{
    if (std::exchange(_autoFitVertical, fits) != fits)
        Layout::MarkForRebuild(GetNode());
}

MemberTable const& AutoLayoutElement::Members()
{
    static auto const table = MemberTable::Of<AutoLayoutElement, LayoutElement>({
        Field<&AutoLayoutElement::_targetRectTransform>(),
        Field<&AutoLayoutElement::_autoFitHorizontal>(),
        Field<&AutoLayoutElement::_autoFitVertical>(),
    });
    return table;
}

// ---- Those that follow a text

Label* TextLayoutElement::Text() const { return _text ? _text.Get() : GetComponent<Label>(); }

MemberTable const& TextLayoutElement::Members()
{
    static auto const table =
        MemberTable::Of<TextLayoutElement, LayoutElement>({Field<&TextLayoutElement::_text>().Optional()});
    return table;
}

LayoutSize AutoMinHeightFromTextLayoutElement::Sizes(int axis) const
{
    // Just the minimum is replaced, even by a smaller one. The other axis, or an element without a
    // label, keeps the inherited sizes.
    auto sizes = LayoutElement::Sizes(axis);
    if (auto const text = axis == 1 ? Text() : nullptr)
        sizes.Min = text->PreferredHeight();
    return sizes;
}

LayoutSize AutoMinWidthFromTextLayoutElement::Sizes(int axis) const
{
    auto sizes = LayoutElement::Sizes(axis);
    if (auto const text = axis == 0 ? Text() : nullptr)
        sizes.Min = text->PreferredWidth();
    return sizes;
}

LayoutSize TextLayoutMax::Sizes(int axis) const
{
    auto sizes = LayoutElement::Sizes(axis);
    auto const limit = axis == 0 ? maxWidth : maxHeight;
    auto const text = Text();
    // Each axis has its own limit. With a maxWidth of 300, a text that prefers 420 gives 300 and
    // one that prefers 120 gives 120. At -1 the inherited preferred size stands; the minimum is
    // inherited in either case.
    if (limit != -1 && text)
        sizes.Preferred = std::min(axis == 0 ? text->PreferredWidth() : text->PreferredHeight(), limit);
    return sizes;
}

MemberTable const& TextLayoutMax::Members()
{
    static auto const table = MemberTable::Of<TextLayoutMax, TextLayoutElement>({
        Field<&TextLayoutMax::maxHeight>(),
        Field<&TextLayoutMax::maxWidth>(),
    });
    return table;
}

// ---- PreferLayoutGroup

LayoutSize PreferLayoutGroup::Sizes(int axis) const
{
    // Looked up on each call, so a group added or removed later is noticed. Without one the sizes
    // are those of an empty LayoutSize.
    auto const group = GetComponent<LinearLayoutGroup>();
    return group ? group->Sizes(axis) : LayoutSize();
}

static ComponentType const Registered[] = {
    ComponentType::Add<AutoLayoutElement>("AutoLayoutElement"),
    ComponentType::Add<AutoMinHeightFromTextLayoutElement>("AutoMinHeightFromTextLayoutElement"),
    ComponentType::Add<AutoMinWidthFromTextLayoutElement>("AutoMinWidthFromTextLayoutElement"),
    ComponentType::Add<TextLayoutMax>("TextLayoutMax"),
    ComponentType::Add<PreferLayoutGroup>("PreferLayoutGroup"),
};

}
