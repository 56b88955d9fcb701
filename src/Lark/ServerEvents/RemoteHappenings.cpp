#include "Lark/ServerEvents/RemoteHappenings.h"

#include <optional>
#include <string>
#include <utility>

#include "Core/MemberTable.h"
#include "Core/Record.h"
#include "Lark/Api/Session.h"
#include "Lark/ServerEvents/EventService.h"
#include "Lark/ServerEvents/Message.h"

namespace Lark::ServerEvents {

namespace {

struct News {
    std::optional<Happening> What; // None for one that only a newer version knows.

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<News>({Field<&News::What>()});
        return table;
    }
};

}

RemoteHappenings::RemoteHappenings(Api::ISession& session, EventService& events) : _events(events)
{
    Listen(session.Data());
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const& data) { Listen(data); });
    _subscriptions += session.AddLogOutRequested([this] {
        _stream.Clear();
        return Task<>::Completed();
    });
}

void RemoteHappenings::Listen(Api::SessionData const& session)
{
    _stream.Clear();
    if (!session.IsValid())
        return;
    auto const endpoint = "sse/user/" + std::to_string(session.UserId);
    _stream += _events.AddEventListener(endpoint, "happening", [this](Message const& event) {
        if (auto const news = event.TryGetData<News>(); news && news->What)
            Report(*news->What);
    });
    // What the pages show was fetched about when the first stream opened.
    _stream += _events.AddConnectionOpenedListener(endpoint, [this, isFirst = true](bool isRetry) mutable {
        if (std::exchange(isFirst, false) || isRetry)
            return;
        for (auto const& happening : NamesOf(Happening()).Entries())
            Report(Happening(happening.Value));
    });
}

void RemoteHappenings::Report(Happening happening)
{
    OnReceived(happening);
    Happenings::Report(happening);
}

}
