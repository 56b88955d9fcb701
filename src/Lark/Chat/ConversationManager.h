#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Chat/Conversation.h"
#include "Lark/Chat/ConversationAPI.h"
#include "Lark/Chat/ConversationAnalytics.h"
#include "Lark/Chat/ConversationRouter.h"
#include "Lark/Media/MediaData.h"
#include "Lark/Shell/Services.h"

namespace Lark::ServerEvents {
class EventService;
}

namespace Lark::Shell {
class AppConfig;
class FocusManager;
}

namespace Lark::Chat {

// The conversations of the signed-in user, and the one that is open on the screen with its messages, media and members.
// The event server keeps them current; what the user does here shows at once.
class ConversationManager final : public IAppService, public Trackable {
public:
    using ConversationList = std::vector<ConversationPtr>;
    using MessageList = std::vector<MessagePtr>;
    using MemberList = std::vector<ConversationMemberPtr>;

    static constexpr int MaximumGroupSize = 512;

    ConversationManager(Api::ISession& session, Shell::AppConfig const& config, ServerEvents::EventService& events,
        std::unique_ptr<ConversationAPI> api, Analytics::AnalyticsService& analytics,
        Shell::FocusManager& focusManager);

    Event<ConversationPtr const&> OnActiveConversationUpdated;
    Event<ConversationList const&> OnConversationsUpdated;
    Event<MessageList const&> OnMessagesUpdated;
    Event<MessageList const&> OnMediaUpdated;
    Event<MemberList const&> OnMembersUpdated;

    ConversationList const& Conversations() const { return _conversations; }
    int64_t TotalUnreadCount() const; // Without those that are muted.
    bool IsMuted(std::string const& conversationId) const;

    // Never none: an empty conversation while none is open, and while a group is being made.
    ConversationPtr const& ActiveConversation() const { return _active; }
    bool IsActiveConversation(std::string const& conversationId) const { return _active->Id == conversationId; }
    // Of the active conversation; none without one.
    MessagePager* Messages() const { return _messages.Get(); }
    MessagePager* Media() const { return _media.Get(); }
    MemberPager* Members() const { return _members.Get(); }

    ConversationRouter const Router;
    ConversationAnalytics const Analytics;

    Task<Result<ConversationList>> SyncConversations();

    // Forced, its messages, media and members are fetched anew.
    Task<Result<ConversationPtr>> ChangeActiveConversation(std::string id, bool forceRefresh);
    Task<Result<ConversationPtr>> RefreshActiveConversation(bool forceRefresh);
    void SetActiveConversation(ConversationPtr conversation, bool forceRefresh);
    void ClearActiveConversation();
    Task<Result<ConversationPtr>> SyncActiveConversation(); // Makes it on the server, or saves it there.
    Task<ErrorPtr> DeleteOrLeaveActiveConversation(bool leave);
    void InjectViewerToActiveConversation(ConversationViewer const& viewer);

    // Shows the conversation with that golfer; the two have one.
    Task<Result<ConversationPtr>> OpenConversation(int64_t userId, bool clearRouteHistory);
    void OpenConversation(ConversationPtr const& conversation, bool clearRouteHistory);
    void OpenConversation(std::string const& conversationId, bool clearRouteHistory);
    Task<Result<ConversationPtr>> GameConversationCreate(int64_t gameId)
    {
        return _api->GameConversationCreate(gameId);
    }
    Task<Result<ConversationPtr>> GameConversationJoin(int64_t gameId) { return _api->GameConversationJoin(gameId); }

    // Of the active conversation. A deleted member leaves it.
    Task<Result<ConversationMemberPtr>> AddOrModifyMember(ConversationMemberPtr member);
    Task<Result<MemberList>> AddOrModifyMembers(MemberList members);

    Task<Result<MessagePtr>> AddOrModifyMessage(MessagePtr message);
    // A photo or video. Nothing stays of the message when the file can't be sent.
    Task<Result<MessagePtr>> CreateMediaMessage(MessagePtr message, Media::MediaData mediaData);
    // A hard deletion takes the message out of the list; otherwise it stays there as deleted.
    Task<ErrorPtr> DeleteMessage(MessagePtr message, bool hardDelete);
    Task<Result<Media::MediaFile>> GetMessageFile(std::string conversationId, std::string messageId);
    Task<Result<Media::MediaFile>> ConfirmMediaUpload(MessagePtr message);

    Task<Result<Media::MediaFile>> GetIcon(std::string conversationId) { return _api->GetIcon(conversationId); }
    Task<Result<Media::MediaFile>> ConfirmIconUpload(std::string conversationId);

private:
    // Pages of the active conversation, told of through an event of this manager.
    template<typename Pager>
    class Pages {
    public:
        template<typename T>
        void Set(std::unique_ptr<Pager> pager, Event<std::vector<T> const&> const& event)
        {
            _pager = std::move(pager);
            // Who listens may close the conversation, and the pages with it.
            _updated = _pager->OnDataUpdated.Add([&event](std::vector<T> const& data) { event(std::vector(data)); });
        }
        void Clear() { _pager.reset(); }
        Pager* Get() const { return _pager.get(); }

    private:
        std::unique_ptr<Pager> _pager;
        Subscription _updated;
    };

    int64_t ViewerId() const;
    void OnAuthenticated(Api::SessionData const& session);
    void OnFocusChanged(bool hasFocus);
    void Listen();
    void TakeMessage(MessagePtr const& message);
    void TakeMember(ConversationMemberPtr const& member);

    ConversationPtr Find(std::string const& conversationId) const;
    bool HasMissed(ConversationPtr const& conversation) const;
    Task<Result<ConversationPtr>> FetchConversationById(std::string id);
    void AddOrModifyConversationLocally(ConversationPtr const& conversation);
    void RefreshActivePages(bool forceRefresh);
    void AddOrModifyMessageLocally(MessagePtr const& message);
    bool TryToSetLastMessage(ConversationPtr const& conversation, MessagePtr const& message) const;
    void RemoveMessageLocally(MessagePager* pager, MessagePtr const& message) const;
    void AddOrModifyMemberLocally(ConversationPtr const& conversation, ConversationMemberPtr const& member);

    Api::ISession& _session;
    Shell::AppConfig const& _config;
    ServerEvents::EventService& _events;
    std::unique_ptr<ConversationAPI> _api;
    int64_t _ownerId = 0; // Whose conversations these are.
    ConversationPtr _active = Conversation::Empty();
    ConversationList _conversations; // As the server orders them, later ones behind.
    Pages<MessagePager> _messages; // Newest first.
    Pages<MessagePager> _media;
    Pages<MemberPager> _members;
    std::optional<DateTime> _focusLostAt;
    Subscriptions _stream;
    Subscriptions _subscriptions;
};

}
