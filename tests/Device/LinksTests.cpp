#include <doctest/doctest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>

#include <unistd.h>

#include "Core/Deadline.h"
#include "Device/Links.h"

using namespace Lark::Device;

TEST_CASE("A link reaches the desktop as one argument and runs nothing")
{
    auto const folder = "/tmp/lark-links-test-" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    auto const opener = folder + "/xdg-open";
    std::ofstream(opener) << "#!/bin/sh\nprintf '%s|' \"$@\" > " << folder << "/new && mv " << folder << "/new "
                          << folder << "/opened\n";
    std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
    std::string const path = std::getenv("PATH");
    setenv("PATH", (folder + ":" + path).c_str(), 1);

    auto const links = Links::Create();
    std::string const url = "mailto:a b; touch /tmp/x $(id) 'c'";
    CHECK(links->Open(url));
    REQUIRE(Lark::Testing::Eventually([&] { return std::filesystem::exists(folder + "/opened"); }));
    std::ifstream file(folder + "/opened");
    CHECK(std::string(std::istreambuf_iterator<char>(file), {}) == url + "|");

    for (auto const noLink : {"", "--help", "/etc/passwd", "no scheme: here"})
        CHECK(!links->Open(noLink));

    setenv("PATH", path.c_str(), 1);
    std::filesystem::remove_all(folder);
}

TEST_CASE("A stand-in takes the place of a service until the end of its scope")
{
    auto* const own = &Links::Get();
    {
        StandIn<SimulatedLinks> links;
        Links::Get().Open("https://example.org");
        CHECK(links->Opened == std::vector<std::string>{"https://example.org"});
    }
    CHECK(&Links::Get() == own);
}
