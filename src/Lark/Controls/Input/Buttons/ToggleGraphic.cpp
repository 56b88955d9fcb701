/*
 * Makes graphics follow a Toggle by fading, scaling or recolouring them, by sliding a knob, or by
 * tinting them when the toggle can't be used. ToggleGraphic reduces its transitions to one number,
 * 0 for off and 1 for on, which a tween drives through SetTargetProperty and GetTargetProperty
 * reads back. It listens from OnStart on and takes the toggle's state at once in OnEnable, while
 * ToggleChangeColor listens between OnEnable and OnDisable. ToggleTransitionGraphic is told of
 * changes through its handler and passes its interactable state on to a list of
 * GraphicColorTransition.
 */
#include "Lark/Controls/Input/Buttons/ToggleGraphic.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Device/Haptics.h"
#include "Stage/Controls/Control.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;

// The parameter has no name because only its type matters: it picks this overload.
EnumNames const& NamesOf(TransitionType)
{
    static EnumNames const names{{"None", TransitionType::None}, {"Fade", TransitionType::Fade},
        {"Scale", TransitionType::Scale}, {"ColorChange", TransitionType::ColorChange}};
    return names;
}

// ---- ToggleGraphic

void ToggleGraphic::OnStart()
{
    if (_toggle)
        _toggle->OnValueChanged.Add(this, &ToggleGraphic::DoStateTransition);
}

// Takes on the toggle's state without a tween, so that a graphic that has just appeared doesn't
// animate into a state it should already have.
void ToggleGraphic::OnEnable()
{
    if (!_toggle || !_targetGraphic)
        return;
    SetTargetProperty(_toggle->IsOn() ? 1 : 0);
    if (_setStateOnTransition)
        _targetGraphic->GetNode()->SetActive(_toggle->IsOn());
}

void ToggleGraphic::DoStateTransition(bool state)
{
    if (!_targetGraphic)
        return;
    // Activation comes before the tween, or the graphic would fade in unseen. Deactivation waits
    // for the end of the tween, except for None, which has no tween.
    if (_setStateOnTransition && (state || _transitionType == TransitionType::None))
        _targetGraphic->GetNode()->SetActive(state);
    if (_transitionType == TransitionType::None)
        return;

    // The time shrinks with the way left: switched off while the value is at 0.25, a transition of
    // 0.24 s takes 0.25 * 0.24 = 0.06 s. The clamp keeps wayLeft at 1 or less, even if the
    // graphic's scale was 3 before.
    auto const current = std::clamp(GetTargetProperty(), 0.f, 1.f);
    auto const target = state ? 1.f : 0.f;
    auto const wayLeft = std::abs(target - current);
    TweenHelpers::To(
        current, target, _transitionDuration * wayLeft, 0, [this](float value, bool) { SetTargetProperty(value); },
        GetNode(), _transitionEase,
        [this, state] {
            // This runs when the tween is over, so the handle is tested again instead of relying
            // on the test above.
            if (!state && _setStateOnTransition && _targetGraphic)
                _targetGraphic->GetNode()->SetActive(false);
        });
}

// Only the colour blend clamps its value. Alpha and scale get it as it comes, so an ease that goes
// past 1 shows as a larger scale.
void ToggleGraphic::SetTargetProperty(float value)
{
    if (!_targetGraphic)
        return;
    if (_transitionType == TransitionType::Fade)
        _targetGraphic->SetAlpha(value);
    else if (_transitionType == TransitionType::Scale)
        _targetGraphic->GetNode()->SetLocalScale(value);
    else if (_transitionType == TransitionType::ColorChange)
        _targetGraphic->SetColor(Lerp(_baseColor, _toggledColor, std::clamp(value, 0.f, 1.f)));
}

// The inverse of SetTargetProperty. It reads _targetGraphic without a test, so the caller has to
// make one, as DoStateTransition does. For a scale X is enough, since SetTargetProperty writes a
// single value.
float ToggleGraphic::GetTargetProperty() const
{
    switch (_transitionType) {
    case TransitionType::Fade:
        return _targetGraphic->Color().A;
    case TransitionType::Scale:
        return _targetGraphic->GetNode()->LocalScale().X;
    case TransitionType::ColorChange:
        return ColorExtensions::InverseLerpPerChannel(
            _baseColor, _toggledColor, _targetGraphic->Color(), _excludeAlpha);
    case TransitionType::None:
        break;
    }
    return 0;
}

// ---- ToggleChangeColor

void ToggleChangeColor::OnEnable()
{
    if (!_toggle)
        _toggle = GetComponent<Toggle>();
    if (_toggle)
        _toggle->OnValueChanged.Add(this, &ToggleChangeColor::OnToggled);
    // Sets the colours right away, since the toggle may have changed while this component was
    // disabled and not listening. Without a toggle the graphics get _colorOff.
    OnToggled(_toggle && _toggle->IsOn());
}

// Undoes the Add of OnEnable, which runs anew at the next enabling.
void ToggleChangeColor::OnDisable()
{
    if (_toggle)
        _toggle->OnValueChanged.Remove(this, &ToggleChangeColor::OnToggled);
}

void ToggleChangeColor::OnToggled(bool isOn)
{
    for (auto const& graphic : _graphics)
        GraphicExtensions::SetColor(graphic.Get(), isOn ? _colorOn : _colorOff);
}

// ---- ToggleTransitionGraphic

void GraphicColorTransition::Apply(bool active) const
{
    if (!_targetGraphic)
        return;
    // One colour serves both ways. The tween heads for it from whatever colour the graphic has
    // now, so no starting colour is kept.
    auto const& color = active ? _activeColor : _disableColor;
    if (_animate)
        Tweens::ColorTo(_targetGraphic.Get(), color, _duration)->SetEase(_ease);
    else
        _targetGraphic->SetColor(color);
}

void ToggleTransitionGraphic::OnToggleValueChanged(bool toggleOn)
{
    // A repeated state must not replay the slide. _lastToggleState starts as false, so a first
    // call with false leaves the knob where it is.
    if (toggleOn == _lastToggleState)
        return;
    _lastToggleState = toggleOn;
    // Switching on runs from start to end, switching off from end to start. Both begin at the
    // fixed position and take the full _duration, wherever the knob is at that moment.
    TweenHelpers::To((toggleOn ? _startPosition : _endPosition).X, (toggleOn ? _endPosition : _startPosition).X,
        _duration, 0,
        [this](float x, bool) {
            if (_transformToMove)
                _transformToMove->SetAnchoredX(x);
        },
        GetNode(), _ease);
}

// The toggle and the tints change together or not at all. Comparing with the toggle's own flag
// first keeps a repeated call from starting the colour tweens again.
void ToggleTransitionGraphic::SetInteractable(bool interactable)
{
    if (_transitionGraphics.empty() || !_toggle || _toggle->IsSelfInteractable() == interactable)
        return;
    _toggle->SetInteractable(interactable);
    for (auto const& graphic : _transitionGraphics)
        graphic.Apply(interactable);
}

// Adds just the haptic feedback and leaves the toggle's state alone. A toggle that can't be used
// gives none.
void ToggleTransitionGraphic::OnPointerClick(PointerEvent&)
{
    if (_triggerHaptics && _toggle && _toggle->IsInteractable())
        Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
}

// ---- For templates

MemberTable const& ToggleGraphic::Members()
{
    static auto const table = MemberTable::Of<ToggleGraphic>({
        Field<&ToggleGraphic::_toggle>(),
        Field<&ToggleGraphic::_targetGraphic>(),
        Field<&ToggleGraphic::_transitionType>(),
        Field<&ToggleGraphic::_transitionDuration>(),
        Field<&ToggleGraphic::_transitionEase>(),
        Field<&ToggleGraphic::_setStateOnTransition>(),
        Field<&ToggleGraphic::_baseColor>(),
        Field<&ToggleGraphic::_toggledColor>(),
        Field<&ToggleGraphic::_excludeAlpha>(),
    });
    return table;
}

MemberTable const& ToggleChangeColor::Members()
{
    static auto const table = MemberTable::Of<ToggleChangeColor>({
        Field<&ToggleChangeColor::_colorOn>(),
        Field<&ToggleChangeColor::_colorOff>(),
        Field<&ToggleChangeColor::_graphics>(),
        Field<&ToggleChangeColor::_toggle>(),
        Handler<&ToggleChangeColor::OnToggled>(),
    });
    return table;
}

// This is a record held in _transitionGraphics, not a component, so it has a member table but no
// entry in Registered.
MemberTable const& GraphicColorTransition::Members()
{
    static auto const table = MemberTable::Of<GraphicColorTransition>({
        Field<&GraphicColorTransition::_targetGraphic>(),
        Field<&GraphicColorTransition::_activeColor>(),
        Field<&GraphicColorTransition::_disableColor>(),
        Field<&GraphicColorTransition::_animate>(),
        Field<&GraphicColorTransition::_duration>(),
        Field<&GraphicColorTransition::_ease>(),
    });
    return table;
}

MemberTable const& ToggleTransitionGraphic::Members()
{
    static auto const table = MemberTable::Of<ToggleTransitionGraphic>({
        Field<&ToggleTransitionGraphic::_toggle>(),
        Field<&ToggleTransitionGraphic::_startPosition>(),
        Field<&ToggleTransitionGraphic::_endPosition>(),
        Field<&ToggleTransitionGraphic::_transformToMove>().Optional(),
        Field<&ToggleTransitionGraphic::_duration>(),
        Field<&ToggleTransitionGraphic::_ease>(),
        Field<&ToggleTransitionGraphic::_transitionGraphics>(),
        Field<&ToggleTransitionGraphic::_triggerHaptics>(),
        Handler<&ToggleTransitionGraphic::OnToggleValueChanged>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<ToggleGraphic>("ToggleGraphic"),
    ComponentType::Add<ToggleChangeColor>("ToggleChangeColor"),
    ComponentType::Add<ToggleTransitionGraphic>("ToggleTransitionGraphic"),
};

}
