/*
 * Drives a text field's editing state without a window: the tests set text, move the caret,
 * insert, delete, compose and undo, then compare the result. Positions are byte offsets into
 * UTF-8, though the caret steps over whole visible characters. The editor keeps two texts, the
 * real one and the shown one, which differ for passwords and during a composition. Content, line
 * mode and limits act on what is inserted afterwards, not on what already stands there.
 */
#include "Stage/Text/TextEditor.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

namespace {

TextEditor EditorWith(std::string_view text)
{
    TextEditor editor;
    editor.SetText(text);
    editor.MoveToEnd();
    return editor;
}

// What stands in a field of this kind after the text was typed, or pasted at once.
std::string Typed(TextContent content, std::string_view text, bool isPasted)
{
    TextEditor editor;
    editor.Content = content;
    if (isPasted) {
        editor.Insert(text);
    } else {
        // Each byte goes in as an insertion of its own, so the inputs must be ASCII; a longer
        // character would arrive in pieces.
        for (char const c : text)
            editor.Insert(std::string_view(&c, 1));
    }
    return editor.Text();
}

}

TEST_CASE("The caret and the delete keys go by what people see as one character")
{
    auto editor = EditorWith("a👨‍👩‍👧é🇸🇪"); // A family, a letter with a separate accent, a flag.
    // The accent is a code point of its own here: e and U+0301 take 1 + 2 bytes, and one backspace
    // must remove all three.
    editor.SetText("a👨‍👩‍👧e\u0301🇸🇪");
    editor.MoveToEnd();

    editor.DeleteBackward();
    CHECK(editor.Text() == "a👨‍👩‍👧e\u0301");
    editor.DeleteBackward();
    CHECK(editor.Text() == "a👨‍👩‍👧");
    editor.MoveLeft(false, false);
    CHECK(editor.Caret() == 1);
    editor.DeleteForward();
    CHECK(editor.Text() == "a");
}

TEST_CASE("A position inside a character moves to its edge")
{
    auto editor = EditorWith("x👨‍👩‍👧y");
    // The family fills bytes 1 to 18. Position 5 lies right after its first person, a valid code
    // point border but still inside the visible character.
    editor.MoveTo(5);
    CHECK(editor.Caret() == 1);
}

TEST_CASE("Typing replaces the selection, and arrows first collapse it")
{
    auto editor = EditorWith("one two three");
    editor.SelectWordAt(5);
    CHECK(editor.SelectedText() == "two");

    SUBCASE("typing")
    {
        CHECK(editor.Insert("2"));
        CHECK(editor.Text() == "one 2 three");
        CHECK(editor.Caret() == 5);
    }
    SUBCASE("left goes to its start")
    {
        editor.MoveLeft(false, false);
        // The word fills bytes 4 to 6. The caret stops at 4 instead of going one step further to
        // 3.
        CHECK(editor.Caret() == 4);
        CHECK_FALSE(editor.HasSelection());
    }
    SUBCASE("shift with a word's step extends it")
    {
        editor.MoveRight(true, true);
        CHECK(editor.SelectedText() == "two three");
    }
    SUBCASE("a refused character leaves it alone")
    {
        // The new kind doesn't filter the text that is already there. Insert has to judge the
        // character before it removes the selection, or a refused key would delete the word.
        editor.Content = TextContent::Integer;
        CHECK_FALSE(editor.Insert("x"));
        CHECK(editor.SelectedText() == "two");
    }
}

TEST_CASE("A double click between words takes the word before, at the end the last one")
{
    auto editor = EditorWith("one two");
    editor.SelectWordAt(3);
    CHECK(editor.SelectedText() == "one");
    editor.SelectWordAt(7);
    CHECK(editor.SelectedText() == "two");
}

TEST_CASE("Each kind of content lets in its own characters, typed and pasted alike")
{
    // Filters look at the place as well as the character: a sign counts only in front, and a
    // decimal takes one separator, with the comma turned into a point, so the later point in
    // +2,1.5x is dropped.
    struct {
        TextContent Content;
        // The first input is split after \x07, since a hex escape would take the following c as a
        // further digit.
        char const* Input;
        char const* Result;
    } const cases[] = {
        {TextContent::Standard,
            "a\tb\x07"
            "c",
            "abc"},
        {TextContent::Integer, "-1-2a.3", "-123"},
        {TextContent::Decimal, "+2,1.5x", "+2.15"},
        {TextContent::Email, " ann @lark.golf\n", "ann@lark.golf"},
        {TextContent::Name, "ann", "Ann"},
        {TextContent::Password, "p w<b>", "p w<b>"},
    };
    for (auto const& item : cases) {
        CHECK(Typed(item.Content, item.Input, false) == item.Result);
        CHECK(Typed(item.Content, item.Input, true) == item.Result);
    }
}

TEST_CASE("The limit counts 16-bit units and never splits a character")
{
    TextEditor editor;
    // Letters count 1 and each hand 2: two letters and one hand make 4, a second hand would make
    // 6. The c then fills the last unit.
    editor.CharacterLimit = 5;
    editor.Insert("ab👋👋");
    CHECK(editor.Text() == "ab👋");
    CHECK(editor.Insert("c"));
    CHECK_FALSE(editor.Insert("d"));

    // A longer text that came from the server stays whole, and can only get shorter.
    editor.SetText("a longer text");
    CHECK(editor.Text() == "a longer text");
    editor.MoveToEnd();
    CHECK_FALSE(editor.Insert("!"));
    CHECK(editor.DeleteBackward());
}

TEST_CASE("Emoji are left out where they aren't allowed")
{
    TextEditor editor;
    editor.AllowsEmoji = false;
    // The hand and its skin tone go together, and the spaces on both sides stay. The digit stays
    // too, although Unicode lists digits among the characters that can form emoji.
    editor.Insert("hi 👋🏽 1!");
    CHECK(editor.Text() == "hi  1!");
}

TEST_CASE("Only a field for several lines takes a line break")
{
    TextEditor editor;
    editor.Insert("a\nb");
    CHECK(editor.Text() == "a b");
    editor.Lines = TextLines::Multiple;
    editor.Insert("\r\nc");
    CHECK(editor.Text() == "a b\nc");
}

TEST_CASE("A password shows dots, keeps its caret's place and is never copied")
{
    auto editor = EditorWith("aé👋");
    editor.Content = TextContent::Password;
    CHECK(editor.ShownText() == "•••");
    // A dot takes 3 bytes, so the caret after three of them is at 9. Back the other way, 6 is
    // after two dots, which is byte 3 of the real text: 1 for a and 2 for é.
    CHECK(editor.ShownCaret() == 9);
    CHECK(editor.FromShown(6) == 3);
    editor.SelectAll();
    CHECK(editor.TextToCopy() == "");
    CHECK(editor.SelectedText() == "aé👋");
}

TEST_CASE("A composition shows at the caret and becomes text only when it is finished")
{
    auto editor = EditorWith("ab");
    editor.MoveTo(1);
    // The 3 is the caret inside the composition, after the first kana. It shows at 1 + 3 = 4, and
    // the composition covers 1 to 1 + 6 = 7.
    editor.Compose("にほ", 3);
    CHECK(editor.Text() == "ab");
    CHECK(editor.ShownText() == "aにほb");
    CHECK(editor.ShownCaret() == 4);
    CHECK(editor.ShownComposition() == std::pair(1, 7));

    SUBCASE("finished")
    {
        editor.Insert("日本");
        CHECK(editor.Text() == "a日本b");
        CHECK(editor.ShownText() == "a日本b");
    }
    SUBCASE("given up")
    {
        editor.Compose("", 0);
        CHECK(editor.ShownText() == "ab");
    }
}

TEST_CASE("Undo takes back the letters of a word together, and redo brings them again")
{
    // Three undo steps come out of this: the a with its space, the letters of car, and the
    // deletion. That is why the fourth undo fails and three redos end at the shorter word.
    auto editor = EditorWith("");
    for (auto const letter : {"a", " ", "c", "a", "r"})
        editor.Insert(letter);
    editor.DeleteBackward();
    CHECK(editor.Undo());
    CHECK(editor.Text() == "a car");
    CHECK(editor.Undo());
    CHECK(editor.Text() == "a ");
    CHECK(editor.Undo());
    CHECK(editor.Text() == "");
    CHECK_FALSE(editor.Undo());
    for (int i = 0; i < 3; ++i)
        CHECK(editor.Redo());
    CHECK(editor.Text() == "a ca");
}

TEST_CASE("A read-only text can be selected and copied, not changed")
{
    auto editor = EditorWith("fixed");
    editor.IsReadOnly = true;
    // With everything selected, an edit that slipped through would replace the whole text and
    // couldn't go unnoticed.
    editor.SelectAll();
    CHECK(editor.TextToCopy() == "fixed");
    CHECK_FALSE(editor.Insert("x"));
    CHECK_FALSE(editor.DeleteBackward());
    editor.Compose("x", 1);
    CHECK(editor.ShownText() == "fixed");
}
