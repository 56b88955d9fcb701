#pragma once

#include <cstdint>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"

// Operations on all groups of a game.
namespace Lark::Game::GroupUtils {

// The new group is the last one of the round. All of them are named by their number.
RoundGroupPtr AddGroupToRound(GameEvent& game, EventRoundPtr const& round, bool ignoreEvent);
void RefreshGroupNames(std::vector<RoundGroupPtr> const& groups); // "Group 1", "Group 2" and so on.
void EnsureMinGroupCount(GameEvent& game, EventRoundPtr const& round, int minGroupCount);
// A new group for the player who has made the game. Null when the format has no place for anybody.
RoundGroupPtr AddCreatorToGame(GameEvent& game, EventRoundPtr const& round, PlayerPtr const& creator);
// What the player has scored in a round that is gone, as a new round for them alone. Its formats are the same if they can
// be played alone. Null without own scores, and in formats in which only teams have some.
GameEventPtr KeepOwnScores(GameEvent const& gone, int64_t roundId, int64_t userId);

// Whether a group, or every group of the round, has as many teams, and teams as large, as the round needs: by both
// formats together, or by one of them.
bool IsValidGroupForGameFormats(GameEvent const& game, EventRoundPtr const& round, RoundGroupPtr const& group);
bool IsRoundGroupsValidForGameFormats(GameEvent const& game, EventRoundPtr const& round);
bool IsValidGroupForGameFormat(
    GameEvent const& game, EventRoundPtr const& round, RoundGroupPtr const& group, bool isPrimary);
bool IsRoundGroupsValidForGameFormat(GameEvent const& game, EventRoundPtr const& round, bool isPrimary);

int GetLastHoleForGroup(GameEvent const& game, RoundGroupPtr const& group); // 1 when there is no such round.
// On which somebody begins who joins the group now. 0 if it is still to play its first hole, or has played its last.
int GetHoleInPlay(GameEvent const& game, RoundGroup const& group);
void BeginOn(RoundGroup& group, int64_t userId, int hole); // Unless it is 0.
bool HasAnyPlayers(GameEvent const& game); // In groups.

// Puts the players of each group's teams into the group, and nobody else.
void RefreshGroupPlayersByTeams(GameEvent& game, EventRoundPtr const& round);
void RemoveNonTeamPlayersFromGroup(GameEvent& game, RoundGroupPtr const& group, std::vector<TeamPtr> const& teams);
void UpdateGroupPlayersByTeam(
    GameEvent& game, EventRoundPtr const& round, RoundGroupPtr const& group, TeamPtr const& team);

}
