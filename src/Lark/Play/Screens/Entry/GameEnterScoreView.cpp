#include "Lark/Play/Screens/Entry/GameEnterScoreView.h"

#include <algorithm>
#include <utility>

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Lark/Ads/Screens/FullscreenAdObject.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Api/Model/UserPlayers.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Screens/GameViewTopBar.h"
#include "Lark/GameSession/Screens/Notes/HoleNotesReminder.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/GameSession/Services/MatchPlayResolver.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Play/Screens/Entry/EnterScoreViewOnboarding.h"
#include "Lark/Play/Screens/Entry/HoleScoresController.h"
#include "Lark/Play/Screens/Entry/ScoreEntryHead.h"
#include "Lark/Play/Screens/Entry/ScoreSheet.h"
#include "Lark/Play/Screens/Keyboard/EnterScoreOverlayView.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/HoleStatsView.h"
#include "Lark/Setup/Screens/Contests/ContestPrompts.h"
#include "Lark/Setup/Screens/Contests/EnterContestScoreOverlay.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

using namespace Game;
using namespace GameSession;
using Handicaps::WHSService;
using Shell::Router;

namespace {

constexpr size_t MaxRowsBelowContest = 4; // On a short screen.

bool IsMatchPlay(EventRoundPtr const& round)
{
    return round && Game::GameFormatSettings::IsMatchPlayFormat({round->PrimaryGame()});
}

bool HasGroupFinished()
{
    return GameScoringUtils::IsHoleScoresEnteredForGroup(GameManager::Current(), GameManager::CurrentGroupId());
}

// One of the group's matches was all square after the last hole.
bool HasHalvedMatch(GroupRound const& round)
{
    return round.IsValid()
        && std::ranges::any_of(round.GroupMatches(), [&](auto const& match) { return IsAllSquare(round, *match); });
}

// A golfer who has joined with a code keeps the group's scores, but has none of their own.
bool IsOnlooker(GameEvent const& game, EventRound const& round, RoundGroupPtr const& group)
{
    auto const userId = Shell::SignedInUserId();
    return group && !game.HasPlayerInRound(userId, round.Id()) && !game.IsCreator(userId);
}

bool MayTakePlace(GameEvent const& game, EventRound const& round, RoundGroup const& group)
{
    return !game.IsReadOnly && game.GetGameEventType() == GameEventType::Single
        && int(group.GetPlayersInOrder().size()) < round.MaxPlayersInGroup();
}

void FetchAdsForHole(int holeNumber)
{
    auto const user = Shell::SignedInUser();
    auto const round = GameManager::CurrentRound();
    auto const unit = Ads::PostHoleUnit(holeNumber);
    if ((user && user->HideAds) || (round && round->GenericConfig.DisableAds) || unit == Ads::InHouseAdUnit::None)
        return;
    Services::Need<Ads::AdManager>().HasAd(unit, /*fetchIfNotFound=*/true);
}

// Until it has gone.
Task<> ShowPostHoleAd(int holeNumber)
{
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    if (!game || !round || round->GenericConfig.DisableAds || game->Competition.IsActive()
        || Game::TournamentUtils::IsBusinessTournament(game->TournamentType))
        return Task<>::Completed();
    return Ads::FullscreenAdObject::TryShow(Ads::PostHoleUnit(holeNumber), "Lark_Ad_Post9Hole_ShowTime");
}

}

// ---- Opening and closing

void GameEnterScoreView::OnCreate()
{
    GameSession::GameView::OnCreate();
    _holeScoresController->OnHoleSelected.Add(this, &GameEnterScoreView::OnHoleSelected);
}

// What is there may be of another round.
void GameEnterScoreView::OnGameViewOpen(Shell::ViewContext const&, bool /*isPrevious*/)
{
    _isShown = false;
    _scrollRect->GetNode()->SetActive(false);
    _matchPlayTieButton->SetActive(false);
    _onlookerPanel->SetActive(false);
    _topBar->SetTitleText({}, {});
}

void GameEnterScoreView::OnOpen(Shell::ViewContext const&, bool /*isPrevious*/, GameEventPtr const& game,
    EventRoundPtr const& round, RoundGroupPtr const& group)
{
    auto& games = Services::Need<GameService>();
    if (!round || GameManager::IsSpectating()) {
        Router::History().RemoveLatest();
        if (round && round->Id() != 0)
            games.Routing.RouteToLeaderboards(round->Id());
        else
            Router::Default();
        return;
    }
    _isShown = true;
    if (LeavesWhatWasRemoved(game, *round))
        return;
    _playedHole = 0;
    if (group && std::exchange(_shownGroupId, group->Id()) != group->Id()) {
        _holeInPlay.Begin();
        _shownHoles = round->HolesType();
        _shownStartHole = group->StartHole();
    } else {
        GoOn();
    }
    _overlayClosing = EnterScoreOverlayView::OnEnterScoreOverlayClosed().Add(
        [this](ScoreEntryOutcome const& outcome) { OnEnterScoreOverlayClosed(outcome); });
    _scrollRect->GetNode()->SetActive(true);
    _scrollRect->Content->SetAnchoredY(0);
    _topBar->Init(game, round, group);
    _holeStatsElement->Notes().IsSuppressed = [this] { return _onboarding->IsOnboarding(); };
    _holeStatsElement->Init(round->CourseId());
    OnCurrentGameChanged(game, round, group);
    _holeScoresController->JumpToHole(GameManager::CurrentHole());
    FetchAdsForHole(GameManager::CurrentHole());
    _onboarding->TryShowOnboarding(*round, group, GameManager::CurrentHole());
    _holeStatsElement->Notes().UpdateHole(GameManager::CurrentHole()); // A reminder gives way to a hint.
    games.Analytics.TrackScoreEntryOpen(game, round);
}

void GameEnterScoreView::OnClose()
{
    _holeInPlay.GoOn(); // On the map, too.
    _isShown = _scoreEntryOpen = _updateHoleOnNextSync = false;
    _overlayClosing.End();
    _holeStatsElement->Hide();
    _holeStatsElement->Notes().Close();
    _head->Close();
    _onboarding->Close();
    _sheet->Clear();
}

void GameEnterScoreView::Refresh()
{
    _updateHoleOnNextSync = true;
    ForceSyncGame(/*skipRefreshOnNoSync=*/false);
}

// ---- Showing

void GameEnterScoreView::OnCurrentGameChanged(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (_isShown && round && LeavesWhatWasRemoved(game, *round))
        return;
    if (!_isShown || _scoreEntryOpen || !round)
        return;
    bool const hasOtherHoles = std::exchange(_shownHoles, round->HolesType()) != round->HolesType();
    bool const hasOtherStart = group && std::exchange(_shownStartHole, group->StartHole()) != group->StartHole();
    if (hasOtherHoles || hasOtherStart) { // A partner has made nine eighteen, say.
        GameManager::SetCurrentHole(GameScoringUtils::GetFirstHoleWithoutScore(game, round, group));
        _holeInPlay.Watch();
    }
    bool const hasGoneOn = GoOn();
    Setup();
    if (hasOtherStart)
        _holeScoresController->JumpToHole(GameManager::CurrentHole());
    else if (hasGoneOn)
        GoTo(GameManager::CurrentHole());
    if (std::exchange(_updateHoleOnNextSync, false))
        _holeScoresController->SetToHole(GameScoringUtils::GetFirstHoleWithoutScore(game, round, group));
    if (!GoesBackToUnplayed() && (IsMatchPlay(round) || (group && HoleEntry{game, round, group}.IsClosed())))
        TaskUtils::Forget(AskWhatIsDue());
}

// By the organiser: the round, or the golfer who plays it.
bool GameEnterScoreView::LeavesWhatWasRemoved(GameEventPtr const& game, EventRound const& round)
{
    auto const userId = Shell::SignedInUserId();
    bool const plays = game->HasPlayer(userId); // Whoever is removed in the middle of a round keeps the place in it.
    bool const hasPlayed = std::exchange(_playedGame, plays ? game : nullptr).lock() == game;
    bool const isRemoved =
        hasPlayed && !plays && Game::TournamentUtils::IsAppTournament(game.get()) && !game->IsCreator(userId);
    if (!isRemoved)
        return LeavesRemovedRound(*game, round);
    LeaveRound(GameSession::LostRound::Removed);
    return true;
}

void GameEnterScoreView::Setup()
{
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    auto const group = GameManager::CurrentGroup();
    if (!round)
        return;
    _holeScoresController->Setup(*game, *round, GameManager::CurrentHole());
    if (group && std::exchange(_shownGroupId, group->Id()) != group->Id()) {
        _holeScoresController->JumpToHole(GameManager::CurrentHole()); // The organiser has moved the golfer.
        _holeInPlay.Watch();
    }
    if (group) {
        auto const& whs = Services::Need<WHSService>();
        _sheet->Show({.Event = game,
            .Round = round,
            .Group = group,
            .Hole = GameManager::CurrentHole(),
            .HidesResults = Services::Need<GameService>().RoundConfigStore.Get(round->Id()).HideScoreEntryResults,
            .OffersHandicapRound = whs.AllowClientHCPRounds() && !whs.Rounds.IsRoundHCPViable(game, round->Id()),
            .OnEnterScore = [this](int64_t id) { EnterScoreClicked(id); }});
    } else {
        _sheet->Clear(/*waitsForOrganizer=*/Game::TournamentUtils::IsAppTournament(game.get())
            && !GamePermissions::IsAllowedToEditAppTournament(game));
    }
    _matchPlayTieButton->SetActive(HasHalvedMatch(GameScoringUtils::GetGroupRound(game, round, group)));
    _onlookerPanel->SetActive(!_matchPlayTieButton->IsSelfActive() && IsOnlooker(*game, *round, group));
    _takePlaceButton->SetActive(group && MayTakePlace(*game, *round, *group));
    ShowHead();
}

void GameEnterScoreView::ShowHead()
{
    auto const round = GameManager::CurrentRound();
    auto const group = GameManager::CurrentGroup();
    if (!round)
        return;
    _head->Show(GameManager::Current(), round, group, GameManager::CurrentHole());
    _holeStatsElement->UpdateHole(GameManager::CurrentHole());

    auto const contest = group ? round->Contests.GetByHole(GameManager::CurrentHole()).Type : Game::ContestType::None;
    bool const isCrowded =
        group && !Shell::DisplayManager::IsTallDevice() && group->GetPlayersInOrder().size() > MaxRowsBelowContest;
    auto const enterResults = [this] { OnClick_EnterContestResults(); };
    _topBar->ToggleContestButton(isCrowded ? contest : Game::ContestType::None, enterResults);
    _head->SetContest(isCrowded ? Game::ContestType::None : contest, enterResults);
    Arrange();
}

void GameEnterScoreView::OnRectChanged()
{
    if (_isShown)
        Arrange();
}

// The rows get their room first, so that they stand low, under the thumb, and scroll only if they must.
void GameEnterScoreView::Arrange()
{
    auto const window = _scrollRect->GetNode();
    auto const panel = _onlookerPanel->IsSelfActive() ? _onlookerPanel.Get() : _matchPlayTieButton.Get();
    window->SetOffsetMin({0, panel->IsSelfActive() ? panel->OffsetMax().Y : panel->OffsetMin().Y});
    auto const headHeight = _head->FitInto(window->Height() - _sheet->ContentHeight());
    _sheet->GetNode()->SetOffsetMax({0, -headHeight});
    _scrollRect->Content->SetHeight(std::max(window->Height(), headHeight + _sheet->ContentHeight()));
}

// ---- Holes

void GameEnterScoreView::OnHoleSelected(int holeNumber)
{
    if (!_isShown || holeNumber == GameManager::CurrentHole())
        return;
    GameManager::SetCurrentHole(holeNumber);
    _holeInPlay.Watch();
    FetchAdsForHole(holeNumber);
    _sheet->ShowHole(holeNumber);
    ShowHead();
}

void GameEnterScoreView::AdvanceToNextHole(bool stopAtPlayed)
{
    auto const round = GameManager::CurrentRound();
    if (!_isShown || !round || (stopAtPlayed && HasGroupFinished()))
        return;
    GoTo(_holeInPlay.Next());
}

bool GameEnterScoreView::GoOn()
{
    if (!_holeInPlay.GoOn())
        return false;
    auto const holes = GameManager::CurrentRound()->HolesType();
    TaskUtils::Forget(FollowUpEntry(HolesTypeExtensions::GetPreviousHole(holes, GameManager::CurrentHole())));
    return true;
}

void GameEnterScoreView::GoTo(int hole)
{
    _holeScoresController->SetToHole(hole);
    FetchAdsForHole(hole);
    _onboarding->TryShowOnboarding(*GameManager::CurrentRound(), GameManager::CurrentGroup(), hole);
}

// ---- Entering

void GameEnterScoreView::EnterScoreClicked(int64_t playerId)
{
    if (std::exchange(_scoreEntryOpen, true))
        return;
    _updateHoleOnNextSync = false; // After a refresh that has failed, this score would move the view.
    EnterScoreOverlayView::Open(GameManager::Current(), GameManager::CurrentRound(), GameManager::CurrentGroup(),
        playerId, {.OnAdvance = [this] { AdvanceToNextHole(/*stopAtPlayed=*/true); }});
}

void GameEnterScoreView::OnEnterScoreOverlayClosed(ScoreEntryOutcome const& outcome)
{
    _scoreEntryOpen = false;
    bool const hasGoneOn = GoOn(); // Others may have completed the hole.
    Setup();
    if (hasGoneOn)
        GoTo(GameManager::CurrentHole());
    else
        TaskUtils::Forget(FollowUpEntry(outcome.AdvanceToNextHole && !outcome.IsUpdatedScore ? outcome.Hole : 0));
}

Task<> GameEnterScoreView::FollowUpEntry(int playedHole)
{
    co_await _followUp.Only(MainLoop::NextFrame()); // The keyboard has gone by then.
    co_await _followUp.Only(GameManager::UntilAnnounced()); // The engine knows the last score.
    if (IsMatchPlay(GameManager::CurrentRound()) && GoesBackToUnplayed())
        co_return;
    _playedHole = playedHole;
    co_await AskWhatIsDue();
}

// True if holes that were left unplayed after the end of a match are needed again, after a change here or on a partner's
// phone.
bool GameEnterScoreView::GoesBackToUnplayed()
{
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    if (!Services::Need<GameService>().MatchPlay.FreeNeededHoles(game))
        return false;
    _holeScoresController->JumpToHole(
        GameScoringUtils::GetFirstHoleWithoutScore(game, round, GameManager::CurrentGroup()));
    return true;
}

// One question after the other. What follows waits while one is open, or was dismissed.
Task<> GameEnterScoreView::AskWhatIsDue()
{
    auto& questions = Services::Need<GameService>().MatchPlay;
    if (!co_await questions.Resolve() || !_isShown)
        co_return;
    co_await AnnounceNextHole();
    auto const question = questions.Next();
    if (question.What != RoundQuestion::Kind::EndRound || !_isShown || _scoreEntryOpen)
        co_return;
    questions.NoteAsked(question);
    co_await GamePopups::TryEndGame();
}

// Its contest, if it has one, and an ad.
Task<> GameEnterScoreView::AnnounceNextHole()
{
    auto const played = std::exchange(_playedHole, 0);
    auto const round = GameManager::CurrentRound();
    auto const group = GameManager::CurrentGroup();
    if (played == 0 || !round || !group)
        co_return;
    bool const isMatchPlay = IsMatchPlay(round);
    if (HasGroupFinished()) { // No contest is to come, and a match ends with its questions.
        if (!isMatchPlay)
            co_await ShowPostHoleAd(played);
        co_return;
    }
    // The last hole doesn't announce the first, unless a match has gone on there.
    int const next = isMatchPlay ? HolesTypeExtensions::GetNextHole(round->HolesType(), played) : played + 1;
    int const hole = isMatchPlay ? GameManager::CurrentHole() : played;
    HoleEntry const coming{GameManager::Current(), round, group, next}; // Whoever enters later may have played it.
    bool const isPlayed = std::ranges::any_of(coming.Ids(), [&](int64_t id) { return coming.ScoreOf(id).IsPlayed(); });
    auto const contest = round->PlayedContests().GetByHole(next).Type;
    if (contest != Game::ContestType::None && !isPlayed)
        Setup::ContestHeadsUpOverlay::Open(contest, [hole] { TaskUtils::Forget(ShowPostHoleAd(hole)); });
    else
        co_await ShowPostHoleAd(hole);
}

// ---- Buttons

Task<> GameEnterScoreView::OnClick_TakePlace()
{
    auto const user = Shell::SignedInUser();
    auto const group = GameManager::CurrentGroup();
    if (user && group) {
        auto const added = Setup::GroupActions::AddPlayer({*GameManager::Current(), *group}, *Api::MakePlayer(*user));
        Shell::PopupManager::Error(co_await added);
    }
}

void GameEnterScoreView::OnClick_ResolveMatchplayResults()
{
    TaskUtils::Forget(Services::Need<GameService>().MatchPlay.AskAgainWhoHasWon());
}

void GameEnterScoreView::OnClick_EnterContestResults()
{
    Setup::EnterContestScoreOverlay::Open(
        GameManager::Current(), GameManager::CurrentRound(), GameManager::CurrentGroup(), GameManager::CurrentHole());
}

MemberTable const& GameEnterScoreView::Members()
{
    static auto const table = MemberTable::Of<GameEnterScoreView, GameView>({
        Field<&GameEnterScoreView::_topBar>(),
        Field<&GameEnterScoreView::_scrollRect>(),
        Field<&GameEnterScoreView::_head>(),
        Field<&GameEnterScoreView::_sheet>(),
        Field<&GameEnterScoreView::_holeScoresController>(),
        Field<&GameEnterScoreView::_matchPlayTieButton>(),
        Field<&GameEnterScoreView::_onlookerPanel>(),
        Field<&GameEnterScoreView::_takePlaceButton>(),
        Field<&GameEnterScoreView::_holeStatsElement>(),
        Field<&GameEnterScoreView::_onboarding>(),
        Handler<&GameEnterScoreView::OnClick_ResolveMatchplayResults>(),
        Handler<&GameEnterScoreView::OnClick_TakePlace>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<GameEnterScoreView>("GameEnterScoreView");

}
