#pragma once

#include <memory>
#include <set>
#include <vector>

#include "Core/Task.h"
#include "Device/Provided.h"

namespace Lark {

class EnumNames; // Core/EnumNames.h

}

namespace Lark::Device {

enum class Permission { Camera = 0, Microphone = 1, GalleryRead = 2, GalleryWrite = 3, Location = 4 };
EnumNames const& NamesOf(Permission);

// What the user allows this application to use.
class IDevicePermission : public Provided<IDevicePermission> {
public:
    // Asks the user where needed, so true means held before or granted just now.
    virtual Task<bool> HasPermission(Permission permission) = 0;

    static std::unique_ptr<IDevicePermission> Create();
};

// Grants everything that isn't in Denied.
class SimulatedPermission final : public IDevicePermission {
public:
    Task<bool> HasPermission(Permission permission) override
    {
        Asked.push_back(permission);
        co_return !Denied.contains(permission);
    }

    std::set<Permission> Denied;
    std::vector<Permission> Asked;
};

}
