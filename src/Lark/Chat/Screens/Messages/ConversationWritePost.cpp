#include "Lark/Chat/Screens/Messages/ConversationWritePost.h"

#include <algorithm>
#include <deque>
#include <map>

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Media/Screens/MediaGallery.h"
#include "Lark/Media/Screens/MediaPostView.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/SignedInUser.h"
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

namespace {

std::string PlaceOf(std::string const& conversationId) { return Drafts::PlaceOf("Messages/" + conversationId); }

// What has been sent waits below the line's own place, as the golfer already writes the next message.
std::string WaitingPlaces(std::string const& place) { return place + "/Sending/"; }
void PutBack(std::string const& place) { Drafts::Move(Drafts::FindPlaces(WaitingPlaces(place)), place); }

// What an edit says, until the server has taken it.
std::string EditPlaceOf(Message const& message) { return PlaceOf(message.ConversationId) + "/Edits/" + message.Id; }

struct Waiting {
    MessagePtr Message;
    std::string Place;
    TaskSource<bool> IsSent;
};
PerUser<std::map<std::string, std::deque<Waiting>>> s_waiting; // By conversation. The first is on its way.

// The answer may have got lost, when the stream of events has brought the message already.
bool HasArrived(Storage::Draft const& draft, std::vector<MessagePtr> const& messages)
{
    return !draft.Sent.empty() && draft.ChangedAt && std::ranges::any_of(messages, [&](MessagePtr const& message) {
        return message->Sender.Id == Shell::SignedInUserId() && message->Body == draft.Sent
            && message->CreatedAt.AddSeconds(1) >= *draft.ChangedAt; // The server tells whole seconds.
    });
}

// One after the other, so that they arrive in their order, also when the golfer has left the conversation meanwhile.
Task<> SendWaiting(std::string conversationId, std::string place)
{
    auto const user = s_waiting.Hold();
    auto& queue = (*user)[conversationId];
    while (!queue.empty()) {
        auto const next = queue.front();
        auto const sent = co_await Manager().AddOrModifyMessage(next.Message, next.Place);
        if (!user.IsCurrent())
            co_return; // The rest waits for its author.
        auto const messages = Manager().IsActiveConversation(conversationId) ? Manager().Messages() : nullptr;
        if (!sent.HasError() || (messages && HasArrived(Drafts::Load(next.Place), messages->Data()))) {
            Drafts::Save(next.Place, {});
            queue.pop_front();
            next.IsSent.SetValue(true);
            continue;
        }
        auto const unsent = std::exchange(queue, {});
        PutBack(place);
        ShowChatError(sent.Error(), "ConversationWritePost::HandleOnEndEdit:83");
        for (auto const& waiting : unsent)
            waiting.IsSent.SetValue(false);
    }
}

Task<bool> SendNew(MessagePtr message)
{
    static int s_count = 100'000; // So that the places are in order, too.
    auto const place = PlaceOf(message->ConversationId);
    Waiting const waiting{message, WaitingPlaces(place) + std::to_string(++s_count), {}};
    Drafts::Move({place}, waiting.Place);
    auto& queue = (*s_waiting)[message->ConversationId];
    queue.push_back(waiting);
    if (queue.size() == 1)
        TaskUtils::Forget(SendWaiting(message->ConversationId, place));
    return waiting.IsSent.GetTask();
}

Task<bool> SendEdit(MessagePtr message)
{
    auto const place = EditPlaceOf(*message);
    Drafts::Save(place, {.Text = message->Body});
    auto const sent = co_await Manager().AddOrModifyMessage(message, place);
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
    if (_action == MessageAction::EditPost)
        WriteNew();
    SetTarget(action, selectedMessage);
    if (action == MessageAction::EditPost) {
        _unsent.Close();
        auto const unsent = Drafts::Load(EditPlaceOf(*selectedMessage)).Text;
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
    bool const isSending = !(*s_waiting)[conversationId].empty();
    if (!isSending || conversationId != _conversationId)
        _sending.Cancel();
    _conversationId = conversationId;
    if (!isSending)
        PutBack(PlaceOf(conversationId)); // Lark ended before the answer came.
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
    auto const place = PlaceOf(_conversationId);
    auto const draft = Drafts::Load(place);
    if (draft.Text.starts_with(draft.Sent) && HasArrived(draft, messages)) // What was said after it stays.
        Drafts::Save(place, {.Text = std::string(Text::Trim(std::string_view(draft.Text).substr(draft.Sent.size())))});
}

void ConversationWritePost::KeepText() { Drafts::SaveTyped(); }

void ConversationWritePost::WriteNew()
{
    SetTarget(MessageAction::NewPost, nullptr);
    _unsent.Open(*_inputField, PlaceOf(_conversationId));
    ToggleButtons();
}

void ConversationWritePost::OnClick_RemoveTarget()
{
    if (_action == MessageAction::EditPost) {
        Drafts::Save(EditPlaceOf(*_selectedMessage), {});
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
    auto const sending = _sending.Also(action == MessageAction::EditPost ? SendEdit(message) : SendNew(message));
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
