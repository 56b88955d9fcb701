/*
 * Runs the server from the command line, or changes one setting in its state and ends. The options
 * are read first, and any mistake in them ends the program with status 1 before a server exists.
 * Then the signals are blocked, the server is made, its addresses are written and printed, and the
 * main thread sleeps until SIGINT or SIGTERM.
 */
#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "Backend/Server.h"

namespace {

constexpr char const* Help = R"(lark-backend: the server of Lark for one machine.

It listens on the loopback address only: the core API on port 8080, the event stream on 8081, the gateway on 8082 and the
static files on 8083, or on free ports above them. It prints the addresses, and writes them into the file "addresses"
beside its state, as variables that Lark reads. At the first start it makes its own world of golfers and courses. Its log
goes to the standard error stream, without secrets. Mail that it would send lands in the folder "mail" beside its state.
End it with Ctrl+C.

  --data FOLDER     Where the state lies (default: ~/.local/share/lark-backend).
  --port-base N     The first of the four ports (default: 8080). 0 takes any free ones.
  --set SOURCE/KEY=VALUE
                    Changes a setting in the state and ends; a running server hands it out at once. SOURCE is "settings",
                    "experiments", or an environment of the remote configuration: "prod", "rc" or "staging".
  --help            This text.
)";

// Returns the exit status, so that main can report and leave in one statement.
int Fail(std::string const& message)
{
    fmt::print(stderr, "lark-backend: {}\n", message);
    return 1;
}

}

int main(int argumentCount, char** arguments)
{
    char const* const home = std::getenv("HOME");
    // Without HOME the state goes below the current folder.
    Lark::Backend::ServerOptions options{.DataFolder = std::string(home ? home : ".") + "/.local/share/lark-backend"};
    std::string setting;
    for (int i = 1; i < argumentCount; ++i) {
        std::string_view const name = arguments[i];
        if (name == "--help") {
            fmt::print("{}", Help);
            return 0;
        }
        if (name != "--data" && name != "--port-base" && name != "--set")
            return Fail(fmt::format("unknown option {}; --help tells them all", name));
        // Steps on to the value, whatever it looks like: "--data --help" names a folder "--help".
        if (++i == argumentCount)
            return Fail(fmt::format("{} needs a value", name));
        std::string_view const value = arguments[i];
        if (name == "--data") {
            options.DataFolder = value;
        } else if (name == "--set") {
            setting = value;
        } else {
            auto const [end, error] = std::from_chars(value.begin(), value.end(), options.PortBase);
            // All of the text has to be a number, so "80x" is refused. The highest base is 65532,
            // as the fourth port is then 65535, the last there is.
            if (error != std::errc() || end != value.end() || options.PortBase < 0 || options.PortBase > 65532)
                return Fail(fmt::format("{} is no port", value));
        }
    }

    // The threads of the server inherit the mask, so that the signals come to the wait below.
    sigset_t endSignals;
    sigemptyset(&endSignals);
    sigaddset(&endSignals, SIGINT);
    sigaddset(&endSignals, SIGTERM);
    // Has to come before the server is made, since a thread takes over the mask at its start.
    // sigwait also needs the signals blocked, or they would end the process at once.
    pthread_sigmask(SIG_BLOCK, &endSignals, nullptr);
    // Writing to a connection that the other side has closed then fails with an error instead of
    // ending the process.
    std::signal(SIGPIPE, SIG_IGN);
    try {
        if (!setting.empty()) {
            Lark::Backend::ChangeSetting(options, setting);
            return 0;
        }
        Lark::Backend::Server const server(options);
        std::string const addresses = fmt::format("LocalAPIServerUrl={}\nLocalEventServerUrl={}\n"
                                                  "LocalPublicGatewayServerUrl={}\nLocalStaticServerUrl={}\n"
                                                  "Sign in as {} with the password {}\n",
            server.ApiRoot(), server.EventRoot(), server.GatewayRoot(), server.StaticRoot(), server.KnownAccount(),
            server.KnownPassword());
        // The temporary stream closes at the end of the statement, so the file is written before
        // the addresses are printed.
        std::ofstream(options.DataFolder + "/addresses") << addresses;
        fmt::print("{}", addresses);
        // Output into a pipe is buffered, and would otherwise stay unseen while the program waits.
        std::fflush(stdout);
        int signal = 0;
        // After a signal the block ends, which destroys the server before the program returns 0.
        sigwait(&endSignals, &signal);
    } catch (std::exception const& error) {
        return Fail(error.what());
    }
    return 0;
}
