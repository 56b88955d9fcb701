/*
 * Sets up a chat on top of the whole application, through member initializers that run in the
 * order of their declaration. Its helpers act either on the screen or, as another golfer, directly
 * on the server.
 */
#pragma once

#include "Core/Json.h"
#include "Lark/AppTest.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Stage/Scene.h"
#include "Stage/Text/InputField.h"

namespace Lark::Chat {

// Nora is signed in. She is in Maja's group "Saturday four-ball", and has a private conversation with Amina.
struct ChatTest : Testing::AppTest {
    // Must stay first: it returns with everything loaded, and the lookups by title below need the
    // list.
    int64_t const Me = SignIn();
    ConversationManager& Chats = Services::Need<ConversationManager>();
    std::string const Group = IdOf("Saturday four-ball");
    std::string const Private = IdOf("Amina Yusuf");

    std::string IdOf(std::string const& title) const
    {
        auto const found = std::ranges::find(Chats.Conversations(), title, &Conversation::Title);
        REQUIRE(found != Chats.Conversations().end());
        return (*found)->Id;
    }

    void OpenChat(std::string const& id, std::string const& page = {})
    {
        // The page is appended as it is and brings its own slash.
        Open("/conversation/" + id + page);
        Settle();
    }

    void Say(std::string_view golfer, std::string const& id, std::string const& text)
    {
        // Json::Write adds the quotation marks and escapes the text.
        Server.Send(
            golfer, "POST 3/conversation/" + id + "/messages", R"({"Type":"text","Body":)" + Json::Write(text) + "}");
    }

    void TypeInto(std::string_view node, std::string const& text)
    {
        // Selects the field that Type then writes into.
        TapNode(node);
        Type(text);
    }

    std::string Typed() { return FindNode("Writing/Field")->GetComponent<Stage::InputField>()->Text(); }
};

}
