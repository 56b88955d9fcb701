#include "Lark/GameSession/Screens/GameBottomBar.h"

#include <algorithm>

#include "Lark/Base/Services.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/SelectionLook.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::GameSession {

using namespace Stage;

bool ShowsSpectatorBars()
{
    return GameManager::IsSpectating()
        && !Handicaps::WHSGameUtils::UnsentHcpScorecard(
            GameManager::Current(), Shell::SignedInUserId(), GameManager::CurrentRoundId());
}

GameBottomBar* GameBottomBar::Current()
{
    auto const canvas = Shell::AppCanvas::Instance();
    return canvas ? dynamic_cast<GameBottomBar*>(canvas->CurrentBottomBar()) : nullptr;
}

void GameBottomBar::Open(std::string const& /*viewUri*/, Shell::ViewContext const& /*context*/)
{
    _gameChanges = GameManager::OnGameChanged().Add([this](auto const&, auto const&, auto const&) { UpdateUI(); });
    GetNode()->SetActive(true);
    if (auto const round = GameManager::CurrentRound();
        round && !ShowsSpectatorBars() && !GameManager::CurrentGroup()) {
        auto const groups = GameManager::Current()->GetGroups(round->Id());
        GameManager::SetCurrentGroupId(groups.empty() ? 0 : groups.front()->Id());
    }
    UpdateUI();
}

void GameBottomBar::Close()
{
    _gameChanges = {};
    GetNode()->SetActive(false);
}

void GameBottomBar::UpdateUI()
{
    bool const hasRound = GameManager::CurrentRound() != nullptr; // Not while it loads, nor if that has failed.
    bool const isSpectating = ShowsSpectatorBars();
    for (auto const& indicator : {_scoringIndicator, _conversationsIndicator, _settingsIndicator})
        indicator->SetActive(hasRound && !isSpectating);
    _infoIndicator->SetActive(hasRound && isSpectating);
    for (auto const& indicator : {_leaderboardIndicator, _feedIndicator})
        indicator->SetActive(hasRound);

    auto const groups = GameManager::Current()->GetGroups(GameManager::CurrentRoundId());
    bool const plays =
        std::ranges::any_of(groups, [](auto const& group) { return group->HasPlayer(Shell::SignedInUserId()); });
    _leaderboardBadge->SetActive(!isSpectating && groups.size() > 1 && plays);
}

void GameBottomBar::SetTabAsSelected(GameBaseTabs tab)
{
    using enum GameBaseTabs;
    auto const show = [](Handle<Node> const& indicator, bool isSelected) {
        for (auto const look : indicator->GetComponents<SelectionLook>())
            look->ShowSelected(isSelected);
    };
    show(_scoringIndicator, tab == Scoring);
    show(_leaderboardIndicator, tab == Leaderboard || tab == None);
    show(_infoIndicator, tab == Info);
    show(_feedIndicator, tab == Feed);
    show(_conversationsIndicator, tab == Conversations);
    show(_settingsIndicator, tab == Settings);
}

void GameBottomBar::OpenTab(std::string const& routeBeforeRoundId)
{
    auto const route = routeBeforeRoundId + std::to_string(GameManager::CurrentRoundId());
    if (Shell::Router::History().GetLatestEntry().Uri != route)
        Shell::Router::Next(route);
    else if (auto const view = dynamic_cast<GameView*>(Shell::RouteViewController::CurrentView()))
        view->OnTabTappedAgain();
}

void GameBottomBar::OnClick_OpenConversations()
{
    Services::Need<Chat::ConversationManager>().Router.Conversations(/*clearHistory=*/false, /*gameBottomBar=*/true);
}

MemberTable const& GameBottomBar::Members()
{
    static auto const table = MemberTable::Of<GameBottomBar>({
        Field<&GameBottomBar::_scoringIndicator>(),
        Field<&GameBottomBar::_leaderboardIndicator>(),
        Field<&GameBottomBar::_infoIndicator>(),
        Field<&GameBottomBar::_feedIndicator>(),
        Field<&GameBottomBar::_conversationsIndicator>(),
        Field<&GameBottomBar::_settingsIndicator>(),
        Field<&GameBottomBar::_leaderboardBadge>(),
        Handler<&GameBottomBar::OnClick_OpenScoring>(),
        Handler<&GameBottomBar::OnClick_OpenLeaderboards>(),
        Handler<&GameBottomBar::OnClick_OpenGameInfo>(),
        Handler<&GameBottomBar::OnClick_OpenFeed>(),
        Handler<&GameBottomBar::OnClick_OpenSettings>(),
        Handler<&GameBottomBar::OnClick_OpenConversations>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<GameBottomBar>("GameBottomBar");

}
