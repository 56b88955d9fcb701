#pragma once

#include <string>

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Chat/Model/Conversation.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Media {

class UserAvatar;

}

namespace Lark::Chat {

// The picture of a conversation (template UI/Chat/Icon): that of the other golfer, or the group's own.
class ConversationIcon final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(ConversationPtr const& conversation); // Null shows the mark of a group. Drops a picture that was taken.

    // Makes the picture that was taken here that of the conversation. Nothing without one.
    Task<ErrorPtr> UploadIcon(std::string conversationId);

private:
    Task<> OnClick_OpenIcon();

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Node> _placeholder;
    bool _openMediaCapture = false; // A tap by an admin takes a new picture.
    bool _automaticUpload = true;

    ConversationPtr _conversation;
    Stage::TexturePtr _texture; // Taken on this device.
};

}
