#pragma once

#include <vector>

#include "Stage/Component.h"

namespace Lark::Stage {
class Toggle;
}

namespace Lark::Developers {

// Lets a tester choose the server, from a list in the order of ServerType.
class ServerOverride final : public Stage::Component {
public:
    void OnClick_EnableDropdown();
    void OnSelect_ChangeServer(int index);

    static MemberTable const& Members();

protected:
    void OnStart() override;

private:
    void SelectCurrent();

    Handle<Stage::Node> _dropdown;
    std::vector<Handle<Stage::Toggle>> _options;
};

}
