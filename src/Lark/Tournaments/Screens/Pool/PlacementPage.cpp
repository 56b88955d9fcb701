/*
 * Lays out a page with a list of rows and a pool panel that covers the list's lower part. Reset
 * brings the layout back to its opening state, after which the callers fill in title, rows and
 * players. The pool's visible height changes when it is toggled, opened or hidden, and each of
 * these paths ends in recomputing the list's bottom padding. The page size chosen in Reset decides
 * how the players are split.
 */
#include "Lark/Tournaments/Screens/Pool/PlacementPage.h"

#include <algorithm>

#include "Core/Format.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Tournaments/Screens/Pool/PlayerTiles.h"
#include "Lark/Tournaments/Screens/Pool/PoolPanel.h"
#include "Lark/Tournaments/Screens/Pool/RowStrip.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

namespace {

constexpr float DefaultContentAnchor = -155;
constexpr float RoundLockedContentAnchor = -405;
constexpr float ThirdRowHeight = 240;
constexpr float ListEndPadding = 32;
constexpr float ScrollMilliseconds = 5000;

}

void PlacementPage::OnCreate()
{
    _toggles = _pool->OnToggled.Add([this](bool) { KeepListClearOfPool(); });
}

void PlacementPage::Reset(bool isEditing, bool showLockNotice)
{
    bool const isTall = Shell::DisplayManager::IsTallDevice();
    _playersPerPage = isTall ? 6 : 4;
    _pool->GetNode()->SetActive(isEditing);
    _pool->SetOpen(false, /*skipAnimation=*/true);
    // With the default height a short device gets 770, and a tall one 770 + 240 = 1010 for the
    // third row.
    _pool->SetHeight(_shortDeviceHeight + (isTall ? ThirdRowHeight : 0));
    _poolPages->ShowFirstPage();
    _settingsButton->SetActive(isEditing);
    _roundLockNotification->SetActive(showLockNotice);
    _list->GetNode()->SetOffsetMax({0, showLockNotice ? RoundLockedContentAnchor : DefaultContentAnchor});
    ShowActions(false);
    SetPoolInfo("");
    // Last, since the padding depends on the pool's activity, height and open state set above.
    KeepListClearOfPool();
}

void PlacementPage::SetTitle(std::string const& text, int count)
{
    _title->SetText(Format::Text("{0} ({1})", text, count));
}

void PlacementPage::ShowRows(Controls::RowList rows) { _list->Show(std::move(rows)); }

void PlacementPage::ScrollToRow(int index) { _list->Scroll().ScrollToListItem(index, 0, ScrollMilliseconds); }

void PlacementPage::ShowActions(bool isShown)
{
    _actionsMenu->SetActive(isShown);
    _pool->RestrictDragging(isShown);
}

void PlacementPage::ShowPlayers(std::vector<Game::PlayerPtr> players, Placement const& placement)
{
    // Rounds up: 9 players at 4 a page give (9 + 3) / 4 = 3 pages, and no players give none.
    int const pageCount = (int(players.size()) + _playersPerPage - 1) / _playersPerPage;
    _poolPages->Show<PlayerTiles>(pageCount,
        [pool = InPoolOrder(std::move(players)), size = size_t(_playersPerPage), placement](
            PlayerTiles& tiles, int page) {
            // The last page may be short: page 2 of 9 players starts at index 8 and takes min(4,
            // 1) = 1. The lambda owns the sorted players and a copy of the placement, so pages can
            // be drawn after ShowPlayers returns.
            auto const rest = std::span(pool).subspan(size_t(page) * size);
            tiles.Setup(rest.first(std::min(size, rest.size())), placement);
        });
}

void PlacementPage::SetPoolInfo(std::string_view term)
{
    _poolInfo->GetNode()->SetActive(!term.empty());
    if (!term.empty())
        _poolInfo->SetTerm(std::string(term));
}

void PlacementPage::SetPoolOpen(bool isOpen)
{
    if (isOpen == _pool->IsOpen())
        return;
    _pool->SetOpen(isOpen);
    KeepListClearOfPool();
}

// The list goes on beneath the pool, and scrolls until its last row is above it.
void PlacementPage::KeepListClearOfPool()
{
    // A hidden pool adds nothing, so only the 32 of end padding remain below the last row.
    _list->GetComponent<Controls::ListScrollRect>()->Padding.Bottom =
        ListEndPadding + (_pool->GetNode()->IsSelfActive() ? _pool->VisibleHeight() : 0);
    _list->UpdateRows();
}

MemberTable const& PlacementPage::Members()
{
    static auto const table = MemberTable::Of<PlacementPage>({
        Field<&PlacementPage::_title>(),
        Field<&PlacementPage::_settingsButton>(),
        Field<&PlacementPage::_roundLockNotification>(),
        Field<&PlacementPage::_list>(),
        Field<&PlacementPage::_pool>(),
        Field<&PlacementPage::_poolPages>(),
        Field<&PlacementPage::_poolInfo>(),
        Field<&PlacementPage::_actionsMenu>(),
        Field<&PlacementPage::_shortDeviceHeight>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlacementPage>("PlacementPage");

}
