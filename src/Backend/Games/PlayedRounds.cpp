#include "Backend/Games/PlayedRounds.h"

#include <algorithm>
#include <map>
#include <set>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/GameRecord.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/Standings.h"
#include "Backend/Social/Notifications.h"
#include "Backend/Time.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

constexpr char const* Tables = R"(
    -- One row for each player and round of a game, played or not. See PlayedRound for the figures.
    CREATE TABLE IF NOT EXISTS PlayedRounds (
        UserId INTEGER, RoundId INTEGER, GameId INTEGER, CourseId INTEGER, StartTime INTEGER,
        ClubTime TEXT,         -- The start by the club's clock: begins with the day, month and year of the round.
        HasGroup INTEGER,
        FinishTime INTEGER,    -- When it was closed, or will have been left open for too long.
        OpenUntil INTEGER,     -- The latter, whoever has closed it. The round's figures change then.
        LastScoreTime INTEGER,
        IsAnnounced INTEGER,   -- The features have been told that it is finished.
        WasForgotten INTEGER,  -- It had been left open for too long when this was written.
        HoleCount INTEGER, FormatId INTEGER, IsSimulator INTEGER, PlayerCount INTEGER,
        Hcp REAL, HcpStatus TEXT, TeeName TEXT, CourseRating REAL, Slope INTEGER,
        HolesPlayed INTEGER,   -- Also those of a team's one ball.
        IsComplete INTEGER, Strokes INTEGER, ToPar INTEGER, Place INTEGER, LongestDrive REAL,
        HidesResult INTEGER,   -- It has scores on the final holes, which others don't see yet.
        Listing TEXT,          -- What else the lists of rounds show, and the "Total" by the round's format.
        Holes TEXT,
        PRIMARY KEY (UserId, RoundId));
    CREATE INDEX IF NOT EXISTS PlayedRoundsOfGames ON PlayedRounds (GameId);
    CREATE INDEX IF NOT EXISTS PlayedRoundsByStart ON PlayedRounds (UserId, StartTime, RoundId);
    CREATE INDEX IF NOT EXISTS RoundsToForget ON PlayedRounds (OpenUntil) WHERE NOT WasForgotten;
    -- Also of games that the caller doesn't see. Kind is a sum of Figures::RoundKind.
    CREATE VIEW IF NOT EXISTS AllPlayedRounds AS
        SELECT PlayedRounds.*, FinishTime <= unixepoch() AS IsOver, (Holes = '') + 2 * IsSimulator + 4 * IsPrivate AS Kind,
            EXISTS (SELECT 1 FROM VisibleGames WHERE VisibleGames.GameId = PlayedRounds.GameId) AS IsVisible
        FROM PlayedRounds CROSS JOIN Games ON Games.Id = GameId
        WHERE UserId NOT IN Blockers AND NOT EXISTS (SELECT 1 FROM HiddenRounds
            WHERE HiddenRounds.UserId = PlayedRounds.UserId AND HiddenRounds.RoundId = PlayedRounds.RoundId);
    CREATE VIEW IF NOT EXISTS VisiblePlayedRounds AS SELECT * FROM AllPlayedRounds WHERE IsVisible;
    CREATE VIEW IF NOT EXISTS FinishedRounds AS SELECT * FROM VisiblePlayedRounds WHERE IsOver AND HolesPlayed > 0;

    -- Single rounds whose maker doesn't play: for friends or guests, or without anybody yet.
    CREATE VIEW IF NOT EXISTS RoundsForOthers AS
        SELECT CreatorId, GameId, RoundId, CourseId, StartTime,
            EXISTS (SELECT 1 FROM PlayedRounds AS Played WHERE Played.GameId = GameRounds.GameId
                AND Played.RoundId = GameRounds.RoundId AND HolesPlayed > 0) AS IsPlayed,
            ifnull((SELECT max(FinishTime) FROM PlayedRounds AS Played WHERE Played.GameId = GameRounds.GameId
                AND Played.RoundId = GameRounds.RoundId), OpenUntil) <= unixepoch() AS IsOver
        FROM Games CROSS JOIN GameRounds ON GameId = Games.Id
        WHERE ParentId IS NULL AND ifnull(json_extract(Record, '$.TournamentType'), '') = ''
            AND NOT EXISTS (SELECT 1 FROM GamePlayers WHERE GameId = Games.Id AND UserId = CreatorId)
            AND NOT EXISTS (SELECT 1 FROM HiddenRounds
                WHERE HiddenRounds.RoundId = GameRounds.RoundId AND UserId = CreatorId);

    -- The games whose figures are out of date. Triggers fill it, so that no writer of games can forget to.
    CREATE TABLE IF NOT EXISTS ChangedGames (GameId INTEGER PRIMARY KEY);
    CREATE TRIGGER IF NOT EXISTS GameChanged AFTER UPDATE ON Games
        BEGIN INSERT OR IGNORE INTO ChangedGames VALUES (NEW.Id); END;
    CREATE TRIGGER IF NOT EXISTS ResultWritten AFTER INSERT ON GameResults
        BEGIN INSERT OR IGNORE INTO ChangedGames VALUES (NEW.GameId); END;
    CREATE TRIGGER IF NOT EXISTS GameRemoved AFTER DELETE ON Games
        BEGIN DELETE FROM PlayedRounds WHERE GameId = OLD.Id; END;
)";

// The time from the start to the last score is taken for the time of play when it lies between these, for each hole.
constexpr int64_t QuickestHole = 3 * 60;
constexpr int64_t SlowestHole = 30 * 60;

constexpr double MetresPerInch = 0.0254;
constexpr double LongestInches = 40'000;
constexpr int64_t LongestDriveContest = 2; // ContestType::LongestDrive

PlayedRound ToPlayedRound(Row const& row)
{
    PlayedRound round{.UserId = row.Int("UserId"),
        .GameId = row.Int("GameId"),
        .RoundId = row.Int("RoundId"),
        .CourseId = row.Int("CourseId"),
        .StartTime = row.Int("StartTime"),
        .ClubTime = row.Text("ClubTime"),
        .HoleCount = int(row.Int("HoleCount")),
        .FormatId = int(row.Int("FormatId")),
        .IsSimulator = row.Flag("IsSimulator"),
        .PlayerCount = int(row.Int("PlayerCount")),
        .Hcp = row.Real("Hcp"),
        .HcpStatus = row.Text("HcpStatus"),
        .TeeName = row.Text("TeeName"),
        .CourseRating = row.Real("CourseRating"),
        .Slope = int(row.Int("Slope")),
        .Place = int(row.Int("Place")),
        .LongestDrive = row.Real("LongestDrive"),
        .HidesResult = row.Flag("HidesResult"),
        .Holes = UnpackHoles(row.Text("Holes"))};
    int64_t const duration = row.Int("LastScoreTime") - round.StartTime;
    int64_t const holes = row.Int("HolesPlayed");
    if (duration >= holes * QuickestHole && duration <= holes * SlowestHole)
        round.Duration = duration;
    return round;
}

// How the match stands for this side, without a word of who has won: "2U" is 2 up, and having lost 5&4 is 5 down, "5D".
std::string ShowMatch(Standing const& standing)
{
    size_t const end = standing.Score.find_first_of(" &");
    if (end == std::string::npos || (standing.Place == 1 && standing.Score[end] == '&'))
        return standing.Score;
    return standing.Score.substr(0, end) + (standing.Place == 1 ? "U" : "D");
}

struct Changes {
    std::vector<RoundProgress> Progress;
    std::vector<PlayedRound> Finished;
    std::set<int64_t> Concerned; // Whose lists and statistics are others now. Scores of a round under way don't count.
};

// Works out and stores the rows of one round.
class RoundWriter {
public:
    RoundWriter(Database& database, Game const& game, Json const& round, JsonArray const& scores)
        : _db(database),
          _game(game),
          _round{&round},
          _roundId(Integer(round, "Id")),
          _openUntil(OpenUntil(game.Record, round)),
          _hiddenHoles(CountHiddenHoles(game, round)),
          _course(ReadCourseOfRound(database, game.Record, round)),
          _standings(ScoreRound(game, round, _course, scores)),
          _userIds(database.SelectInts("SELECT UserId FROM UserRounds WHERE RoundId = ? ORDER BY UserId", _roundId))
    {
        std::string const holes = Text(Member(round, "GenericConfig"), "HolesToPlay");
        _firstHole = holes == "b9" ? 10 : 1;
        _holeCount = holes == "f9" || holes == "b9" ? 9 : 18;
        for (Json const& score : scores) {
            int64_t const hole = Integer(score, "HoleNumber");
            if (Integer(score, "RoundId") == _roundId && IsPlayed(hole) && Integer(score, "Strokes", NotEntered) >= 0)
                _scores[Integer(score, "UserId")].push_back(&score);
        }
        for (auto const group : KnownGame(game.Record).GroupsOf(_roundId)) {
            for (auto const place : group.Places())
                _seats[place.UserId()] = {group, place};
        }
    }

    void Write(int64_t now, Changes& changes)
    {
        for (int64_t const userId : _userIds)
            WriteRow(MakeRound(userId), now, changes);
    }

private:
    struct Seat {
        GroupView<Json const> Group;
        PlaceView<Json const> Place;
    };

    PlayedRound MakeRound(int64_t userId)
    {
        auto const& [group, place] = _seats[userId];
        Json const& scorecard = Member(_course, "Scorecard");
        Json const& tee = Find(List(scorecard, "Teeboxes"), "Id", place.Number("TeeboxId"));
        bool const isFemale = KnownGame(_game.Record).FindPlayer(userId).IsFemale();
        Standing const* const standing = FindStanding(_standings.Primary, userId);
        // The golfer's own tee time: that of the last group may be a day after the first one.
        int64_t const startTime = std::max(_round.StartTime().value_or(0), group.StartTime().value_or(0));
        PlayedRound round{.UserId = userId,
            .GameId = _game.Id,
            .RoundId = _roundId,
            .CourseId = _round.Number("CourseId"),
            .StartTime = startTime,
            .ClubTime = ToClubTime(Member(_course, "ClubTimezone"), startTime),
            .HoleCount = _holeCount,
            .FormatId = int(Integer(_round.Get("PrimaryConfig"), "Id")),
            .IsSimulator = Flag(_round.Get("GenericConfig"), "IsSimulator"),
            .PlayerCount = int(_userIds.size()),
            .Hcp = place.Hcp(),
            .HcpStatus = ToText(place.Get("HcpStatus"), "NONE"),
            .TeeName = Text(tee, "teeboxName"),
            .CourseRating = Real(tee, isFemale ? "RatingWomen" : "RatingMen"),
            .Slope = int(Integer(tee, isFemale ? "SlopeWomen" : "SlopeMen")),
            .Place = standing && _hiddenHoles == 0 ? standing->Place : 0,
            .LongestDrive = FindLongestDrive(userId)};
        for (Json const* score : _scores[userId]) {
            Json const& hole = Find(List(scorecard, "Holes"), "HoleNumber", Integer(*score, "HoleNumber"));
            if (!hole.is_null())
                round.Holes.push_back(ToPlayedHole(*score, hole, isFemale));
        }
        return round;
    }

    bool IsPlayed(int64_t hole) const { return hole >= _firstHole && hole < _firstHole + _holeCount; }

    double FindLongestDrive(int64_t userId) const
    {
        Json const& contests = _round.Get("Contests");
        if (!Flag(contests, "MeasureResultsLongestDrive"))
            return 0;
        double inches = 0;
        for (Json const& hole : List(contests, "LongestDrive")) {
            Row const row = _db.SelectOne("SELECT Record FROM GameResults WHERE GameId = ? AND Kind = 'ContestResults' "
                                          "AND RoundId = ? AND HoleNumber = ? AND UserId = ?",
                _game.Id, _roundId, ToInteger(hole, 0), userId);
            JsonObject const result = row.Object("Record");
            int64_t const type = Integer(result, "Type");
            double const value = Real(result, "Value"); // The time of a claim, if it wasn't measured then.
            if (IsPlayed(ToInteger(hole, 0)) && !Flag(result, "IsDeleted") && (type == 0 || type == LongestDriveContest)
                && value < LongestInches)
                inches = std::max(inches, value);
        }
        return inches * MetresPerInch;
    }

    JsonObject MakeListing(PlayedRound const& round, Standing const* standing) const
    {
        // As on the leaderboard. Players without a place there have the strokes against par.
        std::optional<int> toPar = standing ? standing->ToPar : std::nullopt;
        bool const isMatch = standing && standing->OpponentId != 0;
        if (!toPar && !isMatch && !round.Holes.empty() && std::ranges::all_of(round.Holes, &PlayedHole::HasResult))
            toPar = round.ToPar();
        std::string const score = isMatch           ? ShowMatch(*standing)
            : toPar                                 ? ToParText(*toPar)
            : standing && standing->HolesPlayed > 0 ? "-"
                                                    : "";
        // Once the round is over, an event's players without a place in it haven't played it.
        bool const isOver = IsRoundCompleted(_game, *_round.Data);
        auto const hasPlace = [&](int64_t userId) {
            auto const seat = _seats.find(userId);
            return seat != _seats.end() && seat->second.Place;
        };
        JsonArray others;
        for (int64_t const userId : _userIds) {
            if (userId != round.UserId && (!isOver || hasPlace(userId)))
                others.push_back(userId);
        }
        // The standings lack whoever gave up and was then taken out of the groups.
        bool const isOut =
            isOver && IsOfEvent(_game) && !hasPlace(round.UserId) && !round.Holes.empty() && !round.IsComplete();
        std::string const status = standing ? standing->Status : isOut ? "WD" : "";
        Json const& parent = Member(_game.Record, "Parent");
        auto const rounds = std::ranges::distance(KnownGame(_game.Record).Rounds());
        return {{"CreatorId", _game.CreatorId}, {"Name", Text(_game.Record, "Name")},
            {"ClubName", Text(_course, "ClubName")}, {"CourseName", Text(_course, "CourseName")},
            {"StartTime", round.ClubTime}, {"ClubTimezone", Member(_course, "ClubTimezone")},
            {"IsMultiround", rounds > 1}, {"Private", Flag(_game.Record, "IsPrivate")},
            {"TournamentType", Text(_game.Record, "TournamentType")},
            {"Parent",
                JsonObject{{"EventId", Integer(parent, "Id")}, {"TournamentType", Text(parent, "TournamentType")}}},
            {"Score", score}, {"ToPar", toPar ? std::to_string(*toPar) : ""},
            {"Total", standing && standing->ToPar ? standing->Score : ""}, {"Status", status},
            {"Margin", isMatch && standing->Score.find('&') != std::string::npos ? standing->Score : ""},
            {"WithPlayers", std::move(others)}};
    }

    void WriteRow(PlayedRound round, int64_t now, Changes& changes)
    {
        Standing const* const standing = FindStanding(_standings.Primary, round.UserId);
        // Where partners have a ball each, one who has no score never came, whatever the others made of the round.
        bool const sharesBall = round.Holes.empty() && standing && !_scores[standing->Id].empty();
        int const holesPlayed = sharesBall ? standing->HolesPlayed : int(round.Holes.size());
        round.HidesResult = holesPlayed > _holeCount - _hiddenHoles;
        Row const former = _db.SelectOne("SELECT FinishTime, LastScoreTime, IsAnnounced, HolesPlayed, Holes "
                                         "FROM PlayedRounds WHERE UserId = ? AND RoundId = ?",
            round.UserId, _roundId);
        int64_t finishTime = _openUntil;
        if (_seats[round.UserId].Group.HasEnded() || IsRoundCompleted(_game, *_round.Data))
            finishTime = std::min({finishTime, now, former ? former.Int("FinishTime") : now});
        // What is added after the end doesn't change when the round was played.
        bool const isAddition = finishTime <= now && former && former.Int("FinishTime") <= now;
        int64_t lastScoreTime = former.Int("LastScoreTime");
        if (holesPlayed > former.Int("HolesPlayed") && (lastScoreTime == 0 || !isAddition))
            lastScoreTime = std::min(now, finishTime);
        if (holesPlayed > 0 && finishTime <= now && lastScoreTime < round.StartTime) { // Played earlier than planned.
            round.StartTime = lastScoreTime;
            round.ClubTime = ToClubTime(Member(_course, "ClubTimezone"), lastScoreTime);
        }
        std::string const holes = PackHoles(round.Holes);
        bool const hasJustStarted = holesPlayed > 0 && former.Int("LastScoreTime") == 0;
        // A phone without a network sends its scores with the end of the round.
        bool const isPlayed = finishTime > now;
        bool const endsNow = !isPlayed && !former.Flag("IsAnnounced") && round.StartTime + LongestOpenRound > now;
        if ((isPlayed && hasJustStarted) || ((isPlayed || endsNow) && holes != former.Text("Holes")))
            changes.Progress.push_back({round, UnpackHoles(former.Text("Holes")), isPlayed && hasJustStarted});
        bool const wasOver = former && former.Int("FinishTime") <= now; // The organiser may have opened it again.
        if (finishTime <= now || wasOver || holesPlayed == 0)
            changes.Concerned.insert(round.UserId);
        _db.Execute("INSERT OR REPLACE INTO PlayedRounds VALUES (?,?,?,?,?, ?,?, ?,?,?,?,?, ?,?,?,?, ?,?,?,?,?, "
                    "?,?,?,?,?,?,?, ?,?)",
            round.UserId, _roundId, _game.Id, round.CourseId, round.StartTime, round.ClubTime,
            bool(_seats[round.UserId].Place), finishTime, _openUntil, lastScoreTime, former.Flag("IsAnnounced"),
            _openUntil <= UnixNow(), round.HoleCount, round.FormatId, round.IsSimulator, round.PlayerCount, round.Hcp,
            round.HcpStatus, round.TeeName, round.CourseRating, round.Slope, holesPlayed, round.IsComplete(),
            round.Strokes(), round.ToPar(), round.Place, round.LongestDrive, round.HidesResult,
            boost::json::serialize(MakeListing(round, standing)), holes);
    }

    Database& _db;
    Game const& _game;
    ItemView<Json const> _round;
    int64_t _roundId;
    int64_t _openUntil;
    int64_t _hiddenHoles;
    JsonObject _course;
    Standings _standings;
    std::vector<int64_t> _userIds;
    int _firstHole = 1;
    int _holeCount = 0;
    std::map<int64_t, std::vector<Json const*>> _scores;
    std::map<int64_t, Seat> _seats;
};

// Works out the rows of the changed games again.
Changes WriteChangedRounds(Database& database, int64_t now)
{
    Changes changes;
    for (Row const& row :
        database.Select("SELECT Id, CreatorId, ParentId, Record FROM ChangedGames CROSS JOIN Games ON Id = GameId")) {
        Game const game{.Id = row.Int("Id"),
            .CreatorId = row.Int("CreatorId"),
            .ParentId = row.Int("ParentId"),
            .Record = row.Object("Record")};
        for (Row const& removed : database.Select(
                 "DELETE FROM PlayedRounds WHERE GameId = ? AND NOT EXISTS (SELECT 1 FROM UserRounds "
                 "WHERE (UserId, RoundId, GameId) = (PlayedRounds.UserId, PlayedRounds.RoundId, PlayedRounds.GameId)) "
                 "RETURNING UserId",
                 game.Id))
            changes.Concerned.insert(removed.Int("UserId"));
        JsonArray const scores = ReadResults(database, game.Id, ResultKind::Score);
        for (auto const round : KnownGame(game.Record).Rounds())
            RoundWriter(database, game, *round.Data, scores).Write(now, changes);
    }
    return changes;
}

Changes UpdateChangedGames(Database& database, int64_t now)
{
    Changes changes = WriteChangedRounds(database, now);
    for (Row const& row :
        database.Select("UPDATE PlayedRounds SET IsAnnounced = 1 WHERE NOT IsAnnounced AND HolesPlayed > 0 "
                        "AND FinishTime <= unixepoch() AND GameId IN (SELECT GameId FROM ChangedGames) RETURNING *"))
        changes.Finished.push_back(ToPlayedRound(row));
    database.Execute("DELETE FROM ChangedGames");
    return changes;
}

void FollowChanges(Request& request)
{
    auto const tellFeatures = [&](int64_t userId, auto callback, auto const& change) {
        Request asGolfer{.Db = request.Db, .Server = request.Server, .UserId = userId};
        request.Db.SetCaller(userId);
        for (Feature const* feature : AllFeatures()) {
            if (feature->*callback)
                (feature->*callback)(asGolfer, change);
        }
        std::ranges::move(asGolfer.Events, std::back_inserter(request.Events));
        std::ranges::move(asGolfer.WhenDone, std::back_inserter(request.WhenDone));
    };
    Changes const changes = UpdateChangedGames(request.Db, UnixNow());
    for (RoundProgress const& progress : changes.Progress)
        tellFeatures(progress.Round.UserId, &Feature::OnRoundProgress, progress);
    for (PlayedRound const& round : changes.Finished)
        tellFeatures(round.UserId, &Feature::OnRoundFinished, round);
    request.Db.SetCaller(request.UserId);
    for (int64_t const userId : changes.Concerned) {
        ForgetInvitations(request.Db, userId);
        ReportHappening(request, userId, "Round");
    }
}

// When the time of a round that nobody has ended is up, its figures change without a call. A player who went home early
// loses the place, for example.
void FinishForgottenRounds(Request& request)
{
    if (request.Db.Execute("INSERT OR IGNORE INTO ChangedGames SELECT GameId FROM PlayedRounds "
                           "WHERE NOT WasForgotten AND OpenUntil <= unixepoch()")
        > 0)
        FollowChanges(request);
}

// Where private rounds don't count, the others do for every caller: golfers are compared by the same rounds.
std::vector<PlayedRound> ReadRounds(Database& database, int64_t userId, RoundFilter const& filter, bool onlyFinished)
{
    std::vector<PlayedRound> rounds;
    for (Row const& row :
        database.Select(
            "SELECT * FROM AllPlayedRounds WHERE UserId = ? AND HolesPlayed > 0 AND (IsOver OR NOT ?) "
            "AND Kind & ? = 0 AND (? OR IsVisible) "
            "AND ? IN (0, CourseId) AND ? IN (0, RoundId) AND ? IN (0, HoleCount) AND StartTime >= ? AND StartTime < ? "
            "AND ClubTime >= ? AND ClubTime < ? ORDER BY ClubTime DESC, RoundId DESC LIMIT ?",
            userId, onlyFinished, filter.Without, (filter.Without & Figures::Private) != 0, filter.CourseId,
            filter.RoundId, filter.HoleCount, filter.From, filter.Before, filter.FirstDay, filter.EndDay, filter.Most))
        rounds.push_back(ToPlayedRound(row));
    return rounds;
}

void AddCalls(Api& api)
{
    api.BeforeEveryCall(FinishForgottenRounds);
    api.AfterEveryChange(FollowChanges);
}

}

extern Feature const PlayedRounds{"PlayedRounds", Tables, AddCalls, nullptr};

bool PlayedRound::IsComplete() const { return std::ranges::count_if(Holes, &PlayedHole::HasResult) == HoleCount; }

bool PlayedRound::IsOnShortCourse() const
{
    int par = 0;
    for (PlayedHole const& hole : Holes)
        par += hole.Par;
    return 2 * par < 7 * std::ssize(Holes);
}

int PlayedRound::Strokes() const
{
    int sum = 0;
    for (PlayedHole const& hole : Holes)
        sum += hole.HasResult() ? hole.Strokes : 0;
    return sum;
}

int PlayedRound::ToPar() const
{
    int sum = 0;
    for (PlayedHole const& hole : Holes)
        sum += hole.HasResult() ? hole.ToPar() : 0;
    return sum;
}

JsonObject ReadListing(Row const& row, int64_t callerId)
{
    JsonObject listing = row.Object("Listing");
    if (row.Flag("HidesResult") && row.Int("UserId") != callerId)
        listing["Score"] = listing["ToPar"] = listing["Total"] = listing["Margin"] = listing["Status"] = "";
    return listing;
}

std::vector<PlayedRound> ReadFinishedRounds(Database& database, int64_t userId, RoundFilter const& filter)
{
    return ReadRounds(database, userId, filter, /*onlyFinished=*/true);
}

std::vector<PlayedRound> ReadStartedRounds(Database& database, int64_t userId, RoundFilter const& filter)
{
    return ReadRounds(database, userId, filter, /*onlyFinished=*/false);
}

std::vector<PlayedRound> ReadPermittedRound(Database& database, int64_t userId, int64_t roundId)
{
    std::vector<PlayedRound> rounds;
    for (Row const& row : database.Select(
             "SELECT * FROM PlayedRounds WHERE UserId = ? AND RoundId = ? AND HolesPlayed > 0", userId, roundId))
        rounds.push_back(ToPlayedRound(row));
    return rounds;
}

void UpdatePlayedRounds(Database& database, int64_t time) { UpdateChangedGames(database, time); }

void RepackPlayedRounds(Database& database)
{
    if (database.SelectInt("PRAGMA user_version") == PackingVersion())
        return;
    database.Execute("INSERT OR IGNORE INTO ChangedGames SELECT Id FROM Games");
    WriteChangedRounds(database, UnixNow());
    database.Execute("DELETE FROM ChangedGames");
    database.Execute("DELETE FROM CorrectedCareers"); // Nothing has been corrected.
    database.ExecuteScript("PRAGMA user_version = " + std::to_string(PackingVersion()));
}

}
