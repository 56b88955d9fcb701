#pragma once

#include "Stage/Layout/LayoutElement.h"

namespace Lark::Stage {

class Label;
class LinearLayoutGroup;

}

// Wishes for the size of a node that follow a text or another node. See ContentFitters.h for what sets sizes.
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

// What all those that follow a text have in common.
class TextLayoutElement : public Stage::LayoutElement {
public:
    static MemberTable const& Members();

    Stage::Label* Text() const; // The own node's unless it is set.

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

// As large as the text, up to a limit. -1 is none, and the element then says nothing of the text.
class TextLayoutMax : public TextLayoutElement {
public:
    static MemberTable const& Members();

    Stage::LayoutSize Sizes(int axis) const override;

private:
    float maxHeight = -1;
    float maxWidth = -1;
};

// Lets the layout group on its node win over all others there.
class PreferLayoutGroup : public Stage::Component, public Stage::LayoutSource {
public:
    Stage::LayoutSize Sizes(int axis) const override;
    int LayoutPriority() const override { return 100; }

protected:
    void OnEnable() override { Stage::Layout::MarkForRebuild(GetNode()); }
    void OnDisable() override { Stage::Layout::MarkForRebuild(GetNode()); }
};

}
