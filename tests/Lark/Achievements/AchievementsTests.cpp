/*
 * Checks the service behind the achievement screens without opening them: collecting, the keeping
 * of lists, and the texts and badges that go with each level. RunUntilEnd drives the main loop
 * until a call has its result, so the next line can check it. Requests are counted on the server
 * to tell a kept reply from a fresh one.
 */
#include "Core/MainLoop.h"
#include "Lark/Achievements/Model/AchievementsData.h"
#include "Lark/Achievements/Services/AchievementsAPI.h"
#include "Lark/AppTest.h"
#include "Lark/Texts/ScriptLocalization.h"

using namespace Lark;
using MainLoop::RunUntilEnd;
using namespace Lark::Achievements;
using enum AchievementType;

namespace {

struct AchievementsTest : Testing::AppTest {
    static AchievementsAPI& Api() { return Services::Need<AchievementsAPI>(); }
};

}

TEST_CASE_FIXTURE(AchievementsTest, "Collecting updates the list that screens hold, and a refusal changes nothing")
{
    auto const userId = SignIn("lukas.brenner");
    auto const all = RunUntilEnd(Api().GetUserAchievements(userId)).Value();
    REQUIRE(all);
    // A copy, which stays uncollected, while the list behind all is the one the service updates in
    // place.
    auto const rounds = all->Achievements.at(0);
    REQUIRE(rounds.HasUncollectedLevels());
    int updates = 0;
    auto const listener = Api().OnAchievementsUpdated.Add([&] { ++updates; });

    Server.Fail("collect");
    CHECK(RunUntilEnd(Api().CollectAchievement(rounds, userId)).HasError());
    CHECK(all->Achievements.at(0).HasUncollectedLevels());
    CHECK(updates == 0);

    Server.Restore();
    CHECK(RunUntilEnd(Api().CollectAchievement(rounds, userId)).Value().HasCollectedLevels());
    CHECK_FALSE(all->Achievements.at(0).HasUncollectedLevels());
    CHECK(all->Achievements.at(0).TryGetNextLevelToUnlock()->Level == rounds.GetHighestUnlockedLevel() + 1);
    CHECK(updates == 1);
    // Answered from the kept list, as the count of 0 shows; with forceRefresh one request goes
    // out.
    CHECK(RunUntilEnd(Api().GetUserAchievement(rounds.Type, userId)).Value().HasCollectedLevels());
    CHECK(Server.Count("type/*") == 0);
    CHECK(
        RunUntilEnd(Api().GetUserAchievement(rounds.Type, userId, /*forceRefresh=*/true)).Value().HasCollectedLevels());
    CHECK(Server.Count("type/*") == 1);
}

TEST_CASE_FIXTURE(
    AchievementsTest, "A list of achievements is kept for five minutes, a failed or faulty one not at all")
{
    SignIn();
    // Someone else's list, so that requests made by the sign-in don't count here.
    auto const userId = Server.UserId("henrik.sandell");
    auto const call = "user_achievements/" + std::to_string(userId);
    auto const fetch = [&] { return RunUntilEnd(Api().GetUserAchievements(userId)); };
    Server.Fail(call);
    CHECK(fetch().Error() == Error::AchievementFetchAchievements());
    Server.Replace(call, R"({"Achievements":[{"Type":"ACHIEVEMENT_TYPE_EAGLES"}]})");
    // An achievement without levels makes the whole list faulty, with an error of its own.
    CHECK(fetch().Error() == Error::AchievementFetchAchievementsNoLevels());
    Server.Restore();
    auto const first = fetch().Value();
    // The same list object, not an equal one. The three requests are the failed, the faulty and
    // the first good one.
    CHECK(fetch().Value() == first);
    CHECK(Server.Count(call) == 3);
    AdvanceClock(TimeSpan::FromMinutes(6));
    CHECK(fetch().Value() != first);
}

TEST_CASE_FIXTURE(AchievementsTest, "Every level that the server knows has its texts and its badges")
{
    auto const all = RunUntilEnd(Api().GetUserAchievements(SignIn())).Value();
    REQUIRE(all);
    // Pins the number, as the loops below would pass on an empty list.
    REQUIRE(all->Achievements.size() == 14);
    auto const& looks = AchievementsData::Packaged();
    for (auto const& achievement : all->Achievements) {
        for (auto const& level : achievement.Levels) {
            auto const texts = achievement.GetLocalizedTitle() + achievement.GetLocalizedCategory()
                + achievement.GetLocalizedLevel(level.Level) + achievement.GetLocalizedDescription(&level);
            CAPTURE(texts);
            // An underscore would be left by an untranslated key, and a brace by an unfilled
            // placeholder.
            CHECK(texts.find_first_of("_{") == std::string::npos);
            auto const badge = looks.GetSprite(achievement.Type, level.Level);
            REQUIRE(badge);
            // A level needs its own badge, not the one that stands for the type.
            CHECK(badge != looks.GetSprite(achievement.Type));
            CHECK(looks.GetLockedSprite(achievement.Type, level.Level));
            CHECK(looks.GetCategoryUnlockedSprite(achievement, level.Level));
        }
    }
    auto const& rounds = all->Achievements.front();
    CHECK(rounds.GetLocalizedDescription(rounds.GetLevel(1)) == "Play your first round.");
    CHECK(rounds.GetLocalizedDescription(rounds.GetLevel(3)) == "Play 25 rounds.");
    // A level out of range gets the nearest badge: 7 that of 5, and 0 that of 1.
    CHECK(looks.GetSprite(rounds.Type, 7) == looks.GetSprite(rounds.Type, 5));
    CHECK(looks.GetSprite(rounds.Type, 0) == looks.GetSprite(rounds.Type, 1));
    CHECK(looks.GetProgressionOrder(ACHIEVEMENT_TYPE_BREAK_90) == AchievementProgressionOrder::Descending);
}
