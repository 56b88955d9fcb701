/*
 * Implements the names, copying and member tables of players, and of the smaller records that tie
 * them to groups and teams. A PlayerRef takes its values from the player when it is made, so later
 * changes to the player do not reach it. Status and the deleted flag of a player are set through
 * Change, unlike the plain fields.
 */
#include "Lark/Game/Player.h"

#include "Core/MemberTable.h"
#include "Core/Text.h"

namespace Lark::Game {

void Player::SetStatus(std::string status) { Change(_status, std::move(status), "Status"); }
void Player::SetIsDeleted(bool isDeleted) { Change(_isDeleted, isDeleted, "IsDeleted"); }

// Trimming removes the blank that is left over when one of the names is empty.
std::string Player::FullName() const { return std::string(Text::Trim(FirstName + " " + LastName)); }

std::string Player::ShortName() const
{
    // Without this, a player with no first name would be shown with a full stop in front.
    if (FirstName.empty())
        return LastName;
    // The first letter may be a pair of 16-bit units.
    auto initial = Text::Left(FirstName, 1);
    if (initial.empty())
        initial = Text::Left(FirstName, 2);
    // "jane" and "Smith" give "J. Smith". With no last name, the trim leaves just "J.".
    return std::string(Text::Trim(Text::ToUpper(initial) + ". " + LastName));
}

// Overwrites this player with the data of another, field by field, so a new field is not copied
// until it is added here. SuperTeam, Hcp, Email, IsTemporary and the deleted flag are not taken
// over: this player keeps its own.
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
    // Goes through the setter and therefore through Change, unlike the assignments around it.
    SetStatus(player.Status());
    RoundCount = player.RoundCount;
    AddToGameAudiencePolicy = player.AddToGameAudiencePolicy;
}

// All four parameters are bools, so the compiler does not notice when a caller swaps two of them.
// The order is stats, penalties, green misses, putt lengths.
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
    // Built on the first call and shared afterwards. The names are given as text, so renaming a
    // C++ member does not change the name in the table. AddToGameAudiencePolicy is marked as
    // ignored here, yet Copy does take it over.
    static auto const table = MemberTable::Of<Player>({
        Property<&Player::UserId>("UserId"),
        Property<&Player::Status, &Player::SetStatus>("Status"),
        Property<&Player::IsDeleted, &Player::SetIsDeleted>("IsDeleted"),
        Field<&Player::FirstName>("FirstName"),
        Field<&Player::LastName>("LastName"),
        Field<&Player::Gender>("Gender").AsText(),
        Field<&Player::IsTemporary>("IsTemporary"),
        Field<&Player::Email>("Email"),
        Field<&Player::Hcp>("Hcp"),
        Field<&Player::HomeClubId>("HomeClubId"),
        Field<&Player::CountryId>("CountryId"),
        Field<&Player::HasAvatar>("HasAvatar"),
        Field<&Player::AvatarUrl>("AvatarUrl"),
        Field<&Player::HasCoverImg>("HasCoverImg"),
        Field<&Player::CoverImgUrl>("CoverImgUrl"),
        Field<&Player::CollectStats>("CollectStats"),
        Field<&Player::CollectPuttLengthStats>("CollectPuttLengthStats"),
        Field<&Player::CollectGreenMissStats>("CollectGreenMissStats"),
        Field<&Player::CollectPenaltyStats>("CollectPenaltyStats"),
        Field<&Player::Team>("Team"),
        Field<&Player::SuperTeam>("SuperTeam"),
        Field<&Player::RoundCount>("RoundCount"),
        Field<&Player::AddToGameAudiencePolicy>("AddToGameAudiencePolicy").Ignored(),
    });
    return table;
}

// The deleted flag comes from the player, so a reference to a deleted player starts out deleted.
// The status is the one passed in, not the player's own.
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
        Property<&PlayerRef::UserId>("UserId"),
        Property<&PlayerRef::IsDeleted>("IsDeleted"),
        Field<&PlayerRef::Hcp>("Hcp"),
        Field<&PlayerRef::TeeboxId>("TeeboxId"),
        Field<&PlayerRef::HcpStatus>("HcpStatus").AsText(),
        Field<&PlayerRef::Order>("Order"),
        Field<&PlayerRef::Status>("Status"),
    });
    return table;
}

MemberTable const& TeamInfo::Members()
{
    // SuperGameEvent::AddPlayer relies on PlayerHasResultsEntered: when it is false, a player who
    // comes back loses the stored side and order.
    static auto const table = MemberTable::Of<TeamInfo>({
        Field<&TeamInfo::Id>("Id"),
        Field<&TeamInfo::Order>("Order"),
        Field<&TeamInfo::PlayerHasResultsEntered>("PlayerHasResultsEntered"),
        Field<&TeamInfo::PlayerIsGrouped>("PlayerIsGrouped"),
    });
    return table;
}

}
