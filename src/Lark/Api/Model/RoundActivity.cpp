/*
 * Supplies the comparison, the full name and the member tables for rounds shown as activity. A
 * round contains its player, so its table refers to a type that has a table of its own.
 */
#include "Lark/Api/Model/RoundActivity.h"

#include "Core/MemberTable.h"
#include "Core/Text.h"

namespace Lark::Api {

// Trimming removes the space left over when one name is missing: "Ann" and "" give "Ann", and two
// empty names give an empty text.
std::string ActivityUser::FullName() const { return std::string(Text::Trim(FirstName + " " + LastName)); }

MemberTable const& ActivityUser::Members()
{
    static auto const table = MemberTable::Of<ActivityUser>({
        Field<&ActivityUser::ProfileId>(),
        Field<&ActivityUser::FirstName>(),
        Field<&ActivityUser::LastName>(),
        Field<&ActivityUser::Gender>(),
        Field<&ActivityUser::HasAvatar>(),
        Field<&ActivityUser::AvatarUrl>(),
        Field<&ActivityUser::IsFavorite>(),
    });
    return table;
}

bool RoundActivity::Equals(RoundActivity const& other) const
{
    // Compares who plays which round and how far it has got. A change in names, pictures, colour,
    // course or UpdatedAt alone still counts as equal, so a field that should trigger an update
    // has to be added here.
    return User.ProfileId == other.User.ProfileId && GameId == other.GameId && RoundId == other.RoundId
        && HolesPlayedCount == other.HolesPlayedCount && CurrentHole == other.CurrentHole
        && IsCompleted == other.IsCompleted && Score == other.Score;
}

MemberTable const& RoundActivity::Members()
{
    static auto const table = MemberTable::Of<RoundActivity>({
        Field<&RoundActivity::IsCompleted>(),
        Field<&RoundActivity::User>(),
        Field<&RoundActivity::CurrentHole>(),
        Field<&RoundActivity::HolesPlayedCount>(),
        Field<&RoundActivity::HolesToPlay>(),
        Field<&RoundActivity::Score>(),
        Field<&RoundActivity::ScoreBackgroundColor>(),
        Field<&RoundActivity::Name>(),
        Field<&RoundActivity::RoundId>(),
        Field<&RoundActivity::CourseName>(),
        Field<&RoundActivity::ClubName>(),
        Field<&RoundActivity::UpdatedAt>(),
        Field<&RoundActivity::GameId>(),
        Field<&RoundActivity::IsSimulator>(),
    });
    return table;
}

}
