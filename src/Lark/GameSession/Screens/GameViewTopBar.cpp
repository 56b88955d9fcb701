#include "Lark/GameSession/Screens/GameViewTopBar.h"

#include "Core/TaskUtils.h"
#include "Lark/Ads/Screens/TopBarAdController.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Screens/ContestEntryButton.h"
#include "Lark/GameSession/Screens/GameBottomBar.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/LiveResults.h"
#include "Lark/Play/Screens/Rounds/MinimizedGameWidget.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::GameSession {

using namespace Game;
using Shell::Router;
using Texts::ScriptLocalization::Get;

void GameViewTopBar::OnEnable()
{
    _whileShown += Services::Need<LiveResults>().OnCutOffChanged.Add([this] { ShowSubtitle(); });
    _whileShown += GameManager::OnGameChanged().Add([this](auto const& game, auto const& round, auto const& group) {
        if (!round || _title->Text().empty())
            return;
        ShowNames(game, round, group);
        if (!_hideLeaveButtons)
            UpdateLeaveGameButtons(game, round, group);
    });
    SetTitleText({}, {});
    Offer(Exit::Back);
}

void GameViewTopBar::Init(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group, TopBarOptions const& options)
{
    _forceBackButton = options.ForceBackButton;
    _hideLeaveButtons = options.HideLeaveButtons;
    _cornerAdController->InitAd(game.get(), options.IsLeaderboard && TournamentUtils::IsRvBTournament(game.get()));
    ShowNames(game, round, group);
    if (options.HideContestButton)
        ToggleContestButton(Game::ContestType::None, {});
    if (options.HideLeaveButtons)
        Offer(Exit::None);
    else
        UpdateLeaveGameButtons(game, round, group);
}

void GameViewTopBar::ShowNames(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    auto const course = game && round ? game->GetCourseById(round->CourseId()) : nullptr;
    auto subtitle = course ? course->Name : "";
    if (course && !GameTimeUtils::IsRoundOpen(*game, round)) {
        auto const start = group ? GameTimeUtils::GetAdjustedTimeForGroup(*game, group)
                                 : GameTimeUtils::GetAdjustedTimeForRound(*game, round);
        subtitle = Texts::Globalization::ToLocalizedDateTime(start) + " | " + subtitle;
    }
    SetTitleText(game ? GameLocalizationExtensions::GetDisplayName(*game, round) : "", subtitle);
}

void GameViewTopBar::SetTitleText(std::string const& title, std::string const& subtitle)
{
    _title->SetText(Texts::Outside(title));
    _subtitleText = Texts::Outside(subtitle);
    ShowSubtitle();
}

void GameViewTopBar::ShowSubtitle()
{
    auto const& live = Services::Need<LiveResults>();
    auto text = _subtitleText;
    if (live.IsCutOff())
        text = live.LastAnswer()
            ? Get("GameBar_Outdated", "{0}", Texts::Globalization::ToLocalizedTime(*live.LastAnswer()))
            : Get("Failure_Offline_Title");
    _subTitle->SetText(text);
    _subTitle->GetNode()->SetActive(!text.empty());
}

void GameViewTopBar::UpdateLeaveGameButtons(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    if (_forceBackButton || ShowsSpectatorBars())
        Offer(Exit::Back);
    else if (!game || !group)
        Offer(Exit::Leave);
    else if (round && !GameScoringUtils::GetGroupRound(game, round, group).AwaitsLastScores())
        Offer(Exit::End);
    else if (GameScoringUtils::IsAnyScoresEnteredForGroup(game, group) || GameTimeUtils::IsRoundOpen(*game, round))
        Offer(Exit::Minimize);
    else
        Offer(Exit::Leave);
}

void GameViewTopBar::Offer(Exit exit)
{
    _backButton->SetActive(exit == Exit::Back);
    _leaveButton->SetActive(exit == Exit::Leave);
    _minimizeButton->SetActive(exit == Exit::Minimize);
    _endButton->SetActive(exit == Exit::End);
}

void GameViewTopBar::ToggleContestButton(Game::ContestType type, std::function<void()> onClick)
{
    auto const shown = onClick ? type : Game::ContestType::None;
    _contestButton->Setup(shown, std::move(onClick));
}

void GameViewTopBar::OnClick_Previous()
{
    if (!Router::History().GetPreviousEntry().IsGameView)
        GameManager::Clear();
    Router::PreviousOrDefault();
}

Task<> GameViewTopBar::OnClick_MinimizeGame() { return Play::MinimizedGameWidget::MinimizeGame(); }

void GameViewTopBar::OnClick_LeaveGame() { TaskUtils::Forget(GamePopups::TryLeaveGame()); }

void GameViewTopBar::OnClick_EndGame() { TaskUtils::Forget(GamePopups::TryEndGame()); }

MemberTable const& GameViewTopBar::Members()
{
    static auto const table = MemberTable::Of<GameViewTopBar>({
        Field<&GameViewTopBar::_backButton>(),
        Field<&GameViewTopBar::_leaveButton>(),
        Field<&GameViewTopBar::_minimizeButton>(),
        Field<&GameViewTopBar::_endButton>(),
        Field<&GameViewTopBar::_title>(),
        Field<&GameViewTopBar::_subTitle>(),
        Field<&GameViewTopBar::_cornerAdController>(),
        Field<&GameViewTopBar::_contestButton>(),
        Handler<&GameViewTopBar::OnClick_Previous>(),
        Handler<&GameViewTopBar::OnClick_MinimizeGame>(),
        Handler<&GameViewTopBar::OnClick_LeaveGame>(),
        Handler<&GameViewTopBar::OnClick_EndGame>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<GameViewTopBar>("GameViewTopBar");

}
