/*
 * Dresses an input field with validation, an error message, an outline, a shake and a placeholder
 * that shrinks into a small label. The field's events drive it: a change or the end of an edit
 * runs ValidateInput, which sets _inputFailed, and UpdateValidityState turns that flag into
 * colours. Tweens are tied to different nodes, the shake to this one, the others to the spacer and
 * the animated text, so that each can be stopped on its own. _inputField has to be set, as most
 * methods use it without a test.
 */
#include "Lark/Controls/Input/InputFieldWrapper.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Device/Haptics.h"
#include "Lark/Controls/Input/JoinCodeButton.h"
#include "Lark/Controls/Motion/AnimatedText.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/TransformExtensions.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;
using SceneNodeExtensions::SetActive;
using SceneNodeExtensions::SetActiveIfNeeded;

std::string const& InputFieldWrapper::Text() const { return _inputField->Text(); }

void InputFieldWrapper::SetText(std::string_view text) { _inputField->SetText(text); }

// Rules are tried in the order they were added, and the first broken one supplies the message, so
// the more basic rules should be added first.
void InputFieldWrapper::AddValidationFunction(std::function<bool(std::string const& text)> getIsInputValid,
    std::string badInputTerm, ValidationTriggerType validationTriggerType)
{
    _validationFunctions.push_back({std::move(getIsInputValid), std::move(badInputTerm), validationTriggerType});
}

// The result points into _validationFunctions, so it is good only until a rule is added. A rule
// takes part if it shares at least one flag with the trigger.
ValidationFunction const* InputFieldWrapper::FindBrokenRule(ValidationTriggerType trigger) const
{
    auto const rule = std::ranges::find_if(_validationFunctions, [&](ValidationFunction const& candidate) {
        return SharesFlag(candidate.ValidationTriggerType, trigger) && !candidate.Function(Text());
    });
    return rule == _validationFunctions.end() ? nullptr : &*rule;
}

// Only asks the rules; colours, message and events stay as they are. ValidateInput is the one that
// shows the outcome.
bool InputFieldWrapper::GetInputIsValid(ValidationTriggerType onTriggerTypes) const
{
    return !FindBrokenRule(onTriggerTypes);
}

bool InputFieldWrapper::ValidateInput(ValidationTriggerType trigger)
{
    // An exact comparison: a trigger that combines OnEndEdit with other flags doesn't count as the
    // end of an edit.
    bool const hasEnded = trigger == ValidationTriggerType::OnEndEdit;
    if (_validationFunctions.empty()) {
        if (hasEnded && _outline)
            _outline->SetEnabled(false);
        if (OnValidated)
            OnValidated();
        return true;
    }

    auto const brokenRule = FindBrokenRule(trigger);
    // With _disableAnimateValidationOnEmpty, a rule broken by an empty field shows no message,
    // colour or shake. The method still returns false and raises OnValidated.
    bool const isShown = !brokenRule || !Text().empty() || !_disableAnimateValidationOnEmpty;
    if (brokenRule) {
        if (_badInputInfoText)
            _badInputInfoText->SetTerm(brokenRule->ErrorMessageTerm);
        if (isShown) {
            // Tests the text after SetTerm, so a rule whose term gives no text causes neither a
            // haptic nor an empty message.
            if (_badInputInfoText && !_badInputInfoText->Text().empty()) {
                Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
                SetActive(_badInputInfoText, true);
            }
            _inputFailed = true;
            UpdateValidityState(/*affectOutline=*/true);
            if (_useSpacer && _badInputInfoText && !_badInputInfoText->Text().empty())
                AnimateSpacer(MessageHeight());
            // No shake while typing, or the field would jump at each key until the text is valid.
            if (trigger != ValidationTriggerType::OnEdit)
                PlayValidationFailShakeAnimation();
        }
    } else {
        _inputFailed = false;
        if (_outline) {
            // While editing goes on, a valid text leaves the outline on and only takes back the
            // error colour. At the end of the edit the outline goes.
            if (hasEnded)
                _outline->SetEnabled(false);
            _outline->SetBorderColor(_selectedOutlineColor);
        }
        SetActive(_badInputInfoText, false);
        if (_useSpacer)
            AnimateSpacer(0);
    }

    if (OnValidated)
        OnValidated();
    // Passing hasEnded leaves the outline to the code above during an edit; with true, a valid
    // text would switch it off under the user's hands.
    if (isShown)
        UpdateValidityState(hasEnded);
    return !brokenRule;
}

void InputFieldWrapper::SetFailedColor()
{
    _inputFailed = true;
    UpdateValidityState(/*affectOutline=*/true);
}

void InputFieldWrapper::PlayValidationFailShakeAnimation()
{
    if (_shakeCurve.IsEmpty())
        return;
    // The resting place is read once and kept. Read again during a shake, it would be a displaced
    // x, and the field would drift.
    if (!_defaultXPos)
        _defaultXPos = _inputField->GetNode()->AnchoredPosition().X;
    auto const seconds = _shakeCurve.Duration();
    // The tween runs over time, not position: it goes from 0 to the length of the curve in that
    // many seconds. With a resting x of 20 and a curve value of -5, the field is at 15.
    TweenHelpers::To(
        0, seconds, seconds, 0,
        [this](float time, bool) {
            if (_inputField && _defaultXPos)
                _inputField->GetNode()->SetAnchoredX(*_defaultXPos + _shakeCurve.Evaluate(time));
        },
        GetNode());
}

// _spacerExpandedHeight already has room for one line, so only further lines add to it. With 24
// for it and a message 60 high on three lines, that is 24 + 60 * 2 / 3 = 64. The max avoids a
// division by zero. The caller must have checked _badInputInfoText.
float InputFieldWrapper::MessageHeight() const
{
    auto const lines = float(std::max(1, _badInputInfoText->LineCount()));
    return _spacerExpandedHeight + _badInputInfoText->PreferredHeight() * (lines - 1) / lines;
}

void InputFieldWrapper::AnimateSpacer(float height)
{
    if (!_spacer)
        return;
    // OnBeginEdit may have deactivated the spacer, which has to be active again to take up room.
    _spacer->SetActive(true);
    TweenHelpers::To(
        _spacer->Height(), height, 0.2f, 0,
        [this](float value, bool) {
            _spacer->SetHeight(value);
            // The layout is rebuilt at each step, so that the content around the spacer moves
            // along with it.
            TransformExtensions::ForceRebuildContent(GetNode());
        },
        _spacer.Get(), Ease::InOutCubic);
}

void InputFieldWrapper::Clear()
{
    SetText("");
    // Has to follow SetText, since the small label goes back to being a placeholder only when the
    // field is empty.
    AnimatePlaceholder(/*inputEnabled=*/false);
    _inputFailed = false;
    if (_spacer) {
        // A running tween would write its own height over the 0 set next.
        TweenHelpers::Kill(_spacer.Get());
        _spacer->SetHeight(0);
    }
    SetActive(_badInputInfoText, false);
    TransformExtensions::ForceRebuildContent(GetNode());
    UpdateValidityState(/*affectOutline=*/true);
}

void InputFieldWrapper::ApplySettings(bool affectOutline)
{
    if (!_localizationKeyForPlaceholder.empty()) {
        for (auto const& text : {_label, _placeHolder}) {
            if (text)
                text->SetTerm(_localizationKeyForPlaceholder);
        }
    }
    _inputField->SetContent(_contentType);
    SetActive(_toggleVisibilityButton, _contentType == TextContent::Password);
    UpdateValidityState(affectOutline);
}

// Reads _inputFailed, so set that first. With affectOutline a field that hasn't failed loses its
// outline, which is why calls during an edit pass false.
void InputFieldWrapper::UpdateValidityState(bool affectOutline)
{
    GraphicExtensions::SetColor(
        _inputField->TargetGraphic.Get(), _inputFailed ? _backgroundColorError : _backgroundColor);
    if (affectOutline && _outline) {
        _outline->SetEnabled(_inputFailed);
        if (_inputFailed)
            _outline->SetBorderColor(_errorOutlineColor);
    }
    ShowLabelState();
}

void InputFieldWrapper::ShowLabelState()
{
    if (!_label)
        return;
    bool const isSelected = _inputField && _inputField->IsSelected();
    // The error colour wins over the selected one, so a failed field keeps it even while it is
    // being edited.
    _label->SetColor(_inputFailed ? _errorLabelColor : isSelected ? _selectedLabelColor : _fontColor);
    if (_animatedText)
        _animatedText->UpdateProgress(_currentAnimProgress);
}

void InputFieldWrapper::OnEnable()
{
    ApplySettings(/*affectOutline=*/true);
    // Removing before adding keeps a second enabling from attaching the handlers twice.
    _inputField->OnBeginEdit.Remove(this, &InputFieldWrapper::OnBeginEdit);
    _inputField->OnEndEdit.Remove(this, &InputFieldWrapper::OnEndEdit);
    _inputField->OnValueChanged.Remove(this, &InputFieldWrapper::OnValueChanged);
    _inputField->OnBeginEdit.Add(this, &InputFieldWrapper::OnBeginEdit);
    _inputField->OnEndEdit.Add(this, &InputFieldWrapper::OnEndEdit);
    _inputField->OnValueChanged.Add(this, &InputFieldWrapper::OnValueChanged);
    _inputFailed = false;
    if (_outline)
        _outline->SetBorderColor(_selectedOutlineColor);
    SetActive(_badInputInfoText, false);
    // The field may lie elsewhere by now, so the next shake reads its resting place anew.
    _defaultXPos.reset();
    SetActive(_label, false);
    AnimatePlaceholder(!Text().empty());
    // ApplySettings above still used the old _inputFailed; this shows the state after the reset.
    UpdateValidityState(/*affectOutline=*/true);
}

void InputFieldWrapper::OnBeginEdit()
{
    // Stops a shake before x is put back, as its next step would displace the field again.
    TweenHelpers::Kill(GetNode());
    if (_defaultXPos)
        _inputField->GetNode()->SetAnchoredX(*_defaultXPos);
    if (_outline) {
        _outline->SetEnabled(true);
        _outline->SetBorderColor(_selectedOutlineColor);
    }
    AnimatePlaceholder(/*inputEnabled=*/true);
    ShowLabelState();
    // With this flag the message and its spacer go as soon as editing begins. Otherwise they stay
    // until a validation passes or the field is reset.
    if (_dontValidateOnEndEdit) {
        SetActive(_badInputInfoText, false);
        SetActiveIfNeeded(_spacer, false);
        TransformExtensions::ForceRebuildContent(GetNode());
    }
}

void InputFieldWrapper::OnEndEdit(std::string, EndEditReason reason)
{
    ValidateInput(ValidationTriggerType::OnEndEdit);
    AnimatePlaceholder(/*inputEnabled=*/false);
    ShowLabelState();
    // Comes after the validation but doesn't depend on its result; a listener that needs a valid
    // text has to ask GetInputIsValid.
    if (reason == EndEditReason::KeyboardDone && OnEntered)
        OnEntered();
}

void InputFieldWrapper::OnValueChanged(std::string text)
{
    ValidateInput(ValidationTriggerType::OnEdit);
    AnimatePlaceholder(!text.empty());
    // Clears the failure that the validation above may just have set, so the background and label
    // don't show an error during typing.
    if (_dontValidateOnEndEdit) {
        _inputFailed = false;
        UpdateValidityState(/*affectOutline=*/false);
        if (_joinCodeButton)
            _joinCodeButton->SetVisibility(!text.empty());
    }
}

void InputFieldWrapper::AnimatePlaceholder(bool inputEnabled)
{
    // Acts only on a change of state, and lowers the label only over an empty field. With "abc" in
    // it, the end of an edit asks for false and the label stays up.
    if (_animatedText && inputEnabled != _showSmallLabel && (!_showSmallLabel || Text().empty())) {
        if (inputEnabled) {
            if (_placeHolder)
                _animatedText->SetText(_placeHolder->Text());
            SetActive(_animatedText, true);
            SetActive(_placeHolder, false);
        }
        _showSmallLabel = inputEnabled;
        _animatedText->UpdateProgress(_currentAnimProgress);
        // Starts from the current progress, so a reversal at 0.4 runs from 0.4 to 0 without a
        // jump, though over the full time.
        TweenHelpers::To(
            _currentAnimProgress, inputEnabled ? 1 : 0, _placeholderTextAnimationTime, 0,
            [this](float progress, bool) {
                _currentAnimProgress = progress;
                _animatedText->UpdateProgress(progress);
            },
            _animatedText->GetNode(), Ease::Linear,
            [this] {
                // Reads the member rather than a captured value, so the latest request decides
                // which of the two texts remains.
                SetActive(_placeHolder, !_showSmallLabel);
                SetActive(_animatedText, _showSmallLabel);
            });
    }
    // Outside the condition above, as the size must also be right without an animated text or a
    // change of state.
    if (_textArea)
        _textArea->SetSizeDelta(inputEnabled || !Text().empty() ? _labelOffset : _noLabelOffset);
}

MemberTable const& InputFieldWrapper::Members()
{
    static auto const table = MemberTable::Of<InputFieldWrapper>({
        Field<&InputFieldWrapper::_fontColor>(),
        Field<&InputFieldWrapper::_backgroundColor>(),
        Field<&InputFieldWrapper::_backgroundColorError>(),
        Field<&InputFieldWrapper::_selectedOutlineColor>(),
        Field<&InputFieldWrapper::_errorOutlineColor>(),
        Field<&InputFieldWrapper::_selectedLabelColor>(),
        Field<&InputFieldWrapper::_errorLabelColor>(),
        Field<&InputFieldWrapper::_outline>().Optional(),
        Field<&InputFieldWrapper::_contentType>(),
        Field<&InputFieldWrapper::_localizationKeyForPlaceholder>(),
        Field<&InputFieldWrapper::_inputField>(),
        Field<&InputFieldWrapper::_badInputInfoText>().Optional(),
        Field<&InputFieldWrapper::_shakeCurve>(),
        Field<&InputFieldWrapper::_toggleVisibilityButton>().Optional(),
        Field<&InputFieldWrapper::_placeHolder>().Optional(),
        Field<&InputFieldWrapper::_animatedText>().Optional(),
        Field<&InputFieldWrapper::_labelOffset>(),
        Field<&InputFieldWrapper::_noLabelOffset>(),
        Field<&InputFieldWrapper::_textArea>().Optional(),
        Field<&InputFieldWrapper::_label>().Optional(),
        Field<&InputFieldWrapper::_placeholderTextAnimationTime>(),
        Field<&InputFieldWrapper::_useSpacer>(),
        Field<&InputFieldWrapper::_spacerExpandedHeight>(),
        Field<&InputFieldWrapper::_spacer>().Optional(),
        Field<&InputFieldWrapper::_dontValidateOnEndEdit>(),
        Field<&InputFieldWrapper::_disableAnimateValidationOnEmpty>(),
        Field<&InputFieldWrapper::_joinCodeButton>().Optional(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<InputFieldWrapper>("InputFieldWrapper");

}
