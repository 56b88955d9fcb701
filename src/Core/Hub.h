#pragma once

#include <functional>
#include <typeindex>
#include <vector>

#include "Core/Handle.h"

namespace Lark {

// Publish and subscribe, for screens, overlays and services that don't know each other. For the UI thread only.
//
// A component subscribes when it is enabled and unsubscribes when it is disabled, passing itself as the source. Publish
// calls the subscribers of the message's type synchronously, in the order in which they subscribed. If the type names a
// base (`using BaseMessage = ...`), the subscribers of the base are called too.
class Hub {
public:
    template<typename T>
    static void Subscribe(Trackable const& source, std::function<void(T const&)> callback)
    {
        Add(source, typeid(T), [callback = std::move(callback)](void const* message) {
            if (callback)
                callback(*static_cast<T const*>(message));
        });
    }

    template<typename T>
    static void Unsubscribe(Trackable const& source)
    {
        Remove(source, typeid(T));
    }

    // Calls the current subscribers, skipping any that are destroyed meanwhile. If a callback throws, the rest are
    // skipped.
    template<typename T>
    static void Publish(T const& message)
    {
        std::vector<Address> addresses;
        AddAddresses(addresses, message);
        Deliver(addresses);
    }

    static void Reset();

private:
    // The message as one of its types.
    struct Address {
        std::type_index Type;
        void const* Message;
    };

    template<typename T>
    static void AddAddresses(std::vector<Address>& addresses, T const& message)
    {
        addresses.push_back({typeid(T), &message});
        if constexpr (requires { typename T::BaseMessage; })
            AddAddresses<typename T::BaseMessage>(addresses, message);
    }

    static void Add(Trackable const& source, std::type_index type, std::function<void(void const*)> callback);
    static void Remove(Trackable const& source, std::type_index type);
    static void Deliver(std::vector<Address> const& addresses);
};

}
