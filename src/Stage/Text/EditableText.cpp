/*
 * Lets the user edit the text of a label. Keys, typed text, compositions and pointers change
 * _editor, and Show then brings its text to the label, fits the height, scrolls to the caret and
 * restarts the blinking. When only the caret or the selection has moved, ShowMarks is enough;
 * Changed chooses between the two. Editing begins in OnSelect and finishes in End, normally
 * because the selected node of the scene's input changes, which is what Select and Deselect ask
 * for. The shown text can differ from the edited one, so positions pass through ToShown and
 * FromShown on their way to and from the layout.
 */
#include "Stage/Text/EditableText.h"

#include "Stage/Drawing/Canvas.h"
#include "Stage/Input/Gestures.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Text/TextBoundaries.h"
#include "Stage/Text/TextClipboard.h"

#include <algorithm>
#include <cmath>

namespace Lark::Stage {

namespace {

constexpr float CaretOnSeconds = 0.55f;
constexpr float CaretOffSeconds = 0.45f;
constexpr float CompositionLine = 3;       // Height of the line below a composition.

// The node above the field that scrolls, or otherwise wants the event.
template<typename Handler>
Node* HandlerAbove(Node const* node)
{
    // Starts at the parent because the field handles such events itself.
    return node->Parent() ? Pointers::FindHandler<Handler>(node->Parent()) : nullptr;
}

}

// Selection, composition and caret, in the space of the label.
class TextMarks : public Graphic {
public:
    TextMarks()
    {
        CatchesPointer = false;
        ReachesFar = true;
    }
    // Set only after AddComponent has returned, so the callbacks below must cope with an empty
    // handle.
    Handle<EditableText> Field;

protected:
    // The label gets its size later than the field, whose text may be older than the first layout.
    void OnRectChanged() override
    {
        Graphic::OnRectChanged();
        if (Field && Field->TextLabel)
            Field->FollowCaret();
    }

    // Draws nothing outside of editing. A composition takes precedence over a selection, and the
    // caret is left out while something is selected. The layout's boxes are relative to its
    // origin, which add puts back.
    void BuildMesh(Mesh& mesh, float) override
    {
        if (!Field || !Field->_isEditing || !Field->TextLabel)
            return;
        auto const& field = *Field;
        auto const& editor = field._editor;
        auto const& layout = field.TextLabel->GetLayout();
        auto const origin = field.TextLabel->LayoutOrigin();
        auto const add = [&](Rect const& box, Stage::Color const& color) {
            mesh.AddQuad({box.X + origin.X, box.Y + origin.Y, box.Width, box.Height}, {}, color);
        };

        mesh.UseTexture({});
        if (editor.IsComposing()) {
            auto const [from, to] = editor.ShownComposition();
            // Y grows upwards, so a low box that starts at box.Y lies along the lower edge of the
            // line.
            for (auto const& box : layout.SelectionBounds(from, to))
                add({box.X, box.Y, box.Width, CompositionLine}, field.CaretColor);
        } else if (editor.HasSelection()) {
            for (auto const& box :
                layout.SelectionBounds(editor.ToShown(editor.SelectionStart()), editor.ToShown(editor.SelectionEnd())))
                add(box, field.SelectionColor);
        }
        if (field._isCaretShown && !editor.HasSelection()) {
            auto const caret = layout.CaretAt(editor.ShownCaret());
            // Centred on the position between two characters: at X 10 a caret of width 2 covers 9
            // to 11.
            add({caret.X - field.CaretWidth / 2, caret.Y, field.CaretWidth, caret.Height}, field.CaretColor);
        }
    }
};

EditableText::EditableText()
{
    PressedTint = NormalTint;
    // Lets the editor ask whether a text would fit before it takes it. The callback holds this, so
    // it is tied to this very object.
    _editor.Fits = [this](std::string const& text) { return FitsLineLimit(text); };
}

// ---- Steps

void EditableText::OnCreate()
{
    FindParts();
    Show();
}

void EditableText::OnEnable()
{
    Control::OnEnable();
    Show();
}

// End calls handlers through Ended, and these may destroy the field. Therefore the input is
// fetched beforehand and the handle is checked before GetNode is used again. If a handler has
// selected another node, that selection stays.
void EditableText::OnDisable()
{
    Control::OnDisable();
    if (!_isEditing)
        return;
    _endReason = EndEditReason::ProgrammaticDeselect;
    Handle<EditableText> const alive(this);
    auto& input = GetScene().GetInput();
    End();
    if (alive && input.Selected() == GetNode())
        input.Select(nullptr);
}

void EditableText::OnRectChanged()
{
    if (TextLabel)
        FollowCaret();
}

// Uses the label that was set, or else the first one below the node that isn't the placeholder.
// Without a label it returns early and can be called again later; once the marks exist it does
// nothing more.
void EditableText::FindParts()
{
    if (!TextLabel) {
        for (auto* const label : GetNode()->GetComponentsInChildren<Label>(/*includesInactive=*/true)) {
            if (Placeholder != label) {
                TextLabel = label;
                break;
            }
        }
    }
    if (!TextLabel || _marks)
        return;
    auto* const label = TextLabel->GetNode();
    TextLabel->CatchesPointer = false;
    TextLabel->ReachesFar = true;
    // A child of the label with the same pivot and the full size shares the label's space and
    // scrolls with it, so positions in the layout need no further conversion.
    auto* const marks = Node::Create("Marks", label);
    marks->SetPivot(label->Pivot());
    marks->Stretch();
    _marks = marks->AddComponent<TextMarks>();
    _marks->Field = this;
    _marksNode = marks;
    if (TextArea) {
        auto* const mask = TextArea->GetOrAddComponent<Mask>();
        mask->SetPadding({-CaretWidth, -CaretWidth, 0, 0});
    }
}

// ---- Settings

void EditableText::SetContent(TextContent content)
{
    _editor.Content = content;
    // This also calls Show, which brings the label up to date with the new content.
    SetShowsPassword(false);
}

void EditableText::SetShowsPassword(bool showsPassword)
{
    _editor.ShowsPassword = showsPassword;
    Show();
}

void EditableText::SetLines(TextLines lines)
{
    _editor.Lines = lines;
    Show();
}

// Lays the text out in a layout of its own, with the style and present size of the label, so the
// label stays untouched if the text is refused. With a limit of 3, a text that wraps into 4 lines
// doesn't fit. A limit of 0 or less means none.
bool EditableText::FitsLineLimit(std::string const& text) const
{
    if (_lineLimit <= 0 || !TextLabel)
        return true;
    TextLayout probe;
    probe.SetStyle(TextLabel->Style());
    probe.SetText(text);
    probe.SetBox(TextLabel->GetNode()->Size());
    return probe.LineCount() <= _lineLimit;
}

// ---- Text

void EditableText::Set(std::string_view text, bool notifies)
{
    auto const before = _editor.Text();
    _editor.SetText(text);
    // Compares with what the editor holds now rather than with the argument, so a text that leaves
    // the editor unchanged notifies nobody.
    if (before == _editor.Text())
        return;
    HideActionBar();
    Show();
    if (notifies)
        OnValueChanged(_editor.Text());
}

void EditableText::Show()
{
    // Setters may run before the component has a node.
    if (!GetNode())
        return;
    if (!TextLabel)
        return;
    bool const wraps = _editor.Lines != TextLines::Single;
    TextLabel->ChangeStyle([this, wraps](TextStyle& style) {
        // Whatever the user types must appear literally and not be taken for markup.
        style.IsRich = false;
        style.Wraps = wraps;
        // The ellipsis is only for a single line at rest. While editing, the whole line has to be
        // laid out so that the caret can reach each character and the view can scroll to it.
        style.Overflow = wraps || _isEditing ? TextOverflow::Overflow : TextOverflow::Ellipsis;
    });
    auto const text = _editor.ShownText();
    TextLabel->SetText(text);
    if (Placeholder)
        Placeholder->SetEnabled(text.empty());
    // Before ShowMarks, because following the caret depends on the final size.
    Resize();
    ShowMarks(true);
}

// Without followsCaret the view stays where it is, which suits a selection made under the pointer
// or one of the whole text.
void EditableText::ShowMarks(bool followsCaret)
{
    if (followsCaret)
        FollowCaret();
    // The routine starts over at each change, so the caret is visible right after it moves instead
    // of vanishing halfway through a blink. Outside of editing it just stops.
    StopRoutine(_blink);
    if (_isEditing)
        _blink = StartRoutine(Blink());
    if (_marksNode)
        _marks->MarkMeshDirty();
}

// hasNewText is the result of the editor's operation. Handlers of OnValueChanged run after Show,
// so they find the label up to date.
void EditableText::Changed(bool hasNewText)
{
    HideActionBar();
    if (hasNewText) {
        Show();
        OnValueChanged(_editor.Text());
    } else {
        ShowMarks(true);
    }
}

Routine EditableText::Blink()
{
    // Runs until ShowMarks stops it.
    for (;;) {
        _isCaretShown = true;
        if (_marksNode)
            _marks->MarkMeshDirty();
        co_await WaitSeconds(CaretOnSeconds);
        _isCaretShown = false;
        if (_marksNode)
            _marks->MarkMeshDirty();
        co_await WaitSeconds(CaretOffSeconds);
    }
}

// ---- Size and scrolling

float EditableText::TextHeight() const { return TextLabel ? TextLabel->PreferredHeight() : 0; }

// The average over all lines: 3 lines with a height of 72 give 24. Callers must have checked
// TextLabel.
float EditableText::LineHeight() const
{
    auto const& layout = TextLabel->GetLayout();
    return layout.TextBounds().Height / float(layout.LineCount());
}

LayoutSize EditableText::Sizes(int axis) const
{
    if (axis == 0 || !TextLabel || (ResizeMinHeight <= 0 && ResizeMaxHeight <= 0))
        return {};
    // What the field adds around its label. With a field of 60, a label of 40 and a text of 72,
    // this is 20 and the wanted height 92; a maximum of 80 would cut it to 80.
    float const around = GetNode()->Height() - TextLabel->GetNode()->Height();
    float const wanted = std::max(TextHeight() + around, ResizeMinHeight);
    return {ResizeMinHeight, ResizeMaxHeight > 0 ? std::min(wanted, ResizeMaxHeight) : wanted, -1};
}

void EditableText::Resize()
{
    auto const height = Sizes(1).Preferred;
    // A negative height means that there is nothing to fit. The tolerance keeps rounding errors
    // from starting a layout again and again.
    if (height < 0 || std::abs(height - GetNode()->Height()) < 0.01f)
        return;
    GetNode()->SetHeight(height);
    Layout::MarkForRebuild(GetNode());
}

// How far the text reaches beyond its label: the least and the largest offset.
Vec2 EditableText::ScrollRange(Vec2& least) const
{
    // Offsets count to the right and downwards, while Y in the layout grows upwards from the lower
    // edge of the area. With an area of 100 by 40, a text that ends at X 150 and reaches down to Y
    // -30, and a caret of width 2, the largest offset is 51, 30. Half the caret is added so that
    // it fits behind the last character.
    auto const area = TextLabel->GetNode()->Size();
    auto const text = TextLabel->GetLayout().TextBounds();
    float const right = text.Right() + CaretWidth / 2;
    least = {std::min(0.f, text.Left()), std::min(0.f, area.Y - text.Top())};
    return {std::max(0.f, right - area.X), std::max(0.f, -text.Bottom())};
}

void EditableText::ScrollTo(Vec2 offset)
{
    if (!TextLabel)
        return;
    Vec2 least;
    auto const most = ScrollRange(least);
    offset = {std::clamp(offset.X, least.X, std::max(least.X, most.X)),
        std::clamp(offset.Y, least.Y, std::max(least.Y, most.Y))};
    // Too small a step moves nothing and doesn't call OnScrolled. OnScroll relies on _scroll
    // staying equal in that case.
    if ((offset - _scroll).Length() < 0.01f)
        return;
    auto* const label = TextLabel->GetNode();
    // Moves the label by the difference, which keeps any position it had from elsewhere. From 0, 0
    // to 51, 30 it goes 51 to the left and 30 up.
    label->SetAnchoredPosition(label->AnchoredPosition() + Vec2{_scroll.X - offset.X, offset.Y - _scroll.Y});
    _scroll = offset;
    OnScrolled(_scroll);
}

void EditableText::FollowCaret()
{
    if (!TextLabel)
        return;
    if (!_isEditing) {
        // At rest the text is shown from its beginning.
        ScrollTo({});
        return;
    }
    auto const area = TextLabel->GetNode()->Size();
    auto const caret = TextLabel->GetLayout().CaretAt(_editor.ShownCaret());
    float const halfLine = std::max(caret.Height, LineHeight()) / 2;
    auto offset = _scroll;
    // The smallest move that brings the whole caret into view. In an area of width 100, a caret of
    // width 2 at X 130 allows offsets from 31 to 129, so 0 becomes 31 and 60 stays. The max keeps
    // the bounds in order when the area is narrower than the caret.
    offset.X = std::clamp(offset.X, caret.X + CaretWidth / 2 - area.X,
        std::max(caret.X - CaretWidth / 2, caret.X + CaretWidth / 2 - area.X));
    float const down = area.Y - caret.Center().Y - halfLine; // From the area's upper edge to both edges of the line.
    float const downEnd = down + halfLine * 2;
    // The same for the line: with an area of height 40 and a line from Y 0 down to -20, down is 40
    // and downEnd 60, which allows 20 to 40. If the line is taller than the area the bounds trade
    // places, hence min and max.
    offset.Y = std::clamp(offset.Y, std::min(downEnd - area.Y, down), std::max(downEnd - area.Y, down));
    ScrollTo(offset);
}

// ---- Editing

void EditableText::Select()
{
    if (IsActiveAndEnabled() && IsInteractable())
        GetScene().GetInput().Select(GetNode());
}

void EditableText::Deselect(EndEditReason reason)
{
    if (!_isEditing)
        return;
    // Must come before the selection changes, since End reads it on the way.
    _endReason = reason;
    GetScene().GetInput().Select(nullptr);
}

void EditableText::OnSelect()
{
    if (_isEditing)
        return;
    _isEditing = true;
    // What is reported if the selection goes elsewhere without anyone giving a reason.
    _endReason = EndEditReason::UserDeselect;
    if (SelectsAllOnBegin)
        _editor.SelectAll();
    else
        _editor.MoveToEnd();
    // Created at the first editing and from then on only switched on and off, so at rest the field
    // has no long press of its own.
    if (!_longPress) {
        _longPress = GetNode()->AddComponent<LongPressGesture>();
        _longPresses = _longPress->OnGesture.Add([this](Gesture& press) { OnLongPress(press); });
    }
    _longPress->SetEnabled(true);
    GetScene().GetInput().ShowKeyboard(true);
    Show();
    Began();
}

void EditableText::OnDeselect()
{
    // OnDisable has already called End when it clears the selection.
    if (_isEditing)
        End();
}

void EditableText::End()
{
    FinishComposition();
    _isEditing = false;
    _isDraggingSelection = false;
    if (_longPress)
        _longPress->SetEnabled(false);
    // Moving the caret to where it is drops the selection.
    _editor.MoveTo(_editor.Caret());
    HideActionBar();
    // With _isEditing off, this scrolls back to the start, stops the blinking and allows the
    // ellipsis again.
    Show();

    // Another field keeps the keyboard open.
    auto& input = GetScene().GetInput();
    auto* const next = input.Selected();
    if (!next || next == GetNode() || !next->GetComponent<EditableText>())
        input.ShowKeyboard(false);
    // Puts the default back for the next time. Ended comes last, because its handlers may select,
    // change or destroy the field.
    _lastEndReason = std::exchange(_endReason, EndEditReason::UserDeselect);
    Ended(_lastEndReason);
}

// Callers count in units and the editor in positions of its own; SetCaretPosition converts the
// other way.
int EditableText::CaretPosition() const { return TextBoundaries::ToUnits(_editor.Text(), _editor.Caret()); }

void EditableText::SetCaretPosition(int units)
{
    _editor.MoveTo(TextBoundaries::FromUnits(_editor.Text(), units));
    ShowMarks(true);
}

void EditableText::MoveCaretToEnd()
{
    _editor.MoveToEnd();
    ShowMarks(true);
}

void EditableText::SelectAll()
{
    _editor.SelectAll();
    ShowMarks(false);
}

Rect EditableText::CaretRect() const
{
    if (!TextLabel)
        return GetNode()->LocalRect();
    return ToNode(TextLabel->GetLayout().CaretAt(_editor.ShownCaret()));
}

Rect EditableText::SelectionRect() const
{
    if (!TextLabel || !_editor.HasSelection())
        return CaretRect();
    auto const lines = TextLabel->GetLayout().SelectionBounds(
        _editor.ToShown(_editor.SelectionStart()), _editor.ToShown(_editor.SelectionEnd()));
    // Without boxes to join, the caret stands in for the selection.
    if (lines.empty())
        return CaretRect();
    auto min = lines.front().Min();
    auto max = lines.front().Max();
    for (auto const& line : lines) {
        min = {std::min(min.X, line.Left()), std::min(min.Y, line.Bottom())};
        max = {std::max(max.X, line.Right()), std::max(max.Y, line.Top())};
    }
    // Lines that are scrolled out of view don't count, so the result stays within the field.
    return Rect::Intersection(ToNode(Rect::FromCorners(min, max)), GetNode()->LocalRect());
}

Rect EditableText::ToNode(Rect const& box) const
{
    auto const toNode = [this](Vec2 point) {
        // Going through world space takes in the label's scrolling and whatever nodes lie between
        // it and the field.
        return GetNode()->ToLocal(TextLabel->GetNode()->ToWorld(point + TextLabel->LayoutOrigin()));
    };
    return Rect::FromCorners(toNode(box.Min()), toNode(box.Max()));
}

// ---- Keyboard

void EditableText::OnTextInput(std::string const& text)
{
    if (!_isEditing)
        return;
    // Typing ends a series of up and down steps, so the remembered column no longer applies.
    _column.reset();
    bool const wasComposing = _editor.IsComposing();
    bool const isNew = _editor.Insert(text);
    // The label still shows the composition, and Changed(false) would only refresh the marks.
    if (wasComposing && !isNew)
        Show();
    Changed(isNew);
}

// OnValueChanged isn't called here, as the text is still provisional; OnTextInput reports it once
// it is inserted.
void EditableText::OnComposition(std::string const& text, int caret)
{
    if (!_isEditing)
        return;
    HideActionBar();
    _editor.Compose(text, caret);
    Show();
}

void EditableText::FinishComposition()
{
    if (!_editor.IsComposing())
        return;
    _editor.Compose({}, 0);
    Show();
}

// Among the fields of the same page, but not of those that lie hidden behind it.
EditableText* EditableText::FindNeighbour(bool isInForm, bool isBackward) const
{
    if (isInForm && !IsInForm)
        return nullptr;
    auto const fillsScreen = [&screen = GetScene().Screen()](Rect const& area) {
        return area.Width > float(screen.Width) - 1 && area.Height > float(screen.Height) - 1;
    };
    // A node counts as hidden if it or a node above it has a canvas that is switched off.
    auto const isHidden = [](Node const* node) {
        while (node && !(node->OwnCanvas() && !node->OwnCanvas()->IsEnabled()))
            node = node->Parent();
        return node != nullptr;
    };
    auto page = GetNode();
    // Climbs to the nearest node that covers the screen, give or take one unit, or else to the
    // root.
    while (page->Parent() && !fillsScreen(page->WorldRect()))
        page = page->Parent();
    auto fields = page->GetComponentsInChildren<EditableText>();
    // The field itself is always kept, whatever its state, so that its place in the list can be
    // found below.
    std::erase_if(fields, [&](auto const field) {
        return field != this
            && (!field->IsActiveAndEnabled() || !field->IsInteractable() || (isInForm && !field->IsInForm)
                || isHidden(field->GetNode()));
    });
    auto const self = std::ranges::find(fields, this);
    // There is no wrapping round: the first field has none before it and the last none after it.
    if (isBackward)
        return self == fields.begin() ? nullptr : *std::prev(self);
    return self == fields.end() || self + 1 == fields.end() ? nullptr : *std::next(self);
}

void EditableText::SelectNext()
{
    if (auto* const next = FindNeighbour(/*isInForm=*/true))
        next->Select();
    else
        Deselect();
}

// While editing, each key counts as handled, even one that does nothing here, so it has no second
// effect elsewhere.
bool EditableText::OnKeyDown(KeyEvent const& key)
{
    if (!_isEditing)
        return false;
    if (_editor.IsComposing())
        return true; // The input method's.
    bool const byWord = key.IsCommandDown || key.IsAltDown;
    // Only an unbroken series of up and down keeps its column.
    if (key.Key != Key::Up && key.Key != Key::Down)
        _column.reset();

    // The edge is looked up in the shown text and then converted back for the editor. With Shift
    // the selection extends to it.
    auto const moveInLine = [&](int (TextLayout::*edge)(int) const) {
        if (TextLabel)
            _editor.MoveTo(_editor.FromShown((TextLabel->GetLayout().*edge)(_editor.ShownCaret())), key.IsShiftDown);
        Changed(/*hasNewText=*/false);
    };
    switch (key.Key) {
    case Key::Left:
        _editor.MoveLeft(key.IsShiftDown, byWord);
        Changed(/*hasNewText=*/false);
        break;
    case Key::Right:
        _editor.MoveRight(key.IsShiftDown, byWord);
        Changed(/*hasNewText=*/false);
        break;
    case Key::Up:
        MoveByLines(-1, key.IsShiftDown);
        break;
    case Key::Down:
        MoveByLines(1, key.IsShiftDown);
        break;
    case Key::Home:
        moveInLine(&TextLayout::LineStart);
        break;
    case Key::End:
        moveInLine(&TextLayout::LineEnd);
        break;
    case Key::Backspace:
        Changed(_editor.DeleteBackward(byWord));
        break;
    case Key::Delete:
        Changed(_editor.DeleteForward(byWord));
        break;
    case Key::Escape:
        if (IsActionBarOpen())
            HideActionBar();
        else
            Deselect(EndEditReason::KeyboardCancel);
        break;
    case Key::Tab:
    case Key::Return: {
        // With the command key, Return leaves a field of several lines just as it leaves the
        // others.
        if (key.Key == Key::Return && _editor.Lines == TextLines::Multiple && !key.IsCommandDown) {
            Changed(_editor.Insert("\n"));
            break;
        }
        // Tab goes through all fields.
        auto* const next = FindNeighbour(key.Key == Key::Return, key.Key == Key::Tab && key.IsShiftDown);
        if (next) {
            // Selecting the next field ends this one, so the reason has to be there first. Without
            // a next field, Return finishes the editing and Tab does nothing.
            _endReason = EndEditReason::KeyboardNext;
            GetScene().GetInput().Select(next->GetNode());
        } else if (key.Key == Key::Return) {
            Deselect(EndEditReason::KeyboardDone);
        }
        break;
    }
    case Key::A:
        if (key.IsCommandDown)
            SelectAll();
        break;
    case Key::C:
        if (key.IsCommandDown)
            Copy();
        break;
    case Key::X:
        if (key.IsCommandDown)
            Cut();
        break;
    case Key::V:
        if (key.IsCommandDown)
            Paste();
        break;
    case Key::Z:
        if (key.IsCommandDown)
            Changed(key.IsShiftDown ? _editor.Redo() : _editor.Undo());
        break;
    case Key::None:
    case Key::Other:
        break;
    }
    return true;
}

void EditableText::MoveByLines(int lines, bool selects)
{
    if (!TextLabel)
        return;
    auto const& layout = TextLabel->GetLayout();
    auto const caret = layout.CaretAt(_editor.ShownCaret());
    auto const text = layout.TextBounds();
    // Y grows upwards, so one line down subtracts a line's height.
    float const y = caret.Center().Y - float(lines) * LineHeight();
    // Remembers X from the first step, so passing through a short line doesn't lose the column.
    if (!_column)
        _column = caret.X;
    // Going up from the first line jumps to the start of the text, going down from the last one to
    // its end. With lines of 20 and a top at 40, up from a centre of 30 gives 50, which is above
    // the text.
    int const position = y > text.Top() ? 0
        : y < text.Bottom()             ? int(layout.PlainText().size())
                                        : layout.PositionAt({*_column, y});
    _editor.MoveTo(_editor.FromShown(position), selects);
    Changed(/*hasNewText=*/false);
}

// ---- Commands

void EditableText::Cut()
{
    auto const text = _editor.TextToCopy();
    // A field that is read-only isn't copied from either; that is left to Copy.
    if (text.empty() || _editor.IsReadOnly)
        return;
    TextClipboard::Set(text);
    Changed(_editor.DeleteSelection());
}

void EditableText::Copy()
{
    if (auto const text = _editor.TextToCopy(); !text.empty())
        TextClipboard::Set(text);
    HideActionBar();
}

void EditableText::Paste() { Changed(_editor.Insert(TextClipboard::Get())); }

bool EditableText::IsActionBarOpen() const { return _actionBar && _actionBar->IsActiveInHierarchy(); }

void EditableText::ShowActionBar()
{
    // _actionBar holds a single bar, so the former one must go first.
    HideActionBar();
    if (OpenActionBar)
        _actionBar = OpenActionBar(*this);
}

// The handle is emptied before the release, so code that runs during it already sees the bar as
// closed.
void EditableText::HideActionBar() { PoolingSystem::Release(std::exchange(_actionBar, {})); }

// ---- Pointers. Until the field is being edited, drags belong to the list around it. Then the mouse selects, and a
// finger selects after a long press.

int EditableText::PositionAt(Vec2 worldPoint) const
{
    if (!TextLabel)
        return 0;
    // From the world to the label, then to the layout, and at last from the shown text to the
    // editor's.
    auto const point = TextLabel->GetNode()->ToLocal(worldPoint) - TextLabel->LayoutOrigin();
    return _editor.FromShown(TextLabel->GetLayout().PositionAt(point));
}

void EditableText::OnPointerDown(PointerEvent& event)
{
    Control::OnPointerDown(event);
    if (!_isEditing || !IsInteractable())
        return;
    // A finger may still be about to scroll, so it acts on a click or a long press instead.
    if (event.Id != PointerEvent::Mouse)
        return;
    FinishComposition();
    _column.reset();
    if (event.ClickCount >= 3)
        _editor.SelectAll();
    else if (event.ClickCount == 2)
        _editor.SelectWordAt(PositionAt(event.Position));
    else
        _editor.MoveTo(PositionAt(event.Position));
    _isDraggingSelection = true;
    // The text must not move under the pointer, or a drag that follows would start at another
    // character.
    ShowMarks(false);
}

void EditableText::OnPointerUp(PointerEvent& event)
{
    Control::OnPointerUp(event);
    if (event.IsDragging)
        HideActionBar(); // The list around the field scrolls.
}

void EditableText::OnPointerClick(PointerEvent& event)
{
    if (!IsActiveAndEnabled() || !IsInteractable())
        return;
    bool const wasEditing = _isEditing;
    // Found before Select, which may scroll the text and take away the ellipsis, so that the same
    // point would hit another character.
    auto const position = PositionAt(event.Position);
    if (!wasEditing)
        Select();
    // Select may have had no effect. A mouse that was already editing has done its work in
    // OnPointerDown. Past this line _longPress exists, as OnSelect creates it.
    if (!_isEditing || (wasEditing && event.Id == PointerEvent::Mouse))
        return;
    // The gesture has missed the press that began the editing.
    bool const isLongPress = !wasEditing && event.Id != PointerEvent::Mouse
        && GetScene().RealTime() - event.PressTime >= _longPress->Duration;
    // Placing the caret would undo the selection that OnSelect has just made.
    if (!wasEditing && !isLongPress && SelectsAllOnBegin)
        return;
    FinishComposition();
    _column.reset();
    bool const selectsWord = isLongPress || (wasEditing && event.ClickCount == 2);
    bool const isOnSelection = _editor.HasSelection() && SelectionRect().Contains(GetNode()->ToLocal(event.Position));
    // A tap on the selection first opens the bar and keeps the selection; a second tap, with the
    // bar open, places the caret and closes it.
    bool const opensActionBar = selectsWord || (isOnSelection && !IsActionBarOpen());
    if (selectsWord)
        _editor.SelectWordAt(position);
    else if (!opensActionBar)
        _editor.MoveTo(position);
    ShowMarks(true);
    if (opensActionBar)
        ShowActionBar();
    else
        HideActionBar();
}

void EditableText::OnLongPress(Gesture& press)
{
    // The bar waits until the finger is lifted, as the selection can still grow before that.
    if (press.Phase == GesturePhase::Ended)
        ShowActionBar();
    if (press.Phase != GesturePhase::Started)
        return;
    // Relies on a pointer being held while the gesture starts.
    auto& finger = *GetScene().GetInput().HeldPointers().front();
    finger.Dragged = GetNode(); // It goes on selecting.
    if (finger.Id == PointerEvent::Mouse || !IsInteractable())
        return press.End();
    HideActionBar();
    finger.UsesDragThreshold = false;
    _editor.SelectWordAt(PositionAt(finger.Position));
    ShowMarks(false);
    // From here on OnDrag extends the selection instead of scrolling.
    _isDraggingSelection = true;
}

// Decides who gets the drag. A mouse in a field being edited selects, a finger scrolls the field
// if its text is too high, and anything else goes to the nearest handler above.
void EditableText::OnPotentialDrag(PointerEvent& event)
{
    _isDraggingSelection = _isEditing && event.Id == PointerEvent::Mouse;
    if (_isDraggingSelection) {
        event.UsesDragThreshold = false;
        return;
    }
    Vec2 least;
    bool const scrolls = _isEditing && TextLabel && ScrollRange(least).Y - least.Y > 1; // Not for a rounding error.
    if (scrolls)
        return;
    auto* const above = HandlerAbove<DragHandler>(GetNode());
    event.Dragged = above;
    // The new target didn't get this event itself, so it is passed on to let it prepare for the
    // drag.
    if (above)
        Pointers::Send<PotentialDragHandler, PointerEvent&>(above, &PotentialDragHandler::OnPotentialDrag, event);
}

void EditableText::OnBeginDrag(PointerEvent&) { HideActionBar(); }

void EditableText::OnDrag(PointerEvent& event)
{
    if (_isDraggingSelection) {
        _editor.MoveTo(PositionAt(event.Position), /*selects=*/true);
        ShowMarks(true);
        return;
    }
    // Both ends are converted, so the movement is measured in the field's own space, whatever its
    // scale on the screen.
    auto const delta = GetNode()->ToLocal(event.Position) - GetNode()->ToLocal(event.Position - event.Delta);
    // The text follows the finger: 10 to the left or 10 up raises the offset by 10.
    ScrollTo(_scroll + Vec2{-delta.X, delta.Y});
}

void EditableText::OnEndDrag(PointerEvent&) { _isDraggingSelection = false; }

void EditableText::OnScroll(PointerEvent& event)
{
    auto const before = _scroll;
    if (_isEditing)
        ScrollTo(_scroll + Vec2{0, -event.ScrollDelta.Y * 60});
    // If nothing moved, because the field isn't being edited or is at the end of its range, the
    // event goes to the list around it.
    if (!(before == _scroll))
        return;
    if (auto* const above = HandlerAbove<ScrollHandler>(GetNode()))
        Pointers::Send<ScrollHandler, PointerEvent&>(above, &ScrollHandler::OnScroll, event);
}

}
