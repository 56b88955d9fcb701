#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "Core/Event.h"

namespace Lark {

// Logs an unhandled exception. The program keeps running.
void ReportUnhandled(std::string_view what, std::exception_ptr const& exception = std::current_exception());
Event<std::string const&>& OnUnhandledException(); // Raised for each exception that is reported.

// For an exception that was caught so that the rest can go on. It is a bug all the same, so don't use Log::Error.
void LogException(std::string_view what, std::exception_ptr const& exception = std::current_exception());
Event<std::string const&>& OnExceptionLogged(); // Hears the unhandled ones too. A script fails on any.

}
