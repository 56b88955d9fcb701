#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Lark/Setup/GameFormat.h"
#include "Lark/Setup/GameFormatConfig.h"

namespace Lark::Setup {

enum class TieBreakRule { None = 0, Handicap = 1, PlayingHandicap = 2, Countback = 3 };
enum class StablefordFormatType { None = 0, Modifed = 1, Regular = 2, Modified2 = 3, Modified3 = 4 };

enum class PlayersMode { Individual = 0, Pair = 1, Team = 2 };

// What a round in a format begins with. A format offers a setting when its defaults have it.
struct GameFormatDefaults {
    bool UseHandicaps = true;
    bool UsePlayingHandicaps = true;
    int HandicapPercentage = 100;
    Setup::TieBreakRule TieBreakRule = Setup::TieBreakRule::Handicap;
    std::optional<bool> UseMatchPlayHandicaps;
    std::optional<int> NumberOfResultsToSelect;
    std::optional<int> RudevLivesFor9;
    std::optional<int> RudevLivesFor18;
    std::optional<bool> UseSkinsCarryover;
    std::optional<int> SkinsValue;
    StablefordFormatType StablefordFormatType = StablefordFormatType::None;
};

// The catalogue of the formats in which a round can be played. Nothing in it changes.
namespace GameFormatSettings {

// One format. A round has a primary and a side format, whose limits are combined; the side format may be none.
struct Container {
    std::string_view Name; // Ours, never shown.
    float SortingWeight = 0; // Ascending in lists.
    int MinTeams = 1; // In a group.
    int MaxTeams = 1;
    int MinPlayersInTeam = 1;
    int MaxPlayersInTeam = 1; // 2 marks a format for pairs.
    bool TeamGame = false;
    bool MatchPlayFormat = false;
    bool UnavailableInMobileClient = false;
    bool ShowIndividualHandicaps = false; // Of a team game.
    bool SingularFormat = false; // Not on both sides of a round.
    bool IgnoreTeams = false; // Sets no limits as a side format.
    bool IgnoreStats = false;
    bool ShowSubtitleInGameSetup = true;
    std::vector<int64_t> SideGamesEnabled;
    GameFormatDefaults DefaultConfig;

    int GetMinTeams(Container const* side) const;
    int GetMaxTeams(Container const* side) const;
    int GetMinTeamSize(Container const* side) const;
    int GetMaxTeamSize(Container const* side) const;
};

std::span<Container const> All(); // The id of an entry is its position + 1.

Container const* Get(int64_t formatId); // None for an id without a format.
std::string GetName(int64_t formatId);

// These are true when any of the ids is one.
bool IsTeamGame(std::initializer_list<int64_t> formatIds);
bool IsPairFormat(std::initializer_list<int64_t> formatIds);
bool IsMatchPlayFormat(std::initializer_list<int64_t> formatIds);

PlayersMode GetPlayersMode(int64_t formatId);
PlayersMode GetSupersedingPlayersMode(int64_t formatId1, int64_t formatId2);

GameFormatConfig GetDefaultConfig(int64_t formatId);
std::string ConvertTieBreakToString(TieBreakRule rule); // Empty for none.
std::string ConvertStablefordTypeToString(StablefordFormatType type); // "regular" for none.

}

}
