/*
 * Sends the picture of a shot to the round's feed or to the device's gallery. Both functions tell
 * the golfer about a failure themselves and return only whether it worked, so the caller needs no
 * message of its own.
 */
#include "Lark/Maps/Screens/Measure/ShotPicture.h"

#include "Core/TaskUtils.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Media/Screens/MediaGallery.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Maps::ShotPicture {

using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

Task<bool> PostToFeed(Stage::TexturePtr picture, int64_t roundId, std::string text, std::string draft)
{
    Media::MediaData const media{.Type = Media::MediaType::Image, .Texture = picture};
    auto const post = co_await Social::SocialAPI::PostCreateWithMedia(
        Social::PostSource::RoundFeed, std::to_string(roundId), text, std::nullopt, media, draft);
    if (!post.HasError())
        co_return true;
    post.Error()->DebugLog("MeasureShot::CaptureScreen: ");
    Services::Need<GameSession::GameService>().Analytics.Error(post.Error());
    // The popup is not awaited: the caller gets its false at once, and can release the screen
    // while the message is still open.
    TaskUtils::Forget(
        PopupManager::Ok(Get("MeasureShot_ShareFailPopup_Title"), Get("MeasureShot_ShareFailPopup_Description")));
    co_return false;
}

Task<bool> SaveToGallery(Stage::TexturePtr picture)
{
    Media::MediaData const media{.Type = Media::MediaType::Image, .Texture = picture};
    // The gallery's own dialog is switched off, because the messages below take its place.
    auto const error = co_await Media::MediaGallery::Set(media, /*showErrorDialog=*/false);
    if (!error)
        co_return true;
    // A missing permission gets the overlay for gallery access; other errors get the general
    // message.
    if (error->Code == Error::NoPermissions()->Code)
        TaskUtils::Forget(Controls::DevicePermissionMissingOverlay::Open(Device::Permission::GalleryWrite));
    else
        TaskUtils::Forget(
            PopupManager::Ok(Get("MeasureShot_SaveFailPopup_Title"), Get("MeasureShot_SaveFailPopup_Description")));
    co_return false;
}

}
