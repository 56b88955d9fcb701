#pragma once

#include "App/Scripting/Step.h"

#include <functional>
#include <string>
#include <string_view>

#include <sys/types.h>

namespace Lark::App {

// Lark in a child process, which does the steps that it is sent.
class PhoneProcess {
public:
    // The child is this program again, with Option and the label as its arguments. Its main function calls Serve.
    static constexpr char Option[] = "--phone";
    static int Serve(std::string const& label);

    // The label goes before each line of its log. If it can't be started, every step fails.
    PhoneProcess(std::string const& dataFolder, std::string const& label);
    ~PhoneProcess(); // Lets Lark close in good order, unless it has ended already.
    PhoneProcess(PhoneProcess const&) = delete;

    // The callback is called whenever a tick has passed on this phone, which waits for it.
    Failure Run(std::string_view line, std::function<void()> const& onTick);
    Failure RunTick();

    Failure End(); // Fails when Lark doesn't close cleanly: for a leak, say.
    void Kill(); // SIGKILL: nothing gets saved or closed.

private:
    Failure Ask(std::string const& request, std::function<void()> const& onTick);
    Failure WaitForExit();

    pid_t _id = 0; // 0 when there is no process.
    int _socket = -1;
};

}
