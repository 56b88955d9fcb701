#include "Lark/ServerEvents/RemoteHappenings.h"

#include <optional>
#include <string>

#include "Core/MemberTable.h"
#include "Core/Record.h"
#include "Lark/Api/Session.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/ServerEvents/Message.h"

namespace Lark::ServerEvents {

namespace {

struct Report {
    std::optional<Happening> What; // None for one that only a newer version knows.

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<Report>({Field<&Report::What>()});
        return table;
    }
};

}

RemoteHappenings::RemoteHappenings(Api::ISession& session, EventService& events) : _events(events)
{
    Listen(session.Data());
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const& data) { Listen(data); });
    _subscriptions += session.AddLogOutRequested([this] {
        _stream.End();
        return Task<>::Completed();
    });
}

void RemoteHappenings::Listen(Api::SessionData const& session)
{
    _stream.End();
    if (!session.IsValid())
        return;
    auto const endpoint = "sse/user/" + std::to_string(session.UserId);
    _stream = _events.AddEventListener(endpoint, "happening", [this](Message const& event) {
        auto const report = event.TryGetData<Report>();
        if (!report || !report->What)
            return;
        OnReceived(*report->What);
        Happenings::Report(*report->What);
    });
}

}
