/*
 * Visits profiles as the signed-in golfer, and checks what they show, what they fetch and what
 * remains after a failure. Where fetching matters, a test notes the number of requests so far,
 * acts, and compares the difference, since absolute counts depend on what sign-in and earlier
 * visits have sent. Requests are named by method and path, with a star for the part that varies,
 * and can be held, cut off or answered with an error one kind at a time. Changes to the own
 * profile are checked on the signed-in user as well as on the screen.
 */
#include "Core/ViewInterfaces.h"
#include "Device/Links.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/AppTest.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using Shell::SignedInUser;

namespace {

struct ProfileTest : Testing::AppTest {
    ProfileTest() { SignIn(); }

    std::string RouteOf(std::string_view golfer) { return "/profile/" + std::to_string(Server.UserId(golfer)); }
    void Visit(std::string_view golfer)
    {
        Open(RouteOf(golfer));
        Settle();
    }
    // Tells whether the section can be seen, its parents included. The node has to exist in the
    // current view even when it is hidden, because the result of the search is used as it is.
    bool HasSection(std::string_view name)
    {
        return Shell::RouteViewController::CurrentView()->GetNode()->FindDeep(name)->IsActiveInHierarchy();
    }
    // A cover counts once its texture has arrived, so callers that expect one wait for it.
    bool ShowsCover(std::string_view node)
    {
        return FindNode(node)->GetComponent<Media::MediaCacheImage>()->Texture() != nullptr;
    }
};

}

TEST_CASE_FIXTURE(ProfileTest, "What a profile shows and offers follows from the relationship")
{
    // One row of the table: Text must show on the page, HasRounds tells whether the rounds are
    // visible, and Menu lists rows that the menu must have besides Block account.
    struct Case {
        char const* Golfer;
        char const* Text;
        bool HasRounds;
        std::vector<std::string> Menu;
    };
    Case const cases[] = {
        {"henrik.sandell", "HCP 7.8 | Björkholmen Golfklubb | Sweden", true,
            {"Remove friend", "Remove from favourites", "Report account"}},
        {"elsa.norrman", "Accept friend request", false,
            {"Accept friend request", "Decline friend request", "Report account"}},
        {"oskar.vestin", "Withdraw friend request", false, {"Withdraw friend request", "Report account"}},
        {"ingrid.haugland", "Add friend", false, {"Send friend request", "Report account"}},
        {"harbour.golfweek", "Events", false, {}},
        {"callum.strachan", "Following", true, {"Stop following", "Report account"}},
    };
    for (auto const& [golfer, text, hasRounds, menu] : cases) {
        // Names the golfer when a check in the loop fails.
        INFO(std::string(golfer));
        Visit(golfer);
        CHECK(Shows(text));
        CHECK(HasSection("RecentGames") == hasRounds);
        Tap("icon:more_vert");
        CHECK(Sees("Block account"));
        for (auto const& row : menu)
            CHECK(Sees(row));
        // These three are checked both ways: for elsa.norrman the menu must have the row for
        // declining, and must lack the rows for removing and for sending.
        for (auto const* const row : {"Remove friend", "Send friend request", "Decline friend request"})
            CHECK(Shows(row) == (std::ranges::count(menu, row) > 0));
        PressBack();
        Settle();
    }
    // The signed-in golfer's own profile, which shows rounds but offers no friendship.
    Visit("nora.lindqvist");
    CHECK(HasSection("RecentGames"));
    CHECK_FALSE(Shows("Add friend"));

    Open("/profile/0");
    CHECK(Sees("OK"));
    CHECK(OpenRoute() == "/landingpage");
}

TEST_CASE_FIXTURE(ProfileTest, "The profile that was asked for last is the one that shows")
{
    Server.Hold("GET users");
    Open(RouteOf("ingrid.haugland"));
    // Later requests pass again, while the first one stays held until Release, so the older answer
    // arrives last.
    Server.Restore("GET users");
    Open(RouteOf("jonas.ekberg"));
    Wait(1);
    Server.Release();
    Settle();
    CHECK(Shows("Jonas Ekberg"));
    CHECK_FALSE(Shows("Ingrid"));
}

TEST_CASE_FIXTURE(ProfileTest, "Without a network a known profile shows, and an unknown one says why not")
{
    Visit("henrik.sandell");
    Server.Disconnect();
    Visit("ingrid.haugland");
    CHECK(Shows("No connection"));
    Visit("henrik.sandell");
    CHECK(Shows("Henrik Sandell"));
    CHECK_FALSE(Shows("No connection"));

    Visit("ingrid.haugland");
    Server.Restore();
    Tap("Try again");
    CHECK(Sees("Add friend"));
}

TEST_CASE_FIXTURE(ProfileTest, "Going back after a time without a network, the profile gets what it lacked")
{
    // Only the rounds are cut off; the rest of the profile loads.
    Server.Disconnect("GET user/*/rounds");
    Visit("henrik.sandell");
    REQUIRE_FALSE(HasSection("RecentGames"));
    Open("/privacy");
    Server.Restore("GET user/*/rounds");
    // Raises the event for a returned connection by hand while another page is open, so the
    // profile has to catch up when it is shown again.
    Api::Connection::OnBack()();
    Settle();
    Shell::Router::Previous();
    Settle();
    CHECK(HasSection("RecentGames"));
}

TEST_CASE_FIXTURE(ProfileTest, "Going back finds the profile as it was left")
{
    Visit("henrik.sandell");
    // The reference is used again after the way back, so the view has to live on while /privacy is
    // open. A cast to a reference throws if the view lacks the interface.
    auto& page = dynamic_cast<IScrollableView&>(*Shell::RouteViewController::CurrentView());
    dynamic_cast<IWidgetController&>(page).OpenWidget("RecentGames");
    Settle();
    float const position = page.GetVerticalScroll(/*inViewports=*/true);
    CHECK(position > 0);
    Open("/privacy");
    Settle();
    int const fetches = Server.Count("GET extra");
    Shell::Router::Previous();
    Settle();
    CHECK(Server.Count("GET extra") == fetches);
    // Compared without a tolerance, so the position has to come back exactly.
    CHECK(page.GetVerticalScroll(/*inViewports=*/true) == position);
}

TEST_CASE_FIXTURE(ProfileTest, "Opening a known profile fetches its rounds once, and so does a refresh")
{
    Visit("henrik.sandell");
    Open("/privacy");
    Settle();
    // Taken once the first visit and the privacy page have settled, so that the difference belongs
    // to the second visit.
    int const fetches = Server.Count("GET user/*/rounds");
    Visit("henrik.sandell");
    CHECK(Server.Count("GET user/*/rounds") == fetches + 1);
    CHECK(HasSection("RecentGames"));
    dynamic_cast<IRefreshable&>(*Shell::RouteViewController::CurrentView()).Refresh();
    Settle();
    CHECK(Server.Count("GET user/*/rounds") == fetches + 2);
}

TEST_CASE_FIXTURE(ProfileTest, "After a friend's round the profile fetches new statistics, and the rest only once")
{
    Visit("henrik.sandell");
    Open("/privacy");
    Settle();
    int const rounds = Server.Count("GET user/*/rounds");
    int const statistics = Server.Count("GET user/*/stats");
    // The new number of rounds is what tells the profile that the statistics are out of date; the
    // rounds are fetched once on a second visit anyway.
    Server.Replace("GET user/*/extra", R"({"IsFriend":true,"RoundCount":99})");
    Visit("henrik.sandell");
    CHECK(Server.Count("GET user/*/stats") == statistics + 1);
    CHECK(Server.Count("GET user/*/rounds") == rounds + 1);
}

TEST_CASE_FIXTURE(ProfileTest, "Accepting a request opens the profile, also right after a refresh")
{
    Visit("elsa.norrman");
    dynamic_cast<IRefreshable&>(*Shell::RouteViewController::CurrentView()).Refresh();
    Settle();
    // Counted after the refresh, so that accepting has to fetch again by itself, however fresh the
    // data are.
    int const fetches = Server.Count("GET extra");
    Tap("Accept friend request");
    Settle();
    CHECK(Server.Count("GET extra") > fetches);
    CHECK(Shows("Chat"));
    CHECK_FALSE(Shows("Only friends see"));
}

TEST_CASE_FIXTURE(ProfileTest, "A request for friendship is sent and withdrawn")
{
    Visit("ingrid.haugland");
    Tap("Add friend");
    Tap("Withdraw friend request");
    CHECK(Sees("Add friend"));
    CHECK(Server.Count("POST relationship/*/cancel") == 1);
}

TEST_CASE_FIXTURE(ProfileTest, "Blocking closes a profile, and a change that fails leaves no mark")
{
    auto const isBlocked = [&] {
        // Reads what the app holds without a request, so it also works while the network is cut.
        return Services::Need<Api::UserAPI>().GetByIDNoFetch(Server.UserId("jonas.ekberg"))->IsBlocked();
    };
    auto const block = [&] {
        Tap("Block account");
        Tap("Block");
        Settle();
    };
    Visit("jonas.ekberg");
    Tap("icon:more_vert");
    Server.Disconnect();
    block();
    CHECK_FALSE(isBlocked());
    REQUIRE(Shows("No connection"));
    Tap("OK");
    Server.Restore();
    // The menu is still open after the failed try, so block() can tap its row again.
    block();
    CHECK_FALSE(HasSection("RecentGames"));

    Server.Disconnect();
    Tap("Unblock account");
    Settle();
    CHECK(isBlocked());
    REQUIRE(Shows("No connection"));
    Tap("OK");
    CHECK(Shows("Unblock account"));
    Server.Restore();
    PressBack();
    // With the menu closed, this is the button on the page itself.
    Tap("Unblock");
    CHECK(Sees("Played rounds"));
}

TEST_CASE_FIXTURE(ProfileTest, "A blocked friend can't be written to")
{
    Visit("henrik.sandell");
    REQUIRE(FindNode("Chat"));
    Tap("icon:more_vert");
    Tap("Block account");
    Tap("Block");
    Settle();
    PressBack();
    CHECK(Sees("Unblock"));
    CHECK_FALSE(FindNode("Chat"));
    CHECK_FALSE(FindNode("AreFriends"));
}

TEST_CASE_FIXTURE(ProfileTest, "An event of a business opens its card")
{
    Visit("harbour.golfweek");
    TapNode("EventCard");
    CHECK(WaitUntil([&] { return FindNode("TallisGameInfo") != nullptr; }));
}

TEST_CASE_FIXTURE(ProfileTest, "The own profile is edited and saved when the editor closes")
{
    TapNode("ProfileCard/Profile");
    Tap("Edit profile");
    Tap("Home club");
    Type("Search", "Almhol");
    Tap("Almholmen Golfklubb");
    Settle();
    // The markup must come back as typed, not as bold text.
    Type("About me", "Early <b>bird");
    PressReturn();

    SUBCASE("by its button") { Tap("Done"); }
    SUBCASE("by the back key, at the second try")
    {
        Server.Disconnect("PATCH user/*");
        PressBack(); // Closes the keyboard: return has gone on to the next field.
        PressBack();
        Tap("OK");
        Settle();
        // The save has failed, so the editor stays open and can be left by another try.
        CHECK(FindNode("Inputs"));
        Server.Restore();
        PressBack();
    }
    Settle();
    CHECK_FALSE(FindNode("Inputs"));
    CHECK(OpenRoute() == "/ownprofile");
    CHECK(Shows("Early <b>bird"));
    CHECK(Shows("Almholmen Golfklubb | Sweden"));
    CHECK(Server.Last("PATCH user/*").Body.find("bird") != std::string::npos);
}

TEST_CASE_FIXTURE(ProfileTest, "An e-mail address that was refused holds nobody in the editor")
{
    auto const address = SignedInUser()->Email;
    Open("/ownprofile");
    Tap("Edit profile");
    Type("E-mail", "maja.forsell@lark.example");
    // The first Done ends in a message, the second closes the editor without the new address.
    Server.Disconnect("validateemail");
    Tap("Done");
    Tap("OK");
    Settle();
    CHECK(FindNode("Inputs"));
    Tap("Done");
    Settle();
    CHECK_FALSE(FindNode("Inputs"));
    CHECK(SignedInUser()->Email == address);
}

TEST_CASE_FIXTURE(ProfileTest, "A cover that couldn't be saved goes back")
{
    Open("/ownprofile");
    TapNode("CoverButton");
    TapNode("Cover2");
    Settle();
    CHECK(WaitUntil([&] { return ShowsCover("Chosen"); }));
    Server.Fail("PUT asset/Cover");
    Tap("Save");
    Tap("OK");
    Settle();
    // The refused cover is no longer shown as the chosen one.
    CHECK_FALSE(ShowsCover("Chosen"));

    Server.Restore();
    TapNode("Cover3");
    Tap("Save");
    Settle();
    CHECK_FALSE(FindNode("Chosen"));
    CHECK(WaitUntil([&] { return ShowsCover("Cover"); }));
    CHECK(SignedInUser()->CoverImgUrl.ends_with("default_cover_3.jpg"));
}

TEST_CASE_FIXTURE(ProfileTest, "The own photo is removed from its menu")
{
    Open("/ownprofile");
    TapNode("Camera");
    Tap("Remove picture");
    // Without a picture the golfer's initials stand in.
    CHECK(Sees("NL"));
    CHECK_FALSE(SignedInUser()->HasAvatar);
}

TEST_CASE_FIXTURE(
    Testing::AppTest, "A link button takes its colours and opens its address, and a card asks to confirm the e-mail")
{
    // Has to come before the sign-in, which brings the user to the app.
    Server.ChangeUser("nora.lindqvist", R"({"IsEmailVerified":false})");
    SignIn();
    Stage::Templates::Instantiate("UI/Developers/SpecimenAccount", Canvas());
    Tap("Visit the shop");
    CHECK(Phone<Device::SimulatedLinks>().Opened == std::vector<std::string>{"https://club.lark.example/shop"});
    auto const colorOf = [&](char const* name) { return FindNode(name)->GetComponent<Stage::Graphic>()->Color(); };
    CHECK(colorOf("ColouredLink") == Stage::Color::FromBytes(0x1D, 0x4F, 0x91));
    CHECK(colorOf("ColouredLink/Label") == Stage::Color::FromBytes(255, 255, 0));
    CHECK(colorOf("PlainLink/Label") == Stage::Color::White());

    TapNode("SpecimenAccount/VerifyEmail");
    Tap("Yes, that's right");
    CHECK(WaitUntil([&] { return !FindNode("SpecimenAccount/VerifyEmail"); }));
}
