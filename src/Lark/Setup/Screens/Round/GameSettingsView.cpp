#include "Core/TaskUtils.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Screens/GameViewTopBar.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Lark/Setup/Screens/Round/GameSetupTopBar.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using namespace Game;
using namespace GameSession;
using Shell::Router;
using Shell::SignedInUserId;

namespace {

GameService& Games() { return Services::Need<GameService>(); }

void Vibrate() { Services::Need<Shell::DeviceManager>().SetHaptic(Shell::HapticType::Light); }

bool CanEndGame(GameEventPtr const& game, EventRound const& round)
{
    if (GameScoringUtils::IsHoleScoresEnteredForGroup(game, GameManager::CurrentGroupId()))
        return true;
    auto const format = round.GetGameFormat(/*primary=*/true);
    auto const team = format && format->TeamGame ? PlayedGroups::GetTeam(*game, round.Id(), SignedInUserId()) : nullptr;
    // In a better ball, the team's scores are entered for its players.
    auto const hasScore = [&](int64_t id) { return !game->GetHoleScoresByUserId(round.Id(), id).empty(); };
    return hasScore(SignedInUserId()) || (team && hasScore(team->Id));
}

bool MayOpenSetup()
{
    auto const& game = GameManager::Current();
    auto const permission = GamePermissions::GetEditPermission(game);
    if (permission == GamePermission::PermissionGranted || game->IsCreator(SignedInUserId()))
        return true;
    Shell::PopupManager::Error(GamePermissions::GetErrorMessage(permission));
    Games().Analytics.Error(Error::GameIsReadOnly(), {{"event_action", "GameSettingsView_GameReadOnly"}});
    return false;
}

}

// The settings tab of a running round.
class GameSettingsView final : public GameSession::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GameSettingsView, GameView>({
            Field<&GameSettingsView::_topBar>(),
            Field<&GameSettingsView::_courseSetupElement>(),
            Field<&GameSettingsView::_gameSetupElement>(),
            Field<&GameSettingsView::_playersManagementElement>(),
            Field<&GameSettingsView::_gpsToggleElement>(),
            Field<&GameSettingsView::_hideResultsElement>(),
            Field<&GameSettingsView::_tournamentSetupElement>(),
            Field<&GameSettingsView::_roundSetupElement>(),
            Field<&GameSettingsView::_gpsTrackingToggle>(),
            Field<&GameSettingsView::_hideResultsToggle>(),
            Field<&GameSettingsView::_endGameButton>(),
            Field<&GameSettingsView::_endGameHint>(),
            Field<&GameSettingsView::_tournamentButtonText>(),
            Handler<&GameSettingsView::OnToggle_HideResults>(),
            Handler<&GameSettingsView::OnClick_OpenHideResultsInfo>(),
            Handler<&GameSettingsView::OnGpsToggleChanged>(),
            Handler<&GameSettingsView::OnClick_ShareGame>(),
            Handler<&GameSettingsView::OnClick_Players>(),
            Handler<&GameSettingsView::OnClick_CourseSetup>(),
            Handler<&GameSettingsView::OnClick_OpenGameSetup>(),
            Handler<&GameSettingsView::OnClick_StatSettings>(),
            Handler<&GameSettingsView::OnClick_TournamentSetup>(),
            Handler<&GameSettingsView::OnClick_RoundSetup>(),
            Handler<&GameSettingsView::OnClick_EndGame>(),
            Handler<&GameSettingsView::OnClick_LeaveGame>(),
        });
        return table;
    }

private:
    // Once the round is over, only its maker and whoever still has a handicap card to send stay here.
    bool ShouldRouteAsSpectator(GameEventPtr const& game, EventRoundPtr const& round) override
    {
        return round && !game->IsCreator(SignedInUserId())
            && !Handicaps::WHSGameUtils::UnsentHcpScorecard(game, SignedInUserId(), round->Id())
            && GameView::ShouldRouteAsSpectator(game, round);
    }

    void OnOpen(Shell::ViewContext const&, bool, GameEventPtr const& game, EventRoundPtr const& round,
        RoundGroupPtr const& group) override
    {
        if (!round) {
            Router::PreviousOrDefault();
            return;
        }
        _hideResultsElement->SetActive(!GameManager::IsSpectating());
        _hideResultsToggle->SetIsOnWithoutNotify(Games().RoundConfigStore.Get(round->Id()).HideScoreEntryResults);
        OnCurrentGameChanged(game, round, group);
    }

    void OnCurrentGameChanged(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group) override
    {
        if (!round)
            return;
        _topBar->Init(game, round, group, {.HideContestButton = true, .HideLeaveButtons = true});

        bool const isOfEvent =
            TournamentUtils::IsUserTournament(game.get()) || TournamentUtils::IsRvBTournament(game.get());
        bool const canEditEvent = isOfEvent && GamePermissions::IsAllowedToEditAppTournament(game);
        bool const isLocked = group && GroupRound{game, round, group}.IsClosed() && !game->IsCreator(SignedInUserId());
        bool const canEditRound = !isOfEvent && !isLocked && !game->Competition.IsActive() && !game->IsReadOnly;
        for (auto const& element : {_courseSetupElement, _gameSetupElement, _playersManagementElement})
            element->SetActive(canEditRound);
        _tournamentButtonText->SetTerm(canEditEvent ? "TournamentSetup" : "ViewTournament");
        _tournamentSetupElement->SetActive(canEditEvent || (isOfEvent && game->HasPlayer(SignedInUserId())));
        _roundSetupElement->SetActive(canEditEvent);

        if (round->GenericConfig.DisableGPS)
            Games().SetIsGpsEnabled(false);
        _gpsToggleElement->SetActive(!round->GenericConfig.DisableGPS);
        _gpsTrackingToggle->SetIsOnWithoutNotify(Games().IsGpsEnabled());
        bool const canEnd = CanEndGame(game, *round);
        _endGameButton->SetInteractable(canEnd);
        bool const onlyKeepsScores = group && !game->GetGroupByUserId(round->Id(), SignedInUserId());
        _endGameHint->SetTerm(onlyKeepsScores ? "EndRound_HolesLeft" : "EndRound_NoScores");
        _endGameHint->GetNode()->SetActive(!canEnd);
    }

    void OnToggle_HideResults(bool isOn)
    {
        Vibrate();
        auto config = Games().RoundConfigStore.Get(GameManager::CurrentRoundId());
        config.HideScoreEntryResults = isOn;
        Games().Analytics.TrackHideResultsUsage(isOn);
        Games().RoundConfigStore.Set(GameManager::CurrentRoundId(), config);
    }

    void OnGpsToggleChanged()
    {
        Vibrate();
        if (Games().IsGpsEnabled())
            return Games().SetIsGpsEnabled(false);
        Services::Need<Maps::LocationService>().EnsurePermissions([] { Games().SetIsGpsEnabled(true); },
            [toggle = _gpsTrackingToggle] {
                TaskUtils::Forget(Controls::DevicePermissionMissingOverlay::Open(Device::Permission::Location));
                if (toggle)
                    toggle->SetIsOnWithoutNotify(false);
            });
    }

    void OnClick_Players()
    {
        if (GamePermissions::IsAllowedToEditGame(GameManager::Current())) {
            Router::Next("/groupmanagement/edit");
            return;
        }
        Storage::MemoryCache::Set("PlayerList", GameManager::Current()->GetPlayers());
        Router::Next("/players/PlayerList");
    }

    void OnClick_CourseSetup()
    {
        if (MayOpenSetup())
            Router::Next("/coursesetup/edit");
    }

    void OnClick_OpenGameSetup()
    {
        if (MayOpenSetup())
            Router::Next("/gamesetup/edit");
    }

    void OnClick_TournamentSetup()
    {
        auto const& game = GameManager::Current();
        if (TournamentUtils::IsRvBTournament(game.get()))
            Router::Next("/rvb/landingpage/" + std::to_string(game->Parent.Id));
        else
            Router::Next("/multiround/landingpage");
    }

    void OnClick_RoundSetup()
    {
        auto const roundId = std::to_string(GameManager::CurrentRoundId());
        if (TournamentUtils::IsRvBTournament(GameManager::Current().get()))
            Router::Next("/rvb/roundmanagement/" + roundId);
        else
            Router::Next("/multiround/roundmanagement/" + roundId);
    }

    void OnClick_OpenHideResultsInfo() { GamePopups::HideResultsInfo(); }
    void OnClick_ShareGame() { GameSetupTopBar::ShareGameCodes(); }
    void OnClick_StatSettings() { Router::Next("/settings/roundid/statistic"); }
    void OnClick_EndGame() { TaskUtils::Forget(GamePopups::TryEndGame()); }
    void OnClick_LeaveGame() { TaskUtils::Forget(GamePopups::TryLeaveGame()); }

    Handle<GameSession::GameViewTopBar> _topBar;
    Handle<Stage::Node> _courseSetupElement;
    Handle<Stage::Node> _gameSetupElement;
    Handle<Stage::Node> _playersManagementElement;
    Handle<Stage::Node> _gpsToggleElement;
    Handle<Stage::Node> _hideResultsElement;
    Handle<Stage::Node> _tournamentSetupElement;
    Handle<Stage::Node> _roundSetupElement;
    Handle<Stage::Toggle> _gpsTrackingToggle;
    Handle<Stage::Toggle> _hideResultsToggle;
    Handle<Stage::Button> _endGameButton;
    Handle<Stage::Label> _endGameHint;
    Handle<Stage::Label> _tournamentButtonText;
};

static auto const Registered = Stage::ComponentType::Add<GameSettingsView>("GameSettingsView");

}
