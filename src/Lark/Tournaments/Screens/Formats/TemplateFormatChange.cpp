/*
 * Replaces one of the two formats in the current tournament's round template, once the user has
 * accepted what the change costs.
 */
#include "Lark/Tournaments/Screens/Formats/TemplateFormatChange.h"

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Tournaments/Screens/Formats/FormatLosses.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"

namespace Lark::Tournaments {

using namespace UserTournamentUtils;

Task<bool> ChangeTemplateFormat(bool isPrimary, Game::GameFormatConfig config)
{
    auto const game = GameSession::GameManager::Current();
    // The losses are worked out while the template still holds the old format to compare with.
    FormatLosses const losses{.Groups = ShouldResetRoundGroups(game, game->RoundTemplate, isPrimary, config.Id),
        .Scores = ShouldNotifyForScoreLoss(game, game->RoundTemplate, isPrimary, config.Id)};
    // The template is checked after the wait, since the game can change while the question is
    // open.
    if (!co_await Confirm(game, losses) || !game->RoundTemplate)
        co_return false;
    ResetRounds(*game, losses.Groups, losses.Scores);
    SetRoundTemplateGameFormat(game, isPrimary, config);
    auto const side = game->RoundTemplate->SecondaryGame();
    // A new primary game can rule out the side game chosen earlier, and the side slot then falls
    // back to NoSide. A change of the side game skips this.
    if (isPrimary && (side == Game::GameFormat::Undefined || !Setup::FormatChoice::AllowsSide(config.Id, side)))
        SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/false, Game::GameFormat::NoSide);
    co_return true;
}

}
