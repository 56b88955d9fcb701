/*
 * Shows one card for each active challenge under a paging component. Load subscribes to the
 * challenge service, and PopulateElements rebuilds the cards on each event, while a home visit or
 * a user Setup just refreshes the join status of the cards that exist. The list of cards is the
 * state they share: when it is empty, Load fills the widget at once and PopulateElements starts on
 * the first page.
 */
#include <cstdint>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/TaskUtils.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/Challenges/Cards/ChallengeElement.h"
#include "Lark/Achievements/Screens/Challenges/List/ChallengeListType.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Component.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;
using Shell::Router;

// The running challenges on the home page: UI/Challenges/Widget. It hides when there are none.
class ChallengesLandingWidget final : public Component, public Controls::IWidget, public Controls::IHomeWidget {
public:
    static MemberTable const& Members();

    void OnHomeOpened(Visit const&) override { RefreshJoinStatus(); }
    void Setup(Api::UserObjectPtr const&) override { RefreshJoinStatus(); }
    void Load(int64_t userId, bool forceRefresh) override;
    void ResetPosition() override { TaskUtils::Forget(_pagingComponent->ScrollToPage(0)); }
    // An empty map releases the cards and hides the node. The subscription stays, so a later event
    // can fill the widget again.
    void Reset() override { PopulateElements({}); }

private:
    void PopulateElements(ChallengesById const& challenges);
    void RefreshJoinStatus();
    void OnClick_OpenChallengesList() { Router::Next("/challenges/list/true"); }

    Handle<Controls::UIPagingComponent> _pagingComponent;
    Handle<Node> _challengesContainer;
    Handle<ChallengeElement> _challengeElement;
    float _largeElementWidth = 990;
    float _smallElementWidth = 760;

    std::vector<Handle<ChallengeElement>> _instantiated;
    Subscription _loaded;
};

// Both arguments are ignored, since the service knows only the challenges of the signed-in user.
void ChallengesLandingWidget::Load(int64_t /*userId*/, bool /*forceRefresh*/)
{
    auto& api = Services::Need<ChallengesAPI>();
    _loaded = api.OnChallengesLoaded.Add([this](ChallengesById const& challenges) { PopulateElements(challenges); });
    // The next event may be long in coming, so an empty widget starts with what is stored. Cards
    // that are already there stay until the event.
    if (_instantiated.empty())
        PopulateElements(api.Challenges());
}

void ChallengesLandingWidget::PopulateElements(ChallengesById const& challenges)
{
    auto const running = ListChallenges(challenges, ChallengeListType::Active);
    // Must be read before the release below, which empties the list.
    bool const isFirst = _instantiated.empty();
    PoolingSystem::Release(_instantiated, /*clearList=*/true);
    // Set on each call, so a widget hidden for lack of challenges comes back when a later event
    // brings some.
    GetNode()->SetActive(!running.empty());
    if (running.empty())
        return;
    // A lone card gets the large width, 990 by default. Two or more get 760 each.
    ChallengeCardOptions const options{
        .OnOpenDetails =
            [](std::string const& id) { Analytics::Log("ChallengesWidgetOpenChallenge", {{"ChallengeId", id}}); },
        .CustomWidth = running.size() == 1 ? _largeElementWidth : _smallElementWidth,
    };
    for (auto const& challenge : running) {
        _instantiated.push_back(AddCopy(_challengesContainer, _challengeElement));
        _instantiated.back()->Setup(challenge, options);
    }
    _pagingComponent->RefreshPageCount();
    // Later updates don't set the page, so a golfer who is paging through the cards isn't sent
    // back to the start.
    if (isFirst)
        _pagingComponent->SetPage(0);
}

void ChallengesLandingWidget::RefreshJoinStatus()
{
    for (auto const& card : _instantiated)
        card->RefreshJoinStatus();
}

MemberTable const& ChallengesLandingWidget::Members()
{
    static auto const table = MemberTable::Of<ChallengesLandingWidget>({
        Field<&ChallengesLandingWidget::_pagingComponent>(),
        Field<&ChallengesLandingWidget::_challengesContainer>(),
        Field<&ChallengesLandingWidget::_challengeElement>(),
        Field<&ChallengesLandingWidget::_largeElementWidth>(),
        Field<&ChallengesLandingWidget::_smallElementWidth>(),
        Handler<&ChallengesLandingWidget::OnClick_OpenChallengesList>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengesLandingWidget>("ChallengesLandingWidget");

}
