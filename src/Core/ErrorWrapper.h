#pragma once

#include "Core/Error.h"
#include "Core/Record.h"

namespace Lark {

// The body of an error response: {"Error":{"Message":"...","Code":400,"SubCode":1000}}
struct ErrorWrapper {
    ErrorPtr Error;

    static MemberTable const& Members();
};

}
