#pragma once

#include <string_view>

#include "Core/Error.h"

namespace Lark::Setup {

// Shows the error, reports it to analytics and logs it. False, and nothing else, for none.
bool ReportError(ErrorPtr const& error, std::string_view source, std::string_view method);
// The same for an edit that is kept: without a network it goes later, and nobody needs to know.
bool ReportUnsent(ErrorPtr const& error, std::string_view source, std::string_view method);

}
