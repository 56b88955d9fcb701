#include "Lark/Statistics/Screens/Widgets/FriendsWidget.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/GameSession/Services/LeaderboardsAPI.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Statistics/Screens/Compare/FriendStatRow.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Lark::Statistics {

using namespace Stage;
using Shell::PopupManager;
using Texts::ScriptLocalization::Get;

Task<> FriendsWidget::Setup(int64_t userId)
{
    if (std::exchange(_lastUserId, userId) != userId)
        Reset();
    auto const rankings = co_await _load.Only(GameSession::LeaderboardsAPI::ForCommunityByUserId(userId));
    if (rankings.HasError()) {
        rankings.Error()->DebugLog("FriendsWidget::Setup: ");
        Analytics::LogError(rankings.Error());
        Reset();
        co_return ShowNotice("FriendsWidget_Failed");
    }
    _rankings = rankings.Value();
    PopulateLeaderboard();
}

void FriendsWidget::Reset()
{
    _rankings = {};
    _ranking = RoundsTogether;
    _favoritesOnly = false;
    PopulateLeaderboard();
    ShowNotice({});
}

void FriendsWidget::ShowNotice(std::string_view term)
{
    _notice->GetNode()->SetActive(!term.empty());
    _notice->SetTerm(term);
}

void FriendsWidget::PopulateLeaderboard()
{
    _leaderboardValueTitle->SetTerm(FriendsRankings.at(_ranking).Term);
    _groupTitle->SetTerm(_favoritesOnly ? "Favorites" : "Everyone");
    PoolingSystem::ReleaseChildren(_leaderboard.Get());
    if (!_rankings)
        return;

    std::vector<GameSession::Leaderboard::Entry> entries;
    if (auto const all = _rankings->GetEntriesByType(FriendsRankings[_ranking].Type))
        entries = *all;
    if (_favoritesOnly)
        std::erase_if(entries,
            [](auto const& entry) { return !FriendStatRow::IsOwn(entry) && !(entry.User && entry.User->IsFavorite); });
    constexpr int limit = 5;
    bool const isAmongFirst = std::ranges::find_if(entries, FriendStatRow::IsOwn) - entries.begin() < limit;
    entries.resize(std::min<size_t>(entries.size(), isAmongFirst ? limit : limit + 1));

    ShowNotice(entries.empty() ? "Stats_Leaderboard_NoStats" : "");
    for (auto const& entry : entries)
        PoolingExtensions::AddChildren(_leaderboard.Get(), _leaderboardElement->GetNode())
            ->GetComponent<FriendStatRow>()
            ->Setup(entry);
}

void FriendsWidget::OnClick_SelectRanking()
{
    OpenRankingMenu(this, _ranking, [this](size_t ranking) {
        _ranking = ranking;
        PopulateLeaderboard();
    });
}

void FriendsWidget::OnClick_SelectGroup()
{
    auto const choose = [this](int index) {
        _favoritesOnly = index == 1;
        PopulateLeaderboard();
    };
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<Controls::PickerString>("UI/Elements/PickerString")
        ->SetupForOrder(
            Get("Friends"), {Get("Everyone"), Get("Favorites")}, choose, /*subtitle=*/{}, _favoritesOnly ? 1 : 0);
}

void FriendsWidget::OnClick_Info()
{
    TaskUtils::Forget(
        PopupManager::Ok(Get("FriendLeaderboardWidgetInfoTitle"), Get("FriendLeaderboardWidgetInfoContent")));
}

MemberTable const& FriendsWidget::Members()
{
    static auto const table = MemberTable::Of<FriendsWidget>({
        Field<&FriendsWidget::_leaderboardValueTitle>(),
        Field<&FriendsWidget::_groupTitle>(),
        Field<&FriendsWidget::_leaderboard>(),
        Field<&FriendsWidget::_leaderboardElement>(),
        Field<&FriendsWidget::_notice>(),
        Handler<&FriendsWidget::OnClick_SelectRanking>(),
        Handler<&FriendsWidget::OnClick_SelectGroup>(),
        Handler<&FriendsWidget::OnClick_Info>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FriendsWidget>("FriendsWidget");

}
