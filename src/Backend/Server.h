#pragma once

#include <memory>
#include <string>

namespace Lark::Backend {

struct ServerOptions {
    std::string DataFolder;     // Made when missing. Holds the state.
    std::string ResourceFolder; // The packaged world. Empty: found beside or above the program.
    int PortBase = 8080;        // This port and the next three, or free ones above them. 0 takes any.
};

// Goes up from the program until a folder holds the packaged world. Throws std::runtime_error.
std::string FindWorldFolder();

// Takes "SOURCE/KEY=VALUE". The server may be running. Throws std::runtime_error.
void ChangeSetting(ServerOptions const& options, std::string const& setting);

// The server for one machine: the core API, the event stream, the gateway and the static files, each on its port of the
// loopback address.
class Server {
public:
    // Opens the state, makes the world at the first start, and serves until destroyed. Throws std::runtime_error.
    explicit Server(ServerOptions options);
    ~Server();

    // Addresses with a slash at their end.
    std::string ApiRoot() const;
    std::string EventRoot() const;
    std::string GatewayRoot() const;
    std::string StaticRoot() const;

    // The golfer made for trying things out, who has friends.
    std::string KnownAccount() const;
    std::string KnownPassword() const;

private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};

}
