/*
 * Follows competitions from the list on a course to the page with the places. The first test
 * starts rounds through the web interface and watches the attempts run down. The second also opens
 * the server's database, to lift the limit of a competition that allows no attempts, and then lets
 * several golfers play it and reads their places from the page. In both, starting a round gives
 * the Id of a game, and scores are then entered in that game like in any other.
 */
#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Database.h"
#include "Backend/Server.h"
#include "Backend/TestServer.h"

using namespace Lark::Backend;

TEST_CASE("A competition round makes a game and uses up one attempt")
{
    // The known account is needed just to find a course that has competitions: the one at its home
    // club. The rounds are played by a new golfer, who has used no attempts.
    Server& server = SharedServer();
    TestClient const nora(server, server.KnownAccount(), server.KnownPassword());
    Json const user = nora.Get("2/users?ids=" + std::to_string(nora.UserId)).Data.at(0);
    Json const club = nora.Get("2/club/" + std::to_string(Integer(user, "HomeClubId"))).Data;
    int64_t const courseId = Integer(List(club, "Courses").at(0), "CourseId");
    TestClient const client = NewGolfer();
    std::string const list = fmt::format("2/user/me/course/{}/competitions", courseId);
    Json const competitions = client.Get(list).Data;
    REQUIRE(competitions.as_array().size() == 2);
    CHECK(Integer(competitions.at(0), "AttemptsRemaining") == 3);
    CHECK(Integer(competitions.at(1), "AttemptsRemaining") == 0);

    // Others have played it already.
    CHECK(client.Get(Text(competitions.at(0), "LeaderboardUrl")).Body.find("<li>") != std::string::npos);

    // Takes the course separately, so that a round can also be tried on one that isn't the
    // competition's.
    auto const start = [&](Json const& competition, int64_t course) {
        int64_t const id = Integer(competition, "Id");
        return client.Send("POST", fmt::format("2/user/me/competition/{}/rounds", id),
            fmt::format(R"({{"competitionId":{},"courseId":{},"startTime":"2026-05-04T09:30:00+02:00"}})", id, course));
    };
    TestAnswer const round = start(competitions.at(0), courseId);
    Json const game = client.Get("3/game/" + Text(round.Data, "GameId")).Data;
    CHECK(Integer(Member(game, "Competition"), "Id") == Integer(competitions.at(0), "Id"));
    // Sent as 09:30 at two hours ahead of UTC, which is 07:30 in UTC.
    CHECK(Text(List(game, "Rounds").at(0), "StartTime").starts_with("2026-05-04T07:30:00"));
    CHECK(Integer(client.Get(list).Data.at(0), "AttemptsRemaining") == 2);
    CHECK(start(competitions.at(1), courseId).Status == 403);
    // Picks a course that is surely another one: 1001, or 1002 if the competition is on 1001
    // itself.
    CHECK(start(competitions.at(0), 1001 + (courseId == 1001)).Status == 400);
}

TEST_CASE("A competition ranks golfers by the points that its format gives them, and equal ones share a place")
{
    Database db(SharedDataFolder() + "/lark.db");
    Row const competition = db.SelectOne("SELECT Id, CourseId FROM Competitions WHERE Attempts = 0");
    // No limit instead of none allowed, as Ann has to start two rounds here.
    db.Execute("UPDATE Competitions SET Attempts = NULL WHERE Id = ?", competition.Int("Id"));
    auto const play = [&](TestClient const& golfer, int strokes, int onLastHole, int holes = 18) {
        Json const round = golfer
                               .Send("POST", fmt::format("2/user/me/competition/{}/rounds", competition.Int("Id")),
                                   fmt::format(R"({{"courseId":{},"startTime":"2026-05-04T09:30:00+02:00"}})",
                                       competition.Int("CourseId")))
                               .Data;
        std::string const path = "3/game/" + Text(round, "GameId");
        Json game = golfer.Get(path).Data;
        int64_t const roundId = Integer(List(game, "Rounds").at(0), "Id");
        // The round is cut to the first nine before any score is sent, so nine scores complete it.
        if (holes == 9) {
            game.at("Rounds").at(0).at("GenericConfig").as_object()["HolesToPlay"] = "f9";
            CHECK(golfer.Send("PATCH", path, boost::json::serialize(game)).Status == 200);
        }
        JsonArray scores;
        // With nine holes the loop never gets to hole 18, and onLastHole isn't used.
        for (int hole = 1; hole <= holes; ++hole)
            scores.push_back(JsonObject{{"RoundId", roundId}, {"HoleNumber", hole}, {"UserId", golfer.UserId},
                {"Strokes", hole == 18 ? onLastHole : strokes}});
        CHECK(golfer.Send("PATCH", path + "/playedholes", boost::json::serialize(scores)).Status == 200);
    };
    TestClient const ann = NewGolfer(); // All have the same name and handicap.
    TestClient const bo = NewGolfer();
    TestClient const cleo = NewGolfer();
    constexpr int pickedUp = 0;
    play(ann, 6, 6);
    // Seventeen fours and a hole without a score still beat the sixes of Ann and Cleo.
    play(bo, 4, pickedUp);
    play(cleo, 6, 6);
    play(ann, 7, 7); // Her best round counts.
    play(NewGolfer(), 2, 2, 9); // Nine holes aren't the competition's round.
    TestClient const dora = NewGolfer();
    // Would lead with her threes, but a golfer who has left has no place.
    play(dora, 3, 3);
    CHECK(dora.Send("DELETE", "2/user/me").Status == 200);

    std::string page =
        ann.Get(fmt::format("{}competitions/{}", SharedServer().StaticRoot(), competition.Int("Id"))).Body;
    // Takes what stands between each list tag and the next space, such as "2." for a second place.
    // Bo is first, and Ann and Cleo share the second. An entry for the nine holes or for Dora
    // would make the text longer.
    std::string places;
    for (size_t i = 0; (i = page.find("<li>", i)) != page.npos; ++i)
        places += page.substr(i + 4, page.find(' ', i) - i - 4);
    CHECK(places == "1.2.2.");
}
