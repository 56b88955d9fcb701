/*
 * Keeps one list of subscriptions and calls those whose type matches a message. Delivery passes
 * over entries whose subscriber is gone. The next Add drops them.
 */
#include "Core/Hub.h"

#include <algorithm>

namespace Lark {

namespace {

struct MessageHandler {
    Handle<Trackable const> Source;
    std::type_index Type;
    std::function<void(void const*)> Callback;
};

std::vector<MessageHandler>& Handlers()
{
    static std::vector<MessageHandler> handlers;
    return handlers;
}

}

void Hub::Add(Trackable const& source, std::type_index type, std::function<void(void const*)> callback)
{
    std::erase_if(Handlers(), [](auto const& handler) { return !handler.Source; });
    Handlers().push_back({source, type, std::move(callback)});
}

void Hub::Remove(Trackable const& source, std::type_index type)
{
    std::erase_if(Handlers(), [&](auto const& handler) { return handler.Source == &source && handler.Type == type; });
}

void Hub::Deliver(std::vector<Address> const& addresses)
{
    auto const handlers = Handlers(); // Callbacks may subscribe and unsubscribe.
    for (auto const& handler : handlers) {
        auto const address = std::ranges::find(addresses, handler.Type, &Address::Type);
        // An earlier callback in this loop may have destroyed this subscriber, so its handle is
        // tested right before the call. One that only unsubscribed still gets this message.
        if (address != addresses.end() && handler.Source)
            handler.Callback(address->Message);
    }
}

void Hub::Reset() { Handlers().clear(); }

}
