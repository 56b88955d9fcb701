/*
 * Brings up the services that a test scene needs, then lets the scene begin. Creation disables the
 * component and starts a task; the task registers the services if there are none, signs in if the
 * scene wants that, and enables the component again. The scene that set up the services also
 * disposes of them when it is destroyed.
 */
#include "Lark/TestScenes/Screens/TestBase.h"

#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/RequestSetup.h"
#include "Lark/Storage/AppDBBLOBStore.h"
#include "Lark/Storage/AppData.h"

namespace Lark::TestScenes {

using namespace Storage;

void TestBase::OnCreate()
{
    SetEnabled(false); // Keeps the subclass's steps waiting.
    TaskUtils::Forget(StartUp());
}

void TestBase::OnDestroy()
{
    if (_ownsServices)
        Services::Dispose();
}

Task<> TestBase::StartUp()
{
    co_await MainLoop::NextFrame(); // Not for a copy that is only looked at.
    if (!Services::Instance()) {
        // Tells OnDestroy to dispose of the services. A scene that finds a registry already there
        // leaves this false and the services alone.
        _ownsServices = true;
        auto& services = Services::Initialize();
        auto const database = std::make_shared<AppDB>(_appConfig.CachingSettings.DBFile(AppDB::FinishWrites));
        services.Register(database);
        co_await MainLoop::Delay(100);
        auto const appData = std::make_shared<AppData>(
            std::make_shared<KeyValueStore>(std::make_unique<AppDBBLOBStore>(database, AppDB::AppData)));
        services.Register(appData);
        services.Register<Api::ISession>(std::make_shared<Api::Session>(*appData));
        Shell::SetUpRequests(_appConfig, APILogging::Info | APILogging::Response);
    }
    // The result is dropped on purpose: the scene starts even if the login fails.
    if (_autoLogin)
        (void)co_await Services::Need<Api::ISession>().Login(_username, _password);
    // Set before enabling, so that code run by SetEnabled already sees an initialized scene.
    _initialized = true;
    SetEnabled(true);
}

void TestBase::Log(std::string_view text) { Lark::Log::Info(text); }
void TestBase::LogWarning(std::string_view text) { Lark::Log::Warning(text); }
void TestBase::LogError(std::string_view text) { Lark::Log::Error(text); }
// Needs an error, as it is dereferenced at once; Assert is the one that takes null for success.
void TestBase::LogError(ErrorPtr const& error) { LogError(error->ToString()); }

void TestBase::Assert(std::string_view prefix, ErrorPtr const& error)
{
    if (error)
        LogError("ERROR: " + std::string(prefix) + ": " + error->Message);
}

MemberTable const& TestBase::Members()
{
    static auto const table = MemberTable::Of<TestBase>({
        Field<&TestBase::_username>(),
        Field<&TestBase::_password>(),
        Field<&TestBase::_autoLogin>(),
    });
    return table;
}

}
