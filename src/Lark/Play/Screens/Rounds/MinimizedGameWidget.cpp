#include "Lark/Play/Screens/Rounds/MinimizedGameWidget.h"

#include "Core/TaskUtils.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Controls/Lists/ListElementSidewaysSwipeComponent.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/ToastMessage.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Model/MinimizedGameData.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace GameSession;

namespace {

PerUser<MinimizedGameData> s_data;

// A game that is unsent or in play is on the phone, and opens without a network.
Task<Result<Game::GameEventPtr>> FindGame(int64_t roundId)
{
    auto& games = Services::Need<GameService>();
    auto const id = std::to_string(roundId);
    if (auto const held = games.Sync.Find(id, GameIdType::Round))
        co_return held->Local()->Game;
    if (auto const copy = games.Sync.FindCopy(id, GameIdType::Round))
        co_return copy;
    co_return co_await games.GameAPI.LoadById(id, GameIdType::Round);
}

}

Task<> MinimizedGameWidget::MinimizeGame()
{
    RefreshSavedGame();
    if (auto const error = co_await GameSession::GameManager::Exit({.RouteToLandingPage = true}))
        error->DebugLog("GameViewTopBar::MinimizeGame: ");
}

void MinimizedGameWidget::RefreshSavedGame()
{
    auto const group = GameManager::CurrentGroup();
    *s_data = {.RoundId = GameManager::CurrentRoundId(),
        .GroupId = GameManager::CurrentGroupId(),
        .Spectator = GameManager::IsSpectating(),
        .IsOwnGroup = group && group->HasPlayer(Shell::SignedInUserId())};
}

void MinimizedGameWidget::Refresh() { TaskUtils::Forget(TryOpen()); }

Task<> MinimizedGameWidget::TryOpen()
{
    auto const roundId = s_data->RoundId;
    if (roundId == _roundId)
        co_return;
    if (roundId < 1)
        co_return ResetWidget(/*animate=*/false);

    _roundId = roundId;
    _gameId = 0;
    ShowStrip(false);
    auto const game = co_await _load.Only(FindGame(roundId));
    if (game.HasError() || !game.Value())
        co_return;
    _gameId = game.Value()->Id();
    Open(Game::GameLocalizationExtensions::GetDisplayName(*game.Value(), game.Value()->GetRoundById(roundId)));
}

void MinimizedGameWidget::Open(std::string const& gameName)
{
    _eventRemoved = Services::Need<Results::UserRoundsService>().GamesAPI.OnEventRemoved.Add([this](int64_t eventId) {
        if (eventId == _gameId)
            ResetWidget(/*animate=*/true);
    });
    _gameName->SetText(Texts::Outside(gameName));
    _deleteButton->Reset();
    ShowStrip(true);
    _slider->Open();
}

void MinimizedGameWidget::ResetWidget(bool animate)
{
    s_data.Reset();
    _load.Cancel();
    _roundId = _gameId = 0;
    if (animate)
        _slider->Close();
    else
        ShowStrip(false);
}

// The bar grows by the strip, so that it covers nothing of the view.
void MinimizedGameWidget::ShowStrip(bool isShown)
{
    if (_strip->IsSelfActive() == isShown)
        return;
    _strip->SetActive(isShown);
    Stage::Layout::Rebuild(GetNode()->Parent());
    Shell::AppCanvas::Instance()->SetupViewOffsets(Shell::RouteViewController::CurrentView());
}

Task<> MinimizedGameWidget::OnClick_OpenGame()
{
    auto& games = Services::Need<GameService>();
    games.Analytics.Log("OpenGameMinimizedGameWidget");
    auto const error = co_await games.Routing.RejoinMinimizedGame(*s_data);
    if (error) {
        games.Analytics.Error(error);
        error->DebugLog("OpenGameMinimizedGameWidget");
        Shell::PopupManager::Error(error);
    }
    ResetWidget(/*animate=*/bool(error));
}

void MinimizedGameWidget::OnClick_HideGame()
{
    Services::Need<GameService>().Analytics.Log("HideOpenGameMinimizedGameWidget");
    _deleteButton->SlideOffElement(nullptr, [this] {
        ResetWidget(/*animate=*/false);
        _toastMessage->Show("MinimizedGame_Hidden");
    });
}

MemberTable const& MinimizedGameWidget::Members()
{
    static auto const table = MemberTable::Of<MinimizedGameWidget>({
        Field<&MinimizedGameWidget::_strip>(),
        Field<&MinimizedGameWidget::_slider>(),
        Field<&MinimizedGameWidget::_deleteButton>(),
        Field<&MinimizedGameWidget::_gameName>(),
        Field<&MinimizedGameWidget::_toastMessage>(),
        Handler<&MinimizedGameWidget::OnSlidOut>(),
        Handler<&MinimizedGameWidget::OnClick_OpenGame>(),
        Handler<&MinimizedGameWidget::OnClick_HideGame>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MinimizedGameWidget>("MinimizedGameWidget");

}
