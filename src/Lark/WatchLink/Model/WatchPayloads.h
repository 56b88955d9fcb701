#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "Core/JsonValue.h"
#include "Core/Record.h"
#include "Lark/Api/Model/SessionData.h"

// What phone and watch tell each other.
namespace Lark::WatchLink {

namespace WatchServiceEvents {

inline constexpr char Session[] = "session"; // The phone sends it, and the watch asks for it.
inline constexpr char GameChanged[] = "gameChanged"; // Either way.
inline constexpr char GameExit[] = "gameExit"; // To the watch.
inline constexpr char RefreshSession[] = "refreshSession"; // From here on, from the watch.
inline constexpr char Initialized[] = "initialized";
inline constexpr char WatchSessionActivated[] = "watchSessionActivated";
inline constexpr char Analytics[] = "analytics";

}

// Holds secrets: never logged.
struct SessionDataForWatch {
    Api::SessionData Session;
    std::string Server; // The name of the environment.
    std::string MixpanelToken;

    static MemberTable const& Members();
};

struct GameChangedEvent {
    int64_t EventId = 0;
    int64_t RoundId = 0;
    int64_t GroupId = 0; // 0 for none.
    bool IsCompleted = false;

    static MemberTable const& Members();
};

struct WatchDeviceInfo {
    std::string WatchModel;
    std::string OSVersion;

    static MemberTable const& Members();
};

struct WatchAnalyticsEvent {
    std::string EventName;
    std::map<std::string, JsonValue> EventPayload;

    static MemberTable const& Members();
};

}
