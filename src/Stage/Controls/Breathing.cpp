/*
 * Drives the alpha of the node's CanvasGroup along a cosine, so enabling starts at full opacity.
 * Halfway through a cycle, at 0.8 of 1.6 seconds, the cosine is -1 and the alpha is LowestAlpha.
 */
#include "Stage/Controls/Breathing.h"

#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Redraw.h"
#include "Stage/Templates/ComponentType.h"

#include <cmath>
#include <numbers>

namespace Lark::Stage {

void Breathing::OnEnable()
{
    _group = GetNode()->GetOrAddComponent<CanvasGroup>();
    _group->SetAlpha(1);
    _time = 0;
}

void Breathing::OnUpdate()
{
    if (IsHidden(*GetNode()))
        return;
    // Wrapping at one cycle keeps the number small, so it loses no precision over a long wait.
    _time = std::fmod(_time + GetScene().RealDelta(), Seconds);
    _group->SetAlpha(Lerp(LowestAlpha, 1.f, (1 + std::cos(2 * std::numbers::pi_v<float> * _time / Seconds)) / 2));
}

MemberTable const& Breathing::Members()
{
    static auto const table = MemberTable::Of<Breathing>({
        Field<&Breathing::LowestAlpha>(),
        Field<&Breathing::Seconds>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<Breathing>("Breathing");

}
