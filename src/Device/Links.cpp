#include "Device/Links.h"

#include <cctype>

#include <spawn.h>
#include <sys/wait.h>

#include "Core/Log.h"

extern char** environ;

namespace Lark::Device {

namespace {

bool HasScheme(std::string const& url)
{
    auto const colon = url.find(':');
    if (colon == std::string::npos || colon == 0 || !std::isalpha(static_cast<unsigned char>(url[0])))
        return false;
    return std::all_of(url.begin(), url.begin() + std::ptrdiff_t(colon),
        [](unsigned char c) { return std::isalnum(c) || c == '+' || c == '-' || c == '.'; });
}

class DesktopLinks final : public Links {
public:
    bool Open(std::string const& url) override
    {
        std::erase_if(_openers, [](pid_t opener) { return waitpid(opener, nullptr, WNOHANG) != 0; });
        if (!HasScheme(url)) {
            Log::Warning("Not a link: " + url);
            return false;
        }
            // The address is one argument of its own and never passes through a shell.
        std::string program = "xdg-open";
        std::string address = url;
        char* const arguments[] = {program.data(), address.data(), nullptr};
        pid_t opener = 0;
        if (posix_spawnp(&opener, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
            Log::Warning("No application opens links here: " + url);
            return false;
        }
        _openers.push_back(opener);
        return true;
    }

    bool IsInstalled(std::string const& application) const override { return !application.empty(); }

private:
    std::vector<pid_t> _openers; // Not yet known to have ended.
};

}

std::unique_ptr<Links> Links::Create() { return std::make_unique<DesktopLinks>(); }

}
