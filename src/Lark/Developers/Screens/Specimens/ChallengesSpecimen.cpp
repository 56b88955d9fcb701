/*
 * Shows challenge cards, the header, a progress bar and an opt-in row with whatever challenges the
 * service holds at the time. OnStart fetches them once and keeps the active ones in _running,
 * which the two click handlers read later. The cards and the terms overlay need at least one
 * active challenge; the header, the progress bar and the opt-in row do not.
 */
#include "Core/Event.h"
#include "Core/TaskUtils.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Achievements/Screens/Challenges/Cards/ChallengeElementSmall.h"
#include "Lark/Achievements/Screens/Challenges/Cards/ChallengeProgressComponent.h"
#include "Lark/Achievements/Screens/Challenges/Cards/ProfileChallengeCard.h"
#include "Lark/Achievements/Screens/Challenges/Joining/ChallengeOptInElement.h"
#include "Lark/Achievements/Screens/Challenges/Joining/TourOptInOverlayView.h"
#include "Lark/Achievements/Screens/Challenges/List/ChallengeListType.h"
#include "Lark/Achievements/Screens/Challenges/List/ChallengesMainHeader.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Component.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

using namespace Stage;
using Shell::PopupManager;
using Shell::Router;

// The pieces of the challenges that no screen uses.
class ChallengesSpecimen final : public Component {
public:
    static MemberTable const& Members();

private:
    void OnStart() override
    {
        using namespace Achievements;
        auto const all = Services::Need<ChallengesAPI>().Challenges();
        _running = ListChallenges(all, ChallengeListType::Active);
        // The two counts come from different sets: the joined ones among the active challenges,
        // and all the past ones whether joined or not.
        _header->SetData(int(ChallengeExtensions::Joined(_running).size()),
            int(ListChallenges(all, ChallengeListType::Past).size()));
        _header->SetActiveTab(ChallengeListType::Active);
        // The header only reports the tapped tab, and this callback marks it as active. No list
        // changes with it.
        _tabs = _header->TabChanged.Add([this](ChallengeListType type) { _header->SetActiveTab(type); });
        _progress->SetProgress(0.2f, 0.6f, -3, 2, ChallengeProgressComponent::ChallengeState::Progress);
        _optInRow->SetupInputField(/*isNumeric=*/true, "Level");
        // What stands above works without challenges. The cards below call front() and back(),
        // which are undefined on an empty list.
        if (_running.empty())
            return;
        _newCard->Setup(*_running.front());
        // The last challenge stands in for a joined one; it is not checked for that. With a single
        // active challenge all three cards show the same one.
        _joinedCard->Setup(*_running.back());
        _profileCard->Setup(*_running.back());
    }

    // Opens the terms for the first active challenge and confirms their acceptance with a popup.
    // Without active challenges a tap does nothing.
    void OnClick_Terms()
    {
        if (!_running.empty())
            Achievements::TourOptInOverlayView::Open(
                *_running.front(), [] { TaskUtils::Forget(PopupManager::Ok("Terms", "Accepted")); });
    }

    void OnClick_QuickJoin()
    {
        // The list is stored before the route is opened, so it is there when the next page looks
        // for it. The key is also a part of the route, so the two words have to change together.
        Storage::MemoryCache::Set("specimen", Achievements::ChallengeExtensions::NotJoined(_running));
        Router::Next("/challenges/quickjoin/specimen/none");
    }

    Handle<Achievements::ChallengesMainHeader> _header;
    Handle<Achievements::ChallengeElementSmall> _newCard;
    Handle<Achievements::ChallengeElementSmall> _joinedCard;
    Handle<Achievements::ProfileChallengeCard> _profileCard;
    Handle<Achievements::ChallengeProgressComponent> _progress;
    Handle<Achievements::ChallengeOptInElement> _optInRow;

    // Filled once in OnStart; challenges that start or end while the page is open do not show up
    // here.
    Achievements::ChallengeList _running;
    // Keeps the header's callback, which captures "this", together with the component it refers
    // to.
    Subscription _tabs;
};

MemberTable const& ChallengesSpecimen::Members()
{
    static auto const table = MemberTable::Of<ChallengesSpecimen>({
        Field<&ChallengesSpecimen::_header>(),
        Field<&ChallengesSpecimen::_newCard>(),
        Field<&ChallengesSpecimen::_joinedCard>(),
        Field<&ChallengesSpecimen::_profileCard>(),
        Field<&ChallengesSpecimen::_progress>(),
        Field<&ChallengesSpecimen::_optInRow>(),
        Handler<&ChallengesSpecimen::OnClick_Terms>(),
        Handler<&ChallengesSpecimen::OnClick_QuickJoin>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengesSpecimen>("ChallengesSpecimen");

}
