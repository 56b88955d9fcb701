/*
 * Sends photos into a conversation through the view where words are added, and breaks the way at
 * different points: a missing file, a failing server, a lost answer, a step back, a restart. The
 * fixture signs in and opens the conversation, which the other steps rely on. Pick opens the view
 * for a photo, and Write adds the words and sends it. A case then looks at the conversation, at
 * what the server holds, or at whether the photo is offered again.
 */
#include "Lark/Media/Screens/MediaPostView.h"

#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Resources.h"
#include "Lark/AppTest.h"
#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Core/TemporaryFolder.h"

using namespace Lark;
using namespace Lark::Media;
using Testing::AppTest;

namespace {

// Two golfers have a conversation, and one of them has it open.
struct PostViewTest : AppTest {
    PostViewTest()
    {
        SignIn("jonas.ekberg");
        auto const opened =
            MainLoop::RunUntilEnd(Conversations.OpenConversation(Server.UserId("nora.lindqvist"), false));
        // The cases use the active conversation without a check, so it has to exist from here on.
        REQUIRE(opened.Value());
        Settle();
    }

    void Pick(MediaData const& media)
    {
        auto const opened =
            MediaViewBridge::OpenPostView(Social::PostSource::Chat, Conversations.ActiveConversation()->Id, media);
        REQUIRE(WaitUntil([&] { return opened.IsCompleted(); }));
        REQUIRE(Sees("Add a few words"));
    }
    void Write(MediaData const& media, std::string const& text)
    {
        Pick(media);
        Type("Add a few words", text);
        Tap("icon:send");
    }

    // Members are set before the constructor's body runs, so it can use this although it is
    // declared last. The case that needs the manager after a restart asks Services again.
    Chat::ConversationManager& Conversations = Services::Need<Chat::ConversationManager>();
};

}

TEST_CASE_FIXTURE(
    PostViewTest, "A photo goes into the conversation with its words, and stays open when it can't be sent")
{
    auto const photo = Stage::Resources::Find("pictures/photo.png");
    Write({MediaType::Image, photo, nullptr}, "On the green");
    REQUIRE(Gone("icon:send"));
    auto const& sent = Conversations.Media()->Data();
    REQUIRE(sent.size() == 1);
    CHECK(sent[0]->Body == "On the green");
    CHECK(sent[0]->File->Width == 1080);

    // The picture can be shown from memory while its path leads nowhere, so the trouble comes when
    // it is sent.
    auto const picture = Stage::Texture::Load(photo, true);
    Write({MediaType::Image, photo + ".gone", picture}, "Lost");
    REQUIRE(Sees("OK"));
    CHECK(Shows("Lost"));
    // The failed photo must not stand in the conversation; one is there from before.
    CHECK(Conversations.Media()->Data().size() == 1);
}

TEST_CASE_FIXTURE(PostViewTest, "Who goes back from a photo has given it up, and who follows a link finds it again")
{
    auto const conversation = "/conversation/" + Conversations.ActiveConversation()->Id;
    Pick({MediaType::Image, Stage::Resources::Find("pictures/photo.png"), nullptr});
    bool isKept = false;
    // The case runs anew from its first line for each subcase, with a fresh fixture.
    SUBCASE("back") { PressBack(); }
    SUBCASE("link")
    {
        Open("corvelapp://notifications");
        isKept = true;
    }
    CHECK(Gone("Add a few words"));
    Open("/landingpage");
    Open(conversation);
    Settle();
    CHECK(Shows("Add a few words") == isKept);
}

TEST_CASE_FIXTURE(PostViewTest, "A photo that is sent again after a failure stands there once")
{
    // Two of the three subcases expect this reason; the failing server replaces it.
    std::string reason = "No connection";
    SUBCASE("the server has failed")
    {
        Server.Fail("confirmupload");
        reason = "Our server has a problem";
    }
    // Here the first attempt may have reached the server although the phone heard nothing, so
    // sending again could store it twice.
    SUBCASE("the answer was lost") { Server.Lose("confirmupload"); }
    // A status of 200 alone doesn't prove that the file has arrived.
    SUBCASE("the login page of a hotel has taken the file") { Server.Intercept("PUT upload/*/*", 200); }
    Write({MediaType::Image, Stage::Resources::Find("pictures/photo.png"), nullptr}, "On the green");
    CHECK(Sees(reason));
    Tap("OK");
    Server.Restore();
    Tap("icon:send");
    REQUIRE(Gone("icon:send"));
    auto const id = Conversations.ActiveConversation()->Id;
    // Asked as the other golfer, so this is what the server holds and not what the sender's phone
    // believes.
    auto const heard = Server.Send("nora.lindqvist", "GET 3/conversation/" + id + "/messages");
    auto const first = heard.find("On the green");
    CHECK(first != std::string::npos);
    // A second find from just behind the first must fail, which makes it exactly one.
    CHECK(heard.find("On the green", first + 1) == std::string::npos);
}

TEST_CASE_FIXTURE(PostViewTest, "A photo that arrived just before Lark ended isn't offered again")
{
    auto const conversation = "/conversation/" + Conversations.ActiveConversation()->Id;
    // The confirmation is held back while Lark ends, so the phone can't know that the photo
    // arrived.
    Server.Hold("confirmupload");
    Write({MediaType::Image, Stage::Resources::Find("pictures/photo.png"), nullptr}, "On the green");
    Wait(1);
    Restart();
    Server.Restore();
    Open(conversation);
    REQUIRE(Sees("On the green"));
    Settle();
    CHECK_FALSE(FindNode("Caption"));
}

TEST_CASE_FIXTURE(PostViewTest, "A photo that was on its way when Lark ended is offered again with its words, once")
{
    Testing::TemporaryFolder const folder;
    // The case works on a copy because it deletes the file later.
    auto const taken = folder.Path + "/taken.png";
    REQUIRE(IOUtils::FileCopy(Stage::Resources::Find("pictures/photo.png"), taken, /*overwrite=*/true));
    auto const conversation = "/conversation/" + Conversations.ActiveConversation()->Id;
    Server.Silence("confirmupload");
    Write({MediaType::Image, taken, nullptr}, "On the green");
    Wait(1);
    Restart();
    // With the original gone, the photo that is offered again has to come from what Lark itself
    // has kept.
    IOUtils::FileDelete(taken);
    Server.Restore();

    Open(conversation);
    REQUIRE(Sees("On the green"));
    Tap("icon:send");
    REQUIRE(Gone("icon:send"));
    auto const& sent = Services::Need<Chat::ConversationManager>().Media()->Data();
    REQUIRE(sent.size() == 1);
    CHECK(sent[0]->Body == "On the green");
    CHECK(sent[0]->File->Width == 1080);

    // Leaving and returning shows that the photo which was sent is no longer kept for another try.
    Open("/landingpage");
    Open(conversation);
    Settle();
    CHECK_FALSE(FindNode("Caption"));
}
