#pragma once

#include <cstdint>
#include <string>

#include "Core/Record.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Media/Model/MediaFile.h"

namespace Lark::Api {

enum class AssetType { None = 0, Avatar = 1, Cover = 2 };

EnumNames const& NamesOf(AssetType);

// The two pictures that the server keeps of each user. The files themselves are sent by the media service.
namespace AssetAPI {

// Cached for two minutes, even after a change, unless a refresh is forced.
Task<Result<Media::MediaFile>> GetAsset(int64_t userId, AssetType type, bool forceRefresh = false);
// Makes an uploaded file the user's picture.
Task<Result<Media::MediaFile>> PutAsset(int64_t userId, AssetType type, std::string assetPath);
Task<Result<Media::MediaFile>> ConfirmAssetUpload(int64_t userId, AssetType type);
// Confirms an upload of any kind, and waits until the server has processed the file.
Task<Result<Media::MediaFile>> ConfirmUpload(std::string endpoint);
Task<ErrorPtr> Delete(int64_t userId, AssetType type);

void ResetAll();

}

}
