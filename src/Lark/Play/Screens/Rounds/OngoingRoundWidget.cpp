#include "Core/TaskUtils.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Home/Screens/IHomeWidget.h"
#include "Lark/Play/Screens/Rounds/OpenRoundCard.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Stage/LatestLoad.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

using namespace Stage;

// On the home page: a card for each ongoing round. It is hidden without any.
class OngoingRoundWidget final : public Component, public Controls::IWidget, public Home::IHomeWidget {
public:
    static MemberTable const& Members();

    void Load(int64_t userId, bool forceRefresh) override { TaskUtils::Forget(Fetch(userId, forceRefresh)); }
    void ResetPosition() override { _pagingComponent->ScrollToPage(0); }
    void Reset() override;

private:
    Task<> Fetch(int64_t userId, bool forceRefresh);
    void ShowCached();
    void UseRounds(Results::UserGameAPI::Rounds const& rounds);

    Handle<Controls::UIPagingComponent> _pagingComponent;
    Handle<Node> _content;
    Handle<Node> _ongoingRoundElement;
    float _largeElementWidth = 984; // Of an only card.
    float _smallElementWidth = 920;
    int64_t _userId = 0;
    Subscriptions _subscriptions;
    LatestLoad _load{this, LatestLoad::Until::Released};
};

namespace {

Results::UserGameAPI& GamesAPI() { return Services::Need<Results::UserRoundsService>().GamesAPI; }

}

Task<> OngoingRoundWidget::Fetch(int64_t userId, bool forceRefresh)
{
    if (userId != _userId) {
        Reset();
        _userId = userId;
        _subscriptions += GamesAPI().OnEventRemoved.Add([this](int64_t) { ShowCached(); });
        // The game that was left may be new, or over.
        _subscriptions += GameSession::GameManager::OnExitGame().Add([this] { Load(_userId, /*forceRefresh=*/true); });
        ShowCached();
    }
    auto const rounds = co_await _load.Only(GamesAPI().OngoingRounds(userId, forceRefresh));
    if (!rounds.HasError())
        UseRounds(rounds.Value());
}

void OngoingRoundWidget::Reset()
{
    _userId = 0;
    _subscriptions.Clear();
    _load.Cancel();
    UseRounds({});
}

void OngoingRoundWidget::ShowCached()
{
    UseRounds(GamesAPI().OngoingRoundsNoFetch(_userId).value_or(Results::UserGameAPI::Rounds()));
}

void OngoingRoundWidget::UseRounds(Results::UserGameAPI::Rounds const& rounds)
{
    PoolingSystem::ReleaseChildren(_content.Get());
    for (auto const& round : rounds) {
        if (!round)
            continue;
        auto const card = PoolingExtensions::AddChildren(_content.Get(), _ongoingRoundElement.Get());
        card->GetOrAddComponent<LayoutElement>()->SetPreferredWidth(
            rounds.size() == 1 ? _largeElementWidth : _smallElementWidth);
        card->GetComponent<OpenRoundCard>()->Setup(round, _userId, "OngoingRoundWidget");
    }
    bool const hasCards = !_content->Children().empty();
    GetNode()->SetActive(hasCards);
    if (hasCards)
        _pagingComponent->RefreshPageCount();
}

MemberTable const& OngoingRoundWidget::Members()
{
    static auto const table = MemberTable::Of<OngoingRoundWidget>({
        Field<&OngoingRoundWidget::_pagingComponent>(),
        Field<&OngoingRoundWidget::_content>(),
        Field<&OngoingRoundWidget::_ongoingRoundElement>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<OngoingRoundWidget>("OngoingRoundWidget");

}
