#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/DateTime.h"
#include "Core/LiveList.h"
#include "Core/Record.h"
#include "Lark/Game/Model/NotifiedObject.h"
#include "Lark/Game/Model/Player.h"

namespace Lark::Game {

class EventRound;
class GameEvent;

namespace RoundGroupStatus {

inline constexpr std::string_view Open = "open";
inline constexpr std::string_view Play = "play";
inline constexpr std::string_view Closed = "closed";

}

// The players who start a round together, at one hole and time.
class RoundGroup : public NotifiedObject {
public:
    std::string Status; // RoundGroupStatus, or empty.
    LiveList<PlayerRef> Players; // By Order, those without one first.

    RoundGroup() = default;
    RoundGroup(int64_t id, std::string name, int64_t roundId, int startHole, DateTime startTime);

    int64_t Id() const { return _id; }
    void SetId(int64_t id);
    int64_t RoundId() const { return _roundId; }
    void SetRoundId(int64_t roundId);
    std::string const& Name() const { return _name; }
    void SetName(std::string name);
    int StartHole() const { return _startHole; }
    void SetStartHole(int startHole);
    bool IsDeleted() const { return _isDeleted; }
    void SetIsDeleted(bool isDeleted);
    DateTime StartTime() const { return _startTime; } // UTC without seconds. Default: none.
    void SetStartTime(DateTime startTime);

    PlayerRef GetPlayer(int64_t userId, bool includeDeleted = false) const; // Not valid when there is none.
    std::vector<PlayerRef> GetPlayers(bool includeDeleted = false) const;
    bool HasPlayer(int64_t userId, bool includeDeleted = false) const
    {
        return GetPlayer(userId, includeDeleted).IsValid();
    }
    std::vector<PlayerRef> GetScoringEligiblePlayers(std::vector<int64_t> const& notEditablePlayers) const;
    std::vector<PlayerRef> GetPlayersInOrder() const; // As they are shown: those without an order last.
    std::vector<PlayerRef> GetEligiblePlayersInOrder(GameEvent const& game, EventRound const& round) const;

    // Adds the player or replaces the entry that is there, a deleted one too. Order 0 takes the first free one. Without
    // a handicap, or with tee 0, the entry keeps its own.
    void AddPlayer(PlayerPtr const& player, std::optional<double> hcp, int order, Handicaps::WHSRoundStatus hcpStatus,
        int64_t teeboxId);
    // The same for a player who stands in the group; nobody else is added. Order 0 keeps the order.
    void UpdatePlayer(PlayerPtr const& player, std::optional<double> hcp, int order,
        Handicaps::WHSRoundStatus hcpStatus, int64_t teeboxId);

    // Whether there was an entry, which may have been deleted before.
    bool DeletePlayer(int64_t userId);
    void DeletePlayer(PlayerPtr const& player); // Keeps the player's RoundCount.
    void DeletePlayers(std::vector<int64_t> const& userIds);

    int GetFirstFreeOrderNumber() const; // From 1 to 20; 0 when all are taken.

    static MemberTable const& Members();

private:
    int64_t _id = 0;
    int64_t _roundId = 0;
    std::string _name;
    int _startHole = 0;
    bool _isDeleted = false;
    DateTime _startTime;
};

using RoundGroupPtr = std::shared_ptr<RoundGroup>;

// A reference to a group that has players of a team.
struct RoundGroupRef {
    int64_t RoundId = 0;
    int64_t GroupId = 0;
    bool IsDeleted = false; // When the reference was made.

    RoundGroupRef() = default;
    explicit RoundGroupRef(RoundGroup const& group)
        : RoundId(group.RoundId()), GroupId(group.Id()), IsDeleted(group.IsDeleted())
    {
    }

    friend bool operator==(RoundGroupRef const&, RoundGroupRef const&) = default;

    static MemberTable const& Members();
};

// A place in a round, while players are being moved around.
struct GroupPlacementData {
    int64_t UserId = 0; // 0 for an empty place.
    int64_t GroupId = 0;
    int64_t TeamId = 0;
    int64_t SuperTeamId = 0;
    int Order = 0;
    bool SoftSelection = false;

    friend bool operator==(GroupPlacementData const&, GroupPlacementData const&) = default;
};

}
