#include "Lark/Social/Screens/Community/PeopleRows.h"

#include "Core/Folding.h"
#include "Core/Text.h"
#include "Lark/Api/Model/UserConfig.h"
#include "Lark/Shell/SignedInUser.h"

namespace Lark::Social {

using Shell::SignedInUserId;

namespace PeopleRows {

void AddRequests(Controls::RowList& rows, Handle<FriendRequestListElement> const& rowTemplate,
    std::vector<Api::UserObjectPtr> const& users)
{
    for (auto const& user : users)
        rows.Add(rowTemplate, user);
}

std::vector<Api::UserObjectPtr> Select(
    CommunityListPtr const& community, bool Api::UserObject::* flag, std::string_view search)
{
    std::vector<Api::UserObjectPtr> users;
    if (!community)
        return users;
    for (auto const& user : *community) {
        auto const& name = user->FullName();
        if ((*user).*flag && !Text::IsBlank(name) && Text::IsFoundBy(name, search))
            users.push_back(user);
    }
    return users;
}

namespace {

UserElement::SubmenuType SubmenuOf(Api::UserObject const& user, Section section)
{
    using enum UserElement::SubmenuType;
    if (section == Section::Friends)
        return Friend;
    if (user.GetUserType() == Api::UserType::SpecialBusiness)
        return None;
    return user.IsFollower ? Follower : Followee;
}

}

void FillMember(UserElement& row, Api::UserObjectPtr const& user, int64_t ownerId, Section section)
{
    row.IsFriendsList = true;
    row.SetUserData(user); // With the buttons that a stranger gets.
    bool const isOwnList = ownerId == SignedInUserId();
    if (isOwnList || user->UserId == SignedInUserId())
        row.SetFriendsAndFollowersButtons(/*showBeFriends=*/false, /*showFollow=*/false, /*followInstead=*/false);
    if (!isOwnList)
        return;
    row.ShowSubmenu(SubmenuOf(*user, section));
    if (section == Section::Follows && user->HasRequestedMyFriendship)
        row.ShowPendingActionsButton(true);
}

}

}
