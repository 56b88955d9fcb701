#include "Lark/Tournaments/Screens/EventScreens.h"

#include "Core/Format.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Tournaments::EventScreens {

using Shell::Router;

void Report(ErrorPtr const& error, std::string_view source)
{
    if (!error)
        return;
    error->DebugLog(std::string(source) + ": ");
    Services::Need<GameSession::GameService>().Analytics.Error(error, {{"source", std::string(source)}});
}

void ShowAndReport(ErrorPtr const& error, std::string_view source)
{
    Report(error, source);
    Shell::PopupManager::Error(error);
}

void GoBack()
{
    bool const staysInGame = Router::History().GetPreviousEntry().IsGameView;
    Router::PreviousOrDefault();
    if (!staysInGame)
        GameSession::GameManager::Clear();
}

std::string RoundTitle(int64_t order)
{
    auto const word = Texts::ScriptLocalization::Get("Round");
    return order < 1 ? word : Format::Text("{0} {1}", word, order);
}

}
