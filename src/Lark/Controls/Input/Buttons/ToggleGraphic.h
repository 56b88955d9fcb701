#pragma once

#include <vector>

#include "Core/Record.h"
#include "Stage/Color.h"
#include "Stage/Input/Pointer.h"
#include "Stage/Tween.h"

namespace Lark::Stage {

class Toggle;

}

namespace Lark::Controls {

enum class TransitionType { None = 0, Fade = 1, Scale = 2, ColorChange = 3 };
EnumNames const& NamesOf(TransitionType);

// Fades, scales or colours a graphic when its toggle changes. Toggling back midway reverses from the current state.
class ToggleGraphic : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void DoStateTransition(bool state);
    void SetTargetProperty(float value);
    float GetTargetProperty() const;

    Handle<Stage::Toggle> _toggle;
    Handle<Stage::Graphic> _targetGraphic;
    TransitionType _transitionType = TransitionType::None;
    float _transitionDuration = 0.24f;
    Stage::Ease _transitionEase = Stage::Ease::Linear;
    bool _setStateOnTransition = false; // The graphic is only there while the toggle is on.
    Stage::Color _baseColor;
    Stage::Color _toggledColor;
    bool _excludeAlpha = false;
};

// Gives graphics the colour of one of two states.
class ToggleChangeColor : public Stage::Component {
public:
    static MemberTable const& Members();

    void OnToggled(bool isOn);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Stage::Color _colorOn = Stage::Color::Black();
    Stage::Color _colorOff{1, 0, 0, 1};
    std::vector<Handle<Stage::Graphic>> _graphics;
    Handle<Stage::Toggle> _toggle; // Defaults to the one on its node.
};

// How a graphic looks when its control is disabled.
struct GraphicColorTransition {
    static MemberTable const& Members();

    void Apply(bool active) const;

    Handle<Stage::Graphic> _targetGraphic;
    Stage::Color _activeColor;
    Stage::Color _disableColor;
    bool _animate = false;
    float _duration = 0.15f;
    Stage::Ease _ease = Stage::Ease::OutCubic;
};

// Slides the knob of a toggle.
class ToggleTransitionGraphic : public Stage::Component, public Stage::PointerClickHandler {
public:
    static MemberTable const& Members();

    void OnToggleValueChanged(bool toggleOn); // The template binds it to the toggle.
    void SetInteractable(bool interactable);
    void OnPointerClick(Stage::PointerEvent& event) override;

private:
    Handle<Stage::Toggle> _toggle;
    Stage::Vec2 _startPosition; // Of the knob while the toggle is off. Only x counts.
    Stage::Vec2 _endPosition;
    Handle<Stage::Node> _transformToMove;
    float _duration = 0.4f;
    Stage::Ease _ease = Stage::Ease::OutCubic;
    std::vector<GraphicColorTransition> _transitionGraphics;
    bool _triggerHaptics = false;
    bool _lastToggleState = false;
};

}
