/*
 * Runs a small HTTP server inside the test's process and lets a function decide what a client
 * gets. An acceptor thread takes connections and gives each a thread that reads a request, records
 * it under the mutex and calls the script, until the client or the script ends the connection.
 * Scripts can therefore run at the same time on several threads. The destructor sets _isEnding,
 * which ends the waits, and joins all threads before the members go.
 */
#pragma once

#include <algorithm>
#include <atomic>
#include <chrono>
#include <functional>
#include <list>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Lark::Testing {

// What a client has sent, as it came.
struct ReceivedRequest {
    std::string Method;
    std::string Target;
    std::vector<std::pair<std::string, std::string>> Headers; // Names in small letters.
    std::string Body;

    // Expects the name in small letters, as they are stored. The first of several equal names
    // wins, and a missing header looks like an empty one.
    std::string Header(std::string const& name) const
    {
        auto const found =
            std::find_if(Headers.begin(), Headers.end(), [&name](auto const& header) { return header.first == name; });
        return found == Headers.end() ? "" : found->second;
    }
};

// A server on the loopback address that answers as a test wants it: slowly, wrongly, in part or not at all.
class ScriptedServer {
public:
    // A script's hold on one client. It doesn't own the socket, which the serving thread closes.
    class Connection {
    public:
        Connection(ScriptedServer& server, int socket) : _server(server), _socket(socket) {}

        void Send(std::string const& bytes)
        {
            // send may take fewer bytes than offered, so the rest is offered again. If the client
            // has gone, the remainder is dropped; MSG_NOSIGNAL prevents the signal that would end
            // the whole test program.
            for (std::size_t sent = 0; sent < bytes.size();) {
                auto const count = send(_socket, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
                if (count <= 0)
                    return;
                sent += std::size_t(count);
            }
        }
        void Answer(
            int status, std::string const& body, std::string const& headers = "Content-Type: application/json\r\n")
        {
            // Each line in headers must bring its own \r\n, as Content-Length follows directly.
            Send("HTTP/1.1 " + std::to_string(status) + " Status\r\n" + headers
                + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
        }
        // Ends early with the server.
        void Wait(std::chrono::milliseconds time)
        {
            auto const end = std::chrono::steady_clock::now() + time;
            // Looks at the flag every 2 ms, so a script that waits for 20 s hardly delays the
            // destructor.
            while (!_server._isEnding && std::chrono::steady_clock::now() < end)
                std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        // Only marks the connection. The script runs on to its end, then Serve stops and the
        // socket is closed.
        void Close() { _isClosed = true; }

    private:
        friend class ScriptedServer;

        ScriptedServer& _server;
        int _socket;
        bool _isClosed = false;
    };

    using Script = std::function<void(Connection&, ReceivedRequest const&)>;

    // The script runs on a thread of its own for each connection.
    explicit ScriptedServer(Script script)
        : _script(std::move(script)), _socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
    {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        // Port 0 asks the system for a free port, so servers don't compete for a fixed one;
        // getsockname tells which it is.
        bind(_socket, reinterpret_cast<sockaddr*>(&address), sizeof(address));
        socklen_t size = sizeof(address);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        _port = ntohs(address.sin_port);
        listen(_socket, 64);
        // Comes last, as the thread needs a socket that listens already.
        _acceptor = std::thread([this] { Accept(); });
    }
    ~ScriptedServer()
    {
        // The order matters: the flag ends the waiting, and once the acceptor is joined nobody
        // adds to _threads, so the list can be walked without a lock.
        _isEnding = true;
        _acceptor.join();
        for (auto& thread : _threads)
            thread.join();
        close(_socket);
    }

    int Port() const { return _port; }
    std::string Url(std::string const& path = "/") const { return "http://127.0.0.1:" + std::to_string(_port) + path; }

    std::vector<ReceivedRequest> Requests() const
    {
        // Returns a copy made under the lock, as connections may add requests while a test reads.
        std::lock_guard const lock(_mutex);
        return _requests;
    }
    int ConnectionCount() const { return _connections; }

private:
    // Waits in steps of 20 ms to notice the end of the server, which gives false. A connection
    // closed by the client counts as readable too; recv then returns 0.
    bool IsReadable(int socket) const
    {
        pollfd waiting{.fd = socket, .events = POLLIN, .revents = 0};
        while (!_isEnding) {
            if (poll(&waiting, 1, 20) > 0)
                return true;
        }
        return false;
    }

    void Accept()
    {
        while (IsReadable(_socket)) {
            int const client = accept4(_socket, nullptr, nullptr, SOCK_CLOEXEC);
            // The client may have gone again since poll reported it.
            if (client < 0)
                continue;
            ++_connections;
            _threads.emplace_back([this, client] {
                Serve(client);
                close(client);
            });
        }
    }

    void Serve(int client)
    {
        Connection connection(*this, client);
        // Outlives a single request: bytes that come after one request belong to the next.
        std::string received;
        ReceivedRequest request;
        while (!connection._isClosed && Read(client, received, request)) {
            {
                std::lock_guard const lock(_mutex);
                // Recorded before the script runs, so a test can wait for a request that is never
                // answered.
                _requests.push_back(request);
            }
            _script(connection, request);
        }
    }

    // Appends up to 16384 bytes. False means that the client has closed, the read failed or the
    // server is ending.
    bool ReadMore(int client, std::string& received) const
    {
        char buffer[16384];
        if (!IsReadable(client))
            return false;
        auto const count = recv(client, buffer, sizeof(buffer), 0);
        if (count > 0)
            received.append(buffer, std::size_t(count));
        return count > 0;
    }

    // Takes one request off the front of received: the head up to its empty line, then as many
    // bytes of body as Content-Length says. Returns false if the connection ends before the
    // request is whole.
    bool Read(int client, std::string& received, ReceivedRequest& request) const
    {
        std::size_t end;
        while ((end = received.find("\r\n\r\n")) == std::string::npos) {
            if (!ReadMore(client, received))
                return false;
        }
        // Keeps the \r\n of the last header, so each line of the head ends alike and the loop
        // below stops exactly at its size.
        auto const head = received.substr(0, end + 2);
        received.erase(0, end + 4);

        request = {};
        // In "GET /a HTTP/1.1" the blanks are at 3 and 6, so the target is the 6 - 3 - 1 = 2
        // characters from 4 on.
        auto const first = head.find(' ');
        auto const second = head.find(' ', first + 1);
        request.Method = head.substr(0, first);
        request.Target = head.substr(first + 1, second - first - 1);
        for (auto start = head.find("\r\n") + 2; start < head.size();) {
            auto const stop = head.find("\r\n", start);
            auto const line = head.substr(start, stop - start);
            auto const colon = line.find(':');
            auto name = line.substr(0, colon);
            std::transform(
                name.begin(), name.end(), name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
            // Skips the blanks after the colon. If nothing follows them, the value is empty.
            auto const value = line.find_first_not_of(' ', colon + 1);
            request.Headers.emplace_back(name, value == std::string::npos ? "" : line.substr(value));
            start = stop + 2;
        }

        auto const length = request.Header("content-length");
        // A request without a Content-Length counts as one without a body.
        auto const size = length.empty() ? 0 : std::stoul(length);
        while (received.size() < size) {
            if (!ReadMore(client, received))
                return false;
        }
        request.Body = received.substr(0, size);
        // What came after the body stays for the next call.
        received.erase(0, size);
        return true;
    }

    Script _script;
    int _socket;
    int _port = 0;
    std::atomic<bool> _isEnding = false;
    std::atomic<int> _connections = 0;
    // Guards _requests, which the connections' threads fill and the test reads.
    mutable std::mutex _mutex;
    std::vector<ReceivedRequest> _requests;
    std::list<std::thread> _threads;
    std::thread _acceptor;
};

}
