/*
 * Carries short texts between processes through a Unix domain socket file, one connection for each
 * text, whose end is the sender closing it. Constructing a Mailbox binds the path and starts a
 * thread, which accepts one connection at a time, reads it whole and posts the text to the UI
 * thread. Closing the write end of a pipe interrupts the thread's polling, so the destructor can
 * join it before closing the descriptors that the thread uses.
 */
#include "Core/Mailbox.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <filesystem>

#include <poll.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include "Core/Log.h"
#include "Core/MainLoop.h"

namespace Lark {

namespace {

constexpr size_t MaxLength = 8192;
constexpr std::chrono::seconds Patience(1); // With another program that hangs.

// A socket that is bound or connected there. -1 when that isn't possible.
int Open(std::string const& path, int (*attach)(int, sockaddr const*, socklen_t))
{
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    // The copy below adds no zero byte, so the path must be shorter than sun_path for the zeroed
    // address to end it.
    if (path.empty() || path.size() >= sizeof(address.sun_path))
        return -1;
    std::memcpy(address.sun_path, path.data(), path.size());
    auto const socket = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    timeval const patience{.tv_sec = Patience.count()};
    setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof(patience)); // Also for connecting.
    if (socket < 0 || attach(socket, reinterpret_cast<sockaddr const*>(&address), sizeof(address)) == 0)
        return socket;
    close(socket);
    return -1;
}

// What the other side sends, when it comes whole and in time. Closing the pipe ends it at once.
std::string ReadAll(int connection, int end)
{
    using namespace std::chrono;
    // One deadline for the whole text, so a sender that trickles bytes can't renew it.
    auto const deadline = steady_clock::now() + Patience;
    std::string text;
    while (text.size() <= MaxLength) {
        pollfd events[] = {{connection, POLLIN, 0}, {end, 0, 0}};
        auto const left = duration_cast<milliseconds>(deadline - steady_clock::now()).count();
        if (left <= 0 || poll(events, 2, int(left)) <= 0 || events[1].revents)
            return {};
        char part[1024];
        auto const count = read(connection, part, sizeof(part));
        if (count <= 0)
            return count == 0 ? text : std::string();
        text.append(part, size_t(count));
    }
    // Too long a text is dropped, not cut: 8192 bytes still pass, 8193 don't.
    return {};
}

}

bool Mailbox::Send(std::string const& path, std::string const& text)
{
    auto const connection = Open(path, connect);
    if (connection < 0)
        return false;
    // Without MSG_NOSIGNAL, a receiver that hangs up would end this process by SIGPIPE. True means
    // that the system took the whole text, not that it was read.
    bool const isSent = send(connection, text.data(), text.size(), MSG_NOSIGNAL) == ssize_t(text.size());
    close(connection);
    return isSent;
}

std::string Mailbox::SharedPath(std::string_view name)
{
    bool const isPlain = std::ranges::all_of(name, [](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z')
            || letter == '-' || letter == '_';
    });
    if (name.empty() || !isPlain)
        return {};
    std::error_code error;
    auto const folder = (std::filesystem::temp_directory_path(error) / ("lark-" + std::to_string(getuid()))).string();
    mkdir(folder.c_str(), S_IRWXU);
    // Anybody may have made a folder of that name.
    struct stat info{};
    // lstat doesn't follow a symbolic link, so one in the folder's place fails the S_ISDIR test.
    bool const isOwn = lstat(folder.c_str(), &info) == 0 && S_ISDIR(info.st_mode) && info.st_uid == getuid()
        && (info.st_mode & (S_IRWXG | S_IRWXO)) == 0;
    return isOwn ? folder + "/" + std::string(name) : std::string();
}

Mailbox::Mailbox(std::string path, Receiver receive)
    : _path(std::move(path)), _receiver(std::make_shared<Receiver>(std::move(receive)))
{
    // Whoever answers owns the path: _socket stays -1, so the destructor leaves that file alone. A
    // Mailbox at the other end sees an empty text, which Receive drops.
    if (auto const other = Open(_path, connect); other >= 0) {
        close(other);
        return;
    }
    unlink(_path.c_str()); // Left by a program that was killed.
    _socket = Open(_path, bind);
    // Connections are refused until listen, so the file mode is set before anyone gets in.
    if (_socket < 0 || chmod(_path.c_str(), S_IRUSR | S_IWUSR) != 0 || listen(_socket, 4) != 0 || pipe(_end) != 0) {
        Log::Warning("Nothing can be received in " + std::filesystem::path(_path).parent_path().string());
        return;
    }
    _thread = std::thread([this] { Receive(); });
}

Mailbox::~Mailbox()
{
    if (_thread.joinable()) {
        close(_end[1]);
        _thread.join();
        close(_end[0]);
    }
    if (_socket >= 0) {
        close(_socket);
        unlink(_path.c_str());
    }
}

void Mailbox::Receive() const
{
    for (;;) {
        pollfd events[] = {{_socket, POLLIN, 0}, {_end[0], 0, 0}};
        if (poll(events, 2, -1) < 0 && errno != EINTR)
            return;
        if (events[1].revents)
            return;
        if (!events[0].revents)
            continue;
        auto const connection = accept(_socket, nullptr, nullptr);
        if (connection < 0)
            continue;
        auto const text = ReadAll(connection, _end[0]);
        close(connection);
        if (text.empty())
            continue;
        // The receiver is held weakly, so a text still queued when the Mailbox is destroyed is
        // dropped.
        MainLoop::Post([text, weak = std::weak_ptr(_receiver)] {
            if (auto const receiver = weak.lock())
                (*receiver)(text);
        });
    }
}

}
