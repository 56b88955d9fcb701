/*
 * Searches golfers on the server and keeps each answer under its trimmed text and type. SearchUser
 * rejects an invalid session or empty text before it touches the cache, which calls Fetch when it
 * needs a new answer. SearchUserNoFetch builds the same key, so it finds what SearchUser has
 * stored.
 */
#include "Lark/Social/Services/SearchAPI.h"

#include "Core/MemberTable.h"
#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"

namespace Lark::Social {

namespace {

using Users = std::vector<Api::UserObjectPtr>;

// The text is encoded, so that none can look like the key of another type.
std::string CacheKey(std::string const& text, UserSearchType type)
{
    // For example, "a/1" among friends only becomes "a%2F1/1".
    return QueryUtils::UrlEncode(text) + "/" + std::to_string(int(type));
}

Task<Result<Users>> Request(std::string const& text, char const* friends)
{
    return Api::APIRequest::Get("users", 3).SetQuery("q", text).SetQuery("friends", friends).Do<Users>();
}

Task<Result<CommunityListPtr>> Fetch(std::string text, UserSearchType type)
{
    // Friends are asked for with "only" and the others with "exclude". Searching all needs both
    // requests, and their order here puts friends first.
    std::vector<Task<Result<Users>>> requests;
    if (type != UserSearchType::NonFriends)
        requests.push_back(Request(text, "only"));
    if (type != UserSearchType::FriendsOnly)
        requests.push_back(Request(text, "exclude"));
    auto const found = std::make_shared<CommunityList>();
    for (auto const& request : requests) {
        auto const users = co_await request;
        // One failed request fails the whole search, so a list that lacks one half is not taken
        // for a full one.
        if (users.HasError())
            co_return users.Error();
        found->insert(found->end(), users.Value().begin(), users.Value().end());
    }
    std::erase(*found, nullptr);
    co_return found;
}

}

Task<Result<CommunityListPtr>> SearchAPI::SearchUser(std::string_view query, UserSearchType type)
{
    using Search = Task<Result<CommunityListPtr>>;
    if (!_session.Data().IsValid())
        return Search::FromValue(Error::InvalidSession());
    std::string const text(Text::Trim(query));
    if (text.empty())
        return Search::FromValue(Error::InvalidParameters());
    auto const key = CacheKey(text, type);
    auto& searches = _state->Searches;
    // The function refers to locals and is meant to run within Get; Fetch then has its own copy of
    // the text.
    return searches.Get(key, [&] { return Fetch(text, type); });
}

CommunityListPtr SearchAPI::SearchUserNoFetch(std::string_view query, bool failExpired, UserSearchType type)
{
    return _state->Searches.GetNoFetch(CacheKey(std::string(Text::Trim(query)), type), failExpired);
}

}
