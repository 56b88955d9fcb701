#include "Lark/GameSession/Services/GameOrganizer.h"

#include "Core/TaskUtils.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/GameSession/Services/CurrentGame.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameSync.h"

namespace Lark::GameSession {

Task<ErrorPtr> GameOrganizer::ToggleCloseRound(int64_t roundId, bool close)
{
    if (auto const error = CheckRoundEdit(roundId))
        co_return error;
    _current.Get()->GetRoundById(roundId)->IsCompleted = close;
    for (auto const& group : _current.Get()->GetGroups(roundId)) {
        if (!close && group->Status == Game::RoundGroupStatus::Closed)
            group->Status = Game::RoundGroupStatus::Open;
    }
    TaskUtils::Forget(_current.InvokeEventsNextFrame()); // Screens show the edit without a network, too.
    co_return co_await _sync.Hold(_current.Get())->SendWholeGame(HoldBack::Never);
}

Task<ErrorPtr> GameOrganizer::DeleteRound(int64_t roundId)
{
    if (auto const error = CheckRoundEdit(roundId))
        co_return error;
    _current.Get()->DeleteRound(_current.Get()->GetRoundById(roundId));
    co_return co_await Send();
}

Task<ErrorPtr> GameOrganizer::RemoveAllTeams()
{
    if (auto const error = CheckGroupEdit())
        co_return error;
    auto& game = *_current.Get();
    game.DeleteTeams(/*ignoreEvent=*/true);
    for (auto const& round : game.Rounds) // In the same request: others may be scoring.
        Game::GroupUtils::RefreshGroupPlayersByTeams(game, round);
    co_return co_await Send();
}

Task<ErrorPtr> GameOrganizer::RemoveAllGroups(Game::EventRoundPtr round)
{
    if (auto const error = CheckGroupEdit())
        co_return error;
    _current.Get()->DeleteGroups(round, /*ignoreEvent=*/true);
    co_return co_await Send();
}

Task<ErrorPtr> GameOrganizer::RemoveAllTeamsAndGroups()
{
    if (auto const error = CheckGroupEdit())
        co_return error;
    _current.Get()->DeleteGroups(nullptr, /*ignoreEvent=*/true);
    _current.Get()->DeleteTeams(/*ignoreEvent=*/true);
    co_return co_await Send();
}

ErrorPtr GameOrganizer::CheckRoundEdit(int64_t roundId) const
{
    auto const& game = _current.Get();
    if (game->Id() == 0)
        return Error::InvalidGame();
    if (!GamePermissions::IsAllowedToEditGame(game))
        return Error::GameAdminPrivilegesNeeded();
    return game->GetRoundById(roundId) ? ErrorPtr() : Error::InvalidRound();
}

ErrorPtr GameOrganizer::CheckGroupEdit() const
{
    if (_current.Get()->Id() == 0)
        return Error::InvalidGame();
    return GamePermissions::IsAllowedToEditGameGroups(_current.Get()) ? ErrorPtr() : Error::GameAdminPrivilegesNeeded();
}

Task<ErrorPtr> GameOrganizer::Send()
{
    TaskUtils::Forget(_current.InvokeEventsNextFrame()); // Screens show the edit without a network, too.
    return _sync.Hold(_current.Get())->SendWholeGame(HoldBack::ForSetUp);
}

}
