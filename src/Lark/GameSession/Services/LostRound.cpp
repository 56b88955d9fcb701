/*
 * Takes the user out of a round that is no longer theirs and shows an error popup with the reason.
 * LeaveRound goes home first and tells afterwards, so the popup opens when the round's overlays
 * have been left and the game is cleared.
 */
#include "Lark/GameSession/Services/LostRound.h"

#include <cstddef>
#include <utility>

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::GameSession {

void Tell(LostRound reason)
{
    // A new reason needs its row at the same place as in the enum, whose number is the index:
    // Closed is 2 and gets GameUnavailable.
    static constexpr std::pair<char const*, char const*> texts[] = {
        // In the order of LostRound.
        {"GameNoLongerAvailable", "LooksLikeThisGameHasBeenDeleted"},
        {"RoundDeleted_Title", "RoundDeleted_FromTournament"},
        {"GameUnavailable", "Error_Popup_GameUnavailable_Description"},
        {"PlayerRemoved_Title", "PlayerRemoved_Text"},
        {"RoundWithdrawn_Title", "RoundWithdrawn_Text"},
        {"RoundEnded_Title", "RoundEnded_Text"},
    };
    auto const& [title, text] = texts[std::size_t(reason)];
    Shell::PopupManager::Error(Texts::ScriptLocalization::Get(title), Texts::ScriptLocalization::Get(text));
}

void GoHome()
{
    Shell::Router::History().Clear(/*keepLatest=*/false);
    Shell::Overlays::LeaveFor("/landingpage");
    Services::Need<GameService>().RvBService.Clear();
    GameManager::Clear();
}

void LeaveRound(LostRound reason)
{
    GoHome();
    Tell(reason);
}

}
