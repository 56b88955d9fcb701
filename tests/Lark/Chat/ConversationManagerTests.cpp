/*
 * Drives ConversationManager from three sides, by its own calls, by prepared answers to its
 * requests and by events put into a simulated stream, and then reads its lists and counters. Work
 * runs on the main loop, so a test has to settle or wait before it checks what a request or an
 * event has caused. An answer must be set before the request that needs it. One test goes through
 * the local server instead, with two golfers and real event streams.
 */
#include "Lark/Chat/Services/ConversationManager.h"

#include <doctest/doctest.h>

#include "Core/MainLoop.h"
#include "Device/Clock.h"
#include "Device/EventStream.h"
#include "Device/HttpClient.h"
#include "Lark/Api/AnswerBook.h"
#include "Lark/Api/LocalApp.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/ServerEvents/Message.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Resources.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Chat;
using Lark::Testing::ReceivedRequest;

namespace {

// AnswerBook is the first base, so it exists when ReadOut hands its answers to the session. The
// router is static, so the destructor resets it for the tests that follow.
struct SignedInFixture : Testing::AnswerBook, Testing::SessionFixture {
    SignedInFixture() : SessionFixture(ReadOut())
    {
        SignIn();
        Shell::Router::Init({}, nullptr, {.FileName = {}});
    }
    ~SignedInFixture() { Shell::Router::ResetAll(); }
};

// Golfer 7 has a conversation with golfer 8 and a muted group. The test is the event server.
struct ChatFixture : SignedInFixture {
    ChatFixture()
    {
        // The answers stand before the manager is made, because it fetches the signed-in user's
        // list without being asked.
        Answer("GET user/7/conversations", "[" + One + "," + Two + "]");
        Answer("GET conversation/1", One);
        Answer("GET conversation/1/messages", "[" + MakeMessage(5) + "," + MakeMessage(3) + "]");
        Answer("GET conversation/1/members", R"([{"Id":7},{"Id":8}])");
        Answer("PUT conversation/1/member/7/lastseen", "null");
        Manager.emplace(
            *Session, Config, Events, std::make_unique<ConversationAPI>(*Session, 25, nullptr), Analytics, Focus);
        Settle();
        // Added after the first load, so ListUpdates counts from there.
        Listener = Manager->OnConversationsUpdated.Add([this](auto const&) { ++ListUpdates; });
    }

    // Sequence numbers must have one digit, since they also end the minute: 6 gives 10:06. The
    // sender is golfer 8, so the messages count as unread for golfer 7. What is in "more" comes
    // last and wins over an earlier key of the same name, as with "Type" or "Id".
    static std::string MakeMessage(int seq, std::string const& more = "", int conversation = 1)
    {
        return R"({"Id":"m)" + std::to_string(seq) + R"(","Seq":)" + std::to_string(seq) + R"(,"ConversationId":")"
            + std::to_string(conversation) + R"(","CreatedAt":"2026-05-01T10:0)" + std::to_string(seq)
            + R"(:00Z","Sender":{"Id":8},"Type":"text","Body":"b")" + more + "}";
    }
    // Until the server has nothing more to do.
    static void Settle()
    {
        // Lets work that was just asked for begin; otherwise there might be no outside work to
        // wait for yet. The delay at the end gives the code that awaits the answers its turn.
        MainLoop::RunUntilEnd(MainLoop::Delay(1));
        MainLoop::RunUntil([] { return !MainLoop::HasOutsideWork(); });
        MainLoop::RunUntilEnd(MainLoop::Delay(1));
    }
    void Open()
    {
        // The task may end before the messages and members have come, so Settle waits for them.
        REQUIRE(!Run(Manager->ChangeActiveConversation("1", false)).HasError());
        Settle();
    }
    void Send(char const* event, std::string const& record)
    {
        // The event service connects on the main loop, so the stream may not exist yet.
        if (Streams->Streams.empty())
            MainLoop::RunUntil([this] { return !Streams->Streams.empty(); });
        Streams->Streams[0]->OnMessage({"1", event, R"({"Data":)" + record + "}"});
    }
    // In the order of the list, newest first, with an x after a deleted one: "m7x m5 ". Needs an
    // open conversation, as Messages() is null without one.
    std::string MessageIds() const
    {
        std::string ids;
        for (auto const& message : Manager->Messages()->Data())
            ids += message->Id + (message->IsDeleted ? "x " : " ");
        return ids;
    }

    // Seen up to 3 and ending with 5, which makes 2 unread.
    std::string const One =
        R"({"Id":"1","Type":"private","Viewer":{"Id":7,"LastSeenSeq":3},"MediaCount":4,"LastMessage":)" + MakeMessage(5)
        + "}";
    // Nothing is seen of its 4 messages, but they don't count as long as the group is muted.
    std::string const Two =
        R"({"Id":"2","Type":"group","Viewer":{"Id":7,"IsConversationMuted":true},"MemberRefs":[{"Id":7}],"LastMessage":)"
        + MakeMessage(4, "", 2) + "}";
    Device::StandIn<Device::SimulatedClock> Clock;
    Device::StandIn<Device::SimulatedEventStreams> Streams;
    AppConfig Config;
    Shell::FocusManager Focus;
    Analytics::AnalyticsService Analytics{*Session, {}};
    ServerEvents::EventService Events{*Session, Focus, false};
    // Stands after everything it is given, and so is destroyed before it. The listener below goes
    // earlier still.
    std::optional<ConversationManager> Manager;
    int ListUpdates = 0;
    Subscription Listener;
};

}

TEST_CASE_FIXTURE(ChatFixture, "The conversations of the signed-in user are there until the sign-out")
{
    CHECK(Manager->Conversations().size() == 2);
    CHECK(Manager->TotalUnreadCount() == 2); // The group is muted.
    CHECK(Manager->IsMuted("2"));
    Open();
    CHECK(Manager->TotalUnreadCount() == 0);
    CHECK(MessageIds() == "m5 m3 ");
    CHECK(Manager->Members()->FetchedCount() == 2);

    // The list now lacks the open conversation, so the sync has to close it as well.
    Answer("GET user/7/conversations", "[" + Two + "]");
    CHECK(!Run(Manager->SyncConversations()).HasError());
    CHECK(Manager->ActiveConversation()->Id.empty()); // It is gone.
    // With nothing open, the active conversation is one with an empty Id, whereas the messages are
    // null.
    CHECK(!Manager->Messages());

    Session->Clear();
    CHECK(Manager->Conversations().empty());
    CHECK(Run(Manager->SyncConversations()).Error() == Error::InvalidSession());
}

TEST_CASE_FIXTURE(
    ChatFixture, "A message that comes stands in its place, is seen when its conversation is open, and counts once")
{
    // The conversation isn't open, so the message stays unread: 6 - 3 = 3.
    Send("conversationMessage", MakeMessage(6));
    CHECK(Manager->TotalUnreadCount() == 3);
    // This record still ends with m5, although m6 has come by event. Opening must not put the
    // older message back.
    Answer("GET conversation/1",
        R"({"Id":"1","Type":"private","Viewer":{"Id":7,"LastSeenSeq":3},"MediaCount":4,"LastMessage":)" + MakeMessage(5)
            + "}");
    Open();
    CHECK(Manager->ActiveConversation()->LastMessage->Id == "m6"); // What the fetch has missed.

    Send("conversationMessage", MakeMessage(7, R"(,"Type":"image")"));
    // The same event again must change nothing: the media count goes from 4 to 5, not to 6.
    Send("conversationMessage", MakeMessage(7, R"(,"Type":"image")"));
    Settle();
    // Being open, the conversation is reported as seen up to the new message.
    CHECK(Server.Requests().back().Target == "/api/3/conversation/1/member/7/lastseen?seq=7");
    CHECK(Manager->TotalUnreadCount() == 0);
    CHECK(Manager->ActiveConversation()->MediaCount == 5);
    CHECK(Manager->Media()->FetchedCount() == 1);
    Send("conversationMessage", MakeMessage(4));
    // m4 is sorted in by its number and doesn't become the last message. m6 is absent because it
    // came before the opening and the prepared page holds just m5 and m3.
    CHECK(MessageIds() == "m7 m5 m4 m3 ");
    CHECK(Manager->ActiveConversation()->LastMessage->Id == "m7");

    auto const image = Manager->Messages()->Data()[0];
    Answer("DELETE conversation/1/message/m7", "null");
    CHECK(!Run(Manager->DeleteMessage(image, false)));
    // The server's word of the deletion that was just made here. The media count falls once, from
    // 5 to 4, and the message stays in the list, marked as deleted.
    Send("conversationMessage", MakeMessage(7, R"(,"Type":"image","IsDeleted":true)"));
    CHECK(MessageIds() == "m7x m5 m4 m3 ");
    CHECK(Manager->Media()->FetchedCount() == 0);
    CHECK(Manager->ActiveConversation()->MediaCount == 4);

    Answer("GET conversation/3", R"({"Id":"3","Type":"private","Viewer":{"Id":7}})");
    // Conversation 3 isn't known yet, so the manager has to fetch it before it can list it.
    Send("conversationMessage", MakeMessage(1, "", 3));
    Settle();
    CHECK(Manager->Conversations().size() == 3);
    // Records of the wrong form; it is enough that handling them doesn't end the test.
    Send("conversationMessage", R"("nonsense")");
    Send("conversation", "null");
}

TEST_CASE_FIXTURE(ChatFixture, "A photo that other messages overtake during its upload stands once, after them")
{
    // Both copies carry the Id "photo" and differ in their place: 6 when the upload began, 8 when
    // it was done.
    auto const begun = MakeMessage(6, R"(,"Id":"photo","Type":"image")");
    auto const uploaded = MakeMessage(8, R"(,"Id":"photo","Type":"image")");
    Open();
    Send("conversationMessage", MakeMessage(6));
    Send("conversationMessage", MakeMessage(7));
    std::vector<std::string> copies;
    // The test runs once for each order, with a new fixture each time.
    SUBCASE("The sender's own copy comes first") { copies = {begun, uploaded}; }
    SUBCASE("The server's comes first") { copies = {uploaded, begun}; }
    for (auto const& copy : copies)
        Send("conversationMessage", copy);
    Settle();
    REQUIRE(MessageIds() == "photo m7 m6 m5 m3 ");
    // The higher number wins in either order, so a late copy with 6 doesn't move the photo back
    // behind m7.
    CHECK(Manager->Messages()->Data()[0]->Seq == 8);
    CHECK(Manager->ActiveConversation()->LastSeq() == 8);
    CHECK(Manager->Media()->FetchedCount() == 1);
    CHECK(Manager->ActiveConversation()->MediaCount == 5);
}

TEST_CASE_FIXTURE(ChatFixture, "The open conversation shows what was said while there was no connection")
{
    // The messages can't be read, yet the conversation opens, with an empty list.
    Answer("GET conversation/1/messages", "no JSON");
    Open();
    CHECK(MessageIds().empty());
    Answer("GET conversation/1/messages", "[" + MakeMessage(5) + "]");
    MainLoop::RunUntil([this] { return !Streams->Streams.empty(); });
    // Reports the stream as open, as the connection would, and returns what the conversation then
    // shows.
    auto const reopen = [this] {
        Streams->Streams[0]->OnOpen();
        Settle();
        return MessageIds();
    };
    CHECK(reopen() == "m5 ");
    Answer("GET conversation/1/messages", "[" + MakeMessage(6) + "," + MakeMessage(5) + "]");
    Answer("GET user/7/conversations",
        R"([{"Id":"1","Type":"private","Viewer":{"Id":7},"LastMessage":)" + MakeMessage(6) + "}]");
    CHECK(reopen() == "m5 "); // The stream came back by itself, without a gap.
    // A lost connection, unlike the mere reopening above, means that messages may have been
    // missed. The service makes a new stream, and its opening fetches both the list and the
    // messages.
    Streams->Streams[0]->Close();
    MainLoop::RunUntil([this] { return !Streams->Streams.empty(); });
    CHECK(reopen() == "m6 m5 ");
    CHECK(Manager->TotalUnreadCount() == 0);

    // An edit or a deletion leaves no newer message.
    Answer("GET conversation/1/messages", "[" + MakeMessage(6) + "]");
    Streams->Streams[0]->Close();
    MainLoop::RunUntil([this] { return !Streams->Streams.empty(); });
    // m5 is missing from the answer and goes, even though the newest message is the same as
    // before.
    CHECK(reopen() == "m6 ");
}

TEST_CASE_FIXTURE(ChatFixture, "Conversations and members change as the server tells")
{
    Open();
    Send("conversation", R"({"Id":"1","Type":"private","Title":"New","Viewer":{"Id":7}})");
    CHECK(Manager->ActiveConversation()->Title == "New");
    // The first of these groups names golfer 7 as viewer but not among its members, the second has
    // another viewer.
    Send("conversationMemberAdded", R"({"Id":"4","Type":"group","Viewer":{"Id":7},"MemberRefs":[{"Id":9}]})");
    Send("conversationMemberAdded", R"({"Id":"5","Type":"group","Viewer":{"Id":9}})");
    CHECK(Manager->Conversations().size() == 2); // Not meant for this user.
    Send("conversationMemberAdded", R"({"Id":"6","Type":"group","Viewer":{"Id":7},"MemberRefs":[{"Id":7}]})");
    CHECK(Manager->Conversations().size() == 3);
    auto const& group = Manager->Conversations().back();
    // The record of the new group gives no count, so it starts from 0: golfer 8 makes 1, golfer 9
    // makes 2, and the removal of 8 leaves 1.
    for (auto const& [member, count] :
        std::initializer_list<std::pair<char const*, int>>{{R"({"Id":8,"ConversationId":"6"})", 1},
            {R"({"Id":9,"ConversationId":"6"})", 2}, {R"({"Id":8,"ConversationId":"6","IsDeleted":true})", 1}}) {
        Send("conversationMember", member);
        Send("conversationMember", member); // Own changes come twice.
        CHECK(group->MemberCount == count);
    }

    // The user's own member record, now without the mute, so the 4 messages of the group count
    // from here on.
    Send("conversationMember", R"({"Id":7,"ConversationId":"2"})");
    CHECK_FALSE(Manager->IsMuted("2"));
    CHECK(Manager->TotalUnreadCount() == 4);
    Send("conversationMember", R"({"Id":9,"ConversationId":"1"})");
    CHECK(Manager->Members()->FetchedCount() == 3);
    // The user's own removal closes the open conversation and takes it off the list.
    Send("conversationMember", R"({"Id":7,"ConversationId":"1","IsDeleted":true})");
    CHECK(Manager->ActiveConversation()->Id.empty());
    CHECK(Manager->Conversations().size() == 2);
    Send("conversation", R"({"Id":"2","IsDeleted":true})");
    CHECK(Manager->Conversations().size() == 1);
}

TEST_CASE_FIXTURE(ChatFixture, "A new group gathers its members here and is made at once")
{
    auto const member = [](int64_t id, bool isDeleted = false) {
        auto const made = std::make_shared<ConversationMember>();
        made->Id = id;
        made->IsDeleted = isDeleted;
        return made;
    };
    CHECK(Run(Manager->AddOrModifyMembers({})).Error() == Error::ConversationMemberInvalid());
    // A list of members can add but not remove; a removal goes through AddOrModifyMember, one at a
    // time.
    CHECK(
        Run(Manager->AddOrModifyMembers({member(8, true)})).Error() == Error::ConversationMembersDeleteNotSupported());
    CHECK(Run(Manager->AddOrModifyMessage(std::make_shared<Message>())).Error() == Error::ActiveConversationInvalid());
    // Golfer 8 is named twice and counted once.
    CHECK(!Run(Manager->AddOrModifyMembers({member(8), member(9), member(8)})).HasError());
    CHECK(Manager->ActiveConversation()->MemberCount == 2);
    CHECK(!Run(Manager->AddOrModifyMember(member(9, true))).HasError());
    CHECK(Manager->Members()->FetchedCount() == 1);

    Answer("POST user/7/conversations", "null");
    // "null" holds no conversation and counts as a failure. The members gathered so far must
    // survive it for the next try.
    CHECK(Run(Manager->SyncActiveConversation()).HasError()); // The draft stays.
    Answer("POST user/7/conversations", R"({"Id":"9","Type":"group","Viewer":{"Id":7}})");
    CHECK(!Run(Manager->SyncActiveConversation()).HasError());
    // A copy, so the iterator into it stays valid whatever is requested later.
    auto const requests = Server.Requests();
    // Finds the first POST, that of the failed try, which carried the same members.
    auto const post = std::ranges::find(requests, "POST", &ReceivedRequest::Method);
    REQUIRE(post != requests.end());
    auto const body = Json::Read<Conversation>(post->Body).Value();
    Settle();
    REQUIRE(body.MemberRefs.size() == 1); // Nobody who was taken out again.
    CHECK(body.MemberRefs[0].Id == 8);
    CHECK(Manager->IsActiveConversation("9"));
    CHECK(Manager->Conversations().size() == 3);

    Answer("DELETE conversation/9/member/7", "null");
    // This call fails, and the conversation stays open. The next one, with true, succeeds through
    // the answer set above, by which golfer 7 leaves the group.
    CHECK(Run(Manager->DeleteOrLeaveActiveConversation(false)));
    CHECK(Manager->IsActiveConversation("9"));
    CHECK(!Run(Manager->DeleteOrLeaveActiveConversation(true)));
    CHECK(Manager->Conversations().size() == 2);
    CHECK(Run(Manager->DeleteOrLeaveActiveConversation(true)) == Error::ActiveConversationInvalid());
}

TEST_CASE_FIXTURE(ChatFixture, "A badge counts what is unread")
{
    auto& services = Services::Initialize();
    // The manager belongs to the fixture, so the pointer given to the services must not delete it.
    services.Register(std::shared_ptr<ConversationManager>(&*Manager, [](auto) {}));
    {
        // Lives in a block of its own, so that the stage is gone before the services are disposed
        // of.
        Stage::StageTest stage;
        auto const bar = Stage::Templates::Instantiate("Controls/TopBarWidget", stage.Root);
        stage.Step();
        CHECK(stage.Shows("2"));
        // 9 - 3 = 6 unread; the muted group adds nothing.
        Send("conversationMessage", MakeMessage(9));
        CHECK(stage.Shows("6"));
        // 500 - 3 = 497 unread, which the badge shows as 99.
        Send("conversationMessage", R"({"Id":"x","Seq":500,"ConversationId":"1","Sender":{"Id":8}})");
        CHECK(stage.Shows("99"));
        Send("conversation", R"({"Id":"1","IsDeleted":true})");
        CHECK_FALSE(stage.Shows("99"));
        bar->DestroyNow();
    }
    Services::Dispose();
}

TEST_CASE_FIXTURE(ChatFixture, "The open conversation is fetched again after a while away")
{
    Open();
    auto const fetches = [this] {
        // Compares the whole target, so requests for the messages or members of the conversation
        // don't count.
        return std::ranges::count(Server.Requests(), "/api/3/conversation/1", &ReceivedRequest::Target);
    };
    CHECK(fetches() == 1);
    // An absence of 30 seconds causes no fetch, one of 46 does. The simulated clock jumps, so
    // nobody waits.
    for (auto const& [seconds, count] : {std::pair(30, 1), std::pair(46, 2)}) {
        Focus.OnFocus(false);
        Clock->Advance(TimeSpan::FromSeconds(seconds));
        Focus.OnFocus(true);
        Settle();
        CHECK(fetches() == count);
    }
}

TEST_CASE_FIXTURE(
    ChatFixture, "A message that comes while the application is in the background is seen once it is back")
{
    Open();
    auto const reports = [this] {
        // Lets reports that are still on their way arrive before they are counted.
        Settle();
        return std::ranges::count_if(Server.Requests(), [](ReceivedRequest const& request) {
            // Looks for a part, since the target ends with the number of the message seen.
            return request.Target.find("conversation/1/member/7/lastseen") != std::string::npos;
        });
    };
    auto const before = reports();
    Focus.OnFocus(false);
    Send("conversationMessage", MakeMessage(6));
    CHECK(reports() == before);
    Focus.OnFocus(true);
    CHECK(reports() == before + 1);
}

TEST_CASE("Golfers write to each other through the local server")
{
    constexpr int unreadInWorld = 2; // In her group from resources/World/conversations.json.
    // Declared first, because everything below refers to its session and must be destroyed before
    // it.
    Testing::LocalApp app;
    auto const golfer = Testing::LocalServer().KnownAccount();
    auto const password = Testing::LocalServer().KnownPassword();
    Shell::Router::Init({}, nullptr, {.FileName = {}});
    AppConfig const config;
    Shell::FocusManager focus;
    Analytics::AnalyticsService analytics(*app.Session, {});
    ServerEvents::EventService events(*app.Session, focus, false);
    ConversationManager manager(
        *app.Session, config, events, std::make_unique<ConversationAPI>(*app.Session, 25, nullptr), analytics, focus);
    auto const write = [&](char const* text) {
        auto const message = std::make_shared<Message>();
        message->Type = MessageTypes::Text;
        message->Body = text;
        return app.Run(manager.AddOrModifyMessage(message)).Value();
    };

    REQUIRE(!app.SignInAsKnown());
    // Kept before the next login replaces the session's user; Jonas needs it to open a
    // conversation with this golfer.
    auto const own = app.Session->Data().UserId;
    REQUIRE(!app.Run(app.Session->Login("jonas.ekberg@lark.example", password)).HasError());
    auto const conversation = app.Run(manager.OpenConversation(own, false)).Value();
    REQUIRE(conversation);
    REQUIRE(!app.Run(manager.ChangeActiveConversation(conversation->Id, false)).HasError());
    REQUIRE(write("Sunday at nine?"));
    // Jonas's token, with which he can still write after the session has passed to the other
    // golfer.
    auto const token = app.Session->Data().AccessToken;

    REQUIRE(!app.Run(app.Session->Login(golfer, password)).HasError());
    REQUIRE(!app.Run(manager.SyncConversations()).HasError());
    CHECK(manager.TotalUnreadCount() > unreadInWorld);
    REQUIRE(!app.Run(manager.ChangeActiveConversation(conversation->Id, true)).HasError());
    // The task of opening doesn't wait for the messages.
    MainLoop::RunUntil([&] { return manager.Messages()->FetchedCount() > 0; });
    bool isOpen = false;
    std::string heard;
    auto const endpoint = "sse/user/" + std::to_string(own);
    // A second listener on the same user's events, which shows that the server sends the reply
    // out, apart from what the manager does with it.
    ServerEvents::EventService bystander(*app.Session, focus, false);
    auto const opened = bystander.AddConnectionOpenedListener(endpoint, [&](bool) { isOpen = true; });
    auto const listener =
        bystander.AddEventListener(endpoint, "conversationMessage", [&](ServerEvents::Message const& event) {
            if (auto const message = event.TryGetData<Message>())
                heard = message->Body;
        });
    // An event sent before the stream is open could be missed, so the reply waits for it.
    MainLoop::RunUntil([&] { return isOpen; });
    auto const reply = write("Fine. 🏌");
    REQUIRE(reply);
    MainLoop::RunUntil([&] { return !heard.empty(); });
    CHECK(heard == "Fine. 🏌");
    // Sent past the manager, with Jonas's token, so the message can reach the list just by an
    // event.
    auto const answer = app.Run(Device::HttpClient::Get().Send({.Method = Device::HTTPMethod::POST,
        .Url = Testing::LocalServer().ApiRoot() + "3/conversation/" + conversation->Id + "/messages",
        .Headers = {{"Authorization", "Bearer " + token}, {"Content-Type", "application/json"}},
        .Body = R"({"Type":"text","Body":"See you!"})"}));
    CHECK(answer.State == Device::HttpState::Finished);
    MainLoop::RunUntil([&] { return manager.Messages()->Data()[0]->Body == "See you!"; });
    auto const photo = Stage::Resources::Find("pictures/photo.png");
    auto const picture = std::make_shared<Message>();
    picture->Type = MessageTypes::Image;
    // A file that doesn't exist gives an error, and the same message object can be used for the
    // next try.
    CHECK(app.Run(manager.CreateMediaMessage(picture, {Media::MediaType::Image, app.Folder.Path + "/none.png"}))
            .HasError());
    auto const sent = app.Run(manager.CreateMediaMessage(picture, {Media::MediaType::Image, photo}));
    REQUIRE(!sent.HasError());
    CHECK(sent.Value()->File->IsValid());
    CHECK(manager.Media()->FetchedCount() == 1);
    CHECK(manager.ActiveConversation()->MediaCount == 1);

    // Changes the message that was sent; since it has an Id by now, this is an edit and not a new
    // message.
    reply->Body = "Ten is better.";
    CHECK(app.Run(manager.AddOrModifyMessage(reply)).Value()->IsEdited);
    CHECK(!app.Run(manager.DeleteMessage(reply, true)));
    MainLoop::RunUntil([&] { // The server's word of the change may come after the removal.
        return std::ranges::none_of(manager.Messages()->Data(),
            [&](MessagePtr const& message) { return message->Id == reply->Id && !message->IsDeleted; });
    });
    // What Jonas wrote has been seen in the open conversation, which leaves the 2 of the group.
    CHECK(manager.TotalUnreadCount() == unreadInWorld);
    CHECK(!app.Run(app.Session->LogOut()));
    CHECK(manager.Conversations().empty());
    Shell::Router::ResetAll();
}

TEST_CASE_FIXTURE(ChatFixture, "A conversation that comes after the sign-out is neither listed nor opened")
{
    // Both requests are begun but not awaited, so their answers come after the session is cleared.
    auto const list = Manager->SyncConversations();
    auto const opened = Manager->ChangeActiveConversation("1", false);
    Session->Clear();
    // The one update is the sign-out emptying the list. The late answers end without an error and
    // add no second one.
    CHECK(ListUpdates == 1);
    CHECK(!Run(list).HasError());
    CHECK(!Run(opened).HasError());
    CHECK(ListUpdates == 1);
    CHECK(Manager->Conversations().empty());
    CHECK(Manager->ActiveConversation()->Id.empty());
}
