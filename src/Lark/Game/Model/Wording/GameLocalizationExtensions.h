#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/GameEvent.h"

// What a game, its rounds, groups, teams and players are called on the screen. Missing things have no name.
namespace Lark::Game::GameLocalizationExtensions {

inline constexpr std::string_view GroupName = "Group"; // Stored names of groups begin with it: "Group 2".

inline constexpr std::string_view NameDisplayModeFirstNameOnly = "first-name-only";
inline constexpr std::string_view NameDisplayModeInitFirst = "init-first"; // "J. Smith"
inline constexpr std::string_view NameDisplayModeInitLast = "init-last"; // "Jane S."
inline constexpr std::string_view NameDisplayModeInitBoth = "init-both"; // "J. S."

// The full name in any other mode. An id that no player has is taken for that of a team.
std::string GetPlayerName(Game::GameEvent const* game, int64_t playerId, std::string_view nameDisplayMode);

// "Jane", or "Jane S." beside another Jane. As above for a team.
std::string GetFirstName(Game::GameEvent const& game, int64_t playerId);

// The first names of those who play the round for a team: "Nora & Maja". Empty for a player's id.
std::string GetMemberNames(Game::GameEvent const& game, int64_t roundId, int64_t teamId);

std::string GetLocalizedName(Game::Team const* team, std::string_view defaultName = {});
std::string GetLocalizedName(Game::RoundGroup const* group, std::string_view defaultName = {});

// How a match stands, in the golfer's language: "2 up" also for the server's "2U". Any other result stays as it is.
std::string GetMatchResult(std::string const& result);

std::string GetDisplayName(Game::GameEvent const& game, Game::EventRoundPtr const& round); // "Spring Cup R2"
std::string GetRoundDisplayName(Game::GameEvent const& game, Game::EventRoundPtr const& round); // "ROUND 2"

}
