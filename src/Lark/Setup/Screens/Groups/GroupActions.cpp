/*
 * Carries out changes to the groups of the current round: adding a golfer, removing a group or a
 * player, and moving the scoring to the golfer's own group. Removals first check what forbids
 * them, then describe their cost in a ChangeQuestion; additions and removals go through
 * ChangeRound as a function that edits the game it is given. Groups are named by key and not by
 * pointer, so they can be looked up again when the edit runs. Afterwards the current group is
 * corrected where the change may have made it wrong.
 */
#include "Lark/Setup/Screens/Groups/GroupActions.h"

#include <algorithm>

#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Setup::GroupActions {

using namespace Game;
using namespace GameSession;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

namespace {

bool PlaysForHandicap(int64_t userId)
{
    return Handicaps::WHSGameUtils::IsPlayingHCPRound(GameManager::Current(), userId, GameManager::CurrentRoundId());
}

// Names the round's creator in the popup, found through the signed-in golfer's ongoing rounds. The
// name stays empty if that request fails, the round is not among them, or the creator is not a
// player of this game; the popup is shown all the same.
Task<> ExplainMissingPermission(GameEventPtr game, int64_t roundId)
{
    auto const ongoing =
        co_await Services::Need<Results::UserRoundsService>().GamesAPI.OngoingRounds(Shell::SignedInUserId());
    std::string creator;
    if (!ongoing.HasError()) {
        for (auto const& round : ongoing.Value()) {
            auto const player = game->GetPlayer(round->CreatorId);
            if (round->RoundId == roundId && player)
                creator = Texts::Outside(player->FullName());
        }
    }
    Shell::UIPopupPreset popup;
    popup.HeadlineText = Get("GameSetup_RemoveGroupTitle");
    popup.ContentText = Get("GameSetup_RemoveGroupContent", "", creator);
    popup.Buttons.push_back({.Id = PopupManager::CancelId, .Label = Get("UIPopupScript_2")});
    co_await PopupManager::Show(std::move(popup));
}

// Keeps the current group if the round still has it. Otherwise the golfer's own group is next,
// then the first one, then 0 for none. With groups 11 and 12 left and 13 current, a golfer in 12
// gets 12, and one without a group gets 11.
void EnsureCurrentGroup(GameEvent const& game, int64_t roundId)
{
    auto const groups = game.GetGroups(roundId);
    if (std::ranges::count(groups, GameManager::CurrentGroupId(), &RoundGroup::Id) > 0)
        return;
    auto const own = game.GetGroupByUserId(roundId, Shell::SignedInUserId());
    GameManager::SetCurrentGroupId(own ? own->Id() : groups.empty() ? 0 : groups.front()->Id());
}

}

RoundGroupPtr Find(GroupLayout::GroupKey const& key)
{
    auto const round = GameManager::CurrentRound();
    return round ? key.Find(*GameManager::Current(), *round) : nullptr;
}

void ScoreOwnGroup()
{
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    auto const own = round ? game->GetGroupByUserId(round->Id(), Shell::SignedInUserId()) : nullptr;
    // If the own group is current already, the hole that is being scored must not jump.
    if (!own || own->Id() == GameManager::CurrentGroupId())
        return;
    GameManager::SetCurrentGroupId(own->Id());
    GameManager::SetCurrentHole(GameScoringUtils::GetFirstHoleWithoutScore(game, round, own));
}

// Success is judged by the outcome, not by the edit: the function given to ChangeRound does
// nothing if the group is gone, so the game is searched for the player afterwards.
Task<ErrorPtr> AddPlayer(GroupLayout::GroupKey key, Player player)
{
    bool const isConfirmed = co_await ChangeRound([=](GameEvent& game, EventRoundPtr const& round) {
        if (auto const group = key.Find(game, *round))
            GroupLayout::AddPlayer(game, round, group, std::make_shared<Player>(player));
    });
    // A declined change is no error, so the caller gets null as it does after success.
    if (!isConfirmed)
        co_return nullptr;
    // With the player missing, the group tells why: if it can still be found it was full, else it
    // no longer exists.
    if (!GameManager::Current()->HasPlayerInRound(player.UserId, GameManager::CurrentRoundId()))
        co_return Find(key) ? Error::GroupIsFull() : Error::InvalidGroup(); // By another phone.
    if (player.UserId == Shell::SignedInUserId())
        ScoreOwnGroup();
    co_return nullptr;
}

// The checks run from the one that nobody can get past to the one that the golfer can answer:
// handicap rounds, permission, then the confirmation.
Task<> RemoveGroup(GroupLayout::GroupKey key)
{
    auto const game = GameManager::Current();
    auto const group = Find(key);
    if (!group)
        co_return;
    auto const players = group->GetPlayers();
    // One such player is enough to keep the whole group.
    if (std::ranges::any_of(players, PlaysForHandicap, &PlayerRef::UserId)) {
        PopupManager::Error(Get("GameSetup_RemoveGroupHandicap"));
        Services::Need<GameService>().Analytics.Error(
            Error::NoPermissions(), {{"event_action", "RemoveGroupWithHCPPlayerError"}});
        co_return;
    }
    if (!GamePermissions::IsAllowedToEditGameGroups(game)) {
        co_await ExplainMissingPermission(game, group->RoundId());
        co_return;
    }
    // An empty group is asked about with the headline alone, as no player would be lost with it.
    ChangeQuestion question{.Headline = Get("GameSetup_RemoveGroupVerifyTitle"),
        .Text = players.empty() ? "" : Get("GameSetup_RemoveGroupVerifyContent")};
    std::ranges::transform(players, std::back_inserter(question.Removed), &PlayerRef::UserId);
    auto const remove = [key](GameEvent& game, EventRoundPtr const& round) {
        // Counted in the game being edited, at the time of the edit: with 2 groups this one is
        // deleted, with 1 it stays as an empty group.
        game.DeleteGroupAndPlayers(key.Find(game, *round), /*retainEmptyGroup=*/game.GetGroups(round->Id()).size() < 2);
    };
    // The removed group may have been the current one, and its id would then point to nothing.
    if (co_await ChangeRound(remove, std::move(question)))
        EnsureCurrentGroup(*game, GameManager::CurrentRoundId());
}

Task<> RemovePlayer(int64_t userId)
{
    auto const game = GameManager::Current();
    auto const player = game->GetPlayer(userId);
    // Leaves without a message, unlike RemoveGroup. The null check has to stand first, as the
    // player is dereferenced below.
    if (!player || PlaysForHandicap(userId) || game->Competition.IsJoined(userId))
        co_return;
    ChangeQuestion question{.Headline = Get("RemoveGroupPlayer_ConfirmPopup_Title"),
        .Text = player->IsTemporary ? Get("Remove_TempPlayer_Confirm_Text") : "",
        .Removed = {userId}};
    // Holds the player by pointer, so the id can still be read when the edit runs after the
    // question.
    auto const remove = [player](GameEvent& game, EventRoundPtr const&) { game.DeletePlayer(player->UserId); };
    co_await ChangeRound(remove, std::move(question));
}

}
