// On a slow network golfers go on before the answer comes. It may then change nothing of where they are.
#include "Backend/Database.h"
#include "Core/TaskUtils.h"
#include "Device/Location.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/AppTest.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Social/Services/Relationships.h"

using namespace Lark;
using Testing::AppTest;

namespace {

struct LateAnswerTest : AppTest {
    // Goes through the screen as a golfer would, and returns after two steps without waiting for
    // the answer, so that a test can act while the sign-in is under way.
    void TypeAccount(std::string_view golfer, std::string const& password)
    {
        Tap("Log in with e-mail");
        Type("E-mail", Server.Email(golfer));
        Type("Password", password);
        PressReturn();
        Step(2);
    }
};

}

TEST_CASE_FIXTURE(LateAnswerTest, "A chat that opens late leaves golfers where they have gone")
{
    SignIn();
    auto const userId = Server.UserId("maja.forsell");
    Open("/notifications");
    Settle();
    // From here the answer is kept back until Release, so the golfer is on another page by the
    // time the chat can open.
    Server.Hold("POST conversations");
    auto const opening =
        Services::Need<Chat::ConversationManager>().OpenConversation(userId, /*clearRouteHistory=*/true);
    Open("/courses");
    Server.Release("POST conversations");
    Settle();
    CHECK(OpenRoute() == "/courses");

    // The same call without a delay must lead to the chat. Otherwise the check above would also
    // pass if opening a chat never led anywhere.
    REQUIRE(!Await(Services::Need<Chat::ConversationManager>().OpenConversation(userId, true)).HasError());
    CHECK(OpenRoute().starts_with("/conversation/")); // Whoever has stayed gets there.
}

TEST_CASE_FIXTURE(LateAnswerTest, "Who goes back from a sign-in isn't signed in later")
{
    Server.Hold("POST login");
    TypeAccount("nora.lindqvist", Server.Password());
    // The request has to be at the server before the back key is pressed, or the test would only
    // show that an unsent sign-in can be dropped.
    CHECK(WaitUntil([&] { return Server.Count("POST login") == 1; }));
    PressBack();
    Wait(1);
    // Checked before the answer is released: going back must free the screen by itself.
    CHECK(!Shell::LoadingIndicator::IsVisible());
    Server.Release("POST login");
    Settle();
    CHECK(!IsSignedIn());
}

TEST_CASE_FIXTURE(
    LateAnswerTest, "The refusal of a former sign-in, come late, doesn't sign out who has signed in since")
{
    Server.Hold("POST login");
    auto const former = Services::Need<Api::ISession>().Login(Server.Email("nora.lindqvist"), "wrong");
    Wait(1);
    // Lets later sign-ins through at once, while the answer to the wrong password stays held until
    // Release. Thus the newer sign-in overtakes the former.
    Server.Restore("POST login");
    TypeAccount("henrik.sandell", Server.Password());
    CHECK(WaitUntil(IsSignedIn));
    Server.Release("POST login");
    Settle();
    CHECK(IsSignedIn());
}

TEST_CASE_FIXTURE(LateAnswerTest, "Who signs out isn't told later that the session has ended")
{
    SignIn();
    // With the answers held, the sign-out is still under way when the page asks for notifications,
    // and the refusal arrives only after the golfer has left.
    Server.Hold();
    Server.Fail("GET notifications", {.Status = 401});
    auto const leaving = Services::Need<Api::ISession>().LogOut();
    Step();
    Open("/notifications"); // Refused, as the server has ended the session already.
    // Nothing has been released yet, so the sign-out must complete without its answer.
    REQUIRE(WaitUntil([&] { return leaving.IsCompleted(); }));
    // Makes sure that there was a request to refuse. Without one the last check would prove
    // nothing.
    CHECK(Server.Count("GET notifications") > 0);
    Server.Release();
    Settle();
    CHECK(!Shows("You are signed out"));
}

TEST_CASE_FIXTURE(
    LateAnswerTest, "Golfers are told what fails for them, and not what fails for who had the phone before")
{
    constexpr char Call[] = "POST relationship/*/request";
    auto const stranger = Server.UserId("ingrid.haugland");
    // Nobody awaits the result here, so a failure can reach the golfer only through what the
    // application shows by itself.
    auto const ask = [&] {
        TaskUtils::Forget(Social::Relationships::Change(Social::RelationshipAction::Request, stranger, "Test"));
    };
    SignIn();
    (void)Await(Services::Need<Api::UserAPI>().GetByID(stranger));
    // doctest runs the whole test once for each subcase, so what follows them is checked for a
    // late refusal and for silence alike.
    SUBCASE("The session has ended")
    {
        Server.Db().Execute("DELETE FROM Sessions");
        Server.Hold(Call);
    }
    SUBCASE("There is no answer") { Server.Silence(Call); }
    ask();
    REQUIRE(WaitUntil([&] { return Server.Count(Call) == 1; }));
    // The phone changes hands while the request of the first golfer is open. Its failure then
    // belongs to nobody who is signed in.
    SignOut();
    SignIn("amina.yusuf");
    Server.Release(Call);
    // Long, so that a failure of either kind has time to show up in the second golfer's session.
    Wait(90);
    CHECK(!Shows("OK"));
    CHECK(!Shows("You are signed out"));

    // Now the request of the present golfer fails, and the message must appear. This shows that
    // the silence above isn't due to messages that never come.
    Server.Fail(Call, {.Status = 401, .Code = 100, .SubCode = 1});
    ask();
    CHECK(Sees("You are signed out"));
}

TEST_CASE_FIXTURE(LateAnswerTest, "Only the session that a sign-out was meant for ends")
{
    SignIn();
    Server.Hold("POST logout");
    auto const first = Services::Need<Api::ISession>().LogOut();
    // Leaves the first sign-out waiting, so that the second one begins before the session is gone.
    Wait(2);
    auto const second = Services::Need<Api::ISession>().LogOut(); // Tapped again on a slow network.
    REQUIRE(WaitUntil([&] { return first.IsCompleted(); }));
    SignIn("amina.yusuf");
    // The second sign-out may complete only after the next golfer has signed in. It was meant for
    // the former session and must leave the new one alone.
    REQUIRE(WaitUntil([&] { return second.IsCompleted(); }));
    CHECK(IsSignedIn());
}

TEST_CASE_FIXTURE(LateAnswerTest, "The back key frees the screen of what the former page waits for")
{
    SignIn();
    Open("/courses");
    // Opened second, so that the back key has a page to return to.
    Open("/notifications");
    Settle();
    {
        // Stands for a page that waits with the input blocked. It lives until the closing brace,
        // so in the checks within, only the back key can have hidden the indicator.
        Shell::LoadingIndicator::Scope const loading({.PreventInput = true});
        Wait(1);
        CHECK(Shell::LoadingIndicator::IsVisible());
        PressBack();
        Step(2);
        CHECK(OpenRoute() == "/courses");
        CHECK(!Shell::LoadingIndicator::IsVisible());
    }
    // The end of the scope comes after the indicator was already hidden, and mustn't bring it
    // back.
    CHECK(!Shell::LoadingIndicator::IsVisible());
}

TEST_CASE_FIXTURE(
    LateAnswerTest, "A shared link that comes late leads away from a new round only if the golfer wants it")
{
    Phone<Device::SimulatedLocation>().SetPosition({.Latitude = 59.3, .Longitude = 18.1, .HorizontalAccuracy = 5});
    // SignIn returns the golfer's id, so the shared link leads to their own profile.
    auto const route = "/profile/" + std::to_string(SignIn());
    auto const shared = Await(Media::SharingService::GetObfuscatedlink(route)).Value();
    // Opens the link, moves on to `nextPage` while the lookup is held, and then lets the answer
    // come. It doesn't settle at the end, so each caller waits for what it expects.
    auto const open = [&](std::string const& nextPage) {
        Server.Hold("GET share/*");
        Open("https://lark.links.corvel.example?adj_t=profile&ref=" + shared.Key);
        Open(nextPage);
        Settle();
        Server.Release("GET share/*");
    };
    open("/coursesetup/wizard");
    CHECK(Sees("Open the link?"));
    Tap("Not now");
    Settle();
    CHECK(OpenRoute() == "/coursesetup/wizard");
    // Nothing would be lost on this page, so the link is followed without a question.
    open("/courses");
    CHECK(WaitUntil([&] { return OpenRoute() == route; }));
    open("/coursesetup/wizard");
    Tap("Open");
    CHECK(WaitUntil([&] { return OpenRoute() == route; }));
}

TEST_CASE_FIXTURE(LateAnswerTest, "A new event that is given up doesn't stay, whatever the network does meanwhile")
{
    SignIn();
    Open("/rvb/create");
    TapNode("Name/Place/Field");
    Type("Autumn Cup");
    // Counts in the server's own records, since the phone could have forgotten the event while the
    // server still keeps it.
    auto const count = [&] {
        return Server.Db().SelectInt("SELECT count(*) FROM Games WHERE Record LIKE '%Autumn Cup%'");
    };
    SUBCASE("The server hasn't answered yet")
    {
        Server.Hold("PATCH game/*");
        TapNode("NextButton");
        CHECK(WaitUntil([&] { return Server.Count("PATCH game/*") == 1; }));
        // Only the answer is held, not the request: the server has stored the event already,
        // though the phone doesn't know it yet.
        CHECK(count() == 1);
        PressBack();
        Server.Release("PATCH game/*");
    }
    SUBCASE("It can't be reached any more")
    {
        TapNode("NextButton");
        Settle();
        Server.Disconnect();
        PressBack();
        Settle();
        PressBack();
        Settle();
        // The event is still there, as its removal can't reach a server that is cut off. It has to
        // be made up for later.
        CHECK(count() == 1);
        Server.Restore();
        // The first call fetches the signal and the second raises it, which tells the application
        // that the server can be reached again.
        Api::Connection::OnBack()();
    }
    Settle();
    CHECK(count() == 0);
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(LateAnswerTest, "What was asked for before a change never puts the former state back")
{
    auto const me = SignIn();
    auto const elsa = Server.UserId("elsa.norrman");
    auto& user = Services::Need<Shell::CurrentUser>();
    auto& chats = Services::Need<Chat::ConversationManager>();
    auto const groupId = Server.Db().SelectText("SELECT Id FROM Conversations WHERE Title = 'Saturday four-ball'");
    constexpr int64_t CourseId = 1050;
    auto const feed = Social::Feed::GetInstance(Social::PostSource::SocialFeed);
    // Another golfer's post, so that the feed has one that can be liked.
    Server.Send("maja.forsell", "POST 3/user/me/feed", R"({"Body":"Eagle on the ninth"})");
    feed->LoadWithRetry(me);
    Settle();
    auto const post = feed->GetPost(0);
    // One kind of data: Ask requests it, Change alters it while that answer, which shows the state
    // before, is under way, and IsChanged tells whether the change is to be seen.
    struct Case {
        char const* Call;
        std::function<void()> Ask;
        std::function<void()> Change;
        std::function<bool()> IsChanged;
    };
    Case const cases[] = {
        {"GET users", [&] { user.Refresh(/*forceRefresh=*/true); },
            [&] { (void)Await(user.SetSetting("Subtitle", std::string("Fore"), /*patchUser=*/true)); },
            [&] { return user.User()->Subtitle == "Fore"; }},
        {"GET courses", [&] { TaskUtils::Forget(Courses::UserCoursesAPI::FetchTaggedCourses(me, /*force=*/true)); },
            [&] { Await(Courses::UserCoursesAPI::SetCurrentUserFavorite(CourseId, true)); },
            [&] { return Courses::UserCoursesAPI::IsFavorite(CourseId); }},
        {"GET community",
            [&] { TaskUtils::Forget(Social::CommunityAPI::UserCommunityByID(me, /*forceRefresh=*/true)); },
            [&] {
                (void)Await(Social::CommunityAPI::ChangeRelationship(Social::RelationshipAction::Accept, me, elsa,
                    /*viaQr=*/false, /*silent=*/false, "Test"));
            },
            [&] { return Social::CommunityAPI::IsFriend(elsa); }},
        {"GET conversations", [&] { TaskUtils::Forget(chats.SyncConversations()); },
            [&] {
                (void)Await(chats.OpenConversation(Server.UserId("maja.forsell"), /*clearRouteHistory=*/true));
                Settle();
            },
            [&] { return !chats.ActiveConversation()->Id.empty() && !Shows("This chat has ended"); }},
        {"GET conversations", [&] { TaskUtils::Forget(chats.SyncConversations()); },
            [&] {
                auto const group = Await(chats.ChangeActiveConversation(groupId, /*force=*/false)).Value();
                // A copy is altered and sent first, and then put into the active conversation.
                // That is cleared at the end, so the mute has to be found by the id of the group.
                auto viewer = group->Viewer;
                viewer.IsConversationMuted = true;
                (void)Await(chats.AddOrModifyMember(std::make_shared<Chat::ConversationMember>(groupId, viewer)));
                chats.InjectViewerToActiveConversation(viewer);
                chats.ClearActiveConversation();
            },
            [&] { return chats.IsMuted(groupId); }},
        {"GET socialfeed", [&] { feed->LoadWithRetry(me); }, [&] { (void)Await(Social::PostUtils::ToggleLike(post)); },
            [&] {
                // A missing post counts as changed, since only a post shown without the like would
                // be wrong. The check before the change therefore needs the feed to be loaded.
                auto const shown = feed->GetPost(post->Id); // None while they are loaded.
                return !shown || shown->IsLiked();
            }},
    };
    for (auto const& [call, ask, change, isChanged] : cases) {
        INFO(std::string(call));
        // If the state were there from the start, the case would pass without testing anything.
        CHECK_FALSE(isChanged());
        Server.Hold(call);
        ask();
        // Lets the request go out while its answer is still held. Restoring first would make it an
        // ordinary, timely answer.
        Step();
        Server.Restore(); // Only that answer is late.
        change();
        CHECK(isChanged());
        Server.Release(call);
        Settle();
        // The check before Release shows that the change took effect, and this one that the older
        // answer didn't undo it.
        CHECK(isChanged());
    }
}
