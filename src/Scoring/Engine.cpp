/*
 * Keeps the one loaded game and answers questions about its results by id. A LoadedGame scores a
 * format when a question first needs its board and keeps that board, so questions can change its
 * state and need the engine's lock as much as loading does. Most answers look up a player or team
 * by id, falling back from a player to the team. The Engine replaces the game as a whole, and its
 * boards go with it.
 */
#include "Scoring/Engine.h"

#include <algorithm>

#include "Scoring/Balls.h"
#include "Scoring/Formats.h"
#include "Scoring/Ranking.h"

namespace Lark::Scoring {

// The reference stays good as long as this LoadedGame does, since a board that has been scored
// isn't scored again.
Board const& LoadedGame::GetBoard(size_t slot)
{
    if (!_boards[slot])
        _boards[slot] = ScoreRound(*_game, slot);
    return *_boards[slot];
}

// Compares format ids first, so that a slot with another format isn't scored for nothing.
Board const* LoadedGame::FindBoard(std::initializer_list<int> formatIds)
{
    for (size_t slot = 0; slot < _boards.size(); ++slot) {
        if (std::ranges::find(formatIds, _game->Formats[slot].FormatId) != formatIds.end())
            return &GetBoard(slot);
    }
    return nullptr;
}

// Answers 0 both for an unknown player and for one without a team.
int LoadedGame::GetTeamId(int playerId) const
{
    int const player = _game->PlayerIds.Find(playerId);
    int const team = player < 0 ? -1 : _game->Players[size_t(player)].Team;
    return team < 0 ? 0 : _game->Teams[size_t(team)].Id;
}

// On a board with team balls the id is tried as a team's first, then as that of a player in a
// team. Null when neither fits.
Ball const* LoadedGame::FindBall(Board const& board, int id) const
{
    if (board.TeamBalls.empty()) {
        int const player = _game->PlayerIds.Find(id);
        return player < 0 || board.PlayerBalls.empty() ? nullptr : &board.PlayerBalls[size_t(player)];
    }
    int team = _game->TeamIds.Find(id);
    if (team < 0)
        team = _game->TeamIds.Find(GetTeamId(id));
    return team < 0 ? nullptr : &board.TeamBalls[size_t(team)];
}

Card const* LoadedGame::FindCard(Board const& board, int id) const
{
    auto card = std::ranges::find(board.Cards, id, &Card::Id);
    if (card == board.Cards.end())
        card = std::ranges::find(board.Cards, GetTeamId(id), &Card::Id);
    return card == board.Cards.end() ? nullptr : &*card;
}

// Handicap and tee both 0 ask for a team, if the id is one. Otherwise the handicap is worked out
// from the arguments, and an id that is no player's counts as a man's.
int LoadedGame::GetPlayingHandicap(int id, int handicap, int teeboxId, size_t slot)
{
    int const team = handicap == 0 && teeboxId == 0 ? _game->TeamIds.Find(id) : -1;
    if (team >= 0) {
        Board const& board = GetBoard(slot);
        if (!board.TeamBalls.empty())
            return board.TeamBalls[size_t(team)].PlayingHandicap;
        // Without a shared ball, the players' playing handicaps are added up, as on the team's
        // card.
        int sum = 0;
        for (int const player : _game->Teams[size_t(team)].Players)
            sum += board.PlayerBalls.empty() ? 0 : board.PlayerBalls[size_t(player)].PlayingHandicap;
        return sum;
    }
    int const player = _game->PlayerIds.Find(id);
    bool const isFemale = player >= 0 && _game->Players[size_t(player)].IsFemale;
    // The qualifier is needed because the member of the same name hides the free function.
    return Scoring::GetPlayingHandicap(*_game, _game->Formats[slot], handicap, teeboxId, isFemale);
}

// Looks at the primary format; a hole outside the round gives 0.
int LoadedGame::GetStrokesReceived(int id, int hole)
{
    Ball const* const ball = FindBall(GetBoard(0), id);
    return ball && _game->Holes.Includes(hole) ? ball->Received[size_t(hole)] : 0;
}

std::optional<int> LoadedGame::GetToPar(int id)
{
    Card const* const card = FindCard(GetBoard(0), id);
    return card && card->IsValid ? std::optional(card->Result) : std::nullopt;
}

int LoadedGame::GetSkinsWon(int playerId)
{
    Board const* const board = FindBoard({SkinsFormat});
    Card const* const card = board ? FindCard(*board, playerId) : nullptr;
    return card ? card->SkinsWon : 0;
}

// Nothing for an unknown group or a round without skins, which differs from 0 skins carried over.
std::optional<int> LoadedGame::GetCarriedSkins(int groupId)
{
    Board const* const board = FindBoard({SkinsFormat});
    int const group = _game->GroupIds.Find(groupId);
    return board && group >= 0 ? std::optional(board->CarriedSkins[size_t(group)]) : std::nullopt;
}

// Answers 1, which changes no score, where neither format is played or the ball or hole isn't
// found.
int LoadedGame::GetMultiplier(int id, int hole)
{
    Board const* const board = FindBoard({9, 12});
    Ball const* const ball = board ? FindBall(*board, id) : nullptr;
    return ball && _game->Holes.Includes(hole) ? ball->Multipliers[size_t(hole)] : 1;
}

// Checks the hole before it is used as an index. A board with matches is answered from the match,
// others from the ball: nothing while the hole is open, "-" when it is invalid.
std::optional<std::string> LoadedGame::GetResult(int id, int hole, size_t slot)
{
    if (!_game->Holes.Includes(hole))
        return std::nullopt;
    Board const& board = GetBoard(slot);
    if (!board.Matches.empty())
        return GetMatchResult(board, id, hole);
    Ball const* const ball = FindBall(board, id);
    if (!ball || ball->Holes[size_t(hole)].State == HoleState::Open)
        return std::nullopt;
    HoleResult const& result = ball->Holes[size_t(hole)];
    if (result.State == HoleState::Invalid)
        return "-";
    bool const isNet = board.Kind.HasNetScores || _game->Formats[slot].UseHandicaps;
    return isNet ? std::to_string(result.Net) : ToParText(result.Result);
}

std::optional<std::string> LoadedGame::GetMatchResult(Board const& board, int id, int hole) const
{
    auto const find = [&](int side) {
        return std::ranges::find_if(
            board.Matches, [side](Match const& match) { return match.Sides[0] == side || match.Sides[1] == side; });
    };
    // Remembers under which id the match was found, the player's or the team's, because the sign
    // of the lead depends on it.
    int side = id;
    auto match = find(side);
    if (match == board.Matches.end())
        match = find(side = GetTeamId(id));
    if (match == board.Matches.end() || match->Holes[size_t(hole)].Standing.empty())
        return std::nullopt;
    // Lead counts for the left side: with 2, the left side reads "2 up" and the right side "2
    // down". Level is "AS".
    int const lead = match->Holes[size_t(hole)].Lead * (match->Sides[0] == side ? 1 : -1);
    return lead == 0 ? "AS" : std::to_string(std::abs(lead)) + (lead > 0 ? " up" : " down");
}

Engine& Engine::Get()
{
    static Engine* const engine = new Engine; // Outlives every thread that may still ask.
    return *engine;
}

void Engine::Configure() { _isConfigured = true; }

// After this, Load refuses games until Configure is called again.
void Engine::Drop()
{
    Reset();
    _reader.Forget();
    _isConfigured = false;
}

// Ends the boards together with the game, so pointers from GetGame must not be kept across this.
void Engine::Reset()
{
    _game.reset();
    _error.clear();
}

// Clears the old game first, so a refused text can't leave earlier results behind. The reader
// reports a refusal by returning null and putting the reason into _error.
bool Engine::Load(char const* text, int activeRoundId, int activeGroupId)
{
    Reset();
    if (!_isConfigured) {
        _error = "The engine is not configured";
        return false;
    }
    if (auto game = _reader.Read(text, activeRoundId, activeGroupId, _error))
        _game.emplace(std::move(game));
    // The reason may quote the document, whatever bytes it held. Callers expect UTF-8, which ASCII always is.
    std::ranges::replace_if(_error, [](unsigned char byte) { return byte >= 0x80; }, '?');
    return _game.has_value();
}

}
