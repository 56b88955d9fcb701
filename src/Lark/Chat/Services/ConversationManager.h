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

// The screens' interface to the signed-in user's conversations: the list, and the open one with its messages, media and
// members. Server events keep them up to date, and the user's own actions show immediately.
class ConversationManager final : public IAppService, public Trackable {
    // Declared first, because the events below refer to them.
    std::unique_ptr<ConversationAPI> _api;
    ConversationList _list;
    Chat::ActiveConversation _active;
    ConversationSync _sync;
    AppConfig const& _config;
    PerUser<> _user;

public:
    using MemberList = std::vector<ConversationMemberPtr>;

    static constexpr int MaximumGroupSize = 512;
    static constexpr int MinMemberCount = 2; // Of a new group, beside its maker.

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
    ConversationPtr Find(std::string const& id) const { return _list.Find(id); } // Null if it isn't in the list.
    int64_t TotalUnreadCount() const { return _list.TotalUnreadCount(); } // Without those that are muted.
    bool IsMuted(std::string const& conversationId) const;

    // Never null: an empty conversation while none is open or a group is being created.
    ConversationPtr const& ActiveConversation() const { return _active.Get(); }
    bool IsActiveConversation(std::string const& conversationId) const { return _active.Is(conversationId); }
    // Of the active conversation; null without one.
    std::shared_ptr<MessagePager> const& Messages() const { return _active.Messages.Get(); }
    std::shared_ptr<MessagePager> const& Media() const { return _active.Media.Get(); }
    std::shared_ptr<MemberPager> const& Members() const { return _active.Members.Get(); }

    Task<Result<std::vector<ConversationPtr>>> SyncConversations() { return _sync.FetchAll(); }

    // If forced, its messages, media and members are fetched again.
    Task<Result<ConversationPtr>> ChangeActiveConversation(std::string id, bool force) { return _sync.Open(id, force); }
    Task<Result<ConversationPtr>> RefreshActiveConversation(bool force);
    void SetActiveConversation(ConversationPtr conversation, bool force) { _active.Set(conversation, force); }
    void ClearActiveConversation() { _active.Set(nullptr, false); }
    // Creates or updates it on the server. A new one's name is a draft at that place (Storage/Drafts.h).
    Task<Result<ConversationPtr>> SyncActiveConversation(std::string draft = {});
    Task<ErrorPtr> DeleteOrLeaveActiveConversation(bool leave);
    void InjectViewerToActiveConversation(ConversationViewer const& viewer)
    {
        _active.SetViewer(_active.Get()->Id, viewer);
    }

    // Opens the private conversation with that golfer.
    Task<Result<ConversationPtr>> OpenConversation(int64_t userId, bool clearRouteHistory);
    void OpenConversation(ConversationPtr const& conversation, bool clearRouteHistory);
    void OpenConversation(std::string const& conversationId, bool clearRouteHistory);
    Task<Result<ConversationPtr>> GameConversationCreate(int64_t id) { return _api->GameConversationCreate(id); }
    Task<Result<ConversationPtr>> GameConversationJoin(int64_t id) { return _api->GameConversationJoin(id); }

    // Of the active conversation. A deleted member leaves it.
    Task<Result<ConversationMemberPtr>> AddOrModifyMember(ConversationMemberPtr member);
    Task<Result<MemberList>> AddOrModifyMembers(MemberList members);
    // Makes a new group of exactly these the active conversation. The server hears of it by SyncActiveConversation.
    Task<Result<MemberList>> BeginGroup(MemberList members);

    // A new one is a draft at that place.
    Task<Result<MessagePtr>> AddOrModifyMessage(MessagePtr message, std::string draft = {});
    // A photo or video. Nobody sees the message before its file has come; after a failure the draft knows its id.
    Task<Result<MessagePtr>> CreateMediaMessage(MessagePtr message, Media::MediaData media, std::string draft = {});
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
    ErrorPtr Prepare(MessagePtr const& message) const;
    Task<Result<MessagePtr>> SendMessage(MessagePtr message, std::string key);
    Task<Result<MessagePtr>> SendMedia(MessagePtr message, Media::MediaData media, std::string draft, std::string key);
};

ConversationManager& Manager();

// Shows the error and reports it. The position names the step for analytics.
void ShowChatError(ErrorPtr const& error, char const* position);

}
