#pragma once

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/GameSession/Model/Leaderboard.h"
#include "Lark/Statistics/Model/Head2Head.h"
#include "Lark/Statistics/Screens/StatisticsSubView.h"

#include <vector>

namespace Lark::Stage {
class Button;
class Toggle;
}

namespace Lark::Statistics {

class FriendsLeaderboardWidget;
class HandicapGroupComparisonWidget;
class SelectUserElement;

// The user against a handicap group, against one friend, and among all friends.
class StatisticsCompareView final : public StatisticsSubView {
public:
    static MemberTable const& Members();

    void Reset(); // Forgets the opponent, and returns to the choice of one.

private:
    enum TabName { HCPGroups, Head2Head, Leaderboard };

    void OnOpen() override;
    void OnUserChanged() override { Reset(); }
    Task<> Load(Api::UserObjectPtr user) override;
    void PlayerSelected(int index, Api::UserObjectPtr const& user);

    void OnMenuScrolled();
    void OnClick_Tab(int page) { _scrollMenu->ScrollToPage(page); }
    void OnClick_SelectUser(int index);
    void OnClick_StartCompare();
    void OnClick_OpenInfo();

    std::vector<Handle<Stage::Toggle>> _tabs;
    Handle<Controls::UIPagingComponent> _scrollMenu;
    Handle<Stage::Node> _infoButton;
    Handle<HandicapGroupComparisonWidget> _hcpGroupComparisonWidget;
    Handle<FriendsLeaderboardWidget> _friendsLeaderboardWidget;
    std::vector<Handle<SelectUserElement>> _selections; // Left and right.
    Handle<Stage::Button> _compareButton;
    int _page = Head2Head;
};

}
