/*
 * Builds the requests for clubs and for the mappings between club ids and provider ids. ClubById
 * and Search share one cache per user: Search fills it with what it finds, and ClubById takes an
 * entry from it only if the courses are there. The mapping calls go past the cache.
 */
#include "Lark/Courses/Services/ClubAPI.h"

#include "Core/Log.h"
#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Courses::ClubAPI {

using Api::APIRequest;
using QueryUtils::UrlEncode;

namespace {

PerUser<Storage::Cache<ClubObjectPtr>> s_clubCache;

}

void ResetAll()
{
    Log::Info("ClubAPI::ResetAll");
    s_clubCache.Reset();
}

Task<Result<ClubObjectPtr>> ClubById(std::string id)
{
    if (Text::IsBlank(id))
        co_return Error::InvalidParameters();
    // A club that came from Search has no Courses, so it fails this test and is fetched in full.
    if (auto const known = s_clubCache->GetNoFetch(id); known && known->Courses)
        co_return known;
    auto const fetch = [&id] { return APIRequest::Get("club/" + UrlEncode(id), 2).Do<ClubObjectPtr>(); };
    // Forced, because Get could otherwise hand back the very entry that was just turned down.
    auto const club = co_await s_clubCache->Get(id, fetch, /*forceRefresh=*/true);
    co_return club;
}

Task<Result<std::vector<ClubObjectPtr>>> Search(std::string name, std::string countryId, int limit)
{
    auto request = APIRequest::Get("clubs", 2);
    request.SetQuery("name", Text::Trim(name)).SetQuery("countryId", countryId).SetQuery("limit", limit);
    // Held before the wait, so that the clubs go to the cache of the user who searched.
    auto const cache = s_clubCache.Hold();
    auto clubs = co_await request.Do<std::vector<ClubObjectPtr>>();
    // The loop below dereferences each club.
    std::erase(clubs.Value(), nullptr);
    for (auto const& club : clubs.Value())
        cache->Put(club->ClubId, club);
    co_return clubs;
}

Task<Result<ProviderClubMapping>> ProviderClubIdForInternalClub(int64_t clubId, std::string provider)
{
    auto const path = "club/" + std::to_string(clubId) + "/mapping/" + UrlEncode(provider);
    return APIRequest::Get(path, 2).Do<ProviderClubMapping>();
}

Task<Result<ProviderClubMapping>> InternalClubForProviderClub(std::string providerClub, std::string provider)
{
    auto const path = "provider/" + UrlEncode(provider) + "/club/" + UrlEncode(providerClub) + "/mapping";
    return APIRequest::Get(path, 2).Do<ProviderClubMapping>();
}

}
