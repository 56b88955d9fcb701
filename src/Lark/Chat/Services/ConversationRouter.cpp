/*
 * Turns each conversation screen into a router address, with the id escaped so that its characters
 * can't break the path. The two ways in, to the list and to a single conversation, can first strip
 * conversation screens from the history.
 */
#include "Lark/Chat/Services/ConversationRouter.h"

#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/Router.h"

namespace Lark::Chat {

using Shell::Router;

namespace {

std::string Path(std::string const& id) { return "/conversation/" + QueryUtils::UrlEncode(id); }

}

void ConversationRouter::Conversations(bool clearHistory, bool gameBottomBar) const
{
    // A list found in the history is reopened under its own address, so gameBottomBar counts only
    // when none was found or no clearing was asked for.
    if (clearHistory && ClearConversationHistory())
        Router::Next(Router::History().GetLatestEntry().Uri);
    else
        Router::Next(gameBottomBar ? "/conversations/game" : "/conversations");
}

void ConversationRouter::Conversation(std::string const& id, bool clearHistory) const
{
    if (clearHistory)
        ClearConversationHistory();
    Shell::Overlays::LeaveFor(Path(id)); // A banner may be tapped above anything.
}

void ConversationRouter::ConversationSettings(std::string const& id) const { Router::Next(Path(id) + "/settings"); }
void ConversationRouter::ConversationMembers(std::string const& id) const
{
    // A blank id would give "/conversation//members".
    Router::Next(Text::IsBlank(id) ? "/conversation/create/members" : Path(id) + "/members");
}
void ConversationRouter::ConversationAddMember(std::string const& id) const
{
    Router::Next(Text::IsBlank(id) ? "/conversation/create/adduser" : Path(id) + "/members/add");
}
void ConversationRouter::ConversationMedia(std::string const& id) const { Router::Next(Path(id) + "/media"); }
void ConversationRouter::ConversationGroupSettings() const { Router::Next("/conversations/create/group/settings"); }

bool ConversationRouter::ClearConversationHistory() const
{
    auto& history = Router::History();
    while (history.HasHistory()) {
        auto const uri = history.GetLatestEntry().Uri;
        // Must come before the prefix test, which the list's own addresses pass too.
        if (uri == "/conversations" || uri == "/conversations/game")
            return true;
        if (!uri.starts_with("/conversation"))
            return false;
        history.RemoveLatest();
    }
    // The history ran out without a list; the conversation entries are gone all the same.
    return false;
}

}
