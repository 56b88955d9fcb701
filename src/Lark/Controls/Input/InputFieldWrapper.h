#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/Text/TextEditor.h"
#include "Stage/Tween.h"

namespace Lark::Stage {

class Box;
class Button;
class InputField;
class Label;
enum class EndEditReason;

}

namespace Lark::Controls {

class AnimatedText;
class JoinCodeButton;

// When a rule is checked. Values can be joined: `OnEndEdit | Custom`.
enum class ValidationTriggerType {
    None = 0,
    OnEdit = 2,    // While typing.
    OnEndEdit = 4,
    Custom = 8,    // When the screen asks.
};
constexpr ValidationTriggerType operator|(ValidationTriggerType a, ValidationTriggerType b)
{
    return ValidationTriggerType(int(a) | int(b));
}
constexpr bool SharesFlag(ValidationTriggerType a, ValidationTriggerType b) { return (int(a) & int(b)) != 0; }

struct ValidationFunction {
    std::function<bool(std::string const& text)> Function; // True for a valid text.
    std::string ErrorMessageTerm; // If empty, the field is marked as invalid without a message.
    Controls::ValidationTriggerType ValidationTriggerType{};
};

// A form field: a placeholder that turns into a small label, validation rules, and the message of the first rule that
// fails. See resources/Controls/FormField.xml.
//
//     _email->AddValidationFunction(&IsEmail, "PleaseEnterValidEmail", OnEndEdit | Custom);
//     if (_email->ValidateInput(ValidationTriggerType::Custom)) ...
class InputFieldWrapper : public Stage::Component {
public:
    static MemberTable const& Members();

    Stage::InputField* GetInputField() const { return _inputField.Get(); }
    std::string const& Text() const;
    void SetText(std::string_view text);
    std::function<void()> OnValidated; // After every ValidateInput.
    std::function<void()> OnEntered; // The return key, once the field has been checked.

    void AddValidationFunction(std::function<bool(std::string const& text)> getIsInputValid, std::string badInputTerm,
        ValidationTriggerType validationTriggerType);
    // Checks the rules that share a flag with the trigger, and shows the result.
    bool ValidateInput(ValidationTriggerType trigger);
    // The same without showing the result.
    bool GetInputIsValid(ValidationTriggerType onTriggerTypes) const;
    bool GetInputFailed() const { return _inputFailed; }

    // For input that the server has rejected.
    void SetFailedColor();
    void PlayValidationFailShakeAnimation();

    void Clear();
    void ApplySettings(bool affectOutline);
    void UpdateValidityState(bool affectOutline);

protected:
    void OnEnable() override;

private:
    ValidationFunction const* FindBrokenRule(ValidationTriggerType trigger) const;
    void OnBeginEdit();
    void OnEndEdit(std::string text, Stage::EndEditReason reason);
    void OnValueChanged(std::string text);
    void AnimatePlaceholder(bool inputEnabled);
    void ShowLabelState();
    float MessageHeight() const;
    void AnimateSpacer(float height);

    Stage::Color _fontColor{0.5f, 0.5f, 0.5f, 1};
    Stage::Color _backgroundColor = Stage::Color::White();
    Stage::Color _backgroundColorError = Stage::Color::White();
    Stage::Color _selectedOutlineColor{0, 1, 0, 1};
    Stage::Color _errorOutlineColor{1, 0, 0, 1};
    Stage::Color _selectedLabelColor{0, 1, 0, 1}; // Of the small label, which otherwise has the colour of the texts.
    Stage::Color _errorLabelColor{1, 0, 0, 1};
    Handle<Stage::Box> _outline;
    Stage::TextContent _contentType = Stage::TextContent::Standard;
    std::string _localizationKeyForPlaceholder;
    Handle<Stage::InputField> _inputField;
    Handle<Stage::Label> _badInputInfoText;
    Stage::AnimationCurve _shakeCurve; // Sideways offset by seconds.
    Handle<Stage::Button> _toggleVisibilityButton;
    Handle<Stage::Label> _placeHolder;
    Handle<AnimatedText> _animatedText;
    Stage::Vec2 _labelOffset;
    Stage::Vec2 _noLabelOffset;
    Handle<Stage::Node> _textArea;
    Handle<Stage::Label> _label; // The look of the small label; not shown itself.
    float _placeholderTextAnimationTime = 0.2f;
    bool _useSpacer = false;
    float _spacerExpandedHeight = 57; // For a message of one line.
    Handle<Stage::Node> _spacer;
    bool _dontValidateOnEndEdit = false; // Editing the text clears the error.
    bool _disableAnimateValidationOnEmpty = false;
    Handle<JoinCodeButton> _joinCodeButton;

    std::vector<ValidationFunction> _validationFunctions;
    bool _inputFailed = false;
    std::optional<float> _defaultXPos; // Where the field rests, known since its first shake.
    bool _showSmallLabel = false;
    float _currentAnimProgress = 0;
};

}
