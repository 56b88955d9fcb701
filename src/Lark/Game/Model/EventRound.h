#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Game/Model/Contest.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/HolesType.h"
#include "Lark/Game/Model/NotifiedObject.h"

namespace Lark::Game {

// A round's settings other than its formats.
struct GenericRoundConfig {
    bool IsScoringDisabled = false;
    int HideFinalHoles = 0; // On leaderboards, seen from each group's last hole.
    bool IsSimulator = false;
    int GroupSize = 4;
    int DefaultStartHole = 1; // Of new groups.
    std::string HolesToPlay = "18"; // "f9" and "b9" for one half.
    bool DisableGPS = false;
    bool DisableAds = false;
    bool ShowFlags = false;
    bool UseStartTimes = false;
    int StartTimeInterval = 0; // Seconds from group to group. Below 1: ten minutes.

    Game::HolesType HolesType() const;
    void SetHolesType(Game::HolesType holesType);

    static MemberTable const& Members();
};

// The states of a round of a Red-vs-Blue event.
namespace RvBRoundState {

inline constexpr std::string_view CreateGroupings = "create_groupings";
inline constexpr std::string_view Open = "open";
inline constexpr std::string_view Scoring = "scoring";
inline constexpr std::string_view Finished = "finished";

}

// One round of a game. It is scored by a primary format and by a side format, which may be "no side game".
class EventRound : public NotifiedObject {
public:
    GameFormatConfig PrimaryConfig;
    GameFormatConfig SecondaryConfig;
    GenericRoundConfig GenericConfig;
    ContestConfig Contests; // Also on holes that aren't played at the moment.
    int Order = -1; // In its tournament; below 0 for none.
    std::string State; // RvBRoundState, or empty.
    bool IsConfigured = false;
    std::optional<bool> IsCompleted;
    DateTime OpenUntil; // By the server: then it has been left open for too long. Default: not known.

    int64_t Id() const { return _id; }
    void SetId(int64_t id) { Change(_id, id); }
    int64_t CourseId() const { return _courseId; }
    void SetCourseId(int64_t courseId) { _courseId = courseId; }
    int64_t CourseVersion() const { return _courseVersion; } // -1: not known.
    DateTime StartTime() const { return _startTime; } // UTC without seconds. Default: none.
    void SetStartTime(DateTime startTime);
    Courses::GenderTeebox DefaultTeeboxId() const { return _defaultTeeboxId; }
    void SetDefaultTeeboxId(Courses::GenderTeebox defaultTeeboxId);
    bool IsDeleted() const { return _isDeleted; }
    void SetIsDeleted(bool isDeleted) { Change(_isDeleted, isDeleted); }

    Game::HolesType HolesType() const { return GenericConfig.HolesType(); }
    void SetHolesType(Game::HolesType holesType);
    ContestConfig PlayedContests() const; // Those on its holes.
    int StartHole() const { return GenericConfig.DefaultStartHole; }
    void SetStartHole(int startHole) { Change(GenericConfig.DefaultStartHole, startHole); }
    bool IsSimulator() const { return GenericConfig.IsSimulator; }
    void SetIsSimulator(bool isSimulator) { Change(GenericConfig.IsSimulator, isSimulator); }
    int GroupSize() const { return GenericConfig.GroupSize; }
    void SetGroupSize(int groupSize) { Change(GenericConfig.GroupSize, groupSize); }

    int64_t PrimaryGame() const { return PrimaryConfig.Id; } // Ids of formats; 0 until they are set.
    int64_t SecondaryGame() const { return SecondaryConfig.Id; }
    GameFormatSettings::Container const* GetGameFormat(bool primary) const;
    // The format becomes a copy of the configuration.
    void SetGameFormatConfig(GameFormatConfig::Type configType, GameFormatConfig config, bool ignoreEvent);

    void SetCourse(Courses::Course const& course);

    // What both formats together allow in a group.
    int MinTeams() const;
    int MaxTeams() const;
    int MinPlayersInTeam() const;
    int MaxPlayersInTeam() const;
    int MaxPlayersInMultiroundTeam() const;
    int MaxPlayersInGroup() const;

    static MemberTable const& Members();

private:
    int64_t _id = 0;
    int64_t _courseId = 0;
    int64_t _courseVersion = -1;
    DateTime _startTime;
    Courses::GenderTeebox _defaultTeeboxId;
    bool _isDeleted = false;
};

using EventRoundPtr = std::shared_ptr<EventRound>;

// What a user's tournament copies into each new round.
class RoundTemplate : public EventRound {
public:
    int Version = 0; // Incremented with every change.

    static MemberTable const& Members();
};

// By start time, rounds without one last. For equal times, rounds that the server has stored come first, then local
// ones in the order of their creation.
struct EventRoundOrderComparer {
    bool operator()(EventRoundPtr const& x, EventRoundPtr const& y) const;
};

namespace RoundUtils {

PlayersMode GetPlayersMode(int64_t primary, int64_t side);

// Whether the group size no longer suits when one of the round's formats is replaced.
bool ShouldResetGroupSize(EventRound const& round, bool isPrimary, int64_t formatId);

// "Round 2", with the word for "Round" as the caller's language has it. Empty for a round without an order.
std::string GetOrderText(EventRound const& round, std::string_view localizedRound);

}

}
