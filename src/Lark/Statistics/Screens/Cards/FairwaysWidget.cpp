#include "Lark/Base/Services.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Screens/Cards/StatsWidgetBase.h"
#include "Lark/Statistics/Screens/FairwayDiagram.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <cstdint>
#include <vector>

namespace Lark::Statistics {

using namespace Stage;

// Where the tee shots went, what that did to the score, and the longest drive.
class FairwaysWidget final : public StatsWidgetBase {
public:
    static MemberTable const& Members();

private:
    bool HasData(StatsObject const& record) const override;
    void Fill(StatsObject const& record) override;
    void OnClick_OpenLongestDriveGame();

    Handle<FairwayDiagram> _diagram;
    Handle<Label> _scoreWithHit;
    Handle<Label> _scoreWithMiss;
    Handle<Label> _longestDrive;
    Handle<Node> _longestDriveLink;
    int64_t _longestDriveRoundId = 0;
};

static std::vector<float> TeeShots(StatsObject const& record)
{
    return Amounts({record.FairwayMissLefts, record.FairwayHits, record.FairwayMissRights});
}

bool FairwaysWidget::HasData(StatsObject const& record) const { return IsAnyPositive(TeeShots(record)); }

void FairwaysWidget::Fill(StatsObject const& record)
{
    auto const shots = TeeShots(record);
    if (IsAnyPositive(shots))
        _diagram->SetValues(shots[0], shots[1], shots[2], {});
    else
        _diagram->SetEmpty();
    auto const missing = IsAnyPositive(shots) ? "±0.00" : EmptyStatString;
    _scoreWithHit->SetText(StatText(record.FairwayHitToPar, ToParFormat, missing));
    _scoreWithMiss->SetText(StatText(record.FairwayMissToPar, ToParFormat, missing));

    bool const hasDrive = record.LongestDrive > 0;
    auto const& units = Services::Need<Shell::CurrentUser>().Units;
    _longestDrive->SetText(hasDrive ? units.DistanceToYardsOrMeters(*record.LongestDrive) : EmptyStatString);
    bool const hasLink = hasDrive && Data().Stats && Data().DataType != StatsDataType::Round;
    _longestDriveRoundId = hasLink ? record.LongestDrive_RoundId.value_or(0) : 0;
    _longestDriveLink->SetActive(_longestDriveRoundId > 0);
}

void FairwaysWidget::OnClick_OpenLongestDriveGame()
{
    if (_longestDriveRoundId > 0)
        OpenRound(_longestDriveRoundId);
}

MemberTable const& FairwaysWidget::Members()
{
    static auto const table = MemberTable::Of<FairwaysWidget, StatsWidgetBase>({
        Field<&FairwaysWidget::_diagram>(),
        Field<&FairwaysWidget::_scoreWithHit>(),
        Field<&FairwaysWidget::_scoreWithMiss>(),
        Field<&FairwaysWidget::_longestDrive>(),
        Field<&FairwaysWidget::_longestDriveLink>(),
        Handler<&FairwaysWidget::OnClick_OpenLongestDriveGame>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FairwaysWidget>("FairwaysWidget");

}
