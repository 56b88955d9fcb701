#pragma once

#include <string>

#include "Core/Task.h"
#include "Lark/Api/AssetAPI.h"
#include "Lark/Media/Model/MediaData.h"
#include "Lark/Media/Screens/MediaService.h"
#include "Lark/Social/Model/PostSource.h"

// The screens' entry points for viewing, taking and picking media. If the user cancels, the result has the type None or
// no picture.
namespace Lark::Media::MediaViewBridge {

using Api::AssetType;

constexpr float AvatarAspectRatio = 1;
constexpr float CoverAspectRatio = 1.25f;

void OpenMediaView(Stage::TexturePtr const& texture); // Over the whole screen.
void OpenVideoPlayer(std::string const& mediaPath); // A path, or an address from which it is fetched first.

// What the camera takes also goes into the album.
Task<MediaData> OpenCaptureView(MediaType mediaType, CameraSide preferred);
Task<> SaveMedia(MediaData media); // Without any prompt or message.

// A photo in the shape of a profile picture.
Task<Stage::TexturePtr> OpenAssetCaptureView(AssetType type, CameraSide preferred);
Task<Stage::TexturePtr> ShowCropView(std::string path, AssetType assetType);
Task<Stage::TexturePtr> ShowCropView(Stage::TexturePtr picture, AssetType assetType);

// Asks where the picture is to come from. The gallery always offers videos as well.
Task<MediaData> OpenMediaBottomMenuOverlay(MediaType mediaTypes, bool canPickFromGallery, CameraSide preferred);
Task<Stage::TexturePtr> OpenAssetMenu(AssetType type, CameraSide preferred); // The same for a photo in that shape.

// The same for a new post, whose page takes the medium over: its path and type lie in the MemoryCache under these keys.
constexpr char FeedPostMediaPathKey[] = "writeFeedPostMediaPath";
constexpr char FeedPostMediaTypeKey[] = "writeFeedPostMediaType";
constexpr char FeedPostMediaOwnedKey[] = "writeFeedPostMediaOwned"; // Keeps a file that was taken for it.
constexpr char FeedPostMediaTextureKey[] = "writeFeedPostMediaTexture";
Task<> OpenWritePostViewWithMedia(Social::PostSource source, MediaType mediaTypes = MediaType::Image | MediaType::Video,
    bool canPickFromGallery = true, CameraSide preferred = CameraSide::Rear);

// Shows a medium once more before it is sent to a conversation.
// The draft is one that is offered again (Storage/Drafts.h); otherwise a new one keeps the medium until it is sent.
Task<> OpenPostView(Social::PostSource source, std::string targetId, MediaData media, std::string draft = {});

}
