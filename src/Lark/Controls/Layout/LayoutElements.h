#pragma once

#include "Stage/Layout/LayoutElement.h"

namespace Lark::Stage {

class Label;
class LinearLayoutGroup;

}

// Layout elements that request a size based on a text or another node. ContentFitters.h has components that set sizes.
namespace Lark::Controls {

// At least as large as another node was when this one was last laid out.
class AutoLayoutElement : public Stage::LayoutElement {
public:
    static MemberTable const& Members();

    void Fit();

    Stage::Node* TargetRectTransform() const { return _targetRectTransform.Get(); }
    void SetTargetRectTransform(Stage::Node* target);
    bool AutoFitHorizontal() const { return _autoFitHorizontal; }
    void SetAutoFitHorizontal(bool fits);
    bool AutoFitVertical() const { return _autoFitVertical; }
    void SetAutoFitVertical(bool fits);

protected:
    void OnCreate() override { Fit(); }
    void OnStart() override { Fit(); }
    void OnEnable() override;
    void OnRectChanged() override { Fit(); }
    void OnBeforeParentChanged() override { Fit(); }

private:
    Handle<Stage::Node> _targetRectTransform;
    bool _autoFitHorizontal = false;
    bool _autoFitVertical = false;
};

// Base class of the layout elements that are sized by a text.
class TextLayoutElement : public Stage::LayoutElement {
public:
    static MemberTable const& Members();

    Stage::Label* Text() const; // Defaults to this node's.

private:
    Handle<Stage::Label> _text;
};

// Never lower than the text.
class AutoMinHeightFromTextLayoutElement : public TextLayoutElement {
public:
    Stage::LayoutSize Sizes(int axis) const override;
};

// Never narrower than the text in one line.
class AutoMinWidthFromTextLayoutElement : public TextLayoutElement {
public:
    Stage::LayoutSize Sizes(int axis) const override;
};

// As large as the text, up to a limit. With a limit of -1 the element requests no size.
class TextLayoutMax : public TextLayoutElement {
public:
    static MemberTable const& Members();

    Stage::LayoutSize Sizes(int axis) const override;

private:
    float maxHeight = -1;
    float maxWidth = -1;
};

// Gives the layout group on its node priority over the node's other layout components.
class PreferLayoutGroup : public Stage::Component, public Stage::LayoutSource {
public:
    Stage::LayoutSize Sizes(int axis) const override;
    int LayoutPriority() const override { return 100; }

protected:
    void OnEnable() override { Stage::Layout::MarkForRebuild(GetNode()); }
    void OnDisable() override { Stage::Layout::MarkForRebuild(GetNode()); }
};

}
