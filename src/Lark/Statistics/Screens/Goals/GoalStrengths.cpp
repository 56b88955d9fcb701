#include "Lark/Statistics/Screens/Goals/GoalStrengths.h"

#include "Lark/Statistics/Screens/Charts/StatsGridWidget.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Statistics {

using namespace Stage;

void GoalStrengths::Setup(StatsObject const& record, ComparisonData const& norms)
{
    for (auto const& container : {_strongContainer, _weakContainer, _noValueContainer})
        PoolingSystem::ReleaseChildren(container.Get());
    bool const hasRounds = record.RoundsPlayed > 0;
    if (hasRounds) {
        Place("ScoringAverage", record.StrokesPerRound, norms.StrokesPerRound);
        Place("FairwayHits", record.FairwayHitRate, norms.FairwayHitRate);
        Place("GreenHits", record.GIRRate, norms.GIRRate);
        Place("UpAndDowns", record.UpAndDownRate, norms.UpDowns);
        Place("Putting", record.PuttsPerRound, norms.PuttsPerRound);
        Place("Penalties", record.PenaltiesPerRound, norms.Penalties);
    }
    _noRounds->SetActive(!hasRounds);
    _noStrengths->SetActive(_strongContainer->ChildCount() == 0);
    _noWeaknesses->SetActive(_weakContainer->ChildCount() == 0);
    _rated->SetActive(_strongContainer->ChildCount() + _weakContainer->ChildCount() > 0);
    _unrated->SetActive(_noValueContainer->ChildCount() > 0);
}

void GoalStrengths::Place(std::string_view titleTerm, std::optional<float> value, ComparisonStat const& norm)
{
    auto const& container = !value             ? _noValueContainer
        : norm.IsInputBetterThanTarget(*value) ? _strongContainer
                                               : _weakContainer;
    PoolingExtensions::AddChildren(container.Get(), _gridElementWidget->GetNode())
        ->GetComponent<StatsGridWidget>()
        ->Setup(titleTerm, value, norm);
}

MemberTable const& GoalStrengths::Members()
{
    static auto const table = MemberTable::Of<GoalStrengths>({
        Field<&GoalStrengths::_gridElementWidget>(),
        Field<&GoalStrengths::_strongContainer>(),
        Field<&GoalStrengths::_weakContainer>(),
        Field<&GoalStrengths::_noValueContainer>(),
        Field<&GoalStrengths::_noStrengths>(),
        Field<&GoalStrengths::_noWeaknesses>(),
        Field<&GoalStrengths::_noRounds>(),
        Field<&GoalStrengths::_rated>(),
        Field<&GoalStrengths::_unrated>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<GoalStrengths>("GoalStrengths");

}
