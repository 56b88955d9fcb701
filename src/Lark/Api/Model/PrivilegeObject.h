/*
 * Describes a granted privilege and lists the names by which the code recognises one. A user's
 * privileges are compared with these constants as text.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Record.h"

namespace Lark::Api {

// A right or role that the server grants to a user, temporarily or permanently.
struct PrivilegeObject {
    // Must match a PrivilegeName constant exactly, upper case included.
    std::string Name;
    // UserObject's checks go by the name alone and don't look at this period.
    std::optional<DateTime> ValidFrom;
    std::optional<DateTime> ValidTo;
    std::string Notes;
    std::string Status;
    std::string Store;
    std::string StoreProduct;

    static MemberTable const& Members();
};

namespace PrivilegeName {

inline constexpr std::string_view None = "NONE";
inline constexpr std::string_view Admin = "ADMINISTRATOR";
inline constexpr std::string_view PublicCountryFeedpost = "PUBLIC_COUNTRY_FEEDPOSTS";
inline constexpr std::string_view Ambassador = "AMBASSADOR";
inline constexpr std::string_view Developer = "DEVELOPER";
inline constexpr std::string_view SpecialUser = "SPECIAL_USER";
inline constexpr std::string_view SpecialBusinessUser = "SPECIAL_BUSINESS_USER";
inline constexpr std::string_view BusinessUser = "BUSINESS_USER";
inline constexpr std::string_view Banned = "BANNED";
// User::IsBanned treats this the same as Banned. Note that the text has the words in the other
// order.
inline constexpr std::string_view BannedShadow = "SHADOW_BANNED";
inline constexpr std::string_view UserTournamentSupport = "USER_TOURNAMENT_SUPPORT";

}

}
