#pragma once

#include <cstdint>
#include <vector>

#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Model/RoundQuestion.h"

namespace Lark::GameSession {

class GameAnalytics;

// Asks the scorer what the engine can't decide in match play: who won a match that is all square after the last hole,
// and whether the group keeps scoring after a match has ended early. The answer is stored as two scores on the pseudo
// hole HoleScore::MatchPlayEndHole, which are sent like any other.
class MatchPlayResolver : public Trackable {
public:
    explicit MatchPlayResolver(GameAnalytics& gameAnalytics) : _gameAnalytics(gameAnalytics) {}

    // What is to be asked next about the current group's round.
    RoundQuestion Next() const;
    void NoteAsked(RoundQuestion question); // It isn't asked again as long as it is due.
    void OnGameChanged();

    // Asks about the group's matches what is due, one after the other. False while a question is open, or was dismissed.
    Task<bool> Resolve();
    Task<> AskAgainWhoHasWon(); // Of the matches that are all square after the last hole.

    bool HasOpenMatches() const; // In the current group.

    // Enters 0 strokes wherever the matches of the current group lack a score, unless a side has given up. Entered scores
    // stay, and take the place of these when they come later from another phone.
    void FillHoleScores(Game::GameEventPtr const& game, int64_t roundId);

    // A correction, or more holes, can open a match again that had ended early, and another format needs all holes. Takes
    // the strokes back from the holes that the current group has left unplayed then, and returns whether there are any.
    bool FreeNeededHoles(Game::GameEventPtr const& game);
    // The same for all unplayed holes of the player's or team's match, as its players go on after all.
    void FreeHolesOf(Game::GameEventPtr const& game, int64_t playerId);

private:
    Task<bool> Ask(RoundQuestion question);
    Task<bool> AskWhoHasWon(Game::GameEventPtr game, Game::MatchplayDataPtr match);
    Task<bool> AskToGoOn(Game::GameEventPtr game, Game::MatchplayDataPtr match, RoundQuestion question);

    void AddMatchplayResult(Game::GameEventPtr const& game, int64_t side, bool hasWon, bool isTie);
    void FillHoleScores(Game::GameEventPtr const& game, int64_t roundId, Matches const& matches);
    void FreeHoles(Game::GameEventPtr const& game, Game::HoleScores const& unplayed);
    void TryAddHoleScore(Game::GameEventPtr const& game, int64_t roundId, int64_t playerId, int hole, int strokes,
        Game::UnplayedHole unplayed = Game::UnplayedHole::No);

    GameAnalytics& _gameAnalytics;
    AskedQuestions _asked;
};

}
