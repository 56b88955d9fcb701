/*
 * Checks the helpers that sit beside a text field: marks for wrong input, floating labels,
 * placeholders, a clear button, a password toggle and a join button. Field writes the markup of
 * one field with its companion, Build stacks such fields in a form, and Write types into whichever
 * field is selected, so a test has to select one first. The tests then look at which texts show,
 * at colours and at whether a button can be pressed.
 */
#include <doctest/doctest.h>

#include "Lark/Controls/Input/InputFieldLabel.h"
#include "Lark/Controls/Input/PasswordVisibility.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/InputField.h"

using namespace Lark;
using namespace Lark::Controls;
using namespace Lark::Stage;

namespace {

struct FieldTest : StageTest {
    // Each field is below the one before.
    Node* Build(std::string const& content)
    {
        Templates::Define("Test/Fields", "<Node><VerticalLayoutGroup/>" + content + "</Node>");
        auto const form = Templates::Instantiate("Test/Fields", Root);
        Step(2);
        return form;
    }
    // The companion goes into the field's own node, so a reference of "." in it means that node,
    // and names such as Text, Hint and Title can point to the three labels. Hint and Title let the
    // pointer through, so that a tap on them reaches the field.
    static std::string Field(
        std::string const& name, std::string const& companion, std::string const& type = "InputField")
    {
        return R"(<Node Name=")" + name + R"(" Height="120"><Box/><)" + type + R"( TextLabel="Text"/>)" + companion
            + R"(<Node Name="Text"><Label/></Node><Node Name="Hint"><Label Text="Hint" CatchesPointer="false"/></Node><Node Name="Title"><Label Text="Title" CatchesPointer="false"/></Node></Node>)";
    }
    void Write(std::string_view text)
    {
        TheScene.GetInput().Type(std::string(text));
        Step(2);
    }
};

}

TEST_CASE_FIXTURE(FieldTest, "A picture shows whether a field is long enough and repeats another one")
{
    auto const form = Build(Field("First", "")
        + Field("Second", R"(<VerifiedInputField OtherInputField="First" TargetImage="." MinInputLength="8"/>)"));
    auto const first = form->Find("First")->GetComponent<InputField>();
    auto const second = form->Find("Second")->GetComponent<InputField>();
    // Fills both fields and tells whether the second has left plain white, the colour of a field
    // without a mark.
    auto const isMarked = [&](std::string const& a, std::string const& b) {
        first->SetText(a);
        second->SetText(b);
        Step(2);
        return second->GetComponent<Box>()->Color() != Color::White();
    };
    // An empty field is not marked. "abc" matches but is shorter than 8; "hunter23" has 8 letters
    // but differs from the first field; only the last pair meets both rules.
    CHECK_FALSE(isMarked("", ""));
    CHECK(isMarked("abc", "abc"));
    CHECK(isMarked("hunter22", "hunter23"));
    CHECK_FALSE(isMarked("hunter22", "hunter22"));
    // Called for its effect alone: it leaves the second field marked, so that selecting it has a
    // mark to remove.
    isMarked("hunter22", "abc");
    second->Select();
    Step(2);
    CHECK(second->GetComponent<Box>()->Color() == Color::White()); // While it is being typed.
}

TEST_CASE_FIXTURE(FieldTest, "A label takes the place of the hint while there is a text")
{
    auto const form = Build(Field("Field", R"(<InputFieldLabel _inputField="." _label="Title" _placeHolder="Hint"/>)"));
    auto const field = form->Find("Field")->GetComponent<InputField>();
    CHECK((Shows("Hint") && !Shows("Title")));
    field->Select();
    CHECK((Shows("Title") && !Shows("Hint")));
    // Without a text the hint returns as soon as the field is left. With one the title shows even
    // though the field is not selected.
    field->Deselect();
    CHECK(Shows("Hint"));
    field->SetText("Maja");
    CHECK((Shows("Title") && !Shows("Hint")));
}

TEST_CASE_FIXTURE(FieldTest, "The hint of a plain field goes while a text is being edited")
{
    auto const form =
        Build(Field("Field", R"(<InputFieldPlaceholder _textField="Text" _placeholder="Hint"/>)", "TextField"));
    auto const placeholder = form->GetComponentInChildren<InputFieldPlaceholder>();
    // The events are called directly here instead of through the field. Selecting hides the
    // placeholder only if there is a text, and deselecting brings it back even though "Maja" is
    // still in the field.
    placeholder->SetPlaceholderText("Your name");
    CHECK(Shows("Your name"));
    placeholder->OnSelect();
    CHECK(Shows("Your name"));
    form->Find("Field")->GetComponent<TextField>()->SetText("Maja");
    placeholder->OnSelect();
    CHECK_FALSE(Shows("Your name"));
    placeholder->OnDeselect();
    CHECK(Shows("Your name"));
}

TEST_CASE_FIXTURE(FieldTest, "A plain search box is emptied by its button")
{
    auto const form =
        Build(Field("Field", R"(<SearchElement _inputField="." _activeBackground="Title" _clearButton="Clear"/>
        <Node Name="Clear" Width="100" Height="100" Right="0" Active="false"><Label Text="Clear"/><Button/></Node>)",
            "TextField"));
    auto const field = form->Find("Field")->GetComponent<TextField>();
    field->Select();
    CHECK(Shows("Title"));
    Write("Tern");
    Tap("Clear");
    CHECK(field->Text().empty());
    CHECK_FALSE(Shows("Clear"));
    // The background goes when the box is left, not when it is emptied.
    field->Deselect();
    CHECK_FALSE(Shows("Title"));
}

TEST_CASE_FIXTURE(FieldTest, "A toggle shows the password of a plain field")
{
    auto const form = Build(Field("Field", "", "TextField")
        + R"(<Node Name="Eye" Height="120"><Box/><Toggle OnValueChanged="UpdatePasswordVisibility"/>
            <PasswordVisibilityToggle _input="Field" _toggle="."/></Node>)");
    form->Find("Field")->GetComponent<TextField>()->SetText("hunter22");
    // Brings the field into line with the toggle, which is still off, before the first tap.
    form->GetComponentInChildren<PasswordVisibilityToggle>()->UpdatePasswordVisibility();
    CHECK_FALSE(Shows("hunter22"));
    Tap(form->Find("Eye"));
    CHECK(Shows("hunter22"));
    Tap(form->Find("Eye"));
    CHECK_FALSE(Shows("hunter22"));
}

TEST_CASE_FIXTURE(FieldTest, "The button beside a code can be tapped while there is one")
{
    auto const form = Build(R"(
        <Node Name="Code" Height="120"><Box/><InputField TextLabel="Text"/><Node Name="Text"><Label/></Node>
            <InputFieldWrapper _inputField="." _dontValidateOnEndEdit="true" _joinCodeButton="Join"/></Node>
        <Node Name="Join" Height="120"><Box/><Button/><JoinCodeButton _joinCodeButton="." _buttonText="JoinText"
            _textActiveColor="white" _textInactiveColor="black"/><Node Name="JoinText"><Label Text="Join"/></Node></Node>)");
    auto const button = form->Find("Join")->GetComponent<Button>();
    CHECK_FALSE(button->IsInteractable());
    form->Find("Code")->GetComponent<InputField>()->Select();
    Write("K");
    CHECK(button->IsInteractable());
    // Text set from code counts like typed text, and the button follows without a step.
    form->Find("Code")->GetComponent<InputField>()->SetText("");
    CHECK_FALSE(button->IsInteractable());
}
