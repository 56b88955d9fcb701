/*
 * Uploads a texture as a picture of the signed-in user and then brings the local user record up to
 * date. The uploader gets one callback that requests the asset and one that confirms the upload.
 */
#include "Lark/Media/UserPhotoSelector.h"

#include "Core/TaskUtils.h"
#include "Lark/Api/Session.h"
#include "Lark/Media/MediaUploader.h"
#include "Lark/Shell/AppConfig.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/PopupManager.h"

namespace Lark::Media {

namespace AssetAPI = Shell::AssetAPI;

Task<bool> UserPhotoSelector::UploadAsset(Shell::AssetType type, Stage::TexturePtr texture)
{
    auto const userId = Services::Get<Api::ISession>()->Data().UserId;
    // The callbacks capture the user id and the type by value, so they don't depend on this
    // frame's variables.
    auto const created = MediaUploader::Create(
        std::to_string(userId), {MediaType::Image, "", texture}, [=] { return AssetAPI::GetAsset(userId, type, true); },
        [=] { return AssetAPI::ConfirmAssetUpload(userId, type); },
        Services::Get<Shell::AppConfig>()->CachingSettings.GetTempFile());
    if (created.HasError()) {
        // The golfer sees a general parameter error here, not the one that Create returned.
        Shell::PopupManager::Error(Error::InvalidParameters());
        co_return false;
    }
    auto const uploader = created.Value();
    auto const error = co_await uploader->Upload();
    if (error) {
        Shell::PopupManager::Error(error);
        co_return false;
    }
    auto const user = Services::Get<Shell::CurrentUser>();
    // The refresh isn't awaited: the upload has succeeded, whatever becomes of it.
    if (user && !user->TryInjectAsset(type, *uploader->File()))
        TaskUtils::Forget(user->Refresh()); // The record is still on its way, and may be older than the picture.
    co_return true;
}

}
