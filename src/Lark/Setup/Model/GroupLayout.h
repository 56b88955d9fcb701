#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"

// The places of a group, and putting players into them.
namespace Lark::Setup::GroupLayout {

struct Slot {
    Game::PlayerRef Player; // Not valid while the place is free.
    int Order = 0;
    bool IsRequired = false; // It is free, and the format needs somebody here.
    std::string_view MatchColor; // The name of its side's colour; empty outside match play.
};

// The places of a team or of a match. An individual format has one section for the whole group.
struct Section {
    Game::TeamPtr Team; // Null while nobody is in it, and in individual formats.
    std::vector<Slot> Slots;
};

bool HasScores(Game::GameEvent const& game, Game::EventRound const& round);

// Every player of the group has a place, also in a group that holds more than the round allows.
std::vector<Section> GetSections(
    Game::GameEvent const& game, Game::EventRound const& round, Game::RoundGroup const& group);

bool IsFull(Game::EventRound const& round, Game::RoundGroup const& group);

// Into the first free place, with the player's own handicap and the round's tee. A player who comes back to a round
// that has scores has their former ones. False if there is none.
bool AddPlayer(Game::GameEvent& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
    Game::PlayerPtr const& player);

// Moves a player of the round to a free place, or swaps with whoever is there. False, without a change, if there is no
// room.
bool MovePlayer(
    Game::GameEvent& game, Game::EventRoundPtr const& round, int64_t userId, Game::GroupPlacementData const& target);

// Finds a group again after a wait. Meanwhile the server may have replaced it, and given a new group its real id.
class GroupKey {
public:
    GroupKey() = default;
    GroupKey(Game::GameEvent const& game, Game::RoundGroup const& group);

    Game::RoundGroupPtr Find(Game::GameEvent const& game, Game::EventRound const& round) const; // Null when it is gone.

private:
    int64_t _id = 0;
    size_t _position = 0;
};

}
