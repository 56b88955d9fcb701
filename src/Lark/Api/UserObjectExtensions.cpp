#include "Lark/Api/UserObjectExtensions.h"

#include <algorithm>
#include <tuple>

#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Lark/Api/PrivilegesAPI.h"
#include "Lark/Api/Session.h"

namespace Lark::Api::UserObjectExtensions {

std::string GetHomeClubName(UserObject const& user) { return user.HomeClubId == -1 ? "" : user.HomeClub; }

bool IsSessionUser(UserObject const* user)
{
    auto const session = Services::Get<ISession>();
    return user && session && session->Data().IsValid() && user->UserId == session->Data().UserId;
}

bool TryInjectAsset(UserObject& user, AssetType type, Media::MediaFile const& asset)
{
    if (type == AssetType::Cover) {
        user.CoverImgUrl = asset.Url;
        user.HasCoverImg = true;
    } else if (type == AssetType::Avatar) {
        user.AvatarUrl = asset.Url;
        user.HasAvatar = true;
    }
    return true;
}

bool TryInjectPrivileges(UserObject& user, std::vector<PrivilegeObject> const& privileges)
{
    for (auto const& privilege : privileges)
        InjectPrivilege(user, privilege);
    return !privileges.empty();
}

bool TryInjectPrivileges(UserObject& user, std::vector<std::string> const& names)
{
    for (auto const& name : names)
        InjectPrivilege(user, {.Name = name});
    return !names.empty();
}

void InjectPrivilege(UserObject& user, PrivilegeObject const& privilege)
{
    if (!PrivilegesAPI::Has(user.Privileges, privilege.Name))
        user.Privileges.push_back(privilege);
}

std::vector<UserObjectPtr> Search(std::vector<UserObjectPtr> const& users, std::string_view query)
{
    struct Candidate {
        UserObjectPtr User;
        std::u16string Name; // In small letters.
        int Distance = 0;
    };
    std::vector<Candidate> candidates;
    for (auto const& user : users) {
        if (user && !Text::IsBlank(user->FullName()))
            candidates.push_back({user, Text::ToUtf16(Text::ToLower(user->FullName()))});
    }
    if (!Text::IsBlank(query)) {
        for (auto& candidate : candidates)
            candidate.Distance = StringExtensions::DamerauLevenshteinDistance(candidate.User->FullName(), query, 20);
    }
    std::sort(candidates.begin(), candidates.end(), [](Candidate const& left, Candidate const& right) {
        auto const rank = [](Candidate const& candidate) {
            return std::tie(candidate.Distance, candidate.Name, candidate.User->FullName(), candidate.User->UserId);
        };
        if (left.Distance != right.Distance)
            return left.Distance < right.Distance;
        if (left.User->IsFavorite != right.User->IsFavorite)
            return left.User->IsFavorite;
        if (left.User->IsFriend != right.User->IsFriend)
            return right.User->IsFriend;
        return rank(left) < rank(right);
    });
    std::vector<UserObjectPtr> found;
    for (auto const& candidate : candidates)
        found.push_back(candidate.User);
    return found;
}

}
