/*
 * Deletes a round through the API and checks who is told of it. The callback given to the API
 * collects the user ids of the "happening" events in a set, which the checks at the end read. Each
 * subcase runs the whole test again, with a new folder and database.
 */
#include <set>

#include <doctest/doctest.h>

#include "Backend/Api.h"
#include "Backend/Secrets.h"
#include "Backend/Server.h"
#include "Backend/World.h"
#include "Core/Log.h"
#include "Core/TemporaryFolder.h"

using namespace Lark::Backend;

TEST_CASE("A friend who sees a golfer on the course learns that the round has been deleted")
{
    auto const formerSink = Lark::Log::SetSink([](Lark::LogLevel, std::string_view) {});
    Lark::Testing::TemporaryFolder const folder;
    Database db(folder.Path + "/server.db");
    std::set<int64_t> told;
    // The callback holds a reference to the set, so the set is declared first and outlives the API
    // object.
    Api calls(db, {.DataFolder = folder.Path, .ResourceFolder = FindWorldFolder()}, [&](GolferEvent const& event) {
        if (event.Name == "happening")
            told.insert(event.UserId);
    });
    PrepareWorld(db, FindWorldFolder());
    AddAllCalls(calls);
    auto const idOf = [&](char const* email) { return db.SelectInt("SELECT Id FROM Users WHERE Email = ?", email); };
    int64_t const oliver = idOf("oliver.tranmere@lark.example");
    // The session row holds the digest of the token, while the request below passes the token
    // "his" itself.
    db.Execute("INSERT INTO Sessions VALUES (?, ?, '')", Digest("his"), oliver);

    // The newest game that this user both created and plays in; ?1 stands twice but is bound once.
    std::string const game = db.SelectText("SELECT GameId FROM PlayedRounds JOIN Games ON Id = GameId "
                                           "WHERE UserId = ?1 AND CreatorId = ?1 ORDER BY LastScoreTime DESC LIMIT 1",
        oliver);
    std::string path = "3/game/";
    SUBCASE("for all") {}
    SUBCASE("by the only player") { path = "3/user/" + std::to_string(oliver) + "/game/"; }
    CHECK(calls.Handle({"DELETE", path + game, "", "his", ""}).Status == 200);
    CHECK(told.contains(oliver)); // On another phone.
    CHECK(told.contains(idOf("nora.lindqvist@lark.example")));
    // Shows that the event isn't simply sent to every user.
    CHECK(!told.contains(idOf("walter.pennick@lark.example")));
    Lark::Log::SetSink(formerSink);
}
