/*
 * Carries state from one node over to another. Page effects are driven by the pager's event:
 * OnTransition turns a displacement into a value, and the subclass applies it to the page. The
 * mimics and TrailText instead read their target again and again and overwrite their own values,
 * so whatever else sets those properties on the same node is lost at the next pass.
 */
#include "Lark/Controls/Layout/Followers.h"

#include <algorithm>
#include <cmath>

#include "Core/Log.h"
#include "Stage/Controls/SnapPager.h"
#include "Stage/Drawing/Image.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/EditableText.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

// ---- Pages

void PageTransition::OnStart()
{
    // Without a pager on the node the component does nothing.
    if (auto const pager = GetComponent<SnapPager>())
        pager->OnPageMoved.Add(this, &PageTransition::OnTransition);
}

void PageTransition::OnTransition(Node* panel, float displacement)
{
    auto const range = _displacementMax - _displacementMin;
    // The sign is dropped, so pages on both sides are treated alike. With a range from 100 to 300,
    // a displacement of -200 gives 0.5. An empty range would divide by zero and gives 0 instead.
    auto const share = range == 0 ? 0 : std::clamp((std::abs(displacement) - _displacementMin) / range, 0.f, 1.f);
    // The curve's result is clamped as well, so a curve that overshoots can't push the effect
    // beyond _min and _max.
    Apply(panel, Lerp(_min, _max, std::clamp(function.Evaluate(share), 0.f, 1.f)));
}

void ScaleAlpha::Apply(Node* panel, float value) { GraphicExtensions::SetAlpha(panel->GetComponent<Graphic>(), value); }

void ScaleXY::Apply(Node* panel, float value) { panel->SetLocalScale({value, value, panel->LocalScale().Z}); }

// ---- Looks

void MimicGraphic::OnCreate()
{
    if (_targetGraphic)
        MimicProperties();
    else
        Log::Error("Target Graphic is not set");
}

void MimicGraphic::MimicProperties()
{
    // Runs at creation and in every late update, and needs a graphic on both sides. Each flag
    // copies its own group of properties and leaves the others alone.
    auto const own = GetComponent<Graphic>();
    auto const target = _targetGraphic.Get();
    if (!own || !target)
        return;
    if (_mimicColor)
        own->SetColor(target->Color());
    // Comes after the colour, so that alpha can be copied alone, keeping the graphic's own colour.
    if (_mimicAlpha)
        own->SetAlpha(target->Color().A);
    if (_mimicEnabled)
        own->SetEnabled(target->IsEnabled());
    if (_mimicRaycastTarget)
        own->CatchesPointer = target->CatchesPointer;
    if (_mimicRectTransform) {
        auto const node = target->GetNode();
        GetNode()->SetLocalPosition(node->LocalPosition());
        GetNode()->SetSizeDelta(node->SizeDelta());
        GetNode()->SetLocalScale(node->LocalScale());
        GetNode()->SetEulerAngles(node->EulerAngles());
    }
    // Text properties are copied only if both graphics are labels. A cast of any other kind gives
    // null and skips the block.
    auto const label = dynamic_cast<Label*>(own);
    if (auto const other = dynamic_cast<Label*>(target); label && other) {
        auto const& look = other->Style();
        // Works on a copy of the label's own style, so what isn't mimicked survives, and sets it
        // once with all the changes.
        auto style = label->Style();
        if (_mimicFontSize)
            style.Size = look.Size;
        if (_mimicFontStyle)
            std::tie(style.Weight, style.IsItalic) = std::tie(look.Weight, look.IsItalic);
        if (_mimicTextAlignment)
            std::tie(style.Align, style.VerticalAlign) = std::tie(look.Align, look.VerticalAlign);
        if (_mimicOverflowSettings)
            std::tie(style.Overflow, style.Wraps) = std::tie(look.Overflow, look.Wraps);
        label->SetStyle(style);
        if (_mimicFontColor)
            label->SetColor(other->Color());
    }
    if (!_mimicSpriteOrTexture)
        return;
    // Both sides must be of the same kind: an Image takes nothing from a RawImage, nor the other
    // way round.
    if (auto const image = dynamic_cast<Image*>(own); image && dynamic_cast<Image*>(target))
        image->SetSprite(static_cast<Image*>(target)->GetSprite());
    if (auto const image = dynamic_cast<RawImage*>(own); image && dynamic_cast<RawImage*>(target))
        image->SetTexture(static_cast<RawImage*>(target)->GetTexture());
}

void MimicTargetAlpha::OnUpdate()
{
    // Copies only the alpha; the graphic keeps its own colour. Without a target the last alpha
    // stays.
    if (_targetImage)
        GraphicExtensions::SetAlpha(GetComponent<Graphic>(), _targetImage->Color().A);
}

// ---- TrailText

void TrailText::Follow()
{
    if (!_rectTransform || !_trailText)
        return;
    auto x = _trailText->PreferredWidth();
    auto y = _rectTransform->AnchoredPosition().Y;
    // Once the input has reached a second line, the place is fixed at _maxX instead of following
    // the text's width.
    if (_inputField && _useMaxX && _trailText->LineCount() >= 2)
        x = _maxX;
    // Any offset other than zero on both axes replaces y, even if its own y is 0: an offset of (8,
    // 0) moves x by 8 and sets y to 0. A zero offset keeps the present y.
    if (_paddingOffset != Vec2{}) {
        x += _paddingOffset.X;
        y = _paddingOffset.Y;
    }
    // The limits come after the offset, so it can't push the node past them. If both are on, the
    // smaller one wins: a field 300 wide and a node 20 wide allow 280, and a _maxX of 250 lowers
    // that to 250.
    if (_useInputFieldTextAreaLimit && _inputField)
        x = std::min(x, _inputField->GetNode()->Width() - _rectTransform->Width());
    if (_useMaxX)
        x = std::min(x, _maxX);
    _rectTransform->SetAnchoredPosition({x, y});
}

// ---- For templates

MemberTable const& PageTransition::Members()
{
    static auto const table = MemberTable::Of<PageTransition>({
        Field<&PageTransition::_min>(),
        Field<&PageTransition::_max>(),
        Field<&PageTransition::_displacementMin>(),
        Field<&PageTransition::_displacementMax>(),
        Field<&PageTransition::function>(),
    });
    return table;
}

MemberTable const& MimicGraphic::Members()
{
    static auto const table = MemberTable::Of<MimicGraphic>({
        Field<&MimicGraphic::_targetGraphic>(),
        Field<&MimicGraphic::_mimicColor>(),
        Field<&MimicGraphic::_mimicAlpha>(),
        Field<&MimicGraphic::_mimicEnabled>(),
        Field<&MimicGraphic::_mimicRectTransform>(),
        Field<&MimicGraphic::_mimicRaycastTarget>(),
        Field<&MimicGraphic::_mimicSpriteOrTexture>(),
        Field<&MimicGraphic::_mimicFontSize>(),
        Field<&MimicGraphic::_mimicFontStyle>(),
        Field<&MimicGraphic::_mimicFontColor>(),
        Field<&MimicGraphic::_mimicTextAlignment>(),
        Field<&MimicGraphic::_mimicOverflowSettings>(),
    });
    return table;
}

MemberTable const& MimicTargetAlpha::Members()
{
    static auto const table = MemberTable::Of<MimicTargetAlpha>({Field<&MimicTargetAlpha::_targetImage>()});
    return table;
}

MemberTable const& TrailText::Members()
{
    static auto const table = MemberTable::Of<TrailText>({
        Field<&TrailText::_rectTransform>(),
        Field<&TrailText::_trailText>(),
        Field<&TrailText::_inputField>().Optional(),
        Field<&TrailText::_paddingOffset>(),
        Field<&TrailText::_useMaxX>(),
        Field<&TrailText::_useInputFieldTextAreaLimit>(),
        Field<&TrailText::_maxX>(),
    });
    return table;
}

// PageTransition is absent because it is abstract; its two subclasses are registered and share its
// member table.
static ComponentType const Registered[] = {
    ComponentType::Add<ScaleAlpha>("ScaleAlpha"),
    ComponentType::Add<ScaleXY>("ScaleXY"),
    ComponentType::Add<MimicGraphic>("MimicGraphic"),
    ComponentType::Add<MimicTargetAlpha>("MimicTargetAlpha"),
    ComponentType::Add<TrailText>("TrailText"),
};

}
