/*
 * Holds the application's services in the order in which they were registered and runs them as a
 * group. Initialize must come before any Register, and Dispose ends it all. Updates and refreshes
 * go first to last, while the destructor releases the services last to first.
 */
#include "Lark/Base/Services.h"

#include <algorithm>
#include <stdexcept>

#include "Core/CachedCast.h"
#include "Core/Log.h"
#include "Core/TypeName.h"

namespace Lark {

Services& Services::Initialize()
{
    // A second call returns the same registry and keeps its services.
    if (!_instance)
        _instance.reset(new Services);
    return *_instance;
}

Services::~Services()
{
    // Later services may use earlier ones until their own end.
    while (!_entries.empty())
        _entries.pop_back();
}

void Services::ThrowMissing(std::type_info const& type)
{
    throw std::logic_error("The service " + TypeName(type) + " is needed, but isn't registered");
}

void Services::Add(Entry entry, std::type_info const& type)
{
    if (std::any_of(
            _entries.begin(), _entries.end(), [&entry](Entry const& other) { return other.Key == entry.Key; })) {
        Log::Error("ServiceLocator:: Attempted to register duplicate service of type " + TypeName(type)
            + ", which is not supported");
        return;
    }
    _entries.push_back(std::move(entry));
}

void Services::Remove(std::type_info const& type)
{
    // Matches the type it was registered under, not the service's own class.
    if (std::erase_if(_entries, [&type](Entry const& entry) { return entry.Key == type; }) == 0)
        Log::Error("ServiceLocator:: Attempted to unregister unregistered service of type " + TypeName(type));
}

void Services::Update()
{
    for (auto const& entry : _entries) {
        // The cast takes a reference, so an empty entry must be sorted out first.
        if (auto const service = entry.Service ? CachedCast<IUpdate>(*entry.Service) : nullptr)
            service->Update();
    }
}

void Services::Refresh(bool forceRefresh)
{
    for (auto const& entry : _entries) {
        if (auto const service = dynamic_cast<IRefresh*>(entry.Service.get()))
            service->Refresh(forceRefresh);
    }
}

void Services::Dispose()
{
    if (!_instance)
        return;
    for (auto const& entry : _instance->_entries) {
        // All services are still registered here, so one may look up another while it cleans up.
        if (auto const service = dynamic_cast<IDisposable*>(entry.Service.get()))
            service->Dispose();
        if (entry.Reset)
            entry.Reset();
    }
    // The pointer is null before the destructor runs, so services can't find each other from their
    // destructors.
    _instance.reset();
}

}
