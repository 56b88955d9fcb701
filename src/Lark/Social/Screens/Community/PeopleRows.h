#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

#include "Core/Handle.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Lists/RowList.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Lark/Social/Screens/FriendRequestElements.h"
#include "Lark/Social/Screens/UserElement.h"
#include "Stage/Node.h"

namespace Lark::Social {

// What the lists of people share.
namespace PeopleRows {

void AddRequests(Controls::RowList& rows, Handle<FriendRequestListElement> const& rowTemplate,
    std::vector<Api::UserObjectPtr> const& users);

// The members of a community, which may be null, that have the flag and whose name contains the text.
std::vector<Api::UserObjectPtr> Select(
    CommunityListPtr const& community, bool Api::UserObject::* flag, std::string_view search = {});

enum class Section { Friends, Follows };
// Fills a row of somebody's community. One's own has menus; another's offers to befriend or to follow.
void FillMember(UserElement& row, Api::UserObjectPtr const& user, int64_t ownerId, Section section);

template<typename Person>
std::vector<Person> First(std::vector<Person> users, std::size_t count)
{
    users.resize(std::min(users.size(), count));
    return users;
}

}

}
