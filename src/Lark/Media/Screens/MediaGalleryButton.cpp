/*
 * Turns a tap into a gallery pick and hands the result to the callback from Setup, which must come
 * first, as a tap without a callback does nothing. The picking and validating is static, so other
 * code can use it without a button.
 */
#include "Lark/Media/Screens/MediaGalleryButton.h"

#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Media/Screens/MediaGallery.h"
#include "Lark/Media/Services/MediaValidator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

void MediaGalleryButton::Setup(OnMediaReady onMediaReady, MediaType types)
{
    _onMediaReady = std::move(onMediaReady);
    _types = types;
}

void MediaGalleryButton::OnClick_SelectMedia()
{
    if (_onMediaReady)
        TaskUtils::Forget(Select());
}

// The callback also runs with the type None, after a cancelled pick or a failed validation, so it
// must check the type.
Task<> MediaGalleryButton::Select() { _onMediaReady(co_await OpenMediaGalleryPicker(_types)); }

Task<MediaData> MediaGalleryButton::OpenMediaGalleryPicker(MediaType types)
{
    auto media = co_await MediaGallery::Get(types);
    if (media.Type == MediaType::None)
        co_return media;
    auto const error = MediaValidator::Validate(media);
    if (!error)
        co_return media;
    // Just this error is shown to the user, while each failed validation is logged.
    if (error == Error::MediaInvalid())
        Shell::PopupManager::Error(error);
    Analytics::LogError(error);
    co_return {};
}

MemberTable const& MediaGalleryButton::Members()
{
    static auto const table =
        MemberTable::Of<MediaGalleryButton>({Handler<&MediaGalleryButton::OnClick_SelectMedia>()});
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<MediaGalleryButton>("MediaGalleryButton");

}
