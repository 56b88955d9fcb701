#pragma once

#include <functional>
#include <span>
#include <vector>

#include "Lark/Tournaments/Screens/Pool/PlayerPlace.h"

namespace Lark::Tournaments {

// By first name, last name, handicap and id.
std::vector<Game::PlayerPtr> InPoolOrder(std::vector<Game::PlayerPtr> players);

// A row of the pool's page, or a page of the pool's sheet. Tiles beyond its players are hidden.
class PlayerTiles final : public Stage::Component {
public:
    using OnPlayer = std::function<void(Game::PlayerPtr const&)>;

    static MemberTable const& Members();

    void Setup(std::span<Game::PlayerPtr const> players, Placement const& placement); // To be selected.
    void Setup(std::span<Game::PlayerPtr const> players, OnPlayer const& onTap);

private:
    void Show(std::span<Game::PlayerPtr const> players, Placement const& placement, OnPlayer const& onTap);

    std::vector<Handle<PlayerPlace>> _playerElements;
};

}
