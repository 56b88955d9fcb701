#pragma once

#include <optional>
#include <string>

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// Whether the round's teams play off one handicap, in place of each player's own.
bool ShowsTeamHandicap(Game::EventRound const& round);

// What a place or a tile says about its player.
struct PlayerFacts {
    Game::PlayerPtr Player; // Null for a free place.
    std::string Handicap;
    std::optional<std::string> Tee;

    // With the handicap index: the player's own, unless one is given.
    static PlayerFacts Of(Game::PlayerPtr const& player, std::optional<double> hcp = {});
    // As the player stands in a group: with the tee, and the playing handicap unless the format shows the team's.
    static PlayerFacts InGroup(
        Game::GameEvent const& game, Game::EventRound const& round, Game::PlayerRef const& entry);
};

// Draws a player: in three lines (UI/Tournaments/Pool/TileFace), or in two with the tee (UI/Tournaments/Pool/SlotFace).
class PlayerLine final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(PlayerFacts const& facts);

private:
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _name; // The first name, if the last has a line of its own.
    Handle<Stage::Label> _lastName;
    Handle<Stage::Label> _hcp;
    Handle<Stage::Label> _tee;
};

}
