/*
 * Drives the scoring engine through its C interface and turns its results into the app's own
 * types. LoadGame converts a game to text and hands it over; the getters then ask about the loaded
 * game. Initialize comes before other engine work and is tried again on demand, and the numeric
 * getters give 0 when it fails. Leaderboards are cached until a load, clear, drop or reset empties
 * the cache. What the engine allocates is copied and then released through the engine.
 */
#include "Lark/Game/Model/Engine/GameEngineBridge.h"

#include <array>
#include <memory>
#include <utility>

#include <fmt/format.h>

#include "Core/Log.h"
#include "Core/Text.h"
#include "Lark/Game/Model/Engine/XMLConverter.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Scoring/ge.h"

namespace Lark::Game::GameEngineBridge {

// Also true for a moment inside Initialize, before the engine has confirmed that it is configured.
static bool s_isInitialized = false;
// Index 1 is the primary board, index 0 the other. Null means not fetched yet, or that the engine
// had none. Callers share these objects, so what they store in them lasts as long as the cache.
static std::array<LeaderboardWrapperPtr, 2> s_boards; // Those of the loaded game that were asked for.

namespace {

// What the engine hands out is given back to it. No pointer of its own leaves this file.
struct EngineFree {
    // A unique_ptr doesn't call its deleter for null, so the engine is never asked to free a null
    // pointer.
    void operator()(void const* pointer) const { ge_plugin_free_c_allocated_memory(pointer); }
};

template<typename T>
using EnginePtr = std::unique_ptr<T, EngineFree>;

// Copies the text and frees the engine's. Take each pointer just once: a second call would read
// freed memory. Null becomes an empty string.
std::string TakeText(char const* text)
{
    EnginePtr<char const> const owner(text);
    return text ? text : std::string();
}

// Goes through a list, which is gone afterwards. All of it is taken, so that nothing stays behind.
template<typename Node, typename Take>
void TakeList(Node* first, Take take)
{
    while (first) {
        EnginePtr<Node> const node(first);
        // Texts and lists inside the value are not released with the node, so the callback has to
        // take them itself.
        take(node->value);
        // Must be read before the pass ends, because that is when the node is freed.
        first = node->next;
    }
}

std::optional<MatchPlayWinner> ToWinner(int32_t winner)
{
    // Checked before the cast, which would accept a number that has no enumerator.
    if (winner >= GE_WINNER_LEFT && winner <= GE_WINNER_RIGHT)
        return MatchPlayWinner(winner);
    Log::Error(fmt::format("Invalid MP winner value: {}", winner));
    return std::nullopt;
}

// Uses up the texts and the hole list of the value, so it can run just once for each card.
ScorecardPtr TakeScorecard(ScorecardStruct const& value)
{
    auto const card = std::make_shared<Scorecard>();
    card->PlayerId = value.playerId;
    card->Handicap = value.hcp;
    card->PlayingHandicap = value.phcp;
    card->TeeboxId = value.teeboxId;
    card->HolesType = HolesType(value.holesType);
    card->OutPar = value.outPar;
    card->OutScore = value.outScore;
    card->OutNetScore = value.outNetScore;
    card->InPar = value.inPar;
    card->InScore = value.inScore;
    card->InNetScore = value.inNetScore;
    card->SkinsWon = value.skinsWon;
    card->RudevsUsed = value.rudevsUsed;
    card->RudevMax = value.rudevMax;
    card->IsSkins = value.isSkins;
    card->Individual = value.individual;
    card->HasNetScores = value.hasNetScores;
    card->UsePoints = value.pointsInsteadOfNet;
    card->HasValidResultOut = value.hasValidResultOut;
    card->HasValidResultIn = value.hasValidResultIn;
    card->IsTeam = value.isTeam;
    card->HasCombinedResults = value.hasCombinedResults;
    card->HasHiddenHoles = value.hasHiddenHoles;
    card->Position = TakeText(value.position);
    card->Score = TakeText(value.score);
    card->ActiveToPar = TakeText(value.activeToPar);
    card->TotalToPar = TakeText(value.totalToPar);
    card->Thru = TakeText(value.thru);
    size_t count = 0;
    TakeList(value.holes, [&](ScorecardHoleStruct const& hole) {
        // Surplus holes are skipped one by one, since TakeList still has to free their nodes. A
        // 19th hole finds count at 18 and is dropped; after 9 holes the last 9 slots stay empty.
        if (count == card->Holes.size())
            return;
        card->Holes[count++] = ScorecardHole{
            .Handicap = hole.handicap,
            .Par = hole.par,
            .ToPar = hole.toPar,
            .Score =
                ScoreUtils::GetScore(hole.isScoreValid, value.pointsInsteadOfNet, value.hasCombinedResults, hole.score),
            .NetScore =
                ScoreUtils::GetNetScore(hole.isScoreValid, value.pointsInsteadOfNet, value.hasNetScores, hole.netScore),
            .RudevUsed = hole.isRudevUsed,
            .SkinWon = hole.isSkinWon,
            .IsScoreValid = hole.isScoreValid,
        };
    });
    return card;
}

std::string ToMatchScore(int32_t score)
{
    return ScoreUtils::GetScore(/*validResult=*/true, /*usePoints=*/false, /*combinedResults=*/false, score);
}

// None for a match that nobody can have won.
MatchplayDataPtr TakeMatch(LeaderboardMatchPlayStruct const& value)
{
    auto const match = std::make_shared<MatchplayData>();
    auto& card = match->Card;
    // Turns false at the first hole with an invalid winner or leader and stays false. If hole 2 of
    // 3 is bad, just hole 1 is kept.
    bool isSound = true;
    TakeList(value.scorecard.holes, [&](MatchplayHoleStruct const& hole) {
        // Taken even if the hole is then left out, as its text would otherwise never be freed.
        auto standing = TakeText(hole.standing);
        // Each check depends on the one before, so a bad value is logged once and the holes after
        // it are not checked.
        auto const winner = isSound ? ToWinner(hole.holeWinner) : std::nullopt;
        auto const leader = winner ? ToWinner(hole.currentLeader) : std::nullopt;
        isSound = leader.has_value();
        if (isSound) {
            // Filled by position, so the order must match the fields of MatchplayHole. The 0 is
            // the handicap, which the engine doesn't supply.
            card.Holes.push_back({hole.holeNumber, 0, hole.par, ToMatchScore(hole.leftPlayerScore),
                ToMatchScore(hole.rightPlayerScore), std::move(standing), *winner, *leader});
        }
    });
    card.HolesType = HolesType(value.scorecard.holesType);
    card.OutPar = value.scorecard.outPar;
    card.LeftPlayerOutScore = value.scorecard.leftPlayerOutScore;
    card.RightPlayerOutScore = value.scorecard.rightPlayerOutScore;
    card.InPar = value.scorecard.inPar;
    card.LeftPlayerInScore = value.scorecard.leftPlayerInScore;
    card.RightPlayerInScore = value.scorecard.rightPlayerInScore;
    match->LeftPlayerId = value.leftPlayerId;
    match->RightPlayerId = value.rightPlayerId;
    match->Thru = TakeText(value.thru);
    match->WinScore = TakeText(value.winnerScore);
    match->IsEnded = value.ended;
    match->TeeboxId = value.teeboxId;
    // Checked after the holes and texts have been taken; returning earlier would leave them
    // unfreed. A match that lost holes above is still returned if this value is valid.
    auto const winner = ToWinner(value.winner);
    if (!winner)
        return nullptr;
    match->Winner = *winner;
    return match;
}

std::vector<ExtraGamePlayerObject> TakeExtraPlayers(ExtraGamePlayerListNode* first)
{
    std::vector<ExtraGamePlayerObject> players;
    TakeList(first, [&](ExtraGamePlayerStruct const& player) {
        players.push_back({TakeText(player.position), player.playerId, player.totalPoints});
    });
    return players;
}

LeaderboardWrapperPtr TakeLeaderboard(bool primary)
{
    EnginePtr<LeaderboardStruct> const board(ge_plugin_get_leaderboard(primary));
    if (!board)
        return nullptr;
    auto const result = std::make_shared<LeaderboardWrapper>();
    TakeList(board->players, [&](ScorecardStruct const& card) { result->Players.push_back(TakeScorecard(card)); });
    TakeList(board->matchUps, [&](LeaderboardMatchPlayStruct const& value) {
        // A match without a valid winner is left out. If none remains, IsMatchplay is false for
        // this board.
        if (auto match = TakeMatch(value))
            result->MatchUps.push_back(std::move(match));
    });
    // Needs a call of its own. The board around it is freed on return, so the field can still be
    // read here.
    ge_plugin_free_leaderboard_struct(board->lbStruct);
    return result;
}

}

bool IsPlatformSupported() { return true; } // The engine is part of the program.

bool Initialize()
{
    if (s_isInitialized || !IsPlatformSupported())
        return s_isInitialized;
    // GetPluginStatus calls Initialize itself; with the flag still false, the two would call each
    // other without end.
    s_isInitialized = true; // For the status.
    ge_plugin_drop_game_engine();
    ge_plugin_configure_default();
    // From here the flag holds the engine's answer. If that is false, the next call starts over.
    return s_isInitialized = GetPluginStatus().IsConfigured;
}

PluginStatus GetPluginStatus()
{
    if (!Initialize())
        return {.Error = "Game Engine not initialized"};
    EnginePtr<InternalPluginStatusStruct> const status(ge_plugin_get_status());
    if (!status)
        return {};
    return {TakeText(status->version), TakeText(status->error), status->isConfigured, status->activeEventId};
}

void DropPlugin()
{
    // Emptied before the check, so the boards are gone even if the engine can't be set up.
    s_boards = {};
    if (!Initialize())
        return;
    ge_plugin_reset();
    ge_plugin_drop_game_engine();
    s_isInitialized = false;
}

// Forgets the state on this side without calling the engine, unlike DropPlugin. The next
// Initialize drops the old engine and configures it again.
void ResetAll()
{
    Log::Info("GameEngineBridge::ResetAll");
    s_boards = {};
    s_isInitialized = false;
}

ErrorPtr LoadGame(GameEvent const& game, int64_t roundId, int64_t groupId)
{
    constexpr auto Source = "GameEngineBridge::LoadGame";
    // Comes before anything that can fail, so that no way out leaves boards of the former game in
    // the cache.
    s_boards = {};
    if (!Initialize())
        return Error::GameEngineNotInitialized()->SetSource(Source);
    auto const text = XMLConverter::Instance().TryConvert(game, roundId);
    if (text.HasError()) {
        ge_plugin_reset(); // The former game's results would be taken for this one's.
        auto const error = text.Error()->SetSource(Source);
        if (game.Id() != 0) // That is no game: the current one has been left.
            Log::Warning("GameEngine::LoadGame: " + error->ToString());
        if (error == Error::TeamHasTooManyMembers())
            Log::Error(fmt::format("GameEngine::LoadGame: Too large teams in game {}", game.Id()));
        return error;
    }
    // The engine takes 32-bit ids, so the round and group ids must fit into int32_t. The same goes
    // for the ids in the getters below.
    if (!ge_plugin_load_game_data(text.Value().c_str(), int32_t(roundId), int32_t(groupId))) {
        auto const error = Error::GameEngineLoadGameFailed()->SetSource(Source);
        // The engine's own reason becomes the message; a blank one leaves the general error as it
        // is.
        auto const reason = GetPluginStatus().Error;
        return Text::IsBlank(reason) ? error : error->SetMessage(reason);
    }
    return {};
}

void ClearCurrentGame()
{
    s_boards = {};
    if (Initialize())
        ge_plugin_reset();
}

LeaderboardWrapperPtr GetLeaderboard(bool primary)
{
    // A reference, so that the board fetched below is stored in the cache.
    auto& board = s_boards[size_t(primary)];
    // Null isn't remembered as an answer: the next call asks the engine again.
    if (!board && Initialize())
        board = TakeLeaderboard(primary);
    return board;
}

std::optional<ExtraGameLeaderboard> GetExtraGameLeaderboard()
{
    // Not cached, so each call fetches the lists anew. A failed Initialize ends like a null from
    // the engine, in no result.
    EnginePtr<ExtraGameLeaderboardStruct> const board(Initialize() ? ge_plugin_get_extra_game_leaderboard() : nullptr);
    if (!board)
        return std::nullopt;
    return ExtraGameLeaderboard{TakeExtraPlayers(board->primary), TakeExtraPlayers(board->side)};
}

int GetPlayingHcpForPlayer(int64_t playerId, float hcp, int64_t teeboxId, bool isPrimary)
{
    // Callers can't tell a handicap of 0 from an engine that isn't ready.
    return Initialize() ? ge_plugin_get_playing_hcp_for_player(int32_t(playerId), hcp, int32_t(teeboxId), isPrimary)
                        : 0;
}

int GetPlayingHcp(int par, Courses::SlopeRule rule, double minCr, double hcp, double cr, int slope)
{
    return Initialize() ? ge_plugin_get_playing_hcp(par, int32_t(rule), minCr, hcp, cr, slope) : 0;
}

int GetAdvance(int64_t userId, int holeNumber)
{
    return Initialize() ? ge_plugin_get_advance_for_hole(int32_t(userId), holeNumber) : 0;
}

int GetToPar(int64_t userId) { return Initialize() ? ge_plugin_get_topar(int32_t(userId)) : 0; }

int GetSkinsWon(int64_t userId) { return Initialize() ? ge_plugin_get_skins_won_for_player(int32_t(userId)) : 0; }

int GetSkinsCarryOver(int64_t groupId) { return Initialize() ? ge_plugin_get_skins_carry_over(int32_t(groupId)) : 0; }

int GetDuplicate(int64_t userId, int holeNumber)
{
    return Initialize() ? ge_plugin_get_duplicate_multiplier(int32_t(userId), holeNumber) : 0;
}

std::optional<std::string> GetResult(int64_t userId, int holeNumber, bool primary)
{
    // An engine that isn't ready gives an empty text, whereas a null from the engine gives
    // nullopt.
    if (!Initialize())
        return "";
    EnginePtr<char const> const text(ge_plugin_get_result(int32_t(userId), holeNumber, primary));
    return text ? std::optional<std::string>(text.get()) : std::nullopt;
}

}
