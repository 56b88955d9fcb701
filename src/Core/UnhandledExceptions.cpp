/*
 * Turns an exception into text, logs it and passes the same text to listeners. Both entry points
 * share one logging step, so a reported exception raises the logged event before the unhandled
 * one.
 */
#include "Core/UnhandledExceptions.h"

#include "Core/Exceptions.h"
#include "Core/Log.h"

namespace Lark {

namespace {

std::string WriteToLog(std::string_view what, std::exception_ptr const& exception)
{
    auto const text = (what.empty() ? "" : std::string(what) + " failed: ") + DescribeException(exception);
    Log::Error(text);
    OnExceptionLogged()(text);
    return text;
}

}

void ReportUnhandled(std::string_view what, std::exception_ptr const& exception)
{
    OnUnhandledException()(WriteToLog(what, exception));
}

void LogException(std::string_view what, std::exception_ptr const& exception) { WriteToLog(what, exception); }

Event<std::string const&>& OnExceptionLogged()
{
    // Never deleted, so it can still be raised while statics are destroyed.
    static auto& event = *new Event<std::string const&>;
    return event;
}

Event<std::string const&>& OnUnhandledException()
{
    static auto& event = *new Event<std::string const&>; // Tasks may fail until the very end.
    return event;
}

}
