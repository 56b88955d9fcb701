/*
 * Fetches a federation's records through the server and keeps the answers for a short time. The
 * public methods choose a resource and a result type; Get checks the arguments and the session,
 * then asks the cache for that type, which fetches when it has no usable answer. Invalid requests
 * fail before the cache is reached.
 */
#include "Lark/Handicaps/Services/WHSProviderAPI.h"

#include <tuple>

#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Handicaps {

namespace {

template<typename T>
struct ShortCache : Storage::Cache<T> {
    ShortCache()
        : Storage::Cache<T>(
              {.ExpirationTime = TimeSpan::FromMinutes(2), .ReturnsExpired = false, .OutdatedBy = {Happening::Round}})
    {
    }
};

// Empty for a blank id.
std::string Resource(std::string const& kind, std::string const& id, std::string const& detail = {})
{
    // The empty result makes Get answer InvalidParameters, so callers needn't check the id.
    // Resource("user", "12", "/hcp") gives "user/12/hcp".
    return Text::IsBlank(id) ? "" : kind + "/" + QueryUtils::UrlEncode(id) + detail;
}

}

// Get picks a cache by its result type, so each type must be here exactly once. A new type of
// answer needs an entry, or Get won't compile.
struct WHSProviderAPI::Caches {
    std::tuple<ShortCache<std::optional<WHSMembershipData>>, ShortCache<WHSHandicapData>,
        ShortCache<std::vector<WHSRound>>, ShortCache<WHSRound>, ShortCache<std::vector<WHSClub>>>
        ByType;
};

template<typename T>
Task<Result<T>> WHSProviderAPI::Get(WHSProvider type, std::string const& resource, int apiVersion)
{
    if (type == WHSProvider::Lark || resource.empty())
        return Task<Result<T>>::FromValue(Error::InvalidParameters());
    if (!_session.Data().IsValid())
        return Task<Result<T>>::FromValue(Error::InvalidSession());
    auto const provider = WHSProviderExtensions::ToServerString(type);
    auto const path = "provider/" + provider + "/" + resource;
    auto const fetch = [&] { return Api::APIRequest::Get(path, apiVersion).SetActor(provider).Do<T>(); };
    // An expired handicap would be written into the user's profile, so it isn't handed out once more.
    auto& cache = std::get<ShortCache<T>>(_caches->ByType);
    // The path is the key. It contains the provider, so federations don't mix, but not the API
    // version: a resource must keep to one version per result type.
    return cache.Get(path, fetch);
}

Task<Result<std::optional<WHSMembershipData>>> WHSProviderAPI::Membership(std::string const& userId, WHSProvider type)
{
    return Get<std::optional<WHSMembershipData>>(type, Resource("user", userId));
}

Task<Result<WHSHandicapData>> WHSProviderAPI::HandicapHistory(std::string const& userId, WHSProvider type)
{
    return Get<WHSHandicapData>(type, Resource("user", userId, "/hcp"), /*apiVersion=*/3);
}

Task<Result<std::vector<WHSRound>>> WHSProviderAPI::RoundHistory(std::string const& userId, WHSProvider type)
{
    // These get an empty success without a request, even when there is no valid session.
    if (type == WHSProvider::GSI || type == WHSProvider::DGU)
        return Task<Result<std::vector<WHSRound>>>::FromValue(std::vector<WHSRound>());
    return Get<std::vector<WHSRound>>(type, Resource("user", userId, "/scores"));
}

Task<Result<WHSRound>> WHSProviderAPI::Round(std::string const& scoreId, WHSProvider type)
{
    return Get<WHSRound>(type, Resource("userscore", scoreId));
}

Task<Result<std::vector<WHSClub>>> WHSProviderAPI::GetClubs(WHSProvider type)
{
    // The list belongs to the federation, not to a member, so no id is needed.
    return Get<std::vector<WHSClub>>(type, "clubs");
}

}
