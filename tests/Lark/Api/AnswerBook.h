#pragma once

#include <map>
#include <mutex>
#include <string>

#include "Device/ScriptedServer.h"

namespace Lark::Testing {

// What a test's server has to say, by method and path: Answer("GET user/7/community", "[]"). It fails at everything
// else. A fixture has this as its first base, since it has to outlive the server.
class AnswerBook {
public:
    // The data of the envelope; a whole file of the static server.
    void Answer(std::string const& call, std::string const& data)
    {
        std::lock_guard const lock(_mutex);
        _answers[call] = data;
    }
    void Refuse(std::string const& call)
    {
        std::lock_guard const lock(_mutex);
        _answers.erase(call);
    }

protected:
    ScriptedServer::Script ReadOut()
    {
        return [this](ScriptedServer::Connection& connection, ReceivedRequest const& request) {
            std::lock_guard const lock(_mutex);
            // Without family and version: "/api/2/".
            auto const path = request.Target.substr(0, request.Target.find('?'));
            auto const found = _answers.find(request.Method + " " + path.substr(path.find('/', 5) + 1));
            if (found == _answers.end())
                connection.Answer(500, "{}");
            else if (path.starts_with("/static/"))
                connection.Answer(200, found->second);
            else
                connection.Answer(200, R"({"Success":true,"Data":)" + found->second + "}");
        };
    }

private:
    std::mutex _mutex;
    std::map<std::string, std::string> _answers;
};

}
