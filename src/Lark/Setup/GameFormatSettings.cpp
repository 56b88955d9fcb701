/*
 * Holds the fixed catalogue of game formats and answers questions about one format or about a
 * primary and a side format together. MakeFormats builds it once, with small helpers that take a
 * format by value and return it changed, and then strikes side games that cannot be combined with
 * their format. An id is the position in the catalogue plus one, so the order of the entries and
 * the ids in the side lists must agree. Lookups by id go through Get, and an unknown id leads to a
 * neutral answer.
 */
#include "Lark/Setup/GameFormatSettings.h"

#include <algorithm>

namespace Lark::Setup::GameFormatSettings {

namespace {

struct Limits {
    int MinTeams;
    int MaxTeams;
    int MinPlayersInTeam;
    int MaxPlayersInTeam;
};

// In a format for single players the players of a group share one team, which means nothing there.
constexpr Limits Individuals{1, 1, 1, 5};
constexpr Limits Pairs{1, 2, 2, 2};
constexpr Limits OneTeam{1, 1, 2, 4};
constexpr Limits Match{1, 2, 2, 2}; // A team is a match of two players.
constexpr Limits PairsInMatch{2, 2, 2, 2};

// What can be played beside a format in which everybody has a ball, and beside those with one ball for a team.
std::vector<int64_t> const OwnBall{2, 3, 4, 5, 7, 9, 13, 14, 15, 20, 21, 22, 23, 24};
std::vector<int64_t> const OwnBallInPairs{2, 3, 4, 9, 13, 15, 24};
std::vector<int64_t> const ScrambleInPairs{11, 25};
std::vector<int64_t> const Scramble{8, 12};
std::vector<int64_t> const Greensome{16, 17, 27};
std::vector<int64_t> const Foursome{18, 19, 28};

Container Make(std::string_view name, float weight, Limits limits, std::vector<int64_t> const& sides, int percentage,
    TieBreakRule tieBreak = TieBreakRule::Countback)
{
    Container format;
    format.Name = name;
    format.SortingWeight = weight;
    format.MinTeams = limits.MinTeams;
    format.MaxTeams = limits.MaxTeams;
    format.MinPlayersInTeam = limits.MinPlayersInTeam;
    format.MaxPlayersInTeam = limits.MaxPlayersInTeam;
    format.SideGamesEnabled = sides;
    format.DefaultConfig.HandicapPercentage = percentage;
    // This replaces the default of GameFormatDefaults in any case, so a format made without an
    // explicit rule gets a countback and not the handicap rule.
    format.DefaultConfig.TieBreakRule = tieBreak;
    return format;
}

Container Points(Container format)
{
    format.DefaultConfig.StablefordFormatType = StablefordFormatType::Regular;
    return format;
}

Container ForTeams(Container format, bool showIndividualHandicaps)
{
    format.TeamGame = true;
    format.ShowIndividualHandicaps = showIndividualHandicaps;
    return format;
}

Container AsMatch(Container format)
{
    format.MatchPlayFormat = true;
    format.SingularFormat = true;
    // Replaces the countback that Make has set; GetDefaultConfig then writes no tie-break rule for
    // a match.
    format.DefaultConfig.TieBreakRule = TieBreakRule::None;
    format.DefaultConfig.UseMatchPlayHandicaps = true;
    return format;
}

Container WithResults(Container format, int count)
{
    format.DefaultConfig.NumberOfResultsToSelect = count;
    return format;
}

std::vector<Container> MakeFormats()
{
    // Id 1 stands for no side game. IgnoreTeams keeps its limits out of Combine, which would
    // otherwise cap the team size of the primary format at 1.
    Container none = Make("NoSide", 0, {1, 1, 1, 1}, {}, 100, TieBreakRule::None);
    none.IgnoreTeams = true;
    none.DefaultConfig.UseHandicaps = false;
    none.DefaultConfig.UsePlayingHandicaps = false;

    Container lives = Make("StrokePlayRudev", 50, Individuals, OwnBall, 95);
    lives.SingularFormat = true;
    lives.DefaultConfig.RudevLivesFor9 = 2;
    lives.DefaultConfig.RudevLivesFor18 = 4;

    Container skins = Make("StrokePlaySkins", 40, Individuals, OwnBall, 100, TieBreakRule::None);
    skins.SingularFormat = true;
    skins.DefaultConfig.SkinsValue = 1;
    skins.DefaultConfig.UseSkinsCarryover = true;

    // Fills positions 10 and 26, so that the formats after them keep their ids.
    Container unused = Make("", 1000, Individuals, {}, 100);
    unused.UnavailableInMobileClient = true;

    // The position decides the id: the third entry is format 3. An entry inserted or removed in
    // the middle would shift all later ids, and the side lists above would point at the wrong
    // formats.
    std::vector<Container> formats{
        none,
        Make("StrokePlayIndividual", 10, Individuals, OwnBall, 95),
        Points(Make("StablefordIndividual", 20, Individuals, OwnBall, 95)),
        ForTeams(Make("StrokePlayBetterBall", 110, Pairs, OwnBallInPairs, 85), true),
        WithResults(ForTeams(Make("StrokePlayBestBall", 130, OneTeam, OwnBall, 85), true), 2),
        lives,
        WithResults(Points(ForTeams(Make("StablefordBestBall", 140, OneTeam, OwnBall, 85), true)), 2),
        ForTeams(Make("StrokePlayScramble", 150, {1, 1, 3, 4}, Scramble, 100), false),
        Points(Make("StablefordIndividualDuplicate", 60, Individuals, OwnBall, 95)),
        unused,
        ForTeams(Make("StrokePlayScramble2Man", 160, Pairs, ScrambleInPairs, 100), false),
        Points(ForTeams(Make("StablefordScrambleDuplicate", 170, OneTeam, Scramble, 100), false)),
        skins,
        ForTeams(Make("StrokePlayLowScratchNet", 180, OneTeam, OwnBall, 100), true),
        Points(ForTeams(Make("StablefordBetterBall", 120, Pairs, OwnBallInPairs, 85), true)),
        Points(ForTeams(Make("StablefordGreensome", 210, Pairs, Greensome, 100), false)),
        ForTeams(Make("StrokePlayGreensome", 200, Pairs, Greensome, 100), false),
        Points(ForTeams(Make("StablefordFoursome", 230, Pairs, Foursome, 100), false)),
        ForTeams(Make("StrokePlayFoursome", 220, Pairs, Foursome, 100), false),
        Points(ForTeams(Make("IrishRumbleBestBall", 240, {1, 1, 3, 4}, OwnBall, 85), true)),
        ForTeams(Make("TeamParIsYourFriend", 250, OneTeam, OwnBall, 85), true),
        ForTeams(Make("StrokePlayCollege", 260, OneTeam, OwnBall, 85), true),
        AsMatch(Make("MatchPlayIndividual", 300, Match, OwnBall, 100)),
        AsMatch(ForTeams(Make("MatchPlayBetterBall", 310, PairsInMatch, OwnBallInPairs, 90), true)),
        AsMatch(ForTeams(Make("MatchPlayScramble", 320, PairsInMatch, ScrambleInPairs, 100), false)),
        unused,
        AsMatch(ForTeams(Make("MatchPlayGreensome", 330, PairsInMatch, Greensome, 100), false)),
        AsMatch(ForTeams(Make("MatchPlayFoursome", 340, PairsInMatch, Foursome, 100), false)),
    };

    // A group of four must be able to play both formats.
    for (size_t i = 0; i < formats.size(); ++i) {
        // Strikes the format itself and sides whose team sizes do not meet. Format 20 needs three
        // players in a team and format 4 allows two, so side 4 goes: 3 > 2. Format 2 with side 24
        // comes to two teams of two, 4 players, and stays. The ids in the lists must exist, as
        // they index without a check. Limits are only read here, so the order of the loop does not
        // matter.
        std::erase_if(formats[i].SideGamesEnabled, [&](int64_t sideId) {
            auto const* const side = &formats[size_t(sideId - 1)];
            int const teamSize = formats[i].GetMinTeamSize(side);
            return sideId == int64_t(i + 1) || teamSize > formats[i].GetMaxTeamSize(side)
                || teamSize * formats[i].GetMinTeams(side) > 4;
        });
    }
    return formats;
}

template<typename Test>
bool IsAny(std::initializer_list<int64_t> formatIds, Test test)
{
    // An id without a format counts as false, and so does an empty list.
    return std::ranges::any_of(formatIds, [&](int64_t id) {
        auto const* const format = Get(id);
        return format && test(*format);
    });
}

// Without a side format that counts, the primary format decides alone.
int Combine(Container const& primary, Container const* side, int Container::* limit,
    int const& (*choose)(int const&, int const&))
{
    // The pointer to a member lets one rule serve all four limits, and the type of choose picks
    // the two-argument overload of std::max or std::min.
    return side && !side->IgnoreTeams ? choose(primary.*limit, side->*limit) : primary.*limit;
}

}

std::span<Container const> All()
{
    // Built at the first call and const from then on, so spans and pointers into it stay valid
    // until static objects are destroyed.
    static std::vector<Container> const formats = MakeFormats();
    return formats;
}

int Container::GetMinTeams(Container const* side) const { return Combine(*this, side, &Container::MinTeams, std::max); }

// The larger maximum counts, as with the minimum. Formats for single players say 1 only because
// their group shares a team, so format 2 with side 4 allows max(1, 2) = 2 teams.
int Container::GetMaxTeams(Container const* side) const { return Combine(*this, side, &Container::MaxTeams, std::max); }

int Container::GetMinTeamSize(Container const* side) const
{
    return Combine(*this, side, &Container::MinPlayersInTeam, std::max);
}

int Container::GetMaxTeamSize(Container const* side) const
{
    // Here the smaller maximum counts, since no team may be too big for either format: format 2
    // with side 4 gives min(5, 2) = 2.
    return Combine(*this, side, &Container::MaxPlayersInTeam, std::min);
}

Container const* Get(int64_t formatId)
{
    auto const formats = All();
    // The range is checked before the cast to size_t, so 0 and negative ids give null instead of a
    // huge index.
    return formatId >= 1 && formatId <= int64_t(formats.size()) ? &formats[size_t(formatId - 1)] : nullptr;
}

std::string GetName(int64_t formatId)
{
    auto const* const format = Get(formatId);
    return format ? std::string(format->Name) : std::string();
}

bool IsTeamGame(std::initializer_list<int64_t> formatIds)
{
    return IsAny(formatIds, [](Container const& format) { return format.TeamGame; });
}

// Goes by team size and not by TeamGame, so format 23, whose team is a match of two players, is a
// pair format as well.
bool IsPairFormat(std::initializer_list<int64_t> formatIds)
{
    return IsAny(formatIds, [](Container const& format) { return format.MaxPlayersInTeam == 2; });
}

bool IsMatchPlayFormat(std::initializer_list<int64_t> formatIds)
{
    return IsAny(formatIds, [](Container const& format) { return format.MatchPlayFormat; });
}

PlayersMode GetPlayersMode(int64_t formatId)
{
    // Pairs are tested first because a format such as 4 is both a pair format and a team game. An
    // unknown id ends up as Individual.
    if (IsPairFormat({formatId}))
        return PlayersMode::Pair;
    return IsTeamGame({formatId}) ? PlayersMode::Team : PlayersMode::Individual;
}

PlayersMode GetSupersedingPlayersMode(int64_t formatId1, int64_t formatId2)
{
    auto const mode1 = GetPlayersMode(formatId1);
    auto const mode2 = GetPlayersMode(formatId2);
    // Pair wins over Team although its value is lower; std::max then only has to choose between
    // Individual and Team.
    if (mode1 == PlayersMode::Pair || mode2 == PlayersMode::Pair)
        return PlayersMode::Pair;
    return std::max(mode1, mode2);
}

GameFormatConfig GetDefaultConfig(int64_t formatId)
{
    auto const* const format = Get(formatId);
    // An unknown id gets the plain defaults, and the result still carries that id.
    auto const defaults = format ? format->DefaultConfig : GameFormatDefaults();
    GameFormatConfig config;
    config.Id = formatId;
    config.UseHandicaps = defaults.UseHandicaps;
    config.UsePlayingHandicaps = defaults.UsePlayingHandicaps;
    config.HandicapPercentage = defaults.HandicapPercentage;
    if (defaults.TieBreakRule != TieBreakRule::None)
        config.TieBreakRule = ConvertTieBreakToString(defaults.TieBreakRule);
    // The test matters: the conversion returns "regular" for None too, which would give stroke
    // play a Stableford type.
    if (defaults.StablefordFormatType != StablefordFormatType::None)
        config.StablefordType = ConvertStablefordTypeToString(defaults.StablefordFormatType);
    config.RudevLivesFor9 = defaults.RudevLivesFor9;
    config.RudevLivesFor18 = defaults.RudevLivesFor18;
    config.SkinsWagerValue = defaults.SkinsValue;
    config.SkinsUseCarryOver = defaults.UseSkinsCarryover;
    config.NumOfResultsToSelect = defaults.NumberOfResultsToSelect;
    config.UseMatchplayHandicaps = defaults.UseMatchPlayHandicaps;
    return config;
}

std::string ConvertTieBreakToString(TieBreakRule rule)
{
    switch (rule) {
    case TieBreakRule::Handicap:
        return "handicap";
    case TieBreakRule::PlayingHandicap:
        return "playingHandicap";
    case TieBreakRule::Countback:
        return "countback";
    default:
        return {};
    }
}

std::string ConvertStablefordTypeToString(StablefordFormatType type)
{
    switch (type) {
    case StablefordFormatType::Modifed:
        return "modified";
    case StablefordFormatType::Modified2:
        return "modified_2";
    case StablefordFormatType::Modified3:
        return "modified_3";
    default:
        return "regular";
    }
}

}
