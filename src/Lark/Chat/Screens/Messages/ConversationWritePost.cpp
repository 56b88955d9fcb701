#include "Lark/Chat/Screens/Messages/ConversationWritePost.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Chat/Services/Outbox.h"
#include "Lark/Media/Screens/MediaGallery.h"
#include "Lark/Media/Screens/MediaPostView.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Storage/Drafts.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Chat {

using namespace Stage;
using Texts::ScriptLocalization::Get;
namespace Drafts = Storage::Drafts;

void ConversationWritePost::OnCreate()
{
    _inputField->OnValueChanged.Add(this, [this](std::string const&) { ToggleButtons(); });
    _inputField->OnEndEdit.Add(this, &ConversationWritePost::HandleOnEndEdit);
}

void ConversationWritePost::SetAction(MessageAction action, MessagePtr const& selectedMessage)
{
    if (_action == MessageAction::EditPost)
        WriteNew();
    SetTarget(action, selectedMessage);
    if (action == MessageAction::EditPost) {
        _unsent.Close();
        auto const unsent = Drafts::Load(Outbox::EditPlaceOf(*selectedMessage)).Text;
        _inputField->SetText(unsent.empty() ? selectedMessage->Body : unsent);
    }
    _inputField->Select();
    _inputField->MoveCaretToEnd();
}

void ConversationWritePost::SetTarget(MessageAction action, MessagePtr const& selectedMessage)
{
    _action = action;
    _selectedMessage = selectedMessage;
    _targetText->GetNode()->SetActive(action != MessageAction::NewPost);
    if (action == MessageAction::NewPost)
        return;
    auto const target = action == MessageAction::EditPost
        ? Get("EditMessage")
        : Get("ReplyingTo") + " <b>" + Texts::Outside(selectedMessage->Sender.FullName()) + "</b>";
    _targetText->SetText("<color=#404040>" + target + "</color> - " + Get("Cancel"));
}

void ConversationWritePost::Reset(std::string const& conversationId)
{
    bool const isSending = Outbox::IsSending(conversationId);
    if (!isSending || conversationId != _conversationId)
        _sending.Cancel();
    _conversationId = conversationId;
    if (!isSending)
        Outbox::PutBack(Outbox::PlaceOf(conversationId)); // Lark ended before the answer came.
    WriteNew();
    TaskUtils::Forget(BringBackMedia());
}

Task<> ConversationWritePost::BringBackMedia()
{
    using namespace Media;
    auto const conversationId = _conversationId;
    co_await _mediaLoad.Only(MediaPostView::DropArrived(conversationId));
    auto const drafts = Drafts::FindPlaces(MediaPostView::DraftsFor(conversationId));
    auto const draft = std::ranges::find_if_not(drafts, Drafts::IsOnItsWay);
    auto const isPreview = [](Handle<Node> const& overlay) { return bool(overlay->GetComponent<MediaPostView>()); };
    if (draft == drafts.end() || std::ranges::any_of(Shell::Overlays::FindOpen(), isPreview))
        co_return; // Nothing waits, or it is offered already.
    auto media = Drafts::MediaOf(Drafts::Load(*draft));
    media.Texture = co_await _mediaLoad.Only(MediaGallery::CreateFromPath(media.Type, media.MediaPath));
    if (media.Texture)
        co_await MediaViewBridge::OpenPostView(Social::PostSource::Chat, conversationId, media, *draft);
    else
        Drafts::Save(*draft, {});
}

void ConversationWritePost::DropArrived(std::vector<MessagePtr> const& messages)
{
    auto const place = Outbox::PlaceOf(_conversationId);
    auto const draft = Drafts::Load(place);
    if (draft.Text.starts_with(draft.Sent) && Outbox::HasArrived(draft, messages)) // What was said after it stays.
        Drafts::Save(place, {.Text = std::string(Text::Trim(std::string_view(draft.Text).substr(draft.Sent.size())))});
}

void ConversationWritePost::KeepText() { Drafts::SaveTyped(); }

void ConversationWritePost::WriteNew()
{
    SetTarget(MessageAction::NewPost, nullptr);
    _unsent.Open(*_inputField, Outbox::PlaceOf(_conversationId));
    ToggleButtons();
}

void ConversationWritePost::OnClick_RemoveTarget()
{
    if (_action == MessageAction::EditPost) {
        Drafts::Save(Outbox::EditPlaceOf(*_selectedMessage), {});
        WriteNew();
    } else {
        SetTarget(MessageAction::NewPost, nullptr); // What was typed stays.
    }
}

// The send button stays while it is locked, so that a second tap doesn't hit the camera.
void ConversationWritePost::ToggleButtons()
{
    bool const showsSubmit = _lock.IsWaiting() || _sending.IsWaiting() || !Text::IsBlank(_inputField->Text());
    _submitButton->SetActive(showsSubmit);
    _mediaButton->SetActive(!showsSubmit);
}

void ConversationWritePost::HandleOnEndEdit(std::string, EndEditReason reason)
{
    if (reason != EndEditReason::KeyboardDone && reason != EndEditReason::KeyboardNext)
        return;
    OnClick_SendMessage();
    _inputField->Select(); // The next message usually follows.
}

void ConversationWritePost::OnClick_SendMessage()
{
    if (!_lock.IsWaiting() && !Text::IsBlank(_inputField->Text()))
        TaskUtils::Forget(Send(_inputField->Text()));
}

MessagePtr ConversationWritePost::CreateMessage(std::string const& text) const
{
    // An edit is made on a copy: the list shows what the server has.
    auto const message =
        _action == MessageAction::EditPost ? std::make_shared<Message>(*_selectedMessage) : std::make_shared<Message>();
    if (_action != MessageAction::EditPost) {
        message->ConversationId = Manager().ActiveConversation()->Id;
        message->Type = MessageTypes::Text;
        message->ReplyToId = _selectedMessage ? _selectedMessage->Id : "";
    }
    message->Body = text;
    return message;
}

Task<> ConversationWritePost::Send(std::string text)
{
    auto const action = _action;
    auto const selectedMessage = _selectedMessage;
    auto const message = CreateMessage(text);
    auto const sending =
        _sending.Also(action == MessageAction::EditPost ? Outbox::SendEdit(message) : Outbox::SendNew(message));
    WriteNew();
    AnimateSubmitButton();
    TaskUtils::Forget(LockSubmitButton());

    if (co_await sending) {
        if (action != MessageAction::EditPost)
            OnSent();
    } else if (_action == MessageAction::NewPost) {
        SetTarget(action, selectedMessage);
        if (action == MessageAction::EditPost) {
            _unsent.Close();
            _inputField->SetText(text);
        }
    }
    ToggleButtons();
}

Task<> ConversationWritePost::LockSubmitButton()
{
    co_await _lock.Only(TaskUtils::SafeDelay(_submitButtonLockDurationInMs));
    ToggleButtons();
}

void ConversationWritePost::AnimateSubmitButton()
{
    constexpr float Scale = 0.85f;
    constexpr float Duration = 0.125f;
    _submitButton->SetLocalScale(1);
    Tweens::Scale(_submitButton.Get(), Scale, Duration)->SetLoops(2, LoopKind::Yoyo);
}

Task<> ConversationWritePost::OnClick_OpenMediaUploadView()
{
    using namespace Media;
    _inputField->Deselect();
    auto const conversationId = Manager().ActiveConversation()->Id;
    auto const media = co_await MediaViewBridge::OpenMediaBottomMenuOverlay(
        MediaType::Image | MediaType::Video, /*canPickFromGallery=*/true, CameraSide::Rear);
    if (media.Type != MediaType::None && Manager().IsActiveConversation(conversationId))
        co_await MediaViewBridge::OpenPostView(Social::PostSource::Chat, conversationId, media);
}

MemberTable const& ConversationWritePost::Members()
{
    static auto const table = MemberTable::Of<ConversationWritePost>({
        Field<&ConversationWritePost::_inputField>(),
        Field<&ConversationWritePost::_mediaButton>(),
        Field<&ConversationWritePost::_submitButton>(),
        Field<&ConversationWritePost::_targetText>(),
        Field<&ConversationWritePost::_submitButtonLockDurationInMs>(),
        Handler<&ConversationWritePost::OnClick_SendMessage>(),
        Handler<&ConversationWritePost::OnClick_RemoveTarget>(),
        Handler<&ConversationWritePost::OnClick_OpenMediaUploadView>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ConversationWritePost>("ConversationWritePost");

}
