#pragma once

#include "Core/Task.h"
#include "Lark/Shell/AssetAPI.h"
#include "Stage/Component.h"
#include "Stage/ControlEvent.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Media {

using Shell::AssetType;

// The menus with which the signed-in user changes the own avatar and cover.
class UserPhotoSelector final : public Stage::Component {
public:
    Stage::ControlEvent<AssetType> OnOpenAsset;                        // The present picture is to be seen.
    Stage::ControlEvent<Stage::TexturePtr, AssetType> OnImageUpdated; // The server has taken it; none was removed.

    void OnClick_OpenSelector(bool isAvatar);

    // Makes it the user's avatar or cover. False when that fails, which the user is told.
    static Task<bool> UploadAsset(AssetType type, Stage::TexturePtr texture);

    static MemberTable const& Members();

private:
    Task<> OpenFromGallery(AssetType type);
    Task<> OpenCamera(AssetType type);
    Task<> Upload(AssetType type, Stage::TexturePtr cropped); // None when the user has given up.
    Task<> Delete(AssetType type);
};

}
