/*
 * Keeps the leaderboard view in step with the current game. Each change passes through
 * OnCurrentGameChanged, which stores game and round in _board before tabs, contests and style are
 * set from it. A new round, or the loss of the active tab, leads to ActivateTab and a fresh Init
 * of the GameLeaderboardController; other changes only refresh its rows. The leaderboard itself is
 * fetched from GameEngineBridge each time, by the IsPrimary flag that ActivateTab sets.
 */
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Device/Haptics.h"
#include "Lark/Ads/Screens/TopBarAdController.h"
#include "Lark/Ads/Services/AdsAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Tabs/TabComponents.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Screens/GameViewTopBar.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Results/Screens/Leaderboard/GameLeaderboardController.h"
#include "Lark/Results/Screens/Leaderboard/SideGameElements.h"
#include "Lark/Setup/Model/ContestLeaderboard.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Display/StatusBar.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Results {

using namespace Stage;
using Game::EventRoundPtr;
using Game::GameEventPtr;
using Game::RoundGroupPtr;
namespace GameEngineBridge = Game::GameEngineBridge;
namespace GameManager = GameSession::GameManager;

// The live leaderboard of a round, with a tab for each of its formats and one for its contests.
class GameLeaderboardView final : public GameSession::GameView, public Ads::ICornerAdView {
public:
    static MemberTable const& Members();
    Ads::InHouseAdUnit CornerAdUnit() const override { return Ads::InHouseAdUnit::LeaderboardsCorner; }

private:
    // The values double as indexes into _tabs and as the numbers the tab component works with, so
    // their order must be that of the tabs.
    enum BoardTab { PrimaryView, SideView, Contests };

    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void OnCurrentGameChanged(
        GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void HandleError(ErrorPtr const& error);

    void SetupTabs();
    void SetupContests();
    void UpdateStyle();
    void UpdateExtraGamesButton();
    bool HasTab(BoardTab tab) const;
    void ActivateTab(BoardTab tab);

    void TabClicked(int tab);
    void OnTabTappedAgain() override { _leaderboardController->ScrollUp(); }
    void OnPulled();
    void OnClick_OpenExtraGamesList();

    Handle<GameSession::GameViewTopBar> _topBar;
    Handle<Box> _topBackground;
    Handle<Controls::TabTextComponent> _tabComponent;
    std::vector<Handle<Node>> _tabs;
    Handle<GameLeaderboardController> _leaderboardController;
    Handle<Node> _contests;
    std::vector<Handle<ContestListElement>> _contestElements;
    Handle<ExtraGamesLeaderboard> _extraGames;
    Handle<Node> _simulatorIndicator;
    Handle<Node> _extraGameButton;
    Handle<Node> _extraGameDefaultIcon;
    Handle<Media::MediaCacheImage> _extraGameAdIcon;

    // Game and round come from OnCurrentGameChanged, IsPrimary from ActivateTab. It is also true
    // on the contests tab.
    BoardContext _board;
    // The round shown last, or 0 for none. It tells a change of round from new scores in the same
    // one.
    int64_t _roundId = 0;
    BoardTab _activeTab = PrimaryView;
};

void GameLeaderboardView::OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
    EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (!game || !round) {
        HandleError(game ? Error::InvalidRound() : Error::InvalidGame());
        return;
    }
    _topBar->Init(game, round, group, {.HideContestButton = true, .IsLeaderboard = true});
    TaskUtils::Forget(Social::CommunityAPI::UserCommunityByID(Shell::SignedInUserId())); // For the marks of friends.
    // Comes before the scrolling below, which needs the board and the rows that this sets up.
    OnCurrentGameChanged(game, round, group);

    auto const userId = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
    if (userId <= 0 || isPrevious)
        return;
    // The contests tab hides the node of the leaderboard, so a tab with rows has to come up first.
    if (_activeTab == Contests)
        ActivateTab(PrimaryView);
    // In a team game the cards carry the ids of teams, so the user's id has to be turned into that
    // of a card.
    _leaderboardController->ScrollToElement(_board.CardId(userId));
}

void GameLeaderboardView::OnCurrentGameChanged(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const&)
{
    if (!game || !round) {
        _board = {};
        // Makes the next round count as new, even if it is the same one, so that it starts with
        // Init after the Clear below.
        _roundId = 0;
        _leaderboardController->Clear();
        return;
    }

    // Asked before anything is stored, so a true answer leaves the board and the tabs as they
    // were.
    if (LeavesRemovedRound(*game, *round))
        return;
    _board.Game = game;
    _board.Round = round;
    SetupTabs();
    SetupContests();
    UpdateStyle();
    // The exchange stores the new id and gives back the old one. Going from round 12 to 15
    // compares 12 with 15 and starts at the first tab; the next change within 15 compares equal
    // and keeps the tab. HasTab catches a side format or contests that have been removed while
    // their tab was active.
    if (std::exchange(_roundId, round->Id()) != round->Id() || !HasTab(_activeTab)) {
        ActivateTab(PrimaryView);
    } else if (_activeTab != Contests) {
        // The contests tab needs nothing here: SetupContests has filled it, and ActivateTab
        // fetches the leaderboard when its rows are next shown.
        _leaderboardController->Refresh(_board, GameEngineBridge::GetLeaderboard(_board.IsPrimary));
        UpdateExtraGamesButton();
    }
}

void GameLeaderboardView::HandleError(ErrorPtr const& error)
{
    Tell(GameSession::LostRound::Deleted);
    Services::Need<GameSession::GameService>().Analytics.Error(
        error, {{"source", "GameLeaderboardView"}, {"event_action", "GameManager_LoadGame"}});
    Shell::Router::PreviousOrDefault();
}

void GameLeaderboardView::SetupTabs()
{
    // The titles come from contexts made for the purpose, so _board keeps the IsPrimary of the
    // active tab.
    for (auto const tab : {PrimaryView, SideView})
        _tabComponent->SetTabText(tab, BoardContext{_board.Game, _board.Round, tab == PrimaryView}.FormatTitle());
    _tabs[SideView]->SetActive(HasTab(SideView));
    _tabs[Contests]->SetActive(HasTab(Contests));
    _simulatorIndicator->SetActive(_board.Round->IsSimulator());
}

void GameLeaderboardView::SetupContests()
{
    // The elements may keep old standings then, but SetupTabs has hidden the tab that leads to
    // them.
    if (!HasTab(Contests))
        return;
    // Worked out once and shared by all the elements.
    Setup::ContestLeaderboard const standings(*_board.Game, *_board.Round);
    for (auto const& element : _contestElements)
        element->Setup(*_board.Game, standings);
}

void GameLeaderboardView::UpdateStyle()
{
    auto const& style = Shell::ColorManager::GetGameLeaderboardStyle(_board.Game.get());
    auto const& gradient = style.HeaderGradient;
    StatusBar.Color = style.StatusBarColor;
    bool const runsSideways = gradient.Angle == 0; // Then it runs on behind the status bar.
    // With an angle of 0 the status bar runs from its own colour to the end colour of the
    // gradient. With any other angle both colours are the same, so it stays plain.
    Shell::AppCanvas::Instance()->GetStatusBar()->SetStatusBarColor(
        style.StatusBarColor, runsSideways ? gradient.EndColor : style.StatusBarColor);
    _topBackground->SetColor(gradient.StartColor);
    _topBackground->SetGradient(gradient.EndColor, gradient.Angle);
}

void GameLeaderboardView::UpdateExtraGamesButton()
{
    auto const extra = _activeTab == Contests ? std::nullopt : GameEngineBridge::GetExtraGameLeaderboard();
    // Each format has its own list, so the button can show on one tab and be hidden on the other.
    // An empty list counts as none.
    bool const hasEntries = extra && !(_board.IsPrimary ? extra->Primary : extra->Side).empty();
    _extraGameButton->SetActive(hasEntries);
    if (!hasEntries)
        return;

    // A format with the number 7 asks for the placement GameFormatExtraLeaderboardsIcon_7.
    auto const ad = Services::Need<Ads::AdsAPI>().GetAd(
        Ads::FormatPlacement("GameFormatExtraLeaderboardsIcon_{0}", int(_board.Format())));
    // Default icon and ad take turns; clearing the ad's image keeps that of another format from
    // staying on the button.
    _extraGameDefaultIcon->SetActive(!ad);
    if (ad)
        _extraGameAdIcon->SetImage(ad->Url);
    else
        _extraGameAdIcon->Clear();
}

// Reads the round unchecked, so _board.Round must be set before it is called.
bool GameLeaderboardView::HasTab(BoardTab tab) const
{
    if (tab == SideView)
        return _board.Round->SecondaryGame() > Game::GameFormat::NoSide;
    return tab == PrimaryView || _board.Round->PlayedContests().HasContests();
}

void GameLeaderboardView::ActivateTab(BoardTab tab)
{
    _activeTab = tab;
    // Has to be set before the leaderboard is fetched and the button updated, as both go by it.
    _board.IsPrimary = tab != SideView;
    _tabComponent->SetActiveTab(tab);
    _contests->SetActive(tab == Contests);
    _leaderboardController->GetNode()->SetActive(tab != Contests);
    // Init and not Refresh, because the other tab has a different leaderboard, to which open cards
    // and scroll position do not apply.
    if (tab != Contests)
        _leaderboardController->Init(_board, GameEngineBridge::GetLeaderboard(_board.IsPrimary));
    UpdateExtraGamesButton();
}

void GameLeaderboardView::TabClicked(int tab)
{
    // After the view has been cleared there is no round, and a tab must not be activated without
    // one.
    if (tab != _activeTab && _board.Round)
        ActivateTab(BoardTab(tab));
}

void GameLeaderboardView::OnPulled()
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Medium);
    TaskUtils::Forget(GameManager::ForceRefreshCurrentGame());
}

void GameLeaderboardView::OnClick_OpenExtraGamesList()
{
    // Fetched again at the click, so the list has the entries of that moment. If there are none by
    // then, nothing opens.
    if (auto const extra = GameEngineBridge::GetExtraGameLeaderboard())
        _extraGames->Open(*_board.Game, _board.Format(), _board.IsPrimary ? extra->Primary : extra->Side);
}

MemberTable const& GameLeaderboardView::Members()
{
    static auto const table = MemberTable::Of<GameLeaderboardView, GameView>({
        Field<&GameLeaderboardView::_topBar>(),
        Field<&GameLeaderboardView::_topBackground>(),
        Field<&GameLeaderboardView::_tabComponent>(),
        Field<&GameLeaderboardView::_tabs>(),
        Field<&GameLeaderboardView::_leaderboardController>(),
        Field<&GameLeaderboardView::_contests>(),
        Field<&GameLeaderboardView::_contestElements>(),
        Field<&GameLeaderboardView::_extraGames>(),
        Field<&GameLeaderboardView::_simulatorIndicator>(),
        Field<&GameLeaderboardView::_extraGameButton>(),
        Field<&GameLeaderboardView::_extraGameDefaultIcon>(),
        Field<&GameLeaderboardView::_extraGameAdIcon>(),
        Handler<&GameLeaderboardView::TabClicked>(),
        Handler<&GameLeaderboardView::OnPulled>(),
        Handler<&GameLeaderboardView::OnClick_OpenExtraGamesList>(),
    });
    return table;
}

// The class is defined in this source file alone, so other code gets at it through this
// registration and its base classes.
static auto const Registered = ComponentType::Add<GameLeaderboardView>("GameLeaderboardView");

}
