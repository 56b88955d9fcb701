#include "Lark/Courses/Screens/Browse/GpsHint.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Courses {

using namespace Stage;

void GpsHint::Toggle(bool isShown)
{
    constexpr float StageSeconds = 0.24f;
    if (std::exchange(_isShown, isShown) == isShown)
        return;
    auto const stage = [this](float from, float to) {
        return Tweens::Value(from, to, StageSeconds, [this](float opening) {
            SetOpening(opening);
        })->SetEase(Ease::OutCubic);
    };
    GetNode()->SetActive(true);
    _animation = Tweens::NewSequence()
                     ->Append(stage(_opening, 1))
                     ->Append(stage(1, isShown ? 2 : 0))
                     ->SetOwner(this)
                     ->OnComplete([this] { GetNode()->SetActive(_isShown); });
}

void GpsHint::Collapse()
{
    _animation.Kill();
    _isShown = false;
    SetOpening(0);
    GetNode()->SetActive(false);
}

void GpsHint::SetOpening(float opening)
{
    constexpr float SmallestScale = 0.9f;
    _opening = opening;
    GetComponent<LayoutElement>()->SetGiven(1, _widgetHeight * std::min(opening, 1.f));
    auto const share = std::max(opening - 1, 0.f);
    _content->SetAlpha(share);
    _content->GetNode()->SetLocalScale(std::lerp(SmallestScale, 1.f, share));
}

MemberTable const& GpsHint::Members()
{
    static auto const table = MemberTable::Of<GpsHint>({
        Field<&GpsHint::_content>(),
        Field<&GpsHint::_widgetHeight>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<GpsHint>("GpsHint");

}
