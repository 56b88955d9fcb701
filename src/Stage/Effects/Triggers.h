#pragma once

#include "Core/Task.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Camera.h"
#include "Stage/Drawing/Canvas.h"

namespace Lark::Stage {

// Fires only after a number of clicks, with no time limit: for hidden features.
class MultiClickButton : public Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    void OnClick();

    Handle<Button> _buttonRef;
    int _requiredClicks = 10;
    ControlEvent<> _onClick;
    bool _resetAfterRealClick = true; // Else every further click acts.
    int _clicks = 0;
};

// Fires once when its node has scrolled into view. The horizontal position is ignored.
class TriggerWhenInViewport : public Component {
public:
    static MemberTable const& Members();

    // At once when it is in view already. A canvas that goes or is disabled ends the watch.
    void Setup(std::function<void()> action, Camera* cam, Canvas* parentCanvas);

private:
    Task<> Watch(std::function<void()> action, Handle<Camera> cam, Handle<Canvas> parentCanvas);

    int _checkPeriod = 150; // Milliseconds.
};

}
