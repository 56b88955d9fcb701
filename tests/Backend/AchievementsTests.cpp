// Achievements and challenges follow from the rounds that are played.

#include <algorithm>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Database.h"
#include "Backend/Server.h"
#include "Backend/TestServer.h"
#include "Backend/Time.h"

using namespace Lark::Backend;

namespace {

// Starts with an account of its own, so a test can compare whole lists of achievements without
// what other tests have played.
struct Golfer : TestClient {
    Golfer() : TestClient(NewGolfer()) {}

    // A round of five days ago, with a hole in one and then five strokes on every hole. Returns its path.
    std::string Play(int localId = -1, bool isPrivate = true) const
    {
        // The game takes localId and its round the number below, so the default gives -1 and -2. A
        // second round passes -3, which gives -3 and -4 and meets neither. The strokes add up to 1
        // + 17 * 5 = 86.
        JsonArray scores;
        for (int hole = 1; hole <= 18; ++hole)
            scores.push_back(JsonObject{
                {"RoundId", localId - 1}, {"HoleNumber", hole}, {"UserId", UserId}, {"Strokes", hole == 1 ? 1 : 5}});
        auto const game = Send("PATCH", fmt::format("3/game/{}", localId),
            fmt::format(
                R"({{"Id":{},"IsPrivate":{},"Rounds":[{{"Id":{},"CourseId":1001,"StartTime":"{}","IsCompleted":true}}],
                "Players":[{{"UserId":{}}}],"PlayedHoles":{}}})",
                localId, isPrivate, localId - 1, ToIso(UnixNow() - 5 * 86400), UserId, boost::json::serialize(scores)));
        // Without a game there is no Id to read, so the test ends here. The path takes the Id from
        // the answer, not the negative one that was sent.
        REQUIRE(game.Status < 300);
        return fmt::format("3/game/{}", Integer(game.Data, "Id"));
    }

    static std::string AchievementsOf(int64_t userId)
    {
        // The gateway's root is joined to the path without a slash, so it has to end in one.
        return fmt::format("{}achievements/v1/user_achievements/{}", SharedServer().GatewayRoot(), userId);
    }
    // The types whose first level has this member, without their prefix.
    std::string TypesWith(char const* member, int64_t userId) const
    {
        // Each type is followed by a space, which is why the expected lists end in one. They also
        // depend on the order in which the server names the achievements.
        std::string types;
        for (Json const& achievement : List(Json(Get(AchievementsOf(userId)).Data), "Achievements")) {
            // The sizeof counts the closing zero, so it is 17 where the prefix has 16 letters.
            // That one more takes the underscore away, and ACHIEVEMENT_TYPE_BREAK_90 becomes
            // BREAK_90.
            if (!Text(List(achievement, "Levels").at(0), member).empty())
                types += Text(achievement, "Type").substr(sizeof "ACHIEVEMENT_TYPE") + " ";
        }
        return types;
    }
};

}

TEST_CASE(
    "A round unlocks achievements for those who may see it, and only its golfer collects, and only what is unlocked")
{
    Golfer const golfer;
    Golfer const stranger;
    CHECK(golfer.TypesWith("UnlockedAt", golfer.UserId) == "");
    auto const game = golfer.Play();
    // With 86 strokes the round is below 110, 100 and 90 but not 80. The eagle is the hole in one,
    // as five strokes are never two under par.
    CHECK(golfer.TypesWith("UnlockedAt", golfer.UserId)
        == "TOTAL_ROUNDS_PLAYED BREAK_110 BREAK_100 BREAK_90 EAGLES HOLE_IN_ONE ");
    CHECK(stranger.TypesWith("UnlockedAt", golfer.UserId) == "");

    auto const collect = Golfer::AchievementsOf(golfer.UserId) + "/collect";
    // Names BREAK_90 twice, and BREAK_80, which 86 strokes don't unlock. The three names bring two
    // entries in the answer, and afterwards just BREAK_90 is collected.
    auto const body =
        R"({"achievementTypes":["ACHIEVEMENT_TYPE_BREAK_90","ACHIEVEMENT_TYPE_BREAK_80","ACHIEVEMENT_TYPE_BREAK_90"]})";
    CHECK(stranger.Send("POST", collect, body).Status == 403);
    CHECK(List(golfer.Send("POST", collect, body).Data, "CollectedAchievements").size() == 2);
    CHECK(golfer.TypesWith("CollectedAt", golfer.UserId) == "BREAK_90 ");

    // Without the round nothing stays unlocked, not even BREAK_90, which has been collected.
    golfer.Send("DELETE", game);
    CHECK(golfer.TypesWith("UnlockedAt", golfer.UserId) == "");
}

TEST_CASE("How rare an achievement is doesn't follow from the golfers' numbers, which leap")
{
    // SQLite keeps the last number given in sqlite_sequence, so the golfer made next gets one that
    // is a million higher. If that number were taken for the count of golfers, a share of them
    // would shrink to almost nothing.
    Database(SharedDataFolder() + "/lark.db")
        .Execute("UPDATE sqlite_sequence SET seq = seq + 1000000 WHERE name = 'Users'");
    Golfer const golfer;
    Json const all = golfer.Get(Golfer::AchievementsOf(golfer.UserId)).Data;
    CHECK(Real(List(List(all, "Achievements").at(0), "Levels").at(0), "Rarity") > 0);
}

TEST_CASE("What was collected for a score that has since been corrected can be earned again")
{
    Golfer const golfer;
    std::string const game = golfer.Play();
    golfer.Send("POST", Golfer::AchievementsOf(golfer.UserId) + "/collect",
        R"({"achievementTypes":["ACHIEVEMENT_TYPE_HOLE_IN_ONE","ACHIEVEMENT_TYPE_TOTAL_ROUNDS_PLAYED"]})");
    CHECK(golfer.TypesWith("CollectedAt", golfer.UserId) == "TOTAL_ROUNDS_PLAYED HOLE_IN_ONE ");

    // The round was sent as -2, so the number that the server has given it has to be read before
    // its score can be corrected.
    Json const round = List(golfer.Get(game).Data, "Rounds").at(0);
    // Four strokes instead of one on the first hole: the hole in one is gone, while the round
    // still counts as played.
    golfer.Send("PATCH", game + "/playedholes",
        fmt::format(
            R"([{{"RoundId":{},"HoleNumber":1,"UserId":{},"Strokes":4}}])", Integer(round, "Id"), golfer.UserId));
    // Brings a new hole in one. It is unlocked again but not yet collected, while
    // TOTAL_ROUNDS_PLAYED, which the correction never touched, stays collected.
    golfer.Play(/*localId=*/-3);
    CHECK(golfer.TypesWith("UnlockedAt", golfer.UserId).find("HOLE_IN_ONE") != std::string::npos);
    CHECK(golfer.TypesWith("CollectedAt", golfer.UserId) == "TOTAL_ROUNDS_PLAYED ");
}

TEST_CASE("A round moves the challenges in whose period it lies, and their leaderboards")
{
    Golfer const golfer;
    golfer.Play(/*localId=*/-1, /*isPrivate=*/false);
    auto const join = [&](int id) {
        return golfer.Send("PUT", fmt::format("2/user/me/challenge/{}/subscription", id)).Status;
    };
    auto const progress = [&](int id) {
        return Real(golfer.Get(fmt::format("2/user/me/challenge/{}", id)).Data, "ProgressPercentage");
    };
    // The round is five days old, so it counts towards the ten rounds but lies before the three
    // days of the birdies.
    constexpr int TenRounds = 1, BirdiesSinceThreeDays = 2, Ended = 6;
    CHECK(progress(TenRounds) == 10); // What the phone shows right after joining.
    CHECK(join(TenRounds) == 200);
    // Joining twice is no error, and progress stays at 10 below.
    CHECK(join(TenRounds) == 200);
    CHECK(join(BirdiesSinceThreeDays) == 200);
    CHECK(join(Ended) == 403);
    CHECK(progress(TenRounds) == 10);
    CHECK(progress(BirdiesSinceThreeDays) == 0);
    // Needs a localId of its own to become a second round: two of ten are 20 percent.
    golfer.Play(/*localId=*/-3, /*isPrivate=*/false);
    CHECK(progress(TenRounds) == 20);
    Json const german = golfer.Get("2/user/me/challenge/1?language=de").Data;
    CHECK(Text(german, "Name") == "Zehn Runden");
    CHECK(Real(german, "ProgressPercentage") == 20);

    Json const boards = golfer.Get("2/challenge/1/leaderboards").Data;
    JsonArray const& entries = List(boards.at(0), "Entries");
    auto const scoreOf = [](Json const& entry) { return Integer(entry, "Score"); };
    // Equal scores may stand next to each other, as the order just has to be one that never rises.
    CHECK(std::ranges::is_sorted(entries, std::greater(), scoreOf));
    auto const own =
        std::ranges::find(entries, golfer.UserId, [](Json const& it) { return Integer(Member(it, "User"), "UserId"); });
    REQUIRE(own != entries.end());
    // The leaderboard counts rounds, so the score is 2 where the progress is 20 percent.
    CHECK(scoreOf(*own) == 2);
    CHECK(List(boards.at(1), "Entries").empty());

    // A place is one of all who take part, without those who have left Lark.
    TestClient const leaver = NewGolfer();
    // Joins and then leaves, so that a count which still includes this golfer would differ from
    // the entries of challenge 1.
    REQUIRE(leaver.Send("PUT", "2/user/me/challenge/1/subscription").Status == 200);
    REQUIRE(leaver.Send("DELETE", "2/user/me").Status == 200);
    Json const challenges = golfer.Get("2/user/me/challenges").Data;
    for (Json const& challenge : challenges.as_array()) {
        Json const all = golfer.Get("2/challenge/" + Text(challenge, "Id") + "/leaderboards").Data;
        CHECK(Integer(challenge, "ParticipantCount") == std::ssize(List(all.at(0), "Entries")));
    }
}
