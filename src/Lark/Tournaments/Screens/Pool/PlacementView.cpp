/*
 * Runs the two-tap placing for a derived view that supplies the holders, the pool and the actual
 * moves. A tap arrives from the hub in OnElementSelection, which selects, deselects or hands an
 * item and a target to the derived class; Select stores the result and Refresh redraws pool and
 * rows. When the game changes, FollowSelection first checks the selection against the new data,
 * using the holder ids of the last drawing. The hub subscription lasts from opening to OnClose.
 */
#include "Lark/Tournaments/Screens/Pool/PlacementView.h"

#include <algorithm>

#include "Core/Hub.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using namespace Game;
namespace GameManager = GameSession::GameManager;

namespace {

// On another device: the player has been moved, or the free place taken.
bool HasChanged(GroupPlacementData const& place)
{
    // A known player has changed when the group no longer has them or, without a group, when their
    // team differs. A free place has changed when somebody now has its order there.
    // FollowSelection calls this only once it has found the holder among the current ids.
    auto const& game = *GameManager::Current();
    if (auto const player = game.GetPlayer(place.UserId))
        return place.GroupId != 0 ? !game.GetGroupById(place.GroupId)->HasPlayer(place.UserId)
                                  : player->Team.Id != place.TeamId;
    if (auto const group = game.GetGroupById(place.GroupId))
        return std::ranges::count(group->GetPlayers(), place.Order, &PlayerRef::Order) > 0;
    return std::ranges::any_of(
        game.GetPlayersByTeamId(place.TeamId), [&](auto const& player) { return player->Team.Order == place.Order; });
}

}

void PlacementView::OnTournamentOpen(Shell::ViewContext const&, bool isPrevious, GameEventPtr const& game,
    EventRoundPtr const& round, RoundGroupPtr const&)
{
    // Placing players in teams needs no round; the other kinds do.
    if (game->Id() == 0 || (!round && _placement.Of != Placement::Kind::PlayersInTeams)) {
        EventScreens::ShowAndReport(
            game->Id() == 0 ? Error::InvalidGame() : Error::InvalidRound(), "PlacementView::OnOpen");
        Shell::Router::PreviousOrDefault();
        return;
    }
    _isOpen = true;
    _isTyping = false;
    _placement.Selected = {};
    _placement.Is = Prepare();
    _page->Reset(IsEditing(), /*isLocked=*/_placement.Is == Placement::Mode::Locked);
    if (!isPrevious)
        _page->List().ScrollToStart();
    // Dropped first, so that opening again without a close can't leave two handlers for one tap.
    Hub::Unsubscribe<Place>(*this);
    Hub::Subscribe<Place>(*this, [this](Place const& place) { OnElementSelection(place); });
    Refresh();
    // Refresh has just counted who waits; with nobody waiting the pool stays closed.
    _page->SetPoolOpen(_waitingCount > 0);
}

void PlacementView::OnTournamentChanged(GameEventPtr const&, EventRoundPtr const&, RoundGroupPtr const&)
{
    // Before Refresh, which overwrites the holder ids that the old selection is matched against.
    FollowSelection();
    Refresh();
    if (_waitingCount == 0)
        _page->SetPoolOpen(false);
}

void PlacementView::OnClose()
{
    _isOpen = false;
    Hub::Unsubscribe<Place>(*this);
    _page->List().ShowLoading();
}

void PlacementView::OnClick_Close() { Shell::Router::PreviousOrDefault(); }

bool PlacementView::AllowClose() const { return !_placement.HasSelection(); }

void PlacementView::OnBackNavigationRequested() { Select({}); }

void PlacementView::Refresh()
{
    if (!_isOpen || (!GameManager::CurrentRound() && _placement.Of != Placement::Kind::PlayersInTeams))
        return;
    // Before the ids are read, so that a holder made here is among them.
    if (IsEditing())
        EnsureHolder();
    _holderIds = GetHolderIds();
    _waitingCount = IsEditing() ? ShowPool() : 0;
    _page->ShowActions(_placement.Item(_placement.Selected) != 0 && _placement.Holder(_placement.Selected) != 0);
    // While a name is typed the pool and the actions still update but the rows are kept; the flag
    // makes the end of typing draw them.
    _areRowsStale = _isTyping;
    if (_isTyping)
        return;
    Controls::RowList rows;
    _rows.clear();
    ShowHolders(rows);
    _page->ShowRows(std::move(rows));
}

void PlacementView::ScrollTo(int64_t holderId)
{
    if (auto const row = std::ranges::find(_rows, holderId, &std::pair<int64_t, int>::first); row != _rows.end())
        _page->ScrollToRow(row->second);
}

void PlacementView::ScrollToLast()
{
    Refresh();
    if (_isOpen && !_holderIds.empty())
        ScrollTo(_holderIds.back());
}

std::function<void(bool)> PlacementView::OnTyping(int64_t holderId)
{
    return [this, holderId](bool isTyping) {
        _isTyping = isTyping;
        if (isTyping)
            ScrollTo(holderId);
        else if (_areRowsStale)
            Refresh();
    };
}

// ---- The selection

// The server may have given a new team or group its real id, and another phone may have removed or moved what is
// selected, or taken the free place.
void PlacementView::FollowSelection()
{
    // A reference, so the resets below show through it: after one, holder is 0 or HasSelection is
    // false, and the method returns.
    auto const& selected = _placement.Selected;
    if (selected.UserId != 0 && !GameManager::Current()->HasPlayer(selected.UserId))
        _placement.Selected = {};
    auto const holder = _placement.Holder(selected);
    if (_placement.Of == Placement::Kind::TeamsInGroups)
        _placement.Selected = {};
    if (holder == 0 || !_placement.HasSelection())
        return;
    auto const ids = GetHolderIds();
    if (std::ranges::find(ids, holder) != ids.end()) {
        if (HasChanged(selected))
            _placement.Selected = {};
        return;
    }
    // A negative id is matched by position: with {12, -1} drawn and {12, 57} now, holder -1
    // becomes 57. A different count, or an id there that isn't positive, makes the match doubtful,
    // and the selection is dropped.
    auto const position = size_t(std::ranges::find(_holderIds, holder) - _holderIds.begin());
    if (holder < 0 && ids.size() == _holderIds.size() && position < ids.size() && ids[position] > 0)
        _placement.SetHolder(ids[position]);
    else
        _placement.Selected = {};
}

void PlacementView::Select(Place const& place)
{
    // Stored first, because Refresh draws from it and OnSelected can read it through GetPlacement.
    _placement.Selected = place;
    OnSelected(place);
    Refresh();
    if (_placement.Item(place) == 0 && _placement.Holder(place) != 0) {
        _page->SetPoolOpen(true);
        ScrollTo(_placement.Holder(place));
    }
}

void PlacementView::SelectNext(Place const& place)
{
    Select(place);
    if (_waitingCount == 0 && _placement.HasSelection())
        Select({});
}

void PlacementView::OnElementSelection(Place place)
{
    auto const pending = _placement.Selected;
    bool const hasItem = _placement.Item(place) != 0;
    if (!IsEditing()) {
        if (hasItem)
            OpenDetails(place);
        return;
    }
    // An empty place is the message to deselect; without a selection the tap becomes the first of
    // the two.
    if (place == Place() || !_placement.HasSelection())
        return Select(place);
    if (place == pending || _placement.IsBlocked(place))
        return;
    // A free place is waiting: a tapped item goes into it, while a second free place only cancels.
    if (_placement.Item(pending) == 0)
        return hasItem ? Put(place, pending) : Select({});
    // An item is waiting, and any place with a holder is its target, free or occupied. For
    // example, pool player 8 and then free order 2 of group 3 put player 8 there.
    if (_placement.Holder(place) != 0)
        return Put(pending, place);

    // The second tap was in the pool.
    if (_placement.Holder(pending) == 0)
        Select(place);
    else if (_placement.Of == Placement::Kind::TeamsInGroups)
        Select({});
}

void PlacementView::Put(Place const& source, Place const& target)
{
    // At most one notice shows, as the second check is skipped once the first has stopped the
    // move.
    if (!ExplainIfOver(source) && !ExplainIfOver(target))
        HandleManagementAction(source, target);
}

bool PlacementView::ExplainIfOver(Place const& place)
{
    auto const game = GameManager::Current();
    auto const group = game->GetGroupById(place.GroupId);
    if (!group || !PlayedGroups::IsOver(*game, *group))
        return false;
    Shell::PopupManager::Ok(
        Texts::ScriptLocalization::Get("Groups_PlayedTitle"), Texts::ScriptLocalization::Get("Groups_PlayedText"));
    Select({});
    return true;
}

bool PlacementView::ExplainIfLeft(Place const& place)
{
    auto const game = GameManager::Current();
    auto const group = game->GetGroupById(place.GroupId);
    // Holds back only a player who has left and whose place the group keeps. Put doesn't ask this;
    // only the way back to the pool does.
    if (!group || !PlayedGroups::HasLeft(*game, place.UserId) || !PlayedGroups::KeepsPlace(*game, *group, place.UserId))
        return false;
    auto const name = Texts::Outside(game->GetPlayer(place.UserId)->FirstName);
    Shell::PopupManager::Ok(Texts::ScriptLocalization::Get("Groups_LeftTitle", "", name),
        Texts::ScriptLocalization::Get("Groups_LeftText", "", name));
    Select({});
    return true;
}

void PlacementView::OnClick_MoveBackToPool()
{
    auto const selected = _placement.Selected;
    if (_placement.Holder(selected) != 0 && !ExplainIfOver(selected) && !ExplainIfLeft(selected))
        MoveBackToPool(selected);
}

void PlacementView::OnClick_OpenDetails()
{
    // Copied before Select({}) empties it.
    auto const selected = _placement.Selected;
    Select({});
    OpenDetails(selected);
}

MemberTable const& PlacementView::Members()
{
    static auto const table = MemberTable::Of<PlacementView, MultiroundViewLayer>({
        Field<&PlacementView::_page>(),
        Handler<&PlacementView::OnClick_OpenFilters>(),
        Handler<&PlacementView::OnClick_Close>(),
        Handler<&PlacementView::OnClick_MoveBackToPool>(),
        Handler<&PlacementView::OnClick_OpenDetails>(),
    });
    return table;
}

}
