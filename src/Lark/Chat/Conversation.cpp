/*
 * Implements the chat records: messages, members, viewers and conversations. The comparisons
 * decide whether a change is worth telling, and ConversationManager relies on them before it calls
 * its listeners. The tables at the end pair each stored field with its name; each is built once,
 * on the first call.
 */
#include "Lark/Chat/Conversation.h"

#include <algorithm>
#include <array>

#include "Core/Collation.h"
#include "Core/CollectionExtensions.h"
#include "Core/MemberTable.h"
#include "Lark/Social/CommunityAPI.h"
#include "Lark/Social/PostParser.h"

namespace Lark::Chat {

// ---- Message

std::string const& Message::ParsedBody() const
{
    // Parsing is repeated only when Body differs from the text parsed last, so an edited message
    // is parsed anew at the next call. The returned reference is to the cached result, which that
    // call overwrites.
    if (_parsedFrom != Body) {
        _parsedFrom = Body;
        _parsedBody = Social::PostParser::ParseBody(Body);
    }
    return _parsedBody;
}

bool Message::IsSystemMessage() const { return Type != MessageTypes::Text && !HasMedia(); }

bool Message::IsSame(Message const& other) const
{
    // Compares content as well as identity, so an edited text or a deletion counts as different. A
    // change of File alone doesn't.
    return Id == other.Id && ConversationId == other.ConversationId && Body == other.Body
        && IsDeleted == other.IsDeleted;
}

bool IsSameMessage(MessagePtr const& left, MessagePtr const& right)
{
    // Two nulls are the same, a null and a message aren't. Beyond that only identity counts, so an
    // edited message is still the same one.
    if (!left || !right)
        return left == right;
    return left->ConversationId == right->ConversationId && left->Id == right->Id;
}

// ---- Members

bool ConversationViewer::IsSame(ConversationViewer const& other) const
{
    // Leaves out Id and ConversationId: it tells whether the viewer's state changed, not whose it
    // is.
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
    : ConversationMember(user, std::move(conversationId), true, viewer.IsAdmin, viewer.IsConversationMuted)
{
}

// Only the Id of the user is known here, so the names stay blank. The member is active, as the
// constructor above sets it.
ConversationMember::ConversationMember(std::string conversationId, ConversationViewer const& viewer)
    : ConversationMember(User{.Id = viewer.Id}, std::move(conversationId), viewer)
{
}

// ---- Conversation

int64_t Conversation::UnreadCount() const
{
    // Whoever wrote the last message is taken to have read everything before it.
    if (!LastMessage || LastMessage->Sender.Id == Viewer.Id)
        return 0;
    // With a last Seq of 15 and 12 seen, 3 are unread. If 16 was already seen, the result is 0
    // rather than -1.
    return std::max<int64_t>(LastMessage->Seq - Viewer.LastSeenSeq, 0);
}

ConversationPtr Conversation::Empty()
{
    // The empty Id marks a conversation that isn't stored yet. Each call makes a new object, and
    // ConversationManager tells one unsaved conversation from another by its pointer.
    return std::make_shared<Conversation>(Conversation{.Viewer = {.IsAdmin = true}});
}

ConversationPtr Conversation::PrivateConversation(ConversationMemberRef const& member)
{
    // Names only the other member; the viewer isn't in the references.
    return std::make_shared<Conversation>(Conversation{.Type = ConversationTypes::Private, .MemberRefs = {member}});
}

std::vector<Api::UserObjectPtr> ConversationMemberUtils::GetCommunityUsers(
    int64_t userId, Api::UserType type, Social::CommunityListPtr community)
{
    // Without a given community the one already at hand is used; if there is none either, the
    // result is empty.
    if (!community)
        community = Social::CommunityAPI::UserCommunityByIDNoFetch(userId);
    if (!community)
        return {};
    std::vector<Api::UserObjectPtr> users;
    std::ranges::copy_if(*community, std::back_inserter(users), [type](Api::UserObjectPtr const& user) {
        // Ordinary takes friends only, Special takes friends and followers, and the remaining
        // types take followers only. Somebody who is both is still listed once.
        bool const isFriend = user->IsFriend && (type == Api::UserType::Ordinary || type == Api::UserType::Special);
        return isFriend || (user->IsFollower && type != Api::UserType::Ordinary);
    });
    // Names are ordered first, then the favourite flag is applied to the sorted list.
    std::ranges::stable_sort(users, Collation(), [](auto const& user) { return user->FullName(); });
    return CollectionExtensions::OrderByFlag(users, &Api::UserObject::IsFavorite, true);
}

// ---- Tables

MemberTable const& CompactMember::Members()
{
    static auto const table = MemberTable::Of<CompactMember>({
        Field<&CompactMember::Id>("Id"),
        Field<&CompactMember::FirstName>("FirstName"),
        Field<&CompactMember::LastName>("LastName"),
    });
    return table;
}

MemberTable const& Message::Members()
{
    // The cache behind ParsedBody isn't listed, since it can be worked out from Body.
    static auto const table = MemberTable::Of<Message>({
        Field<&Message::Id>("Id"),
        Field<&Message::Seq>("Seq"),
        Field<&Message::ConversationId>("ConversationId"),
        Field<&Message::CreatedAt>("CreatedAt"),
        Field<&Message::Sender>("Sender"),
        Field<&Message::TargetMember>("TargetMember"),
        Field<&Message::Type>("Type"),
        Field<&Message::Body>("Body"),
        Field<&Message::File>("File"),
        Field<&Message::IsEdited>("IsEdited"),
        Field<&Message::IsReplyTo>("IsReplyTo"),
        Field<&Message::ReplyToId>("ReplyToId"),
        Field<&Message::IsDeleted>("IsDeleted"),
    });
    return table;
}

MemberTable const& ConversationViewer::Members()
{
    static auto const table = MemberTable::Of<ConversationViewer>({
        Field<&ConversationViewer::Id>("Id"),
        Field<&ConversationViewer::ConversationId>("ConversationId"),
        Field<&ConversationViewer::IsAdmin>("IsAdmin"),
        Field<&ConversationViewer::IsConversationMuted>("IsConversationMuted"),
        Field<&ConversationViewer::LastSeenSeq>("LastSeenSeq"),
    });
    return table;
}

MemberTable const& ConversationMemberRef::Members()
{
    static auto const table = MemberTable::Of<ConversationMemberRef>({
        Field<&ConversationMemberRef::Id>("Id"),
        Field<&ConversationMemberRef::IsAdmin>("IsAdmin"),
        Field<&ConversationMemberRef::IsConversationMuted>("IsConversationMuted"),
    });
    return table;
}

MemberTable const& ConversationMember::Members()
{
    // Lists only what a member adds; User is named as the second type for the rest.
    static auto const table = MemberTable::Of<ConversationMember, User>({
        Field<&ConversationMember::ConversationId>("ConversationId"),
        Field<&ConversationMember::IsActive>("IsActive"),
        Field<&ConversationMember::IsAdmin>("IsAdmin"),
        Field<&ConversationMember::IsConversationMuted>("IsConversationMuted"),
    });
    return table;
}

MemberTable const& Conversation::Members()
{
    static auto const table = MemberTable::Of<Conversation>({
        Field<&Conversation::Id>("Id"),
        Field<&Conversation::Type>("Type"),
        Field<&Conversation::Title>("Title"),
        Field<&Conversation::Icon>("Icon"),
        Field<&Conversation::LastMessage>("LastMessage"),
        Field<&Conversation::MemberCount>("MemberCount"),
        Field<&Conversation::MediaCount>("MediaCount"),
        Field<&Conversation::Viewer>("Viewer"),
        Field<&Conversation::IsDeleted>("IsDeleted"),
        Field<&Conversation::MemberRefs>("MemberRefs"),
    });
    return table;
}

}
