/*
 * Answers how a place stands to the current selection, and turns a tap into a hub message. Nothing
 * here changes the selection: whoever subscribes to places on the hub does that.
 */
#include "Lark/Tournaments/Screens/Pool/Placement.h"

#include "Core/Hub.h"
#include "Device/Haptics.h"

namespace Lark::Tournaments {

bool Placement::IsSelected(Place const& place) const
{
    if (!HasSelection() || Item(place) != Item(Selected))
        return false;
    // Item 0 would match every free place, so free ones also compare holder and order: in group 7,
    // free order 2 is not selected when order 1 is.
    return Item(place) != 0 || (Holder(place) == Holder(Selected) && place.Order == Selected.Order);
}

bool Placement::IsBlocked(Place const& place) const
{
    return Selected.SuperTeamId != 0 && Selected.SuperTeamId != place.SuperTeamId;
}

Placement::State Placement::GetState(Place const& place) const
{
    bool const isTarget = Item(Selected) != 0 && Holder(place) != 0 && !IsSelected(place) && !IsBlocked(place);
    if (Item(place) != 0)
        return isTarget ? State::ReadyForSwap : State::Populated;
    if (!IsEditing())
        return State::Disabled;
    if (isTarget)
        return State::ReadyForMove;
    return IsSelected(place) ? State::SelectPlayerInfo : State::Empty;
}

void Placement::Tap(Place const& place) const
{
    if (Is == Mode::ViewOnly || IsBlocked(place))
        return;
    if (IsSelected(place)) {
        Hub::Publish(Place());
        return;
    }
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    Hub::Publish(place);
}

}
