#include "Lark/Social/Model/CommunityList.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/IdExtensions.h"
#include "Core/MemberTable.h"

namespace Lark::Social {

using Api::UserObject;
using Api::UserObjectPtr;

namespace {

bool Has(CommunityList const& list, int64_t userId, bool UserObject::* flag)
{
    auto const user = UIdExtensions::FindById(list, userId);
    return user && (*user).*flag;
}

bool HasAny(CommunityList const& list, bool UserObject::* flag)
{
    return std::ranges::any_of(list, [flag](UserObjectPtr const& user) { return user && (*user).*flag; });
}

}

EnumNames const& NamesOf(RelationshipAction)
{
    using enum RelationshipAction;
    static EnumNames const names{{"Request", Request}, {"Cancel", Cancel}, {"Accept", Accept}, {"Reject", Reject},
        {"Remove", Remove}, {"Follow", Follow}, {"Unfollow", Unfollow}, {"Block", Block}, {"Unblock", Unblock},
        {"Favorite", Favorite}, {"Unfavorite", Unfavorite}};
    return names;
}

EnumNames const& NamesOf(RequestDirection)
{
    using enum RequestDirection;
    static EnumNames const names{{"All", All}, {"Incoming", Incoming}, {"Outgoing", Outgoing}};
    return names;
}

EnumNames const& NamesOf(RequestStatus)
{
    using enum RequestStatus;
    static EnumNames const names{
        {"All", All}, {"Waiting", Waiting}, {"Accepted", Accepted}, {"Declined", Declined}, {"Canceled", Canceled}};
    return names;
}

MemberTable const& Relationship::Members()
{
    static auto const table = MemberTable::Of<Relationship>({
        Field<&Relationship::IsFriend>(),
        Field<&Relationship::IsFollower>(),
        Field<&Relationship::IsFollowed>(),
        Field<&Relationship::IsFavorite>(),
        Field<&Relationship::HasFriendRequest>(),
        Field<&Relationship::HasRequestedFriendship>(),
    });
    return table;
}

MemberTable const& BlockedUser::Members()
{
    static auto const table = MemberTable::Of<BlockedUser>({
        Field<&BlockedUser::UserId>(),
        Field<&BlockedUser::TargetUserId>(),
        Field<&BlockedUser::Status>(),
    });
    return table;
}

bool CommunityList::IsFriend(int64_t userId) const { return Has(*this, userId, &UserObject::IsFriend); }
bool CommunityList::IsFollower(int64_t userId) const { return Has(*this, userId, &UserObject::IsFollower); }
bool CommunityList::IsFollowed(int64_t userId) const { return Has(*this, userId, &UserObject::IsFollowed); }
bool CommunityList::IsFavorite(int64_t userId) const { return Has(*this, userId, &UserObject::IsFavorite); }
bool CommunityList::HasFriendRequest(int64_t userId) const { return Has(*this, userId, &UserObject::HasFriendRequest); }
bool CommunityList::HasRequestedFriendship(int64_t userId) const
{
    return Has(*this, userId, &UserObject::HasRequestedMyFriendship);
}

bool CommunityList::HasFollowers() const { return HasAny(*this, &UserObject::IsFollower); }
bool CommunityList::HasFollowees() const { return HasAny(*this, &UserObject::IsFollowed); }

int CommunityList::CountReceivedRequests() const
{
    return int(
        std::ranges::count_if(*this, [](UserObjectPtr const& user) { return user && user->HasRequestedMyFriendship; }));
}

bool CommunityList::Update(UserObjectPtr const& targetUser, Relationship const& relationship)
{
    if (!targetUser || targetUser->UserId == 0)
        return false;
    auto entry = UIdExtensions::FindById(*this, targetUser->UserId);
    bool hasChanged = !entry || entry->Status != targetUser->Status;
    if (!entry)
        push_back(entry = targetUser);
    entry->Status = targetUser->Status;
    auto const set = [&](bool UserObject::* flag, bool value) {
        hasChanged |= (*entry).*flag != value;
        (*entry).*flag = value;
    };
    set(&UserObject::IsFriend, relationship.IsFriend);
    set(&UserObject::IsFavorite, relationship.IsFavorite);
    set(&UserObject::IsFollowed, relationship.IsFollowed);
    set(&UserObject::IsFollower, relationship.IsFollower);
    set(&UserObject::HasFriendRequest, relationship.HasFriendRequest);
    set(&UserObject::HasRequestedMyFriendship, relationship.HasRequestedFriendship);
    return hasChanged;
}

}
