/*
 * Edits a UTF-8 text in which a caret and an anchor, both byte offsets, enclose the selection.
 * Insertions and deletions first call Remember, which saves the old text for Undo, and then
 * Replace, which changes it and collapses the selection; the reverse order would save the changed
 * text. Select puts both offsets on character boundaries and ends a run of typing. A composition
 * is kept apart from the text and joined with it just for display, where a password also turns
 * into dots and positions have to be converted.
 */
#include "Stage/Text/TextEditor.h"

#include "Core/EmojiCounter.h"
#include "Core/NameInputFilter.h"
#include "Stage/Text/TaggedText.h"
#include "Stage/Text/TextBoundaries.h"

#include <algorithm>

namespace Lark::Stage {

namespace {

// Three bytes in UTF-8, so the boundaries in a row of dots are multiples of three.
constexpr std::string_view Dot = "•";
constexpr size_t UndoSteps = 100;

// The text is known to be valid.
char32_t Decode(std::string_view text, size_t& at)
{
    auto const first = uint8_t(text[at]);
    int const length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 1;
    // The shifted mask keeps the payload of the first byte. For E2 82 AC the length is 3 and the
    // mask 0x0F, which leaves 2; the next bytes make it 130 and then 8364, the euro sign.
    char32_t value = length == 1 ? first : first & (0x7F >> length);
    for (int i = 1; i < length; ++i)
        value = value << 6 | (uint8_t(text[at + size_t(i)]) & 0x3F);
    at += size_t(length);
    return value;
}

// The counterpart of Decode: 0xE9 is appended as C3 A9.
void Encode(std::string& text, char32_t value)
{
    if (value < 0x80) {
        text += char(value);
    } else if (value < 0x800) {
        text += char(0xC0 | value >> 6);
        text += char(0x80 | (value & 0x3F));
    } else if (value < 0x10000) {
        text += char(0xE0 | value >> 12);
        text += char(0x80 | (value >> 6 & 0x3F));
        text += char(0x80 | (value & 0x3F));
    } else {
        text += char(0xF0 | value >> 18);
        text += char(0x80 | (value >> 12 & 0x3F));
        text += char(0x80 | (value >> 6 & 0x3F));
        text += char(0x80 | (value & 0x3F));
    }
}

int Units(std::string_view text) { return TextBoundaries::ToUnits(text, int(text.size())); }

// Dots stand for code points: these count the same before and after a text is put together.
int CountDots(std::string_view text)
{
    // Bytes of the form 10xxxxxx continue a code point, so leaving them out counts the first byte
    // of each.
    return int(std::ranges::count_if(text, [](char c) { return (uint8_t(c) & 0xC0) != 0x80; }));
}

}

void TextEditor::SetText(std::string_view text)
{
    // Compared after cleaning: setting an equal text again keeps the composition and the undo
    // steps.
    auto clean = CleanText(text);
    if (clean == _text)
        return;
    _text = std::move(clean);
    _composition.clear();
    _undo.clear();
    _redo.clear();
    _lastStep = Step::None;
    // The old offsets may lie behind the new text or inside one of its characters; Select corrects
    // both.
    Select(_anchor, _caret);
}

std::string TextEditor::SelectedText() const
{
    return _text.substr(size_t(SelectionStart()), size_t(SelectionEnd() - SelectionStart()));
}

std::string TextEditor::TextToCopy() const { return Content == TextContent::Password ? "" : SelectedText(); }

void TextEditor::MoveTo(int position, bool selects) { Select(selects ? _anchor : position, position); }

// The start of the character around the position.
int TextEditor::Edge(int position) const
{
    position = std::clamp(position, 0, int(_text.size()));
    if (position == 0 || position == int(_text.size()))
        return position;
    // Starting one byte earlier finds the position itself if it is a boundary. In "aéb", position
    // 2 lies inside the é: the next boundary after 1 is 3, and the character before 3 starts at 1.
    auto const next = TextBoundaries::NextCharacter(_text, position - 1);
    return next == position ? position : TextBoundaries::PreviousCharacter(_text, next);
}

void TextEditor::Select(int anchor, int caret)
{
    _anchor = Edge(anchor);
    _caret = anchor == caret ? _anchor : Edge(caret);
    // A moved caret ends the run, so letters typed elsewhere get their own undo step.
    _lastStep = Step::None;
}

void TextEditor::SelectWordAt(int position)
{
    auto const [start, end] = TextBoundaries::WordAt(_text, position);
    Select(start, end);
}

void TextEditor::MoveLeft(bool selects, bool byWord)
{
    if (HasSelection() && !selects)
        MoveTo(SelectionStart());
    else
        MoveTo(byWord ? TextBoundaries::PreviousWord(_text, _caret) : TextBoundaries::PreviousCharacter(_text, _caret),
            selects);
}

void TextEditor::MoveRight(bool selects, bool byWord)
{
    if (HasSelection() && !selects)
        MoveTo(SelectionEnd());
    else
        MoveTo(
            byWord ? TextBoundaries::NextWord(_text, _caret) : TextBoundaries::NextCharacter(_text, _caret), selects);
}

// Returns the character to enter, which may differ from the given one, or 0 to refuse it. The text
// is what surrounds the insertion, already without the selection.
char32_t TextEditor::Filter(std::string_view text, int position, char32_t character) const
{
    // The blank keeps pasted lines apart; number and email fields refuse it further down.
    if (character == '\n' && Lines != TextLines::Multiple)
        character = ' ';
    if ((character < 0x20 && character != '\n') || character == 0x7F)
        return 0;

    bool const isDigit = character >= '0' && character <= '9';
    bool const isSign =
        (character == '-' || character == '+') && position == 0 && !text.starts_with('-') && !text.starts_with('+');
    switch (Content) {
    case TextContent::Integer:
        if (!isDigit && !(isSign && character == '-'))
            return 0;
        break;
    case TextContent::Decimal:
        // Converted before the search for a point, so a comma typed into "1.5" is refused as a
        // second one.
        if (character == ',')
            character = '.';                    // Many keyboards have only this one.
        if (!isDigit && !isSign && !(character == '.' && text.find('.') == std::string_view::npos))
            return 0;
        break;
    case TextContent::Email:
        if (character <= ' ' || character == 0xA0)
            return 0;
        break;
    case TextContent::Name:
        character = FilterNameInput(text, TextBoundaries::ToUnits(text, position), character);
        break;
    case TextContent::Standard:
    case TextContent::Password:
        break;
    }
    return character;
}

bool TextEditor::Insert(std::string_view inserted)
{
    // Inserted text ends the composition, even in a read-only field.
    _composition.clear();
    if (IsReadOnly)
        return false;

    // Without the selection: at a limit of 5, two selected letters of "abcde" make room for two
    // new ones.
    auto const before = _text.substr(0, size_t(SelectionStart()));
    auto const after = _text.substr(size_t(SelectionEnd()));
    auto const clean = CleanText(inserted);
    std::string accepted;
    for (int at = 0; at < int(clean.size());) {
        int const next = TextBoundaries::NextCharacter(clean, at);
        auto const character = std::string_view(clean).substr(size_t(at), size_t(next - at));
        at = next;
        if (!AllowsEmoji && EmojiCounter::CountCharacters(character).Emoji > 0)
            continue;

        auto const soFar = before + accepted;
        std::string filtered;
        for (size_t i = 0; i < character.size();) {
            auto const value = Decode(character, i);
            // Includes what was accepted so far, so a paste is checked like typing: "1.2.3" enters
            // a decimal field as "1.23".
            auto const text = soFar + filtered;
            if (auto const kept = Filter(text + after, int(text.size()), value))
                Encode(filtered, kept);
        }
        if (filtered.empty())
            continue;
        auto const result = soFar + filtered + after;
        if ((CharacterLimit > 0 && Units(result) > CharacterLimit) || (Fits && !Fits(result)))
            break;                              // No gaps: what comes later stays out too.
        accepted += filtered;
    }
    // Leaves before Remember, so a refused key adds no undo step and keeps the redo steps. An
    // empty input goes on and deletes the selection.
    if (accepted.empty() && !inserted.empty())
        return false;                           // The selection survives a refused character.
    // When "one two" is typed, the t starts a new step, and Undo first goes back to "one " with
    // its blank.
    auto const isBlank = [](char character) { return character == ' ' || character == '\n'; };
    if (!before.empty() && isBlank(before.back()) && !accepted.empty() && !isBlank(accepted.front()))
        _lastStep = Step::None; // Another word.
    // Four bytes are the longest code point. Longer input, such as most pastes, and input that
    // replaces a selection get their own step.
    Remember(accepted.size() <= 4 && !HasSelection() ? Step::Typing : Step::Other);
    return Replace(SelectionStart(), SelectionEnd(), accepted);
}

bool TextEditor::DeleteBackward(bool byWord)
{
    if (HasSelection())
        return DeleteSelection();
    if (IsReadOnly || _caret == 0)
        return false;
    Remember(byWord ? Step::Other : Step::Deleting);
    return Replace(
        byWord ? TextBoundaries::PreviousWord(_text, _caret) : TextBoundaries::PreviousCharacter(_text, _caret), _caret,
        {});
}

bool TextEditor::DeleteForward(bool byWord)
{
    if (HasSelection())
        return DeleteSelection();
    if (IsReadOnly || _caret == int(_text.size()))
        return false;
    Remember(byWord ? Step::Other : Step::Deleting);
    return Replace(
        _caret, byWord ? TextBoundaries::NextWord(_text, _caret) : TextBoundaries::NextCharacter(_text, _caret), {});
}

bool TextEditor::DeleteSelection()
{
    if (IsReadOnly || !HasSelection())
        return false;
    Remember(Step::Other);
    return Replace(SelectionStart(), SelectionEnd(), {});
}

// Call it before the text changes. A repeated step adds no state, since the one saved at the start
// of the run serves for all of it; Other adds one each time.
void TextEditor::Remember(Step step)
{
    _redo.clear();
    if (step == Step::Other || step != _lastStep) {
        _undo.push_back({_text, _caret});
        if (_undo.size() > UndoSteps)
            _undo.erase(_undo.begin());
    }
    _lastStep = step;
}

bool TextEditor::Replace(int from, int to, std::string_view text)
{
    bool const isSame = std::string_view(_text).substr(size_t(from), size_t(to - from)) == text;
    _text.replace(size_t(from), size_t(to - from), text);
    // Set directly, because Select would end the run that Remember has just noted.
    _caret = _anchor = Edge(from + int(text.size())); // What was parted may have become one character.
    return !isSame;
}

bool TextEditor::Undo()
{
    if (IsReadOnly || _undo.empty())
        return false;
    _redo.push_back({_text, _caret});
    _text = std::move(_undo.back().Text);
    // Copied before pop_back destroys the state.
    int const caret = _undo.back().Caret;
    _undo.pop_back();
    // Comes after the text is in place, as the caret is fitted to it. It also ends the run, so the
    // next letter starts a new step.
    MoveTo(caret);
    return true;
}

bool TextEditor::Redo()
{
    if (IsReadOnly || _redo.empty())
        return false;
    // Pushed directly, since Remember would clear the steps still to be redone.
    _undo.push_back({_text, _caret});
    _text = std::move(_redo.back().Text);
    int const caret = _redo.back().Caret;
    _redo.pop_back();
    MoveTo(caret);
    return true;
}

void TextEditor::Compose(std::string_view text, int caret)
{
    if (IsReadOnly)
        return;
    // Neither filtered nor limited here; that happens when the final text arrives through Insert.
    _composition = CleanText(text);
    _compositionCaret = std::clamp(caret, 0, int(_composition.size()));
}

std::string TextEditor::ShownText() const
{
    auto text = _text;
    if (IsComposing())
        text.replace(size_t(SelectionStart()), size_t(SelectionEnd() - SelectionStart()), _composition);
    if (!HasDots())
        return text;
    std::string dots;
    for (int i = CountDots(text); i > 0; --i)
        dots += Dot;
    return dots;
}

int TextEditor::ToShown(int position) const
{
    if (!HasDots())
        return position;
    // In "né", position 3 follows two code points and becomes 6.
    return CountDots(std::string_view(_text).substr(0, size_t(position))) * int(Dot.size());
}

int TextEditor::FromShown(int position) const
{
    if (!HasDots())
        return std::clamp(position, 0, int(_text.size()));
    int result = 0;
    // Goes the same way back: 6 means two code points, which end at byte 3 of "né". An offset
    // inside a dot counts as its start.
    for (int i = position / int(Dot.size()); i > 0 && result < int(_text.size()); --i) {
        size_t at = size_t(result);
        Decode(_text, at);
        result = int(at);
    }
    return result;
}

int TextEditor::ShownCaret() const
{
    if (!IsComposing())
        return ToShown(_caret);
    // The composition covers the selection, so its own offset is added to the selection's start.
    auto const before = std::string_view(_composition).substr(0, size_t(_compositionCaret));
    return ToShown(SelectionStart()) + (HasDots() ? CountDots(before) * int(Dot.size()) : int(before.size()));
}

std::pair<int, int> TextEditor::ShownComposition() const
{
    int const start = ToShown(SelectionStart());
    int const length = HasDots() ? CountDots(_composition) * int(Dot.size()) : int(_composition.size());
    return {start, start + length};
}

}
