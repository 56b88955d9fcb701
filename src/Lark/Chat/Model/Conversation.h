#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Media/Model/MediaFile.h"

namespace Lark::Chat {

namespace ConversationTypes {

inline constexpr char Private[] = "private"; // Of two golfers.
inline constexpr char Group[] = "group";

}

namespace MessageTypes {

inline constexpr char Text[] = "text";
inline constexpr char Image[] = "image";
inline constexpr char Video[] = "video";
inline constexpr char SystemStart[] = "system_start";
inline constexpr char SystemDelete[] = "system_delete";
inline constexpr char SystemIconChange[] = "system_icon_change";
inline constexpr char SystemNameChange[] = "system_name_change";
inline constexpr char SystemMemberAdd[] = "system_member_add";
inline constexpr char SystemMemberDelete[] = "system_member_delete";
inline constexpr char SystemAdminGrant[] = "system_admin_grant";
inline constexpr char SystemAdminRevoke[] = "system_admin_revoke";

}

struct CompactMember {
    int64_t Id = 0;
    std::string FirstName;
    std::string LastName;

    std::string FullName() const { return FirstName + " " + LastName; }

    static MemberTable const& Members();
};

// Something that somebody has written, or that the system tells of the conversation.
class Message {
public:
    std::string Id;  // Empty until the server has stored it.
    int64_t Seq = 0; // Its place in the conversation.
    std::string ConversationId;
    DateTime CreatedAt;
    CompactMember Sender;
    CompactMember TargetMember; // Whom the system tells of.
    std::string Type;           // One of MessageTypes.
    std::string Body;
    std::optional<Media::MediaFile> File;
    bool IsEdited = false;
    std::shared_ptr<Message> IsReplyTo;
    std::string ReplyToId;
    bool IsDeleted = false;

    std::string const& ParsedBody() const; // With its links.
    bool IsSystemMessage() const;          // Types that nobody knows count too.
    bool HasMedia() const { return Type == MessageTypes::Image || Type == MessageTypes::Video; }
    bool IsSame(Message const& other) const; // Whether a screen would show the same.

    static MemberTable const& Members();

private:
    mutable std::string _parsedBody;
    mutable std::string _parsedFrom; // The body that it was made of.
};

using MessagePtr = std::shared_ptr<Message>;

// Whether both are the same message, however it has changed since.
bool IsSameMessage(MessagePtr const& left, MessagePtr const& right);

// What the signed-in user has to do with a conversation.
struct ConversationViewer {
    int64_t Id = 0;
    std::string ConversationId;
    bool IsAdmin = false;
    bool IsConversationMuted = false;
    int64_t LastSeenSeq = 0; // Of the newest message that was seen.

    bool IsSame(ConversationViewer const& other) const;

    static MemberTable const& Members();
};

struct ConversationMemberRef {
    int64_t Id = 0;
    bool IsAdmin = false;
    bool IsConversationMuted = false;

    static MemberTable const& Members();
};

// Somebody who has left or was removed is deleted.
struct ConversationMember : Api::User {
    std::string ConversationId;
    bool IsActive = false;
    bool IsAdmin = false;
    bool IsConversationMuted = false;

    ConversationMember() = default;
    ConversationMember(Api::User const& user, std::string conversationId, bool isActive = true, bool isAdmin = false,
        bool isConversationMuted = false);
    // The signed-in user.
    ConversationMember(Api::User const& user, std::string conversationId, ConversationViewer const& viewer);
    ConversationMember(std::string conversationId, ConversationViewer const& viewer);

    static MemberTable const& Members();
};

using ConversationMemberPtr = std::shared_ptr<ConversationMember>;

struct Conversation;
using ConversationPtr = std::shared_ptr<Conversation>;

struct Conversation {
    std::string Id; // Empty until the server knows it.
    std::string Type; // One of ConversationTypes.
    std::string Title;
    std::optional<Media::MediaFile> Icon;
    MessagePtr LastMessage;
    int MemberCount = 0;
    int MediaCount = 0;
    ConversationViewer Viewer;
    bool IsDeleted = false;
    std::vector<ConversationMemberRef> MemberRefs;

    int64_t LastSeq() const { return LastMessage ? LastMessage->Seq : 0; }
    int64_t UnreadCount() const;

    // Stands for no conversation, and is what a new group begins with.
    static ConversationPtr Empty();
    // Asks the server for the conversation with that golfer.
    static ConversationPtr PrivateConversation(ConversationMemberRef const& member);

    static MemberTable const& Members();
};

}
