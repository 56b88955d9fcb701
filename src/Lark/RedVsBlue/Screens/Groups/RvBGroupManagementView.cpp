#include <algorithm>

#include "Core/TaskUtils.h"
#include "Device/Haptics.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Screens/Groups/RvBPlayerPoolTeamToggle.h"
#include "Lark/RedVsBlue/Services/MatchPlacing.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/Groups/GroupManagementViewBase.h"
#include "Lark/Tournaments/Screens/Pool/PoolPanel.h"
#include "Lark/Tournaments/Screens/Pool/RowStrip.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

using namespace Game;
using namespace GameSession;
using Shell::LoadingIndicator;
using Texts::ScriptLocalization::Get;
using Tournaments::Placement;
namespace Formats = Game::GameFormatSettings;

// Makes the matches of a Red-vs-Blue round. Each slot belongs to a side, and the pool shows one side at a time.
class RvBGroupManagementView final : public Tournaments::GroupManagementViewBase {
public:
    RvBGroupManagementView() : GroupManagementViewBase(Placement::Kind::PlayersInGroups) {}

    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<RvBGroupManagementView, GroupManagementViewBase>({
            Field<&RvBGroupManagementView::_teamToggle>(),
            Handler<&RvBGroupManagementView::OnTeamChanged>(),
        });
        return table;
    }

private:
    static void AddTeams(RoundGroupPtr const& group)
    {
        auto const round = GameManager::CurrentRound();
        GameManager::Current()->AddTeam(group, round, /*isMultiroundTeam=*/true);
        if (Formats::IsTeamGame({round->PrimaryGame()}))
            GameManager::Current()->AddTeam(group, round, /*isMultiroundTeam=*/true);
    }

    static Question ScoreLossQuestion(RoundGroupPtr const& group)
    {
        return {Get("RVB_GroupManagement_RemoveGroupVerifyTitle"),
            Get("RVB_GroupManagement_RemoveGroupVerifyContent", "",
                Texts::Outside(GameLocalizationExtensions::GetLocalizedName(group.get())))};
    }

    Placement::Mode Prepare() override
    {
        if (GameManager::Current()->GetTeams().empty())
            AddTeams(GameManager::CurrentGroup());
        _teamToggle->Init();
        return GroupManagementViewBase::Prepare();
    }

    void OnClick_Close() override
    {
        if (!_leaving.IsWaiting())
            TaskUtils::Forget(SendAndLeave());
    }

    Task<> SendAndLeave()
    {
        TeamUtils::RemoveOrphanTeams(*GameManager::Current(), /*ignoreEvents=*/true);
        {
            LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
            co_await _leaving.Only(GameManager::ForceRefreshCurrentGame()); // What fails goes out later.
        }
        PlacementView::OnClick_Close();
    }

    // ---- The pool

    int ShowPool() override
    {
        auto const game = GameManager::Current();
        auto const round = GameManager::CurrentRound();
        auto players = RvBUtils::GetUnassignedPlayers(game, round, _teamToggle->ActiveTeam());
        Page().Pool().SetTitle("PlayerPool", RvBUtils::GetUnassignedPlayerCount(game, round));
        Page().SetPoolInfo(players.empty() ? GetPoolInfo(game) : "");
        Page().ShowPlayers(std::move(players), GetPlacement());
        return int(RvBUtils::GetUnassignedPlayers(game, round, /*teamId=*/0).size());
    }

    char const* GetPoolInfo(GameEventPtr const& game) const
    {
        auto const isOnSide = [this](PlayerPtr const& player) {
            return player->SuperTeam.Id == _teamToggle->ActiveTeam();
        };
        if (std::ranges::none_of(game->GetPlayers(), isOnSide))
            return "RVB_GroupManagement_PoolInfo_NoAssignedPlayers";
        return RvBUtils::HasPlayersWithoutSuperTeam(game) ? "RVB_GroupManagement_PoolInfo_UnassignedPlayers" : "";
    }

    void OnTeamChanged()
    {
        Page().PoolPages().ShowFirstPage();
        Select({});
    }

    void OnSelected(Place const& place) override
    {
        if (place.UserId != 0 || place.GroupId == 0 || place.SuperTeamId == _teamToggle->ActiveTeam())
            return;
        _teamToggle->ChangeTeam();
        Page().PoolPages().ShowFirstPage();
    }

    // ---- Placing

    void HandleManagementAction(Place const& source, Place const& target) override
    {
        TaskUtils::Forget(PlacePlayer(source, target));
    }

    Task<> PlacePlayer(Place source, Place target)
    {
        auto const to = GameManager::Current()->GetGroupById(target.GroupId);
        if (!to)
            co_return;
        Setup::GroupLayout::GroupKey const key(*GameManager::Current(), *to);
        auto const place = [=](GameEvent& game, EventRoundPtr const& round) {
            auto const group = key.Find(game, *round);
            if (group)
                MatchPlacing::PlacePlayer(game, round, source.UserId,
                    {.UserId = target.UserId, .GroupId = group->Id(), .Order = target.Order});
        };
        bool const isPlaced = co_await _placing.Only(Setup::ChangeRound(place, {.Removed = {target.UserId}}));
        auto const latest = Setup::GroupActions::Find(key);
        if (!isPlaced || !latest)
            co_return;
        target.GroupId = latest->Id();
        auto const round = GameManager::CurrentRound();

        // From the pool it goes on to the next slot, until the match is made.
        bool const endsMatch = MatchPlacing::IsSingles(*round) && target.Order % 2 == 0;
        auto next = source.GroupId != 0 || endsMatch ? Place() : GetNextPlace(target);
        if (next != Place())
            next.SuperTeamId = MatchPlacing::GetSide(*round, next.Order);
        SelectNext(next);
        if (target.UserId == 0 || source.GroupId == 0)
            ScrollTo(target.GroupId);
    }

    void MoveBackToPool(Place const& place) override { TaskUtils::Forget(ConfirmAndMoveBack(place)); }

    Task<> ConfirmAndMoveBack(Place place)
    {
        auto const leave = [id = place.UserId](GameEvent& game, EventRoundPtr const& round) {
            MatchPlacing::MoveBackToPool(game, *round, id);
        };
        if (co_await _placing.Only(Setup::ChangeRound(leave, {.Removed = {place.UserId}})))
            Select({});
    }

    void OpenDetails(Place const& place) override { OpenPlayerCard(Play::PlayerCardType::RvbRound, place); }

    // ---- Groups

    void OnFilterToggled() override { Device::IHaptic::Get().SetHaptic(Device::HapticType::Light); }

    void OnGroupAdded(RoundGroupPtr const& group) override
    {
        AddTeams(group);
        Select({});
    }

    std::optional<Question> AskBeforeRemoving(RoundGroupPtr const& group) const override
    {
        if (!GameScoringUtils::IsAnyScoresEnteredForGroup(GameManager::Current(), group))
            return std::nullopt;
        if (Formats::IsCombinedTeamGame({GameManager::CurrentRound()->PrimaryGame()}))
            return ScoreLossQuestion(group);
        return GroupManagementViewBase::AskBeforeRemoving(group);
    }

    void RemoveGroup(RoundGroupPtr const& group) override
    {
        GameManager::Current()->DeleteGroup(group, /*keepPlayersInTeam=*/false);
        RvBUtils::NormalizeMatchNames(*GameManager::Current(), group->RoundId());
    }

    Task<> RemoveAllGroups() override
    {
        auto& analytics = Services::Need<GameService>().Analytics;
        analytics.Log("RvBGroupManagementViewBase_RemoveAllGroups");
        auto const hasScores = [](RoundGroupPtr const& group) {
            return GameScoringUtils::IsAnyScoresEnteredForGroup(GameManager::Current(), group);
        };
        bool const losesScores = Formats::IsCombinedTeamGame({GameManager::CurrentRound()->PrimaryGame()})
            && std::ranges::any_of(GameManager::Current()->GetGroups(), hasScores);
        bool const isConfirmed = co_await (losesScores
                ? Ask({Get("RVB_GroupManagement_RemoveGroupVerifyTitle"), Get("Popup_RemoveGroups_Text")})
                : AskToRemoveAllGroups());
        if (!isConfirmed) {
            analytics.Log("RvBGroupManagementViewBase_RemoveAllGroups_Canceled");
            co_return;
        }
        LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
        auto const error = co_await GameManager::RemoveAllTeamsAndGroups();
        Tournaments::EventScreens::ShowAndReport(error, "RvBGroupManagementView::RemoveAllGroups");
    }

    Handle<RvBPlayerPoolTeamToggle> _teamToggle;

    Stage::LatestLoad _placing{this};
    Stage::LatestLoad _leaving{this};
};

static auto const Registered = Stage::ComponentType::Add<RvBGroupManagementView>("RvBGroupManagementView");

}
