#pragma once

#include <functional>

#include "Core/Task.h"
#include "Lark/Media/Model/MediaData.h"
#include "Stage/Component.h"

namespace Lark::Media {

// Lets the user pick a photo or video when its node is tapped.
class MediaGalleryButton final : public Stage::Component {
public:
    using OnMediaReady = std::function<void(MediaData const&)>;

    void Setup(OnMediaReady onMediaReady, MediaType types);
    void OnClick_SelectMedia();

    // The type None when nothing was picked, or what was picked can't be sent.
    static Task<MediaData> OpenMediaGalleryPicker(MediaType types);

    static MemberTable const& Members();

private:
    Task<> Select();

    OnMediaReady _onMediaReady;
    MediaType _types = MediaType::None;
};

}
