/*
 * Chooses the popup for a refused edit: if the error's actor is the id of a player in the event,
 * it names that golfer; otherwise the error itself is shown.
 */
#include "Lark/GameSession/Services/RefusedEdit.h"

#include "Core/StringExtensions.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::GameSession {

void TellOfRefusedEdit(Game::EventBase const& event, ErrorPtr const& error)
{
    using Texts::ScriptLocalization::Get;
    auto const player = error ? event.GetPlayer(StringExtensions::AsLong(error->Actor)) : nullptr;
    if (player)
        Shell::PopupManager::Error(
            Get("PlayerNotAdded_Title", "", Texts::Outside(player->FullName())), Get("PlayerNotAdded_Text"));
    else
        Shell::PopupManager::Error(error);
}

}
