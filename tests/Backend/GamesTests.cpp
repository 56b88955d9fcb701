/*
 * Plays phones against a test server and checks what they get back, mostly where several of them
 * change one game from outdated copies. Tests take new golfers, send a PATCH to a negative number
 * to make a game and read the real numbers from the answer, since later paths and bodies need
 * them. For a conflict, two clients edit copies of the same earlier answer and send them in turn,
 * so the order of the sends decides which change is the later one. Some tests also write to the
 * server's database file, to age its rows or to change a course between two requests.
 */
#include <algorithm>
#include <map>
#include <vector>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Games/GameSaving.h"
#include "Backend/Games/Games.h"
#include "Backend/Server.h"
#include "Backend/TestServer.h"
#include "Backend/Time.h"

using namespace Lark::Backend;

namespace {

// As a phone makes it: with numbers of its own, for the golfer and a guest.
std::string NewGame(int64_t golferId)
{
    // Doubled braces come out as single ones in fmt; only {0} is filled in, twice, with the
    // golfer's number. The negative numbers must agree with each other: round -2 is named by the
    // group and the score, team -4 by both players, and guest -5 by the group and the score. The
    // first test follows these links.
    return fmt::format(
        R"({{"Id":-1,"Name":"Saturday","IsConfigured":true,"IsPrivate":true,"StartTime":"2999-06-01T06:00:00+00:00",
        "ConfigVersion":0,"Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"2999-06-01T06:00:00+00:00","IsCompleted":null}}],
        "Groups":[{{"Id":-3,"RoundId":-2,"Name":"Group 1","Status":null,"Players":[{{"UserId":{0},"Hcp":-18.5}},{{"UserId":-5,"Hcp":-20}}]}}],
        "Teams":[{{"Id":-4,"Name":"TEAM 1"}}],
        "Players":[{{"UserId":{0},"Team":{{"Id":-4}}}},{{"UserId":-5,"FirstName":"Gus","IsTemporary":true,"Hcp":-20,"Team":{{"Id":-4}}}}],
        "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":-5,"Strokes":5}}],"ContestResults":[]}})",
        golferId);
}

// Begins with the question mark, so it goes straight after a path, and further parameters follow
// with "&". A path that has a query of its own can't take it.
std::string const All = "?playedHoles=True&roundResults=True&contestResults=True&createIfNotExists=True";

// The number -1 in the path is the Id in the body. The whole answer is returned, not just its
// Data, because some tests look at the Status. Calling it twice for one client sends the same
// request again, which leads to the same game.
TestAnswer Create(TestClient const& client) { return client.Send("PATCH", "3/game/-1" + All, NewGame(client.UserId)); }

// Needs a game as the server has answered it, since the Id must be the real one. The result has no
// query, so callers add "/playedholes", "/results", All or a "?joinCode=". One test cuts the
// number out again behind the seven characters of "3/game/".
std::string GamePath(Json const& game) { return "3/game/" + std::to_string(Integer(game, "Id")); }

// Looks at the first entry of the list, whatever hole that is, and throws if the list is empty. It
// suits games from NewGame, whose one score is on hole 1.
int64_t StrokesOnFirst(Json const& game) { return Integer(List(game, "PlayedHoles").at(0), "Strokes"); }

}

TEST_CASE("A game made on the phone gets real numbers wherever it mentions its own")
{
    TestClient const client = NewGolfer();
    // Kept as a value of its own, because the references taken below point into it and the answer
    // of Create is gone at the end of this statement.
    Json const game = Create(client).Data;
    int64_t const roundId = Integer(List(game, "Rounds").at(0), "Id");
    int64_t const guestId = Integer(List(game, "Players").at(1), "UserId");
    int64_t const teamId = Integer(List(game, "Teams").at(0), "Id");
    CHECK(roundId > 0);
    CHECK(guestId > 0);
    CHECK(teamId > 100000000);
    // The group was sent with RoundId -2 and player -5. It isn't enough that these became
    // positive: they have to be the very numbers that the round and the guest got.
    Json const& group = List(game, "Groups").at(0);
    CHECK(Integer(group, "RoundId") == roundId);
    CHECK(Integer(List(group, "Players").at(1), "UserId") == guestId);
    CHECK(Integer(Member(List(game, "Players").at(1), "Team"), "Id") == teamId);
    Json const& score = List(game, "PlayedHoles").at(0);
    CHECK(Integer(score, "RoundId") == roundId);
    CHECK(Integer(score, "UserId") == guestId);
    // The phone sent just CourseId 1001 and no list of courses, so the holes have come from the
    // server.
    CHECK(List(List(game, "Courses").at(0), "Holes").size() >= 9);
    CHECK(!Text(game, "GameCode").empty());
    // The phone sent 0. Other tests build on this 1: they send ConfigVersion 1 to say that they
    // know the game as it was first answered.
    CHECK(Integer(game, "ConfigVersion") == 1);

    // The answer may have got lost.
    CHECK(Integer(Create(client).Data, "Id") == Integer(game, "Id"));
    // A phone may begin at the same number again, but not with the same entry.
    TestClient const other = NewGolfer();
    // The entries are pairs of a number for a start of the phone and a count of what it has
    // entered since then. The body stays the same with each call, so that nothing but these pairs
    // can tell a repeated request from a new game.
    auto const createIn = [&](char const* entries) {
        return other.Send("PATCH", "3/game/-1" + All + "&entries=" + entries, NewGame(other.UserId)).Data;
    };
    Json const first = createIn("71,1");
    // The list still begins with 71,1, so this phone has made the first game already and gets it
    // back, although it has gone on to 72,4 since.
    CHECK(Integer(createIn("71,1,72,4"), "Id") == Integer(first, "Id"));
    // Without 71,1 in the list, the same golfer and the same -1 mean a new game. Its guest -5
    // becomes a new person too, as the check after the next one shows.
    Json const second = createIn("73,1");
    CHECK(Integer(second, "Id") != Integer(first, "Id"));
    CHECK(Integer(List(second, "Players").at(1), "UserId") != Integer(List(first, "Players").at(1), "UserId"));
    // Other games have been made from a round -2 meanwhile. The real number must still lead to the
    // first one.
    CHECK(Integer(client.Get("3/game/round:" + std::to_string(roundId)).Data, "Id") == Integer(game, "Id"));
}

TEST_CASE("A phone removes what it has made before it knows whether that has arrived")
{
    TestClient const client = NewGolfer();
    // There is no game -1 yet, but the removal is accepted and has to be remembered. Otherwise the
    // creation that arrives late would bring back what the golfer has thrown away.
    CHECK(client.Send("DELETE", "3/game/-1").Status == 200);
    CHECK(Create(client).Status == 404); // It was on its way.

    // Another golfer is needed, because -1 of the first one now counts as removed.
    TestClient const other = NewGolfer();
    std::string const path = GamePath(Create(other).Data);
    // Here the game exists under its real number, but the phone may not have learned it. The
    // removal by the phone's own number has to reach it all the same.
    CHECK(other.Send("DELETE", "3/game/-1").Status == 200);
    CHECK(other.Get(path).Status == 404);
}

TEST_CASE("Who may see and change a private game")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const game = Create(ann).Data;
    std::string const path = GamePath(game);
    std::string const joinCode = Text(game, "GameCode");

    // Refused with 403, as the game exists, while a code that belongs to no game gives 404 further
    // down. Reading, changing and removing are each tried, since each could let a stranger in.
    CHECK(bo.Get(path).Status == 403);
    CHECK(bo.Send("PATCH", path, R"({"Name":"Mine"})").Status == 403);
    CHECK(bo.Send("DELETE", path).Status == 403);
    CHECK(bo.Get("3/game/code:AAAAAA").Code == "404/1");

    // The view code opens the game for reading only. The answer must leave out the GameCode,
    // because whoever has that can send it as joinCode and change the game.
    Json const viewed = bo.Get("3/game/code:" + Text(game, "ViewCode")).Data;
    CHECK(Flag(viewed, "IsViewOnly"));
    CHECK(Text(viewed, "GameCode").empty());

    std::string const roundId = std::to_string(Integer(List(game, "Rounds").at(0), "Id"));
    // Bo puts the real number of Ann's round into a new game of his own. If that were accepted,
    // the round could end up in his game; the next check makes sure that it still leads to Ann's.
    CHECK(bo.Send("PATCH", "3/game/-1", R"({"Rounds":[{"Id":)" + roundId + "}]}").Code == "400/1011");
    CHECK(Integer(ann.Get("3/game/round:" + roundId).Data, "Id") == Integer(game, "Id"));

    // A golfer may type the code in small letters. The copy in the path is lowered, while the
    // joinCode parameter keeps the letters as they were given out.
    std::string lower = joinCode;
    for (char& letter : lower)
        letter = char(std::tolower(letter));
    CHECK(!Flag(bo.Get("3/game/code:" + lower + "?joinCode=" + joinCode).Data, "IsReadOnly"));
    // The same path gave 403 without the code.
    CHECK(bo.Send("PATCH", path + "?joinCode=" + joinCode, R"({"Name":"Ours"})").Status == 200);
    CHECK(Text(ann.Get(path).Data, "Name") == "Ours");
    CHECK(ann.Send("DELETE", path).Status == 200);
    CHECK(ann.Get(path).Status == 404);
}

TEST_CASE("Two phones that change one game keep each other's work")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const game = Create(ann).Data;
    std::string const path = GamePath(game);
    std::string const code = "joinCode=" + Text(game, "GameCode");

    // Bo still knows the first version when he changes the description.
    CHECK(ann.Send("PATCH", path + All, R"({"ConfigVersion":1,"Name":"Sunday"})").Status == 200);
    // Bo sends "Saturday" not because he chose it, but because version 1 says so. The server has
    // to compare his game with version 1: the name is the same there, so Ann's "Sunday" stays,
    // while the description differs and is taken over. Ann's change made version 2 and this one
    // makes version 3.
    Json const both =
        bo.Send("PATCH", path + All + "&" + code, R"({"ConfigVersion":1,"Name":"Saturday","Description":"Two balls"})")
            .Data;
    CHECK(Text(both, "Name") == "Sunday");
    CHECK(Text(both, "Description") == "Two balls");

    Json const score = List(game, "PlayedHoles").at(0);
    // Copies the whole score from the first answer and changes the strokes alone. It returns a
    // list with one entry as text, which serves as a body for "/playedholes" and as a part of a
    // whole game.
    auto const scores = [&](int strokes) {
        JsonObject changed = score.as_object();
        changed["Strokes"] = strokes;
        return boost::json::serialize(JsonArray{changed});
    };
    // Ann names version 1 while the game is at 3. The 205 tells her phone that its settings are
    // outdated, but the score is stored nonetheless, as a score mustn't wait for the settings.
    // With version 3 the same kind of request gives 200.
    TestAnswer const stale = ann.Send("PATCH", path + "/playedholes?configVersion=1", scores(6));
    CHECK(stale.Status == 205);
    CHECK(StrokesOnFirst(stale.Data) == 6);
    CHECK(ann.Send("PATCH", path + "/playedholes?configVersion=3", scores(7)).Status == 200);

    // Bo's phone sends all it knows, the first score among it. Ann's correction stays.
    std::string const whole = R"({"ConfigVersion":3,"PlayedHoles":)" + scores(5) + "}";
    // A 5 was the score in the version that Bo knows, so in a whole game it means "unchanged" and
    // the 7 stays.
    CHECK(StrokesOnFirst(bo.Send("PATCH", path + All + "&" + code, whole).Data) == 7);
    // Sent to "/playedholes", a score is something entered, so the 4 replaces the 7. The strokes
    // went from 5 to 6, to 7, and now to 4.
    CHECK(StrokesOnFirst(bo.Send("PATCH", path + "/playedholes?configVersion=3&" + code, scores(4)).Data) == 4);

    // Neither the round nor the golfer was taken from this game, so the score is refused instead
    // of being stored for someone else's.
    CHECK(ann.Send("PATCH", path + "/playedholes", R"([{"RoundId":1,"HoleNumber":1,"UserId":1001,"Strokes":4}])").Status
        == 400);
}

TEST_CASE(
    "Two phones that were set up from one backup keep each other's edits, and what waited there replaces nothing newer")
{
    TestClient const ann = NewGolfer();
    Json const game = Create(ann).Data;
    // Golfer, path and ConfigVersion are the same each time, so that the entries alone tell the
    // two phones apart. The change is a list of members without braces, because it is put behind
    // the version inside one object.
    auto const edit = [&](char const* entries, char const* change) {
        std::string const path = GamePath(game) + All + "&entries=" + entries;
        return ann.Send("PATCH", path, std::string(R"({"ConfigVersion":1,)") + change + "}").Data;
    };
    // The backup was made after the phone's second entry, when a name was still unsent.
    CHECK(Text(edit("71,2", R"("Name":"Sunday")"), "Name") == "Sunday");
    // This phone goes on from the backup at 71,2 with a start of its own, 72. What it enters is
    // newer than the backup and replaces "Sunday".
    CHECK(Text(edit("71,2,72,1", R"("Name":"Monday")"), "Name") == "Monday");
    // The entry 71,2 arrives once more. It is contained in what the phone with 71,2,72,1 has
    // already built on, so the older name must not come back.
    CHECK(Text(edit("71,2", R"("Name":"Sunday")"), "Name") == "Monday");
    // The other phone from the same backup knows nothing of 72,1. Its "Sunday" was waiting in the
    // backup and loses against "Monday", whereas the description is new and is kept.
    Json const both = edit("71,2,73,1", R"("Name":"Sunday","Description":"Two balls")");
    CHECK(Text(both, "Name") == "Monday");
    CHECK(Text(both, "Description") == "Two balls");
}

TEST_CASE("Former versions of a game go when no phone works on them any more, nor may go on from a backup with them")
{
    TestClient const organiser = NewGolfer();
    // The same golfer on a second device. The two are told apart, as each keeps hold of the
    // versions that it has named itself.
    TestClient const partner = AnotherPhoneOf(organiser);
    std::string const path = GamePath(Create(organiser).Data);
    Database db(SharedDataFolder() + "/lark.db");
    // The path has no query here, so everything behind "3/game/" is the number of the game.
    auto const countVersions = [&] {
        return db.SelectInt("SELECT count(*) FROM GameVersions WHERE GameId = ?", *ToNumber(path.substr(7)));
    };
    // Before each request, all held versions are moved back by 100 days (100 * 86400 seconds), as
    // if the phones had been silent that long. So a version isn't kept merely because it was used
    // a moment ago.
    auto const rename = [&](TestClient const& phone, char const* name, Json const& version) {
        db.Execute("UPDATE HeldVersions SET Time = Time - 100 * 86400");
        JsonObject const change{{"Name", name}, {"ConfigVersion", version}};
        return phone.Send("PATCH", path, boost::json::serialize(change)).Data;
    };
    // This one request makes the partner's phone hold the first version. It then stays silent
    // through the five renamings.
    Json const old = partner.Get(path).Data;
    Json game = old;
    // Each renaming names the version from the last answer, as a phone does that is up to date.
    // Starting at version 1, the five lead to version 6; then 1, 5 and 6 are left, and 2 to 4 are
    // gone.
    for (char const* name : {"A", "B", "C", "D", "E"})
        game = rename(organiser, name, game.at("ConfigVersion"));
    CHECK(countVersions() == 3); // That of the partner's phone, the one before the last answer, and the present one.

    // Sent on the basis of the first version, which is five changes old. The server can see that
    // the name wasn't touched only because it still has that version to compare with.
    JsonObject const change{{"Description", "Late"}, {"ConfigVersion", old.at("ConfigVersion")}};
    game = partner.Send("PATCH", path, boost::json::serialize(change)).Data;
    CHECK(Text(game, "Name") == "E");
    // The partner now names the version from its own late change, which lets go of the first one.
    // The organiser's phone still holds the last version it named and the answer to that, so two
    // and two make four.
    rename(partner, "F", game.at("ConfigVersion"));
    CHECK(countVersions() == 4); // Of each phone the one that it has named last, and the answer to that.

    // The holds are old now, but the round starts in 2999. The clean-up must leave all four
    // versions, for a phone may still come back with changes before the round.
    db.Execute("UPDATE HeldVersions SET Time = Time - 100 * 86400");
    LeaveVersionsOfOldGames(db);
    CHECK(countVersions() == 4);
    db.Execute(
        "UPDATE GameRounds SET OpenUntil = unixepoch() - 100 * 86400 WHERE GameId = ?", *ToNumber(path.substr(7)));
    // With the round closed for 100 days as well, nobody is expected to go on from a former
    // version. One is left, as the game itself must remain.
    LeaveVersionsOfOldGames(db);
    CHECK(countVersions() == 1);
}

TEST_CASE("A round keeps the holes and tees on which it was played, whatever the club changes later")
{
    constexpr int courseId = 1290; // No other test plays there.
    TestClient const ann = NewGolfer();
    // The card as it was before the change. Its first tee is the one played from, and its text is
    // the basis for the new card further down.
    Json const old = Member(ann.Get(fmt::format("2/course/{}?scorecard=True", courseId)).Data, "Scorecard");
    // Makes a game with one round at the given start, from a phone of its own each time, since -1
    // sent again by the same phone would mean the same game. The tee {3} is given as the default
    // for men and women and for the golfer, so it has to be known to the card that applies, or be
    // replaced.
    auto const play = [&](int64_t start) {
        return AnotherPhoneOf(ann)
            .Send("PATCH", "3/game/-1" + All,
                fmt::format(R"({{"Players":[{{"UserId":{0}}}],
            "Rounds":[{{"Id":-2,"CourseId":{1},"StartTime":"{2}","DefaultTeeboxId":{{"Men":{3},"Women":{3}}}}}],
            "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{0},"TeeboxId":{3}}}]}}],
            "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":{0},"Strokes":5}}]}})",
                    ann.UserId, courseId, ToIso(start), Integer(List(old, "Teeboxes").at(0), "Id")))
            .Data;
    };
    // The tee of the only player in the only group.
    auto const readTee = [](Json const& game) {
        return Integer(List(List(game, "Groups").at(0), "Players").at(0), "TeeboxId");
    };
    Json const played = play(UnixNow() - 3600);
    // Ann is new, so the first entry is her only round, as long as it is read before the next game
    // is made.
    auto const listed = [&] { return ann.Get("2/user/me/rounds").Data.at(0); };
    Json const before = listed();

    // Par 6 on each hole makes a mix-up visible: the 5 strokes on hole 1 would suddenly count as
    // one under par. All tees get new numbers, 5,000,000 higher, so that no old number fits the
    // new card by accident.
    Json changed = old;
    for (Json& hole : changed.at("Holes").as_array())
        hole.as_object()["Par"] = 6;
    for (Json& tee : changed.at("Teeboxes").as_array())
        tee.as_object()["Id"] = Integer(tee, "Id") + 5'000'000;
    // The new defaults are the second and the third tee, not the first, which was played from. So
    // a check can tell whether an unknown tee was replaced by the default or by the one at the
    // same place in the list.
    changed.at("DefaultTeeboxId") = JsonObject{
        {"Men", List(changed, "Teeboxes").at(1).at("Id")}, {"Women", List(changed, "Teeboxes").at(2).at("Id")}};
    // Written straight into the database between two requests. The Database object is a temporary
    // and is gone at the end of the statement, before the next request.
    Database(SharedDataFolder() + "/lark.db")
        .Execute("UPDATE Courses SET Scorecard = ? WHERE Id = ?", boost::json::serialize(changed), courseId);

    // Its figures are worked out again with every change.
    Json const renamed = ann.Send("PATCH", GamePath(played), R"({"Name":"Renamed","ConfigVersion":1})").Data;
    // Renaming works on the round again, but must not read the card anew: course, tee and the
    // result to par all stay as on the day of play.
    CHECK(Member(renamed, "Courses") == Member(played, "Courses"));
    CHECK(readTee(renamed) == readTee(played));
    CHECK(Member(listed(), "ToPar") == Member(before, "ToPar"));

    // A phone may still know the old tees, also for a round that is entered for a day before the change.
    Json const next = play(UnixNow() + 3600);
    // This round starts in an hour, so the new card applies. The old tee that the phone sent isn't
    // on it and is replaced by the second tee, the new default for men.
    CHECK(List(List(next, "Courses").at(0), "Holes") == List(changed, "Holes"));
    CHECK(readTee(next) == Integer(List(changed, "Teeboxes").at(1), "Id"));
    // Entered after the change, but played a week before it. The tee must still be the old one,
    // not the default of the new card.
    CHECK(readTee(play(UnixNow() - 7 * 86400)) == readTee(played));
}

TEST_CASE("What two phones choose for a round at once fits together")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const game = Create(ann).Data;
    std::string const path = GamePath(game) + All + "&joinCode=" + Text(game, "GameCode");
    int64_t const guestId = Integer(List(game, "Players").at(1), "UserId");
    // Each call starts from the first answer again, so the second client can't know what the first
    // has changed. The edit gets the round for short access and the whole game for teams and
    // groups.
    auto const change = [&](TestClient const& client, auto const& edit) {
        Json changed = game;
        edit(changed.at("Rounds").at(0).as_object(), changed);
        return client.Send("PATCH", path, boost::json::serialize(changed)).Data;
    };

    // Ann chooses another course and pairs, with two teams. Bo has not heard of it.
    change(ann, [&](JsonObject& round, Json& all) {
        // The format numbers stand twice, in PrimaryGame and in the Id of PrimaryConfig, and have
        // to agree. The default tees belong to the new course 1002.
        round["CourseId"] = 1002;
        round["DefaultTeeboxId"] = JsonObject{{"Men", 10021}, {"Women", 10023}};
        round["PrimaryGame"] = 24;
        round["PrimaryConfig"] = JsonObject{{"Id", 24}, {"HandicapPercentage", 90}};
        all.at("Teams").as_array().push_back(JsonObject{{"Id", -9}, {"Name", "TEAM 2"}});
        // The new team has no real number yet, so the player refers to it by the -9 under which it
        // is sent in the same request.
        all.at("Players").at(1).at("Team").at("Id") = -9;
    });
    // Bo's copy still has the old course and one team. He chooses another format and gives the
    // guest a tee of the old course.
    Json const joined = change(bo, [&](JsonObject& round, Json& all) {
        round["PrimaryGame"] = 13;
        round["PrimaryConfig"] = JsonObject{{"Id", 13}, {"SkinsWagerValue", 2}};
        all.at("Groups").at(0).at("Players").at(1).as_object()["TeeboxId"] = 10010;
    });

    Json const& round = List(joined, "Rounds").at(0);
    // Bo didn't touch the course, so Ann's stays. Both changed the format, so the later one, 13,
    // stands.
    CHECK(Integer(round, "CourseId") == 1002);
    CHECK(Integer(round, "PrimaryGame") == 13);
    // Compared as a whole: the settings go with their format. Merged member by member, Ann's
    // HandicapPercentage of 90 would turn up among those of Bo's format.
    CHECK(Member(round, "PrimaryConfig") == Json(JsonObject{{"Id", 13}, {"SkinsWagerValue", 2}}));
    Json const& guest = Find(List(joined, "Players"), "UserId", guestId);
    // The second team came with Ann's format. As that has given way to Bo's, the guest is back in
    // the team from the first answer.
    CHECK(Member(guest, "Team") == Member(List(game, "Players").at(1), "Team"));
    Json const& place = List(List(joined, "Groups").at(0), "Players").at(1);
    // Bo's tee 10010 was meant for the old course. The round is on 1002 now, so the guest gets
    // 10021, the default for men that Ann chose along with it.
    CHECK(Integer(place, "TeeboxId") == 10021);
}

TEST_CASE("A partner who enters the same strokes leaves the statistics that the golfer has entered")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const game = Create(ann).Data;
    // Whoever sends it, the score is Ann's, so the tests can set the golfer against a partner.
    // Putts of -1 mean that none were entered. The since tells how far the phone knows the
    // results: the default 0 stands for a phone that has seen nothing.
    auto const puttsAfter = [&](TestClient const& who, int strokes, int putts, int64_t since = 0, int hole = 2) {
        auto const score = fmt::format(R"([{{"RoundId":{},"HoleNumber":{},"UserId":{},"Strokes":{},"Putts":{}}}])",
            Integer(List(game, "Rounds").at(0), "Id"), hole, ann.UserId, strokes, putts);
        auto const path =
            fmt::format("{}/playedholes?since={}&joinCode={}", GamePath(game), since, Text(game, "GameCode"));
        return Integer(Find(List(who.Send("PATCH", path, score).Data, "PlayedHoles"), "HoleNumber", hole), "Putts");
    };
    CHECK(puttsAfter(ann, 5, 3) == 3);
    // The partner's phone has the same strokes but no putts. That is a lack of knowledge, not a
    // wish to delete, so Ann's 3 stays.
    CHECK(puttsAfter(bo, 5, -1) == 3);
    CHECK(puttsAfter(bo, 5, 2) == 3); // He hasn't heard of hers.
    auto const latest = Integer(ann.Get(GamePath(game) + "/results").Data, "Change");
    // The same request as before, but with the latest Change. Now he has seen her 3, so his 2 is a
    // correction.
    CHECK(puttsAfter(bo, 5, 2, latest) == 2);
    // Other strokes make the old putts meaningless: what was counted for a 5 can't be kept for a
    // 6.
    CHECK(puttsAfter(bo, 6, -1) == -1); // A correction.
    CHECK(puttsAfter(bo, 6, 2) == 2);
    CHECK(puttsAfter(bo, 6, -1) == -1); // His own.
    CHECK(puttsAfter(ann, 6, 3) == 3);
    // The golfer herself may take her putts away with -1, where a partner's -1 left them above.
    CHECK(puttsAfter(ann, 6, -1) == -1);

    // Prepares the end of the round: hole 2 has a 6 with Ann's 3 putts, hole 3 a 5 of Bo's without
    // any.
    CHECK(puttsAfter(ann, 6, 3) == 3);
    CHECK(puttsAfter(bo, 5, -1, 0, 3) == -1);
    Json ended = ann.Get(GamePath(game)).Data;
    EditList(ended.as_object(), "Rounds").at(0).as_object()["IsCompleted"] = true;
    CHECK(ann.Send("PATCH", GamePath(game), boost::json::serialize(ended)).Status == 200);
    CHECK(puttsAfter(bo, 6, -1) == 3); // From a phone that was out of reach: no correction of a closed round.
    CHECK(puttsAfter(bo, 5, 2, 0, 3) == 2); // He was entering them when it was closed.
}

TEST_CASE("A phone that doesn't know of a correction yet can't take it back by sending the old strokes again")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const game = Create(ann).Data;
    int64_t known = 0; // To Ann's phone.
    // Sends a score of Ann's on hole 2 and returns what the server answers for it. The last entry
    // of the list is taken, because the answer may also contain the score on hole 1 with which the
    // game was made.
    auto const strokesAfter = [&](TestClient const& who, int strokes, int putts, int64_t since) {
        auto const score = fmt::format(R"([{{"RoundId":{},"HoleNumber":2,"UserId":{},"Strokes":{},"Putts":{}}}])",
            Integer(List(game, "Rounds").at(0), "Id"), ann.UserId, strokes, putts);
        auto const path =
            fmt::format("{}/playedholes?since={}&joinCode={}", GamePath(game), since, Text(game, "GameCode"));
        return Integer(List(who.Send("PATCH", path, score).Data, "PlayedHoles").back(), "Strokes");
    };
    auto const latest = [&] { return Integer(ann.Get(GamePath(game) + "/results").Data, "Change"); };
    CHECK(strokesAfter(ann, 5, -1, known) == 5);
    // Ann's phone knows the results up to her own 5, and nothing of what follows until this is set
    // again.
    known = latest();
    CHECK(strokesAfter(bo, 6, -1, known) == 6);
    CHECK(strokesAfter(bo, 6, 1, latest()) == 6);
    // The 5 is what Ann's phone had sent before; only the putts are new. As her since is older
    // than Bo's 6, the old strokes don't undo his correction.
    CHECK(strokesAfter(ann, 5, 2, known) == 6);
    // A 4 was never sent before, so it can't be an old value. She must have entered it, and it
    // replaces the 6 although she hasn't seen that.
    CHECK(strokesAfter(ann, 4, 2, known) == 4); // Entered anew: of two, the later one stands.
    CHECK(strokesAfter(bo, 6, 1, latest()) == 6);
    CHECK(strokesAfter(ann, 4, 2, latest()) == 4); // She has seen his correction.
}

TEST_CASE("Any entered score stands where another phone has left the hole unplayed, also after the end of the round")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const game = Create(ann).Data;
    // Strokes of 0 need the text in Unplayed to be understood: with a reason such as "decided"
    // nobody played on, without one it is a result like others. Strokes of -1 mean that there is
    // no score.
    auto const strokesAfter = [&](TestClient const& who, int strokes, char const* unplayed = "") {
        auto const score = fmt::format(R"([{{"RoundId":{},"HoleNumber":2,"UserId":{},"Strokes":{},"Unplayed":"{}"}}])",
            Integer(List(game, "Rounds").at(0), "Id"), ann.UserId, strokes, unplayed);
        auto const path = GamePath(game) + "/playedholes?joinCode=" + Text(game, "GameCode");
        return Integer(List(who.Send("PATCH", path, score).Data, "PlayedHoles").back(), "Strokes");
    };
    CHECK(strokesAfter(ann, 5) == 5);
    // Nothing was entered here; Bo's phone has merely filled the hole. So the 5 stays, and it also
    // stays when the phone takes its own filling back with -1.
    CHECK(strokesAfter(bo, 0, "decided") == 5);
    CHECK(strokesAfter(bo, -1, "decided") == 5); // The match is open again there.
    // The same 0 as before, but without a reason. It was entered, so it replaces the 5.
    CHECK(strokesAfter(bo, 0) == 0); // A ball that was picked up.
    CHECK(strokesAfter(ann, -1) == -1);
    // Ann has removed the score before, so there is nothing in the way and the hole can be marked
    // as unplayed. The check after the end of the round needs this state.
    CHECK(strokesAfter(bo, 0, "shared") == 0);

    Json ended = ann.Get(GamePath(game)).Data;
    EditList(ended.as_object(), "Rounds").at(0).as_object()["IsCompleted"] = true;
    // REQUIRE, because the last check says nothing about the end of the round unless it really has
    // ended.
    REQUIRE(ann.Send("PATCH", GamePath(game), boost::json::serialize(ended)).Status == 200);
    CHECK(strokesAfter(bo, 4) == 4);
}

TEST_CASE("Two phones that change the pairs at once don't make a pair of three")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const path = GamePath(Create(ann).Data) + All;
    // Four guests in two teams, by the order in which they are sent: 0 and 1 together, 2 and 3
    // together.
    Json game = ann.Send("PATCH", path, R"({"ConfigVersion":1,"Teams":[{"Id":-4},{"Id":-9}],"Players":[
        {"UserId":-11,"Team":{"Id":-4}},{"UserId":-12,"Team":{"Id":-4}},
        {"UserId":-13,"Team":{"Id":-9}},{"UserId":-14,"Team":{"Id":-9}}]})")
                    .Data;
    // Exchanges the teams of two players in the game that both phones know. So the second swap is
    // made without knowledge of the first.
    auto const swap = [&](TestClient const& client, size_t one, size_t other) {
        Json changed = game;
        std::swap(changed.at("Players").at(one).at("Team"), changed.at("Players").at(other).at("Team"));
        return client.Send("PATCH", path + "&joinCode=" + Text(game, "GameCode"), boost::json::serialize(changed)).Data;
    };
    swap(ann, 1, 2);
    // Ann's swap gives the pairs 0+2 and 1+3, Bo's gives 0+3 and 1+2. Merged player by player, 2
    // and 3 would both move to the team of 0, and 1 would be left alone. So the later arrangement
    // has to stand as a whole.
    Json const joined = swap(bo, 1, 3);
    // Looks the player up by number in the joined game, so that the order of its list doesn't
    // matter.
    auto const team = [&](size_t player) {
        int64_t const id = Integer(List(game, "Players").at(player), "UserId");
        return Integer(Member(Find(List(joined, "Players"), "UserId", id), "Team"), "Id");
    };
    CHECK(team(0) == team(3));
    CHECK(team(1) == team(2));
    CHECK(team(0) != team(1));
}

TEST_CASE("Groups that two phones add at once get numbers and tee times of their own")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const game = Create(ann).Data;
    // Both phones add the same thing to the same game: an empty "Group 2" at 06:10 with the number
    // -9. The number is a phone's own, so two equal ones are still two groups. The first group
    // gets a start as well, as NewGame gives it none.
    auto const addGroup = [&](TestClient const& client) {
        Json changed = game;
        changed.at("Groups").at(0).as_object()["StartTime"] = "2999-06-01T06:00:00+00:00";
        changed.at("Groups").as_array().push_back(
            JsonObject{{"Id", -9}, {"Name", "Group 2"}, {"StartTime", "2999-06-01T06:10:00+00:00"},
                {"RoundId", Integer(List(game, "Rounds").at(0), "Id")}, {"Players", JsonArray()}});
        std::string const path = GamePath(game) + All + "&joinCode=" + Text(game, "GameCode");
        return client.Send("PATCH", path, boost::json::serialize(changed)).Data;
    };
    int64_t const first = Integer(List(addGroup(ann), "Groups").at(1), "Id");
    Json const joined = addGroup(bo);
    JsonArray const& groups = List(joined, "Groups");
    // REQUIRE, since the accesses below would throw if there were fewer groups.
    REQUIRE(groups.size() == 3);
    CHECK(Integer(groups.at(1), "Id") == first);
    // Expects "Group 1" at 06:00, "Group 2" at 06:10 and "Group 3" at 06:20; the number fills the
    // tens of the minutes. Bo's group was sent as the second and has to move on by one name and by
    // ten minutes.
    for (size_t number = 0; number < 3; ++number) {
        CHECK(Text(groups.at(number), "Name") == fmt::format("Group {}", number + 1));
        CHECK(Text(groups.at(number), "StartTime").starts_with(fmt::format("2999-06-01T06:{}0", number)));
    }
}

TEST_CASE("A group that one phone ends while another puts a new one in its place keeps its tee time and number")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const game = ann.Send("PATCH", "3/game/-1" + All, R"({"Id":-1,"Rounds":[{"Id":-2}],
        "Players":[{"UserId":-5},{"UserId":-6}],"Groups":[
            {"Id":-3,"RoundId":-2,"Name":"Group 1","StartTime":"2999-06-01T06:00:00+00:00","Players":[{"UserId":-5}]},
            {"Id":-4,"RoundId":-2,"Name":"Group 2","StartTime":"2999-06-01T06:10:00+00:00","Players":[{"UserId":-6}]}]})")
                          .Data;
    // Ann closes the second group. Her answer isn't needed, only what she leaves on the server.
    Json ended = game;
    ended.at("Groups").at(1).as_object()["Status"] = "closed";
    ann.Send("PATCH", GamePath(game), boost::json::serialize(ended));

    Json replaced = game;
    // The copy is taken before the second group is marked as deleted, or the new group would be
    // deleted from the start. It keeps the name and the tee time of the one that it replaces.
    Json added = game.at("Groups").at(1);
    added.at("Id") = -9;
    added.at("Players") = JsonArray();
    replaced.at("Groups").at(1).as_object()["IsDeleted"] = true;
    replaced.at("Groups").as_array().push_back(std::move(added));
    std::string const path = GamePath(game) + "?joinCode=" + Text(game, "GameCode");
    Json const joined = bo.Send("PATCH", path, boost::json::serialize(replaced)).Data;
    JsonArray const& groups = List(joined, "Groups");
    REQUIRE(groups.size() == 3);
    // Bo's removal doesn't count against a group that has ended meanwhile. So its place is taken,
    // and his new group becomes the third, at 06:20.
    CHECK(Text(groups.at(1), "Status") == "closed");
    for (size_t number = 0; number < 3; ++number) {
        CHECK(Text(groups.at(number), "Name") == fmt::format("Group {}", number + 1));
        CHECK(Text(groups.at(number), "StartTime").starts_with(fmt::format("2999-06-01T06:{}0", number)));
    }
}

TEST_CASE("Of two players whom an organiser puts into one place on two devices, the later one stays there")
{
    TestClient const client = NewGolfer();
    Json const made = client
                          .Send("PATCH", "3/game/-1" + All, R"({"Id":-1,"TournamentType":"user","Rounds":[{"Id":-2}],
        "Players":[{"UserId":-5},{"UserId":-6},{"UserId":-7}],"Teams":[],"Groups":[{"Id":-3,"RoundId":-2,"Players":[
            {"UserId":-5,"Order":1},{"UserId":-6,"Order":2},{"UserId":-7,"Order":3}]}]})")
                          .Data;
    // Each call uses a new device of the organiser, and each starts with the places 1, 2 and 3.
    // The lambda returns a copy of the list, so the game may go out of scope.
    auto const moveToLast = [&](size_t player) {
        Json changed = made;
        changed.at("Groups").at(0).at("Players").at(player).at("Order") = 4;
        Json const game = AnotherPhoneOf(client).Send("PATCH", GamePath(made), boost::json::serialize(changed)).Data;
        return List(List(game, "Groups").at(0), "Players");
    };
    moveToLast(0);
    // After the first move the places are 4, 2 and 3. Now the third player also wants place 4 and
    // gets it, as the later one. The first player has to give way, and 1 is the lowest number that
    // nobody holds.
    JsonArray const places = moveToLast(2);
    CHECK(Integer(places.at(0), "Order") == 1); // The next free one.
    CHECK(Integer(places.at(2), "Order") == 4);
}

TEST_CASE("Whom an organiser puts into a team that another device has removed is in the pool again, in every round")
{
    TestClient const client = NewGolfer();
    // Team 0 is the pool of those who have no team. There are two rounds with an empty group each,
    // so that the last check covers more than the first round.
    Json const made = client
                          .Send("PATCH", "3/game/-1" + All, R"({"Id":-1,"TournamentType":"user",
        "Players":[{"UserId":-5,"Team":{"Id":0,"Order":0}}],"Teams":[{"Id":-4}],"Rounds":[{"Id":-2},{"Id":-6}],
        "Groups":[{"Id":-3,"RoundId":-2,"Players":[]},{"Id":-7,"RoundId":-6,"Players":[]}]})")
                          .Data;
    Json removed = made;
    removed.at("Teams").at(0).as_object()["IsDeleted"] = true;
    AnotherPhoneOf(client).Send("PATCH", GamePath(made), boost::json::serialize(removed));
    // The second device still has the team and puts the golfer into it, and along with that into a
    // group of each round.
    Json joined = made;
    joined.at("Players").at(0).at("Team").at("Id") = Member(made.at("Teams").at(0), "Id");
    for (Json& group : joined.at("Groups").as_array())
        group.at("Players") =
            JsonArray{JsonObject{{"UserId", Member(made.at("Players").at(0), "UserId")}, {"Order", 1}}};
    Json const game = AnotherPhoneOf(client).Send("PATCH", GamePath(made), boost::json::serialize(joined)).Data;
    // The removed team is still listed, marked as deleted. The golfer must not point to it, so the
    // team is 0 again, and the places in both groups are marked as deleted too, for who is in the
    // pool doesn't play.
    REQUIRE(IsDeleted(List(game, "Teams").at(0)));
    CHECK(Integer(Member(List(game, "Players").at(0), "Team"), "Id") == 0);
    for (Json const& group : List(game, "Groups"))
        CHECK(IsDeleted(List(group, "Players").at(0)));
}

TEST_CASE(
    "Who gets a place in a round while another device takes the same golfer out of the tournament has a team there")
{
    TestClient const client = NewGolfer();
    Json const made = client
                          .Send("PATCH", "3/game/-1" + All, R"({"Id":-1,"TournamentType":"user","Rounds":[{"Id":-2}],
        "Players":[{"UserId":-5,"Team":{"Id":-4}}],"Teams":[{"Id":-4}],"Groups":[{"Id":-3,"RoundId":-2,"Players":[]}]})")
                          .Data;
    // One device changes nothing but the groups, the other nothing but the player. Taken one by
    // one both changes would stand, and a golfer would have a place in the round but no team.
    Json placed = made;
    placed.at("Groups").at(0).at("Players") =
        JsonArray{JsonObject{{"UserId", Member(made.at("Players").at(0), "UserId")}, {"Order", 1}}};
    AnotherPhoneOf(client).Send("PATCH", GamePath(made), boost::json::serialize(placed));
    Json removed = made; // In another round, the golfer has played.
    removed.at("Players").at(0).as_object()["HasLeft"] = true;
    removed.at("Players").at(0).at("Team").at("Id") = 0;
    Json const game = AnotherPhoneOf(client).Send("PATCH", GamePath(made), boost::json::serialize(removed)).Data;
    // REQUIRE, because a team is demanded only for someone who has kept the place.
    REQUIRE(!IsDeleted(List(List(game, "Groups").at(0), "Players").at(0)));
    CHECK(Integer(Member(List(game, "Players").at(0), "Team"), "Id") != 0);
}

TEST_CASE("Who is put into a group stays there, although another device has put the same golfer there and out again")
{
    TestClient const client = NewGolfer();
    Json const made = client
                          .Send("PATCH", "3/game/-1" + All, R"({"Id":-1,"TournamentType":"user","Rounds":[{"Id":-2}],
        "Players":[{"UserId":-5}],"Teams":[],"Groups":[{"Id":-3,"RoundId":-2,"Players":[]}]})")
                          .Data;
    // Each call starts from the game with the empty group, whatever happened since. So a placing
    // is sent as something new by a device that knows nothing of the others.
    auto const place = [&](TestClient const& device, bool isDeleted) {
        Json changed = made;
        changed.at("Groups").at(0).at("Players") = JsonArray{
            JsonObject{{"UserId", Member(made.at("Players").at(0), "UserId")}, {"Order", 1}, {"IsDeleted", isDeleted}}};
        return device.Send("PATCH", GamePath(made), boost::json::serialize(changed)).Data;
    };
    TestClient const other = AnotherPhoneOf(client);
    place(other, false);
    place(other, true);
    // A third device, which knows neither the placing nor the removal. The mark as deleted is
    // older than its wish and must not swallow it, although the request looks just like the first
    // one.
    CHECK(!IsDeleted(List(List(place(AnotherPhoneOf(client), false), "Groups").at(0), "Players").at(0)));
}

TEST_CASE("Partners stay together when another phone removes the last player of their new team meanwhile")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    std::string const path = GamePath(Create(ann).Data) + All;
    Json const game = ann.Send("PATCH", path, R"({"ConfigVersion":1,"Teams":[{"Id":-4},{"Id":-9}],"Players":[
        {"UserId":-11,"Team":{"Id":-4}},{"UserId":-12,"Team":{"Id":-4}},{"UserId":-13,"Team":{"Id":-9}}]})")
                          .Data;
    // The whole entry is taken, as the phone would copy it when it moves the partners.
    Json const newTeam = game.at("Players").at(2).at("Team");
    // Ann removes the third player, and with that player the team, which would be empty.
    Json removed = game;
    removed.at("Players").at(2).as_object()["IsDeleted"] = true;
    removed.at("Teams").at(1).as_object()["IsDeleted"] = true;
    ann.Send("PATCH", path, boost::json::serialize(removed));
    // Bo moves both partners into that team. He hasn't heard that it is gone.
    Json moved = game;
    for (size_t const player : {0, 1})
        moved.at("Players").at(player).at("Team") = newTeam;
    Json const joined =
        bo.Send("PATCH", path + "&joinCode=" + Text(game, "GameCode"), boost::json::serialize(moved)).Data;
    // The team has to be in the list again. Otherwise both partners would refer to one that the
    // game doesn't have.
    CHECK(!Find(List(joined, "Teams"), "Id", Integer(newTeam, "Id")).is_null());
}

TEST_CASE("Two phones that choose a format and remove a player leave nobody in a group who isn't in the game")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const made = ann.Send("PATCH", "3/game/-1" + All, R"({"Id":-1,"Rounds":[{"Id":-2,"PrimaryGame":2}],
        "Players":[{"UserId":-5},{"UserId":-6},{"UserId":-7}],"Groups":[{"Id":-3,"RoundId":-2,"Players":[
            {"UserId":-5,"Order":1},{"UserId":-6,"Order":2}]},{"Id":-4,"RoundId":-2,"Players":[{"UserId":-7,"Order":1}]}]})")
                          .Data;
    // A move is a mark on the old place and a new entry in the other group. The place is copied
    // before the mark is set, or the golfer would arrive in the new group as deleted.
    auto const move = [](Json& game, size_t player, size_t from, size_t to) {
        Json& group = game.at("Groups").at(from);
        Json place = group.at("Players").at(player);
        group.at("Players").at(player).as_object()["IsDeleted"] = true;
        game.at("Groups").at(to).at("Players").as_array().push_back(std::move(place));
    };
    // Ann takes the first golfer out of the game as well as out of the group, and moves the second
    // one to the other group.
    Json removed = made;
    removed.at("Players").at(0).as_object()["IsDeleted"] = true;
    removed.at("Groups").at(0).at("Players").at(0).as_object()["IsDeleted"] = true;
    move(removed, 1, 0, 1);
    ann.Send("PATCH", GamePath(made), boost::json::serialize(removed));
    // Bo makes the same move, but his copy still has the first golfer in the first group. Taking
    // over his groups together with the new format would bring that one back.
    Json moved = made;
    move(moved, 1, 0, 1);
    moved.at("Rounds").at(0).as_object()["PrimaryGame"] = 3;
    Json const game =
        bo.Send("PATCH", GamePath(made) + "?joinCode=" + Text(made, "GameCode"), boost::json::serialize(moved)).Data;
    int64_t const gone = Integer(made.at("Players").at(0), "UserId");
    REQUIRE(Find(List(game, "Players"), "UserId", gone).is_null());
    // Looks for no entry at all, not even one marked as deleted, in each group.
    for (Json const& group : List(game, "Groups"))
        CHECK(Find(List(group, "Players"), "UserId", gone).is_null());
}

TEST_CASE(
    "Who has left a removed group for another one stays there when a phone that knew of neither brings the first back")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const made = ann.Send("PATCH", "3/game/-1" + All, R"({"Id":-1,"Rounds":[{"Id":-2}],
        "Players":[{"UserId":-5},{"UserId":-6},{"UserId":-7}],"Groups":[{"Id":-3,"RoundId":-2,"Players":[
            {"UserId":-5,"Order":1},{"UserId":-6,"Order":2}]},{"Id":-4,"RoundId":-2,"Players":[{"UserId":-7,"Order":1}]}]})")
                          .Data;
    std::string const path = GamePath(made) + "?joinCode=" + Text(made, "GameCode");
    // Bo's phone loads the game now and works with this state until its last request.
    CHECK(bo.Get(path).Status == 200);
    Json added = made;
    added.at("Players").as_array().push_back(JsonObject{{"UserId", -8}});
    added.at("Groups").at(1).at("Players").as_array().push_back(JsonObject{{"UserId", -8}, {"Order", 2}});
    // Ann goes on with the answer, not with what she sent, since the latecomer -8 has a real
    // number there.
    Json replaced = ann.Send("PATCH", GamePath(made), boost::json::serialize(added)).Data;
    int64_t const latecomer = Integer(List(replaced, "Players").at(3), "UserId");
    // The second group is replaced by a copy with a number of its own, and with the latecomer in
    // it. The copy comes before the mark as deleted.
    Json group = replaced.at("Groups").at(1);
    group.at("Id") = -9;
    replaced.at("Groups").at(1).as_object()["IsDeleted"] = true;
    replaced.at("Groups").as_array().push_back(std::move(group));
    ann.Send("PATCH", GamePath(made), boost::json::serialize(replaced));

    Json moved = made;
    JsonArray& places = moved.at("Groups").at(0).at("Players").as_array();
    // The golfer is copied into the second group before the old place is marked. By using this
    // group, Bo's phone brings back what Ann has removed.
    moved.at("Groups").at(1).at("Players").as_array().push_back(places.at(1));
    places.at(1).as_object()["IsDeleted"] = true;
    Json const game = bo.Send("PATCH", path, boost::json::serialize(moved)).Data;
    // An entry marked as deleted counts as not being in the group.
    auto const isIn = [&](size_t number) {
        Json const& place = Find(List(List(game, "Groups").at(number), "Players"), "UserId", latecomer);
        return !place.is_null() && !IsDeleted(place);
    };
    REQUIRE(!IsDeleted(List(game, "Groups").at(1)));
    // The groups are now the first, the one brought back and Ann's new one. The latecomer went
    // along to the new one, and must not be in two groups of one round.
    CHECK(!isIn(1));
    CHECK(isIn(2));
}

TEST_CASE("A handicap that one phone corrects follows the golfer whom another moves to a new group")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const game = Create(ann).Data;
    std::string const path = GamePath(game) + All + "&joinCode=" + Text(game, "GameCode");
    auto const correct = [&](Json& groups) { groups.at(0).at("Players").at(0).at("Hcp") = -9.5; };
    // The new group gets a copy of the place before the old one is marked. The old one is looked
    // up again for that, since a reference into a list shouldn't be used after something was added
    // to it.
    auto const move = [&](Json& groups) {
        Json& place = groups.at(0).at("Players").at(0);
        groups.as_array().push_back(
            JsonObject{{"Id", -8}, {"RoundId", Member(groups.at(0), "RoundId")}, {"Players", JsonArray{place}}});
        groups.at(0).at("Players").at(0).as_object()["IsDeleted"] = true;
    };
    auto const change = [&](TestClient const& client, auto const& edit) {
        Json changed = game;
        edit(changed.at("Groups"));
        return client.Send("PATCH", path, boost::json::serialize(changed)).Data;
    };
    Json joined;
    // doctest runs the test from its beginning for each SUBCASE, so both orders start with new
    // golfers and a new game.
    SUBCASE("First corrected")
    {
        change(ann, correct);
        joined = change(bo, move);
    }
    SUBCASE("First moved")
    {
        change(ann, move);
        // Bo corrects the place in the first group, which has moved meanwhile. The new handicap
        // has to follow the golfer to the second group.
        joined = change(bo, correct);
    }
    CHECK(Real(List(List(joined, "Groups").at(1), "Players").at(0), "Hcp") == -9.5);
}

TEST_CASE("A phone gets only the results that it hasn't got yet")
{
    TestClient const ann = NewGolfer();
    Json const game = Create(ann).Data;
    std::string const path = GamePath(game);
    // Returns how many scores the answer contains, which depends on since: with 0 it is all of
    // them.
    auto const enter = [&](int hole, int64_t since = 0) {
        JsonObject score = List(game, "PlayedHoles").at(0).as_object();
        score["HoleNumber"] = hole;
        TestAnswer const answer = ann.Send(
            "PATCH", fmt::format("{}/playedholes?since={}", path, since), boost::json::serialize(JsonArray{score}));
        CHECK(answer.Status == 200);
        return List(answer.Data, "PlayedHoles").size();
    };
    int64_t change = 0;
    // Asks for what is newer than the last answer and remembers its Change for the next call. So
    // each call also changes what the following one gets.
    auto const newHoles = [&] {
        TestAnswer const answer = ann.Get(fmt::format("{}/results?configVersion=1&since={}", path, change));
        change = Integer(answer.Data, "Change");
        std::vector<int64_t> holes;
        for (Json const& score : List(answer.Data, "PlayedHoles"))
            holes.push_back(Integer(score, "HoleNumber"));
        return holes;
    };
    enter(2);
    // Hole 1 came with the game, hole 2 was entered just now. Asked again straight away, there is
    // nothing new.
    CHECK(newHoles() == std::vector<int64_t>{1, 2});
    CHECK(newHoles().empty());
    CHECK(enter(3) == 3);
    // The known state is still the one after hole 2. Since then hole 3 and this correction have
    // come, so the answer has two scores.
    CHECK(enter(1, change) == 2); // A correction.
    // In the order of the changes, not of the holes: the corrected hole 1 comes last.
    CHECK(newHoles() == std::vector<int64_t>{3, 1});
    change = 1000; // Of a server that has lost its last hours.
    // The phone names a Change that the server hasn't reached. It must get everything then, for
    // "nothing newer" would leave it without scores for good.
    CHECK(newHoles().size() == 3);

    CHECK(ann.Send("PATCH", path, R"({"ConfigVersion":1,"Name":"Sunday"})").Status == 200);
    // The new name has made version 2, so the 205 tells a phone with version 1 to load the
    // settings again.
    CHECK(ann.Get(path + "/results?configVersion=1").Status == 205);
    CHECK(NewGolfer().Get(path + "/results").Status == 403);
}

TEST_CASE(
    "What waited on a phone replaces no newer score that it hasn't seen, if that is the golfer's own or the round over")
{
    // AnnsBackup is a phone restored from Ann's backup; it sends as the same client as her phone
    // and differs in its entries alone.
    enum class Group { Plays, HasEnded };
    enum class Phone { Anns, AnnsTablet, AnnsBackup, Bos };
    // First and Second send one after the other, HasSeen tells whether the second one knew the
    // first score, and Standing is the number of strokes that must be left.
    struct Case {
        char const* Name;
        Phone First;
        Phone Second;
        bool HasSeen;
        Group State;
        int Standing;
    };
    // The first score is a 5, the second one a 9.
    for (auto const& [name, first, second, hasSeen, state, standing] : std::vector<Case>{
             {"a partner's in the round", Phone::Anns, Phone::Bos, false, Group::Plays, 9},
             {"a partner's afterwards", Phone::Anns, Phone::Bos, false, Group::HasEnded, 5},
             {"a partner's correction afterwards", Phone::Anns, Phone::Bos, true, Group::HasEnded, 9},
             {"the own tablet's", Phone::Anns, Phone::AnnsTablet, false, Group::Plays, 5},
             {"the own tablet's correction", Phone::Anns, Phone::AnnsTablet, true, Group::Plays, 9},
             {"the same phone's, which got no answer", Phone::Anns, Phone::Anns, false, Group::HasEnded, 9},
             {"a restored backup's", Phone::Anns, Phone::AnnsBackup, false, Group::Plays, 5},
         }) {
        CAPTURE(name);
        TestClient const ann = NewGolfer();
        TestClient const tablet = AnotherPhoneOf(ann);
        TestClient const bo = NewGolfer();
        Json const game = Create(ann).Data;
        std::string const path = GamePath(game);
        // Hole 2 is used, as the game already has a score on hole 1. A Change of 0 says that the
        // phone has seen no score there.
        JsonObject score = List(game, "PlayedHoles").at(0).as_object();
        score["HoleNumber"] = 2;
        score["Change"] = 0;
        // The number counts the entries of Ann's phone; the other phones send fixed entries. The
        // since is 1000 each time, so the score's own Change is what tells whether the standing
        // score was seen.
        auto const enter = [&](Phone phone, int strokes, int number) {
            score["Strokes"] = strokes;
            auto const& client = phone == Phone::Bos ? bo : phone == Phone::AnnsTablet ? tablet : ann;
            // The backup was made after the second entry of the phone's first start.
            std::string const entries = phone == Phone::AnnsBackup ? "71,2,74,1"
                : phone == Phone::Anns                             ? fmt::format("71,{}", number)
                : phone == Phone::AnnsTablet                       ? "72,1"
                                                                   : "73,1";
            TestAnswer const answer = client.Send("PATCH",
                fmt::format("{}/playedholes?since=1000&entries={}&joinCode={}", path, entries, Text(game, "GameCode")),
                boost::json::serialize(JsonArray{score}));
            REQUIRE(answer.Status == 200);
            return List(answer.Data, "PlayedHoles");
        };
        // Entry 71,3 comes after the backup, which ends at 71,2, so the restored phone can't know
        // this score. Ann's phone itself goes on with 71,4, which contains 71,3: its 9 replaces
        // its own 5 even without an answer.
        enter(first, 5, 3);
        Json const groupId = Member(List(game, "Groups").at(0), "Id");
        if (state == Group::HasEnded)
            REQUIRE(
                ann.Send("POST",
                       fmt::format("{}/round/{}/group/{}/close", path, Integer(score, "RoundId"), groupId.as_int64()))
                    .Status
                == 200);
        if (hasSeen)
            score["Change"] = 1000;
        JsonArray const answered = enter(second, 9, 4);
        auto const isSecond = [](Json const& result) { return Integer(result, "HoleNumber") == 2; };
        auto const shown = std::ranges::find_if(answered, isSecond); // The phone learns what stands.
        REQUIRE(shown != answered.end());
        CHECK(Integer(*shown, "Strokes") == standing);
        // The answer alone could differ from what is stored, so the game is read again.
        JsonArray const stored = List(ann.Get(path + "?playedHoles=True").Data, "PlayedHoles");
        CHECK(Integer(*std::ranges::find_if(stored, isSecond), "Strokes") == standing);
    }
}

TEST_CASE("A correction counts although the phone that made the game sends it again, as it has missed the answer")
{
    TestClient const ann = NewGolfer();
    // Sends the same entry 71,1 each time, as a phone does that repeats a request. It mustn't
    // count as something newly entered.
    auto const make = [&] { return ann.Send("PATCH", "3/game/-1" + All + "&entries=71,1", NewGame(ann.UserId)).Data; };
    Json const game = make();
    JsonObject score = List(game, "PlayedHoles").at(0).as_object(); // As her tablet shows it.
    // The repetition comes after the tablet has got the score. If it made the 5 look newer than
    // the tablet's copy, the correction to 4 would seem to be made without knowledge of it and
    // could be lost.
    make();
    score["Strokes"] = 4;
    CHECK(StrokesOnFirst(AnotherPhoneOf(ann)
                  .Send("PATCH", GamePath(game) + "/playedholes?entries=72,1", boost::json::serialize(JsonArray{score}))
                  .Data)
        == 4);
}

TEST_CASE("Golfers decide who adds them, and their handicap comes from their own record")
{
    TestClient const client = NewGolfer();
    Json const game = Create(client).Data;
    std::string const path = GamePath(game);
    // Amina Yusuf lets friends add her only, Henrik Sandell everybody.
    auto const add = [&](int userId) {
        // Sends the whole list of players, with the client itself first, so the added golfer is at
        // index 1 of the answer.
        return client.Send("PATCH", path,
            fmt::format(R"({{"ConfigVersion":1,"Players":[{{"UserId":{}}},{{"UserId":{}}}]}})", client.UserId, userId));
    };
    CHECK(add(1003).Status == 403);
    Json const henrik = List(add(1002).Data, "Players").at(1);
    CHECK(Text(henrik, "LastName") == "Sandell");
    // Being in one game doesn't show a golfer's address to the others.
    CHECK(Text(henrik, "Email").empty());

    std::string const refresh = "2/game/" + std::to_string(Integer(game, "Id"));
    // No handicap was sent for Henrik, so the -7.8 comes from his account.
    CHECK(Real(List(client.Send("POST", refresh + "/refreshhcps").Data, "Players").at(1), "Hcp") == -7.8);
    Json const changed =
        client.Send("POST", refresh + "/user/" + std::to_string(client.UserId) + "/refreshhcps?hcp=-12.3").Data;
    CHECK(Real(List(changed, "Players").at(0), "Hcp") == -12.3);
    // The handicap stands in two places, with the player and in the group. Both have to follow, as
    // a round is played off the one in the group.
    CHECK(Real(List(List(changed, "Groups").at(0), "Players").at(0), "Hcp") == -12.3);
}

TEST_CASE("A round that is still ahead is played off a handicap that has changed since, unless another one was entered")
{
    // The account has -20 when the game is made and -18.5 afterwards. An Entered of -20 is
    // therefore just what the account said, and follows to -18.5; -12 was chosen by someone and
    // stays. With a score, a start that has passed or the type "user", even -20 stays.
    struct {
        char const* Type;
        int HoursAhead;
        double Entered;
        bool HasBegun;
        double Expected;
    } const cases[] = {{"", 24, -20, false, -18.5}, {"", 24, -12, false, -12}, {"", 24, -20, true, -20},
        {"", -5, -20, false, -20}, // Its scores are on a phone that is out of reach.
        {"user", 24, -20, false, -20}};
    for (auto const& each : cases) {
        CAPTURE(each.Type);
        CAPTURE(each.HoursAhead);
        CAPTURE(each.Entered);
        TestClient const ann = NewGolfer();
        ann.Send("PATCH", "2/user/me", R"({"Hcp":-20})");
        Json const game = ann.Send("PATCH", "3/game/-1",
                                 fmt::format(R"({{"TournamentType":"{0}","Players":[{{"UserId":{1},"Hcp":{2}}}],
            "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"{3}"}}],
            "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":{1},"Hcp":{2}}}]}}]}})",
                                     each.Type, ann.UserId, each.Entered, ToIso(UnixNow() + each.HoursAhead * 3600)))
                              .Data;
        // One score is enough to make the round a begun one, although its start is a day ahead.
        if (each.HasBegun)
            ann.Send("PATCH", GamePath(game) + "/playedholes",
                fmt::format(R"([{{"RoundId":{},"HoleNumber":1,"UserId":{},"Strokes":5}}])",
                    Integer(List(game, "Rounds").at(0), "Id"), ann.UserId));
        ann.Send("PATCH", "2/user/me", R"({"Hcp":-18.5})");
        // Merely loading the game has to show the new handicap; no change is sent for it.
        Json const now = ann.Get(GamePath(game)).Data;
        CHECK(Real(List(List(now, "Groups").at(0), "Players").at(0), "Hcp") == each.Expected);
    }
}

TEST_CASE("A guest who has registered is offered by the account, but a child not by the parent whose address it has")
{
    TestClient const ann = NewGolfer();
    // The golfer's number makes the address a new one for this test. Both guests get it, so that
    // the first name has to decide.
    std::string const email = fmt::format("gus{}@guest.example", ann.UserId);
    ann.Send("PATCH", "3/game/-1",
        fmt::format(
            R"({{"Name":"Saturday","Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"2026-01-01T10:00:00+00:00"}}],
            "Players":[{{"UserId":{0}}},{{"UserId":-5,"FirstName":"gus","Email":"{1}"}},
                {{"UserId":-6,"FirstName":"Max","Email":"{1}"}}]}})",
            ann.UserId, email));
    // The name is "Gus" here and "gus" in the game, so capitals mustn't matter. The body is a
    // form, and its last two pieces join to "hcp=-18".
    TestAnswer const registered = ann.Send("POST", "2/register",
        "email=" + email
            + "&password=secret-1&firstName=Gus&lastName=Golfer&countryId=204&birthday=1990-05-17&gender=other&hcp=-"
              "18");
    std::map<std::string, int64_t> partners;
    // The list is declared in the loop's head to keep it alive; going through a part of a
    // temporary answer could leave the loop with a dangling reference.
    for (Json const list = ann.Get("3/user/me/rounds/playedwith").Data; Json const& user : list.as_array())
        partners[Text(user, "FirstName")] = Integer(user, "Id");
    // Comes before the access with brackets, which would add a missing name and change the size.
    // Two entries mean that Gus isn't listed a second time as a guest.
    CHECK(partners.size() == 2);
    CHECK(partners["Gus"] == Integer(registered.Data, "UserId"));
    CHECK(partners.contains("Max"));
}

TEST_CASE("A guest stays the same one, with the handicap that was corrected last")
{
    TestClient const ann = NewGolfer();
    std::string const email = fmt::format("gus{}@guest.example", ann.UserId);
    for (char const* type : {"", "user"}) {
        CAPTURE(type);
        Json const game = ann.Send("PATCH", "3/game/-1",
                                 fmt::format(R"({{"Name":"Saturday","TournamentType":"{0}",
            "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"2026-01-01T10:00:00+00:00"}}],
            "Players":[{{"UserId":{1}}},{{"UserId":-5,"FirstName":"Gus","Email":"{2}","Hcp":-54}}],
            "Groups":[{{"Id":-3,"RoundId":-2,"Players":[{{"UserId":-5,"Hcp":-54}}]}}]}})",
                                     type, ann.UserId, email))
                              .Data;
        int64_t const guestId = Integer(List(game, "Players").at(1), "UserId");
        std::string const path = fmt::format("2/game/{}", Integer(game, "Id"));
        // A tournament corrects the guest through a request of its own, other games through the
        // place in the group. Both have to reach the guest's record.
        if (*type) {
            ann.Send("POST", fmt::format("{}/user/{}/refreshhcps?hcp=-18", path, guestId));
        } else {
            Json corrected = game;
            corrected.at("Groups").at(0).at("Players").at(0).as_object()["Hcp"] = -18.0;
            ann.Send("PATCH", GamePath(game), boost::json::serialize(corrected));
        }
        // Without an hcp, the refresh takes what is known of the guest. That must be the corrected
        // -18, not the -54 with which the guest was added.
        Json const refreshed = ann.Send("POST", path + "/refreshhcps").Data;
        CHECK(Real(List(List(refreshed, "Groups").at(0), "Players").at(0), "Hcp") == -18);

        Json const found = ann.Get("2/user/email:" + email).Data;
        CHECK(Integer(found, "UserId") == guestId);
        CHECK(Real(found, "Hcp") == -18);
        // The address leads to the guest only for the golfer who has entered it.
        CHECK(NewGolfer().Get("2/user/email:" + email).Status == 404);
        CHECK(ann.Get("2/user/email:" + email + "?firstName=gus").Status == 200);
        CHECK(ann.Get("2/user/email:" + email + "?firstName=Kim").Status == 404); // His daughter uses his address.

        // Picked from the list of golfers, of whom a phone knows less.
        std::string const next = fmt::format(R"({{"Name":"Sunday","Players":[{{"UserId":{}}}]}})", guestId);
        // The request has nothing but the number, so the mark as a guest must come from the
        // server. It goes to -10, as this is another game.
        CHECK(Flag(List(ann.Send("PATCH", "3/game/-10", next).Data, "Players").at(0), "IsTemporary"));

        // Also what was entered for one round alone.
        Json placed = refreshed;
        placed.at("Groups").at(0).at("Players").at(0).as_object()["Hcp"] = -12.0;
        ann.Send("PATCH", GamePath(game), boost::json::serialize(placed));
        // The -12 is the last correction, so a refresh must not return to the -18 from before.
        Json const again = ann.Send("POST", path + "/refreshhcps").Data;
        CHECK(Real(List(List(again, "Groups").at(0), "Players").at(0), "Hcp") == -12);
    }
}

TEST_CASE("A guest who moves to another group doesn't get a handicap back that was corrected in another round")
{
    TestClient const ann = NewGolfer();
    Json planned = ann.Send("PATCH", "3/game/-1", R"({"Name":"Saturday","Rounds":[{"Id":-2,"CourseId":1001}],
        "Players":[{"UserId":-5,"FirstName":"Gus","Email":"gus@moving.example","Hcp":-54}],
        "Groups":[{"Id":-3,"RoundId":-2,"Players":[{"UserId":-5,"Hcp":-54}]}]})")
                       .Data;
    // A second game with the same guest, now by the real number from the first answer. Its -18 is
    // the newer handicap.
    ann.Send("PATCH", "3/game/-10",
        fmt::format(R"({{"Name":"Friday","Rounds":[{{"Id":-12,"CourseId":1001}}],"Players":[{{"UserId":{0}}}],
            "Groups":[{{"Id":-13,"RoundId":-12,"Players":[{{"UserId":{0},"Hcp":-18}}]}}]}})",
            Integer(List(planned, "Players").at(0), "UserId")));
    Json& group = planned.at("Groups").at(0);
    // The copy takes along the place with -54. The phone has only moved it, nobody has entered it
    // again.
    Json next = group;
    next.as_object()["Id"] = -4;
    group.as_object()["IsDeleted"] = true;
    // Done last, because adding to the list may move its entries, and the reference to the old
    // group isn't used after this.
    planned.at("Groups").as_array().push_back(next);
    CHECK(ann.Send("PATCH", GamePath(planned), boost::json::serialize(planned)).Status == 200);
    // The record has to keep Friday's -18. A place in a new group with the -54 known from before
    // is no correction.
    CHECK(Real(ann.Get("2/user/email:gus@moving.example").Data, "Hcp") == -18);
}

TEST_CASE("A round that its organiser has ended is corrected and opened by nobody else")
{
    TestClient const ann = NewGolfer();
    TestClient const bo = NewGolfer();
    Json const made =
        ann.Send("PATCH", "3/game/-1",
               fmt::format(R"({{"Name":"Cup","TournamentType":"user","Players":[{{"UserId":{0}}},{{"UserId":{1}}}],
        "Rounds":[{{"Id":-2,"CourseId":1001,"StartTime":"2999-06-01T10:00:00+00:00"}}],
        "PlayedHoles":[{{"RoundId":-2,"HoleNumber":1,"UserId":{1},"Strokes":6}}]}})",
                   ann.UserId, bo.UserId))
            .Data;
    std::string const path = GamePath(made);
    int64_t const roundId = Integer(List(made, "Rounds").at(0), "Id");
    // The score is Bo's, whoever sends it. The status is enough here, as the test is about what is
    // allowed.
    auto const score = [&](TestClient const& who, int hole, int strokes) {
        auto const result = fmt::format(
            R"([{{"RoundId":{},"HoleNumber":{},"UserId":{},"Strokes":{}}}])", roundId, hole, bo.UserId, strokes);
        return who.Send("PATCH", path + "/playedholes", result).Status;
    };
    // Loads the game first, so that nothing but the end of the round is changed, and returns what
    // the server made of it. A request that is accepted but has no effect shows in that.
    auto const end = [&](TestClient const& who, bool isCompleted) {
        Json game = who.Get(path).Data;
        EditList(game.as_object(), "Rounds").at(0).as_object()["IsCompleted"] = isCompleted;
        return Flag(List(who.Send("PATCH", path, boost::json::serialize(game)).Data, "Rounds").at(0), "IsCompleted");
    };
    CHECK(score(bo, 1, 5) == 200);
    CHECK(end(ann, true));
    // Before the end Bo could correct his 6 to a 5. Now a different value is refused, while the
    // same one again, or a hole without a score, is still accepted.
    CHECK(score(bo, 1, 2) == 403);
    CHECK(score(bo, 1, 5) == 200); // The same again, after a lost answer.
    CHECK(score(bo, 2, 4) == 200); // From a phone that was out of reach.
    CHECK(score(bo, 20001, 18) == 403);
    CHECK(score(bo, 20001, -1) == 200); // Nobody had to name a winner.
    CHECK(score(ann, 1, 6) == 200);
    // Not refused, but without effect: the answer still says that the round is completed.
    CHECK(end(bo, false)); // It stays ended.
    CHECK_FALSE(end(ann, false));
    // Ann has made it a 6 in between, so this is a real change again, possible because she has
    // opened the round.
    CHECK(score(bo, 1, 5) == 200);
}

TEST_CASE("A tournament's new format reaches the rounds that go on")
{
    TestClient const ann = NewGolfer();
    // The first round is over, the second one goes on. Both have the format 4 from the template,
    // but no secondary one of their own.
    Json game = ann.Send("PATCH", "3/game/-1",
                       fmt::format(R"({{"Name":"Cup","TournamentType":"user","Players":[{{"UserId":{0}}}],
        "RoundTemplate":{{"Id":-4,"Version":1,"PrimaryConfig":{{"Id":4}},"SecondaryConfig":{{"Id":1}}}},"Rounds":[
        {{"Id":-2,"CourseId":1001,"StartTime":"2999-06-01T10:00:00+00:00","PrimaryConfig":{{"Id":4}},"IsCompleted":true}},
        {{"Id":-3,"CourseId":1001,"StartTime":"2999-06-02T10:00:00+00:00","PrimaryConfig":{{"Id":4}}}}],
        "Groups":[{{"Id":-5,"RoundId":-3,"Players":[{{"UserId":{0}}}]}}]}})",
                           ann.UserId))
                    .Data;
    // Sends the game, goes on with the answer and returns the primary and secondary format of each
    // round, where 0 means none. References into the game taken before the call can't be used
    // after it.
    auto const save = [&] {
        game = ann.Send("PATCH", GamePath(game), boost::json::serialize(game)).Data;
        std::string formats;
        for (Json const& round : List(game, "Rounds")) {
            for (char const* name : {"PrimaryConfig", "SecondaryConfig"})
                formats += std::to_string(Integer(Member(round, name), "Id")) + " ";
        }
        return formats;
    };
    JsonObject& formats = game.as_object()["RoundTemplate"].as_object();
    formats["PrimaryConfig"] = JsonObject{{"Id", 11}};
    formats["SecondaryConfig"] = JsonObject{{"Id", 3}};
    formats["Version"] = 3;
    for (Json& round : EditList(game.as_object(), "Rounds")) // The phone may not know that one is over.
        round.as_object()["PrimaryConfig"] = JsonObject{{"Id", 11}};
    // A removal in the same request, to see that carrying the new formats to the round doesn't
    // undo it.
    EditList(game.as_object(), "Groups").at(0).as_object()["IsDeleted"] = true;
    // The completed round keeps 4 and 0, although the phone sent 11 for it. The open one gets 11
    // and also the 3, which the phone had set in the template only.
    CHECK(save() == "4 0 11 3 ");
    CHECK(Flag(List(game, "Groups").at(0), "IsDeleted"));

    // A round keeps settings of its own until the tournament's change again.
    EditList(game.as_object(), "Rounds").at(1).as_object()["SecondaryConfig"] = JsonObject{{"Id", 1}};
    // The Version of the template is the same as before, so the 1 was set for this round and isn't
    // overwritten by the template's 3.
    CHECK(save() == "4 0 11 1 ");
}

TEST_CASE("All rounds of a tournament get the formats that were chosen last, whichever devices choose and add rounds")
{
    TestClient const client = NewGolfer();
    Json const made = client
                          .Send("PATCH", "3/game/-1" + All, R"({"Id":-1,"TournamentType":"user","Players":[],"Teams":[],
        "Groups":[],"RoundTemplate":{"Id":-4,"Version":1,"PrimaryGame":2,
            "PrimaryConfig":{"Id":2,"HandicapPercentage":100}},
        "Rounds":[{"Id":-2,"PrimaryGame":2,"PrimaryConfig":{"Id":2,"HandicapPercentage":100}}]})")
                          .Data;
    // Each call is a new device that knows nothing but the first state, with one round and an
    // allowance of 100.
    auto const send = [&](auto const& edit) {
        Json changed = made;
        edit(changed);
        return AnotherPhoneOf(client).Send("PATCH", GamePath(made), boost::json::serialize(changed)).Data;
    };
    // Raises the Version from the device's own copy. So two devices can send the same number, as
    // the 50 and later the format 4 both come with Version 2; the later choice has to count, not
    // the greater number.
    auto const choose = [](Json& game, int format, int allowance) {
        JsonObject& formats = game.at("RoundTemplate").as_object();
        formats["Version"] = Integer(formats, "Version") + 1;
        formats["PrimaryGame"] = format;
        formats["PrimaryConfig"] = JsonObject{{"Id", format}, {"HandicapPercentage", allowance}};
    };
    // The round takes over the members of the template as this device knows it, with its own Id.
    auto const addRound = [](Json& game) { // With the formats of its day.
        JsonObject round = game.at("RoundTemplate").as_object();
        round["Id"] = -3;
        game.at("Rounds").as_array().push_back(round);
    };
    auto const check = [](Json const& game, size_t count, int format, int allowance) {
        REQUIRE(List(game, "Rounds").size() == count);
        for (Json const& round : List(game, "Rounds")) {
            CHECK(Integer(Member(round, "PrimaryConfig"), "Id") == format);
            CHECK(Integer(Member(round, "PrimaryConfig"), "HandicapPercentage") == allowance);
        }
    };
    send([&](Json& game) { choose(game, 2, 50); });
    // The device adds its round with 100, as it hasn't heard of the 50. Since 100 was just the
    // template's value there, the round gets 50 like the first one.
    check(send(addRound), 2, 2, 50);
    // The 70 differs from the template on the same device, so it was chosen on purpose and
    // survives, in this round alone.
    Json const own = send([&](Json& game) { // With an allowance that was chosen for it alone.
        addRound(game);
        game.at("Rounds").as_array().back().at("PrimaryConfig").as_object()["HandicapPercentage"] = 70;
    });
    CHECK(std::ranges::count_if(List(own, "Rounds"), [](Json const& round) {
        return Integer(Member(round, "PrimaryConfig"), "HandicapPercentage") == 70;
    }) == 1);
    send([&](Json& game) { choose(game, 4, 100); });
    // One device chooses, adds a round and chooses again before it sends, so the new round still
    // has the first of its choices.
    Json const game = send([&](Json& game) {
        choose(game, 4, 100);
        addRound(game);
        choose(game, 3, 80);
    });
    // Four rounds: the first one and three added. The last choice reaches them all, even the one
    // that had 70 for itself.
    check(game, 4, 3, 80);
}

TEST_CASE(
    "Who gets a partner finds a place beside them, even if another group has finished unnoticed and stays as it was")
{
    TestClient const client = NewGolfer();
    Json game = client
                    .Send("PATCH", "3/game/-1" + All, R"({"Id":-1,"TournamentType":"user",
        "RoundTemplate":{"Id":-4,"Version":1,"PrimaryGame":4,"PrimaryConfig":{"Id":4}},
        "Rounds":[{"Id":-2,"CourseId":1001,"StartTime":"2999-06-01T10:00:00+00:00"}],"Teams":[{"Id":-3},{"Id":-5}],
        "Players":[{"UserId":-11,"Team":{"Id":-3,"Order":1}},{"UserId":-12,"Team":{"Id":-3,"Order":2}},
            {"UserId":-13,"Team":{"Id":-5,"Order":1}},{"UserId":-14,"Team":{"Id":0,"Order":0}}],
        "Groups":[{"Id":-6,"RoundId":-2,"Status":"closed","Players":[{"UserId":-11,"Order":1},{"UserId":-12,"Order":2}]},
            {"Id":-7,"RoundId":-2,"Players":[{"UserId":-13,"Order":1}]}],
        "PlayedHoles":[{"RoundId":-2,"HoleNumber":1,"UserId":-12,"Strokes":5}]})")
                    .Data;
    // Both are references into the game and are used before it is replaced by the answer. After
    // that the lists are looked up again.
    JsonArray& players = game.at("Players").as_array();
    JsonArray& groups = game.at("Groups").as_array();
    Json const newcomer = players.at(3).at("UserId");
    // The fourth golfer comes from the pool, team 0, and becomes the second in the third one's
    // team.
    players.at(3).as_object()["Team"] = JsonObject{{"Id", players.at(2).at("Team").at("Id")}, {"Order", 2}};
    // The phone changes the closed group as well, in which this golfer has a score. That has to be
    // without effect, and must not keep the newcomer from the place in the other group.
    groups.at(0).at("Players").at(1).as_object()["IsDeleted"] = true;
    groups.at(1).at("Players").as_array().push_back(JsonObject{{"UserId", newcomer}, {"Order", 2}});
    game = client.Send("PATCH", GamePath(game), boost::json::serialize(game)).Data;
    // The closed group still has both of its golfers.
    CHECK(!IsDeleted(game.at("Groups").at(0).at("Players").at(1)));
    Json const& place = Find(List(game.at("Groups").at(1), "Players"), "UserId", newcomer.as_int64());
    CHECK(!place.is_null());
    CHECK(!IsDeleted(place));
}

TEST_CASE("Of two golfers whom an organiser adds to the last place of a team on two devices, the later one stays there")
{
    TestClient const client = NewGolfer();
    Json const made = client
                          .Send("PATCH", "3/game/-1" + All, R"({"Id":-1,"TournamentType":"user","Groups":[],
        "RoundTemplate":{"Id":-4,"Version":1,"PrimaryGame":4,"PrimaryConfig":{"Id":4}},"Rounds":[{"Id":-2}],
        "Teams":[{"Id":-3}],"Players":[{"UserId":-5,"Team":{"Id":-3,"Order":1}}]})")
                          .Data;
    // Both devices give the newcomer the same place, Order 2, next to the golfer who is first in
    // the team.
    Json const team{{"Id", Member(made.at("Teams").at(0), "Id")}, {"Order", 2}};
    Json game;
    // Each device starts from the game with one player, so the second doesn't know that the place
    // is taken. The last answer is the one that is checked.
    for (int64_t const newcomer : {-6, -7}) {
        Json changed = made;
        changed.at("Players").as_array().push_back(JsonObject{{"UserId", newcomer}, {"Team", team}});
        game = AnotherPhoneOf(client).Send("PATCH", GamePath(made), boost::json::serialize(changed)).Data;
    }
    std::vector<int64_t> teams;
    for (Json const& player : List(game, "Players"))
        teams.push_back(Integer(Member(player, "Team"), "Id"));
    REQUIRE(teams.size() == 3);
    // Three golfers, but a team of two: the first one and one newcomer are in it, and the other
    // newcomer is back in the pool with team 0 instead of being lost.
    CHECK(std::ranges::count(teams, Integer(team, "Id")) == 2);
    CHECK(std::ranges::count(teams, 0) == 1);
}
