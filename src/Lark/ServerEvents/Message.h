#pragma once

#include <memory>
#include <string>
#include <typeinfo>

#include "Core/Json.h"
#include "Core/MemberTable.h"
#include "Device/EventStream.h"

namespace Lark::ServerEvents {

// The envelope of every event's data: {"Data": {...}}
template<typename T>
struct MessageData {
    std::shared_ptr<T> Data;

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MessageData>({Field<&MessageData::Data>()});
        return table;
    }
};

// An event as it came, shared by all who listen to it.
class Message {
public:
    Message(std::string uri, Device::EventStream::State state, Device::ServerEvent const& event)
        : Uri(std::move(uri)), State(state), Id(event.Id), Event(event.Name), Data(event.Data)
    {
    }

    std::string Uri; // Of the stream.
    Device::EventStream::State State; // Of the stream at that time.
    std::string Id;
    std::string Event;
    std::string Data;

    // The record in the event's data, parsed once for each type. Null if there is no such record.
    template<typename T>
    std::shared_ptr<T> TryGetData() const
    {
        if (!_record || *_type != typeid(T)) {
            _record = Json::Read<MessageData<T>>(Data).Value().Data;
            _type = &typeid(T);
        }
        return std::static_pointer_cast<T>(_record);
    }

    std::string ToString() const;

private:
    mutable std::shared_ptr<void> _record;
    mutable std::type_info const* _type = nullptr;
};

}
