#include "Lark/Setup/Screens/Formats/FormatChange.h"

#include "Core/Hub.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Setup {

namespace GameManager = GameSession::GameManager;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

namespace {

Task<bool> ConfirmLosses(Game::EventRound const& round, bool isPrimary, int64_t formatId)
{
    auto const& game = GameManager::Current();
    if (FormatChoice::WouldDropPlayers(*game, round, isPrimary, formatId))
        return PopupManager::Confirm(Get("Confirm_FormatChange_GroupReset_Title"),
            Get("Confirm_FormatChange_GroupSize_Text"), Get("Confirm_FormatChange_Button"));
    if (FormatChoice::WouldResetTeams(round, isPrimary, formatId)
        && GameSession::GameScoringUtils::IsAnyScoresEnteredForGroup(game, GameManager::CurrentGroup()))
        return PopupManager::Confirm(
            Get("Confirm_FormatChange_Title"), Get("Confirm_FormatChange_Text"), Get("Confirm_FormatChange_Button"));
    return []() -> Task<bool> { co_return true; }();
}

}

Task<bool> ChangeFormat(bool isPrimary, Game::GameFormatConfig config)
{
    auto round = GameManager::CurrentRound();
    if (!round)
        co_return false;
    bool const isConfirmed = co_await ConfirmLosses(*round, isPrimary, config.Id);
    round = GameManager::CurrentRound();
    if (!isConfirmed || !round)
        co_return false;
    FormatChoice::Apply(*GameManager::Current(), *round, isPrimary, config);
    Hub::Publish(GameFormatChangedMessage());
    co_return true;
}

}
