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

// The golfer of the path's {user}, for a call that tells of their rounds. Refuses all but the golfer and their friends,
// unless the golfer is a star or a business.
int64_t GolferWithOpenProfile(Request const& request);

// What the company has granted to a golfer, by the names that the application knows.
inline constexpr std::string_view TournamentSupport = "USER_TOURNAMENT_SUPPORT";
bool HasPrivilege(JsonObject const& user, std::string_view name);

}
