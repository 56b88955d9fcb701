/*
 * Loads the list of game formats from a JSON resource on first use, works out which formats can be
 * played beside which, and answers questions about them by id. Nearly all queries go through Get,
 * which searches the list that All holds, so an unknown id leads to a null pointer, an empty
 * result or a default. The rest combines the limits of a primary and a side format, builds the
 * lists offered to the user and turns a format's defaults into a GameFormatConfig.
 */
#include "Lark/Game/Model/Formats/GameFormatSettings.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Stage/Resources.h"

namespace Lark::Game {

// The unnamed argument only picks the overload by its type; its value isn't used. The same goes
// for the other NamesOf functions.
EnumNames const& NamesOf(TieBreakRule)
{
    static EnumNames const names{
        {"None", TieBreakRule::None},
        {"Handicap", TieBreakRule::Handicap},
        {"PlayingHandicap", TieBreakRule::PlayingHandicap},
        {"Countback", TieBreakRule::Countback},
    };
    return names;
}

EnumNames const& NamesOf(StablefordFormatType)
{
    static EnumNames const names{
        {"None", StablefordFormatType::None},
        {"Modifed", StablefordFormatType::Modifed},
        {"Regular", StablefordFormatType::Regular},
        {"Modified2", StablefordFormatType::Modified2},
        {"Modified3", StablefordFormatType::Modified3},
    };
    return names;
}

EnumNames const& NamesOf(FormatKind)
{
    static EnumNames const names{
        {"None", FormatKind::None},
        {"Individual", FormatKind::Individual},
        {"Singles", FormatKind::Singles},
        {"Pairs", FormatKind::Pairs},
        {"Teams", FormatKind::Teams},
        {"LargeTeams", FormatKind::LargeTeams},
        {"Scramble", FormatKind::Scramble},
        {"PairScramble", FormatKind::PairScramble},
        {"Greensome", FormatKind::Greensome},
        {"Foursome", FormatKind::Foursome},
    };
    return names;
}

EnumNames const& NamesOf(HandicapRounds)
{
    static EnumNames const names{
        {"No", HandicapRounds::No},
        {"Beside", HandicapRounds::Beside},
        {"Primary", HandicapRounds::Primary},
        {"Either", HandicapRounds::Either},
    };
    return names;
}

MemberTable const& GameFormatDefaults::Members()
{
    static auto const table = MemberTable::Of<GameFormatDefaults>({
        Field<&GameFormatDefaults::UseHandicaps>(),
        Field<&GameFormatDefaults::UsePlayingHandicaps>(),
        Field<&GameFormatDefaults::HandicapPercentage>(),
        Field<&GameFormatDefaults::TieBreakRule>(),
        Field<&GameFormatDefaults::UseMatchPlayHandicaps>(),
        Field<&GameFormatDefaults::NumberOfResultsToSelect>(),
        Field<&GameFormatDefaults::RudevLivesFor9>(),
        Field<&GameFormatDefaults::RudevLivesFor18>(),
        Field<&GameFormatDefaults::UseSkinsCarryover>(),
        Field<&GameFormatDefaults::SkinsValue>(),
        Field<&GameFormatDefaults::StablefordFormatType>(),
    });
    return table;
}

namespace GameFormatSettings {

// SideGamesEnabled is left out of the table because FindSideGames computes it after loading.
MemberTable const& Container::Members()
{
    static auto const table = MemberTable::Of<Container>({
        Field<&Container::Id>(),
        Field<&Container::Name>(),
        Field<&Container::Kind>(),
        Field<&Container::HandicapRounds>(),
        Field<&Container::Icon>(),
        Field<&Container::SortingWeight>(),
        Field<&Container::MinTeams>(),
        Field<&Container::MaxTeams>(),
        Field<&Container::MinPlayersInTeam>(),
        Field<&Container::MaxPlayersInTeam>(),
        Field<&Container::TeamGame>(),
        Field<&Container::MatchPlayFormat>(),
        Field<&Container::UnavailableInMobileClient>(),
        Field<&Container::ShowIndividualHandicaps>(),
        Field<&Container::SingularFormat>(),
        Field<&Container::OnlyPrimary>(),
        Field<&Container::IgnoreTeams>(),
        Field<&Container::IgnoreStats>(),
        Field<&Container::ShowSubtitleInGameSetup>(),
        Field<&Container::DefaultConfig>(),
    });
    return table;
}

namespace {

// A side format takes the groups, teams and balls of the primary one.
bool CanBeBeside(FormatKind primary, FormatKind side)
{
    // The rule isn't symmetric: Teams may stand beside LargeTeams, but LargeTeams not beside
    // Teams.
    switch (primary) {
    case FormatKind::Individual:
        // The range relies on the order of the enumerators. A new kind placed between these two
        // would be accepted as well.
        return side >= FormatKind::Individual && side <= FormatKind::LargeTeams;
    case FormatKind::Singles:
    case FormatKind::Pairs:
    case FormatKind::Teams:
        // Pairs takes Individual or Pairs, and Teams takes Individual or Teams, while Singles
        // takes Individual alone.
        return side == FormatKind::Individual || (side == primary && side != FormatKind::Singles);
    case FormatKind::LargeTeams:
        return side == FormatKind::Individual || side == FormatKind::Teams || side == FormatKind::LargeTeams;
    default:
        // The kinds with one ball go only with their own kind, such as Greensome with Greensome.
        // None takes no side format at all.
        return side == primary && side != FormatKind::None;
    }
}

// Relies on the order of the enumerators too: kinds from Scramble onwards count as having one ball
// for the team.
bool HasOneBall(Container const& format) { return format.Kind >= FormatKind::Scramble; }

// Tests each format against the whole list, itself included, and stores the ids in the order of
// the list. It appends without clearing, so it must run just once on a freshly loaded list.
void FindSideGames(std::vector<Container>& formats)
{
    for (Container& primary : formats) {
        for (Container const& side : formats) {
            // SingularFormat only stops a format from being its own side game; others of its kind
            // may still stand beside it.
            if (CanBeBeside(primary.Kind, side.Kind) && !side.OnlyPrimary
                && !(side.SingularFormat && side.Id == primary.Id))
                primary.SideGamesEnabled.push_back(side.Id);
        }
    }
}

template<typename Test>
bool IsAny(std::initializer_list<int64_t> formatIds, Test test)
{
    // Ids that aren't in the list are skipped, and an empty list of ids gives false.
    return std::ranges::any_of(formatIds, [&](int64_t id) {
        auto const* const format = Get(id);
        return format && test(*format);
    });
}

// Without a side format that counts, the primary format decides alone.
int Combine(Container const& primary, Container const* side, int Container::* limit,
    int const& (*choose)(int const&, int const&))
{
    // With std::max, limits of 1 and 2 give 2; if the side format has IgnoreTeams set, the result
    // stays 1.
    return side && !side->IgnoreTeams ? choose(primary.*limit, side->*limit) : primary.*limit;
}

}

std::span<Container const> All()
{
    static std::vector<Container> formats;
    // After a failed load the list is still empty, so the next call tries again. Once filled it is
    // never changed, which keeps the spans and the pointers from Get valid.
    if (formats.empty()) {
        auto loaded =
            Json::Read<std::vector<Container>>(Stage::Resources::Read(Stage::Resources::Find("GameFormats.json")));
        if (loaded.HasError())
            Log::Error("GameFormats.json: " + loaded.Error()->Message);
        else
            FindSideGames(formats = std::move(loaded).Value());
    }
    return formats;
}

int Container::GetMinTeams(Container const* side) const { return Combine(*this, side, &Container::MinTeams, std::max); }

int Container::GetMaxTeams(Container const* side) const { return Combine(*this, side, &Container::MaxTeams, std::max); }

int Container::GetMinTeamSize(Container const* side) const
{
    // The larger minimum meets both formats: 1 and 2 give 2.
    return Combine(*this, side, &Container::MinPlayersInTeam, std::max);
}

int Container::GetMaxTeamSize(Container const* side) const
{
    // The smaller maximum, so that a team breaks neither limit: 4 and 2 give 2.
    return Combine(*this, side, &Container::MaxPlayersInTeam, std::min);
}

Container const* Get(int64_t formatId)
{
    // A linear search on each call. The result points into the shared list, so callers must not
    // delete it.
    auto const formats = All();
    auto const found = std::ranges::find(formats, formatId, &Container::Id);
    return found == formats.end() ? nullptr : &*found;
}

std::string GetName(int64_t formatId)
{
    auto const* const format = Get(formatId);
    return format ? format->Name : std::string();
}

std::string GetIcon(int64_t formatId)
{
    auto const* const format = Get(formatId);
    return format ? format->Icon : std::string();
}

int64_t GetCardId(Container const* container) { return container ? container->Id : 0; }

// Looks at the number alone: an id that the list doesn't contain still counts as set.
bool IsSet(int64_t formatId) { return formatId != GameFormat::Undefined && formatId != GameFormat::NoSide; }

bool IsTeamGame(std::initializer_list<int64_t> formatIds)
{
    return IsAny(formatIds, [](Container const& format) { return format.TeamGame; });
}

bool IsPairFormat(std::initializer_list<int64_t> formatIds)
{
    // Goes by the team size and not by the kind, so a scramble for at most two players is a pair
    // format as well.
    return IsAny(formatIds, [](Container const& format) { return format.MaxPlayersInTeam == 2; });
}

bool IsMatchPlayFormat(std::initializer_list<int64_t> formatIds)
{
    return IsAny(formatIds, [](Container const& format) { return format.MatchPlayFormat; });
}

bool IsCombinedTeamGame(std::initializer_list<int64_t> formatIds) { return IsAny(formatIds, HasOneBall); }

bool IsHcpLegal(bool primary, std::initializer_list<int64_t> formatIds)
{
    // The two comparisons need the enumerators in rising order: No, Beside, Primary, Either. A
    // format marked Primary passes as the primary one but not as a side format, which takes
    // Either.
    auto const least = primary ? HandicapRounds::Primary : HandicapRounds::Either;
    return IsAny(formatIds, [least](Container const& format) { return format.HandicapRounds >= least; });
}

bool IsHcpCompatible(std::initializer_list<int64_t> formatIds)
{
    // The weakest test of the three: only No fails it.
    return IsAny(formatIds, [](Container const& format) { return format.HandicapRounds >= HandicapRounds::Beside; });
}

bool IsCombined(int64_t formatId) { return IsCombinedTeamGame({formatId}); }

bool ShowIndividualHandicaps(int64_t formatId)
{
    auto const* const format = Get(formatId);
    // True also for unknown ids and for formats that aren't team games; the flag only matters for
    // team games.
    return !format || !format->TeamGame || format->ShowIndividualHandicaps;
}

PlayersMode GetPlayersMode(int64_t formatId)
{
    // Pairs are tested first, as a format for two can be a team game too and would otherwise be
    // reported as Team.
    if (IsPairFormat({formatId}))
        return PlayersMode::Pair;
    return IsTeamGame({formatId}) ? PlayersMode::Team : PlayersMode::Individual;
}

PlayersMode GetSupersedingPlayersMode(int64_t formatId1, int64_t formatId2)
{
    auto const mode1 = GetPlayersMode(formatId1);
    auto const mode2 = GetPlayersMode(formatId2);
    // Pair wins over Team whatever the enumerators' order, so it can't be left to the maximum
    // below.
    if (mode1 == PlayersMode::Pair || mode2 == PlayersMode::Pair)
        return PlayersMode::Pair;
    // Only Team and Individual are left here, and Team has to be the greater one for a single team
    // format to decide.
    return std::max(mode1, mode2);
}

std::vector<int64_t> GetAvailableSideGameFormats(int64_t formatId)
{
    auto const* const format = Get(formatId);
    return format ? format->SideGamesEnabled : std::vector<int64_t>();
}

std::vector<Container const*> GetAllSorted(bool isPrimary, EventType filter)
{
    std::vector<Container const*> offered;
    for (Container const& format : All()) {
        int64_t const id = GetCardId(&format);
        // A Red-vs-Blue event takes match play formats only. A multiround event takes neither
        // these nor skins, and other events take all.
        bool const isWanted = filter == EventType::RvB ? format.MatchPlayFormat
            : filter == EventType::Multiround          ? !format.MatchPlayFormat && id != GameFormat::StrokePlaySkins
                                                       : true;
        // NoSide is dropped from the primary list only, since a round needs a real primary format.
        if (isWanted && !format.UnavailableInMobileClient && !(isPrimary && id == GameFormat::NoSide))
            offered.push_back(&format);
    }
    // The sort is stable, so formats of equal weight keep their order from the resource.
    std::ranges::stable_sort(offered, {}, &Container::SortingWeight);
    return offered;
}

std::vector<Container const*> GetSideGamesForFormat(int64_t formatId, EventType filter)
{
    std::vector<Container const*> offered;
    // Ids without an entry are passed over, so the result holds no null pointers.
    auto const add = [&](int64_t id) {
        if (auto const* const side = Get(id))
            offered.push_back(side);
    };
    // Comes first and before the filter, so that having no side game can be chosen in all types of
    // events.
    add(GameFormat::NoSide);
    for (int64_t const id : GetAvailableSideGameFormats(formatId)) {
        // Leaves out the same formats as GetAllSorted does for a multiround event. The order is
        // that of the loaded list, not that of SortingWeight.
        if (filter != EventType::Multiround || (id != GameFormat::StrokePlaySkins && !IsMatchPlayFormat({id})))
            add(id);
    }
    return offered;
}

GameFormatDefaults GetDefaultSettings(int64_t formatId)
{
    auto const* const format = Get(formatId);
    // A copy, so callers can change it without touching the shared list.
    return format ? format->DefaultConfig : GameFormatDefaults();
}

GameFormatConfig GetDefaultConfig(int64_t formatId)
{
    auto const defaults = GetDefaultSettings(formatId);
    GameFormatConfig config;
    // Kept even when the format is unknown; the other values are then those of an empty
    // GameFormatDefaults.
    config.Id = formatId;
    config.UseHandicaps = defaults.UseHandicaps;
    config.UsePlayingHandicaps = defaults.UsePlayingHandicaps;
    config.HandicapPercentage = defaults.HandicapPercentage;
    // Without this test, None would be stored as an empty text, and the optional would count as
    // set.
    if (defaults.TieBreakRule != TieBreakRule::None)
        config.TieBreakRule = ConvertTieBreakToString(defaults.TieBreakRule);
    // None would otherwise become "regular". The type has to stay absent, because
    // GameFormatConfig::Equals tells the two apart.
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
        // None has no text of its own; GetDefaultConfig therefore doesn't call this for it.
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
    // Covers Regular and None alike, so a caller that needs to keep them apart must test for None
    // first.
    default:
        return "regular";
    }
}

}

}
