// What templates can set on the stage's own components.

#include "Core/EnumNames.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/SnapPager.h"
#include "Stage/Drawing/Arc.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Layout/Fitters.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Stage {

// ---- Drawing

MemberTable const& Graphic::Members()
{
    // Built once, on the first call, and shared from then on. Property goes through a getter and a
    // setter, so the setter's side effects happen; Field refers to the data member directly, so no
    // code of the component runs when it is written.
    static auto const table = MemberTable::Of<Graphic>({
        Property<&Graphic::Color, &Graphic::SetColor>(),
        Field<&Graphic::CatchesPointer>(),
    });
    return table;
}

// Graphic is given as the base, to bring in Color and CatchesPointer without listing them again.
// "Radius" is spelled out because the accessors speak of corners; for images and masks the same
// name leads to a plain Radius property.
MemberTable const& Box::Members()
{
    static auto const table = MemberTable::Of<Box, Graphic>({
        Property<&Box::GetCorners, &Box::SetCorners>("Radius"),
        Property<&Box::BorderWidth, &Box::SetBorderWidth>(),
        Property<&Box::BorderColor, &Box::SetBorderColor>(),
        Property<&Box::GetShadow, &Box::SetShadow>("Shadow"),
        Property<&Box::GradientEnd, &Box::SetGradientEnd>(),
        Property<&Box::GradientDegrees, &Box::SetGradientDegrees>(),
    });
    return table;
}

// Where no name is given it comes from the getter, so templates write HasRoundEnds although the
// setter is SetRoundEnds. FillAmount is also what StateAnimator animates on an arc, unless the
// node has an image, which goes first.
MemberTable const& Arc::Members()
{
    static auto const table = MemberTable::Of<Arc, Graphic>({
        Property<&Arc::Thickness, &Arc::SetThickness>(),
        Property<&Arc::StartDegrees, &Arc::SetStartDegrees>(),
        Property<&Arc::SweepDegrees, &Arc::SetSweepDegrees>(),
        Property<&Arc::FillAmount, &Arc::SetFillAmount>(),
        Property<&Arc::HasRoundEnds, &Arc::SetRoundEnds>(),
    });
    return table;
}

// Chosen by the type of the argument, whose value is ignored. These strings are what templates
// contain, so changing one breaks the templates that use it, and a new enum value can't be named
// until it has an entry.
EnumNames const& NamesOf(ImageType)
{
    static EnumNames const names{{"Simple", ImageType::Simple}, {"Sliced", ImageType::Sliced},
        {"Tiled", ImageType::Tiled}, {"Filled", ImageType::Filled}};
    return names;
}

// Kept in step with the enum by hand, like the other name lists here.
EnumNames const& NamesOf(FillMethod)
{
    static EnumNames const names{
        {"Horizontal", FillMethod::Horizontal}, {"Vertical", FillMethod::Vertical}, {"Radial", FillMethod::Radial}};
    return names;
}

// "Sprite" and "FillMethod" are given explicitly because their getters begin with Get, which is
// not part of the name in templates.
MemberTable const& Image::Members()
{
    static auto const table = MemberTable::Of<Image, Graphic>({
        Property<&Image::GetSprite, &Image::SetSprite>("Sprite"),
        Property<&Image::Type, &Image::SetType>(),
        Property<&Image::PreservesAspect, &Image::SetPreserveAspect>(),
        Property<&Image::PixelsPerUnitMultiplier, &Image::SetPixelsPerUnitMultiplier>(),
        Property<&Image::Radius, &Image::SetRadius>(),
        Property<&Image::FillAmount, &Image::SetFillAmount>(),
        Property<&Image::GetFillMethod, &Image::SetFillMethod>("FillMethod"),
    });
    return table;
}

// Beyond what Graphic offers only the radius can be set, so the picture itself has to come from
// code.
MemberTable const& RawImage::Members()
{
    static auto const table = MemberTable::Of<RawImage, Graphic>({
        Property<&RawImage::Radius, &RawImage::SetRadius>(),
    });
    return table;
}

// A nested canvas needs both values: SortingOrderOf in the screen reader passes over one that
// doesn't override sorting, whatever its order. A root canvas counts either way.
MemberTable const& Canvas::Members()
{
    static auto const table = MemberTable::Of<Canvas>({
        Property<&Canvas::OverridesSorting, &Canvas::SetOverrideSorting>(),
        Property<&Canvas::SortingOrder, &Canvas::SetSortingOrder>(),
    });
    return table;
}

// A table of its own without a base, so Color and the other entries of Graphic are not offered
// here.
MemberTable const& PointerReceiver::Members()
{
    static auto const table = MemberTable::Of<PointerReceiver>({Field<&PointerReceiver::WorksWhileHidden>()});
    return table;
}

// Alpha has a setter while the three switches are plain fields. An enabled group with Alpha 0
// hides its whole branch from the screen reader, and StateAnimator fades the group in preference
// to a graphic on the same node.
MemberTable const& CanvasGroup::Members()
{
    static auto const table = MemberTable::Of<CanvasGroup>({
        Property<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(),
        Field<&CanvasGroup::IsInteractable>(),
        Field<&CanvasGroup::BlocksPointers>(),
        Field<&CanvasGroup::IgnoresParents>(),
    });
    return table;
}

// Both go through setters, so a value from a template takes the same way as one set by code.
MemberTable const& Mask::Members()
{
    static auto const table = MemberTable::Of<Mask>({
        Property<&Mask::Radius, &Mask::SetRadius>(),
        Property<&Mask::Padding, &Mask::SetPadding>(),
    });
    return table;
}

// ---- Layout

EnumNames const& NamesOf(Alignment)
{
    // The vertical part comes first in each name: "UpperLeft", not "LeftUpper". The pairs are
    // written out one by one, so a slip here would silently align things elsewhere.
    static EnumNames const names{{"UpperLeft", Alignment::UpperLeft}, {"UpperCenter", Alignment::UpperCenter},
        {"UpperRight", Alignment::UpperRight}, {"MiddleLeft", Alignment::MiddleLeft},
        {"MiddleCenter", Alignment::MiddleCenter}, {"MiddleRight", Alignment::MiddleRight},
        {"LowerLeft", Alignment::LowerLeft}, {"LowerCenter", Alignment::LowerCenter},
        {"LowerRight", Alignment::LowerRight}};
    return names;
}

// The names equal the enumerators, but nothing enforces that; a renamed enumerator leaves the
// string, and so the templates, as they were.
EnumNames const& NamesOf(FitMode)
{
    static EnumNames const names{{"Unconstrained", FitMode::Unconstrained}, {"MinSize", FitMode::MinSize},
        {"PreferredSize", FitMode::PreferredSize}};
    return names;
}

// "None" is an ordinary entry, so a template can state it outright rather than leave the mode out.
EnumNames const& NamesOf(AspectMode)
{
    static EnumNames const names{{"None", AspectMode::None}, {"WidthControlsHeight", AspectMode::WidthControlsHeight},
        {"HeightControlsWidth", AspectMode::HeightControlsWidth}, {"FitInParent", AspectMode::FitInParent},
        {"EnvelopeParent", AspectMode::EnvelopeParent}};
    return names;
}

// Sizes come in pairs for width and height, and each is set by itself, so a template can fix one
// axis and leave the other at its default. The names follow the getters: IgnoresLayout, not
// IgnoreLayout.
MemberTable const& LayoutElement::Members()
{
    static auto const table = MemberTable::Of<LayoutElement>({
        Property<&LayoutElement::MinWidth, &LayoutElement::SetMinWidth>(),
        Property<&LayoutElement::MinHeight, &LayoutElement::SetMinHeight>(),
        Property<&LayoutElement::PreferredWidth, &LayoutElement::SetPreferredWidth>(),
        Property<&LayoutElement::PreferredHeight, &LayoutElement::SetPreferredHeight>(),
        Property<&LayoutElement::FlexibleWidth, &LayoutElement::SetFlexibleWidth>(),
        Property<&LayoutElement::FlexibleHeight, &LayoutElement::SetFlexibleHeight>(),
        Property<&LayoutElement::LayoutPriority, &LayoutElement::SetLayoutPriority>(),
        Property<&LayoutElement::IgnoresLayout, &LayoutElement::SetIgnoreLayout>(),
        Property<&LayoutElement::FillsWidth, &LayoutElement::SetFillsWidth>(),
        Property<&LayoutElement::FillsHeight, &LayoutElement::SetFillsHeight>(),
    });
    return table;
}

// Serves as a base for the linear and grid tables below and is not registered under a name itself.
// An entry added here reaches both of them.
MemberTable const& LayoutGroup::Members()
{
    static auto const table = MemberTable::Of<LayoutGroup>({
        Property<&LayoutGroup::Padding, &LayoutGroup::SetPadding>(),
        Property<&LayoutGroup::ChildAlignment, &LayoutGroup::SetChildAlignment>(),
    });
    return table;
}

// Shared ground of the horizontal and vertical groups, which are registered below but define no
// tables here. Width and height are controlled and expanded separately, whichever way the group
// runs.
MemberTable const& LinearLayoutGroup::Members()
{
    static auto const table = MemberTable::Of<LinearLayoutGroup, LayoutGroup>({
        Property<&LinearLayoutGroup::Spacing, &LinearLayoutGroup::SetSpacing>(),
        Property<&LinearLayoutGroup::ControlsWidth, &LinearLayoutGroup::SetControlsWidth>(),
        Property<&LinearLayoutGroup::ControlsHeight, &LinearLayoutGroup::SetControlsHeight>(),
        Property<&LinearLayoutGroup::ExpandsWidth, &LinearLayoutGroup::SetExpandsWidth>(),
        Property<&LinearLayoutGroup::ExpandsHeight, &LinearLayoutGroup::SetExpandsHeight>(),
        Property<&LinearLayoutGroup::IsReversed, &LinearLayoutGroup::SetReversed>(),
    });
    return table;
}

// Has a Spacing of its own because LayoutGroup has none: the linear groups declare theirs
// separately, with their own accessors.
MemberTable const& GridLayoutGroup::Members()
{
    static auto const table = MemberTable::Of<GridLayoutGroup, LayoutGroup>({
        Property<&GridLayoutGroup::CellSize, &GridLayoutGroup::SetCellSize>(),
        Property<&GridLayoutGroup::Spacing, &GridLayoutGroup::SetSpacing>(),
        Property<&GridLayoutGroup::Columns, &GridLayoutGroup::SetColumns>(),
    });
    return table;
}

// The two directions are independent, so a text can keep its width and fit only its height.
MemberTable const& ContentSizeFitter::Members()
{
    static auto const table = MemberTable::Of<ContentSizeFitter>({
        Property<&ContentSizeFitter::HorizontalFit, &ContentSizeFitter::SetHorizontalFit>(),
        Property<&ContentSizeFitter::VerticalFit, &ContentSizeFitter::SetVerticalFit>(),
    });
    return table;
}

// Mode and AspectRatio are separate entries; setting the ratio alone leaves the mode at its
// default.
MemberTable const& AspectRatioFitter::Members()
{
    static auto const table = MemberTable::Of<AspectRatioFitter>({
        Property<&AspectRatioFitter::Mode, &AspectRatioFitter::SetMode>(),
        Property<&AspectRatioFitter::AspectRatio, &AspectRatioFitter::SetAspectRatio>(),
    });
    return table;
}

// ---- Controls

MemberTable const& Control::Members()
{
    // "IsInteractable" stands for the control's own switch, IsSelfInteractable. The method
    // IsInteractable, which the screen reader asks, is a different one, so the two names must not
    // be mixed up. TargetGraphic is marked optional, as a control may have nothing to tint.
    static auto const table = MemberTable::Of<Control>({
        Property<&Control::IsSelfInteractable, &Control::SetInteractable>("IsInteractable"),
        Field<&Control::TargetGraphic>().Optional(),
        Field<&Control::NormalTint>(),
        Field<&Control::PressedTint>(),
        Field<&Control::DisabledTint>(),
        Field<&Control::KeepsSelection>(),
    });
    return table;
}

// OnClick is the event that a template connects to something; Click is a handler, so events of
// other components can in turn press this button.
MemberTable const& Button::Members()
{
    static auto const table = MemberTable::Of<Button, Control>({Field<&Button::OnClick>(), Handler<&Button::Click>()});
    return table;
}

// IsOn uses the setter without notification, so that loading a template doesn't report the initial
// state through OnValueChanged. The group and both marks are optional, which allows a toggle that
// stands alone.
MemberTable const& Toggle::Members()
{
    static auto const table = MemberTable::Of<Toggle, Control>({
        Property<&Toggle::IsOn, &Toggle::SetIsOnWithoutNotify>(),
        Property<&Toggle::GroupHandle, &Toggle::SetGroup>("Group").Optional(),
        Field<&Toggle::Mark>().Optional(),
        Field<&Toggle::OffMark>().Optional(),
        Field<&Toggle::OnValueChanged>(),
    });
    return table;
}

// Not based on Control, so it has no tints and no IsInteractable. Toggles refer to it through
// their "Group" entry; the group has no list of them here.
MemberTable const& ToggleGroup::Members()
{
    static auto const table = MemberTable::Of<ToggleGroup>(
        {Field<&ToggleGroup::AllowsNone>(), Field<&ToggleGroup::Mark>().Optional(), Field<&ToggleGroup::OnChosen>()});
    return table;
}

// Like the toggle, it takes its first value without notification. Fill and Knob are optional, so a
// slider may show either, both or neither.
MemberTable const& Slider::Members()
{
    static auto const table = MemberTable::Of<Slider, Control>({
        Property<&Slider::MinValue, &Slider::SetMinValue>(),
        Property<&Slider::MaxValue, &Slider::SetMaxValue>(),
        Property<&Slider::Value, &Slider::SetValueWithoutNotify>(),
        Field<&Slider::HasWholeNumbers>(),
        Field<&Slider::Fill>().Optional(),
        Field<&Slider::Knob>().Optional(),
        Field<&Slider::OnValueChanged>(),
    });
    return table;
}

// These names are used by the Movement entry of ScrollView below.
EnumNames const& NamesOf(ScrollMovement)
{
    static EnumNames const names{
        {"Free", ScrollMovement::Free}, {"Elastic", ScrollMovement::Elastic}, {"Clamped", ScrollMovement::Clamped}};
    return names;
}

// Content is not marked optional while Viewport is. Everything here is a plain field, so writing
// one triggers no update; the view has to read the values when it uses them.
MemberTable const& ScrollView::Members()
{
    static auto const table = MemberTable::Of<ScrollView>({
        Field<&ScrollView::Content>(),
        Field<&ScrollView::Viewport>().Optional(),
        Field<&ScrollView::IsHorizontal>(),
        Field<&ScrollView::IsVertical>(),
        Field<&ScrollView::Movement>(),
        Field<&ScrollView::Elasticity>(),
        Field<&ScrollView::HasInertia>(),
        Field<&ScrollView::DecelerationRate>(),
        Field<&ScrollView::ScrollSensitivity>(),
        Field<&ScrollView::OnValueChanged>(),
    });
    return table;
}

// Adds to the entries of ScrollView, so a pager takes Content and the rest as well. The three GoTo
// methods are handlers, which lets the events of buttons in a template turn the pages.
MemberTable const& SnapPager::Members()
{
    static auto const table = MemberTable::Of<SnapPager, ScrollView>({
        Field<&SnapPager::StartPage>(),
        Field<&SnapPager::Spacing>(),
        Field<&SnapPager::SnapSpeed>(),
        Field<&SnapPager::SwipeSpeed>(),
        Field<&SnapPager::OnPageCentering>(),
        Field<&SnapPager::OnPageCentered>(),
        Handler<&SnapPager::GoTo>(),
        Handler<&SnapPager::GoToNext>(),
        Handler<&SnapPager::GoToPrevious>(),
    });
    return table;
}

namespace {

// Ties the element names in templates to the types; the calls run in this order during static
// initialization. Graphic, LayoutGroup, LinearLayoutGroup and Control are left out because their
// tables serve as bases. A new component needs both a table above and an entry here.
ComponentType const Registered[] = {
    ComponentType::Add<Box>("Box"),
    ComponentType::Add<Arc>("Arc"),
    ComponentType::Add<Image>("Image"),
    ComponentType::Add<RawImage>("RawImage"),
    ComponentType::Add<Canvas>("Canvas"),
    ComponentType::Add<PointerReceiver>("PointerReceiver"),
    ComponentType::Add<CanvasGroup>("CanvasGroup"),
    ComponentType::Add<Mask>("Mask"),
    ComponentType::Add<LayoutElement>("LayoutElement"),
    ComponentType::Add<HorizontalLayoutGroup>("HorizontalLayoutGroup"),
    ComponentType::Add<VerticalLayoutGroup>("VerticalLayoutGroup"),
    ComponentType::Add<GridLayoutGroup>("GridLayoutGroup"),
    ComponentType::Add<ContentSizeFitter>("ContentSizeFitter"),
    ComponentType::Add<AspectRatioFitter>("AspectRatioFitter"),
    ComponentType::Add<Button>("Button"),
    ComponentType::Add<Toggle>("Toggle"),
    ComponentType::Add<ToggleGroup>("ToggleGroup"),
    ComponentType::Add<Slider>("Slider"),
    ComponentType::Add<ScrollView>("ScrollView"),
    ComponentType::Add<SnapPager>("SnapPager"),
};

}

}
