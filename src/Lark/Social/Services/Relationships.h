#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Social/Model/CommunityList.h"

namespace Lark::Social {

namespace Relationships {

enum class Announcement {
    ToLists,
    None, // For a row that must stay where it is (CommunityAPI::OnUserCommunityChanged).
};

// Changes how the signed-in user relates to the golfer. It shows and logs its error, whatever has become of the caller.
// The source names the screen for analytics.
Task<Result<Relationship>> Change(RelationshipAction action, Api::UserObjectPtr user, std::string source,
    Announcement announcement = Announcement::ToLists);
Task<Result<Relationship>> Change(RelationshipAction action, int64_t userId, std::string source);

// Those who have asked the signed-in user for friendship, as far as is known without the server.
std::vector<Api::UserObjectPtr> Requesters();

// The second line of a golfer's row. The club comes last, as a narrow row may cut it.
std::string HandicapAndClub(double handicap, std::string const& club);
std::string HandicapAndClub(Api::UserObject const& user);

}

}
