#pragma once

#include "Core/Cancellation.h"
#include "Device/HttpClient.h"

#include <chrono>
#include <memory>

namespace Lark::App {

// The real client behind a connection that a script can cut or slow down. Event streams go through it too.
class Network final : public Device::HttpClient {
public:
    Task<Device::HttpResult> Send(Device::HttpRequest request, CancellationToken token) override;
    bool Configure(Device::HttpSettings settings) override;

    // Every new request is held back for the delay, and times out if that is longer than it may take.
    void Connect(std::chrono::milliseconds delay);
    // Requests under way fail too, whether or not they have reached the server.
    void Disconnect() { _connection.Cancel(); }

private:
    std::unique_ptr<HttpClient> _client = HttpClient::Create();
    Device::HttpSettings _settings;
    std::chrono::milliseconds _delay{};
    CancellationSource _connection; // Cancelled while there is none.
};

}
