/*
 * Checks the bar of editing commands that a long press opens at a text field: what it offers, what
 * its commands do, what closes it and where it stands. The fixture adds a field, presses on its
 * text and reads the bar back as one string, such as "Cut Copy", with an empty string for no bar.
 * What is offered depends on the selection, the kind of field and the clipboard, which outlives a
 * test and is therefore emptied before and after each one.
 */
#include <doctest/doctest.h>

#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/TextClipboard.h"

using namespace Lark;
using namespace Lark::Stage;

namespace {

struct ActionBarTest : StageTest {
    InputField* Field = AddField(800);
    Input& Hands = TheScene.GetInput();

    ActionBarTest() { TextClipboard::Set(""); }
    ~ActionBarTest() { TextClipboard::Set(""); }

    InputField* AddField(float y, Node* parent = nullptr)
    {
        auto const field = Templates::Instantiate("Controls/TextField", parent ? parent : Root);
        field->SetAnchors({0.5f, 1}, {0.5f, 1});
        field->SetSize({900, 152});
        // The field hangs from the top edge and Y grows upwards, so y is the distance down from
        // there.
        field->SetAnchoredPosition({0, -y});
        Step();
        return field->GetComponent<InputField>();
    }

    void Hold(Vec2 place)
    {
        Press(place);
        Wait(0.7f);
        Release(place);
    }
    // On the text itself, or where it would begin.
    void HoldText(InputField* field)
    {
        auto const area = field->TextLabel->GetNode()->WorldRect();
        Hold({area.Left() + 20, area.Center().Y});
    }

    // Steps first, so that a bar which has just opened or closed is seen as it is now.
    std::string Offered()
    {
        Step();
        auto const bars = ScreenReader::FindNodes(TheScene, "ActionBar");
        return bars.empty() ? "" : ScreenReader::Read(TheScene, bars.front());
    }
};

}

TEST_CASE_FIXTURE(ActionBarTest, "A code is pasted into an empty field with a long press, within the field's limits")
{
    HoldText(Field);
    CHECK(Offered() == ""); // There is nothing to paste.
    CHECK(Field->IsSelected());

    Field->SetContent(TextContent::Integer);
    Field->SetCharacterLimit(6);
    TextClipboard::Set("Code:\n12 34 56 78");
    // The long press above has already selected the field, so this case has to undo that.
    SUBCASE("that isn't selected yet") { Field->Deselect(); }
    SUBCASE("that is") {}
    HoldText(Field);
    CHECK(Offered() == "Paste");
    Tap("Paste");
    // Letters, spaces and the line break are dropped before the limit applies: "12345678" is cut
    // to "123456". Cut first, the six characters "Code:" and the line break would leave no digit.
    CHECK(Field->Text() == "123456");
    CHECK(Offered() == "");
    CHECK(Field->IsSelected()); // The keyboard stays.
}

TEST_CASE_FIXTURE(ActionBarTest, "Only what can be done is offered")
{
    Field->SetText("Maja Lind");
    HoldText(Field);
    CHECK(Field->SelectedText() == "Maja");
    // The clipboard is empty, so Paste is missing. Select all goes as soon as everything is
    // selected.
    CHECK(Offered() == "Cut Copy Select all");
    Tap("Select all");
    CHECK(Offered() == "Cut Copy");
    Tap("Cut");
    CHECK(Field->Text() == "");
    CHECK(TextClipboard::Get() == "Maja Lind");

    SUBCASE("in a text that is only read")
    {
        Field->SetText("Nora");
        Field->SetReadOnly(true);
        HoldText(Field);
        // Paste is missing although the clipboard is filled, as the text can't be changed. Its one
        // word is the whole text, so Select all is missing too.
        CHECK(Offered() == "Copy");
    }
    SUBCASE("for a password, whether it shows or not")
    {
        Field->SetContent(TextContent::Password);
        Field->SetText("secret word");
        HoldText(Field);
        CHECK(Offered() == "Paste Select all");
        Field->SetShowsPassword(true);
        CHECK(Shows("secret word"));
        HoldText(Field);
        CHECK(Offered() == "Paste Select all");
        Hands.PressKey({Key::C, false, /*IsCommandDown=*/true});
        Step();
        // The keys must not copy a password either, so the clipboard still has what was cut above.
        CHECK(TextClipboard::Get() == "Maja Lind");
    }
}

TEST_CASE_FIXTURE(ActionBarTest, "A tap on the selection opens the commands, and the next one places the caret")
{
    Field->SetText("Maja");
    HoldText(Field);
    // Noted while the word is selected, as the taps below have to hit that place.
    auto const word = Field->GetNode()->ToWorld(Field->SelectionRect().Center());
    Tap("Copy");
    CHECK(Offered() == "");
    // Keeps the taps apart, so that two of them don't count as a double tap.
    Wait(1);
    Tap(word);
    CHECK(Offered() == "Cut Copy Paste");
    Wait(1);
    Tap(word);
    CHECK(Offered() == "");
    CHECK(Field->SelectedText() == "");
}

TEST_CASE_FIXTURE(ActionBarTest, "The commands go with whatever comes next")
{
    // The field stands in a list that can scroll, which the cases of scrolling and of the hidden
    // page need.
    auto* const list = AddBox(Root, "List", 0, 300, 1080, 1000);
    auto* const content = AddBox(list, "Content", 0, 0, 1080, 3000);
    list->AddComponent<ScrollView>()->Content = content;
    auto* const field = AddField(500, content);
    field->SetText("Maja");
    HoldText(field);
    REQUIRE(Offered() == "Cut Copy");

    SUBCASE("typing") { Hands.Type("x"); }
    SUBCASE("an input method") { Hands.Compose("に", 3); }
    SUBCASE("a text from elsewhere") { field->SetText(""); }
    SUBCASE("the caret's keys") { Hands.PressKey({Key::Left}); }
    SUBCASE("a tap elsewhere") { Tap(Vec2{540, 60}); }
    SUBCASE("a button that leaves the field selected")
    {
        auto* const button = AddBox(Root, "Photo", 0, 1500, 200, 200);
        button->AddComponent<Box>();
        button->AddComponent<Button>()->KeepsSelection = true;
        Tap(button);
        CHECK(field->IsSelected());
    }
    SUBCASE("scrolling")
    {
        auto const start = field->GetNode()->WorldRect().Center();
        Drag(start, start + Vec2{0, 200});
        // The list itself has moved, so the drag wasn't spent on the selection.
        CHECK(content->AnchoredPosition().Y > 100);
        CHECK(field->IsSelected());
    }
    SUBCASE("the back key, which leaves the text")
    {
        Hands.PressKey({Key::Escape});
        Step();
        CHECK(field->IsSelected());
        // The bar uses up the key, so the page behind doesn't go back as well.
        CHECK_FALSE(Hands.WasBackPressed());
    }
    SUBCASE("the page") { list->SetActive(false); }
    CHECK(Offered() == "");
}

TEST_CASE_FIXTURE(ActionBarTest, "The commands stand beside the selection, inside the screen and above the keyboard")
{
    Hands.SimulatedKeyboardHeight = 0.4f;
    // The screen is 1920 high, so the keyboard reaches up to 768.
    float const keyboard = 0.4f * 1920;
    TextClipboard::Set("x");
    for (float const y : {0.f, 60.f, 160.f, 500.f, 980.f}) {
        for (auto const text : {"Maja", "a text that fills the whole of its field"}) {
            auto* const field = AddField(y);
            field->SetText(text);
            field->Select();
            Step();
            field->MoveCaretToEnd();
            // A little left of the caret, so the press hits the last word. In the long text that
            // is near the right edge, where the bar has to be pushed back inside.
            auto const end = field->GetNode()->ToWorld(field->CaretRect().Center()) - Vec2{15, 0};
            Hold(end);
            CAPTURE(y);
            CAPTURE(text);
            REQUIRE(Root->Find("ActionBar"));
            auto const place = Root->Find("ActionBar")->WorldRect();
            auto const selection = field->GetNode()->ToWorld(field->SelectionRect().Center());
            CHECK(place.Left() >= 0);
            CHECK(place.Right() <= 1080);
            CHECK(place.Bottom() >= keyboard);
            CHECK(place.Top() <= 1920);
            CHECK((place.Bottom() > selection.Y || place.Top() < selection.Y));
            // The bar stands above the selection where there is room. For fields 0 and 60 from the
            // top it goes below, from 160 on above.
            CHECK((place.Bottom() > selection.Y) == (y > 100));

            auto const drawn = TheScene.DrawnFrames();
            Wait(3);
            // A bar that stands still must not cause drawing of its own over these three seconds.
            CHECK(TheScene.DrawnFrames() - drawn <= 7); // The caret blinks.
            // Removed at once, so that this field isn't in the way of the next one.
            field->GetNode()->DestroyNow();
        }
    }
}
