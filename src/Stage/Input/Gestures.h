#pragma once

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Stage/Component.h"
#include "Stage/Geometry.h"

#include <vector>

namespace Lark::Stage {

// Gesture recognisers see touches independently of pointer events, so a gesture runs whichever control took the press.
// All lengths are screen pixels, y upwards.
enum class GesturePhase { Possible = 0, Started = 1, Updated = 2, Ended = 3, Failed = 4 };
enum class SwipeDirection { None, Left, Right, Up, Down, UpLeft, UpRight, DownLeft, DownRight };

struct Gesture {
    GesturePhase Phase = GesturePhase::Possible;
    int FingerCount = 0;
    Vec2 Start;        // Middle of the fingers when they went down.
    Vec2 Position;
    Vec2 Total;        // Position - Start.
    Vec2 Delta;        // Since the last report.
    float Seconds = 0; // Since the fingers went down.
    Vec2 Velocity; // Pixels per second.

    SwipeDirection Direction = SwipeDirection::None; // Swipe
    float Scale = 1;      // Pinch: distance of the fingers against the one at the start...
    float ScaleDelta = 1; // ...and against the last report.
    float Degrees = 0;    // Twist: since the start, counter-clockwise...
    float DegreesDelta = 0;

    // Ends it; nothing more is reported until all fingers are lifted.
    void End() { Phase = GesturePhase::Failed; }
};

// Base class of the recognisers. Add one to a node: it listens while it is enabled. With an area only fingers count
// that went down inside it.
class GestureRecognizer : public Component {
public:
    Event<Gesture&> OnGesture;
    Handle<Node> Area;
    int MinFingers = 1;
    int MaxFingers = 1;

    Gesture const& Current() const { return _gesture; }
    void Fail(); // Drops the running gesture.

protected:
    void OnEnable() override;
    void OnDisable() override;

    // Called while the wanted number of fingers is down.
    virtual void Track(Gesture& gesture) = 0;
    virtual void Finish(Gesture& gesture) = 0; // The fingers were lifted.
    void Report(GesturePhase phase);
    bool HasMoved() const { return _gesture.Position != _lastPosition; } // Since the last report.
    bool HasStarted() const
    {
        return _gesture.Phase == GesturePhase::Started || _gesture.Phase == GesturePhase::Updated;
    }

    Gesture _gesture;
    std::vector<Vec2> _fingers;      // Where they are...
    std::vector<Vec2> _firstFingers; // ...and were at the start.

private:
    void Update();

    Subscription _input;
    bool _isTracking = false;
    bool _isOver = false; // Waits for all fingers to be lifted.
    double _startTime = 0;
    Vec2 _lastPosition;
};

// Movement of one finger or more, from the threshold on.
class DragGesture : public GestureRecognizer {
public:
    float Threshold = 10;

protected:
    void Track(Gesture& gesture) override;
    void Finish(Gesture& gesture) override;
};

// A quick movement; reported once, as ended, when it is long and fast enough.
class SwipeGesture : public GestureRecognizer {
public:
    float MinDistance = 100;
    float MinSpeed = 300; // Pixels per second.
    bool HasDiagonals = false;
    bool EndsAtOnce = true;   // Reported during the movement, else when the finger is lifted.

protected:
    void Track(Gesture& gesture) override;
    void Finish(Gesture& gesture) override;

private:
    bool Recognize(Gesture& gesture) const;
};

class PinchGesture : public GestureRecognizer {
public:
    PinchGesture() { MinFingers = MaxFingers = 2; }
    float Threshold = 10; // Change of the fingers' distance.

protected:
    void Track(Gesture& gesture) override;
    void Finish(Gesture& gesture) override;

private:
    float _lastScale = 1;
};

class TwistGesture : public GestureRecognizer {
public:
    TwistGesture() { MinFingers = MaxFingers = 2; }
    float Threshold = 5; // Degrees.

protected:
    void Track(Gesture& gesture) override;
    void Finish(Gesture& gesture) override;

private:
    float _lastAngle = 0;
};

// A finger rests on the node. Its press is then neither a click nor a drag any more. The gesture ends when the finger
// is lifted, and fails when it moves first.
class LongPressGesture : public GestureRecognizer {
public:
    float Duration = 0.5f;
    float MaxMovement = 20;

protected:
    void Track(Gesture& gesture) override;
    void Finish(Gesture& gesture) override;
};

}
