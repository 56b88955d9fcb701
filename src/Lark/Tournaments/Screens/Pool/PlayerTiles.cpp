/*
 * Sorts players for the pool and lays them over a fixed set of tiles. Both forms of Setup end in
 * Show: one passes a placement, the other a callback for taps. Players beyond the last tile are
 * not shown, so a caller has to split a longer list itself.
 */
#include "Lark/Tournaments/Screens/Pool/PlayerTiles.h"

#include <algorithm>
#include <tuple>

#include "Core/Collation.h"
#include "Lark/Tournaments/Services/MultiroundRoundHandicapUtils.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using Game::PlayerPtr;

std::vector<PlayerPtr> InPoolOrder(std::vector<PlayerPtr> players)
{
    std::ranges::sort(players, [names = Collation()](PlayerPtr const& left, PlayerPtr const& right) {
        if (int const order = names.Compare(left->FirstName, right->FirstName))
            return order < 0;
        if (int const order = names.Compare(left->LastName, right->LastName))
            return order < 0;
        // The sort isn't stable, so without the id two namesakes of equal handicap could change
        // places from one call to the next.
        return std::tie(left->Hcp, left->UserId) < std::tie(right->Hcp, right->UserId);
    });
    return players;
}

void PlayerTiles::Setup(std::span<PlayerPtr const> players, Placement const& placement)
{
    Show(players, placement, {});
}

void PlayerTiles::Setup(std::span<PlayerPtr const> players, OnPlayer const& onTap) { Show(players, {}, onTap); }

void PlayerTiles::Show(std::span<PlayerPtr const> players, Placement const& placement, OnPlayer const& onTap)
{
    for (size_t index = 0; index < _playerElements.size(); ++index) {
        auto& tile = *_playerElements[index];
        if (index >= players.size()) {
            // Only hidden, since a later call with more players uses the tile again and its Setup
            // turns it back on.
            tile.GetNode()->SetActive(false);
            continue;
        }
        auto const& player = players[index];
        // With a tap callback the place carries team 0 instead of the player's own team.
        tile.Setup(PlayerFacts::Of(player, MultiroundRoundHandicapUtils::GetHcp(player->UserId)),
            {.SuperTeamId = onTap ? 0 : player->SuperTeam.Id}, placement);
        if (onTap)
            tile.SetOnTap([onTap, player] { onTap(player); });
    }
}

MemberTable const& PlayerTiles::Members()
{
    static auto const table = MemberTable::Of<PlayerTiles>({
        Field<&PlayerTiles::_playerElements>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerTiles>("PlayerTiles");

}
