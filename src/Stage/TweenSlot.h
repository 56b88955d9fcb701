#pragma once

#include <utility>

#include "Stage/Tween.h"

namespace Lark::Stage {

// Holds at most one tween: assigning a new one kills the previous one without its callbacks.
//
//     _fade = Tweens::Fade(group, 1, 0.12f);
class TweenSlot {
public:
    TweenSlot& operator=(TweenPtr tween)
    {
        Kill();
        _tween = std::move(tween);
        return *this;
    }
    void Kill()
    {
        if (auto const tween = std::exchange(_tween, {}))
            tween->Kill();
    }
    bool IsActive() const { return _tween && _tween->IsActive(); }

private:
    TweenPtr _tween;
};

}
