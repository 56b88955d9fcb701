/*
 * Gives each permission its name in one table, built on first use, and supplies the simulated
 * service, which answers without asking a user.
 */
#include "Device/Permissions.h"

#include "Core/EnumNames.h"

namespace Lark::Device {

EnumNames const& NamesOf(Permission)
{
    using enum Permission;
    static EnumNames const names{{"Camera", Camera}, {"Microphone", Microphone}, {"GalleryRead", GalleryRead},
        {"GalleryWrite", GalleryWrite}, {"Location", Location}};
    return names;
}

std::unique_ptr<IDevicePermission> IDevicePermission::Create() { return std::make_unique<SimulatedPermission>(); }

}
