#pragma once

#include "Core/Event.h"
#include "Device/ScreenArea.h"
#include "Stage/Component.h"
#include "Stage/ControlEvent.h"

namespace Lark::Shell {

using Device::Orientation;

// Tells how the phone is held, first when it is enabled. Lying flat changes nothing.
class OrientationChecker : public Stage::Component {
public:
    Stage::ControlEvent<Orientation> OnOrientationChange;
    Orientation Current() const { return _current; }

    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override { _changes.End(); }

private:
    void Check();

    Orientation _current = Orientation::Unknown;
    Subscription _changes;
};

}
