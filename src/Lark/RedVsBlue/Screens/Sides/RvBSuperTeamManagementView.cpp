/*
 * A view with a column for each side, a pool of players without a side, and a menu that moves the
 * selected player. OnCurrentSuperGameChanged fills everything from the event. A move changes the
 * event without raising a change, so the code marks it as edited and updates the affected lists
 * itself. The pool and the menu take turns: opening the menu closes the pool, and closing the menu
 * brings the pool back if it was open. The edits are left to the base class, which sends them on
 * closing.
 */
#include <algorithm>
#include <utility>

#include "Core/ViewInterfaces.h"
#include "Device/Haptics.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Screens/Pool/RvBPlayerPool.h"
#include "Lark/RedVsBlue/Screens/RvBGameView.h"
#include "Lark/RedVsBlue/Screens/Sides/RvBSideColumn.h"
#include "Lark/RedVsBlue/Screens/Teams/RvBTeamPlayers.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::RedVsBlue {

using Game::PlayerPtr;
using Game::SuperGameEventPtr;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

// Divides an event's players between its two sides. Its edits are sent when it closes.
class RvBSuperTeamManagementView final : public RvBGameView, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // While a player is selected the view can't be left, and going back closes the menu instead.
    bool AllowClose() const override { return !_selectedPlayer; }
    void OnBackNavigationRequested() override { ClosePlayerActions(); }

private:
    // Red and Blue index _sides, _sideButtons and the event's teams. Pool is only a target for a
    // move and lies past their end, so it must not be used as an index.
    static constexpr int Red = 0;
    static constexpr int Blue = 1;
    static constexpr int Pool = 2;

    void OnCreate() override;
    void OnEventOpen(Shell::ViewContext const& context, bool isPrevious, SuperGameEventPtr const& superGame) override;
    void OnCurrentSuperGameChanged(SuperGameEventPtr const& superGame) override;
    // Ends the typing of a name while the columns are still in use, ahead of the work in OnClose.
    void OnPreClose() override { EndEditing(); }
    void OnClose() override;

    void FillPool();
    void TogglePlayerPool(bool open);
    void MakeRoomForPool(bool isOpen);
    void AddPlayerToTeam(PlayerPtr const& player, int side);
    void OpenPlayerActions(RvBPlayerElement& element);
    void ClosePlayerActions();
    Task<bool> MayMove(PlayerPtr player, int target);
    Task<> OnClick_MoveSelectedPlayer(int target);
    void EndEditing();
    void OnClick_Done();

    std::vector<Handle<RvBSideColumn>> _sides; // Red, blue.
    std::vector<Handle<Stage::Node>> _sideButtons; // Of the menu.
    Handle<RvBPlayerPool> _playerPool;
    Handle<Stage::Node> _actions; // The menu and its dimmer.
    Handle<Controls::SlideAnimationComponent> _playerActionsMenu;
    Handle<Stage::Label> _closeButtonText;
    float _scrollRectOffset = 800; // What the open pool covers of the lists.

    // Set while the menu is open for a row, otherwise empty.
    Handle<RvBPlayerElement> _selectedPlayer;
    // Whether the pool was open when the menu took its place.
    bool _reopenPool = false;
    Subscription _poolToggles;
};

void RvBSuperTeamManagementView::OnCreate()
{
    RvBGameView::OnCreate();
    _poolToggles = _playerPool->OnToggled.Add([this](bool isOpen) { MakeRoomForPool(isOpen); });
    // The dimmer goes when the menu reports that it has closed, not when the closing starts.
    _playerActionsMenu->OnClose.Add(this, [this] { _actions->SetActive(false); });
}

void RvBSuperTeamManagementView::OnEventOpen(Shell::ViewContext const&, bool, SuperGameEventPtr const& superGame)
{
    // The columns are matched to the teams by index, so an event with another number of teams
    // can't be shown. The view goes back and reports an error.
    if (superGame->GetTeams().size() != _sides.size()) {
        Shell::Router::PreviousOrDefault();
        return Tournaments::EventScreens::ShowAndReport(Error::InvalidGame(), "RvBSuperTeamManagementView::OnOpen");
    }
    OnCurrentSuperGameChanged(superGame);
    // Only opening decides this by whether someone is still without a side. Later changes leave
    // the pool as the user has it.
    if (CanEdit())
        TogglePlayerPool(!superGame->GetPlayersWithoutTeam().empty());
}

void RvBSuperTeamManagementView::OnCurrentSuperGameChanged(SuperGameEventPtr const& superGame)
{
    auto const teams = superGame->GetTeams();
    if (teams.size() != _sides.size())
        return;
    // The rows are about to be filled again, so the selection has to go first. This may also
    // reopen the pool, which is why IsOpen is read further down.
    ClosePlayerActions();
    auto const onSelect = [this](RvBPlayerElement& element) { OpenPlayerActions(element); };
    _sides[Red]->Setup(*superGame, teams[Red], RvBUtils::RedTeamName, CanEdit(), onSelect);
    _sides[Blue]->Setup(*superGame, teams[Blue], RvBUtils::BlueTeamName, CanEdit(), onSelect);
    _closeButtonText->SetTerm(CanEdit() ? "Done" : "Close");
    _playerPool->GetNode()->SetActive(CanEdit());
    if (CanEdit()) {
        FillPool();
        // Setup was told to reset the size of the lists, so the room for an open pool has to be
        // made again.
        MakeRoomForPool(_playerPool->IsOpen());
    }
}

void RvBSuperTeamManagementView::OnClose()
{
    // Comes before the pool is closed, because it can open the pool again.
    ClosePlayerActions();
    // Hidden at once, without waiting for the menu to finish closing.
    _actions->SetActive(false);
    _playerPool->Close(/*skipAnimation=*/true);
}

void RvBSuperTeamManagementView::FillPool()
{
    auto players = CurrentSuperGame()->GetPlayersWithoutTeam();
    // The same order as in the columns, by first name.
    std::ranges::stable_sort(players, {}, &Game::Player::FirstName);
    _playerPool->Setup(
        std::move(players), [this](PlayerPtr const& player, int side) { AddPlayerToTeam(player, side); },
        [this] { TogglePlayerPool(/*open=*/false); });
}

void RvBSuperTeamManagementView::TogglePlayerPool(bool open)
{
    if (open)
        _playerPool->Open();
    else
        _playerPool->Close();
    MakeRoomForPool(open);
}

// Shortens both lists by _scrollRectOffset while the pool is open, so that it doesn't cover their
// last rows, and gives them their full size again with 0.
void RvBSuperTeamManagementView::MakeRoomForPool(bool isOpen)
{
    for (auto const& side : _sides)
        side->List().SetSize(isOpen ? _scrollRectOffset : 0);
}

// Puts a player on a side in the event and in its column. It serves both the pool and the menu;
// removing the row from a former side is up to the caller.
void RvBSuperTeamManagementView::AddPlayerToTeam(PlayerPtr const& player, int side)
{
    auto const event = CurrentSuperGame();
    int64_t const sideId = _sides[size_t(side)]->SideId();
    // The new order follows the highest one, not the number of members. With orders 1 and 3 the
    // player gets 4, whereas counting would give 3 a second time. On an empty side he gets 1.
    int lastOrder = 0;
    for (auto const& member : event->GetPlayersByTeamId(sideId))
        lastOrder = std::max(lastOrder, member->SuperTeam.Order);
    Game::TeamUtils::AddPlayerToTeam(*event, sideId, player, lastOrder + 1, /*ignoreEvent=*/true);
    // The change was made with ignoreEvent, so it has to be marked by hand, and the column gets
    // its row directly.
    MarkEdited();
    _sides[size_t(side)]->Add(player);
}

void RvBSuperTeamManagementView::OpenPlayerActions(RvBPlayerElement& element)
{
    // A second tap on the selected row closes the menu.
    if (_selectedPlayer.Get() == &element)
        return ClosePlayerActions();
    _selectedPlayer = &element;
    // Has to be read before the pool is closed on the next line.
    _reopenPool = _playerPool->IsOpen();
    _playerPool->Close();
    // Hides the button of the side that the player is on already. For a player on red, only the
    // one for blue stays.
    for (size_t side = 0; side < _sides.size(); ++side)
        _sideButtons[side]->SetActive(element.Player()->SuperTeam.Id != _sides[side]->SideId());
    _actions->SetActive(true);
    // Buttons have just appeared or gone, so the layout is brought up to date before the menu
    // opens.
    Stage::Layout::Rebuild(_playerActionsMenu->GetNode());
    _playerActionsMenu->Open();
}

void RvBSuperTeamManagementView::ClosePlayerActions()
{
    // Emptied before the calls below, so that a nested call finds nothing to close. Without a
    // selection the method does nothing, which lets other methods call it freely.
    auto const element = std::exchange(_selectedPlayer, {});
    if (!element)
        return;
    element->Deselect();
    _playerActionsMenu->CloseAndHide();
    for (auto const& side : _sides)
        side->List().OnPlayerDeselect();
    if (_reopenPool)
        TogglePlayerPool(/*open=*/true);
}

// Decides whether a move may go ahead. Results block it, a player who is grouped needs the user's
// consent, and otherwise it is allowed without a question.
Task<bool> RvBSuperTeamManagementView::MayMove(PlayerPtr player, int target)
{
    auto const hasResults = [](PlayerPtr const& any) { return any->SuperTeam.PlayerHasResultsEntered; };
    // Results of any player in the event block the move, not just those of the one selected. The
    // target only decides which message is shown.
    if (std::ranges::any_of(CurrentSuperGame()->Players, hasResults)) {
        if (target == Pool)
            PopupManager::Ok(Get("Popup_RvB_SuperTeamChange_PlayerLocked_Title_2"),
                Get("Popup_RvB_SuperTeamChange_PlayerLocked_Content_2"));
        else
            PopupManager::Ok(Get("Popup_RvB_SuperTeamChange_PlayerLocked_Title_1"),
                Get("Popup_RvB_SuperTeamChange_PlayerLocked_Content_1"));
        co_return false;
    }
    if (!player->SuperTeam.PlayerIsGrouped)
        co_return true;
    co_return co_await PopupManager::Confirm(Get("Popup_RvB_SuperTeamChange_GroupingsChange_Title"),
        Get("Popup_RvB_SuperTeamChange_GroupingsChange_Content"));
}

Task<> RvBSuperTeamManagementView::OnClick_MoveSelectedPlayer(int target)
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    // A copy of the handle, since ClosePlayerActions empties _selectedPlayer while the row is
    // still needed below.
    auto const element = _selectedPlayer;
    if (!element)
        co_return;
    // The id outlasts the question, during which the event and its player objects may be replaced.
    int64_t const userId = element->Player()->UserId;
    ClosePlayerActions();
    if (!co_await MayMove(element->Player(), target))
        co_return;
    // Looked up again in the event that is current now. The move is dropped if the player is gone
    // from it or the view has been left.
    auto const player = CurrentSuperGame()->GetPlayer(userId);
    if (!player || !ShouldUpdate())
        co_return;

    if (target == Pool) {
        Game::TeamUtils::RemovePlayerFromTeam(
            *CurrentSuperGame(), userId, /*retainEmptyTeam=*/true, /*ignoreEvent=*/true);
        MarkEdited();
        // The pool is filled anew so that the player appears in it in sorted order.
        FillPool();
    } else {
        AddPlayerToTeam(player, target);
    }
    // Runs after the event has changed, because Remove compares the player's present side with
    // that of the column. Calling it on both columns is harmless for the one he has joined.
    auto const removeRow = [this, userId] {
        for (auto const& side : _sides)
            side->Remove(userId);
    };
    // The row can close with its animation only if it still shows this very player object; the
    // list drops him afterwards.
    if (element && element->Player() == player)
        element->CloseElement(removeRow);
    else
        removeRow(); // The lists were filled again during the question.
}

void RvBSuperTeamManagementView::EndEditing()
{
    for (auto const& side : _sides)
        side->EndEditing();
}

// Only logs and leaves. The edits are not sent here but as part of closing the view.
void RvBSuperTeamManagementView::OnClick_Done()
{
    Services::Need<GameSession::GameService>().Analytics.Log("RvBSuperTeamManagementView_Done");
    Shell::Router::PreviousOrDefault();
}

MemberTable const& RvBSuperTeamManagementView::Members()
{
    static auto const table = MemberTable::Of<RvBSuperTeamManagementView, RvBGameView>({
        Field<&RvBSuperTeamManagementView::_sides>(),
        Field<&RvBSuperTeamManagementView::_sideButtons>(),
        Field<&RvBSuperTeamManagementView::_playerPool>(),
        Field<&RvBSuperTeamManagementView::_actions>(),
        Field<&RvBSuperTeamManagementView::_playerActionsMenu>(),
        Field<&RvBSuperTeamManagementView::_closeButtonText>(),
        Field<&RvBSuperTeamManagementView::_scrollRectOffset>(),
        Handler<&RvBSuperTeamManagementView::ClosePlayerActions>(),
        Handler<&RvBSuperTeamManagementView::OnClick_MoveSelectedPlayer>(),
        Handler<&RvBSuperTeamManagementView::OnClick_Done>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBSuperTeamManagementView>("RvBSuperTeamManagementView");

}
