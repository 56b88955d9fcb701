/*
 * Slides a pooled overlay up from below the screen when it is enabled and down again on Close.
 * Each opening first restores the root's measures from OnCreate, fits it to the canvas and puts it
 * out of sight, then starts the tween. Closing ends in Release, which returns the overlay to the
 * pool and only then calls the callback.
 */
#include "Lark/Controls/Overlays/SlideOverlay.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void SlideOverlay::OnCreate()
{
    _initialOffsetMax = _root->OffsetMax();
    _initialSizeDelta = _root->SizeDelta();
}

void SlideOverlay::OnEnable()
{
    InitRootObject();
    _slide = Tweens::LocalY(_root.Get(), EndOffset(), 0.4f)->SetDelay(_openingDelay)->SetEase(_easing)->SetSnapping();
}

float SlideOverlay::EndOffset() const
{
    return _yEndPosOffsetBase + (GetScene().Screen().Height > 1920 ? _yEndPosOffsetMax : 0);
}

void SlideOverlay::InitRootObject()
{
    // Without this reset the offset added below would add up each time the overlay is enabled
    // again.
    _root->SetSizeDelta(_initialSizeDelta);
    _root->SetOffsetMax(_initialOffsetMax);

    Vec2 reference{1080, 1920};
    _sizeDelta = reference;
    if (auto const canvas = GetNode()->GetComponentInParent<Canvas>()) {
        reference = canvas->RootCanvas()->ReferenceSize();
        _sizeDelta = {reference.X, canvas->RootCanvas()->GetNode()->Height()};
    }
    if (!_noRootResize)
        _root->SetSize(_sizeDelta);
    else if (EndOffset() != 0)
        _root->SetOffsetMax(_root->OffsetMax() + Vec2{0, EndOffset()});
    // A tenth more than the height leaves a margin: at 1920 the root starts at -2112. The larger
    // of the two heights counts, in case the canvas is lower than its reference.
    _root->SetLocalPosition({0, -1.1f * std::max(_sizeDelta.Y, reference.Y)});
}

void SlideOverlay::Close(bool skipAnimation, std::function<void()> callback)
{
    if (skipAnimation) {
        Release(std::move(callback));
        return;
    }
    // Release gets its own copy of the callback, so killing this tween there can't destroy the one
    // it is about to call.
    _slide = Tweens::LocalY(_root.Get(), -1.1f * _sizeDelta.Y, 0.4f)
                 ->SetDelay(0.2f)
                 ->SetEase(_easing)
                 ->SetOwner(this)
                 ->OnComplete([this, callback = std::move(callback)] { Release(callback); });
}

void SlideOverlay::Release(std::function<void()> callback)
{
    _slide.Kill();
    PoolingSystem::Release(this);
    if (callback)
        callback();
}

MemberTable const& SlideOverlay::Members()
{
    static auto const table = MemberTable::Of<SlideOverlay>({
        Field<&SlideOverlay::_root>(),
        Field<&SlideOverlay::_noRootResize>(),
        Field<&SlideOverlay::_yEndPosOffsetBase>(),
        Field<&SlideOverlay::_yEndPosOffsetMax>(),
        Field<&SlideOverlay::_openingDelay>(),
        Field<&SlideOverlay::_easing>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<SlideOverlay>("SlideOverlay");

}
