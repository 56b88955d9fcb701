#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Lark/Shell/Navigation/RouteSet.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Lark/Shell/Navigation/ViewContext.h"

namespace Lark::Analytics {
class CrashReport;
}

namespace Lark::Shell {

// All navigation goes through here: Router::Next("/profile/" + id). The view has been swapped when a call returns.
// False means that the route or its view doesn't exist, and the open view stays.
class Router {
public:
    static void Init(RouteSet const& routes, Analytics::CrashReport* crashReporting, HistoryFileConfig historyFile);
    static void AddRoute(RouteObject const& route); // After those that there are.
    static void ResetAll(); // Back to no routes and no history.

    static bool Next(std::string const& rawUri, bool ignoreIfAlreadyOpen = false, bool isLatest = false);
    static bool Previous();
    static bool Latest(); // Opens the newest entry again, as if by going back.
    static bool Default(bool ignoreIfAlreadyOpen = false);
    static bool PreviousOrDefault(bool ignoreIfAlreadyOpen = false);
    static std::string const& DefaultRoute() { return State().DefaultRoute; }

    static RoutingHistory& History() { return *State().History; }

    struct RouteInfo {
        std::string Template; // Empty when no route fits.
        ViewContext Context;
    };
    static RouteInfo GetRouteInfo(std::string_view uri, bool isRefresh = false);
    static RouteInfo GetRouteInfo(HistoryItem const& item) { return GetRouteInfo(item.Uri, item.IsRefresh); }
    static bool IsValidRoute(std::string_view uri) { return FindRouteMatch(uri) != nullptr; }
    static bool IsOfSameRound(HistoryItem const& former, std::string_view uri); // True if that can't be told.
    static std::string FormatUri(std::string uri); // Without the prefixes of links to the application.

private:
    struct Route {
        RouteObject Row;
        std::vector<std::string> Parts;

        bool Match(std::vector<std::string> const& parts) const;
    };
    struct Data {
        std::vector<Route> Routes;
        std::string DefaultRoute;
        std::unique_ptr<RoutingHistory> History = std::make_unique<RoutingHistory>(HistoryFileConfig{.FileName = {}});
        Subscription CrashKeys;
    };
    static Data& State();
    static Route const* FindRouteMatch(std::string_view uri);
};

}
