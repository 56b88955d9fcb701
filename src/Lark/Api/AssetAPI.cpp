/*
 * Reads, replaces, confirms and deletes a user's pictures through version 3 of the core API.
 * GetPath gives the calls for a user's asset their address, and an empty path is answered with
 * InvalidParameters before anything is sent. Reads go through a cache that keeps a file for two
 * minutes.
 */
#include "Lark/Api/AssetAPI.h"

#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Storage/Cache.h"

namespace Lark::Api {

using Media::MediaFile;

// The argument only selects the overload. The names end up in the request's path, so changing one
// changes the address.
EnumNames const& NamesOf(AssetType)
{
    static EnumNames const names{{"None", AssetType::None}, {"Avatar", AssetType::Avatar}, {"Cover", AssetType::Cover}};
    return names;
}

namespace AssetAPI {

namespace {

constexpr int Version = 3;

struct State {
    // The path is the key, so each user and type has an entry of its own.
    Storage::Cache<MediaFile> Assets{{.ExpirationTime = TimeSpan::FromMinutes(2)}};
};

PerUser<State> s_state;

// Empty for a user or a type that there isn't.
std::string GetPath(int64_t userId, AssetType type)
{
    // User 7 and Avatar give "user/7/asset/Avatar".
    return userId == 0 || type == AssetType::None ? "" : "user/" + std::to_string(userId) + "/asset/" + EnumText(type);
}

Task<Result<MediaFile>> Refuse() { return Task<Result<MediaFile>>::FromValue(Error::InvalidParameters()); }

}

Task<Result<MediaFile>> GetAsset(int64_t userId, AssetType type, bool forceRefresh)
{
    auto const path = GetPath(userId, type);
    if (path.empty())
        return Refuse();
    return s_state->Assets.Get(path, [&path] { return APIRequest::Get(path, Version).Do<MediaFile>(); }, forceRefresh);
}

Task<Result<MediaFile>> PutAsset(int64_t userId, AssetType type, std::string assetPath)
{
    auto const path = GetPath(userId, type);
    if (path.empty() || Text::IsBlank(assetPath))
        return Refuse();
    // The file itself isn't sent here, only the path where it is found.
    return APIRequest::Put(path, Version).SetQuery("path", assetPath).Do<MediaFile>();
}

Task<Result<MediaFile>> ConfirmAssetUpload(int64_t userId, AssetType type)
{
    auto const path = GetPath(userId, type);
    return path.empty() ? Refuse() : ConfirmUpload(path + "/confirmupload");
}

// Takes a complete endpoint, so uploads other than a user's assets can be confirmed as well.
Task<Result<MediaFile>> ConfirmUpload(std::string endpoint)
{
    if (Text::IsBlank(endpoint))
        return Refuse();
    return APIRequest::Post(endpoint, Version)
        .SetField("waitForCompletion", true)
        .SetTimeout(TimeSpan::FromSeconds(60))
        .SetConnectTimeout(TimeSpan::FromSeconds(15))
        .SetMaxRetries(2)
        .Do<MediaFile>();
}

Task<ErrorPtr> Delete(int64_t userId, AssetType type)
{
    auto const path = GetPath(userId, type);
    // The result here is a bare error, so Refuse, which yields a MediaFile result, doesn't fit.
    return path.empty() ? Task<ErrorPtr>::FromValue(Error::InvalidParameters())
                        : APIRequest::Delete(path, Version).DoError();
}

void ResetAll()
{
    Log::Info("AssetAPI::ResetAll");
    // Drops the cached files, so the next read asks the server again.
    s_state.Reset();
}

}

}
