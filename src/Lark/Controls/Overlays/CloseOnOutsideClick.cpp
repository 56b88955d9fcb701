/*
 * On each update, while the toggle is on, tests whether a new press landed outside both this node
 * and the toggle, and if so switches the toggle off.
 */
#include "Lark/Controls/Overlays/CloseOnOutsideClick.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Stage/Controls/Control.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void CloseOnOutsideClick::OnUpdate()
{
    auto const& input = GetScene().GetInput();
    if (!_toggle || !_toggle->IsOn() || !input.WasPressed())
        return;
    // A press on the toggle is left to the toggle itself, which would otherwise switch on again
    // what was just switched off here.
    if (!GetNode()->ContainsWorldPoint(input.Position()) && !IsClickOnToggle())
        _toggle->SetIsOn(false);
}

bool CloseOnOutsideClick::IsClickOnToggle() const
{
    // Looks at everything under the pointer, so a child of the toggle counts as well.
    auto const hits = Pointers::HitAll(GetScene(), GetScene().GetInput().Position());
    return std::ranges::any_of(hits, [this](Node const* node) { return node->IsChildOf(_toggle->GetNode()); });
}

MemberTable const& CloseOnOutsideClick::Members()
{
    static auto const table = MemberTable::Of<CloseOnOutsideClick>({Field<&CloseOnOutsideClick::_toggle>()});
    return table;
}

static ComponentType const Registered = ComponentType::Add<CloseOnOutsideClick>("CloseOnOutsideClick");

}
