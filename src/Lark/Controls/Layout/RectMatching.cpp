/*
 * Places and sizes nodes after another node or after the pixels of a picture. The components
 * derived from Follower do their work in Follow, while MatchYPosition works in each update,
 * TiledIcon once on creation, and the interpolation when it is enabled or its rectangle changes.
 * Sizes taken from another node go through ScaleRatio, which converts between differently scaled
 * parts of the tree. PictureSize reports zero where there is no picture, and its callers then
 * leave the node alone.
 */
#include "Lark/Controls/Layout/RectMatching.h"

#include <algorithm>
#include <cmath>

#include "Stage/Drawing/Image.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TransformExtensions.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// How much larger a unit of the target is on the screen; 0 where there is no telling.
Vec2 ScaleRatio(Node const* target, Node const* own)
{
    // Maps the origin and a unit step along each axis to the world. Subtracting the origin removes
    // the position, and taking the length removes the rotation, which leaves the scale of each
    // axis.
    auto const scaleOf = [](Node const* node) {
        auto const origin = node->ToWorld({});
        return Vec2{(node->ToWorld({1, 0}) - origin).Length(), (node->ToWorld({0, 1}) - origin).Length()};
    };
    auto const a = scaleOf(target);
    auto const b = scaleOf(own);
    // A target scaled by 2 and an own node scaled by 0.5 give 4, so 100 units of the target span
    // 400 of this node's. An own axis scaled to zero gives 0 instead of a division by zero.
    return {b.X > 0 ? a.X / b.X : 0, b.Y > 0 ? a.Y / b.Y : 0};
}

// In pixels; nothing for a graphic without a picture.
Vec2 PictureSize(Graphic const* graphic)
{
    // A cast of null gives null, so a missing graphic falls through both checks to the zero size.
    if (auto const raw = dynamic_cast<RawImage const*>(graphic); raw && raw->GetTexture())
        return raw->GetTexture()->Size();
    if (auto const image = dynamic_cast<Image const*>(graphic); image && image->GetSprite())
        return image->GetSprite()->Size;
    return {};
}

}

// ---- MatchRectTransform

void MatchRectTransform::Follow()
{
    // The offset is added after scaling and so counts in this node's units: a target of 100 at a
    // ratio of 2 with an offset of 10 gives 210.
    auto const size = _target->SizeDelta() * ScaleRatio(_target.Get(), GetNode()) + _sizeOffset;
    if (_useWorldPos) {
        // With both anchors in one point the parent's size adds nothing, so the size delta is the
        // whole size.
        _rectTransform->SetAnchors({0, 0}, {0, 0});
        _rectTransform->SetPivot(_target->Pivot());
        _rectTransform->SetSizeDelta(size);
        _rectTransform->SetWorldPosition(_target->WorldPosition());
        // Comes last, since setting the world position would overwrite an offset applied before
        // it.
        _rectTransform->SetAnchoredPosition(_rectTransform->AnchoredPosition() + _offset);
    } else {
        // The target's anchors and anchored position are taken over as numbers, which here count
        // from this node's own parent. Unlike the branch above, this one leaves the pivot alone.
        _rectTransform->SetAnchors(_target->AnchorMin(), _target->AnchorMax());
        _rectTransform->SetSizeDelta(size);
        _rectTransform->SetAnchoredPosition(_target->AnchoredPosition() + _offset);
    }
}

MemberTable const& MatchRectTransform::Members()
{
    static auto const table = MemberTable::Of<MatchRectTransform>({
        Field<&MatchRectTransform::_rectTransform>(),
        Field<&MatchRectTransform::_target>(),
        Field<&MatchRectTransform::_offset>(),
        Field<&MatchRectTransform::_sizeOffset>(),
        Field<&MatchRectTransform::_useWorldPos>(),
    });
    return table;
}

// ---- MatchRectTransformDimensions

void MatchRectTransformDimensions::Follow()
{
    if (!_rectTransform || !_target)
        return;
    if (_matchAnchor)
        _rectTransform->SetAnchors(_target->AnchorMin(), _target->AnchorMax());
    // The offset is added before scaling and so counts in the target's units, unlike in
    // MatchRectTransform: 100 with an offset of 10 at a ratio of 2 gives 220.
    auto const size = (_target->SizeDelta() + _offset) * ScaleRatio(_target.Get(), GetNode());
    auto const present = _rectTransform->SizeDelta();
    // An axis that is not matched gets its present value back.
    _rectTransform->SetSizeDelta({_xAxis ? size.X : present.X, _yAxis ? size.Y : present.Y});
}

MemberTable const& MatchRectTransformDimensions::Members()
{
    static auto const table = MemberTable::Of<MatchRectTransformDimensions>({
        Field<&MatchRectTransformDimensions::_rectTransform>(),
        Field<&MatchRectTransformDimensions::_target>(),
        Field<&MatchRectTransformDimensions::_xAxis>(),
        Field<&MatchRectTransformDimensions::_yAxis>(),
        Field<&MatchRectTransformDimensions::_offset>(),
        Field<&MatchRectTransformDimensions::_matchAnchor>(),
    });
    return table;
}

// ---- MatchYPosition

void MatchYPosition::OnUpdate()
{
    if (_target)
        GetNode()->SetWorldPosition({GetNode()->WorldPosition().X, _target->WorldPosition().Y});
}

MemberTable const& MatchYPosition::Members()
{
    static auto const table = MemberTable::Of<MatchYPosition>({Field<&MatchYPosition::_target>()});
    return table;
}

// ---- FitTextureInRect

void FitTextureInRect::OnEnable()
{
    if (!_graphic)
        _graphic = Handle<Graphic>(GetComponent<Graphic>());
    if (!_imageRect)
        _imageRect = Handle<Node>(GetNode());
    // Forgets the last fit, so that the next Follow sizes the picture again even if neither it nor
    // the frame has changed. This precedes the base call so that it already holds should following
    // start there.
    _fittedPixels = {};
    Follower::OnEnable();
}

void FitTextureInRect::Follow()
{
    auto const pixels = PictureSize(_graphic.Get());
    // A picture that is not there yet is tried again at the next Follow. The check also keeps the
    // division by the diagonal below from dividing by zero.
    if (!_imageRect || !_fittingRect || pixels == Vec2())
        return;
    auto const frame = _fittingRect->SizeDelta();
    // Both values must be unchanged to skip the work; a new picture in the same frame still has to
    // be fitted.
    if (pixels == _fittedPixels && frame == _fittedFrame)
        return;
    _fittedPixels = pixels;
    _fittedFrame = frame;
    _imageRect->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    _imageRect->SetAnchoredPosition({});
    // A picture of 400 by 300 has a diagonal of 500. In a frame of 200 by 250 at a _fitPercentage
    // of 1 the factor is 200 / 500 = 0.4, which gives 160 by 120 with a diagonal of 200. The share
    // is thus a factor, with 1 for the full fit.
    _imageRect->SetSizeDelta(pixels * (_fitPercentage * std::min(frame.X, frame.Y) / pixels.Length()));
}

MemberTable const& FitTextureInRect::Members()
{
    // The two optional fields are those that OnEnable fills in from this node.
    static auto const table = MemberTable::Of<FitTextureInRect>({
        Field<&FitTextureInRect::_graphic>().Optional(),
        Field<&FitTextureInRect::_imageRect>().Optional(),
        Field<&FitTextureInRect::_fittingRect>(),
        Field<&FitTextureInRect::_fitPercentage>(),
    });
    return table;
}

// ---- TiledIcon

void TiledIcon::OnCreate()
{
    auto const image = GetComponent<Image>();
    auto const pixels = PictureSize(image);
    auto const size = GetNode()->Size();
    // Also covers a node without an Image, whose picture size is zero, so image is not null below.
    if (pixels == Vec2() || size.X <= 0 || size.Y <= 0)
        return;
    image->SetType(ImageType::Tiled);
    // Uses the size from before the node grows, so that it describes a single tile: 64 pixels over
    // 32 units give 2.
    image->SetPixelsPerUnitMultiplier(_tileHorizontally ? pixels.X / size.X : pixels.Y / size.Y);
    auto const delta = GetNode()->SizeDelta();
    auto const count = float(_tileCount);
    // Multiplies the present size delta, so running this twice would tile twice. With three tiles
    // a delta of 32 becomes 96; the other axis is kept.
    GetNode()->SetSizeDelta(_tileHorizontally ? Vec2{delta.X * count, delta.Y} : Vec2{delta.X, delta.Y * count});
}

MemberTable const& TiledIcon::Members()
{
    static auto const table = MemberTable::Of<TiledIcon>({
        Field<&TiledIcon::_tileHorizontally>(),
        Field<&TiledIcon::_tileCount>(),
    });
    return table;
}

// ---- InterpolatePixelsPerUnitMultiplierWithHeight

void InterpolatePixelsPerUnitMultiplierWithHeight::OnRectChanged()
{
    if (!_rect || !_image)
        return;
    auto const range = _maxHeight - _minHeight;
    // From heights of 100 to 300, a height of 150 gives a share of 0.25, and values of 1 to 3 then
    // give 1.5. Heights outside the range take the nearer end value, and an empty range takes
    // _minValue.
    auto const share = range == 0 ? 0 : std::clamp((_rect->SizeDelta().Y - _minHeight) / range, 0.f, 1.f);
    _image->SetPixelsPerUnitMultiplier(Lerp(_minValue, _maxValue, share));
}

MemberTable const& InterpolatePixelsPerUnitMultiplierWithHeight::Members()
{
    using Interpolation = InterpolatePixelsPerUnitMultiplierWithHeight;
    static auto const table = MemberTable::Of<Interpolation>({
        Field<&Interpolation::_rect>(),
        Field<&Interpolation::_image>(),
        Field<&Interpolation::_minHeight>(),
        Field<&Interpolation::_maxHeight>(),
        Field<&Interpolation::_minValue>(),
        Field<&Interpolation::_maxValue>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<MatchRectTransform>("MatchRectTransform"),
    ComponentType::Add<MatchRectTransformDimensions>("MatchRectTransformDimensions"),
    ComponentType::Add<MatchYPosition>("MatchYPosition"),
    ComponentType::Add<FitTextureInRect>("FitTextureInRect"),
    ComponentType::Add<TiledIcon>("TiledIcon"),
    ComponentType::Add<InterpolatePixelsPerUnitMultiplierWithHeight>("InterpolatePixelsPerUnitMultiplierWithHeight"),
};

}
