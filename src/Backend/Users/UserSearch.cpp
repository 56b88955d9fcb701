#include <sstream>

#include "Backend/Users/Community.h"
#include "Backend/Users/UserRights.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr size_t MostFound = 50;

// Golfers whose name has every word of the text, whatever the case and the accents.
Answer SearchUsers(Request& request)
{
    JsonArray words;
    std::istringstream text(request.QueryText("q"));
    for (std::string word; text >> word;)
        words.emplace_back(word);
    if (words.empty())
        throw Refusal::BadInput("Nothing to search for");
    std::string const friends = request.QueryText("friends");
    JsonArray users;
    for (Row const& row : request.Db.Select(
             "SELECT Id, json_extract(Record, '$.fullName') AS Name FROM Users WHERE Id <> caller() AND NOT EXISTS "
             "(SELECT 1 FROM json_each(?) WHERE instr(fold(json_extract(Record, '$.fullName')), fold(value)) = 0) "
             "ORDER BY Name",
             boost::json::serialize(words))) {
        bool const isFriend = Flag(ShowRelation(request.Db, request.UserId, row.Int("Id")), "IsFriend");
        if (friends == (isFriend ? "exclude" : "only") || !MayApproach(request, row.Int("Id"), Approach::Befriend))
            continue;
        users.push_back(ShowUser(request, row.Int("Id")));
        if (users.size() == MostFound)
            break;
    }
    return users;
}

void AddCalls(Api& api) { api.Add("GET", "3/users", Access::SignedIn, SearchUsers); }

}

extern Feature const UserSearch{"UserSearch", "", AddCalls, nullptr};

}
