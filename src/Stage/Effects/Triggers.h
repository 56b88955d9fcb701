#pragma once

#include "Core/Task.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Camera.h"
#include "Stage/Drawing/Canvas.h"

namespace Lark::Stage {

// Acts only after a number of clicks, however long they take: for what isn't meant to be found.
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

// Acts once its node has come into view, beside it counting as in view.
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
