/*
 * Follows the full-screen ads from the moment that calls for them to their end, and the ad among
 * the notifications. Whether one is up is read from the node tree, and what was reported from the
 * server's Ads table, by place. The splash comes first after the Norwegian golfer's sign-in, so
 * tests of other ads begin with BeginWithSplash and PressBack to have the screen free.
 */
#include "Backend/Database.h"
#include "Lark/Ads/Screens/FullscreenAdObject.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/AppTest.h"
#include "Lark/GameSession/Screens/PostRoundNotifications.h"
#include "Lark/GameSession/Services/PostRoundUtils.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Stage/Drawing/Canvas.h"

using namespace Lark;
using namespace Lark::Ads;

namespace {

constexpr char Norwegian[] = "ingrid.haugland"; // Full-screen ads are booked for Norway.

struct FullscreenAdTest : Testing::AppTest {
    // The splash and the ad after a round lie in this node. The ads after a hole and after a
    // handicap submission are looked up as FullscreenAdObject instead.
    Stage::Node* Overlay() { return FindNode("FullscreenAdOverlayObject"); }
    void BeginWithSplash()
    {
        Server.Hold("ads/v1/serve");
        SignIn(Norwegian);
        Server.Release();
        // Returns as soon as the overlay exists, when it may still be fading in.
        REQUIRE(WaitUntil([&] { return Overlay(); }));
    }
    int64_t Total(std::string const& column, std::string const& place)
    {
        return Server.Db().SelectInt(("SELECT SUM(" + column + ") FROM Ads WHERE Place = ?").c_str(), place);
    }
};

}

TEST_CASE_FIXTURE(FullscreenAdTest, "The splash ad stays away from who has gone on meanwhile")
{
    Server.Hold("ads/v1/serve");
    SignIn(Norwegian);
    // The golfer leaves the home page while the answer is held, so the splash arrives too late.
    Open("/playgolfmenu");
    Server.Release();
    Settle();
    CHECK_FALSE(Overlay());
    // A splash that gives up must also free the queue, or the prompts behind it would wait for
    // good.
    CHECK_FALSE(Shell::ActionQueue::IsRunning());
}

TEST_CASE_FIXTURE(FullscreenAdTest, "The splash ad fades in, is reported, and makes way for the next prompt")
{
    BeginWithSplash();
    Wait(1);
    CHECK(Overlay()->GetComponent<Stage::CanvasGroup>()->Alpha() == 1);
    SUBCASE("after its time")
    {
        // Still up about five seconds after it appeared, and gone by seven, after the two waits of
        // one second below.
        Wait(4);
        CHECK(Overlay());
        CHECK(Total("ViewableImpressions", "splash") == 1);
        Wait(1);
    }
    SUBCASE("at the back key") { PressBack(); }
    SUBCASE("at a link") { Open("corvelapp://notifications"); }
    // Losing the focus ends the countdown for good: getting it back doesn't resume it, so the ad
    // is still there ten seconds later and needs the tap.
    SUBCASE("only by hand after a loss of focus")
    {
        SetFocus(false);
        SetFocus(true);
        Wait(10);
        CHECK(Overlay());
        Tap("icon:close");
    }
    Wait(1);
    CHECK_FALSE(Overlay());
    CHECK_FALSE(Shell::ActionQueue::IsRunning());
    CHECK(Total("Impressions", "splash") == 1);
}

TEST_CASE_FIXTURE(
    FullscreenAdTest, "The ad after a hole shows only when it is at hand, counts once, and goes by itself")
{
    BeginWithSplash();
    PressBack();
    auto const unit = PostHoleUnit(9);
    // Looks 2.6 seconds after the attempt. That is long enough for the ad to count as viewed and
    // too short for it to have left, which it does within the next second.
    auto const show = [&] {
        FullscreenAdObject::TryShow(unit, "Lark_Ad_Post9Hole_ShowTime");
        Wait(2.6f);
        return FindNode("FullscreenAdObject") != nullptr;
    };
    // Nothing has been loaded for this unit yet, and TryShow doesn't wait for an ad to come.
    CHECK_FALSE(show());
    REQUIRE(Await(Services::Need<AdManager>().RequestAndLoadAd(unit)));
    CHECK(show());
    Wait(1);
    CHECK_FALSE(FindNode("FullscreenAdObject"));
    CHECK(Total("Impressions", "posthole9") == 1);
    CHECK(Total("ViewableImpressions", "posthole9") == 1);

    Server.ChangeUser(Norwegian, R"({"HideAds": true})");
    RefreshUser();
    CHECK_FALSE(show());
}

TEST_CASE_FIXTURE(FullscreenAdTest, "A sliding ad comes from one side, rests, and leaves on the other")
{
    using enum FullscreenAdObject::FSAAnimationType;
    BeginWithSplash();
    PressBack();
    for (auto const& [type, from] : {std::pair(LRSlide, Stage::Vec2{-1, 0}), std::pair(UDSlide, Stage::Vec2{0, 1})}) {
        REQUIRE(Await(Services::Need<AdManager>().RequestAndLoadAd(PostHoleUnit(9))));
        auto const ad = Shell::AppCanvas::Instance()->OpenResourceToView<FullscreenAdObject>("Ads/FullscreenAdObject");
        auto const showing = ad->Init(PostHoleUnit(9), /*timeInMilliseconds=*/500, type);
        // Measures the position along the direction the ad comes from, whichever axis that is. For
        // LRSlide an X of -600 gives 600 on the way in, and an X of 600 gives -600 on the way out.
        auto const side = [&] {
            auto const position = ad->GetNode()->Find("Screen")->AnchoredPosition();
            return position.X * from.X + position.Y * from.Y;
        };
        // The waits run one after the other, so they also check the order: in from one side, at
        // rest, out on the other, and only then the end of the task.
        CHECK(WaitUntil([&] { return side() > 500; }));
        CHECK(WaitUntil([&] { return side() == 0; }));
        CHECK(WaitUntil([&] { return side() < -500; }));
        CHECK(WaitUntil([&] { return showing.IsCompleted(); }));
    }
}

TEST_CASE_FIXTURE(FullscreenAdTest, "The ad after a round shows once, and only to golfers who see ads")
{
    BeginWithSplash();
    PressBack();
    auto const show = [&] {
        Wait(1);
        // Loads an ad before each attempt. A false from show thus can't come from a missing ad,
        // only from used-up conditions or from the golfer's HideAds.
        REQUIRE(Await(Services::Need<AdManager>().RequestAndLoadAd(InHouseAdUnit::PostRound)));
        GameSession::PostRoundUtils::ShowNotifications();
        Wait(1);
        bool const isShown = Overlay();
        if (isShown)
            Tap("icon:close");
        return isShown;
    };
    // Allows one showing: the second call to show finds the conditions spent, and the last check
    // has to set them again.
    GameSession::PostRoundUtils::SetEndRoundConditions(/*is18Holes=*/false, /*competitionId=*/0);
    CHECK(show());
    CHECK_FALSE(show());
    CHECK(Total("Impressions", "post-round") == 1);

    Server.ChangeUser(Norwegian, R"({"HideAds": true})");
    RefreshUser();
    GameSession::PostRoundUtils::SetEndRoundConditions(/*is18Holes=*/false, /*competitionId=*/0);
    CHECK_FALSE(show());
}

TEST_CASE_FIXTURE(FullscreenAdTest, "The ad after a handicap submission lies over the home page")
{
    // Frees the ad from its country, since the plain sign-in below isn't the Norwegian golfer's.
    Server.Db().Execute("UPDATE Ads SET Country = '' WHERE Place = 'post-round'");
    SignIn();
    REQUIRE(Await(Services::Need<AdManager>().RequestAndLoadAd(InHouseAdUnit::PostRound)));
    Open("/handicap/submission/sent");
    Tap("Close");
    REQUIRE(WaitUntil([&] { return FindNode("FullscreenAdObject"); }));
    CHECK(OpenRoute() == "/landingpage");
    CHECK(WaitUntil([&] { return !FindNode("FullscreenAdObject") && Total("Impressions", "post-round") == 1; }));
}

TEST_CASE_FIXTURE(FullscreenAdTest, "The notifications have an ad in its place, or no gap")
{
    bool hidesAds = false;
    // Empty, but needed: it gives the test a pass in which hidesAds stays false.
    SUBCASE("with ads") {}
    SUBCASE("without") { hidesAds = true; }
    Server.ChangeUser("nora.lindqvist", hidesAds ? R"({"HideAds": true})" : "{}");
    SignIn();
    REQUIRE(Await(Services::Need<AdManager>().RequestAndLoadAd(InHouseAdUnit::Notifications)));
    Open("/notifications");
    Settle();
    // Scrolls the list to bring the ad into view, as it is counted only when seen.
    Drag({540, 200}, {540, 1500}, /*frames=*/60);
    Wait(3);
    CHECK((FindNode("Headline") == nullptr) == hidesAds);
    CHECK(Total("Impressions", "notifications") == (hidesAds ? 0 : 1));
}
