#pragma once

#include <string>
#include <thread>

namespace Lark::Device {

// Desktops start a program anew for each link. The second one drops the link here and ends; the running one hears of it
// by Links::OnLinkOpened.
class LinkMailbox {
public:
    // False when no program receives links there.
    static bool Send(std::string const& path, std::string const& link);

    // Receives until its end, unless somebody else does already. The path is a file name of at most 100 characters.
    explicit LinkMailbox(std::string path);
    ~LinkMailbox();
    LinkMailbox(LinkMailbox const&) = delete;

private:
    void Receive() const;

    std::string _path;
    int _socket = -1;
    int _end[2] = {-1, -1}; // A pipe whose closing ends the thread.
    std::thread _thread;
};

}
