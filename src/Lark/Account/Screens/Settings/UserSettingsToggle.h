#pragma once

#include <string>

#include "Core/Task.h"
#include "Stage/Component.h"

namespace Lark::Account {

// Binds the toggle on its node to a member of the user's record, on any screen, and saves each change at once:
//
//     <Use Template="Controls/Switch"><UserSettingsToggle _key="CollectStats"/></Use>
class UserSettingsToggle final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Refresh();
    void LockToggle(bool value);

private:
    void OnCreate() override;
    void OnEnable() override { Refresh(); }

    void ToggleValueChanged(bool isOn);
    Task<> Save(bool isOn);

    std::string _key;
};

}
