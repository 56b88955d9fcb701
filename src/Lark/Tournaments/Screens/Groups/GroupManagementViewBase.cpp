/*
 * Shows the groups of the current round as cards to place players in, and adds, removes and
 * filters groups. Prepare picks the mode, EnsureHolder and GetHolderIds supply the groups to
 * PlacementView, and ShowHolders turns them into rows. Derived views decide through virtual
 * methods when a group is full, what to ask before a removal and how a group is removed. Game and
 * round are fetched from GameManager when needed instead of being kept, because they can change
 * during a question or a refresh.
 */
#include "Lark/Tournaments/Screens/Groups/GroupManagementViewBase.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Groups/EditGroupSizeOverlay.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/Groups/GroupCard.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundTimeConfig.h"
#include "Lark/Tournaments/Services/GroupPlacing.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Controls;
using namespace Game;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;

namespace {

// Asks the manager on each call, so a caller that has waited gets the groups as they are now.
std::vector<RoundGroupPtr> GetGroups() { return GameManager::Current()->GetGroups(GameManager::CurrentRoundId()); }

}

Placement::Mode GroupManagementViewBase::Prepare()
{
    // An opening starts with full groups shown and without anything that GroupPlacing remembers
    // from before.
    _filterFullGroups = false;
    GroupPlacing::Forget();
    // A round whose IsCompleted has no value counts as not completed and can be edited.
    return GameManager::CurrentRound()->IsCompleted.value_or(false) ? Placement::Mode::Locked
                                                                    : Placement::Mode::Editing;
}

void GroupManagementViewBase::OnClose()
{
    PlacementView::OnClose();
    GroupPlacing::Forget();
}

// ---- Showing

void GroupManagementViewBase::EnsureHolder()
{
    // Makes sure of at least one group, so that there is somewhere to place players.
    GroupUtils::EnsureMinGroupCount(*GameManager::Current(), GameManager::CurrentRound(), 1);
}

std::vector<int64_t> GroupManagementViewBase::GetHolderIds() const
{
    std::vector<int64_t> ids;
    for (auto const& group : GetGroups())
        ids.push_back(group->Id());
    return ids;
}

bool GroupManagementViewBase::IsFull(RoundGroup const& group) const
{
    return Setup::GroupLayout::IsFull(*GameManager::CurrentRound(), group);
}

// Editing puts the time settings above the groups and the add button below them. Otherwise the
// cards stand alone.
void GroupManagementViewBase::ShowHolders(RowList& rows)
{
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    auto const groups = GetGroups();
    // The title counts the groups before the filter: with 2 full ones of 5 hidden it still says 5.
    Page().SetTitle(Get("Groups"), int(groups.size()));
    if (IsEditing())
        rows.Add(_timeConfigElement, game, round);
    for (auto const& group : groups) {
        if (_filterFullGroups && IsFull(*group))
            continue;
        // The mark belongs to the card added next, so the two calls must keep this order and stay
        // behind the filter.
        MarkRow(group->Id(), rows);
        rows.Add(_groupElement, game, round, group,
            GroupCard::Options{.Places = GetPlacement(),
                .OnDelete = [this, group] { TaskUtils::Forget(ConfirmAndRemoveGroup(group)); },
                .OnTyping = OnTyping(group->Id())});
    }
    if (IsEditing())
        rows.Add(_addGroupElement);
}

// ---- Placing

GroupManagementViewBase::Place GroupManagementViewBase::GetNextPlace(Place const& place)
{
    auto const group = GameManager::Current()->GetGroupById(place.GroupId);
    auto const round = GameManager::CurrentRound();
    Place const next{.GroupId = place.GroupId, .Order = place.Order + 1};
    // With at most 4 players, order 3 leads on to 4, while order 4 leads to 5, which is out of
    // range and gives an empty place. A group that has gone or is full gives one too.
    if (!group || next.Order > round->MaxPlayersInGroup() || Setup::GroupLayout::IsFull(*round, *group))
        return {};
    auto const entries = group->GetPlayers();
    // Tries just the very next order. If it is taken the search ends, even if a later one is free.
    return std::ranges::find(entries, next.Order, &PlayerRef::Order) == entries.end() ? next : Place();
}

void GroupManagementViewBase::OpenPlayerCard(Play::PlayerCardType type, Place const& place)
{
    auto const game = GameManager::Current();
    Play::PlayerCard::Open({.Type = type,
        .Event = game,
        .Round = GameManager::CurrentRound(),
        .Group = game->GetGroupById(place.GroupId),
        .Player = game->GetPlayer(place.UserId)});
}

// ---- Adding and removing groups

void GroupManagementViewBase::OnClick_AddGroup()
{
    // A click while an earlier group is still being added is reported and adds nothing.
    if (_adding.IsWaiting())
        EventScreens::Report(Error::DuplicateAction(), "GroupManagementViewBase::OnClick_AddGroup");
    else
        TaskUtils::Forget(AddGroup());
}

Task<> GroupManagementViewBase::AddGroup()
{
    constexpr char source[] = "GroupManagementViewBase::OnClick_AddGroup";
    // The group joins the local game at once and the refresh follows. If the refresh fails the
    // error is shown, and the group isn't taken out again here.
    auto const group =
        GroupUtils::AddGroupToRound(*GameManager::Current(), GameManager::CurrentRound(), /*ignoreEvent=*/false);
    if (!group) {
        EventScreens::ShowAndReport(Error::InvalidRound(), source);
        co_return;
    }
    OnGroupAdded(group);
    // The indicator lasts until the coroutine ends, and input is blocked for that long.
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const error = co_await _adding.Only(GameManager::ForceRefreshCurrentGame({.SkipRefreshOnNoSync = true}));
    EventScreens::ShowAndReport(error, source);
    ScrollToLast();
}

Task<bool> GroupManagementViewBase::Ask(Question question)
{
    return _questions.Only(Shell::PopupManager::Confirm(question.Title, question.Text));
}

std::optional<GroupManagementViewBase::Question> GroupManagementViewBase::AskBeforeRemoving(
    RoundGroupPtr const& group) const
{
    // An empty group has no players to lose, so it goes without a question.
    if (group->GetPlayers().empty())
        return std::nullopt;
    return Question{Get("GameSetup_RemoveGroupVerifyTitle"), Get("Groups_RemoveText")};
}

Task<> GroupManagementViewBase::ConfirmAndRemoveGroup(RoundGroupPtr group)
{
    if (ExplainIfOver({.GroupId = group->Id()}))
        co_return;
    // The key is taken before the question and the group is looked up by it afterwards, because
    // the game may by then hold another object for the group, or none.
    Setup::GroupLayout::GroupKey const key(*GameManager::Current(), *group);
    if (auto const question = AskBeforeRemoving(group)) {
        bool const isConfirmed = co_await Ask(*question);
        if (!isConfirmed)
            co_return;
    }
    auto const latest = Setup::GroupActions::Find(key);
    if (!latest || ExplainIfOver({.GroupId = latest->Id()})) // It may have finished during the question.
        co_return;
    RemoveGroup(latest);
    // The start times come after the removal, as they have to be worked out from the groups that
    // remain.
    GameTimeUtils::RecalculateStartTimesForGroups(*GameManager::Current(), GameManager::CurrentRound());
    // An empty place clears the selection, which might still point into the removed group.
    Select({});
}

void GroupManagementViewBase::RemoveGroup(RoundGroupPtr const& group)
{
    GameManager::Current()->DeleteGroup(group, /*keepPlayersInTeam=*/true);
}

Task<bool> GroupManagementViewBase::AskToRemoveAllGroups()
{
    return Ask({Get("Popup_RemoveGroups_Title"), Get("Popup_RemoveGroups_Text")});
}

Task<> GroupManagementViewBase::RemoveAllGroups()
{
    // The search stops at the first group that is over, so one check gives at most one
    // explanation. It fetches the groups anew when it is called.
    auto const isAnyOver = [this] {
        return std::ranges::any_of(
            GetGroups(), [this](RoundGroupPtr const& group) { return ExplainIfOver({.GroupId = group->Id()}); });
    };
    if (isAnyOver())
        co_return;
    bool const isConfirmed = co_await AskToRemoveAllGroups();
    // A group can finish while the question is open, hence the second check. A refusal is tested
    // first and ends the method without an explanation.
    if (!isConfirmed || isAnyOver())
        co_return;
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const error = co_await GameManager::RemoveAllGroups(GameManager::CurrentRound());
    EventScreens::ShowAndReport(error, "GroupManagementViewBase::RemoveAllGroups");
}

void GroupManagementViewBase::OnClick_OpenFilters()
{
    // The derived view hears of the new filter before the refresh, so what it changes in
    // OnFilterToggled is already in place when the rows are built.
    auto const toggleFilter = [this](bool isOn) {
        _filterFullGroups = isOn;
        OnFilterToggled();
        Refresh();
    };
    std::vector buttons{*ButtonListHelper::Get(ButtonListType::HideFullGroups, toggleFilter, _filterFullGroups)};
    // The size can be adjusted only in views that override CanAdjustGroupSize.
    if (CanAdjustGroupSize()) {
        buttons.push_back(*ButtonListHelper::Get(
            ButtonListType::AdjustGroupSize, [](bool) { Setup::EditGroupSizeOverlay::Open(/*onChanged=*/{}); }));
    }
    buttons.push_back(*ButtonListHelper::Get(
        ButtonListType::RemoveAllGroups, [this](bool) { TaskUtils::Forget(RemoveAllGroups()); }));
    BottomMenuOverlay::Open("", /*showCloseButton=*/true, buttons);
}

MemberTable const& GroupManagementViewBase::Members()
{
    static auto const table = MemberTable::Of<GroupManagementViewBase, PlacementView>({
        Field<&GroupManagementViewBase::_timeConfigElement>(),
        Field<&GroupManagementViewBase::_groupElement>(),
        Field<&GroupManagementViewBase::_addGroupElement>(),
        Handler<&GroupManagementViewBase::OnClick_AddGroup>(),
    });
    return table;
}

}
