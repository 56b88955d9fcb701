#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Error.h"
#include "Core/LiveList.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Game/Model/CompetitionConfig.h"
#include "Lark/Game/Model/EventBase.h"
#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/HoleScore.h"
#include "Lark/Game/Model/RoundGroup.h"
#include "Lark/Game/Model/Team.h"

namespace Lark::Game {

// Everything about a game: its rounds, the groups of each round, teams, players and every score.
//
// The game owns its lists and their items, which refer to each other by id. An item that the server hasn't stored yet
// has a negative id, and is removed from its list when it is deleted. Other items stay in the list, marked as deleted,
// until the server has been told; walking the list skips them (LiveList.h), and so do lookups unless asked for them.
// Lookups return null if they find nothing; edits ignore null arguments. In a debug build each edit checks that the
// lists are still consistent (GameInvariants.h).
//
// An edit raises PropertyChanged, unless `ignoreEvent` is set.
class GameEvent : public EventBase {
public:
    CompetitionConfig Competition;
    std::shared_ptr<Game::RoundTemplate> RoundTemplate; // Of a user's tournament.
    // From here to PlayerRoundResults, fields are received from the server but never sent, except the lists.
    bool IsReadOnly = false;
    bool IsViewOnly = false; // Opened with the view code.
    bool IsCompleted = false;
    Game::Links Links;
    RelatedGame Parent;
    std::vector<Courses::GameCoursePtr> Courses; // Those of the rounds.
    LiveList<EventRoundPtr> Rounds;
    LiveList<RoundGroupPtr> Groups;
    LiveList<TeamPtr> Teams;
    HoleScores PlayedHoles;
    std::vector<ContestResult> ContestResults;
    std::vector<PlayerRoundResult> PlayerRoundResults;

    GameEvent() = default;
    GameEvent(int64_t id, std::string name, int64_t creatorId, std::string slopeRule, DateTime startTime);

    GameEventType GetGameEventType() const override;
    bool IsCreator(int64_t userId) const override { return !IsReadOnly && userId == CreatorId; }

    // Whether something in the game is still unknown to the server.
    bool HasNegativeIds() const;
    // Subscribes to all items in the lists. Call it after filling them directly; repeated calls are harmless.
    void EnsureEvents();
    // Moves the other game's content into this object, which keeps its listeners. Raises no event.
    void TakeOver(GameEvent&& other);

    // ---- Players ----
    bool HasPlayers() const;
    bool HasPlayers(int64_t roundId) const;
    // Those who have a place in a group of the round; of any round for 0.
    std::vector<PlayerPtr> GetPlayersByRoundId(int64_t roundId, bool includeDeleted = false) const;
    bool HasPlayerInRound(int64_t userId, int64_t roundId, bool includeDeleted = false) const;
    std::vector<PlayerPtr> GetUnassignedPlayersByRoundId(int64_t roundId, bool includeDeleted = false) const;
    std::vector<PlayerPtr> GetPlayersByGroupId(int64_t groupId, bool includeDeleted = false) const;
    std::vector<PlayerPtr> GetPlayersByTeamId(int64_t teamId, bool includeDeleted = false) const;
    std::vector<PlayerPtr> GetPlayersWithoutTeam(bool includeDeleted = false) const;

    // Puts the player into the group and into a team (`team` if it has room), removing them from earlier ones in this
    // round. Returns false and changes nothing if the format leaves no room. Order 0 takes the first free position.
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
    // False if a player kept the old tee: a handicap round in progress only accepts tees that are valid for it.
    bool TryChangeAllPlayerTeeboxes(Gender gender, int64_t roundId, int64_t teeboxId, bool isValidForHCPRound);
    // Each takes the other's group and order, and the team unless they keep theirs. Handicaps and tees go along.
    void SwapPlayers(
        EventRoundPtr const& round, PlayerPtr const& playerData, PlayerPtr const& player2Data, bool keepTeams);
    // Numbers a group team by team when two of its players have the same order.
    void ReorderPlayers(EventRoundPtr const& round, RoundGroupPtr const& group);

    // ---- Groups ----
    std::vector<RoundGroupPtr> GetGroups(
        int64_t roundId = 0, bool includeDeleted = false) const; // Of all rounds for 0.
    RoundGroupPtr GetGroupById(int64_t groupId) const; // Also finds deleted ones.
    RoundGroupPtr GetGroupByUserId(
        int64_t roundId, int64_t userId, bool includeDeleted = false) const; // Or by a team's id.

    RoundGroupPtr AddGroup(RoundGroupPtr const& group, bool ignoreEvent); // Returns the stored group.
    void DeleteGroup(RoundGroupPtr const& group, bool keepPlayersInTeam);
    void DeleteGroups(EventRoundPtr const& round, bool ignoreEvent); // Of all rounds without one.
    void DeleteGroupAndPlayers(RoundGroupPtr const& group, bool retainEmptyGroup);

    // ---- Teams ----
    TeamPtr GetTeamById(int64_t teamId) const; // Also finds deleted ones.
    std::vector<TeamPtr> GetTeams(bool includeDeleted = false) const;
    TeamPtr GetTeamByUserId(int64_t userId) const;
    std::vector<TeamPtr> GetTeamsByUserId(int64_t userId, bool includeDeleted = false) const;
    std::vector<TeamPtr> GetTeamsByGroupId(int64_t groupId, bool includeDeleted = false) const;
    std::vector<TeamPtr> GetTeamsByRoundId(
        int64_t roundId, bool includeDeleted = false) const; // Once for each of its groups.
    std::vector<TeamPtr> GetTeamsWithoutGroups(int64_t roundId) const; // That have players.

    TeamPtr AddTeam(RoundGroupPtr const& group, EventRoundPtr const& round, bool isMultiroundTeam);
    void DeleteTeam(TeamPtr const& team, bool ignoreEvent);
    void DeleteTeams(bool ignoreEvent);

    // ---- Rounds and courses ----
    EventRoundPtr GetRoundById(int64_t roundId) const; // Also finds deleted ones.
    int GetRoundOrder(EventRoundPtr const& round) const; // From 1; 0 when it isn't in the list, -1 for none.
    Courses::GameCoursePtr GetCourseById(int64_t courseId) const;
    Courses::GameCoursePtr GetCourseByRoundId(int64_t roundId) const;

    // Returns the round with that id, creating it if needed.
    EventRoundPtr AddRound(int64_t roundId, DateTime startTime, Courses::Course const& course, bool ignoreEvent);
    void DeleteRound(EventRoundPtr const& round); // With its groups. The players keep their teams.
    void ResolveRoundOrder();
    void RemoveLocalRounds(bool ignoreEvent); // Those that the server doesn't know.
    // Every player gets a tee of the new course. The round keeps its local start time.
    ErrorPtr SetCourse(EventRoundPtr const& round, Courses::CoursePtr const& course);

    // Replaces one of the formats and adjusts groups and teams to it. This may remove surplus players from the game, so
    // screens ask first. `init` keeps the teams while a game is being set up.
    void SetFormat(int64_t roundId, bool isPrimary, GameFormatConfig const& formatConfig, bool init);
    void SetFormatWithDefaultOptions(EventRoundPtr const& round, bool primaryGame, int64_t gameFormatId);
    // Makes the teams again when they don't match the players of the group.
    ErrorPtr EnsureGroupValidity(EventRoundPtr const& round, RoundGroupPtr const& group);

    // ---- Scores and more ----
    HoleScores GetHoleScoresByUserId(int64_t roundId, int64_t playerId) const; // Played ones, by hole.
    // Adds the score, or replaces the one for the same round, hole and player, and marks it unsent. Returns whether the
    // change event was raised.
    bool TryAddHoleScore(HoleScorePtr const& holeScore, bool ignoreEvents);
    ErrorPtr SetPlayerCompetitionState(int64_t userId, CompetitionStatus status);
    std::optional<Ads::AdFile> GetSponsorAd(std::string_view placement) const;

    static MemberTable const& Members();

private:
    GameEvent& operator=(GameEvent&&) = default;

    // Finds a team for a player who joins a group. Null means that a new team is needed, nullopt that there is no room.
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
