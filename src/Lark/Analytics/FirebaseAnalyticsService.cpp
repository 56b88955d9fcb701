/*
 * Writes named events to the developer log, or queues them in order while Firebase isn't
 * initialized. The subscription made in the constructor sends the queue later.
 */
#include "Lark/Analytics/FirebaseAnalyticsService.h"

#include <utility>

#include "Core/Log.h"
#include "Lark/Analytics/DeveloperLog.h"

namespace Lark::Analytics {

FirebaseAnalyticsService::FirebaseAnalyticsService(FirebaseService& firebase, bool debugLogs)
    : _firebase(firebase), _debugLogs(debugLogs), _initialized(firebase.OnInitialized.Add([this] {
          // FirebaseService sets its flag before it raises the event, so Send writes here and
          // doesn't queue again.
          for (auto& event : std::exchange(_eventQueue, {}))
              Send(std::move(event));
      }))
{
}

void FirebaseAnalyticsService::Initialize()
{
    if (_debugLogs)
        Log::Info("FirebaseAnalyticsService::Initialize");
}

void FirebaseAnalyticsService::Send(std::string event)
{
    if (_firebase.IsInitialized())
        DeveloperLog::Write("Firebase Analytics", "event " + event);
    else
        _eventQueue.push_back(std::move(event));
}

}
