#pragma once

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Statistics/Model/Head2Head.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Screens/Compare/Head2HeadTable.h"
#include "Lark/Statistics/Screens/Filter/StatsFilterOverlay.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/LatestLoad.h"

#include <vector>

namespace Lark::Controls {
class PageState;
}

namespace Lark::Stage {
class ScrollView;
class Toggle;
}

namespace Lark::Statistics {

class StatsHint;

// Compares two golfers, at first over their last 20 rounds.
class StatisticsHead2Head final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open(Api::UserObjectPtr left, Api::UserObjectPtr right);

private:
    void UpdateFilter(std::vector<FilteredPlayer> const& players);
    Task<> FetchStats();
    void Populate(Head2HeadTable& table, bool animated) const;
    Stage::TexturePtr Capture() const; // Null when nothing can be drawn.

    void OnClick_Tab(int tab);
    void OnClick_OpenfiltersView();
    void OnClick_Share();
    void OnClick_Close();

    Handle<Head2HeadTable> _table;
    Handle<Head2HeadTable> _captureElement; // A copy beside the screen, as high as its rows. Active only for a share.
    Handle<Stage::Toggle> _firstTab;
    Handle<Stage::ScrollView> _scroll;
    Handle<Controls::PageState> _state;
    Handle<StatsHint> _onboarding;

    std::vector<FilteredPlayer> _players;
    std::vector<StatsObject> _stats; // Of both, or empty.
    Head2Head::Tab _tab = Head2Head::Tab::Overview;
    Stage::LatestLoad _load{this};
};

}
