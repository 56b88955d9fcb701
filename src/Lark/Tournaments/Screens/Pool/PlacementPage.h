#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Game/Model/Player.h"
#include "Lark/Tournaments/Screens/Pool/Placement.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

class PoolPanel;
class RowStrip;

// What a PlacementView shows: UI/Tournaments/Pool/Page. A list of teams or groups, and over its foot the pool.
class PlacementPage final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Without editing there is neither a pool nor the settings button.
    void Reset(bool isEditing, bool showLockNotice);
    void SetTitle(std::string const& text, int count);
    void ShowRows(Controls::RowList rows);
    void ScrollToRow(int index);
    void ShowActions(bool isShown); // For the selected item; they cover the pool's title.

    void ShowPlayers(std::vector<Game::PlayerPtr> players, Placement const& placement);
    void SetPoolInfo(std::string_view term); // In the place of the pool's pages; empty for none.
    void SetPoolOpen(bool isOpen);

    Controls::ItemList& List() const { return *_list; }
    PoolPanel& Pool() const { return *_pool; }
    RowStrip& PoolPages() const { return *_poolPages; }

private:
    void OnCreate() override;
    void KeepListClearOfPool();

    Handle<Stage::Label> _title;
    Handle<Stage::Node> _settingsButton;
    Handle<Stage::Node> _roundLockNotification;
    Handle<Controls::ItemList> _list;
    Handle<PoolPanel> _pool;
    Handle<RowStrip> _poolPages;
    Handle<Stage::Label> _poolInfo;
    Handle<Stage::Node> _actionsMenu;
    float _shortDeviceHeight = 770; // Of the pool, with two rows. A tall device has three.

    int _playersPerPage = 4;
    Subscription _toggles;
};

}
