/*
 * Builds a three-step tour over nodes near the scroll view and hands it to PageTour. Each step
 * logs its own event on the way to the next, and closing the tour marks it finished and then tells
 * the caller.
 */
#include "Lark/Home/Screens/Tours/LandingPageOnboarding.h"

#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Overlays/PageTour.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Home {

void LandingPageOnboarding::Show(std::function<void()> onClose)
{
    // OnNext keeps the bare state pointer after Show has returned, so pass string literals here,
    // not temporary text.
    auto const step = [this](char const* target, char const* state, char const* term, char const* icon) {
        // The search starts at the parent of the scroll view's node, so targets beside the scroll
        // view are found as well.
        return Controls::PageTour::Step{.Target = _scrollRect->GetNode()->Parent()->FindDeep(target),
            .TextTerm = term,
            .Icon = icon,
            .OnNext = [state] { Analytics::Log("Onboarding", {{"category", "LandingPage"}, {"state", state}}); }};
    };
    Controls::PageTour::Show({.Scroll = _scrollRect,
        .Steps = {step("Friends", "Friends", "Onboarding_LandingPage_Friends", "group"),
            step("FriendsOnCourse", "FriendsOnCourse", "Onboarding_LandingPage_FOC", "leaderboard"),
            step("PlayButton", "PlayGolf", "Onboarding_LandingPage_Play", "golf_course")},
        .StartDelay = _startDelay,
        .OnClose = [self = Handle<LandingPageOnboarding>(this), onClose = std::move(onClose)] {
            // If the component is gone by the time the tour closes, the caller's onClose isn't
            // called either.
            if (!self)
                return;
            self->_isFinished = true;
            onClose();
        }});
}

MemberTable const& LandingPageOnboarding::Members()
{
    static auto const table = MemberTable::Of<LandingPageOnboarding>({
        Field<&LandingPageOnboarding::_scrollRect>(),
        Field<&LandingPageOnboarding::_startDelay>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<LandingPageOnboarding>("LandingPageOnboarding");

}
