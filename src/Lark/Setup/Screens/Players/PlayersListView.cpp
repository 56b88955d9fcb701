/*
 * Shows a plain list of players that another screen has left in the MemoryCache. On opening it
 * takes them, sorts them and builds a row for each; with nobody to show it goes straight back.
 */
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Setup/Screens/Players/GamePlayersWidget.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

// All players of a game. The opener leaves a std::vector<PlayerPtr> in the MemoryCache, under the route's key.
class PlayersListView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<PlayersListView, ViewBase>({
            Field<&PlayersListView::_list>(),
            Field<&PlayersListView::_playerObject>(),
            Handler<&PlayersListView::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool) override
    {
        // Without an entry under the key, _players keeps what an earlier opening of this view
        // loaded, and the list is not scrolled.
        if (auto const& key = context.GetParam("datakey"); Storage::MemoryCache::Has(key)) {
            _players = SortForList(Storage::MemoryCache::Consume<std::vector<Game::PlayerPtr>>(key));
            _list->ScrollToStart();
        }
        // This must come before the rows are built, and the return keeps an empty list from being
        // shown while the router leaves.
        if (_players.empty()) {
            OnClick_Back();
            return;
        }
        Controls::RowList rows;
        // The lambda holds its own copy of the pointer, so the row can be filled later even if
        // _players has changed.
        for (auto const& player : _players)
            rows.AddWith(
                _playerObject, [player](Social::UserElement& row) { row.SetUserData(*player, std::nullopt, ""); });
        _list->Show(std::move(rows));
    }

    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<Controls::ItemList> _list;
    Handle<Social::UserElement> _playerObject;
    std::vector<Game::PlayerPtr> _players;
};

static auto const Registered = Stage::ComponentType::Add<PlayersListView>("PlayersListView");

}
