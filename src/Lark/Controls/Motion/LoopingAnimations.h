#pragma once

#include <vector>

#include "Core/Record.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Graphic;
class Label;

}

// Looping animations that need no code. They run while their node is active.
namespace Lark::Controls {

// Rings that grow and fade, one after the other.
class RippleAnimation : public Stage::Component {
public:
    static MemberTable const& Members();

    enum class Mode { Default, Yoyo }; // Yoyo goes back again.

    Stage::SequencePtr CreateSequence();
    void KillSequence();
    void ResetRipples();

protected:
    void OnEnable() override;
    void OnDisable() override { KillSequence(); }

private:
    float ShareAt(float ratio) const;

    Mode _mode = Mode::Default;
    float _rippleSpacing = 0.1f; // Seconds from one ring to the next.
    float _rippleDuration = 1;
    Stage::Ease _ease = Stage::Ease::Linear;
    float _startAlpha = 0.25f;
    float _startScale = 0.5f;
    float _targetScale = 1;
    float _targetAlpha = 0;
    std::vector<Handle<Stage::Graphic>> _ripples;
    bool _triggerOnEnable = true;
    bool _addDelayToFirstLoop = false;
    int _loops = -1; // Negative: without an end.
    float _loopInterval = 1;
    Stage::TweenSlot _sequence;
};
EnumNames const& NamesOf(RippleAnimation::Mode);

// Scales its node by a curve, in a loop.
class PulseAnimation : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnUpdate() override;

private:
    Stage::AnimationCurve _curve; // Scale over 0 to 1.
    float _period = 1;
    float _timer = 0;
};

// Alternates two lines of text in one place.
class TextAutoRoller : public Stage::Component {
public:
    static MemberTable const& Members();

    void Run();
    void StartRoll();
    void StopRoll() { _sequence.Kill(); }

protected:
    void OnEnable() override { Run(); }
    void OnDisable() override { StopRoll(); }

private:
    Handle<Stage::Node> _textRect1;
    Handle<Stage::Node> _textRect2;
    float _holdTime1 = 3.6f; // Of the second line.
    float _holdTime2 = 2.4f; // Of the first one.
    float _animationTime1 = 0.6f;
    float _animationTime2 = 0.6f;
    Stage::Ease _ease = Stage::Ease::InOutBack;
    Stage::Vec2 _topAnchor; // Where the first line goes.
    Stage::Vec2 _zeroPos;
    Stage::Vec2 _botAnchor; // Where the second one waits.
    Stage::Vec2 _targetScale{0.6f, 0.6f};
    Stage::TweenSlot _sequence;
};

}
