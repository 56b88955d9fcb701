/*
 * Shows a row for each team and a pool of the players who have none, and turns moves between
 * places into changes of the current game. The overrides supply the rows, the pool and the moves
 * to PlacementView. Moving players, drawing random teams and deleting a team each align the groups
 * afterwards. The edited game is kept from Prepare to OnClose, where the changes are aligned once
 * more and synced; adding a team and opening a player's details sync earlier.
 */
#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Play/Screens/Players/PlayerCard.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/Pool/PlacementView.h"
#include "Lark/Tournaments/Screens/Pool/PoolPanel.h"
#include "Lark/Tournaments/Screens/Teams/MultiroundTeamManagementTeamElement.h"
#include "Lark/Tournaments/Services/GroupPlacing.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Controls;
using namespace Game;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;

// Fills the teams of a tournament. What has been played keeps the team for which it was played.
//
// The groups follow every change at once. An answer of the server derives a team's groups from its players, so a player
// who still stood in the old team's group would bring the new team there too.
class MultiroundTeamManagementView final : public PlacementView {
public:
    MultiroundTeamManagementView() : PlacementView(Placement::Kind::PlayersInTeams) {}

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundTeamManagementView, PlacementView>({
            Field<&MultiroundTeamManagementView::_teamElement>(),
            Field<&MultiroundTeamManagementView::_addTeamElement>(),
            Handler<&MultiroundTeamManagementView::OnClick_AddMultiroundTeam>(),
            Handler<&MultiroundTeamManagementView::RandomizeTeams>(),
        });
        return table;
    }

private:
    // Without a round template a team has a single place.
    static int MaxTeamSize()
    {
        auto const& formats = GameManager::Current()->RoundTemplate;
        return formats ? formats->MaxPlayersInMultiroundTeam() : 1;
    }

    Placement::Mode Prepare() override
    {
        // The filter does not outlive a visit: each opening starts with all teams shown.
        _filterFullTeams = false;
        _editedGame = CanEdit() ? GameManager::Current() : nullptr;
        return CanEdit() ? Placement::Mode::Editing : Placement::Mode::ViewOnly;
    }

    void OnClose() override
    {
        PlacementView::OnClose();
        // The field is cleared at once, and work resumed later can tell by it that editing is
        // over. If another game has become the current one, or there are no rounds yet, there is
        // nothing to align or sync here.
        auto const game = std::exchange(_editedGame, nullptr);
        if (game != GameManager::Current() || game->Rounds.empty())
            return;
        GroupPlacing::AlignGroupsWithTeams(*game);
        ForceSyncGame(/*skipRefreshOnNoSync=*/false);
    }

    // ---- Showing

    void EnsureHolder() override
    {
        auto& game = *GameManager::Current();
        // Players can only be put into an existing team, so an empty tournament starts with one.
        if (game.GetTeams().empty())
            game.AddTeam(/*group=*/nullptr, game.RoundTemplate, /*isMultiroundTeam=*/true);
    }

    std::vector<int64_t> GetHolderIds() const override
    {
        // The ids cover every team, also those that the filter keeps out of the rows.
        std::vector<int64_t> ids;
        for (auto const& team : GameManager::Current()->GetTeams())
            ids.push_back(team->Id);
        return ids;
    }

    void ShowHolders(RowList& rows) override
    {
        auto const game = GameManager::Current();
        auto const teams = game->GetTeams();
        int const teamSize = MaxTeamSize();
        // The title counts all teams, not just the rows that pass the filter.
        Page().SetTitle(Get("Teams"), int(teams.size()));
        for (auto const& team : teams) {
            // With 4 places, a team of 3 stays visible and one of 4 is skipped.
            if (_filterFullTeams && std::ssize(game->GetPlayersByTeamId(team->Id)) >= teamSize)
                continue;
            MarkRow(team->Id, rows);
            // The row holds the team pointer itself, so a deletion that has to wait for an answer
            // looks the team up again.
            rows.Add(_teamElement, game, team, GetPlacement(), teamSize, OnTyping(team->Id),
                [this, team] { TaskUtils::Forget(DeleteTeam(team)); });
        }
        // The row for adding a team comes last, after all teams.
        if (IsEditing())
            rows.Add(_addTeamElement);
    }

    int ShowPool() override
    {
        auto players = GameManager::Current()->GetPlayersWithoutTeam();
        int const count = int(players.size());
        Page().Pool().SetTitle("PlayerPool", count);
        // The hint appears only when the pool is empty, and an empty key is passed otherwise.
        Page().SetPoolInfo(count == 0 ? "Pool_AllHaveSides" : "");
        Page().ShowPlayers(std::move(players), GetPlacement());
        return count;
    }

    // ---- Placing

    void HandleManagementAction(Place const& source, Place const& target) override
    {
        auto& game = *GameManager::Current();
        // Whoever holds the target place has to leave it first. If the newcomer comes from a team,
        // the two swap: a player from team 5, place 2, dropped on one in team 7, place 1, sends
        // that one to team 5, place 2. If the newcomer comes from the pool, the other goes to the
        // pool. The target team is retained even when this empties it, since the newcomer joins it
        // next.
        if (target.UserId != 0 && source.TeamId != 0)
            TeamUtils::AddPlayerToTeam(game, source.TeamId, target.UserId, source.Order);
        else if (target.UserId != 0)
            TeamUtils::RemovePlayerFromTeam(game, target.UserId, /*retainEmptyTeam=*/true);
        TeamUtils::AddPlayerToTeam(game, target.TeamId, source.UserId, target.Order);
        GroupPlacing::AlignGroupsWithTeams(game);

        // Filling a team from the pool moves the selection on. With 4 places, a player put on
        // place 2 selects place 3, if nobody has it and the team is not full. After place 4, or
        // after a move between teams, an empty place is passed instead.
        Place const next{.TeamId = target.TeamId, .Order = target.Order + 1};
        auto const members = game.GetPlayersByTeamId(target.TeamId);
        bool const isNextFree = next.Order <= MaxTeamSize() && std::ssize(members) < MaxTeamSize()
            && std::ranges::none_of(members, [&](PlayerPtr const& member) { return member->Team.Order == next.Order; });
        SelectNext(source.TeamId == 0 && isNextFree ? next : Place());
    }

    void MoveBackToPool(Place const& place) override
    {
        // The team stays even if this was its last player, so that its row and places remain.
        TeamUtils::RemovePlayerFromTeam(*GameManager::Current(), place.UserId, /*retainEmptyTeam=*/true);
        GroupPlacing::AlignGroupsWithTeams(*GameManager::Current());
        Select({});
    }

    void OpenDetails(Place const& place) override
    {
        ForceSyncGame(/*skipRefreshOnNoSync=*/true);
        // Read after the sync call, and used for both the event and the player, so that the card
        // gets a matching pair.
        auto const game = GameManager::Current();
        Play::PlayerCard::Open({.Type = Play::PlayerCardType::Multiround,
            .Event = game,
            .Player = game->GetPlayer(place.UserId),
            .SetsTournamentHandicap = true});
    }

    // ---- Teams

    Task<> OnClick_AddMultiroundTeam()
    {
        auto const game = GameManager::Current();
        // A refused team is reported and ends the handler before anything is synced or scrolled.
        if (!game->AddTeam(/*group=*/nullptr, game->RoundTemplate, /*isMultiroundTeam=*/true)) {
            EventScreens::ShowAndReport(Error::UserTournamentInvalidConfig(), "MultiroundTeamManagementView::AddTeam");
            co_return;
        }
        // The scope lasts until the coroutine ends, so input is held back during the sync and the
        // team cannot be added twice by a second tap.
        Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
        co_await GameManager::ForceIndependentSync(); // Without a network the team goes out later.
        ScrollToLast();
    }

    // No control offers it.
    Task<> RandomizeTeams()
    {
        // A draw over empty teams loses nothing and needs no question.
        if (UserTournamentUtils::HasMannedTeam(*GameManager::Current())) {
            bool const isConfirmed = co_await _questions.Only(
                PopupManager::Confirm(Get("Popup_RandomizeTeams_Title"), Get("Popup_RandomizeTeams_Content")));
            if (!isConfirmed)
                co_return;
        }
        // The view may have been closed while the question was open, and OnClose clears this
        // field. It is also null in a view-only visit.
        if (!_editedGame)
            co_return;
        UserTournamentUtils::RandomizeTeams(_editedGame);
        GroupPlacing::AlignGroupsWithTeams(*_editedGame);
        Select({});
    }

    // The team is taken by value, because the coroutine outlives the click that started it. An
    // empty team goes without a question, and thus without a pause in which its id could change.
    Task<> DeleteTeam(TeamPtr team)
    {
        auto const game = GameManager::Current();
        // The members are kept from before the question: a team without a positive id is found
        // again through its first player, which works because this branch needs at least one.
        if (auto const members = game->GetPlayersByTeamId(team->Id); !members.empty()) {
            auto const name = team->Name().empty() ? std::string(TeamUtils::TeamName) : Texts::Outside(team->Name());
            bool const isConfirmed = co_await _questions.Only(
                PopupManager::Confirm(Get("Popup_RemoveTeam_Title"), Get("Popup_RemoveTeam_Content", "", name)));
            if (!isConfirmed)
                co_return;
            // The server may have answered meanwhile, with a real id for a new team.
            team = team->Id > 0 ? game->GetTeamById(team->Id) : game->GetTeamByUserId(members.front()->UserId);
        }
        game->DeleteTeam(team, /*ignoreEvent=*/false);
        // Follows the deletion, so that the groups are rebuilt from the teams that are left.
        GroupPlacing::AlignGroupsWithTeams(*game);
    }

    void OnClick_OpenFilters() override
    {
        // The menu reports the new state of the switch, and the refresh builds the rows again with
        // it.
        auto const toggleFilter = [this](bool isOn) {
            _filterFullTeams = isOn;
            Refresh();
        };
        BottomMenuOverlay::Open(Get("Filters"), /*showCloseButton=*/true,
            {*ButtonListHelper::Get(ButtonListType::HideFullTeams, toggleFilter, _filterFullTeams),
                *ButtonListHelper::Get(
                    ButtonListType::RemoveAllTeams, [this](bool) { TaskUtils::Forget(RemoveAllTeams()); })});
    }

    // This always asks, even if all teams are empty, unlike the deletion of a single team.
    Task<> RemoveAllTeams()
    {
        bool const isConfirmed = co_await _questions.Only(
            PopupManager::Confirm(Get("Popup_RemoveAllTeams_Title"), Get("Popup_RemoveAllTeams_Content")));
        if (!isConfirmed)
            co_return;
        // Opened only after the answer, since it blocks the input that the question needs.
        Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
        auto const error = co_await GameManager::RemoveAllTeams();
        EventScreens::ShowAndReport(error, "MultiroundTeamManagementView::RemoveAllTeams");
    }

    Handle<MultiroundTeamManagementTeamElement> _teamElement;
    Handle<Stage::Node> _addTeamElement;

    GameEventPtr _editedGame; // Null unless the view is open for editing.
    bool _filterFullTeams = false;
    Stage::LatestLoad _questions{this};
};

static auto const Registered = Stage::ComponentType::Add<MultiroundTeamManagementView>("MultiroundTeamManagementView");

}
