/*
 * Each check forks a child that installs the crash handler on a log in a temporary folder and then
 * runs a fault; the parent waits for its end and reads the log. The fork keeps the crash out of
 * the test program, and the file is all that comes back from the child.
 */
#include "Lark/Analytics/CrashHandler.h"

#include <csignal>
#include <cstdlib>
#include <functional>
#include <stdexcept>

#include <doctest/doctest.h>

#include <sys/wait.h>
#include <unistd.h>

#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"

using namespace Lark;
using namespace Lark::Analytics;

namespace {

int volatile Depth = 0;

int Recurse(int value)
{
    // The addition after the call and the volatile values keep the recursion from becoming a loop,
    // so each call takes more stack until none is left.
    int volatile kept = value;
    Depth = Depth + 1;
    return Depth < 0 ? 0 : Recurse(kept + 1) + kept;
}

void Throw() { throw std::runtime_error("Nobody expected this"); }
// An exception that leaves a noexcept function ends in std::terminate.
void ThrowOutside() noexcept { Throw(); }

// What a program of its own leaves in the log.
std::string CrashBy(std::function<void()> const& fault)
{
    Testing::TemporaryFolder const folder;
    auto const path = folder.Path + "/developer.log";
    REQUIRE(IOUtils::FileWrite(path, "Before\n"));
    auto const child = fork();
    if (child == 0) {
        std::freopen("/dev/null", "w", stderr);
        // This comes before Install, since a reset after it would undo any handler set there.
        for (int const signal : {SIGSEGV, SIGABRT, SIGFPE, SIGILL})
            std::signal(signal, SIG_DFL); // Those of the tests.
        CrashHandler::SetState("{\"build\":\"12\"}");
        CrashHandler::Install(path);
        fault();
        // A fault that returns gives status 0, which fails the parent's check.
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    CHECK(status != 0);
    return IOUtils::FileRead(path).value_or("");
}

}

TEST_CASE("A crash leaves a line with its reason and the state of the application")
{
    auto const log = CrashBy([] { std::raise(SIGSEGV); });
    CHECK(log.starts_with("Before\n20"));
    CHECK(log.ends_with("+00:00 Crashlytics: crash SIGSEGV {\"build\":\"12\"}\n"));
    CHECK(CrashBy([] { Recurse(1); }).find("crash SIGSEGV {") != std::string::npos);
    CHECK(CrashBy([] { std::abort(); }).find("crash SIGABRT {") != std::string::npos);
    CHECK(CrashBy(ThrowOutside).ends_with("crash std::runtime_error: Nobody expected this {\"build\":\"12\"}\n"));
}
