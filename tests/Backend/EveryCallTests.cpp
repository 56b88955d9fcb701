/*
 * Runs the server's calls in-process against a prepared world and checks who may read or change
 * what. The tests walk the list that the server itself gives of its calls, so a newly registered
 * call is tried without being named here, and in some tests it fails until it is put in a set of
 * exceptions or attempts. A call is a pattern such as "GET 3/game/{game}"; a test first fills
 * Private and Public with values for the placeholders, then sends the patterns under the tokens of
 * different golfers. Each test case gets a new fixture with its own database, so changes made in
 * one don't reach another, but within a test the order of calls matters.
 */
#include <algorithm>
#include <map>
#include <set>

#include <doctest/doctest.h>
#include <fmt/format.h>

#include "Backend/Api.h"
#include "Backend/Secrets.h"
#include "Backend/Server.h"
#include "Backend/SteeredClock.h"
#include "Backend/Time.h"
#include "Backend/World.h"
#include "Core/Log.h"
#include "Core/TemporaryFolder.h"

using namespace Lark::Backend;

namespace {

// All that needs no login. A new call belongs here only on purpose.
std::set<std::string> const OpenCalls = {"GET 2/settings", "GET 2/countries", "GET 2/courses", "GET 2/course/{course}",
    "GET 2/clubs", "GET 2/club/{club}", "POST 2/login", "POST 2/login/{provider}", "POST 2/register",
    "POST 2/register/{provider}", "POST 2/validateemail", "POST 2/resetpassword", "GET gateway/meta/v1/ping",
    "POST v2/requests.json"};

// The whole server without its ports, and what Nora keeps to herself in it.
struct Callers {
    // The members at the end of the struct are ready by now, so the database can be filled before
    // the first call is handled.
    Callers()
    {
        PrepareWorld(Db, FindWorldFolder());
        AddAllCalls(Calls);
    }
    // This body runs before the members are destroyed. The clock and the log sink are shared by
    // the whole process, so a steered clock or the silent sink would otherwise leak into the next
    // test case.
    ~Callers()
    {
        SteerClock({});
        Lark::Log::SetSink(FormerSink);
    }

    // Fills in the placeholders on its own copy of the call and hands the request straight to the
    // handler. With "{game}" set to 12 in Private, "GET 3/game/{game}" becomes method "GET" and
    // target "3/game/12". An empty token stands for a caller without a login.
    HttpAnswer Send(std::string call, std::string const& token, std::string const& body = "{}")
    {
        // The search begins anew after each replacement, so a value put in must not contain a
        // brace itself. Private wins over Public, and a placeholder that neither knows becomes
        // "1", so that each pattern yields a complete target.
        for (size_t start; (start = call.find('{')) != call.npos;) {
            size_t const length = call.find('}', start) + 1 - start;
            std::string const name = call.substr(start, length);
            call.replace(start, length,
                Private.contains(name)      ? Private[name]
                    : Public.contains(name) ? Public[name]
                                            : "1");
        }
        size_t const space = call.find(' ');
        // The content type follows from the first character: "{" or "[" means JSON, while all
        // else, an empty body included, goes as a form. That is how SignIn can post
        // "account=...&password=...".
        bool const isJson = body.find_first_of("{[") == 0;
        return Calls.Handle({call.substr(0, space), call.substr(space + 1),
            isJson ? "application/json" : "application/x-www-form-urlencoded", token, body});
    }

    // For steps that a test builds on: a status other than 200 ends the test case at once and
    // shows the body. Calls that are expected to be refused go through Send instead.
    Json Do(std::string const& call, std::string const& token, std::string const& body)
    {
        HttpAnswer const answer = Send(call, token, body);
        REQUIRE_MESSAGE(answer.Status == 200, answer.Body);
        return Member(Parse(answer.Body), "Data");
    }

    // All golfers of the world share the one password in world.json. The result holds the "UserId"
    // and the "AccessToken" that the tests go on with.
    Json SignIn(std::string const& golfer)
    {
        std::string const password = Text(ReadWorldFile(FindWorldFolder(), "world.json"), "Password");
        return Do("POST 2/login", "", "account=" + golfer + "@lark.example&password=" + password);
    }

    // Members are initialised in the order of declaration, so this one comes first to silence the
    // log before the database and the calls are set up. It keeps the former sink for the
    // destructor.
    Lark::Log::Sink FormerSink = Lark::Log::SetSink([](Lark::LogLevel, std::string_view) {});
    Lark::Testing::TemporaryFolder Folder;
    // It lies in Folder and must be declared after it: destruction goes backwards, so the database
    // is closed before its folder goes away.
    Database Db{Folder.Path + "/server.db"};
    Api Calls{Db, {.DataFolder = Folder.Path, .ResourceFolder = FindWorldFolder()}, [](auto const&...) {}};
    // The keys are placeholders with their braces, such as "{game}". Apart from giving values to
    // Send, they tell some tests which calls touch something private: those whose pattern contains
    // one of the keys.
    std::map<std::string, std::string> Private;
    std::map<std::string, std::string> Public;
};

// A function of its own so that it can serve as the projection of std::ranges::count.
int64_t IdOfPlayer(Json const& player) { return Integer(player, "UserId"); }

}

// Each call is sent without a login, then with the token of a golfer who has no part in the
// private things of another. The world must hold a private round, a message and a goal of hers, or
// there would be nothing to keep from him.
TEST_CASE_FIXTURE(Callers, "Every call needs a login, and keeps a stranger from what is private")
{
    Json const nora = SignIn("nora.lindqvist");
    int64_t const noraId = Integer(nora, "UserId");
    std::string const token = Text(SignIn("mikko.rantanen"), "AccessToken"); // He is linked to a federation.

    Row const round = Db.SelectOne(
        "SELECT GameId, RoundId FROM GameRounds JOIN Games ON Id = GameId WHERE IsPrivate AND CreatorId = ?", noraId);
    Row const message = Db.SelectOne("SELECT Id, ConversationId FROM Messages WHERE SenderId = ?", noraId);
    // The inner parentheses are needed, as doctest can't take apart an expression with && in it.
    REQUIRE((round && message));
    Private = {{"{game}", round.Text("GameId")}, {"{round}", round.Text("RoundId")}, {"{message}", message.Text("Id")},
        {"{conversation}", message.Text("ConversationId")},
        {"{goal}", Db.SelectText("SELECT Id FROM Goals WHERE UserId = ?", noraId)}};
    // The post has to exist before its number can be looked up, and the call itself needs
    // "{round}" from Private, so this can't move further up.
    Do("POST 3/round/{round}/feed", Text(nora, "AccessToken"), R"({"Body":"Between us"})");
    Private["{post}"] = Db.SelectText("SELECT Id FROM Posts WHERE Body = 'Between us'");
    Public = {{"{user}", std::to_string(noraId)}, {"{course}", "1001"}, {"{provider}", "uhs"}};

    for (std::string const& call : Calls.ListCalls()) {
        if (call.find(" static/") != call.npos)
            continue; // See the next test.
        CAPTURE(call);
        auto const names = [&](std::string const& value) { return call.find(value) != call.npos; };

        // First "{me}" is the number of the other golfer, so that a call with his token is an
        // attempt to act as her.
        Public["{me}"] = std::to_string(noraId);
        HttpAnswer const ofNobody = Send(call, "");
        // Compares two truths, so it fails both ways: when a call outside OpenCalls answers
        // without a login, and when one in OpenCalls begins to ask for it.
        CHECK((ofNobody.Body.find("Invalid session") == std::string::npos) == OpenCalls.contains(call));
        if (names("{me}"))
            CHECK(Send(call, token).Status == 403);

        // From here on he speaks for himself. A refusal now comes from the private thing in the
        // path and no longer from a foreign "{me}".
        Public["{me}"] = "me";
        if (std::ranges::any_of(Private, [&](auto const& value) { return names(value.first); })) {
            HttpAnswer const answer = Send(call, token);
            // Either status will do: the call may say that it is forbidden or act as if the thing
            // weren't there. A 200 or a 500 fails.
            CHECK_MESSAGE(
                (answer.Status == 403 || answer.Status == 404), answer.Status, " ", answer.Body.substr(0, 200));
        }
    }
}

// Here the caller owns the round, the message and the goal, so that requests aren't turned away
// for lack of rights before the bodies are read. A refusal is fine as an answer, a failure of the
// server is not.
TEST_CASE_FIXTURE(Callers, "Every call survives records whose members are of another kind")
{
    Json const nora = SignIn("nora.lindqvist");
    std::string const token = Text(nora, "AccessToken");
    Row const round =
        Db.SelectOne("SELECT GameId, RoundId FROM GameRounds JOIN Games ON Id = GameId WHERE CreatorId = ?",
            Integer(nora, "UserId"));
    Row const message =
        Db.SelectOne("SELECT Id, ConversationId FROM Messages WHERE SenderId = ?", Integer(nora, "UserId"));
    Private = {{"{game}", round.Text("GameId")}, {"{round}", round.Text("RoundId")}, {"{message}", message.Text("Id")},
        {"{conversation}", message.Text("ConversationId")},
        {"{goal}", Db.SelectText("SELECT Id FROM Goals WHERE UserId = ?", Integer(nora, "UserId"))}};
    Public = {{"{user}", "1002"}, {"{course}", "1001"}, {"{provider}", "uhs"}, {"{me}", "me"}, {"{type}", "User"}};

    // First come whole bodies of the wrong shape, then two for each odd value below: with 8 values
    // that makes 4 + 16 = 20 bodies for each call.
    std::vector<std::string> bodies{"[7]", "[null]", "[[]]", "{}"};
    // The last two are numbers that don't fit a signed 64-bit integer: 1e300 is far too big, and
    // 18446744073709551615 is 2^64 - 1.
    for (char const* odd :
        {"7", "[7]", "[null]", R"({"Id":[]})", R"("odd")", "null", "1e300", "18446744073709551615"}) {
        // The reference holds only until the vector grows again, which is at the push_back below.
        // Every name gets the same odd value: for 7 the body begins with {"Id":7,"Name":7.
        std::string& body = bodies.emplace_back("{");
        for (char const* name : {"Id", "Name", "Type", "Body", "Title", "Note", "Reason", "Action", "MemberRefs",
                 "Players", "PlayerIds", "Rounds", "Groups", "Teams", "PlayedHoles", "ContestResults", "Token",
                 "Ratings", "Chips", "Comment", "Overall", "StartProgress", "StartedAt", "context", "achievementTypes",
                 "courseId", "startTime", "Distance", "ReplyToId", "Deeplink", "OldPassword", "NewPassword",
                 "ConfigVersion", "firstName", "Hcp", "NotificationSettings"})
            body += std::string(body.size() > 1 ? "," : "") + '"' + name + "\":" + odd;
        // Closes the object in place first, so the list has it both bare and as the sole element
        // of an array. The argument is complete before the vector grows, so body is still valid
        // when it is read.
        bodies.push_back("[" + (body += "}") + "]");
    }
    for (std::string const& call : Calls.ListCalls()) {
        // Deleting would take away the records that later calls work on, and a logout would end
        // the session whose token is used throughout.
        if (call.starts_with("GET") || call.starts_with("DELETE") || call.ends_with("logout"))
            continue;
        for (std::string const& body : bodies) {
            CAPTURE(call);
            CAPTURE(body.substr(0, 40));
            CHECK(Send(call, token, body).Status < 500);
        }
    }
    // The odd bodies went into the golfer's own records too, so this makes sure that the session
    // still works after all of them.
    CHECK(Send("GET 2/sessioninfo", token).Status == 200);
}

// Takes three passes over one state of the game: the player tries what only the organiser may do,
// then every other changing call on the game, and at last the organiser does the first list. The
// last pass shows that those requests do have an effect when they are allowed.
TEST_CASE_FIXTURE(Callers, "No call lets a player of an organiser's game change what isn't theirs in it")
{
    std::string const player = Text(SignIn("nora.lindqvist"), "AccessToken");
    std::string const organiser = Text(SignIn("harbour.golfweek"), "AccessToken");
    int64_t const playerId = Calls.UserOf(player);
    int64_t const gameId = Db.SelectInt("SELECT Id FROM Games WHERE json_extract(Record, '$.Name') = 'Harbour Open'");
    Json const game = Parse(Db.SelectText("SELECT Record FROM Games WHERE Id = ?", gameId));
    int64_t const roundId = Integer(List(game, "Rounds").at(0), "Id");
    // Ends up as the last group without the player. The other golfer is taken from it, so he is
    // surely not a partner in her own group.
    Json otherGroup;
    for (Json const& group : List(game, "Groups")) {
        if (std::ranges::count(List(group, "Players"), playerId, IdOfPlayer) == 0)
            otherGroup = group;
    }
    int64_t const otherId = IdOfPlayer(List(otherGroup, "Players").at(0));
    Public = {{"{me}", "me"}, {"{game}", std::to_string(gameId)}, {"{round}", std::to_string(roundId)},
        {"{group}", std::to_string(Integer(otherGroup, "Id"))}, {"{user}", std::to_string(otherId)},
        {"{provider}", "uhs"}};

    // What the game has of the others.
    auto const others = [&] {
        std::string const stored = Db.SelectText("SELECT Record FROM Games WHERE Id = ?", gameId);
        // An empty text means that the game is gone. It differs from every former state, so a
        // deletion counts as a change.
        if (stored.empty())
            return stored;
        Json record = Parse(stored);
        // Left out so that something which the player may do doesn't count as a change to the
        // others merely because the version moves.
        record.as_object().erase("ConfigVersion");
        // Drops the player's own entry from "Players". It must be applied to the game and to each
        // group, as she is listed in both.
        auto const forget = [&](JsonObject& holder) {
            JsonArray players;
            for (Json const& entry : List(holder, "Players")) {
                if (IdOfPlayer(entry) != playerId)
                    players.push_back(entry);
            }
            holder["Players"] = players;
        };
        forget(record.as_object());
        for (Json& group : EditList(record.as_object(), "Groups"))
            forget(group.as_object());
        // Results and verifications are kept outside the record, so they are added to the text. Of
        // the results, the player's own are left out; the verifications of the round all count.
        return boost::json::serialize(record)
            + Db.SelectText(
                "SELECT group_concat(Record) FROM GameResults WHERE GameId = ? AND UserId <> ?", gameId, playerId)
            + Db.SelectText("SELECT group_concat(PlayerId) FROM Verifications WHERE RoundId = ?", roundId);
    };

    // A result of 9 strokes for the other golfer. The attempts use hole 1 and hole 2 in turn,
    // since the same hole sent twice would change nothing the second time, and the organiser's
    // pass expects a change from each.
    auto const result = [&](int hole) {
        return fmt::format(R"([{{"RoundId":{},"HoleNumber":{},"UserId":{},"PlayerId":{},"Strokes":9,"Value":9}}])",
            roundId, hole, otherId, otherId);
    };
    // Query is apart from Call so that Call stays equal to the pattern in the server's list, by
    // which the second pass finds out what has been tried already.
    struct Attempt {
        char const* Call;
        std::string Body = "{}";
        char const* Query = "";
    };
    // The organiser can do all this.
    std::vector<Attempt> const attempts = {
        {"PATCH 3/game/{game}", R"({"Name":"Mine"})"},
        {"PATCH 3/game/{game}", R"({"PlayedHoles":)" + result(1) + "}"},
        {"PATCH 3/game/{game}/playedholes", result(2)},
        {"PATCH 2/game/{game}/contestresults", result(1)},
        {"POST 3/round/{round}/verify-scores", fmt::format(R"({{"PlayerIds":[{}]}})", otherId)},
        {"POST 2/game/{game}/user/{user}/refreshhcps", "{}", "?hcp=-54"},
        {"POST 2/game/{game}/refreshhcps"},
        {"POST 3/game/{game}/round/{round}/group/{group}/close"},
        {"DELETE 3/game/{game}"},
    };
    // These are about the caller, or about what is said of the game.
    std::set<std::string> const ownCalls = {"DELETE 2/user/{me}/round/{round}",
        "PUT 2/user/{me}/round/{round}/hcp/status/{provider}", "DELETE 2/user/{me}/round/{round}/hcp/status",
        "POST 2/user/{me}/round/{round}/hcp/submit/{provider}", "POST 2/user/{me}/game/{game}/measure",
        "POST 3/round/{round}/feed", "PUT 3/game/{game}/conversation", "PUT 3/game/{game}/conversation/join/{me}",
        "POST 3/game/{game}/children", "DELETE 3/user/{me}/game/{game}"};

    // Taken once, before the player does anything. The player's passes compare with this same
    // text, so even a change that comes about step by step is noticed.
    std::string const before = others();
    for (Attempt const& attempt : attempts) {
        CAPTURE(std::string(attempt.Call));
        Send(std::string(attempt.Call) + attempt.Query, player, attempt.Body);
        // The status isn't looked at: a call may accept the request and ignore the part that isn't
        // allowed, as long as nothing of the others changes.
        CHECK(others() == before);
    }
    for (std::string const& call : Calls.ListCalls()) {
        bool const isInside = call.find("{game}") != call.npos || call.find("{round}") != call.npos;
        // Reading changes nothing that is checked here, and the calls in attempts have just been
        // sent with proper bodies.
        if (!isInside || call.starts_with("GET") || std::ranges::count(attempts, call, &Attempt::Call) > 0)
            continue;
        CAPTURE(call);
        // A new call that changes a game or a round fails here until somebody decides whether it
        // belongs in attempts or in ownCalls.
        CHECK(ownCalls.contains(call));
        // The call that takes the player out of the game waits until after the loop. Sent earlier,
        // it could make the later calls fail just because she is no longer in the game.
        if (!call.starts_with("DELETE 3/user"))
            Send(call, player);
        CHECK(others() == before);
    }
    Send("DELETE 3/user/{me}/game/{game}", player);
    CHECK(others() == before);
    // The state is read anew before each attempt, as the changes pile up. Deleting the game comes
    // last in the list, since nothing after it would find the game.
    for (Attempt const& attempt : attempts) {
        CAPTURE(std::string(attempt.Call));
        std::string const former = others();
        Send(std::string(attempt.Call) + attempt.Query, organiser, attempt.Body);
        CHECK(others() != former);
    }
}

// Whatever the golfer does, the answers to these callers stay the same.
TEST_CASE_FIXTURE(Callers, "No call tells a blocked friend or a stranger what a golfer does, but friends hear of it")
{
    // Four callers take part: the golfer who plays, a friend whom she blocks, a stranger who
    // follows her, and a friend who may hear of it all. What she does has the word "secret" in its
    // name or text, which makes it easy to find in an answer.
    std::string const golfer = Text(SignIn("nora.lindqvist"), "AccessToken");
    int64_t const golferId = Calls.UserOf(golfer);
    std::string const blocked = Text(SignIn("henrik.sandell"), "AccessToken");
    std::string const stranger = Text(SignIn("mikko.rantanen"), "AccessToken");
    std::string const friendly = Text(SignIn("maja.forsell"), "AccessToken");
    SteerClock([now = UnixNow()] { return now; }); // Answers tell the time.
    Do("POST 2/user/me/relationship/" + std::to_string(Calls.UserOf(blocked)) + "/block", golfer, "{}");
    // Following has to be refused to the stranger. The row is then written directly, so that the
    // test also covers a follower who isn't a friend.
    std::string const follow = fmt::format("POST 2/user/me/relationship/{}/follow", golferId);
    CHECK(Send(follow, stranger).Status == 403);
    // As if she had been a star.
    Db.Execute(
        "INSERT INTO Relations (UserId, TargetId, IsFollowed) VALUES (?, ?, 1)", Calls.UserOf(stranger), golferId);
    // Anybody may open a public round that they know of. A profile tells all how much there is, and a challenge who is in it.
    std::set<std::string> const openToAll = {"GET 2/user/{user}/extra", "GET 2/challenge/{challenge}/leaderboards"};

    // Plays a full round under a name that can be searched for, and returns the numbers that the
    // server gave to the game and the round. Each game takes three local numbers: the first has -3
    // for the game, -2 for its round and -1 for the group, the next -6, -5 and -4.
    auto play = [&, localId = 0](char const* name, int hoursAgo) mutable {
        localId -= 3;
        Json const game = Do(fmt::format("PATCH 3/game/{}", localId), golfer,
            fmt::format(R"({{"Id":{0},"Name":"{1}","Rounds":[{{"Id":{2},"CourseId":1001,"StartTime":"{3}"}}],
                "Players":[{{"UserId":{4}}}],"Groups":[{{"Id":{5},"RoundId":{2},"Players":[{{"UserId":{4}}}]}}]}})",
                localId, name, localId + 1, ToIso(UnixNow() - hoursAgo * 3600), golferId, localId + 2));
        int64_t const roundId = Integer(List(game, "Rounds").at(0), "Id");
        JsonArray holes;
        for (int hole = 1; hole <= 18; ++hole)
            holes.push_back(
                JsonObject{{"RoundId", roundId}, {"HoleNumber", hole}, {"UserId", golferId}, {"Strokes", 3}});
        Do(fmt::format("PATCH 3/game/{}/playedholes", Integer(game, "Id")), golfer, boost::json::serialize(holes));
        return std::pair(Integer(game, "Id"), roundId);
    };
    auto const [gameId, roundId] = play("First secret", 1);
    Do(fmt::format("POST 3/round/{}/feed", roundId), golfer, R"({"Body":"Second secret"})");
    Do("POST 3/user/me/feed", golfer, R"({"Body":"Third secret"})");

    // The post is the one on the golfer's own feed, not the one about the round. All three things
    // exist before the first answers are collected.
    Private = {{"{game}", std::to_string(gameId)}, {"{round}", std::to_string(roundId)},
        {"{post}", Db.SelectText("SELECT Id FROM Posts WHERE Body = 'Third secret'")}};
    Public = {{"{me}", "me"}, {"{user}", std::to_string(golferId)}, {"{other}", std::to_string(golferId)},
        {"{target}", std::to_string(golferId)}, {"{course}", "1001"}, {"{provider}", "uhs"}};
    // Collects the answer to each reading call by its pattern. Calls that name a game or a round,
    // and those in openToAll, are left out for the stranger only; the blocked friend is asked
    // about them as well.
    auto const ask = [&](std::string const& token) {
        std::map<std::string, std::string> answers;
        for (std::string const& call : Calls.ListCalls()) {
            bool const isOpen =
                openToAll.contains(call) || call.find("{game}") != call.npos || call.find("{round}") != call.npos;
            if (!call.starts_with("GET") || (isOpen && token == stranger))
                continue;
            std::string const body = Send(call, token).Body;
            // What comes from "RequestId" on is no part of the comparison. A body without that
            // word is kept whole, since find then gives npos.
            answers[call] = body.substr(0, body.find("RequestId"));
        }
        return answers;
    };
    std::map<std::string, std::map<std::string, std::string>> before;
    for (std::string const& token : {blocked, stranger})
        before[token] = ask(token);
    // Between the two collections she plays one round that has just begun and one from three days
    // ago, and writes a post, so that both fresh and older activity would show.
    play("Fourth secret", 1);
    play("A finished secret", 72);
    Do("POST 3/user/me/feed", golfer, R"({"Body":"Fifth secret"})");
    for (auto const& [token, answers] : before) {
        CAPTURE((token == blocked));
        for (auto const& [call, answer] : ask(token)) {
            CAPTURE(call);
            CHECK(answer.find("secret") == std::string::npos);
            // Stricter than the search for the word: a count, a date or an order that changes
            // would also give away that she has done something.
            CHECK(answer == answers.at(call));
        }
    }
    // The check the other way round: if a friend saw nothing either, the silence towards the
    // others would prove nothing.
    auto const told = ask(friendly);
    for (char const* call : {"GET 3/user/{me}/socialfeed", "GET 3/user/{user}/feed", "GET 2/user/{user}/rounds",
             "GET 2/user/{me}/community/activity", "GET 3/social/{post}"})
        CHECK_MESSAGE(told.at(call).find("secret") != std::string::npos, std::string(call));
    // Now all methods are tried, not only reading, for each call that names the game, the round or
    // the post.
    for (std::string const& call : Calls.ListCalls()) {
        if (std::ranges::any_of(Private, [&](auto const& value) { return call.find(value.first) != call.npos; })) {
            CAPTURE(call);
            CHECK(Send(call, blocked).Status >= 400);
        }
    }
}

// Follows one game through its changes: public, private, a player taken out and put back, public
// and private again. After the steps, those who should be out try every call on the game with the
// codes they once learned.
TEST_CASE_FIXTURE(Callers, "No call lets in by a former code, or one whom a player has blocked")
{
    std::string const organiser = Text(SignIn("nora.lindqvist"), "AccessToken");
    std::string const removed = Text(SignIn("jonas.ekberg"), "AccessToken");
    std::string const blocked = Text(SignIn("oliver.tranmere"), "AccessToken");
    std::string const stranger = Text(SignIn("mikko.rantanen"), "AccessToken");
    std::string const marker = Text(SignIn("marcus.ellery"), "AccessToken");
    SteerClock(
        [now = UnixNow()]() mutable { return now += 60; }); // Else the pause after wrong codes would refuse them.
    Do("POST 2/user/me/relationship/" + std::to_string(Calls.UserOf(blocked)) + "/block", organiser, "{}");

    // Makes the "Players" list from tokens. Each change sends the whole list, so leaving somebody
    // out takes that golfer out of the game.
    auto const players = [&](std::initializer_list<std::string> tokens) {
        JsonArray list;
        for (std::string const& token : tokens)
            list.push_back(JsonObject{{"UserId", Calls.UserOf(token)}});
        return list;
    };
    Json const made = Do("PATCH 3/game/-1", organiser,
        boost::json::serialize(JsonObject{{"Id", -1}, {"Players", players({organiser, removed})},
            {"Rounds", JsonArray{JsonObject{{"Id", -2}, {"CourseId", 1001}, {"StartTime", ToIso(UnixNow())}}}}}));
    std::string const game = "3/game/" + std::to_string(Integer(made, "Id"));
    auto const read = [&](std::string const& token) { return Do("GET " + game, token, ""); };
    // Reads the "ConfigVersion" just before each change, because the one from an earlier answer
    // may be out of date by then. The parameter is a copy, so adding the version doesn't touch the
    // caller's object.
    auto const change = [&](JsonObject changes) {
        changes["ConfigVersion"] = Member(read(organiser), "ConfigVersion");
        return Do("PATCH " + game, organiser, boost::json::serialize(changes));
    };
    Private = {{"{game}", std::to_string(Integer(made, "Id"))},
        {"{round}", std::to_string(Integer(List(made, "Rounds").at(0), "Id"))}};
    Public = {{"{me}", "me"}, {"{user}", std::to_string(Calls.UserOf(organiser))}, {"{provider}", "uhs"}};
    // Sends the code along with every call on the game or its round, whatever the method, and at
    // last tries to open the game by the code itself. One call that lets the caller in is enough
    // to fail.
    auto const isRefused = [&](std::string const& token, std::string const& code) {
        for (std::string const& call : Calls.ListCalls()) {
            if (call.find("{game}") == call.npos && call.find("{round}") == call.npos)
                continue;
            CAPTURE(call);
            CHECK(Send(call + "?joinCode=" + code, token).Status >= 400);
        }
        CHECK(Send("GET 3/game/code:" + code, token).Status >= 400);
    };

    // Both codes are read while the game is still public: a stranger sees the view code, a player
    // the join code.
    std::string const viewCode = Text(read(stranger), "ViewCode");
    std::string const joinCode = Text(read(removed), "GameCode");
    // The stranger comes in to look on and the marker to take part, both before the game gets
    // private. Later steps depend on this difference.
    Do("GET 3/game/code:" + viewCode, stranger, "");
    Do("GET 3/game/code:" + joinCode, marker, "");
    // The blocked golfer holds codes that are valid at this moment, so it is the block alone that
    // keeps him out.
    isRefused(blocked, viewCode);
    isRefused(blocked, joinCode);
    change({{"IsPrivate", true}});
    isRefused(stranger, viewCode);
    // Keeps the codes as the player last saw them. It has to come before the next line, after
    // which he can't read the game any more.
    Json const played = read(removed);
    Json const now = change({{"Players", players({organiser})}});
    isRefused(removed, Text(played, "GameCode"));
    isRefused(removed, Text(played, "ViewCode"));

    // Whoever has come in by the join code goes on, and the new codes work.
    CHECK(Text(read(marker), "GameCode") == Text(now, "GameCode"));
    Do("PATCH " + game + "/playedholes?joinCode=" + joinCode, marker, "[]");
    Do("GET 3/game/code:" + Text(now, "ViewCode"), stranger, "");
    // Without a code this time: having opened the game by the view code once is enough to go on
    // reading it.
    Do("GET " + game, stranger, "");

    // So does an invitation that was sent before.
    std::string const invited = Text(SignIn("oskar.vestin"), "AccessToken");
    CHECK(Text(Do("GET 3/game/code:" + joinCode, invited, ""), "GameCode") == Text(now, "GameCode"));
    Do("PATCH " + game + "/playedholes", invited, "[]");

    // It works again for a golfer who has been taken out by mistake.
    change({{"Players", players({organiser, removed})}});
    Do("GET 3/game/code:" + joinCode, removed, "");

    // Those who only look on have no right any more once the game gets private again.
    change({{"IsPrivate", false}});
    change({{"IsPrivate", true}});
    isRefused(stranger, Text(played, "ViewCode"));
}

// An event and its rounds are games of their own with their own numbers. The test switches only
// the event and expects the rounds to follow, both to private and back.
TEST_CASE_FIXTURE(Callers, "The rounds of a private event are as private as the event, and have its codes")
{
    std::string const organiser = Text(SignIn("nora.lindqvist"), "AccessToken");
    std::string const stranger = Text(SignIn("mikko.rantanen"), "AccessToken");
    auto const idOf = [&](char const* name) {
        return Db.SelectText("SELECT Id FROM Games WHERE json_extract(Record, '$.Name') = ?", name);
    };
    std::string const event = "3/game/" + idOf("Friends' Cup");
    auto const setPrivate = [&](bool isPrivate) {
        Json const now = Do("GET " + event, organiser, "");
        return Do("PATCH " + event, organiser,
            boost::json::serialize(
                JsonObject{{"IsPrivate", isPrivate}, {"ConfigVersion", Member(now, "ConfigVersion")}}));
    };
    // The answer holds the codes of the event after the change, with which those of the rounds are
    // compared.
    Json const now = setPrivate(true);
    for (char const* name : {"Friends' Cup Round 1", "Friends' Cup Round 2"}) {
        CAPTURE(std::string(name));
        // The game and the round belong together here, so a refusal isn't due to a pair that
        // doesn't match.
        Private = {{"{game}", idOf(name)},
            {"{round}", Db.SelectText("SELECT RoundId FROM GameRounds WHERE GameId = ?", idOf(name))}};
        Public["{me}"] = "me";
        for (std::string const& call : Calls.ListCalls()) {
            if (call.find("{game}") != call.npos || call.find("{round}") != call.npos) {
                CAPTURE(call);
                CHECK(Send(call, stranger).Status >= 400);
            }
        }
        Json const round = Do("GET 3/game/{game}", organiser, "");
        CHECK(Flag(round, "IsPrivate"));
        for (char const* code : {"GameCode", "ViewCode"})
            CHECK(Text(round, code) == Text(now, code));
    }
    // Private still has the second round from the loop. The stranger opens the event by its view
    // code and may then read that round, though he never gave a code for it.
    Do("GET 3/game/code:" + Text(now, "ViewCode"), stranger, "");
    Do("GET 3/game/{game}", stranger, "");
    setPrivate(false);
    CHECK(!Flag(Do("GET 3/game/{game}", organiser, ""), "IsPrivate"));
}

// These are for a browser or play another company's server, so a login counts for nothing with them.
TEST_CASE_FIXTURE(Callers, "Every static call gives nobody and a stranger only what is public")
{
    // Target is written out in full and takes the place of the pattern. Lacks is a text that the
    // answer must not contain; unless stated otherwise it is the surname of a golfer whose data is
    // in the world.
    struct Attempt {
        std::string Target;
        int Status;
        std::string Body = {};
        std::string Lacks = "Lindqvist"; // In the answer.
    };
    // Everything in the request is in order but for the address at the end, which each attempt
    // adds. The challenge has 43 characters because that is the length of a SHA-256 digest of 32
    // bytes in base64url without padding.
    std::string const signInPage =
        "static/golfbox/connect/authorize?response_type=code&client_id=lark&country_iso_code=IS"
        "&code_challenge_method=S256&code_challenge="
        + std::string(43, 'a') + "&redirect_uri=";
    std::string const competition = Db.SelectText("SELECT CompetitionId FROM CompetitionRounds");
    std::string const member = Db.SelectText("SELECT Number FROM FederationMembers WHERE Provider = 'gsi'");
    // For each pattern there are requests that must work beside those that must not, so that a
    // call which refuses everything doesn't pass unnoticed where something public is to be had.
    // Paths are tried both plain and percent-encoded.
    std::map<std::string, std::vector<Attempt>> const attempts = {
        {"GET static/{file...}",
            {{"static/defaults/film.jpg", 200}, {"static/../golfers.json", 404}, {"static/%2e%2e%2fworld.json", 404},
                {"static/" + FindWorldFolder() + "/world.json", 404}, {"static/users/1/avatar", 404}}},
        {"GET static/portraits/{file}",
            {{"static/portraits/7.png", 200}, {"static/portraits/..%2f..%2fworld.json", 404}}},
        {"PUT static/upload/{target...}",
            {{"static/upload/users/1/avatar", 403, "mine"},
                {"static/upload/users/1/avatar?signature=guess", 403, "mine"},
                {"static/upload/defaults/film.jpg?signature=secret", 403, "mine"}}},
        {"GET static/tiles/{kind}/{z}/{x}/{y}",
            {{"static/tiles/aerial/2/4/0", 404}, {"static/tiles/..%2f/0/0/0", 404}}},
        {"GET static/configuration/{source}",
            {{"static/configuration/prod", 200}, {"static/configuration/x'%20OR%20'1'='1", 404}}},
        {"GET static/tracking/{ad}/{interaction}",
            {{"static/tracking/1/INTERACTION_TYPE_CLICKED", 200}, {"static/tracking/1/Clicks=0", 400}}},
        {"GET static/competitions/{competition}", {{"static/competitions/" + competition, 200, "", "<li>"}}},
        {"GET static/golfbox/connect/authorize", {{signInPage + "https://stranger.example", 400}}},
        {"POST static/golfbox/connect/authorize",
            {{signInPage + "corvelapp://golfbox", 200, "number=" + member + "&password=guess", "code="},
                {signInPage + "https://stranger.example", 400, "number=" + member}}},
        // The accounts of the simulated providers are open to all on purpose, but only those.
        {"GET static/identities/{provider}", {{"static/identities/google", 200, "", "Token"}}},
        {"POST static/identities/{provider}", {{"static/identities/google", 404, "user=mikko"}}},
        {"GET static/resetpassword", {{"static/resetpassword?token=%3Cscript%3E", 200, "", "<script"}}},
        {"POST static/resetpassword",
            {{"static/resetpassword", 403, "token=&password=taken-over"},
                {"static/resetpassword", 403, "token=guess&password=taken-over"}}},
    };

    // Nora has an upload and a new password under way, and all attempts in the competition become private.
    Db.Execute("INSERT INTO Uploads VALUES ('users/1/avatar', ?)", Digest("secret"));
    Do("POST 2/resetpassword", "", "email=nora.lindqvist@lark.example");
    // Makes sure that the list has entries while the games are public. Without this, the missing
    // "<li>" after the next statement would prove nothing.
    REQUIRE(Send("GET static/competitions/" + competition, "").Body.find("<li>") != std::string::npos);
    Db.Execute("UPDATE Games SET Record = json_set(Record, '$.IsPrivate', json('true')) "
               "WHERE Id IN (SELECT GameId FROM CompetitionRounds)");

    std::string const stranger = Text(SignIn("mikko.rantanen"), "AccessToken");
    for (std::string const& call : Calls.ListCalls()) {
        if (call.find(" static/") == call.npos)
            continue;
        // A static call without attempts ends the test, so whoever adds one has to say here what
        // it may give away.
        REQUIRE_MESSAGE(attempts.contains(call), call);
        for (Attempt const& attempt : attempts.at(call)) {
            CAPTURE(attempt.Target);
            for (std::string const& token : {std::string(), stranger}) {
                // Takes only the method and the space from the pattern, as in "GET ", and appends
                // the target. The targets have no braces, so Send passes them on as they are.
                HttpAnswer const answer =
                    Send(call.substr(0, call.find(' ') + 1) + attempt.Target, token, attempt.Body);
                CHECK(answer.Status == attempt.Status);
                CHECK(answer.Body.find(attempt.Lacks) == std::string::npos);
            }
        }
    }
}
