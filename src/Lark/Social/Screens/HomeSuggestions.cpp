/*
 * Loads the featured players on the home page and decides when the prompts about friend requests
 * and about those players may open. The home page drives it through its opening, its loads, the
 * arrival of a user and the end of a tour. Each attempt at a prompt asks MayPrompt afresh, so one
 * that is refused now can succeed at a later event. The promo for the players is tried after their
 * row has loaded, and again when a tour closes.
 */
#include "Lark/Social/Screens/HomeSuggestions.h"

#include <cstdint>

#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Device/Preferences.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Home/Screens/Tours/LandingPageOnboarding.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/Invites/FriendRequestPopupOverlay.h"
#include "Lark/Social/Screens/Stars/StarsFeaturePromoOverlay.h"
#include "Lark/Social/Screens/Stars/StarsSuggestionHorizontalScrollerWidget.h"
#include "Lark/Social/Services/SuggestionAPI.h"
#include "Stage/Component.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Shell::SignedInUserId;

// Loads the featured players of the home page, and opens the prompts about them and about requests for friendship.
class HomeSuggestions final : public Component, public Controls::IHomeWidget {
public:
    static MemberTable const& Members();

    void OnHomeOpened(Visit const& visit) override
    {
        _configChanged = Services::Need<Settings::RemoteConfigManager>().OnConfigChanged.Add([this] {
            // Without a signed-in user, a changed configuration starts no load.
            if (SignedInUserId() != 0)
                TaskUtils::Forget(LoadStars(/*forceRefresh=*/true));
        });
        // Coming back updates the row that is already there. A new visit starts no load here and
        // leaves that to Load.
        if (visit.IsPrevious)
            _starsSuggestion->UpdateStars();
        TryOpenRequests();
    }

    void Load(int64_t /*userId*/, bool forceRefresh) override { TaskUtils::Forget(LoadStars(forceRefresh)); }

    void Setup(Api::UserObjectPtr const& user) override
    {
        if (user)
            TryOpenRequests();
    }

    void OnTourClosed() override
    {
        // MayPrompt refuses both prompts while a new user's tour is unfinished, so they get
        // another chance now.
        TryOpenRequests();
        TryOpenStarsPromo();
    }
    void Reset() override { _starsSuggestion->Close(); }

private:
    bool MayPrompt() const
    {
        // A new user's node must have a LandingPageOnboarding among its parents, as the result is
        // used directly. For others the && stops before that lookup.
        bool const isOnTour = Services::Need<Api::ISession>().Data().IsNewUser
            && !GetNode()->GetComponentInParent<Home::LandingPageOnboarding>()->IsFinished();
        // LoadStars may finish after the golfer has moved on, and the check of the latest route
        // then keeps the promo off the other page.
        return !isOnTour && Router::History().GetLatestEntry().Uri == Router::DefaultRoute()
            && !Device::Preferences::Get().HasKey(SkipHomePromptsKey);
    }

    Task<> LoadStars(bool forceRefresh)
    {
        // The promo depends on StarsUpdated, which is asked only once this setup has finished.
        co_await _starsSuggestion->Setup({.ForceRefresh = forceRefresh});
        TryOpenStarsPromo();
    }

    void TryOpenRequests()
    {
        if (MayPrompt())
            FriendRequestPopupOverlay::TryOpen();
    }

    void TryOpenStarsPromo()
    {
        if (MayPrompt() && Services::Need<SuggestionAPI>().StarsUpdated())
            Analytics::LogError(StarsFeaturePromoOverlay::TryOpen(), {{"source", "StarsFeaturePromoOverlay.TryOpen"}});
    }

    Handle<StarsSuggestionHorizontalScrollerWidget> _starsSuggestion;
    Subscription _configChanged;
};

MemberTable const& HomeSuggestions::Members()
{
    static auto const table = MemberTable::Of<HomeSuggestions>({
        Field<&HomeSuggestions::_starsSuggestion>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HomeSuggestions>("HomeSuggestions");

}
