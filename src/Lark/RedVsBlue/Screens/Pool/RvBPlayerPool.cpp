/*
 * Keeps its own list of players and rebuilds the sheet's rows from it. Every row gets the caller's
 * callback for the start of a move and one of the pool's own for the end. When a move ends, the
 * player is dropped from the list and the rows are built again, and once nobody is left the caller
 * is told.
 */
#include "Lark/RedVsBlue/Screens/Pool/RvBPlayerPool.h"

#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Tournaments/Screens/Pool/PoolPanel.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

using Game::PlayerPtr;

void RvBPlayerPool::OnCreate()
{
    _toggles = _panel->OnToggled.Add([this](bool isOpen) { OnToggled(isOpen); });
}

void RvBPlayerPool::Setup(std::vector<PlayerPtr> players, RvBPoolPlayerElement::OnMoveBegin onPlayerMoveBegin,
    std::function<void()> onPlayerPoolEmpty)
{
    _playerPool = std::move(players);
    _onPlayerMoveBegin = std::move(onPlayerMoveBegin);
    _onPlayerPoolEmpty = std::move(onPlayerPoolEmpty);
    ShowPlayers();
    // Starting out empty only closes the sheet; the empty callback is kept for when the last
    // player is removed.
    if (_playerPool.empty())
        Close();
}

void RvBPlayerPool::Open(bool skipAnimation) { _panel->SetOpen(true, skipAnimation); }
void RvBPlayerPool::Close(bool skipAnimation) { _panel->SetOpen(false, skipAnimation); }
bool RvBPlayerPool::IsOpen() const { return _panel->IsOpen(); }

void RvBPlayerPool::OnPlayerRemoved(PlayerPtr const& player)
{
    // Compares user ids, not pointers, so a different object for the same user matches too. If
    // nothing was erased, the rows stay and the empty callback is not called a second time.
    if (std::erase_if(_playerPool, [&](PlayerPtr const& other) { return other->UserId == player->UserId; }) == 0)
        return;
    ShowPlayers();
    if (_playerPool.empty() && _onPlayerPoolEmpty)
        _onPlayerPoolEmpty();
}

void RvBPlayerPool::ShowPlayers()
{
    _panel->SetTitle("PlayerPool", int(_playerPool.size()));
    Controls::RowList rows;
    for (auto const& player : _playerPool) {
        // The end of a move can come late, so the callback tests a Handle to the pool before using
        // it.
        rows.Add(_playerElement, player, _list->GetComponent<Controls::ListScrollRect>(), _onPlayerMoveBegin,
            [self = Handle(this)](PlayerPtr const& moved) {
                if (self)
                    self->OnPlayerRemoved(moved);
            });
    }
    _list->Show(std::move(rows));
}

MemberTable const& RvBPlayerPool::Members()
{
    static auto const table = MemberTable::Of<RvBPlayerPool>({
        Field<&RvBPlayerPool::_panel>(),
        Field<&RvBPlayerPool::_list>(),
        Field<&RvBPlayerPool::_playerElement>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBPlayerPool>("RvBPlayerPool");

}
