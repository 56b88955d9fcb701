/*
 * Turns the text of a route into a template with its parameters and passes both to the history,
 * whose event tells the listeners about the move. Routes are split at their slashes when added,
 * and a text is split the same way and compared with them in order. All state sits in one object
 * that Init fills and ResetAll replaces. Init clears the table, so further routes have to be added
 * after it.
 */
#include "Lark/Shell/Navigation/Router.h"

#include <algorithm>

#include "Core/Log.h"
#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Shell/Navigation/IRoundNavigation.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Stage/Templates/Template.h"

namespace Lark::Shell {

namespace {

// An empty text still gives one empty part, so Match can read the first part without a check.
// "/profile/7" gives "", "profile" and "7", and a slash at the end gives an empty last part.
std::vector<std::string> Split(std::string_view uri)
{
    std::vector<std::string> parts;
    for (size_t start = 0; start <= uri.size();) {
        auto const end = std::min(uri.find('/', start), uri.size());
        parts.emplace_back(uri.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

// Empty text is refused, so "/profile/" doesn't fit "/profile/:id".
bool IsParameterValue(std::string_view text)
{
    return !text.empty() && std::ranges::all_of(text, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_'
            || c == '.';
    });
}

void Remove(std::string& text, std::string_view part)
{
    for (size_t at = 0; (at = text.find(part, at)) != std::string::npos;)
        text.erase(at, part.size());
}

}

Router::Data& Router::State()
{
    static Data data;
    return data;
}

void Router::ResetAll() { State() = {}; }

void Router::Init(RouteSet const& routes, Analytics::CrashReport* crashReporting, HistoryFileConfig historyFile)
{
    auto& state = State();
    state.History = std::make_unique<RoutingHistory>(std::move(historyFile));
    state.Routes.clear();
    for (auto const& row : routes.Routes)
        AddRoute(row);
    // A default that is no row's path is passed over and the former value stays, at first an empty
    // one, which Next refuses.
    if (std::ranges::find(routes.Routes, routes.DefaultRoute, &RouteObject::Path) != routes.Routes.end())
        state.DefaultRoute = routes.DefaultRoute;
    if (crashReporting) {
        state.CrashKeys = History().OnHistoryUpdated.Add([crashReporting](HistoryItem const& item, bool) {
            auto const info = GetRouteInfo(item.Uri);
            // The codes of a game are secrets.
            bool const hasCode = info.Context.RouteParams.contains("viewcode");
            // The row's pattern is sent instead of the route then. The match can't be null here,
            // since the parameter came from the same search.
            crashReporting->SetViewAndRoute(info.Template, hasCode ? FindRouteMatch(item.Uri)->Row.Path : item.Uri);
        });
    }
}

// The first match wins, so a route added later is hidden by an earlier one that fits the same
// text: "/a/:id" takes "/a/new" as well.
void Router::AddRoute(RouteObject const& route) { State().Routes.push_back({route, Split(route.Path)}); }

bool Router::Next(std::string const& rawUri, bool ignoreIfAlreadyOpen, bool isLatest)
{
    auto const uri = FormatUri(rawUri);
    // A copy, so it stays usable after RemoveLatest below.
    auto const latest = History().GetLatestEntry();
    if (uri.empty() || (ignoreIfAlreadyOpen && latest.Uri == uri))
        return false;
    auto const info = GetRouteInfo(uri);
    if (info.Template.empty())
        return false;
    // Tested before the history is touched, so that a missing template leaves the stack as it was.
    if (!Stage::Templates::Exists(info.Template)) {
        Log::Error("No resource found for route: " + uri + ", prefab: " + info.Template);
        return false;
    }
    // Play views of one round replace each other: with home and one play view on the stack,
    // opening another leaves home and the new one, and going back leaves the round.
    if (latest.IsGamePlayView && info.Context.IsGamePlayView && IsOfSameRound(latest, uri))
        History().RemoveLatest();
    History().Next(uri, info.Context, isLatest);
    return true;
}

bool Router::Previous()
{
    // A view that keeps no history has left the stack when it was opened.
    auto const view = RouteViewController::CurrentView();
    if (!view || !view->Properties.History)
        return Latest();
    // The history removes the newest entry before it looks for another, so the count is tested
    // first. With a single entry nothing changes, and PreviousOrDefault goes on to the default.
    return History().Count() >= 2 && History().Previous();
}

bool Router::Latest()
{
    return History().HasHistory()
        && Next(History().GetLatestEntry().Uri, /*ignoreIfAlreadyOpen=*/false, /*isLatest=*/true);
}

bool Router::Default(bool ignoreIfAlreadyOpen) { return Next(State().DefaultRoute, ignoreIfAlreadyOpen); }

bool Router::PreviousOrDefault(bool ignoreIfAlreadyOpen) { return Previous() || Default(ignoreIfAlreadyOpen); }

Router::RouteInfo Router::GetRouteInfo(std::string_view uri, bool isRefresh)
{
    auto const route = FindRouteMatch(uri);
    if (!route)
        return {};
    auto const& row = route->Row;
    RouteInfo info{row.Template, {{}, isRefresh, row.IsGameView, row.IsGamePlayView, row.IsRestorable}};
    auto const parts = Split(uri);
    // Match has made sure that both lists are equally long. The pattern ":id" against "7" stores
    // "7" under "id".
    for (size_t i = 0; i < parts.size(); ++i) {
        if (route->Parts[i].starts_with(':'))
            info.Context.RouteParams.emplace(route->Parts[i].substr(1), parts[i]);
    }
    return info;
}

bool Router::IsOfSameRound(HistoryItem const& former, std::string_view uri)
{
    auto const context = GetRouteInfo(uri).Context;
    bool const namesGame = context.RouteParams.contains("roundid") || context.RouteParams.contains("viewcode");
    return !former.Game || !namesGame
        || former.Game->HasRound(StringExtensions::AsLong(context.GetParamOrDefault("roundid")));
}

// "/larkmain/profile/7" becomes "/profile/7". A bare "/larkmain" becomes empty, which Next
// refuses.
std::string Router::FormatUri(std::string uri)
{
    Remove(uri, "/larkmain");
    Remove(uri, "/larkgame");
    return uri;
}

// The pointer leads into the table and is valid only until a route is added or the table is
// cleared.
Router::Route const* Router::FindRouteMatch(std::string_view uri)
{
    auto const parts = Split(uri);
    auto const& routes = State().Routes;
    auto const found = std::ranges::find_if(routes, [&](Route const& route) { return route.Match(parts); });
    return uri.empty() || found == routes.end() ? nullptr : &*found;
}

bool Router::Route::Match(std::vector<std::string> const& parts) const
{
    // The first part only has to end like the pattern's. A pattern that starts with a slash has an
    // empty first part, so "x:/profile/7" fits "/profile/:id" too.
    if (parts.size() != Parts.size() || !parts[0].ends_with(Parts[0]))
        return false;
    for (size_t i = 1; i < parts.size(); ++i) {
        if (Parts[i].starts_with(':') ? !IsParameterValue(parts[i]) : parts[i] != Parts[i])
            return false;
    }
    return true;
}

}
