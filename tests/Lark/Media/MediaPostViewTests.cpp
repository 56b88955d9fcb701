#include "Lark/Media/Screens/MediaPostView.h"

#include <doctest/doctest.h>

#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Api/LocalApp.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Resources.h"

using namespace Lark;
using namespace Lark::Media;

namespace {

// Two golfers have a conversation at the local server, and one of them has it open.
struct PostViewTest : Testing::LocalApp, Shell::ShellTest {
    PostViewTest()
    {
        Services::Initialize().Register(std::shared_ptr<Chat::ConversationManager>(&Conversations, [](auto) {}));
        REQUIRE(!SignInAsKnown());
        auto const other = Session->Data().UserId;
        auto const password = Testing::LocalServer().KnownPassword();
        REQUIRE(!Run(Session->Login("jonas.ekberg@lark.example", password)).HasError());
        auto const conversation = Run(Conversations.OpenConversation(other, false)).Value();
        REQUIRE(conversation);
        REQUIRE(!Run(Conversations.ChangeActiveConversation(conversation->Id, false)).HasError());
        MainLoop::RunUntil([] { return !MainLoop::HasOutsideWork(); });
    }
    ~PostViewTest() { Services::Dispose(); }

    void Write(MediaData const& media, std::string const& text)
    {
        auto const opened =
            MediaViewBridge::OpenPostView(Social::PostSource::Chat, Conversations.ActiveConversation()->Id, media);
        REQUIRE(WaitUntil([&] { return opened.IsCompleted(); }));
        Wait(0.5f);
        Tap("Add a few words");
        TheScene.GetInput().Type(text);
        Step(2);
        Tap("icon:send");
    }

    AppConfig Config;
    Shell::FocusManager Focus;
    Analytics::AnalyticsService Analytics{*Session, Shell::Router::History(), {}};
    ServerEvents::EventService Events{*Session, Focus, false};
    Chat::ConversationManager Conversations{
        *Session, Config, Events, std::make_unique<Chat::ConversationAPI>(*Session, 25, nullptr), Analytics, Focus};
};

}

TEST_CASE_FIXTURE(
    PostViewTest, "A photo goes into the conversation with its words, and stays open when it can't be sent")
{
    auto const photo = Stage::Resources::Find("pictures/photo.png");
    Write({MediaType::Image, photo, nullptr}, "On the green");
    REQUIRE(WaitUntil([&] { return !Shows("icon:send"); }));
    auto const& sent = Conversations.Media()->Data();
    REQUIRE(sent.size() == 1);
    CHECK(sent[0]->Body == "On the green");
    CHECK(sent[0]->File->Width == 1080);

    auto const picture = Stage::Texture::Load(photo, true);
    Write({MediaType::Image, Folder.Path + "/gone.png", picture}, "Lost");
    REQUIRE(WaitUntil([&] { return Shows("OK"); }));
    CHECK(Shows("Lost"));
    CHECK(Conversations.Media()->Data().size() == 1);
}
