/*
 * Catches five fatal signals and std::terminate, and appends a line with the time, the reason and
 * the latest state to a log file. Install opens the file early and keeps the former handlers, to
 * which a crash is passed on once it is written. SetState copies the state into a fixed buffer
 * ahead of time, so that at the crash Tell only has to join texts and make one write call.
 */
#include "Lark/Analytics/CrashHandler.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <csignal>
#include <exception>
#include <utility>

#include <fcntl.h>
#include <unistd.h>

#include "Core/Exceptions.h"

namespace Lark::Analytics::CrashHandler {

namespace {

struct Fault {
    int Signal;
    std::string_view Name;
    struct sigaction Former;
};

std::array<Fault, 5> Faults{{{SIGSEGV, "SIGSEGV", {}}, {SIGBUS, "SIGBUS", {}}, {SIGFPE, "SIGFPE", {}},
    {SIGILL, "SIGILL", {}}, {SIGABRT, "SIGABRT", {}}}};
std::terminate_handler s_formerTerminate = nullptr;
int s_logFile = -1;
bool s_isTold = false;

// Memory of its own: a program that crashes can't be asked for any.
class Line {
public:
    void Clear() { _length = 0; }
    void Add(std::string_view text)
    {
        // Text that doesn't fit is cut: with 4090 characters in use, a text of 10 adds its first
        // 6.
        auto const length = std::min(text.size(), _text.size() - _length);
        std::copy_n(text.begin(), length, _text.begin() + ptrdiff_t(_length));
        _length += length;
    }
    // Fills the digits from the last to the first, with leading zeros: 7 with two digits becomes
    // "07". At most 8 digits fit.
    void Add(unsigned number, unsigned digits, char const* end)
    {
        std::array<char, 8> text{};
        for (unsigned i = digits; i > 0; --i, number /= 10)
            text[i - 1] = char('0' + number % 10);
        Add({text.data(), digits});
        Add(end);
    }
    std::string_view Text() const { return {_text.data(), _length}; }

private:
    std::array<char, 4096> _text{};
    size_t _length = 0;
};

Line s_state;

void Tell(std::string_view reason)
{
    // One crash can come here twice: a terminate handler that ends in abort raises SIGABRT, which
    // OnFault catches. Only the first reason is written.
    if (std::exchange(s_isTold, true))
        return;
    using namespace std::chrono;
    auto const now = floor<seconds>(system_clock::now());
    auto const day = floor<days>(now);
    year_month_day const date(day);
    hh_mm_ss const time(now - day);
    // Static, so that its 4 KB don't burden the stack of a failing thread.
    static Line line;
    line.Add(unsigned(int(date.year())), 4, "-");
    line.Add(unsigned(date.month()), 2, "-");
    line.Add(unsigned(date.day()), 2, "T");
    line.Add(unsigned(time.hours().count()), 2, ":");
    line.Add(unsigned(time.minutes().count()), 2, ":");
    line.Add(unsigned(time.seconds().count()), 2, "+00:00 Crashlytics: crash ");
    line.Add(reason.substr(0, 1000));
    line.Add(" ");
    line.Add(s_state.Text());
    line.Add("\n");
    [[maybe_unused]] auto const written = write(s_logFile, line.Text().data(), line.Text().size());
}

// What handled the signal before does so again, once this returns and the program fails in the same place.
void OnFault(int signal, siginfo_t* info, void*)
{
    for (auto const& fault : Faults) {
        if (fault.Signal != signal)
            continue;
        Tell(fault.Name);
        sigaction(signal, &fault.Former, nullptr);
    }
    // On Linux, a code of zero or less marks a signal sent by a process, which wouldn't come again
    // by itself. It is blocked while this handler runs, so the raised one reaches the former
    // handler after the return.
    if (info->si_code <= 0) // Somebody has sent it.
        raise(signal);
}

[[noreturn]] void OnTerminate()
{
    Tell(DescribeException(std::current_exception()));
    s_formerTerminate();
    std::abort();
}

}

void Install(std::string const& logPath)
{
    // A second pass would store OnFault as its own former handler, and a fault would then never
    // leave it.
    if (s_logFile >= 0)
        return;
    // Without O_CREAT the log must exist already. If it doesn't, no handler is installed, and a
    // later call can try again.
    s_logFile = open(logPath.c_str(), O_WRONLY | O_APPEND | O_CLOEXEC);
    if (s_logFile < 0)
        return;
    // An endless recursion has used up the stack.
    static std::array<char, 64 * 1024> stack;
    stack_t known{};
    // An alternate stack belongs to the calling thread. One that is already set up there is kept.
    if (sigaltstack(nullptr, &known) == 0 && (known.ss_flags & SS_DISABLE)) {
        stack_t const own{.ss_sp = stack.data(), .ss_flags = 0, .ss_size = stack.size()};
        sigaltstack(&own, nullptr);
    }
    for (auto& fault : Faults) {
        struct sigaction action{};
        action.sa_sigaction = OnFault;
        action.sa_flags = SA_SIGINFO | SA_ONSTACK;
        sigaction(fault.Signal, &action, &fault.Former);
    }
    s_formerTerminate = std::set_terminate(OnTerminate);
}

void Uninstall()
{
    if (s_logFile < 0)
        return;
    // The handlers go before the file is closed, so that none of them writes to a closed
    // descriptor.
    for (auto const& fault : Faults)
        sigaction(fault.Signal, &fault.Former, nullptr);
    std::set_terminate(s_formerTerminate);
    close(std::exchange(s_logFile, -1));
}

void SetState(std::string_view state)
{
    s_state.Clear();
    s_state.Add(state);
}

}
