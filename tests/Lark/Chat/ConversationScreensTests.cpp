/*
 * Plays a golfer's way through the chat screens against a test server, and checks the outcome on
 * screen, in the chat model, in the server's database or in the route. A test typically opens a
 * chat, has the server hold, drop or refuse chosen requests, goes on acting meanwhile, and then
 * lets the answers through. Other golfers act by requests sent in their name. The order of
 * holding, acting and releasing matters, as it is what makes an answer come late.
 */
#include "Device/Clipboard.h"
#include "Backend/Database.h"
#include "Lark/Chat/ChatTest.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Controls/Control.h"
#include "Stage/Input/Input.h"
#include "Stage/ScreenReader.h"

using namespace Lark;
using namespace Lark::Chat;

namespace {

struct ScreensTest : ChatTest {
    // A part of a text is enough to find it. With several finds the first one counts; without one
    // the test stops here and prints the screen.
    Stage::Vec2 PlaceOf(std::string_view text)
    {
        auto const found = Stage::ScreenReader::FindText(GetScene(), text);
        REQUIRE_MESSAGE(!found.empty(), text, " isn't in\n", Screen());
        return found.front().Area.Center();
    }

    void Hold(std::string_view text)
    {
        auto const place = PlaceOf(text);
        GetScene().GetInput().ForgetLastTap();
        GetScene().GetInput().PointerDown(0, place);
        // The pointer stays down for 0.7 seconds, which makes this a long press and not a tap.
        Wait(0.7f);
        GetScene().GetInput().PointerUp(0, place);
        Settle();
    }

    // A new group with Maja and Jonas. Only its creation is left to do.
    void PrepareGroup(std::string const& name)
    {
        Open("/conversations");
        Tap("New chat");
        Tap("New group");
        Tap("Maja Forsell");
        // One pick isn't enough to go on, and the creator doesn't count as a second one.
        CHECK(!FindNode("Next")->GetComponent<Stage::Button>()->IsInteractable());
        CHECK(Shows("Choose at least two"));
        Tap("Henrik Sandell");
        Tap("Next");
        PressBack(); // A change of mind.
        // The picks outlast going back, so this second tap takes the golfer out again.
        Tap("Henrik Sandell");
        Tap("Jonas Ekberg");
        Tap("Next");
        TypeInto("GroupName", name);
    }

    // Ends in the new group.
    std::string MakeGroup(std::string const& name)
    {
        PrepareGroup(name);
        Tap("Create group");
        REQUIRE(Sees("Only the members of this group"));
        return IdOf(name);
    }
};

}

TEST_CASE_FIXTURE(ScreensTest, "The list has the latest conversation first, and none in which nothing was said")
{
    // A conversation without a message exists on the server but must not get a row.
    Server.Send("jonas.ekberg", "POST 3/user/me/conversations",
        R"({"Type":"private","MemberRefs":[{"Id":)" + std::to_string(Me) + "}]}");
    // The tag is part of what was written and has to show as typed.
    Say("amina.yusuf", Private, "<b>Tuesday");
    Open("/conversations");
    REQUIRE(Sees("Amina: <b>Tuesday"));
    Wait(3); // The banner goes.
    // Y grows upwards, so the greater one is the higher row.
    CHECK(PlaceOf("Amina Yusuf").Y > PlaceOf("Saturday four-ball").Y);
    CHECK(!Shows("Jonas Ekberg"));
}

TEST_CASE_FIXTURE(
    ScreensTest, "A new group that comes late opens for who has gone back, and leaves alone who has left the chats")
{
    PrepareGroup("Sunday");
    // The server gets a held request, but its answer waits. That leaves time to press back while
    // the group is being made.
    Server.Hold("POST conversations");
    Tap("Create group");
    Wait(1);
    PressBack();
    SUBCASE("Gone back")
    {
        Server.Release("POST conversations");
        CHECK(Sees("Only the members of this group"));
    }
    SUBCASE("Left the chats")
    {
        Open("/courses");
        Wait(1);
        Server.Release("POST conversations");
        Settle();
        // The group is made all the same, but its late answer doesn't pull the golfer away from
        // the page opened since.
        CHECK(OpenRoute() == "/courses");
        CHECK(!IdOf("Sunday").empty());
    }
}

TEST_CASE_FIXTURE(ScreensTest, "A message is answered, copied, edited and deleted")
{
    OpenChat(Group);
    // Neither a tap nor a scroll may open the message's menu; that takes a long press.
    Tap("Happy to win twice.");
    Wait(1);
    auto const place = PlaceOf("Happy to win twice.");
    Drag(place, place + Stage::Vec2{0, 400});
    Wait(1);
    CHECK(!Shows("Reply"));
    Hold("Happy to win twice.");
    CHECK(!Shows("Delete"));
    Tap("Reply");
    CHECK(Sees("Replying to Henrik Sandell - Cancel"));
    Type("We shall see");
    PressReturn();
    Settle();
    CHECK(FindNode("QuotedText"));
    CHECK(Typed().empty());

    Hold("We shall see");
    Tap("Copy");
    CHECK(Device::Clipboard::Get().GetText() == "We shall see");
    Settle();
    Hold("We shall see");
    Tap("Edit");
    // The bar holds the old text with the caret behind it, so this makes "We shall see!", which is
    // looked for further down.
    Type("!");
    TapNode("Send");
    CHECK(Sees("Edited"));
    Settle();

    Hold("We shall see!");
    Tap("Delete");
    CHECK(Sees("This message was deleted."));
    // The deleted message was itself the answer, so the quote in it has to go too.
    CHECK(!FindNode("QuotedText"));
}

TEST_CASE_FIXTURE(ScreensTest,
    "An edit that can't be sent comes back into the bar, also after a restart, and the list stays as it was")
{
    OpenChat(Group);
    Hold("We owe you a rematch.");
    Tap("Edit");
    Type(" Or two.");
    Server.Disconnect();
    TapNode("Send");
    Tap("OK");
    CHECK(Typed() == "Better ball again? We owe you a rematch. Or two.");
    CHECK(Shows("Edit message - Cancel"));
    // No message in the model has the typed text, so the failed edit left no trace in the list.
    CHECK(std::ranges::count(Chats.Messages()->Data(), Typed(), &Message::Body) == 0);

    Server.Restore();
    Restart();
    OpenChat(Group);
    Hold("We owe you a rematch.");
    Tap("Edit");
    // The unsent text is kept for this message and comes up when it is edited again, instead of
    // the body that the server has.
    CHECK(Typed().ends_with("rematch. Or two."));
    TapNode("Send");
    Settle();
    CHECK(Shows("Or two."));
    Wait(0.5f);
    CHECK(FindNode("SendMedia"));
}

TEST_CASE_FIXTURE(ScreensTest, "A message that is edited or deleted while the chat opens shows as it is now")
{
    auto const path = "/conversation/" + Group + "/message/"
        + Server.Db().SelectText("SELECT Id FROM Messages WHERE Body = 'Happy to win twice.'");
    // The chat will ask for its messages, and the answer waits until the change is through. The
    // late page must not bring the former text back.
    Server.Hold("GET messages");
    OpenChat(Group);
    SUBCASE("edited") { Server.Send("henrik.sandell", "PUT 3" + path, R"({"Body":"Sad to win twice."})"); }
    SUBCASE("deleted") { Server.Send("henrik.sandell", "DELETE 3" + path); }
    Wait(1);
    Server.Release("GET messages");
    Settle();
    auto const& messages = Chats.Messages()->Data();
    // Newest first, also after the change and the late page have been merged.
    CHECK(std::ranges::is_sorted(messages, std::greater(), &Message::Seq));
    CHECK(std::ranges::count(messages, "Happy to win twice.", &Message::Body) == 0);
}

TEST_CASE_FIXTURE(ScreensTest, "A message that fails while the golfer is in the settings comes back too")
{
    OpenChat(Group);
    // A silenced message counts as unsent once its time is up. A held one, as in later tests, is
    // stored at once and just its answer waits.
    Server.Silence("POST messages");
    TypeInto("Writing/Field", "Fore");
    TapNode("Send");
    Tap("icon:settings");
    REQUIRE(Sees("Leave group"));
    Wait(70); // Until the request has timed out.
    Tap("OK");
    PressBack();
    Settle();
    CHECK(Typed() == "Fore");
}

TEST_CASE_FIXTURE(ScreensTest, "A message that fails after the golfer has left the chat waits there")
{
    OpenChat(Group);
    Server.Silence("POST messages");
    TypeInto("Writing/Field", "Fore");
    TapNode("Send");
    PressBack();
    Wait(70); // Until the request has timed out.
    Tap("OK");
    OpenChat(Group);
    CHECK(Typed() == "Fore");
    Server.Restore();
    TapNode("Send");
    Settle();
    // Opened once more to see that the kept text is gone after it was sent.
    PressBack();
    OpenChat(Group);
    CHECK(Typed() == "");
}

TEST_CASE_FIXTURE(
    ScreensTest, "A message that is sent while another one is on its way follows it, or comes back with it")
{
    OpenChat(Group);
    Server.Hold("POST messages");
    TypeInto("Writing/Field", "First");
    PressReturn();
    Wait(1);
    Type("Second");
    PressReturn();
    Wait(1);
    CHECK(Typed() == "");
    // Two messages were entered, but one request went out. The second waits for the answer to the
    // first, which keeps them in order.
    CHECK(Server.Count("POST messages") == 1);
    auto const sent = [&] {
        return Server.Db().SelectText(
            "SELECT group_concat(Body, ' ') FROM (SELECT Body FROM Messages WHERE Body IN ('First', 'Second') "
            "ORDER BY Seq)");
    };
    SUBCASE("sent")
    {
        Server.Release("POST messages");
        Settle();
        CHECK(sent() == "First Second");
        CHECK(Typed() == "");
    }
    SUBCASE("sent, though the answers get lost")
    {
        // The second request starts when the first has ended, so the timeouts add up: 70 seconds
        // are allowed for each.
        Wait(140); // Until both requests have timed out.
        // Both messages were stored, so the lost answers aren't reported as failures and nothing
        // returns to the bar.
        CHECK_FALSE(Shows("No answer"));
        CHECK(sent() == "First Second");
        CHECK(Typed() == "");
    }
    SUBCASE("killed")
    {
        Restart();
        Server.Restore();
        OpenChat(Group);
        CHECK(Typed() == "Second"); // The first one had arrived.
    }
    SUBCASE("another golfer signs in meanwhile")
    {
        // The waiting message must not go out under the new golfer's name. It stays with its
        // writer and is in the bar when they return.
        SignIn("henrik.sandell");
        Server.Release("POST messages");
        Settle();
        CHECK(sent() == "First");
        SignIn();
        OpenChat(Group);
        CHECK(Typed() == "Second");
    }
}

TEST_CASE_FIXTURE(ScreensTest, "Who types on when a message comes back writes behind it")
{
    OpenChat(Group);
    Server.Disconnect("POST messages");
    TypeInto("Writing/Field", "Fore");
    PressReturn();
    Settle();
    REQUIRE(Typed() == "Fore");
    // There is no tap on the field before this. It still has the input, with the caret behind the
    // returned text.
    Type(" left");
    CHECK(Typed() == "Fore left");
}

TEST_CASE_FIXTURE(ScreensTest, "What wasn't sent is back in the bar after a restart, and after an edit")
{
    OpenChat(Group);
    Server.Silence("POST messages");
    TypeInto("Writing/Field", "Fore");
    TapNode("Send");
    Settle();
    // Typed while the first text is on its way. The two are joined with a space: "Fore" and "and
    // left" become "Fore and left".
    Type("and left");
    Wait(1);
    // No failure has been reported by now, so the text must already be stored on the device to
    // survive this.
    Restart(); // Before the request has timed out.
    Server.Restore();
    OpenChat(Group);
    CHECK(Typed() == "Fore and left");

    // An edit takes over the bar. The draft is set aside for it and returns with Cancel.
    Hold("We owe you a rematch.");
    Tap("Edit");
    CHECK(Typed().ends_with("rematch."));
    Tap("Cancel");
    CHECK(Typed() == "Fore and left");
}

TEST_CASE_FIXTURE(ScreensTest, "A message that had arrived when Lark ended stands there once, and can be said again")
{
    OpenChat(Group);
    Server.Hold("POST messages");
    TypeInto("Writing/Field", "Fore");
    TapNode("Send");
    Settle();
    Restart();
    Server.Restore();
    OpenChat(Group);
    CHECK(Typed() == "");
    CHECK(Server.Db().SelectInt("SELECT count(*) FROM Messages WHERE Body = 'Fore'") == 1);
    // The same words again are a new message. If arrival were judged by the body alone, this one
    // would be swallowed.
    TypeInto("Writing/Field", "Fore");
    TapNode("Send");
    Settle();
    CHECK(Server.Db().SelectInt("SELECT count(*) FROM Messages WHERE Body = 'Fore'") == 2);
}

TEST_CASE_FIXTURE(ScreensTest, "A quote follows the message that it answers")
{
    OpenChat(Private);
    Say("amina.yusuf", Private, "The code is 4711");
    REQUIRE(Sees("The code is 4711"));
    // The newest message is at the front of the data, here the one just received.
    auto const path = " 3/conversation/" + Private + "/message/" + Chats.Messages()->Data().front()->Id;
    Hold("The code is 4711");
    Tap("Reply");
    Type("Thanks");
    PressReturn();
    Settle();
    REQUIRE(FindNode("QuotedText"));

    Server.Send("amina.yusuf", "PUT" + path, R"({"Body":"The code is 0815"})");
    // Looks at the whole screen, so the old text must be gone from the message and from the quote
    // of it.
    CHECK(Gone("4711"));
    Server.Send("amina.yusuf", "DELETE" + path);
    CHECK(Gone("0815"));
}

TEST_CASE_FIXTURE(
    ScreensTest, "The list follows new messages and the keyboard, but never moves under a golfer who reads back")
{
    // More than one page, so that older messages are left to fetch; the count further down has to
    // pass 50.
    for (int i = 0; i < 60; ++i)
        Say("amina.yusuf", Private, "Number " + std::to_string(i) + ".");
    OpenChat(Private);
    Wait(3);
    auto const rest = PlaceOf("Number 59.").Y;
    // Ninety wide letters make the bar grow, and the last message has to move up with it instead
    // of being covered.
    TypeInto("Writing/Field", std::string(90, 'w'));
    Settle();
    CHECK(PlaceOf("Number 59.").Y > FindNode("WriteBar")->WorldRect().Top());
    CHECK(PlaceOf("Number 59.").Y > rest);
    TapNode("Send");
    Settle();
    Say("amina.yusuf", Private, "Wow.");
    CHECK(Sees("Wow."));

    Server.Hold("GET messages");
    auto const requests = Server.Count("GET messages");
    // Pulls the list down towards older messages until another page is asked for. Its answer is
    // held, so a place can be noted before the page comes.
    while (Server.Count("GET messages") == requests) {
        Drag({540, 1100}, {540, 800}, 40);
        Settle();
    }
    auto const place = PlaceOf("Number 45.");
    Server.Release("GET messages");
    // An older page and a new message now arrive at opposite ends of the list, and neither may
    // shift what is being read.
    Say("amina.yusuf", Private, "Still there?");
    Settle();
    CHECK(Chats.Messages()->FetchedCount() > 50);
    // The tolerance is relative: at a height of 1000 it is about 2 units.
    CHECK(PlaceOf("Number 45.").Y == doctest::Approx(place.Y).epsilon(0.002));

    TapNode("ToNewest");
    CHECK(Sees("Still there?"));
    Settle();
    CHECK(!FindNode("ToNewest"));
}

TEST_CASE_FIXTURE(
    ScreensTest, "A conversation that the golfer has left, in whatever way, counts what comes and shows banners")
{
    // The golfer is gone before the conversation has loaded. The late answer must not mark it as
    // the open one; the empty id below stands for none.
    Server.Hold("GET conversation/" + Private);
    OpenChat(Private);
    PressBack();
    Settle();
    Server.Release();
    Settle();
    CHECK(Chats.IsActiveConversation(""));

    OpenChat(Private);
    Say("amina.yusuf", Private, "Read at once");
    REQUIRE(Sees("Read at once"));
    CHECK(!FindNode("BannerText"));
    // Leaves the chat by opening another page, not by going back. What comes now has to count as
    // unread.
    Open("/notifications");
    Settle();
    Say("amina.yusuf", Private, "Are you there?");
    REQUIRE(Sees("Are you there?"));
    CHECK(Chats.Find(Private)->UnreadCount() == 1);
    Tap("Are you there?");
    CHECK(OpenRoute() == "/conversation/" + Private);
}

TEST_CASE_FIXTURE(
    ScreensTest, "A banner names who was added, goes by itself or by a swipe, and doesn't come when muted")
{
    Server.Send("maja.forsell", "PUT 3/conversation/" + Group + "/members",
        R"([{"Id":)" + std::to_string(Server.UserId("amina.yusuf")) + "}]");
    CHECK(Sees("Amina Yusuf added to the group \"Saturday four-ball\""));
    Wait(2.5f);
    CHECK(!FindNode("BannerText"));

    Say("maja.forsell", Group, "Welcome");
    Wait(0.5f);
    auto const place = PlaceOf("Welcome");
    Drag(place, place + Stage::Vec2{0, 100}, 4);
    // Too short a wait for the banner to end by itself, so it was the swipe that closed it.
    Wait(0.3f);
    CHECK(!FindNode("BannerText"));
    // The swipe wasn't taken for a tap, which would have opened the chat.
    CHECK(OpenRoute() == "/landingpage");

    OpenChat(Group, "/settings");
    Tap("Mute");
    Settle();
    PressBack();
    Say("maja.forsell", Group, "Anybody?");
    Wait(0.5f);
    CHECK(!FindNode("BannerText"));
}

TEST_CASE_FIXTURE(ScreensTest, "A new group has those who were picked last, and back from it leads to the list")
{
    auto const id = MakeGroup("Tuesday nine");
    auto const& members = Chats.Find(id)->MemberRefs;
    // The creator and the two last picks; the one who was taken out again is missing.
    CHECK(members.size() == 3);
    CHECK(std::ranges::count(members, Server.UserId("henrik.sandell"), &ConversationMemberRef::Id) == 0);
    PressBack();
    CHECK(OpenRoute() == "/conversations");
}

TEST_CASE_FIXTURE(ScreensTest, "An admin appoints, removes and adds members")
{
    auto const id = MakeGroup("Tuesday nine");
    Tap("icon:settings");
    Tap("Members (3)");
    TapNode("EditMembers");
    Settle();
    // The controls in a row are tapped by place: 24 below the centre of the name, at 790 across to
    // appoint and at 990 to remove.
    auto const jonas = PlaceOf("Jonas Ekberg").Y - 24;
    Tap({790, jonas});
    Settle();
    CHECK(std::ranges::count(Chats.Members()->Data(), true, &ConversationMember::IsAdmin) == 2);
    Tap({990, jonas});
    TapNode("ConfirmButton");
    CHECK(Gone("Jonas Ekberg"));

    TapNode("DoneEditing");
    Tap("Add members");
    // Already a member, so the tap selects nothing.
    Tap("Maja Forsell");
    CHECK(Shows("0 selected"));
    Tap("Henrik Sandell");
    Tap("Done");
    REQUIRE(WaitUntil([&] { return OpenRoute() == "/conversation/" + id + "/members"; }));
    CHECK(Sees("Henrik Sandell"));
}

TEST_CASE_FIXTURE(ScreensTest, "Whom another admin has added meanwhile keeps the rights that go with it")
{
    auto const id = MakeGroup("Tuesday nine");
    auto const henrik = Server.UserId("henrik.sandell");
    Open("/conversation/" + id + "/members/add");
    Tap("Henrik Sandell");
    Tap("Amina Yusuf");
    REQUIRE(Sees("2 selected"));
    // One of the two picked golfers becomes a member and an admin while the selection is still
    // open. Done must not turn them into a plain member.
    Server.Send("nora.lindqvist", "PUT 3/conversation/" + id + "/members",
        R"([{"IsAdmin":true,"Id":)" + std::to_string(henrik) + "}]");
    Settle();
    Tap("Done");
    Settle();
    // Two admins, the creator and the one added meanwhile. The five members are the first three
    // and the two picked here.
    CHECK(Server.Db().SelectInt("SELECT sum(IsAdmin) FROM ConversationMembers WHERE ConversationId = ?", id) == 2);
    CHECK(Server.Db().SelectInt("SELECT count(*) FROM ConversationMembers WHERE ConversationId = ?", id) == 5);
}

TEST_CASE_FIXTURE(ScreensTest, "What the server refuses in the settings is undone")
{
    auto const id = MakeGroup("Tuesday nine");
    Tap("icon:settings");
    Settle();
    // Requests are refused from here until Restore, so each change has to be taken back on the
    // screen and in the model.
    Server.Fail();
    TypeInto("GroupName", " and ten");
    PressReturn();
    Tap("OK");
    CHECK(!Shows("and ten"));
    CHECK(Chats.Find(id)->Title == "Tuesday nine");
    TapNode("Mute");
    Tap("OK");
    CHECK(!FindNode("Mute")->GetComponent<Stage::Toggle>()->IsOn());
    Tap("Delete group");
    TapNode("ConfirmButton");
    Tap("OK");
    CHECK(Chats.IsActiveConversation(id));

    Server.Restore();
    Tap("Delete group");
    TapNode("ConfirmButton");
    CHECK(WaitUntil([&] { return OpenRoute() == "/conversations"; }));
    Settle();
    CHECK(!Shows("Tuesday nine"));
    // That notice is for a golfer whose chat was ended by somebody else, not for the one who
    // deleted it.
    CHECK(!Shows("This chat has ended"));
}

TEST_CASE_FIXTURE(ScreensTest, "Who leaves a group again, as the first answer got lost, is out of it")
{
    OpenChat(Group);
    // A 404 here means that the golfer is already out, which is what leaving was to reach. It
    // counts as done and brings no error.
    Server.Fail("DELETE member/*", {.Status = 404});
    Chats.Router.ConversationSettings(Group);
    Tap("Leave group");
    TapNode("ConfirmButton");
    CHECK(WaitUntil([&] { return OpenRoute() == "/conversations"; }));
    Settle();
    CHECK(!FindNode("OkButton"));
}

TEST_CASE_FIXTURE(ScreensTest, "Who is in another chat before leaving a group is answered stays there")
{
    OpenChat(Group);
    Chats.Router.ConversationSettings(Group);
    Tap("Leave group");
    Server.Hold("DELETE member/*");
    TapNode("ConfirmButton");
    Wait(1);
    OpenChat(Private);
    Chats.Router.ConversationSettings(Private);
    Settle();
    auto const route = OpenRoute();
    // The answer would lead to the list if the golfer were still in the group. In another chat's
    // settings it must not change the page.
    Server.Release("DELETE member/*");
    Settle();
    CHECK(OpenRoute() == route);
}

TEST_CASE_FIXTURE(
    ScreensTest, "Who is removed from an open group is told, and a conversation that can't be opened says why")
{
    // Puts the list beneath the chat, for the golfer to land on when it ends.
    Open("/conversations");
    OpenChat(Group);
    // The message's menu is open when the removal comes, and has to close with the chat.
    Hold("Happy to win twice.");
    Server.Send("maja.forsell", "DELETE 3/conversation/" + Group + "/member/" + std::to_string(Me));
    CHECK(Sees("This chat has ended"));
    CHECK(OpenRoute() == "/conversations");
    Tap("OK");
    Settle();
    CHECK(!Shows("Reply"));

    Server.Disconnect();
    Tap("Amina Yusuf");
    REQUIRE(Sees("No connection"));
    Server.Restore();
    Tap("Try again");
    CHECK(Sees("Amina"));
    CHECK(Gone("No connection"));
}

TEST_CASE_FIXTURE(ScreensTest, "What a blocked golfer says isn't shown, and nobody is offered a chat with them")
{
    auto const henrik = Server.UserId("henrik.sandell");
    SUBCASE("Blocked here")
    {
        Await(Social::CommunityAPI::ChangeRelationship(
                  Social::RelationshipAction::Block, Me, henrik, /*viaQr=*/false, /*silent=*/false, ""))
            .Value();
    }
    SUBCASE("Blocked on another device")
    {
        Server.Send("nora.lindqvist", "POST 2/user/me/relationship/" + std::to_string(henrik) + "/block");
        Settle();
    }
    // The first round sees the block as it comes in, the second one after a restart.
    for (int start = 0; start < 2; ++start) {
        OpenChat(Group);
        CHECK(Sees("Message from somebody you have blocked"));
        CHECK(!Shows("Happy to win twice."));
        Open("/conversations");
        Tap("New chat");
        CHECK(Sees("Maja Forsell"));
        CHECK(!Shows("Henrik Sandell"));
        Restart();
        Settle();
    }
}

TEST_CASE_FIXTURE(ScreensTest, "The members of a group that is being made can be changed, and two lead on to its name")
{
    // The empty id stands for the group that is being made.
    Chats.Router.ConversationMembers("");
    Tap("Add members");
    Tap("Maja Forsell");
    Tap("Henrik Sandell");
    Tap("Next");
    Chats.Router.ConversationMembers("");
    TapNode("EditMembers");
    Settle();
    CHECK(!Shows("Admin"));
    Tap({990, PlaceOf("Henrik Sandell").Y - 24});
    TapNode("ConfirmButton");
    CHECK(Gone("Henrik Sandell"));
    // One pick is left, and two are needed.
    CHECK(!FindNode("Next")->GetComponent<Stage::Button>()->IsInteractable());

    TapNode("DoneEditing");
    Tap("Add members");
    // The selection starts with the golfer who stayed, so one more is enough.
    CHECK(Sees("1 selected"));
    Tap("Jonas Ekberg");
    Tap("Next");
    Chats.Router.ConversationMembers("");
    Tap("Next");
    TypeInto("GroupName", "Tuesday nine");
    Tap("Create group");
    REQUIRE(Sees("Only the members of this group"));
    CHECK(Chats.Find(IdOf("Tuesday nine"))->MemberRefs.size() == 3);
}

TEST_CASE_FIXTURE(
    Testing::AppTest, "A row reports its conversation, and a notice stays for four seconds from the last tap")
{
    Open("/template/UI/Developers/SpecimenSocial");
    Tap("Sunday foursomes");
    Wait(3);
    TapNode("Choice");
    // This is 6.5 seconds after the first tap but 3.5 after the second, which began the time anew.
    // One more second makes 4.5, and the notice is gone.
    Wait(3.5f);
    CHECK(Shows("You chose Sunday foursomes"));
    Wait(1);
    CHECK(!Shows("You chose"));
}
