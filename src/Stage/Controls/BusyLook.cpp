/*
 * Swaps Face for a ring while busy. The ring is instantiated at the first busy call, then only
 * switched on and off.
 */
#include "Stage/Controls/BusyLook.h"

#include "Stage/Drawing/Arc.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

#include <utility>

namespace Lark::Stage {

void BusyLook::Show(bool isBusy)
{
    if (std::exchange(_isShown, isBusy) == isBusy || !Face)
        return;
    if (isBusy && !_ring)
        _ring = Templates::Instantiate("Controls/BusyRing", GetNode());
    if (!_ring)
        return;
    // Read at each change, so the ring follows a label that was recoloured since.
    if (auto const label = Face->GetComponentInChildren<Label>())
        _ring->GetComponent<Arc>()->SetColor(label->Color());
    _ring->SetActive(isBusy);
    // Face is only made transparent; its node stays active.
    Face->GetOrAddComponent<CanvasGroup>()->SetAlpha(isBusy ? 0 : 1);
}

MemberTable const& BusyLook::Members()
{
    static auto const table = MemberTable::Of<BusyLook>({Field<&BusyLook::Face>()});
    return table;
}

static ComponentType const Registered = ComponentType::Add<BusyLook>("BusyLook");

}
