/*
 * Checks that an event and its rounds stay in step when players, sides, matches, names or the
 * organiser change, even if two phones send changes based on the same old state. The event is a
 * game, and each of its rounds is a child game with its own players, groups and teams. EventTest
 * creates an event with one round that has a score and one that has none; the tests then change
 * one game and read the others back from the server. Much turns on that score, because it keeps a
 * round, and in part the whole event, from following later changes.
 */
#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Games/Games.h"
#include "Backend/TestServer.h"

using namespace Lark::Backend;

namespace {

// The record's entry of a player, or null once they have gone.
Json PlayerIn(Json const& record, int64_t userId)
{
    // Whoever has left may still be listed with IsDeleted set. The search passes over such an
    // entry instead of stopping there, so a later, valid entry of the same golfer would still be
    // found.
    for (Json const& player : List(record, "Players")) {
        if (Integer(player, "UserId") == userId && !Flag(player, "IsDeleted"))
            return player;
    }
    return {};
}

// Ann is red and Bo is blue. They have a match in each of two rounds, and Ann has a score in the first.
struct EventTest {
    // Members are initialized in the order of their declaration, and each step needs the ones
    // before: the event names Ann and Bo, and the rounds need the event's path. Don't reorder
    // them. doctest builds the fixture anew for each test and each run of a subcase, so all of
    // them start from this state.
    TestClient Ann = NewGolfer();
    TestClient Bo = NewGolfer();
    TestClient Cy = NewGolfer();
    std::string Event = PathOf(Ann.Send("PATCH", "3/game/-1",
        fmt::format(R"({{"Name":"Cup","TournamentType":"rvb","SuperTeams":[{{"Id":1}},{{"Id":2}}],"Players":[
            {{"UserId":{},"Hcp":-10,"SuperTeam":{{"Id":1}}}},{{"UserId":{},"Hcp":-10,"SuperTeam":{{"Id":2}}}}]}})",
            Ann.UserId, Bo.UserId)));
    std::string Begun = AddRound(-10, /*hasScore=*/true);
    std::string Coming = AddRound(-20, /*hasScore=*/false);

    // Static, so that tests without the fixture can use it too. A refused game ends the test here,
    // before anything is done with a path that leads nowhere.
    static std::string PathOf(TestAnswer const& game)
    {
        REQUIRE(game.Status == 200);
        return "3/game/" + std::to_string(Integer(game.Data, "Id"));
    }

    std::string AddRound(int id, bool hasScore) const
    {
        // The request refers to its own parts by negative ids: for -10 the game is -10, its round
        // -11 and its match -12. The score must therefore name round -11, as the real id is only
        // known from the answer. Callers keep their ids ten apart so that these don't overlap.
        auto const score =
            fmt::format(R"({{"RoundId":{},"HoleNumber":1,"UserId":{},"Strokes":4}})", id - 1, Ann.UserId);
        return PathOf(Ann.Send("POST", Event + "/children",
            fmt::format(R"({{"Id":{0},"Rounds":[{{"Id":{1},"CourseId":1001,"StartTime":"2999-06-01T06:00:00+00:00"}}],
                "Groups":[{{"Id":{2},"RoundId":{1},"Players":[{{"UserId":{3},"Hcp":-10}},{{"UserId":{4},"Hcp":-10}}]}}],
                "PlayedHoles":[{5}]}})",
                id, id - 1, id - 2, Ann.UserId, Bo.UserId, hasScore ? score : "")));
    }

    // Fetches the event, lets the change edit its list of players in place and sends the whole
    // event back. The list keeps its order, with Ann at 0, Bo at 1 and newcomers at the end, and
    // several tests address players by these positions.
    template<typename Change>
    Json ChangePlayers(Change change) const
    {
        Json event = Ann.Get(Event).Data;
        change(EditList(event.as_object(), "Players"));
        TestAnswer const answer = Ann.Send("PATCH", Event, boost::json::serialize(event));
        REQUIRE(answer.Status == 200);
        return answer.Data;
    }

    Json Player(std::string const& game, TestClient const& who) const
    {
        return PlayerIn(Ann.Get(game).Data, who.UserId);
    }
    Json Side(std::string const& game, TestClient const& who) const { return Member(Player(game, who), "SuperTeam"); }
    // The golfer's entry in the round's first match, whereas Player gives the one in the game's
    // own list. A golfer can have the latter without the former. The game must have a group, or
    // at(0) throws, so this isn't for the event itself.
    Json Place(std::string const& game, TestClient const& who) const
    {
        return PlayerIn(List(Ann.Get(game).Data, "Groups").at(0), who.UserId);
    }
};

}

TEST_CASE("An event stays among its creator's ongoing rounds until they play in a round of it")
{
    TestClient const ann = NewGolfer();
    auto const ongoing = [&] { return ann.Get("2/user/me/ongoingrounds").Data.as_array(); };
    // In a Red-vs-Blue event, each round is a game.
    for (auto const& [id, content, method, path] :
        {std::tuple(-1, R"("TournamentType":"rvb","SuperTeams":[{"Id":1},{"Id":2}])", "POST", "/children"),
            std::tuple(-2, R"("TournamentType":"user")", "PATCH", "")}) {
        CAPTURE(id);
        std::string const event = EventTest::PathOf(ann.Send("PATCH", fmt::format("3/game/{}", id),
            fmt::format(R"({{"Name":"Cup","Players":[{{"UserId":{}}}],{}}})", ann.UserId, content)));
        REQUIRE(ongoing().size() == 1);
        CHECK("3/game/" + std::to_string(Integer(ongoing().at(0), "EventId")) == event);
        TestAnswer const answer = ann.Send(method, event + path,
            fmt::format(R"({{"Id":{},"Rounds":[{{"Id":{},"CourseId":1001,"StartTime":"2999-06-01T06:00:00+00:00"}}]}})",
                id - 10, id - 20));
        REQUIRE(answer.Status == 200);
        CHECK(ongoing().empty()); // It is among the upcoming ones.
        // Ann only stops playing; she remains the organiser.
        ann.Send("PATCH", event, fmt::format(R"({{"Players":[{{"UserId":{},"IsDeleted":true}}]}})", ann.UserId));
        REQUIRE(ongoing().size() == 1); // An organiser who doesn't play finds it nowhere else.
        CHECK(!Text(ongoing().at(0), "CourseName").empty());
        // Otherwise the next turn would find this event as well, and its checks for a single
        // ongoing one would fail.
        ann.Send("DELETE", event);
    }
}

TEST_CASE_FIXTURE(EventTest, "Who joins a Red-vs-Blue event later can be placed in its rounds")
{
    Json const answer = ChangePlayers([&](JsonArray& players) {
        players.push_back(JsonObject{{"UserId", Cy.UserId}, {"SuperTeam", JsonObject{{"Id", 2}}}});
    });
    // A newcomer's side even reaches the round that has a score.
    CHECK(Integer(Side(Begun, Cy), "Id") == 2);
    CHECK(Integer(Side(Coming, Cy), "Id") == 2);
    CHECK(Place(Coming, Bo).is_object());
    // The version in the answer must be the one the rounds report for their parent, so it has to
    // include whatever passing the change on to them did.
    CHECK(Integer(answer, "ConfigVersion") == Integer(Member(Ann.Get(Coming).Data, "Parent"), "ConfigVersion"));

    // These flags sum up the event's rounds: Ann has her score in Begun, Bo is in the matches but
    // has no score, and Cy has a side but no match yet.
    CHECK(Flag(Side(Event, Ann), "PlayerHasResultsEntered"));
    CHECK(!Flag(Side(Event, Bo), "PlayerHasResultsEntered"));
    CHECK(Flag(Side(Event, Bo), "PlayerIsGrouped"));
    CHECK(!Flag(Side(Event, Cy), "PlayerIsGrouped"));
}

TEST_CASE_FIXTURE(EventTest, "Only its organiser adds a round to an event, or changes the matches")
{
    for (auto const& game : {Event, Begun, Coming}) {
        // The server answers 200 although it ignores the emptied lists, so only reading the game
        // back shows that nothing was lost. The event itself has no groups; the matches belong to
        // its rounds.
        REQUIRE(Bo.Send("PATCH", game, R"({"Players":[],"Groups":[]})").Status == 200);
        CHECK(List(Ann.Get(game).Data, "Players").size() == 2);
        CHECK(List(Ann.Get(game).Data, "Groups").size() == (game == Event ? 0 : 1));
    }
    char const* const round = R"({"Id":-30,"Rounds":[{"Id":-31,"CourseId":1001}]})";
    CHECK(Bo.Send("POST", Event + "/children", round).Status == 403);
    CHECK(Ann.Send("POST", Event + "/children", round).Status == 200);
}

TEST_CASE_FIXTURE(EventTest, "The rounds of an event stand in the order in which they are played, and bear its name")
{
    // Created last but played in 2020, so it has to move ahead of the two rounds of 2999.
    Json const first =
        Ann.Send("POST", Event + "/children",
               R"({"Id":-30,"Rounds":[{"Id":-31,"CourseId":1001,"StartTime":"2020-06-01T06:00:00+00:00"}]})")
            .Data;
    JsonArray const& children = List(Ann.Get(Event).Data, "Children");
    REQUIRE(children.size() == 3);
    CHECK(Integer(children.at(0), "Id") == Integer(first, "Id"));
    // Begun and Coming start at the same moment and keep the order in which they were added, which
    // makes Coming the third.
    CHECK(Integer(List(Ann.Get(Coming).Data, "Rounds").at(0), "Order") == 3);
    CHECK(Text(Ann.Get(Coming).Data, "Name").ends_with(" Round 3"));
    REQUIRE(Ann.Send("PATCH", Event, R"({"Name":"Autumn Cup"})").Status == 200);
    CHECK(Text(Ann.Get(Coming).Data, "Name") == "Autumn Cup Round 3");

    std::string const path = "3/game/" + std::to_string(Integer(first, "Id"));
    Json moved = Ann.Get(path).Data;
    // July 2999 lies after the June of the others, so this round goes from first to last and
    // Coming moves up from 3 to 2. Once Begun is deleted, Coming is 1.
    EditList(moved.as_object(), "Rounds").at(0).as_object()["StartTime"] = "2999-07-01T06:00:00+00:00";
    REQUIRE(Ann.Send("PATCH", path, boost::json::serialize(moved)).Status == 200);
    CHECK(Text(Ann.Get(Coming).Data, "Name") == "Autumn Cup Round 2");
    REQUIRE(Ann.Send("DELETE", Begun).Status == 200);
    CHECK(Text(Ann.Get(Coming).Data, "Name") == "Autumn Cup Round 1");
}

TEST_CASE_FIXTURE(EventTest, "A substitute who gets a side during a round can be placed there")
{
    ChangePlayers([&](JsonArray& players) { players.push_back(JsonObject{{"UserId", Cy.UserId}}); });
    for (int const side : {1, 2}) {
        // Cy was added last, so back() is their entry.
        ChangePlayers([&](JsonArray& players) { players.back().as_object()["SuperTeam"] = JsonObject{{"Id", side}}; });
        CHECK(Integer(Side(Begun, Cy), "Id") == 1); // As the event has scores, the first choice stays.
    }
}

TEST_CASE_FIXTURE(EventTest, "A change of an event's player reaches the rounds that have no scores yet")
{
    SUBCASE("another side, which they only get before the first score")
    {
        // Refused at first, because Begun has a score. With Begun deleted, the event has none, and
        // the same change goes through.
        ChangePlayers([](JsonArray& players) { players.at(1).at("SuperTeam").at("Id") = 1; });
        CHECK(Integer(Side(Coming, Bo), "Id") == 2);
        REQUIRE(Ann.Send("DELETE", Begun).Status == 200);
        ChangePlayers([](JsonArray& players) { players.at(1).at("SuperTeam").at("Id") = 1; });
        CHECK(Integer(Side(Coming, Bo), "Id") == 1);
        // Changing sides costs Bo the place in the match, as it was given to a player of the other
        // side.
        CHECK(Place(Coming, Bo).is_null());
        // The checks at the end read Begun, which no longer exists here.
        return;
    }
    SUBCASE("another handicap")
    {
        ChangePlayers([](JsonArray& players) { players.at(1).at("Hcp") = -12.5; });
        CHECK(Real(Place(Coming, Bo), "Hcp") == -12.5);
    }
    SUBCASE("removed")
    {
        ChangePlayers([](JsonArray& players) { players.at(1).as_object()["IsDeleted"] = true; });
        CHECK(Player(Coming, Bo).is_null());
        CHECK(Place(Coming, Bo).is_null());
    }
    // Shared by the last two subcases: the change must touch neither Ann's place nor anything in
    // the round with a score, where Bo keeps side 2 and handicap -10.
    CHECK(Place(Coming, Ann).is_object());
    CHECK(Integer(Side(Begun, Bo), "Id") == 2);
    CHECK(Real(Place(Begun, Bo), "Hcp") == -10);
}

TEST_CASE_FIXTURE(EventTest, "Who leaves a Red-vs-Blue event leaves its rounds without scores")
{
    // substr(2) drops the leading "3/", so "3/game/12" gives "3/user/5/game/12" for golfer 5.
    REQUIRE(Bo.Send("DELETE", fmt::format("3/user/{}/{}", Bo.UserId, Event.substr(2))).Status == 200);
    for (std::string const& game : {Event, Coming}) {
        CHECK(Player(game, Bo).is_null());
        CHECK(Player(game, Ann).is_object());
    }
    // Bo has no score of their own; Ann's is enough to keep the match as it was.
    CHECK(Place(Begun, Bo).is_object());
}

TEST_CASE_FIXTURE(EventTest, "Two phones that fill a match at once leave one player in each slot, and one team")
{
    // Ann and Cy are now red and Bo is blue, which the subcase about singles relies on.
    ChangePlayers([&](JsonArray& players) {
        players.push_back(JsonObject{{"UserId", Cy.UserId}, {"SuperTeam", JsonObject{{"Id", 1}}}});
    });
    // Two empty matches and a team without players, so that phones can compete for slots, for
    // matches and for the team.
    std::string const round = PathOf(Ann.Send("POST", Event + "/children",
        R"({"Id":-30,"Rounds":[{"Id":-31,"CourseId":1001,"StartTime":"2999-06-01T06:00:00+00:00"}],
            "Groups":[{"Id":-32,"RoundId":-31,"Players":[]},{"Id":-33,"RoundId":-31,"Players":[]}],
            "Teams":[{"Id":-34}]})"));
    Json const empty = Ann.Get(round).Data;
    int64_t const freeTeam = Integer(List(empty, "Teams").at(0), "Id");

    struct Move {
        TestClient const& Who;
        size_t Group;
        int Slot;
    };
    // Each call starts from empty and not from the server's present state, as a phone does that
    // hasn't heard of the other's change. A placement takes two edits: the slot in the match, and
    // the team in the game's list of players. By default the phone brings a new team, and both
    // phones call theirs -40, so the server must not take that id for one and the same team by
    // itself.
    auto const send = [&](std::vector<Move> const& moves, int64_t teamId = -40) {
        Json game = empty;
        if (teamId < 0)
            EditList(game.as_object(), "Teams").push_back(JsonObject{{"Id", teamId}});
        for (auto const& [who, group, slot] : moves) {
            EditList(EditList(game.as_object(), "Groups").at(group).as_object(), "Players")
                .push_back(JsonObject{{"UserId", who.UserId}, {"Order", slot}});
            FindItem(EditList(game.as_object(), "Players"), "UserId", who.UserId)->as_object()["Team"] =
                JsonObject{{"Id", teamId}, {"Order", slot}};
        }
        TestAnswer const answer = AnotherPhoneOf(Ann).Send("PATCH", round, boost::json::serialize(game));
        REQUIRE(answer.Status == 200);
        return answer.Data;
    };
    // A golfer who isn't in the match gives 0, which can't be mistaken for a slot, as those begin
    // at 1.
    auto const slotOf = [](Json const& game, TestClient const& who, size_t group) {
        return Integer(PlayerIn(List(game, "Groups").at(group), who.UserId), "Order");
    };
    auto const teamOf = [](Json const& game, TestClient const& who) {
        return Integer(Member(PlayerIn(game, who.UserId), "Team"), "Id");
    };

    SUBCASE("Each adds one side")
    {
        send({{Ann, 0, 3}});
        // Bo's phone knows nothing of Ann's place, and its silence must not remove her. Slots 3
        // and 4 belong together, so the two new teams have to become one.
        Json const game = send({{Bo, 0, 4}});
        CHECK(slotOf(game, Ann, 0) == 3);
        CHECK(slotOf(game, Bo, 0) == 4);
        CHECK(teamOf(game, Ann) != 0);
        CHECK(teamOf(game, Ann) == teamOf(game, Bo));
    }
    SUBCASE("Each begins a match, with the team that was free")
    {
        send({{Ann, 0, 1}}, freeTeam);
        // Slots 1 and 4 belong to different matches, but both phones claimed the same free team.
        // One of them has to end up with another.
        Json const game = send({{Bo, 0, 4}}, freeTeam);
        CHECK(teamOf(game, Ann) != 0);
        CHECK(teamOf(game, Bo) != 0);
        CHECK(teamOf(game, Ann) != teamOf(game, Bo));
    }
    SUBCASE("Both fill one slot")
    {
        send({{Ann, 0, 3}, {Bo, 0, 4}});
        // The later phone wins: Cy takes slot 3 from Ann, who loses both slot and team, and joins
        // the team that Bo is already in.
        Json const game = send({{Cy, 0, 3}});
        CHECK(slotOf(game, Ann, 0) == 0);
        CHECK(teamOf(game, Ann) == 0);
        CHECK(slotOf(game, Cy, 0) == 3);
        CHECK(teamOf(game, Cy) != 0);
        CHECK(teamOf(game, Cy) == teamOf(game, Bo));
    }
    SUBCASE("Both fill one slot of a match without an opponent, whose team may have scores")
    {
        // Ann is alone in her team, so replacing her leaves it empty for a moment. It must still
        // be reused, because scores may hang on its id.
        int64_t const former = teamOf(send({{Ann, 0, 3}}), Ann);
        CHECK(teamOf(send({{Cy, 0, 3}}), Cy) == former);
    }
    SUBCASE("Both move somebody into one slot")
    {
        send({{Ann, 0, 1}, {Bo, 0, 2}, {Cy, 0, 3}});
        Json const former = Ann.Get(round).Data;
        // Both moves start from former, with Ann in 1 and Cy in 3. Ann goes to 4 first; then Cy's
        // phone claims 4 while still showing Ann in 1. She ends up without a slot and doesn't go
        // back to 1.
        auto const move = [&](TestClient const& who) {
            Json game = former;
            JsonObject& group = EditList(game.as_object(), "Groups").at(0).as_object();
            FindItem(EditList(group, "Players"), "UserId", who.UserId)->as_object()["Order"] = 4;
            return AnotherPhoneOf(Ann).Send("PATCH", round, boost::json::serialize(game)).Data;
        };
        move(Ann);
        Json const game = move(Cy);
        CHECK(slotOf(game, Cy, 0) == 4);
        CHECK(slotOf(game, Ann, 0) == 0);
    }
    SUBCASE("One makes a pair for a round that the other changes to singles")
    {
        Json singles = empty;
        singles.at("Rounds").at(0).as_object()["PrimaryGame"] = 23;
        REQUIRE(AnotherPhoneOf(Ann).Send("PATCH", round, boost::json::serialize(singles)).Status == 200);
        // This phone still has the round as it was before the change to singles, and sends two red
        // players as partners. Only the first of them can stay.
        Json const game = send({{Ann, 0, 1}, {Cy, 0, 2}});
        CHECK(slotOf(game, Ann, 0) == 1);
        CHECK(slotOf(game, Cy, 0) == 0); // Red, too.
        CHECK(teamOf(game, Cy) == 0);
    }
    SUBCASE("One places a golfer whom the other removes from the event")
    {
        ChangePlayers(
            [&](JsonArray& players) { FindItem(players, "UserId", Cy.UserId)->as_object()["IsDeleted"] = true; });
        // Still lists Cy as a player, since empty dates from before the removal. That must not
        // bring them back into the round.
        Json const game = send({{Cy, 0, 3}});
        CHECK(PlayerIn(game, Cy.UserId).is_null());
        CHECK(slotOf(game, Cy, 0) == 0);
    }
    SUBCASE("One ends the round before the other's swap arrives")
    {
        send({{Ann, 0, 1}, {Bo, 0, 2}, {Cy, 0, 3}});
        Json const played = Ann.Get(round).Data;
        int64_t const roundId = Integer(List(played, "Rounds").at(0), "Id");
        REQUIRE(Ann.Send("PATCH", round + "/playedholes",
                       fmt::format(R"([{{"RoundId":{},"HoleNumber":1,"UserId":{},"Strokes":4}}])", roundId, Ann.UserId))
                    .Status
            == 200);
        // Edits the first item of the given list in a copy of played, so the second change doesn't
        // know about the first.
        auto const change = [&](char const* list, auto edit) {
            Json game = played;
            edit(EditList(game.as_object(), list).at(0).as_object());
            return AnotherPhoneOf(Ann).Send("PATCH", round, boost::json::serialize(game)).Data;
        };
        change("Rounds", [](JsonObject& it) { it["IsCompleted"] = true; });
        // Asks for Ann in 3 and Cy in 1. As the round has ended by then, both stay where they
        // were, and no team may be added on the way.
        Json const game = change("Groups", [&](JsonObject& group) {
            for (auto const& [who, slot] : {std::pair(&Ann, 3), {&Cy, 1}})
                FindItem(EditList(group, "Players"), "UserId", who->UserId)->as_object()["Order"] = slot;
        });
        CHECK(slotOf(game, Ann, 0) == 1);
        CHECK(slotOf(game, Cy, 0) == 3);
        CHECK(List(game, "Teams").size() == List(played, "Teams").size());
    }
    SUBCASE("Both place one golfer")
    {
        send({{Ann, 0, 3}, {Bo, 0, 4}});
        // The later place wins, and a golfer can't be in two matches, so Ann leaves the first one
        // and the team she shared with Bo.
        Json const game = send({{Ann, 1, 1}});
        CHECK(slotOf(game, Ann, 0) == 0);
        CHECK(slotOf(game, Ann, 1) == 1);
        CHECK(teamOf(game, Ann) != teamOf(game, Bo));
    }
}

TEST_CASE_FIXTURE(EventTest, "An event's played rounds get the same new organiser, though others have left it since")
{
    // Bo leaves the event but stays in Begun, which has a score. A new organiser chosen for each
    // game by itself could therefore be Bo there and Cy elsewhere.
    ChangePlayers([&](JsonArray& players) {
        FindItem(players, "UserId", Bo.UserId)->as_object()["IsDeleted"] = true;
        players.push_back(JsonObject{{"UserId", Cy.UserId}, {"Hcp", -10}, {"SuperTeam", JsonObject{{"Id", 2}}}});
    });
    REQUIRE(!Player(Begun, Bo).is_null());
    REQUIRE(Ann.Send("DELETE", "2/user/me").Status == 200);
    // Ann's account is gone, so Cy has to do the reading.
    for (std::string const& game : {Event, Begun, Coming})
        CHECK(Integer(Cy.Get(game).Data, "CreatorId") == Cy.UserId);
}
