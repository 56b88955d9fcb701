#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Tournaments/Services/TournamentDeletion.h"

namespace Lark::Api {
class UserObject;
}

// The rules of a tournament that a user has made: one game, whose rounds get their formats from its RoundTemplate.
namespace Lark::Tournaments::UserTournamentUtils {

inline constexpr int MaxPlayerCount = 72;
inline constexpr int MaxRoundCount = 6;

// Without players, formats and rounds. Nothing is sent.
Game::GameEventPtr CreateTournament(Api::UserObject const& creator, std::string name);

// Adds a round and makes it the current one. It isn't sent before its set-up ends. After an error the game is unchanged.
Task<ErrorPtr> CreateRoundFromTemplate(Game::GameEventPtr game);
Task<Result<Courses::CoursePtr>> GetDefaultCourse(Game::GameEventPtr const& game); // That of the first round, if any.
// A favourite before others, and the nearest or else one of that country. Null while the catalogue is empty.
Courses::CoursePtr TryGetFallbackCourse(int64_t countryId);

// Whether nobody can play in it any more: its organiser or all of its groups have ended it. A round that was left open can
// be finished until the whole tournament is over.
bool HasEnded(Game::GameEvent const& game, Game::EventRound const& round);

bool HasMannedTeam(Game::GameEvent const& game);

// Without a team it takes the first with room, or makes one. Order 0 is after the last player.
void AddPlayerToTeam(Game::GameEventPtr const& game, Game::PlayerPtr const& player, Game::TeamPtr team, int order);
// Deals all players out to as few teams as will hold them. The teams keep their names; missing ones are added.
void RandomizeTeams(Game::GameEventPtr const& game);

// Its total can't add strokes to points, so the formats are fixed once a round is over.
bool HasFixedFormats(Game::GameEventPtr const& game);

// What replacing one of the template's formats does to the rounds that exist.
bool ShouldNotifyForScoreLoss(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& roundTemplate, bool isPrimary, int64_t formatId);
bool ShouldResetRoundGroups(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& roundTemplate, bool isPrimary, int64_t formatId);

// Makes room for a new format in the rounds that go on, after the user has agreed to that loss.
void ResetRounds(Game::GameEvent& game, bool groups, bool scores);

// The rounds that go on get the format, too.
void SetRoundTemplateGameFormat(Game::GameEventPtr const& game, bool isPrimary, Game::GameFormatConfig const& config);
void SetRoundTemplateGameFormatWithDefaultOptions(Game::GameEventPtr const& game, bool isPrimary, int64_t formatId);

Task<> OpenDeleteConfirmation(int64_t roundId, int64_t eventId, TournamentDeletion::OnDone onDone);

}
