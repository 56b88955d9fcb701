/*
 * Shows where one record's tee shots went, the score after a hit and after a miss, and the longest
 * drive. The base class asks HasData and then calls Fill, and both read the same three counts
 * through TeeShots. Fill also keeps the id of the longest drive's round, which decides whether the
 * link shows and is what a click on it opens.
 */
#include "Lark/Statistics/Screens/Cards/FairwaysWidget.h"

#include "Lark/Base/Services.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Lark/Statistics/Screens/FairwayDiagram.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;

// The order left, hit, right is a contract with Fill, which hands the elements to the diagram by
// index.
static std::vector<float> TeeShots(StatsObject const& record)
{
    return Amounts({record.FairwayMissLefts, record.FairwayHits, record.FairwayMissRights});
}

void FairwaysWidget::SetPar3ElementsState(bool isPar3)
{
    // Reset runs through Fill with no data, which also turns the link off and sets the kept round
    // id to 0.
    Reset();
    for (auto const& figure : _figures)
        figure->SetActive(!isPar3);
    _par3Element->SetActive(isPar3);
}

bool FairwaysWidget::HasData(StatsObject const& record) const { return IsAnyPositive(TeeShots(record)); }

void FairwaysWidget::Fill(StatsObject const& record)
{
    auto const shots = TeeShots(record);
    if (IsAnyPositive(shots))
        _diagram->SetValues(shots[0], shots[1], shots[2], {});
    else
        _diagram->SetEmpty();
    // With shots but no score for one outcome, that label reads "±0.00"; without any shots it gets
    // the empty text instead.
    auto const missing = IsAnyPositive(shots) ? "±0.00" : EmptyStatString;
    _scoreWithHit->SetText(StatText(record.FairwayHitToPar, ToParFormat, missing));
    _scoreWithMiss->SetText(StatText(record.FairwayMissToPar, ToParFormat, missing));

    // A missing drive compares as less than 0, so the dereference below is reached only with a
    // value.
    bool const hasDrive = record.LongestDrive > 0;
    auto const& units = Services::Need<Shell::CurrentUser>().Units;
    _longestDrive->SetText(hasDrive ? units.DistanceToYardsOrMeters(*record.LongestDrive) : EmptyStatString);
    // A card that was given a bare record has no list, and one for a single round needs no way to
    // a round, so neither gets a link.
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
        Field<&FairwaysWidget::_figures>(),
        Field<&FairwaysWidget::_par3Element>(),
        Handler<&FairwaysWidget::OnClick_OpenLongestDriveGame>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FairwaysWidget>("FairwaysWidget");

}
