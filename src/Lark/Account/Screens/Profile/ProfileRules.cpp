#include "Lark/Account/Screens/Profile/ProfileRules.h"

#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"

namespace Lark::Account::ProfileRules {

bool IsPublic(Api::UserObject const& user, Api::UserExtraProperties const& extras)
{
    namespace CommunityAPI = Social::CommunityAPI;
    if (!Shell::SignedInUser() || user.IsBlocked())
        return false;
    if (user.GetUserType() != Api::UserType::Ordinary || user.UserId == Shell::SignedInUserId())
        return true;
    bool const hasJustAccepted = CommunityAPI::HasFriendRequest(user.UserId) && extras.IsFriend;
    return !user.IsDeleted() && (CommunityAPI::IsFriend(user.UserId) || hasJustAccepted);
}

std::string InfoLine(Api::UserObject const& user)
{
    auto line = "HCP " + Handicaps::Handicap::HcpToUserString(user.Hcp, "N1");
    auto const add = [&](char const* separator, std::string const& part) {
        if (!part.empty())
            line += separator + Texts::Outside(part);
    };
    add(" | ", Api::UserObjectExtensions::GetHomeClubName(user));
    add(" | ", Texts::Globalization::ToLocalizedCountry(user.CountryCode, user.Country));
    add(", ", user.State);
    return line;
}

std::string CoverUrl(Api::UserObject const* user) { return user && user->HasCoverImg ? user->CoverImgUrl : ""; }

}
