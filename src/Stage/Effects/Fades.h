#pragma once

#include "Stage/ControlEvent.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Image.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

// Fades its node's group in each time it is switched on, and out when told so.
class FadeCanvasGroup : public Component {
public:
    static MemberTable const& Members();

    // Then the template's actions run; without any the node is switched off.
    void FadeOutAndToggleActive();

protected:
    void OnEnable() override;

private:
    void FadeTo(float alpha, std::function<void()> whenDone = {});

    bool _fadeInOnEnable = false;
    float _fadeDuration = 0.75f;
    ControlEvent<> _onCompleteAction;
    TweenPtr _fade;
};

// Lets its node grow to its full size each time it is switched on, as popups do.
class GrowOnEnable : public Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;

private:
    float _fromScale = 0.94f;
    float _duration = 0.24f;
    TweenSlot _growth;
};

// Shows its node's image and fades it out, each time it is switched on.
class FadeImageOnEnable : public Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    float _fadeDuration = 0.75f;
    Handle<Image> _img;
    Color _initialColor;
    TweenPtr _fade;
};

}
