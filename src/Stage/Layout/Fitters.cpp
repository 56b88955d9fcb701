/*
 * Fits nodes in two ways. ContentSizeFitter only marks its node, and the layout pass calls Fit
 * when the requested sizes have been calculated. AspectRatioFitter needs no pass: its setters and
 * callbacks work out the size at once.
 */
#include "Stage/Layout/Fitters.h"

#include <algorithm>

namespace Lark::Stage {

void ContentSizeFitter::SetFit(FitMode horizontal, FitMode vertical)
{
    _fits[0] = horizontal;
    _fits[1] = vertical;
    Layout::MarkForRebuild(GetNode());
}

void ContentSizeFitter::OnEnable() { Layout::MarkForRebuild(GetNode()); }

void ContentSizeFitter::OnRectChanged()
{
    // A size set by the running pass, Fit's own included, must not queue another round.
    if (!Layout::IsRunning())
        Layout::MarkForRebuild(GetNode());
}

void ContentSizeFitter::Fit(int axis)
{
    if (_fits[axis] == FitMode::Unconstrained)
        return;
    GetNode()->SetSizeAlong(axis,
        _fits[axis] == FitMode::MinSize ? Layout::MinSize(GetNode(), axis) : Layout::PreferredSize(GetNode(), axis));
}

void AspectRatioFitter::SetMode(AspectMode mode)
{
    _mode = mode;
    Fit();
}

void AspectRatioFitter::SetAspectRatio(float ratio)
{
    // The negated test refuses NaN along with zero and negative ratios; Fit divides by the ratio.
    if (ratio == _ratio || !(ratio > 0))
        return;
    _ratio = ratio;
    Fit();
}

void AspectRatioFitter::Fit()
{
    // Setting the size below can lead back here through OnRectChanged.
    if (_isFitting || !IsEnabled())
        return;
    _isFitting = true;
    auto const node = GetNode();
    switch (_mode) {
    case AspectMode::None:
        break;
    case AspectMode::WidthControlsHeight:
        node->SetHeight(node->Width() / _ratio);
        break;
    case AspectMode::HeightControlsWidth:
        node->SetWidth(node->Height() * _ratio);
        break;
    case AspectMode::FitInParent:
    case AspectMode::EnvelopeParent: {
        auto const parent = node->Parent();
        if (!parent)
            break;
        // Stretched, so that a change of the parent reaches it.
        node->SetAnchors({0, 0}, {1, 1});
        node->SetAnchoredPosition({});
        auto const size = parent->Size();
        // In a 200 x 100 parent with ratio 1, the full height would give a width of 100, which is
        // less than 200. Enveloping therefore takes the width and gets 200 x 200; fitting takes
        // the height and gets 100 x 100.
        bool const isWidthGiven = (size.Y * _ratio < size.X) == (_mode == AspectMode::EnvelopeParent);
        node->SetSize(isWidthGiven ? Vec2{size.X, size.X / _ratio} : Vec2{size.Y * _ratio, size.Y});
        break;
    }
    }
    _isFitting = false;
}

}
