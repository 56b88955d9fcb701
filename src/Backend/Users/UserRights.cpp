#include "Backend/Users/UserRights.h"

#include <algorithm>

#include "Backend/Users/Community.h"
#include "Backend/Users/Users.h"

namespace Lark::Backend {

bool MayApproach(Request const& request, int64_t userId, Approach approach)
{
    JsonObject const user = ReadUser(request.Db, userId);
    if (userId == request.UserId)
        return true;
    if (HasBlocked(request.Db, userId, request.UserId))
        return false;
    bool const isGuest = Flag(user, "IsTemporary");
    bool const hasAccount = !isGuest && Text(user, "Status") != "inactive";
    switch (approach) {
    case Approach::Befriend:
        return hasAccount;
    case Approach::AddToGame:
        return isGuest || Text(user, "AddToGameAudiencePolicy") != "friends"
            || Flag(ShowRelation(request.Db, request.UserId, userId), "IsFriend");
    case Approach::Follow:
        return HasOpenProfile(request, userId);
    case Approach::Message:
    case Approach::Notify:
        return hasAccount;
    }
    return false;
}

bool HasPrivilege(JsonObject const& user, std::string_view name)
{
    return std::ranges::any_of(
        List(user, "Privileges"), [&](Json const& privilege) { return Text(privilege, "name") == name; });
}

bool HasOpenProfile(Request const& request, int64_t userId)
{
    return request.Db.Exists("SELECT 1 FROM OpenProfiles WHERE UserId = ?", userId);
}

int64_t GolferWithOpenProfile(Request const& request)
{
    int64_t const userId = request.Golfer("user");
    ReadUser(request.Db, userId); // Refuses golfers who don't exist.
    if (!HasOpenProfile(request, userId))
        throw Refusal::Forbidden("Only friends see this on a golfer's profile"); // A block isn't told.
    return userId;
}

}
