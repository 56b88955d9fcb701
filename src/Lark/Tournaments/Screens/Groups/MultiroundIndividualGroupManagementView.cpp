/*
 * Fills the groups of an individual round from a pool of the players who have no group in it.
 * GroupPlacing does the placing, and this view then has it make sure of the teams, after a
 * placement and once more on closing. The game and the round's id are kept from Prepare until
 * OnClose for that last step.
 */
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Tournaments/Screens/Groups/GroupManagementViewBase.h"
#include "Lark/Tournaments/Screens/Pool/PoolPanel.h"
#include "Lark/Tournaments/Services/GroupPlacing.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

namespace GameManager = GameSession::GameManager;

// Puts players into the groups of a tournament's round in an individual format.
class MultiroundIndividualGroupManagementView final : public GroupManagementViewBase {
public:
    MultiroundIndividualGroupManagementView() : GroupManagementViewBase(Placement::Kind::PlayersInGroups) {}

private:
    Placement::Mode Prepare() override
    {
        // Kept because the current game or round may be another one by the time the view closes.
        _game = GameManager::Current();
        _roundId = GameManager::CurrentRoundId();
        if (_game->GetTeams().empty()) // The engine takes no game without one.
            _game->AddTeam(GameManager::CurrentGroup(), GameManager::CurrentRound(), /*isMultiroundTeam=*/true);
        return GroupManagementViewBase::Prepare();
    }

    void OnClose() override
    {
        GroupManagementViewBase::OnClose();
        // The exchange lets go of the game, so a second OnClose without a new Prepare finds
        // nothing to do. The round is looked up by id, as it may have been removed meanwhile.
        auto const game = std::exchange(_game, nullptr);
        if (auto const round = game ? game->GetRoundById(_roundId) : nullptr)
            GroupPlacing::EnsureTeams(*game, round);
    }

    bool CanAdjustGroupSize() const override { return true; }

    int ShowPool() override
    {
        auto players = GameManager::Current()->GetUnassignedPlayersByRoundId(GameManager::CurrentRoundId());
        // The size must be read here, before the players are moved into the page.
        int const count = int(players.size());
        Page().Pool().SetTitle("PlayerPool", count);
        Page().SetPoolInfo(count == 0 ? "Pool_AllHaveGroups" : "");
        Page().ShowPlayers(std::move(players), GetPlacement());
        return count;
    }

    void HandleManagementAction(Place const& source, Place const& target) override
    {
        GroupPlacing::PlacePlayer(*GameManager::Current(), *GameManager::CurrentRound(), source, target);
        GroupPlacing::EnsureTeams(*GameManager::Current(), GameManager::CurrentRound()); // The player may score now.
        // A source with group id 0 is the pool. After placing a player from there at order 2,
        // order 3 is selected if it is free, ready for the next one. A move from a group clears
        // the selection.
        SelectNext(source.GroupId == 0 ? GetNextPlace(target) : Place());
    }

    void MoveBackToPool(Place const& place) override
    {
        GroupPlacing::MovePlayerBackToPool(*GameManager::Current(), place);
        Select({});
    }

    void OpenDetails(Place const& place) override { OpenPlayerCard(Play::PlayerCardType::Multiround, place); }

    Game::GameEventPtr _game; // Of this opening.
    int64_t _roundId = 0;
};

static auto const Registered =
    Stage::ComponentType::Add<MultiroundIndividualGroupManagementView>("MultiroundIndividualGroupManagementView");

}
