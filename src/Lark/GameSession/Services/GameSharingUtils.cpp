/*
 * Picks the codes that let others join or watch a game.
 */
#include "Lark/GameSession/Services/GameSharingUtils.h"

#include "Lark/GameSession/Services/GameService.h"

namespace Lark::GameSession::GameSharingUtils {

GameCodes GetGameCodes(Game::GameEventPtr const& game)
{
    if (!game)
        return {};
    auto const& parent = *Services::Need<GameService>().RvBService.CurrentSuperGameEvent();
    // Without the check for 0, a game without a parent would match an event that isn't loaded, as
    // both ids are 0.
    if (parent.Id() != 0 && parent.Id() == game->Parent.Id) // The cached event may be another one.
        return {parent.GameCode, parent.ViewCode};
    return {game->GameCode, game->ViewCode};
}

}
