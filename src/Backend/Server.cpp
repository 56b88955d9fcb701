#include "Backend/Server.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <filesystem>
#include <future>
#include <list>
#include <stdexcept>
#include <thread>

#include <arpa/inet.h>
#include <httplib.h>
#include <sys/socket.h>
#include <unistd.h>

#include "Backend/Api.h"
#include "Backend/EventHub.h"
#include "Backend/Secrets.h"
#include "Backend/Time.h"
#include "Backend/World.h"
#include "Core/FolderLock.h"
#include "Core/Log.h"

namespace Lark::Backend {

namespace {

namespace fs = std::filesystem;

constexpr char const* Address = "127.0.0.1";

std::string Token(httplib::Request const& request)
{
    constexpr std::string_view prefix = "Bearer ";
    std::string const header = request.get_header_value("Authorization");
    return header.starts_with(prefix) ? header.substr(prefix.size()) : "";
}

// A packed body, or the same part of a file many times, could fill the memory. Lark sends neither.
httplib::Server::HandlerResponse RefuseSwelling(httplib::Request const& request, httplib::Response& response)
{
    bool const isPacked = request.has_header("Content-Encoding");
    if (!isPacked && request.ranges.size() <= 1)
        return httplib::Server::HandlerResponse::Unhandled;
    response.status = isPacked ? 415 : 416;
    return httplib::Server::HandlerResponse::Handled;
}

// The library holds a thread for as long as a connection lives, so a pool of any fixed size could be used up by event
// streams and idle clients. Called by the listening thread only.
class ThreadPerConnection final : public httplib::TaskQueue {
public:
    void enqueue(std::function<void()> serve) override
    {
        _connections.remove_if([](std::future<void> const& connection) {
            return connection.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        });
        _connections.push_back(std::async(std::launch::async, std::move(serve)));
    }
    void shutdown() override { _connections.clear(); } // Waits for each.

private:
    std::list<std::future<void>> _connections;
};

// The library doesn't tell its connections, and would wait for each to time out. `how` is as for shutdown.
void EndConnections(int port, int how)
{
    std::error_code error;
    for (auto const& entry : fs::directory_iterator("/proc/self/fd", error)) {
        int const file = std::atoi(entry.path().filename().c_str());
        sockaddr_in address{};
        socklen_t length = sizeof address;
        if (getsockname(file, reinterpret_cast<sockaddr*>(&address), &length) == 0 && address.sin_family == AF_INET
            && ntohs(address.sin_port) == port)
            shutdown(file, how);
    }
}

// Only its owner may look into the folder: it holds every golfer's data.
std::string const& MakeFolder(std::string const& folder)
{
    fs::create_directories(folder);
    fs::permissions(folder, fs::perms::owner_all);
    return folder;
}

constexpr char const* StateName = "lark.db";
constexpr char const* OldMark = ".old";

std::string StateFile(ServerOptions const& options) { return MakeFolder(options.DataFolder) + "/" + StateName; }

std::string ResourcesOf(ServerOptions const& options)
{
    return options.ResourceFolder.empty() ? FindWorldFolder() : options.ResourceFolder;
}

// A state with other tables than ours is kept under a name of its own, and a new world begins.
std::string SetOldStateAside(std::string const& file)
{
    {
        Database database(file);
        if (!IsOutdated(database))
            return file;
    }
    int64_t time = UnixNow();
    while (fs::exists(file + OldMark + "-" + std::to_string(time)))
        ++time;
    std::string const mark = OldMark + ("-" + std::to_string(time));
    Log::Warning(
        "All golfers and rounds are new, as the former ones are from another version of the server. Those are kept as "
        + file + mark);
    fs::rename(file, file + mark);
    // What its golfers have sent goes with it.
    if (std::string const sent = fs::path(file).replace_filename("files"); fs::exists(sent))
        fs::rename(sent, sent + mark);
    return file;
}

// Of all that lie beside the state, as its golfers may have come and gone between two versions.
LastNumbers ReadLastNumbersOfOldStates(std::string const& folder)
{
    LastNumbers numbers;
    for (auto const& entry : fs::directory_iterator(folder)) {
        std::string const name = entry.path().filename();
        if (!name.starts_with(StateName + std::string(OldMark)) || name.ends_with("-wal") || name.ends_with("-shm"))
            continue;
        try {
            Database old(entry.path());
            AddLastNumbers(old, numbers);
        } catch (DatabaseError const& error) {
            Log::Warning(entry.path().string() + " can't be read: " + error.what());
        }
    }
    return numbers;
}

std::string PrepareState(FolderLock const& lock, ServerOptions const& options)
{
    if (lock.IsTaken())
        throw std::runtime_error("Another server uses " + options.DataFolder);
    return SetOldStateAside(StateFile(options));
}

}

std::string FindWorldFolder()
{
    for (fs::path folder = fs::read_symlink("/proc/self/exe").parent_path(); folder != folder.root_path();
        folder = folder.parent_path()) {
        if (fs::exists(folder / "resources/World"))
            return folder / "resources/World";
    }
    throw std::runtime_error("The folder resources/World is missing");
}

void ChangeSetting(ServerOptions const& options, std::string const& setting)
{
    size_t const slash = setting.find('/');
    size_t const equals = setting.find('=', std::min(slash, setting.size()));
    if (equals == std::string::npos)
        throw std::runtime_error("A setting is written SOURCE/KEY=VALUE");
    Database database(StateFile(options));
    if (IsOutdated(database))
        throw std::runtime_error("The state comes from another version of the server: start this one first");
    PrepareWorld(database, ResourcesOf(options), [&] { return ReadLastNumbersOfOldStates(options.DataFolder); });
    database.Execute("INSERT OR REPLACE INTO Settings VALUES (?, ?, ?)", setting.substr(0, slash),
        setting.substr(slash + 1, equals - slash - 1), setting.substr(equals + 1));
}

struct Server::Parts {
    struct Port {
        httplib::Server Http;
        int Number = 0;
        int Socket = -1;
        std::future<void> Listener; // Ends after its last connection.
        std::string Root(std::string const& path) const
        {
            return "http://" + std::string(Address) + ":" + std::to_string(Number) + path;
        }
    };
    enum { Core, Events, Gateway, Static };

    explicit Parts(ServerOptions const& options)
        : Lock(MakeFolder(options.DataFolder)), Db(PrepareState(Lock, options)), ResourceFolder(ResourcesOf(options))
    {
        for (int i = 0; i < int(Ports.size()); ++i)
            Bind(Ports[i], options.PortBase == 0 ? 0 : options.PortBase + i);

        PrepareWorld(Db, ResourceFolder, [&] { return ReadLastNumbersOfOldStates(options.DataFolder); });
        // Phones never send again what has been answered, so it must outlast a power cut, too.
        Db.ExecuteScript("PRAGMA synchronous = FULL");
        Calls = std::make_unique<Api>(Db,
            Surroundings{.StaticRoot = Ports[Static].Root("/"),
                .DataFolder = options.DataFolder,
                .ResourceFolder = ResourceFolder},
            [this](GolferEvent const& event) { Hub.Send(event); });
        AddAllCalls(*Calls);

        Serve(Ports[Core], "/api/", "");
        Serve(Ports[Gateway], "/", "gateway/");
        Serve(Ports[Static], "/", "static/");
        Ports[Events].Http.set_pre_routing_handler(RefuseSwelling);
        Ports[Events].Http.Get(
            "/sse/user/(\\w+)", [this](auto const& request, auto& response) { OpenStream(request, response); });
        for (Port& port : Ports) {
            port.Listener = std::async(std::launch::async, [&port] { port.Http.listen_after_bind(); });
            while (!port.Http.is_running())
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    ~Parts()
    {
        Hub.CloseAll();
        for (Port& port : Ports) {
            port.Http.stop();
            EndConnections(port.Number, SHUT_RD);
        }
        // Answers under way still go out, unless their client doesn't read them.
        auto const end = std::chrono::steady_clock::now() + std::chrono::milliseconds(500);
        for (Port& port : Ports) {
            if (port.Listener.wait_until(end) == std::future_status::timeout)
                EndConnections(port.Number, SHUT_RDWR);
        }
        for (Port& port : Ports)
            port.Listener.wait();
    }

    void Bind(Port& port, int number)
    {
        port.Http.new_task_queue = [] { return new ThreadPerConnection; };
        port.Http.set_tcp_nodelay(true);
        // A tournament with all its scores has about one megabyte. Films come through the port of the files.
        port.Http.set_payload_max_length(&port == &Ports[Static] ? 256 << 20 : 4 << 20);
        // The library would let two servers share a port.
        port.Http.set_socket_options([&port](int socket) {
            port.Socket = socket;
            int const yes = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });
        bool isBound = number == 0 && (port.Number = port.Http.bind_to_any_port(Address)) > 0;
        // Another program may have the port. Steps of four leave the usual ones to the other three.
        for (; !isBound && number > 0 && number <= 65535; number += 4)
            isBound = port.Http.bind_to_port(Address, port.Number = number);
        if (!isBound)
            throw std::runtime_error("No port is free");
        // The library lets five connections wait to be accepted. Any more would have to try again a second later.
        listen(port.Socket, SOMAXCONN);
    }

    // What lies below the root goes to the calls of the family.
    void Serve(Port& port, std::string const& root, std::string const& family)
    {
        auto const handle = [this, root, family](httplib::Request const& request, httplib::Response& response) {
            if (!request.target.starts_with(root)) {
                response.status = 404;
                return;
            }
            std::string const method = request.method == "HEAD" ? "GET" : request.method; // The library drops the body.
            HttpAnswer answer = Calls->Handle(
                {method, family + request.target.substr(root.size()), request.get_header_value("Content-Type"),
                    Token(request), request.body, request.get_header_value("Idempotency-Key")});
            response.status = answer.Status;
            response.set_header("X-Server-Timestamp", std::to_string(answer.Timestamp));
            response.set_header("Request-Id", answer.RequestId);
            response.set_content(std::move(answer.Body), answer.ContentType);
        };
        port.Http.Get(".*", handle).Post(".*", handle).Put(".*", handle).Patch(".*", handle).Delete(".*", handle);
        // Without a length there is no body; the library would wait for one and then refuse the request.
        port.Http.set_pre_routing_handler([handle](httplib::Request const& request, httplib::Response& response) {
            if (RefuseSwelling(request, response) == httplib::Server::HandlerResponse::Handled)
                return httplib::Server::HandlerResponse::Handled;
            if (request.has_header("Content-Length") || request.has_header("Transfer-Encoding"))
                return httplib::Server::HandlerResponse::Unhandled;
            handle(request, response);
            return httplib::Server::HandlerResponse::Handled;
        });
    }

    void OpenStream(httplib::Request const& request, httplib::Response& response)
    {
        int64_t const userId = Calls->UserOf(Token(request));
        std::string const wanted = request.matches[1];
        if (userId == 0 || (wanted != "me" && wanted != std::to_string(userId))) {
            response.status = userId == 0 ? 401 : 403;
            return;
        }
        auto const stream = Hub.Open(userId, Digest(Token(request)));
        response.set_header("Cache-Control", "no-store");
        response.set_chunked_content_provider(
            "text/event-stream",
            [this, stream, token = Token(request)](size_t, httplib::DataSink& sink) {
                std::string const text = Hub.Wait(stream);
                if (text.empty() || Calls->UserOf(token) == 0) {
                    sink.done();
                    return true;
                }
                return sink.write(text.data(), text.size());
            },
            [this, stream](bool) { Hub.Close(stream); });
    }

    FolderLock Lock;
    Database Db;
    std::string ResourceFolder;
    EventHub Hub;
    std::unique_ptr<Api> Calls;
    std::array<Port, 4> Ports;
};

Server::Server(ServerOptions options) : _parts(std::make_unique<Parts>(options)) {}

Server::~Server() = default;

std::string Server::ApiRoot() const { return _parts->Ports[Parts::Core].Root("/api/"); }
std::string Server::EventRoot() const { return _parts->Ports[Parts::Events].Root("/"); }
std::string Server::GatewayRoot() const { return _parts->Ports[Parts::Gateway].Root("/"); }
std::string Server::StaticRoot() const { return _parts->Ports[Parts::Static].Root("/"); }
std::string Server::KnownAccount() const
{
    return Text(ReadWorldFile(_parts->ResourceFolder, "world.json"), "KnownAccount");
}
std::string Server::KnownPassword() const
{
    return Text(ReadWorldFile(_parts->ResourceFolder, "world.json"), "Password");
}

}
