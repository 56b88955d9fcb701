#pragma once

#include "Lark/Chat/Model/Conversation.h"
#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Stage {

class LayoutElement;

}

namespace Lark::Chat {

// The photo or video of a message, beside a MediaCacheImage. A tap opens it. It is no button, so that a long press
// reaches its row.
class ConversationMediaComponent final : public Stage::Component, public Stage::PointerClickHandler {
public:
    static MemberTable const& Members();

    void SetMessage(MessagePtr const& message); // Hides it for none, and for one without a file.

    void OnPointerClick(Stage::PointerEvent& event) override;

private:
    void FitHeight(float aspectRatio);

    Handle<Media::MediaCacheImage> _image;
    Handle<Stage::LayoutElement> _layoutElement; // With one, its height follows the picture's shape.
    float _minHeight = 20;
    float _maxHeight = 840;

    MessagePtr _message;
};

}
