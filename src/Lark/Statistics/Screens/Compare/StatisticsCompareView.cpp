#include "Lark/Statistics/Screens/Compare/StatisticsCompareView.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Statistics/Screens/Compare/FriendsLeaderboardWidget.h"
#include "Lark/Statistics/Screens/Compare/HandicapGroupComparisonWidget.h"
#include "Lark/Statistics/Screens/Compare/SelectUserElement.h"
#include "Lark/Statistics/Screens/Compare/StatisticsHead2Head.h"
#include "Lark/Statistics/Screens/Compare/StatisticsSelectUserOverlay.h"
#include "Lark/Statistics/Screens/StatsHint.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

#include <array>

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

void StatisticsCompareView::Reset()
{
    PlayerSelected(1, nullptr);
    _scrollMenu->SetPage(Head2Head);
}

void StatisticsCompareView::OnOpen()
{
    _onboarding->TryShowOnboarding();
    Analytics::Log("StatisticsCompareView");
}

Task<> StatisticsCompareView::Load(Api::UserObjectPtr user)
{
    _hcpGroupComparisonWidget->Setup(*user);
    _friendsLeaderboardWidget->Setup();
    PlayerSelected(0, user);
    _state->ShowContent();
    co_return;
}

void StatisticsCompareView::OnMenuScrolled()
{
    constexpr std::array names{"HCPGroup", "Head2Head", "Leaderboard"};
    int const page = _scrollMenu->CurrentPage;
    _tabs.at(size_t(page))->SetIsOnWithoutNotify(true);
    _infoButton->SetActive(page != Head2Head);
    if (std::exchange(_page, page) != page)
        Analytics::Log("StatisticsCompareSubview", {{"Type", names.at(size_t(page))}});
}

void StatisticsCompareView::OnClick_SelectUser(int index)
{
    StatisticsSelectUserOverlay::Open([this, index](Api::UserObjectPtr const& user) { PlayerSelected(index, user); });
}

void StatisticsCompareView::PlayerSelected(int index, Api::UserObjectPtr const& user)
{
    _selections.at(size_t(index))->Setup(user);
    _compareButton->SetInteractable(_selections.at(0)->User() && _selections.at(1)->User());
}

void StatisticsCompareView::OnClick_StartCompare()
{
    StatisticsHead2Head::Open(_selections.at(0)->User(), _selections.at(1)->User());
}

void StatisticsCompareView::OnClick_OpenInfo()
{
    if (_page == HCPGroups)
        TaskUtils::Forget(PopupManager::Ok(Get("Stats_HCPGroupInfo_Title"), Get("Stats_HCPGroupInfo_Text")));
    else
        TaskUtils::Forget(PopupManager::Ok(Get("Stats_Compare_Leaderboard"), Get("Stats_LeaderboardInfo_Text")));
}

MemberTable const& StatisticsCompareView::Members()
{
    static auto const table = MemberTable::Of<StatisticsCompareView, StatisticsSubView>({
        Field<&StatisticsCompareView::_tabs>(),
        Field<&StatisticsCompareView::_scrollMenu>(),
        Field<&StatisticsCompareView::_infoButton>(),
        Field<&StatisticsCompareView::_hcpGroupComparisonWidget>(),
        Field<&StatisticsCompareView::_friendsLeaderboardWidget>(),
        Field<&StatisticsCompareView::_selections>(),
        Field<&StatisticsCompareView::_compareButton>(),
        Handler<&StatisticsCompareView::OnMenuScrolled>(),
        Handler<&StatisticsCompareView::OnClick_Tab>(),
        Handler<&StatisticsCompareView::OnClick_SelectUser>(),
        Handler<&StatisticsCompareView::OnClick_StartCompare>(),
        Handler<&StatisticsCompareView::OnClick_OpenInfo>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsCompareView>("StatisticsCompareView");

}
