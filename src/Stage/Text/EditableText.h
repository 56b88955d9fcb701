#pragma once

#include "Stage/Controls/Control.h"
#include "Stage/Input/Input.h"
#include "Stage/Text/Label.h"
#include "Stage/Text/TextEditor.h"

#include <optional>
#include <string>

namespace Lark::Stage {

class LongPressGesture;
class TextMarks;
struct Gesture;

enum class EndEditReason {
    KeyboardDone,
    KeyboardNext, // The focus moves to the next field.
    KeyboardCancel, // Escape or the back key: the only reason that discards the input.
    UserDeselect,
    ProgrammaticDeselect,
};

// Base class of TextField and InputField. The node holds a label that shows the text, ideally inside a text area that
// clips it:
//
//     Field            Box, InputField
//       Area           the part in which the text may show; scrolls when there is more
//         Text         Label
//       Placeholder    Label, shown while there is no text
//
// Indices and limits count UTF-16 code units.
class EditableText : public Control,
                     public TextInputHandler,
                     public SelectHandler,
                     public DeselectHandler,
                     public PointerClickHandler,
                     public PotentialDragHandler,
                     public BeginDragHandler,
                     public DragHandler,
                     public EndDragHandler,
                     public ScrollHandler,
                     public LayoutSource {
public:
    static MemberTable const& Members();

    EditableText();

    // ---- Parts, set by the template
    Handle<Label> TextLabel; // Defaults to the first label below the node.
    Handle<Node> TextArea;
    Handle<Graphic> Placeholder;
    bool IsInForm = false;             // The return key moves to the next such field.

    Color CaretColor = Color::FromBytes(0x08, 0x7A, 0x45);
    Color SelectionColor = Color::FromBytes(0x08, 0x7A, 0x45, 0x40);
    float CaretWidth = 4;
    bool SelectsAllOnBegin = false;

    // The node grows with its text from the one height to the other; 0 leaves the height alone.
    float ResizeMinHeight = 0;
    float ResizeMaxHeight = 0;

    // ---- Text
    std::string const& Text() const { return _editor.Text(); }
    void SetText(std::string_view text) { Set(text, true); } // Raises OnValueChanged if the text changes.
    void SetTextWithoutNotify(std::string_view text) { Set(text, false); }
    ControlEvent<std::string> OnValueChanged;

    // ---- What may be entered; see TextEditor.
    TextContent Content() const { return _editor.Content; }
    void SetContent(TextContent content); // Hides a password again.
    bool ShowsPassword() const { return _editor.ShowsPassword; }
    void SetShowsPassword(bool showsPassword);
    TextLines Lines() const { return _editor.Lines; }
    void SetLines(TextLines lines);
    int LineLimit() const { return _lineLimit; }
    void SetLineLimit(int lines) { _lineLimit = lines; }
    int CharacterLimit() const { return _editor.CharacterLimit; }
    void SetCharacterLimit(int units) { _editor.CharacterLimit = units; }
    bool AllowsEmoji() const { return _editor.AllowsEmoji; }
    void SetAllowsEmoji(bool allowsEmoji) { _editor.AllowsEmoji = allowsEmoji; }
    bool IsReadOnly() const { return _editor.IsReadOnly; }
    void SetReadOnly(bool isReadOnly) { _editor.IsReadOnly = isReadOnly; }

    // ---- Editing
    bool IsSelected() const { return _isEditing; }
    void Select(); // As if tapped; brings up the on-screen keyboard.
    void Deselect(EndEditReason reason = EndEditReason::ProgrammaticDeselect);
    void SelectNext(); // The next field of its form. Without one, the editing ends.
    EndEditReason LastEndReason() const { return _lastEndReason; } // For handlers that only get the text.

    int CaretPosition() const;
    void SetCaretPosition(int units);
    void MoveCaretToEnd();
    void SelectAll();
    std::string SelectedText() const { return _editor.SelectedText(); }
    std::string TextToCopy() const { return _editor.TextToCopy(); } // The same, but empty for a password.
    Rect CaretRect() const; // In the node's space.
    Rect SelectionRect() const; // The part that shows. The caret's when nothing is selected.

    void Cut();
    void Copy();
    void Paste();

    // The menu with these commands, after a long press or a tap on the selection. The application opens it, from the
    // pool, or returns null when it has nothing to offer.
    static inline Node* (*OpenActionBar)(EditableText& field) = nullptr;
    void HideActionBar();

    // ---- Scrolling of a text that is larger than its area
    float TextHeight() const;
    Vec2 ScrollOffset() const { return _scroll; } // Grows to the right and downwards.
    void ScrollTo(Vec2 offset);
    ControlEvent<Vec2> OnScrolled;

    // ---- Handlers
    void OnTextInput(std::string const& text) override;
    void OnComposition(std::string const& text, int caret) override;
    bool OnKeyDown(KeyEvent const& key) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    LayoutSize Sizes(int axis) const override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnRectChanged() override;

    virtual void Began() = 0;
    virtual void Ended(EndEditReason reason) = 0;

private:
    friend class TextMarks;

    void Set(std::string_view text, bool notifies);
    void FindParts();
    void Show(); // Updates the displayed text, caret and selection.
    void ShowMarks(bool followsCaret);
    void Changed(bool hasNewText); // After a command of the user.
    void Resize();
    void FollowCaret();
    Vec2 ScrollRange(Vec2& least) const;
    int PositionAt(Vec2 worldPoint) const;
    float LineHeight() const;
    EditableText* FindNeighbour(bool isInForm, bool isBackward = false) const;
    void MoveByLines(int lines, bool selects);
    void FinishComposition();
    bool FitsLineLimit(std::string const& text) const;
    void End();
    bool IsActionBarOpen() const;
    void ShowActionBar();
    Rect ToNode(Rect const& box) const; // From the space of the label's layout.
    Routine Blink();
    void OnLongPress(Gesture& press);

    TextEditor _editor;
    Handle<Node> _actionBar; // While it is open.
    Handle<Node> _marksNode;
    TextMarks* _marks = nullptr; // On that node.
    int _lineLimit = 0;
    bool _isEditing = false;
    bool _isCaretShown = false;
    bool _isDraggingSelection = false;
    std::optional<float> _column; // The column that the caret aims for when it moves up and down.
    EndEditReason _endReason = EndEditReason::UserDeselect; // The reason to report if editing ends now.
    EndEditReason _lastEndReason = EndEditReason::UserDeselect;
    Vec2 _scroll;
    RoutineHandle _blink;
    Handle<LongPressGesture> _longPress;
    Subscription _longPresses;
};

}
