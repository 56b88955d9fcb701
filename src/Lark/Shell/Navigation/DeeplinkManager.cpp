/*
 * Takes links from the device and from tapped pushes, holds one until it can be opened, and leads
 * the user to what it names. Both ways lead to TryProcessPending, which waits for a valid session
 * and a ready application, and runs again after the services have refreshed. OpenView then decodes
 * a shared code, asks the resolvers, and hands foreign schemes to URL::Open. What is left becomes
 * a route for Overlays::LeaveFor or, failing that, for the openers. Links pass through
 * WithoutSecrets before they are logged or raised in an event.
 */
#include "Lark/Shell/Navigation/DeeplinkManager.h"

#include <algorithm>

#include "Core/DebugUtils.h"
#include "Core/Format.h"
#include "Core/Log.h"
#include "Core/QueryUtils.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Device/Links.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Shell {

using URL::WithoutSecrets;

namespace {

constexpr std::string_view OwnScheme = "corvelapp";

// "mailto" of "mailto:maja@lark.golf". Empty when the text is no link.
std::string_view SchemeOf(std::string_view link)
{
    // The result is empty without a colon, as in "profile/42", and also when a character before it
    // can't be in a scheme, such as the space in "see here: x".
    auto const end = link.find(':');
    auto const scheme = link.substr(0, end == std::string_view::npos ? 0 : end);
    bool const isValid = std::ranges::all_of(scheme, [](unsigned char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '+' || c == '-'
            || c == '.';
    });
    return isValid ? scheme : std::string_view();
}

// A link may announce an achievement that the cached list doesn't have yet.
void NoteAchievement(std::string const& link)
{
    if (link.find("achievement") != std::string::npos)
        Happenings::Report(Happening::Achievement);
}

std::string Find(std::map<std::string, std::string> const& data, char const* key)
{
    auto const found = data.find(key);
    return found == data.end() || Text::IsBlank(found->second) ? std::string() : found->second;
}

}

DeeplinkManager::DeeplinkManager(Api::ISession& session, AppManager& appManager)
    : _session(session), _appManager(appManager)
{
}

void DeeplinkManager::StartService()
{
    Log::Info("DeeplinkManager::Setup");
    auto& links = Device::Links::Get();
    _subscriptions += links.OnLinkOpened.Add([this](std::string const& link) { OnDeeplink(link); });
    _subscriptions += _appManager.OnServicesRefreshed.Add([this] { TaskUtils::Forget(OnServicesRefreshed()); });
    // The launch link is emptied as it is taken, so that it can't be opened a second time.
    OnDeeplink(std::exchange(links.LaunchLink, {}));
}

void DeeplinkManager::OnDeeplink(std::string link)
{
    // The first link wins. Processing runs even when the new one is empty, since a push id may
    // wait without a link.
    if (_pendingDeeplink.empty())
        _pendingDeeplink = std::move(link);
    else if (!link.empty())
        Log::Info("DeeplinkManager::OnDeeplink: Ignore deeplink [" + WithoutSecrets(link)
            + "], since we have another one already pending: [" + WithoutSecrets(_pendingDeeplink) + "]");
    TryProcessPending();
}

void DeeplinkManager::OnPushReceived(bool isLaunch, std::map<std::string, std::string> const& data)
{
    auto logged = data;
    for (auto& [key, value] : logged)
        value = WithoutSecrets(value);
    DebugUtils::Dump(logged, Format::Text("DeeplinkManager::OnPushReceived: Is launch: {0}", isLaunch));
    if (!isLaunch)
        return;
    Log::Info("DeeplinkManager::OnPushReceived: User data count: " + std::to_string(data.size()));
    if (auto const type = Find(data, "notificationType"); !type.empty())
        OnPushOpened(type);
    // Set before OnDeeplink, which then handles the link and the id in one pass. Unlike a link, a
    // newer id replaces a waiting one.
    if (auto const id = Find(data, "inAppNotificationId"); !id.empty())
        _pendingPushId = id;
    OnDeeplink(Find(data, "deeplink"));
}

Task<> DeeplinkManager::OnServicesRefreshed()
{
    co_await TaskUtils::SafeDelay(100);
    TryProcessPending();
}

void DeeplinkManager::TryProcessPending()
{
    if (_pendingDeeplink.empty() && _pendingPushId.empty())
        return;
    Log::Info("DeeplinkManager::TryProcess: Pending Deeplink: " + WithoutSecrets(_pendingDeeplink)
        + " Pending Push ID: " + _pendingPushId);
    if (!_session.Data().IsValid())
        return Log::Info("DeeplinkManager::TryProcess: Invalid session.");
    if (!_appManager.IsAppReady())
        return Log::Info("DeeplinkManager::TryProcess: AppManager not ready.");
    // Emptied before anything is opened, so that a link arriving from now on isn't refused and
    // this one isn't opened twice.
    if (auto const link = std::exchange(_pendingDeeplink, {}); !link.empty()) {
        if (SchemeOf(link).empty()) {
            Log::Warning("Not a link: " + WithoutSecrets(link));
            OnInvalidDeeplink(WithoutSecrets(link));
            PopupManager::Error(Error::DeeplinkInvalid());
        } else {
            OnDeeplinkOpened(WithoutSecrets(link));
            TaskUtils::Forget(OpenView(link));
        }
    }
    if (auto const id = std::exchange(_pendingPushId, {}); !id.empty())
        OnNotificationOpened(id);
}

Task<> DeeplinkManager::OpenView(std::string link)
{
    NoteAchievement(link);
    // Remembered before the first wait, to tell further down whether the user has moved on.
    auto const page = Router::History().GetLatestEntry().Uri;
    // What is shared has a code: "https://lark.links.corvel.example?adj_t=profile&ref=abc".
    auto const code = link.find("adj") == std::string::npos ? std::string() : Find(QueryUtils::ParseQuery(link), "ref");
    if (!code.empty() && GetDecodedLink) {
        auto const decoded = co_await GetDecodedLink(code);
        if (decoded.HasError())
            co_return PopupManager::Error(decoded.Error());
        auto const scheme = SchemeOf(link);
        link = std::string(scheme == "https" ? OwnScheme : scheme) + "://" + decoded.Value();
        NoteAchievement(link);
    }
    // A copy, because a resolver added during the wait could move the vector's elements under the
    // loop.
    auto const resolvers = _resolvers;
    for (auto const& resolver : resolvers) {
        // The first resolver that returns a task settles the link; the others aren't asked about
        // its result.
        if (auto const resolving = resolver(link)) {
            auto const resolved = co_await *resolving;
            link = resolved;
            break;
        }
    }
    auto const scheme = SchemeOf(link);
    if (scheme.empty())
        co_return;
    if (!scheme.starts_with(OwnScheme)) {
        URL::Open(link);
        co_return;
    }
    auto const query = QueryUtils::ParseQuery(link);
    auto path = std::string_view(link).substr(scheme.size() + 1);
    path = path.substr(0, path.find_first_of("?#"));
    path.remove_prefix(std::min(path.find_first_not_of('/'), path.size()));
    auto const route = path.empty() ? std::string() : "/" + std::string(path);
    Log::Info("DeeplinkManager::OpenView: " + WithoutSecrets(link) + " [" + WithoutSecrets(route) + "]");
    if (route.empty())
        co_return;
    // On a slow network the golfer may have begun a round meanwhile, which another one would replace.
    using Texts::ScriptLocalization::Get;
    if (auto const& open = Router::History().GetLatestEntry(); open.IsGameView && open.Uri != page
        && !co_await PopupManager::Confirm(
            Get("Link_Late_Title"), Get("Link_Late_Text"), Get("Link_Open"), Get("Social_NotNow")))
        co_return;
    if (Overlays::LeaveFor(route)) {
        Log::Info("DeeplinkManager::OpenView: Route found");
        co_return;
    }
    // Reached only when LeaveFor hasn't opened the route. The first opener that returns true ends
    // the search.
    for (auto const& opener : _openers) {
        if (opener(route, query))
            co_return;
    }
    Log::Info("Nothing opens the link " + WithoutSecrets(link));
    PopupManager::Error(Error::DeeplinkInvalid());
}

}
