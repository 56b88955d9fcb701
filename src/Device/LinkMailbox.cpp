/*
 * Hands a link from a newly started program to the running one through a Unix socket at an agreed
 * path. Send connects, writes the link and closes, which marks the link's end. The constructor
 * claims the path and starts a thread that reads one connection after another and posts the links
 * to the main loop. The destructor ends that thread before it closes what the thread uses.
 */
#include "Device/LinkMailbox.h"

#include <cstring>

#include <poll.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Device/Links.h"

namespace Lark::Device {

namespace {

constexpr size_t MaxLength = 8192;

// A socket that is bound or connected there. -1 when that isn't possible.
int Open(std::string const& path, int (*attach)(int, sockaddr const*, socklen_t))
{
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    // One byte must stay free for the zero that ends the path; the zeroed address supplies it.
    if (path.empty() || path.size() >= sizeof(address.sun_path))
        return -1;
    std::memcpy(address.sun_path, path.data(), path.size());
    auto const socket = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (socket < 0 || attach(socket, reinterpret_cast<sockaddr const*>(&address), sizeof(address)) == 0)
        return socket;
    close(socket);
    return -1;
}

// What the other side sends within a second.
std::string ReadAll(int connection)
{
    timeval const patience{.tv_sec = 1};
    setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience));
    std::string text;
    char part[1024];
    ssize_t count = 0;
    while (text.size() <= MaxLength && (count = read(connection, part, sizeof(part))) > 0)
        text.append(part, size_t(count));
    // A count of 0 means that the sender closed. A timeout gives -1 and a text over 8192 bytes
    // leaves the loop early, so both yield nothing.
    return count == 0 && text.size() <= MaxLength ? text : std::string();
}

}

bool LinkMailbox::Send(std::string const& path, std::string const& link)
{
    auto const connection = Open(path, connect);
    if (connection < 0)
        return false;
    bool const isSent = send(connection, link.data(), link.size(), MSG_NOSIGNAL) == ssize_t(link.size());
    close(connection);
    return isSent;
}

LinkMailbox::LinkMailbox(std::string path) : _path(std::move(path))
{
    // Somebody answers, so the path is theirs: _socket stays -1 and the destructor leaves the file
    // alone. This empty connection posts no link there.
    if (auto const other = Open(_path, connect); other >= 0) {
        close(other);
        return;
    }
    unlink(_path.c_str()); // Left by a program that was killed.
    _socket = Open(_path, bind);
    // The mode is set before listen, since nobody can connect until then.
    if (_socket < 0 || chmod(_path.c_str(), S_IRUSR | S_IWUSR) != 0 || listen(_socket, 4) != 0 || pipe(_end) != 0) {
        Log::Warning("Links can't be received at " + _path);
        return;
    }
    _thread = std::thread([this] { Receive(); });
}

LinkMailbox::~LinkMailbox()
{
    if (_thread.joinable()) {
        // This makes poll report a hang-up on _end[0], which wakes the thread.
        close(_end[1]);
        _thread.join();
        close(_end[0]);
    }
    if (_socket >= 0) {
        close(_socket);
        unlink(_path.c_str());
    }
}

void LinkMailbox::Receive() const
{
    for (;;) {
        // A hang-up is reported even with no events asked for. After an interrupted poll revents
        // is still 0, so the loop waits again.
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
        auto const link = ReadAll(connection);
        close(connection);
        if (!link.empty())
            MainLoop::Post([link] { Links::Get().OnLinkOpened(link); });
    }
}

}
