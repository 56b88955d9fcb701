#pragma once

#include "Core/Json.h"
#include "Core/Log.h"

namespace Lark::DebugUtils {

// Logs an object as JSON over several lines, without what is empty.
template<typename T>
void Dump(T const& object, std::string_view prefix = {})
{
    Log::Info(std::string(prefix) + Json::Write(object, {.SkipNulls = true, .SkipDefaults = true, .IsIndented = true}));
}

}
