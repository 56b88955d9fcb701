#include "Lark/Chat/Services/ConversationManager.h"

#include <algorithm>

#include "Core/Json.h"
#include "Core/Text.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Storage/Drafts.h"

namespace Lark::Chat {

using Media::MediaFile;
namespace Drafts = Storage::Drafts;

ConversationManager::ConversationManager(Api::ISession& session, AppConfig const& config,
    ServerEvents::EventService& events, std::unique_ptr<ConversationAPI> api, Analytics::AnalyticsService& analytics,
    Shell::FocusManager& focusManager)
    : _api(std::move(api)),
      _active(*_api, _list),
      _sync(session, events, focusManager, *_api, _list, _active),
      _config(config),
      Router(),
      Analytics(analytics)
{
}

bool ConversationManager::IsMuted(std::string const& conversationId) const
{
    auto const conversation = _list.Find(conversationId);
    return conversation && conversation->Viewer.IsConversationMuted;
}

// ---- The active conversation

Task<Result<ConversationPtr>> ConversationManager::RefreshActiveConversation(bool force)
{
    if (_active.Is(""))
        return Task<Result<ConversationPtr>>::FromValue(Error::ActiveConversationInvalid());
    return _sync.Open(_active.Get()->Id, force);
}

Task<Result<ConversationPtr>> ConversationManager::SyncActiveConversation(std::string draft)
{
    auto const sent = _active.Get();
    bool const isNew = sent->Id.empty();
    auto const user = _user.Hold();
    auto const conversation = co_await Drafts::Send(draft, isNew ? Json::Write(*sent) : "",
        [this, sent](std::string const& key) { return _api->CreateOrModifyConversation(sent, key); });
    if (conversation.HasError() || !user.IsCurrent())
        co_return conversation;
    if (!conversation.Value())
        co_return Error::ActiveConversationInvalid();
    _list.Guard.OnChanged();
    if (isNew)
        Analytics.ConversationCreated(conversation.Value());
    if (isNew ? _active.Get() == sent : _active.Is(sent->Id)) // Nobody has left it meanwhile.
        _active.Set(conversation.Value(), isNew);
    _list.AddOrModify(conversation.Value());
    co_return conversation;
}

Task<ErrorPtr> ConversationManager::DeleteOrLeaveActiveConversation(bool leave)
{
    auto const conversation = _active.Get();
    if (conversation->Id.empty())
        co_return Error::ActiveConversationInvalid();
    auto const user = _user.Hold();
    auto const error = co_await (
        leave ? _api->DeleteMember(conversation->Id, _list.ViewerId) : _api->DeleteConversation(conversation->Id));
    bool const isGone = error && Api::Connection::IsMissing(*error); // Since an earlier try.
    if ((error && !isGone) || !user.IsCurrent())
        co_return error;
    Analytics.ConversationDeletedOrLeft(conversation, leave);
    conversation->IsDeleted = true;
    _active.AddOrModify(conversation);
    co_return nullptr;
}

Task<Result<MediaFile>> ConversationManager::ConfirmIconUpload(std::string conversationId)
{
    auto const user = _user.Hold();
    auto const icon = co_await _api->ConfirmIconUpload(conversationId);
    if (!icon.HasError() && user.IsCurrent()) {
        _active.Change(conversationId, [&icon](Conversation& conversation) {
            conversation.Icon = icon.Value();
            return true;
        });
    }
    co_return icon;
}

// ---- Opening

Task<Result<ConversationPtr>> ConversationManager::OpenConversation(int64_t userId, bool clearRouteHistory)
{
    if (userId < 1)
        co_return Error::ConversationMemberInvalid();
    auto const user = _user.Hold();
    auto const conversation = co_await Shell::WhilePageIsOpen(
        _api->CreateOrModifyConversation(Conversation::PrivateConversation({.Id = userId})));
    if (conversation.HasError())
        conversation.Error()->DebugLog("ConversationManager::OpenConversation: ");
    else if (user.IsCurrent())
        OpenConversation(conversation.Value(), clearRouteHistory);
    co_return conversation;
}

void ConversationManager::OpenConversation(ConversationPtr const& conversation, bool clearRouteHistory)
{
    if (!conversation)
        return;
    OpenConversation(conversation->Id, clearRouteHistory);
    Analytics.ConversationOpened(conversation);
}

void ConversationManager::OpenConversation(std::string const& conversationId, bool clearRouteHistory)
{
    if (!Text::IsBlank(conversationId))
        Router.Conversation(conversationId, clearRouteHistory);
}

// ---- Messages

// It belongs to the active conversation, unless it names another.
ErrorPtr ConversationManager::Prepare(MessagePtr const& message) const
{
    if (!message)
        return Error::ConversationMessageInvalid();
    if (message->ConversationId.empty())
        message->ConversationId = _active.Get()->Id;
    return message->ConversationId.empty() ? Error::ActiveConversationInvalid() : nullptr;
}

Task<Result<MessagePtr>> ConversationManager::AddOrModifyMessage(MessagePtr message, std::string draft)
{
    if (auto const error = Prepare(message))
        co_return error;
    co_return co_await Drafts::Send(
        draft, message->Body, [this, message](std::string const& key) { return SendMessage(message, key); });
}

Task<Result<MessagePtr>> ConversationManager::SendMessage(MessagePtr message, std::string key)
{
    auto const user = _user.Hold();
    auto const stored = co_await _api->AddOrModifyMessage(message, key);
    if (stored.HasError() || !user.IsCurrent())
        co_return stored;
    _active.AddOrModifyMessage(stored.Value());
    Analytics.MessageSent(*message);
    co_return stored;
}

Task<Result<MessagePtr>> ConversationManager::CreateMediaMessage(
    MessagePtr message, Media::MediaData media, std::string draft)
{
    if (auto const error = Prepare(message))
        co_return error;
    co_return co_await Drafts::Send(
        draft, message->Body, [=, this](std::string const& key) { return SendMedia(message, media, draft, key); });
}

Task<Result<MessagePtr>> ConversationManager::SendMedia(
    MessagePtr message, Media::MediaData media, std::string draft, std::string key)
{
    auto const user = _user.Hold();
    auto const stored = co_await _api->AddOrModifyMessage(message, key);
    auto const created = stored.Value();
    if (!created)
        co_return stored;
    if (!user.IsCurrent())
        co_return SessionErrors::Ended(); // Nobody else sends the file.
    Drafts::NoteMade(draft, created->Id);
    auto const copy = Drafts::MediaOf(Drafts::Load(draft));
    bool const hasCopy = copy.Type != Media::MediaType::None; // There may have been no room for it.
    auto const uploader = co_await Media::MediaUploader::Create(
        created->Id, hasCopy ? copy : media,
        [this, created] { return GetMessageFile(created->ConversationId, created->Id); },
        [this, created] { return ConfirmMediaUpload(created); }, hasCopy ? "" : _config.CachingSettings.GetTempFile());
    auto const error = uploader.HasError() ? uploader.Error() : co_await uploader.Value()->Upload();
    if (error || !user.IsCurrent())
        co_return error ? error : stored;
    created->File = uploader.Value()->File();
    _active.AddOrModifyMessage(created);
    Analytics.MessageSent(*message);
    co_return stored;
}

Task<ErrorPtr> ConversationManager::DeleteMessage(MessagePtr message, bool hardDelete)
{
    if (!message)
        co_return Error::InvalidParameters();
    if (!_active.Is(message->ConversationId))
        co_return Error::ConversationMessageWrongConversation();
    auto const user = _user.Hold();
    if (auto const error = co_await _api->DeleteMessage(message); error || !user.IsCurrent())
        co_return error;
    Drafts::RenewKeys();
    if (hardDelete) {
        _active.RemoveMessage(message->Id);
    } else {
        auto const deleted = std::make_shared<Message>(*message);
        deleted->IsDeleted = true;
        _active.AddOrModifyMessage(deleted);
    }
    co_return nullptr;
}

// ---- Members

Task<Result<ConversationMemberPtr>> ConversationManager::AddOrModifyMember(ConversationMemberPtr member)
{
    if (!member)
        co_return Error::ConversationMemberInvalid();
    auto const conversation = _active.Get();
    if (member->ConversationId != conversation->Id)
        co_return Error::ConversationMemberWrongConversation();
    auto const user = _user.Hold();
    Result<ConversationMemberPtr> stored = member;
    if (!conversation->Id.empty() && !member->IsDeleted)
        stored = co_await _api->AddOrModifyMember(member);
    else if (!conversation->Id.empty())
        if (auto const error = co_await _api->DeleteMember(member->ConversationId, member->Id))
            co_return error;
    if (!stored.HasError() && user.IsCurrent()) {
        _list.Guard.OnChanged();
        _active.AddOrModifyMember(conversation, member);
    }
    co_return stored;
}

Task<Result<ConversationManager::MemberList>> ConversationManager::AddOrModifyMembers(MemberList members)
{
    std::erase(members, nullptr);
    if (members.empty())
        co_return Error::ConversationMemberInvalid();
    std::erase_if(members, [](ConversationMemberPtr const& member) { return member->IsDeleted; });
    if (members.empty())
        co_return Error::ConversationMembersDeleteNotSupported();
    auto const conversation = _active.Get();
    if (std::ranges::any_of(members, [&](auto const& member) { return member->ConversationId != conversation->Id; }))
        co_return Error::ConversationMemberWrongConversation();
    auto const user = _user.Hold();
    auto const stored = conversation->Id.empty() ? Result<MemberList>(members)
                                                 : co_await _api->AddOrModifyMembers(conversation->Id, members);
    if (!user.IsCurrent())
        co_return stored;
    for (auto const& member : stored.Value())
        _active.AddOrModifyMember(conversation, member);
    co_return stored;
}

Task<Result<ConversationManager::MemberList>> ConversationManager::BeginGroup(MemberList members)
{
    ClearActiveConversation();
    _active.Get()->Type = ConversationTypes::Group;
    return AddOrModifyMembers(std::move(members));
}

ConversationManager& Manager() { return Services::Need<ConversationManager>(); }

void ShowChatError(ErrorPtr const& error, char const* position)
{
    Shell::PopupManager::Error(error);
    Manager().Analytics.LogError(Manager().ActiveConversation(), error, {{"position", position}});
}

}
