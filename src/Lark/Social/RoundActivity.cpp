#include "Lark/Social/RoundActivity.h"

#include "Core/MemberTable.h"
#include "Core/Text.h"

namespace Lark::Social {

std::string ActivityUser::FullName() const { return std::string(Text::Trim(FirstName + " " + LastName)); }

MemberTable const& ActivityUser::Members()
{
    static auto const table = MemberTable::Of<ActivityUser>({
        Field<&ActivityUser::ProfileId>("ProfileId"),
        Field<&ActivityUser::FirstName>("FirstName"),
        Field<&ActivityUser::LastName>("LastName"),
        Field<&ActivityUser::Gender>("Gender"),
        Field<&ActivityUser::HasAvatar>("HasAvatar"),
        Field<&ActivityUser::AvatarUrl>("AvatarUrl"),
        Field<&ActivityUser::IsFavorite>("IsFavorite"),
    });
    return table;
}

bool RoundActivity::Equals(RoundActivity const& other) const
{
    return User.ProfileId == other.User.ProfileId && GameId == other.GameId && RoundId == other.RoundId
        && HolesPlayedCount == other.HolesPlayedCount && CurrentHole == other.CurrentHole
        && IsCompleted == other.IsCompleted && Score == other.Score;
}

MemberTable const& RoundActivity::Members()
{
    static auto const table = MemberTable::Of<RoundActivity>({
        Field<&RoundActivity::IsCompleted>("IsCompleted"),
        Field<&RoundActivity::User>("User"),
        Field<&RoundActivity::CurrentHole>("CurrentHole"),
        Field<&RoundActivity::HolesPlayedCount>("HolesPlayedCount"),
        Field<&RoundActivity::HolesToPlay>("HolesToPlay"),
        Field<&RoundActivity::Score>("Score"),
        Field<&RoundActivity::ScoreBackgroundColor>("ScoreBackgroundColor"),
        Field<&RoundActivity::Name>("Name"),
        Field<&RoundActivity::RoundId>("RoundId"),
        Field<&RoundActivity::CourseName>("CourseName"),
        Field<&RoundActivity::ClubName>("ClubName"),
        Field<&RoundActivity::UpdatedAt>("UpdatedAt"),
        Field<&RoundActivity::GameId>("GameId"),
        Field<&RoundActivity::IsSimulator>("IsSimulator"),
    });
    return table;
}

}
