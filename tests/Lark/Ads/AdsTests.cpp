/*
 * Runs the ads in a simulated application against a test server, and judges them by the requests
 * the server counted, the figures in its Ads table and the links the phone opened. Begin signs in
 * and waits for the preloaded ads; BeginAwayFromHome does so with the home page already left, for
 * tests that count impressions. Wait lets the application run, for what depends on time in view,
 * while AdvanceClock jumps over the long rests between requests.
 */
#include "Backend/Database.h"
#include "Device/Links.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Ads/Screens/NativeAdBanner.h"
#include "Lark/Ads/Screens/NativeAdFeed.h"
#include "Lark/Ads/Screens/TopBarAdController.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Ads/Services/AdsAPI.h"
#include "Lark/Ads/Services/MockAdGenerator.h"
#include "Lark/AppTest.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Shell/DynamicAdInputController.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Ads;
using Stage::Templates::Instantiate;

namespace {

struct AdsTest : Testing::AppTest {
    static AdManager& Manager() { return Services::Need<AdManager>(); }

    // Ends when the ads are preloaded and take taps.
    void Begin(std::string_view golfer = "nora.lindqvist")
    {
        SignIn(golfer);
        WaitForAds();
    }
    void WaitForAds()
    {
        // One unit serves as the sign that preloading has come far enough; the second after it and
        // Settle leave time for the rest.
        REQUIRE(WaitUntil([] { return Manager().HasAd(InHouseAdUnit::LeaderboardsCorner); }));
        Wait(1);
        Settle();
    }
    // The home page has an ad of its own.
    void BeginAwayFromHome()
    {
        // The answers are held until the privacy page is open. Otherwise the home page could show
        // its ad first, and its impression would add to the sums that Total reads.
        Server.Hold("ads/v1/serve");
        SignIn();
        Open("/privacy");
        Server.Release();
        WaitForAds();
    }
    int64_t Total(std::string const& column)
    {
        // A placeholder can't stand for a column's name, so it is joined into the query. The sum
        // runs over all ads, which is why a test must know which of them can be on the screen.
        return Server.Db().SelectInt(("SELECT SUM(" + column + ") FROM Ads").c_str());
    }
    static std::vector<std::string> const& OpenedLinks() { return Phone<Device::SimulatedLinks>().Opened; }
};

class CornerView final : public Shell::ViewBase, public ICornerAdView {
    InHouseAdUnit CornerAdUnit() const override { return InHouseAdUnit::ScoreEntryCorner; }
};
// Registers the component before the tests run, so that the template in the last test can name it
// as an element.
auto const Registered = Stage::ComponentType::Add<CornerView>("CornerView");

}

TEST_CASE_FIXTURE(
    AdsTest, "A sign-in preloads nine units and the sponsors, which a restart keeps and a sign-out forgets")
{
    BeginAwayFromHome();
    CHECK(Server.Count("ads/v1/serve") == 11); // With the splash, and the home page's.
    CHECK(Server.Count("GET user/*/ads") == 1);
    CHECK(Server.Last("ads/v1/serve").Body.find(R"("country":"SE","language":"en","gender":"GENDER_FEMALE")")
        != std::string::npos);

    // With this request failing, the sponsors found after the restart can only be those that were
    // stored before it.
    Server.Fail("GET user/*/ads");
    Restart();
    Settle();
    CHECK(Services::Need<AdsAPI>().HasAd(PlacementLark::CoursesView));
    REQUIRE(WaitUntil([] { return Manager().HasAd(InHouseAdUnit::Feed); }));

    SignOut();
    CHECK_FALSE(Manager().HasAd(InHouseAdUnit::Feed));
    CHECK_FALSE(Services::Need<AdsAPI>().HasAd(PlacementLark::CoursesView));
}

TEST_CASE_FIXTURE(AdsTest, "A unit rests for 30 minutes after a failure, and then asks once for all who wait")
{
    Begin();
    auto const unit = InHouseAdUnit::LandingPage;
    // The body runs once for each subcase, so the same rest is checked for a failed request and
    // for a picture that didn't load.
    std::string call;
    SUBCASE("of the request") { call = "ads/v1/serve"; }
    SUBCASE("of the picture") { call = "sponsors/*"; }
    Server.Fail(call);
    // Uses up the preloaded ad, so that the manager has to fetch another while the server fails.
    Manager().ConsumeAd(unit);
    Wait(1);
    Settle();
    Server.Restore();
    // Taken after the failure, so that the checks below count only what is sent during and after
    // the rest.
    int const requests = Server.Count("ads/v1/serve");
    AdvanceClock(TimeSpan::FromMinutes(29));
    CHECK_FALSE(Manager().HasAd(unit, /*fetchIfNotFound=*/true));
    CHECK_FALSE(Manager().HasAd(InHouseAdUnit::BurgerMenu, /*fetchIfNotFound=*/true));
    Settle();
    CHECK(Server.Count("ads/v1/serve") == requests);

    // 29 and 2 minutes make 31, just past the rest of 30.
    AdvanceClock(TimeSpan::FromMinutes(2));
    std::vector<bool> foundInCache;
    for (int i = 0; i < 2; ++i)
        Manager().HasAd(
            unit, /*fetchIfNotFound=*/true, [&](auto const&) { foundInCache.push_back(Manager().HasAd(unit)); });
    REQUIRE(WaitUntil([&] { return Manager().HasAd(unit); }));
    Settle();
    // Two calls in a row lead to one callback and one request. The ad must be in the cache before
    // the callback runs, since a caller may ask for it from there, as this one does.
    CHECK(foundInCache == std::vector{true});
    CHECK(Server.Count("ads/v1/serve") == requests + 1);
}

TEST_CASE_FIXTURE(AdsTest, "The splash is offered once a session, and a golfer without ads gets none of any kind")
{
    // The list spans both sign-ins. Its single entry therefore shows that the first golfer was
    // offered no splash, and that the refresh of the second one brought no further offer.
    std::vector<int> showTimes;
    auto const listener = Manager().OnShowSplash.Add([&](int time) { showTimes.push_back(time); });
    SignIn("harriet.wainscott");
    Wait(1);
    CHECK(Server.Count("ads/v1/serve") == 0);
    auto const row = Instantiate<AdBannerListElement>("UI/Ads/AdBannerRow", Canvas());
    row->TryShow(PlacementLark::CoursesView);
    CHECK_FALSE(row->GetNode()->IsSelfActive());
    SignOut();

    Begin("ingrid.haugland");
    RefreshUser();
    Wait(1);
    CHECK(showTimes == std::vector{6000});
}

TEST_CASE_FIXTURE(AdsTest, "An ad in a feed is reported once as seen, and as viewed after two seconds without a break")
{
    BeginAwayFromHome();
    auto const feed = Instantiate<NativeAdFeed>("UI/Ads/NativeAdFeed", Canvas());
    feed->Initialize(InHouseAdUnit::Feed);
    Wait(1.5f);
    CHECK(Total("Impressions") == 1);
    // The event's JSON closes with its time, marked as UTC by the Z.
    CHECK(Server.Last("interaction-event").Body.ends_with("Z\"}"));

    // The ad is in view for 1.5 seconds, mostly out of it for 0.3, and in view for another 1.5.
    // That makes 3 seconds in all but only 1.5 without a break, so nothing is counted until one
    // more second has made it 2.5.
    feed->GetNode()->SetAnchoredX(700); // Less than half remains.
    Wait(0.3f);
    feed->GetNode()->SetAnchoredX(0);
    Wait(1.5f);
    CHECK(Total("ViewableImpressions") == 0);
    Wait(1);
    CHECK(Total("ViewableImpressions") == 1);

    // Neither hiding the feed nor initializing it again soon afterwards changes the ad or starts
    // its count anew: the two events are still the one impression and the one view.
    feed->GetNode()->SetActive(false);
    feed->GetNode()->SetActive(true);
    feed->Initialize(InHouseAdUnit::Feed);
    Wait(3);
    CHECK(Shows("Dry all eighteen"));
    CHECK(Server.Count("interaction-event") == 2);

    // After 31 seconds the same call to Initialize brings another ad, which earns an impression of
    // its own.
    AdvanceClock(TimeSpan::FromSeconds(31));
    feed->Initialize(InHouseAdUnit::Feed);
    Wait(0.5f);
    CHECK(Shows("Holds its line"));
    CHECK(Total("Impressions") == 2);
}

TEST_CASE_FIXTURE(AdsTest, "An ad isn't tracked while its view is closed, even one that arrives meanwhile")
{
    BeginAwayFromHome();
    auto const feed = Instantiate<NativeAdFeed>("UI/Ads/NativeAdFeed", Canvas());
    feed->Initialize(InHouseAdUnit::Feed);
    // Long enough for the impression, too short for the two seconds of a view.
    Wait(0.5f);
    feed->OnCanvasClose(); // It stays drawn, so any sampling would report it.
    Wait(3);
    // Lets Initialize exchange the ad while the view is closed. The new one must stay uncounted
    // until OnCanvasOpen, which is why the impressions remain at 1 for now.
    AdvanceClock(TimeSpan::FromSeconds(31));
    feed->Initialize(InHouseAdUnit::Feed);
    Wait(3);
    CHECK(Total("Impressions") == 1);
    CHECK(Total("ViewableImpressions") == 0);

    feed->OnCanvasOpen();
    Wait(3);
    CHECK(Total("Impressions") == 2);
    CHECK(Total("ViewableImpressions") == 1);
}

TEST_CASE_FIXTURE(AdsTest, "Ads and sponsors open their links and count the tap, but not while ad input is blocked")
{
    Begin();
    SUBCASE("an ad") { Instantiate<NativeAdFeed>("UI/Ads/NativeAdFeed", Canvas())->Initialize(InHouseAdUnit::Feed); }
    SUBCASE("a sponsor")
    {
        Instantiate<AdBannerListElement>("UI/Ads/AdBannerRow", Canvas())->TryShow(PlacementLark::CoursesView);
    }
    Settle();
    // The fixture's own address is the key of the block, so the same pointer has to lift it.
    Shell::DynamicAdInputController::RegisterDisabler(this);
    Tap({540, 960});
    CHECK(OpenedLinks().empty());

    Shell::DynamicAdInputController::UnregisterDisabler(this);
    Tap({540, 960});
    Settle();
    // A single link shows that the blocked tap was dropped and not merely put off.
    CHECK(OpenedLinks() == std::vector<std::string>{"https://nordvind.example/"});
    CHECK(Total("Clicks") == 1);
}

TEST_CASE_FIXTURE(AdsTest, "The home page's banner shows when its ad arrives")
{
    Server.Hold("ads/v1/serve");
    SignIn();
    // The banner is inactive until its ad comes, so a search of active nodes alone would miss it.
    auto const banner = Canvas()->GetComponentInChildren<NativeAdBanner>(/*includesInactive=*/true);
    CHECK_FALSE(banner->GetNode()->IsSelfActive());
    Server.Release();
    CHECK(WaitUntil([&] { return banner->GetNode()->IsSelfActive(); }));
    banner->Setup(nullptr);
    CHECK_FALSE(banner->GetNode()->IsSelfActive());
}

TEST_CASE_FIXTURE(
    AdsTest, "The corner of a game shows its sponsor before an ad, and no ad in an organiser's tournament")
{
    Begin();
    // Gives the notifications a view that names a corner unit, which the top bar's ad needs for a
    // picture of its own.
    DefineView("UI/Notifications/Notifications", "<Node><CornerView/></Node>");
    Open("/notifications");
    auto const corner = Instantiate<TopBarAdController>("UI/Ads/TopBarAd", Canvas());
    // Joins the names of the visible nodes, so that two shown at once, such as "PictureLogo", fail
    // the comparison as well.
    auto const shown = [&](Game::GameEvent const& game) {
        corner->InitAd(&game, /*isRvbLeaderboardView=*/false);
        std::string names;
        for (auto const name : {"Sponsor", "Picture", "Logo"})
            names += corner->GetNode()->FindDeep(name)->IsActiveInHierarchy() ? name : "";
        return names;
    };
    Game::GameEvent game;
    CHECK(shown(game) == "Picture");
    corner->ToggleAd(/*isEnabled=*/false, /*isContestDriven=*/true);
    CHECK_FALSE(corner->GetNode()->FindDeep("Picture")->IsActiveInHierarchy());
    game.TournamentType = "org";
    CHECK(shown(game) == "Logo");
    // The game is still the organiser's, so this also shows that a sponsor is allowed where an ad
    // is not.
    MockAdGenerator::AddMockSponsorAds(game, Services::Need<AdsAPI>().GetAd(PlacementLark::CoursesView)->Url);
    CHECK(shown(game) == "Sponsor");

    Server.ChangeUser("nora.lindqvist", R"({"HideAds": true})");
    RefreshUser();
    // A fresh game has neither organiser nor sponsor, so only the golfer's HideAds can have taken
    // the picture away.
    CHECK(shown(Game::GameEvent()) == "Logo");
}
