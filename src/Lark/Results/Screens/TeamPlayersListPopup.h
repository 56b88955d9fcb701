#pragma once

#include "Lark/Game/Model/Player.h"
#include "Stage/Component.h"

#include <string>
#include <vector>

namespace Lark::Stage {

class Label;

}

namespace Lark::Results {

// Lists the players of a team, or of two sides.
class TeamPlayersListPopup final : public Stage::Component {
public:
    static MemberTable const& Members();

    using Players = std::vector<Game::PlayerPtr>;
    // The names are rich text: the caller escapes what golfers have written.
    static void Open(std::string const& teamName, Players const& players);
    static void Open(
        std::string const& redName, Players const& redPlayers, std::string const& blueName, Players const& bluePlayers);
    static void Open(Players const& redPlayers, Players const& bluePlayers); // The players are red and blue.

    void OnClick_Close();

private:
    struct Side {
        std::string Name;
        TeamPlayersListPopup::Players Players;
        std::string_view Color = "TEAM_DEFAULT"; // Of the name; without one, of the players.
    };
    static void Show(Side const& first, Side const& second);
    void FillTeam(Side const& side, Stage::Label& name, Stage::Node* container);

    Handle<Stage::Label> _teamName;
    Handle<Stage::Node> _teamContainer;
    Handle<Stage::Label> _team2Name;
    Handle<Stage::Node> _team2Container;
    Handle<Stage::Node> _playerTemplate;
};

}
