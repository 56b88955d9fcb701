#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Device/Provided.h"

namespace Lark::Device {

// Links between this application and the others on the device.
class Links : public Provided<Links> {
public:
    // Opens an address (https, mailto, tel and the like) with the application that the user has chosen for it.
    // False when the address has no scheme or nothing could be started.
    virtual bool Open(std::string const& url) = 0;

    // Raised when Open has started something that found no application for the address.
    Event<std::string const&> OnNotOpened;

    // The settings of the device, where the user allows what this application needs.
    virtual bool HasSettings() const = 0;
    virtual void OpenSettings() = 0;

    // Whether the application with this identifier is installed. True where the platform doesn't tell.
    virtual bool IsInstalled(std::string const& application) const = 0;

    // The link that started the program. Empty when there was none.
    std::string LaunchLink;
    // A link to this application that was opened while it runs.
    Event<std::string const&> OnLinkOpened;

    static std::unique_ptr<Links> Create();
};

// Records the links instead of opening them.
class SimulatedLinks final : public Links {
public:
    bool Open(std::string const& url) override
    {
        Opened.push_back(url);
        return true;
    }
    bool HasSettings() const override { return !IsWithoutSettings; }
    void OpenSettings() override { ++SettingsOpened; }
    bool IsInstalled(std::string const& application) const override
    {
        return std::find(Missing.begin(), Missing.end(), application) == Missing.end();
    }

    std::vector<std::string> Opened;
    std::vector<std::string> Missing;
    int SettingsOpened = 0;
    bool IsWithoutSettings = false;
};

}
