#include "Stage/Controls/Breathing.h"

#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Stage {

void Breathing::OnEnable()
{
    auto const group = GetNode()->GetOrAddComponent<CanvasGroup>();
    group->SetAlpha(1);
    _tween = Tweens::Fade(group, LowestAlpha, Seconds / 2)
                 ->SetEase(Ease::InOutSine)
                 ->SetLoops(Tween::Endless, LoopKind::Yoyo);
}

void Breathing::OnDisable()
{
    if (auto const tween = std::exchange(_tween, nullptr))
        tween->Kill();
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
