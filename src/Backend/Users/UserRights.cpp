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
    switch (approach) {
    case Approach::Befriend:
        return !isGuest && Text(user, "Status") != "inactive";
    case Approach::AddToGame:
        return isGuest || Text(user, "AddToGameAudiencePolicy") != "friends"
            || Flag(ShowRelation(request.Db, request.UserId, userId), "IsFriend");
    case Approach::Follow:
    case Approach::Message:
    case Approach::Notify:
        return !isGuest;
    }
    return false;
}

bool HasPrivilege(JsonObject const& user, std::string_view name)
{
    return std::ranges::any_of(
        List(user, "Privileges"), [&](Json const& privilege) { return Text(privilege, "name") == name; });
}

int64_t GolferWithOpenProfile(Request const& request)
{
    int64_t const userId = request.Golfer("user");
    if (HasBlocked(request.Db, userId, request.UserId))
        throw Refusal::Forbidden("Only friends see this golfer's rounds"); // The block isn't told.
    if (userId == request.UserId || Flag(ShowRelation(request.Db, request.UserId, userId), "IsFriend"))
        return userId;
    JsonObject const user = ReadUser(request.Db, userId);
    for (char const* name : {"SPECIAL_USER", "BUSINESS_USER", "SPECIAL_BUSINESS_USER"}) {
        if (HasPrivilege(user, name))
            return userId;
    }
    throw Refusal::Forbidden("Only friends see this golfer's rounds");
}

}
