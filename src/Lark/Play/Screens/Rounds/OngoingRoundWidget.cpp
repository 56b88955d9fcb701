/*
 * Keeps a paged row of cards in step with a user's ongoing rounds and folds itself away when there
 * are none. Load starts Fetch, which puts up the rounds known without a fetch and then the fetched
 * ones; a removal event goes through OnEventRemoved instead. Both paths end in UseRounds, which
 * replaces _rounds, rebuilds the cards and has SetShown resize and fade the widget. _userId tells
 * whose rounds and subscriptions are held, and Reset drops them together.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "Core/TaskUtils.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Play/Screens/Rounds/OpenRoundCard.h"
#include "Lark/Results/Services/RoundsOnDevice.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/LatestLoad.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TweenHelpers.h"
#include "Stage/TweenSlot.h"

namespace Lark::Play {

using namespace Stage;

// On the home page: a card for each ongoing round. It is hidden without any.
class OngoingRoundWidget final : public Component, public Controls::IWidget, public Controls::IHomeWidget {
public:
    static MemberTable const& Members();

    void Load(int64_t userId, bool forceRefresh) override { TaskUtils::Forget(Fetch(userId, forceRefresh)); }
    void ResetPosition() override { _pagingComponent->ScrollToPage(0); }
    void Reset() override;

private:
    using Rounds = Results::UserGameAPI::Rounds;
    enum class Change { AtOnce, Animated };

    Task<> Fetch(int64_t userId, bool forceRefresh);
    Task<> OnEventRemoved(int64_t eventId);
    void UseRounds(Rounds rounds, Change change);
    void SetShown(bool isShown, Change change);
    void SetShare(float share);

    Handle<LayoutElement> _layout;
    Handle<CanvasGroup> _fade;
    Handle<Controls::UIPagingComponent> _pagingComponent;
    Handle<Node> _content;
    Handle<Node> _ongoingRoundElement;
    float _largeElementWidth = 984; // Of an only card.
    float _smallElementWidth = 920;
    float _defaultHeight = 184;
    int _animationTime = 270; // Milliseconds for the pager to leave a removed card.
    int64_t _userId = 0;
    Rounds _rounds; // One for each card.
    // Runs from 0, folded away, to 1, full height. It is kept so that a new resize can start from
    // wherever the last one stopped.
    float _share = 0; // Of the height.
    TweenSlot _resizing;
    Subscriptions _subscriptions;
    LatestLoad _load{this, LatestLoad::Until::Released};
};

namespace {

constexpr float ResizeSeconds = 0.5f;

Results::UserGameAPI& GamesAPI() { return Services::Need<Results::UserRoundsService>().GamesAPI; }

}

Task<> OngoingRoundWidget::Fetch(int64_t userId, bool forceRefresh)
{
    // Another user's subscriptions, load and cards have to go before new ones are added. A
    // repeated Load for the same user skips this, so the handlers are not added twice.
    if (userId != _userId) {
        Reset();
        _userId = userId;
        _subscriptions += GamesAPI().OnEventRemoved.Add([this](int64_t id) { TaskUtils::Forget(OnEventRemoved(id)); });
        // The game that was left may be new, or over.
        _subscriptions += GameSession::GameManager::OnExitGame().Add([this] { Load(_userId, /*forceRefresh=*/true); });
        // Known rounds appear without animation. If none are known, the empty list hides the
        // widget until the fetch is done.
        UseRounds(GamesAPI().OngoingRoundsNoFetch(userId).value_or(Rounds()), Change::AtOnce);
    }
    auto const rounds = co_await _load.Only(GamesAPI().OngoingRounds(userId, forceRefresh));
    // _rounds is read after the wait, so a removal that came in meanwhile is already reflected in
    // what is handed on.
    UseRounds(Results::CompleteRounds(rounds, _rounds, userId), Change::Animated);
}

void OngoingRoundWidget::Reset()
{
    _userId = 0;
    _subscriptions.Clear();
    _load.Cancel();
    // Using an empty list at once also stops a running resize and switches the node off.
    UseRounds({}, Change::AtOnce);
}

// The pager moves to a neighbour before the open card goes.
Task<> OngoingRoundWidget::OnEventRemoved(int64_t eventId)
{
    auto const page = _pagingComponent->CurrentPage;
    // The move is needed just for the card in view, and it takes a second card to move to. The
    // page is checked against both bounds before it serves as an index.
    if (_rounds.size() > 1 && page >= 0 && page < std::ssize(_rounds) && _rounds[size_t(page)]->EventId == eventId) {
        bool const isLast = page + 1 == std::ssize(_rounds);
        _pagingComponent->ScrollToPage(isLast ? page - 1 : page + 1);
        co_await _load.Also(TaskUtils::SafeDelay(_animationTime));
        // This is the neighbour's index once the removed card is gone. With three cards and page 1
        // open, the pager scrolls to 2, and that card then becomes page 1; with page 2 open it
        // scrolls to 1, which stays 1.
        _pagingComponent->CurrentPage = isLast ? page - 1 : page;
    }
    auto rest = _rounds;
    std::erase_if(rest, [&](auto const& round) { return round->EventId == eventId; });
    // The service's own list is preferred, with the rounds on the device added. The shown list
    // without the removed round serves when the service has none to give.
    auto const known = GamesAPI().OngoingRoundsNoFetch(_userId);
    UseRounds(known ? Results::AddRoundsOnDevice(*known, _userId) : rest, Change::Animated);
}

void OngoingRoundWidget::UseRounds(Rounds rounds, Change change)
{
    // Null entries go first, because the loop below and OnEventRemoved read each round without a
    // check.
    std::erase(rounds, nullptr);
    _rounds = std::move(rounds);
    PoolingSystem::ReleaseChildren(_content.Get());
    for (auto const& round : _rounds) {
        auto const card = PoolingExtensions::AddChildren(_content.Get(), _ongoingRoundElement.Get());
        // The width depends on how many cards there are now, and a pooled card may still carry the
        // one from its last use, so it is set each time.
        card->GetOrAddComponent<LayoutElement>()->SetPreferredWidth(
            _rounds.size() == 1 ? _largeElementWidth : _smallElementWidth);
        card->GetComponent<OpenRoundCard>()->Setup(round, _userId, "OngoingRoundWidget");
    }
    // With rounds to show, each path through SetShown has made the node active before the pager
    // counts its pages.
    SetShown(!_rounds.empty(), change);
    if (!_rounds.empty())
        _pagingComponent->RefreshPageCount();
    if (_rounds.size() == 1)
        _content->SetAnchoredX(0); // With nothing to scroll the pager leaves it where it was.
}

void OngoingRoundWidget::SetShown(bool isShown, Change change)
{
    float const goal = isShown ? 1 : 0;
    // A resize still under way would overwrite the state set below with its next step.
    _resizing.Kill();
    if (change == Change::AtOnce || _share == goal) {
        SetShare(goal);
        return GetNode()->SetActive(isShown);
    }
    // The node stays active while it folds, so that the animation can be seen; OnComplete then
    // switches it off.
    GetNode()->SetActive(true);
    _resizing = Tweens::Value(_share, goal, ResizeSeconds, [this](float share) { SetShare(share); })
                    ->SetEase(Ease::OutCubic)
                    ->SetOwner(this)
                    ->OnComplete([this, isShown] { GetNode()->SetActive(isShown); });
}

void OngoingRoundWidget::SetShare(float share)
{
    _share = share;
    // The height follows the share and the opacity its square, so the cards fade in later than the
    // space opens: at a share of 0.5 the height is 92 and the alpha 0.25.
    _layout->SetPreferredHeight(std::round(_defaultHeight * share));
    _fade->SetAlpha(share * share);
}

MemberTable const& OngoingRoundWidget::Members()
{
    static auto const table = MemberTable::Of<OngoingRoundWidget>({
        Field<&OngoingRoundWidget::_layout>(),
        Field<&OngoingRoundWidget::_fade>(),
        Field<&OngoingRoundWidget::_pagingComponent>(),
        Field<&OngoingRoundWidget::_content>(),
        Field<&OngoingRoundWidget::_ongoingRoundElement>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<OngoingRoundWidget>("OngoingRoundWidget");

}
