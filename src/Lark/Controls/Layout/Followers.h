#pragma once

#include "Stage/Follower.h"
#include "Stage/Tween.h"

namespace Lark::Stage {

class EditableText;
class Graphic;
class Label;

}

// Components that track the state of another node.
namespace Lark::Controls {

// Fades or scales the pages of the SnapPager on its node by their distance from the middle.
class PageTransition : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnStart() override;

private:
    void OnTransition(Stage::Node* panel, float displacement);
    virtual void Apply(Stage::Node* panel, float value) = 0;

    float _min = 0; // Of the effect.
    float _max = 1;
    float _displacementMin = 0;
    float _displacementMax = 0;
    Stage::AnimationCurve function = Stage::AnimationCurve::Linear(0, 0, 1, 1);
};

class ScaleAlpha : public PageTransition {
public:
    static MemberTable const& Members() { return PageTransition::Members(); }

private:
    void Apply(Stage::Node* panel, float value) override;
};

class ScaleXY : public PageTransition {
public:
    static MemberTable const& Members() { return PageTransition::Members(); }

private:
    void Apply(Stage::Node* panel, float value) override;
};

// Makes the graphic on its node look like another one.
class MimicGraphic : public Stage::Component {
public:
    static MemberTable const& Members();

    void MimicProperties();

protected:
    void OnCreate() override;
    void OnLateUpdate() override { MimicProperties(); }

private:
    Handle<Stage::Graphic> _targetGraphic;
    bool _mimicColor = false;
    bool _mimicAlpha = false;
    bool _mimicEnabled = false;
    bool _mimicRectTransform = false;
    bool _mimicRaycastTarget = false;
    bool _mimicSpriteOrTexture = false;
    bool _mimicFontSize = false;
    bool _mimicFontStyle = false;
    bool _mimicFontColor = false;
    bool _mimicTextAlignment = false;
    bool _mimicOverflowSettings = false;
};

class MimicTargetAlpha : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnUpdate() override;

private:
    Handle<Stage::Graphic> _targetImage;
};

// Keeps something just behind the end of a text.
class TrailText : public Stage::Follower {
public:
    static MemberTable const& Members();

private:
    void Follow() override;

    Handle<Stage::Node> _rectTransform;
    Handle<Stage::Label> _trailText;
    Handle<Stage::EditableText> _inputField;
    Stage::Vec2 _paddingOffset; // Its y is the place's own.
    bool _useMaxX = false;
    bool _useInputFieldTextAreaLimit = false;
    float _maxX = 0;
};

}
