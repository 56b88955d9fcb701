/*
 * Opens links and the settings by starting other programs, without blocking on them. Open checks
 * the address, starts xdg-open and returns; Watch then polls the process until it ends and raises
 * OnNotOpened if it exited with an error. The settings go the same way, using the first program of
 * the table that is found in PATH, but their failure raises nothing.
 */
#include "Device/Links.h"

#include <array>
#include <cctype>
#include <cstdlib>
#include <optional>
#include <sstream>
#include <utility>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "Core/Handle.h"
#include "Core/Log.h"
#include "Core/TaskUtils.h"

extern char** environ;

namespace Lark::Device {

namespace {

// The pages of the usual desktops where a person allows the location, the camera and the microphone.
constexpr std::array<std::pair<char const*, char const*>, 3> SettingsPages = {{
    {"gnome-control-center", "privacy"},
    {"systemsettings", ""},
    {"xfce4-settings-manager", ""},
}};

// What precedes the first colon must begin with a letter, so "mailto:x" passes while ":x" and
// "-a:x" don't. An accepted address therefore can't look like an option to the program that
// receives it.
bool HasScheme(std::string const& url)
{
    auto const colon = url.find(':');
    if (colon == std::string::npos || colon == 0 || !std::isalpha(static_cast<unsigned char>(url[0])))
        return false;
    return std::all_of(url.begin(), url.begin() + std::ptrdiff_t(colon),
        [](unsigned char c) { return std::isalnum(c) || c == '+' || c == '-' || c == '.'; });
}

// The query may hold a secret.
std::string ForLog(std::string const& url) { return url.substr(0, url.find_first_of("?#")); }

bool IsProgram(std::string const& name)
{
    // Without PATH there is no folder to try, and the answer is false.
    auto const* const path = std::getenv("PATH");
    std::istringstream folders(path ? path : "");
    for (std::string folder; std::getline(folders, folder, ':');) {
        if (access((folder + "/" + name).c_str(), X_OK) == 0)
            return true;
    }
    return false;
}

class DesktopLinks final : public Links, public Trackable {
public:
    bool Open(std::string const& url) override
    {
        if (!HasScheme(url)) {
            Log::Warning("Not a link: " + ForLog(url));
            return false;
        }
        auto const opener = Start("xdg-open", url);
        if (opener)
            TaskUtils::Forget(Watch(*opener, url));
        else
            Log::Warning("No application opens links here: " + ForLog(url));
        return opener.has_value();
    }

    bool HasSettings() const override { return FindSettings() != nullptr; }

    void OpenSettings() override
    {
        if (auto const* const page = FindSettings())
            if (auto const opener = Start(page->first, page->second))
                TaskUtils::Forget(Watch(*opener, {}));
    }

    bool IsInstalled(std::string const& application) const override { return !application.empty(); }

private:
    // The argument never passes through a shell.
    static std::optional<pid_t> Start(std::string program, std::string argument)
    {
        // An empty argument becomes the null that ends the list, so the program gets no argument
        // rather than an empty one.
        char* const arguments[] = {program.data(), argument.empty() ? nullptr : argument.data(), nullptr};
        // A browser may outlive us, and would hold on to our files and their locks.
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        // Descriptors from 3 upwards are closed; input, output and error output stay shared.
        posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
        pid_t process = 0;
        bool const isStarted = posix_spawnp(&process, program.c_str(), &files, nullptr, arguments, environ) == 0;
        posix_spawn_file_actions_destroy(&files);
        return isStarted ? std::optional(process) : std::nullopt;
    }

    // A program that finds no application ends soon, and says so. One that has opened the link may run for hours.
    Task<> Watch(pid_t process, std::string url)
    {
        // The object may be gone after a delay. The loop uses only the coroutine's own values, and
        // self is checked before the event is raised.
        Handle<DesktopLinks> const self(this);
        // Stays 0, which reads as a clean exit, if waitpid fails; nothing is reported then.
        int status = 0;
        // The pauses double from 100 to 51200 and then stay at 60000. Polling goes on to the end
        // because a finished child remains a zombie until it is waited for.
        for (int pause = 100; waitpid(process, &status, WNOHANG) == 0; pause = std::min(pause * 2, 60'000))
            co_await TaskUtils::SafeDelay(pause);
        if (self && !url.empty() && WIFEXITED(status) && WEXITSTATUS(status) != 0) {
            Log::Warning("No application opens this link: " + ForLog(url));
            OnNotOpened(url);
        }
    }

    static std::pair<char const*, char const*> const* FindSettings()
    {
        auto const found = std::find_if(
            SettingsPages.begin(), SettingsPages.end(), [](auto const& page) { return IsProgram(page.first); });
        return found == SettingsPages.end() ? nullptr : &*found;
    }
};

}

std::unique_ptr<Links> Links::Create() { return std::make_unique<DesktopLinks>(); }

}
