/*
 * Calls the loaders that features have added, and reports when they are done. StartService loads
 * for a user who is already signed in, then subscribes to later sign-ins, which load fully, and to
 * a recovered connection, which loads partially. After loading, the action queue is started, even
 * if a loader failed.
 */
#include "Lark/Shell/AppManager.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Storage/AppDB.h"
#include "Lark/Storage/AppData.h"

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
        RefreshServices(session.UserId, /*force=*/true, /*fullRefresh=*/true);
    _subscriptions += _session.OnAuthenticated.Add([this](Api::SessionData const& session) {
        if (session.IsValid())
            RefreshServices(session.UserId, /*force=*/true, /*fullRefresh=*/true);
    });
    _subscriptions += Api::Connection::OnRecovered().Add([this] {
        if (auto const& session = _session.Data(); session.IsValid())
            RefreshServices(session.UserId, /*force=*/true, /*fullRefresh=*/false);
    });
}

void AppManager::RefreshServices(int64_t userId, bool force, bool fullRefresh)
{
    // A full refresh goes ahead while another one runs. A partial one is dropped then, even with
    // force.
    bool const isUnderWay = _state->IsRefreshing && !fullRefresh; // After a sign-in, say.
    if (!isUnderWay && (IsAppReady() || force))
        TaskUtils::Forget(Refresh(userId, fullRefresh));
}

Task<> AppManager::Refresh(int64_t userId, bool fullRefresh)
{
    auto const state = _state.Hold();
    state->IsRefreshing = true;
    try {
        std::vector<Task<>> loading;
        for (auto const& loader : _loaders)
            loading.push_back(loader(userId, fullRefresh));
        for (auto const& task : loading)
            co_await task;
        // The user for whom this was loaded has gone, so no event is raised and the queue isn't
        // started.
        if (!state.IsCurrent())
            co_return;
        // A partial refresh can't make the application ready: it leaves the flag as it was, true
        // or false.
        state->IsAppReady |= fullRefresh;
        OnServicesRefreshed();
    } catch (TaskCancelled const&) {
        throw; // The application ends.
    } catch (...) {
        _crashReport.LogException(std::current_exception());
        // After a failed partial refresh the application stays ready, as the last full one still
        // counts.
        if (fullRefresh)
            state->IsAppReady = false;
    }
    state->IsRefreshing = false;
    OnRefreshEnded();
    ActionQueue::StartService();
}

// Called through _state when the user goes. The database is optional here, so it is looked up and
// checked before use.
void AppManager::ClearServices()
{
    _appData.Clear();
    if (auto const database = Services::Get<Storage::AppDB>())
        database->DeleteSetAside();
    _config.CachingSettings.CacheClear();
}

}
