#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "Core/DateTime.h"
#include "Core/EnumNames.h"
#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Lark/Api/Model/SessionData.h"
#include "Lark/Base/Services.h"

namespace Lark::Api {
class ISession;
class UserObject;
}

namespace Lark::Analytics {

// An analytics back-end.
class IAnalyticsService {
public:
    using Properties = std::map<std::string, std::string>;

    virtual ~IAnalyticsService() = default;

    virtual void Initialize() = 0;
    virtual void SetUser(Api::UserObject const& user) = 0; // The signed-in user is known or has changed.
    virtual void OnLoggedIn(int64_t userId) = 0;
    virtual void OnLoggedOut() = 0;
    virtual void SendPushToken(std::string const& provider, std::string const& id, bool isRegistered) = 0;
    virtual void SetUserProp(std::string const& key, std::string const& value) = 0;
    virtual void RegisterSuperProp(std::string const& key, std::string const& value) = 0; // For all later events.
    virtual void LogEvent(std::string const& category, Properties const& properties) = 0;
};

// A property of an event. Its value may be a text, a number, a bool, an enumeration or a time span.
struct EventProperty {
    std::string Key;
    std::string Value;

    template<typename T>
    EventProperty(std::string_view key, T const& value) : Key(key), Value(ToValue(value))
    {
    }

private:
    template<typename T>
    static std::string ToValue(T const& value)
    {
        if constexpr (std::same_as<T, bool>)
            return value ? "true" : "false";
        else if constexpr (std::convertible_to<T const&, std::string_view>)
            return std::string(std::string_view(value));
        else if constexpr (std::is_enum_v<T>)
            return EnumText(value);
        else if constexpr (std::is_arithmetic_v<T>)
            return NumberText(value);
        else if constexpr (requires { value.has_value(); })
            return value ? ToValue(*value) : std::string();
        else
            return value.ToText();
    }
    static std::string NumberText(std::integral auto value) { return std::to_string(value); }
    static std::string NumberText(double value);
};

// Sends analytics events to all back-ends, and measures how long each screen is open. Screens use it through
// Analytics.h.
class AnalyticsService final : public IAppService, public Trackable {
public:
    using Properties = std::vector<EventProperty>;

    AnalyticsService(Api::ISession& session, std::vector<std::shared_ptr<IAnalyticsService>> services);

    void Log(std::string_view category, Properties const& customData = {}); // Of equal keys the last one counts.
    void LogError(ErrorPtr const& error, Properties const& custom = {});
    void LogDebug(std::string_view category, Properties const& customData = {}); // Not logged for users in production.

    void OpenView(std::string name); // Named by its template. It is timed until the next one opens.
    void SetCurrentUser(Api::UserObject const& user);
    void SetUserProp(std::string const& key, std::string const& value);
    void RegisterSuperProp(std::string const& key, std::string const& value);
    void RegisterPushToken(std::string const& provider, std::string const& token, bool isRegistered);

    // Set by the owner of the current game. Returns whether the user is only watching it, and its id.
    std::function<std::optional<bool>()> GetSpectateState;
    std::function<int64_t()> GetCurrentEventId;

private:
    void OnAuthenticated(Api::SessionData const& session);
    void OnFocusChanged(bool hasFocus);
    void FlushCurrentView();

    std::vector<std::shared_ptr<IAnalyticsService>> _services;
    bool _isDeveloper = false;
    std::optional<std::string> _currentView; // The one being timed.
    std::string _lastViewName;
    int64_t _viewStart = 0; // Unix seconds.
    double _start = 0; // Approximately when the program started.
    Subscriptions _subscriptions;
};

}
