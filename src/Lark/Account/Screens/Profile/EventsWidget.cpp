#include <algorithm>

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Profile/ProfileEventCard.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Stage/LatestLoad.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

// The events that a business organises, in a row that starts at the one which the server names.
class EventsWidget final : public Component, public Controls::IProfileWidget {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<EventsWidget>({
            Field<&EventsWidget::_container>(),
            Field<&EventsWidget::_element>(),
        });
        return table;
    }

    void ShowProfile(Controls::ShownProfile const& profile) override
    {
        auto const userId = profile.User && profile.User->IsBusinessUser() ? profile.User->UserId : 0;
        if (std::exchange(_userId, userId) != userId || userId == 0) {
            _load.Cancel();
            SetEvents({}, 0);
        }
        if (userId != 0 && !_load.IsWaiting())
            TaskUtils::Forget(Load());
    }

private:
    Task<> Load()
    {
        auto const page = co_await _load.Only(Services::Need<Api::UserAPI>().GetEventsByID(_userId));
        if (!page.HasError())
            SetEvents(page.Value().Data, StringExtensions::AsLong(page.Value().Paging.FocusId));
    }

    void SetEvents(std::vector<Api::UserEvent> const& events, int64_t focusId)
    {
        constexpr float CardDistance = 900;
        PoolingSystem::ReleaseChildren(_container.Get());
        GetNode()->SetActive(!events.empty());
        for (auto const& event : events)
            PoolingExtensions::AddChildren(_container.Get(), _element.Get())
                ->GetComponent<ProfileEventCard>()
                ->Setup(event);

        auto const focus = std::ranges::find(events, focusId, &Api::UserEvent::RoundId);
        bool const hasFocus = focusId != 0 && focus != events.end();
        _container->SetAnchoredX(hasFocus ? -CardDistance * float(focus - events.begin()) : 0);
    }

    Handle<Node> _container;
    Handle<Node> _element;

    int64_t _userId = 0;
    LatestLoad _load{this, LatestLoad::Until::Released};
};

static auto const Registered = ComponentType::Add<EventsWidget>("EventsWidget");

}
