#pragma once

#include <memory>
#include <optional>

#include "Core/Handle.h"
#include "Core/Task.h"
#include "Device/Location.h"

namespace Lark::Device {

// Follows the position that GeoClue, the location service of Linux desktops, gives over D-Bus, until it is destroyed.
// Never blocks: a service that is missing, refuses or doesn't answer leads to the status Failed.
class GeoClueClient final : public Trackable {
public:
    explicit GeoClueClient(float updateDistance); // Metres.

    // Finds out whether the service can be started, and stops it again. The status stays Running if it could.
    struct JustTry {};
    explicit GeoClueClient(JustTry);

    ~GeoClueClient();

    LocationStatus Status() const { return _status; }
    std::optional<LocationFix> const& LastFix() const { return _lastFix; }

private:
    class Bus;
    enum class Purpose { Follow, Try };

    Task<> Run(Purpose purpose, float updateDistance);

    std::unique_ptr<Bus> _bus;
    LocationStatus _status = LocationStatus::Initializing;
    std::optional<LocationFix> _lastFix;
};

}
