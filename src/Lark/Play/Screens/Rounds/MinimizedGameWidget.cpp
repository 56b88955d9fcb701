/*
 * Remembers the round that the golfer left and shows a strip for it once that round is known to be
 * still open. RefreshSavedGame fills s_data, TryOpen compares it with what the strip shows,
 * FindRound looks the round up, and Open or ResetWidget draws the outcome. A round id of 0 in
 * s_data means that nothing is remembered, while _gameId is nonzero only when the strip has been
 * opened for a game. A change to a round marks the strip as outdated, so that the next TryOpen
 * loads it again.
 */
#include "Lark/Play/Screens/Rounds/MinimizedGameWidget.h"

#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Controls/Lists/ListElementSidewaysSwipeComponent.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/ToastMessage.h"
#include "Lark/GameSession/Model/MinimizedGameData.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Play/Services/HoleEntry.h"
#include "Lark/Results/Screens/PlayedGameElement.h"
#include "Lark/Results/Services/RoundsOnDevice.h"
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

// Shared by the static functions, which write it as a game is left, and the widget, which may also
// correct or clear it.
PerUser<MinimizedGameData> s_data;

// Null if the round is over for the golfer, or gone.
Task<Result<Results::LegacyRoundPtr>> FindRound(MinimizedGameData data)
{
    auto const userId = Shell::SignedInUserId();
    auto& lists = Services::Need<Results::UserRoundsService>().GamesAPI;
    auto const answer = co_await lists.OngoingRounds(userId);
    auto const known = lists.OngoingRoundsNoFetch(userId).value_or(Results::UserGameAPI::Rounds());
    for (auto const& round : Results::CompleteRounds(answer, known, userId)) {
        if (round->RoundId == data.RoundId)
            co_return round;
    }

    // The list lacks a round of this evening, and one whose scores the golfer keeps without playing.
    auto& games = Services::Need<GameService>();
    auto const id = std::to_string(data.RoundId);
    Game::GameEventPtr game;
    if (auto const held = games.Sync.Find(id, GameIdType::Round)) {
        game = held->Local()->Game;
    } else {
        auto const loaded = co_await games.GameAPI.LoadById(id, GameIdType::Round);
        // Other errors go back to TryOpen, which then leaves the remembered round alone. A refusal
        // isn't reported as an error, and without a game the answer is null, which makes TryOpen
        // forget the round.
        if (loaded.HasError() && !Api::Connection::IsRefused(*loaded.Error()))
            co_return loaded.Error();
        game = loaded.Value();
    }
    auto round = game ? game->GetRoundById(data.RoundId) : nullptr;
    // Only a negative id may be replaced like this. If -3 isn't found, the game's first round
    // stands in for it, whereas a missing round with a positive id counts as gone.
    if (game && !round && data.RoundId < 0 && !game->Rounds.empty())
        round = game->Rounds.front(); // It has another id since.
    // The golfer's own group is looked up by user, so it is found even if they have been moved to
    // another group. A group that was merely watched can be found only by its id.
    auto const group = !round ? nullptr
        : data.IsOwnGroup     ? game->GetGroupByUserId(round->Id(), userId)
                              : game->GetGroupById(data.GroupId);
    bool const isPlayed = group && !group->IsDeleted() && !HoleEntry{game, round, group}.IsClosed();
    co_return isPlayed ? Results::ListRound(*game, round, userId) : nullptr;
}

}

Task<> MinimizedGameWidget::MinimizeGame()
{
    // This has to come before Exit, as it copies the ids of the current game.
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

void MinimizedGameWidget::OnCreate()
{
    _roundChanged = Happenings::Listen({Happening::Round}, [this] {
        // Set even while the widget is inactive. Without it the next Refresh would find the same
        // round id and load nothing.
        _isOutdated = true;
        if (IsActiveAndEnabled()) // Else the next view refreshes it.
            TaskUtils::Forget(RefreshSoon());
    });
}

Task<> MinimizedGameWidget::RefreshSoon()
{
    constexpr int Pause = 500; // Milliseconds. The home page asks for the same list then.
    co_await _pause.Only(TaskUtils::SafeDelay(Pause));
    co_await TryOpen();
}

void MinimizedGameWidget::Refresh() { TaskUtils::Forget(TryOpen()); }

Task<> MinimizedGameWidget::TryOpen()
{
    auto const roundId = s_data->RoundId;
    // The round has been forgotten while the strip still stood for it, so the strip goes at once.
    if (roundId == 0 && _roundId != 0)
        co_return ResetWidget(/*animate=*/false);
    // _roundId is set before the load starts, so a Refresh for the next view doesn't load the same
    // round a second time.
    if (roundId == 0 || (roundId == _roundId && !_isOutdated))
        co_return;
    // With 7 shown and 9 remembered, the strip is hidden until 9 has loaded. When the same round
    // is merely outdated, the strip stays up meanwhile.
    if (std::exchange(_roundId, roundId) != roundId) {
        _gameId = 0;
        ShowStrip(false);
    }
    // Cleared before the wait, so that a change arriving during the load marks the strip again.
    _isOutdated = false;
    auto const round = co_await _load.Only(FindRound(*s_data));
    if (round.HasError())
        co_return;
    // Closing is animated only if the strip had been opened. Otherwise there is nothing to slide.
    if (!round.Value())
        co_return ResetWidget(/*animate=*/_gameId != 0);
    // The round found may have another id than the one asked for, say 812 for -3. Both copies take
    // it over, or the next TryOpen would see a different round and hide the strip.
    s_data->RoundId = _roundId = round.Value()->RoundId;
    Open(*round.Value());
}

void MinimizedGameWidget::Open(Results::LegacyRoundObject const& round)
{
    _gameName->SetText(Texts::Outside(round.Name));
    _info->SetText(Results::PlayedGameElement::GetInfo(round));
    // For the game already shown, only the texts are renewed, and the strip doesn't slide in
    // again.
    if (std::exchange(_gameId, round.EventId) == round.EventId)
        return;
    _eventRemoved = Services::Need<Results::UserRoundsService>().GamesAPI.OnEventRemoved.Add([this](int64_t eventId) {
        if (eventId == _gameId)
            ResetWidget(/*animate=*/true);
    });
    _deleteButton->Reset();
    ShowStrip(true);
    _slider->Open();
}

void MinimizedGameWidget::ResetWidget(bool animate)
{
    s_data.Reset();
    // An answer still on its way must not reopen the strip for a round that has just been
    // forgotten.
    _load.Cancel();
    // The ids are cleared before the slide starts, because OnSlidOut reads _gameId to decide
    // whether the strip stays. If another round opens in the meantime, its id keeps the strip up.
    _roundId = _gameId = 0;
    if (animate)
        _slider->Close();
    else
        ShowStrip(false);
}

// The bar grows by the strip, so that it covers nothing of the view.
void MinimizedGameWidget::ShowStrip(bool isShown)
{
    // Rebuilding the layout and moving the view are skipped when nothing changes.
    if (_strip->IsSelfActive() == isShown)
        return;
    _strip->SetActive(isShown);
    // The bar gets its new size first, and the offsets of the current view follow from it.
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
    // The round is forgotten either way. After an error the strip slides away, and after success
    // it disappears at once.
    ResetWidget(/*animate=*/bool(error));
}

void MinimizedGameWidget::OnClick_HideGame()
{
    Services::Need<GameService>().Analytics.Log("HideOpenGameMinimizedGameWidget");
    // The round is forgotten only in the callback, when the element has slid off, so no second
    // animation is needed.
    _deleteButton->SlideOffElement(nullptr, [this] {
        ResetWidget(/*animate=*/false);
        _toastMessage->Show("MinimizedGame_Hidden");
    });
}

// OnSlidOut is listed along with the click handlers because it too is reached through this table.
MemberTable const& MinimizedGameWidget::Members()
{
    static auto const table = MemberTable::Of<MinimizedGameWidget>({
        Field<&MinimizedGameWidget::_strip>(),
        Field<&MinimizedGameWidget::_slider>(),
        Field<&MinimizedGameWidget::_deleteButton>(),
        Field<&MinimizedGameWidget::_gameName>(),
        Field<&MinimizedGameWidget::_info>(),
        Field<&MinimizedGameWidget::_toastMessage>(),
        Handler<&MinimizedGameWidget::OnSlidOut>(),
        Handler<&MinimizedGameWidget::OnClick_OpenGame>(),
        Handler<&MinimizedGameWidget::OnClick_HideGame>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MinimizedGameWidget>("MinimizedGameWidget");

}
