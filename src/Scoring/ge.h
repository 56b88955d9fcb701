/* The scoring engine: give it a game as text, ask it for results.
 *
 * Every function may be called from any thread. Texts are UTF-8 and end with a zero byte. Whatever a function returns
 * as a pointer belongs to the caller: give each text, list node and structure back, once, with
 * ge_plugin_free_c_allocated_memory. Only LeaderboardStruct.lbStruct goes back with ge_plugin_free_leaderboard_struct.
 *
 * Handicaps are negated: a golfer with handicap 18 has -18, one who gives two strokes to the course has 2. */
#ifndef GE_H
#define GE_H

#include <stdbool.h>
#include <stdint.h>

#if defined(__GNUC__)
#define GE_FUNCTION __attribute__((visibility("default")))
#else
#define GE_FUNCTION
#endif

#ifdef __cplusplus
extern "C" {
#endif

/* These two stand in place of a score. */
#define GE_HOLE_NOT_PLAYED 65536
#define GE_HOLE_NO_RESULT 65537

/* ge_plugin_get_topar of somebody who has no result. */
#define GE_NO_TOPAR (-1000001)

typedef struct InternalPluginStatusStruct {
    char const* version;
    char const* error; /* Why the last game was refused, or 0. */
    bool isConfigured;
    int32_t activeEventId;
} InternalPluginStatusStruct;

typedef struct ScorecardHoleStruct {
    int32_t par;
    int32_t toPar;
    int32_t handicap; /* Stroke index. */
    int32_t score;
    int32_t netScore;
    bool isScoreValid;
    bool isRudevUsed;
    bool isSkinWon;
    bool isHidden;
} ScorecardHoleStruct;

typedef struct ScorecardHoleListNode {
    ScorecardHoleStruct value;
    struct ScorecardHoleListNode* next;
} ScorecardHoleListNode;

typedef struct ScorecardStruct {
    int32_t playerId; /* Of a team on a team's card. */
    float hcp;
    int32_t phcp;
    int32_t teeboxId;
    int32_t holesType; /* 0 = front nine, 1 = all eighteen, 2 = back nine. */
    int32_t outPar;
    int32_t outScore;
    int32_t outNetScore;
    int32_t inPar;
    int32_t inScore;
    int32_t inNetScore;
    int32_t skinsWon;
    int32_t rudevsUsed;
    int32_t rudevMax;
    bool isSkins;
    bool individual;
    bool hasNetScores;
    bool pointsInsteadOfNet;
    bool hasValidResultOut;
    bool hasValidResultIn;
    bool isTeam;
    bool hasCombinedResults;
    bool hasHiddenHoles;
    char const* position;
    char const* score;
    char const* activeToPar;
    char const* totalToPar;
    char const* thru;
    ScorecardHoleListNode* holes; /* In the order of their numbers. */
} ScorecardStruct;

typedef struct LeaderboardPlayerListNode {
    ScorecardStruct value;
    struct LeaderboardPlayerListNode* next;
} LeaderboardPlayerListNode;

typedef enum NativeMatchplayWinner {
    GE_WINNER_LEFT = 0,
    GE_WINNER_TIED = 1,
    GE_WINNER_RIGHT = 2
} NativeMatchplayWinner;

typedef struct MatchplayHoleStruct {
    int32_t holeNumber;
    int32_t par;
    int32_t leftPlayerScore;
    int32_t rightPlayerScore;
    char const* standing;  /* 0 on holes that the match did not need, or not yet. */
    int32_t holeWinner;    /* NativeMatchplayWinner */
    int32_t currentLeader; /* NativeMatchplayWinner */
} MatchplayHoleStruct;

typedef struct MatchplayHoleListNode {
    MatchplayHoleStruct value;
    struct MatchplayHoleListNode* next;
} MatchplayHoleListNode;

typedef struct LeaderboardMatchplayScorecardStruct {
    int32_t holesType;
    MatchplayHoleListNode* holes;
    int32_t outPar;
    int32_t leftPlayerOutScore;
    int32_t rightPlayerOutScore;
    int32_t inPar;
    int32_t leftPlayerInScore;
    int32_t rightPlayerInScore;
} LeaderboardMatchplayScorecardStruct;

typedef struct LeaderboardMatchPlayStruct {
    int32_t leftPlayerId; /* Of a player, or of a team where teams meet. */
    int32_t rightPlayerId;
    char const* thru;
    char const* winnerScore;
    bool ended;
    int32_t winner; /* NativeMatchplayWinner: who won, or leads while the match goes on. */
    LeaderboardMatchplayScorecardStruct scorecard;
    int32_t teeboxId;
} LeaderboardMatchPlayStruct;

typedef struct LeaderboardMatchplayListNode {
    LeaderboardMatchPlayStruct value;
    struct LeaderboardMatchplayListNode* next;
} LeaderboardMatchplayListNode;

typedef struct LeaderboardStruct {
    LeaderboardPlayerListNode* players; /* The leader first. */
    LeaderboardMatchplayListNode* matchUps;
    void* lbStruct;
} LeaderboardStruct;

typedef struct ExtraGamePlayerStruct {
    int32_t playerId;
    char const* position;
    float totalPoints;
} ExtraGamePlayerStruct;

typedef struct ExtraGamePlayerListNode {
    ExtraGamePlayerStruct value;
    struct ExtraGamePlayerListNode* next;
} ExtraGamePlayerListNode;

typedef struct ExtraGameLeaderboardStruct {
    ExtraGamePlayerListNode* primary;
    ExtraGamePlayerListNode* side;
} ExtraGameLeaderboardStruct;

/* Forgets everything. The engine does nothing more until it is configured again. */
GE_FUNCTION void ge_plugin_drop_game_engine(void);
GE_FUNCTION void ge_plugin_configure_default(void);
GE_FUNCTION InternalPluginStatusStruct* ge_plugin_get_status(void);

/* Forgets the game. */
GE_FUNCTION int32_t ge_plugin_reset(void);

/* Takes a game in place of the one before. A refused text gives 0, leaves no game, and the status tells why.
 * The results of other groups than the active one may be hidden for their last holes. */
GE_FUNCTION int32_t ge_plugin_load_game_data(char const* gameXML, int32_t activeRoundId, int32_t activeGroupId);

/* `primary` is 1 for the format that the round is played in, 0 for its side game. 0 when no game is loaded. */
GE_FUNCTION LeaderboardStruct* ge_plugin_get_leaderboard(int32_t primary);
GE_FUNCTION void ge_plugin_free_leaderboard_struct(void const* lbStruct);

/* Who wins and who pays, where something is played for. */
GE_FUNCTION ExtraGameLeaderboardStruct* ge_plugin_get_extra_game_leaderboard(void);

GE_FUNCTION void ge_plugin_free_c_allocated_memory(void const* pointer);

/* The playing handicap of a player with this handicap on this tee, or of a team (`hcp` and `teebox` are 0 then). */
GE_FUNCTION int32_t ge_plugin_get_playing_hcp_for_player(int32_t userId, float hcp, int32_t teebox, int32_t primary);

/* `rule` is 0 = US, 1 = EU, 2 = WHS, 3 = WHS_PHCP. `minCr` is the lowest rating played, 0 when all play from one tee. */
GE_FUNCTION int32_t ge_plugin_get_playing_hcp(
    int32_t par, int32_t rule, double minCr, double hcp, double cr, int32_t slope);

/* Strokes received on a hole: positive when received, negative when given. */
GE_FUNCTION int32_t ge_plugin_get_advance_for_hole(int32_t userId, int32_t holeNumber);

GE_FUNCTION int32_t ge_plugin_get_topar(int32_t userId);
GE_FUNCTION int32_t ge_plugin_get_skins_won_for_player(int32_t userId);

/* The skins that the group's next hole is worth: one more than those carried over. */
GE_FUNCTION int32_t ge_plugin_get_skins_carry_over(int32_t groupId);

GE_FUNCTION int32_t ge_plugin_get_duplicate_multiplier(int32_t playerId, int32_t holeNumber);

/* What a player made of a hole, in the words of the format. 0 when the hole is not played. */
GE_FUNCTION char const* ge_plugin_get_result(int32_t playerId, int32_t holeNumber, int32_t primary);

#ifdef __cplusplus
}
#endif

#endif
