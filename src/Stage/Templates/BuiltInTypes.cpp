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
    static auto const table = MemberTable::Of<Graphic>({
        Property<&Graphic::Color, &Graphic::SetColor>("Color"),
        Field<&Graphic::CatchesPointer>(),
    });
    return table;
}

MemberTable const& Box::Members()
{
    static auto const table = MemberTable::Of<Box, Graphic>({
        Property<&Box::GetCorners, &Box::SetCorners>("Radius"),
        Property<&Box::BorderWidth, &Box::SetBorderWidth>("BorderWidth"),
        Property<&Box::BorderColor, &Box::SetBorderColor>("BorderColor"),
        Property<&Box::GetShadow, &Box::SetShadow>("Shadow"),
        Property<&Box::GradientEnd, &Box::SetGradientEnd>("GradientEnd"),
        Property<&Box::GradientDegrees, &Box::SetGradientDegrees>("GradientDegrees"),
    });
    return table;
}

MemberTable const& Arc::Members()
{
    static auto const table = MemberTable::Of<Arc, Graphic>({
        Property<&Arc::Thickness, &Arc::SetThickness>("Thickness"),
        Property<&Arc::StartDegrees, &Arc::SetStartDegrees>("StartDegrees"),
        Property<&Arc::SweepDegrees, &Arc::SetSweepDegrees>("SweepDegrees"),
        Property<&Arc::FillAmount, &Arc::SetFillAmount>("FillAmount"),
        Property<&Arc::HasRoundEnds, &Arc::SetRoundEnds>("HasRoundEnds"),
    });
    return table;
}

EnumNames const& NamesOf(ImageType)
{
    static EnumNames const names{{"Simple", ImageType::Simple}, {"Sliced", ImageType::Sliced},
        {"Tiled", ImageType::Tiled}, {"Filled", ImageType::Filled}};
    return names;
}

EnumNames const& NamesOf(FillMethod)
{
    static EnumNames const names{
        {"Horizontal", FillMethod::Horizontal}, {"Vertical", FillMethod::Vertical}, {"Radial", FillMethod::Radial}};
    return names;
}

MemberTable const& Image::Members()
{
    static auto const table = MemberTable::Of<Image, Graphic>({
        Property<&Image::GetSprite, &Image::SetSprite>("Sprite"),
        Property<&Image::Type, &Image::SetType>("Type"),
        Property<&Image::PreservesAspect, &Image::SetPreserveAspect>("PreservesAspect"),
        Property<&Image::PixelsPerUnitMultiplier, &Image::SetPixelsPerUnitMultiplier>("PixelsPerUnitMultiplier"),
        Property<&Image::Radius, &Image::SetRadius>("Radius"),
        Property<&Image::FillAmount, &Image::SetFillAmount>("FillAmount"),
        Property<&Image::GetFillMethod, &Image::SetFillMethod>("FillMethod"),
    });
    return table;
}

MemberTable const& RawImage::Members()
{
    static auto const table = MemberTable::Of<RawImage, Graphic>({
        Property<&RawImage::Radius, &RawImage::SetRadius>("Radius"),
    });
    return table;
}

MemberTable const& Canvas::Members()
{
    static auto const table = MemberTable::Of<Canvas>({
        Property<&Canvas::OverridesSorting, &Canvas::SetOverrideSorting>("OverridesSorting"),
        Property<&Canvas::SortingOrder, &Canvas::SetSortingOrder>("SortingOrder"),
    });
    return table;
}

MemberTable const& PointerReceiver::Members()
{
    static auto const table = MemberTable::Of<PointerReceiver>({Field<&PointerReceiver::WorksWhileHidden>()});
    return table;
}

MemberTable const& CanvasGroup::Members()
{
    static auto const table = MemberTable::Of<CanvasGroup>({
        Property<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>("Alpha"),
        Field<&CanvasGroup::IsInteractable>(),
        Field<&CanvasGroup::BlocksPointers>(),
        Field<&CanvasGroup::IgnoresParents>(),
    });
    return table;
}

MemberTable const& Mask::Members()
{
    static auto const table = MemberTable::Of<Mask>({
        Property<&Mask::Radius, &Mask::SetRadius>("Radius"),
        Property<&Mask::Padding, &Mask::SetPadding>("Padding"),
    });
    return table;
}

// ---- Layout

EnumNames const& NamesOf(Alignment)
{
    static EnumNames const names{{"UpperLeft", Alignment::UpperLeft}, {"UpperCenter", Alignment::UpperCenter},
        {"UpperRight", Alignment::UpperRight}, {"MiddleLeft", Alignment::MiddleLeft},
        {"MiddleCenter", Alignment::MiddleCenter}, {"MiddleRight", Alignment::MiddleRight},
        {"LowerLeft", Alignment::LowerLeft}, {"LowerCenter", Alignment::LowerCenter},
        {"LowerRight", Alignment::LowerRight}};
    return names;
}

EnumNames const& NamesOf(FitMode)
{
    static EnumNames const names{{"Unconstrained", FitMode::Unconstrained}, {"MinSize", FitMode::MinSize},
        {"PreferredSize", FitMode::PreferredSize}};
    return names;
}

EnumNames const& NamesOf(AspectMode)
{
    static EnumNames const names{{"None", AspectMode::None}, {"WidthControlsHeight", AspectMode::WidthControlsHeight},
        {"HeightControlsWidth", AspectMode::HeightControlsWidth}, {"FitInParent", AspectMode::FitInParent},
        {"EnvelopeParent", AspectMode::EnvelopeParent}};
    return names;
}

MemberTable const& LayoutElement::Members()
{
    static auto const table = MemberTable::Of<LayoutElement>({
        Property<&LayoutElement::MinWidth, &LayoutElement::SetMinWidth>("MinWidth"),
        Property<&LayoutElement::MinHeight, &LayoutElement::SetMinHeight>("MinHeight"),
        Property<&LayoutElement::PreferredWidth, &LayoutElement::SetPreferredWidth>("PreferredWidth"),
        Property<&LayoutElement::PreferredHeight, &LayoutElement::SetPreferredHeight>("PreferredHeight"),
        Property<&LayoutElement::FlexibleWidth, &LayoutElement::SetFlexibleWidth>("FlexibleWidth"),
        Property<&LayoutElement::FlexibleHeight, &LayoutElement::SetFlexibleHeight>("FlexibleHeight"),
        Property<&LayoutElement::LayoutPriority, &LayoutElement::SetLayoutPriority>("LayoutPriority"),
        Property<&LayoutElement::IgnoresLayout, &LayoutElement::SetIgnoreLayout>("IgnoresLayout"),
        Property<&LayoutElement::FillsWidth, &LayoutElement::SetFillsWidth>("FillsWidth"),
        Property<&LayoutElement::FillsHeight, &LayoutElement::SetFillsHeight>("FillsHeight"),
    });
    return table;
}

MemberTable const& LayoutGroup::Members()
{
    static auto const table = MemberTable::Of<LayoutGroup>({
        Property<&LayoutGroup::Padding, &LayoutGroup::SetPadding>("Padding"),
        Property<&LayoutGroup::ChildAlignment, &LayoutGroup::SetChildAlignment>("ChildAlignment"),
    });
    return table;
}

MemberTable const& LinearLayoutGroup::Members()
{
    static auto const table = MemberTable::Of<LinearLayoutGroup, LayoutGroup>({
        Property<&LinearLayoutGroup::Spacing, &LinearLayoutGroup::SetSpacing>("Spacing"),
        Property<&LinearLayoutGroup::ControlsWidth, &LinearLayoutGroup::SetControlsWidth>("ControlsWidth"),
        Property<&LinearLayoutGroup::ControlsHeight, &LinearLayoutGroup::SetControlsHeight>("ControlsHeight"),
        Property<&LinearLayoutGroup::ExpandsWidth, &LinearLayoutGroup::SetExpandsWidth>("ExpandsWidth"),
        Property<&LinearLayoutGroup::ExpandsHeight, &LinearLayoutGroup::SetExpandsHeight>("ExpandsHeight"),
        Property<&LinearLayoutGroup::IsReversed, &LinearLayoutGroup::SetReversed>("IsReversed"),
    });
    return table;
}

MemberTable const& GridLayoutGroup::Members()
{
    static auto const table = MemberTable::Of<GridLayoutGroup, LayoutGroup>({
        Property<&GridLayoutGroup::CellSize, &GridLayoutGroup::SetCellSize>("CellSize"),
        Property<&GridLayoutGroup::Spacing, &GridLayoutGroup::SetSpacing>("Spacing"),
        Property<&GridLayoutGroup::Columns, &GridLayoutGroup::SetColumns>("Columns"),
    });
    return table;
}

MemberTable const& ContentSizeFitter::Members()
{
    static auto const table = MemberTable::Of<ContentSizeFitter>({
        Property<&ContentSizeFitter::HorizontalFit, &ContentSizeFitter::SetHorizontalFit>("HorizontalFit"),
        Property<&ContentSizeFitter::VerticalFit, &ContentSizeFitter::SetVerticalFit>("VerticalFit"),
    });
    return table;
}

MemberTable const& AspectRatioFitter::Members()
{
    static auto const table = MemberTable::Of<AspectRatioFitter>({
        Property<&AspectRatioFitter::Mode, &AspectRatioFitter::SetMode>("Mode"),
        Property<&AspectRatioFitter::AspectRatio, &AspectRatioFitter::SetAspectRatio>("AspectRatio"),
    });
    return table;
}

// ---- Controls

MemberTable const& Control::Members()
{
    static auto const table = MemberTable::Of<Control>({
        Property<&Control::IsSelfInteractable, &Control::SetInteractable>("IsInteractable"),
        Field<&Control::TargetGraphic>(),
        Field<&Control::NormalTint>(),
        Field<&Control::PressedTint>(),
        Field<&Control::DisabledTint>(),
        Field<&Control::KeepsSelection>(),
    });
    return table;
}

MemberTable const& Button::Members()
{
    static auto const table = MemberTable::Of<Button, Control>({Field<&Button::OnClick>(), Handler<&Button::Click>()});
    return table;
}

MemberTable const& Toggle::Members()
{
    static auto const table = MemberTable::Of<Toggle, Control>({
        Property<&Toggle::IsOn, &Toggle::SetIsOnWithoutNotify>("IsOn"),
        Property<&Toggle::GroupHandle, &Toggle::SetGroup>("Group"),
        Field<&Toggle::Mark>(),
        Field<&Toggle::OffMark>(),
        Field<&Toggle::OnValueChanged>(),
    });
    return table;
}

MemberTable const& ToggleGroup::Members()
{
    static auto const table = MemberTable::Of<ToggleGroup>(
        {Field<&ToggleGroup::AllowsNone>(), Field<&ToggleGroup::Mark>(), Field<&ToggleGroup::OnChosen>()});
    return table;
}

MemberTable const& Slider::Members()
{
    static auto const table = MemberTable::Of<Slider, Control>({
        Property<&Slider::MinValue, &Slider::SetMinValue>("MinValue"),
        Property<&Slider::MaxValue, &Slider::SetMaxValue>("MaxValue"),
        Property<&Slider::Value, &Slider::SetValueWithoutNotify>("Value"),
        Field<&Slider::HasWholeNumbers>(),
        Field<&Slider::Fill>(),
        Field<&Slider::Knob>(),
        Field<&Slider::OnValueChanged>(),
    });
    return table;
}

EnumNames const& NamesOf(ScrollMovement)
{
    static EnumNames const names{
        {"Free", ScrollMovement::Free}, {"Elastic", ScrollMovement::Elastic}, {"Clamped", ScrollMovement::Clamped}};
    return names;
}

MemberTable const& ScrollView::Members()
{
    static auto const table = MemberTable::Of<ScrollView>({
        Field<&ScrollView::Content>(),
        Field<&ScrollView::Viewport>(),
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
