#include "Lark/Chat/Services/ConversationAnalytics.h"

#include <algorithm>

namespace Lark::Chat {

void ConversationAnalytics::ConversationViewContent(std::vector<ConversationPtr> const& conversations) const
{
    auto const groups = std::ranges::count_if(conversations,
        [](ConversationPtr const& conversation) { return conversation->Type == ConversationTypes::Group; });
    Log("ConversationsViewContent", {{"conversationCount", conversations.size()}, {"groupConversationCount", groups}});
}

void ConversationAnalytics::ConversationCreated(ConversationPtr const& conversation) const
{
    LogConversation("ConversationCreated", conversation);
}

void ConversationAnalytics::ConversationOpened(ConversationPtr const& conversation) const
{
    LogConversation("ConversationOpened", conversation);
}

void ConversationAnalytics::ConversationDeletedOrLeft(ConversationPtr const& conversation, bool leave) const
{
    LogConversation(leave ? "ConversationLeft" : "ConversationDeleted", conversation);
}

void ConversationAnalytics::LogConversation(std::string_view what, ConversationPtr const& conversation) const
{
    if (conversation && conversation->Type == ConversationTypes::Private)
        Log(what, {{"conversationId", conversation->Id}, {"mediaCount", conversation->MediaCount}});
    else if (conversation && conversation->Type == ConversationTypes::Group)
        Log("Group" + std::string(what),
            {{"conversationId", conversation->Id}, {"memberCount", conversation->MemberCount},
                {"mediaCount", conversation->MediaCount},
                {"hasCustomIcon", conversation->Icon && conversation->Icon->IsValid()}});
}

void ConversationAnalytics::MessageSent(Message const& message) const
{
    Log("ConversationMessageSent", {{"messageType", message.Type}, {"conversationId", message.ConversationId}});
}

void ConversationAnalytics::LogError(
    ConversationPtr const& conversation, ErrorPtr const& error, Properties const& extraParams) const
{
    if (!error)
        return;
    auto const orUnknown = [](std::string const& text) { return text.empty() ? std::string("Unknown") : text; };
    Properties properties{{"conversationId", orUnknown(conversation ? conversation->Id : "")},
        {"errorMessage", orUnknown(error->Message)}, {"errorCode", error->Code}, {"errorSubCode", error->SubCode},
        {"errorStatusCode", error->StatusCode}};
    properties.insert(properties.end(), extraParams.begin(), extraParams.end());
    Log("ConversationError", properties);
}

void ConversationAnalytics::Log(std::string_view category, Properties const& properties) const
{
    _analytics.Log(category, properties);
}

}
