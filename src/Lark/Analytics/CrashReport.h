#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "Core/Event.h"
#include "Lark/Base/Services.h"

namespace Lark::Api {
class ISession;
struct SessionData;
}

namespace Lark::Analytics {

class FirebaseService;

// The content of crash reports: keys that describe the application's state, and the errors that came before. The keys
// are kept for the system's reports, and also written to the developer log once it is ready.
class CrashReport : public IAppService {
public:
    static constexpr char Build[] = "build";
    static constexpr char Server[] = "server";
    static constexpr char PreviousView[] = "previous-view";
    static constexpr char CurrentView[] = "current-view";
    static constexpr char PreviousViewRoute[] = "previous-view-route";
    static constexpr char CurrentViewRoute[] = "current-view-route";
    static constexpr char IsEditor[] = "is-editor";
    static constexpr char Country[] = "country";
    static constexpr char LowMemoryWarningCount[] = "low-memory-count";
    static constexpr char EmptyDefaultValue[] = "-";

    CrashReport() = default; // Without a log.
    CrashReport(Api::ISession& session, FirebaseService& firebase, int buildNumber);

    void Set(std::string_view key, std::string_view value);
    static std::string Get(std::string_view key); // "-" for none.

    void SetServer(std::string_view server) { Set(Server, server); }
    void SetCountry(std::string_view country) { Set(Country, country); }
    // What was current becomes the previous. Numbers of the route are masked.
    void SetViewAndRoute(std::string_view view, std::string_view route);
    void SetUserId(std::string_view userId);

    void LogBreadcrumb(std::string_view message);
    void LogException(std::exception_ptr const& exception); // Into the program's own log too.
    void LogError(std::string_view error);

private:
    void InitializeCrashlytics();
    void OnAuthenticated(Api::SessionData const& session);
    void Write(std::string_view text) const; // Nothing before the log is ready.

    Api::ISession* _session = nullptr;
    FirebaseService* _firebase = nullptr;
    Subscriptions _subscriptions;
};

}
