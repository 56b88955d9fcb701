#pragma once

#include "Core/Task.h"
#include "Lark/Api/AssetAPI.h"
#include "Stage/Component.h"
#include "Stage/ControlEvent.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Media {

using Api::AssetType;

// The menus for changing the signed-in user's avatar and cover picture.
class UserPhotoSelector final : public Stage::Component {
public:
    Stage::ControlEvent<AssetType> OnOpenAsset; // The user wants to view the current picture.
    // The server has accepted the picture; null means that it was removed.
    Stage::ControlEvent<Stage::TexturePtr, AssetType> OnImageUpdated;

    void OnClick_OpenSelector(bool isAvatar);

    // Makes it the user's avatar or cover. False when that fails, which the user is told.
    static Task<bool> UploadAsset(AssetType type, Stage::TexturePtr texture);

    static MemberTable const& Members();

private:
    Task<> OpenFromGallery(AssetType type);
    Task<> OpenCamera(AssetType type);
    Task<> Upload(AssetType type, Stage::TexturePtr cropped); // Null if the user cancelled.
    Task<> Delete(AssetType type);
};

}
