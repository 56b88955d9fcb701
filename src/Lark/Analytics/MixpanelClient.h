#pragma once

#include <map>
#include <string>

#include "Lark/Analytics/DeveloperLog.h"

namespace Lark::Analytics {

// Keeps the user's profile, the properties attached to every event, and the events. All are written to the developer
// log.
class MixpanelClient {
public:
    static constexpr char ProjectToken[] = "lark-local"; // Names the project; no service knows it.

    void Initialize() { _isInitialized = true; }
    bool IsInitialized() const { return _isInitialized; }

    // Whether the user allows tracking. Survives a restart.
    bool IsTracking() const;
    void SetTracking(bool isTracking);

    void Identify(std::string const& userId);
    void Reset(); // Forgets the user and the properties of events.

    void Track(std::string const& event, DeveloperLog::Properties const& properties);
    void SetProfile(std::string const& key, std::string const& value);
    void SetProfileOnce(std::string const& key, std::string const& value); // Doesn't overwrite an existing value.

    void Register(std::string const& key, std::string const& value);
    void RegisterOnce(std::string const& key, std::string const& value);
    void Unregister(std::string const& key) { _superProperties.erase(key); }

private:
    bool _isInitialized = false;
    std::string _userId;
    DeveloperLog::Properties _profile;
    DeveloperLog::Properties _superProperties;
};

}
