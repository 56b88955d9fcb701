#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Analytics/FirebaseService.h"
#include "Lark/Base/Services.h"

namespace Lark::Settings {

// Which variant of a test this device shows. A developer's choice comes first, then the fetched value, then the default.
class ABTestManager final : public IAppService, public Trackable {
public:
    using Values = std::map<std::string, std::string, std::less<>>;

    // The action runs once the first values have come.
    ABTestManager(Analytics::FirebaseService& firebase, Values defaults, std::function<void()> runPostInit = {});

    Values Defaults; // All tests that there are.

    std::string GetString(std::string_view key) const;
    int64_t GetLong(std::string_view key) const;
    int GetInt(std::string_view key) const { return int(GetLong(key)); }
    double GetDouble(std::string_view key) const;
    float GetFloat(std::string_view key) const { return float(GetDouble(key)); }
    bool GetBool(std::string_view key) const;

    void AddOverride(std::string_view key, std::string_view value); // Until the program ends.

    void SendAbAnalytics(std::string eventName);

private:
    Task<> Initialize();

    Analytics::FirebaseService& _firebase;
    std::function<void()> _runPostInit;
    Values _fetched;
    Values _overrides;
    std::vector<std::string> _eventQueue;
    Subscription _initialized;
};

}
