#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Backend/Games/Games.h"

// Results by the rules of a round's formats, from the scoring engine that the clients use.
namespace Lark::Backend {

// The line of a player or a team on a leaderboard.
struct Standing {
    int64_t Id = 0;
    std::vector<int64_t> UserIds; // The player, or the team's players.
    int HolesPlayed = 0;
    int Place = 0;            // 0 without a result. In a match, 1 for who leads and for both when it is tied, else 2.
    std::string Score;        // Strokes, points, skins, or how the match stands. Empty before the first hole.
    std::optional<int> ToPar; // Lower is better, also where points count. None without a result and in matches.
    int64_t OpponentId = 0;   // In a match.
    bool IsFinished = false;  // All holes are played, or the match is decided.
    std::string Status;       // "WD" for who came late or has gone home: that result counts in no tournament.
};

struct Standings {
    std::vector<Standing> Primary; // The leader first; of a match, one side after the other.
    std::vector<Standing> Side;
};

// Until its organiser ends it, or forgets to, a round can hide the last holes of each group from the others.
int64_t CountHiddenHoles(Game const& game, Json const& round);

// Empty for a round that can't be scored yet, for example one without a course. Hides no final holes.
Standings ScoreRound(Database& database, Game const& game, Json const& round);

// For callers who have the course with its scorecard and the game's "PlayedHoles" already.
Standings ScoreRound(Game const& game, Json const& round, JsonObject const& course, JsonArray const& scores);

// The line of the player or of their team, or null.
Standing const* FindStanding(std::vector<Standing> const& standings, int64_t userId);

// The "PlayerRoundResults" of a game, from which clients add up the rounds of a tournament. Whoever has missed a round
// has played 0 holes there, with the result "-". Final holes that a round hides from the caller count as not played.
JsonArray ShowRoundResults(Database& database, Game const& game, int64_t callerId);

}
