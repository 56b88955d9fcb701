#include "Lark/Results/Model/LegacyRoundObject.h"

#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Results {

// ---- RoundParticipant

RoundParticipant::RoundParticipant(Game::Player const* player)
{
    if (!player)
        return;
    ProfileId = player->UserId;
    FirstName = player->FirstName;
    LastName = player->LastName;
    Gender = player->Gender;
    IsTemporary = player->IsTemporary;
    HasAvatar = player->HasAvatar;
    AvatarUrl = player->AvatarUrl;
}

RoundParticipant::RoundParticipant(Api::UserObject const* user)
{
    if (!user)
        return;
    ProfileId = user->UserId;
    FirstName = user->FirstName();
    LastName = user->LastName();
    Gender = user->Gender;
    IsTemporary = user->IsTemporary;
    HasAvatar = user->HasAvatar;
    AvatarUrl = user->AvatarUrl;
}

RoundParticipant::RoundParticipant(Api::User const* user)
{
    if (!user)
        return;
    ProfileId = user->Id;
    FirstName = user->FirstName;
    LastName = user->LastName;
    Gender = user->Gender;
    IsTemporary = user->IsTemporary;
    if (auto const& avatar = user->Assets.Avatar) {
        HasAvatar = !avatar->IsDefault && !avatar->Url.empty();
        AvatarUrl = avatar->Url;
    }
}

std::string RoundParticipant::FullName() const { return std::string(Text::Trim(FirstName + " " + LastName)); }

MemberTable const& RoundParticipant::Members()
{
    static auto const table = MemberTable::Of<RoundParticipant>({
        Field<&RoundParticipant::ProfileId>(),
        Field<&RoundParticipant::FirstName>(),
        Field<&RoundParticipant::LastName>(),
        Field<&RoundParticipant::Gender>(),
        Field<&RoundParticipant::IsTemporary>(),
        Field<&RoundParticipant::HasAvatar>(),
        Field<&RoundParticipant::AvatarUrl>(),
    });
    return table;
}

// ---- LegacyRoundObject

std::shared_ptr<LegacyRoundObject> LegacyRoundObject::Create(Game::GameEvent const* game, Game::EventRound const* round)
{
    if (!game || !round)
        return nullptr;
    auto const& parentType = game->Parent.TournamentType;
    auto result = std::make_shared<LegacyRoundObject>();
    result->EventId = game->Id();
    result->RoundId = round->Id();
    result->CreatorId = game->CreatorId;
    result->Name = game->Name();
    result->StartTime = round->StartTime();
    result->CourseId = round->CourseId();
    if (auto const course = game->GetCourseById(round->CourseId())) {
        result->CourseName = course->Name;
        result->ClubName = course->ClubName;
        result->ClubTimezone = course->ClubTimezone;
    }
    result->Private = game->IsPrivate();
    result->GameCompleted = game->IsCompleted;
    result->IsMultiround = game->IsMultiround;
    result->TournamentType = parentType.empty() ? game->TournamentType : parentType;
    result->Parent = {game->Parent.Id, parentType};
    result->IsSimulator = round->IsSimulator();
    for (auto const& group : game->GetGroups(round->Id())) {
        for (auto const& player : game->GetPlayersByGroupId(group->Id()))
            result->WithPlayers.emplace_back(player.get());
    }
    return result;
}

bool LegacyRoundObject::Equals(LegacyRoundObject const* other) const
{
    return other && RoundId == other->RoundId && Name == other->Name && CourseId == other->CourseId
        && PlayerCount == other->PlayerCount && StartTime == other->StartTime;
}

MemberTable const& LegacyRoundObject::ParentEvent::Members()
{
    static auto const table = MemberTable::Of<ParentEvent>({
        Field<&ParentEvent::EventId>(),
        Field<&ParentEvent::TournamentType>(),
    });
    return table;
}

MemberTable const& LegacyRoundObject::Members()
{
    static auto const table = MemberTable::Of<LegacyRoundObject>({
        Field<&LegacyRoundObject::EventId>(),
        Field<&LegacyRoundObject::RoundId>(),
        Field<&LegacyRoundObject::CreatorId>(),
        Field<&LegacyRoundObject::ClubName>(),
        Field<&LegacyRoundObject::CoverImageURL>(),
        Field<&LegacyRoundObject::LogoImageURL>(),
        Field<&LegacyRoundObject::Name>(),
        Field<&LegacyRoundObject::StartTime>(),
        Field<&LegacyRoundObject::ClubTimezone>(),
        Field<&LegacyRoundObject::CourseName>(),
        Field<&LegacyRoundObject::CourseId>(),
        Field<&LegacyRoundObject::GameCompleted>(),
        Field<&LegacyRoundObject::TournamentId>(),
        Field<&LegacyRoundObject::IsMultiround>(),
        Field<&LegacyRoundObject::TournamentType>(),
        Field<&LegacyRoundObject::Parent>(),
        Field<&LegacyRoundObject::Private>(),
        Field<&LegacyRoundObject::IsSimulator>(),
        Field<&LegacyRoundObject::Score>(),
        Field<&LegacyRoundObject::ScoreBackgroundColor>(),
        Field<&LegacyRoundObject::ToPar>(),
        Field<&LegacyRoundObject::Result>(),
        Field<&LegacyRoundObject::WithPlayers>(),
        Field<&LegacyRoundObject::IsOwnRound>(),
        Field<&LegacyRoundObject::HcpRoundStatus>(),
        Field<&LegacyRoundObject::PlayerCount>(),
    });
    return table;
}

}
