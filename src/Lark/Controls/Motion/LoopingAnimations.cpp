#include "Lark/Controls/Motion/LoopingAnimations.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Stage/GraphicExtensions.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

EnumNames const& NamesOf(RippleAnimation::Mode)
{
    static EnumNames const names{{"Default", RippleAnimation::Mode::Default}, {"Yoyo", RippleAnimation::Mode::Yoyo}};
    return names;
}

// ---- RippleAnimation

void RippleAnimation::OnEnable()
{
    if (_triggerOnEnable)
        CreateSequence();
}

float RippleAnimation::ShareAt(float ratio) const
{
    auto const share = _mode == Mode::Yoyo ? 1 - std::abs(1 - 2 * ratio) : ratio;
    return std::clamp(share, 0.f, 1.f);
}

SequencePtr RippleAnimation::CreateSequence()
{
    KillSequence();
    auto const sequence = Tweens::NewSequence();
    sequence->InsertCallback(0, [this] { ResetRipples(); });
    auto delay = _addDelayToFirstLoop ? _rippleSpacing : 0;
    for (auto const& ripple : _ripples) {
        auto const step = [this, ripple](float ratio) {
            if (!ripple)
                return;
            auto const share = ShareAt(ratio);
            ripple->SetAlpha(Lerp(_startAlpha, _targetAlpha, share));
            ripple->GetNode()->SetLocalScale(Lerp(_startScale, _targetScale, share));
        };
        sequence->Insert(delay, Tweens::Value(0, 1, _rippleDuration, step)->SetEase(_ease));
        delay += _rippleSpacing;
    }
    if (_loopInterval > 0)
        sequence->AppendInterval(_loopInterval);
    sequence->SetLoops(_loops < 0 ? Tween::Endless : _loops)->SetOwner(this);
    _sequence = sequence;
    return sequence;
}

void RippleAnimation::KillSequence()
{
    if (!_sequence.IsActive())
        return;
    _sequence.Kill();
    ResetRipples();
}

void RippleAnimation::ResetRipples()
{
    for (auto const& ripple : _ripples) {
        if (!ripple)
            continue;
        ripple->SetAlpha(std::clamp(_startAlpha, 0.f, 1.f));
        ripple->GetNode()->SetLocalScale(_startScale);
    }
}

// ---- PulseAnimation

void PulseAnimation::OnUpdate()
{
    if (_timer > 1)
        _timer = 0;
    _timer += _period > 0 ? GetScene().GameDelta() / _period : 1;
    GetNode()->SetLocalScale(_curve.Evaluate(_timer));
}

// ---- TextAutoRoller

void TextAutoRoller::Run()
{
    _textRect1->SetLocalPosition(_zeroPos);
    _textRect1->SetLocalScale(1);
    _textRect2->SetLocalPosition(_botAnchor);
    _textRect2->SetLocalScale({_targetScale.X, _targetScale.Y, 1});
    StartRoll();
}

void TextAutoRoller::StartRoll()
{
    auto const sequence = Tweens::NewSequence();
    auto const move = [this](Handle<Node> const& line, Vec2 place, bool isShown, float seconds) {
        auto const scale = isShown ? Vec3{1, 1, 1} : Vec3{_targetScale.X, _targetScale.Y, 1};
        return std::pair(Tweens::LocalY(line.Get(), place.Y, seconds)->SetEase(_ease),
            Tweens::Scale(line.Get(), scale, seconds)->SetEase(_ease));
    };
    auto const swap = [&](Vec2 firstPlace, Vec2 secondPlace, bool isFirstShown, float firstSeconds) {
        auto const first = move(_textRect1, firstPlace, isFirstShown, firstSeconds);
        auto const second = move(_textRect2, secondPlace, !isFirstShown, _animationTime2);
        sequence->Append(first.first);
        for (auto const& tween : {first.second, second.first, second.second})
            sequence->Join(tween);
    };
    sequence->AppendInterval(_holdTime2 / 2);
    swap(_topAnchor, _zeroPos, /*isFirstShown=*/false, _animationTime1);
    sequence->AppendInterval(_holdTime1);
    swap(_zeroPos, _botAnchor, /*isFirstShown=*/true, _animationTime2);
    sequence->AppendInterval(_holdTime2 / 2);
    sequence->SetLoops(Tween::Endless)->SetOwner(this);
    _sequence = sequence;
}

MemberTable const& RippleAnimation::Members()
{
    static auto const table = MemberTable::Of<RippleAnimation>({
        Field<&RippleAnimation::_mode>(),
        Field<&RippleAnimation::_rippleSpacing>(),
        Field<&RippleAnimation::_rippleDuration>(),
        Field<&RippleAnimation::_ease>(),
        Field<&RippleAnimation::_startAlpha>(),
        Field<&RippleAnimation::_startScale>(),
        Field<&RippleAnimation::_targetScale>(),
        Field<&RippleAnimation::_targetAlpha>(),
        Field<&RippleAnimation::_ripples>(),
        Field<&RippleAnimation::_triggerOnEnable>(),
        Field<&RippleAnimation::_addDelayToFirstLoop>(),
        Field<&RippleAnimation::_loops>(),
        Field<&RippleAnimation::_loopInterval>(),
    });
    return table;
}

MemberTable const& PulseAnimation::Members()
{
    static auto const table = MemberTable::Of<PulseAnimation>({
        Field<&PulseAnimation::_curve>(),
        Field<&PulseAnimation::_period>(),
    });
    return table;
}

MemberTable const& TextAutoRoller::Members()
{
    static auto const table = MemberTable::Of<TextAutoRoller>({
        Field<&TextAutoRoller::_textRect1>(),
        Field<&TextAutoRoller::_textRect2>(),
        Field<&TextAutoRoller::_holdTime1>(),
        Field<&TextAutoRoller::_holdTime2>(),
        Field<&TextAutoRoller::_animationTime1>(),
        Field<&TextAutoRoller::_animationTime2>(),
        Field<&TextAutoRoller::_ease>(),
        Field<&TextAutoRoller::_topAnchor>(),
        Field<&TextAutoRoller::_zeroPos>(),
        Field<&TextAutoRoller::_botAnchor>(),
        Field<&TextAutoRoller::_targetScale>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<RippleAnimation>("RippleAnimation"),
    ComponentType::Add<PulseAnimation>("PulseAnimation"),
    ComponentType::Add<TextAutoRoller>("TextAutoRoller"),
};

}
