#include "Device/Location.h"

namespace Lark::Device {

std::unique_ptr<Location> Location::Create() { return std::make_unique<SimulatedLocation>(); }

void SimulatedLocation::Start(float /*desiredAccuracy*/, float /*updateDistance*/)
{
    _status = _position ? LocationStatus::Running : LocationStatus::Failed;
    if (_position)
        _lastFix = _position;
}

void SimulatedLocation::SetPosition(LocationFix position)
{
    _position = position;
    if (_status == LocationStatus::Running)
        _lastFix = position;
}

void SimulatedLocation::SwitchOff()
{
    _position.reset();
    Stop();
}

}
