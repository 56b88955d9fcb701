#pragma once

#include <functional>

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

// An overlay that slides up over the whole screen as soon as it is opened.
class SlideOverlay : public Stage::Component {
public:
    static MemberTable const& Members();

    void Close(bool skipAnimation = false, std::function<void()> callback = {});
    void Release(std::function<void()> callback = {});

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void InitRootObject();
    float EndOffset() const;

    Handle<Stage::Node> _root; // Holds all that the overlay shows.
    bool _noRootResize = false; // Keeps its size and only lengthens its top edge.
    float _yEndPosOffsetBase = 0; // Where the root rests.
    float _yEndPosOffsetMax = 0;  // Added on screens of more than 1920 pixels.
    float _openingDelay = 0.5f;
    Stage::Ease _easing = Stage::Ease::OutCubic;
    Stage::Vec2 _sizeDelta; // Of the screen, in units.
    Stage::Vec2 _initialOffsetMax;
    Stage::Vec2 _initialSizeDelta;
    Stage::TweenSlot _slide;
};

}
