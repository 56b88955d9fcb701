#include "Lark/Shell/AppManager.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/MemoryCache.h"

namespace Lark::Shell {

AppManager::AppManager(
    AppConfig const& config, Storage::AppData& appData, Api::ISession& session, Analytics::CrashReport& crashReport)
    : _config(config), _appData(appData), _session(session), _crashReport(crashReport)
{
}

// The prompts that wait know services that go too.
AppManager::~AppManager() { ActionQueue::Clear(); }

void AppManager::StartService()
{
    if (auto const& session = _session.Data(); session.IsValid())
        RefreshServices(session.UserId, true, true);
    _subscriptions += _session.OnAuthenticated.Add([this](Api::SessionData const& session) {
        if (session.IsValid())
            RefreshServices(session.UserId, true, true);
        else
            ClearServices();
    });
    _subscriptions += Api::APIRequest::OnServerChanged().Add([this](ServerType) { ClearServices(); });
}

void AppManager::RefreshServices(int64_t userId, bool force, bool fullRefresh)
{
    if (_isAppReady || force)
        TaskUtils::Forget(Refresh(userId, fullRefresh));
}

Task<> AppManager::Refresh(int64_t userId, bool fullRefresh)
{
    auto const clearings = _clearings;
    try {
        std::vector<Task<>> loading;
        for (auto const& loader : _loaders)
            loading.push_back(loader(userId, fullRefresh));
        for (auto const& task : loading)
            co_await task;
        if (clearings != _clearings) // Signed out meanwhile.
            co_return;
        _isAppReady |= fullRefresh;
        OnServicesRefreshed();
    } catch (TaskCancelled const&) {
        throw; // The application ends.
    } catch (...) {
        _crashReport.LogException(std::current_exception());
        if (fullRefresh && clearings == _clearings)
            _isAppReady = false;
    }
    OnRefreshEnded();
    ActionQueue::StartService();
}

void AppManager::ClearServices()
{
    ++_clearings;
    _isAppReady = false;
    OnClear();
    Storage::MemoryCache::Clear();
    ActionQueue::Clear();
    _appData.Clear();
    _config.CachingSettings.CacheClear();
}

}
