#include "Lark/Settings/ABTestManager.h"

#include "Core/Log.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/DeveloperLog.h"
#include "Lark/Api/APIRequest.h"

namespace Lark::Settings {

namespace {

void LogEvent(std::string const& name) { Analytics::DeveloperLog::Write("Firebase Analytics", "event " + name); }

}

ABTestManager::ABTestManager(Analytics::FirebaseService& firebase, Values defaults, std::function<void()> runPostInit)
    : Defaults(std::move(defaults)), _firebase(firebase), _runPostInit(std::move(runPostInit))
{
    if (_firebase.IsInitialized())
        TaskUtils::Forget(Initialize());
    else
        _initialized = _firebase.OnInitialized.Add([this] { TaskUtils::Forget(Initialize()); });
}

Task<> ABTestManager::Initialize()
{
    for (auto const& name : std::exchange(_eventQueue, {}))
        LogEvent(name);

    auto const root = ServerTypeExtensions::ToStaticServer(Api::APIRequest::GetServer());
    auto const values =
        co_await Api::RequestWrapper(root + "configuration/experiments", Api::HTTPMethod::GET, APILogging::None)
            .DecodeJSON<std::map<std::string, std::string>>();
    if (values.HasError()) {
        Log::Error("ABTestManager::FetchRemoteConfig: FetchAsync incomplete: Status '" + values.Error()->Message + "'");
        co_return;
    }
    _fetched = {values.Value().begin(), values.Value().end()};
    if (_runPostInit)
        _runPostInit();
    Log::Info("ABTestManager::FireBaseInitialized");
}

std::string ABTestManager::GetString(std::string_view key) const
{
    for (auto const values : {&_overrides, &_fetched, &Defaults}) {
        if (auto const found = values->find(key); found != values->end())
            return found->second;
    }
    return {};
}

int64_t ABTestManager::GetLong(std::string_view key) const { return StringExtensions::AsLong(GetString(key)); }

double ABTestManager::GetDouble(std::string_view key) const { return StringExtensions::AsDouble(GetString(key)); }

bool ABTestManager::GetBool(std::string_view key) const { return StringExtensions::AsBool(GetString(key)); }

void ABTestManager::AddOverride(std::string_view key, std::string_view value)
{
    _overrides.insert_or_assign(std::string(key), std::string(value));
}

void ABTestManager::SendAbAnalytics(std::string eventName)
{
    if (_firebase.IsInitialized())
        LogEvent(eventName);
    else
        _eventQueue.push_back(std::move(eventName));
}

}
