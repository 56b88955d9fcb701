#pragma once

#include "Core/Event.h"
#include "Stage/Input/Pointer.h"

#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace Lark::Stage {

enum class Key { None, Return, Escape, Backspace, Delete, Left, Right, Up, Down, Home, End, Tab, A, C, V, X, Z, Other };

struct KeyEvent {
    Key Key = Key::None;
    bool IsShiftDown = false;
    bool IsCommandDown = false; // Control, or the command key.
    bool IsAltDown = false;
};

// Gets what is typed while its node is selected.
struct TextInputHandler {
    virtual ~TextInputHandler() = default;
    virtual void OnTextInput(std::string const& text) = 0;        // Finished characters, UTF-8.
    virtual void OnComposition(std::string const& text, int caret) = 0; // Of an input method; empty when it ends.
    virtual bool OnKeyDown(KeyEvent const& key) = 0;              // False passes it on.
};

// Marks a keyboard whose keys change between presses: all quick taps below its node count.
class QuickTaps : public Component {
public:
    static MemberTable const& Members();

    float Pause = 0; // Seconds after which the same key counts again, where a second press would mean something new.
};

// Fingers, mouse and keyboard. Events are queued from outside (the window, a test) and taken at the beginning of a
// frame: at most one press or release of each pointer a frame, and never a movement in the same one.
class Input {
public:
    explicit Input(Scene& scene);
    ~Input();

    // ---- Called by the window or a test. Positions are pixels from the lower left corner.
    void PointerDown(int id, Vec2 position);
    void PointerMove(int id, Vec2 position);
    void PointerUp(int id, Vec2 position);
    void PointerCancel(int id); // The system took the finger away: no click.
    void PressSecondary(); // The mouse's other button. It touches nothing on the screen.
    void Wheel(Vec2 position, Vec2 delta);
    void Type(std::string text);
    void Compose(std::string text, int caret);
    void PressKey(KeyEvent key);
    bool HasQueued() const { return !_queue.empty(); }

    // ---- Current state
    bool WasPressed() const { return _wasPressed; }   // The first finger or the mouse went down in this frame.
    bool IsHeld() const;                              // Any finger or the mouse.
    bool WasReleased() const { return _wasReleased; }
    bool WasSecondaryPressed() const { return _wasSecondaryPressed; }
    Vec2 Position() const { return _position; }       // Of the first finger, else of the mouse.
    int TouchCount() const;
    std::vector<PointerEvent*> HeldPointers();

    Node* Selected() const { return _selected.Get(); }
    void Select(Node* node); // None deselects.

    // ---- Double taps. A press soon after a click and close to it is ignored if the clicked control is no longer
    // there: it was not meant for the page, overlay or popup that has taken its place.
    void MarkAsOpened(Node const* screen); // For a reused screen, whose controls are the same but mean something new.
    void ForgetLastTap() { _lastTap.reset(); } // For tests and scripts, which choose their next tap in no time.

    // After the pointers of a frame; for gesture recognisers.
    Event<> OnGestures;

    // The phone's back key, or escape.
    Event<> OnBack;
    bool WasBackPressed() const { return _wasBackPressed; }

    // ---- On-screen keyboard
    void ShowKeyboard(bool isShown);
    bool IsKeyboardShown() const { return _isKeyboardShown; }
    float KeyboardHeight() const { return _keyboardHeight; } // Fraction of the screen's height; 0 = closed.
    void SetKeyboardHeight(float share);                      // From the system, or simulated.
    // Opened without a device's own keyboard, an area of this height is simulated. 0 on a desktop.
    float SimulatedKeyboardHeight = 0;
    Event<float> OnKeyboardHeightChanged;
    Event<bool> OnKeyboardShown; // For the window, which tells the system.

    void Update(); // For the scene.

private:
    struct Queued {
        enum class Kind { Down, Move, Up, Cancel, Secondary, Wheel, Text, Composition, Key };
        Kind Kind;
        int Id = 0;
        Vec2 Position;
        Vec2 Delta;
        std::string Text;
        int Caret = 0;
        KeyEvent Key;
    };
    struct Tracked {
        PointerEvent Event;
        bool IsDown = false;
    };

    struct Tap {
        Vec2 Position;
        Handle<Node> Target;
        Handle<QuickTaps> Keyboard;
        std::optional<double> Time; // Of the frame after it, since opening a page can take long.
    };

    Tracked& Track(int id);
    bool IsStraySecondTap(Vec2 position) const;
    void TakeKey(Queued const& event);
    void Press(Tracked& pointer);
    void Follow(Tracked& pointer);
    void Release(Tracked& pointer, bool isCancelled);

    Scene& _scene;
    std::deque<Queued> _queue;
    std::vector<std::unique_ptr<Tracked>> _pointers;
    Handle<Node> _selected;
    std::optional<Tap> _lastTap;
    Vec2 _position;
    bool _wasPressed = false;
    bool _wasReleased = false;
    bool _wasSecondaryPressed = false;
    bool _wasBackPressed = false;
    bool _isKeyboardShown = false;
    float _keyboardHeight = 0;
};

}
