/*
 * Tells which kind of tournament a game is, in some checks by its event type and in others by its
 * TournamentType text, so the two don't have to agree.
 */
#include "Lark/Game/Model/Operations/TournamentUtils.h"

namespace Lark::Game::TournamentUtils {

static GameEventType TypeOf(EventBase const* game) { return game ? game->GetGameEventType() : GameEventType::Single; }

bool IsTournament(EventBase const* game) { return TypeOf(game) != GameEventType::Single; }

bool IsAppTournament(EventBase const* game)
{
    return TypeOf(game) == GameEventType::UserTournament || TypeOf(game) == GameEventType::RedsVsBlue;
}

bool IsBusinessTournament(EventBase const* game) { return TypeOf(game) == GameEventType::Organization; }

bool IsUserTournament(GameEvent const* game)
{
    return game && game->RoundTemplate && IsUserTournament(game->TournamentType);
}

bool IsRvBTournament(GameEvent const* game)
{
    // Either the parent's type or the game's own is enough.
    return game && (IsRvBTournament(game->Parent.TournamentType) || IsRvBTournament(game->TournamentType));
}

}
