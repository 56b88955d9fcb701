#pragma once

#include "Core/Task.h"
#include "Lark/Shell/AssetAPI.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Media {

// The pictures of the signed-in user.
class UserPhotoSelector {
public:
    // Makes it the user's avatar or cover. False when that fails, which the user is told.
    static Task<bool> UploadAsset(Shell::AssetType type, Stage::TexturePtr texture);
};

}
