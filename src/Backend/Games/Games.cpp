#include "Backend/Games/Games.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include <fmt/format.h>

#include "Backend/Social/Conversations.h"
#include "Backend/Games/GameChecks.h"
#include "Backend/Courses/Courses.h"
#include "Backend/Secrets.h"
#include "Backend/Games/Standings.h"
#include "Backend/Games/ThreeWayMerge.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Games (
        Id INTEGER PRIMARY KEY, CreatorId INTEGER NOT NULL, JoinCode TEXT UNIQUE, ViewCode TEXT UNIQUE,
        IsPrivate INTEGER AS (json_type(Record, '$.IsPrivate') IS 'true') STORED, Record TEXT NOT NULL);
    -- The rounds, groups, teams and players that a game has ever had. List is the record's member that holds them.
    CREATE TABLE IF NOT EXISTS GameParts (
        GameId INTEGER, List TEXT, Id INTEGER, PRIMARY KEY (GameId, List, Id)) WITHOUT ROWID;
    -- Former records, so that a change made on an old one doesn't undo what others did since.
    CREATE TABLE IF NOT EXISTS GameVersions (
        GameId INTEGER, Version INTEGER, Record TEXT, PRIMARY KEY (GameId, Version)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS GameRounds (
        RoundId INTEGER PRIMARY KEY, GameId INTEGER NOT NULL, CourseId INTEGER, StartTime INTEGER);
    CREATE TABLE IF NOT EXISTS GamePlayers (
        GameId INTEGER, UserId INTEGER, PRIMARY KEY (GameId, UserId)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS GamesOfPlayers ON GamePlayers (UserId);
    CREATE VIEW IF NOT EXISTS UserRounds AS
        SELECT UserId, RoundId, GameId, CourseId, StartTime FROM GamePlayers JOIN GameRounds USING (GameId);
    -- What the caller may see without a code. Whatever is worked out from a golfer's games starts from these two.
    CREATE VIEW IF NOT EXISTS VisibleGames AS
        SELECT Id AS GameId FROM Games WHERE NOT IsPrivate OR CreatorId = caller()
            OR EXISTS (SELECT 1 FROM GamePlayers WHERE GameId = Games.Id AND UserId = caller());
    CREATE VIEW IF NOT EXISTS VisibleRounds AS
        SELECT UserRounds.* FROM UserRounds JOIN VisibleGames USING (GameId);
    CREATE VIEW IF NOT EXISTS PlayedCourses AS -- Those of a round, and those that golfers say they have played.
        SELECT UserId, CourseId FROM VisibleRounds WHERE StartTime < unixepoch()
        UNION SELECT UserId, CourseId FROM CourseMarks WHERE IsPlayed;
    -- Scores ("PlayedHoles") and contest results ("ContestResults").
    CREATE TABLE IF NOT EXISTS GameResults (
        GameId INTEGER, Kind TEXT, RoundId INTEGER, HoleNumber INTEGER, UserId INTEGER, Record TEXT,
        Writer TEXT,  -- The device that sent it.
        Former TEXT,  -- What other devices still may believe.
        PRIMARY KEY (GameId, Kind, RoundId, HoleNumber, UserId)) WITHOUT ROWID;
    -- Numbers that a device gave to what it made itself, until it surely knows the real ones.
    CREATE TABLE IF NOT EXISTS LocalIds (
        Device TEXT, LocalId INTEGER, Id INTEGER, Time INTEGER, PRIMARY KEY (Device, LocalId)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS Counters (
        Name TEXT PRIMARY KEY, Last INTEGER) WITHOUT ROWID;
    INSERT OR IGNORE INTO Counters VALUES ('games', 5000), ('teams', 100000000);
    CREATE TABLE IF NOT EXISTS Verifications (
        RoundId INTEGER, PlayerId INTEGER, UserId INTEGER, Time INTEGER, PRIMARY KEY (RoundId, PlayerId)) WITHOUT ROWID;
)";

// What clients send of a game. All else is made here.
constexpr std::array Sent{"Name", "IsPrivate", "IsConfigured", "StartTime", "PlayerLimit", "Description",
    "NameDisplayMode", "ForceRoundScoreVerification", "Competition", "RoundTemplate", "Rounds", "Groups", "Teams",
    "SlopeRule", "TournamentType", "Players"};

// What players collect. Those who keep their scores need to know.
constexpr std::array StatisticsChoices{
    "CollectStats", "CollectPuttLengthStats", "CollectGreenMissStats", "CollectPenaltyStats"};

// The writer of what nobody's phone has sent.
constexpr char const* ThisServer = "server";

int64_t NextId(Database& database, char const* counter)
{
    database.Execute("UPDATE Counters SET Last = Last + 1 WHERE Name = ?", counter);
    return database.SelectInt("SELECT Last FROM Counters WHERE Name = ?", counter);
}

std::string MakeCode()
{
    constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789"; // None that looks like another.
    std::string const random = MakeToken();
    std::string code;
    for (size_t i = 0; i < 6; ++i)
        code += letters[std::stoul(random.substr(2 * i, 2), nullptr, 16) % letters.size()];
    return code;
}

std::string Capital(std::string text)
{
    std::transform(
        text.begin(), text.end(), text.begin(), [](unsigned char letter) { return char(std::toupper(letter)); });
    return text;
}

std::string DeviceOf(Request const& request)
{
    std::string const device = request.Db.SelectText("SELECT Device FROM Sessions WHERE Key = ?", request.SessionKey);
    return std::to_string(request.UserId) + "/" + (device.empty() ? request.SessionKey : device);
}

bool IsDeleted(Json const& item) { return Flag(item, "IsDeleted"); }

// Real numbers for what the device has made. An answer may get lost, so the same record can come twice.
class LocalIds {
public:
    explicit LocalIds(Request const& request) : _db(request.Db), _device(DeviceOf(request)) {}

    // The number given before, or 0.
    int64_t Find(int64_t localId) const
    {
        constexpr int64_t day = 86400; // A device that was set up anew counts from the start again.
        return _db.SelectInt(
            "SELECT Id FROM LocalIds WHERE Device = ? AND LocalId = ? AND Time > ?", _device, localId, UnixNow() - day);
    }

    template<typename Make>
    void Add(int64_t localId, Make const& make)
    {
        if (localId >= 0 || _ids.contains(localId))
            return;
        int64_t id = Find(localId);
        if (id == 0) {
            id = make();
            _db.Execute("INSERT OR REPLACE INTO LocalIds VALUES (?, ?, ?, ?)", _device, localId, id, UnixNow());
        }
        _ids[localId] = id;
    }

    // Puts the real numbers wherever the record mentions the others.
    void Replace(Json& record) const
    {
        if (auto* list = record.if_array()) {
            for (Json& item : *list)
                Replace(item);
        } else if (auto* object = record.if_object()) {
            for (auto& member : *object) {
                std::string_view const name = member.key();
                Json& value = member.value();
                bool const isId = name == "Id" || name == "RoundId" || name == "UserId" || name == "PlayerId";
                auto const* number = isId ? value.if_int64() : nullptr;
                if (auto const found = number ? _ids.find(*number) : _ids.end(); found != _ids.end())
                    value = found->second;
                else
                    Replace(value);
            }
        }
    }

private:
    Database& _db;
    std::string _device;
    std::map<int64_t, int64_t> _ids;
};

// A player without an account: somebody's guest.
int64_t AddGuest(Database& database, Json const& player)
{
    std::string const gender = Text(player, "Gender");
    std::string const firstName = Text(player, "FirstName");
    return AddUser(database,
        {{"firstName", IsBlank(firstName) ? "Guest" : firstName}, {"lastName", Text(player, "LastName")},
            {"Gender",
                gender == "male"         ? 1
                    : gender == "female" ? 2
                    : gender == "other"  ? 3
                                         : 0},
            {"Hcp", std::clamp(Real(player, "Hcp", -54), -54.0, 10.0)}, {"IsTemporary", true},
            {"ContactEmail", Text(player, "Email")}},
        "");
}

void ReplaceLocalIds(Request& request, int64_t gameId, Json& game)
{
    Database& db = request.Db;
    LocalIds ids(request);
    ids.Add(Integer(game, "Id"), [&] { return gameId; });
    for (std::string_view const list : NumberedLists) {
        for (Json const& item : List(game, list))
            ids.Add(Integer(item, "Id"), [&] {
                int64_t const id = list == "Teams" ? MakeTeamId(db) : MakeGameId(db);
                AddGamePart(db, gameId, list, id);
                return id;
            });
    }
    ids.Add(Integer(Member(game, "RoundTemplate"), "Id"), [&] { return MakeGameId(db); });
    for (Json const& player : List(game, "Players"))
        ids.Add(Integer(player, "UserId"), [&] { return AddGuest(db, player); });
    ids.Replace(game);
}

// The part of a record that clients write.
JsonObject SentPart(JsonObject const& game)
{
    JsonObject part;
    for (char const* name : Sent) {
        if (game.contains(name))
            part[name] = game.at(name);
    }
    return part;
}

// Keeps the record, and finds of it what others look for.
void WriteGame(Database& database, Game const& game)
{
    std::string const record = boost::json::serialize(game.Record);
    database.Execute("UPDATE Games SET Record = ?, CreatorId = ? WHERE Id = ?", record, game.CreatorId, game.Id);
    int64_t const version = Integer(game.Record, "ConfigVersion");
    database.Execute("INSERT OR REPLACE INTO GameVersions VALUES (?, ?, ?)", game.Id, version, record);
    database.Execute("DELETE FROM GameVersions WHERE GameId = ? AND Version < ?", game.Id, version - 20);
    for (Json const& round : List(game.Record, "Rounds")) {
        database.Execute("INSERT OR REPLACE INTO GameRounds VALUES (?, ?, ?, ?)", Integer(round, "Id"), game.Id,
            Integer(round, "CourseId"), FromIso(Text(round, "StartTime")).value_or(0));
        if (IsDeleted(round))
            database.Execute("DELETE FROM GameRounds WHERE RoundId = ?", Integer(round, "Id"));
    }
    database.Execute("DELETE FROM GamePlayers WHERE GameId = ?", game.Id);
    for (int64_t const userId : PlayerIds(game.Record)) {
        database.Execute("INSERT INTO GamePlayers VALUES (?, ?)", game.Id, userId);
        AddGamePart(database, game.Id, "Players", userId);
    }
}

void RaiseVersion(Game& game) { game.Record["ConfigVersion"] = Integer(game.Record, "ConfigVersion") + 1; }

enum class ResultList {
    Changes, // Only what the device has changed.
    Complete, // All that the device has: an entry that another device has replaced since is stale, and ignored.
};

// Stores scores or contest results.
void WriteResults(Request& request, Game const& game, char const* kind, JsonArray const& results, ResultList list)
{
    std::string const device = DeviceOf(request);
    bool const areScores = std::string_view(kind) == "PlayedHoles";

    for (Json const& result : results) {
        int64_t const roundId = Integer(result, "RoundId");
        int64_t const hole = Integer(result, "HoleNumber");
        int64_t const userId = Integer(result, areScores ? "UserId" : "PlayerId");
        CheckResult(request.Db, game, result, userId);

        Row const stored = request.Db.SelectOne("SELECT Record, Writer, Former FROM GameResults WHERE GameId = ? AND "
                                                "Kind = ? AND RoundId = ? AND HoleNumber = ? AND UserId = ?",
            game.Id, kind, roundId, hole, userId);
        JsonArray former;
        if (stored) {
            Json const known = Parse(stored.Text("Record"));
            if (known == result)
                continue;
            former = Parse(stored.Text("Former")).as_array();
            bool const isOldNews = std::find(former.begin(), former.end(), result) != former.end();
            if (list == ResultList::Complete && isOldNews && stored.Text("Writer") != device)
                continue;
            former.push_back(known);
        }
        request.Db.Execute("INSERT OR REPLACE INTO GameResults VALUES (?, ?, ?, ?, ?, ?, ?, ?)", game.Id, kind, roundId,
            hole, userId, boost::json::serialize(result), device, boost::json::serialize(former));
    }
}

JsonArray ShowCourses(Database& database, JsonObject const& game)
{
    JsonArray courses;
    std::set<int64_t> shown;
    for (Json const& round : List(game, "Rounds")) {
        int64_t const courseId = Integer(round, "CourseId");
        if (courseId == 0 || !shown.insert(courseId).second)
            continue;
        JsonObject const course = ShowCourse(database, courseId, CourseDetail::WithScorecard);
        Json const& scorecard = course.at("Scorecard");
        courses.push_back(
            JsonObject{{"Id", courseId}, {"Name", course.at("CourseName")}, {"ClubName", course.at("ClubName")},
                {"Geolocation", course.at("Geolocation")}, {"Holes", Member(scorecard, "Holes")},
                {"Teeboxes", Member(scorecard, "Teeboxes")}, {"ClubTimezone", course.at("ClubTimezone")}});
    }
    return courses;
}

// The game as the caller may see it. The query says which of its longer parts are wanted.
JsonObject ShowGame(Request const& request, Game const& game)
{
    JsonObject shown = game.Record;
    JsonArray rounds;
    int count = 0;
    bool isCompleted = true;
    for (Json round : List(game.Record, "Rounds")) {
        if (!IsDeleted(round)) {
            ++count;
            isCompleted = isCompleted && IsRoundCompleted(game, round);
        }
        round.as_object()["Order"] = int(rounds.size()) + 1;
        rounds.push_back(std::move(round));
    }
    // Names and pictures are the golfers' own. A guest is what the game says.
    JsonArray players;
    for (Json player : List(game.Record, "Players")) {
        JsonObject const user = ReadUser(request.Db, Integer(player, "UserId"));
        JsonObject& entry = player.as_object();
        entry["Email"] = "";
        if (!Flag(user, "IsTemporary")) {
            entry["FirstName"] = user.at("firstName");
            entry["LastName"] = user.at("lastName");
            for (char const* name : {"HasAvatar", "HasCoverImg", "CountryId", "HomeClubId", "IsTemporary"})
                entry[name] = user.at(name);
            for (char const* name : StatisticsChoices)
                entry[name] = user.at(name);
            entry["AvatarUrl"] = request.Address(Text(user, "AvatarUrl"));
            entry["CoverImgUrl"] = request.Address(Text(user, "CoverImgUrl"));
        }
        if (!game.MayEdit || IsDeleted(player)) {
            for (char const* name : StatisticsChoices)
                entry.erase(name);
        }
        players.push_back(std::move(player));
    }

    JsonObject const made{{"Id", game.Id}, {"CreatorId", game.CreatorId}, {"Rounds", std::move(rounds)},
        {"Players", std::move(players)}, {"GameCode", game.MayEdit ? game.JoinCode : ""}, {"ViewCode", game.ViewCode},
        {"IsMultiround", count > 1}, {"IsReadOnly", !game.MayEdit}, {"IsViewOnly", game.HasViewCode && !game.MayEdit},
        {"IsCompleted", count > 0 && isCompleted}, {"Conversation", ShowGameConversation(request, game.Id)},
        {"Children", JsonArray()}, {"SponsorElements", JsonArray()}, {"Parent", nullptr}, {"Links", nullptr},
        {"Courses", ShowCourses(request.Db, game.Record)},
        {"PlayerRoundResults", request.QueryFlag("roundResults") ? ShowRoundResults(request.Db, game) : JsonArray()},
        {"PlayedHoles",
            request.QueryFlag("playedHoles") ? ReadResults(request.Db, game.Id, "PlayedHoles") : JsonArray()},
        {"ContestResults",
            request.QueryFlag("contestResults") ? ReadResults(request.Db, game.Id, "ContestResults") : JsonArray()}};
    Merge(shown, made);
    return shown;
}

Game ReadEditableGame(Request const& request) { return ReadGame(request, request.Id("game"), GameRight::Edit); }

Answer GetGame(Request& request) { return ShowGame(request, ReadGame(request, request.Id("game"), GameRight::See)); }

Answer GetGameByRound(Request& request)
{
    return ShowGame(request, ReadGameOfRound(request, request.Id("round"), GameRight::See));
}

Answer GetGameByCode(Request& request)
{
    std::string const code = Capital(request.PathText("code"));
    Row const row = request.Db.SelectOne("SELECT Id FROM Games WHERE JoinCode = ?1 OR ViewCode = ?1", code);
    if (!row)
        throw Refusal(404, 404, 1, "No game has this code");
    request.Query["joinCode"] = code;
    return ShowGame(request, ReadGame(request, row.Int("Id"), GameRight::See));
}

// A new game, or the one that the device sent before without hearing the answer.
int64_t FindOrAddGame(Request& request, int64_t id)
{
    if (id > 0)
        return id;
    if (int64_t const known = LocalIds(request).Find(id))
        return known;
    int64_t const gameId = MakeGameId(request.Db);
    request.Db.Execute("INSERT INTO Games VALUES (?, ?, ?, ?, '{\"ConfigVersion\":0}')", gameId, request.UserId,
        MakeCode(), MakeCode());
    return gameId;
}

Answer PatchGame(Request& request)
{
    Json sent = request.Body();
    if (!sent.is_object())
        throw Refusal(400, 400, 1000, "This is no game");
    int64_t const gameId = FindOrAddGame(request, request.Id("game"));
    Game game = ReadGame(request, gameId, GameRight::Edit);
    ReplaceLocalIds(request, gameId, sent);

    // The client changed the version that it knew. Others may have changed the game since.
    Row const known = request.Db.SelectOne(
        "SELECT Record FROM GameVersions WHERE GameId = ? AND Version = ?", gameId, Integer(sent, "ConfigVersion"));
    JsonObject const base = SentPart(!known ? game.Record : known.Object("Record"));
    JsonObject const current = SentPart(game.Record);
    JsonObject theirs = base;
    Merge(theirs, SentPart(sent.as_object()));
    JsonObject const merged = MergeChanges(base, theirs, current).as_object();
    if (merged != current) {
        CheckGame(request, game, merged);
        Merge(game.Record, merged);
        RaiseVersion(game);
        WriteGame(request.Db, game);
    }
    for (char const* kind : {"PlayedHoles", "ContestResults"})
        WriteResults(request, game, kind, List(sent, kind), ResultList::Complete);
    return ShowGame(request, ReadGame(request, gameId, GameRight::See));
}

// Scores count whatever the client knows of the game, but 205 tells it to fetch the present one.
Answer WithFreshness(Request const& request, Game const& game, Answer answer)
{
    if (request.QueryNumber("configVersion", INT64_MAX) < Integer(game.Record, "ConfigVersion"))
        answer.Status = 205;
    return answer;
}

Answer PatchResults(Request& request, char const* kind)
{
    Game const game = ReadEditableGame(request);
    Json const results = request.Body();
    WriteResults(request, game, kind, ToList(results), ResultList::Changes);
    JsonArray stored = ReadResults(request.Db, game.Id, kind);
    if (std::string_view(kind) == "ContestResults")
        return WithFreshness(request, game, std::move(stored));
    return WithFreshness(request, game, JsonObject{{"Id", game.Id}, {kind, std::move(stored)}});
}

Answer PatchPlayedHoles(Request& request) { return PatchResults(request, "PlayedHoles"); }
Answer PatchContestResults(Request& request) { return PatchResults(request, "ContestResults"); }

// Sets the handicap of one player, or of all when `onlyUserId` is 0. Without a value golfers get their own index.
Answer RefreshHandicaps(Request& request, int64_t onlyUserId)
{
    Game game = ReadEditableGame(request);
    std::map<int64_t, double> handicaps;
    for (Json& player : EditList(game.Record, "Players")) {
        int64_t const userId = Integer(player, "UserId");
        if (onlyUserId != 0 && userId != onlyUserId)
            continue;
        std::string const wanted = onlyUserId ? request.QueryText("hcp") : "";
        auto const handicap = wanted.empty() ? Real(ReadUser(request.Db, userId), "Hcp") : ToDecimal(wanted);
        if (!handicap)
            throw Refusal::BadInput("The handicap is no number");
        handicaps[userId] = std::clamp(*handicap, -54.0, 10.0);
        player.as_object()["Hcp"] = handicaps[userId];
    }
    if (onlyUserId != 0 && handicaps.empty())
        throw Refusal(404, 400, 1101, "This golfer doesn't play in the game");
    for (Json& group : EditList(game.Record, "Groups")) {
        if (Text(group, "Status") == "closed")
            continue;
        for (Json& player : EditList(group.as_object(), "Players")) {
            if (auto const found = handicaps.find(Integer(player, "UserId")); found != handicaps.end())
                player.as_object()["Hcp"] = found->second;
        }
    }
    game.Record["LastHcpRefresh"] = ToIso(UnixNow());
    RaiseVersion(game);
    WriteGame(request.Db, game);
    return ShowGame(request, game);
}

Answer RefreshAllHandicaps(Request& request) { return RefreshHandicaps(request, 0); }
Answer RefreshOneHandicap(Request& request) { return RefreshHandicaps(request, request.Id("user")); }

Answer VerifyScores(Request& request)
{
    int64_t const roundId = request.Id("round");
    Game const game = ReadGameOfRound(request, roundId, GameRight::Edit);
    Json const body = request.Body();
    for (Json const& player : List(body, "PlayerIds")) {
        CheckCompetitor(request.Db, game, ToInteger(player, 0));
        request.Db.Execute("INSERT OR REPLACE INTO Verifications VALUES (?, ?, ?, ?)", roundId, ToInteger(player, 0),
            request.UserId, UnixNow());
    }
    return {};
}

Answer CloseGroup(Request& request)
{
    Game game = ReadEditableGame(request);
    for (Json& group : EditList(game.Record, "Groups")) {
        if (Integer(group, "Id") != request.Id("group") || Integer(group, "RoundId") != request.Id("round"))
            continue;
        group.as_object()["Status"] = "closed";
        RaiseVersion(game);
        WriteGame(request.Db, game);
        return {};
    }
    throw Refusal(404, 400, 1301, "The game has no such group");
}

void RemoveGame(Database& database, int64_t gameId)
{
    database.Execute("DELETE FROM Games WHERE Id = ?", gameId);
    for (char const* table : {"GameVersions", "GameParts", "GameRounds", "GamePlayers", "GameResults"})
        database.Execute(("DELETE FROM " + std::string(table) + " WHERE GameId = ?").c_str(), gameId);
}

Answer DeleteGame(Request& request)
{
    RemoveGame(request.Db, ReadGame(request, request.Id("game"), GameRight::Delete).Id);
    return {};
}

// The golfer leaves; somebody else has to take over what they made.
Answer LeaveGame(Request& request)
{
    Game game = ReadEditableGame(request);
    auto const removeFrom = [&](JsonObject& record) {
        for (Json& player : EditList(record, "Players")) {
            if (Integer(player, "UserId") == request.UserId)
                player.as_object()["IsDeleted"] = true;
        }
    };
    removeFrom(game.Record);
    for (Json& group : EditList(game.Record, "Groups"))
        removeFrom(group.as_object());
    std::set<int64_t> const left = PlayerIds(game.Record);
    if (left.empty()) {
        RemoveGame(request.Db, game.Id);
        return {};
    }
    if (game.CreatorId == request.UserId) {
        int64_t const heir = request.QueryNumber("newCreatorId", 0);
        game.CreatorId = left.contains(heir) ? heir : *left.begin();
    }
    RaiseVersion(game);
    WriteGame(request.Db, game);
    return {};
}

void AddCalls(Api& api)
{
    api.Add("GET", "3/game/{game}", Access::SignedIn, GetGame);
    api.Add("GET", "3/game/round:{round}", Access::SignedIn, GetGameByRound);
    api.Add("GET", "3/game/code:{code}", Access::SignedIn, GetGameByCode);
    api.Add("PATCH", "3/game/{game}", Access::SignedIn, PatchGame);
    api.Add("DELETE", "3/game/{game}", Access::SignedIn, DeleteGame);
    api.Add("DELETE", "3/user/{me}/game/{game}", Access::SignedIn, LeaveGame);
    api.Add("PATCH", "3/game/{game}/playedholes", Access::SignedIn, PatchPlayedHoles);
    api.Add("PATCH", "2/game/{game}/contestresults", Access::SignedIn, PatchContestResults);
    api.Add("POST", "2/game/{game}/refreshhcps", Access::SignedIn, RefreshAllHandicaps);
    api.Add("POST", "2/game/{game}/user/{user}/refreshhcps", Access::SignedIn, RefreshOneHandicap);
    api.Add("POST", "3/round/{round}/verify-scores", Access::SignedIn, VerifyScores);
    api.Add("POST", "3/game/{game}/round/{round}/group/{group}/close", Access::SignedIn, CloseGroup);
}

}

extern Feature const Games{"Games", Tables, AddCalls, nullptr};

int64_t MakeGameId(Database& database) { return NextId(database, "games"); }
int64_t MakeTeamId(Database& database) { return NextId(database, "teams"); }

void AddGame(Database& database, Game game)
{
    database.Execute("INSERT INTO Games VALUES (?, ?, ?, ?, '{}')", game.Id, game.CreatorId, MakeCode(), MakeCode());
    for (std::string_view const list : NumberedLists) {
        for (Json const& item : List(game.Record, list))
            AddGamePart(database, game.Id, list, Integer(item, "Id"));
    }
    RaiseVersion(game);
    WriteGame(database, game);
}

void AddScores(Database& database, int64_t gameId, JsonArray const& scores)
{
    for (Json const& score : scores)
        database.Execute("INSERT INTO GameResults VALUES (?, 'PlayedHoles', ?, ?, ?, ?, ?, '[]')", gameId,
            Integer(score, "RoundId"), Integer(score, "HoleNumber"), Integer(score, "UserId"),
            boost::json::serialize(score), ThisServer);
}

Game ReadGame(Request const& request, int64_t gameId, GameRight right)
{
    Row const row =
        request.Db.SelectOne("SELECT CreatorId, JoinCode, ViewCode, Record FROM Games WHERE Id = ?", gameId);
    if (!row)
        throw Refusal::NotFound("Game");
    Game game{.Id = gameId,
        .CreatorId = row.Int("CreatorId"),
        .JoinCode = row.Text("JoinCode"),
        .ViewCode = row.Text("ViewCode"),
        .Record = row.Object("Record")};
    std::string const code = Capital(request.QueryText("joinCode"));
    game.HasViewCode = code == game.ViewCode;
    game.MayEdit =
        game.CreatorId == request.UserId || code == game.JoinCode || PlayerIds(game.Record).contains(request.UserId);
    if (!game.MayEdit && !game.HasViewCode && !request.Db.Exists("SELECT 1 FROM VisibleGames WHERE GameId = ?", gameId))
        throw Refusal::Forbidden("This game is private");
    if (right == GameRight::Edit && !game.MayEdit)
        throw Refusal::Forbidden("Only players may change the game");
    if (right == GameRight::Delete && game.CreatorId != request.UserId)
        throw Refusal(403, 400, 1801, "Only who made the game can delete it");
    return game;
}

Game ReadGameOfRound(Request const& request, int64_t roundId, GameRight right)
{
    return ReadGame(request, request.Db.SelectInt("SELECT GameId FROM GameRounds WHERE RoundId = ?", roundId), right);
}

std::set<int64_t> PlayerIds(JsonObject const& game)
{
    std::set<int64_t> ids;
    for (Json const& player : List(game, "Players")) {
        if (!IsDeleted(player))
            ids.insert(Integer(player, "UserId"));
    }
    return ids;
}

bool IsRoundCompleted(Game const& game, Json const& round)
{
    if (Flag(round, "IsCompleted"))
        return true;
    int64_t const start = FromIso(Text(round, "StartTime")).value_or(0);
    if (start > 0 && start < UnixNow() - LongestOpenRound)
        return true;
    int open = 0, closed = 0;
    for (Json const& group : List(game.Record, "Groups")) {
        if (Integer(group, "RoundId") == Integer(round, "Id") && !IsDeleted(group))
            ++(Text(group, "Status") == "closed" ? closed : open);
    }
    return closed > 0 && open == 0;
}

std::string ToParText(int toPar) { return toPar == 0 ? "E" : fmt::format("{:+}", toPar); }

JsonArray ReadResults(Database& database, int64_t gameId, char const* kind)
{
    JsonArray results;
    for (Row const& row : database.Select(
             "SELECT Record FROM GameResults WHERE GameId = ? AND Kind = ? ORDER BY RoundId, HoleNumber, UserId",
             gameId, kind)) {
        Json result = Parse(row.Text("Record"));
        if (!IsDeleted(result))
            results.push_back(std::move(result));
    }
    return results;
}

JsonObject ReadCourseOfRound(Database& database, Json const& round)
{
    int64_t const courseId = Integer(round, "CourseId");
    return courseId == 0 ? JsonObject() : ShowCourse(database, courseId, CourseDetail::WithScorecard);
}

std::vector<Score> ReadScores(Database& database, int64_t gameId)
{
    std::vector<Score> scores;
    for (Json const& result : ReadResults(database, gameId, "PlayedHoles")) {
        Score const score{Integer(result, "RoundId"), int(Integer(result, "HoleNumber")), Integer(result, "UserId"),
            int(Integer(result, "Strokes"))};
        if (score.Strokes >= 0 && score.HoleNumber <= 18)
            scores.push_back(score);
    }
    return scores;
}

}
