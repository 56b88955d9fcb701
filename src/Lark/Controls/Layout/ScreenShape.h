#pragma once

#include "Core/Event.h"
#include "Lark/Shell/Display/SafeAreaPanel.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"

namespace Lark::Stage {

class LayoutElement;

}

// Elements whose place or size depends on the shape of the screen.
namespace Lark::Controls {

// A bar at least as high as the safe area inset at its edge.
class AutoMinHeightFromSafeAreaType : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override { _safeAreaChange.End(); }

private:
    void Update();

    Handle<Stage::LayoutElement> _layoutElement;
    Shell::SafeAreaPanel::Type _safeAreaType = Shell::SafeAreaPanel::Type::Bottom;
    float _minHeight = 0;
    Subscription _safeAreaChange;
};

// A height for short screens, one for tall ones, and one for very tall ones if wanted.
class AspectRatioPositioner : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;

private:
    float _shortDeviceLocalY = 0;
    float _tallDeviceLocalY = 0;
    float _extraTallDeviceLocalY = 0;
    bool _utilizeExtraTallSetting = false;
    Handle<Stage::Node> _rect; // Defaults to this node.
};

// Grows with the screen, from one shape to another.
class LerpHeightWithAspectRatio : public Stage::Component {
public:
    static MemberTable const& Members();

    void Refresh();

protected:
    void OnEnable() override { Refresh(); }

private:
    float _minAspectRatio = 1.77f;
    float _maxAspectRatio = 2.165f;
    float _minHeight = 0;
    float _maxHeight = 0;
};

// A button at the lower edge with its text, in one of two forms.
class BottomButtonAspectRatioFitter : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnStart() override;

private:
    float _aspectRatio = 0; // Up to which the lower form counts.
    Handle<Stage::Node> _buttonRect;
    Handle<Stage::LayoutElement> _buttonLayoutElement;
    Handle<Stage::Node> _textRect;
    Stage::Vec2 _higherAspectRatioTextPosition;
    float _higherAspectRatioButtonHeight = 0;
    Stage::Vec2 _lowerAspectRatioTextPosition;
    float _lowerAspectRatioButtonHeight = 0;
};

}
