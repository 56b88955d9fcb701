/*
 * Turns a message into display text without keeping any state. Format hands system messages to
 * FormatSystemMessage, which in turn leaves the start message to FormatStartMessage. Other
 * messages are put together from an optional name, an optional media mark and the parsed body.
 */
#include "Lark/Chat/Model/MessageFormatter.h"

#include "Lark/Chat/Model/Conversation.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Chat::MessageFormatter {

using Texts::ScriptLocalization::Get;

std::string Format(Message const* message, Options const& options)
{
    if (!message)
        return {};
    // Checked before the options and the deletion, so a system message gets neither name nor mark,
    // and keeps its own text when deleted.
    if (message->IsSystemMessage())
        return FormatSystemMessage(*message, options.ConversationType);
    auto text = options.IncludeFirstName ? Texts::Outside(message->Sender.FirstName) + ": " : std::string();
    // The name stays in front, but the mark and the body are dropped.
    if (message->IsDeleted)
        return text + Get("ConversationMessageDeleted");
    // HasMedia allows only images and videos, so whatever isn't an image here is a video. With an
    // empty body the mark stands alone.
    if (options.IncludeType && message->HasMedia())
        text += message->Type == MessageTypes::Image ? "📷 " : "🎥 ";
    return text + message->ParsedBody();
}

std::string FormatSystemMessage(Message const& message, std::string_view conversationType)
{
    auto const& type = message.Type;
    // The target is whom the change concerns, by full name; the sender is who made it, by first
    // name.
    auto const target = Texts::Outside(message.TargetMember.FullName());
    auto const sender = Texts::Outside(message.Sender.FirstName);
    if (type == MessageTypes::SystemMemberAdd)
        return Get("ConversationMemberAdd", "{0} added to the group.", target);
    if (type == MessageTypes::SystemMemberDelete)
        return Get("ConversationMemberDelete", "{0} is no longer in the group.", target);
    if (type == MessageTypes::SystemAdminGrant)
        return Get("ConversationAdminGrant");
    if (type == MessageTypes::SystemAdminRevoke)
        return Get("ConversationAdminRevoke");
    if (type == MessageTypes::SystemStart)
        return FormatStartMessage(conversationType);
    if (type == MessageTypes::SystemNameChange)
        return Get("ConversationNameChanged", "{0} changed the conversation name.", sender);
    if (type == MessageTypes::SystemIconChange)
        return Get("ConversationIconChanged", "{0} changed the icon.", sender);
    if (type == MessageTypes::SystemDelete)
        return Get("ConversationDeleted");
    // A type not handled above shows the body it came with.
    return message.ParsedBody();
}

std::string FormatStartMessage(std::string_view conversationType)
{
    // Anything but a group gets the private text, including the empty type that Options starts
    // with.
    return Get(conversationType == ConversationTypes::Group ? "ConversationPrivacyMessageGroup"
                                                            : "ConversationPrivacyMessagePrivate");
}

}
