/*
 * Fills in a form of an e-mail and a password field and checks validation messages, the moving
 * label, the shake on failure and the eye that shows a password. A rule is a function that returns
 * true for good input, with a message and flags for the moments at which it runs. The helpers wait
 * after typing and after leaving the field, because messages and labels are animated and move the
 * rows below them.
 */
#include "Lark/Controls/Input/InputFieldWrapper.h"

#include <doctest/doctest.h>

#include "Device/Haptics.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/InputField.h"

using namespace Lark;
using namespace Lark::Controls;
using namespace Lark::Stage;
using enum Lark::Controls::ValidationTriggerType;

namespace {

struct FormTest : StageTest {
    FormTest()
    {
        Templates::Define("Form", R"(<Node>
            <VerticalLayoutGroup/>
            <Use Template="Controls/FormField" Name="Email" Label="E-mail"/>
            <Use Template="Controls/PasswordField" Name="Password" Label="Password"/>
        </Node>)");
        auto const form = Templates::Instantiate("Form", Root);
        Email = form->Find("Email")->GetComponent<InputFieldWrapper>();
        Password = form->Find("Password")->GetComponent<InputFieldWrapper>();
        Step();
    }
    // The text goes to the selected field, so a test has to tap or select one beforehand.
    void Type(std::string const& text)
    {
        TheScene.GetInput().Type(text);
        Wait(0.3f);
    }
    void EndEdit()
    {
        Email->GetInputField()->Deselect();
        Wait(0.4f);
    }
    Box* Outline() const { return Email->GetNode()->FindDeep("Outline")->GetComponent<Box>(); }

    // Being a member, it is in place before the constructor's body builds the form, and it counts
    // the vibrations from then on.
    Device::StandIn<Device::SimulatedHaptic> Haptic;
    InputFieldWrapper* Email = nullptr;
    InputFieldWrapper* Password = nullptr;
};

bool HasAt(std::string const& text) { return text.find('@') != text.npos; }
// At least six characters: "maja" fails with 4 and "m@lark" passes with 6.
bool IsLong(std::string const& text) { return text.size() > 5; }

}

TEST_CASE_FIXTURE(
    FormTest, "Of the rules that a text breaks the first one gives the message, and the form makes room for it")
{
    Email->AddValidationFunction(HasAt, "No at", OnEndEdit | Custom);
    Email->AddValidationFunction(IsLong, "Too short", OnEndEdit);
    // Taken before anything fails, as the place to which the password row must return.
    auto const place = Password->GetNode()->WorldRect().Y;
    Tap("E-mail");
    Type("maja");
    CHECK_FALSE(Email->GetInputFailed()); // Not while typing.
    EndEdit();
    CHECK(Shows("No at"));
    CHECK_FALSE(Shows("Too short"));
    CHECK(Email->GetInputFailed());
    CHECK(Outline()->IsEnabled());
    // Two rules are broken, but there is one failure and so one vibration.
    CHECK(Haptic->Count == 1);
    // The message pushes the row below down by 57.
    CHECK(Password->GetNode()->WorldRect().Y == place - 57);

    Email->SetText("m@lark");
    // Runs the rules flagged Custom, here the one for the at sign, without ending an edit. Its
    // success also takes away the old message and its room.
    CHECK(Email->ValidateInput(Custom));
    Wait(0.3f);
    CHECK_FALSE(Shows("No at"));
    CHECK(Password->GetNode()->WorldRect().Y == place);

    // A rule flagged OnEdit runs on a change of text alone. Its second line needs 50 more, so the
    // row moves by 107.
    Email->AddValidationFunction(HasAt, "One line<br>and another", OnEdit);
    Email->SetText("m");
    Wait(0.3f);
    CHECK(Password->GetNode()->WorldRect().Y == place - 107);
}

TEST_CASE_FIXTURE(
    FormTest, "The placeholder of an empty field becomes its small label while there is something to type")
{
    auto const label = Email->GetNode()->FindDeep("MovingLabel");
    auto const placeholder = Email->GetNode()->FindDeep("Placeholder");
    auto const fontSize = [&] { return label->GetComponent<Label>()->Style().Size; };
    CHECK(placeholder->IsSelfActive());
    Tap("E-mail");
    Wait(0.3f);
    CHECK_FALSE(placeholder->IsSelfActive());
    CHECK(label->GetComponent<Label>()->Text() == "E-mail");
    CHECK(fontSize() == 36);

    Type("m");
    // The field is still being edited, yet once its text is removed the placeholder returns.
    // Typing can go on without another tap.
    Email->SetText("");
    Wait(0.3f);
    CHECK(placeholder->IsSelfActive());
    Type("maja");
    EndEdit();
    // With a text in it the field keeps its small label after editing ends; Clear then brings the
    // placeholder back and hides the label.
    CHECK(fontSize() == 36);
    Email->Clear();
    Wait(0.3f);
    CHECK(placeholder->IsSelfActive());
    CHECK_FALSE(label->IsSelfActive());
}

TEST_CASE_FIXTURE(FormTest, "A required field that is left empty may fail without a sign")
{
    Templates::Define("Quiet", R"(<Use Template="Controls/FormField" Label="Name" QuietWhenEmpty="true"/>)");
    auto const field = Templates::Instantiate<InputFieldWrapper>("Quiet", Root);
    field->AddValidationFunction([](std::string const& text) { return !text.empty(); }, "Needed", Custom);
    // The result still tells the caller that the field is not valid. GetInputFailed stays false,
    // so it can't be used in place of the result here.
    CHECK_FALSE(field->ValidateInput(Custom));
    CHECK_FALSE(field->GetInputFailed());
    CHECK_FALSE(Shows("Needed"));
    CHECK(Haptic->Count == 0);
}

TEST_CASE_FIXTURE(
    FormTest, "A field that fails shakes and comes to rest where it was, also when the editing begins meanwhile")
{
    auto const field = Email->GetInputField()->GetNode();
    auto const place = field->WorldPosition().X;
    Email->SetFailedColor();
    Email->PlayValidationFailShakeAnimation();
    Wait(0.05f);
    CHECK(field->WorldPosition().X < place - 10);
    // Starts while the field is displaced. If the shake took its current place as the place of
    // rest, the field would end up too far left.
    Email->PlayValidationFailShakeAnimation(); // From the place at rest all the same.
    Wait(0.06f);
    // Selecting the field cuts into the second shake, and it must still end exactly where it
    // began, hence the comparison without tolerance.
    Email->GetInputField()->Select();
    Wait(0.1f);
    CHECK(field->WorldPosition().X == place);
}

TEST_CASE_FIXTURE(FormTest, "The eye shows a password and hides it again")
{
    Password->SetText("hunter22");
    CHECK_FALSE(Shows("hunter22"));
    // The icon changes with the state, so tapping it by name also checks that the right one is
    // shown.
    Tap("icon:visibility");
    CHECK(Shows("hunter22"));
    Tap("icon:visibility_off");
    CHECK_FALSE(Shows("hunter22"));

    // A form that is opened again hides it.
    Tap("icon:visibility");
    // The password is visible when the field is switched off. After it comes back both the text
    // and the icon must be reset, which the last tap on the first icon confirms.
    Password->GetNode()->SetActive(false);
    Password->GetNode()->SetActive(true);
    Step();
    CHECK_FALSE(Shows("hunter22"));
    Tap("icon:visibility");
    CHECK(Shows("hunter22"));
}
