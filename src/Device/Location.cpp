#include "Device/Location.h"

#include "Core/MainLoop.h"
#include "Device/GeoClueClient.h"

namespace Lark::Device {

namespace {

// The simulated position if there is one, else the desktop's. Location counts as switched off while the desktop has no
// location service or refuses it.
class DesktopLocation final : public Location {
public:
    bool IsEnabledByUser() const override { return IsSimulated() || IsServiceAvailable(); }

    LocationStatus Status() const override
    {
        return IsSimulated() ? _simulated.Status() : _client ? _client->Status() : LocationStatus::Stopped;
    }

    void Start(float desiredAccuracy, float updateDistance) override
    {
        if (IsSimulated())
            _simulated.Start(desiredAccuracy, updateDistance);
        else if (!_client || _client->Status() == LocationStatus::Failed)
            _client = std::make_unique<GeoClueClient>(updateDistance);
    }

    void Stop() override
    {
        _simulated.Stop();
        if (_client && _client->LastFix())
            _lastFix = _client->LastFix();
        _client.reset();
    }

    std::optional<LocationFix> LastFix() const override
    {
        if (IsSimulated())
            return _simulated.LastFix();
        return _client && _client->LastFix() ? _client->LastFix() : _lastFix;
    }

    void Simulate(std::optional<LocationFix> position) override
    {
        if (!IsSimulated())
            Stop();
        _simulated.Simulate(position);
    }

private:
    static constexpr double SecondsBetweenTrials = 10;

    bool IsSimulated() const { return _simulated.IsEnabledByUser(); }

    // Only trying tells. After a failure it is tried again now and then, for as long as somebody asks.
    bool IsServiceAvailable() const
    {
        if (_client && _client->Status() == LocationStatus::Failed && !_nextTrial)
            _nextTrial = MainLoop::Now() + SecondsBetweenTrials;
        if (_trial && _trial->Status() != LocationStatus::Initializing) {
            _nextTrial = _trial->Status() == LocationStatus::Running
                ? std::nullopt
                : std::optional(MainLoop::Now() + SecondsBetweenTrials);
            _trial.reset();
        }
        if (_nextTrial && !_trial && MainLoop::Now() >= *_nextTrial)
            _trial = std::make_unique<GeoClueClient>(GeoClueClient::JustTry());
        return !_nextTrial;
    }

    SimulatedLocation _simulated;
    std::unique_ptr<GeoClueClient> _client;
    std::optional<LocationFix> _lastFix; // Of a client that has been stopped.
    mutable std::optional<double> _nextTrial; // Set while the service is unavailable.
    mutable std::unique_ptr<GeoClueClient> _trial;
};

}

std::unique_ptr<Location> Location::Create() { return std::make_unique<DesktopLocation>(); }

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
