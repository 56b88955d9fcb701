#pragma once

#include <string_view>
#include <vector>

#include "Core/Task.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Stage/Follower.h"
#include "Stage/Layout/Layout.h"

namespace Lark::Stage {

class Label;
class LayoutElement;

}

// Size fitters for cases that ContentSizeFitter doesn't cover. LayoutElements.h has components that only request a
// size.
namespace Lark::Controls {

// A size fitter with limits, or one that fills at least its parent.
class CustomContentSizeFitter : public Stage::Component, public Stage::LayoutController {
public:
    static MemberTable const& Members();

    enum class FitMode { Unconstrained, MinSize, PreferredSize, PreferredSizeWithLimits, EnvelopeParent };

    FitMode HorizontalFit() const { return m_HorizontalFit; }
    FitMode VerticalFit() const { return m_VerticalFit; }
    void SetHorizontalFit(FitMode fit);
    void SetVerticalFit(FitMode fit);
    float GetMaxSize() const { return _maxSize; }
    void SetMaxSize(float size); // 0 = no limit.
    void SetDirty();

    void SetLayoutHorizontal() override { Fit(0, m_HorizontalFit); }
    void SetLayoutVertical() override { Fit(1, m_VerticalFit); }

protected:
    void OnEnable() override { SetDirty(); }
    void OnDisable() override { Stage::Layout::MarkForRebuild(GetNode()); }
    void OnRectChanged() override;

private:
    void Fit(int axis, FitMode mode);

    FitMode m_HorizontalFit = FitMode::Unconstrained;
    FitMode m_VerticalFit = FitMode::Unconstrained;
    float _minSize = 0;
    float _maxSize = 0;
};
EnumNames const& NamesOf(CustomContentSizeFitter::FitMode);

// Copies its node's size to another node whenever it changes.
class ParentContentSizeFitter : public Stage::Component {
public:
    static MemberTable const& Members();

    Task<> SetDirty(); // Has the layout root laid out again.

protected:
    void OnCreate() override;
    void OnRectChanged() override;

private:
    Handle<Stage::Node> _sourceRect; // Defaults to this node.
    Handle<Stage::Node> _rectToAdjust;
    Handle<Stage::LayoutElement> _layoutToAdjust;
    Handle<Stage::Node> _layoutRoot;
    bool _setX = false;
    bool _setY = false;
};

// Keeps an element at least as high as another node.
class ElementHeightToMinHeight : public Stage::Follower {
public:
    static MemberTable const& Members();

private:
    void Follow() override;

    Handle<Stage::Node> _targetElement;
    Handle<Stage::LayoutElement> _targetLayoutElement;
    float _heightOffset = 0;
};

// As high as all of its texts. Call it after they were set.
class ElementSizeByTextContentScaler : public Stage::Component {
public:
    static MemberTable const& Members();

    void UpdateLayout();

private:
    float _baseHeight = 0;
    Handle<Stage::Node> _rect;
    std::vector<Handle<Stage::Label>> _texts;
};

// A background whose width depends on the number of characters rather than their widths, so that it doesn't jitter
// during typing.
class TextBackgroundScaler : public Stage::Component {
public:
    static MemberTable const& Members();

    void UpdateSize(std::string_view text);

private:
    float _horizontalBaseSize = 0;
    float _verticalBaseSize = 0;
};

// Moves an edge of a list by the size of other elements: the upper or the lower one inwards, the left or the right one
// outwards. Call it after they have changed.
class ListScrollRectLayoutFitter : public Stage::Component {
public:
    static MemberTable const& Members();

    void CalculateLayout();

private:
    Handle<Stage::Node> _scrollRectTransform;
    std::vector<Handle<Stage::Node>> _elementsForOffset;
    float _padding = 0;
    Direction _directionToFit = Direction::Up; // The edge.
};

}
