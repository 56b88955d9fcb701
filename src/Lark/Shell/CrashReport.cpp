/*
 * Keeps keys with values that describe where the application is, such as the current and the
 * previous view, and writes messages and exceptions to the log. The keys live in memory, shared by
 * all callers. Empty messages and blank keys are dropped, while an empty value is stored as the
 * default that Get also returns for an unknown key.
 */
#include "Lark/Shell/CrashReport.h"

#include <functional>
#include <map>

#include "Core/Exceptions.h"
#include "Core/Log.h"
#include "Core/StringExtensions.h"
#include "Core/Text.h"

namespace Lark::Shell {

namespace {

std::map<std::string, std::string, std::less<>>& Keys()
{
    static std::map<std::string, std::string, std::less<>> keys;
    return keys;
}

}

void CrashReport::Set(std::string_view key, std::string_view value)
{
    if (!Text::IsBlank(key))
        Keys().insert_or_assign(std::string(key), std::string(value.empty() ? EmptyDefaultValue : value));
}

std::string CrashReport::Get(std::string_view key)
{
    auto const found = Keys().find(key);
    return found == Keys().end() ? EmptyDefaultValue : found->second;
}

void CrashReport::SetViewAndRoute(std::string_view view, std::string_view route)
{
    // The previous view is filled before the current one is overwritten. Going from Home to Course
    // gives previous Home and current Course; in the other order both would be Course.
    Set(PreviousView, Get(CurrentView));
    Set(CurrentView, view);
    Set(PreviousViewRoute, Get(CurrentViewRoute));
    Set(CurrentViewRoute, StringExtensions::ObfuscateNumbers(route));
    LogBreadcrumb("Navigated to " + std::string(route));
}

void CrashReport::LogBreadcrumb(std::string_view message)
{
    if (!message.empty())
        Log::Info(message);
}

void CrashReport::LogException(std::exception_ptr const& exception)
{
    if (exception)
        Log::Error(DescribeException(exception));
}

void CrashReport::LogError(std::string_view error)
{
    if (!error.empty())
        Log::Error(error);
}

}
