#include "Lark/Statistics/Screens/StatisticsSubView.h"

#include "Core/TaskUtils.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Screens/StatsHint.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

#include <utility>

namespace Lark::Statistics {

using namespace Stage;

void StatisticsSubView::Open()
{
    GetNode()->SetActive(true);
    _onboarding->Hide();
    if (std::exchange(_userId, Shell::SignedInUserId()) != Shell::SignedInUserId()) {
        _state->ShowLoading();
        OnUserChanged();
    }
    OnOpen();
    UpdateData();
}

void StatisticsSubView::Close()
{
    LatestLoad::NotifyClosed(GetNode());
    GetNode()->SetActive(false);
}

void StatisticsSubView::UpdateData()
{
    auto const user = Shell::SignedInUser();
    TaskUtils::Forget(user ? Load(user) : LoadUser());
}

Task<> StatisticsSubView::LoadUser()
{
    auto const user = co_await _load.Only(Services::Need<Shell::CurrentUser>().Refresh());
    if (user.HasError() || !user.Value())
        _state->ShowFailed(user.HasError() ? user.Error() : Error::InvalidSession());
    else
        TaskUtils::Forget(Load(user.Value()));
}

MemberTable const& StatisticsSubView::Members()
{
    static auto const table = MemberTable::Of<StatisticsSubView>({
        Field<&StatisticsSubView::_state>(),
        Field<&StatisticsSubView::_onboarding>(),
        Handler<&StatisticsSubView::UpdateData>(),
    });
    return table;
}

}
