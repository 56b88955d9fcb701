#pragma once

#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Tournaments/Screens/Pool/PlayerTiles.h"
#include "Lark/Tournaments/Screens/Pool/UpdateHandicapsButton.h"

namespace Lark::Tournaments {

// All players of an event, and for its organiser the ways to add more and to refresh their handicaps:
// UI/Tournaments/Pool/List.
class PlayerPoolList final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(std::shared_ptr<Game::EventBase> const& event, bool canEdit,
        UpdateHandicapsButton::Refresh refreshHandicaps, PlayerTiles::OnPlayer onPlayer);
    void Clear();

private:
    void ClearInfoUI();

    Handle<Controls::ItemList> _list;
    Handle<Stage::Label> _playerCount;
    Handle<Stage::Node> _addPlayers;
    Handle<UpdateHandicapsButton> _updateHandicapsElement;
    Handle<PlayerTiles> _playerElement;

    Handle<UpdateHandicapsButton> _updateHandicapsObject; // The row, once it has been shown.
};

}
