/*
 * Checks the chat's logic on data built by hand, without screens or a server: the unread count,
 * the one-line text of a message, who can be picked for a conversation, and which pages leave the
 * history. The cases are independent, but the last one sets up the shared router and has to reset
 * it at its end.
 */
#include <doctest/doctest.h>

#include "Lark/Chat/Model/Conversation.h"
#include "Lark/Chat/Model/MessageFormatter.h"
#include "Lark/Chat/Services/ConversationMemberUtils.h"
#include "Lark/Chat/Services/ConversationRouter.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Text/TextLayout.h"

using namespace Lark;
using namespace Lark::Chat;

namespace {

// The last name of the target looks like a tag, to show whether names are taken literally in a
// formatted text.
Message MakeMessage(char const* type, char const* body = "")
{
    Message message;
    message.Type = type;
    message.Body = body;
    message.Sender = {.Id = 7, .FirstName = "Nora", .LastName = "Lind"};
    message.TargetMember = {.Id = 8, .FirstName = "Bo", .LastName = "<b>"};
    return message;
}

}

TEST_CASE("What a golfer has written never counts as unread, nor does what was seen")
{
    struct Case {
        int64_t SenderId;
        int64_t Seq;
        int64_t SeenSeq;
        int64_t Unread;
    };
    // The viewer is 7. Their own message counts 0, although 12 - 1 is 11. With 10 sent and 12 seen
    // the count is 0 and not -2. With 12 sent and 10 seen it is 2.
    for (auto const& [senderId, seq, seenSeq, unread] : {Case{7, 12, 1, 0}, Case{8, 10, 12, 0}, Case{8, 12, 10, 2}}) {
        Conversation conversation{.Viewer = {.Id = 7, .LastSeenSeq = seenSeq}};
        // Without a last message there is nothing to count.
        CHECK(conversation.UnreadCount() == 0);
        conversation.LastMessage = std::make_shared<Message>(MakeMessage("text"));
        conversation.LastMessage->Sender.Id = senderId;
        conversation.LastMessage->Seq = seq;
        CHECK(conversation.UnreadCount() == unread);
    }
}

TEST_CASE("A message is one line in lists, replies and banners")
{
    using MessageFormatter::Format;
    auto message = MakeMessage("image", "Hi");
    CHECK(Format(&message, {}) == "Hi");
    CHECK(Format(&message, {.IncludeFirstName = true, .IncludeType = true}) == "Nora: 📷 Hi");
    // Deletion replaces the body and the sign for the type, while the sender's name stays.
    message.IsDeleted = true;
    CHECK(Format(&message, {.IncludeFirstName = true, .IncludeType = true}) == "Nora: This message was deleted.");
    message = MakeMessage("video");
    CHECK(Format(&message, {.IncludeType = true}) == "🎥 ");
    message = MakeMessage("text", "Old");
    CHECK(Format(&message, {}) == "Old");
    // The same object with another body: a text kept from the call before would be wrong here.
    message.Body = "New";
    CHECK(Format(&message, {}) == "New");
    CHECK(Format(nullptr, {}).empty());

    // A type that isn't known gives the bare body, even when the first name is asked for.
    message = MakeMessage("something_new", "Text");
    CHECK(Format(&message, {.IncludeFirstName = true}) == "Text");
    message = MakeMessage("system_member_add");
    // The text names the target and not the sender. The "<b>" in the name survives the removal of
    // markup, so it was escaped before.
    CHECK(Stage::RichText::Plain(Format(&message, {.IncludeFirstName = true})) == "Bo <b> added to the group.");
    message = MakeMessage("system_start");
    CHECK(Format(&message, {}) != Format(&message, {.ConversationType = ConversationTypes::Group}));
    for (char const* type : {"system_member_delete", "system_admin_grant", "system_admin_revoke", "system_name_change",
             "system_icon_change", "system_delete", "system_start"}) {
        message = MakeMessage(type);
        CHECK(Format(&message, {}).find(' ') != std::string::npos); // A text, not its term.
    }
}

TEST_CASE("Those who can join a conversation depend on who asks")
{
    auto const community = std::make_shared<Social::CommunityList>();
    for (auto const& [id, name, isFriend, isFollower, isFavorite] :
        std::initializer_list<std::tuple<int64_t, char const*, bool, bool, bool>>{{1, "Örjan", true, false, false},
            {2, "Anna", true, false, false}, {3, "Zoe", true, false, true}, {4, "Fan", false, true, false}}) {
        auto const user = std::make_shared<Api::UserObject>();
        user->UserId = id;
        user->SetFirstName(name);
        user->IsFriend = isFriend;
        user->IsFollower = isFollower;
        user->IsFavorite = isFavorite;
        community->push_back(user);
    }
    auto const names = [&](Api::UserType type) {
        std::string text;
        for (auto const& user : ConversationMemberUtils::GetCommunityUsers(7, type, community))
            text += user->FirstName() + " ";
        return text;
    };
    // Friends, with the favorite first and the others by name. "Ö" sorts as a letter near "O", not
    // by its bytes.
    CHECK(names(Api::UserType::Ordinary) == "Zoe Anna Örjan ");
    // Followers join the friends and are sorted in among them, so "Fan" comes between "Anna" and
    // "Örjan".
    CHECK(names(Api::UserType::Special) == "Zoe Anna Fan Örjan ");
    // Followers alone; friends who don't follow are left out.
    CHECK(names(Api::UserType::Business) == "Fan ");
}

TEST_CASE("Single conversations leave the history, the list of conversations stays")
{
    auto const rows = [](std::initializer_list<char const*> paths) {
        std::vector<Shell::RouteObject> routes;
        for (auto const path : paths)
            routes.push_back({.Path = path, .Template = "UI/Developers/Specimen"});
        return routes;
    };
    Shell::Router::Init({.Routes = rows({"/feed", "/conversations", "/conversations/game", "/conversation/:id",
                             "/conversation/:id/settings"})},
        nullptr, {.FileName = {}});
    auto& history = Shell::Router::History();
    ConversationRouter const router;
    for (char const* uri : {"/feed", "/conversations", "/conversation/7/settings", "/conversation/7"})
        history.Next(uri, {}, false);
    // Both pages of conversation 7 go. The result is true as the list is the entry that is left,
    // and false below, where it is the feed.
    CHECK(router.ClearConversationHistory());
    CHECK(history.GetLatestEntry().Uri == "/conversations");
    history.Clear(false);
    for (char const* uri : {"/feed", "/conversation/7"})
        history.Next(uri, {}, false);
    CHECK_FALSE(router.ClearConversationHistory());
    CHECK(history.GetLatestEntry().Uri == "/feed");
    // The router's state is static and would otherwise reach into tests that run later.
    Shell::Router::ResetAll();
}
