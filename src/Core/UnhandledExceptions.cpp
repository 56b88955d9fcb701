#include "Core/UnhandledExceptions.h"

#include "Core/Exceptions.h"
#include "Core/Log.h"

namespace Lark {

void ReportUnhandled(std::string_view what, std::exception_ptr const& exception)
{
    auto const text = std::string(what) + " failed: " + DescribeException(exception);
    Log::Error(text);
    OnUnhandledException()(text);
}

Event<std::string const&>& OnUnhandledException()
{
    static auto& event = *new Event<std::string const&>; // Tasks may fail until the very end.
    return event;
}

}
