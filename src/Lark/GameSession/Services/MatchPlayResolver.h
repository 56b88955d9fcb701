#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <set>
#include <vector>

#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::GameSession {

class GameAnalytics;

// Asks the scorer what the engine can't decide in match play: who won a match that is all square after the last hole,
// and whether the group keeps scoring after a match has ended early. The answer is stored as two scores on the pseudo
// hole HoleScore::MatchPlayEndHole, which are sent like any other.
class MatchPlayResolver : public Trackable {
public:
    // True: play goes on. False: the group has finished.
    using Callback = std::function<void(bool goesOn)>;

    explicit MatchPlayResolver(GameAnalytics& gameAnalytics) : _gameAnalytics(gameAnalytics) {}

    // Looks at the group's matches in the current game after a hole was scored. `forceResolve` asks again what has been
    // answered. The callback isn't called if a question is dismissed, nor if a match has ended on another hole.
    void Resolve(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
        int currentHole, bool forceResolve, Callback callback = {});

    bool IsResolving() const { return _isResolving; } // A question is open, or was dismissed.
    bool IsRoundResolved(int64_t roundId) const { return roundId == _resolvedRoundId; }
    // In the current group. A match that was given up counts for both, as its winner can still be changed.
    bool HasOpenMatches(Game::GameEvent const& game) const;
    bool AreMatchesOver(Game::GameEvent const& game) const;
    void SetUnresolved();

    // Asks who wins each match of the current group that is still open, for when a side gives up. False if a question was
    // dismissed, or one of two matches goes on. The answer can be given again, and the second takes it back where a match
    // goes on with the hole.
    Task<bool> AskForWinners(Game::GameEventPtr game);
    void TakeBackWinners(Game::GameEventPtr const& game, int hole);

    // Enters 0 strokes wherever the matches of the current group lack a score, unless a side has given up. Entered scores
    // stay, and take the place of these when they come later from another phone.
    void FillHoleScores(Game::GameEventPtr const& game, int64_t roundId);

    // A correction, or more holes, can open a match again that had ended early, and another format needs all holes. Takes
    // the strokes back from the holes that the current group has left unplayed then, and returns whether there are any.
    bool FreeNeededHoles(Game::GameEventPtr const& game);
    // The same for all unplayed holes of the player's or team's match, as its players go on after all.
    void FreeHolesOf(Game::GameEventPtr const& game, int64_t playerId);

private:
    using Matches = std::vector<Game::MatchplayDataPtr>;

    Task<> ResolveEndOfGame(Game::GameEventPtr game, Matches tied, Callback callback);
    Task<> ResolveMidgame(Game::GameEventPtr game, Matches matches, int64_t roundId, Callback callback);
    // Stores the answer. Nullopt if the question was dismissed. It closes as soon as it isn't due any more. `noWinner` is
    // the text of a third button.
    Task<std::optional<Game::MatchPlayWinner>> AskForWinner(Game::GameEventPtr game, Game::MatchplayDataPtr match,
        std::string headline, std::string noWinner, std::function<bool()> isDue);
    Task<std::optional<std::string>> AskToGoOn(
        Game::GameEventPtr game, Game::MatchplayDataPtr match, std::function<bool()> isDue);

    void AddMatchplayResult(
        Game::GameEventPtr const& game, Game::MatchplayData const& match, Game::MatchPlayWinner winner);
    void FillHoleScores(Game::GameEventPtr const& game, int64_t roundId, Matches const& matches);
    void FreeHoles(Game::GameEventPtr const& game, Game::HoleScores const& unplayed);
    void TryAddHoleScore(Game::GameEventPtr const& game, int64_t roundId, int64_t playerId, int hole, int strokes,
        Game::UnplayedHole unplayed = Game::UnplayedHole::No);

    GameAnalytics& _gameAnalytics;
    bool _isResolving = false;
    int64_t _currentGroupId = 0; // The one that the rest is about, on these holes.
    Game::HolesType _currentHoles = Game::HolesType::Full18;
    int64_t _resolvedRoundId = -1;
    std::set<int64_t> _answeredMatches; // Whose early end has been answered, by their left player.
};

}
