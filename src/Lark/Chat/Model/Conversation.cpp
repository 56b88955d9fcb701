/*
 * Answers questions about messages, members and conversations from their own fields, and lists
 * those fields in tables. A message parses its body on demand and keeps the result until the body
 * changes; the unread count is worked out anew from the last message and the viewer. The two
 * IsSame methods compare only chosen fields, while IsSameMessage compares identity. The factories
 * at the end of the conversation part make records that have no Id yet.
 */
#include "Lark/Chat/Model/Conversation.h"

#include <algorithm>
#include <array>

#include "Core/CollectionExtensions.h"
#include "Core/MemberTable.h"
#include "Lark/Social/Model/PostParser.h"

namespace Lark::Chat {

// ---- Message

std::string const& Message::ParsedBody() const
{
    // Body is a public field that can be assigned at any time, so the text last parsed is kept and
    // compared. Both begin empty, so an empty body never reaches the parser.
    if (_parsedFrom != Body) {
        _parsedFrom = Body;
        _parsedBody = Social::PostParser::ParseBody(Body);
    }
    // The reference is to the cache: after Body changes, the next call rewrites the string it
    // refers to.
    return _parsedBody;
}

// Decided by exclusion, so a message whose Type is still empty counts as well.
bool Message::IsSystemMessage() const { return Type != MessageTypes::Text && !HasMedia(); }

bool Message::IsSame(Message const& other) const
{
    // Seq, File and IsEdited are left out: a change in these alone still counts as the same. An
    // edit is noticed through its new Body.
    return Id == other.Id && ConversationId == other.ConversationId && Body == other.Body
        && IsDeleted == other.IsDeleted;
}

bool IsSameMessage(MessagePtr const& left, MessagePtr const& right)
{
    // Two nulls are the same, a null and a message are not. This has to come before the pointers
    // are followed.
    if (!left || !right)
        return left == right;
    // Id is empty until the server stores the message, so a local copy matches the stored one only
    // after taking over its Id.
    return left->ConversationId == right->ConversationId && left->Id == right->Id;
}

// ---- Members

bool ConversationViewer::IsSame(ConversationViewer const& other) const
{
    // Id and ConversationId aren't compared, so equality doesn't tell whether both belong to the
    // same user and conversation.
    return IsAdmin == other.IsAdmin && IsConversationMuted == other.IsConversationMuted
        && LastSeenSeq == other.LastSeenSeq;
}

ConversationMember::ConversationMember(
    User const& user, std::string conversationId, bool isActive, bool isAdmin, bool isConversationMuted)
    : User(user),
      ConversationId(std::move(conversationId)),
      IsActive(isActive),
      IsAdmin(isAdmin),
      IsConversationMuted(isConversationMuted)
{
}

ConversationMember::ConversationMember(User const& user, std::string conversationId, ConversationViewer const& viewer)
    : ConversationMember(user, std::move(conversationId), /*isActive=*/true, viewer.IsAdmin, viewer.IsConversationMuted)
{
}

// Only the Id is known here; names and the rest of User keep their defaults.
ConversationMember::ConversationMember(std::string conversationId, ConversationViewer const& viewer)
    : ConversationMember(User{.Id = viewer.Id}, std::move(conversationId), viewer)
{
}

// ---- Conversation

int64_t Conversation::UnreadCount() const
{
    // Nothing is unread when the viewer wrote last, even if LastSeenSeq lags behind.
    if (!LastMessage || LastMessage->Sender.Id == Viewer.Id)
        return 0;
    // Last Seq 12 and seen 9 give 3; seen 14 would give -2, which becomes 0.
    return std::max<int64_t>(LastMessage->Seq - Viewer.LastSeenSeq, 0);
}

ConversationPtr Conversation::Empty()
{
    // A new object each time, so filling one in doesn't change another. The viewer is admin, which
    // lets ConversationIcon offer a picture before the group exists.
    return std::make_shared<Conversation>(Conversation{.Viewer = {.IsAdmin = true}});
}

ConversationPtr Conversation::PrivateConversation(ConversationMemberRef const& member)
{
    // Only the other golfer is listed, and Viewer.Id stays 0.
    return std::make_shared<Conversation>(Conversation{.Type = ConversationTypes::Private, .MemberRefs = {member}});
}

// ---- Tables

MemberTable const& CompactMember::Members()
{
    // Built on the first call and kept, so the returned reference stays valid; the other tables
    // work likewise.
    static auto const table = MemberTable::Of<CompactMember>({
        Field<&CompactMember::Id>(),
        Field<&CompactMember::FirstName>(),
        Field<&CompactMember::LastName>(),
    });
    return table;
}

MemberTable const& Message::Members()
{
    // The parsed body and its source are left out, since both follow from Body.
    static auto const table = MemberTable::Of<Message>({
        Field<&Message::Id>(),
        Field<&Message::Seq>(),
        Field<&Message::ConversationId>(),
        Field<&Message::CreatedAt>(),
        Field<&Message::Sender>(),
        Field<&Message::TargetMember>(),
        Field<&Message::Type>(),
        Field<&Message::Body>(),
        Field<&Message::File>(),
        Field<&Message::IsEdited>(),
        Field<&Message::IsReplyTo>(),
        Field<&Message::ReplyToId>(),
        Field<&Message::IsDeleted>(),
    });
    return table;
}

MemberTable const& ConversationViewer::Members()
{
    static auto const table = MemberTable::Of<ConversationViewer>({
        Field<&ConversationViewer::Id>(),
        Field<&ConversationViewer::ConversationId>(),
        Field<&ConversationViewer::IsAdmin>(),
        Field<&ConversationViewer::IsConversationMuted>(),
        Field<&ConversationViewer::LastSeenSeq>(),
    });
    return table;
}

MemberTable const& ConversationMemberRef::Members()
{
    static auto const table = MemberTable::Of<ConversationMemberRef>({
        Field<&ConversationMemberRef::Id>(),
        Field<&ConversationMemberRef::IsAdmin>(),
        Field<&ConversationMemberRef::IsConversationMuted>(),
    });
    return table;
}

MemberTable const& ConversationMember::Members()
{
    // User is named as the base; only the fields added to it are listed.
    static auto const table = MemberTable::Of<ConversationMember, User>({
        Field<&ConversationMember::ConversationId>(),
        Field<&ConversationMember::IsActive>(),
        Field<&ConversationMember::IsAdmin>(),
        Field<&ConversationMember::IsConversationMuted>(),
    });
    return table;
}

MemberTable const& Conversation::Members()
{
    static auto const table = MemberTable::Of<Conversation>({
        Field<&Conversation::Id>(),
        Field<&Conversation::Type>(),
        Field<&Conversation::Title>(),
        Field<&Conversation::Icon>(),
        Field<&Conversation::LastMessage>(),
        Field<&Conversation::MemberCount>(),
        Field<&Conversation::MediaCount>(),
        Field<&Conversation::Viewer>(),
        Field<&Conversation::IsDeleted>(),
        Field<&Conversation::MemberRefs>(),
    });
    return table;
}

}
