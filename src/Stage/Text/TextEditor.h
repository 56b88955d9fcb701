#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Lark {

class EnumNames; // Core/EnumNames.h

}

namespace Lark::Stage {

// What a text field is for. Selects the on-screen keyboard and the allowed characters.
enum class TextContent {
    Standard,
    Email,
    Password,  // Shown as dots.
    Integer,
    Decimal,   // With "." and a sign in front: plus handicaps are typed as "+2.1".
    Name,      // Of a person.
};
EnumNames const& NamesOf(TextContent);

enum class TextLines {
    Single,
    Wrapped,   // As many lines as the text needs; return ends the editing.
    Multiple,  // Return starts a new line.
};
EnumNames const& NamesOf(TextLines);

// The model of a text field: text, caret, selection and editing commands, independent of window and layout. Positions
// are byte offsets at the boundaries of user-perceived characters.
class TextEditor {
public:
    // ---- What may be entered. Texts set by the program are taken as they are.
    TextContent Content = TextContent::Standard;
    TextLines Lines = TextLines::Single;
    int CharacterLimit = 0; // In UTF-16 code units; 0 = none.
    bool AllowsEmoji = true;
    bool IsReadOnly = false;        // Selecting and copying work.
    bool ShowsPassword = false; // In place of its dots.
    std::function<bool(std::string const& text)> Fits; // Rejects text that would need too many lines.

    std::string const& Text() const { return _text; }
    void SetText(std::string_view text); // The caret stays where it was, as far as there is text.

    int Caret() const { return _caret; }
    int SelectionStart() const { return std::min(_caret, _anchor); }
    int SelectionEnd() const { return std::max(_caret, _anchor); }
    bool HasSelection() const { return _caret != _anchor; }
    std::string SelectedText() const;
    std::string TextToCopy() const; // Empty for a password.

    void MoveTo(int position, bool selects = false);
    void Select(int anchor, int caret);
    void SelectAll() { Select(0, int(_text.size())); }
    void SelectWordAt(int position);
    void MoveToEnd() { MoveTo(int(_text.size())); }

    // The arrow keys. A selection collapses to its edge first.
    void MoveLeft(bool selects, bool byWord);
    void MoveRight(bool selects, bool byWord);

    // ---- Edits; they return true if the text has changed.
    bool Insert(std::string_view text); // Replaces the selection, as typing and pasting do.
    bool DeleteBackward(bool byWord = false);
    bool DeleteForward(bool byWord = false);
    bool DeleteSelection();
    bool Undo();
    bool Redo();

    // ---- Input methods: the composition, which isn't part of the text yet. Empty when composing ends.
    void Compose(std::string_view text, int caret); // The caret as a byte offset in it.
    bool IsComposing() const { return !_composition.empty(); }

    // ---- What to show: dots for a password, the composition at its place.
    std::string ShownText() const;
    int ToShown(int position) const;
    int FromShown(int position) const;
    int ShownCaret() const;
    std::pair<int, int> ShownComposition() const; // From, to.

private:
    struct State {
        std::string Text;
        int Caret = 0;
    };
    enum class Step { None, Typing, Deleting, Other };

    bool HasDots() const { return Content == TextContent::Password && !ShowsPassword; }
    char32_t Filter(std::string_view text, int position, char32_t character) const;
    int Edge(int position) const;
    void Remember(Step step);
    bool Replace(int from, int to, std::string_view text);

    std::string _text;
    int _caret = 0;
    int _anchor = 0;
    std::string _composition;
    int _compositionCaret = 0;
    std::vector<State> _undo;
    std::vector<State> _redo;
    Step _lastStep = Step::None; // Letters typed in a row are undone together.
};

}
