// Every call of the server among 5,000 golfers with 6,100 games, 30,000 posts and 30,000 messages. The server handles one
// call at a time, so each holds up everybody else.
#include <algorithm>
#include <array>
#include <cstdio>
#include <ctime>
#include <map>

#include <fmt/format.h>

#include "Backend/Games/GameMaker.h"
#include "Backend/Games/RoundMaker.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "ServerBenchmarks/LocalServer.h"

namespace Lark::Benchmarks {

namespace {

using namespace Backend;

// The goal for a single call, in time of the processor. One call above it makes the whole
// measurement fail.
constexpr double MostMilliseconds = 100;
constexpr int Golfers = 5000;
constexpr int Friends = 200; // Of the known golfer. They play more than the others.
constexpr int Games = 6000;
// The known golfer is one of them: AddChats takes 499 others.
constexpr int Members = 500; // Of the known golfer's group chat.
// The known golfer is included. It must be a multiple of four, because AddField cuts the field
// into groups of four.
constexpr int PlayersOfField = 240;

std::string Repeat(std::string const& text, int count)
{
    std::string texts;
    for (int i = 0; i < count; ++i)
        texts += text;
    return texts;
}

// Fills a local server's database on construction, then sends its calls in MeasureCalls and
// reports the slowest. The requests are templates with names in braces, for which the Add methods
// and FindIds leave ids in _ids. Measuring writes and deletes, so an instance is good for one run.
class LargeWorld {
public:
    LargeWorld()
    {
        // One transaction spares a commit for each of the many thousand statements. The order
        // below matters: games, posts and chats pick from the golfers, the highlights are made
        // from the played rounds, the reviews need the field's course, and FindIds looks up what
        // the others have written.
        Transaction transaction(_db);
        AddGolfers();
        AddGames();
        AddPosts();
        AddChats();
        AddField();
        AddReviewsAndNews();
        FindIds();
        transaction.Commit();
    }

    // Goes by the server's own list of calls, so a newly added one is measured without a change
    // here. The table below adds queries, bodies and particular ids. Its keys must be spelt
    // exactly as the server lists them, since an entry with another key is never sent.
    bool MeasureCalls()
    {
        // Whatever these leave out needs nothing but ids.
        std::string const game = Show("GET", "3/game/{game}?playedHoles=true&roundResults=true");
        // A call may have several entries, and they are sent in the order written here. In each,
        // the first space parts the path from the body, so a path must not contain one.
        std::multimap<std::string, std::string> const requests{
            {"GET 2/users", "2/users?ids={known},{stranger}"},
            {"GET 2/user/{user}/rounds", "2/user/me/rounds?limit=1000&filter=zzz"},
            // One counts rounds, the other holes.
            {"GET 2/challenge/{challenge}/leaderboards", "2/challenge/1/leaderboards"},
            {"GET 2/challenge/{challenge}/leaderboards", "2/challenge/3/leaderboards"},
            {"GET 3/users", "3/users?q=an"},
            {"GET 3/users", "3/users?q=a" + Repeat("+a", 3900)},
            {"GET 3/user/{me}/socialfeed", "3/user/me/socialfeed"},
            {"GET 3/user/{me}/socialfeed", "3/user/me/socialfeed?limit=10000"},
            {"GET 3/user/{user}/asset/{type}", "3/user/me/asset/Avatar"},
            {"GET 3/game/{game}", "3/game/{game}?playedHoles=true&roundResults=true"},
            {"GET 3/game/{game}/rvb/result", "3/game/{event}/rvb/result"},
            {"GET gateway/achievements/v1/user_achievements/{user}/type/{type}",
                "gateway/achievements/v1/user_achievements/me/type/ACHIEVEMENT_TYPE_EAGLES"},
            {"GET static/{file...}", "static/defaults/film.jpg"},
            {"GET static/portraits/{file}", "static/portraits/7.png"},
            {"GET static/configuration/{source}", "static/configuration/prod"},
            {"GET static/identities/{provider}", "static/identities/google"},
            {"GET static/tiles/{kind}/{z}/{x}/{y}", "static/tiles/aerial/0/0/0"},
            {"GET static/tiles/{kind}/{z}/{x}/{y}", "static/tiles/terrain/0/0/0"},
            {"PATCH 3/game/{game}", "3/game/{game}?playedHoles=true " + game},
            {"PATCH 3/game/{game}/playedholes",
                R"(3/game/{game}/playedholes [{"RoundId":{round},"HoleNumber":18,"UserId":{known},"Strokes":5}])"},
            {"PATCH 2/game/{game}/contestresults", "2/game/{game}/contestresults []"},
            {"POST 2/login", "2/login account=nora.lindqvist@lark.example&password=early-birdie"},
            {"POST 2/register",
                "2/register email=new@large.example&password=secret-1&firstName=Ann&lastName=New&countryId=204"},
            {"POST 2/report/{type}/{target}", R"(2/report/User/{friend} {"Reason":"Rude"})"},
            {"POST 2/share", R"(2/share {"Deeplink":"corvelapp://main"})"},
            {"POST 2/user/{me}/game/{game}/measure", R"(2/user/me/game/{game}/measure {"Distance":150})"},
            {"POST 2/user/{me}/competition/{competition}/rounds",
                R"(2/user/me/competition/2/rounds {"courseId":{home},"startTime":"2026-01-01T08:00:00+00:00"})"},
            {"POST 2/user/{me}/relationship/{target}/{action}", "2/user/me/relationship/{stranger}/request"},
            {"POST 2/user/{me}/relationship/{target}/{action}", "2/user/me/relationship/{friend}/remove"},
            {"POST 3/user/{me}/conversations", R"(3/user/me/conversations {"MemberRefs":[{"Id":{stranger}}]})"},
            {"POST 3/user/{me}/conversations",
                R"(3/user/me/conversations {"Type":"group","MemberRefs":)"
                    + ListMembers(_golfers.begin(), _golfers.begin() + Members) + "}"},
            {"PUT 3/conversation/{conversation}", R"(3/conversation/{conversation} {"Title":"Sunday"})"},
            {"PUT 3/conversation/{conversation}/members",
                "3/conversation/{conversation}/members [" + Repeat(R"({"Id":{friend}},)", 100) + R"({"Id":{friend}}])"},
            {"PUT 3/conversation/{conversation}/members",
                "3/conversation/{conversation}/members " + ListMembers(_golfers.end() - 10, _golfers.end())},
            {"PUT 3/conversation/{conversation}/member/{user}",
                R"(3/conversation/{conversation}/member/{friend} {"IsAdmin":true})"},
            {"POST 3/conversation/{conversation}/messages",
                R"(3/conversation/{conversation}/messages {"Body":"Hello"})"},
            {"PUT 3/conversation/{conversation}/message/{message}",
                R"(3/conversation/{conversation}/message/{message} {"Body":"Hello"})"},
            {"POST 3/user/{me}/feed", R"(3/user/me/feed {"Body":"Hello"})"},
            {"POST 3/round/{round}/feed", R"(3/round/{round}/feed {"Body":"Hello"})"},
            {"POST 3/social/{post}/comments", R"(3/social/{post}/comments {"Body":"Hello"})"},
            {"POST 3/social/{post}/reactions", R"(3/social/{post}/reactions ["like"])"},
            {"PUT 3/user/{me}/reaction/{key}/{type}", "3/user/me/reaction/{key}/like"},
            {"PUT 3/user/{me}/course/{course}/review", R"(3/user/me/course/{course}/review {"overall":5})"},
            {"PUT 3/user/{me}/course/{course}/hole/{hole}/note",
                R"(3/user/me/course/{course}/hole/1/note {"Text":"Wind"})"},
            {"PUT 2/user/{me}/devices", R"(2/user/me/devices {"Provider":"FCM","Token":"none"})"},
        };
        auto calls = _server.Calls.ListCalls();
        // Reads come first, while the world is still as it was built, then writes, then deletions,
        // which take away what others need. Deleting the golfer and logging out come last, as the
        // requests share one token. The ranks are 0 for GET 3/users, 1 for POST 2/login, and 3 for
        // DELETE 2/user/{me}. Within a rank the server's order stays.
        std::ranges::stable_sort(calls, {}, [](std::string const& call) {
            return call == "DELETE 2/user/{me}" || call.ends_with("logout") ? 3
                : call.starts_with("DELETE")                                ? 2
                                                                            : !call.starts_with("GET");
        });
        for (std::string const& call : calls) {
            std::string const method = call.substr(0, call.find(' '));
            auto const [first, last] = requests.equal_range(call);
            // Without an entry the call's own pattern serves as the request: DELETE 2/user/{me} is
            // sent to 2/user/me, with an empty object as its body.
            if (first == last)
                Measure(method, call.substr(method.size() + 1));
            for (auto request = first; request != last; ++request)
                Measure(method, request->second);
        }
        return Report();
    }

private:
    // The time is that of the quickest try, the answer that of the last.
    struct Result {
        std::string Call;
        double Milliseconds = 0;
        HttpAnswer Answer;
    };

    int64_t AnyGolfer() { return _golfers[size_t(_world.Int(0, Golfers - 1))]; }
    // Relies on the friends being the first golfers in the list, as AddGolfers arranges.
    int64_t AnyFriend() { return _golfers[size_t(_world.Int(0, Friends - 1))]; }

    void AddGolfers()
    {
        static constexpr std::array names{"Anna", "Bea", "Carl", "Dora", "Emil", "Frank", "Greta", "Hugo"};
        // The new golfers share the known one's country, and every tenth also the home club, so
        // that what is looked up by these finds many people.
        JsonObject const known = ReadUser(_db, _server.UserId);
        // The number keeps names and accounts apart, as there are only 64 pairs of names. Golfer
        // 10 becomes Carl Beasson10: 10 % 8 is 2, and 10 / 8 % 8 is 1.
        for (int i = 0; i < Golfers; ++i) {
            std::string const email = fmt::format("golfer{}@large.example", i);
            _golfers.push_back(AddUser(_db,
                {{"firstName", names[size_t(i) % 8]},
                    {"lastName", fmt::format("{}sson{}", names[size_t(i) / 8 % 8], i)}, {"Email", email},
                    {"Account", email}, {"CountryId", known.at("CountryId")}, {"Gender", 1 + i % 2}, {"Hcp", -i % 36},
                    {"HomeClubId", i % 10 == 0 ? known.at("HomeClubId") : Json(-1)}},
                ""));
        }
        auto const befriend = [&](int64_t one, int64_t other) {
            // A friendship is two rows, one for each direction. A pair that exists already is left
            // as it is, which also takes care of pairs drawn twice.
            for (auto const& [from, to] : {std::pair(one, other), std::pair(other, one)})
                _db.Execute("INSERT OR IGNORE INTO Relations (UserId, TargetId, IsFriend) VALUES (?, ?, 1)", from, to);
        };
        // Fifteen draws for each golfer: i from 45 to 59 belongs to golfer 3. As the rows go both
        // ways, a golfer ends up with about thirty friends.
        for (int i = 0; i < Golfers * 15; ++i)
            befriend(_golfers[size_t(i / 15)], _golfers[size_t((i + _world.Int(16, Golfers - 1)) % Golfers)]);
        for (int i = 0; i < Friends; ++i)
            befriend(_server.UserId, _golfers[size_t(i)]);
    }

    void AddGames()
    {
        // Only courses with 18 holes will do, because each of the games is played over 18.
        auto const courses = _db.SelectInts("SELECT DISTINCT CourseId FROM PlayedRounds WHERE HoleCount = 18");
        for (int i = 0; i < Games; ++i) {
            // Every third game is begun by a friend, which gives the 200 friends 2,000 games of
            // their own beside those they are drawn into.
            std::vector const players{i % 3 == 0 ? AnyFriend() : AnyGolfer(), AnyGolfer()};
            // From 3 to 363 days ago, in whole hours. The wider type keeps the seconds from
            // overflowing an int.
            int64_t const start = UnixNow() - 3 * 86400 - _world.Int(0, 360 * 24) * int64_t(3600);
            PlayHoles(_world, MakeGame(_db, players, courses[size_t(i) % courses.size()], start, 2, 3), 18);
        }
        // The comparison picks out the new golfers' games, because their ids are higher than those
        // of the people who were there before.
        _db.Execute("INSERT OR IGNORE INTO CompetitionRounds (CompetitionId, UserId, GameId) "
                    "SELECT 1, CreatorId, Id FROM Games WHERE CreatorId >= ? LIMIT 3000",
            _golfers.front());
        // The join has no condition, so each challenge gets the same 3,000 golfers as members. The
        // range counts on the golfers' ids following one another without gaps.
        _db.Execute("INSERT INTO ChallengeMembers (ChallengeId, UserId, HasJoined) SELECT Challenges.Id, Users.Id, 1 "
                    "FROM Challenges JOIN Users WHERE Users.Id BETWEEN ?1 AND ?1 + 2999",
            _golfers.front());
    }

    void AddPosts()
    {
        // One highlight for each round that a new golfer has played, about 12,000. With the 6,000
        // texts and 12,000 comments below that makes the 30,000 posts.
        _db.Execute("INSERT INTO Posts (CreatorId, Time, Type, RoundId, ActionType) SELECT UserId, FinishTime, "
                    "'highlight', RoundId, 'receiveHighlight' FROM PlayedRounds WHERE UserId >= ?",
            _golfers.front());
        // A parent of 0 stands for none: it is stored as null and makes the post a text instead of
        // a comment.
        auto const write = [&](int64_t from, int64_t time, int64_t parentId) {
            _db.Execute("INSERT INTO Posts (CreatorId, Time, Type, Body, ParentId) VALUES (?, ?, ?, 'What a day', ?)",
                from, time, parentId ? "comment" : "text", parentId ? Value(parentId) : Value(nullptr));
            return _db.LastId();
        };
        // Half of the texts come from friends. Each gets two comments a minute later, and up to
        // two likes, since the same golfer may be drawn twice.
        for (int i = 0; i < 6000; ++i) {
            int64_t const time = UnixNow() - _world.Int(0, 300 * 86400);
            int64_t const post = write(i % 2 ? AnyFriend() : AnyGolfer(), time, 0);
            for (int j = 0; j < 2; ++j) {
                write(AnyGolfer(), time + 60, post);
                _db.Execute("INSERT OR IGNORE INTO PostLikes VALUES (?, ?, ?)", post, AnyGolfer(), time);
            }
        }
        // The known golfer's own post, written now, is the one that the requests name.
        _ids["{post}"] = std::to_string(write(_server.UserId, UnixNow(), 0));
    }

    void AddChats()
    {
        // LastSeq is set ahead to 500 and must agree with the number of messages written below.
        // The known golfer sends them all and is the only admin.
        auto const add = [&](char const* type, auto const& members) {
            _db.Execute("INSERT INTO Conversations (Type, LastSeq) VALUES (?, 500)", type);
            // Has to be read before the members and messages are inserted, as these change the
            // last id.
            int64_t const chat = _db.LastId();
            for (int64_t const member : members)
                _db.Execute("INSERT INTO ConversationMembers (ConversationId, UserId, IsAdmin) VALUES (?, ?, ?)", chat,
                    member, member == _server.UserId);
            for (int i = 1; i <= 500; ++i)
                _db.Execute("INSERT INTO Messages (ConversationId, Seq, SenderId, Type, Body, Time) "
                            "VALUES (?, ?, ?, 'text', 'Shall we play on Sunday?', ?)",
                    chat, i, _server.UserId, UnixNow());
            return std::to_string(chat);
        };
        // With the group below, these chats hold 61 times 500 messages. The partners are all
        // friends, being among the first 200 golfers.
        for (size_t i = 0; i < 60; ++i)
            add("private", std::array{_server.UserId, _golfers[i]});
        std::vector<int64_t> members(_golfers.begin(), _golfers.begin() + Members - 1);
        members.push_back(_server.UserId);
        _ids["{conversation}"] = add("group", members);
        // The last row that add has inserted is the group's final message, so nothing may be
        // written between the two lines.
        _ids["{message}"] = std::to_string(_db.LastId());
    }

    // An organiser's game, in which everybody but the organiser may only keep the scores of the own group.
    void AddField()
    {
        std::vector players{_server.UserId};
        // The known golfer stays in front, and so lands in the first group, the one that the
        // requests name.
        players.insert(players.end(), _golfers.begin(), _golfers.begin() + PlayersOfField - 1);
        int64_t const course = _db.SelectInt("SELECT CourseId FROM PlayedRounds WHERE UserId = ?", _server.UserId);
        Game game = MakeGame(_db, players, course, UnixNow() - 4 * 3600, 2, 3);
        // Somebody else owns the game, so the known golfer's requests are those of a mere player.
        game.CreatorId = _db.SelectInt("SELECT Id FROM Users WHERE Email = ?",
            Text(ReadWorldFile(LocalServer::WorldFolder, "world.json"), "Organiser"));
        game.Record["TournamentType"] = "org";
        EditList(game.Record, "Rounds")[0].at("GenericConfig").as_object()["HideFinalHoles"] = 3;
        JsonArray& groups = EditList(game.Record, "Groups");
        // This list and the group below are copies. They have to be taken before the clearing,
        // which destroys the originals.
        JsonArray const places = List(groups[0], "Players");
        JsonObject const group = groups[0].as_object();
        groups.clear();
        // Each group is a copy of the first with an id and four players of its own; 240 players
        // make 60 groups. A number that four doesn't divide would read past the end of the list.
        for (size_t i = 0; i < places.size(); i += 4) {
            groups.push_back(group);
            groups.back().as_object()["Id"] = MakeGameId(_db);
            groups.back().as_object()["Players"] = JsonArray(places.begin() + i, places.begin() + i + 4);
        }
        _ids["{game}"] = std::to_string(game.Id);
        _ids["{round}"] = std::to_string(Integer(List(game.Record, "Rounds")[0], "Id"));
        _ids["{group}"] = std::to_string(Integer(groups[0], "Id"));
        _ids["{course}"] = std::to_string(course);
        // Round 12 and user 7 would give r12u7.
        _ids["{key}"] = fmt::format("r{}u{}", _ids["{round}"], _server.UserId);
        // The 18th hole stays open, for the request that enters a score there. The groups have to
        // be in the record before this, as the game is handed over here.
        PlayHoles(_world, game, 17);
    }

    void AddReviewsAndNews()
    {
        // Reviews by 3,000 golfers for a single course, the one that AddField has stored. The
        // plain question mark counts as the first parameter, hence ?2 for the golfers.
        _db.Execute(R"(INSERT INTO Reviews SELECT ?, Id, 0, '{"Overall":4,"Ratings":{"pace":3},"Chips":["Fast"]}' )"
                    "FROM Users WHERE Id BETWEEN ?2 AND ?2 + 2999",
            _ids["{course}"], _golfers.front());
        _db.Execute("INSERT INTO Notifications (UserId, SenderId, Time, Body, TargetType, Deeplink) "
                    "SELECT ?, Id, 0, 'liked your post', 'post', '' FROM Users WHERE Id BETWEEN ?2 AND ?2 + 2999",
            _server.UserId, _golfers.front());
        // Again a join without a condition: each new golfer gets one row for each row of
        // GolfersWithLevel.
        _db.Execute(
            "INSERT INTO CollectedAchievements SELECT Users.Id, Type, Level, 0 FROM Users JOIN GolfersWithLevel "
            "WHERE Users.Id >= ?",
            _golfers.front());
    }

    // What the requests name beside that.
    void FindIds()
    {
        // Inserting doesn't replace names that are there already. The friend is the first golfer
        // and the stranger the last, who lies beyond the 200 friends.
        _ids.insert({{"{known}", std::to_string(_server.UserId)}, {"{friend}", std::to_string(_golfers.front())},
            {"{target}", std::to_string(_golfers.front())}, {"{other}", std::to_string(_golfers.front())},
            {"{stranger}", std::to_string(_golfers.back())}, {"{address}", "golfer7@large.example"},
            {"{challenge}", "4"}, {"{competition}", "1"}, {"{provider}", "uhs"}, {"{hole}", "1"}, {"{ad}", "1"},
            {"{tag}", "played"}, {"{interaction}", "INTERACTION_TYPE_CLICKED"}});
        // These are looked up because their values depend on how the world was made. The newest
        // notification exists only after AddReviewsAndNews.
        for (auto const& [name, sql] : std::initializer_list<std::pair<char const*, char const*>>{
                 {"{club}", "SELECT ClubId FROM Courses"},
                 {"{code}", "SELECT JoinCode FROM Games ORDER BY Id DESC"},
                 {"{event}", "SELECT ParentId FROM Games WHERE ParentId NOT NULL"},
                 {"{home}", "SELECT CourseId FROM Competitions"},
                 {"{number}", "SELECT Number FROM FederationMembers WHERE Provider = 'uhs' AND UserId NOT NULL"},
                 {"{goal}", "SELECT Id FROM Goals"},
                 {"{notification}", "SELECT max(Id) FROM Notifications"},
             })
            _ids[name] = _db.SelectText(sql);
    }

    // Gives a JSON array such as [{"Id":5},{"Id":6}], the form in which the conversation calls
    // take their members.
    static std::string ListMembers(auto first, auto last)
    {
        JsonArray members;
        for (; first != last; ++first)
            members.push_back(JsonObject{{"Id", *first}});
        return boost::json::serialize(members);
    }

    std::string Fill(std::string text) const
    {
        // Braces that don't enclose a known name are left alone, and the search goes on one
        // character further. In {"MemberRefs":[{"Id":{stranger}}]} the first two braces belong to
        // the JSON and match nothing, and the third is replaced.
        for (size_t start = 0; (start = text.find('{', start)) != text.npos; ++start) {
            size_t const length = text.find('}', start) + 1 - start;
            if (auto const id = _ids.find(text.substr(start, length)); id != _ids.end())
                text.replace(start, length, id->second);
        }
        return text;
    }

    HttpAnswer Send(std::string const& method, std::string const& request)
    {
        // Without a space the whole request is the path, and the body becomes an empty object.
        size_t const space = std::min(request.find(' '), request.size());
        std::string const body = space < request.size() ? request.substr(space + 1) : "{}";
        return _server.Calls.Handle({method, request.substr(0, space),
            body.find_first_of("{[") == 0 ? "application/json" : "application/x-www-form-urlencoded", _server.Token,
            body});
    }

    // Returns the answer's Data as text. MeasureCalls uses it to send a game back as it was read,
    // before other calls have changed it.
    std::string Show(std::string const& method, std::string const& request)
    {
        return boost::json::serialize(Member(Parse(Send(method, Fill(request)).Body), "Data"));
    }

    // In time of the processor, which other programs don't slow down.
    void Measure(std::string const& method, std::string const& request)
    {
        // The call is kept as its template and cut at 80 characters, since some requests run to
        // thousands. The huge time lets the first try win the comparison below.
        Result result{.Call = method + " " + request.substr(0, 80), .Milliseconds = 1e9};
        // Done before the clock starts, so that filling in the names isn't counted.
        std::string const filled = Fill(request);
        // Reads and the login can be repeated, and the quickest of three tries is the least
        // disturbed. Other calls run once, because a second try would meet the world that the
        // first has changed.
        for (int i = 0; i < (method == "GET" || request.starts_with("2/login") ? 3 : 1); ++i) {
            std::clock_t const start = std::clock();
            result.Answer = Send(method, filled);
            result.Milliseconds = std::min(result.Milliseconds, 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC);
        }
        _results.push_back(std::move(result));
    }

    bool Report()
    {
        // Slowest first, which lets the rows be cut off by their position below.
        std::ranges::sort(_results, std::greater(), &Result::Milliseconds);
        auto const slow = std::ranges::count_if(
            _results, [](Result const& result) { return result.Milliseconds > MostMilliseconds; });
        std::printf("  %d calls, %d of them above %.0f ms\n", int(_results.size()), int(slow), MostMilliseconds);
        for (Result const& result : _results) {
            // The address gives the row's position. All slow calls are printed, and at least ten:
            // 3 slow ones make 10 rows, 14 make 14.
            if (&result < &_results[size_t(std::max<int64_t>(slow, 10))])
                std::printf("  %8.1f ms %6d KB  %s\n", result.Milliseconds, int(result.Answer.Body.size() / 1024),
                    result.Call.c_str());
        }
        for (Result const& result : _results) {
            // Refusals are listed because their times say little about the call. They don't change
            // the result, which depends on the slow ones alone.
            if (result.Answer.Status >= 300)
                std::printf("  Refused: %s (%s)\n", result.Call.c_str(),
                    Text(Member(Parse(result.Answer.Body), "Error"), "Message").c_str());
        }
        return slow == 0;
    }

    // Members are made in this order, and each of the first three needs the one before it: the
    // database belongs to the server, and the world writes to the database.
    LocalServer _server;
    Database& _db = _server.Db;
    World _world{_db, LocalServer::WorldFolder, "Large"};
    // In the order of their making, so the first 200 are the known golfer's friends.
    std::vector<int64_t> _golfers;
    // Keys include their braces, as Fill looks them up with these. Both names for the caller are
    // there from the start.
    std::map<std::string, std::string> _ids{{"{me}", "me"}, {"{user}", "me"}};
    std::vector<Result> _results;
};

}

// Builds the world anew for each run, outside the measured times, and returns false when a call
// was above the limit.
bool MeasureLargeWorld()
{
    LargeWorld world;
    std::printf("A large world\n");
    return world.MeasureCalls();
}

}
