#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Media/Screens/CachedPicture.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class AspectRatioFitter;
class RawImage;
class Texture;
using TexturePtr = std::shared_ptr<Texture>;

}

namespace Lark::Media {

// An image loaded from a URL, with indicators for loading, failure and videos. Safe in recycled rows: only the most
// recently requested image is shown. See resources/Controls/Picture.xml.
//
//     _photo->SetImage(post.Media.GetImage(), isVideo);
class MediaCacheImage : public CachedPicture {
public:
    static MemberTable const& Members();

    // The callback comes once the picture is shown, and never when that fails. With useTextureSize a pixel is a unit.
    void SetImage(std::string url, bool isVideo = false, std::string cacheKey = {}, bool useTextureSize = false,
        std::function<void()> callback = {});
    // Shows the caller's texture; null clears it.
    void OverrideImage(
        Stage::TexturePtr const& img, bool useTextureSize = false, std::function<void()> const& callback = {});
    void Clear();

    Stage::TexturePtr Texture() const;

    void TryRetry() override;
    void OnClick_TryRetry() { TryRetry(); }

private:
    Task<> Load(
        std::string url, std::string cacheKey, bool isVideo, bool useTextureSize, std::function<void()> callback);
    Task<bool> TrySetFromCache(std::string url, std::string cacheKey, bool useTextureSize);
    void ToggleActiveState(bool isActive);

    Handle<Stage::RawImage> _image;
    Handle<Stage::AspectRatioFitter> _fitter;
    Handle<Stage::Node> _videoIcon;
    Handle<Stage::Node> _loadingState;
    Handle<Stage::Node> _failedState;
    bool _disableWithoutTexture = false;
    std::vector<Handle<Stage::Node>> _disableOthersIfImageIsDisabled;
    std::vector<Handle<Stage::Node>> _enableOthersIfImageIsDisabled;
    bool _log = false;
    // Together they cut the middle out of pictures that would be higher.
    float _imageFixedWidth = 0;
    float _imageMaxHeight = 0;

    std::string _lastUrl;
    std::string _lastCacheKey;
};

// Shows a picture and tells the fitter on its node about its shape.
class FittedTextureImage : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetTexture(Stage::TexturePtr texture);
    void UpdateAspectRatio();
    bool IsImageEnabled() const;
    void SetImageEnabled(bool isEnabled);
    Stage::RawImage* Image() const;

private:
    Handle<Stage::RawImage> _image;
    Handle<Stage::AspectRatioFitter> _fitter;
};

}
