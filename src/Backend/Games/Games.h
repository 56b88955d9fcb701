#pragma once

#include <algorithm>
#include <set>
#include <vector>

#include "Backend/Api.h"

namespace Lark::Backend {

// A game as it is stored, with what the caller may do with it.
struct Game {
    int64_t Id = 0;
    int64_t CreatorId = 0;
    int64_t ParentId = 0; // The Red-vs-Blue event whose round it is.
    std::string JoinCode; // Whoever knows it may write. A round of an event has the event's codes.
    std::string ViewCode; // Whoever knows it may look on.
    JsonObject Record;    // As clients send it, without scores, contest results and what the server adds.
    bool MayEdit = false;
    bool IsOrganiser = false; // The caller has made it, or its parent event, or supports tournaments.
    bool HasViewCode = false;
};

enum class GameRight {
    See,    // Everybody. Of a private game: those who may edit it or have its view code.
    Edit,   // Its creator and players, whoever has its join code, those of its parent event, and tournament support.
    Delete, // Its creator.
};

// Refuses games that don't exist, and callers without the right. Lists use the views VisibleGames and VisibleRounds.
Game ReadGame(Request const& request, int64_t gameId, GameRight right);
Game ReadGameOfRound(Request const& request, int64_t roundId, GameRight right);

// The game as the caller may see it. The query says which of its longer parts are wanted.
JsonObject ShowGame(Request const& request, Game const& game);

// When the caller gives up the account. Each game goes on with another organiser, and what isn't over yet with a free
// place.
void GiveUpGames(Request& request);

// Stores the record as the game's next version.
void WriteGame(Database& database, Game& game);

// The golfer's rounds among friends that are still ahead are played off the new handicap, unless another one was entered
// there. An hour after its start a round has been begun, even if its scores are still on a phone that is out of reach. The
// handicaps of an event are its organiser's to update.
void FollowHandicap(Database& database, int64_t userId, double former, double present);

// `removed` lose their right by the former codes, which go on to let in everybody else. When the game has become
// private, all who only look on lose it too. The view code of a public game stays: posters have it.
void ChangeCodes(Database& database, Game& game, std::set<int64_t> const& removed, bool isNowPrivate);

inline bool IsDeleted(Json const& item) { return Flag(item, "IsDeleted"); }

// The item of a list whose member has the value and that isn't deleted, or null.
Json const& Find(JsonArray const& list, std::string_view member, int64_t value);

inline bool HasLeft(Json const& player) { return Flag(player, "HasLeft"); } // After a round that they have played.
inline bool IsParentEvent(Game const& game) { return game.Record.contains("SuperTeams"); }

// The players of an organiser's game keep their scores, and change nothing else of it.
inline bool IsReadOnly(Game const& game, int64_t userId)
{
    return !game.MayEdit || (Text(game.Record, "TournamentType") == "org" && userId != game.CreatorId);
}

// The same for a list that may be changed, and with deleted items; a pointer.
template<typename Items>
auto* FindItem(Items& items, char const* member, int64_t value)
{
    auto const found = std::ranges::find(items, value, [&](Json const& item) { return Integer(item, member); });
    return found == items.end() ? nullptr : &*found;
}

// Those who play in the game, and those who have left it after a round that they have played.
std::set<int64_t> PlayerIds(JsonObject const& game);

// Whether the golfer is one of the players, and hasn't left it but for a round that is still being played.
bool IsPlaying(Game const& game, int64_t userId);

inline constexpr int64_t LongestOpenRound = 2 * 86400;

// Until when a round is open that nobody ends: for two days from its last start or change. A round that is entered long
// after its day, or moved there, isn't over for that, and neither is one whose last groups start days after the first.
int64_t OpenUntil(JsonObject const& game, Json const& round);
bool IsForgotten(JsonObject const& game, Json const& round); // Left open for so long that it is over.

// Call these before a change of the game is written. After its end, a round is open again only if it has been reopened.
void KeepOpen(Game& game, int64_t roundId, bool isReopened = false);
void KeepChangedRoundsOpen(Game& game, JsonObject const& changed);

// Whether the round is over: closed by somebody, or forgotten.
bool IsRoundCompleted(Game const& game, Json const& round);

// One hole of one player.
struct Score {
    int64_t RoundId = 0;
    int HoleNumber = 0;
    int64_t UserId = 0;
    int Strokes = 0; // 0 when picked up.
};

// For games that the server makes itself. The record has its numbers already; they come from MakeGameId and MakeTeamId.
int64_t MakeGameId(Database& database);
int64_t MakeTeamId(Database& database);
void AddEmptyGame(Database& database, int64_t gameId, int64_t creatorId);
void AddGame(Database& database, Game game);
void AddScores(Database& database, int64_t gameId, JsonArray const& scores);
void AddContestResults(Database& database, int64_t gameId, JsonArray const& results);

// "+2", "-1", or "E" for neither more nor less than par.
std::string ToParText(int toPar);
// The colour of such a text in lists: red under par, dark otherwise.
inline char const* ScoreColor(std::string const& score)
{
    return score.starts_with('-') && score != "-" ? "#D0021B" : "#0B3B26";
}

enum class ResultKind { Score, Contest }; // A game lists them as "PlayedHoles" and "ContestResults".
JsonArray ReadResults(Database& database, int64_t gameId, ResultKind kind); // As clients sent them.

// With its scorecard, which stays as it was when the game's first round there began, whatever the club changes later: a
// phone knows one state of each course in a game. Empty for a round that has no course yet.
JsonObject ReadCourseOfRound(Database& database, JsonObject const& game, Json const& round);

// The played holes of a game, without decided matches and holes that were cleared.
std::vector<Score> ReadScores(Database& database, int64_t gameId);

}
