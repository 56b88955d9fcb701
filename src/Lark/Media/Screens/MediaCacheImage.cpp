#include "Lark/Media/Screens/MediaCacheImage.h"

#include <algorithm>

#include "Core/Error.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Api/Connection.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Texts/FailureText.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Layout/Fitters.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

using namespace Stage;
using SceneNodeExtensions::SetActiveIfNeeded;

// ---- MediaCacheImage

void MediaCacheImage::SetImage(
    std::string url, bool isVideo, std::string cacheKey, bool useTextureSize, std::function<void()> callback)
{
    SetActiveIfNeeded(_loadingState, false);
    SetActiveIfNeeded(_failedState, false);
    SetActiveIfNeeded(_videoIcon, false);
    _lastUrl = url;
    _lastCacheKey = cacheKey;
    _load.Cancel();
    TaskUtils::Forget(Load(std::move(url), std::move(cacheKey), isVideo, useTextureSize, std::move(callback)));
}

Task<> MediaCacheImage::Load(
    std::string url, std::string cacheKey, bool isVideo, bool useTextureSize, std::function<void()> callback)
{
    auto const store = Services::Get<MediaStoreService>();
    if (!store)
        co_return;
    bool const isCached = co_await TrySetFromCache(url, cacheKey, useTextureSize);
    if (isCached) {
        SetActiveIfNeeded(_videoIcon, isVideo);
        if (callback)
            callback();
        co_return;
    }

    OverrideImage(nullptr);
    SetActiveIfNeeded(_loadingState, true);
    auto const item = co_await _load.Also(store->Images.Get(url, cacheKey));
    SetActiveIfNeeded(_loadingState, false);
    SetActiveIfNeeded(_videoIcon, isVideo);
    if (item.HasError()) {
        bool const isExpected = item.Error() == Error::InvalidParameters() || item.Error()->StatusCode == 403;
        if (_log && !isExpected)
            item.Error()->DebugLog("MediaCacheImage::Fetch failed: ");
        SetActiveIfNeeded(_failedState, true);
        if (!Texts::IsServerAtFault(item.Error()))
            co_return;
        co_await _load.Also(Api::Connection::UntilBack());
        if (!Texture())
            SetImage(url, isVideo, cacheKey, useTextureSize, callback);
        co_return;
    }
    OverrideImage(item.Value().Texture, useTextureSize, callback);
}

Task<bool> MediaCacheImage::TrySetFromCache(std::string url, std::string cacheKey, bool useTextureSize)
{
    auto const store = Services::Get<MediaStoreService>();
    if (!store)
        co_return false;
    for (auto const& key : {url, cacheKey}) {
        auto const texture = co_await _load.Also(store->Images.GetCached(key));
        if (texture) {
            OverrideImage(texture, useTextureSize);
            co_return true;
        }
    }
    co_return false;
}

void MediaCacheImage::OverrideImage(TexturePtr const& img, bool useTextureSize, std::function<void()> const& callback)
{
    _image->SetTexture(img);
    if (!img) {
        if (_disableWithoutTexture)
            ToggleActiveState(false);
        return;
    }
    auto ratio = TextureExtensions::AspectRatio(img);
    if (useTextureSize) {
        _image->GetNode()->SetSize(img->Size());
    } else if (_imageFixedWidth != 0 && _imageMaxHeight != 0) {
        auto const height = _imageFixedWidth / ratio;
        auto const shownHeight = std::min(height, _imageMaxHeight);
        auto const share = shownHeight / height;
        _image->GetNode()->SetSize({_imageFixedWidth, shownHeight});
        _image->SetUvRect({0, (1 - share) / 2, 1, share});
        ratio = _imageFixedWidth / shownHeight;
    }
    if (_fitter)
        _fitter->SetAspectRatio(ratio);
    ToggleActiveState(true);
    if (callback)
        callback();
}

void MediaCacheImage::ToggleActiveState(bool isActive)
{
    _image->GetNode()->SetActive(isActive);
    SetActiveIfNeeded(_disableOthersIfImageIsDisabled, isActive);
    SetActiveIfNeeded(_enableOthersIfImageIsDisabled, !isActive);
}

void MediaCacheImage::Clear()
{
    _load.Cancel();
    _lastUrl.clear();
    _lastCacheKey.clear();
    OverrideImage(nullptr);
    for (auto const& sign : {_videoIcon, _loadingState, _failedState})
        SetActiveIfNeeded(sign, false);
}

TexturePtr MediaCacheImage::Texture() const { return _image->GetTexture(); }

void MediaCacheImage::TryRetry()
{
    if (!Texture() && !(_lastUrl.empty() && _lastCacheKey.empty()))
        TaskUtils::Forget(TrySetFromCache(_lastUrl, _lastCacheKey, false));
}

// ---- FittedTextureImage

RawImage* FittedTextureImage::Image() const { return _image ? _image.Get() : GetComponent<RawImage>(); }

void FittedTextureImage::SetTexture(TexturePtr texture)
{
    if (auto const image = Image())
        image->SetTexture(std::move(texture));
    UpdateAspectRatio();
}

void FittedTextureImage::UpdateAspectRatio()
{
    auto const fitter = _fitter ? _fitter.Get() : GetComponent<AspectRatioFitter>();
    auto const image = Image();
    if (fitter && image)
        fitter->SetAspectRatio(TextureExtensions::AspectRatio(image->GetTexture()));
}

bool FittedTextureImage::IsImageEnabled() const { return Image() && Image()->IsEnabled(); }

void FittedTextureImage::SetImageEnabled(bool isEnabled)
{
    if (auto const image = Image())
        image->SetEnabled(isEnabled);
}

MemberTable const& MediaCacheImage::Members()
{
    static auto const table = MemberTable::Of<MediaCacheImage>({
        Field<&MediaCacheImage::_image>(),
        Field<&MediaCacheImage::_fitter>().Optional(),
        Field<&MediaCacheImage::_videoIcon>().Optional(),
        Field<&MediaCacheImage::_loadingState>().Optional(),
        Field<&MediaCacheImage::_failedState>().Optional(),
        Field<&MediaCacheImage::_disableWithoutTexture>(),
        Field<&MediaCacheImage::_disableOthersIfImageIsDisabled>(),
        Field<&MediaCacheImage::_enableOthersIfImageIsDisabled>(),
        Field<&MediaCacheImage::_log>(),
        Field<&MediaCacheImage::_imageFixedWidth>(),
        Field<&MediaCacheImage::_imageMaxHeight>(),
        Handler<&MediaCacheImage::OnClick_TryRetry>(),
    });
    return table;
}

MemberTable const& FittedTextureImage::Members()
{
    static auto const table = MemberTable::Of<FittedTextureImage>({
        Field<&FittedTextureImage::_image>().Optional(),
        Field<&FittedTextureImage::_fitter>().Optional(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<MediaCacheImage>("MediaCacheImage"),
    ComponentType::Add<FittedTextureImage>("FittedTextureImage"),
};

}
