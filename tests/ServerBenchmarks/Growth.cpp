// The local server, without HTTP: calls about the known golfer against the cheapest call, and against themselves when
// strangers have played ten times as many rounds. At the end, one of them as a phone gets it.
#include <cstdio>

#include <fmt/format.h>

#include "Backend/Games/GameMaker.h"
#include "Backend/Games/RoundMaker.h"
#include "Backend/Server.h"
#include "Backend/Time.h"
#include "Core/MainLoop.h"
#include "Device/HttpClient.h"
#include "ServerBenchmarks/LocalServer.h"

namespace Lark::Benchmarks {

namespace {

using namespace Backend;

// Ten times as many rounds as there were.
void LetStrangersPlay(LocalServer& server, int64_t courseId)
{
    Database& db = server.Db;
    Transaction transaction(db);
    World world(db, LocalServer::WorldFolder, "Strangers");
    // Strangers are players to whom the known golfer has no relation, so what is added doesn't
    // belong to the golfer or to friends.
    auto const strangers = db.SelectInts("SELECT DISTINCT UserId FROM PlayedRounds WHERE UserId <> ?1 "
                                         "AND UserId NOT IN (SELECT TargetId FROM Relations WHERE UserId = ?1)",
        server.UserId);
    // The count is read once, before the first new game. With 200 rounds there, 1,800 games of one
    // player follow, which makes 2,000; the remainder deals them out to the strangers in turn.
    for (int64_t left = 9 * db.SelectInt("SELECT count(*) FROM PlayedRounds"); left > 0; --left) {
        int64_t const start = UnixNow() - world.Int(3, 540) * int64_t(86400);
        PlayHoles(world, MakeGame(db, {strangers[size_t(left) % strangers.size()]}, courseId, start, 2, 3), 18);
    }
    transaction.Commit();
}

// Every other save of the first kind is news for the golfer's friends.
bool MeasureSavedScore(LocalServer& server)
{
    Transaction transaction(server.Db);
    World world(server.Db, LocalServer::WorldFolder, "Score");
    Game const game = MakeGame(server.Db, {server.UserId}, /*courseId=*/1001, UnixNow() - 3600, 2, 3);
    int64_t const gameId = game.Id;
    PlayHoles(world, game, 9);
    transaction.Commit();
    int64_t const roundId = server.Db.SelectInt("SELECT RoundId FROM GameRounds WHERE GameId = ?", gameId);
    // Writes the strokes of the first hole. An answer other than 200 is only noted here, and makes
    // MeasureGrowth fail at its end.
    auto const save = [&](int strokes) {
        auto const body = fmt::format(
            R"([{{"RoundId":{},"HoleNumber":1,"UserId":{},"Strokes":{}}}])", roundId, server.UserId, strokes);
        auto const target = fmt::format("3/game/{}/playedholes", gameId);
        server.HasFailed |= server.Calls
                                .Handle({.Method = "PATCH",
                                    .Target = target,
                                    .ContentType = "application/json",
                                    .Token = server.Token,
                                    .Body = body})
                                .Status
            != 200;
    };
    // Going back to 5 makes the next save a change again. Both kinds consist of two saves, so that
    // they differ only in the 1 that replaces the 6.
    auto const [news, plain] = Compare(100, [&] { save(1), save(5); }, [&] { save(6), save(5); });
    // The first kind is one piece of news and one plain save, the second two plain ones. If a
    // plain save takes 1 ms and news 7 ms, the pairs take 8 and 2 ms, and 2 * 8 / 2 - 1 gives 7.
    double const ratio = 2 * news / plain - 1;
    std::printf("  A score that %d friends hear of costs %.1f x a plain one (goal: 10)\n",
        int(server.Db.SelectInt("SELECT count(*) FROM Relations WHERE IsFriend AND UserId = ?", server.UserId)), ratio);
    return ratio <= 10;
}

// The server packs the answer as the phone's client asks it to, after the call.
bool MeasurePacking(LocalServer& server)
{
    std::string const call = "2/user/me/rounds?limit=100";
    // The second server works on a copy in a file. SQLite refuses this statement inside a
    // transaction, and when the target already has content.
    server.Db.Execute("VACUUM INTO ?", server.Folder.Path + "/lark.db");
    Server const http({.DataFolder = server.Folder.Path, .ResourceFolder = LocalServer::WorldFolder, .PortBase = 0});
    auto const fetch = [&] {
        // The client answers through the main loop, which has to run until the request has ended.
        // The time therefore holds the request, the call itself and the unpacking.
        auto const result = MainLoop::RunUntilEnd(Device::HttpClient::Get().Send(
            {.Url = http.ApiRoot() + call, .Headers = {{"Authorization", "Bearer " + server.Token}}}));
        server.HasFailed |= !result.Response || result.Response->StatusCode != 200;
    };
    auto const [fetched, called] = Compare(50, fetch, [&] { server.Get(call); });
    std::printf("  A phone has a page of the history after %.1f x the time of its call (goal: 3)\n", fetched / called);
    return fetched <= 3 * called;
}

}

// Makes two worlds and crowds only one of them, then asks both the same calls. The ids are read
// from the first and used for both, so the two worlds must be made alike.
bool MeasureGrowth()
{
    LocalServer server, crowded;
    // The course that the golfer has finished most often, and one of the rounds there, so that the
    // calls about a course have much to read.
    Row const home = server.Db.SelectOne(
        "SELECT CourseId, RoundId FROM FinishedRounds WHERE UserId = ? GROUP BY CourseId ORDER BY count(*) DESC",
        server.UserId);
    int64_t const course = home.Int("CourseId");
    int64_t const round = home.Int("RoundId");
    LetStrangersPlay(crowded, course);

    std::printf("Server: the world is made in %.2f s (goal: 3)\n", server.SecondsToMake);
    bool isGood = server.SecondsToMake < 3;
    for (std::string const& call :
        std::vector<std::string>{"2/user/me/rounds?limit=100", "2/user/me/rounds?filter=maja",
            "2/user/me/ongoingrounds", "3/user/me/socialfeed?limit=50", "2/user/me/community/activity", "3/users?q=an",
            "3/user/me/rounds/playedwith", "2/user/me/gamestats", "2/user/me/extra", "2/user/me/stats",
            "3/user/me/stats?all=take:20", "2/user/me/stats/monthly", "3/user/me/milestones",
            fmt::format("2/user/me/course/{}/rounds", course), fmt::format("2/user/me/course/{}/stats", course),
            fmt::format("2/user/me/course/{}/eclectic", course), fmt::format("2/user/me/round/{}/stats", round),
            "gateway/achievements/v1/user_achievements/me", "2/user/me/challenges?status=all", "2/user/me/ads",
            "2/challenge/1/leaderboards", "2/challenge/3/leaderboards", // One counts rounds, the other holes.
            fmt::format("3/course/{}/reviews", course), fmt::format("3/course/{}/reviewaggregate", course),
            fmt::format("3/game/round:{}?playedHoles=True&roundResults=True", round)}) {
        auto const [time, cheapest] = Compare(100, [&] { server.Get(call); }, [&] { server.Get("2/sessioninfo"); });
        // The plain server is timed anew beside the crowded one, instead of taking the time from
        // the line above, so both sides of the ratio come from the same stretch of time.
        auto const [amongMany, amongFew] = Compare(100, [&] { crowded.Get(call); }, [&] { server.Get(call); });
        std::printf("  %-58s %5.1f x sessioninfo (goal: 100), %.2f x among strangers (goal: 2)\n", call.c_str(),
            time / cheapest, amongMany / amongFew);
        // The figures have been printed by now, and the loop goes on after a miss, so one run
        // shows each call that is too dear.
        isGood = isGood && time <= 100 * cheapest && amongMany <= 2 * amongFew;
    }
    // Unlike &&, this still runs the measurement when an earlier goal was missed.
    isGood &= MeasureSavedScore(server);
    isGood &= MeasurePacking(server);
    if (server.HasFailed || crowded.HasFailed)
        std::printf("  A call was refused\n");
    // A refusal can be quicker than a real answer and so meet the goals, which is why it fails the
    // run by itself.
    return isGood && !server.HasFailed && !crowded.HasFailed;
}

}
