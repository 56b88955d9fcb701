/*
 * Holds events back until Firebase is initialized, then writes them to the developer log in the
 * order in which they came. Later ones are written at once.
 */
#include "Lark/Shell/FirebaseAnalyticsService.h"

#include <utility>

#include "Lark/Shell/DeveloperLog.h"

namespace Lark::Shell {

FirebaseAnalyticsService::FirebaseAnalyticsService(FirebaseService& firebase)
    : _firebase(firebase), _initialized(firebase.OnInitialized.Add([this] {
          // The queue is emptied before the loop, so an event that arrives meanwhile can't disturb
          // the iteration.
          for (auto& event : std::exchange(_eventQueue, {}))
              Send(std::move(event));
      }))
{
}

void FirebaseAnalyticsService::Send(std::string event)
{
    if (_firebase.IsInitialized())
        DeveloperLog::Write("Firebase Analytics", "event " + event);
    else
        _eventQueue.push_back(std::move(event));
}

}
