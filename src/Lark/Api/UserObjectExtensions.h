#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "Lark/Api/AssetAPI.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Media/Model/MediaFile.h"

namespace Lark::Api::UserObjectExtensions {

// Empty without a home club.
std::string GetHomeClubName(UserObject const& user);
// Whether this is the signed-in user.
bool IsSessionUser(UserObject const* user);

// Puts a new picture into the record, without asking the server.
bool TryInjectAsset(UserObject& user, AssetType type, Media::MediaFile const& asset);
// Adds the privileges that the user doesn't have yet, by name. False for an empty list.
bool TryInjectPrivileges(UserObject& user, std::vector<PrivilegeObject> const& privileges);
bool TryInjectPrivileges(UserObject& user, std::vector<std::string> const& names);
void InjectPrivilege(UserObject& user, PrivilegeObject const& privilege);

// Favourites first, then those who aren't friends yet, then friends, each by name. With a query the names that
// resemble it most come first. Users without a name are left out.
std::vector<UserObjectPtr> Search(std::vector<UserObjectPtr> const& users, std::string_view query);

}
