/*
 * Holds the settings of one round and derives from them which contests are played, how many teams
 * and players fit, and how rounds are sorted. Derived values are worked out on each call, so they
 * follow the formats, the group size and the holes without being updated. The size limits come
 * from the primary format, which takes the side format into account. SetCourse also replaces the
 * default teebox, so a teebox of one's own choice has to be set after the course.
 */
#include "Lark/Game/Model/EventRound.h"

#include <algorithm>

#include "Core/DateTimeExtensions.h"
#include "Core/EnumNames.h"
#include "Core/MemberTable.h"

namespace Lark::Game {

using GameFormatSettings::Container;

// Any text other than "f9" and "b9", also an empty one, means the full 18 holes.
Game::HolesType GenericRoundConfig::HolesType() const
{
    if (HolesToPlay == "f9")
        return Game::HolesType::Front9;
    return HolesToPlay == "b9" ? Game::HolesType::Back9 : Game::HolesType::Full18;
}

void GenericRoundConfig::SetHolesType(Game::HolesType holesType) { HolesToPlay = EnumText(holesType); }

void EventRound::SetStartTime(DateTime startTime)
{
    Change(_startTime, DateTimeExtensions::NormalizeForBackend(startTime));
}

// Notifies even if the teebox stays the same, since nothing is compared.
void EventRound::SetDefaultTeeboxId(Courses::GenderTeebox defaultTeeboxId)
{
    _defaultTeeboxId = defaultTeeboxId;
    OnPropertyChanged();
}

void EventRound::SetHolesType(Game::HolesType holesType)
{
    GenericConfig.SetHolesType(holesType);
    OnPropertyChanged();
}

// Filters a copy, so Contests keeps the holes that aren't played now. With longest drives on holes
// 4 and 14, a round over the front nine returns only 4, and both are back once the round has 18
// holes again.
ContestConfig EventRound::PlayedContests() const
{
    auto contests = Contests;
    for (auto* const holes : {&contests.ClosestToPin, &contests.LongestDrive, &contests.StraightestDrive})
        std::erase_if(*holes, [this](int hole) { return !HolesTypeExtensions::Includes(HolesType(), hole); });
    return contests;
}

Container const* EventRound::GetGameFormat(bool primary) const
{
    return GameFormatSettings::Get(primary ? PrimaryGame() : SecondaryGame());
}

// With ignoreEvent the listeners learn nothing of the change, so the caller has to see to a
// notification if one is needed.
void EventRound::SetGameFormatConfig(GameFormatConfig::Type configType, GameFormatConfig config, bool ignoreEvent)
{
    // Half of this format's result is a net score.
    if (config.Id == GameFormat::StrokePlayLowScratchNet)
        config.UseHandicaps = true;
    bool const isPrimary = configType == GameFormatConfig::Type::PrimaryGame;
    (isPrimary ? PrimaryConfig : SecondaryConfig) = std::move(config);
    if (!ignoreEvent)
        OnPropertyChanged();
}

// The version and teebox of the previous course don't carry over. A course without a scorecard
// leaves the default teebox unset.
void EventRound::SetCourse(Courses::Course const& course)
{
    _courseId = course.CourseId;
    _courseVersion = -1;
    _defaultTeeboxId = course.Scorecard ? course.Scorecard->DefaultTeeboxId : Courses::GenderTeebox();
    OnPropertyChanged();
}

// Asks the primary format for one of its limits and hands it the side format, which may be null.
// Without a primary format each limit is 1.
static int GetLimit(EventRound const& round, int (Container::*limit)(Container const*) const)
{
    auto const* const primary = round.GetGameFormat(/*primary=*/true);
    return primary ? (primary->*limit)(round.GetGameFormat(/*primary=*/false)) : 1;
}

int EventRound::MinTeams() const { return GetLimit(*this, &Container::GetMinTeams); }
int EventRound::MaxTeams() const { return GetLimit(*this, &Container::GetMaxTeams); }
int EventRound::MinPlayersInTeam() const { return GetLimit(*this, &Container::GetMinTeamSize); }
int EventRound::MaxPlayersInTeam() const { return GetLimit(*this, &Container::GetMaxTeamSize); }
int EventRound::MaxPlayersInMultiroundTeam() const { return std::min(MaxPlayersInTeam(), 4); }

// Only whole teams count. With groups of 5 and teams of 2, two teams fit, which makes 4 players,
// provided that MaxTeams allows two. With groups of 4, teams of 1 and at most 2 teams, the result
// is 2.
int EventRound::MaxPlayersInGroup() const
{
    int const groupSize = GroupSize();
    int const teamSize = MaxPlayersInTeam();
    // The division below would give no team at all here, although part of a team can fill the
    // group: groups of 4 with teams of 5 allow 4 players.
    if (groupSize < teamSize)
        return groupSize;
    int const teams = teamSize > 0 ? std::min(groupSize / teamSize, MaxTeams()) : 0;
    return std::min(groupSize, teams * teamSize);
}

// Sorts by start time, then by id. Rounds without a start time follow those that have one, and
// null pointers come last. Two nulls are equal, as sorting requires.
bool EventRoundOrderComparer::operator()(EventRoundPtr const& x, EventRoundPtr const& y) const
{
    if (!x || !y)
        return x && !y;
    if (x->StartTime() != y->StartTime()) {
        // The times differ, so at most one of them is unset. If it is y's, x comes first.
        if (x->StartTime().IsDefault() || y->StartTime().IsDefault())
            return y->StartTime().IsDefault();
        return x->StartTime() < y->StartTime();
    }
    bool const isLocalX = x->Id() < 0;
    bool const isLocalY = y->Id() < 0;
    if (isLocalX != isLocalY)
        return isLocalY;
    // Local ids are negative and sorted downwards, so -1 comes before -2, while ids from the
    // server go upwards. Rounds with local ids follow the others.
    return isLocalX ? x->Id() > y->Id() : x->Id() < y->Id();
}

namespace RoundUtils {

PlayersMode GetPlayersMode(int64_t primary, int64_t side)
{
    return GameFormatSettings::GetSupersedingPlayersMode(primary, side);
}

// To be asked before the new format is set, because the current mode is read from the round. The
// new format is combined with the one that stays in the other place. The group size is reset if
// this changes the players mode, or if the group is smaller than one team of the new format. An
// unknown format needs just one player.
bool ShouldResetGroupSize(EventRound const& round, bool isPrimary, int64_t formatId)
{
    auto const currentMode = GetPlayersMode(round.PrimaryGame(), round.SecondaryGame());
    if (GetPlayersMode(formatId, isPrimary ? round.SecondaryGame() : round.PrimaryGame()) != currentMode)
        return true;
    auto const* const format = GameFormatSettings::Get(formatId);
    return round.GroupSize() < (format ? format->MinPlayersInTeam : 1);
}

// With order 2 and the word "Round" this gives "Round 2". A negative order gives an empty text,
// while 0 is written like other numbers.
std::string GetOrderText(EventRound const& round, std::string_view localizedRound)
{
    return round.Order < 0 ? std::string() : std::string(localizedRound) + " " + std::to_string(round.Order);
}

}

MemberTable const& GenericRoundConfig::Members()
{
    static auto const table = MemberTable::Of<GenericRoundConfig>({
        Field<&GenericRoundConfig::IsScoringDisabled>(),
        Field<&GenericRoundConfig::HideFinalHoles>(),
        Field<&GenericRoundConfig::IsSimulator>(),
        Field<&GenericRoundConfig::GroupSize>(),
        Field<&GenericRoundConfig::DefaultStartHole>(),
        Field<&GenericRoundConfig::HolesToPlay>(),
        Field<&GenericRoundConfig::DisableGPS>(),
        Field<&GenericRoundConfig::DisableAds>(),
        Field<&GenericRoundConfig::ShowFlags>(),
        Field<&GenericRoundConfig::UseStartTimes>(),
        Field<&GenericRoundConfig::StartTimeInterval>(),
    });
    return table;
}

// CourseVersion, PrimaryGame and SecondaryGame are listed without a setter.
MemberTable const& EventRound::Members()
{
    static auto const table = MemberTable::Of<EventRound>({
        Property<&EventRound::Id, &EventRound::SetId>(),
        Property<&EventRound::CourseId, &EventRound::SetCourseId>(),
        Property<&EventRound::CourseVersion>(),
        Property<&EventRound::StartTime, &EventRound::SetStartTime>(),
        Property<&EventRound::DefaultTeeboxId, &EventRound::SetDefaultTeeboxId>(),
        Property<&EventRound::IsDeleted, &EventRound::SetIsDeleted>(),
        Property<&EventRound::PrimaryGame>(),
        Property<&EventRound::SecondaryGame>(),
        Field<&EventRound::PrimaryConfig>(),
        Field<&EventRound::SecondaryConfig>(),
        Field<&EventRound::GenericConfig>(),
        Field<&EventRound::Contests>(),
        Field<&EventRound::Order>().LocalOnly(),
        Field<&EventRound::State>(),
        Field<&EventRound::IsConfigured>(),
        Field<&EventRound::IsCompleted>(),
        Field<&EventRound::OpenUntil>().LocalOnly(),
    });
    return table;
}

MemberTable const& RoundTemplate::Members()
{
    static auto const table = MemberTable::Of<RoundTemplate, EventRound>({Field<&RoundTemplate::Version>()});
    return table;
}

}
