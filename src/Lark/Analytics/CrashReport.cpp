/*
 * Keeps the keys of a crash report in one map for the whole process and hands them to two places.
 * Each change goes to CrashHandler as JSON, ready for a crash at any time, and to the developer
 * log as a line of its own. Lines are dropped until Firebase is initialized, so
 * InitializeCrashlytics then writes the main keys and the user again. Server changes and sign-ins
 * arrive through subscriptions made in the constructor.
 */
#include "Lark/Analytics/CrashReport.h"

#include <functional>
#include <map>

#include "Core/Exceptions.h"
#include "Core/Format.h"
#include "Core/Json.h"
#include "Core/Log.h"
#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Core/UnhandledExceptions.h"
#include "Lark/Analytics/CrashHandler.h"
#include "Lark/Analytics/DeveloperLog.h"
#include "Lark/Analytics/FirebaseService.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"

namespace Lark::Analytics {

namespace {

// Static, since Get works without an instance. The transparent comparison lets it search by
// string_view.
std::map<std::string, std::string, std::less<>>& Keys()
{
    static std::map<std::string, std::string, std::less<>> keys;
    return keys;
}

}

CrashReport::CrashReport(Api::ISession& session, FirebaseService& firebase, int buildNumber)
    : _session(&session), _firebase(&firebase)
{
    _subscriptions +=
        Api::APIRequest::OnServerChanged().Add([this](ServerType server) { SetServer(EnumText(server)); });
    _subscriptions += firebase.OnInitialized.Add([this] { InitializeCrashlytics(); });
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const& data) { OnAuthenticated(data); });
    SetServer(EnumText(Api::APIRequest::GetServer()));
    Set(Build, std::to_string(buildNumber));
    for (auto const key : {PreviousView, PreviousViewRoute, CurrentView, CurrentViewRoute})
        Set(key, {});
    // The event has already passed if the service was ready before this object was built.
    if (firebase.IsInitialized())
        InitializeCrashlytics();
}

void CrashReport::InitializeCrashlytics()
{
    _subscriptions += OnUnhandledException().Add([this](std::string const& text) { Write("fatal " + text); });
    // Setting a key to its own value changes nothing in the map, but writes the line that was
    // dropped earlier.
    for (auto const key : {PreviousView, CurrentView, PreviousViewRoute, CurrentViewRoute, Build, Server})
        Set(key, Get(key));
    Set(IsEditor, "false");
    // The session may have been authenticated before the log was ready.
    OnAuthenticated(_session->Data());
}

void CrashReport::OnAuthenticated(Api::SessionData const& session)
{
    SetUserId(session.IsValid() ? std::to_string(session.UserId) : "");
}

void CrashReport::Write(std::string_view text) const
{
    // The default constructor leaves no service, so such a report keeps its keys but writes no
    // lines.
    if (_firebase && _firebase->IsInitialized())
        DeveloperLog::Write("Crashlytics", text);
}

// A blank key is ignored, and an empty value is stored as "-": Set("country", "") writes "key
// country: -".
void CrashReport::Set(std::string_view key, std::string_view value)
{
    if (Text::IsBlank(key))
        return;
    auto const& kept =
        Keys().insert_or_assign(std::string(key), std::string(value.empty() ? EmptyDefaultValue : value));
    CrashHandler::SetState(Json::Write(std::map<std::string, std::string>(Keys().begin(), Keys().end())));
    Write(Format::Text("key {0}: {1}", key, kept.first->second));
}

std::string CrashReport::Get(std::string_view key)
{
    auto const found = Keys().find(key);
    return found == Keys().end() ? EmptyDefaultValue : found->second;
}

void CrashReport::SetViewAndRoute(std::string_view view, std::string_view route)
{
    // Each previous key must be copied before its current one is overwritten. After the views
    // "Home" and "Game", previous-view is "Home".
    Set(PreviousView, Get(CurrentView));
    Set(CurrentView, view);
    Set(PreviousViewRoute, Get(CurrentViewRoute));
    Set(CurrentViewRoute, StringExtensions::ObfuscateNumbers(route));
    LogBreadcrumb("Navigated to " + std::string(route));
}

void CrashReport::SetUserId(std::string_view userId) { Write("user " + std::string(userId)); }

void CrashReport::LogBreadcrumb(std::string_view message)
{
    if (!message.empty())
        Write(message);
}

void CrashReport::LogException(std::exception_ptr const& exception)
{
    if (!exception)
        return;
    // Qualified, because the plain name would find this method and not the function of the
    // program's log.
    Lark::LogException({}, exception);
    Write("exception " + DescribeException(exception));
}

void CrashReport::LogError(std::string_view error)
{
    if (!error.empty())
        Write("error " + std::string(error));
}

}
