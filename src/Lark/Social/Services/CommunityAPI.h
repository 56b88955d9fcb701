#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Event.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Social/Model/CommunityList.h"

// How golfers relate to each other: friends, followers, favourites, requests and blocks. The community of the signed-in
// user is loaded after the sign-in and kept current by the changes made here, so questions about it need no server.
namespace Lark::Social::CommunityAPI {

void ResetAll();
void Clear(); // Listeners stay.

// Somebody's community, which need not be the signed-in user's, was fetched or has changed. Null when it isn't known.
Event<int64_t, CommunityListPtr const&>& OnUserCommunityChanged();
void TriggerCommunityChanged(int64_t userId);

Task<Result<CommunityListPtr>> UserCommunityByID(int64_t userId, bool forceRefresh = false);
CommunityListPtr UserCommunityByIDNoFetch(int64_t userId); // Or null.
CommunityListPtr SessionUserCommunity(); // The signed-in user's, or null.
void OverrideUserCommunity(int64_t userId, CommunityListPtr community);

// Friends of the signed-in user and of the given one.
Task<Result<std::vector<Api::User>>> GetCommonFriends(int64_t userId, bool forceRefresh = false);
std::vector<Api::User> const* UserCommonFriendsByIDNoFetch(int64_t userId);

Task<Result<std::vector<BlockedUser>>> BlocksByID(int64_t userId);
std::vector<BlockedUser> const& GetBlockedUsersCached();

// Requests for friendship since that time.
Task<Result<CommunityListPtr>> OngoingRequests(
    int64_t userId, RequestDirection direction, RequestStatus status, DateTime timestamp);

// `userId` is the signed-in user. A silent change doesn't raise OnUserCommunityChanged. The source names the screen for
// analytics.
Task<Result<Relationship>> ChangeRelationship(RelationshipAction action, int64_t userId, Api::UserObjectPtr targetUser,
    bool viaQR, bool silent, std::string source);
Task<Result<Relationship>> ChangeRelationship(
    RelationshipAction action, int64_t userId, int64_t targetUserId, bool viaQr, bool silent, std::string source);

// Of the signed-in user. False while nothing is known.
bool IsFriend(int64_t userId);
bool IsFollower(int64_t userId);
bool IsFollowed(int64_t userId);
bool IsFavorite(int64_t userId);
bool HasFriendRequest(int64_t userId); // The signed-in user has asked this one.
bool HasRequestedFriendship(int64_t userId); // This one has asked the signed-in user.

// Whether the signed-in user may be offered to send a request, or to follow.
bool IsFriendable(Api::UserObject const* user);
bool IsFriendable(Api::User const& user);
bool IsFollowable(Api::UserObject const* user);
bool IsFollowable(Api::User const& user);

}
