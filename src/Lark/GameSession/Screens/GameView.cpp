#include "Lark/GameSession/Screens/GameView.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/FailedPage.h"
#include "Lark/GameSession/Screens/GameBottomBar.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LiveResults.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/GameSession/Services/PostRoundUtils.h"
#include "Lark/Play/Services/HoleEntry.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/Feed.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::GameSession {

using Game::EventRoundPtr;
using Game::GameEventPtr;
using Game::RoundGroupPtr;
using Shell::LoadingIndicator;
using Shell::PopupManager;
using Shell::Router;
using StringExtensions::AsLong;

EnumNames const& NamesOf(GameBaseTabs)
{
    using enum GameBaseTabs;
    static EnumNames const names{{"None", None}, {"Scoring", Scoring}, {"Leaderboard", Leaderboard}, {"Info", Info},
        {"Feed", Feed}, {"Conversations", Conversations}, {"Settings", Settings}};
    return names;
}

void GameView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    _whileOpen.Clear();
    OnGameViewOpen(context, isPrevious);
    if (auto const bar = GameBottomBar::Current())
        bar->SetTabAsSelected(_tab);
    _whileOpen +=
        GameManager::OnGameChanged().Add([this](GameEventPtr const& game, EventRoundPtr const& round,
                                             RoundGroupPtr const& group) { OnCurrentGameChanged(game, round, group); });
    TaskUtils::Forget(LoadAndOpen(context, isPrevious));
}

Task<> GameView::LoadAndOpen(Shell::ViewContext context, bool isPrevious)
{
    auto const error = co_await _opening.Only(CheckContextId(context));
    if (error)
        Services::Need<GameService>().Analytics.Error(error);
    if (!ShouldUpdate())
        co_return; // Loading has led to another view.
    if (error)
        co_return Controls::FailedPage::Cover(*this, error);
    Shell::RouteViewController::KeepGame();
    if (_ignoreAutomaticGameSync)
        _whileOpen += GameManager::RegisterAutoSyncLimiter();

    if (!_allowInSpectateMode) {
        _whileOpen += GameManager::OnGameChanged().Add(
            [this](GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group) {
                bool const isOver = round && group && Play::HoleEntry{game, round, group}.IsClosed();
                auto const player = game ? game->GetPlayer(Shell::SignedInUserId()) : nullptr;
                bool const isOut = player && !Text::IsBlank(player->Status()); // Withdrawn by the organiser.
                if (!ShouldRouteAsSpectator(game, round) || (!isOver && !isOut))
                    return;
                PopupManager::Hide(); // What was asked about the round.
                if (isOver)
                    PostRoundUtils::SuggestAfter(game, group);
                Tell(isOver ? LostRound::Ended : LostRound::Withdrawn);
            });
        if (ShouldRouteAsSpectator(GameManager::Current(), GameManager::CurrentRound()))
            co_return;
    }

    auto const game = GameManager::Current();
    if (std::exchange(_lastPreloadedGameId, game->Id()) != game->Id())
        TaskUtils::Forget(Services::Need<Ads::AdManager>().PreloadGameAds());
    _whileOpen += Services::Need<Shell::FocusManager>().OnFocus.Add([this](bool hasFocus) { OnFocusEvent(hasFocus); });
    OnOpen(context, isPrevious, game, GameManager::CurrentRound(), GameManager::CurrentGroup());
    if (!ShouldUpdate())
        co_return; // It has led to another view.
    _whileOpen += Services::Need<LiveResults>().Follow();
    TryRefreshFeed();
}

Task<ErrorPtr> GameView::CheckContextId(Shell::ViewContext context)
{
    std::string id;
    auto type = GameIdType::Event;
    LoadOptions options{.RouteToGame = true};
    if (context.RouteParams.contains("viewcode")) {
        id = context.GetParam("viewcode");
        type = GameIdType::Code;
        options.Spectate = true;
    } else if (context.RouteParams.contains("roundid")) {
        id = context.GetParam("roundid");
        type = GameIdType::Round;
        if (AsLong(id) == 0) {
            Router::Default();
            co_return Error::InvalidParameters();
        }
        if (AsLong(id) == GameManager::CurrentRoundId())
            co_return nullptr;
        options.Spectate = Services::Need<GameService>().RoundConfigStore.Get(AsLong(id)).IsSpectating;
    } else {
        id = context.GetParamOrDefault("gameid", context.GetParamOrDefault("eventid"));
        if (id.empty() || (AsLong(id) != 0 && AsLong(id) == GameManager::Current()->Id()))
            co_return nullptr;
    }

    std::optional<LoadingIndicator::Scope> loading;
    if (!_ignoreLoadingIndicator)
        loading.emplace(LoadingIndicator::Options{.ForceShow = true, .PreventInput = true});
    auto const loaded = co_await _loading.Only(GameManager::LoadById(id, type, options));
    if (loaded.HasError())
        co_return loaded.Error();
    if (type == GameIdType::Code && !GameManager::CurrentRound()) { // The code of an event, which has several.
        Router::History().RemoveLatest(); // The way back doesn't lead here again.
        co_return co_await _loading.Only(Services::Need<GameService>().Routing.JoinWithCode(id));
    }
    co_return nullptr;
}

bool GameView::ShouldRouteAsSpectator(GameEventPtr const& game, EventRoundPtr const& round)
{
    if (!GameManager::IsSpectating() || _allowInSpectateMode || GameManager::IsEditing())
        return false;
    Router::History().Clear(/*keepLatest=*/false);
    if (game && round && round->Id() != 0)
        Services::Need<GameService>().Routing.RouteToLeaderboards(round->Id());
    else
        Router::Default();
    return true;
}

void GameView::OnClose(bool /*isRoutingBack*/)
{
    _whileOpen.Clear();
    OnClose();
    if (_ignoreAutomaticGameSync)
        TaskUtils::Forget(GameManager::MarkCurrentAsDirty());
}

void GameView::OnFocusEvent(bool hasFocus)
{
    if (!hasFocus) {
        OnFocusLost();
        return;
    }
    OnFocusRegained();
    TaskUtils::Forget(GameManager::ForceRefreshCurrentGame({.KeepsLimiters = true}));
    TryRefreshFeed();
}

void GameView::TryRefreshFeed() const
{
    if (_autoRefreshFeedRate > 0) {
        Social::Feed::GetInstance(Social::PostSource::RoundFeed)
            ->TryLoadOrRefreshFeed(GameManager::CurrentRoundId(), TimeSpan::FromSeconds(_autoRefreshFeedRate));
    }
}

void GameView::ForceSyncGame(bool skipRefreshOnNoSync)
{
    TaskUtils::Forget(GameManager::ForceRefreshCurrentGame({.SkipRefreshOnNoSync = skipRefreshOnNoSync}));
}

bool GameView::LeavesRemovedRound(Game::GameEvent const& game, Game::EventRound const& round)
{
    if (!round.IsDeleted())
        return false;
    Router::History().Clear(/*keepLatest=*/false);
    Shell::Overlays::LeaveFor("/multiround/landingpage/" + std::to_string(game.Id()));
    Tell(LostRound::DeletedFromEvent);
    return true;
}

MemberTable const& GameView::Members()
{
    static auto const table = MemberTable::Of<GameView, ViewBase>({
        Field<&GameView::_ignoreLoadingIndicator>(),
        Field<&GameView::_ignoreAutomaticGameSync>(),
        Field<&GameView::_allowInSpectateMode>(),
        Field<&GameView::_autoRefreshFeedRate>(),
        Field<&GameView::_tab>(),
    });
    return table;
}

}
