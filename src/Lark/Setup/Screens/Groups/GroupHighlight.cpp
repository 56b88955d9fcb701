/*
 * Shows a selection effect that grows from the point where the golfer tapped. OnPointerClick
 * stores the tap and a later Show uses it up, so a selection without a fresh tap appears without
 * the animation.
 */
#include "Lark/Setup/Screens/Groups/GroupHighlight.h"

#include <utility>

#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Setup {

void GroupHighlight::Show(bool isSelected)
{
    _selectFX->SetActive(isSelected);
    if (!isSelected || !_lastTap)
        return;
    // Taking the tap out of _lastTap keeps a repeated Show from starting the growth again.
    _selectFX->SetAnchoredPosition(*std::exchange(_lastTap, std::nullopt));
    _selectFX->SetLocalScale(0);
    Stage::TweenHelpers::To(
        0, 1, _selectFXSpeed, /*delay=*/0, [this](float scale, bool) { _selectFX->SetLocalScale(scale); }, GetNode(),
        Stage::Ease::OutCubic);
}

void GroupHighlight::OnPointerClick(Stage::PointerEvent& event)
{
    // Taps on a group that is already highlighted are not stored; they would otherwise replay the
    // effect at the next Show.
    if (!_selectFX->IsSelfActive())
        _lastTap = GetNode()->ToLocal(event.Position);
}

MemberTable const& GroupHighlight::Members()
{
    static auto const table = MemberTable::Of<GroupHighlight>({
        Field<&GroupHighlight::_selectFX>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GroupHighlight>("GroupHighlight");

}
