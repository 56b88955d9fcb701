#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// A member of a team with the handicap that they play a round with: UI/Tournaments/Rounds/HandicapRow.
class TeamHandicapOverlayPlayer final : public Stage::Component {
public:
    static MemberTable const& Members();

    // `onHCPChanged` is called at every key that changes the number.
    void Setup(Game::GameEvent const& game, Game::Player const& player, Game::PlayerRef const& groupPlayer,
        std::function<void()> onHCPChanged);
    void Reset();
    void UpdatePlayerHandicap(Game::GameEvent& game, Game::RoundGroup const& group) const; // If it has been edited.

private:
    void SetTournamentHandicap(Game::GameEvent const& game, Game::Player const& player);
    void OnClick_EditGameHCP();
    void OnKeyboardInputChanged(std::string const& text, Handicaps::Handicap beforeTyping);

    Handle<Stage::Label> _playerName;
    Handle<Stage::Label> _playerHandicap;
    Handle<Stage::Label> _playingHandicapText;
    Handicaps::Handicap _pHcp;
    int64_t _playerId = 0;
    bool _isEdited = false;
    std::function<void()> _onHCPChanged;
};

}
