#pragma once

#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class UIPagingComponent;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Achievements {

class RoundDialWithPercentageText;

// The last page at the head of the list: how many levels are collected, and the golfer's rank.
class AchievementsOverviewElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(FetchAllAchievementsResponse const& all);
    void OnPageChanged();

private:
    Handle<Controls::UIPagingComponent> _pager;
    Handle<Stage::Label> _collectedCountText;
    Handle<Stage::Node> _topRanking;
    Handle<Stage::Label> _topRankingText;
    Handle<Stage::Label> _rankAmongUsersText;
    Handle<RoundDialWithPercentageText> _dialWithPercentageText;

    bool _isOpen = false;
};

}
