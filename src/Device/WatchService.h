#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "Core/Event.h"
#include "Device/Provided.h"

namespace Lark::Device {

// Carries named events with a JSON text between the phone and a watch. A desktop has no watch: nothing goes, and
// nothing comes.
class IWatchService : public Provided<IWatchService> {
public:
    virtual void Initialize() {} // Begins to listen.
    virtual void SendEvent(std::string const& /*eventName*/, std::string const& /*eventPayload*/) {}
    virtual bool IsAppleWatch() const { return false; }

    Event<std::string const&, std::string const&> OnWatchEvent; // Name and payload, on the UI thread.

    static std::unique_ptr<IWatchService> Create() { return std::make_unique<IWatchService>(); }
};

// For a test that plays the watch.
class SimulatedWatchService final : public IWatchService {
public:
    void SendEvent(std::string const& eventName, std::string const& eventPayload) override
    {
        Sent.emplace_back(eventName, eventPayload);
    }
    bool IsAppleWatch() const override { return true; }

    std::vector<std::pair<std::string, std::string>> Sent;
};

}
