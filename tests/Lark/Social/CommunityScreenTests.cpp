/*
 * Runs the social screens in the whole app against a simulated server: friends and followers, the
 * search for golfers, reports and blocks, and featured players. Most tests share CommunityTest,
 * which signs a golfer in, lets other golfers act on the server and then looks at the screen.
 * Several hold an answer back or cut the connection, and check that a late or failed one changes
 * nothing it shouldn't.
 */
#include "Core/Format.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/AppTest.h"
#include "Lark/Social/Screens/Community/MutualFriendsWidget.h"
#include "Lark/Social/Screens/Stars/StarsSuggestionProfileCardElement.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Social;

namespace {

struct CommunityTest : Testing::AppTest {
    int64_t const Me = SignIn();

    void OpenOwn(std::string const& list)
    {
        Open(Format::Text("/profile/{0}/community/{1}", Me, list));
        Settle();
    }

    // Acts as another golfer directly on the server, so the app learns of it only from there.
    void ChangeRelationship(std::string_view golfer, std::string_view target, std::string const& action)
    {
        Server.Send(golfer, Format::Text("POST 2/user/me/relationship/{0}/{1}", Server.UserId(target), action));
    }

    // The node must exist and carry the Button itself.
    bool CanTap(std::string_view name) { return FindNode(name)->GetComponent<Stage::Button>()->IsInteractable(); }
};

}

TEST_CASE_FIXTURE(CommunityTest, "The search of a community narrows its friends, and the header stays")
{
    Tap("8 friends");
    REQUIRE(Sees("Friends (8)"));
    Type("Search", "FORS");
    CHECK(Gone("Henrik Sandell"));
    CHECK(Shows("Maja Forsell"));
    // Goes on in the same field, so the text is now "FORSx". The header keeps counting all 8
    // friends, not the hits.
    Type("x");
    CHECK(Gone("Maja Forsell"));
    CHECK(Shows("Friends (8)"));
    CHECK(Shows("Nothing found"));
}

TEST_CASE_FIXTURE(CommunityTest, "With followers and followees each section shows six, and the search looks among all")
{
    // Seven followers, one more than a section shows.
    for (auto const golfer : {"henrik.sandell", "amina.yusuf", "jonas.ekberg", "maja.forsell", "aino.korpela",
             "emil.thygesen", "oliver.tranmere"})
        ChangeRelationship(golfer, "nora.lindqvist", "follow");
    OpenOwn("full/followers");
    REQUIRE(Shows("Followers (7)"));
    // Takes the names in the order of the cache, which the screen follows: the sixth is still
    // visible, the seventh isn't.
    std::vector<std::string> names;
    for (auto const& user : *CommunityAPI::SessionUserCommunity()) {
        if (user->IsFollower)
            names.push_back(user->FullName());
    }
    REQUIRE(names.size() == 7);
    CHECK(Screen().find(names[5]) != std::string::npos);
    CHECK(Screen().find(names[6]) == std::string::npos);
    // Leaves out the first letter, so the search has to find a match inside a name, and one in the
    // part that isn't shown.
    Type("Search", names[6].substr(1));
    CHECK(Sees(names[6]));
    Tap("View all");
    CHECK(OpenRoute().ends_with("/follows/followers"));
    CHECK(Sees(names[0]));
}

TEST_CASE_FIXTURE(CommunityTest, "The home page shows the face of a new friend as soon as it counts them")
{
    // The fixture has already signed somebody in.
    SignOut();
    SignIn("aino.korpela");
    REQUIRE(Sees("1 friend"));
    REQUIRE(FindNode("FriendAvatars/First"));
    CHECK_FALSE(FindNode("FriendAvatars/Second"));
    // It takes both halves, the request and its acceptance, to make a friend.
    ChangeRelationship("aino.korpela", "jonas.ekberg", "request");
    ChangeRelationship("jonas.ekberg", "aino.korpela", "accept");
    REQUIRE(Sees("2 friends"));
    // The count and the face don't have to arrive in the same frame, hence the wait.
    CHECK(WaitUntil([&] { return FindNode("FriendAvatars/Second") != nullptr; }));
}

TEST_CASE_FIXTURE(CommunityTest, "Another golfer's community says why it has failed")
{
    Server.Disconnect("GET community");
    Open(Format::Text("/profile/{0}/community/full/followers", Server.UserId("henrik.sandell")));
    REQUIRE(Sees("No connection"));
    Server.Restore();
    Tap("Try again");
    CHECK(Sees("Nora Lindqvist"));
    CHECK_FALSE(Shows("Invite friends"));
}

TEST_CASE_FIXTURE(CommunityTest, "Listing requests changes nothing in the cache, and the badge follows an answer")
{
    // Sets the flag in the cache alone. The golfer has to be in the community already, since the
    // result of find is used as it is. Opening the list must not clear the flag.
    auto const oskar = Server.UserId("oskar.vestin");
    (*std::ranges::find(*CommunityAPI::SessionUserCommunity(), oskar, &Api::UserObject::UserId))
        ->HasRequestedMyFriendship = true;
    OpenOwn("requests");
    CHECK(Shows("Sent requests"));
    CHECK(CommunityAPI::HasRequestedFriendship(oskar));

    Tap("icon:check");
    REQUIRE(Sees("You are now friends"));
    auto const homeBadge = Canvas()->FindDeep("CommunityButton")->Find("Badge/Label");
    CHECK(homeBadge->GetComponent<Stage::Label>()->Text() == "2"); // Of three.
}

TEST_CASE_FIXTURE(CommunityTest, "The search begins with the second letter, and drops an answer for an older text")
{
    TapNode("CommunityButton");
    REQUIRE(Sees("Users you may know"));
    // A single letter isn't searched for, so the suggestions stay.
    Type("Name of a golfer", "h");
    Settle();
    CHECK(Shows("Users you may know"));

    // The text grows to "henrik" while its answer is held back. The count proves that a request is
    // out before the field is cleared; its answer then belongs to a text that is gone and must not
    // push the suggestions aside.
    Server.Hold("GET 3/users");
    Type("enrik");
    Wait(0.5f);
    CHECK(Server.Count("GET 3/users") > 0);
    TapNode("Clear");
    Server.Release("GET 3/users");
    Settle();
    CHECK(Shows("Users you may know"));

    Type("Name of a golfer", "henrik");
    Tap("Henrik Sandell");
    // Coming back from the profile must find the search as it was left.
    PressBack();
    CHECK(Sees("Henrik Sandell"));
    CHECK_FALSE(Shows("Users you may know"));
}

TEST_CASE_FIXTURE(CommunityTest, "A search without a network is made again once there is one")
{
    TapNode("CommunityButton");
    REQUIRE(Sees("Users you may know"));
    Server.Disconnect("GET 3/users");
    Type("Name of a golfer", "henrik");
    REQUIRE(Sees("No connection"));

    Server.Restore("GET 3/users");
    // The first call returns the event and the second raises it, in place of a network that
    // returns. The search must then run again without any typing.
    Api::Connection::OnBack()();
    CHECK(Sees("Henrik Sandell"));
    CHECK_FALSE(Shows("Users you may know"));
}

TEST_CASE_FIXTURE(CommunityTest, "A failed report can be sent again, and a refused block isn't taken for done")
{
    auto const henrik = Server.UserId("henrik.sandell");
    Open(Format::Text("/issuereport/{0}/user", henrik));
    // No reason is chosen yet. This particular reason also asks for a text, so Submit stays locked
    // until one is typed.
    CHECK_FALSE(CanTap("Continue"));
    Tap("Something else");
    Tap("Continue");
    CHECK_FALSE(CanTap("Submit"));
    Type("What has happened?", "Slow play");
    Tap("Block Henrik Sandell");

    Server.Disconnect("POST report/*/*");
    Tap("Send report");
    Tap("OK");
    // The block waits for the report: as long as that has failed, none may be sent.
    CHECK(Server.Count("POST block") == 0);
    Server.Restore();

    // Each subcase runs the test from the top, failed report included, and only the answer to the
    // block differs.
    bool isBlocked = true;
    SUBCASE("The server blocks") {}
    SUBCASE("It doesn't")
    {
        Server.Fail("POST block");
        isBlocked = false;
    }
    Tap("Send report");
    Settle();
    CHECK(Shows("Thank you"));
    // The body is JSON, so the search is for a backslash and an n, not for line breaks.
    CHECK(Server.Last("POST report/User/*").Body.find("Category: Other\\n\\nExplanation: Slow play")
        != std::string::npos);
    // The notice must show exactly when the block failed, and the cached golfer has to agree with
    // it.
    CHECK(Shows("Not blocked") != isBlocked);
    CHECK(Services::Need<Api::UserAPI>().GetByIDNoFetch(henrik)->IsBlocked() == isBlocked);
}

TEST_CASE_FIXTURE(CommunityTest, "The next golfer on the phone blocks nobody whom the former one has reported")
{
    Open(Format::Text("/issuereport/{0}/user", Server.UserId("henrik.sandell")));
    Tap("Something else");
    Tap("Continue");
    Type("What has happened?", "Slow play");
    REQUIRE(Sees("Block Henrik Sandell"));
    TapNode("Block");
    Server.Hold("POST report/*/*");
    Tap("Send report");
    // The report has to be on its way before the sign-out. Its answer then arrives in another
    // golfer's session, where the block that was to follow it must not be sent.
    REQUIRE(WaitUntil([&] { return Server.Count("POST report/*/*") == 1; }));
    SignOut();
    SignIn("amina.yusuf");
    Server.Release("POST report/*/*");
    Settle();
    CHECK(Server.Count("POST block") == 0);
}

TEST_CASE_FIXTURE(CommunityTest, "A post is reported from its menu")
{
    Open("/feed");
    TapNode("PostMenu");
    Tap("Report post");
    Tap("Offensive content");
    Tap("Continue");
    Tap("Send report");
    Tap("Done");
    // The closing quote is part of the search: no explanation follows the category, and none was
    // asked for.
    CHECK(Server.Last("POST report/Post/*").Body.find(R"("Category: Offensive")") != std::string::npos);
    CHECK(OpenRoute() == "/feed");
}

TEST_CASE_FIXTURE(
    CommunityTest, "Mutual friends show three avatars and a count, and a late answer doesn't fill a reused widget")
{
    // Makes five friends for the other golfer, whom the widget is to find among one's own.
    for (auto const golfer : {"henrik.sandell", "amina.yusuf", "jonas.ekberg", "aino.korpela", "emil.thygesen"}) {
        ChangeRelationship("oskar.vestin", golfer, "request");
        ChangeRelationship(golfer, "oskar.vestin", "accept");
    }
    auto const widget = Stage::Templates::Instantiate<MutualFriendsWidget>("UI/Social/MutualFriendsWidget", Canvas());
    auto const oskar = Server.UserId("oskar.vestin");
    auto const late = Format::Text("GET common-friends/{0}", oskar);
    Server.Hold(late);
    widget->Setup(oskar);
    // Gives the first request time to go out before the widget is set up for somebody else.
    Step(2);
    widget->Setup(Server.UserId("walter.pennick"));
    Server.Release(late);
    Settle();
    CHECK_FALSE(Shows("mutual friend"));

    widget->Setup(oskar);
    // Five friends less three avatars.
    CHECK(Sees("+2"));
    Tap("5 mutual friends");
    CHECK(Sees("Amina Yusuf"));
}

TEST_CASE_FIXTURE(CommunityTest, "A featured player is followed from a card, and the row goes with its last card")
{
    Open("/findusers/stars");
    Tap("Follow");
    // Waits for the cache and not for the screen, which may follow later.
    REQUIRE(WaitUntil([&] { return CommunityAPI::IsFollowed(Server.UserId("lucia.montoro")); }));
    Settle();
    CHECK_FALSE(FindNode("Hide"));
    auto const card = Canvas()->GetComponentInChildren<StarsSuggestionProfileCardElement>();
    // A user without any data makes the card hide itself.
    card->Setup(LayoutFormat::None, Api::User());
    CHECK_FALSE(card->GetNode()->IsSelfActive());

    Open("/feed");
    REQUIRE(Sees("Not a breath of wind"));
    Drag({540, 300}, {540, 1500}, 120);
    TapNode("Hide");
    CHECK(Gone("Featured players"));
}

TEST_CASE_FIXTURE(
    CommunityTest, "The strip of friends on the course leads to their list, which says when it has failed")
{
    Tap("All");
    CHECK(Sees("Playing now"));
    CHECK(Sees("Oliver Tranmere"));
    PressBack();
    Settle();
    // Ten minutes later the list has to be asked for again, and with no server it must say so
    // rather than show the earlier one.
    AdvanceClock(TimeSpan::FromMinutes(10));
    Server.Disconnect();
    Tap("All");
    CHECK(Sees("No connection"));
}

// Uses AppTest directly, because CommunityTest signs in on construction and the answer has to be
// replaced before that.
TEST_CASE_FIXTURE(Testing::AppTest, "A golfer with hardly any friends is led from the strip to the search")
{
    Server.Replace("GET community/activity", "[]");
    SignIn("henrik.sandell");
    Tap("Friends on the course");
    Tap("Find friends");
    CHECK(Sees("Find golfers"));
}

TEST_CASE_FIXTURE(CommunityTest, "Asking a friend's friend for friendship leaves them among that friend's friends")
{
    ChangeRelationship("priya.raman", "maja.forsell", "request");
    ChangeRelationship("maja.forsell", "priya.raman", "accept");
    auto const priya = Server.UserId("priya.raman");
    Open(Format::Text("/profile/{0}/community/full/friends", Server.UserId("maja.forsell")));
    Settle();
    Type("Search", "Priya");
    // With the other rows gone, the tap on AddFriend can only meet the one that was searched for.
    REQUIRE(Gone("Nora Lindqvist"));
    TapNode("AddFriend");
    REQUIRE(WaitUntil([&] { return CommunityAPI::HasFriendRequest(priya); }));
    // Brings the whole list back, now that the cache holds the request. The golfer must still be
    // in it.
    TapNode("Search/Clear");
    REQUIRE(Sees("Nora Lindqvist"));
    CHECK(Sees("Priya Raman"));
}

TEST_CASE_FIXTURE(CommunityTest, "A row of featured players can tell their followers in place of their handicaps")
{
    auto const lucia = Server.UserId("lucia.montoro");
    ChangeRelationship("henrik.sandell", "lucia.montoro", "follow");
    // Fetches past the cache, so that the follower just added is counted when the page opens.
    REQUIRE(!Await(Services::Need<Api::UserAPI>().GetExtrasByID(lucia, /*forceRefresh=*/true)).HasError());
    Open("/template/UI/Developers/SpecimenSocial");
    CHECK(Sees("1 Followers"));
    CHECK(!Shows("HCP"));
}
