#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Chat/Services/ActiveConversation.h"
#include "Lark/Chat/Services/ConversationAnalytics.h"
#include "Lark/Chat/Services/ConversationList.h"
#include "Lark/Chat/Services/ConversationRouter.h"
#include "Lark/Chat/Services/ConversationSync.h"
#include "Lark/Media/Model/MediaData.h"

namespace Lark {

class AppConfig;

}

namespace Lark::Chat {

// What screens use of the conversations of the signed-in user: all of them, and the one that is open with its messages,
// media and members. The event server keeps them current; what the user does here shows at once.
class ConversationManager final : public IAppService, public Trackable {
    // First, since the events below are theirs.
    std::unique_ptr<ConversationAPI> _api;
    ConversationList _list;
    Chat::ActiveConversation _active;
    ConversationSync _sync;
    AppConfig const& _config;
    PerUser<> _user;

public:
    using MemberList = std::vector<ConversationMemberPtr>;

    static constexpr int MaximumGroupSize = 512;

    ConversationManager(Api::ISession& session, AppConfig const& config, ServerEvents::EventService& events,
        std::unique_ptr<ConversationAPI> api, Analytics::AnalyticsService& analytics,
        Shell::FocusManager& focusManager);

    Event<ConversationPtr const&>& OnActiveConversationUpdated = _active.OnUpdated;
    Event<std::vector<ConversationPtr> const&>& OnConversationsUpdated = _list.OnUpdated;
    Event<std::vector<MessagePtr> const&>& OnMessagesUpdated = _active.Messages.OnUpdated;
    Event<std::vector<MessagePtr> const&>& OnMediaUpdated = _active.Media.OnUpdated;
    Event<MemberList const&>& OnMembersUpdated = _active.Members.OnUpdated;

    ConversationRouter const Router;
    ConversationAnalytics const Analytics;

    std::vector<ConversationPtr> const& Conversations() const { return _list.All(); }
    int64_t TotalUnreadCount() const { return _list.TotalUnreadCount(); } // Without those that are muted.
    bool IsMuted(std::string const& conversationId) const;

    // Never none: an empty conversation while none is open, and while a group is being made.
    ConversationPtr const& ActiveConversation() const { return _active.Get(); }
    bool IsActiveConversation(std::string const& conversationId) const { return _active.Is(conversationId); }
    // Of the active conversation; none without one.
    MessagePager* Messages() const { return _active.Messages.Get(); }
    MessagePager* Media() const { return _active.Media.Get(); }
    MemberPager* Members() const { return _active.Members.Get(); }

    Task<Result<std::vector<ConversationPtr>>> SyncConversations() { return _sync.FetchAll(); }

    // Forced, its messages, media and members are fetched anew.
    Task<Result<ConversationPtr>> ChangeActiveConversation(std::string id, bool force) { return _sync.Open(id, force); }
    Task<Result<ConversationPtr>> RefreshActiveConversation(bool force);
    void SetActiveConversation(ConversationPtr conversation, bool force) { _active.Set(conversation, force); }
    void ClearActiveConversation() { _active.Set(nullptr, false); }
    Task<Result<ConversationPtr>> SyncActiveConversation(); // Makes it on the server, or saves it there.
    Task<ErrorPtr> DeleteOrLeaveActiveConversation(bool leave);
    void InjectViewerToActiveConversation(ConversationViewer const& viewer)
    {
        _active.SetViewer(_active.Get()->Id, viewer);
    }

    // Shows the conversation with that golfer; the two have one.
    Task<Result<ConversationPtr>> OpenConversation(int64_t userId, bool clearRouteHistory);
    void OpenConversation(ConversationPtr const& conversation, bool clearRouteHistory);
    void OpenConversation(std::string const& conversationId, bool clearRouteHistory);
    Task<Result<ConversationPtr>> GameConversationCreate(int64_t id) { return _api->GameConversationCreate(id); }
    Task<Result<ConversationPtr>> GameConversationJoin(int64_t id) { return _api->GameConversationJoin(id); }

    // Of the active conversation. A deleted member leaves it.
    Task<Result<ConversationMemberPtr>> AddOrModifyMember(ConversationMemberPtr member);
    Task<Result<MemberList>> AddOrModifyMembers(MemberList members);

    Task<Result<MessagePtr>> AddOrModifyMessage(MessagePtr message) { return Send(message, {}); }
    // A photo or video. Nothing stays of the message when the file can't be sent.
    Task<Result<MessagePtr>> CreateMediaMessage(MessagePtr message, Media::MediaData media)
    {
        return Send(message, media);
    }
    // A hard deletion takes the message out of the list; otherwise it stays there as deleted.
    Task<ErrorPtr> DeleteMessage(MessagePtr message, bool hardDelete);
    Task<Result<Media::MediaFile>> GetMessageFile(std::string conversationId, std::string messageId)
    {
        return _api->GetMessageFile(conversationId, messageId);
    }
    Task<Result<Media::MediaFile>> ConfirmMediaUpload(MessagePtr message) { return _api->ConfirmMediaUpload(message); }

    Task<Result<Media::MediaFile>> GetIcon(std::string conversationId) { return _api->GetIcon(conversationId); }
    Task<Result<Media::MediaFile>> ConfirmIconUpload(std::string conversationId);

private:
    Task<Result<MessagePtr>> Send(MessagePtr message, std::optional<Media::MediaData> media);
};

}
