#include "Lark/Game/Model/Operations/GuestIds.h"

#include <algorithm>
#include <functional>
#include <ranges>

namespace Lark::Game {

void PassOnGuestIds(EventBase const& former, EventBase const& latest)
{
    auto added = latest.GetPlayers(/*includeDeleted=*/true);
    std::erase_if(added, [&](PlayerPtr const& player) {
        return !player->IsTemporary || former.HasPlayer(player->UserId, /*includeDeleted=*/true);
    });
    // Namesakes get their ids in the order of the former list, after those whom another phone has added before.
    std::ranges::sort(added, std::greater(), &Player::UserId);
    auto const guests = former.GetPlayers();
    for (auto const& guest : guests | std::views::reverse) {
        auto const found = std::ranges::find(added, guest->FullName(), &Player::FullName);
        if (guest->UserId > 0 || found == added.end())
            continue;
        guest->UserId = (*found)->UserId;
        added.erase(found);
    }
}

}
