#pragma once

#include <string>

#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Analytics {
class CrashReport;
}

namespace Lark::Shell {

class AppCanvas;
class PerformanceManager;

// Shows the view of the latest route. Used by the router; screens only use it to look up existing views.
class RouteViewController {
public:
    static constexpr char ViewTag[] = "AppCanvasItem"; // What belongs to the canvas itself. All else is an overlay.

    static void Init(AppCanvas* canvas, PerformanceManager* performanceManager, Analytics::CrashReport* crashReport);
    static void ResetAll();

    static ViewBase* CurrentView() { return State().Current.Get(); }
    // The view of a template, else the first one of this type that was ever opened, else null.
    template<typename T>
    static T* GetActivatedView(std::string_view templatePath = {})
    {
        T* first = nullptr;
        for (auto const& [path, handle] : State().Views) {
            auto const view = dynamic_cast<T*>(handle.Get());
            if (view && path == templatePath)
                return view;
            first = first ? first : view;
        }
        return first;
    }
    static void ReopenView(); // Calls the open view's OnOpen again.
    // The open view works on the current game from now on, and finds it again when the user comes back to it. That is so
    // for each view that opens; call it after loading another game for the same view.
    static void KeepGame();
    static void OnLanguageChanged(); // Tells the open view.

private:
    struct Data {
        Handle<AppCanvas> Canvas;
        Shell::PerformanceManager* PerformanceManager = nullptr;
        Analytics::CrashReport* CrashReport = nullptr;
        std::vector<std::pair<std::string, Handle<ViewBase>>> Views; // By template.
        Handle<ViewBase> Current;
        Subscription HistoryUpdates;
    };
    static Data& State();

    static void OnHistoryUpdated(HistoryItem const& item, bool isPrevious);
    static bool SwapView(HistoryItem const& route, bool isPrevious);
    static ViewBase* FindOrCreateView(std::string const& templatePath, std::string const& uri);
    template<typename Hook>
    static void Guard(Hook const& hook); // Reports what it throws.
};

}
