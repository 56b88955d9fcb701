#include "App/Scripting/PhoneProcess.h"

#include "App/Scripting/Handset.h"
#include "App/Scripting/Phone.h"
#include "Core/Log.h"
#include "Core/UnhandledExceptions.h"

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <utility>
#include <vector>

#include <fcntl.h>
#include <spawn.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Lark::App {

namespace {

// Each message is one packet, whose first character says what it is.
namespace Message {
constexpr char Step = 's'; // To the phone, with a line of the script.
constexpr char Tick = 't'; // To the phone: run one. From it: one has passed, and it waits for GoOn.
constexpr char GoOn = 'g';
constexpr char Finish = 'f'; // To the phone: the script has ended.
constexpr char Done = 'd'; // From the phone, with the failure if there is one.
}

constexpr int PhoneSocket = 3; // In the child.
constexpr std::size_t LongestMessage = 64 * 1024;

void Send(int socket, std::string_view message)
{
    while (send(socket, message.data(), std::min(message.size(), LongestMessage), MSG_NOSIGNAL) < 0 && errno == EINTR) {
    }
}

// Empty once the other side has gone.
std::string Receive(int socket)
{
    char message[LongestMessage];
    ssize_t length = 0;
    while ((length = recv(socket, message, sizeof(message), 0)) < 0 && errno == EINTR) {}
    return std::string(message, std::size_t(std::max<ssize_t>(length, 0)));
}

void LabelLog(std::string const& label)
{
    Log::SetSink([label](LogLevel level, std::string_view text) {
        auto const kind = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
        std::fprintf(stderr, "[%s] %s%.*s\n", label.c_str(), kind, int(text.size()), text.data());
    });
}

// The child's side. Lark starts with the first step that needs it, so the steps before that set up the device.
class Child {
public:
    Failure Answer(std::string const& request)
    {
        if (request.front() == Message::Step)
            return Run(Step::Parse(request.substr(1)).value());
        if (_phone && request.front() == Message::Tick)
            _phone->RunTick();
        if (_phone && request.front() == Message::Finish)
            _phone->FinishFilm();
        return {};
    }

    std::string DescribeScreen()
    {
        return _application ? "\nThe screen shows:\n" + Stage::ScreenReader::Describe(_application->GetScene()) : "";
    }

private:
    Failure Run(Step step)
    {
        if (Handset::Knows(step.Verb()))
            return _handset.Run(std::move(step));
        if (!_phone) {
            _handset.Attach(_application.emplace(_handset.Screen()).GetScene());
            _phone.emplace(*_application).OnTick = [] {
                Send(PhoneSocket, {&Message::Tick, 1});
                Receive(PhoneSocket);
            };
        }
        return _phone->Run(std::move(step));
    }

    Handset _handset;
    std::optional<Application> _application;
    std::optional<Phone> _phone;
};

}

int PhoneProcess::Serve(std::string const& label)
{
    prctl(PR_SET_PDEATHSIG, SIGKILL); // A script that is killed leaves no phone behind.
    fcntl(PhoneSocket, F_SETFD, FD_CLOEXEC);
    if (!label.empty())
        LabelLog(label);
    Failure exception;
    auto const listening = OnExceptionLogged().Add([&](std::string const& text) {
        if (exception.empty())
            exception = "an exception was logged: " + text;
    });
    {
        Child child;
        for (auto request = Receive(PhoneSocket); !request.empty(); request = Receive(PhoneSocket)) {
            auto failure = child.Answer(request);
            if (!exception.empty())
                failure = std::exchange(exception, {}); // More telling than what didn't show because of it.
            Send(PhoneSocket, Message::Done + failure + (failure.empty() ? "" : child.DescribeScreen()));
        }
    }
    return exception.empty() ? 0 : 1; // One while closing counts too.
}

PhoneProcess::PhoneProcess(std::string const& dataFolder, std::string const& label)
{
    int sockets[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, sockets) != 0)
        return;
    _socket = sockets[0];

    auto const data = "LARK_DATA=" + dataFolder;
    std::vector<char const*> variables = {data.c_str()};
    for (auto variable = environ; *variable; ++variable) {
        if (!std::string_view(*variable).starts_with("LARK_DATA="))
            variables.push_back(*variable);
    }
    variables.push_back(nullptr);
    char const* const arguments[] = {"lark", Option, label.c_str(), nullptr};

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, sockets[1], PhoneSocket);
    if (posix_spawn(&_id, "/proc/self/exe", &files, nullptr, const_cast<char**>(arguments),
            const_cast<char**>(variables.data()))
        != 0)
        _id = 0;
    posix_spawn_file_actions_destroy(&files);
    close(sockets[1]);
}

PhoneProcess::~PhoneProcess() { WaitForExit(); }

Failure PhoneProcess::Run(std::string_view line, std::function<void()> const& onTick)
{
    return Ask(Message::Step + std::string(line), onTick);
}

Failure PhoneProcess::RunTick()
{
    return Ask({Message::Tick}, [] {});
}

Failure PhoneProcess::End()
{
    auto const failure = Ask({Message::Finish}, [] {});
    return failure.empty() ? WaitForExit() : failure;
}

void PhoneProcess::Kill()
{
    if (_id != 0)
        kill(_id, SIGKILL);
    WaitForExit();
}

Failure PhoneProcess::Ask(std::string const& request, std::function<void()> const& onTick)
{
    if (_id == 0)
        return "Lark isn't running";
    Send(_socket, request);
    for (auto answer = Receive(_socket); !answer.empty(); answer = Receive(_socket)) {
        if (answer.front() == Message::Done)
            return answer.substr(1);
        onTick();
        Send(_socket, {&Message::GoOn, 1});
    }
    auto const failure = WaitForExit();
    return failure.empty() ? "Lark has ended" : failure;
}

// Closing the socket tells the child to end.
Failure PhoneProcess::WaitForExit()
{
    if (_socket >= 0)
        close(std::exchange(_socket, -1));
    int status = 0;
    while (_id != 0 && waitpid(_id, &status, 0) < 0 && errno == EINTR) {}
    _id = 0;
    if (WIFSIGNALED(status))
        return std::string("Lark has crashed: ") + strsignal(WTERMSIG(status));
    return WEXITSTATUS(status) == 0 ? "" : "Lark has ended with status " + std::to_string(WEXITSTATUS(status));
}

}
