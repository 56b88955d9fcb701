/*
 * Queues what the window reports and turns it into calls on the nodes of the scene, once a frame.
 * Update takes events in order until a pointer would both move and switch between up and down in
 * one frame; the rest of the queue waits. Presses and releases are handled at once, while
 * movements are summed up and passed to Follow after the loop, and gestures come last. Press
 * stores the handlers it found in the pointer's event, and Follow and Release work with these.
 * Keys and text go to the selected node.
 */
#include "Stage/Input/Input.h"

#include "Core/UnhandledExceptions.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Input/Gestures.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

#include <algorithm>

namespace Lark::Stage {

namespace {

constexpr double DoubleClickSeconds = 0.3;
constexpr float MouseThreshold = 10; // Units. A finger is less steady.
constexpr float TouchThreshold = 20;
constexpr double SecondTapSeconds = 0.35; // From lifting the finger to the next press.
constexpr float SecondTapDistance = 120; // Units; about a fingertip.

float PixelsPerUnit(Scene& scene)
{
    // The first root with a canvas decides for the whole scene. Without one a unit is a pixel.
    for (auto const& root : scene.Roots()) {
        if (auto const canvas = root->OwnCanvas())
            return canvas->PixelsPerUnit();
    }
    return 1;
}

// A control that fails leaves the others working.
template<typename Action>
void Guard(char const* what, Action const& action)
{
    try {
        action();
    } catch (...) {
        ReportUnhandled(what);
    }
}

// Two fingers would pull a list to and fro. The second one goes on when the first is lifted.
bool IsLedByAnother(PointerEvent const& event, Input& input)
{
    // The asking pointer is itself among the held ones, but its IsDragging is still false at this
    // time, so it can't find itself. A node with a pinch lets every finger drag.
    return !event.Dragged->GetComponent<PinchGesture>()
        && std::ranges::any_of(input.HeldPointers(),
            [&event](auto const other) { return other->IsDragging && other->Dragged == event.Dragged; });
}

template<typename Handler>
void Tell(Handle<Node> const& node, void (Handler::*method)(PointerEvent&), PointerEvent& event)
{
    if (node)
        Guard("A touch", [&] { Pointers::Send<Handler, PointerEvent&>(node.Get(), method, event); });
}

}

Input::Input(Scene& scene) : _scene(scene) {}

Input::~Input() = default;

// ---- From outside

void Input::PointerDown(int id, Vec2 position) { _queue.push_back({Queued::Kind::Down, id, position, {}, {}, 0, {}}); }

void Input::PointerMove(int id, Vec2 position) { _queue.push_back({Queued::Kind::Move, id, position, {}, {}, 0, {}}); }

void Input::PointerUp(int id, Vec2 position)
{
    // The way to the last place is a movement of its own.
    PointerMove(id, position);
    // Update doesn't read the position of a release; the movement queued before it brings the
    // pointer there.
    _queue.push_back({Queued::Kind::Up, id, position, {}, {}, 0, {}});
}

void Input::PointerCancel(int id) { _queue.push_back({Queued::Kind::Cancel, id, {}, {}, {}, 0, {}}); }

void Input::PressSecondary() { _queue.push_back({Queued::Kind::Secondary, 0, {}, {}, {}, 0, {}}); }

void Input::Wheel(Vec2 position, Vec2 delta)
{
    // Update uses this position for the hit only; the tracked mouse stays where it was.
    _queue.push_back({Queued::Kind::Wheel, PointerEvent::Mouse, position, delta, {}, 0, {}});
}

void Input::Type(std::string text) { _queue.push_back({Queued::Kind::Text, 0, {}, {}, std::move(text), 0, {}}); }

void Input::Compose(std::string text, int caret)
{
    _queue.push_back({Queued::Kind::Composition, 0, {}, {}, std::move(text), caret, {}});
}

void Input::PressKey(KeyEvent key) { _queue.push_back({Queued::Kind::Key, 0, {}, {}, {}, 0, key}); }

// ---- A frame

void Input::Update()
{
    // These hold for one frame only and are cleared before the queue is read.
    _wasPressed = false;
    _wasReleased = false;
    _wasSecondaryPressed = false;
    _wasBackPressed = false;
    // The time for a second tap runs from this frame, so whatever the click handler took to open a
    // page isn't counted.
    if (_lastTap && !_lastTap->Time)
        _lastTap->Time = _scene.RealTime();

    // What a pointer did in this frame: a movement and a press or release don't go together.
    std::vector<int> moved;
    // Example: a quick tap queues Down, Move and Up at one place. The first frame presses, drops
    // the empty movement and stops at the Up, which the next frame takes. Everybody thus sees the
    // pointer held for at least one frame.
    std::vector<int> switched;
    auto const has = [](std::vector<int> const& ids, int id) {
        return std::find(ids.begin(), ids.end(), id) != ids.end();
    };
    while (!_queue.empty()) {
        auto const& next = _queue.front();
        using enum Queued::Kind;
        if (next.Kind == Move) {
            auto& pointer = Track(next.Id);
            if (pointer.Event.Position == next.Position) { // Nothing has happened.
                _queue.pop_front();
                continue;
            }
            // Ends the whole loop, not just this pointer, so that events keep their order.
            if (has(switched, next.Id))
                break;
            // Delta is the sum for the frame: moves from 10 to 15 and on to 22 give 12, and Follow
            // runs once.
            if (!has(moved, next.Id)) {
                moved.push_back(next.Id);
                pointer.Event.Delta = {};
            }
            pointer.Event.Delta += next.Position - pointer.Event.Position;
            pointer.Event.Position = next.Position;
            _queue.pop_front();
            continue;
        }
        if (next.Kind == Down || next.Kind == Up || next.Kind == Cancel) {
            if (has(switched, next.Id) || has(moved, next.Id))
                break;
            switched.push_back(next.Id);
            auto& pointer = Track(next.Id);
            // Copied, because pop_front destroys what next refers to.
            auto const kind = next.Kind;
            if (kind == Down)
                pointer.Event.Position = next.Position;
            _queue.pop_front();
            pointer.Event.Delta = {};
            // A second Down, or an Up whose press was ignored as a stray tap, ends here.
            if (pointer.IsDown == (kind == Down))
                continue; // Already so.
            if (kind != Down)
                Release(pointer, kind == Cancel);
            else if (!IsStraySecondTap(pointer.Event.Position))
                Press(pointer);
            continue;
        }
        // A whole copy, since the entry leaves the queue before its handlers run.
        auto const event = next;
        _queue.pop_front();
        switch (event.Kind) {
        case Wheel: {
            // An event of its own, so the scrolling leaves no trace in the tracked mouse.
            PointerEvent wheel;
            wheel.Position = event.Position;
            wheel.ScrollDelta = event.Delta;
            wheel.Hit = Pointers::Hit(_scene, event.Position);
            Tell<ScrollHandler>(Pointers::FindHandler<ScrollHandler>(wheel.Hit.Get()), &ScrollHandler::OnScroll, wheel);
            break;
        }
        case Secondary:
            _wasSecondaryPressed = true;
            break;
        case Text:
        case Composition:
        case Key:
            Guard("A key", [&] { TakeKey(event); });
            break;
        default:
            break;
        }
    }
    for (auto const id : moved)
        Follow(Track(id));

    // If no pointer fits, the last position stays, so it can still be read after a finger is
    // lifted.
    for (auto const& pointer : _pointers) {
        if (pointer->IsDown || pointer->Event.Id == PointerEvent::Mouse) {
            _position = pointer->Event.Position;
            break;
        }
    }
    // Last, so that recognisers find the presses and drags of this frame already decided.
    // LongPressGesture relies on it when it asks for IsDragging.
    Guard("A gesture", [&] { OnGestures(); });
}

// Text without a selected node is dropped. A key goes to the text handlers first, and one that
// returns true uses it up. Otherwise escape means back, even with nothing selected, and return
// submits the selected node.
void Input::TakeKey(Queued const& event)
{
    auto const node = _selected.Get();
    if (event.Kind == Queued::Kind::Text) {
        if (node)
            Pointers::Send<TextInputHandler, std::string const&>(node, &TextInputHandler::OnTextInput, event.Text);
        return;
    }
    if (event.Kind == Queued::Kind::Composition) {
        if (node)
            Pointers::Send<TextInputHandler, std::string const&, int>(
                node, &TextInputHandler::OnComposition, event.Text, event.Caret);
        return;
    }
    if (node) {
        for (auto const handler : node->GetComponents<TextInputHandler>()) {
            if (handler->OnKeyDown(event.Key))
                return;
        }
    }
    if (event.Key.Key == Key::Escape) {
        _wasBackPressed = true;
        OnBack();
    } else if (event.Key.Key == Key::Return && node) {
        Pointers::Send<SubmitHandler>(node, &SubmitHandler::OnSubmit);
    }
}

// Creates the pointer on first use and keeps it after release, as Press compares with the previous
// press. The unique_ptr keeps its address steady while the vector grows, which the references and
// HeldPointers need.
Input::Tracked& Input::Track(int id)
{
    for (auto const& pointer : _pointers) {
        if (pointer->Event.Id == id)
            return *pointer;
    }
    _pointers.push_back(std::make_unique<Tracked>());
    _pointers.back()->Event.Id = id;
    return *_pointers.back();
}

// True if the press should be swallowed. It must come soon after the last click and close to it;
// then it counts only if the clicked control is hit again or still lies where it was clicked.
bool Input::IsStraySecondTap(Vec2 position) const
{
    auto const now = _scene.RealTime();
    if (!_lastTap || now - _lastTap->Time.value_or(now) > SecondTapSeconds
        || (position - _lastTap->Position).Length() > SecondTapDistance * PixelsPerUnit(_scene))
        return false;
    auto const hit = Pointers::Hit(_scene, position);
    auto const isClicked = [this](Node* node) {
        // An empty Target matches nothing. Outside a QuickTaps keyboard, MarkAsOpened thereby
        // makes each press soon and close enough a stray one.
        return _lastTap->Target && _lastTap->Target == Pointers::FindHandler<PointerClickHandler>(node);
    };
    // On such a keyboard only the same key can be stray. With a Pause of 0.2 it is ignored after
    // 0.1 seconds and counts after 0.25; other keys count at once. A Pause beyond SecondTapSeconds
    // has no further effect, as the check above has returned by then.
    if (hit && _lastTap->Keyboard && hit->IsChildOf(_lastTap->Keyboard->GetNode()))
        return isClicked(hit) && now - _lastTap->Time.value_or(now) < _lastTap->Keyboard->Pause;
    // While the clicked control is still in its place, a tap on its neighbour counts too.
    return !isClicked(hit) && !isClicked(Pointers::Hit(_scene, _lastTap->Position));
}

void Input::MarkAsOpened(Node const* screen)
{
    if (_lastTap && _lastTap->Target && _lastTap->Target->IsChildOf(screen))
        _lastTap->Target = {};
}

void Input::Press(Tracked& pointer)
{
    auto& event = pointer.Event;
    // Asked before IsDown is set, else this pointer would count as held already.
    bool const isFirst = !IsHeld();
    pointer.IsDown = true;
    if (isFirst) {
        _wasPressed = true;
        _position = event.Position;
    }

    auto const now = _scene.RealTime();
    // Measured from press to press of the same pointer: presses at 1.0, 1.2 and 1.6 seconds in one
    // place count 1, 2 and 1.
    bool const isRepeated = now - event.PressTime < DoubleClickSeconds
        && (event.Position - event.PressPosition).Length() < TouchThreshold * 2 * PixelsPerUnit(_scene);
    event.ClickCount = isRepeated ? event.ClickCount + 1 : 1;
    event.PressTime = now;
    event.PressPosition = event.Position;
    event.IsEligibleForClick = true;
    event.UsesDragThreshold = true;
    event.IsDragging = false;
    auto const hit = Pointers::Hit(_scene, event.Position);
    // The handlers are looked up now and kept until the release, wherever the pointer goes
    // meanwhile.
    event.Hit = event.PressHit = hit;
    event.ClickTarget = Pointers::FindHandler<PointerClickHandler>(hit);
    event.Dragged = Pointers::FindHandler<DragHandler>(hit);
    event.Pressed = Pointers::FindHandler<PointerDownHandler>(hit);

    // End of editing comes before what the press leads to.
    if (_selected && !(hit && hit->IsChildOf(_selected.Get()))) {
        // Editing goes on if the press is inside the selected node or on a control that keeps the
        // selection. A press on nothing ends it.
        auto const control = hit ? hit->GetComponentInParent<Control>() : nullptr;
        if (!control || !control->KeepsSelection)
            Select(nullptr);
    }
    Tell<PointerDownHandler>(event.Pressed, &PointerDownHandler::OnPointerDown, event);
    Tell<PotentialDragHandler>(event.Dragged, &PotentialDragHandler::OnPotentialDrag, event);
    if (!event.IsEligibleForClick) // It has stopped a list, and what passed there doesn't stay pressed.
        Tell<PointerUpHandler>(std::exchange(event.Pressed, {}), &PointerUpHandler::OnPointerUp, event);
}

void Input::Follow(Tracked& pointer)
{
    auto& event = pointer.Event;
    if (!pointer.IsDown)
        return;
    event.Hit = Pointers::Hit(_scene, event.Position);
    if (!event.Dragged)
        return;
    if (!event.IsDragging) {
        // From units to pixels: at 2 pixels per unit a finger has to move 40, the mouse 20.
        auto const threshold =
            (event.Id == PointerEvent::Mouse ? MouseThreshold : TouchThreshold) * PixelsPerUnit(_scene);
        // A handler that has cleared UsesDragThreshold gets its drag with the first movement.
        if (event.UsesDragThreshold && (event.Position - event.PressPosition).Length() < threshold)
            return;
        // Stays off, so a second finger held back by another tries again with each movement and
        // takes over once the first is lifted.
        event.UsesDragThreshold = false;
        event.IsEligibleForClick = false;
        event.IsDragging = !IsLedByAnother(event, *this);
        if (event.IsDragging)
            Tell<BeginDragHandler>(event.Dragged, &BeginDragHandler::OnBeginDrag, event);
        // Another node that took the press has lost it.
        if (event.Pressed && !(event.Pressed == event.Dragged)) {
            auto const pressed = std::exchange(event.Pressed, {});
            Tell<PointerUpHandler>(pressed, &PointerUpHandler::OnPointerUp, event);
        }
    }
    // Asked again, because OnBeginDrag may have called CancelDrag. Otherwise the first OnDrag
    // follows in the same frame.
    if (event.IsDragging)
        Tell<DragHandler>(event.Dragged, &DragHandler::OnDrag, event);
}

// Handlers hear the release first, then the click, then the end of the drag. A cancelled pointer
// loses only the click. Each handle is emptied before its handler is called, so a CancelDrag from
// inside can't send the same call twice.
void Input::Release(Tracked& pointer, bool isCancelled)
{
    auto& event = pointer.Event;
    pointer.IsDown = false;
    // Only when the last pointer goes up, as WasPressed tells only of the first one down.
    if (!IsHeld())
        _wasReleased = true;
    auto const pressed = std::exchange(event.Pressed, {});
    Tell<PointerUpHandler>(pressed, &PointerUpHandler::OnPointerUp, event);
    event.Hit = Pointers::Hit(_scene, event.Position);
    auto const target = std::exchange(event.ClickTarget, {});
    // A click needs the release over the same click handler as the press.
    if (!isCancelled && event.IsEligibleForClick && target
        && Pointers::FindHandler<PointerClickHandler>(event.Hit.Get()) == target.Get()) {
        // Stored before the handler runs, since that may open a screen and call MarkAsOpened,
        // which has to find this tap.
        _lastTap = Tap{event.Position, target, Handle<QuickTaps>(target->GetComponentInParent<QuickTaps>()), {}};
        Tell<PointerClickHandler>(target, &PointerClickHandler::OnPointerClick, event);
    }
    event.IsEligibleForClick = false;
    auto const dragged = std::exchange(event.Dragged, {});
    if (std::exchange(event.IsDragging, false))
        Tell<EndDragHandler>(dragged, &EndDragHandler::OnEndDrag, event);
}

// ---- For everybody

bool Input::IsHeld() const
{
    return std::any_of(_pointers.begin(), _pointers.end(), [](auto const& pointer) { return pointer->IsDown; });
}

int Input::TouchCount() const
{
    return int(std::count_if(_pointers.begin(), _pointers.end(),
        [](auto const& pointer) { return pointer->IsDown && pointer->Event.Id != PointerEvent::Mouse; }));
}

// In the order in which the ids first appeared. Recognisers compare fingers by index and depend on
// it. The events still belong to Input.
std::vector<PointerEvent*> Input::HeldPointers()
{
    std::vector<PointerEvent*> result;
    for (auto const& pointer : _pointers) {
        if (pointer->IsDown)
            result.push_back(&pointer->Event);
    }
    return result;
}

void Input::Select(Node* node)
{
    if (_selected == node)
        return;
    // Changed before anyone is told, so OnDeselect already sees the new selection, and selecting
    // the same node again from there returns at once.
    auto const former = std::exchange(_selected, Handle<Node>(node));
    if (former)
        Pointers::Send<DeselectHandler>(former.Get(), &DeselectHandler::OnDeselect);
    // OnDeselect may have selected something else; this node then hears nothing.
    if (node && _selected == node)
        Pointers::Send<SelectHandler>(node, &SelectHandler::OnSelect);
}

void Input::ShowKeyboard(bool isShown)
{
    if (_isKeyboardShown == isShown)
        return;
    // Set before the event, so that a listener asking for the same state again doesn't start a
    // loop.
    _isKeyboardShown = isShown;
    OnKeyboardShown(isShown);
    if (SimulatedKeyboardHeight > 0)
        SetKeyboardHeight(isShown ? SimulatedKeyboardHeight : 0);
}

void Input::SetKeyboardHeight(float share)
{
    if (share == _keyboardHeight)
        return;
    _keyboardHeight = share;
    OnKeyboardHeightChanged(share);
}

MemberTable const& QuickTaps::Members()
{
    static auto const table = MemberTable::Of<QuickTaps>({
        Field<&QuickTaps::Pause>(),
    });
    return table;
}

// Exists for its initialisation, which adds the type under this name.
static ComponentType const Registered = ComponentType::Add<QuickTaps>("QuickTaps");

}
