#pragma once

#include <vector>

#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Social/Screens/UserElement.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// Friends first, then favourites, then by first name.
std::vector<Game::PlayerPtr> SortForList(std::vector<Game::PlayerPtr> players);

// The players of a round, with handicap and tee, as a section of a page: UI/Setup/Players/Widget.
class GamePlayersWidget final : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);
    void RefreshItems(); // After a friendship has changed, say.
    void Reset() override;

private:
    void ShowPlayers(size_t count);
    void OnClick_ViewPlayers() { ShowPlayers(_players.size()); }

    Handle<Stage::Label> _title;
    Handle<Stage::Node> _rows;
    Handle<Social::UserElement> _playerElement;
    Handle<Stage::Node> _viewAllButton;
    int _playerLimit = 16;

    std::vector<Handle<Social::UserElement>> _instantiated;
    Game::GameEventPtr _game;
    int64_t _roundId = 0;
    std::vector<Game::PlayerPtr> _players;
};

}
