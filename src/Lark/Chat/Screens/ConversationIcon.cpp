/*
 * Shows the picture of a conversation and lets its admin choose another. Setup decides between
 * avatar and placeholder; a click either enlarges the picture or opens the asset menu. A chosen
 * picture is shown at once and held in _texture, from which UploadIcon sends it, straight away
 * only if _automaticUpload is set. When that upload fails, Setup brings back the conversation's
 * own icon.
 */
#include "Lark/Chat/Screens/ConversationIcon.h"

#include "Lark/Base/AppConfig.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Shell/WhileSignedIn.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Chat {

namespace MediaViewBridge = Media::MediaViewBridge;

namespace {

int64_t OtherMemberId(Conversation const& conversation)
{
    // With viewer 7 and members 7 and 12 this gives 12; with nobody else, 0.
    for (auto const& member : conversation.MemberRefs) {
        if (member.Id != conversation.Viewer.Id)
            return member.Id;
    }
    return 0;
}

}

void ConversationIcon::Setup(ConversationPtr const& conversation)
{
    _conversation = conversation;
    // A picture chosen earlier must not be uploaded for the conversation set now.
    _texture = nullptr;
    bool const isPrivate = conversation && conversation->Type == ConversationTypes::Private;
    bool const hasPicture = conversation && conversation->Icon && !conversation->Icon->IsDefault;
    // A private conversation never shows the placeholder: without a picture, the avatar gets an
    // empty address and the other golfer's Id. A null conversation shows only the placeholder.
    _placeholder->SetActive(!isPrivate && !hasPicture);
    if (isPrivate || hasPicture)
        _avatar->Setup(hasPicture ? conversation->Icon->Url : "", conversation->Title, OtherMemberId(*conversation));
    else
        _avatar->Clear();
}

Task<> ConversationIcon::OnClick_OpenIcon()
{
    // Keeps the conversation alive across the waits below, and its Id for comparison.
    auto const conversation = _conversation;
    if (!conversation)
        co_return;
    if (!_openMediaCapture || !conversation->Viewer.IsAdmin) {
        if (auto const shown = _avatar->Texture())
            MediaViewBridge::OpenMediaView(shown);
        co_return;
    }

    auto const picture = co_await MediaViewBridge::OpenAssetMenu(Api::AssetType::Avatar, Device::CameraSide::Rear);
    // Setup may have run while the menu was open. Ids are compared, not pointers, so a refreshed
    // object of the same conversation still takes the picture.
    if (!picture || !_conversation || _conversation->Id != conversation->Id)
        co_return;
    // Set before the upload, because UploadIcon reads it and does nothing without it.
    _texture = picture;
    _avatar->Setup(picture, conversation->Title);
    _placeholder->SetActive(false);
    auto const error = _automaticUpload ? co_await Shell::WhileSignedIn(UploadIcon(conversation->Id)) : nullptr;
    if (error) {
        ShowChatError(error, "ConversationIcon::OnCropReady:92");
        // Takes the field, not the local copy, as another conversation may have been set during
        // the upload. This also drops the failed picture.
        Setup(_conversation);
    }
}

Task<ErrorPtr> ConversationIcon::UploadIcon(std::string conversationId)
{
    // Having nothing to upload counts as success.
    if (!_texture)
        co_return nullptr;
    // Both callbacks hold their own copy of the Id, so they don't depend on what the icon shows
    // later.
    auto const uploader = co_await Media::MediaUploader::Create(
        conversationId, {.Type = Media::MediaType::Image, .Texture = _texture},
        [conversationId] { return Manager().GetIcon(conversationId); },
        [conversationId] { return Manager().ConfirmIconUpload(conversationId); },
        Services::Need<AppConfig>().CachingSettings.GetTempFile());
    // Value is read only when creation succeeded; otherwise its error is returned and no upload
    // starts.
    co_return uploader.HasError() ? uploader.Error() : co_await uploader.Value()->Upload();
}

MemberTable const& ConversationIcon::Members()
{
    static auto const table = MemberTable::Of<ConversationIcon>({
        Field<&ConversationIcon::_avatar>(),
        Field<&ConversationIcon::_placeholder>(),
        Field<&ConversationIcon::_openMediaCapture>(),
        Field<&ConversationIcon::_automaticUpload>(),
        Handler<&ConversationIcon::OnClick_OpenIcon>(),
    });
    return table;
}

// Initialised for the effect of Add, which registers the component under this name.
static auto const Registered = Stage::ComponentType::Add<ConversationIcon>("ConversationIcon");

}
