#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "Core/Event.h"

namespace Lark {

// Logs an unhandled exception. The program keeps running.
void ReportUnhandled(std::string_view what, std::exception_ptr const& exception = std::current_exception());
Event<std::string const&>& OnUnhandledException(); // Raised for each exception that is reported.

}
