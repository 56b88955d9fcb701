#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Error.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Game/Model/EventBase.h"
#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/HoleScore.h"
#include "Lark/Game/Model/RoundGroup.h"
#include "Lark/Game/Model/Team.h"
#include "Lark/Setup/Model/CompetitionConfig.h"

namespace Lark::Game {

// Everything about a game: its rounds, the groups of each round, teams, players and every score.
//
// The game owns its lists and what is in them; children name each other by id. What was made here and the server doesn't
// know has a negative id, and leaves its list when it is deleted. Everything else stays there, marked as deleted, until
// the server knows. Lookups skip what is deleted unless they are asked for it; those that find nothing give an empty
// pointer, and edits do nothing with one. In a debug build each edit checks that the lists still agree
// (GameInvariants.h).
//
// An edit tells of itself under the name of the list that has changed, unless `ignoreEvent` is set. "PlayedHoles" and
// "ContestResults" are told apart by those who send changes to the server.
class GameEvent : public EventBase {
public:
    Setup::CompetitionConfig Competition;
    std::shared_ptr<Game::RoundTemplate> RoundTemplate; // Of a user's tournament.
    bool IsReadOnly = false; // From here to PlayerRoundResults the server tells, and is never told, but for the lists.
    bool IsViewOnly = false; // Opened with the view code.
    bool IsCompleted = false;
    Game::Links Links;
    RelatedGame Parent;
    std::vector<Courses::GameCoursePtr> Courses; // Those of the rounds.
    std::vector<EventRoundPtr> Rounds;
    std::vector<RoundGroupPtr> Groups;
    std::vector<TeamPtr> Teams;
    HoleScores PlayedHoles;
    std::vector<Setup::ContestResult> ContestResults;
    std::vector<PlayerRoundResult> PlayerRoundResults;

    GameEvent() = default;
    GameEvent(int64_t id, std::string name, int64_t creatorId, std::string slopeRule, DateTime startTime);

    GameEventType GetGameEventType() const override;
    bool IsCreator(int64_t userId) const override { return !IsReadOnly && userId == CreatorId; }

    // Whether something in the game is still unknown to the server.
    bool HasNegativeIds() const;
    // Listens to everything in the lists, for after they were filled from outside. Can be called again at any time.
    void EnsureEvents();

    // ---- Players ----
    bool HasPlayers() const;
    bool HasPlayers(int64_t roundId) const;
    // Those who have or had a place in a group of the round; of any round for 0.
    std::vector<PlayerPtr> GetPlayersByRoundId(int64_t roundId, bool includeDeleted) const;
    bool HasPlayerInRound(int64_t userId, int64_t roundId, bool includeDeleted) const;
    std::vector<PlayerPtr> GetUnassignedPlayersByRoundId(int64_t roundId, bool includeDeleted) const;
    std::vector<PlayerPtr> GetPlayersByGroupId(int64_t groupId, bool includeDeleted) const;
    std::vector<PlayerPtr> GetPlayersByTeamId(int64_t teamId, bool includeDeleted) const;
    std::vector<PlayerPtr> GetPlayersWithoutTeam(bool includeDeleted) const;

    // Gives the player a place in the group and in a team, `team` if it has room; earlier places in this round are left.
    // False, and nothing has changed, when the format has no place there. Order 0 takes the first free one.
    bool AddPlayer(EventRoundPtr const& round, PlayerPtr const& player, RoundGroupPtr const& group,
        std::optional<double> hcp, TeamPtr const& team, int order, bool addToNewTeam,
        Handicaps::WHSRoundStatus hcpStatus, int64_t teeboxId);
    bool AddPlayer(EventRoundPtr const& round, int64_t userId, RoundGroupPtr const& group, std::optional<double> hcp,
        TeamPtr const& team, int order, int64_t teeboxId);
    // Without a place in any group.
    void AddPlayerToPool(PlayerPtr const& player, bool ignoreEvent);
    void DeletePlayer(int64_t userId); // Out of all groups and teams too.
    void UpdateInternalPlayer(PlayerPtr const& player, int64_t groupId, std::optional<double> hcp);
    void UpdateGroupPlayer(PlayerPtr const& player, int64_t groupId, std::optional<double> hcp,
        Handicaps::WHSRoundStatus hcpStatus, int64_t teeboxId);
    // False when somebody has kept the old tee: a handicap round that has begun takes only tees that are valid for it.
    bool TryChangeAllPlayerTeeboxes(Api::Gender gender, int64_t roundId, int64_t teeboxId, bool isValidForHCPRound);
    // Each takes the other's group and order, and the team unless they keep theirs. Handicaps and tees go along.
    void SwapPlayers(
        EventRoundPtr const& round, PlayerPtr const& playerData, PlayerPtr const& player2Data, bool keepTeams);
    // Numbers a group team by team when two of its players have the same order.
    void ReorderPlayers(EventRoundPtr const& round, RoundGroupPtr const& group);

    // ---- Groups ----
    std::vector<RoundGroupPtr> GetGroups(int64_t roundId, bool includeDeleted) const; // Of all rounds for 0.
    std::vector<RoundGroupPtr> GetGroups(bool includeDeleted) const { return GetGroups(0, includeDeleted); }
    RoundGroupPtr GetGroupById(int64_t groupId) const; // Deleted or not.
    RoundGroupPtr GetGroupByUserId(int64_t roundId, int64_t userId, bool includeDeleted) const; // Or by a team's id.

    RoundGroupPtr AddGroup(RoundGroupPtr const& group, bool ignoreEvent); // The one that is in the list.
    void DeleteGroup(RoundGroupPtr const& group, bool keepPlayersInTeam);
    void DeleteGroups(EventRoundPtr const& round, bool ignoreEvent); // Of all rounds without one.
    void DeleteGroupAndPlayers(RoundGroupPtr const& group, bool retainEmptyGroup);

    // ---- Teams ----
    TeamPtr GetTeamById(int64_t teamId) const; // Deleted or not.
    std::vector<TeamPtr> GetTeams(bool includeDeleted) const;
    TeamPtr GetTeamByUserId(int64_t userId) const;
    std::vector<TeamPtr> GetTeamsByUserId(int64_t userId, bool includeDeleted) const;
    std::vector<TeamPtr> GetTeamsByGroupId(int64_t groupId, bool includeDeleted) const;
    std::vector<TeamPtr> GetTeamsByRoundId(int64_t roundId, bool includeDeleted) const; // Once for each of its groups.
    std::vector<TeamPtr> GetTeamsWithoutGroups(int64_t roundId) const; // That have players.

    TeamPtr AddTeam(RoundGroupPtr const& group, EventRoundPtr const& round, bool isMultiroundTeam);
    void DeleteTeam(TeamPtr const& team, bool ignoreEvent);
    void DeleteTeams(bool ignoreEvent);

    // ---- Rounds and courses ----
    EventRoundPtr GetRoundById(int64_t roundId) const; // Deleted or not.
    int GetRoundOrder(EventRoundPtr const& round) const; // From 1; 0 when it isn't in the list, -1 for none.
    Courses::GameCoursePtr GetCourseById(int64_t courseId) const;
    Courses::GameCoursePtr GetCourseByRoundId(int64_t roundId) const;

    // The round with that id, which is made when there is none.
    EventRoundPtr AddRound(int64_t roundId, DateTime startTime, Courses::Course const& course, bool ignoreEvent);
    void ResolveRoundOrder();
    void RemoveLocalRounds(bool ignoreEvent); // Those that the server doesn't know.
    // Everybody gets a tee of the new course. The round starts at the same time of the club's clock.
    ErrorPtr SetCourse(EventRoundPtr const& round, Courses::CoursePtr const& course);

    // Replaces one of the formats and makes groups and teams fit it, also by taking surplus players out of the game:
    // screens ask first. `init` keeps the teams while a game is being set up.
    void SetFormat(int64_t roundId, bool isPrimary, Setup::GameFormatConfig const& formatConfig, bool init);
    void SetFormatWithDefaultOptions(EventRoundPtr const& round, bool primaryGame, int64_t gameFormatId);
    // Makes the teams anew when they don't match the players of the group.
    ErrorPtr EnsureGroupValidity(EventRoundPtr const& round, RoundGroupPtr const& group);

    // ---- Scores and more ----
    HoleScores GetHoleScoresByUserId(int64_t roundId, int64_t playerId) const; // Played ones, by hole.
    // Adds the score or replaces the one of the same round, hole and player, to be sent. Whether anybody was told.
    bool TryAddHoleScore(HoleScorePtr const& holeScore, bool ignoreEvents);
    ErrorPtr SetPlayerCompetitionState(int64_t userId, Setup::CompetitionStatus status);
    std::optional<Ads::AdFile> GetSponsorAd(std::string_view placement) const;

    static MemberTable const& Members();

private:
    // A team for a player who comes into a group, none for one that is to be made. Nothing when there is no place.
    std::optional<TeamPtr> FindPlace(
        EventRound const& round, int64_t userId, RoundGroup const& group, TeamPtr const& team, bool addToNewTeam) const;
    void Place(PlayerPtr const& player, RoundGroupPtr const& group, TeamPtr const& team, std::optional<double> hcp,
        int order, Handicaps::WHSRoundStatus hcpStatus, int64_t teeboxId);
    void LeaveRound(EventRound const& round, PlayerPtr const& player);
    void RefreshTeamGroups(TeamPtr const& team) const;
    void ResetTeams(EventRoundPtr const& round, RoundGroupPtr const& group);
    void RemoveOrMarkGroup(RoundGroupPtr const& group);
    void FixTeamGroups();
};

using GameEventPtr = std::shared_ptr<GameEvent>;

}
