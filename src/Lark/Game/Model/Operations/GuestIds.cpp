#include "Lark/Game/Model/Operations/GuestIds.h"

#include <algorithm>

namespace Lark::Game {

void PassOnGuestIds(EventBase const& former, EventBase const& latest)
{
    auto added = latest.GetPlayers(/*includeDeleted=*/true);
    std::erase_if(added, [&](PlayerPtr const& player) {
        return !player->IsTemporary || former.HasPlayer(player->UserId, /*includeDeleted=*/true);
    });
    std::ranges::sort(added, {}, &Player::UserId); // Namesakes get their ids in the order of the former list.
    for (auto const& guest : former.GetPlayers()) {
        auto const found = std::ranges::find(added, guest->FullName(), &Player::FullName);
        if (guest->UserId > 0 || found == added.end())
            continue;
        guest->UserId = (*found)->UserId;
        added.erase(found);
    }
}

}
