/*
 * Components by which a node determines its own size. Neither overrides PlacesChildren, so a pass
 * runs them as controllers of their own node and never takes them for groups. The content fitter
 * does its work in the pass steps, while the aspect fitter leaves these empty and follows changes
 * of its rectangle and parent.
 */
#pragma once

#include "Stage/Layout/Layout.h"

namespace Lark::Stage {

enum class FitMode { Unconstrained, MinSize, PreferredSize };
EnumNames const& NamesOf(FitMode);

// Sizes its node to the layout size that the node's components request.
class ContentSizeFitter : public Component, public LayoutController {
public:
    static MemberTable const& Members();

    FitMode HorizontalFit() const { return _fits[0]; }
    FitMode VerticalFit() const { return _fits[1]; }
    void SetFit(FitMode horizontal, FitMode vertical);
    void SetHorizontalFit(FitMode fit) { SetFit(fit, _fits[1]); }
    void SetVerticalFit(FitMode fit) { SetFit(_fits[0], fit); }

    // A full pass calls this twice: once the node's requests are calculated, and again before its
    // children are placed.
    void SetLayoutHorizontal() override { Fit(0); }
    void SetLayoutVertical() override { Fit(1); }

protected:
    void OnEnable() override;
    void OnRectChanged() override;
    virtual void Fit(int axis);

private:
    // Index 0 is the width, 1 the height, like the axis of Fit.
    FitMode _fits[2] = {FitMode::Unconstrained, FitMode::Unconstrained};
};

enum class AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };
EnumNames const& NamesOf(AspectMode);

// Keeps width / height of its node.
class AspectRatioFitter : public Component, public LayoutController {
public:
    static MemberTable const& Members();

    AspectMode Mode() const { return _mode; }
    void SetMode(AspectMode mode);
    float AspectRatio() const { return _ratio; }
    void SetAspectRatio(float ratio);

    void SetLayoutHorizontal() override {}
    void SetLayoutVertical() override {}

protected:
    void OnEnable() override { Fit(); }
    void OnStart() override { Fit(); }
    void OnRectChanged() override { Fit(); }
    void OnParentChanged() override { Fit(); }

private:
    void Fit();

    AspectMode _mode = AspectMode::None;
    float _ratio = 1;
    // Set while Fit changes the node, so that callbacks raised by the change return at once.
    bool _isFitting = false;
};

}
