#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Lark/Game/Model/EventBase.h"
#include "Lark/Game/Model/Team.h"

namespace Lark::Game {

// A Red-vs-Blue event: a pool of players on two sides. Its rounds are games that name it as their parent.
class SuperGameEvent : public EventBase {
public:
    LiveList<SuperTeamPtr> SuperTeams;

    SuperGameEvent() = default;
    SuperGameEvent(int64_t id, std::string name, int64_t creatorId, DateTime startTime)
        : EventBase(id, std::move(name), creatorId, "WHS", startTime)
    {
    }

    GameEventType GetGameEventType() const override { return GameEventType::RedsVsBlue; }
    bool IsCreator(int64_t userId) const override { return userId == CreatorId; }

    int64_t GetSuperGameRoundFormatId(int64_t roundId) const; // 0 when no game has the round.

    SuperTeamPtr GetTeamById(int64_t teamId) const; // Also finds deleted ones.
    std::vector<SuperTeamPtr> GetTeams(bool includeDeleted = false) const;
    std::vector<PlayerPtr> GetPlayersByTeamId(
        int64_t teamId, bool includeDeleted = false) const; // By their order on the side.
    std::vector<PlayerPtr> GetPlayersWithoutTeam(bool includeDeleted = false) const;

    // Into the pool, and onto the side if there is one, also from the other side.
    void AddPlayer(PlayerPtr const& player, SuperTeamPtr const& superTeam, bool ignoreEvent);
    void DeletePlayer(int64_t userId);

    static MemberTable const& Members();

private:
    void DropNothings();
};

using SuperGameEventPtr = std::shared_ptr<SuperGameEvent>;

}
