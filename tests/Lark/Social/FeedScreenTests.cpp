/*
 * Drives the social screens through taps, drags and typing, against a test server whose routes can
 * be replaced, held back, cut off or made to fail. FeedTest signs a golfer in before each test
 * body and brings helpers that open the feed, write comments and hand a picture to the page for
 * writing. Other golfers act by sending straight to the server, so the app learns of it only by
 * its own requests. The tests compare what is on the screen with the shared feed object and with
 * the requests the server has counted. Work goes on in frames, so a step such as Settle, Wait or
 * WaitUntil usually stands between an action and its check.
 */
#include "Core/Format.h"
#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"
#include "Device/Links.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/AppTest.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Social/Screens/Feeds/FeedContentFiller.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Social/Services/ActivityService.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Input/Input.h"
#include "Stage/Resources.h"
#include "Stage/Scene.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Social;

namespace {

struct FeedTest : Testing::AppTest {
    // The initializer signs in once the base is built, so every test body starts with a golfer,
    // here Nora Lindqvist, and can use her id.
    int64_t const Me = SignIn();

    void OpenFeed()
    {
        Open("/feed");
        Settle();
    }

    // Needs an open feed: the component is looked up on the canvas and dereferenced without a
    // check.
    FeedContentFiller& Filler() { return *Canvas()->GetComponentInChildren<FeedContentFiller>(); }
    // The page for writing and the bar for comments are both read through this path, so one of
    // them has to be open. The text comes back untrimmed, which matters where a trailing blank is
    // expected.
    std::string Typed() { return FindNode("Writing/Field")->GetComponent<Stage::InputField>()->Text(); }
    // Reads the feed object that the app shares, not the screen, so it shows whether a change has
    // reached the data.
    PostPtr FirstPost() { return Feed::GetInstance(PostSource::SocialFeed)->GetPost(0); }

    // By a friend, and the newest of the feed.
    PostPtr OpenNewPost(std::string const& body = "Eagle on the ninth")
    {
        // The post is sent before the feed opens, so the first load brings it to the top, where
        // TapNode finds its button. The body goes into the JSON as it stands; a quote or a
        // backslash in it would break the request.
        Server.Send("maja.forsell", "POST 3/user/me/feed", R"({"Body":")" + body + R"("})");
        OpenFeed();
        TapNode("CommentButton");
        Settle();
        return FirstPost();
    }

    void Comment(std::string const& text)
    {
        Type(text);
        TapNode("Send");
        Settle();
    }

    // Leaves the medium in the memory cache, where the page for writing picks it up. Without a
    // path it is an image that exists only as a texture; with a path it is announced as a video at
    // that place, with the same texture.
    void WriteWithPicture(std::string const& path = {})
    {
        using namespace Media::MediaViewBridge;
        auto const file = Stage::Resources::Read(Stage::Resources::Find("pictures/mark.png"));
        Storage::MemoryCache::Set(
            FeedPostMediaTypeKey, path.empty() ? Media::MediaType::Image : Media::MediaType::Video);
        // Set even when it is empty, so that a path from an earlier call doesn't stay behind.
        Storage::MemoryCache::Set(FeedPostMediaPathKey, path);
        Storage::MemoryCache::Set(FeedPostMediaTextureKey, Media::TextureExtensions::Decode(file));
        Open("/writepost/socialfeed/true");
    }
};

}

TEST_CASE_FIXTURE(FeedTest, "Every kind of post has its card, and an unknown kind is a blank row that starts no load")
{
    // The hologram is an unknown kind and the image has no file, so both become blank rows. The
    // tags in the title and in the name test that such text is shown as typed and not taken for
    // markup.
    Server.Replace("GET socialfeed", R"([
        {"Id":"1","Type":"hologram"},
        {"Id":"2","Type":"image"},
        {"Id":"3","Type":"link","Title":"Rules <b>2027","File":{"Url":"https://example.org/rules"},
            "Creator":{"Id":7,"FirstName":"<size=99>Eve","LastName":"Ill"}},
        {"Id":"4","Type":"highlight","Title":"Ten rounds","Challenge":{"Id":3,"Subtitle":"Winter challenge"}},
        {"Id":"6","Type":"highlight","Title":"2D"},
        {"Id":"5","Type":"comment","Body":"What a view","Parent":{"Id":"9","Body":"The ninth","File":{"Url":"x"}}}])");
    OpenFeed();
    // Rows 1 and 2 hold the first two posts; row 0 isn't a post.
    CHECK(Filler().GetItemType(1) == int(PostElementType::None));
    CHECK(Filler().GetItemType(2) == int(PostElementType::None));
    CHECK(Shows("Rules <b>2027"));
    CHECK(Shows("<size=99>Eve Ill"));
    Tap("example.org/rules");
    CHECK(Phone<Device::SimulatedLinks>().Opened == std::vector<std::string>{"https://example.org/rules"});

    int const loads = Server.Count("GET socialfeed");
    // Time passes before the drag, so a load can't be missing merely because it was too soon for
    // one. The y axis points upwards: a drag from 300 to 1600 moves the finger up and the list
    // further down.
    AdvanceClock(TimeSpan::FromSeconds(10));
    Drag({540, 300}, {540, 1600});
    CHECK(Sees("Winter challenge"));
    CHECK(Sees("2 down"));
    CHECK(Sees("The ninth"));
    CHECK(Server.Count("GET socialfeed") == loads);
}

TEST_CASE_FIXTURE(FeedTest, "An ad stands among the posts, and stays once it is shown")
{
    // The ad is loaded before the feed opens, so it is at hand when the rows are filled.
    REQUIRE(Await(Services::Need<Ads::AdManager>().RequestAndLoadAd(Ads::InHouseAdUnit::Feed)));
    OpenFeed();
    Drag({540, 300}, {540, 1600}, /*frames=*/60);
    CHECK(Sees("Ad"));
    Wait(3);
    CHECK(Shows("Ad"));
}

TEST_CASE_FIXTURE(FeedTest, "A long feed goes on page by page, and never starts over")
{
    // Sixty posts, so that the feed can't end with its first page.
    for (int i = 0; i < 60; ++i)
        Server.Send("maja.forsell", "POST 3/user/me/feed", R"({"Body":"Hello"})");
    OpenFeed();
    auto const pager = Filler().GetFeed()->Pager();
    int const firstPage = Filler().PostCount();
    AdvanceClock(TimeSpan::FromSeconds(10));
    // Jumps to the last row instead of dragging there, which calls for the next page.
    Filler().ScrollRect().Rebuild(Filler().GetItemCount() - 1, 0);
    REQUIRE(WaitUntil([&] { return Filler().PostCount() > firstPage; }));
    // The same pager as before means that the feed was continued and not loaded anew.
    CHECK(Filler().GetFeed()->Pager() == pager);

    // A tap on the icon of the feed that is open already leads back to the top, where the
    // invitation to write stands.
    Tap("icon:dynamic_feed");
    CHECK(Sees("How was your round?"));
}

TEST_CASE_FIXTURE(
    FeedTest, "A feed says why it has failed, recovers by itself, and keeps its posts after a failed refresh")
{
    Server.Disconnect("GET socialfeed");
    Open("/feed");
    CHECK(Sees("No connection"));
    Server.Restore();
    // Nothing is tapped after the connection returns, so the posts can only have come by a retry
    // of the feed's own.
    REQUIRE(Sees("Not a breath of wind"));
    CHECK_FALSE(Shows("No connection"));

    Server.Disconnect("GET socialfeed");
    // The finger goes down here, from 1400 to 400, which at the top of the list asks for a
    // refresh. It fails, and the posts stay beside the message.
    Drag({540, 1400}, {540, 400});
    CHECK(Sees("No connection"));
    CHECK(Sees("Not a breath of wind"));

    // The server is still cut off. Once another page is open, the feed must not go on trying, so
    // the number of loads stands still for the whole wait.
    Open("/mainmenu");
    int const loads = Server.Count("GET socialfeed");
    Wait(10);
    CHECK(Server.Count("GET socialfeed") == loads);
}

TEST_CASE_FIXTURE(FeedTest, "Who comes back to the feed the next day sees what is new, but loses no place further down")
{
    // Doctest runs the body once for each subcase, so the flag is set in one of the runs only.
    bool isFarDown = false;
    SUBCASE("at the top") {}
    SUBCASE("further down") { isFarDown = true; }
    // Enough posts that the list can be scrolled; position 0 is its lower end.
    for (int i = 0; i < 12; ++i)
        Server.Send("maja.forsell", "POST 3/user/me/feed", R"({"Body":"Range"})");
    OpenFeed();
    if (isFarDown)
        Filler().ScrollRect().SetVerticalPosition(0);
    Settle();
    // The app loses the focus, misses a post and a whole day, and then gets the focus back.
    SetFocus(false);
    Server.Send("maja.forsell", "POST 3/user/me/feed", R"({"Body":"Eagle on the ninth"})");
    AdvanceClock(TimeSpan::FromDays(1));
    SetFocus(true);
    Wait(2);
    // At the top the new post must come first, so both sides are true. Further down the feed must
    // not be replaced under the reader, so both sides are false.
    CHECK((FirstPost()->Body == "Eagle on the ninth") == !isFarDown);
}

TEST_CASE_FIXTURE(FeedTest, "The next golfer sees nothing of the former one's feed")
{
    OpenFeed();
    REQUIRE(Shows("Not a breath of wind"));
    SignOut();
    SignIn("elsa.norrman");
    // The server has nothing for the second golfer, so an old post on the screen could only come
    // from what the app kept of the first.
    Server.Replace("GET socialfeed", "[]");
    Open("/feed");
    CHECK_FALSE(Shows("Not a breath of wind"));
    CHECK(Sees("No posts yet"));
}

TEST_CASE_FIXTURE(FeedTest, "A picture moves no row when it comes")
{
    // Holding the picture back gives time to measure the row while its placeholder stands there.
    // The button has to be at exactly the same place afterwards.
    Server.Hold("GET photo.png");
    Open("/feed");
    REQUIRE(Sees("Not a breath of wind"));
    Wait(1);
    REQUIRE(FindNode("PostPicture/Loading"));
    auto const before = FindNode("LikeButton")->WorldPosition();
    Server.Release("GET photo.png");
    REQUIRE(WaitUntil([&] { return FindNode("PostPicture/Shown"); }));
    // Two more frames, so that a late change of the layout would show up.
    Step(2);
    CHECK(FindNode("LikeButton")->WorldPosition() == before);
}

TEST_CASE_FIXTURE(FeedTest, "The dot on the bar shows a new post until the feed has been opened")
{
    OpenFeed();
    // Rules out a dot that was there from the start, so the later one must come from the post sent
    // now.
    CHECK_FALSE(FindNode("Feed/News"));
    Server.Send("maja.forsell", "POST 3/user/me/feed", R"({"Body":"Fresh"})");
    AdvanceClock(TimeSpan::FromMinutes(3));
    Tap("Menu");
    CHECK(WaitUntil([&] { return FindNode("Feed/News"); }));
    Tap("icon:dynamic_feed");
    CHECK(Sees("Fresh"));
    CHECK_FALSE(FindNode("Feed/News"));
}

TEST_CASE_FIXTURE(FeedTest, "A like shows at once, and goes again when the server refuses it")
{
    OpenFeed();
    Server.Disconnect("POST reactions");
    TapNode("LikeButton");
    CHECK(Sees("No connection"));
    Tap("OK");
    // The count is back at the value before the tap, and the post itself no longer counts as
    // liked.
    CHECK(Shows("2 likes"));
    CHECK_FALSE(FirstPost()->IsLiked());

    Server.Restore();
    // The request is held without an answer, so the third like on the screen can't be the
    // server's; the app shows it in advance.
    Server.Hold("POST reactions");
    TapNode("LikeButton");
    CHECK(Sees("3 likes"));
    CHECK(Shows("Liked"));
}

TEST_CASE_FIXTURE(FeedTest, "A failed reply keeps its text, its target and the counts, and can be sent again")
{
    auto const post = OpenNewPost();
    Comment("Well done");
    CHECK(Shows("1 comment"));
    CHECK(post->CommentCount() == 1);
    CHECK(Typed().empty());

    Tap("Reply");
    Server.Disconnect("POST comments");
    // The reply fails. Its text and its target must both survive, or sending again would make a
    // plain comment of it.
    Comment("Really");
    Tap("OK");
    Settle();
    CHECK(Typed() == "Really");
    CHECK(Shows("Replying to"));
    CHECK_FALSE(Shows("1 reply"));

    Server.Restore();
    // The return key goes to the field that has the focus, so the field is tapped first.
    TapNode("CommentBar/Field");
    PressReturn(); // Sends it too, as in a chat.
    CHECK(Sees("1 reply"));
    CHECK_FALSE(Shows("Replying to"));
    // A reply counts for its comment and not for the post, which still has one comment.
    CHECK(post->CommentCount() == 1);
}

TEST_CASE_FIXTURE(FeedTest, "What wasn't posted waits where it was typed, also after a restart")
{
    // Kept as a route, because the test comes back to the post by its address after leaving it or
    // restarting.
    auto const post = "/feedpost/" + OpenNewPost()->Id;
    Comment("First");
    Tap("Reply");
    Type("An answer");
    PressBack(); // The keyboard.
    // A second draft, this one for a new post. The two must not mix: each comes back where it was
    // typed.
    Open("/writepost/SocialFeed");
    Type("What a day");
    Wait(1);
    // Both ways out have to keep the drafts: one stays in the running app, the other loses
    // whatever is only in memory.
    SUBCASE("Another page") { Open("/landingpage"); }
    SUBCASE("A restart") { Restart(); }

    Open(post);
    Settle();
    CHECK(Shows("Replying to"));
    CHECK(Typed() == "An answer");
    TapNode("Send");
    CHECK(Sees("1 reply"));
    Tap("Reply");
    // Once it is sent, the draft is gone; the same holds for the new post at the end.
    CHECK(Typed().empty());

    Open("/writepost/SocialFeed");
    CHECK(Sees("What a day"));
    TapNode("Submit");
    Settle();
    Open("/writepost/SocialFeed");
    CHECK(Typed().empty());
}

TEST_CASE_FIXTURE(FeedTest, "A photo that couldn't be posted waits with its text, also after a restart")
{
    using namespace Media::MediaViewBridge;
    // The photo lies in a folder of the test's own, so it can be deleted later without touching
    // the resources.
    Testing::TemporaryFolder const folder;
    auto const taken = folder.Path + "/taken.png";
    REQUIRE(IOUtils::FileCopy(Stage::Resources::Find("pictures/mark.png"), taken, /*overwrite=*/true));
    Storage::MemoryCache::Set(FeedPostMediaTypeKey, Media::MediaType::Image);
    // Only the path is handed over, with no texture, so the page has to read the picture from the
    // file.
    Storage::MemoryCache::Set(FeedPostMediaPathKey, taken);
    Open("/writepost/SocialFeed/true");
    Settle();
    Type("How was your round?", "My ball");
    // Without a route this cuts off the whole server, not one request.
    Server.Disconnect();
    TapNode("Submit");
    Tap("OK");
    CHECK(Typed() == "My ball");
    Restart();
    // The original is deleted before the draft is opened again. The photo can be posted only if
    // the app has kept a copy of its own.
    IOUtils::FileDelete(taken);
    Server.Restore();

    Open("/writepost/SocialFeed");
    // The button for removing a medium serves as the sign that one is attached.
    REQUIRE(WaitUntil([&] { return FindNode("RemoveMedia"); }));
    CHECK(Typed() == "My ball");
    TapNode("Submit");
    Settle();
    OpenFeed();
    CHECK(FirstPost()->File.IsValid());
    CHECK(FirstPost()->Body == "My ball");
    Open("/writepost/SocialFeed");
    Settle();
    CHECK_FALSE(FindNode("RemoveMedia"));
}

TEST_CASE_FIXTURE(FeedTest, "An answer to a reply names its author and goes below the same comment")
{
    OpenFeed();
    Tap("1 comment");
    REQUIRE(Sees("Liked by"));
    Drag({540, 500}, {540, 1500});
    // This is the button of a reply, not of the comment above it, so the field starts with the
    // name of the reply's author and a blank.
    TapNode("Replies/Reply");
    CHECK(Typed() == "Henrik Sandell ");
    Comment("go on");
    // Both replies are counted under the one comment, so an answer to a reply opens no further
    // level.
    CHECK(Sees("2 replies"));
    auto const& answer = Canvas()->FindDeep("Replies")->Children().back();
    // The name typed as plain text has become a link that carries the author's id. The newest
    // reply is the last child, and exactly one of its labels must hold this text.
    auto const link = Format::Text("<link=\"user:{0}\"><color=#39a84e><b>Henrik Sandell</b></color></link> go on",
        Server.UserId("henrik.sandell"));
    auto const labels = answer->GetComponentsInChildren<Stage::Label>();
    CHECK(std::ranges::count(labels, link, &Stage::Label::Text) == 1);

    // The count folds the replies in, together with their field for writing, and a second tap
    // unfolds them.
    Tap("2 replies");
    CHECK_FALSE(Shows("Write a reply"));
    Tap("2 replies");
    CHECK(Shows("Write a reply"));
}

TEST_CASE_FIXTURE(
    FeedTest, "Deleting a comment lowers the count in the feed too, and deleting the post leaves its screen")
{
    OpenFeed();
    Tap("How was your round?");
    Type("Mine");
    TapNode("Submit");
    // Submitting leads back to the feed without a tap, so the route is awaited before the next
    // button is looked for.
    REQUIRE(WaitUntil([&] { return OpenRoute() == "/feed"; }));
    TapNode("CommentButton");
    Settle();
    Comment("Oops");
    REQUIRE(FirstPost()->CommentCount() == 1);

    // Comment and post are deleted by the same steps and differ only in their menu. Both are the
    // golfer's own, so the menu offers to delete and not to report.
    auto const remove = [&](char const* menu) {
        TapNode(menu);
        REQUIRE(Sees("Delete"));
        CHECK_FALSE(Shows("Report post"));
        Tap("Delete");
        REQUIRE(Sees("Are you sure"));
        TapNode("ConfirmButton");
        Settle();
    };
    remove("CommentMenu");
    CHECK_FALSE(Shows("Oops"));
    CHECK(FirstPost()->CommentCount() == 0);
    remove("PostMenu");
    CHECK(OpenRoute() == "/feed");
    CHECK_FALSE(Shows("Mine"));
}

TEST_CASE_FIXTURE(FeedTest, "A post that is gone says so, and one that fails can be tried again")
{
    Open("/feedpost/987654");
    CHECK(Sees("This post is gone"));
    OpenFeed();
    // The feed is loaded already, so cutting off these routes hits the post screen alone.
    Server.Disconnect("GET social/*");
    Tap("1 comment");
    REQUIRE(Sees("No connection"));
    Server.Restore();
    Tap("Try again");
    CHECK(Sees("No excuses today"));
}

TEST_CASE_FIXTURE(FeedTest, "What somebody deletes goes once it is answered or liked, and the answer stays")
{
    auto const id = OpenNewPost()->Id;
    Server.Send("maja.forsell", "POST 3/social/" + id + "/comments", R"({"Body":"My best ever"})");
    // Leaves the post and opens it again, so that the comment sent meanwhile is loaded.
    Open("/landingpage");
    Open("/feedpost/" + id);
    REQUIRE(Sees("My best ever"));
    Tap("Reply");
    // The id is read from the app's own copy, without a request. The comment then disappears on
    // the server while the app still shows it as the target of the reply.
    Server.Send("maja.forsell", "DELETE 3/social/" + SocialAPI::PostGetNoFetch(id)->Comments.Data[0]->Id);
    Comment("Well done");
    CHECK(Sees("It may have been deleted."));
    Tap("OK");
    // The failed answer tells the app that the comment is gone. It takes the comment and the
    // target away but leaves the typed text, so nothing has to be written twice.
    CHECK(!Shows("My best ever"));
    CHECK(!Shows("Replying to"));
    CHECK(Typed() == "Well done");

    OpenFeed();
    // The same for a whole post: the feed still shows it until the like comes back with an error,
    // and then the card goes.
    Server.Send("maja.forsell", "DELETE 3/social/" + id);
    TapNode("LikeButton");
    CHECK(Sees("It may have been deleted."));
    Tap("OK");
    CHECK(!Shows("Eagle on the ninth"));
}

TEST_CASE_FIXTURE(FeedTest, "Neither blanks nor a text whose medium fails its check are posted")
{
    OpenFeed();
    Open("/writepost/SocialFeed");
    Type("   ");
    TapNode("Submit");
    Settle();
    CHECK(Server.Count("POST feed") == 0);

    // The texture is there but the file of the video isn't, so the check of the medium fails. The
    // text must not go out alone, and stays in its field.
    WriteWithPicture("/nowhere/film.mp4");
    Type("How was your round?", "My swing");
    TapNode("Submit");
    Tap("OK");
    CHECK(Server.Count("POST feed") == 0);
    CHECK(Typed() == "My swing");
}

TEST_CASE_FIXTURE(FeedTest, "A text that is sent while its picture is still being read goes with it")
{
    using namespace Media::MediaViewBridge;
    OpenFeed();
    Storage::MemoryCache::Set(FeedPostMediaTypeKey, Media::MediaType::Image);
    Storage::MemoryCache::Set(FeedPostMediaPathKey, Stage::Resources::Find("pictures/mark.png"));
    // Goes through the router and the nodes directly instead of the helpers, so that the text is
    // set and the button clicked before the picture has been read.
    Shell::Router::Next("/writepost/SocialFeed/true");
    auto const view = Shell::RouteViewController::CurrentView()->GetNode();
    view->GetComponentInChildren<Stage::InputField>()->SetText("Quick");
    view->FindDeep("Submit")->GetComponent<Stage::Button>()->Click();
    CHECK(Sees("Nora Lindqvist uploaded a photo."));
    // One request in all: the text neither went ahead of its picture nor was sent a second time
    // with it.
    CHECK(Server.Count("POST feed") == 1);
}

TEST_CASE_FIXTURE(FeedTest, "A failed upload is tried again from its row, which outlasts every load of the feed")
{
    SUBCASE("The feed was loaded before")
    {
        OpenFeed();
        Server.Fail("confirmupload");
    }
    SUBCASE("It wasn't") { Server.Fail("confirmupload"); }
    // The upload is answered with 200 by something other than the server. A good status alone must
    // not count as a finished upload.
    SUBCASE("The login page of a hotel has taken the file") { Server.Intercept("PUT upload/*/*", 200); }
    WriteWithPicture();
    TapNode("Submit");
    Settle();
    OpenFeed();
    REQUIRE(Sees("The upload has failed"));
    // The row of the failed upload is known to the app only, so a fresh load from the server
    // doesn't contain it and must not sweep it away.
    Filler().Refresh();
    Settle();
    REQUIRE(Shows("The upload has failed"));
    Server.Restore();
    TapNode("RetryUpload");
    CHECK(Sees("Nora Lindqvist uploaded a photo."));
    CHECK(FirstPost()->File.IsValid());
}

TEST_CASE_FIXTURE(FeedTest, "A photo that is given up while the server takes it isn't posted")
{
    OpenFeed();
    // Stops the upload at its last step, so it can be cancelled while the server is still busy
    // with it.
    Server.Hold("confirmupload");
    WriteWithPicture();
    TapNode("Submit");
    REQUIRE(WaitUntil([&] { return Server.Count("confirmupload") == 1; }));
    // The row in the feed stands for the upload while it runs, and its id leads to the uploader.
    Feed::GetInstance(PostSource::SocialFeed)->GetUploader(FirstPost()->Id)->Cancel();
    Server.Release("confirmupload");
    Settle();
    CHECK(!Shows("Nora Lindqvist uploaded a photo."));
    // The server knows the post by then, so giving it up takes a request to delete it.
    CHECK(Server.Count("DELETE social/*") == 1);
}

TEST_CASE_FIXTURE(FeedTest, "A shared achievement is posted as a picture, and leads to the feed")
{
    // The action waits in the cache like the medium and has to be there before the page for
    // writing opens.
    Storage::MemoryCache::Set(
        PostUtils::PostActionKey, PostAction{.Target = 4, .Type = PostActionTypes::ShareAchievement});
    WriteWithPicture();
    TapNode("Submit");
    REQUIRE(WaitUntil([&] { return OpenRoute() == "/feed"; }));
    // The post goes out as uploadImage, not under the action that started it. The feed is then the
    // only entry in the history, so there is no way back into the finished page.
    CHECK(Server.Last("POST feed").Body.find("uploadImage") != std::string::npos);
    CHECK(Shell::Router::History().Count() == 1);
}

TEST_CASE_FIXTURE(FeedTest, "A spectator comments on a friend's round, and arrives in its feed")
{
    // No round is being followed yet, so there is no feed to write to. The message leads back to
    // the landing page.
    Open("/writepost/RoundFeed");
    Tap("OK");
    CHECK(OpenRoute() == "/landingpage");

    Tap("Aino");
    // Only the beginning of the route is compared, as more may follow it.
    REQUIRE(WaitUntil([&] { return OpenRoute().starts_with("/leaderboards"); }));
    Settle();
    PostUtils::CommentUser(Server.UserId("aino.korpela"));
    REQUIRE(Sees("Aino's game"));
    Type("Keep going");
    TapNode("Submit");
    CHECK(Sees("commented on Aino Korpela's game"));
    CHECK(OpenRoute() == "/feed/" + std::to_string(GameSession::GameManager::CurrentRoundId()));
    CHECK(FindNode("PostCount"));
    // Tells by the separator in the line with the date whether a card names the course. In the
    // feed of the round it is absent; in the general feed, where rounds are mixed, it is there.
    auto const namesCourse = [this] {
        Settle();
        return FindNode("Date")->GetComponent<Stage::Label>()->Text().find(" | ") != std::string::npos;
    };
    CHECK(!namesCourse()); // The page does.
    Open("/feed");
    CHECK(namesCourse());

    // The feed of the next round can't be loaded, so a count on the screen could only be a remnant
    // of the round before.
    Server.Fail("GET feed");
    Open("/landingpage");
    Tap("Henrik");
    REQUIRE(WaitUntil([&] { return OpenRoute().starts_with("/leaderboards"); }));
    Settle();
    CHECK_FALSE(FindNode("PostCount")); // Those were of the former round.
}

TEST_CASE_FIXTURE(FeedTest, "A quote in an address stays in its link, and only web addresses open")
{
    // Taken literally, the quote in the address would end the link's attribute, and the rest of
    // the body would open a second link, to the main menu.
    Server.Replace("GET socialfeed", R"([
        {"Id":"1","Type":"text","Body":"https://a.example/\"><link=\"route:/mainmenu\">x"},
        {"Id":"2","Type":"link","Title":"Secrets","File":{"Url":"file:///etc/passwd"}}])");
    OpenFeed();
    Tap("Secrets");
    REQUIRE(Shows("No app on this device opens this link"));
    Tap("OK");
    // The tap goes into the first line of the text: 200 from its left edge and 40 below its top,
    // since y grows upwards.
    auto const text = FindNode("Body")->WorldRect();
    Tap(Stage::Vec2{text.Min().X + 200, text.Max().Y - 40});
    // Staying on the feed shows that the route in the text didn't work as a link.
    CHECK(OpenRoute() == "/feed");
    auto const& opened = Phone<Device::SimulatedLinks>().Opened;
    // One address in all, so the file of the second post was never handed to the device. In the
    // one that was opened, the quote and the brackets arrive encoded: %22 for the quote, %3E and
    // %3C for the brackets.
    REQUIRE(opened.size() == 1);
    CHECK(opened[0].starts_with("https://a.example/%22%3E%3Clink"));
}

TEST_CASE_FIXTURE(FeedTest, "Actions and ages are put into words")
{
    using namespace PostActionTypes;
    for (auto const type : {UploadImage, UploadVideo, PostLink, UpdateAvatar, UpdateCover, CommentToImage,
             CommentToVideo, ReceiveHighlight}) {
        // Each of these kinds must give a full sentence for either gender, and the full stop
        // serves as the mark of one.
        for (auto const gender : {Gender::female, Gender::unknown})
            CHECK(PostUtils::GetActionText(PostAction{.Type = type}, gender).ends_with("."));
    }
    // Some actions have no words of their own. A comment on a round needs a target to be put into
    // words, and a target whose name isn't known appears as a dash.
    CHECK(PostUtils::GetActionText(PostAction{.Type = ShareAchievement}, {}).empty());
    CHECK(PostUtils::GetActionText(PostAction{.Type = CommentToUserRound}, {}).empty());
    CHECK(PostUtils::GetActionText(PostAction{.Target = 5, .Type = CommentToUserRound}, {}).find("<b>-</b>")
        != std::string::npos);

    // Time is rounded down to the largest full unit: 90 seconds are 1min and 25 hours are 1d. A
    // moment in the future, as with clocks that differ, counts as 0sec. The first entry names its
    // type because the bare braces of the others take theirs from it.
    for (auto const& [seconds, text] :
        {std::pair(-4000, "0sec"), {30, "30sec"}, {90, "1min"}, {3600, "1h"}, {25 * 3600, "1d"}})
        CHECK(PostUtils::TimeSinceLocalized(TimeSpan::FromSeconds(seconds)) == text);
}

TEST_CASE_FIXTURE(FeedTest, "A late post of one profile doesn't show on the next")
{
    auto const maja = Server.UserId("maja.forsell");
    Server.Send("maja.forsell", "POST 3/user/me/feed", R"({"Body":"From Maja"})");
    Server.Send("amina.yusuf", "POST 3/user/me/feed", R"({"Body":"From Amina"})");
    auto const late = Format::Text("GET user/{0}/feed", maja);
    // Only Maja's posts are held back. They are released when Amina's profile is open already, and
    // must then be dropped and not added to hers.
    Server.Hold(late);
    Open(Format::Text("/profile/{0}", maja));
    Wait(1);
    Open(Format::Text("/profile/{0}", Server.UserId("amina.yusuf")));
    Wait(1);
    Server.Release(late);
    Settle();
    auto const posts = Canvas()->FindDeep("LatestPosts");
    REQUIRE(posts->Children().size() == 1);
    CHECK(posts->FindDeep("Body")->GetComponent<Stage::Label>()->Text() == "From Amina");
}

TEST_CASE_FIXTURE(FeedTest, "A post that is deleted on the profile makes room for the one before")
{
    // The order matters: Regret is sent last, so it is the post on show, and Keep is the one that
    // has to move up.
    Server.Send("nora.lindqvist", "POST 3/user/me/feed", R"({"Body":"Keep"})");
    Server.Send("nora.lindqvist", "POST 3/user/me/feed", R"({"Body":"Regret"})");
    Open(Format::Text("/profile/{0}", Me));
    Settle();
    auto const posts = Canvas()->FindDeep("LatestPosts");
    REQUIRE(posts);
    posts->FindDeep("PostMenu")->GetComponent<Stage::Button>()->Click();
    Tap("Delete");
    TapNode("ConfirmButton");
    // The node was looked up before the deletion, so this also requires that the same list is
    // filled again.
    CHECK(WaitUntil([&] { return posts->FindDeep("Body")->GetComponent<Stage::Label>()->Text() == "Keep"; }));
}

TEST_CASE_FIXTURE(FeedTest, "The camera works while the feed loads, even when its posts come under the finger")
{
    Server.Hold("GET socialfeed");
    OpenFeed();
    // Measured before the posts come, because the finger stays at this point whatever moves
    // beneath it.
    auto const camera = FindNode("PostPhoto")->WorldRect().Center();
    GetScene().GetInput().PointerDown(0, camera);
    SUBCASE("It goes on loading") {}
    SUBCASE("The posts come") { Server.Release("GET socialfeed"); }
    // Some frames pass between pressing and letting go, so that in the second subcase the posts
    // can arrive under the finger. The press must still count for the camera.
    Step(6);
    GetScene().GetInput().PointerUp(0, camera);
    CHECK(Sees("Choose from your photos"));
}

TEST_CASE_FIXTURE(FeedTest, "A sponsor's post has its card on the post screen")
{
    // Scripts the single post that the screen asks for, with a picture for the ad in place of an
    // ordinary body.
    Server.Replace(
        "GET social/7", R"({"Id":"7","Type":"sponsor_element","AdFile":{"Url":"http://lark.example/a.png"}})");
    Open("/feedpost/7");
    Settle();
    CHECK(FindNode("ThePost")->GetComponentInChildren<Ads::AdElement>());
    CHECK(!Shows("This post is gone"));
}

TEST_CASE_FIXTURE(FeedTest, "The page of likes lists who likes a post, and nobody of the post before")
{
    auto const post = OpenNewPost();
    // The like is sent to the server directly, so the name on the page must have been loaded and
    // isn't the app's own guess.
    Server.Send("nora.lindqvist", "POST 3/social/" + post->Id + "/reactions", R"(["like"])");
    Open("/likes/" + post->Id);
    CHECK(Sees("Nora Lindqvist"));

    // The second page can't load its likes, so a name shown there could only be left over from the
    // first.
    Server.Disconnect("GET reactions");
    Open("/likes/987654");
    CHECK(Sees("No connection"));
    CHECK(!Shows("Nora Lindqvist"));
}

TEST_CASE_FIXTURE(
    FeedTest, "The bar for comments on a game keeps a failed one with its target, and goes once it is sent")
{
    // A friend's round is opened first, as a comment of this kind goes to the feed of a round.
    Tap("Aino");
    REQUIRE(WaitUntil([&] { return OpenRoute().starts_with("/leaderboards"); }));
    Open("/template/UI/Developers/SpecimenSocial");
    Tap("Comment on my game");
    Type("Keep going");
    Server.Disconnect("POST feed");
    TapNode("Send");
    // Closes the message about the failure. The bar has to stay open with its text, and sending
    // once more must be enough.
    Tap("OK");
    Wait(1);
    CHECK(Typed() == "Keep going");

    Server.Restore();
    TapNode("Send");
    CHECK(WaitUntil([&] { return !FindNode("CommentBar"); }));
    auto const sent = Server.Last("POST round/*/feed").Body;
    CHECK(sent.find("Keep going") != sent.npos);
    // The bar has gone, so the target is read from the request: it is the signed-in golfer, whose
    // own game is being commented on, and it has survived the failed attempt.
    CHECK(sent.find(Format::Text(R"("Target":{0},"Type":"commentToUserRound")", Me)) != sent.npos);
}
