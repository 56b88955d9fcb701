/*
 * Shows a golfer's latest completed rounds as up to three cards to page through, with the total
 * count in the title and a line for upcoming rounds. Load starts two independent loads, one for
 * the count and one for the list. The list's pager reports its data through a subscription, and
 * ShowRounds rebuilds the cards from scratch each time. Reset ends both loads and the
 * subscription, so that a former golfer's data can't arrive late.
 */
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Pager.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Results/Screens/PlayedGameElement.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/LatestLoad.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>

namespace Lark::Results {

using namespace Stage;

// On the home page: the golfer's latest rounds, how many are coming up, and the way to all of them.
class UserRoundsWidget final : public Component, public Controls::IWidget, public Controls::IHomeWidget {
public:
    static MemberTable const& Members();

    void Load(int64_t userId, bool forceRefresh) override;
    void ResetPosition() override { _pagingComponent->SetPage(0); }
    void Reset() override;

private:
    static constexpr std::size_t MaxCards = 3;
    static constexpr float LargePageWidth = 1008;
    static constexpr float SmallPageWidth = 944; // Lets the next of several cards show at the edge.

    Task<> UpdateRoundsCount();
    Task<> RefreshList(bool forceRefresh);
    void ShowRounds(std::vector<LegacyRoundPtr> const& rounds);
    // Uses the id of the last Load, so the link follows the golfer on show.
    void OnClick_OpenRounds() { Shell::Router::Next(Format::Text("/profile/{0}/playedrounds/all", _userId)); }

    Handle<Label> _header;
    Handle<Controls::UIPagingComponent> _pagingComponent;
    Handle<Node> _roundsContainer;
    Handle<Node> _playedRoundElement;
    Handle<Node> _noRounds;
    Handle<Node> _upcomingRoundsElement;
    Handle<Label> _upcomingRounds;
    int64_t _userId = 0;
    std::optional<int> _roundsCount; // Kept for a change of language without a network.
    Subscription _pageLoaded;
    LatestLoad _countLoad{this, LatestLoad::Until::Released}; // Coming back soon loads nothing.
    LatestLoad _listLoad{this, LatestLoad::Until::Released};
};

void UserRoundsWidget::Load(int64_t userId, bool forceRefresh)
{
    // Also runs when the id becomes 0, which clears the former golfer before the return below.
    if (userId != _userId)
        Reset();
    _userId = userId;
    if (userId == 0)
        return;
    // A load still waiting is left alone unless a refresh is forced, so repeated calls don't start
    // it again.
    if (forceRefresh || !_countLoad.IsWaiting())
        TaskUtils::Forget(UpdateRoundsCount());
    if (forceRefresh || !_listLoad.IsWaiting())
        TaskUtils::Forget(RefreshList(forceRefresh));
}

void UserRoundsWidget::Reset()
{
    _userId = 0;
    _roundsCount.reset();
    // Ended before the cards are cleared, or the old pager could fill them again.
    _pageLoaded.End();
    _countLoad.Cancel();
    _listLoad.Cancel();
    // Takes the old count out of the title until a new one is known.
    _header->SetTerm("History_Title");
    ShowRounds({});
    // ShowRounds has just turned this on, since none_of is true for an empty list, so it must be
    // turned off after that call.
    _noRounds->SetActive(false); // Not known until the list has come.
}

Task<> UserRoundsWidget::UpdateRoundsCount()
{
    auto const stats = co_await _countLoad.Only(Services::Need<UserRoundsService>().StatsAPI.UserGameStats(_userId));
    // An error keeps the last count, and the title is still written with it. Without any count the
    // plain title stays.
    if (!stats.HasError())
        _roundsCount = stats.Value().TotalRoundsPlayed;
    if (_roundsCount)
        _header->SetText(Texts::ScriptLocalization::Get("History_TitleCount", "Played rounds ({0})", *_roundsCount));
}

Task<> UserRoundsWidget::RefreshList(bool forceRefresh)
{
    auto const pager =
        Services::Need<UserRoundsService>().ListsAPI.GetPager(RoundPagerType::All, _userId, forceRefresh);
    // Subscribed before TryAgain, so that the rounds it fetches reach ShowRounds.
    _pageLoaded = pager->OnDataUpdated.Add([this](auto const& rounds) { ShowRounds(rounds); });
    // Rounds already fetched are shown at once. So is a list known to be empty: nothing fetched,
    // no next page and no error. In other cases nothing is known yet, and the pager has to load
    // first.
    if (pager->FetchedCount() > 0 || (!pager->HasNext() && !pager->HasError()))
        ShowRounds(pager->Data());
    else
        co_await _listLoad.Only(pager->TryAgain());
    if (pager->HasError())
        Analytics::LogError(pager->Error());
}

void UserRoundsWidget::ShowRounds(std::vector<LegacyRoundPtr> const& rounds)
{
    auto const& configs = Services::Need<GameSession::GameService>().RoundConfigStore;
    PoolingSystem::ReleaseChildren(_roundsContainer.Get());
    std::size_t cards = 0;
    int upcoming = 0;
    // Goes through the whole list even after the third card, because upcoming rounds are still
    // counted. Five completed rounds, one of them hidden, and two future ones give three cards and
    // an upcoming count of 2.
    for (auto const& round : rounds) {
        if (!round || round->RoundId == 0)
            continue;
        // Adds 1 for a round that is neither completed nor started; an ongoing one counts neither
        // here nor as a card.
        upcoming += !round->GameCompleted && round->StartTime > ServerTime::Time();
        if (!round->GameCompleted || cards == MaxCards || configs.Get(round->RoundId).HideRoundFromLandingPage)
            continue;
        auto const page = PoolingExtensions::AddChildren(_roundsContainer.Get(), _playedRoundElement.Get());
        page->GetComponentInChildren<PlayedGameElement>(/*includesInactive=*/true)->SetData(round, _userId);
        ++cards;
    }
    // The width depends on the final number of cards, so it is set after the loop: 1008 for a
    // single card, 944 for each of several.
    for (auto const& page : _roundsContainer->Children())
        page->GetComponent<LayoutElement>()->SetPreferredWidth(cards == 1 ? LargePageWidth : SmallPageWidth);
    _pagingComponent->GetNode()->SetActive(cards > 0);
    // After the cards are in place, as the pages are counted from them.
    _pagingComponent->RefreshPageCount();
    // Asks for completed rounds and not for cards: a golfer whose completed rounds are all hidden
    // from this page has no cards, but isn't told that there are no rounds.
    _noRounds->SetActive(std::ranges::none_of(rounds, [](auto const& round) { return round && round->GameCompleted; }));
    _upcomingRoundsElement->SetActive(upcoming > 0);
    _upcomingRounds->SetText(Texts::ScriptLocalization::Get("History_UpcomingCount", "Upcoming rounds: {0}", upcoming));
}

MemberTable const& UserRoundsWidget::Members()
{
    static auto const table = MemberTable::Of<UserRoundsWidget>({
        Field<&UserRoundsWidget::_header>(),
        Field<&UserRoundsWidget::_pagingComponent>(),
        Field<&UserRoundsWidget::_roundsContainer>(),
        Field<&UserRoundsWidget::_playedRoundElement>(),
        Field<&UserRoundsWidget::_noRounds>(),
        Field<&UserRoundsWidget::_upcomingRoundsElement>(),
        Field<&UserRoundsWidget::_upcomingRounds>(),
        Handler<&UserRoundsWidget::OnClick_OpenRounds>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<UserRoundsWidget>("UserRoundsWidget");

}
