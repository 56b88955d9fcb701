/*
 * Animates nodes from their per-frame update, each component on its own. The two pulses derive
 * their value from the scene's game time and keep no progress, while the rotation, the swing and
 * the texts go on from where the last frame left them. The top bar instead follows the scroll
 * position of another node. The tables and the registration at the end describe the settings to
 * the template system.
 */
#include "Stage/Effects/Animations.h"

#include <algorithm>
#include <cmath>

#include "Stage/FramePacer.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Stage {

namespace {

// 0, 1, 0, 1... in straight lines, within limits. The lower limit beats the upper one.
float Pulse(double time, float rate, float min, float max)
{
    // Multiplied in double, as a long running time in float would make the wave jerky. At rate 2
    // the times 0.25, 0.5 and 0.75 give the phases 0.5, 1 and 1.5, hence the values 0.5, 1 and
    // 0.5.
    auto const phase = float(std::fmod(time * double(rate), 2));
    // The limits cut the wave, they don't squeeze it: with a maximum of 0.9 it rests there from
    // phase 0.9 to 1.1.
    return std::max(std::min(1 - std::fabs(phase - 1), max), min);
}

}

void Rotator::OnUpdate()
{
    auto const turned = GetNode()->EulerAngles().Z - RotationSpeed * GetScene().GameDelta();
    // Keeps the angle between -360 and 360, so it can't grow until small steps are lost to
    // rounding.
    GetNode()->SetRotation(std::fmod(turned, 360.f));
}

void SpriteFillPulse::OnUpdate()
{
    if (_image)
        _image->SetFillAmount(Pulse(GetScene().GameTime(), FillTime, MinFill, MaxFill));
}

void SpriteScalePulse::OnUpdate()
{
    auto const scale = Pulse(GetScene().GameTime(), PulseTime, MinSize, MaxSize);
    GetNode()->SetLocalScale({scale, scale, 1});
}

void SwingAnimation::OnEnable()
{
    // Goes back to the position found in OnCreate. The direction carries over.
    if (_resetOnEnable)
        GetNode()->SetAnchoredPosition(_initialPos);
}

void SwingAnimation::OnUpdate()
{
    auto const x = GetNode()->AnchoredPosition().X;
    // It turns only once beyond a limit, so it overshoots by up to a step: with a maximum of 10
    // and steps of 4 it goes from 8 to 12, then back to 8.
    if (x > _max)
        _direction = -1;
    if (x < _min)
        _direction = 1;
    GetNode()->SetAnchoredX(x + _movespeed * float(_direction));
}

void TextAnimator::Setup(std::vector<std::string> values)
{
    _textValues = std::move(values);
    _deltaTime = 0;
    _currIndex = 0;
}

void TextAnimator::OnUpdate()
{
    _deltaTime += GetScene().RealDelta();
    // Otherwise an idle stage could sleep past the moment when the text has to change.
    FramePacer::WakeWithin(_delay - _deltaTime);
    // An empty list has to leave here, or the remainder below would divide by zero.
    if (_deltaTime < _delay || _textValues.empty() || !_text)
        return;
    _currIndex = (_currIndex + 1) % _textValues.size();
    _deltaTime = 0;
    _text->SetText(_textValues[_currIndex]);
}

void TopBarHeightController::OnUpdate()
{
    if (!_parentCanvas || !_parentCanvas->IsEnabled() || !_contentRect || !_topBarRect || !_scrollViewRect
        || _maxHeight <= 0)
        return;
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp
    // forbids. With heights of 215 and 25, scrolling by 100 leaves a bar of 115, and from 190 on
    // it stays at 25.
    auto const scrolled = std::clamp(_contentRect->AnchoredPosition().Y, 0.f, std::max(0.f, _maxHeight - _minHeight));
    auto const height = _maxHeight - scrolled;
    _topBarRect->SetHeight(height);
    // Negative because the upper edge has to come down. A height of 115 gives 215 + 190 * 115 /
    // 215, about 317.
    _scrollViewRect->SetOffsetMax({0, -Lerp(_scrollMinHeightOffSet, _scrollMaxHeightOffSet, height / _maxHeight)});
}

// ---- Templates

MemberTable const& Rotator::Members()
{
    // Built at the first call, so it is ready even for static initialization in another file.
    static auto const table = MemberTable::Of<Rotator>({Field<&Rotator::RotationSpeed>()});
    return table;
}

MemberTable const& SpriteFillPulse::Members()
{
    static auto const table = MemberTable::Of<SpriteFillPulse>({
        Field<&SpriteFillPulse::FillTime>(),
        Field<&SpriteFillPulse::MinFill>(),
        Field<&SpriteFillPulse::MaxFill>(),
    });
    return table;
}

MemberTable const& SpriteScalePulse::Members()
{
    static auto const table = MemberTable::Of<SpriteScalePulse>({
        Field<&SpriteScalePulse::PulseTime>(),
        Field<&SpriteScalePulse::MinSize>(),
        Field<&SpriteScalePulse::MaxSize>(),
    });
    return table;
}

MemberTable const& SwingAnimation::Members()
{
    static auto const table = MemberTable::Of<SwingAnimation>({
        Field<&SwingAnimation::_movespeed>(),
        Field<&SwingAnimation::_min>(),
        Field<&SwingAnimation::_max>(),
        Field<&SwingAnimation::_resetOnEnable>(),
    });
    return table;
}

MemberTable const& TextAnimator::Members()
{
    static auto const table = MemberTable::Of<TextAnimator>({Field<&TextAnimator::_delay>()});
    return table;
}

MemberTable const& TopBarHeightController::Members()
{
    static auto const table = MemberTable::Of<TopBarHeightController>({
        Field<&TopBarHeightController::_parentCanvas>(),
        Field<&TopBarHeightController::_topBarRect>(),
        Field<&TopBarHeightController::_scrollViewRect>(),
        Field<&TopBarHeightController::_contentRect>(),
        Field<&TopBarHeightController::_maxHeight>(),
        Field<&TopBarHeightController::_minHeight>(),
        Field<&TopBarHeightController::_scrollMinHeightOffSet>(),
        Field<&TopBarHeightController::_scrollMaxHeightOffSet>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<Rotator>("Rotator"),
    ComponentType::Add<SpriteFillPulse>("SpriteFillPulse"),
    ComponentType::Add<SpriteScalePulse>("SpriteScalePulse"),
    ComponentType::Add<SwingAnimation>("SwingAnimation"),
    ComponentType::Add<TextAnimator>("TextAnimator"),
    ComponentType::Add<TopBarHeightController>("TopBarHeightController"),
};

}
