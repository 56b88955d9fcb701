/*
 * Carries out the back key. HandleBack asks what may lie over the page first and stops at the
 * first that takes the key. Only then does it go back, and HandleCorvel lets a round decide before
 * the history does. When that returns false there is nowhere to go back to, and Quit leaves the
 * application.
 */
#include "Lark/Shell/Navigation/EscapeButtonHandler.h"

#include "Core/ViewInterfaces.h"
#include "Device/Lifecycle.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/Navigation/IRoundNavigation.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Overlays/PopupWindow.h"
#include "Lark/Shell/Prompts/MaintenanceView.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/Prompts/UpdateOverlay.h"
#include "Stage/Input/Input.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

namespace {

constexpr char HomeRoute[] = "/landingpage";
constexpr char SignInRoute[] = "/main";

void GoHome()
{
    Router::History().Clear(/*keepLatest=*/false);
    Router::Next(HomeRoute);
}

// From the steps that set a round up, straight into it: there is no way back to them.
bool HasJustBeenSetUp(HistoryItem const& previous, HistoryItem const& latest)
{
    bool const isSetup = previous.Uri == "/coursesetup/wizard" || previous.Uri == "/gamesetup/wizard"
        || previous.Uri == "/groupmanagement/wizard";
    return isSetup && latest.IsGamePlayView && Router::IsOfSameRound(previous, latest.Uri);
}

// Back inside a round. False when it is like everywhere else.
bool LeaveGameView(
    IRoundNavigation& round, bool isEnterScoreView, HistoryItem const& previous, HistoryItem const& latest)
{
    // Tested before the next case: on "/enterscore/7" with an empty previous route, the round is
    // asked to let the user leave, rather than to route to the score entry again.
    if ((latest.Uri.empty() && isEnterScoreView) || latest.Uri.starts_with("/enterscore/")
        || HasJustBeenSetUp(previous, latest)) {
        round.TryLeaveGame();
        return true;
    }
    if (!latest.Uri.empty() && previous.Uri.empty()) {
        round.RouteToEnterScore();
        return true;
    }
    // Here the game is deselected without a question, and before the former page opens.
    if (!previous.IsGameView && (previous.Uri == "/feed" || round.IsWatching())) {
        round.ClearGame();
        Router::PreviousOrDefault();
        return true;
    }
    return false;
}

}

void EscapeButtonHandler::OnEnable() { _back = GetScene().GetInput().OnBack.Add(HandleBack); }

void EscapeButtonHandler::HandleBack()
{
    // A forced update swallows the key, so that nothing beneath it is closed or left.
    if (Shell::UpdateOverlay::IsForcedUpdate())
        return;
    if (PopupManager::IsOpen())
        return PopupManager::Hide();
    if (MaintenanceView::IsShown())
        return Quit();
    if (CloseDeveloperMenu && CloseDeveloperMenu())
        return;
    if (auto const popup = PopupWindow::CurrentPopup()) // And not what lies below it.
        return PoolingSystem::Release(popup);
    if (Overlays::CloseNewest())
        return;
    auto const view = RouteViewController::CurrentView();
    if (view && Overlays::AskToClose(*view->GetNode()))
        return;
    // RouteViewController has taken the entry of such a view out of the history. The latest entry
    // is therefore not its own, and HandleCorvel would judge by the wrong page.
    if (view && !view->Properties.History) {
        if (!Router::Previous())
            GoHome();
    } else if (!HandleCorvel(Router::History().GetPreviousEntry(), Router::History().GetLatestEntry())) {
        Quit();
    }
    // A loading indicator of the former view goes only if the key has really led away from that
    // view.
    if (view != RouteViewController::CurrentView())
        LoadingIndicator::HideFor(view);
}

bool EscapeButtonHandler::HandleCorvel(HistoryItem const& previous, HistoryItem const& latest)
{
    auto const view = RouteViewController::CurrentView();
    if (!view || latest.Uri == HomeRoute || latest.Uri == SignInRoute)
        return false;
    auto const round = Services::Get<IRoundNavigation>();
    if (round && round->IsGameView(*view) && LeaveGameView(*round, round->IsEnterScoreView(*view), previous, latest))
        return true;
    if (Router::History().Count() > 1 && Router::Previous())
        return true;
    // Reached when there is a single entry or going back has failed. A previous route such as
    // "/feed" then counts as the end, while an empty one leads home.
    if (previous.Uri.starts_with('/'))
        return false;
    GoHome();
    return true;
}

void EscapeButtonHandler::Quit()
{
    auto& lifecycle = Device::Lifecycle::Get();
    // Moving to the background is preferred to quitting wherever that function is set.
    if (lifecycle.MoveToBack)
        lifecycle.MoveToBack();
    else
        lifecycle.OnQuitRequested();
}

static ComponentType const Registered = ComponentType::Add<EscapeButtonHandler>("EscapeButtonHandler");

}
