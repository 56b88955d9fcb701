#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Lark/Api/Model/UserObject.h"

namespace Lark::Social {

// An action on the relationship with another golfer. Sent as its name in lower case.
enum class RelationshipAction {
    Request = 0,
    Cancel = 1,
    Accept = 2,
    Reject = 3,
    Remove = 4,
    Follow = 5,
    Unfollow = 6,
    Block = 7,
    Unblock = 8,
    Favorite = 9,
    Unfavorite = 10,
};
EnumNames const& NamesOf(RelationshipAction);

// The state of a relationship after a change, as the server returns it.
struct Relationship {
    bool IsFriend = false;
    bool IsFollower = false;
    bool IsFollowed = false;
    bool IsFavorite = false;
    bool HasFriendRequest = false;
    bool HasRequestedFriendship = false;

    static MemberTable const& Members();
};

// Published on the Hub after a relationship has changed.
struct RelationshipChangedMessage {
    RelationshipAction Action;
};

// All users related to one golfer, the list's owner. The friend, follower and request flags in the records are relative
// to the owner.
class CommunityList : public std::vector<Api::UserObjectPtr> {
public:
    using vector::vector;

    bool IsFriend(int64_t userId) const;
    bool IsFollower(int64_t userId) const;
    bool IsFollowed(int64_t userId) const;
    bool IsFavorite(int64_t userId) const;
    bool HasFriendRequest(int64_t userId) const; // From the owner.
    bool HasRequestedFriendship(int64_t userId) const; // With the owner.

    bool HasFollowers() const;
    bool HasFollowees() const;
    int CountReceivedRequests() const;

    // Returns whether anything visible has changed. Adds the golfer if they aren't in the list.
    bool Update(Api::UserObjectPtr const& targetUser, Relationship const& relationship);
};

// Screens share the list with the service, and see what changes in it.
using CommunityListPtr = std::shared_ptr<CommunityList>;

namespace BlockStatus {

constexpr char Block[] = "block";
constexpr char Mute[] = "mute";

}

struct BlockedUser {
    int64_t UserId = 0;
    int64_t TargetUserId = 0;
    std::string Status;

    static MemberTable const& Members();
};

enum class RequestDirection { All = 0, Incoming = 1, Outgoing = 2 };
EnumNames const& NamesOf(RequestDirection);

enum class RequestStatus { All = 0, Waiting = 1, Accepted = 2, Declined = 3, Canceled = 4 };
EnumNames const& NamesOf(RequestStatus);

}
