/*
 * Keeps a badge's number in step with the loaded challenges. While enabled it counts the ones
 * already held by the API and counts again on each load event; disabling ends the subscription.
 * Hidden, joined and seen challenges are left out before the flags for running and ended ones
 * decide on the rest.
 */
#include <algorithm>

#include "Core/Event.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Notifications/Screens/CountBadges.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;
using namespace ChallengeExtensions;

// Counts the challenges that the golfer has neither seen nor joined.
class ChallengesCountBadge final : public Notifications::UINewMessagesBadge {
public:
    static MemberTable const& Members();

private:
    void OnEnable() override
    {
        auto const api = Services::Get<ChallengesAPI>();
        if (!api)
            return;
        // The event only reports later loads, so what is already there is counted now.
        RefreshChallengesBadge(api->Challenges());
        _loaded = api->OnChallengesLoaded.Add(
            [this](ChallengesById const& challenges) { RefreshChallengesBadge(challenges); });
    }

    void OnDisable() override
    {
        // The callback captures this, so it must not outlive the enabled state.
        _loaded.End();
        UINewMessagesBadge::OnDisable();
    }

    void RefreshChallengesBadge(ChallengesById const& challenges)
    {
        // With the default flags, 3 running and 2 ended challenges that pass the filters give 3.
        SetInAppNotificationCount(std::ranges::count_if(NotSeen(NotJoined(NotHidden(All(challenges)))),
            [this](ChallengePtr const& it) { return it->HasEnded() ? _includePast : _includeActive; }));
    }

    bool _includeActive = true;
    bool _includePast = false;

    Subscription _loaded;
};

MemberTable const& ChallengesCountBadge::Members()
{
    static auto const table = MemberTable::Of<ChallengesCountBadge, UINewMessagesBadge>({
        Field<&ChallengesCountBadge::_includeActive>(),
        Field<&ChallengesCountBadge::_includePast>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengesCountBadge>("ChallengesCountBadge");

}
