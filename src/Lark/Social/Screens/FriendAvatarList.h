#pragma once

#include <cstdint>
#include <vector>

#include "Core/Event.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/GameSession/Model/Leaderboard.h"
#include "Stage/Component.h"

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Social {

// A strip of the signed-in user's friends who have a picture, favourites first: resources/UI/Social/FriendAvatars.xml.
// It hides when there are fewer than required.
class FriendAvatarList final : public Stage::Component {
public:
    using Users = std::vector<Api::UserObjectPtr>;

    static MemberTable const& Members();

    // Out of that user's community, as soon as it is loaded. Those whom the random choice has shown stay while they are
    // friends, unless it is told to repopulate.
    void PopulateWithFriends(int64_t userId, int requiredAmount, bool repopulate);
    void PopulateWithEntries(std::vector<GameSession::Leaderboard::Entry> const& friendEntries);
    void Populate(Users const& friends, int requiredAmount);
    void Hide();

private:
    Handle<Stage::Node> _friendAvatarsElement;
    std::vector<Handle<Media::UserAvatar>> _friendAvatars;

    int64_t _userId = 0;
    std::vector<int64_t> _shownFriends; // Of that user.
    Subscription _communityChanged; // While it waits for the list.
};

}
