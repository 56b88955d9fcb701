#include "Lark/GameSession/Model/Spectating.h"

#include "Core/Text.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"

namespace Lark::GameSession {

using Game::EventLoadType;
using Game::GameEventType;

namespace {

bool IsClosed(Game::RoundGroupPtr const& group) { return group && group->Status == Game::RoundGroupStatus::Closed; }

bool WatchesOrganisersGame(Game::GameEvent const& game, Game::EventRoundPtr const& round, int64_t userId)
{
    if (!round || round->IsCompleted == true || round->GenericConfig.IsScoringDisabled)
        return true;
    auto const player = game.GetPlayer(userId);
    if (!player)
        return false;
    return IsClosed(game.GetGroupByUserId(round->Id(), userId)) || !game.HasPlayerInRound(userId, round->Id())
        || !Text::IsBlank(player->Status());
}

}

bool Spectating::IsOutsider() const
{
    bool const cameToWatch = IsForced || LoadedBy == EventLoadType::ViewCode || Game.IsViewOnly;
    return cameToWatch && !Game.HasPlayer(UserId);
}

bool Spectating::IsSpectator() const
{
    if (IsOutsider())
        return true;
    auto const type = Game.GetGameEventType();
    if (type == GameEventType::Organization)
        return WatchesOrganisersGame(Game, Round, UserId);

    // A handicap round that hasn't been returned stays open to its player.
    if (Group && Group->GetPlayer(UserId).HcpStatus == Handicaps::WHSRoundStatus::MARKED)
        return false;
    if (type == GameEventType::Single)
        return Game.IsViewOnly || IsClosed(Group) || Game.IsCompleted;
    if (type == GameEventType::UserTournament && LoadedBy == EventLoadType::JoinCode && !Round)
        return IsForced; // The round is yet to be chosen.
    return !Round || IsForced || !Game::GameTimeUtils::IsRoundOpen(Game, Round) || Round->IsCompleted == true
        || Game.IsCompleted || IsClosed(Group);
}

}
