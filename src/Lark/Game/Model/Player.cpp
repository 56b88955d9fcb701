/*
 * Forms a player's names, copies user data from one player to another and lists the members of
 * Player, PlayerRef and TeamInfo in tables. The status and the deleted flag of a player go through
 * Change, while the public fields are assigned directly. A PlayerRef takes just the id and the
 * deleted flag from its player; the other values belong to the round and are passed in.
 */
#include "Lark/Game/Model/Player.h"

#include "Core/MemberTable.h"
#include "Core/Text.h"

namespace Lark::Game {

void Player::SetStatus(std::string status) { Change(_status, std::move(status)); }
void Player::SetIsDeleted(bool isDeleted) { Change(_isDeleted, isDeleted); }

// Trimming removes the space that is left when one of the names is empty.
std::string Player::FullName() const { return std::string(Text::Trim(FirstName + " " + LastName)); }

// "john" and "Smith" give "J. Smith". Without a first name the last name stands alone, and without
// a last name "J." remains.
std::string Player::ShortName() const
{
    if (FirstName.empty())
        return LastName;
    // The first letter may be a pair of 16-bit units.
    auto initial = Text::Left(FirstName, 1);
    if (initial.empty())
        initial = Text::Left(FirstName, 2);
    return std::string(Text::Trim(Text::ToUpper(initial) + ". " + LastName));
}

// HasLeft is kept as well. RoundCount is taken over and not counted again, so it must fit the
// groups of the player copied from.
void Player::Copy(Player const& player)
{
    FirstName = player.FirstName;
    LastName = player.LastName;
    UserId = player.UserId;
    Gender = player.Gender;
    SetStatsCollectionFlags(
        player.CollectStats, player.CollectPenaltyStats, player.CollectGreenMissStats, player.CollectPuttLengthStats);
    HomeClubId = player.HomeClubId;
    CountryId = player.CountryId;
    AvatarUrl = player.AvatarUrl;
    HasAvatar = player.HasAvatar;
    CoverImgUrl = player.CoverImgUrl;
    HasCoverImg = player.HasCoverImg;
    Team = player.Team;
    SetStatus(player.Status());
    RoundCount = player.RoundCount;
    AddToGameAudiencePolicy = player.AddToGameAudiencePolicy;
}

// Four flags of the same type are easily swapped: the order here is penalty, green miss, putt
// length, while the class declares these three the other way round.
void Player::SetStatsCollectionFlags(
    bool collectStats, bool collectPenalty, bool collectGreenMiss, bool collectPuttLength)
{
    CollectStats = collectStats;
    CollectPenaltyStats = collectPenalty;
    CollectGreenMissStats = collectGreenMiss;
    CollectPuttLengthStats = collectPuttLength;
}

MemberTable const& Player::Members()
{
    // A local static is built at the first call, once even if several threads arrive together. A
    // new field of the class has to be added here by hand.
    static auto const table = MemberTable::Of<Player>({
        Property<&Player::UserId>(),
        Property<&Player::Status, &Player::SetStatus>(),
        Property<&Player::IsDeleted, &Player::SetIsDeleted>(),
        Field<&Player::FirstName>(),
        Field<&Player::LastName>(),
        Field<&Player::Gender>().AsText(),
        Field<&Player::IsTemporary>(),
        Field<&Player::Email>(),
        Field<&Player::Hcp>(),
        Field<&Player::HomeClubId>(),
        Field<&Player::CountryId>(),
        Field<&Player::HasAvatar>(),
        Field<&Player::AvatarUrl>(),
        Field<&Player::HasCoverImg>(),
        Field<&Player::CoverImgUrl>(),
        Field<&Player::CollectStats>(),
        Field<&Player::CollectPuttLengthStats>(),
        Field<&Player::CollectGreenMissStats>(),
        Field<&Player::CollectPenaltyStats>(),
        Field<&Player::Team>(),
        Field<&Player::SuperTeam>(),
        Field<&Player::HasLeft>(),
        Field<&Player::RoundCount>(),
        Field<&Player::AddToGameAudiencePolicy>().Ignored(),
    });
    return table;
}

// The handicap is the one given for the round and not the player's index. TeamId, TeamOrder and
// FirstHole stay 0, so whoever replaces an existing place has to carry them over, as
// RoundGroup::AddPlayer does.
PlayerRef::PlayerRef(Player const& player, double hcp, int order, Handicaps::WHSRoundStatus hcpStatus,
    std::string status, int64_t teeboxId)
    : UserId(player.UserId),
      Hcp(hcp),
      TeeboxId(teeboxId),
      HcpStatus(hcpStatus),
      Order(order),
      Status(std::move(status)),
      IsDeleted(player.IsDeleted())
{
}

MemberTable const& PlayerRef::Members()
{
    static auto const table = MemberTable::Of<PlayerRef>({
        Property<&PlayerRef::UserId>(),
        Property<&PlayerRef::IsDeleted>(),
        Field<&PlayerRef::Hcp>(),
        Field<&PlayerRef::TeeboxId>(),
        Field<&PlayerRef::HcpStatus>().AsText(),
        Field<&PlayerRef::Order>(),
        Field<&PlayerRef::TeamId>(),
        Field<&PlayerRef::TeamOrder>(),
        Field<&PlayerRef::FirstHole>(),
        Field<&PlayerRef::Status>(),
    });
    return table;
}

MemberTable const& TeamInfo::Members()
{
    static auto const table = MemberTable::Of<TeamInfo>({
        Field<&TeamInfo::Id>(),
        Field<&TeamInfo::Order>(),
        Field<&TeamInfo::PlayerHasResultsEntered>(),
        Field<&TeamInfo::PlayerIsGrouped>(),
    });
    return table;
}

}
