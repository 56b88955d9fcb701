#include "Core/Format.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Layout/IHomeWidget.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Model/HandicapGoal.h"
#include "Lark/Statistics/Model/UserMilestone.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Arc.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <cstdint>

namespace Lark::Statistics {

using namespace Stage;
using Texts::ScriptLocalization::Get;

// The home page's way into the statistics: the goal's progress, and the average of the last 20 rounds.
class LandingPageStatisticsWidget final : public Component, public Controls::IHomeWidget {
public:
    static MemberTable const& Members();

private:
    void Load(int64_t userId, bool forceRefresh) override;
    void Setup(Api::UserObjectPtr const& user) override;
    void Reset() override;

    Task<> LoadGoal(Api::UserObjectPtr user);
    Task<> LoadScore(int64_t userId, bool forceRefresh);
    void ShowGoal(UserMilestonePtr const& goal, float hcp);

    Handle<Arc> _fillGauge;
    Handle<Label> _progressValue;
    Handle<Node> _completedState;
    Handle<Label> _goal;
    Handle<Label> _score;
    Handle<Media::UserAvatar> _compareAvatar;
    LatestLoad _goalLoad{this, LatestLoad::Until::Released}; // Coming back soon loads nothing.
    LatestLoad _scoreLoad{this, LatestLoad::Until::Released};
};

void LandingPageStatisticsWidget::Load(int64_t userId, bool forceRefresh)
{
    TaskUtils::Forget(LoadScore(userId, forceRefresh));
    Setup(Shell::SignedInUser());
}

void LandingPageStatisticsWidget::Setup(Api::UserObjectPtr const& user)
{
    if (!user)
        return;
    _compareAvatar->Setup(user);
    TaskUtils::Forget(LoadGoal(user));
}

void LandingPageStatisticsWidget::Reset()
{
    _goalLoad.Cancel();
    _scoreLoad.Cancel();
    ShowGoal(nullptr, 0);
    _score->SetText(EmptyStatString);
    _compareAvatar->Clear();
}

Task<> LandingPageStatisticsWidget::LoadGoal(Api::UserObjectPtr user)
{
    auto const goal =
        co_await _goalLoad.Only(Services::Need<MilestoneAPI>().GetUserMilestone(user->UserId, MilestoneTypes::HcpGoal));
    if (!goal.HasError())
        ShowGoal(goal.Value(), user->Hcp);
}

void LandingPageStatisticsWidget::ShowGoal(UserMilestonePtr const& goal, float hcp)
{
    bool const hasGoal = goal && goal->CustomTargetValue;
    bool const isAchieved = hasGoal && goal->IsTargetAchieved();
    float const progress = isAchieved ? 1 : hasGoal ? std::clamp(HandicapGoal::Progress(*goal, hcp), 0.f, 1.f) : 0;
    _fillGauge->SetFillAmount(progress);
    _completedState->SetActive(isAchieved);
    _progressValue->SetText(isAchieved ? "" : hasGoal ? Format::Number(progress, "0%") : EmptyStatString);
    _goal->SetText(hasGoal ? Get("Goal") + " " + HcpText(goal->CustomTargetValue) : Get("Stats_Goals_Set"));
}

Task<> LandingPageStatisticsWidget::LoadScore(int64_t userId, bool forceRefresh)
{
    auto const fetch = StatsAPI::FetchUserStatsById(userId, {.Rounds = 20}, forceRefresh);
    auto const stats = co_await _scoreLoad.Only(fetch);
    if (!stats.HasError())
        _score->SetText(StatText(RecordOf(stats.Value()).StrokesPerRound, "N1"));
}

MemberTable const& LandingPageStatisticsWidget::Members()
{
    static auto const table = MemberTable::Of<LandingPageStatisticsWidget>({
        Field<&LandingPageStatisticsWidget::_fillGauge>(),
        Field<&LandingPageStatisticsWidget::_progressValue>(),
        Field<&LandingPageStatisticsWidget::_completedState>(),
        Field<&LandingPageStatisticsWidget::_goal>(),
        Field<&LandingPageStatisticsWidget::_score>(),
        Field<&LandingPageStatisticsWidget::_compareAvatar>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<LandingPageStatisticsWidget>("LandingPageStatisticsWidget");

}
