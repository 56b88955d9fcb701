#include "Lark/Play/Screens/Keyboard/EnterScoreOverlayView.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "Core/Format.h"
#include "Core/Hub.h"
#include "Core/Text.h"
#include "Core/TaskUtils.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Overlays/OverlayStatusMessage.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/MatchPlayResolver.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Play/Screens/Keyboard/ConfirmScoreOverlay.h"
#include "Lark/Play/Screens/Keyboard/EnterScorePlayerSettings.h"
#include "Lark/Play/Screens/Keyboard/HoleQuestions.h"
#include "Lark/Play/Screens/Keyboard/KeyboardSlide.h"
#include "Lark/Play/Screens/Keyboard/ScoreEntryKeyboard.h"
#include "Lark/Play/Screens/Keyboard/ScoreEntryPlayerField.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Statistics/Screens/StatsEntryKeyboard.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

using namespace GameSession;
using namespace Stage;
using Game::HoleScore;
using Statistics::StatsEntryKeyboard;

namespace {

constexpr float FadeSeconds = 0.12f;
constexpr float PlayerFocusAnimationDuration = 0.2f;
constexpr int PauseSeconds = 3; // A thumb that is typing on never finds the keys gone.

// The user's own handicap round stays open to corrections.
bool CanEnter(HoleEntry const& entry, ScoreEntryOptions const& options)
{
    return entry.IsValid() && Game::HolesTypeExtensions::Includes(entry.Round->HolesType(), entry.Hole)
        && (!entry.IsClosed() || options.AllowClosedEdit
            || Services::Need<Handicaps::WHSService>().GameUtils.IsOwnHCPRound(entry.Event, entry.Round->Id()));
}

Shell::StatusBar& GetStatusBar() { return *Shell::AppCanvas::Instance()->GetStatusBar(); }

}

// ---- Opening and closing

void EnterScoreOverlayView::Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round,
    Game::RoundGroupPtr const& group, int64_t playerId, ScoreEntryOptions options)
{
    HoleEntry const entry{game, round, group, GameManager::CurrentHole(), options.SinglePlayer};
    if (!CanEnter(entry, options) || entry.Ids().empty())
        return OnEnterScoreOverlayClosed()(ScoreEntryOutcome());
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<EnterScoreOverlayView>("UI/Play/EnterScoreView")
        ->Begin(entry, playerId, std::move(options));
}

Event<ScoreEntryOutcome const&>& EnterScoreOverlayView::OnEnterScoreOverlayClosed()
{
    static Event<ScoreEntryOutcome const&> closed;
    return closed;
}

void EnterScoreOverlayView::OnCreate()
{
    _scoreKeyboard->OnScore.Add(this, &EnterScoreOverlayView::SetScore);
    _scoreKeyboard->OnPreliminaryScore.Add(this, [this](int strokes) {
        _preliminaryStrokes = strokes;
        OnGameChanged();
    });
    _statsKeyboard->OnEntered.Add(this, &EnterScoreOverlayView::Finish);
    _statsKeyboard->OnCancelled.Add(this, &EnterScoreOverlayView::ShowScoreKeyboard);
    _scoreSlide->OnMoved.Add(this, &EnterScoreOverlayView::ArrangeFields);
    _statsSlide->OnMoved.Add(this, &EnterScoreOverlayView::ArrangeFields);
}

void EnterScoreOverlayView::OnEnable() { Hub::Publish(Controls::OverlayStatusMessage{this, /*IsOpen=*/true}); }

void EnterScoreOverlayView::OnDisable()
{
    _gameChanges.End();
    _navigation.End();
    _fade.Kill();
    Hub::Publish(Controls::OverlayStatusMessage{this, /*IsOpen=*/false});
}

void EnterScoreOverlayView::Begin(HoleEntry const& entry, int64_t playerId, ScoreEntryOptions options)
{
    _options = std::move(options);
    _outcome = {.Hole = entry.Hole};
    _hole = entry.Hole;
    _roundId = entry.Round->Id();
    _groupId = entry.Group->Id();
    _ids = entry.Ids();
    if (std::ranges::count(_ids, playerId) == 0 && !_options.SinglePlayer)
        playerId = _ids.front();
    _gameChanges = GameManager::OnGameChanged().Add([this](auto const&...) { OnGameChanged(); });
    _navigation = Shell::Router::History().OnHistoryUpdated.Add([this](auto const&, bool) {
        // A message leads away, say.
        if (auto const score = _statsKeyboard->Tapped(); _statsSlide->IsShown() && score && Entry().IsValid())
            Store(*score);
        Remove();
    });
    _statusBarColor = GetStatusBar().StatusBarColor();
    Shell::StatusBar::UpdateStatusBarColor(/*useWhiteIcons=*/true);

    auto const cover = Shell::DisplayManager::GetCoverOf(*GetNode());
    _safeArea->SetOffsetMin({0, cover.Bottom});
    _safeArea->SetOffsetMax({0, -cover.Top});
    _statsKeyboard->GetNode()->SetHeight(
        std::max(_safeArea->Height() - _heightAboveStats, StatsEntryKeyboard::LayoutMinSize));
    _holeInfo->SetText(
        Format::Text("{0} {1} | PAR {2}", Text::ToUpper(Texts::ScriptLocalization::Get("Hole")), _hole, entry.Par()));
    _playerSettings->Setup(/*isOffered=*/!_options.SinglePlayer && _ids.size() > 1);
    _statsSlide->JumpTo(/*isShown=*/false);
    _scoreSlide->JumpTo(/*isShown=*/false);
    _scoreSlide->SlideTo(/*isShown=*/true);
    FadeIn();
    Select(playerId);
    _awaitsScores = !_options.SinglePlayer && entry.NextWithoutScore(playerId);
}

void EnterScoreOverlayView::FadeIn()
{
    _inputBlocker->SetActive(true);
    _canvasGroup->SetAlpha(0);
    _topPanelCanvasGroup->SetAlpha(0);
    _fade = Tweens::NewSequence()
                ->Append(Tweens::Fade(_canvasGroup.Get(), 1, FadeSeconds)->SetEase(Ease::Linear))
                ->Append(Tweens::Fade(_topPanelCanvasGroup.Get(), 1, FadeSeconds)->SetEase(Ease::Linear))
                ->SetOwner(this)
                ->OnComplete([this] {
                    _inputBlocker->SetActive(false);
                    GetStatusBar().SetStatusBarColor(Color::Black());
                });
}

void EnterScoreOverlayView::Close()
{
    _gameChanges.End();
    auto const view = Shell::RouteViewController::CurrentView();
    GetStatusBar().SetStatusBarColor(_statusBarColor);
    Shell::StatusBar::UpdateStatusBarColor(view && view->StatusBar.WhiteStatusBarIcons);
    Remove();
}

// It leaves the status bar alone: after a navigation that is the next view's.
void EnterScoreOverlayView::Remove()
{
    _navigation.End();
    _question.Cancel();
    ConfirmScoreOverlay::Withdraw();
    auto const outcome = _outcome;
    if (auto const onAdvance = std::exchange(_options.OnAdvance, {}); onAdvance && outcome.AdvanceToNextHole)
        onAdvance();
    PoolingSystem::Release(this);
    OnEnterScoreOverlayClosed()(outcome);
}

// ---- Showing

// The server replaces the negative ids of a game that was set up on this phone.
HoleEntry EnterScoreOverlayView::Entry() const
{
    auto const& game = GameManager::Current();
    return {game, _roundId < 0 ? GameManager::CurrentRound() : game->GetRoundById(_roundId),
        _groupId < 0 ? GameManager::CurrentGroup() : game->GetGroupById(_groupId), _hole, _options.SinglePlayer};
}

// It also runs for answers of the server, which must not change the keys under the golfer's thumb.
void EnterScoreOverlayView::OnGameChanged()
{
    auto const entry = Entry();
    if (!CanEnter(entry, _options))
        return Close();

    auto const formerPlace = std::ranges::find(_ids, _currentPlayerId) - _ids.begin();
    _ids = entry.Ids();
    if (_currentPlayer)
        _currentPlayerId = _currentPlayer->UserId; // A new guest may have another one by now.
    else if (_currentPlayerId < 0 && std::ranges::count(_ids, _currentPlayerId) == 0 && formerPlace < std::ssize(_ids))
        _currentPlayerId = _ids[size_t(formerPlace)];
    if (std::ranges::count(_ids, _currentPlayerId) == 0)
        return Close(); // Somebody has taken the player out of the group.
    if (_awaitsScores && !_playerSettings->SettingsMode() && !entry.NextWithoutScore(_currentPlayerId))
        return Close(); // They have all come from other phones, so the next score is one of another hole.

    _scoreKeyboard->Setup(entry.Par(), entry.NetParToErase(_currentPlayerId));
    ShowFields(entry);
    if (!_statsSlide->IsShown())
        return;
    auto const score = entry.ScoreOf(_currentPlayerId);
    auto const collected = entry.StatsToEnter(_currentPlayerId);
    if (score.Strokes <= 0 || !collected)
        ShowScoreKeyboard(); // A partner has taken the score back.
    else if (score.Strokes != _statsKeyboard->Strokes())
        _statsKeyboard->Setup(score, entry.Par(), *collected);
}

void EnterScoreOverlayView::ShowFields(HoleEntry const& entry)
{
    while (_fields.size() < _ids.size()) {
        auto const node = PoolingExtensions::AddChildren(_playersScroll->Content.Get(), _fieldTemplate->GetNode());
        _fields.emplace_back(node->GetComponent<ScoreEntryPlayerField>());
        _fields.back()->OnTapped.Add(this, &EnterScoreOverlayView::OnFieldTapped);
    }
    for (size_t place = 0; place < _fields.size(); ++place) {
        bool const isCurrent = place < _ids.size() && _ids[place] == _currentPlayerId;
        bool const isShown = _options.SinglePlayer ? isCurrent : place < _ids.size();
        _fields[place]->GetNode()->SetActive(isShown);
        if (!isShown)
            continue;
        auto const stored = entry.ScoreOf(_ids[place]).Strokes;
        _fields[place]->SetData(
            entry, _ids[place], isCurrent ? _preliminaryStrokes.value_or(stored) : stored, isCurrent);
    }
}

// Coming from the statistics, the keys are in their place at once, so that the next press finds them.
void EnterScoreOverlayView::ShowScoreKeyboard()
{
    _scoreKeyboard->Reset();
    if (_statsSlide->IsShown()) {
        _scoreSlide->JumpTo(/*isShown=*/true);
        _scoreKeyboard->HoldLowerKeys();
    }
    _statsSlide->SlideTo(/*isShown=*/false);
}

void EnterScoreOverlayView::Select(int64_t id)
{
    StopAwaiting();
    _currentPlayerId = id;
    _currentPlayer = GameManager::Current()->GetPlayer(id);
    _preliminaryStrokes.reset();
    ShowScoreKeyboard();
    OnGameChanged();
    ArrangeFields();
    _focus = Tweens::AnchoredY(_playersScroll->Content.Get(), FocusOffset(), PlayerFocusAnimationDuration);
}

// The rows have the room above the keyboards. While one of those moves, the current row stays in view.
void EnterScoreOverlayView::ArrangeFields()
{
    auto const list = _playersScroll->GetNode();
    auto const bottom = std::max(_scoreSlide->VisibleHeight(), _statsSlide->VisibleHeight());
    if (bottom == list->OffsetMin().Y)
        return;
    list->SetOffsetMin({0, bottom});
    _focus.Kill();
    _playersScroll->Content->SetAnchoredY(FocusOffset());
}

float EnterScoreOverlayView::FocusOffset() const
{
    if (_options.SinglePlayer || _ids.size() < 2)
        return 0;
    Layout::Rebuild(_playersScroll->Content.Get());
    auto const hiddenHeight = std::max(_playersScroll->Content->Height() - _playersScroll->GetNode()->Height(), 0.0f);
    auto const place = std::ranges::find(_ids, _currentPlayerId) - _ids.begin();
    return hiddenHeight * float(place) / float(_ids.size() - 1);
}

// ---- Entering

Task<> EnterScoreOverlayView::AwaitScores()
{
    co_await _pause.Only(TaskUtils::SafeDelay(TimeSpan::FromSeconds(PauseSeconds)));
    _awaitsScores = true;
    OnGameChanged();
}

void EnterScoreOverlayView::StopAwaiting()
{
    _pause.Cancel();
    _awaitsScores = false;
}

void EnterScoreOverlayView::SetScore(int strokes, bool spendsLife)
{
    auto const entry = Entry();
    if (!entry.IsValid() || !Game::HolesTypeExtensions::Includes(entry.Round->HolesType(), _hole))
        return;
    StopAwaiting();
    auto score = entry.ScoreOf(_currentPlayerId);
    if (score.Strokes == 1)
        Game::HoleScoreExtensions::ResetStats(score); // Nobody has entered those of a hole in one.
    if (score.Unplayed != Game::UnplayedHole::No && !_options.SinglePlayer) {
        Services::Need<GameService>().MatchPlay.FreeHolesOf(entry.Event, _currentPlayerId);
        score = entry.ScoreOf(_currentPlayerId);
    }
    _outcome.IsUpdatedScore &= score.IsPlayed();
    score.Strokes = strokes;
    score.Rudev = spendsLife;
    score.Unplayed = Game::UnplayedHole::No;

    if (strokes == ScoreEntryKeyboard::Cleared) {
        Store(HoleScore());
    } else if (strokes == ScoreEntryKeyboard::PickedUp) {
        Game::HoleScoreExtensions::ResetStats(score);
        Finish(score);
    } else if (auto const type = GetExceptionalScore(strokes, entry.Par())) {
        TaskUtils::Forget(Confirm(score, *type));
    } else {
        TryFinish(score);
    }
}

Task<> EnterScoreOverlayView::Confirm(HoleScore score, ScoreType type)
{
    _preliminaryStrokes = score.Strokes;
    ShowFields(Entry());
    if (!co_await _question.Only(ConfirmScoreOverlay::Open(type))) {
        _preliminaryStrokes.reset();
        ShowFields(Entry());
        if (type == ScoreType::HoleInOne)
            _scoreKeyboard->ShowLargeNumbers();
    } else if (type == ScoreType::HoleInOne) {
        Entry().FillStatsOfHoleInOne(_currentPlayerId, score);
        Finish(score);
    } else {
        TryFinish(score);
    }
}

// Asks for the statistics first where they are collected. The strokes count from now on in any case.
void EnterScoreOverlayView::TryFinish(HoleScore score)
{
    auto const entry = Entry();
    auto const collected = entry.StatsToEnter(_currentPlayerId);
    if (!collected) {
        if (entry.HasStats())
            Game::HoleScoreExtensions::ResetStats(score);
        return Finish(score);
    }
    Store(score);
    _statsKeyboard->Setup(entry.ScoreOf(_currentPlayerId), entry.Par(), *collected);
    _statsSlide->SlideTo(/*isShown=*/true);
    _scoreSlide->SlideTo(/*isShown=*/false);
}

// For the current player. The game gets an object of its own, so that every later change has to pass through here.
void EnterScoreOverlayView::Store(HoleScore const& score)
{
    auto const entry = Entry();
    auto const stored = std::make_shared<HoleScore>(score);
    stored->RoundId = entry.Round->Id();
    stored->HoleNumber = _hole;
    stored->UserId = _currentPlayerId;
    _preliminaryStrokes.reset();
    Services::Need<GameService>().Analytics.TrySendGameStartAnalytics(entry.Event, stored);
    if (!entry.Event->TryAddHoleScore(stored, /*ignoreEvents=*/false))
        ShowFields(entry);
}

void EnterScoreOverlayView::Finish(HoleScore const& score)
{
    Store(score);
    auto const next = _options.SinglePlayer ? std::nullopt : Entry().NextWithoutScore(_currentPlayerId);
    if (!next)
        return TaskUtils::Forget(FinishHole());
    Select(*next);
    TaskUtils::Forget(AwaitScores());
}

Task<> EnterScoreOverlayView::FinishHole()
{
    auto const entry = Entry();
    ShowScoreKeyboard();
    if (HoleQuestions::HasContest(entry)) {
        co_await _question.Only(HoleQuestions::AskForContestResults(entry));
    } else if (HoleQuestions::HasStartedElsewhere(entry)) {
        if (co_await _question.Only(HoleQuestions::AskToChangeStartHole()))
            Entry().Group->SetStartHole(_hole);
    }
    _outcome.AdvanceToNextHole = true;
    Close();
}

// ---- Buttons

void EnterScoreOverlayView::OnFieldTapped(int64_t id)
{
    if (!_playerSettings->SettingsMode())
        return Select(id);
    if (auto const entry = Entry(); !entry.IsOwn(id)) {
        entry.SetEnteredHere(id, !entry.IsEnteredHere(id));
        ShowFields(entry);
    }
}

// Above the statistics it drops only what was tapped there.
void EnterScoreOverlayView::OnClick_Close()
{
    if (_statsSlide->IsShown())
        ShowScoreKeyboard();
    else
        Close();
}

void EnterScoreOverlayView::SetSettingsMode(bool isOn)
{
    _playerSettings->SetSettingsMode(isOn);
    _statsSlide->SlideTo(/*isShown=*/false);
    _scoreSlide->SlideTo(/*isShown=*/!isOn);
    for (auto const& field : _fields)
        field->SetSettingsMode(isOn);
    auto const entry = Entry();
    bool const isStillEntered = isOn || entry.IsEnteredHere(_currentPlayerId);
    if (auto const next = isStillEntered ? _currentPlayerId : entry.NextWithoutScore(_currentPlayerId))
        Select(*next);
    else
        Close(); // The next number would be somebody's whose scores come from another phone.
}

MemberTable const& EnterScoreOverlayView::Members()
{
    static auto const table = MemberTable::Of<EnterScoreOverlayView>({
        Field<&EnterScoreOverlayView::_canvasGroup>(),
        Field<&EnterScoreOverlayView::_topPanelCanvasGroup>(),
        Field<&EnterScoreOverlayView::_inputBlocker>(),
        Field<&EnterScoreOverlayView::_safeArea>(),
        Field<&EnterScoreOverlayView::_holeInfo>(),
        Field<&EnterScoreOverlayView::_playerSettings>(),
        Field<&EnterScoreOverlayView::_playersScroll>(),
        Field<&EnterScoreOverlayView::_fieldTemplate>(),
        Field<&EnterScoreOverlayView::_scoreKeyboard>(),
        Field<&EnterScoreOverlayView::_scoreSlide>(),
        Field<&EnterScoreOverlayView::_statsKeyboard>(),
        Field<&EnterScoreOverlayView::_statsSlide>(),
        Field<&EnterScoreOverlayView::_heightAboveStats>(),
        Handler<&EnterScoreOverlayView::OnClick_Close>(),
        Handler<&EnterScoreOverlayView::SetSettingsMode>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<EnterScoreOverlayView>("EnterScoreOverlayView");

}
