/*
 * Answers a search for golfers by words of their names. The text is split by NameWords, as the
 * names were in WriteUser, and the SQL keeps golfers who have every word, by looking for entries
 * in GolferNames that begin with it. MayApproach then drops those who accept no friendship from
 * the caller, and ShowUser shows the rest.
 */
#include <algorithm>

#include "Backend/Users/UserRights.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr size_t MostFound = 50;
constexpr size_t MostWords = 10;

// Golfers whose name has every word of the text, also inside its own words.
Answer SearchUsers(Request& request)
{
    if (IsBlank(request.QueryText("q")))
        throw Refusal::BadInput("Nothing to search for");
    auto const found = NameWords(request.QueryText("q"));
    std::vector<std::string> words(found.begin(), found.end());
    std::ranges::stable_sort(words, std::greater(), &std::string::size); // The longest finds fewest.
    words.resize(std::min(words.size(), MostWords));
    JsonArray users;
    // Text of signs alone, as "--", isn't blank but has no words, and words.front() below needs
    // one.
    if (words.empty())
        return users;
    std::string const friends = request.QueryText("friends");
    for (Row const& row : request.Db.Select(
             "SELECT Id, json_extract(Record, '$.fullName') AS Name FROM Users WHERE Id <> caller() "
             "AND Id IN (SELECT UserId FROM GolferNames WHERE Word >= ?1 AND Word < ?1 || char(0x10ffff)) "
             "AND NOT EXISTS (SELECT 1 FROM json_each(?2) WHERE NOT EXISTS (SELECT 1 FROM GolferNames "
             "WHERE UserId = Users.Id AND Word >= value AND Word < value || char(0x10ffff))) "
             "AND (?3 = '' OR (?3 = 'only') = EXISTS "
             "(SELECT 1 FROM Relations WHERE UserId = caller() AND TargetId = Users.Id AND IsFriend)) ORDER BY Name",
             words.front(), boost::json::serialize(boost::json::value_from(words)), friends)) {
        // The limit stands in this loop because one in the SQL would count the golfers who are
        // refused here too.
        if (!MayApproach(request, row.Int("Id"), Approach::Befriend))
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
