#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Core/DebugUtils.h"
#include "Core/Record.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Base/AppConfig.h"
#include "Stage/Component.h"

namespace Lark::TestScenes {

// Base class of test scenes, which run one service without the rest of Lark. Derive from it and put the component into
// a template under resources/Scenes; `lark --scene NAME` opens it. OnStart and OnUpdate begin once the database, the
// application's data, the session and requests are set up, and the scene's account, if it names one, is signed in.
class TestBase : public Stage::Component {
public:
    bool IsInitialized() const { return _initialized; }

    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnDestroy() override;

    static void Log(std::string_view text);
    static void LogWarning(std::string_view text);
    static void LogError(std::string_view text);
    static void LogError(ErrorPtr const& error);

    // An error is logged.
    static void Assert(std::string_view prefix, ErrorPtr const& error);
    template<typename T>
    static void Assert(
        std::string_view prefix, Result<T> const& result, std::type_identity_t<std::function<void(T const&)>> onValue)
    {
        if (result.HasError())
            Assert(prefix, result.Error());
        else
            onValue(result.Value());
    }

    template<typename T>
    static void PrettyDump(T const& object, std::string_view title = {})
    {
        if (!title.empty())
            Log(title);
        DebugUtils::Dump(object);
    }

    AppConfig _appConfig;

private:
    Task<> StartUp();

    std::string _username;
    std::string _password;
    bool _autoLogin = false;
    bool _initialized = false;
    bool _ownsServices = false;
};

}
