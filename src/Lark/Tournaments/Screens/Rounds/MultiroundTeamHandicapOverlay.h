#pragma once

#include <string>
#include <vector>

#include "Core/Event.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

class TeamHandicapOverlayPlayer;

// Edits the handicaps with which the members of a team play one round. Each key counts at once.
class MultiroundTeamHandicapOverlay : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open(Game::GameEventPtr const& game, Game::RoundGroupPtr const& group, Game::TeamPtr const& team,
        bool showTeamHandicap);

protected:
    void Setup(Game::GameEventPtr const& game, Game::RoundGroupPtr const& group, Game::Team const& team,
        bool showTeamHandicap);
    virtual std::string DescribeTeamHandicap(std::string const& playingHandicap) const;

private:
    void OnDisable() override { _gameChanges.End(); }
    void OnGameChanged(Game::EventRoundPtr const& round);
    void UpdateTeamHCP(int64_t teamId);
    void OnClick_ToggleInfo();
    void OnClick_Save();
    void OnClick_Close();

    std::vector<Handle<TeamHandicapOverlayPlayer>> _players;
    Handle<Stage::Label> _teamName;
    Handle<Stage::Label> _teamHandicap;
    Handle<Stage::Node> _infoElement;
    Game::GameEventPtr _game;
    Game::RoundGroupPtr _group;
    int64_t _memberId = 0; // Finds the group and the team again, which the server may give other ids.
    Subscription _gameChanges;
};

}
