#pragma once

#include "Device/Haptics.h"
#include "Stage/Component.h"

namespace Lark::Controls {

// Haptic feedback for each change of the toggle on its node, while enabled.
class ToggleHapticFeedback : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnToggled();

    Device::HapticType _hapticType = Device::HapticType::Medium;
};

// The same for the toggle's whole life.
class HapticToggle : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    Device::HapticType _hapticType = Device::HapticType::Light;
};

// Haptic feedback for each tap on the button on its node.
class HapticButton : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    void OnClick_PlayHaptic();

    Device::HapticType _hapticType = Device::HapticType::Light;
};

}
