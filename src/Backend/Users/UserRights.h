#pragma once

#include "Backend/Api.h"

// What one golfer may do to another. What the caller may see of one is decided by ShowUser.
namespace Lark::Backend {

enum class Approach {
    Befriend,
    Follow,
    AddToGame,
    Message, // Also adding to a conversation, and answering what the golfer has posted.
    Notify,
};

// Whether the golfer accepts this from the caller. Refuses golfers who don't exist.
bool MayApproach(Request const& request, int64_t userId, Approach approach);

// Whether the caller sees all that the golfer's profile has: rounds, posts, friends and achievements. That is for the golfer
// and their friends, unless the golfer is a star or a business. In SQL, it is the view OpenProfiles.
bool HasOpenProfile(Request const& request, int64_t userId);

// The golfer of the path's {user}. Refuses callers to whom the profile isn't open.
int64_t GolferWithOpenProfile(Request const& request);

// What the company has granted to a golfer, by the names that the application knows.
inline constexpr std::string_view TournamentSupport = "USER_TOURNAMENT_SUPPORT";
bool HasPrivilege(JsonObject const& user, std::string_view name);

}
