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
#include "Backend/Games/GameRecord.h"
#include "Backend/Games/GameResults.h"
#include "Backend/Games/GameSaving.h"
#include "Backend/Games/LocalIds.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Backend/Games/Standings.h"
#include "Backend/Handicaps/HandicapRounds.h"
#include "Backend/Time.h"
#include "Backend/Users/Guests.h"
#include "Backend/Users/UserRights.h"
#include "Backend/Users/Users.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    CREATE TABLE IF NOT EXISTS Games (
        Id INTEGER PRIMARY KEY, CreatorId INTEGER NOT NULL,
        JoinCode TEXT UNIQUE, ViewCode TEXT UNIQUE, -- Null in a round of an event, which has the event's.
        IsPrivate INTEGER AS (json_type(Record, '$.IsPrivate') IS 'true') STORED, Record TEXT NOT NULL,
        ParentId INTEGER); -- The Red-vs-Blue event whose round this game is.
    CREATE INDEX IF NOT EXISTS GamesOfCreators ON Games (CreatorId);
    CREATE INDEX IF NOT EXISTS GamesOfParents ON Games (ParentId) WHERE ParentId IS NOT NULL;
    -- Who has opened a game by a code. Clients name its id alone when they fetch it again.
    CREATE TABLE IF NOT EXISTS CodeHolders (
        GameId INTEGER, UserId INTEGER, Code TEXT, PRIMARY KEY (GameId, UserId, Code)) WITHOUT ROWID;
    -- Codes from before somebody was taken out. They may stand in a chat, and count for everybody but the removed.
    CREATE TABLE IF NOT EXISTS FormerCodes (
        Code TEXT PRIMARY KEY, GameId INTEGER, IsJoinCode INTEGER, Removed TEXT) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS FormerCodesOfGames ON FormerCodes (GameId);
    -- The rounds, groups, teams and players that a game has ever had. List is the record's member that holds them.
    CREATE TABLE IF NOT EXISTS GameParts (
        GameId INTEGER, List TEXT, Id INTEGER, PRIMARY KEY (GameId, List, Id)) WITHOUT ROWID;
    -- Former records, so that a change made on an old one doesn't undo what others did since.
    CREATE TABLE IF NOT EXISTS GameVersions (
        GameId INTEGER, Version INTEGER, Record TEXT, PRIMARY KEY (GameId, Version)) WITHOUT ROWID;
    -- The last record that a start of the application has sent on top of a version, and what it had entered by then
    -- (OwnEntries.h).
    CREATE TABLE IF NOT EXISTS GameBodies (
        GameId INTEGER, Version INTEGER, Start INTEGER, Entries TEXT, Record TEXT,
        PRIMARY KEY (GameId, Version, Start)) WITHOUT ROWID;
    -- Which versions a device may name, and since when. The others are removed.
    CREATE TABLE IF NOT EXISTS HeldVersions (
        GameId INTEGER, Device TEXT, Version INTEGER, Time INTEGER, PRIMARY KEY (GameId, Device, Version)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS HoldersOfVersions ON HeldVersions (GameId, Version);
    CREATE TABLE IF NOT EXISTS GameRounds (
        RoundId INTEGER PRIMARY KEY, GameId INTEGER NOT NULL, CourseId INTEGER, StartTime INTEGER, OpenUntil INTEGER);
    CREATE INDEX IF NOT EXISTS RoundsOfGames ON GameRounds (GameId);
    CREATE TABLE IF NOT EXISTS GamePlayers (
        GameId INTEGER, UserId INTEGER,
        HasLeft INTEGER, -- After a round that they have played.
        PRIMARY KEY (GameId, UserId)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS GamesOfPlayers ON GamePlayers (UserId);
    -- Rounds that a golfer has deleted from their history, and those that they don't play as they have left the event.
    CREATE TABLE IF NOT EXISTS HiddenRounds (
        UserId INTEGER, RoundId INTEGER, GameId INTEGER, IsAbsent INTEGER, PRIMARY KEY (UserId, RoundId)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS HiddenRoundsOfGames ON HiddenRounds (GameId);
    CREATE VIEW IF NOT EXISTS UserRounds AS
        SELECT UserId, RoundId, GameId, CourseId, StartTime FROM GamePlayers JOIN GameRounds USING (GameId)
        WHERE NOT EXISTS (SELECT 1 FROM HiddenRounds AS Hidden WHERE IsAbsent
            AND Hidden.UserId = GamePlayers.UserId AND Hidden.RoundId = GameRounds.RoundId);
    -- What the caller may see without a code. Whatever is worked out from a golfer's games starts from these two.
    CREATE VIEW IF NOT EXISTS VisibleGames AS
        SELECT Id AS GameId FROM Games
        WHERE (NOT IsPrivate AND Id NOT IN (SELECT GameId FROM GamePlayers WHERE UserId IN Blockers))
            OR CreatorId = caller()
            OR EXISTS (SELECT 1 FROM GamePlayers WHERE GameId = Games.Id AND UserId = caller());
    CREATE VIEW IF NOT EXISTS VisibleRounds AS
        SELECT UserRounds.* FROM UserRounds JOIN VisibleGames USING (GameId)
        WHERE UserId NOT IN Blockers AND NOT EXISTS (SELECT 1 FROM HiddenRounds
            WHERE HiddenRounds.UserId = UserRounds.UserId AND HiddenRounds.RoundId = UserRounds.RoundId);
    CREATE VIEW IF NOT EXISTS PlayedCourses AS -- Those of a round, and those that golfers say they have played.
        SELECT UserId, CourseId FROM FinishedRounds
        -- With duplicates: a plain UNION would read the rounds of all golfers for one.
        UNION ALL SELECT UserId, CourseId FROM CourseMarks WHERE IsPlayed AND UserId NOT IN Blockers;
    -- Scores ("PlayedHoles") and contest results ("ContestResults").
    CREATE TABLE IF NOT EXISTS GameResults (
        GameId INTEGER, Kind TEXT, RoundId INTEGER, HoleNumber INTEGER, UserId INTEGER, Record TEXT,
        WriterId INTEGER, -- The golfer whose phone sent it.
        Start INTEGER, Entry INTEGER, -- The number of the entry (OwnEntries.h).
        Change INTEGER, -- Rises with each result that is written in the game.
        FormerWriterId INTEGER, FormerRecord TEXT, -- Whose result this one has corrected, and what it was.
        PRIMARY KEY (GameId, Kind, RoundId, HoleNumber, UserId)) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS ChangesOfResults ON GameResults (GameId, Change);
    -- Numbers that a device gave to what it made itself. It may send them again after any time. Start is that of the first
    -- entry in the game (OwnEntries.h), as the device may one day give a number again.
    CREATE TABLE IF NOT EXISTS LocalIds (
        Device TEXT, LocalId INTEGER, Id INTEGER, Start INTEGER, PRIMARY KEY (Device, LocalId)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS Counters (
        Name TEXT PRIMARY KEY, Last INTEGER) WITHOUT ROWID;
    INSERT OR IGNORE INTO Counters VALUES ('games', 5000), ('teams', 100000000);
    CREATE TABLE IF NOT EXISTS Verifications (
        RoundId INTEGER, PlayerId INTEGER, UserId INTEGER, Time INTEGER, PRIMARY KEY (RoundId, PlayerId)) WITHOUT ROWID;
)";

// What players collect. Those who keep their scores need to know.
constexpr std::array StatisticsChoices{
    "CollectStats", "CollectPuttLengthStats", "CollectGreenMissStats", "CollectPenaltyStats"};

int64_t NextId(Database& database, char const* counter)
{
    database.Execute("UPDATE Counters SET Last = Last + 1 WHERE Name = ?", counter);
    return database.SelectInt("SELECT Last FROM Counters WHERE Name = ?", counter);
}

std::string MakeCode(Database& database)
{
    constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789"; // None that looks like another.
    std::string const random = MakeToken();
    std::string code;
    for (size_t i = 0; i < 6; ++i)
        code += letters[std::stoul(random.substr(2 * i, 2), nullptr, 16) % letters.size()];
    bool const isTaken = database.Exists("SELECT 1 FROM Games WHERE JoinCode = ?1 OR ViewCode = ?1 "
                                         "UNION ALL SELECT 1 FROM FormerCodes WHERE Code = ?1",
        code);
    return isTaken ? MakeCode(database) : code;
}

std::string Capital(std::string text)
{
    std::transform(
        text.begin(), text.end(), text.begin(), [](unsigned char letter) { return char(std::toupper(letter)); });
    return text;
}

std::string GuesserOfCodes(Request const& request) { return "codes/" + std::to_string(request.UserId); }

JsonArray ShowCourses(Database& database, JsonObject const& game)
{
    JsonArray courses;
    std::set<int64_t> shown;
    for (Json const& round : List(game, "Rounds")) {
        int64_t const courseId = Integer(round, "CourseId");
        if (courseId == 0 || !shown.insert(courseId).second)
            continue;
        JsonObject const course = ReadCourseOfRound(database, game, round);
        Json const& scorecard = course.at("Scorecard");
        courses.push_back(
            JsonObject{{"Id", courseId}, {"Name", course.at("CourseName")}, {"ClubName", course.at("ClubName")},
                {"Geolocation", course.at("Geolocation")}, {"Holes", Member(scorecard, "Holes")},
                {"Teeboxes", Member(scorecard, "Teeboxes")}, {"ClubTimezone", course.at("ClubTimezone")}});
    }
    return courses;
}

// Whether tournament support may edit the game like its organiser, as in the application.
bool IsSupported(Game const& game)
{
    std::string const type = Text(game.Record, "TournamentType");
    return game.ParentId != 0 || type == "user" || type == "rvb";
}

Game ReadEditableGame(Request const& request) { return ReadGame(request, request.Id("game"), GameRight::Edit); }

// A phone may still ask by the negative id that it gave.
Answer GetGame(Request& request)
{
    return ShowGame(request, ReadGame(request, LocalIds(request).ToReal(request.Id("game")), GameRight::See));
}

Answer GetGameByRound(Request& request)
{
    return ShowGame(request, ReadGameOfRound(request, LocalIds(request).ToReal(request.Id("round")), GameRight::See));
}

Answer GetGameByCode(Request& request)
{
    std::string code = Capital(request.PathText("code"));
    std::string const present =
        request.Db.SelectText("SELECT iif(IsJoinCode, JoinCode, ViewCode) FROM FormerCodes JOIN Games ON Id = GameId "
                              "WHERE Code = ? AND (caller() NOT IN (SELECT value FROM json_each(Removed)) OR EXISTS ("
                              "SELECT 1 FROM GamePlayers WHERE GameId = Id AND UserId = caller() AND NOT HasLeft))",
            code);
    if (!present.empty())
        code = present;
    Row const row = request.Db.SelectOne("SELECT Id FROM Games WHERE JoinCode = ?1 OR ViewCode = ?1", code);
    if (!request.Server.Guesses->Check(GuesserOfCodes(request), [&] { return bool(row); }))
        throw Refusal(404, 404, 1, "No game has this code");
    request.Query["joinCode"] = code;
    request.Db.Execute("INSERT OR IGNORE INTO CodeHolders VALUES (?, ?, ?)", row.Int("Id"), request.UserId, code);
    request.Db.Execute(
        "DELETE FROM HiddenRounds WHERE NOT IsAbsent AND GameId = ? AND UserId = ?", row.Int("Id"), request.UserId);
    return ShowGame(request, ReadGame(request, row.Int("Id"), GameRight::See));
}

Answer PatchGame(Request& request)
{
    Game game = SaveGame(request, request.Id("game"), request.Body());
    NumberRounds(request.Db, game);
    return ShowGame(request, game);
}

// Scores count whatever the client knows of the game, but 205 tells it to fetch the present one.
Answer WithFreshness(Request const& request, Game const& game, Answer answer)
{
    if (request.QueryText("configVersion").empty())
        return answer;
    int64_t const known = request.QueryNumber("configVersion", 0);
    LeaveOlderVersions(request, game.Id, known);
    if (known < Integer(game.Record, "ConfigVersion"))
        answer.Status = 205;
    return answer;
}

// A round isn't left open while its scores come in. Phones hear of that once a day.
void KeepScoredRoundsOpen(Database& database, Game& game, JsonArray const& results)
{
    std::set<int64_t> late;
    for (Json const& result : results) {
        int64_t const roundId = Integer(result, "RoundId");
        if (OpenUntil(game.Record, Find(List(game.Record, "Rounds"), "Id", roundId)) < UnixNow() + LongestOpenRound / 2)
            late.insert(roundId);
    }
    JsonObject const former = game.Record;
    for (int64_t const roundId : late)
        KeepOpen(game, roundId);
    if (game.Record != former)
        WriteGame(database, game);
}

// A golfer who has deleted the round from their history, and plays on after all, has it there again.
void BringBack(Request const& request, Game const& game, JsonArray const& results)
{
    KnownGame const record(game.Record);
    for (auto const group : record.Groups()) {
        auto const place = group.FindPlace(request.UserId);
        auto const isOwn = [&](Json const& result) {
            int64_t const scorer = Integer(result, "UserId");
            return Integer(result, "RoundId") == group.RoundId()
                && (scorer == request.UserId || scorer == record.TeamOf(place));
        };
        if (place && !group.HasEnded() && std::ranges::any_of(results, isOwn))
            request.Db.Execute("DELETE FROM HiddenRounds WHERE NOT IsAbsent AND RoundId = ? AND UserId = ?",
                group.RoundId(), request.UserId);
    }
}

Answer PatchResults(Request& request, ResultKind kind)
{
    Game game = ReadEditableGame(request);
    Json const results = request.Body();
    JsonArray const kept = WriteResults(request, game, kind, ToList(results));
    KeepScoredRoundsOpen(request.Db, game, ToList(results));
    BringBack(request, game, ToList(results));
    MarkHandicapRounds(request.Db, game);
    int64_t const since = request.QueryNumber("since", 0); // What the caller has, as in GetNewResults.
    JsonArray stored =
        since > 0 ? ReadNewResults(request.Db, game.Id, kind, since) : ReadResults(request.Db, game.Id, kind);
    stored.insert(stored.end(), kept.begin(), kept.end());
    if (kind == ResultKind::Contest)
        return WithFreshness(request, game, std::move(stored));
    return WithFreshness(request, game, JsonObject{{"Id", game.Id}, {"PlayedHoles", std::move(stored)}});
}

// The results that the caller hasn't got yet. The number of the latest one goes into the caller's next question.
Answer GetNewResults(Request& request)
{
    Game const game = ReadGame(request, request.Id("game"), GameRight::See);
    int64_t const since = request.QueryNumber("since", 0);
    int64_t const latest = LatestChange(request.Db, game.Id);
    JsonObject news{{"Change", latest}};
    if (latest != since) {
        news["PlayedHoles"] = ReadNewResults(request.Db, game.Id, ResultKind::Score, since);
        news["ContestResults"] = ReadNewResults(request.Db, game.Id, ResultKind::Contest, since);
        if (request.QueryFlag("roundResults"))
            news["PlayerRoundResults"] = ShowRoundResults(request.Db, game, request.UserId);
    }
    return WithFreshness(request, game, std::move(news));
}

Answer PatchPlayedHoles(Request& request) { return PatchResults(request, ResultKind::Score); }
Answer PatchContestResults(Request& request) { return PatchResults(request, ResultKind::Contest); }

// Sets the handicap of one player, or of all members when `onlyUserId` is 0. Without a value golfers get their own index.
Answer RefreshHandicaps(Request& request, int64_t onlyUserId)
{
    Game game = ReadEditableGame(request);
    bool const isOwnIndex = onlyUserId == request.UserId && request.QueryText("hcp").empty();
    if (IsOfEvent(game) && !game.IsOrganiser && !isOwnIndex)
        throw Refusal::Forbidden("Only its organiser can change the handicaps of this game");
    JsonObject const former = game.Record;
    std::map<int64_t, double> handicaps;
    EditedGame const record(game.Record);
    for (auto const player : record.AllPlayers()) {
        int64_t const userId = player.UserId();
        if (onlyUserId != 0 && userId != onlyUserId)
            continue;
        JsonObject const user = ReadUser(request.Db, userId);
        if (onlyUserId == 0 && Flag(user, "IsTemporary"))
            continue; // Guests have no index of their own: what was entered for them holds.
        std::string const wanted = onlyUserId ? request.QueryText("hcp") : "";
        auto const handicap = wanted.empty() ? Real(user, "Hcp") : ToDecimal(wanted);
        if (!handicap)
            throw Refusal::BadInput("The handicap is no number");
        handicaps[userId] = std::clamp(*handicap, -54.0, 10.0);
        player.Set("Hcp", handicaps[userId]);
        if (!wanted.empty())
            CorrectGuest(request.Db, userId, handicaps[userId]);
    }
    if (onlyUserId != 0 && handicaps.empty())
        throw Refusal(404, 400, 1101, "This golfer doesn't play in the game");
    std::set<int64_t> const played = IsOfEvent(game) ? FindPlayedGroups(request.Db, game) : std::set<int64_t>();
    for (auto const group : record.AllGroups()) {
        if (group.HasEnded() || record.FindRound(group.RoundId()).Is("IsCompleted") || played.contains(group.Id()))
            continue;
        for (auto const place : group.AllPlaces()) {
            if (auto const found = handicaps.find(place.UserId()); found != handicaps.end())
                place.Set("Hcp", found->second);
        }
    }
    game.Record["LastHcpRefresh"] = ToIso(UnixNow());
    WriteGame(request.Db, game);
    PassOnPlayers(request.Db, game, former);
    return ShowGame(request, game);
}

Answer RefreshAllHandicaps(Request& request) { return RefreshHandicaps(request, 0); }
Answer RefreshOneHandicap(Request& request) { return RefreshHandicaps(request, request.Id("user")); }

Answer VerifyScores(Request& request)
{
    int64_t const roundId = request.Id("round");
    Game const game = ReadGameOfRound(request, roundId, GameRight::Edit);
    Json const body = request.Body();
    std::set<int64_t> playerIds;
    for (Json const& player : List(body, "PlayerIds"))
        playerIds.insert(ToInteger(player, 0));
    for (int64_t const playerId : playerIds) {
        CheckCompetitor(request.Db, game, playerId);
        if (!MayScore(game, request.UserId, roundId, playerId))
            throw Refusal::Forbidden("Only their own group confirms the scores of these players");
        request.Db.Execute(
            "INSERT OR REPLACE INTO Verifications VALUES (?, ?, ?, ?)", roundId, playerId, request.UserId, UnixNow());
    }
    return {};
}

Answer CloseGroup(Request& request)
{
    Game game = ReadEditableGame(request);
    auto const group = FindIn(EditedGame(game.Record).AllGroups(), request.Id("group"));
    if (!group || group.RoundId() != request.Id("round"))
        throw Refusal(404, 400, 1301, "The game has no such group");
    if (!MayEndRound(game, *group.Data, request.UserId))
        throw Refusal::Forbidden("Only its organiser can end the round of another group");
    group.Set("Status", "closed");
    WriteGame(request.Db, game);
    return {};
}

void AddCalls(Api& api)
{
    api.Add("GET", "3/game/{game}", Access::SignedIn, GetGame);
    api.Add("GET", "3/game/round:{round}", Access::SignedIn, GetGameByRound);
    api.Add("GET", "3/game/code:{code}", Access::SignedIn, GetGameByCode);
    api.Add("GET", "3/game/{game}/results", Access::SignedIn, GetNewResults);
    api.Add("PATCH", "3/game/{game}", Access::SignedIn, PatchGame);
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

void AddEmptyGame(Database& database, int64_t gameId, int64_t creatorId)
{
    database.Execute("INSERT INTO Games (Id, CreatorId, JoinCode, ViewCode, Record) VALUES (?, ?, ?, ?, '{}')", gameId,
        creatorId, MakeCode(database), MakeCode(database));
}

void AddGame(Database& database, Game game)
{
    AddEmptyGame(database, game.Id, game.CreatorId);
    for (std::string_view const list : NumberedLists) {
        for (Json const& item : List(game.Record, list))
            AddGamePart(database, game.Id, list, Integer(item, "Id"));
    }
    WriteGame(database, game);
}

void FollowHandicap(Database& database, int64_t userId, double former, double present)
{
    auto const follow = [&](auto const& player) {
        if (player.UserId() == userId && std::abs(player.Hcp() - former) < 0.05)
            player.Set("Hcp", present);
    };
    for (Row const& row : database.Select(
             "SELECT Id, CreatorId, ParentId, Record FROM Games "
             "WHERE Id IN (SELECT GameId FROM UserRounds WHERE UserId = ? AND StartTime > unixepoch() - 3600) "
             "AND NOT EXISTS (SELECT 1 FROM GameResults WHERE GameId = Games.Id)",
             userId)) {
        Game game{.Id = row.Int("Id"),
            .CreatorId = row.Int("CreatorId"),
            .ParentId = row.Int("ParentId"),
            .Record = row.Object("Record")};
        if (IsOfEvent(game))
            continue;
        JsonObject const former = game.Record;
        std::ranges::for_each(EditedGame(game.Record).AllPlayers(), follow);
        std::ranges::for_each(EditedGame(game.Record).AllPlaces(), follow);
        if (game.Record != former)
            WriteGame(database, game);
    }
}

void ChangeCodes(Database& database, Game& game, std::set<int64_t> const& removed, bool isNowPrivate)
{
    auto const change = [&](std::string& code, bool isJoinCode) {
        std::string const former = std::exchange(code, MakeCode(database));
        database.Execute("UPDATE CodeHolders SET Code = ? WHERE GameId = ? AND Code = ?", code, game.Id, former);
        database.Execute("INSERT INTO FormerCodes VALUES (?, ?, ?, '[]')", former, game.Id, isJoinCode);
    };
    change(game.JoinCode, /*isJoinCode=*/true);
    if (isNowPrivate) {
        game.ViewCode = MakeCode(database); // Everybody could see the former one.
        database.Execute("DELETE FROM FormerCodes WHERE GameId = ? AND NOT IsJoinCode", game.Id);
    } else if (Flag(game.Record, "IsPrivate")) {
        change(game.ViewCode, /*isJoinCode=*/false);
    }
    for (int64_t const userId : removed) {
        database.Execute("DELETE FROM CodeHolders WHERE GameId = ? AND UserId = ?", game.Id, userId);
        database.Execute(
            "UPDATE FormerCodes SET Removed = json_insert(Removed, '$[#]', ?) WHERE GameId = ?", userId, game.Id);
    }
    database.Execute("UPDATE Games SET JoinCode = ?, ViewCode = ? WHERE Id = ?", game.JoinCode, game.ViewCode, game.Id);
}

void WriteGame(Database& database, Game& game)
{
    if (game.ParentId != 0) // A round of a private event is private.
        game.Record["IsPrivate"] = database.SelectInt("SELECT IsPrivate FROM Games WHERE Id = ?", game.ParentId) != 0;
    int64_t const version = Integer(game.Record, "ConfigVersion") + 1;
    game.Record["ConfigVersion"] = version;
    std::string const record = boost::json::serialize(game.Record);
    database.Execute("UPDATE Games SET Record = ?, CreatorId = ? WHERE Id = ?", record, game.CreatorId, game.Id);
    database.Execute("INSERT OR REPLACE INTO GameVersions VALUES (?, ?, ?)", game.Id, version, record);
    KnownGame const parts(game.Record);
    for (auto const round : parts.AllRounds()) {
        database.Execute("INSERT OR REPLACE INTO GameRounds VALUES (?, ?, ?, ?, ?)", round.Id(), game.Id,
            round.Number("CourseId"), round.StartTime().value_or(0), OpenUntil(game.Record, *round.Data));
        if (!round.IsIn())
            database.Execute("DELETE FROM GameRounds WHERE RoundId = ?", round.Id());
    }
    database.Execute("DELETE FROM GamePlayers WHERE GameId = ?", game.Id);
    database.Execute("DELETE FROM HiddenRounds WHERE IsAbsent AND GameId = ?", game.Id);
    for (auto const player : parts.Players()) {
        int64_t const userId = player.UserId();
        database.Execute("INSERT OR IGNORE INTO GamePlayers VALUES (?, ?, ?)", game.Id, userId, player.HasLeft());
        AddGamePart(database, game.Id, "Players", userId);
        for (auto const round : parts.AllRounds()) {
            if (player.HasLeft() && !parts.HasPlace(round.Id(), userId))
                database.Execute(
                    "INSERT OR REPLACE INTO HiddenRounds VALUES (?, ?, ?, 1)", userId, round.Id(), game.Id);
        }
    }
    TouchParent(database, game);
}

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
        round.as_object()["Order"] = IsDeleted(round) ? -1 : count;
        int64_t const openUntil = OpenUntil(game.Record, round);
        round.as_object()["OpenUntil"] = openUntil == INT64_MAX ? Json() : Json(ToIso(openUntil));
        rounds.push_back(std::move(round));
    }
    if (game.ParentId != 0)
        MarkRoundsOfEvent(request.Db, game, rounds);
    // Names and pictures are the golfers' own. A guest is what the game says.
    JsonArray players;
    for (Json player : List(game.Record, "Players")) {
        JsonObject const user = ReadUser(request.Db, Integer(player, "UserId"));
        JsonObject& entry = player.as_object();
        entry["Email"] = "";
        entry["IsTemporary"] = user.at("IsTemporary"); // Whatever a phone says.
        if (!Flag(user, "IsTemporary")) {
            entry["FirstName"] = user.at("firstName");
            entry["LastName"] = user.at("lastName");
            for (char const* name : {"HasAvatar", "HasCoverImg", "CountryId", "HomeClubId"})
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
    if (IsParentEvent(game))
        MarkPlayersInRounds(request.Db, game, players);

    JsonObject const made{{"Id", game.Id}, {"CreatorId", game.CreatorId}, {"Rounds", std::move(rounds)},
        {"Players", std::move(players)}, {"GameCode", game.MayEdit ? game.JoinCode : ""}, {"ViewCode", game.ViewCode},
        {"IsMultiround", count > 1}, {"IsReadOnly", IsReadOnly(game, request.UserId)},
        {"IsViewOnly", game.HasViewCode && !game.MayEdit}, {"IsCompleted", count > 0 && isCompleted},
        {"Conversation", ShowGameConversation(request, game.Id)}, {"Children", ShowChildren(request.Db, game)},
        {"SponsorElements", JsonArray()}, {"Parent", ShowParent(request.Db, game)},
        {"Links", Member(game.Record, "Links")}, {"Courses", ShowCourses(request.Db, game.Record)},
        {"PlayerRoundResults",
            request.QueryFlag("roundResults") ? ShowRoundResults(request.Db, game, request.UserId) : JsonArray()},
        {"PlayedHoles",
            request.QueryFlag("playedHoles") ? ReadResults(request.Db, game.Id, ResultKind::Score) : JsonArray()},
        {"ContestResults",
            request.QueryFlag("contestResults") ? ReadResults(request.Db, game.Id, ResultKind::Contest) : JsonArray()}};
    Merge(shown, made);
    HoldVersion(request, game.Id, Integer(game.Record, "ConfigVersion"));
    return shown;
}

Game ReadGame(Request const& request, int64_t gameId, GameRight right)
{
    // What a golfer may do with an event, they may do with its rounds.
    Row const row = request.Db.SelectOne(
        "SELECT Game.CreatorId, Game.ParentId, Game.Record, Event.Id AS EventId, Event.CreatorId AS OrganiserId, "
        "Event.JoinCode, Event.ViewCode FROM Games AS Game "
        "JOIN Games AS Event ON Event.Id = ifnull(Game.ParentId, Game.Id) WHERE Game.Id = ?",
        gameId);
    if (!row)
        throw Refusal::NotFound("Game");
    int64_t const eventId = row.Int("EventId");
    Game game{.Id = gameId,
        .CreatorId = row.Int("CreatorId"),
        .ParentId = row.Int("ParentId"),
        .JoinCode = row.Text("JoinCode"),
        .ViewCode = row.Text("ViewCode"),
        .Record = row.Object("Record")};
    std::string const code = Capital(request.QueryText("joinCode"));
    game.HasViewCode = code == game.ViewCode;
    game.IsOrganiser = request.UserId == game.CreatorId || request.UserId == row.Int("OrganiserId");
    bool const isInside = game.IsOrganiser || IsPlaying(game, request.UserId)
        || request.Db.Exists(
            "SELECT 1 FROM GamePlayers WHERE NOT HasLeft AND GameId = ? AND UserId = ?", eventId, request.UserId);
    // Codes don't count for golfers whom a player has blocked.
    bool const isBlocked = !isInside
        && request.Db.Exists(
            "SELECT 1 FROM GamePlayers WHERE GameId IN (?, ?) AND UserId IN Blockers", gameId, eventId);
    auto const knows = [&](std::string const& secret) {
        return !isBlocked
            && (code == secret
                || (!game.HasViewCode
                    && request.Db.Exists("SELECT 1 FROM CodeHolders WHERE GameId = ? AND UserId = ? AND Code = ?",
                        eventId, request.UserId, secret)));
    };
    game.MayEdit = isInside || knows(game.JoinCode);
    bool const maySee = game.MayEdit || knows(game.ViewCode);
    if (!code.empty() && !game.MayEdit)
        request.Server.Guesses->Check(
            GuesserOfCodes(request), [&] { return code == game.JoinCode || code == game.ViewCode; });
    if (!maySee && !request.Db.Exists("SELECT 1 FROM VisibleGames WHERE GameId = ?", gameId))
        throw Refusal::Forbidden("This game is private");
    if (!game.IsOrganiser && IsSupported(game) && HasPrivilege(ReadUser(request.Db, request.UserId), TournamentSupport))
        game.IsOrganiser = game.MayEdit = true;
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

Json const& Find(JsonArray const& list, std::string_view member, int64_t value)
{
    static Json const none;
    auto const found = std::ranges::find_if(
        list, [&](Json const& item) { return Integer(item, member) == value && !IsDeleted(item); });
    return found == list.end() ? none : *found;
}

std::set<int64_t> PlayerIds(JsonObject const& game)
{
    std::set<int64_t> ids;
    for (auto const player : KnownGame(game).Players())
        ids.insert(player.UserId());
    return ids;
}

bool IsPlaying(Game const& game, int64_t userId)
{
    KnownGame const record(game.Record);
    auto const player = record.FindPlayer(userId);
    return player && (!player.HasLeft() || std::ranges::any_of(record.Rounds(), [&](auto const& round) {
        return !IsRoundCompleted(game, *round.Data) && record.HasPlace(round.Id(), userId);
    }));
}

int64_t OpenUntil(JsonObject const& game, Json const& round)
{
    int64_t const roundId = Integer(round, "Id");
    int64_t const start = FromIso(Text(round, "StartTime")).value_or(0);
    if (start <= 0)
        return INT64_MAX;
    int64_t latest = std::max(start, Integer(Find(List(game, "LastChanges"), "Id", roundId), "Time"));
    for (auto const group : KnownGame(game).GroupsOf(roundId))
        latest = std::max(latest, group.StartTime().value_or(0));
    return latest + LongestOpenRound;
}

bool IsForgotten(JsonObject const& game, Json const& round) { return OpenUntil(game, round) <= UnixNow(); }

void KeepOpen(Game& game, int64_t roundId, bool isReopened)
{
    if (!isReopened && IsForgotten(game.Record, Find(List(game.Record, "Rounds"), "Id", roundId)))
        return;
    JsonArray& changes = EditList(game.Record, "LastChanges");
    Json* const change = FindItem(changes, "Id", roundId);
    (change ? *change : changes.emplace_back(nullptr)) = JsonObject{{"Id", roundId}, {"Time", UnixNow()}};
}

void KeepChangedRoundsOpen(Game& game, JsonObject const& changed)
{
    auto const partsOf = [](JsonObject const& record, int64_t roundId) {
        JsonArray parts{Find(List(record, "Rounds"), "Id", roundId)};
        std::ranges::copy_if(List(record, "Groups"), std::back_inserter(parts),
            [&](Json const& group) { return Integer(group, "RoundId") == roundId; });
        return parts;
    };
    for (Json const& round : List(changed, "Rounds")) {
        int64_t const id = Integer(round, "Id");
        bool const isReopened =
            Flag(Find(List(game.Record, "Rounds"), "Id", id), "IsCompleted") && !Flag(round, "IsCompleted");
        if (partsOf(changed, id) != partsOf(game.Record, id))
            KeepOpen(game, id, isReopened);
    }
}

bool IsRoundCompleted(Game const& game, Json const& round)
{
    if (Flag(round, "IsCompleted") || IsForgotten(game.Record, round))
        return true;
    auto groups = KnownGame(game.Record).GroupsOf(Integer(round, "Id"));
    return !groups.empty() && std::ranges::all_of(groups, &GroupView<Json const>::HasEnded);
}

std::string ToParText(int toPar) { return toPar == 0 ? "E" : fmt::format("{:+}", toPar); }

JsonObject ReadCourseOfRound(Database& database, JsonObject const& game, Json const& round)
{
    int64_t const courseId = Integer(round, "CourseId");
    int64_t firstStart = INT64_MAX;
    for (auto const other : KnownGame(game).Rounds()) {
        if (other.Number("CourseId") == courseId)
            firstStart = std::min(firstStart, other.StartTime().value_or(INT64_MAX));
    }
    return courseId == 0 ? JsonObject() : ShowCourseAt(database, courseId, firstStart);
}

}
