/*
 * Keeps the signed-in user's conversations and the one that is open, with its pages of messages,
 * media and members. Server events, fetched data and the user's own changes are merged by the
 * methods ending in Locally, which then tell the listeners. The open conversation may be the same
 * object as its entry in the list or a separate one, so changes often have to reach both. An empty
 * Id on it means that no stored conversation is open, for instance while a new group is being put
 * together.
 */
#include "Lark/Chat/ConversationManager.h"

#include <algorithm>
#include <numeric>

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Device/Clock.h"
#include "Lark/Api/Session.h"
#include "Lark/Media/MediaUploader.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/ServerEvents/Message.h"
#include "Lark/Shell/AppConfig.h"
#include "Lark/Shell/FocusManager.h"

namespace Lark::Chat {

using Media::MediaFile;

namespace {

constexpr char EventTypeConversation[] = "conversation";
constexpr char EventTypeConversationNew[] = "conversationMemberAdded";
constexpr char EventTypeConversationMember[] = "conversationMember";
constexpr char EventTypeConversationMessage[] = "conversationMessage";

auto HasId(std::string const& id)
{
    // Keeps a reference to the id, so the predicate must not outlive that string. IsMember copies
    // its number instead.
    return [&id](auto const& item) { return item && item->Id == id; };
}
auto IsMember(int64_t id)
{
    return [id](auto const& member) { return member && member->Id == id; };
}

// By the time when it was written, newest first. What is older than all that was fetched comes with its own page.
void Place(MessagePager& pager, MessagePtr const& message)
{
    // An edited or repeated message takes the place of the one with its Id and goes no further.
    if (!message->Id.empty() && pager.TryReplaceItem(message, HasId(message->Id)))
        return;
    // Without an Id, a time or anything to compare with, no position can be worked out.
    if (message->Id.empty() || message->CreatedAt.IsDefault() || pager.Data().empty()) {
        pager.AddItem(message);
        return;
    }
    auto const isOlder = [&message](MessagePtr const& other) {
        // At equal times Seq decides: 7 is older than 8.
        return other && std::pair(other->CreatedAt, other->Seq) < std::pair(message->CreatedAt, message->Seq);
    };
    // With messages of 10:05 and 10:03 loaded and more pages to come, one of 10:04 is placed by
    // the 10:03 one, while one of 10:01 is left out. When no page is left, that one goes last.
    if (!pager.HasNext() || std::ranges::any_of(pager.Data(), isOlder))
        pager.InsertByPredicateOrLast(message, isOlder);
}

}

ConversationManager::ConversationManager(Api::ISession& session, Shell::AppConfig const& config,
    ServerEvents::EventService& events, std::unique_ptr<ConversationAPI> api, Analytics::AnalyticsService& analytics,
    Shell::FocusManager& focusManager)
    : Router(), Analytics(analytics), _session(session), _config(config), _events(events), _api(std::move(api))
{
    _subscriptions += focusManager.OnFocus.Add([this](bool hasFocus) { OnFocusChanged(hasFocus); });
    _subscriptions += _session.OnAuthenticated.Add([this](Api::SessionData const& data) { OnAuthenticated(data); });
    // Only the events stop here. The list is emptied when OnAuthenticated finds another owner.
    _subscriptions += _session.AddLogOutRequested([this] {
        _stream.Clear();
        return Task<>::Completed();
    });
    // A session that began before this object existed isn't announced again, so its data is taken
    // here.
    OnAuthenticated(_session.Data());
}

int64_t ConversationManager::ViewerId() const { return _session.Data().UserId; }

void ConversationManager::OnAuthenticated(Api::SessionData const& session)
{
    // The former listeners must go first. They belong to the former user's endpoint, and if the
    // same user signs in again, a second set would handle each event twice.
    _stream.Clear();
    auto const owner = session.IsValid() ? session.UserId : 0;
    // The same user keeps the list and the open conversation. An invalid session counts as owner
    // 0, which empties both and starts no listening.
    if (std::exchange(_ownerId, owner) != owner) {
        ClearActiveConversation();
        _conversations.clear();
        OnConversationsUpdated(_conversations);
    }
    if (owner != 0)
        Listen();
}

// After a while away, something may have been missed.
void ConversationManager::OnFocusChanged(bool hasFocus)
{
    auto const now = Device::Clock::Get().UtcNow();
    // After 50 seconds away the open conversation is fetched anew, after 30 it isn't. Focus gained
    // without a recorded loss also refreshes.
    if (!hasFocus)
        _focusLostAt = now;
    else if (!_focusLostAt || now - *_focusLostAt > TimeSpan::FromSeconds(45))
        TaskUtils::Forget(RefreshActiveConversation(true));
}

// ---- Live events

void ConversationManager::Listen()
{
    auto const endpoint = "sse/user/" + std::to_string(ViewerId());
    auto const takeConversation = [this](ServerEvents::Message const& event) {
        auto const conversation = event.TryGetData<Conversation>();
        if (!conversation)
            return;
        // The open conversation comes first: this raises its LastSeenSeq, so the same object
        // doesn't enter the list as unread.
        if (IsActiveConversation(conversation->Id))
            SetActiveConversation(conversation, false);
        AddOrModifyConversationLocally(conversation);
    };
    _stream += _events.AddEventListener(endpoint, EventTypeConversation, takeConversation);
    _stream += _events.AddEventListener(endpoint, EventTypeConversationNew, takeConversation);
    _stream += _events.AddEventListener(endpoint, EventTypeConversationMember,
        [this](ServerEvents::Message const& event) { TakeMember(event.TryGetData<ConversationMember>()); });
    _stream += _events.AddEventListener(endpoint, EventTypeConversationMessage,
        [this](ServerEvents::Message const& event) { TakeMessage(event.TryGetData<Message>()); });
    // Fetched at once and again when the connection first opens, as events may have been missed
    // until then. A retry doesn't fetch the list.
    TaskUtils::Forget(SyncConversations());
    _stream += _events.AddConnectionOpenedListener(endpoint, [this](bool isRetry) {
        if (!isRetry)
            TaskUtils::Forget(SyncConversations());
    });
}

void ConversationManager::TakeMessage(MessagePtr const& message)
{
    if (!message)
        return;
    // Must be checked before the message is added below, since that raises LastSeenSeq to this Seq
    // and the server would never be told.
    if (IsActiveConversation(message->ConversationId) && message->Seq > _active->Viewer.LastSeenSeq)
        TaskUtils::Forget(_api->MarkLastSeen(message));
    AddOrModifyMessageLocally(message);
    // Adding a message doesn't add its conversation to the list, so an unlisted one is fetched
    // whole.
    if (!Find(message->ConversationId))
        TaskUtils::Forget(FetchConversationById(message->ConversationId));
}

void ConversationManager::TakeMember(ConversationMemberPtr const& member)
{
    if (!member)
        return;
    bool const isViewer = member->Id == ViewerId();
    // Done before the lookup, because the open conversation need not be in the list.
    if (isViewer && member->IsDeleted && IsActiveConversation(member->ConversationId))
        ClearActiveConversation();
    auto const conversation = Find(member->ConversationId);
    if (!conversation)
        return;
    AddOrModifyMemberLocally(conversation, member);
    if (!isViewer)
        return;
    // A copy is changed, because the old values are needed for comparison. If they were edited in
    // place, IsSame would find no difference and nobody would be told. LastSeenSeq is carried
    // over, as a member doesn't have one.
    auto viewer = conversation->Viewer;
    viewer.ConversationId = member->ConversationId;
    viewer.IsAdmin = member->IsAdmin;
    viewer.IsConversationMuted = member->IsConversationMuted;
    if (IsActiveConversation(conversation->Id)) {
        InjectViewerToActiveConversation(viewer);
    } else if (!conversation->Viewer.IsSame(viewer)) {
        conversation->Viewer = viewer;
        OnConversationsUpdated(_conversations);
    }
}

// ---- The list

int64_t ConversationManager::TotalUnreadCount() const
{
    return std::accumulate(_conversations.begin(), _conversations.end(), int64_t(0),
        [](int64_t count, ConversationPtr const& conversation) {
            // With 3 and 2 unread and a muted conversation with 10, the total is 5.
            return conversation->Viewer.IsConversationMuted ? count : count + conversation->UnreadCount();
        });
}

bool ConversationManager::IsMuted(std::string const& conversationId) const
{
    auto const conversation = Find(conversationId);
    return conversation && conversation->Viewer.IsConversationMuted;
}

ConversationPtr ConversationManager::Find(std::string const& conversationId) const
{
    auto const found = std::ranges::find_if(_conversations, HasId(conversationId));
    return found == _conversations.end() ? nullptr : *found;
}

Task<Result<ConversationManager::ConversationList>> ConversationManager::SyncConversations()
{
    // Remembered because another user may sign in during the request. The answer is then returned,
    // but the list stays untouched.
    auto const owner = ViewerId();
    auto conversations = co_await _api->GetConversations();
    if (conversations.HasError() || owner != ViewerId())
        co_return conversations;
    std::erase(conversations.Value(), nullptr);
    _conversations = conversations.Value();
    auto const active = std::ranges::find_if(_conversations, HasId(_active->Id));
    // Kept as a pointer of its own, because listeners called below may change the list and so
    // invalidate the iterator.
    auto const missed = active != _conversations.end() && HasMissed(*active) ? *active : nullptr;
    // If nothing was missed, the open object replaces the fetched one, so the list and the open
    // conversation share it and later changes reach both.
    if (active != _conversations.end() && !missed)
        *active = _active;
    OnConversationsUpdated(_conversations);
    // A missed conversation is opened anew with fresh pages, and one that has gone from the list
    // is closed. An unsaved group, having no Id, stays open.
    if (missed)
        SetActiveConversation(missed, true);
    else if (!_active->Id.empty() && !Find(_active->Id))
        ClearActiveConversation();
    co_return conversations;
}

// Whether more was said in the open conversation than came here, while there was no network for instance.
bool ConversationManager::HasMissed(ConversationPtr const& conversation) const
{
    auto const lastSeq = [](Conversation const& one) { return one.LastMessage ? one.LastMessage->Seq : 0; };
    // A fetched Seq of 20 against 17 here means that messages are missing. A page that failed to
    // load counts too, so the next sync replaces it.
    return lastSeq(*conversation) > lastSeq(*_active) || (_messages.Get() && _messages.Get()->HasError());
}

Task<Result<ConversationPtr>> ConversationManager::FetchConversationById(std::string id)
{
    auto const conversation = co_await _api->GetConversation(id);
    AddOrModifyConversationLocally(conversation.Value());
    co_return conversation;
}

void ConversationManager::AddOrModifyConversationLocally(ConversationPtr const& conversation)
{
    if (!conversation)
        return;
    if (conversation->IsDeleted) {
        // Listeners are told only if something was removed, so a deletion that comes twice is
        // announced once.
        if (std::erase_if(_conversations, HasId(conversation->Id)) > 0)
            OnConversationsUpdated(_conversations);
        return;
    }
    if (conversation->Viewer.Id != ViewerId())
        return; // Meant for somebody who was signed in before.
    auto const listed = std::ranges::find_if(_conversations, HasId(conversation->Id));
    if (listed == _conversations.end()) {
        // An empty list of references proves nothing and is let through. Only a filled one that
        // lacks the user keeps a new conversation out.
        auto const& members = conversation->MemberRefs;
        if (!members.empty() && std::ranges::find(members, ViewerId(), &ConversationMemberRef::Id) == members.end())
            return;
        _conversations.push_back(conversation);
    } else {
        auto const former = (*listed)->LastMessage;
        auto& latest = conversation->LastMessage;
        // An answer can be older than the events that overtook it. If Seq 12 is already listed and
        // the answer ends at 11, then 12 stays as the last message.
        if (former && latest && std::pair(former->Seq, former->CreatedAt) > std::pair(latest->Seq, latest->CreatedAt))
            latest = former;
        *listed = conversation;
    }
    OnConversationsUpdated(_conversations);
}

// ---- The active conversation

Task<Result<ConversationPtr>> ConversationManager::ChangeActiveConversation(std::string id, bool forceRefresh)
{
    auto const owner = ViewerId();
    auto const conversation = co_await FetchConversationById(id);
    // The fetch has already updated the list. The conversation is opened only if the user who
    // asked is still signed in.
    if (!conversation.HasError() && owner == ViewerId())
        SetActiveConversation(conversation.Value(), forceRefresh);
    co_return conversation;
}

Task<Result<ConversationPtr>> ConversationManager::RefreshActiveConversation(bool forceRefresh)
{
    // An unsaved group exists only here, so there is nothing to fetch.
    if (_active->Id.empty())
        return Task<Result<ConversationPtr>>::FromValue(Error::ActiveConversationInvalid());
    return ChangeActiveConversation(_active->Id, forceRefresh);
}

void ConversationManager::SetActiveConversation(ConversationPtr conversation, bool forceRefresh)
{
    if (!conversation || conversation->IsDeleted) {
        ClearActiveConversation();
        return;
    }
    // Must be compared before the assignment below, which has to come before the pages because
    // their pagers use the Id of _active. Another conversation always gets new pages, even without
    // forceRefresh.
    bool const isOther = _active->Id != conversation->Id;
    _active = conversation;
    RefreshActivePages(forceRefresh || isOther);
    OnActiveConversationUpdated(conversation);
    // The server learns it from the request for the messages.
    auto const lastSeq = conversation->LastMessage ? conversation->LastMessage->Seq : 0;
    // Opening counts as reading: with Seq 15 and 12 seen, 15 is now seen and UnreadCount falls to
    // 0. Listeners of the open conversation were called before this and still saw 12.
    if (conversation->Viewer.LastSeenSeq < lastSeq) {
        conversation->Viewer.LastSeenSeq = lastSeq;
        OnConversationsUpdated(_conversations);
    }
}

void ConversationManager::RefreshActivePages(bool forceRefresh)
{
    // Without force, existing pagers stay with everything they have loaded, and only absent ones
    // are made.
    if (forceRefresh || !_messages.Get()) {
        _messages.Set(_api->GetMessagePager(_active->Id), OnMessagesUpdated);
        TaskUtils::Forget(_messages.Get()->Next());
    }
    if (forceRefresh || !_media.Get())
        _media.Set(_api->GetMediaPager(_active->Id), OnMediaUpdated); // Fetched by who shows them.
    if (forceRefresh || !_members.Get()) {
        _members.Set(_api->GetMembersPager(_active->Id), OnMembersUpdated);
        TaskUtils::Forget(_members.Get()->Next());
    }
}

void ConversationManager::ClearActiveConversation()
{
    // An empty conversation instead of null lets the other methods read its Id without a check.
    _active = Conversation::Empty();
    _messages.Clear();
    _media.Clear();
    _members.Clear();
    OnActiveConversationUpdated(_active);
}

Task<Result<ConversationPtr>> ConversationManager::SyncActiveConversation()
{
    // Held during the request, because _active may be replaced before the answer comes.
    auto const sent = _active;
    bool const isNew = sent->Id.empty();
    auto const conversation = co_await _api->CreateOrModifyConversation(sent);
    if (conversation.HasError())
        co_return conversation;
    if (isNew)
        Analytics.ConversationCreated(conversation.Value());
    // Unsaved conversations all have an empty Id, so a new one is recognised by its pointer and a
    // stored one by its Id. If it was left meanwhile, only the list takes the answer.
    if (isNew ? _active == sent : IsActiveConversation(sent->Id)) // Nobody has left it meanwhile.
        SetActiveConversation(conversation.Value(), isNew);
    AddOrModifyConversationLocally(conversation.Value());
    co_return conversation;
}

Task<ErrorPtr> ConversationManager::DeleteOrLeaveActiveConversation(bool leave)
{
    // Keeps the object for the steps after the request, when another conversation may be open.
    auto const conversation = _active;
    if (conversation->Id.empty())
        co_return Error::ActiveConversationInvalid();
    auto const error = co_await (
        leave ? _api->DeleteMember(conversation->Id, ViewerId()) : _api->DeleteConversation(conversation->Id));
    if (error)
        co_return error;
    Analytics.ConversationDeletedOrLeft(conversation, leave);
    // This mark makes AddOrModifyConversationLocally remove the conversation from the list instead
    // of adding it.
    conversation->IsDeleted = true;
    if (IsActiveConversation(conversation->Id))
        ClearActiveConversation();
    AddOrModifyConversationLocally(conversation);
    co_return nullptr;
}

void ConversationManager::InjectViewerToActiveConversation(ConversationViewer const& viewer)
{
    auto const listed = Find(_active->Id);
    // If the list holds the same object, one change serves both and the second comparison below
    // finds nothing to do. If it holds a separate object, that one is changed and announced on its
    // own.
    if (!_active->Viewer.IsSame(viewer)) {
        bool const isListed = listed == _active;
        _active->Viewer = viewer;
        OnActiveConversationUpdated(ConversationPtr(_active));
        if (isListed)
            OnConversationsUpdated(_conversations);
    }
    if (listed && !listed->Viewer.IsSame(viewer)) {
        listed->Viewer = viewer;
        OnConversationsUpdated(_conversations);
    }
}

// ---- Opening

Task<Result<ConversationPtr>> ConversationManager::OpenConversation(int64_t userId, bool clearRouteHistory)
{
    // User ids start at 1, so nothing is sent for 0 or a negative number.
    if (userId < 1)
        co_return Error::ConversationMemberInvalid();
    auto const conversation =
        co_await _api->CreateOrModifyConversation(Conversation::PrivateConversation({.Id = userId}));
    if (conversation.HasError())
        conversation.Error()->DebugLog("ConversationManager::OpenConversation: ");
    else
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

// False when the conversation has a newer one, or this one already.
bool ConversationManager::TryToSetLastMessage(ConversationPtr const& conversation, MessagePtr const& message) const
{
    auto const& last = conversation->LastMessage;
    // After Seq 7, a message with Seq 6 is refused. Seq 7 with another text is taken, so an edit
    // or a deletion of the last message still shows.
    if (last && (last->IsSame(*message) || last->Seq > message->Seq))
        return false;
    conversation->LastMessage = message;
    return true;
}

void ConversationManager::AddOrModifyMessageLocally(MessagePtr const& message)
{
    if (!message || message->ConversationId.empty())
        return;
    auto const listed = Find(message->ConversationId);
    bool const isActive = IsActiveConversation(message->ConversationId);
    if (isActive && TryToSetLastMessage(_active, message)) {
        OnActiveConversationUpdated(ConversationPtr(_active));
        if (listed == _active)
            OnConversationsUpdated(_conversations);
    }
    // When both are one object, the block above has already set the message, so this returns false
    // and the listeners aren't called twice.
    if (listed && TryToSetLastMessage(listed, message))
        OnConversationsUpdated(_conversations);
    // Asked again, because the listeners above may have opened another conversation or closed this
    // one.
    if (!IsActiveConversation(message->ConversationId) || !_messages.Get())
        return;

    auto const& messages = _messages.Get()->Data();
    // What is needed from the found item is copied into flags now. The steps below mark it as
    // deleted or change the pager, after which neither the item nor the iterator tells the former
    // state.
    auto const found = std::ranges::find_if(messages, HasId(message->Id));
    bool const isKnown = found != messages.end();
    bool const wasDeleted = isKnown && (*found)->IsDeleted;
    if (message->IsDeleted) {
        // A deleted message stays in its place and is only marked, so the list doesn't close up
        // around it.
        for (auto const& item : messages) {
            if (item && item->Id == message->Id)
                item->IsDeleted = true;
        }
        // The pager doesn't notice a change inside its items, so the listeners are told from here.
        OnMessagesUpdated(MessageList(messages));
    } else {
        Place(*_messages.Get(), message);
    }
    if (message->HasMedia() && _media.Get()) {
        // The user's own changes come twice: from here and from the server.
        if (message->IsDeleted) {
            RemoveMessageLocally(_media.Get(), message);
            // For a loaded message, the first deletion takes the count from 5 to 4. The second
            // finds it marked already and leaves 4.
            if (!wasDeleted && _active->MediaCount > 0)
                --_active->MediaCount;
        } else {
            Place(*_media.Get(), message);
            // An edit of a loaded message replaces it and isn't counted again.
            if (!isKnown)
                ++_active->MediaCount;
        }
    }
    // A message that arrives in the open conversation counts as seen. The copy keeps the old value
    // in place for the comparison in InjectViewerToActiveConversation.
    if (auto viewer = _active->Viewer; viewer.LastSeenSeq < message->Seq) {
        viewer.LastSeenSeq = message->Seq;
        InjectViewerToActiveConversation(viewer);
    }
}

void ConversationManager::RemoveMessageLocally(MessagePager* pager, MessagePtr const& message) const
{
    if (pager)
        pager->RemoveAll(HasId(message->Id));
}

Task<Result<MessagePtr>> ConversationManager::AddOrModifyMessage(MessagePtr message)
{
    if (!message)
        co_return Error::ConversationMessageInvalid();
    if (_active->Id.empty())
        co_return Error::ActiveConversationInvalid();
    // Fills in the caller's own object. A message that already names a conversation keeps it, even
    // if another one is open.
    if (message->ConversationId.empty())
        message->ConversationId = _active->Id;
    auto const stored = co_await _api->AddOrModifyMessage(message);
    AddOrModifyMessageLocally(stored.Value());
    Analytics.MessageSent(*message);
    co_return stored;
}

Task<Result<MessagePtr>> ConversationManager::CreateMediaMessage(MessagePtr message, Media::MediaData mediaData)
{
    if (!message)
        co_return Error::ConversationMessageInvalid();
    if (_active->Id.empty())
        co_return Error::ActiveConversationInvalid();
    message->ConversationId = _active->Id;
    // The message is stored before its file, because the upload needs the Id that the server gives
    // it.
    auto const stored = co_await _api->AddOrModifyMessage(message);
    auto const created = stored.Value();
    if (!created)
        co_return stored;

    // Both callbacks hold the created message themselves, so they still reach the right
    // conversation if the user opens another one during the upload.
    auto const uploader = co_await Media::MediaUploader::Create(
        created->Id, mediaData, [this, created] { return GetMessageFile(created->ConversationId, created->Id); },
        [this, created] { return ConfirmMediaUpload(created); }, _config.CachingSettings.GetTempFile());
    auto error = uploader.Error();
    if (!error)
        error = co_await uploader.Value()->Upload();
    if (error) {
        // A message without its file is of no use, so it is withdrawn from the server. It may
        // already be in the pages through its live event, hence the removal here.
        TaskUtils::Forget(_api->DeleteMessage(created));
        if (IsActiveConversation(created->ConversationId))
            RemoveMessageLocally(_messages.Get(), created);
        co_return error;
    }
    // Set before the message is added, so that it appears with its file and can be recognised as
    // media.
    created->File = uploader.Value()->File();
    Analytics.MessageSent(*message);
    AddOrModifyMessageLocally(created);
    co_return created;
}

Task<ErrorPtr> ConversationManager::DeleteMessage(MessagePtr message, bool hardDelete)
{
    if (!message)
        co_return Error::InvalidParameters();
    if (!IsActiveConversation(message->ConversationId))
        co_return Error::ConversationMessageWrongConversation();
    if (auto const error = co_await _api->DeleteMessage(message))
        co_return error;
    // The request to the server is the same in both cases. The flag only decides whether the
    // message vanishes from the loaded messages or stays there marked as deleted.
    if (hardDelete) {
        RemoveMessageLocally(_messages.Get(), message);
    } else {
        // The given message may be the very object in the pager or the last message of the
        // conversation. Marking a copy keeps the former state readable, so the change is noticed
        // and MediaCount is lowered.
        auto const deleted = std::make_shared<Message>(*message);
        deleted->IsDeleted = true;
        AddOrModifyMessageLocally(deleted);
    }
    co_return nullptr;
}

Task<Result<MediaFile>> ConversationManager::GetMessageFile(std::string conversationId, std::string messageId)
{
    return _api->GetMessageFile(conversationId, messageId);
}

Task<Result<MediaFile>> ConversationManager::ConfirmMediaUpload(MessagePtr message)
{
    if (!message)
        return Task<Result<MediaFile>>::FromValue(Error::InvalidParameters());
    return _api->ConfirmMediaUpload(message->ConversationId, message->Id);
}

// ---- Members

void ConversationManager::AddOrModifyMemberLocally(
    ConversationPtr const& conversation, ConversationMemberPtr const& member)
{
    if (!conversation || !member)
        return;
    bool const isActive = IsActiveConversation(conversation->Id);
    bool const isNewGroup = conversation->Id.empty();
    // They tell who was counted: the user's own changes come twice, from here and from the server.
    auto& references = conversation->MemberRefs;
    // Worked out before the references change, since removing the last one would make the list
    // look as if it had never been filled.
    bool const isCounted = isNewGroup || !references.empty();
    // When the user is the one removed, the whole conversation goes: it is marked, closed if open,
    // and taken out of the list.
    if (member->IsDeleted && member->Id == ViewerId()) {
        conversation->IsDeleted = true;
        if (isActive)
            ClearActiveConversation();
        AddOrModifyConversationLocally(conversation);
    } else if (member->IsDeleted) {
        auto const isMember = [&](ConversationMemberRef const& other) { return other.Id == member->Id; };
        // With references, a repeated removal erases nothing and the count stays. Without them
        // nobody can be checked, so the removal is counted, but never below 0.
        if (std::erase_if(references, isMember) > 0 || !isCounted)
            conversation->MemberCount = std::max(conversation->MemberCount - 1, 0);
        if (isActive && _members.Get())
            _members.Get()->RemoveAll(IsMember(member->Id));
    } else {
        // A member who is already referenced is not counted twice. Without references an added
        // member changes no count, as there is no telling whether the server's number includes
        // them.
        if (isCounted && std::ranges::find(references, member->Id, &ConversationMemberRef::Id) == references.end()) {
            references.push_back({.Id = member->Id});
            ++conversation->MemberCount;
        }
        if (isActive && !_members.Get())
            _members.Set(std::make_unique<MemberPager>("", MaximumGroupSize, 3), OnMembersUpdated); // Nothing to fetch.
        // Runs for known members too, so a changed role or mute setting reaches the page.
        if (isActive)
            _members.Get()->AddOrReplaceItem(member, IsMember(member->Id));
    }
}

Task<Result<ConversationMemberPtr>> ConversationManager::AddOrModifyMember(ConversationMemberPtr member)
{
    if (!member)
        co_return Error::ConversationMemberInvalid();
    // Held over the requests, so the change goes to the conversation it was made for, even if
    // another is opened meanwhile.
    auto const conversation = _active;
    if (member->ConversationId != conversation->Id)
        co_return Error::ConversationMemberWrongConversation();
    // A group without an Id isn't on the server yet. Its members are collected here and go along
    // when SyncActiveConversation sends the conversation.
    if (conversation->Id.empty()) {
        AddOrModifyMemberLocally(conversation, member);
        co_return member;
    }
    if (member->IsDeleted) {
        if (auto const error = co_await _api->DeleteMember(member->ConversationId, member->Id))
            co_return error;
        AddOrModifyMemberLocally(conversation, member);
        co_return member;
    }
    auto const stored = co_await _api->AddOrModifyMember(member);
    // A refused change is not applied here, so the page keeps what it had.
    if (!stored.HasError())
        AddOrModifyMemberLocally(conversation, member);
    co_return stored;
}

Task<Result<ConversationManager::MemberList>> ConversationManager::AddOrModifyMembers(MemberList members)
{
    std::erase(members, nullptr);
    if (members.empty())
        co_return Error::ConversationMemberInvalid();
    // Removals are dropped from a mixed list and the others go on. Only a list made up of nothing
    // else is an error.
    std::erase_if(members, [](ConversationMemberPtr const& member) { return member->IsDeleted; });
    if (members.empty())
        co_return Error::ConversationMembersDeleteNotSupported();
    auto const conversation = _active;
    // One member of another conversation stops the whole call before anything is sent.
    if (std::ranges::any_of(members, [&](auto const& member) { return member->ConversationId != conversation->Id; }))
        co_return Error::ConversationMemberWrongConversation();
    // For an unsaved group the given members are themselves the result, and no request is made.
    auto const stored = conversation->Id.empty() ? Result<MemberList>(members)
                                                 : co_await _api->AddOrModifyMembers(conversation->Id, members);
    for (auto const& member : stored.Value())
        AddOrModifyMemberLocally(conversation, member);
    co_return stored;
}

// ---- The icon

Task<Result<MediaFile>> ConversationManager::ConfirmIconUpload(std::string conversationId)
{
    auto const icon = co_await _api->ConfirmIconUpload(conversationId);
    if (icon.HasError())
        co_return icon;
    if (IsActiveConversation(conversationId)) {
        _active->Icon = icon.Value();
        // Opening the same conversation again without force announces the new icon and keeps the
        // loaded pages.
        SetActiveConversation(_active, false);
    }
    // The listed entry may be a separate object, so it gets the icon too. If it is the same one,
    // this just tells the listeners of the list.
    if (auto const conversation = Find(conversationId)) {
        conversation->Icon = icon.Value();
        AddOrModifyConversationLocally(conversation);
    }
    co_return icon;
}

}
