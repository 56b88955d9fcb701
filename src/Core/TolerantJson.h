#pragma once

#include <string_view>

#include "Core/Json.h"

namespace Lark::Json {

// For records of others, where one odd value mustn't hide all the rest: reads like Read, but inside the root's members a
// value of the wrong type counts as null. The first one is logged.
ErrorPtr ReadWhatFits(std::string_view text, ValueType const& type, void* value);

}
