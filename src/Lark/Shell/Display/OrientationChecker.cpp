/*
 * Passes changes of the device's orientation on to a component event, leaving out unknown readings
 * and repeats. Enabling forgets the last value, subscribes and checks once, so that listeners hear
 * of the current orientation even if it is the same as before.
 */
#include "Lark/Shell/Display/OrientationChecker.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

void OrientationChecker::OnEnable()
{
    _current = Orientation::Unknown;
    _changes = Device::ScreenArea::Get().OnChanged.Add([this] { Check(); });
    Check();
}

void OrientationChecker::Check()
{
    auto const orientation = Device::ScreenArea::Get().GetOrientation();
    // The exchange stores the new value before the event fires, so a listener that calls Current()
    // already gets it.
    if (orientation == Orientation::Unknown || std::exchange(_current, orientation) == orientation)
        return;
    OnOrientationChange(orientation);
}

MemberTable const& OrientationChecker::Members()
{
    static auto const table = MemberTable::Of<OrientationChecker>({
        Field<&OrientationChecker::OnOrientationChange>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<OrientationChecker>("OrientationChecker");

}
