/*
 * Plays a burst on a canvas of its own and gives the component back to the pool when the burst
 * reports its end.
 */
#include "Lark/Achievements/Screens/Effects/UiParticleScript.h"

#include "Lark/Achievements/Screens/Effects/UiParticles.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;

void UiParticleScript::Play(bool setToFront)
{
    // Both sorting values are set on every play, as a pooled copy may still carry those of its
    // last use.
    _canvas->SetOverrideSorting(setToFront);
    _canvas->SetSortingOrder(setToFront ? 10000 : 0);
    _uiParticle->Play([this] { Return(); });
}

void UiParticleScript::Return() { PoolingSystem::Release(this); }

MemberTable const& UiParticleScript::Members()
{
    static auto const table = MemberTable::Of<UiParticleScript>({
        Field<&UiParticleScript::_uiParticle>(),
        Field<&UiParticleScript::_canvas>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<UiParticleScript>("UiParticleScript");

}
