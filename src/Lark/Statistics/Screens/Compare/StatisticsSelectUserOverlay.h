#pragma once

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Lark/Controls/Overlays/SheetOverlay.h"
#include "Stage/LatestLoad.h"

#include <functional>

namespace Lark::Controls {
class ItemList;
}

namespace Lark::Play {
class SelectPlayerElement;
}

namespace Lark::Stage {
class InputField;
}

namespace Lark::Statistics {

// Chooses the user or one of their friends.
class StatisticsSelectUserOverlay final : public Controls::SheetOverlay {
public:
    static MemberTable const& Members();

    static void Open(std::function<void(Api::UserObjectPtr const&)> onPlayerSelected);

private:
    Task<> FetchFriends();
    void FilterList();
    void PlayerSelected(Api::UserObjectPtr const& user);
    void OnClick_AddFriends();

    Handle<Controls::ItemList> _list;
    Handle<Stage::InputField> _search;
    Handle<Play::SelectPlayerElement> _playerElement;
    Handle<Stage::Node> _addFriendsElement;
    Social::CommunityListPtr _community; // Null until it has come.
    std::function<void(Api::UserObjectPtr const&)> _onPlayerSelected;
    Stage::LatestLoad _load{this};
};

}
