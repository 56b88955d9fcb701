#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <thread>

namespace Lark {

// Sends and receives messages between processes of the same user on this machine, addressed by a path.
class Mailbox {
public:
    // False if no process is receiving at that path.
    static bool Send(std::string const& path, std::string const& text);
    // For programs that share nothing but a name of letters, digits, "-" and "_". Empty for any other name.
    static std::string SharedPath(std::string_view name);

    // Receives until it is destroyed, unless the path already has a receiver. The path is a file name of at most 100
    // characters. `receive` is called on the UI thread.
    using Receiver = std::function<void(std::string const& text)>;
    Mailbox(std::string path, Receiver receive);
    ~Mailbox();
    Mailbox(Mailbox const&) = delete;

private:
    void Receive() const;

    std::string _path;
    std::shared_ptr<Receiver> _receiver;
    int _socket = -1;
    int _end[2] = {-1, -1}; // A pipe whose closing ends the thread.
    std::thread _thread;
};

}
