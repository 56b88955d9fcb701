#include "Lark/Account/Screens/Profile/RelationshipChange.h"

#include <tuple>

#include "Lark/Social/Services/Relationships.h"

namespace Lark::Account {

using Social::RelationshipAction;

namespace {

auto MarksOf(auto& user)
{
    return std::tie(user.HasFriendRequest, user.HasRequestedMyFriendship, user.IsFriend, user.IsFollowed,
        user.IsFavorite, user.Status);
}

void Mark(Api::UserObject& target, RelationshipAction action)
{
    using enum RelationshipAction;
    if (action == Request || action == Cancel) {
        target.HasFriendRequest = action == Request;
    } else if (action == Follow || action == Unfollow) {
        target.IsFollowed = action == Follow;
    } else if (action == Favorite || action == Unfavorite) {
        target.IsFavorite = action == Favorite;
    } else if (action == Block || action == Unblock) {
        target.Status = action == Block ? Api::UserStatus::Blocked : "";
    } else if (action == Accept) {
        target.IsFriend = true;
        target.HasRequestedMyFriendship = false;
    }
}

}

Task<ErrorPtr> ChangeRelationship(RelationshipAction action, Api::UserObjectPtr target, std::string source)
{
    auto const before = *target;
    Mark(*target, action);
    auto const changed = co_await Social::Relationships::Change(action, target, source);
    if (changed.HasError())
        MarksOf(*target) = MarksOf(before);
    co_return changed.Error();
}

}
