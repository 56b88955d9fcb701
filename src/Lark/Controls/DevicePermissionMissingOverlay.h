#pragma once

#include <vector>

#include "Core/Record.h"
#include "Device/Permissions.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// Says what a refused permission is needed for. Its texts are the terms DevicePermissionMissing_Camera_Title and so on.
class DevicePermissionMissingOverlay : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Config {
        Device::Permission Type{};
        Handle<Stage::Node> PermissionImage; // Model of the illustration.

        static MemberTable const& Members();
    };

    // Shows nothing for a permission without a description.
    static void Open(Device::Permission type);

private:
    void Init(Device::Permission type);

    std::vector<Config> _configs;
    Handle<Stage::Node> _imageRoot;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _content;
};

}
