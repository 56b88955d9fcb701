/*
 * Shows the view that belongs to the latest route. Init subscribes to the router's history, and
 * each update goes to SwapView, which closes the old view, finds or creates the new one by its
 * template, and opens it. If that fails, OnHistoryUpdated falls back to an earlier entry or the
 * default route. The hooks of a view may throw or navigate themselves, so they run in Guard, and
 * the state is checked again after opening.
 */
#include "Lark/Shell/Navigation/RouteViewController.h"

#include "Core/Log.h"
#include "Core/UnhandledExceptions.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/PerformanceManager.h"
#include "Lark/Shell/Navigation/IRoundNavigation.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Stage/Templates/Template.h"

namespace Lark::Shell {

using namespace Stage;

RouteViewController::Data& RouteViewController::State()
{
    static Data data;
    return data;
}

void RouteViewController::ResetAll()
{
    PageWaits().Cancel();
    State() = {};
}

void RouteViewController::Init(
    AppCanvas* canvas, PerformanceManager* performanceManager, Analytics::CrashReport* crashReport)
{
    auto& state = State();
    state.Canvas = canvas;
    state.PerformanceManager = performanceManager;
    state.CrashReport = crashReport;
    state.HistoryUpdates = Router::History().OnHistoryUpdated.Add(OnHistoryUpdated);
}

void RouteViewController::OnHistoryUpdated(HistoryItem const& item, bool isPrevious)
{
    if (SwapView(item, isPrevious))
        return;
    // The view below, rather than an empty screen. What a former version has saved may name views that are gone.
    auto& history = Router::History();
    // A copy, as the item may belong to the entry that is removed next.
    auto const failed = item.Uri;
    if (history.GetLatestEntry().Uri == failed)
        history.RemoveLatest();
    // Drops entries from the newest on until one can be opened.
    while (history.HasHistory() && !Router::Latest())
        history.RemoveLatest();
    // A default route that has itself failed isn't tried again, which would go round in circles.
    if (!CurrentView() && failed != Router::DefaultRoute())
        Router::Default();
}

bool RouteViewController::SwapView(HistoryItem const& route, bool isPrevious)
{
    auto& state = State();
    auto const uri = route.Uri; // The hooks may open other routes.
    auto const info = Router::GetRouteInfo(route);
    // Current is empty while the old view closes, so CurrentView gives its hooks no view.
    if (auto const old = std::exchange(state.Current, {})) {
        if (state.PerformanceManager)
            state.PerformanceManager->UnregisterLimiter(old.Get());
        Guard([&] {
            // A refresh shows the same page again, so its waits and menus stay.
            if (!route.IsRefresh) {
                PageWaits().Cancel();
                Overlays::CloseMenus();
            }
            old->PreClose();
            old->OnClose(isPrevious);
        });
        // Outside the guard, so that the old view is switched off even when one of its hooks has
        // thrown.
        old->ToggleComponents(false);
    }
    // The game is gone and the user has been led home. That counts as success, since a false would
    // start the fallback over the page now open.
    if (isPrevious && route.Game && !route.Game->Reopen())
        return true;
    Handle<ViewBase> const view = FindOrCreateView(info.Template, uri);
    if (!view || !state.Canvas)
        return false;
    state.Current = view;
    Guard([&] { view->PreOpen(info.Context); }); // It may choose its bottom bar.
    state.Canvas->SetupForView(view.Get(), info.Context, uri);
    state.Canvas->SetupViewOffsets(view.Get());
    // The entry goes once the view is set up, so that going back never returns to it.
    // EscapeButtonHandler relies on this.
    if (!view->Properties.History)
        Router::History().RemoveLatest();
    KeepGame();
    if (view->Properties.DisableFPSLimit && state.PerformanceManager)
        state.PerformanceManager->RegisterLimiter(view.Get());
    Guard([&] { view->Open(info.Context, isPrevious); });
    // The newer route has set up its own view by now, and switching this one on would show both.
    if (state.Current != view) // It has gone on to another route.
        return true;
    view->ToggleComponents(true);
    view->GetNode()->SetActive(true);
    return true;
}

ViewBase* RouteViewController::FindOrCreateView(std::string const& templatePath, std::string const& uri)
{
    auto& state = State();
    // There is one view for each template: "/profile/1" and "/profile/2" share an instance if
    // their route names the same one, so a view must take its content from the context each time
    // it opens.
    for (auto const& [path, view] : state.Views) {
        if (path == templatePath)
            return view.Get();
    }
    auto const view = state.Canvas && Templates::Exists(templatePath)
        ? Templates::Instantiate<ViewBase>(templatePath, state.Canvas->GetNode())
        : nullptr;
    if (!view) {
        Log::Error("No resource found for route: " + uri + ", prefab: " + templatePath);
        return nullptr;
    }
    view->GetNode()->SetName(uri);
    // Without this tag Overlays::FindOpen would take the view for an overlay and close it.
    view->GetNode()->SetTag(ViewTag);
    view->GetNode()->SetAsFirstSibling(); // Below what lies over the former view.
    view->GetNode()->SetActive(true);
    state.Views.emplace_back(templatePath, view);
    return view;
}

void RouteViewController::KeepGame()
{
    auto const round = Services::Get<IRoundNavigation>();
    // A view without history is left out, because the latest entry belongs to another page and
    // would get the wrong game.
    if (auto const view = CurrentView(); round && view && view->Properties.History)
        Router::History().KeepGame(round->OpenGame(*view));
}

void RouteViewController::ReopenView()
{
    // Runs the opening hook again with the context that the view already has, without closing it
    // or touching the history.
    if (auto const view = CurrentView())
        view->OnOpen(view->ViewContext(), false);
}

void RouteViewController::OnLanguageChanged()
{
    if (auto const view = State().Current)
        Guard([&] { view->OnLanguageChanged(); });
}

template<typename Hook>
void RouteViewController::Guard(Hook const& hook)
{
    // Whatever the hook throws ends here, so that a faulty view can't stop the navigation halfway.
    // The rest of that hook is skipped: if PreClose throws, OnClose doesn't run.
    try {
        hook();
    } catch (...) {
        if (auto const crashReport = State().CrashReport)
            crashReport->LogException(std::current_exception());
        else
            LogException("A view");
    }
}

}
