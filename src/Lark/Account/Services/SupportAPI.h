#pragma once

#include <optional>
#include <string>

#include "Core/Result.h"
#include "Core/Task.h"

// The helpdesk, which is a service of its own and gets none of the headers of Lark's server. The setting HelpdeskUrl
// names the root of its API; without it Lark's server plays the helpdesk.
namespace Lark::Account::SupportAPI {

struct Request {
    std::optional<std::string> Name;
    std::string Email; // For the answer.
    std::string Subject;
    std::string Body;
};

Task<ErrorPtr> Send(Request request);

}
