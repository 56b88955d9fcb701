#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Pager.h"
#include "Lark/Chat/Model/Conversation.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Storage {
class KeyValueStore;
}

namespace Lark::Chat {

using MessagePager = Api::Pager<MessagePtr>;
using MemberPager = Api::Pager<ConversationMemberPtr>;

// The server calls for conversations. Screens use ConversationManager, which caches the results.
class ConversationAPI {
public:
    // The store holds the join codes of games.
    ConversationAPI(Api::ISession& session, int pageSize, std::shared_ptr<Storage::KeyValueStore> userRights);

    Task<Result<std::vector<ConversationPtr>>> GetConversations();
    Task<Result<ConversationPtr>> GetConversation(std::string id);
    // Keys are those of drafts (Storage/Drafts.h).
    Task<Result<ConversationPtr>> CreateOrModifyConversation(ConversationPtr conversation, std::string key = {});
    Task<ErrorPtr> DeleteConversation(std::string id);

    // The players of a game share one.
    Task<Result<ConversationPtr>> GameConversationCreate(int64_t gameId);
    Task<Result<ConversationPtr>> GameConversationJoin(int64_t gameId);
    std::string GetJoinCode(int64_t gameId); // Empty when there is none.

    Task<Result<MessagePtr>> AddOrModifyMessage(MessagePtr message, std::string key = {});
    Task<ErrorPtr> DeleteMessage(MessagePtr message);
    Task<ErrorPtr> MarkLastSeen(MessagePtr message);

    Task<Result<ConversationMemberPtr>> AddOrModifyMember(ConversationMemberPtr member);
    Task<Result<std::vector<ConversationMemberPtr>>> AddOrModifyMembers(
        std::string conversationId, std::vector<ConversationMemberPtr> members);
    Task<ErrorPtr> DeleteMember(std::string conversationId, int64_t userId);

    // Each upload takes two calls: one gets the URL to send the file to, the other confirms the upload.
    Task<Result<Media::MediaFile>> GetIcon(std::string id);
    Task<Result<Media::MediaFile>> ConfirmIconUpload(std::string id);
    Task<ErrorPtr> DeleteIcon(std::string id);
    Task<Result<Media::MediaFile>> GetMessageFile(std::string conversationId, std::string messageId);
    Task<Result<Media::MediaFile>> ConfirmMediaUpload(MessagePtr message);

    // Messages come newest first, and count as seen.
    std::unique_ptr<MessagePager> GetMessagePager(std::string const& id) const;
    std::unique_ptr<MessagePager> GetMediaPager(std::string const& id) const;
    std::unique_ptr<MemberPager> GetMembersPager(std::string const& id) const;

private:
    ErrorPtr Validate(bool isGood, ErrorPtr error) const;

    Api::ISession& _session;
    int _pageSize;
    std::shared_ptr<Storage::KeyValueStore> _userRights;
};

}
