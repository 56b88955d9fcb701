/*
 * Keeps an event's own properties and its list of players, and passes on the change notifications
 * of the objects it watches. Players enter through StorePlayer, which watches a new one before
 * adding it, and leave through DeletePlayerRecord, which mostly just marks them. Lookups therefore
 * come in two kinds, with and without the deleted ones.
 */
#include "Lark/Game/Model/EventBase.h"

#include <algorithm>

#include "Core/DateTimeExtensions.h"
#include "Core/IdExtensions.h"
#include "Core/MemberTable.h"

namespace Lark::Game {

EventBase::EventBase(int64_t id, std::string name, int64_t creatorId, std::string slopeRule, DateTime startTime)
    : SlopeRule(std::move(slopeRule)),
      CreatorId(creatorId),
      _id(id),
      _name(std::move(name)),
      _startTime(DateTimeExtensions::NormalizeForBackend(startTime))
{
}

// Normalizes the time as the constructor does, so that the same time is stored alike on both ways.
void EventBase::SetStartTime(DateTime startTime)
{
    Change(_startTime, DateTimeExtensions::NormalizeForBackend(startTime));
}

std::vector<PlayerPtr> EventBase::GetPlayers(bool includeDeleted) const
{
    return includeDeleted ? Players.WithRemoved() : IDeletableExtensions::NonDeleted(Players.WithRemoved());
}

PlayerPtr EventBase::GetPlayer(int64_t userId, bool includeDeleted) const
{
    return includeDeleted ? UIdExtensions::FindById(Players.WithRemoved(), userId)
                          : UIdExtensions::FindById(Players, userId);
}

// A player who has left can still be found by GetPlayer, so a result from there doesn't mean that
// this returns true.
bool EventBase::HasPlayer(int64_t userId, bool includeDeleted) const
{
    auto const player = GetPlayer(userId, includeDeleted);
    return player && (includeDeleted || !player->HasLeft);
}

void EventBase::Watch(NotifiedObject& child)
{
    // The subscription to an object that is gone makes room for the next one at the same place.
    auto& subscription = _children[&child];
    // The handler holds a pointer to this event. It can do so because the subscription is kept in
    // the event's own map.
    if (!subscription.IsActive())
        subscription = child.PropertyChanged.Add([this](GameChange change) { OnPropertyChanged(change); });
}

// Callers have to go on with the returned player: for a known user it is the existing object, not
// the one passed in. Copying into that object keeps pointers to it and its subscription working.
PlayerPtr EventBase::StorePlayer(PlayerPtr const& player)
{
    auto stored = GetPlayer(player->UserId, /*includeDeleted=*/true);
    if (!stored) {
        Watch(*player);
        Players.push_back(player);
        return player;
    }
    stored->Copy(*player);
    // Storing brings a player back, whatever the two records said about leaving or deletion.
    stored->HasLeft = false;
    stored->SetIsDeleted(false);
    return stored;
}

void EventBase::DeletePlayerRecord(int64_t userId)
{
    if (userId < 0) {
        // Erasing changes the list and no player, so no child would report it. The event notifies
        // by itself, but only if something was removed.
        if (std::erase_if(Players.WithRemoved(), [userId](PlayerPtr const& player) { return player->UserId == userId; })
            > 0)
            OnPropertyChanged();
    } else if (auto const player = GetPlayer(userId)) {
        // A player who is already deleted isn't found above, so a second call does nothing.
        player->SetIsDeleted(true);
    }
}

// Properties are listed with their getters and setters, fields directly. A new member has to be
// added here to be part of the table, which is built once on the first call.
MemberTable const& EventBase::Members()
{
    static auto const table = MemberTable::Of<EventBase>({
        Property<&EventBase::Id, &EventBase::SetId>(),
        Property<&EventBase::Name, &EventBase::SetName>(),
        Property<&EventBase::IsPrivate, &EventBase::SetIsPrivate>(),
        Property<&EventBase::IsConfigured, &EventBase::SetIsConfigured>(),
        Property<&EventBase::StartTime, &EventBase::SetStartTime>(),
        Property<&EventBase::PlayerLimit, &EventBase::SetPlayerLimit>(),
        Property<&EventBase::Description, &EventBase::SetDescription>(),
        Property<&EventBase::NameDisplayMode, &EventBase::SetNameDisplayMode>(),
        Property<&EventBase::ForceRoundScoreVerification, &EventBase::SetForceRoundScoreVerification>(),
        Field<&EventBase::SlopeRule>(),
        Field<&EventBase::ConfigVersion>(),
        Field<&EventBase::CreatorId>(),
        Field<&EventBase::TournamentType>(),
        Field<&EventBase::GameCode>().LocalOnly(),
        Field<&EventBase::ViewCode>().LocalOnly(),
        Field<&EventBase::IsMultiround>().LocalOnly(),
        Field<&EventBase::Conversation>().LocalOnly(),
        Field<&EventBase::LastHcpRefresh>().LocalOnly(),
        Field<&EventBase::Children>().LocalOnly(),
        Field<&EventBase::SponsorElements>().LocalOnly(),
        Field<&EventBase::Entries>().LocalOnly(),
        Field<&EventBase::Players>(),
    });
    return table;
}

}
