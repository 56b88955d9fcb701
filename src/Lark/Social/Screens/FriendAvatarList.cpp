/*
 * Fills a fixed row of avatars with friends who have a picture, drawn at random from a user's
 * community or taken from leaderboard entries. Both ways pass through FriendsWithPictures and end
 * in Populate, which decides how many slots show. If the community isn't loaded, the strip hides
 * and the same call runs again when the list arrives. The ids shown last are kept, so a refresh
 * doesn't change the faces.
 */
#include "Lark/Social/Screens/FriendAvatarList.h"

#include <algorithm>
#include <ranges>

#include "Core/CollectionExtensions.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

static FriendAvatarList::Users FriendsWithPictures(FriendAvatarList::Users users)
{
    // IsFriend is about the signed-in user, so out of another golfer's community only the friends
    // in common remain.
    std::erase_if(
        users, [](auto const& user) { return !user || !user->HasAvatar || !CommunityAPI::IsFriend(user->UserId); });
    // Stable, so the incoming order, shuffled or by leaderboard, holds within the favourites and
    // within the rest.
    std::ranges::stable_partition(users, [](auto const& user) { return CommunityAPI::IsFavorite(user->UserId); });
    return users;
}

void FriendAvatarList::PopulateWithFriends(int64_t userId, int requiredAmount, bool repopulate)
{
    if (std::exchange(_userId, userId) != userId || repopulate)
        _shownFriends.clear();
    auto const community = CommunityAPI::UserCommunityByIDNoFetch(userId);
    if (!community) {
        Hide();
        _communityChanged = CommunityAPI::OnUserCommunityChanged().Add([=, this](int64_t changedId, auto const& list) {
            // News of another user, or without a list, leaves the wait in place.
            if (changedId == userId && list)
                PopulateWithFriends(userId, requiredAmount, repopulate);
        });
        return;
    }
    _communityChanged.End();
    auto friends = FriendsWithPictures(CollectionExtensions::Shuffle(*community));
    // The key is the place in the last selection, and newcomers share the key after its end. With
    // 7 and 4 shown before, friends 9, 4, 7 get the keys 2, 1, 0 and come out as 7, 4, 9. Someone
    // shown before therefore precedes even a new favourite, and an empty selection leaves the
    // order alone.
    std::ranges::stable_sort(friends, {},
        [this](auto const& user) { return std::ranges::find(_shownFriends, user->UserId) - _shownFriends.begin(); });
    _shownFriends.clear();
    for (auto const& user : friends | std::views::take(_friendAvatars.size()))
        _shownFriends.push_back(user->UserId);
    Populate(friends, requiredAmount);
}

void FriendAvatarList::PopulateWithEntries(std::vector<GameSession::Leaderboard::Entry> const& friendEntries)
{
    Users users;
    for (auto const& entry : friendEntries)
        users.push_back(entry.User);
    Populate(FriendsWithPictures(std::move(users)), /*requiredAmount=*/1);
}

void FriendAvatarList::Populate(Users const& friends, int requiredAmount)
{
    // With 5 slots and 3 required, 2 friends show none, 4 show four and 9 show five.
    auto const shown = std::ssize(friends) < requiredAmount ? 0 : std::min(friends.size(), _friendAvatars.size());
    Stage::SceneNodeExtensions::SetActiveIfNeeded(_friendAvatarsElement, shown > 0);
    for (std::size_t slot = 0; slot < _friendAvatars.size(); ++slot) {
        _friendAvatars[slot]->GetNode()->SetActive(slot < shown);
        if (slot < shown)
            _friendAvatars[slot]->Setup(friends[slot]);
    }
}

// No friends against a requirement of one gives zero shown, which switches off the strip and its
// slots.
void FriendAvatarList::Hide() { Populate({}, /*requiredAmount=*/1); }

MemberTable const& FriendAvatarList::Members()
{
    static auto const table = MemberTable::Of<FriendAvatarList>({
        Field<&FriendAvatarList::_friendAvatarsElement>().Optional(),
        Field<&FriendAvatarList::_friendAvatars>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<FriendAvatarList>("FriendAvatarList");

}
