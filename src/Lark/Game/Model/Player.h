#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Lark/Base/Gender.h"
#include "Lark/Game/Model/AddToGameAudiencePolicy.h"
#include "Lark/Game/Model/NotifiedObject.h"
#include "Lark/Handicaps/Model/WHSRoundStatus.h"

namespace Lark::Game {

// A player's membership in a team, or in a side of a Red-vs-Blue event.
struct TeamInfo {
    int64_t Id = 0; // 0 for none.
    int Order = 0; // From 1; 0 for none.
    bool PlayerHasResultsEntered = false; // This and the next come from the server.
    bool PlayerIsGrouped = false;

    friend bool operator==(TeamInfo const&, TeamInfo const&) = default;

    static MemberTable const& Members();
};

// A participant of a game: a user, or somebody without an account.
class Player : public NotifiedObject {
public:
    int64_t UserId = 0; // Negative until the server knows a player who was made here.
    std::string FirstName;
    std::string LastName;
    Lark::Gender Gender = Lark::Gender::male;
    bool IsTemporary = false; // Without an account.
    std::string Email; // Of a temporary player.
    double Hcp = 0; // Handicap index.
    int64_t HomeClubId = 0;
    int64_t CountryId = 0;
    bool HasAvatar = false; // Has uploaded a picture.
    std::string AvatarUrl;
    bool HasCoverImg = false;
    std::string CoverImgUrl;
    bool CollectStats = false;
    bool CollectPuttLengthStats = false;
    bool CollectGreenMissStats = false;
    bool CollectPenaltyStats = false;
    TeamInfo Team;
    TeamInfo SuperTeam;
    bool HasLeft = false; // The event, after a round that they have played.
    std::optional<int64_t> RoundCount; // The number of groups that the player is in. Below 1 the player isn't scored.
    Game::AddToGameAudiencePolicy AddToGameAudiencePolicy = Game::AddToGameAudiencePolicy::everyone;

    std::string const& Status() const { return _status; } // Anything but blank: doesn't play normally.
    void SetStatus(std::string status);
    bool IsDeleted() const { return _isDeleted; }
    void SetIsDeleted(bool isDeleted);

    std::string FullName() const;
    std::string ShortName() const; // "J. Smith"

    // Copies the user's data and the team. Keeps the handicap, the side, the deleted flag and the fields of a temporary
    // player.
    void Copy(Player const& player);
    void SetStatsCollectionFlags(bool collectStats, bool collectPenalty, bool collectGreenMiss, bool collectPuttLength);

    static MemberTable const& Members();

private:
    std::string _status;
    bool _isDeleted = false;
};

using PlayerPtr = std::shared_ptr<Player>;

// A player's place in a group, with what holds in its round.
struct PlayerRef {
    int64_t UserId = 0;
    double Hcp = 0;
    int64_t TeeboxId = 0; // 0: not chosen.
    Handicaps::WHSRoundStatus HcpStatus = Handicaps::WHSRoundStatus::NONE;
    int Order = 0; // From 1; 0 for none.
    int64_t TeamId = 0; // For which the round was played, if the player has another by now. Else 0.
    int TeamOrder = 0;
    int FirstHole = 0; // On which somebody begins who has joined a group that was playing. Else 0.
    std::string Status; // Anything but empty keeps the player out of scoring.
    bool IsDeleted = false;

    PlayerRef() = default;
    PlayerRef(Player const& player, double hcp, int order, Handicaps::WHSRoundStatus hcpStatus, std::string status,
        int64_t teeboxId);

    bool IsValid() const { return UserId != 0; }

    friend bool operator==(PlayerRef const&, PlayerRef const&) = default;

    static MemberTable const& Members();
};

}
