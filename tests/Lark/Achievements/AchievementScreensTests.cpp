/*
 * Drives the achievement screens through taps, drags and routes against a simulated server, and
 * checks what a golfer then sees. Tests begin as a rule with a golfer who has new ball markers
 * waiting, or with the fixed sample, and from there change the server's replies, the clock or the
 * open page. A kept list has to grow old before it is fetched again, so a test that changes the
 * list moves the clock on before it returns to the home page.
 */
#include "Device/ShareSheet.h"
#include "Lark/Achievements/Screens/Effects/AchievementsProgressionBar.h"
#include "Lark/Achievements/ScreensTest.h"
#include "Lark/Achievements/Services/AchievementsAPI.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Stage/Controls/Control.h"
#include "Stage/Scene.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Achievements;

namespace {

// Matches the list of any golfer, so Sample is also what another golfer's profile gets.
constexpr char List[] = "GET user_achievements/*";

// Rounds has two collected levels of three, Break 90 waits to be collected, and the others are locked.
constexpr char Sample[] = R"({"Rank": 8, "Achievements": [
    {"Category": "ACHIEVEMENT_CATEGORY_MILESTONE", "Type": "ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED", "Levels": [
        {"Level": 1, "Target": 1, "Progress": 12, "UnlockedAt": "2025-05-01T10:00:00Z", "CollectedAt": "2025-05-01T10:00:00Z"},
        {"Level": 2, "Target": 10, "Progress": 12, "UnlockedAt": "2025-06-01T10:00:00Z", "CollectedAt": "2025-06-01T10:00:00Z"},
        {"Level": 3, "Target": 25, "Progress": 12}]},
    {"Category": "ACHIEVEMENT_CATEGORY_PERFORMANCE", "Type": "ACHIEVEMENT_TYPE_BREAK_90", "Levels": [
        {"Level": 1, "Target": 89, "Progress": 88, "UnlockedAt": "2025-04-01T10:00:00Z"}]},
    {"Category": "ACHIEVEMENT_CATEGORY_PERFORMANCE", "Type": "ACHIEVEMENT_TYPE_EAGLES", "Levels": [{"Level": 1, "Target": 1}]},
    {"Category": "ACHIEVEMENT_CATEGORY_PERFORMANCE", "Type": "ACHIEVEMENT_TYPE_HOLE_IN_ONE", "IsHidden": true,
        "Levels": [{"Level": 1, "Target": 1}]}]})";

struct AchievementScreensTest : ScreensTest {
    std::string Me;

    // Also when it is scrolled out of sight.
    Stage::Node* OnPage(std::string_view name)
    {
        // Looked up again after settling, so that the node returned belongs to the page as it
        // stands then.
        auto const find = [&] { return Shell::RouteViewController::CurrentView()->GetNode()->FindDeep(name); };
        REQUIRE(WaitUntil(find));
        Settle();
        return find();
    }
    std::string Note() { return OnPage("NoteTitle")->GetComponent<Stage::Label>()->Text(); }
    void BeginWithNewOnes()
    {
        Me = std::to_string(SignIn("lukas.brenner"));
        REQUIRE(Sees("new ball markers"));
    }
    void BeginWithSample()
    {
        // Comes before the sign-in, so that the first list loaded is already the sample.
        Server.Replace(List, Sample);
        Me = std::to_string(SignIn());
        // Break 90 is unlocked but not collected, so its card comes up at once and would cover the
        // page.
        Tap("Dismiss");
        REQUIRE(Gone("Dismiss"));
    }
};

}

TEST_CASE("A bar of progress fills towards a target from below or from above")
{
    // The progress comes first and the target second. Rising, 5 of 10 gives 0.5; descending, the
    // two change places, so 100 against 90 gives 90 / 100 = 0.9.
    auto const fill = AchievementsProgressionBar::DetermineProgressValue;
    CHECK(fill(5, 10, /*descending=*/false) == 0.5f);
    CHECK(fill(100, 90, /*descending=*/true) == 0.9f);
    // A target of 0, or a descending progress of 0, would end up as the divisor; both give an
    // empty bar.
    CHECK(fill(3, 0, /*descending=*/false) == 0);
    CHECK(fill(0, 90, /*descending=*/true) == 0);
}

TEST_CASE_FIXTURE(AchievementScreensTest, "All new achievements are collected at once, but not when the server refuses")
{
    BeginWithNewOnes();
    Server.Fail("collect");
    Tap("Collect all");
    CloseError();
    Wait(2);
    CHECK(FindNode("Cards/EarnedCard/Collect"));

    Server.Restore();
    Tap("Collect all");
    CHECK(Sees("Done"));
    CHECK_FALSE(Shows("Collect"));
    // One request for each tap: the refused one, and one that collects all the cards.
    CHECK(Server.Count("collect") == 2);
    Tap("Done");
    CHECK(WaitUntil([] { return !Shell::ActionQueue::IsRunning(); }));
}

TEST_CASE_FIXTURE(
    AchievementScreensTest, "The new achievements wait behind an achievement's page, and are offered once")
{
    BeginWithNewOnes();
    Tap("Rounds played");
    REQUIRE(Reaches("/achievementinfo/ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED/" + Me));
    // The card steps aside while the achievement's page is open, and returns with Back.
    CHECK_FALSE(Shows("Dismiss"));
    Server.Fail("collect");
    Tap("Collect");
    CloseError();
    Wait(3);
    CHECK_FALSE(Shows("have collected this"));

    Server.Restore();
    Tap("Collect");
    CHECK(Sees("have collected this"));
    Wait(2);
    PressBack();
    REQUIRE(Sees("Dismiss"));
    CHECK_FALSE(FindNode("Cards")->Child(0)->Find("Collect")->IsSelfActive());
    CHECK(FindNode("Cards")->Child(1)->Find("Collect")->IsSelfActive());

    PressBack();
    CHECK(WaitUntil([] { return !Shell::ActionQueue::IsRunning(); }));
    Open("/mainmenu");
    AdvanceClock(TimeSpan::FromMinutes(1));
    Open("/landingpage");
    Settle();
    CHECK_FALSE(Shows("Dismiss"));
}

TEST_CASE_FIXTURE(AchievementScreensTest, "A corrected round offers only what it has newly unlocked")
{
    BeginWithSample();
    std::string sample = Sample;
    // Changes the first match in a copy that keeps earlier corrections. The text has to be there,
    // or replace throws. Six minutes outlast the five for which a list is kept, so coming home
    // fetches the new one.
    auto const correct = [&](std::string_view old, std::string_view changed) {
        sample.replace(sample.find(old), old.size(), changed);
        Server.Replace(List, sample);
        Open("/mainmenu");
        AdvanceClock(TimeSpan::FromMinutes(6));
        Open("/landingpage");
        Settle();
    };
    // Break 90 gets a later date for a level already offered, which is nothing new.
    correct("2025-04-01", "2025-07-01");
    CHECK_FALSE(Shows("Dismiss"));
    // Level 3 reaches 25 of 25. Its date lies before those of the other levels, so what is new
    // can't be told by comparing dates.
    correct(R"("Target": 25, "Progress": 12)", R"("Target": 25, "Progress": 25, "UnlockedAt": "2025-03-01T10:00:00Z")");
    CHECK(Sees("Dismiss"));
}

TEST_CASE_FIXTURE(AchievementScreensTest, "Achievements that load while another page is open are offered back at home")
{
    auto const enable = [&](char const* isEnabled) {
        Server.SetSetting("staging", AchievementsAPI::AchievementsEnabledKey, isEnabled);
        Await(Services::Need<Settings::RemoteConfigManager>().FetchConfig());
    };
    // Switched off during the sign-in, so the home page has nothing to offer at first.
    enable("false");
    SignIn("lukas.brenner");
    Open("/mainmenu");
    enable("true");
    Settle();
    CHECK_FALSE(Shows("Dismiss"));
    AdvanceClock(TimeSpan::FromMinutes(1));
    Open("/landingpage");
    CHECK(Sees("Dismiss"));
}
TEST_CASE_FIXTURE(AchievementScreensTest, "The list counts, filters, and is as it was after a visit to an achievement")
{
    BeginWithSample();
    OnPage("AllAchievements")->GetComponent<Stage::Button>()->Click();
    REQUIRE(Sees("New ball marker unlocked"));
    CHECK(Shows("2/3"));
    CHECK(Shows("12/25"));
    CHECK(Shows("Eagles"));
    CHECK_FALSE(Shows("Hole in one"));
    for (int page = 0; page < 2; ++page) {
        Drag({900, 1400}, {200, 1400});
        Settle();
    }
    CHECK(Sees("Overview"));
    // Two levels are collected of six: three of Rounds and one each of the other three, with the
    // hidden one counted and Break 90 still uncollected.
    CHECK(Shows("2/6"));
    CHECK(Shows("Top 8%"));

    Tap("icon:tune");
    Tap("Locked");
    CHECK(Sees("No ball markers here"));
    Tap("Eagles");
    Step(2);
    PressBack(); // Swallowed while the page is being covered.
    REQUIRE(Reaches("/achievementinfo/ACHIEVEMENT_TYPE_EAGLES"));
    CHECK(Sees("0/1"));
    CHECK_FALSE(Shows("Collect"));
    Tap("icon:arrow_back");
    REQUIRE(Reaches("/achievements/"));
    CHECK(Sees("No ball markers here"));
    CHECK(Sees("Overview"));

    Settle();
    Server.Fail(List);
    Drag({540, 1500}, {540, 700});
    CHECK(Sees("Achievements couldn't be loaded"));
    CHECK(Shows("Eagles"));
}

TEST_CASE_FIXTURE(AchievementScreensTest, "Of another golfer only what is unlocked shows, and nothing can be collected")
{
    BeginWithSample();
    auto const other = std::to_string(Server.UserId("henrik.sandell"));
    Open("/profile/" + other);
    Settle();
    CHECK(OnPage("Badges")->IsActiveInHierarchy());
    // Only Rounds and Break 90 have an unlocked level in the sample.
    CHECK(OnPage("Badges")->ChildCount() == 2);
    CHECK_FALSE(OnPage("Badges")->FindDeep("NewMark")->IsSelfActive());
    Open("/achievements/" + other);
    CHECK(Sees("Break 90"));
    for (auto const text : {"Eagles", "Collect", "12/25", "icon:tune"})
        CHECK_FALSE_MESSAGE(Shows(text), text);
}

TEST_CASE_FIXTURE(AchievementScreensTest, "An achievement's page opens on the highest level, and pages to the next one")
{
    BeginWithSample();
    Open("/achievementinfo/ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED/" + Me);
    // Level 2 with its target of 10 is the highest unlocked; the third is still at 12 of 25.
    REQUIRE(Sees("Play 10 rounds."));
    Wait(1);
    CHECK(Shows("Share"));
    CHECK_FALSE(Shows("View round"));
    auto const middle = FindNode("Pager")->WorldRect().Center();
    Tap(middle);
    CHECK(FindNode("Enlarged"));
    Wait(1);
    Tap(middle);
    CHECK(WaitUntil([&] { return !FindNode("Enlarged"); }));

    // On to level 3, which is locked: it shows progress, can't be shared and doesn't enlarge.
    Drag({800, middle.Y}, {300, middle.Y});
    CHECK(Sees("12/25"));
    CHECK_FALSE(Shows("Share"));
    Tap(middle);
    CHECK_FALSE(FindNode("Enlarged"));

    PressBack();
    Settle();
    Open("/achievementinfo/ACHIEVEMENT_TYPE_EAGLES/" + Me);
    REQUIRE(Sees("Make an eagle."));
    Wait(1);
    CHECK(FindNode("LevelBadge")); // Its only one, although the pager stood on a later page.
}

TEST_CASE_FIXTURE(AchievementScreensTest, "A late failure for an achievement that was left changes nothing")
{
    BeginWithSample();
    // Break 70 isn't in the sample, so its page has to ask for it alone, and gets no answer.
    // Eagles comes from the list that is already there.
    Server.Silence("type/*");
    Open("/achievementinfo/ACHIEVEMENT_TYPE_BREAK_70/" + Me);
    PressBack();
    Open("/achievementinfo/ACHIEVEMENT_TYPE_EAGLES/" + Me);
    // Long enough for the unanswered request to fail while the other page is open.
    Wait(65);
    CHECK(Shows("Make an eagle."));
    CHECK_FALSE(ShowsError());
}

TEST_CASE_FIXTURE(AchievementScreensTest, "A collected level is shared or posted as a picture")
{
    BeginWithSample();
    // A level that isn't a number, one that Eagles doesn't have, an unknown type, and a number for
    // a type.
    for (auto const bad : {"ACHIEVEMENT_TYPE_EAGLES/first", "ACHIEVEMENT_TYPE_EAGLES/2", "BOGEYS/1", "99/1"}) {
        Open(std::string("/achievementshare/") + bad);
        CHECK(Sees("This couldn't be loaded"));
        PressBack();
        CHECK(Reaches("/landingpage"));
    }
    Open("/achievementshare/ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED/2");
    TapNode("ShareButton");
    auto const& shown = Phone<Device::SimulatedShareSheet>().Shown;
    REQUIRE(WaitUntil([&] { return !shown.empty(); }));
    CHECK(shown.at(0).Attachments.at(0).FileName.starts_with("Achievement"));
    TapNode("PostButton");
    CHECK(Reaches("/writepost/SocialFeed/true"));
}

TEST_CASE_FIXTURE(AchievementScreensTest, "The widget says why it has no badges, and follows the remote switch")
{
    SUBCASE("none unlocked")
    {
        // A level without UnlockedAt is locked, so the list is sound but has no badge to show.
        Server.Replace(List, R"({"Achievements": [{"Levels": [{"Level": 1}]}]})");
        SignIn();
        CHECK(Note() == "Your journey starts here");
    }
    SUBCASE("an empty list")
    {
        // No achievements at all counts as a failure to load, unlike a list in which all are
        // locked.
        Server.Replace(List, R"({"Achievements": []})");
        SignIn();
        CHECK(Note() == "Achievements couldn't be loaded");
    }
    SUBCASE("switched off")
    {
        auto const me = SignIn();
        CHECK(OnPage("BadgeStrip")->IsActiveInHierarchy());
        Server.SetSetting("staging", AchievementsAPI::AchievementsEnabledKey, "false");
        Await(Services::Need<Settings::RemoteConfigManager>().FetchConfig());
        // The open page follows the switch without being opened again.
        CHECK_FALSE(OnPage("BadgeStrip")->IsActiveInHierarchy());
        Open("/achievements/" + std::to_string(me));
        CHECK(OpenRoute() == "/landingpage");
    }
}
