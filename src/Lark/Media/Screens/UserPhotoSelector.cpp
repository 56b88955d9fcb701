#include "Lark/Media/Screens/UserPhotoSelector.h"

#include "Core/TaskUtils.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Media/Screens/MediaGallery.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Media/Services/MediaValidator.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/WhileSignedIn.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

namespace AssetAPI = Api::AssetAPI;
using Controls::ButtonListType;
using Stage::TexturePtr;

void UserPhotoSelector::OnClick_OpenSelector(bool isAvatar)
{
    auto const type = isAvatar ? AssetType::Avatar : AssetType::Cover;
    std::vector<Controls::ButtonListButtonConfig> rows;
    auto const add = [&](ButtonListType row, auto action) {
        rows.push_back(Controls::ButtonListHelper::Get(row, [action](bool) { action(); }).value());
    };
    auto const user = Shell::SignedInUser();
    bool const hasPicture = isAvatar && user && user->HasAvatar;
    if (hasPicture)
        add(ButtonListType::ViewAvatarImage, [this, type] { OnOpenAsset(type); });
    add(isAvatar ? ButtonListType::UpdateAvatarImage : ButtonListType::UpdateCoverPhoto,
        [this, type] { TaskUtils::Forget(OpenFromGallery(type)); });
    add(ButtonListType::TakePicture, [this, type] { TaskUtils::Forget(OpenCamera(type)); });
    if (hasPicture)
        add(ButtonListType::RemovePicture, [this, type] { TaskUtils::Forget(Delete(type)); });
    Controls::BottomMenuOverlay::Open("", /*showCloseButton=*/false, rows);
}

Task<> UserPhotoSelector::OpenFromGallery(AssetType type)
{
    auto const media = co_await MediaGallery::Get(MediaType::Image | MediaType::Video);
    if (media.Type == MediaType::Video)
        Shell::PopupManager::Error(Error::MediaInvalid());
    else if (media.Texture)
        co_await Upload(type, co_await MediaViewBridge::ShowCropView(media.Texture, type));
    else if (media.Type != MediaType::None)
        Shell::PopupManager::Error(MediaValidator::ExplainUnreadable(media));
}

Task<> UserPhotoSelector::OpenCamera(AssetType type)
{
    auto const side = type == AssetType::Avatar ? CameraSide::Front : CameraSide::Rear;
    co_await Upload(type, co_await MediaViewBridge::OpenAssetCaptureView(type, side));
}

Task<> UserPhotoSelector::Upload(AssetType type, TexturePtr cropped)
{
    if (!cropped)
        co_return;
    Shell::LoadingIndicator::Scope const loading;
    if (co_await UploadAsset(type, cropped))
        OnImageUpdated(cropped, type);
}

Task<> UserPhotoSelector::Delete(AssetType type)
{
    if (auto const error = co_await AssetAPI::Delete(Shell::SignedInUserId(), type)) {
        error->DebugLog("UserPhotoSelector::Delete: ");
        Shell::PopupManager::Error(error);
        co_return;
    }
    TaskUtils::Forget(Services::Need<Shell::CurrentUser>().Refresh());
    OnImageUpdated(nullptr, type);
}

Task<bool> UserPhotoSelector::UploadAsset(AssetType type, TexturePtr texture)
{
    auto const userId = Shell::SignedInUserId();
    auto const created = co_await MediaUploader::Create(
        std::to_string(userId), {MediaType::Image, "", texture},
        [=] { return AssetAPI::GetAsset(userId, type, /*forceRefresh=*/true); },
        [=] { return AssetAPI::ConfirmAssetUpload(userId, type); },
        Services::Need<AppConfig>().CachingSettings.GetTempFile());
    if (created.HasError()) {
        Shell::PopupManager::Error(Error::InvalidParameters());
        co_return false;
    }
    auto const uploader = created.Value();
    if (auto const error = co_await Shell::WhileSignedIn(uploader->Upload())) {
        Shell::PopupManager::Error(error);
        co_return false;
    }
    auto& user = Services::Need<Shell::CurrentUser>();
    if (!user.TryInjectAsset(type, *uploader->File()))
        TaskUtils::Forget(user.Refresh()); // The record is still on its way, and may be older than the picture.
    co_return true;
}

MemberTable const& UserPhotoSelector::Members()
{
    static auto const table = MemberTable::Of<UserPhotoSelector>(
        {Field<&UserPhotoSelector::OnOpenAsset>(), Handler<&UserPhotoSelector::OnClick_OpenSelector>()});
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<UserPhotoSelector>("UserPhotoSelector");

}
