#include "Lark/Social/Services/CommunityAPI.h"

#include <map>

#include "Core/EnumNames.h"
#include "Core/Hub.h"
#include "Core/IdExtensions.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/AnswerGuard.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Social::CommunityAPI {

using namespace Api;
using Shell::SignedInUserId;

namespace {

constexpr char StoreKey[] = "OwnCommunity";

struct State {
    std::map<int64_t, CommunityListPtr> Communities; // By owner.
    bool IsOwnOutdated = false; // It comes from the store, as the server couldn't be reached.
    std::map<int64_t, std::vector<User>> CommonFriends;
    std::vector<BlockedUser> BlockedUsers;
    AnswerGuard Guard;
};

PerUser<State> s_state;

std::string UserPath(int64_t userId, std::string const& rest) { return "user/" + std::to_string(userId) + rest; }

// The user's own list is kept on the phone, so that friends can be added to a round without a network. To write that of
// somebody with hundreds takes longer than a frame, so it is shown before.
Task<> StoreIfOwn(int64_t userId, CommunityListPtr community)
{
    co_await MainLoop::NextFrame();
    if (auto const appData = Services::Get<Storage::AppData>(); appData && userId == SignedInUserId())
        appData->Set<std::vector<UserObjectPtr>>(StoreKey, *community);
}

void RestoreIfOwn(int64_t userId)
{
    auto const appData = Services::Get<Storage::AppData>();
    if (!appData || userId != SignedInUserId() || SessionUserCommunity())
        return;
    auto stored = appData->Get<std::vector<UserObjectPtr>>(StoreKey);
    std::erase(stored, nullptr);
    if (stored.empty())
        return;
    s_state->IsOwnOutdated = true;
    OverrideUserCommunity(userId, std::make_shared<CommunityList>(stored.begin(), stored.end()));
    TriggerCommunityChanged(userId);
}

void UpdateBlocks(std::vector<BlockedUser>& blocks, RelationshipAction action, BlockedUser const& block)
{
    if (action == RelationshipAction::Block || action == RelationshipAction::Unblock)
        std::erase_if(blocks, [&](BlockedUser const& other) { return other.TargetUserId == block.TargetUserId; });
    if (action == RelationshipAction::Block)
        blocks.push_back(block);
}

void ReportChange(
    RelationshipAction action, int64_t userId, int64_t targetId, bool viaQR, std::string const& givenSource)
{
    using enum UserAPI::ExtraPropType;
    auto const count = [&](int amount, UserAPI::ExtraPropType own, UserAPI::ExtraPropType theirs) {
        auto const users = Services::Get<UserAPI>();
        if (!users)
            return;
        users->ModifyLocalExtraPropsCount(userId, amount, own);
        users->ModifyLocalExtraPropsCount(targetId, amount, theirs);
    };
    std::string const source = givenSource.empty() ? "N/A" : givenSource;
    std::string const isViaQR = viaQR ? "True" : "False";

    switch (action) {
    case RelationshipAction::Request:
        Analytics::Log(
            "SendFriendRequest", {{"viaQR", isViaQR}, {"source", source}, {"friend_request_sent_to", targetId}});
        break;
    case RelationshipAction::Accept:
        count(1, FriendsCount, FriendsCount);
        Analytics::Log("AcceptFriendRequest", {{"viaQR", isViaQR}, {"source", source}});
        break;
    case RelationshipAction::Remove:
        Analytics::Log("RelationshipChangeAction_Remove", {{"source", source}});
        count(-1, FriendsCount, FriendsCount);
        break;
    case RelationshipAction::Follow:
        Analytics::Log("RelationshipChangeAction_Follow", {{"source", source}, {"followed_user", targetId}});
        count(1, FollowingCount, FollowersCount);
        break;
    case RelationshipAction::Unfollow:
        Analytics::Log("RelationshipChangeAction_Unfollow", {{"source", source}});
        count(-1, FollowingCount, FollowersCount);
        break;
    default:
        break;
    }
}

// A record's flags are about the owner of its list, so two lists never share one.
UserObjectPtr RecordFor(int64_t ownerId, UserObjectPtr const& user)
{
    for (auto const& [id, community] : s_state->Communities) {
        if (id != ownerId && community && std::ranges::find(*community, user) != community->end())
            return std::make_shared<UserObject>(*user);
    }
    return user;
}

UserObjectPtr FindInSessionCommunity(int64_t userId)
{
    auto const community = SessionUserCommunity();
    return community ? UIdExtensions::FindById(*community, userId) : nullptr;
}

bool Ask(bool (CommunityList::*question)(int64_t) const, int64_t userId)
{
    auto const community = SessionUserCommunity();
    return community && ((*community).*question)(userId);
}

bool IsFriendable(int64_t userId, UserType type, bool isTemporary)
{
    if (userId < 1 || userId == SignedInUserId() || type != UserType::Ordinary || isTemporary)
        return false;
    auto const entry = FindInSessionCommunity(userId);
    return !entry || (!entry->HasFriendRequest && !entry->IsFriend);
}

bool IsFollowable(int64_t userId, UserType type)
{
    if (userId == SignedInUserId() || type == UserType::Ordinary)
        return false;
    auto const entry = FindInSessionCommunity(userId);
    return !entry || (!entry->IsFollowed && !entry->IsFriend && !entry->HasRequestedMyFriendship);
}

}

void ResetAll()
{
    Log::Info("CommunityAPI::ResetAll");
    Clear();
    OnUserCommunityChanged() = Event<int64_t, CommunityListPtr const&>();
}

void Clear() { s_state.Reset(); }

Event<int64_t, CommunityListPtr const&>& OnUserCommunityChanged()
{
    static Event<int64_t, CommunityListPtr const&> event;
    return event;
}

void TriggerCommunityChanged(int64_t userId) { OnUserCommunityChanged()(userId, UserCommunityByIDNoFetch(userId)); }

Task<Result<CommunityListPtr>> UserCommunityByID(int64_t userId, bool forceRefresh)
{
    if (SignedInUserId() == 0)
        co_return Error::InvalidSession();
    if (userId == 0)
        co_return Error::InvalidParameters();
    auto const state = s_state.Hold();
    bool const isOwn = userId == SignedInUserId();
    if (auto const cached = UserCommunityByIDNoFetch(userId);
        cached && !forceRefresh && !(isOwn && state->IsOwnOutdated))
        co_return cached;
    auto answer = co_await state->Guard.Fetch(
        [=] { return APIRequest::Get(UserPath(userId, "/community"), 2).Do<std::vector<UserObjectPtr>>(); });
    if (answer.HasError()) {
        RestoreIfOwn(userId);
        co_return Result<CommunityListPtr>(answer.Error(), answer.StatusCode());
    }
    std::erase(answer.Value(), nullptr);
    auto const community = std::make_shared<CommunityList>(answer.Value().begin(), answer.Value().end());
    if (state.IsCurrent()) {
        state->Communities[userId] = community;
        state->IsOwnOutdated &= !isOwn;
        if (isOwn)
            state->CommonFriends.clear();
        TaskUtils::Forget(StoreIfOwn(userId, community));
        OnUserCommunityChanged()(userId, community);
    }
    co_return Result<CommunityListPtr>(community, answer.StatusCode());
}

CommunityListPtr UserCommunityByIDNoFetch(int64_t userId)
{
    auto const found = s_state->Communities.find(userId);
    return found == s_state->Communities.end() ? nullptr : found->second;
}

CommunityListPtr SessionUserCommunity() { return UserCommunityByIDNoFetch(SignedInUserId()); }

void OverrideUserCommunity(int64_t userId, CommunityListPtr community)
{
    s_state->Communities[userId] = std::move(community);
}

Task<Result<std::vector<User>>> GetCommonFriends(int64_t userId, bool forceRefresh)
{
    if (SignedInUserId() == 0)
        co_return Error::InvalidSession();
    if (userId == 0)
        co_return Error::InvalidParameters();
    auto const state = s_state.Hold();
    if (auto const cached = UserCommonFriendsByIDNoFetch(userId); cached && !forceRefresh)
        co_return *cached;
    auto const path = "user/me/common-friends/" + std::to_string(userId);
    auto const friends = co_await APIRequest::Get(path, 3).Do<std::vector<User>>();
    if (!friends.HasError())
        state->CommonFriends[userId] = friends.Value();
    co_return friends;
}

std::vector<User> const* UserCommonFriendsByIDNoFetch(int64_t userId)
{
    auto const found = s_state->CommonFriends.find(userId);
    return found == s_state->CommonFriends.end() ? nullptr : &found->second;
}

Task<Result<std::vector<BlockedUser>>> BlocksByID(int64_t userId)
{
    if (SignedInUserId() == 0)
        co_return Error::InvalidSession();
    if (userId < 1)
        co_return Error::InvalidParameters();
    auto const state = s_state.Hold();
    auto const blocks = co_await state->Guard.Fetch(
        [=] { return APIRequest::Get(UserPath(userId, "/community/blocks"), 2).Do<std::vector<BlockedUser>>(); });
    if (!blocks.HasError())
        state->BlockedUsers = blocks.Value();
    co_return blocks;
}

std::vector<BlockedUser> const& GetBlockedUsersCached() { return s_state->BlockedUsers; }

Task<Result<CommunityListPtr>> OngoingRequests(
    int64_t userId, RequestDirection direction, RequestStatus status, DateTime timestamp)
{
    if (SignedInUserId() == 0)
        co_return Error::InvalidSession();
    if (userId == 0)
        co_return Error::InvalidParameters();
    auto const users = co_await APIRequest::Get(UserPath(userId, "/community/requests"), 2)
                           .SetQuery("direction", direction)
                           .SetQuery("status", status)
                           .SetQuery("after", int64_t(timestamp.UnixSeconds()))
                           .Do<std::vector<UserObjectPtr>>();
    co_return users.Convert([](std::vector<UserObjectPtr> const& users) {
        return std::make_shared<CommunityList>(users.begin(), users.end());
    });
}

Task<Result<Relationship>> ChangeRelationship(
    RelationshipAction action, int64_t userId, int64_t targetUserId, bool viaQr, bool silent, std::string source)
{
    auto const users = Services::Get<UserAPI>();
    auto target = users ? users->GetByIDNoFetch(targetUserId) : nullptr;
    auto const state = s_state.Hold();
    if (users && !target)
        target = (co_await users->GetByID(targetUserId)).Value();
    if (!state.IsCurrent())
        co_return SessionErrors::Ended();
    co_return co_await ChangeRelationship(action, userId, target, viaQr, silent, source);
}

Task<Result<Relationship>> ChangeRelationship(
    RelationshipAction action, int64_t userId, UserObjectPtr targetUser, bool viaQR, bool silent, std::string source)
{
    if (SignedInUserId() == 0)
        co_return Error::InvalidSession();
    if (!targetUser || targetUser->UserId == 0 || targetUser->UserId == userId)
        co_return Error::InvalidParameters();
    auto const state = s_state.Hold();
    auto const path =
        UserPath(userId, "/relationship/" + std::to_string(targetUser->UserId) + "/" + Text::ToLower(EnumText(action)));
    auto const relationship = co_await APIRequest::Post(path, 2).Do<Relationship>();
    if (!relationship.HasError() && state.IsCurrent()) {
        state->Guard.OnChanged();
        state->CommonFriends.clear();
        UpdateBlocks(state->BlockedUsers, action, {.UserId = userId, .TargetUserId = targetUser->UserId});
        if (action == RelationshipAction::Block || action == RelationshipAction::Unblock)
            targetUser->Status = action == RelationshipAction::Block ? UserStatus::Blocked : "";
        Happenings::Report(Happening::Relationship);
    }
    auto const community = state.IsCurrent() ? UserCommunityByIDNoFetch(userId) : nullptr;
    if (relationship.HasError() || !community)
        co_return relationship;

    ReportChange(action, userId, targetUser->UserId, viaQR, source);
    community->Update(RecordFor(userId, targetUser), relationship.Value());
    TaskUtils::Forget(StoreIfOwn(userId, community));
    Hub::Publish(RelationshipChangedMessage{action});
    if (!silent)
        OnUserCommunityChanged()(userId, community);
    co_return relationship;
}

bool IsFriend(int64_t userId) { return Ask(&CommunityList::IsFriend, userId); }
bool IsFollower(int64_t userId) { return Ask(&CommunityList::IsFollower, userId); }
bool IsFollowed(int64_t userId) { return Ask(&CommunityList::IsFollowed, userId); }
bool IsFavorite(int64_t userId) { return Ask(&CommunityList::IsFavorite, userId); }
bool HasFriendRequest(int64_t userId) { return Ask(&CommunityList::HasFriendRequest, userId); }
bool HasRequestedFriendship(int64_t userId) { return Ask(&CommunityList::HasRequestedFriendship, userId); }

bool IsFriendable(UserObject const* user)
{
    return user && IsFriendable(user->UserId, user->GetUserType(), user->IsTemporary);
}
bool IsFriendable(User const& user) { return IsFriendable(user.Id, user.GetUserType(), user.IsTemporary); }

bool IsFollowable(UserObject const* user) { return user && IsFollowable(user->UserId, user->GetUserType()); }
bool IsFollowable(User const& user) { return IsFollowable(user.Id, user.GetUserType()); }

}
