#pragma once

#include <string>

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Setup/Model/GroupLayout.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

// Where a new player goes: into a group of the current round, or to a tournament's pool of players.
struct PlayerDestination {
    GroupLayout::GroupKey Group;
    std::string PoolKey; // If it is set, the PlayerPtr is left in the MemoryCache under it.

    Task<ErrorPtr> Add(Game::PlayerPtr player) const;
};

// Offers the golfer who has the address that was typed for a temporary player. Closing it leaves the form, too.
class TempPlayerConfirmation final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open(PlayerDestination destination, Api::UserObjectPtr user);

private:
    void Setup(PlayerDestination destination, Api::UserObjectPtr user);
    Task<> OnClick_AddPlayer();
    void Close();

    Handle<Stage::Label> _name;
    Handle<Stage::Label> _club;
    Handle<Stage::Label> _hcp;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _descriptionText;

    PlayerDestination _destination;
    Api::UserObjectPtr _user;
    Stage::LatestLoad _sending{this};
};

}
