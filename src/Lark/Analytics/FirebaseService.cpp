/*
 * Decides one frame after construction whether the service is ready, which means that the
 * developer log is open, and raises the matching event.
 */
#include "Lark/Analytics/FirebaseService.h"

#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/DeveloperLog.h"

namespace Lark::Analytics {

FirebaseService::FirebaseService() { TaskUtils::Forget(Start()); }

Task<> FirebaseService::Start()
{
    co_await MainLoop::NextFrame();
    // Set before the event, because subscribers such as CrashReport check it before they write.
    _isInitialized = DeveloperLog::IsOpen();
    if (_isInitialized) {
        Log::Info("FirebaseService::InitFirebase: Firebase initialized successfully.");
        OnInitialized();
    } else {
        Log::Error("FirebaseService::InitFirebase: Could not resolve all Firebase dependencies: NoDeveloperLog");
        OnInitializationFailed();
    }
}

}
