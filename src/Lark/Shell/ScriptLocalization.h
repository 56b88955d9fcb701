#pragma once

#include <string>
#include <string_view>

#include "Stage/Text/Terms.h"

namespace Lark::Shell {

// Every text that a person sees, by its term.
namespace ScriptLocalization {

// The term itself when it has no text.
inline std::string Get(std::string_view term) { return Stage::Terms::Get(term); }

}

}
