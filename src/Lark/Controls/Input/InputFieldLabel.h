#pragma once

#include <string>
#include <string_view>

#include "Core/Record.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class InputField;
class Label;

}

namespace Lark::Controls {

enum class InputFieldEvent { None = 0, OnInputFieldSelect = 1, OnInputfieldTextChanged = 2 };
EnumNames const& NamesOf(InputFieldEvent);

// Shows a label above the text of a field while there is one, and a placeholder otherwise; and an outline while the field
// is in use.
class InputFieldLabel : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void ShowLabel(bool isShown);
    void ShowByText();

    Handle<Stage::InputField> _inputField;
    Handle<Stage::Node> _label;
    Handle<Stage::Node> _placeHolder;
    Handle<Stage::Node> _outline;
    Handle<Stage::Node> _textArea;
    Stage::Vec2 _labelOffset;
    Stage::Vec2 _noLabelOffset;
    InputFieldEvent _usedEvent = InputFieldEvent::OnInputFieldSelect;
};

// Hides the placeholder of a plain field while a text is being edited.
class InputFieldPlaceholder : public Stage::Component {
public:
    static MemberTable const& Members();

    void OnSelect();
    void OnDeselect();
    void SetPlaceholderText(std::string_view text);

private:
    Handle<Stage::Label> _textField;
    Handle<Stage::Node> _placeholder;
    std::string _originalValue;
};

}
