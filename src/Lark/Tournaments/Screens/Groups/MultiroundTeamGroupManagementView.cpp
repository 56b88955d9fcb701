#include <algorithm>
#include <span>

#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Tournaments/Screens/Groups/GroupManagementViewBase.h"
#include "Lark/Tournaments/Screens/Groups/TeamPlace.h"
#include "Lark/Tournaments/Screens/Pool/PoolPanel.h"
#include "Lark/Tournaments/Screens/Pool/RowStrip.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundTeamPlayerCarousel.h"
#include "Lark/Tournaments/Services/GroupPlacing.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Game;
namespace GameManager = GameSession::GameManager;

// A page of the pool of teams: two small ones or one large. The notice of players without a team takes a place too.
class MultiroundTeamPoolElement final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<MultiroundTeamPoolElement>({
            Field<&MultiroundTeamPoolElement::_teamElements>(),
            Field<&MultiroundTeamPoolElement::_missingPlayers>(),
        });
        return table;
    }

    void Setup(GameEventPtr const& game, EventRound const& round, std::span<TeamPtr const> teams,
        Placement const& placement, TeamPlace::Width width, bool missingPlayers)
    {
        for (size_t index = 0; index < _teamElements.size(); ++index) {
            if (index < teams.size())
                _teamElements[index]->Setup(game, round, /*group=*/nullptr, teams[index], placement, width);
            else
                _teamElements[index]->GetNode()->SetActive(false);
        }
        _missingPlayers->SetActive(missingPlayers);
        _missingPlayers->SetSizeDelta({teams.empty() ? FullWidth : HalfWidth, _missingPlayers->Height()});
    }

private:
    static constexpr float HalfWidth = 484;
    static constexpr float FullWidth = 984;

    std::vector<Handle<TeamPlace>> _teamElements;
    Handle<Stage::Node> _missingPlayers;
};

// Puts whole teams into the groups of a tournament's round in a team format.
class MultiroundTeamGroupManagementView final : public GroupManagementViewBase {
public:
    MultiroundTeamGroupManagementView() : GroupManagementViewBase(Placement::Kind::TeamsInGroups) {}

private:
    bool IsFull(RoundGroup const& group) const override
    {
        return std::ssize(GroupPlacing::GetTeams(*GameManager::Current(), group))
            >= GameManager::CurrentRound()->MaxTeams();
    }

    int ShowPool() override
    {
        auto const game = GameManager::Current();
        auto const round = GameManager::CurrentRound();
        auto const teams = game->GetTeamsWithoutGroups(round->Id());
        auto const withoutTeam = game->GetPlayersWithoutTeam().size();
        bool const hasTeams = withoutTeam < PlayedGroups::StillIn(game->GetPlayers()).size();
        bool const missingPlayers = hasTeams && withoutTeam > 0;
        auto const width = round->MaxPlayersInTeam() > 2 ? TeamPlace::Width::Full : TeamPlace::Width::Half;
        size_t const teamsInView = width == TeamPlace::Width::Full ? 1 : 2;
        int const pageCount = int((teams.size() + (missingPlayers ? 1 : 0) + teamsInView - 1) / teamsInView);

        Page().Pool().SetTitle("TeamPool", int(teams.size()));
        Page().SetPoolInfo(!hasTeams ? "Pool_NoTeams" : pageCount == 0 ? "Pool_AllHaveGroups" : "");
        Page().PoolPages().Show<MultiroundTeamPoolElement>(
            pageCount, [=, placement = GetPlacement()](MultiroundTeamPoolElement& element, int page) {
                auto const rest = std::span(teams).subspan(size_t(page) * teamsInView);
                element.Setup(game, *round, rest.first(std::min(teamsInView, rest.size())), placement, width,
                    missingPlayers && page + 1 == pageCount);
            });
        return int(teams.size());
    }

    void HandleManagementAction(Place const& source, Place const& target) override
    {
        if (source.GroupId == target.GroupId && target.TeamId == 0)
            return;
        GroupPlacing::PlaceTeam(*GameManager::Current(), *GameManager::CurrentRound(), source, target);
        Select({});
    }

    void MoveBackToPool(Place const& place) override
    {
        GroupPlacing::MoveTeamBackToPool(*GameManager::Current(), place);
        Select({});
    }

    void OpenDetails(Place const& place) override
    {
        MultiroundTeamPlayerCarousel::Open(
            GameManager::Current(), GameManager::CurrentRound(), place.GroupId, place.TeamId);
    }
};

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<MultiroundTeamPoolElement>("MultiroundTeamPoolElement"),
    Stage::ComponentType::Add<MultiroundTeamGroupManagementView>("MultiroundTeamGroupManagementView"),
};

}
