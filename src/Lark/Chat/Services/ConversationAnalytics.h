#pragma once

#include <string_view>
#include <vector>

#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Chat/Model/Conversation.h"

namespace Lark::Chat {

class ConversationAnalytics {
public:
    using Properties = Analytics::AnalyticsService::Properties;

    explicit ConversationAnalytics(Analytics::AnalyticsService& analytics) : _analytics(analytics) {}

    void ConversationViewContent(std::vector<ConversationPtr> const& conversations) const;
    void ConversationCreated(ConversationPtr const& conversation) const;
    void ConversationOpened(ConversationPtr const& conversation) const;
    void ConversationDeletedOrLeft(ConversationPtr const& conversation, bool leave) const;
    void MessageSent(Message const& message) const;
    // The extra properties tell where it happened.
    void LogError(ConversationPtr const& conversation, ErrorPtr const& error, Properties const& extraParams = {}) const;
    void Log(std::string_view category, Properties const& properties) const;

private:
    void LogConversation(std::string_view what, ConversationPtr const& conversation) const;

    Analytics::AnalyticsService& _analytics;
};

}
