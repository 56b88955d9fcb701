#pragma once

#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"

#include <cstdint>
#include <vector>

namespace Lark::Statistics {

class FairwayDiagram;

// Where the tee shots went, what that did to the score, and the longest drive.
class FairwaysWidget final : public StatsWidgetBase {
public:
    static MemberTable const& Members();

    void SetPar3ElementsState(bool isPar3); // Empties the card. On a par 3 it says why it has no figures.

private:
    bool HasData(StatsObject const& record) const override;
    void Fill(StatsObject const& record) override;
    void OnClick_OpenLongestDriveGame();

    Handle<FairwayDiagram> _diagram;
    Handle<Stage::Label> _scoreWithHit;
    Handle<Stage::Label> _scoreWithMiss;
    Handle<Stage::Label> _longestDrive;
    Handle<Stage::Node> _longestDriveLink;
    std::vector<Handle<Stage::Node>> _figures; // All that a par 3 doesn't have.
    Handle<Stage::Node> _par3Element;
    int64_t _longestDriveRoundId = 0;
};

}
