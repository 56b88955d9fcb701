#pragma once

#include <functional>

#include "Lark/Maps/Services/LocationService.h"

namespace Lark::Maps {

// Keeps the device's receiver running while it lives, and calls back for every new position, and when there is none any
// more.
class LocationListener final : public ILocation {
public:
    explicit LocationListener(std::function<void()> onChanged)
        : _service(&Services::Need<LocationService>()),
          _changes(_service->OnLocationChanged.Add([onChanged](auto const&) { onChanged(); })),
          _loss(_service->OnLocationLost.Add(std::move(onChanged)))
    {
        _service->Register(this);
    }

    ~LocationListener() override
    {
        if (_service)
            _service->Unregister(this);
    }

    LocationListener(LocationListener const&) = delete;
    LocationListener& operator=(LocationListener const&) = delete;

private:
    Handle<LocationService> _service;
    Subscription _changes;
    Subscription _loss;
};

}
