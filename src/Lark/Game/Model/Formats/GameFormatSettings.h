#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatConfig.h"

namespace Lark::Game {

enum class TieBreakRule { None = 0, Handicap = 1, PlayingHandicap = 2, Countback = 3 };
enum class StablefordFormatType { None = 0, Modifed = 1, Regular = 2, Modified2 = 3, Modified3 = 4 };

EnumNames const& NamesOf(TieBreakRule);
EnumNames const& NamesOf(StablefordFormatType);

// Whose balls are in play. It decides which formats can be the side game of a format.
enum class FormatKind {
    None,
    Individual, // Everybody for themselves.
    Singles, // Two players meet.
    Pairs, // Of players with a ball each.
    Teams, // From two players, with a ball each.
    LargeTeams, // From three.
    Scramble, // From here on, a team has one ball and one score a hole.
    PairScramble,
    Greensome,
    Foursome,
};

// Whether a format can be played while a round counts for somebody's handicap.
enum class HandicapRounds {
    No,
    Beside, // Beside a format that counts.
    Primary, // As the primary format it counts itself.
    Either, // As the side format, too.
};

EnumNames const& NamesOf(FormatKind);
EnumNames const& NamesOf(HandicapRounds);

enum class PlayersMode { Individual = 0, Pair = 1, Team = 2 };

// The kind of event that a list of formats is for.
enum class EventType { None = 0, Singleround = 1, Multiround = 2, RvB = 3 };

// The default settings of a format. A format offers a setting only if its defaults include it.
struct GameFormatDefaults {
    bool UseHandicaps = true;
    bool UsePlayingHandicaps = true;
    int HandicapPercentage = 100;
    Game::TieBreakRule TieBreakRule = Game::TieBreakRule::Handicap;
    std::optional<bool> UseMatchPlayHandicaps;
    std::optional<int> NumberOfResultsToSelect;
    std::optional<int> RudevLivesFor9;
    std::optional<int> RudevLivesFor18;
    std::optional<bool> UseSkinsCarryover;
    std::optional<int> SkinsValue;
    Game::StablefordFormatType StablefordFormatType = Game::StablefordFormatType::None;

    static MemberTable const& Members();
};

// The read-only catalogue of game formats, from resources/GameFormats.json. If the file is missing there are no
// formats, and the next call tries to load it again.
namespace GameFormatSettings {

inline constexpr int MIN_GROUP_SIZE = 2;
inline constexpr int MIN_GROUP_SIZE_PAIR_FORMAT = 2;
inline constexpr int MIN_GROUP_SIZE_TEAM_FORMAT = 3;
inline constexpr int MAX_GROUP_SIZE_PAIR_FORMAT = 4;
inline constexpr int MAX_GROUP_SIZE = 5;
inline constexpr int DEFAULT_GROUP_SIZE = 4;
inline constexpr int DEFAULT_MIN_TEAMS = 1;
inline constexpr int DEFAULT_MAX_TEAMS = 1;
inline constexpr int DEFAULT_MIN_PLAYERS_IN_TEAM = 1;
inline constexpr int DEFAULT_MAX_PLAYERS_IN_TEAM = 1;
inline constexpr int MULTIROUND_MAX_TEAM_SIZE = 4;

// One format. A round has a primary and a side format, whose limits are combined; the side format may be none.
struct Container {
    int64_t Id = 0;
    std::string Name; // Internal, never shown.
    FormatKind Kind = FormatKind::None;
    Game::HandicapRounds HandicapRounds = Game::HandicapRounds::No;
    std::string Icon; // One of the theme.
    float SortingWeight = 0; // Ascending in lists.
    int MinTeams = DEFAULT_MIN_TEAMS; // In a group.
    int MaxTeams = DEFAULT_MAX_TEAMS;
    int MinPlayersInTeam = DEFAULT_MIN_PLAYERS_IN_TEAM;
    int MaxPlayersInTeam = DEFAULT_MAX_PLAYERS_IN_TEAM; // 2 marks a format for pairs.
    bool TeamGame = false;
    bool MatchPlayFormat = false;
    bool UnavailableInMobileClient = false;
    bool ShowIndividualHandicaps = false; // Of a team game.
    bool SingularFormat = false; // Can't be both the primary and the side format.
    bool OnlyPrimary = false; // Is no side format at all.
    bool IgnoreTeams = false; // Sets no limits as a side format.
    bool IgnoreStats = false;
    bool ShowSubtitleInGameSetup = true;
    std::vector<int64_t> SideGamesEnabled; // Follows from the kinds.
    GameFormatDefaults DefaultConfig;

    int GetMinTeams(Container const* side) const;
    int GetMaxTeams(Container const* side) const;
    int GetMinTeamSize(Container const* side) const;
    int GetMaxTeamSize(Container const* side) const;

    static MemberTable const& Members();
};

std::span<Container const> All();

Container const* Get(int64_t formatId); // Null for an id without a format.
std::string GetName(int64_t formatId);
std::string GetIcon(int64_t formatId);
int64_t GetCardId(Container const* container); // 0 for one that isn't in the catalogue.

bool IsSet(int64_t formatId); // A real format is chosen.

// These are true when any of the ids is one.
bool IsTeamGame(std::initializer_list<int64_t> formatIds);
bool IsPairFormat(std::initializer_list<int64_t> formatIds);
bool IsMatchPlayFormat(std::initializer_list<int64_t> formatIds);
bool IsCombinedTeamGame(std::initializer_list<int64_t> formatIds); // A team has one ball, and one score a hole.
bool IsHcpLegal(bool primary, std::initializer_list<int64_t> formatIds); // Counts for a golfer's handicap.
bool IsHcpCompatible(std::initializer_list<int64_t> formatIds); // Can be combined with a format that does.

bool IsCombined(int64_t formatId);
bool ShowIndividualHandicaps(int64_t formatId);

PlayersMode GetPlayersMode(int64_t formatId);
PlayersMode GetSupersedingPlayersMode(int64_t formatId1, int64_t formatId2);

std::vector<int64_t> GetAvailableSideGameFormats(int64_t formatId);

// What a list offers: formats for one side of a round, and side formats that go with a primary one.
std::vector<Container const*> GetAllSorted(bool isPrimary, EventType filter);
std::vector<Container const*> GetSideGamesForFormat(int64_t formatId, EventType filter);

GameFormatDefaults GetDefaultSettings(int64_t formatId);
GameFormatConfig GetDefaultConfig(int64_t formatId);
std::string ConvertTieBreakToString(TieBreakRule rule); // Empty for none.
std::string ConvertStablefordTypeToString(StablefordFormatType type); // "regular" for none.

}

}
