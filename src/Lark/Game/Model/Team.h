#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Lark/Game/Model/NotifiedObject.h"
#include "Lark/Game/Model/RoundGroup.h"

namespace Lark::Game {

// One side in a team game: a pair, a scramble team, or in individual match play a match. Players refer to it through
// Player::Team. In individual formats all players of a group share one team.
class Team : public NotifiedObject {
public:
    int64_t Id = 0;
    std::string Status; // Anything but empty keeps the team out of scoring.
    // The groups that its players are in. Local only: rebuilt after each deserialisation.
    std::vector<RoundGroupRef> TeamGroups;

    Team() = default;
    explicit Team(RoundGroup const& group) { GenerateTeamGroup(group); }

    std::string const& Name() const { return _name; }
    void SetName(std::string name) { Change(_name, std::move(name)); }
    bool IsDeleted() const { return _isDeleted; }
    void SetIsDeleted(bool isDeleted) { Change(_isDeleted, isDeleted); }

    bool HasGroup(int64_t groupId) const;
    void GenerateTeamGroup(RoundGroup const& group);
    void UpdateTeamGroupsForRound(GameEvent const& game, int64_t roundId, bool includeDeleted = false);

    // A team is called "MATCH 2" in individual match play and "TEAM 2" elsewhere. Other names are kept. Raises no
    // event.
    void UpdateTeamNameFormat(int64_t gameFormat);

    static MemberTable const& Members();

private:
    std::string _name;
    bool _isDeleted = false;
};

using TeamPtr = std::shared_ptr<Team>;

// One of the two sides of a Red-vs-Blue event. Its players name it (Player::SuperTeam).
class SuperTeam : public NotifiedObject {
public:
    int64_t Id = 0;

    std::string const& Name() const { return _name; }
    void SetName(std::string name) { Change(_name, std::move(name)); }
    bool IsDeleted() const { return _isDeleted; }
    void SetIsDeleted(bool isDeleted) { Change(_isDeleted, isDeleted); }

    static MemberTable const& Members();

private:
    std::string _name;
    bool _isDeleted = false;
};

using SuperTeamPtr = std::shared_ptr<SuperTeam>;

}
