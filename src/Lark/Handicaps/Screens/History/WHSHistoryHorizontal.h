#pragma once

#include "Core/Task.h"
#include "Lark/Handicaps/Model/WHSRecords.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {
class ItemList;
}

namespace Lark::Handicaps {

class HCPRoundScoreCard;
class WHSStatRowHorizontal;

// The federation's rounds as a table, turned for a phone on its side. Its back explains the columns.
class WHSHistoryHorizontal final : public Stage::Component {
public:
    static MemberTable const& Members();

    static WHSHistoryHorizontal* Open();
    void RotateView(float degrees); // 90 or -90.
    void CloseOverlay();

private:
    void OnDisable() override;
    void Setup();
    void FlipCard();
    void ToggleInfo();
    Task<> SetupScorecard(WHSRound round);
    void OnClick_CloseScorecard();

    Handle<Stage::Node> _table;
    Handle<Stage::Node> _front;
    Handle<Stage::Node> _back;
    Handle<Controls::ItemList> _list;
    Handle<WHSStatRowHorizontal> _horizontalRowElement;
    Handle<Stage::Node> _divider;
    Handle<Stage::Node> _pointsTitle;
    Handle<Stage::Node> _pccTitle;
    Handle<Stage::Node> _scorecardPage;
    Handle<HCPRoundScoreCard> _scorecard;
    bool _showBack = false;
    Stage::TweenSlot _rotation;
    Stage::TweenSlot _flip;
    Stage::LatestLoad _load{this};
};

}
