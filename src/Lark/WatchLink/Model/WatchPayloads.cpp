/*
 * Gives each watch payload the table of its fields, by which it is turned into JSON and read back.
 * Each table is a local static: it is built at the first call of Members, once even with several
 * threads, and then shared. A field that is added to a struct is missing from its table until it
 * is listed here too.
 */
#include "Lark/WatchLink/Model/WatchPayloads.h"

#include "Core/MemberTable.h"

namespace Lark::WatchLink {

MemberTable const& SessionDataForWatch::Members()
{
    static auto const table = MemberTable::Of<SessionDataForWatch>({
        Field<&SessionDataForWatch::Session>(),
        Field<&SessionDataForWatch::Server>(),
        Field<&SessionDataForWatch::MixpanelToken>(),
    });
    return table;
}

MemberTable const& GameChangedEvent::Members()
{
    static auto const table = MemberTable::Of<GameChangedEvent>({
        Field<&GameChangedEvent::EventId>(),
        Field<&GameChangedEvent::RoundId>(),
        Field<&GameChangedEvent::GroupId>(),
        Field<&GameChangedEvent::IsCompleted>(),
    });
    return table;
}

MemberTable const& WatchDeviceInfo::Members()
{
    static auto const table =
        MemberTable::Of<WatchDeviceInfo>({Field<&WatchDeviceInfo::WatchModel>(), Field<&WatchDeviceInfo::OSVersion>()});
    return table;
}

MemberTable const& WatchAnalyticsEvent::Members()
{
    static auto const table = MemberTable::Of<WatchAnalyticsEvent>({
        Field<&WatchAnalyticsEvent::EventName>(),
        Field<&WatchAnalyticsEvent::EventPayload>(),
    });
    return table;
}

}
