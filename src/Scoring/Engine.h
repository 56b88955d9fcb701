#pragma once

#include <array>
#include <initializer_list>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "Scoring/Board.h"
#include "Scoring/GameReader.h"

namespace Lark::Scoring {

// A game with its results. Each format is scored when it is first asked for.
class LoadedGame {
public:
    explicit LoadedGame(std::shared_ptr<Game const> game) : _game(std::move(game)) {}

    Game const& GetGame() const { return *_game; }
    Board const& GetBoard(size_t slot);

    // The skins of a player, and those that wait for a group's next winner. None where they aren't played for.
    int GetSkinsWon(int playerId);
    std::optional<int> GetCarriedSkins(int groupId);

    int GetPlayingHandicap(int id, int handicap, int teeboxId, size_t slot);
    int GetStrokesReceived(int id, int hole);
    std::optional<int> GetToPar(int id);
    int GetMultiplier(int id, int hole);

    // Nothing for a hole without a score.
    std::optional<std::string> GetResult(int id, int hole, size_t slot);

private:
    // The board on which one of these formats is played, the primary one first.
    Board const* FindBoard(std::initializer_list<int> formatIds);
    // Players whose team has the ball or the card are answered with that.
    Ball const* FindBall(Board const& board, int id) const;
    Card const* FindCard(Board const& board, int id) const;
    int GetTeamId(int playerId) const;
    std::optional<std::string> GetMatchResult(Board const& board, int id, int hole) const;

    std::shared_ptr<Game const> _game; // Boards refer to it.
    std::array<std::optional<Board>, 2> _boards;
};

// The one game that the callers of the library talk about.
class Engine {
public:
    static Engine& Get();

    // Everything below is to be used while this is held.
    [[nodiscard]] std::unique_lock<std::mutex> Lock() { return std::unique_lock(_mutex); }

    void Configure();
    void Drop();
    void Reset();

    // Leaves no game when this one is refused.
    bool Load(char const* text, int activeRoundId, int activeGroupId);

    bool IsConfigured() const { return _isConfigured; }
    std::string const& GetError() const { return _error; }
    LoadedGame* GetGame() { return _game ? &*_game : nullptr; }

private:
    std::mutex _mutex;
    bool _isConfigured = false;
    std::string _error;
    GameReader _reader;
    std::optional<LoadedGame> _game;
};

}
