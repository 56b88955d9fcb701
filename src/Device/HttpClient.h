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
    std::string Proxy; // Empty for a direct connection.
};

// Sends HTTP requests. Certificates are always verified, and a redirect from https to http is never followed.
class HttpClient : public Provided<HttpClient> {
public:
    // The task never throws: every outcome is reported as a state of the result.
    virtual Task<HttpResult> Send(HttpRequest request, CancellationToken token = {}) = 0;

    // For requests sent from now on. False when the proxy's address can't be used; then it is left out.
    virtual bool Configure(HttpSettings settings) = 0;

    static std::unique_ptr<HttpClient> Create();
};

}
