#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "Core/Event.h"

namespace Lark {

// What nobody handles doesn't end the program: the log tells what failed, and all the rest goes on.
void ReportUnhandled(std::string_view what, std::exception_ptr const& exception = std::current_exception());
Event<std::string const&>& OnUnhandledException(); // Hears the same.

}
