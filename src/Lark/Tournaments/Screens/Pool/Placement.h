#pragma once

#include <cstdint>

#include "Lark/Game/Model/RoundGroup.h"

namespace Lark::Tournaments {

// What a page places by two taps, and what is selected on it. A place has an item (its player or team; 0 while it is
// free) and a holder (its team or group; 0 in the pool).
struct Placement {
    using Place = Game::GroupPlacementData;

    enum class Kind { PlayersInTeams, PlayersInGroups, TeamsInGroups };
    enum class Mode {
        Editing,
        Locked, // A tap shows the details of an item.
        ViewOnly,
    };
    enum class State { Empty, Populated, ReadyForSwap, ReadyForMove, SelectPlayerInfo, Disabled };

    Kind Of = Kind::PlayersInGroups;
    Mode Is = Mode::ViewOnly;
    Place Selected;

    bool IsEditing() const { return Is == Mode::Editing; }
    bool HasSelection() const { return Selected != Place(); }
    int64_t Item(Place const& place) const { return Of == Kind::TeamsInGroups ? place.TeamId : place.UserId; }
    int64_t Holder(Place const& place) const { return Of == Kind::PlayersInTeams ? place.TeamId : place.GroupId; }
    void SetHolder(int64_t id) { (Of == Kind::PlayersInTeams ? Selected.TeamId : Selected.GroupId) = id; }

    bool IsSelected(Place const& place) const;
    bool IsBlocked(Place const& place) const; // It belongs to the other side.
    State GetState(Place const& place) const;

    // Publishes the place on the hub, or nothing selected if it is the selected one.
    void Tap(Place const& place) const;
};

}
