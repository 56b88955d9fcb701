#include "Lark/Statistics/Screens/Compare/StatisticsHead2Head.h"

#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Media/Screens/Share/NodeCapture.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Statistics/Screens/StatText.h"
#include "Lark/Statistics/Screens/StatsHint.h"
#include "Lark/Statistics/Services/StatsAPI.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Statistics {

using namespace Stage;

void StatisticsHead2Head::Open(Api::UserObjectPtr left, Api::UserObjectPtr right)
{
    auto const screen =
        Shell::AppCanvas::Instance()->OpenResourceToView<StatisticsHead2Head>("UI/Statistics/Compare/Head2Head");
    screen->_tab = Head2Head::Tab::Overview;
    screen->_firstTab->SetIsOnWithoutNotify(true);
    screen->_onboarding->Hide();
    screen->_onboarding->TryShowOnboarding();
    screen->UpdateFilter({{std::move(left), {.Rounds = 20}}, {std::move(right), {.Rounds = 20}}});
}

void StatisticsHead2Head::UpdateFilter(std::vector<FilteredPlayer> const& players)
{
    _players = players;
    TaskUtils::Forget(FetchStats());
}

Task<> StatisticsHead2Head::FetchStats()
{
    _stats.clear();
    Populate(*_table, /*animated=*/false);
    _state->ShowLoading();

    std::vector<StatsObject> records;
    for (auto players = _players; auto& player : players) {
        player.Filter.IsForDuel = true;
        auto const stats = co_await _load.Only(StatsAPI::FetchUserStatsById(player.User->UserId, player.Filter));
        if (stats.HasError())
            co_return _state->ShowFailed(stats.Error());
        records.push_back(RecordOf(stats.Value()));
    }
    _stats = std::move(records);
    Populate(*_table, /*animated=*/true);
    _state->ShowContent();
}

void StatisticsHead2Head::Populate(Head2HeadTable& table, bool animated) const
{
    Head2Head::Options const options{
        .ComparesRoundCounts = _players.at(0).Filter.Rounds <= 0 && _players.at(1).Filter.Rounds <= 0,
        .DistanceText =
            [](float meters) { return Services::Need<Shell::CurrentUser>().Units.DistanceToYardsOrMeters(meters); },
    };
    table.SetPlayers(_players);
    table.SetRows(
        _stats.empty() ? std::vector<Head2Head::Row>() : Head2Head::Compare(_tab, _stats[0], _stats[1], options),
        /*showsResult=*/_tab == Head2Head::Tab::Overview, animated);
}

void StatisticsHead2Head::OnClick_Tab(int tab)
{
    _tab = Head2Head::Tab(tab);
    Populate(*_table, /*animated=*/true);
    _scroll->SetVerticalPosition(1);
}

void StatisticsHead2Head::OnClick_OpenfiltersView()
{
    StatsFilterOverlay::Open(_players, [this](auto const& players) { UpdateFilter(players); });
}

TexturePtr StatisticsHead2Head::Capture() const
{
    auto const copy = _captureElement->GetNode();
    copy->SetActive(true);
    Populate(*_captureElement, /*animated=*/false);
    Layout::Rebuild(copy);
    auto const picture = Media::CaptureNode(*copy);
    copy->SetActive(false);
    return picture;
}

void StatisticsHead2Head::OnClick_Share()
{
    if (_stats.empty())
        return;
    if (auto const picture = Capture())
        TaskUtils::Forget(Media::SharingService::Share(/*text=*/"", "statistics", {.Images = {picture}}));
    else
        Log::Warning("CaptureScreen failed, captured texture is null");
}

void StatisticsHead2Head::OnClick_Close() { PoolingSystem::Release(this); }

MemberTable const& StatisticsHead2Head::Members()
{
    static auto const table = MemberTable::Of<StatisticsHead2Head>({
        Field<&StatisticsHead2Head::_table>(),
        Field<&StatisticsHead2Head::_captureElement>(),
        Field<&StatisticsHead2Head::_firstTab>(),
        Field<&StatisticsHead2Head::_scroll>(),
        Field<&StatisticsHead2Head::_state>(),
        Field<&StatisticsHead2Head::_onboarding>(),
        Handler<&StatisticsHead2Head::FetchStats>(),
        Handler<&StatisticsHead2Head::OnClick_Tab>(),
        Handler<&StatisticsHead2Head::OnClick_OpenfiltersView>(),
        Handler<&StatisticsHead2Head::OnClick_Share>(),
        Handler<&StatisticsHead2Head::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsHead2Head>("StatisticsHead2Head");

}
