#include "Lark/Tournaments/Screens/Formats/FormatLosses.h"

#include <string>

#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Tournaments {

using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

Task<bool> Confirm(FormatLosses losses)
{
    if (losses.Groups)
        return PopupManager::Confirm(
            Get("Confirm_TemplateFormatChange_GroupReset_Title"), Get("Confirm_TemplateFormatChange_GroupReset_Text"));
    if (losses.Scores)
        return PopupManager::Confirm(
            Get("Confirm_TemplateFormatChange_ScoreLoss_Title"), Get("Confirm_TemplateFormatChange_ScoreLoss_Text"));
    return Task<bool>::FromValue(true);
}

void ExplainFixedFormat() { PopupManager::Ok(Get("Formats_PlayedTitle"), Get("Formats_PlayedText")); }

}
