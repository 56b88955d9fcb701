#pragma once

#include <functional>
#include <string_view>

namespace Lark {

enum class LogLevel { Info, Warning, Error };

// The global log. Thread-safe. Never log secrets.
namespace Log {

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);
void Write(LogLevel level, std::string_view text);

// Replaces where lines go and returns the former sink. None writes to the standard error stream.
using Sink = std::function<void(LogLevel, std::string_view)>;
Sink SetSink(Sink sink);

}

}
