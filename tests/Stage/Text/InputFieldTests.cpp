/*
 * Drives text fields the way a person does, with taps, drags, typed text and keys, and checks the
 * text, the selection, the scrolling and the order of the reported events. Form builds a field of
 * either kind and sends it input, followed by a frame so that the input takes effect. InputForm
 * adds two fields and a listener that writes down what the first one reports, and most cases
 * compare that log or ask the field itself. The expected heights and offsets follow from the
 * insets and the line height set in AddField.
 */
#include "Stage/Text/InputField.h"

#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Renderer.h"
#include "Stage/StageTest.h"
#include "Stage/Text/TextClipboard.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Stage;

namespace {

// A field as templates build it, and what it reports.
template<typename Field>
struct Form : StageTest {
    // The text area is inset by 20 at the sides and 10 above and below, so a field of 600 x 100
    // leaves 560 x 80 for text. With lines of 60, n lines need a field of 60n + 20, which the case
    // about growing fields counts on.
    Field* AddField(float y, float width = 600, float height = 100)
    {
        Node* const node = AddBox(Root, "Field", 100, y, width, height);
        node->AddComponent<Box>();
        auto* const area = Node::Create("Area", node);
        area->Stretch();
        area->SetOffsetMin({20, 10});
        area->SetOffsetMax({-20, -10});
        Node* const text = Node::Create("Text", area);
        text->Stretch();
        auto* const label = text->AddComponent<Label>();
        label->ChangeStyle([](TextStyle& style) { style.LineHeight = 60; });
        // Lives until the function returns, so TextArea is assigned while the building is still
        // going on. The label has to exist before the field is added.
        Building const building(TheScene);
        auto* const field = node->AddComponent<Field>();
        field->TextArea = area;
        return field;
    }

    void Type(std::string text)
    {
        TheScene.GetInput().Type(std::move(text));
        Step();
    }
    // The event takes shift before command, the reverse of the order here. Callers write
    // PressKey(Key::Tab, false, true) for shift and tab.
    void PressKey(Key key, bool isCommandDown = false, bool isShiftDown = false)
    {
        TheScene.GetInput().PressKey({key, isShiftDown, isCommandDown, false});
        Step();
    }
};

struct Listener : Component {
    std::vector<std::string> Log;

    void Changed(std::string text) { Log.push_back("changed " + text); }
    // Writes the reason as a number. The cases below show 0 for return, 1 for going on to the next
    // field, 2 for escape, 3 for a tap elsewhere and 4 for the program or a field that disappears.
    // With an empty text two spaces stand before it.
    void Ended(std::string text, EndEditReason reason)
    {
        Log.push_back("ended " + text + " " + std::to_string(int(reason)));
    }
    void Selected(bool isSelected) { Log.push_back(isSelected ? "selected" : "deselected"); }
    void Clicked() { Log.push_back("clicked"); }

    // Empties the log as it hands it over, so the next check sees just what came afterwards.
    std::vector<std::string> Take() { return std::exchange(Log, {}); }
};

using Lines = std::vector<std::string>;

struct InputForm : Form<InputField> {
    // Root already exists here, because the base class is built first. Both fields are made before
    // the constructor connects the listener.
    InputField* Field = AddField(100);
    InputField* Other = AddField(300);
    Listener* Heard = Root->AddComponent<Listener>();

    InputForm()
    {
        // Only Field is connected. When the selection goes over to Other, the log shows the end of
        // the first field and nothing from the second.
        Field->OnValueChanged.Add(Heard, &Listener::Changed);
        Field->OnEndEdit.Add(Heard, &Listener::Ended);
        Field->OnSelectionChanged.Add(Heard, &Listener::Selected);
        Step();
    }
};

}

TEST_CASE("A tap starts editing, typing reports each change, return ends it as done")
{
    InputForm form;
    form.Tap(form.Field->GetNode());
    CHECK(form.TheScene.GetInput().IsKeyboardShown());
    form.Type("a");
    form.Type("b");
    form.PressKey(Key::Return);

    // The field is deselected before the end is reported, and the end carries the whole text.
    CHECK(form.Heard->Take() == Lines{"selected", "changed a", "changed ab", "deselected", "ended ab 0"});
    CHECK_FALSE(form.Field->IsSelected());
    CHECK_FALSE(form.TheScene.GetInput().IsKeyboardShown());
}

TEST_CASE("Tab goes through the fields of a page and back, return only where the template says")
{
    InputForm form;
    form.Field->Select();
    form.PressKey(Key::Tab);
    CHECK(form.Other->IsSelected());
    form.PressKey(Key::Tab);
    CHECK(form.Other->IsSelected()); // There is no further one.
    form.PressKey(Key::Tab, false, true);
    CHECK(form.Field->IsSelected());
    // Neither field has IsInForm set, so return ends the editing instead of going on to Other.
    form.PressKey(Key::Return);
    CHECK_FALSE(form.Other->IsSelected());
}

TEST_CASE("The end of the editing comes before the click that caused it, and tells its reason")
{
    InputForm form;
    auto* const button = AddBox(form.Root, "Button", 100, 600, 300, 120);
    button->AddComponent<Box>();
    button->AddComponent<Button>()->OnClick.Add(form.Heard, &Listener::Clicked);
    form.Field->Select();
    // Drops the "selected" from the line above. The case runs from its start for each SUBCASE, so
    // each of them has a form of its own.
    form.Heard->Take();

    SUBCASE("a tap elsewhere")
    {
        form.Tap(button);
        // The click comes last, so a button's handler can count on the finished text.
        CHECK(form.Heard->Take() == Lines{"deselected", "ended  3", "clicked"});
    }
    SUBCASE("a button that keeps the selection")
    {
        button->GetComponent<Button>()->KeepsSelection = true;
        form.Tap(button);
        CHECK(form.Heard->Take() == Lines{"clicked"});
        CHECK(form.Field->IsSelected());
    }
    SUBCASE("escape")
    {
        form.PressKey(Key::Escape);
        CHECK(form.Heard->Take() == Lines{"deselected", "ended  2"});
        // The field uses up the escape, otherwise the same key would also lead back from the page.
        CHECK_FALSE(form.TheScene.GetInput().WasBackPressed());
    }
    SUBCASE("by program")
    {
        form.Field->Deselect();
        CHECK(form.Heard->Take() == Lines{"deselected", "ended  4"});
    }
    SUBCASE("the field disappears")
    {
        // No frame is needed: the field gives up the selection as soon as its node is switched
        // off, and the input no longer points to it.
        form.Field->GetNode()->SetActive(false);
        CHECK(form.Heard->Take() == Lines{"deselected", "ended  4"});
        CHECK(form.TheScene.GetInput().Selected() == nullptr);
    }
}

TEST_CASE("Return goes on to the next field, and the keyboard stays open")
{
    InputForm form;
    // This is what makes return go on to the next field, unlike in the case about the tab key.
    form.Field->IsInForm = form.Other->IsInForm = true;
    form.Field->Select();
    int changes = 0;
    form.TheScene.GetInput().SimulatedKeyboardHeight = 0.4f;
    // Counts changes of the height, so a keyboard that closed and opened again between the two
    // fields would be noticed even though it is shown in the end.
    auto const subscription = form.TheScene.GetInput().OnKeyboardHeightChanged.Add([&](float) { ++changes; });
    form.Heard->Take();
    form.PressKey(Key::Return);

    CHECK(form.Heard->Take() == Lines{"deselected", "ended  1"});
    CHECK(form.Other->IsSelected());
    CHECK(form.TheScene.GetInput().IsKeyboardShown());
    CHECK(changes == 0);
}

TEST_CASE("A text set by the program is reported once, never when it is the same, and silently if wanted")
{
    InputForm form;
    form.Field->SetText("one");
    // The text is the same as before, so nothing is reported and the log keeps a single entry.
    form.Field->SetText("one");
    form.Field->SetTextWithoutNotify("two");
    CHECK(form.Heard->Take() == Lines{"changed one"});
    // The silent way leaves out the report, but the label has to follow all the same.
    CHECK(form.Field->TextLabel->Text() == "two");
}

TEST_CASE("Copying, cutting and pasting go through the clipboard")
{
    InputForm form;
    form.Field->SetText("one two");
    form.Field->Select();
    // Command and shift with the left arrow select back to the start of the last word. The space
    // before it isn't included, so cutting leaves "one ".
    form.PressKey(Key::Left, true, true);
    CHECK(form.Field->SelectedText() == "two");
    form.PressKey(Key::X, true);
    CHECK(form.Field->Text() == "one ");
    CHECK(TextClipboard::Get() == "two");

    form.Other->Select();
    // Pasting twice shows that the clipboard keeps its text and that the caret ends up behind what
    // was pasted.
    form.PressKey(Key::V, true);
    form.PressKey(Key::V, true);
    CHECK(form.Other->Text() == "twotwo");
}

TEST_CASE("The mouse places the caret and selects by dragging, a double click takes a word")
{
    InputForm form;
    form.Field->SetText("hello wide world");
    form.Field->Select();
    form.Step();
    // Moves the caret as a side effect, which is why both points are worked out before the mouse
    // is pressed.
    auto const pointOf = [&](int position) {
        form.Field->SetCaretPosition(position);
        return form.Field->GetNode()->ToWorld(form.Field->CaretRect().Center());
    };
    // In "hello wide world" 6 is the place before the w and 10 the one after the e, so the drag
    // covers exactly "wide".
    auto const from = pointOf(6), to = pointOf(10);

    form.Press(from, PointerEvent::Mouse);
    form.Move(Lerp(from, to, 0.5f), PointerEvent::Mouse);
    form.Move(to, PointerEvent::Mouse);
    form.Release(to, PointerEvent::Mouse);
    CHECK(form.Field->SelectedText() == "wide");

    // A pause keeps the double click apart from the drag before it.
    form.Wait(1);
    for (int i = 0; i < 2; ++i) {
        // The 15 to the right lead away from the gap between the words and into "wide".
        form.Press(from + Vec2{15, 0}, PointerEvent::Mouse);
        form.Release(from + Vec2{15, 0}, PointerEvent::Mouse);
    }
    CHECK(form.Field->SelectedText() == "wide");
}

TEST_CASE("A finger selects after a long press and goes on from there")
{
    InputForm form;
    form.Field->SetText("hello wide world");
    form.Field->Select();
    form.Step();
    form.Field->SetCaretPosition(2);
    auto const point = form.Field->GetNode()->ToWorld(form.Field->CaretRect().Center());

    form.Press(point);
    // The finger rests within "hello" for 36 frames, and the long press takes the whole word, not
    // just a place for the caret.
    form.Wait(0.6f);
    CHECK(form.Field->SelectedText() == "hello");
    // The selection grows to the right from the word it began with, so its start stays at the h.
    form.Move(point + Vec2{400, 0});
    form.Release(point + Vec2{400, 0});
    CHECK(form.Field->SelectedText() == "hello wide world");
}

TEST_CASE("A drag that begins on a field moves the list around it, and a tap still edits")
{
    InputForm form;
    // The list shows 400 of a content that is 2000 high, so there is enough to scroll.
    auto* const list = AddBox(form.Root, "List", 0, 700, 1080, 400);
    auto* const content = AddBox(list, "Content", 0, 0, 1080, 2000);
    auto* const scroll = list->AddComponent<ScrollView>();
    scroll->Content = content;
    form.Field->GetNode()->SetParent(content);
    form.Step();

    auto const start = form.Field->GetNode()->WorldRect().Center();
    // Y points up, so dragging upwards raises the content from its 0. The field lets go of the
    // drag and must not start editing when the finger is lifted.
    form.Drag(start, start + Vec2{0, 200});
    CHECK(content->AnchoredPosition().Y > 100);
    CHECK_FALSE(form.Field->IsSelected());

    // Gives the list time to come to rest, since Tap takes the position of the field once, before
    // it presses.
    form.Wait(2);
    form.Tap(form.Field->GetNode());
    CHECK(form.Field->IsSelected());
}

TEST_CASE("A long text scrolls so that the caret stays in view, and goes back afterwards")
{
    InputForm form;
    form.Field->Select();
    form.Type("a text that is a good deal longer than the field is wide, by any measure");
    // Both rectangles are in the field's own coordinates, so they can be compared directly.
    auto const inside = [&] {
        auto const caret = form.Field->CaretRect();
        auto const area = form.Field->GetNode()->LocalRect();
        return caret.X >= area.Left() && caret.X <= area.Right();
    };
    CHECK(form.Field->ScrollOffset().X > 400);
    CHECK(inside());
    form.PressKey(Key::Home);
    CHECK(form.Field->ScrollOffset().X == 0);
    CHECK(inside());
    form.PressKey(Key::End);
    // The caret was at the far end. A field that isn't edited shows its text from the beginning
    // again.
    form.Field->Deselect();
    CHECK(form.Field->ScrollOffset().X == 0);
}

TEST_CASE("A field for several lines grows to its largest height, then scrolls; the arrows go from line to line")
{
    InputForm form;
    form.Field->SetLines(TextLines::Multiple);
    form.Field->ResizeMinHeight = 100;
    form.Field->ResizeMaxHeight = 200;
    form.Field->Select();
    form.Type("one");
    // One line needs 60 + 20 = 80, which is raised to the smallest height of 100.
    CHECK(form.Field->GetNode()->Height() == 100);
    form.PressKey(Key::Return);
    form.Type("two");
    // Two lines: 2 x 60 + 20 = 140, between the two limits.
    CHECK(form.Field->GetNode()->Height() == 140);
    for (auto const* const line : {"three", "four"}) {
        form.PressKey(Key::Return);
        form.Type(line);
    }
    CHECK(form.Field->Text() == "one\ntwo\nthree\nfour");
    // Four lines would need 260. The field stops at 200, and the missing 60 become the scroll
    // offset.
    CHECK(form.Field->GetNode()->Height() == 200);
    CHECK(form.Field->ScrollOffset().Y == doctest::Approx(60));

    form.PressKey(Key::Up);
    form.PressKey(Key::Up);
    form.PressKey(Key::Up);
    // The caret began behind "four", in column 4. "one" has just three letters, so it lands at
    // their end.
    CHECK(form.Field->CaretPosition() == 3);
    CHECK(std::abs(form.Field->ScrollOffset().Y) < 0.01f);
    // There is no line above, so the caret goes to the start of the text.
    form.PressKey(Key::Up);
    CHECK(form.Field->CaretPosition() == 0);
}

TEST_CASE("The end of a text shows while it is typed, however long the text is")
{
    InputForm form;
    auto const renderer = Renderer::Create({});
    form.TheScene.SetRenderer(renderer);
    // Empty because a single line is the default. The case still runs once for this and once for
    // the wrapped field.
    SUBCASE("in one line") {}
    SUBCASE("in many lines") { form.Field->SetLines(TextLines::Wrapped); }
    form.Field->Select();
    std::string text;
    for (int word = 0; word < 300; ++word)
        text += "birdie ";
    form.Type(text);
    // MeshBounds tells what was drawn, so a picture has to be taken first.
    renderer->Capture(form.TheScene);
    auto const drawn = form.Field->TextLabel->MeshBounds();
    // Measures the area because a single line makes the mesh wide and wrapped lines make it high.
    // If the text were cut off somewhere, both would fall short.
    CHECK(drawn.Width * drawn.Height > 1'000'000);
}

TEST_CASE("A line that is too long for its field ends inside it, except while it is edited")
{
    InputForm form;
    form.Field->SetText("maximiliane-elisabeth.von.falkenberg@lark.example");
    // Compares the laid out text with the width of the area, allowing 1 for rounding.
    auto const fits = [&] {
        return form.Field->TextLabel->GetLayout().TextBounds().Width < form.Field->TextArea->Width() + 1;
    };
    CHECK(fits());
    form.Field->Select();
    // While it is edited the text is laid out in full, so that the caret can reach all of it.
    CHECK_FALSE(fits());
    form.Field->Deselect();
    CHECK(fits());
}

TEST_CASE("A line limit refuses what would need another line")
{
    InputForm form;
    form.Field->SetLines(TextLines::Wrapped);
    form.Field->SetLineLimit(2);
    form.Field->Select();
    form.Type("some words that would fill three lines of this field if it were allowed to, and then some");
    CHECK(form.Field->TextLabel->LineCount() == 2);
    // Checks the beginning alone, since how much fits into two lines depends on the widths of the
    // letters.
    CHECK(form.Field->Text().starts_with("some words that would fill"));
}

TEST_CASE("A password shows dots, and its eye button shows the text at once")
{
    InputForm form;
    form.Field->SetContent(TextContent::Password);
    form.Field->Select();
    form.Type("<b>secret");
    // "<b>secret" has nine characters and gives nine dots, so the tag is counted as typed text.
    CHECK(form.Field->TextLabel->Text() == "•••••••••");
    form.Field->SetShowsPassword(true);
    // The tag is still there in the plain text, which means that it was not taken for markup.
    CHECK(form.Field->TextLabel->GetLayout().PlainText() == "<b>secret");
}

TEST_CASE("A listener may destroy the field")
{
    struct Destroyer : Component {
        Handle<Node> Victim;
        // Destroys the field at once, in the middle of its own report. The field must not touch
        // itself after calling its listeners.
        void Act() { Victim->DestroyNow(); }
    };
    InputForm form;
    auto* const destroyer = form.Root->AddComponent<Destroyer>();
    destroyer->Victim = form.Field->GetNode();
    form.Field->OnEndEdit.Add(destroyer, &Destroyer::Act);
    form.Field->Select();
    // Return ends the editing and so calls Act. The frame that follows runs without the field, and
    // form.Field must not be used from here on.
    form.PressKey(Key::Return);
    CHECK_FALSE(destroyer->Victim);
}

TEST_CASE("The plain field tells selecting, submitting and deselecting apart")
{
    struct PlainListener : Component {
        std::vector<std::string> Log;
        void Selected(std::string text) { Log.push_back("selected " + text); }
        void Submitted(std::string text) { Log.push_back("submitted " + text); }
        void Ended(std::string text) { Log.push_back("ended " + text); }
        void Deselected(std::string text) { Log.push_back("deselected " + text); }
    };
    // Uses Form directly, because InputForm is made for InputField and its events.
    Form<TextField> form;
    auto* const field = form.AddField(100);
    auto* const heard = form.Root->AddComponent<PlainListener>();
    field->OnSelected.Add(heard, &PlainListener::Selected);
    field->OnSubmitted.Add(heard, &PlainListener::Submitted);
    field->OnEndEdit.Add(heard, &PlainListener::Ended);
    field->OnDeselected.Add(heard, &PlainListener::Deselected);

    field->Select();
    form.Type("x");
    form.PressKey(Key::Return);
    field->Select();
    field->Deselect();
    // Return gives deselected, submitted, ended, while Deselect leaves out submitted. In both the
    // end comes last, so a listener that wants just the final text needs OnEndEdit alone.
    CHECK(heard->Log
        == Lines{"selected ", "deselected x", "submitted x", "ended x", "selected x", "deselected x", "ended x"});
}
