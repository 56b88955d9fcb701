#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "Core/DateTime.h"
#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Latest.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"

// The platform that serves the remote configuration: the local server, or whichever server is in use.
namespace Lark::Settings::OnlineServices {

// Initialises the platform, retrying as long as it takes. Nothing is requested from it before that.
class Core final : public IAppService, public Trackable {
public:
    using ErrorHandler = std::function<void(ErrorPtr const&)>;

    // The handler gets one error each time the number of consecutive failures reaches the limit.
    Core(TimeSpan retryRate, int retryLimit, ErrorHandler onError);

    void Run();
    bool IsReadyToUse() const { return _isSignedIn; }

private:
    Task<> SignIn();

    TimeSpan _retryRate;
    int _retryLimit;
    ErrorHandler _onError;
    bool _isSignedIn = false;
};

enum class ConfigRequestStatus { None = 0, Failed = 1, Success = 2, Pending = 3 };

// Fetches the values of one environment and holds them until the next ones have come.
class RemoteConfigClient final : public Trackable {
public:
    Event<ConfigRequestStatus> OnFetchCompleted;

    // Discards the result of a running fetch for the previous environment.
    void SetEnvironmentId(std::string id);
    ConfigRequestStatus RequestStatus() const { return _status; }
    Task<> Fetch(std::string countryCode);

    std::string const& HeldEnvironmentId() const { return _heldEnvironmentId; }
    std::string const* Find(std::string_view key) const; // Null for an absent key.

private:
    Task<> Apply(Task<Result<std::map<std::string, std::string>>> request);

    std::string _environmentId;
    Latest _fetches;
    ConfigRequestStatus _status = ConfigRequestStatus::None;
    std::string _heldEnvironmentId;
    std::map<std::string, std::string, std::less<>> _values;
};

}
