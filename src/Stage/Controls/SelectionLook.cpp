/*
 * Shows a chosen state in one of three ways: by a style on graphics, by switching a node on or
 * off, or by sliding a node between two x positions. The choice itself isn't stored; each call of
 * ShowSelected applies the state it is given.
 */
#include "Stage/Controls/SelectionLook.h"

#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

namespace Lark::Stage {

void SelectionStyle::ShowSelected(bool isSelected)
{
    auto const& style = isSelected ? On : Off;
    // Without a style for the new state the graphics keep their last look.
    if (style.empty())
        return;
    if (Targets.empty()) {
        if (auto const own = GetComponent<Graphic>())
            Templates::ApplyStyle(*own, style);
    }
    for (auto const& target : Targets) {
        if (target)
            Templates::ApplyStyle(*target, style);
    }
}

void SelectionNode::ShowSelected(bool isSelected)
{
    if (Target)
        Target->SetActive(isSelected);
}

void SelectionSlide::ShowSelected(bool isSelected)
{
    if (!Target)
        return;
    auto const place = isSelected ? On : Off;
    // The exchange comes first, so that each call with a target records whether the slide is
    // shown, even when the test fails. The first call after it was inactive places the node at
    // once, and only the next one animates.
    if (std::exchange(_wasShown, IsActiveAndEnabled()) && IsActiveAndEnabled()) {
        _slide = Tweens::AnchoredX(Target.Get(), place, 0.12f);
    } else {
        // A tween that is still running would pull the node away from the place set here.
        _slide.Kill();
        Target->SetAnchoredX(place);
    }
}

MemberTable const& SelectionStyle::Members()
{
    static auto const table = MemberTable::Of<SelectionStyle>({
        Field<&SelectionStyle::Targets>(),
        Field<&SelectionStyle::On>(),
        Field<&SelectionStyle::Off>(),
    });
    return table;
}

MemberTable const& SelectionNode::Members()
{
    static auto const table = MemberTable::Of<SelectionNode>({Field<&SelectionNode::Target>()});
    return table;
}

MemberTable const& SelectionSlide::Members()
{
    static auto const table = MemberTable::Of<SelectionSlide>({
        Field<&SelectionSlide::Target>(),
        Field<&SelectionSlide::On>(),
        Field<&SelectionSlide::Off>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<SelectionStyle>("SelectionStyle"),
    ComponentType::Add<SelectionNode>("SelectionNode"),
    ComponentType::Add<SelectionSlide>("SelectionSlide"),
};

}
