/*
 * Appends lines to one file stream that the whole process shares. Open first closes what was open
 * and moves an overlong file aside, and Write does nothing while no file is open.
 */
#include "Lark/Analytics/DeveloperLog.h"

#include <filesystem>
#include <fstream>

#include "Core/IOUtils.h"
#include "Core/Json.h"
#include "Core/Log.h"
#include "Device/Clock.h"

namespace Lark::Analytics::DeveloperLog {

namespace {

constexpr int64_t MaxLength = 4 * 1024 * 1024;

std::ofstream& File()
{
    static std::ofstream file;
    return file;
}

}

bool Open(std::string const& path)
{
    Close();
    // The length is only checked here, so a log can grow beyond 4 MB while it is open.
    if (IOUtils::FileSize(path) > MaxLength)
        IOUtils::FileMove(path, path + ".old");
    File().open(path, std::ios::app | std::ios::binary);
    if (!File())
        Log::Error("The developer's log can't be opened: " + path);
    // It tells what the user does.
    std::error_code ignored;
    std::filesystem::permissions(
        path, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, ignored);
    return IsOpen();
}

void Close()
{
    File().close();
    // Closing a stream that isn't open sets its fail bit, which would otherwise remain.
    File().clear();
}

bool IsOpen() { return File().is_open(); }

void Write(std::string_view service, std::string_view text, Properties const& properties)
{
    if (!IsOpen())
        return;
    File() << Device::Clock::Get().UtcNow().ToText() << ' ' << service << ": " << text;
    if (!properties.empty())
        File() << ' ' << Json::Write(properties);
    // The flush brings each entry into the file at once, so that a later crash doesn't lose it.
    File() << std::endl;
}

}
