#include "Lark/Results/LegacyRoundObject.h"

#include "Core/MemberTable.h"
#include "Core/Text.h"
#include "Lark/Api/User.h"
#include "Lark/Game/GameEvent.h"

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
        Field<&RoundParticipant::ProfileId>("ProfileId"),
        Field<&RoundParticipant::FirstName>("FirstName"),
        Field<&RoundParticipant::LastName>("LastName"),
        Field<&RoundParticipant::Gender>("Gender"),
        Field<&RoundParticipant::IsTemporary>("IsTemporary"),
        Field<&RoundParticipant::HasAvatar>("HasAvatar"),
        Field<&RoundParticipant::AvatarUrl>("AvatarUrl"),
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
    result->GameCompleted = game->IsCompleted;
    result->IsMultiround = game->IsMultiround;
    result->TournamentType = parentType.empty() ? game->TournamentType : parentType;
    result->Parent = {game->Parent.Id, parentType};
    result->IsSimulator = round->IsSimulator();
    for (auto const& group : game->GetGroups(round->Id(), false)) {
        for (auto const& player : game->GetPlayersByGroupId(group->Id(), false))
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
        Field<&ParentEvent::EventId>("EventId"),
        Field<&ParentEvent::TournamentType>("TournamentType"),
    });
    return table;
}

MemberTable const& LegacyRoundObject::Members()
{
    static auto const table = MemberTable::Of<LegacyRoundObject>({
        Field<&LegacyRoundObject::EventId>("EventId"),
        Field<&LegacyRoundObject::RoundId>("RoundId"),
        Field<&LegacyRoundObject::CreatorId>("CreatorId"),
        Field<&LegacyRoundObject::ClubName>("ClubName"),
        Field<&LegacyRoundObject::CoverImageURL>("CoverImageURL"),
        Field<&LegacyRoundObject::LogoImageURL>("LogoImageURL"),
        Field<&LegacyRoundObject::Name>("Name"),
        Field<&LegacyRoundObject::StartTime>("StartTime"),
        Field<&LegacyRoundObject::ClubTimezone>("ClubTimezone"),
        Field<&LegacyRoundObject::CourseName>("CourseName"),
        Field<&LegacyRoundObject::CourseId>("CourseId"),
        Field<&LegacyRoundObject::GameCompleted>("GameCompleted"),
        Field<&LegacyRoundObject::TournamentId>("TournamentId"),
        Field<&LegacyRoundObject::IsMultiround>("IsMultiround"),
        Field<&LegacyRoundObject::TournamentType>("TournamentType"),
        Field<&LegacyRoundObject::Parent>("Parent"),
        Field<&LegacyRoundObject::Private>("Private"),
        Field<&LegacyRoundObject::IsSimulator>("IsSimulator"),
        Field<&LegacyRoundObject::Score>("Score"),
        Field<&LegacyRoundObject::ScoreBackgroundColor>("ScoreBackgroundColor"),
        Field<&LegacyRoundObject::ToPar>("ToPar"),
        Field<&LegacyRoundObject::Result>("Result"),
        Field<&LegacyRoundObject::WithPlayers>("WithPlayers"),
        Field<&LegacyRoundObject::IsOwnRound>("IsOwnRound"),
        Field<&LegacyRoundObject::HcpRoundStatus>("HcpRoundStatus"),
        Field<&LegacyRoundObject::PlayerCount>("PlayerCount"),
    });
    return table;
}

}
