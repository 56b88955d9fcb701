#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "Core/Cancellation.h"
#include "Core/Task.h"
#include "Device/Http.h"
#include "Device/Provided.h"

namespace Lark::Device {

struct HttpSettings {
    std::chrono::milliseconds ConnectTimeout = std::chrono::seconds(20);
    std::chrono::milliseconds Timeout = std::chrono::seconds(60);
    int MaxConnectionsPerServer = 6;
    std::chrono::seconds IdleConnectionLifetime = std::chrono::seconds(20);
    std::string Proxy; // Empty goes straight to the server.
};

// Sends requests to servers. Certificates are always checked, and what came over https is never fetched over http.
class HttpClient : public Provided<HttpClient> {
public:
    // Never fails as a task: every outcome is a state of the result.
    virtual Task<HttpResult> Send(HttpRequest request, CancellationToken token = {}) = 0;

    // For requests sent from now on. False when the proxy's address can't be used; then it is left out.
    virtual bool Configure(HttpSettings settings) = 0;

    static std::unique_ptr<HttpClient> Create();
};

}
