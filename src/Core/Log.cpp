/*
 * Passes log lines from any thread to one mutex-guarded sink shared by the whole process, or to
 * the standard error stream while none is set.
 */
#include "Core/Log.h"

#include <cstdio>
#include <mutex>
#include <string>

namespace Lark::Log {

namespace {

std::mutex& SinkMutex()
{
    static std::mutex mutex;
    return mutex;
}

Sink& CurrentSink()
{
    static Sink sink;
    return sink;
}

void WriteToStandardError(LogLevel level, std::string_view text)
{
    char const* const label = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
    std::string line(label);
    line.append(text);
    line.push_back('\n');
    // One call for the whole line keeps lines from several threads apart.
    std::fwrite(line.data(), 1, line.size(), stderr);
}

}

void Info(std::string_view text) { Write(LogLevel::Info, text); }
void Warning(std::string_view text) { Write(LogLevel::Warning, text); }
void Error(std::string_view text) { Write(LogLevel::Error, text); }

void Write(LogLevel level, std::string_view text)
{
    Sink sink;
    {
        // The lock covers the copy alone, so a sink may itself log or call SetSink without a
        // deadlock.
        std::lock_guard const lock(SinkMutex());
        sink = CurrentSink();
    }
    if (sink)
        sink(level, text);
    else
        WriteToStandardError(level, text);
}

Sink SetSink(Sink sink)
{
    std::lock_guard const lock(SinkMutex());
    std::swap(sink, CurrentSink());
    return sink;
}

}
