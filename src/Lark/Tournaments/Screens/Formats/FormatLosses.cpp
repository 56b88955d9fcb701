#include "Lark/Tournaments/Screens/Formats/FormatLosses.h"

#include <algorithm>
#include <string>

#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Tournaments {

using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

Task<bool> Confirm(Game::GameEventPtr const& game, FormatLosses losses)
{
    auto const hasFinished = [&](Game::RoundGroupPtr const& group) {
        return group->Status == Game::RoundGroupStatus::Closed
            && GameSession::GameScoringUtils::IsAnyScoresEnteredForGroup(game, group);
    };
    if (losses.Groups && std::ranges::any_of(game->GetGroups(), hasFinished)) {
        PopupManager::Ok(Get("Formats_PlayedTitle"), Get("Formats_PlayedText"));
        return Task<bool>::FromValue(false);
    }
    if (losses.Groups && losses.Scores)
        return PopupManager::Confirm(Get("Confirm_TemplateFormatChange_GroupAndScoreLoss_Title"),
            Get("Confirm_TemplateFormatChange_GroupAndScoreLoss_Text"));
    if (losses.Groups)
        return PopupManager::Confirm(
            Get("Confirm_TemplateFormatChange_GroupReset_Title"), Get("Confirm_TemplateFormatChange_GroupReset_Text"));
    if (losses.Scores)
        return PopupManager::Confirm(
            Get("Confirm_TemplateFormatChange_ScoreLoss_Title"), Get("Confirm_TemplateFormatChange_ScoreLoss_Text"));
    return Task<bool>::FromValue(true);
}

}
