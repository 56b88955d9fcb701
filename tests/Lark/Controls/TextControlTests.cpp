/*
 * Tries the controls that show or take text: links, marked words, long texts, length limits,
 * sections that fold, the handicap keypad and labels filled by name. Most tests define a small
 * template, act on it by taps or calls, and read the resulting texts and heights. The keypad tests
 * need the app's shell, since the keypad opens over a page and closes with it. Waits after a tap
 * let a movement end, or stop it halfway where the test is about turning back.
 */
#include <doctest/doctest.h>

#include "Device/Haptics.h"
#include "Device/Links.h"
#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/Controls/Labels/ExpandableTextField.h"
#include "Lark/Controls/Labels/TextElements.h"
#include "Lark/Controls/Labels/TextLinkHandler.h"
#include "Lark/Controls/Layout/DropMenuComponent.h"
#include "Lark/Shell/Navigation/EscapeButtonHandler.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Controls;
using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "Links of a text lead where they say, and numbers keep the plus sign of their country")
{
    struct {
        char const* Link;
        char const* Opened;
    } const tests[] = {
        {"call:+46 (0)70-123", "tel:+46070123"},
        {"email:club@ternholm.example", "mailto:club@ternholm.example"},
        {"url:ternholm.example", "https://ternholm.example"},
        {"url:http://ternholm.example:81/a:b", "http://ternholm.example:81/a:b"},
        {"url:privacy", "https://www.corvel.example/privacy-policy/"},
        {"url:file:///etc/passwd", nullptr},
        {"url:javascript://x", nullptr},
        {"hashtag:golf", nullptr},
        {"user:0", nullptr},
        {"", nullptr},
    };
    auto const handler = Node::Create("Text", Root)->AddComponent<TextLinkHandler>();
    for (auto const& test : tests) {
        CAPTURE(test.Link);
        // Made anew for each row, so that its list starts empty.
        Device::StandIn<Device::SimulatedLinks> links;
        handler->Follow(test.Link);
        REQUIRE(links->Opened.size() == (test.Opened ? 1 : 0));
        if (test.Opened)
            CHECK(links->Opened.front() == test.Opened);
    }
}

TEST_CASE_FIXTURE(StageTest, "A tap on a link follows it")
{
    // The link tag is escaped for the template's XML and reaches the label as markup.
    Templates::Define("Linked",
        R"(<Node><Label Text="&lt;link=&quot;email:a@b.example&quot;&gt;Write to us&lt;/link&gt;"/><TextLinkHandler/></Node>)");
    Device::StandIn<Device::SimulatedLinks> links;
    auto const node = Templates::Instantiate("Linked", Root);
    Tap("Write to us");
    CHECK(links->Opened.size() == 1);
    // Still within the page but at its lower edge, away from the text: only the link itself may
    // react.
    Tap(Vec2{node->WorldRect().Center().X, 5});
    CHECK(links->Opened.size() == 1);
}

TEST_CASE_FIXTURE(StageTest, "The marked part of a translated text becomes what the block says")
{
    // The star in a block takes the marked word. There is one block for two marks, so the first
    // becomes bold and the second stays as written.
    Templates::Define("Terms",
        R"(<Node><Label Term="Take the [_rules_] and [_care_]"/><LocalizedTextField textBlocks="&lt;b&gt;*&lt;/b&gt;"/></Node>)");
    auto const label = Templates::Instantiate<Label>("Terms", Root);
    CHECK(label->Text() == "Take the <b>rules</b> and [_care_]");
}

TEST_CASE_FIXTURE(StageTest, "A long text opens and closes, a short one has no button")
{
    Templates::Define("Column",
        R"(<Node><VerticalLayoutGroup/><Use Template="Controls/LongText" Name="Long"/><Node Name="Below" Height="50"/></Node>)");
    auto const column = Templates::Instantiate("Column", Root);
    auto const text = column->FindDeep("Text")->GetComponent<ExpandableTextFieldComponent>();
    text->Init("One line");
    Step();
    CHECK_FALSE(Shows("Show more"));
    // One line is 60 high. Seven lines make 420 when open, and the closed text is cut to 300,
    // which is five lines.
    CHECK(text->GetNode()->Height() == 60);
    text->Init("1<br>2<br>3<br>4<br>5<br>6<br>7");
    Step();
    CHECK(text->GetNode()->Height() == 300);
    Tap("Show more");
    Wait(0.4f);
    CHECK(text->GetNode()->Height() == 420);
    Tap("Show less");
    Wait(0.4f);
    CHECK(text->GetNode()->Height() == 300);
}

TEST_CASE_FIXTURE(StageTest, "A limit counts an emoji as one character and refuses what is too long")
{
    Templates::Define(
        "Short", R"(<Node><Box/><InputField/><EmojiTextLengthLimiter _characterLimit="5" _charLimitText="Count"/>
        <Node Name="Text"><Label/></Node><Node Name="Count"><Label/></Node></Node>)");
    auto const field = Templates::Instantiate<InputField>("Short", Root);
    // The thumb with its skin tone and the flag are two code points each, but count as one
    // character each: 2 and "abc" make 5.
    field->SetText("👍🏽🇸🇪abc");
    CHECK(Shows("5/5"));
    // The sixth character is refused and the old text stays, while the counter still shows the
    // length that was tried. Selecting the field brings it back to what is there.
    field->SetText("👍🏽🇸🇪abcd");
    CHECK(field->Text() == "👍🏽🇸🇪abc");
    CHECK(Shows("6/5"));
    field->Select();
    Step();
    CHECK(Shows("5/5")); // What is left of it.
}

TEST_CASE_FIXTURE(StageTest, "A section opens to the height of its content and closes from wherever it is")
{
    Templates::Define("Section",
        R"(<Node Height="content" Top="0"><VerticalLayoutGroup/><Use Template="Controls/DropMenu" Text="Details"><Node Height="200"/></Use></Node>)");
    auto const menu = Templates::Instantiate("Section", Root)->GetComponentInChildren<DropMenuComponent>();
    auto const mask = menu->GetNode()->FindDeep("Mask");
    Step();
    CHECK(mask->Height() == 0);
    Tap("Details");
    // Catches the section on its way between 0 and 200, so that the second tap has to turn it
    // round.
    Wait(0.1f);
    CHECK(mask->Height() > 20);
    CHECK(mask->Height() < 200);
    Tap("Details");
    Wait(0.4f);
    CHECK(mask->Height() == 0);
    // With true there is no movement: the full height is there at once.
    menu->Open(true);
    CHECK(mask->Height() == 200);
}

TEST_CASE_FIXTURE(Shell::ShellTest, "The keypad takes what can be a handicap")
{
    struct {
        char const* Start;
        char const* Keys; // "<" is the backspace.
        char const* Result;
    } const tests[] = {
        {"12.4", "8", "8"},
        {"12.4", ".", ""},
        {"", "+2.155", "+2.15"},
        {"", "1.2.3", "1.23"},
        {"", "3+", "30"},
        {"12.4", "<", ""},
        {"", "54<", "5"},
    };
    Device::StandIn<Device::SimulatedHaptic> haptic;
    for (auto const& test : tests) {
        CAPTURE(test.Start);
        CAPTURE(test.Keys);
        std::string value = test.Start;
        int closings = 0;
        HcpInputKeyboard::Show(value, [&](std::string const& input) { value = input; }, [&] { ++closings; });
        Wait(0.3f); // It slides in.
        // Keys are found by the text on them, apart from the backspace, which is an icon.
        for (auto key = test.Keys; *key; ++key)
            Tap(*key == '<' ? std::string("icon:backspace") : std::string(1, *key));
        CHECK(value == test.Result);
        Tap("Done");
        CHECK(closings == 1);
    }

    std::string typed;
    bool isDone = false;
    HcpInputKeyboard::Show("54.0", [&](std::string const& input) { typed = input; }, [&] { isDone = true; });
    Step(2);
    // A real keyboard follows the same rules: x is dropped and the comma becomes a point, which
    // gives "+2.15". The backspace leaves "+2.1", and Return acts as Done.
    TheScene.GetInput().Type("+x2,15");
    TheScene.GetInput().PressKey({.Key = Key::Backspace});
    TheScene.GetInput().PressKey({.Key = Key::Return});
    Wait(0.3f);
    CHECK(typed == "+2.1");
    CHECK(isDone);

    bool hasClosed = false;
    // The callback for input may be empty, as no key is pressed here.
    HcpInputKeyboard::Show("1", {}, [&] { hasClosed = true; });
    Step();
    // A tap high above the keypad closes it, and the closing is told as with Done.
    Tap(Vec2{500, 1900});
    Wait(0.3f);
    CHECK_FALSE(Shows("Done"));
    CHECK(hasClosed);
}

TEST_CASE_FIXTURE(Shell::ShellTest, "The keypad closes with the back key and with its page")
{
    DefineView("UI/Social/Feed");
    DefineView("UI/Challenges/Challenges");
    Shell::Router::Next("/feed");
    Step(2);
    HcpInputKeyboard::Show("1", {});
    Wait(0.3f);
    // The test runs once for each of these cases, from the start, so each has its own page and
    // keypad.
    SUBCASE("back") { Shell::EscapeButtonHandler::HandleBack(); }
    SUBCASE("another page") { Shell::Router::Next("/challenges"); }
    Wait(0.4f);
    CHECK_FALSE(Shows("Done"));
}

TEST_CASE_FIXTURE(StageTest, "Texts go to the labels that are named after them")
{
    Templates::Define("Facts",
        R"(<Node><VerticalLayoutGroup/><GenericElementTextPopulater/><TwoTextElement titleField="Par" contentField="Holes"/>
        <Node Name="Par"><Label/></Node><Node Name="Holes"><Label/><Node Name="Unit"><Label Text="holes"/></Node></Node>
        <Node Name="Hidden" Active="false"><Label/></Node></Node>)");
    auto const facts = Templates::Instantiate("Facts", Root);
    // A label is found by its node's name. The inactive one is left empty, and the unit inside
    // "Holes" keeps its own text.
    facts->GetComponent<GenericElementTextPopulater>()->SetData({{"Par", "72"}, {"Holes", "18"}, {"Hidden", "x"}});
    CHECK((Shows("72") && Shows("18") && Shows("holes")));
    CHECK(facts->Find("Hidden")->GetComponent<Label>()->Text().empty());
    facts->GetComponent<TwoTextElement>()->SetData("71", "9");
    CHECK((Shows("71") && Shows("9")));
}

TEST_CASE_FIXTURE(StageTest, "A head counts what its part of the page contains")
{
    Templates::Define("Head",
        R"(<Node><WidgetHeader _title="Title" _button="More"/><Node Name="Title"><Label Term="Home_Friends"/></Node>
        <Node Name="More"/></Node>)");
    auto const head = Templates::Instantiate<WidgetHeader>("Head", Root);
    // The flag decides whether the button shows, and the list fills the number into the translated
    // title.
    head->Setup(false, {"3"});
    CHECK(Shows("3 friends"));
    CHECK_FALSE(head->GetNode()->Find("More")->IsSelfActive());
    head->Setup(true, {"4"});
    CHECK(Shows("4 friends"));
    CHECK(head->GetNode()->Find("More")->IsSelfActive());
}
