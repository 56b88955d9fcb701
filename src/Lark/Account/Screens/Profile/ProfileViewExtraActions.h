#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Overlays/Menus/ButtonListButtonConfig.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class BottomMenuOverlay;

}

namespace Lark::Account {

// The menu of actions on another golfer: friendship, following, favourites, reporting and blocking. It stays open, and
// its rows follow each change.
class ProfileViewExtraActions final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Open(Api::UserObjectPtr user, std::function<void()> onChanged = {}, std::string title = {});

private:
    using Rows = std::vector<Controls::ButtonListButtonConfig>;

    Rows BuildRows();
    void AddFriendRows(Rows& rows);
    void AddRow(Rows& rows, Controls::ButtonListType type, Social::RelationshipAction action);
    void RefreshRows();

    Task<> Run(Social::RelationshipAction action);
    void Report();

    bool _hideFavoriteRelated = false;
    bool _hideFriendRelated = false;
    bool _allowSpecialUserFriendRequest = false;
    bool _hideFollowRelated = false;
    bool _hideReportRelated = false;
    bool _hideBlockRelated = false;

    Api::UserObjectPtr _user;
    std::function<void()> _onChanged;
    std::string _title;
    Handle<Controls::BottomMenuOverlay> _bottomMenuOverlay; // While it is open.
};

}
