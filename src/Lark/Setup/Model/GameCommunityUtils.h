#pragma once

#include <vector>

#include "Lark/Api/Model/UserObject.h"

// Who is offered as a player of a game.
namespace Lark::Setup::GameCommunityUtils {

bool IsValidPrivileges(Api::UserObject const* user); // Businesses don't play. True for null.

// Without deleted accounts and businesses. Search results keep their order. Of the user's community it takes the
// friends: favourites first, then by name. The list may be null.
std::vector<Api::UserObjectPtr> BuildPlayerListFromCommunity(
    std::vector<Api::UserObjectPtr> const* list, bool isSearch);

}
