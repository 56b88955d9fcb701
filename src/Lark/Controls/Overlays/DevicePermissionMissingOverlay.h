#pragma once

#include <vector>

#include "Core/Record.h"
#include "Device/Permissions.h"
#include "Lark/Controls/Overlays/AnswerOverlay.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// Says what a refused permission is needed for. Its texts are the terms DevicePermissionMissing_Camera_Title and so on.
class DevicePermissionMissingOverlay : public AnswerOverlay<bool> {
public:
    static MemberTable const& Members();

    struct Config {
        Device::Permission Type{};
        Handle<Stage::Node> PermissionImage; // Prototype of the illustration.

        static MemberTable const& Members();
    };

    // Ends when it is closed again. Shows nothing for a permission without a description.
    static Task<> Open(Device::Permission type);

private:
    void Init(Device::Permission type);

    std::vector<Config> _configs;
    Handle<Stage::Node> _imageRoot;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _content;
};

}
