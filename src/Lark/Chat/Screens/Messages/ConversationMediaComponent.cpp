#include "Lark/Chat/Screens/Messages/ConversationMediaComponent.h"

#include <algorithm>

#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Chat {

void ConversationMediaComponent::SetMessage(MessagePtr const& message)
{
    bool const hasFile = message && !message->IsDeleted && message->File && message->File->IsValid();
    _message = hasFile ? message : nullptr;
    GetNode()->SetActive(hasFile);
    if (!hasFile)
        return _image->Clear();
    FitHeight(message->File->AspectRatio());
    _image->SetImage(
        message->File->GetImage(), message->Type == MessageTypes::Video, message->ConversationId + "_" + message->Id);
}

// From the record rather than the picture, so that nothing moves when that comes.
void ConversationMediaComponent::FitHeight(float aspectRatio)
{
    if (!_layoutElement)
        return;
    auto const width = _layoutElement->MinWidth();
    auto const height = std::clamp(aspectRatio > 0 ? width / aspectRatio : width, _minHeight, _maxHeight);
    _layoutElement->SetMinHeight(height);
    _layoutElement->SetPreferredHeight(height);
}

void ConversationMediaComponent::OnPointerClick(Stage::PointerEvent&)
{
    if (_message && _message->Type == MessageTypes::Video)
        Media::MediaViewBridge::OpenVideoPlayer(_message->File->Url);
    else if (auto const picture = _image->Texture())
        Media::MediaViewBridge::OpenMediaView(picture);
}

MemberTable const& ConversationMediaComponent::Members()
{
    static auto const table = MemberTable::Of<ConversationMediaComponent>({
        Field<&ConversationMediaComponent::_image>(),
        Field<&ConversationMediaComponent::_layoutElement>().Optional(),
        Field<&ConversationMediaComponent::_minHeight>(),
        Field<&ConversationMediaComponent::_maxHeight>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ConversationMediaComponent>("ConversationMediaComponent");

}
