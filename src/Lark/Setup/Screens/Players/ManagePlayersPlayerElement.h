/*
 * Declares a list row that shows one candidate and reports taps through a callback. It serves two
 * lists, the filling of a group and the choice for an event's pool, which differ only in how they
 * decide that somebody is selected or taken. One of the SetUserData overloads has to run before
 * the row can be tapped, since both the player and the callback come from there.
 */
#pragma once

#include <functional>
#include <string>

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Setup/Screens/Players/CandidateSource.h"
#include "Stage/Controls/Control.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// A candidate in a list: free, chosen, or taken already. See UI/Setup/Players/Candidate.
class ManagePlayersPlayerElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetUserData(Game::GameEvent const& game, Game::RoundGroup const& group, Candidate const& candidate,
        std::function<void(Game::PlayerPtr const&)> onClick);
    // For an event's pool.
    void SetUserData(Game::EventBase const& event, Candidate const& candidate, bool isSelected,
        std::function<void(Game::PlayerPtr const&)> onClick);

private:
    void SetBasicInfo(Candidate const& candidate);
    // A value in takenBy overrules isSelected and also switches the button off.
    void SetSelectionState(bool isSelected, std::optional<std::string> const& takenBy);
    void IndicatorClicked();

    Handle<Stage::Button> _button;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _name;
    Handle<Stage::Label> _info;
    Handle<Stage::Node> _favouriteIcon;
    Handle<Stage::Node> _lockedIcon;
    Handle<Stage::Label> _inGroup;
    Handle<Stage::Node> _selectedIcon;
    Handle<Stage::Node> _unselectedIcon;

    // Kept from the last SetBasicInfo, so that a tap reports the player the row shows now.
    Game::PlayerPtr _player;
    std::function<void(Game::PlayerPtr const&)> _onClickAction;
};

}
