#include "Lark/Chat/Screens/Messages/ConversationWritePost.h"

#include <algorithm>
#include <set>

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Media/Screens/MediaGallery.h"
#include "Lark/Media/Screens/MediaPostView.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Screens/UnsentMedia.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Chat {

using namespace Stage;
using Controls::UnsentText;
using Texts::ScriptLocalization::Get;

namespace {

PerUser<std::set<std::string>> s_conversationsSentTo; // While a new message is on its way.

std::string KeyOf(std::string const& conversationId) { return UnsentText::KeyOf("Messages/" + conversationId); }
// While a message is on its way its text is kept apart, as the golfer already writes the next one.
std::string SendingKey(std::string const& key) { return key + "/Sending"; }

// Also when the golfer has left the conversation meanwhile.
Task<bool> TrySend(MessagePtr message)
{
    bool const isNew = message->Id.empty();
    auto const user = s_conversationsSentTo.Hold();
    auto const key = KeyOf(message->ConversationId);
    if (isNew) {
        user->insert(message->ConversationId);
        UnsentText::Move(key, SendingKey(key), message->Body);
    }
    auto const sent = co_await Manager().AddOrModifyMessage(message);
    if (isNew) {
        user->erase(message->ConversationId);
        if (sent.HasError())
            UnsentText::PutBack(SendingKey(key), key);
        else
            UnsentText::Store(SendingKey(key), "");
    }
    if (sent.HasError())
        ShowChatError(sent.Error(), "ConversationWritePost::HandleOnEndEdit:83");
    co_return !sent.HasError();
}

}

void ConversationWritePost::OnCreate()
{
    _inputField->OnValueChanged.Add(this, [this](std::string const&) { ToggleButtons(); });
    _inputField->OnEndEdit.Add(this, &ConversationWritePost::HandleOnEndEdit);
}

void ConversationWritePost::SetAction(MessageAction action, MessagePtr const& selectedMessage)
{
    OnClick_RemoveTarget();
    SetTarget(action, selectedMessage);
    if (action == MessageAction::EditPost) {
        _unsent.Close();
        _inputField->SetText(selectedMessage->Body);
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
    bool const isOnItsWay = s_conversationsSentTo->contains(conversationId);
    if (!isOnItsWay || conversationId != _conversationId)
        _sending.Cancel();
    _conversationId = conversationId;
    auto const key = KeyOf(conversationId);
    if (!isOnItsWay)
        UnsentText::PutBack(SendingKey(key), key); // Lark ended before the answer came.
    WriteNew();
    TaskUtils::Forget(BringBackMedia());
}

Task<> ConversationWritePost::BringBackMedia()
{
    using namespace Media;
    auto const conversationId = _conversationId;
    co_await _mediaLoad.Only(MediaPostView::DropArrived(conversationId));
    auto media = UnsentMedia::Load(MediaPostView::KeyOf(conversationId));
    if (media.Type == MediaType::None)
        co_return;
    media.Texture = co_await _mediaLoad.Only(MediaGallery::CreateFromPath(media.Type, media.MediaPath));
    auto const isPreview = [](Handle<Node> const& overlay) { return bool(overlay->GetComponent<MediaPostView>()); };
    if (media.Texture && std::ranges::any_of(Shell::Overlays::FindOpen(), isPreview))
        co_return; // It is offered already.
    if (media.Texture)
        co_await MediaViewBridge::OpenPostView(Social::PostSource::Chat, conversationId, media);
    else
        UnsentMedia::Drop(MediaPostView::KeyOf(conversationId));
}

void ConversationWritePost::KeepText() { _unsent.Save(); }

void ConversationWritePost::WriteNew()
{
    SetTarget(MessageAction::NewPost, nullptr);
    _unsent.Open(*_inputField, KeyOf(_conversationId));
    ToggleButtons();
}

void ConversationWritePost::OnClick_RemoveTarget()
{
    if (_action == MessageAction::EditPost)
        WriteNew();
    else
        SetTarget(MessageAction::NewPost, nullptr); // What was typed stays.
}

// The send button stays while it is locked, so that a second tap doesn't hit the camera.
void ConversationWritePost::ToggleButtons()
{
    bool const showsSubmit = _sending.IsWaiting() || !Text::IsBlank(_inputField->Text());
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
    if (!_sending.IsWaiting() && !Text::IsBlank(_inputField->Text()))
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
    auto const sending = _sending.Only(TrySend(CreateMessage(text)));
    if (action != MessageAction::EditPost) {
        _inputField->SetText("");
        _unsent.Save();
    }
    WriteNew();
    AnimateSubmitButton();

    if (co_await sending) {
        if (action != MessageAction::EditPost)
            OnSent();
        co_await _sending.Only(TaskUtils::SafeDelay(_submitButtonLockDurationInMs));
    } else if (_action == MessageAction::NewPost) {
        SetTarget(action, selectedMessage);
        if (action == MessageAction::EditPost) {
            _unsent.Close();
            _inputField->SetText(text);
        }
    }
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
