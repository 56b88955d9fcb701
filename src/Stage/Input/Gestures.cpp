/*
 * Turns the pointers held in a frame into drags, swipes, pinches, twists and long presses.
 * GestureRecognizer::Update runs whenever Input fires OnGestures: it checks finger count and area,
 * refreshes the shared _gesture and hands it to Track of the derived class, or calls Finish once
 * the count no longer fits. Those two decide on the phase and send it with Report. The phase
 * carries the state from frame to frame, and _isOver keeps a recogniser quiet until every finger
 * is lifted.
 */
#include "Stage/Input/Gestures.h"

#include "Stage/Input/Input.h"
#include "Stage/Scene.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Lark::Stage {

namespace {

Vec2 Middle(std::vector<Vec2> const& points)
{
    Vec2 sum;
    for (auto const& point : points)
        sum += point;
    return points.empty() ? sum : sum / float(points.size());
}

float Angle(std::vector<Vec2> const& fingers)
{
    // Needs two points. As y points upwards the angle grows counter-clockwise: a second finger 50
    // right of the first and 50 above it gives 45.
    auto const line = fingers[1] - fingers[0];
    return std::atan2(line.Y, line.X) * 180 / std::numbers::pi_v<float>;
}

// The floor of one pixel keeps Scale from dividing by zero when the fingers meet.
float Distance(std::vector<Vec2> const& fingers) { return std::max(1.f, (fingers[1] - fingers[0]).Length()); }

}

void GestureRecognizer::OnEnable()
{
    _input = GetScene().GetInput().OnGestures.Add([this] { Update(); });
}

void GestureRecognizer::OnDisable()
{
    _input.End();
    Fail();
}

// Finish isn't called, so listeners get no Ended. Fingers still down are ignored until all are
// lifted.
void GestureRecognizer::Fail()
{
    if (_gesture.Phase != GesturePhase::Possible)
        _gesture.Phase = GesturePhase::Failed;
    _isTracking = false;
    _isOver = GetScene().GetInput().IsHeld();
}

void GestureRecognizer::Report(GesturePhase phase)
{
    _gesture.Delta = _gesture.Position - _lastPosition;
    _lastPosition = _gesture.Position;
    _gesture.Phase = phase;
    // Comes last, so that a listener's call of End() isn't overwritten by the phase set above.
    OnGesture(_gesture);
}

void GestureRecognizer::Update()
{
    auto& input = GetScene().GetInput();
    auto const pointers = input.HeldPointers();
    auto const count = int(pointers.size());
    if (count == 0)
        _isOver = _isOver && _isTracking;
    bool const isWanted = count >= MinFingers && count <= MaxFingers;

    if (_isTracking && !isWanted) {
        _isTracking = false;
        // Fingers left over after the count has changed must not begin a new gesture.
        _isOver = count > 0;
        if (_gesture.Phase != GesturePhase::Failed)
            Finish(_gesture);
        _gesture.Phase = GesturePhase::Possible;
        return;
    }
    if (!isWanted || _isOver)
        return;

    std::vector<Vec2> positions;
    for (auto const pointer : pointers)
        positions.push_back(pointer->Position);
    if (!_isTracking || positions.size() != _fingers.size()) {
        bool const isInside = !Area
            || std::all_of(pointers.begin(), pointers.end(),
                [this](PointerEvent const* pointer) { return Area->ContainsWorldPoint(pointer->PressPosition); });
        if (!isInside) {
            _isOver = true;
            return;
        }
        if (!_isTracking) {
            _gesture = {};
            _isTracking = true;
            _startTime = GetScene().RealTime();
            _firstFingers.clear();
            for (auto const pointer : pointers)
                _firstFingers.push_back(pointer->PressPosition);
            // Counted from the presses, so movement before the first tracked frame is part of
            // Total.
            _gesture.Start = Middle(_firstFingers);
        } else {
            // Another finger joined: the middle jumps, the gesture doesn't.
            auto const jump = Middle(positions) - _gesture.Position;
            // Start moves along with the middle. With Start 80 and Position 100, a finger that
            // shifts the middle to 150 makes Start 130, and Total stays 20.
            _gesture.Start += jump;
            _lastPosition += jump;
        }
        // Already the new middle, so the velocity sample below is zero and a joining finger
        // doesn't look like a fast movement.
        _gesture.Position = Middle(positions);
        if (_firstFingers.size() == positions.size())
            _lastPosition = _gesture.Start;
    }
    _fingers = std::move(positions);
    _gesture.FingerCount = count;
    auto const position = Middle(_fingers);
    auto const seconds = GetScene().RealDelta();
    // Smoothed: the new sample weighs 60 percent. From rest, a steady 1000 gives 600, 840, 936.
    if (seconds > 0)
        _gesture.Velocity = Lerp(_gesture.Velocity, (position - _gesture.Position) / seconds, 0.6f);
    _gesture.Position = position;
    _gesture.Total = position - _gesture.Start;
    _gesture.Seconds = float(GetScene().RealTime() - _startTime);

    Track(_gesture);
    // Set by Track itself or by a listener that called End(). Finish is then skipped.
    if (_gesture.Phase == GesturePhase::Failed) {
        _isTracking = false;
        _isOver = true;
    }
}

// ---- Drag

void DragGesture::Track(Gesture& gesture)
{
    if (HasStarted()) {
        if (HasMoved())
            Report(GesturePhase::Updated);
    } else if (gesture.Total.Length() >= Threshold) {
        Report(GesturePhase::Started);
    }
}

void DragGesture::Finish(Gesture&)
{
    if (HasStarted())
        Report(GesturePhase::Ended);
}

// ---- Swipe

bool SwipeGesture::Recognize(Gesture& gesture) const
{
    auto const distance = gesture.Total.Length();
    // Average speed since the start, not Velocity: 150 pixels pass in 0.4 seconds (375) but not in
    // 0.6 (250). The lower bound avoids a division by zero in the first frame.
    if (distance < MinDistance || distance / std::max(0.001f, gesture.Seconds) < MinSpeed)
        return false;
    using enum SwipeDirection;
    auto const x = gesture.Total.X;
    auto const y = gesture.Total.Y;
    // Shorter side against the longer: 100 by 60 gives 0.6 and is diagonal, 100 by 40 gives 0.4
    // and is not.
    auto const ratio = std::min(std::fabs(x), std::fabs(y)) / std::max(std::fabs(x), std::fabs(y));
    if (HasDiagonals && ratio > 0.5f)
        gesture.Direction = x < 0 ? (y > 0 ? UpLeft : DownLeft) : (y > 0 ? UpRight : DownRight);
    else if (std::fabs(x) > std::fabs(y))
        gesture.Direction = x < 0 ? Left : Right;
    else
        gesture.Direction = y < 0 ? Down : Up;
    return true;
}

void SwipeGesture::Track(Gesture& gesture)
{
    if (EndsAtOnce && Recognize(gesture)) {
        Report(GesturePhase::Ended);
        // Without this the next frame would recognise and report the same swipe again.
        gesture.End();
    }
}

void SwipeGesture::Finish(Gesture& gesture)
{
    if (!EndsAtOnce && Recognize(gesture))
        Report(GesturePhase::Ended);
}

// ---- Pinch

void PinchGesture::Track(Gesture& gesture)
{
    if (_fingers.size() != 2 || _firstFingers.size() != 2)
        return;
    auto const start = Distance(_firstFingers);
    auto const now = Distance(_fingers);
    gesture.Scale = now / start;
    if (!HasStarted()) {
        if (std::fabs(now - start) < Threshold)
            return;
        // The first ScaleDelta thus holds the whole change so far. Fingers going from 100 to 120
        // and then 150 pixels apart report 1.2 and 1.25, whose product is the Scale of 1.5.
        _lastScale = 1;
    }
    gesture.ScaleDelta = gesture.Scale / _lastScale;
    _lastScale = gesture.Scale;
    Report(HasStarted() ? GesturePhase::Updated : GesturePhase::Started);
}

void PinchGesture::Finish(Gesture& gesture)
{
    gesture.ScaleDelta = 1;
    if (HasStarted())
        Report(GesturePhase::Ended);
}

// ---- Twist

void TwistGesture::Track(Gesture& gesture)
{
    if (_fingers.size() != 2 || _firstFingers.size() != 2)
        return;
    auto const angle = Angle(_fingers);
    // Until the start the change is measured from the presses, so a slow twist still adds up to
    // the threshold.
    if (gesture.Seconds == 0 || (!HasStarted() && gesture.Degrees == 0))
        _lastAngle = Angle(_firstFingers);
    // Takes the short way round: from 170 to -170 degrees is 20, not -340.
    auto const change = std::remainder(angle - _lastAngle, 360.f);
    if (!HasStarted() && std::fabs(change) < Threshold)
        return;
    _lastAngle = angle;
    gesture.DegreesDelta = change;
    gesture.Degrees += change;
    Report(HasStarted() ? GesturePhase::Updated : GesturePhase::Started);
}

void TwistGesture::Finish(Gesture& gesture)
{
    gesture.DegreesDelta = 0;
    if (HasStarted())
        Report(GesturePhase::Ended);
}

// ---- Long press

void LongPressGesture::Track(Gesture& gesture)
{
    if (HasStarted())
        return;
    auto& press = *GetScene().GetInput().HeldPointers().front();
    bool const isOnNode = press.PressHit && press.PressHit->IsChildOf(GetNode());
    if (!isOnNode || press.IsDragging || gesture.Total.Length() > MaxMovement) {
        gesture.End();
    } else if (gesture.Seconds >= Duration) {
        // Input::Release now sends no click, and without Dragged Input::Follow begins no drag.
        // Pressed stays, so the control still hears of the release.
        press.IsEligibleForClick = false;
        press.Dragged = {};
        Report(GesturePhase::Started);
    }
}

void LongPressGesture::Finish(Gesture&)
{
    if (HasStarted())
        Report(GesturePhase::Ended);
}

}
