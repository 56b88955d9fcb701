#include <algorithm>
#include <string>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Handicaps/Model/WHSRecords.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Rounds/HCPRoundScoreCard.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

// The card of a round as the federation has it.
class WHSScorecardView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool) override
    {
        TaskUtils::Forget(PopulateUI(context.GetParam("roundid")));
    }
    Task<> PopulateUI(std::string scoreId);
    void Fail(ErrorPtr const& error);
    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<HCPRoundScoreCard> _scorecard;
    Handle<Controls::PageState> _state;
    LatestLoad _load{this};
};

Task<> WHSScorecardView::PopulateUI(std::string scoreId)
{
    auto& manager = Whs().Manager;
    _state->ShowLoading();
    if (!manager.IsLoggedIn())
        co_return _state->ShowEmpty();
    if (!manager.HasData()) {
        if (auto const error = co_await _load.Only(manager.UpdateAllData()))
            co_return Fail(error);
    }
    auto const found = std::ranges::find(manager.RoundHistory(), scoreId, &WHSRound::Id);
    if (found == manager.RoundHistory().end())
        co_return Fail(Error::WHSRoundNotFound());
    auto round = *found;
    if (round.IsPartial) {
        auto const whole = co_await _load.Only(manager.GetRound(scoreId));
        if (whole.HasError())
            co_return Fail(whole.Error());
        round = whole.Value();
    }
    _scorecard->SetData(round);
    _state->ShowContent();
}

void WHSScorecardView::Fail(ErrorPtr const& error)
{
    ReportError(error, "WHSScorecardView::PopulateUI");
    _state->ShowFailed(error);
}

MemberTable const& WHSScorecardView::Members()
{
    static auto const table = MemberTable::Of<WHSScorecardView, ViewBase>({
        Field<&WHSScorecardView::_scorecard>(),
        Field<&WHSScorecardView::_state>(),
        Handler<&WHSScorecardView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSScorecardView>("WHSScorecardView");

}
