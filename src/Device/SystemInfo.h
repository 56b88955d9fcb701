#pragma once

#include <memory>
#include <string>

#include "Device/Provided.h"

namespace Lark::Device {

// Information about the device.
class SystemInfo : public Provided<SystemInfo> {
public:
    virtual std::string PlatformName() const = 0; // "Linux", "Android"
    virtual int AndroidSdkLevel() const { return -1; } // -1 on everything else.
    virtual std::string Language() const = 0; // Two letters: "da". "en" when unknown.
    virtual std::string Country() const = 0; // Two capital letters: "DK". Empty when unknown.
    virtual int MemoryMegabytes() const = 0;
    // Stable for as long as the application stays installed.
    virtual std::string DeviceId() const = 0;

    // Where files stay until the application is removed.
    virtual std::string PersistentDataFolder() const = 0;

    virtual std::string PicturesFolder() const { return {}; } // The user's own. Empty when there is none.

    static std::unique_ptr<SystemInfo> Create();
};

class SimulatedSystemInfo final : public SystemInfo {
public:
    std::string PlatformName() const override { return Platform; }
    int AndroidSdkLevel() const override { return SdkLevel; }
    std::string Language() const override { return LanguageCode; }
    std::string Country() const override { return CountryCode; }
    int MemoryMegabytes() const override { return Memory; }
    std::string DeviceId() const override { return Id; }
    std::string PersistentDataFolder() const override { return DataFolder; }

    std::string Platform = "Linux";
    int SdkLevel = -1;
    std::string LanguageCode = "en";
    std::string CountryCode = "GB";
    int Memory = 4096;
    std::string Id = "simulated-device";
    std::string DataFolder;
};

}
