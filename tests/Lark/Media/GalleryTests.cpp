/*
 * Opens a golfer's media gallery and the summary of a round, and checks which tiles, tabs, buttons
 * and messages appear. The fixture signs in first, since the pages and requests need the user's
 * id. Cases replace the server's answers or cut the connection, then open the page or try again so
 * that it asks anew.
 */
#include "Core/Format.h"
#include "Lark/Api/Pager.h"
#include "Lark/AppTest.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Social/Screens/Posts/PostMediaElement.h"
#include "Lark/Social/Services/UserMediaAPI.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Node.h"

using namespace Lark;

namespace {

// Nora has shared a video, and a photo of each of two rounds.
struct GalleryTest : Testing::AppTest {
    int64_t const Me = SignIn();

    void OpenGallery(int64_t userId)
    {
        Open(Format::Text("/profile/{0}/media", userId));
        Settle();
    }

    std::size_t TileCount(std::string_view below)
    {
        // Counts below the given node, so that the tiles of one tab aren't mixed with those of
        // another.
        return FindNode(below)->GetComponentsInChildren<Social::PostMediaElement>().size();
    }

    int64_t RoundWithPhoto()
    {
        // The refresh asks the server rather than a cache, and the first page must have arrived
        // before its first round is read.
        auto const rounds = Social::UserMediaAPI::UserRoundMedia(Me, /*forceRefresh=*/true);
        Await(rounds->Next());
        return rounds->Data().at(0)->Round.Id;
    }

    static std::string Photos(std::initializer_list<int> ids)
    {
        std::string list;
        // The id 0 makes a post whose file has an empty address. At least one id is needed, as the
        // opening bracket comes with the first; for an empty answer the cases write "[]"
        // themselves.
        for (auto const id : ids) {
            list += list.empty() ? "[" : ",";
            list += R"({"Id":")" + std::to_string(id) + R"(","Type":"image","File":{"Url":")"
                + (id == 0 ? "" : "http://lark.example/static/posts/green.png") + "\"}}";
        }
        return list + "]";
    }
};

}

TEST_CASE_FIXTURE(GalleryTest, "The gallery shows media as a grid, by round and as posts, and comes back to its tab")
{
    OpenGallery(Me);
    CHECK(Shows("My media"));
    // A video and two photos.
    CHECK(TileCount("MediaPage") == 3);
    Tap("Posts");
    CHECK(Sees("My favourite hole"));
    Tap("Rounds");
    Settle();
    CHECK(TileCount("RoundsPage") == 2);

    TapNode("Tiles/Tile");
    REQUIRE(WaitUntil([] { return OpenRoute().starts_with("/feedpost/"); }));
    // Counted after the tab has loaded, so an equal number later shows that going back asked for
    // nothing.
    auto const requests = Server.Count("GET roundmedia");
    PressBack();
    Settle();
    CHECK(FindNode("RoundsPage"));
    CHECK(Server.Count("GET roundmedia") == requests);
}

TEST_CASE_FIXTURE(GalleryTest, "A grid has each post once, none without a file, and says why it has failed")
{
    Server.Disconnect();
    OpenGallery(Me);
    CHECK(Shows("No connection"));
    // A failure must not pass for an empty gallery.
    CHECK(!Shows("Nothing here yet"));

    Server.Restore();
    // Of these six, 0 has no file and the second 2 is a repeat, which leaves 1, 2, 3 and 4.
    Server.Replace("GET user/*/media", Photos({1, 2, 0, 3, 2, 4}));
    Tap("Try again");
    Settle();
    CHECK(TileCount("MediaPage") == 4);
}

TEST_CASE_FIXTURE(GalleryTest, "An empty gallery has buttons only for its owner")
{
    OpenGallery(Server.UserId("jonas.ekberg"));
    CHECK(Sees("Show how it went")); // Only once on a phone.
    Tap("Not now");
    CHECK(Sees("This golfer hasn't shared anything yet."));
    CHECK(!Shows("Share something"));

    SignOut();
    Server.Replace("GET user/*/feed", "[]"); // His rounds have earned him shout-outs.
    OpenGallery(SignIn("jonas.ekberg"));
    CHECK(!Shows("Show how it went"));
    CHECK(Shows("Share something"));
    Tap("Rounds");
    CHECK(Sees("Nothing here yet"));
    CHECK(!Shows("Share something"));
    Tap("Posts");
    Tap("Create a post");
    CHECK(OpenRoute() == "/writepost/UserFeed/False");
}

TEST_CASE_FIXTURE(
    GalleryTest, "A round's summary pages through its media, and invites only to a recent round of one's own")
{
    Server.ChangeUser("nora.lindqvist", R"({"HideAds":true})"); // The media end the page then.
    RefreshUser();
    auto const roundId = RoundWithPhoto();
    // The landing page comes in between so that the summary is built anew and fetches the answer
    // that was replaced. Position 0 is the lower end of the scroll view, where the media are.
    auto const open = [&] {
        Open("/landingpage");
        Open(Format::Text("/roundsummaryview/{0}/{1}", roundId, Me));
        Settle();
        FindNode("Scroll")->GetComponent<Stage::ScrollView>()->SetVerticalPosition(0);
        Settle();
    };

    open();
    REQUIRE(FindNode("MediaCard"));
    // A single photo needs neither a page number nor a way to the others.
    CHECK(!FindNode("PageNumber"));
    CHECK(!FindNode("AllMedia"));

    Server.Replace("GET round/*/media", Photos({1, 2, 3}));
    open();
    // The drag has to run across the pager itself, at whatever height the layout has put it.
    auto const middle = FindNode("MediaPager")->WorldRect().Center().Y;
    Drag({900, middle}, {200, middle});
    CHECK(Sees("2/3"));
    TapNode("AllMedia");
    Settle();
    CHECK(TileCount("List") == 3);

    Server.Replace("GET round/*/media", "[]");
    open();
    CHECK(Shows("Add a photo or video"));
    // After a month the round is no longer recent, so the invitation goes, and its heading with
    // it.
    AdvanceClock(TimeSpan::FromDays(30));
    open();
    CHECK(!Shows("Photos and videos"));
}

TEST_CASE_FIXTURE(GalleryTest, "A photo that is added in a round's summary shows there once it is uploaded")
{
    Server.ChangeUser("nora.lindqvist", R"({"HideAds":true})"); // The media end the page then.
    RefreshUser();
    Open(Format::Text("/roundsummaryview/{0}/{1}", RoundWithPhoto(), Me));
    Settle();
    FindNode("Scroll")->GetComponent<Stage::ScrollView>()->SetVerticalPosition(0);
    Settle();

    TapNode("AddMedia");
    Tap("Take a photo");
    Settle();
    TapNode("Shutter");
    REQUIRE(Sees("New post"));
    Settle();
    TapNode("Submit");
    // The round had one photo before, so the new one makes two pages.
    REQUIRE(Sees("1/2"));
    // The page may be there before its picture, hence the wait for a texture.
    CHECK(WaitUntil([&] {
        return FindNode("MediaPages")->GetComponentsInChildren<Media::MediaCacheImage>().at(0)->Texture() != nullptr;
    }));
}
