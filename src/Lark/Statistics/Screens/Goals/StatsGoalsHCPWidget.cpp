#include "Lark/Statistics/Screens/Goals/StatsGoalsHCPWidget.h"

#include "Core/CollectionExtensions.h"
#include "Core/Format.h"
#include "Lark/Controls/Charts/PieChart.h"
#include "Lark/Statistics/Model/HandicapGoal.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>

namespace Lark::Statistics {

using namespace Stage;
using Texts::ScriptLocalization::Get;

static char const* MotivationTerm(float progress)
{
    bool const isFirst = CollectionExtensions::RandomNumbers()() % 2 == 0;
    if (progress > 0.75f)
        return "Stats_Goals_Motivational_Above75_1";
    if (progress > 0.5f)
        return isFirst ? "Stats_Goals_Motivational_Above50_1" : "Stats_Goals_Motivational_Above50_2";
    if (progress > 0.25f)
        return isFirst ? "Stats_Goals_Motivational_Above25_1" : "Stats_Goals_Motivational_Above25_2";
    if (progress > 0.01f)
        return isFirst ? "Stats_Goals_Motivational_Above0_1" : "Stats_Goals_Motivational_Above0_2";
    if (progress >= 0)
        return "Stats_Goals_Motivational_NoProgress_1";
    return progress >= -0.5f ? "Stats_Goals_Motivational_Worse_1" : "Stats_Goals_Motivational_Worse_2";
}

void StatsGoalsHCPWidget::Setup(UserMilestone const& goal, float currentHcp)
{
    bool const isReached = goal.IsCompleted() || goal.IsTargetAchieved();
    float const progress = HandicapGoal::Progress(goal, currentHcp);
    float const now = isReached ? 1 : std::clamp(progress, 0.f, 1.f);
    float const best = std::clamp(HandicapGoal::Progress(goal, goal.BestProgress.value_or(currentHcp)), now, 1.f);
    _pieChart->SetValues({now, best - now, 1 - best});
    _chartValue->SetText(Format::Text("{0:N0}%", now * 100));
    _chartCaption->SetText(Get("Stats_Goals_To", "to {0}", HcpText(goal.CustomTargetValue)));
    _startText->SetText(HcpText(goal.StartProgress));
    _currentText->SetText(HcpText(currentHcp));
    _bestText->SetText(HcpText(goal.BestProgress));
    _goalText->SetText(HcpText(goal.CustomTargetValue));
    _flavorText->SetTerm(isReached ? "Stats_Goals_Motivational_Achieved_1" : MotivationTerm(progress));
    _newGoalButton->SetActive(isReached);
}

MemberTable const& StatsGoalsHCPWidget::Members()
{
    static auto const table = MemberTable::Of<StatsGoalsHCPWidget>({
        Field<&StatsGoalsHCPWidget::_pieChart>(),
        Field<&StatsGoalsHCPWidget::_chartValue>(),
        Field<&StatsGoalsHCPWidget::_chartCaption>(),
        Field<&StatsGoalsHCPWidget::_startText>(),
        Field<&StatsGoalsHCPWidget::_currentText>(),
        Field<&StatsGoalsHCPWidget::_bestText>(),
        Field<&StatsGoalsHCPWidget::_goalText>(),
        Field<&StatsGoalsHCPWidget::_flavorText>(),
        Field<&StatsGoalsHCPWidget::_newGoalButton>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatsGoalsHCPWidget>("StatsGoalsHCPWidget");

}
