/*
 * Puts small shell scripts with the names of desktop tools first in PATH, so that opening a link
 * starts them, and reads back the arguments they wrote down. The last test replaces the service by
 * a simulated one and checks that the former one returns.
 */
#include <doctest/doctest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>

#include <unistd.h>

#include "Core/Deadline.h"
#include "Core/MainLoop.h"
#include "Device/Links.h"

using namespace Lark::Device;

namespace {

// A folder of programs that are found before all others. Beside this one, as not every machine runs those in /tmp.
struct Programs {
    std::string const Folder =
        std::filesystem::read_symlink("/proc/self/exe").string() + "-" + std::to_string(getpid());
    // A copy, taken before the constructor's body changes PATH, as setenv may alter the text that
    // getenv points to.
    std::string const FormerPath = std::getenv("PATH");

    Programs()
    {
        std::filesystem::create_directories(Folder);
        setenv("PATH", (Folder + ":" + FormerPath).c_str(), 1);
    }
    ~Programs()
    {
        setenv("PATH", FormerPath.c_str(), 1);
        std::filesystem::remove_all(Folder);
    }

    // It writes down its arguments, and ends with this code.
    void Add(std::string const& name, int exitCode = 0) const
    {
        // A bar follows each argument, so a link that was split would show. The script works in
        // its own folder, and mv gives the file its final name only when it is complete, so a
        // waiting test can't read half of it.
        std::ofstream(Folder + "/" + name)
            << "#!/bin/sh\ncd \"${0%/*}\"\nprintf '%s|' \"$@\" > new && mv new started\nexit " << exitCode << "\n";
        // A new file can't be executed without this.
        std::filesystem::permissions(Folder + "/" + name, std::filesystem::perms::owner_all);
    }
    std::string WaitForArguments() const
    {
        // The program is a process of its own, and its file may come after Open has returned.
        REQUIRE(Lark::Testing::Eventually([&] { return std::filesystem::exists(Folder + "/started"); }));
        std::ifstream file(Folder + "/started");
        return {std::istreambuf_iterator<char>(file), {}};
    }
};

}

TEST_CASE("A link reaches the desktop as one argument and runs nothing")
{
    Programs const programs;
    programs.Add("xdg-open");
    auto const links = Links::Create();
    // A shell in between would split this at the blanks and run touch and id.
    std::string const url = "mailto:a b; touch /tmp/x $(id) 'c'";
    CHECK(links->Open(url));
    CHECK(programs.WaitForArguments() == url + "|");

    // Open itself refuses an empty text, an option, a bare path and a text with a blank before its
    // colon.
    for (auto const noLink : {"", "--help", "/etc/passwd", "no scheme: here"})
        CHECK(!links->Open(noLink));
}

TEST_CASE("A link for which the desktop has no application is reported, and its settings open")
{
    Programs const programs;
    programs.Add("xdg-open", /*exitCode=*/3);
    auto const links = Links::Create();
    std::string missed;
    auto const listening = links->OnNotOpened.Add([&](std::string const& url) { missed = url; });
    // Opening succeeds, as the program did start; its exit code comes later and is told while the
    // main loop turns.
    CHECK(links->Open("https://a.example"));
    Lark::MainLoop::RunUntil([&] { return !missed.empty(); });
    CHECK(missed == "https://a.example");

    // Left by xdg-open. With it still there, the wait below would end at once with the wrong
    // arguments.
    std::filesystem::remove(programs.Folder + "/started");
    programs.Add("gnome-control-center");
    REQUIRE(links->HasSettings());
    links->OpenSettings();
    CHECK(programs.WaitForArguments() == "privacy|");
}

TEST_CASE("A stand-in takes the place of a service until the end of its scope")
{
    auto* const own = &Links::Get();
    {
        StandIn<SimulatedLinks> links;
        Links::Get().Open("https://example.org");
        CHECK(links->Opened == std::vector<std::string>{"https://example.org"});
    }
    // The very same object as before, not a new one.
    CHECK(&Links::Get() == own);
}
