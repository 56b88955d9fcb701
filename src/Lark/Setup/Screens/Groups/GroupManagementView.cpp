#include <fmt/format.h>

#include "Core/Hub.h"
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Play/Screens/Players/PlayerCard.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Setup/Screens/Groups/GroupManagementGroupElement.h"
#include "Lark/Setup/Screens/Groups/GroupManagementSettingsMenu.h"
#include "Lark/Setup/Screens/Round/GameSetupTopBar.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Setup/Services/NewGame.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Controls;
using namespace Game;
using namespace GameSession;
using Shell::Router;
using Texts::ScriptLocalization::Get;

// The row above the groups that opens their settings.
class GroupManagementSettingsElement final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GroupManagementSettingsElement>({
            Field<&GroupManagementSettingsElement::_dimmer>(),
            Field<&GroupManagementSettingsElement::_button>(),
        });
        return table;
    }

    void Setup(bool isLocked)
    {
        _dimmer->SetActive(isLocked);
        _button->SetInteractable(!isLocked);
    }

private:
    Handle<Stage::Node> _dimmer;
    Handle<Stage::Button> _button;
};

// The groups of a single round: the last step of its set-up, and where they are changed later. A tapped player is
// selected softly and has a menu; one who is picked up with "Move" goes to the next place that is tapped.
class GroupManagementView final : public GameSession::GameView, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GroupManagementView, GameView>({
            Field<&GroupManagementView::_list>(),
            Field<&GroupManagementView::_settingsElement>(),
            Field<&GroupManagementView::_groupElement>(),
            Field<&GroupManagementView::_addGroupElement>(),
            Field<&GroupManagementView::_settingsMenu>(),
            Field<&GroupManagementView::_topBar>(),
            Field<&GroupManagementView::_cancelSelectionButton>(),
            Field<&GroupManagementView::_doneButton>(),
            Field<&GroupManagementView::_startRoundbutton>(),
            Field<&GroupManagementView::_previousViewButton>(),
            Handler<&GroupManagementView::OpenSettings>(),
            Handler<&GroupManagementView::AddGroup>(),
            Handler<&GroupManagementView::OnClick_StartRound>(),
            Handler<&GroupManagementView::OnClick_GameSetup>(),
            Handler<&GroupManagementView::OnClick_Done>(),
            Handler<&GroupManagementView::OnClick_CancelSelection>(),
        });
        return table;
    }

    bool AllowClose() const override { return !IsMoving(); }
    void OnBackNavigationRequested() override { OnClick_CancelSelection(); }

private:
    void OnPreOpen(Shell::ViewContext const& context) override
    {
        GameView::OnPreOpen(context);
        auto const& game = GameManager::Current();
        bool const hasBar = !game->IsReadOnly && !game->Competition.IsActive();
        Properties.BottomBarType = hasBar ? Shell::BottomBarType::Game : Shell::BottomBarType::None;
    }

    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const&) override
    {
        if (!game || !round)
            return;
        if (TournamentUtils::IsTournament(game.get())) {
            ReportError(Error::InvalidGameType(), "GroupManagementView", "OnOpen");
            Router::PreviousOrDefault();
            return;
        }
        _viewMode = context.GetParamOrDefault("mode");
        _isForToday = GameTimeUtils::DaysUntil(*game, round) == 0 || (isPrevious && _isForToday);
        _selectedElementData = {};
        _settingsMenu->Reset();
        Hub::Unsubscribe<GroupPlacementData>(*this);
        Hub::Subscribe<GroupPlacementData>(
            *this, [this](GroupPlacementData const& place) { OnElementSelection(place); });
        if (!isPrevious)
            _list->ScrollToStart();
        Refresh();
    }

    void OnCurrentGameChanged(GameEventPtr const& game, EventRoundPtr const&, RoundGroupPtr const&) override
    {
        if (!game || !game->HasPlayer(_selectedElementData.UserId))
            _selectedElementData = {};
        Refresh();
    }

    void OnClose() override
    {
        Hub::Unsubscribe<GroupPlacementData>(*this);
        _selectedElementData = {};
        _list->ShowLoading();
    }

    bool IsMoving() const { return _selectedElementData.UserId != 0 && !_selectedElementData.SoftSelection; }
    bool IsClosedGame() const { return _viewMode == "closedgame"; }

    void Refresh()
    {
        auto const game = GameManager::Current();
        auto const round = GameManager::CurrentRound();
        if (!round)
            return;
        bool const isWizard = _viewMode == "wizard";
        bool const isLocked = IsMoving();
        _topBar->Setup(/*showBackButton=*/isWizard && !isLocked, /*showSaveButton=*/isWizard && !isLocked);
        _cancelSelectionButton->SetActive(isLocked);
        _doneButton->SetActive(!isWizard && !isLocked);
        _startRoundbutton->GetNode()->SetActive(isWizard);
        _startRoundbutton->SetInteractable(!isLocked && !game->GetPlayersByRoundId(round->Id()).empty());
        _previousViewButton->GetNode()->SetActive(!isWizard && !isLocked);
        _settingsMenu->UpdateUI();

        RowList rows;
        rows.Add(_settingsElement, isLocked);
        for (auto const& group : game->GetGroups(round->Id())) {
            auto const scrollHere = [this, row = rows.Count()] { _list->Scroll().ScrollToListItem(row, 0, 5000); };
            rows.Add(_groupElement, game, round, group, _selectedElementData, scrollHere);
        }
        rows.Add(_addGroupElement);
        _list->Show(std::move(rows));
    }

    // ---- Selecting and moving

    void OnElementSelection(GroupPlacementData place)
    {
        if (IsMoving() && place.SoftSelection) {
            TaskUtils::Forget(Move(std::exchange(_selectedElementData, {}).UserId, place));
        } else if (place.UserId == 0 && place.GroupId != 0) {
            Router::Next(fmt::format("/gamesetup/groups/addplayer/{}", place.GroupId));
            return;
        } else {
            _selectedElementData = place;
            if (place.SoftSelection)
                OpenPlayerActionsMenu(place);
        }
        Refresh();
    }

    // While the menu was open, another phone may have moved the player, and a new guest gets another id from the server.
    static GroupPlacementData Latest(Player const& player, GroupPlacementData place)
    {
        place.UserId = player.UserId;
        if (auto const group = GameManager::Current()->GetGroupByUserId(GameManager::CurrentRoundId(), player.UserId))
            place.GroupId = group->Id();
        return place;
    }

    void OpenPlayerActionsMenu(GroupPlacementData const& place)
    {
        auto const player = GameManager::Current()->GetPlayer(place.UserId);
        if (!player)
            return;
        auto const pickUp = [player, place](bool) {
            auto pickedUp = Latest(*player, place);
            pickedUp.SoftSelection = false;
            Hub::Publish(pickedUp);
        };
        BottomMenuOverlay::Open(Texts::Outside(player->FullName()), /*showCloseButton=*/true,
            {{.Term = "Groups_PlayerDetails",
                 .Sprite = "person",
                 .OnClickCallback = [player, place](bool) { OpenPlayerDetails(Latest(*player, place)); }},
                {.Term = "Groups_MovePlayer", .Sprite = "swap_horiz", .OnClickCallback = pickUp}})
            ->AddOnCloseCallback([self = Handle(this), place] {
                if (self && self->_selectedElementData == place)
                    self->OnClick_CancelSelection();
            });
    }

    static void OpenPlayerDetails(GroupPlacementData const& place)
    {
        auto const game = GameManager::Current();
        Play::PlayerCard::Open({.Type = Play::PlayerCardType::GroupSetup,
            .Event = game,
            .Round = GameManager::CurrentRound(),
            .Group = game->GetGroupById(place.GroupId),
            .Player = game->GetPlayer(place.UserId),
            .OnRemove = [](PlayerPtr const& player) {
                TaskUtils::Forget(GroupActions::RemovePlayer(player->UserId));
            }});
        Hub::Publish(GroupPlacementData());
    }

    static Task<> Move(int64_t userId, GroupPlacementData target)
    {
        bool const isMoved = co_await ChangeRound(
            [=](auto& game, auto const& round) { GroupLayout::MovePlayer(game, round, userId, target); });
        auto const me = Shell::SignedInUserId();
        if (isMoved && (userId == me || target.UserId == me))
            GroupActions::ScoreOwnGroup();
    }

    void OnClick_CancelSelection() { Hub::Publish(GroupPlacementData()); }

    // ---- Groups

    void OpenSettings() { _settingsMenu->Open(); }

    void AddGroup() { TaskUtils::Forget(AddAndSendGroup()); }

    Task<> AddAndSendGroup()
    {
        auto const group =
            GroupUtils::AddGroupToRound(*GameManager::Current(), GameManager::CurrentRound(), /*ignoreEvent=*/false);
        if (!group) {
            ReportError(Error::InvalidGroup(), "GroupManagementView", "AddGroup");
            co_return;
        }
        if (IsClosedGame()) // Whoever is moved there has ended the round.
            group->Status = RoundGroupStatus::Closed;
        Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
        auto const error = co_await GameManager::ForceRefreshCurrentGame();
        ReportUnsent(error, "GroupManagementView", "AddGroup");
    }

    // ---- Leaving

    // Asks first if the groups don't suit the formats. Without any player there is no going on.
    static void WithValidGroups(std::function<void()> const& proceed)
    {
        auto const& game = *GameManager::Current();
        auto const white = Stage::Color::White();
        if (GroupUtils::IsRoundGroupsValidForGameFormats(game, GameManager::CurrentRound())) {
            proceed();
        } else if (GroupUtils::HasAnyPlayers(game)) {
            BottomMenuOverlay::Open(Get("MissingPlayers"), /*showCloseButton=*/false,
                {{.Type = ButtonType::TextElement, .Term = "MissingPlayers_Info"},
                    {.Type = ButtonType::Confirm,
                        .Term = "Continue",
                        .OnClickCallback = [proceed](bool) { proceed(); },
                        .FontColor = white}});
        } else {
            BottomMenuOverlay::Open(Get("PlayersNeeded"), /*showCloseButton=*/false,
                {{.Type = ButtonType::TextElement, .Term = "PlayersNeeded_Info"},
                    {.Type = ButtonType::BigButton, .Term = "OK", .FontColor = white}});
        }
    }

    void OnClick_StartRound()
    {
        WithValidGroups([this] { StartRound(); });
    }

    void StartRound()
    {
        auto const game = GameManager::Current();
        auto const round = GameManager::CurrentRound();
        bool const wasLeftOverNight = _isForToday && GameTimeUtils::DaysUntil(*game, round) < 0;
        if (wasLeftOverNight && game->PlayedHoles.empty())
            BeginNow(*game, round);
        GameManager::SetCurrentHole(
            GameScoringUtils::GetFirstHoleWithoutScore(game, round, GameManager::CurrentGroup()));
        if (game->Competition.IsActive() && game->Competition.HasEligiblePlayers() && game->PlayedHoles.empty()) {
            Router::Next("/competition/playerselect");
            return;
        }
        auto& games = Services::Need<GameService>();
        TaskUtils::Forget(games.Analytics.LogStartGame(game, round));
        games.Routing.RouteToEnterScore();
    }

    void OnClick_GameSetup()
    {
        auto const open = [route = "/gamesetup/" + _viewMode] { Router::Next(route); };
        if (_viewMode == "edit")
            WithValidGroups(open);
        else
            open();
    }

    void OnClick_Done()
    {
        auto const exitView = [isClosedGame = IsClosedGame()] {
            auto const roundId = GameManager::CurrentRoundId();
            Router::History().Clear(/*keepLatest=*/false);
            Router::Next(isClosedGame ? fmt::format("/roundsummaryview/{}/{}", roundId, Shell::SignedInUserId())
                                      : fmt::format("/settings/{}", roundId));
        };
        if (IsClosedGame())
            exitView();
        else
            WithValidGroups(exitView);
    }

    Handle<ItemList> _list;
    Handle<GroupManagementSettingsElement> _settingsElement;
    Handle<GroupManagementGroupElement> _groupElement;
    Handle<Stage::Node> _addGroupElement;
    Handle<GroupManagementSettingsMenu> _settingsMenu;
    Handle<GameSetupTopBar> _topBar;
    Handle<Stage::Node> _cancelSelectionButton;
    Handle<Stage::Node> _doneButton;
    Handle<Stage::Button> _startRoundbutton;
    Handle<Stage::Button> _previousViewButton;

    std::string _viewMode;
    bool _isForToday = false; // As of the opening. A golfer who chooses a day that is over wants that one.
    GroupPlacementData _selectedElementData;
};

// Another route to the groups. It leaves no entry in the history.
class PlayerSetupView final : public GameSession::GameView {
private:
    void OnOpen(Shell::ViewContext const& context, bool, GameEventPtr const& game, EventRoundPtr const&,
        RoundGroupPtr const&) override
    {
        if (TournamentUtils::IsUserTournament(game.get())) {
            ReportError(Error::InvalidGameType(), "PlayerSetupView", "OnOpen");
            Router::PreviousOrDefault();
            return;
        }
        if (Router::History().GetLatestEntry().Uri.find("/playersetup") != std::string::npos)
            Router::History().RemoveLatest();
        Router::Next(fmt::format("/groupmanagement/{}", context.GetParamOrDefault("mode", "wizard")));
    }
};

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<GroupManagementSettingsElement>("GroupManagementSettingsElement"),
    Stage::ComponentType::Add<GroupManagementView>("GroupManagementView"),
    Stage::ComponentType::Add<PlayerSetupView>("PlayerSetupView"),
};

}
