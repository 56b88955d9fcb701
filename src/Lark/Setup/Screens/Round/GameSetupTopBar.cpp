/*
 * Drives the bar at the head of the set-up pages: which buttons it shows, and what going back,
 * saving and sharing do. The saving and sharing work sits in static methods that need no bar
 * instance, so a view can leave by the same path as the bar's own button, with its own log prefix.
 * The game is read from GameManager at the moment of the tap; the bar keeps no copy of it.
 */
#include "Lark/Setup/Screens/Round/GameSetupTopBar.h"

#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameSharingUtils.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using namespace GameSession;
using Shell::Router;

namespace {

// The prefix is taken by value because the coroutine can still be waiting for Exit after its
// caller has returned. An error is logged and goes no further.
Task<> Leave(std::string logPrefix)
{
    if (auto const error = co_await GameManager::Exit({.RouteToLandingPage = true, .ForceRefreshTheGame = true}))
        error->DebugLog(logPrefix);
}

}

void GameSetupTopBar::Setup(bool showBackButton, bool showSaveButton)
{
    _backButton->SetActive(showBackButton);
    _title->SetMargins({.Left = showBackButton ? 0.f : 36.f}); // Without the button it begins at the page's margin.
    _saveButton->SetActive(showSaveButton);
}

void GameSetupTopBar::SaveAndLeave(std::string logPrefix)
{
    if (GameManager::IsEditing())
        Router::PreviousOrDefault();
    else
        TaskUtils::Forget(Leave(std::move(logPrefix)));
}

void GameSetupTopBar::ShareGameCodes()
{
    auto const codes = GameSharingUtils::GetGameCodes(GameManager::Current());
    // Both codes go into the route below, so one missing is enough to stop here.
    if (codes.GameCode.empty() || codes.ViewCode.empty()) { // The server gives them, and doesn't know the game yet.
        Shell::PopupManager::Ok(Texts::ScriptLocalization::Get("GameSetup_NoCodes_Title"),
            Texts::ScriptLocalization::Get("GameSetup_NoCodes_Text"));
        return;
    }
    Router::Next("/gamesetup/sharegame/" + codes.GameCode + "/" + codes.ViewCode);
}

void GameSetupTopBar::OnClick_Back() { Router::PreviousOrDefault(); }

MemberTable const& GameSetupTopBar::Members()
{
    static auto const table = MemberTable::Of<GameSetupTopBar>({
        Field<&GameSetupTopBar::_backButton>(),
        Field<&GameSetupTopBar::_title>(),
        Field<&GameSetupTopBar::_saveButton>(),
        Handler<&GameSetupTopBar::OnClick_Back>(),
        Handler<&GameSetupTopBar::OnClick_SaveAndLeave>(),
        Handler<&GameSetupTopBar::OnClick_ShareGameCodes>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GameSetupTopBar>("GameSetupTopBar");

}
