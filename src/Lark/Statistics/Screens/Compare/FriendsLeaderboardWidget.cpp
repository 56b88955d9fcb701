/*
 * Loads the rankings of the user's community together and shows one of them at a time. Setup
 * clears the state and starts Load, which stores the result in _rankings and calls
 * PopulateLeaderboard; picking another ranking repeats only that last step. OnLateUpdate then
 * fades a pinned copy of the user's row in or out, by the scroll position and by the _entryCount
 * and _isUnranked that PopulateLeaderboard has left.
 */
#include "Lark/Statistics/Screens/Compare/FriendsLeaderboardWidget.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/GameSession/Services/LeaderboardsAPI.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Statistics/Screens/ChoiceMenu.h"
#include "Lark/Statistics/Screens/Compare/FriendStatRow.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

#include <algorithm>
#include <utility>

namespace Lark::Statistics {

using namespace Stage;
using Texts::ScriptLocalization::Get;

void FriendsLeaderboardWidget::Setup()
{
    _ranking = 0;
    _rankings = {};
    SelectSeason(ServerTime::ThisYear());
    _noFriends->SetActive(false);
    // _rankings is empty here, so this sets the labels and hides the pinned row but leaves the
    // list alone.
    PopulateLeaderboard();
    _leaderboard->ShowLoading();
    TaskUtils::Forget(Load());
}

Task<> FriendsLeaderboardWidget::Load()
{
    auto const userId = Shell::SignedInUserId();
    auto const community = co_await _load.Only(Social::CommunityAPI::UserCommunityByID(userId, /*forceRefresh=*/true));
    // After an error it isn't known whether there are friends, so the hint stays off, and the
    // rankings are still requested.
    _noFriends->SetActive(!community.HasError() && community.Value()->empty());

    auto const rankings = co_await _load.Only(GameSession::LeaderboardsAPI::ForCommunityByUserId(userId));
    if (rankings.HasError()) {
        rankings.Error()->DebugLog("FriendLeaderboardWidget::Setup: ");
        co_return _leaderboard->ShowFailed(rankings.Error());
    }
    _rankings = rankings.Value();
    PopulateLeaderboard();
}

void FriendsLeaderboardWidget::PopulateLeaderboard()
{
    _leaderboardSelection->SetTerm(FriendsRankings.at(_ranking).Term);
    _emptyText->SetTerm(_ranking == RoundsTogether ? "Stats_Leaderboard_NoRounds" : "Stats_Leaderboard_NoStats");
    _entryCount = 0;
    _isUnranked = false;
    // A fade still running would change the alpha again after it is set to 0.
    _fade.Kill();
    _highlightElementDisplayed = false;
    _highLightElementCanvas->SetAlpha(0);
    // A ranking picked during the load stops here. _ranking keeps the choice, and Load shows it
    // once the data is in.
    if (!_rankings)
        return;

    Controls::RowList rows;
    // A row with the user alone, in case the ranking has no entry of theirs. The loop below
    // replaces it if it finds one.
    _highLightElement->Setup({.User = Shell::SignedInUser()});
    if (auto const entries = _rankings->GetEntriesByType(FriendsRankings[_ranking].Type)) {
        _entryCount = entries->size();
        _isUnranked =
            _ranking != RoundsTogether && !entries->empty() && std::ranges::none_of(*entries, FriendStatRow::IsOwn);
        for (auto const& entry : *entries) {
            rows.Add(_leaderboardElement, entry);
            if (FriendStatRow::IsOwn(entry))
                _highLightElement->Setup(entry);
        }
    }
    _leaderboard->Show(std::move(rows));
    _leaderboard->ScrollToStart();
}

bool FriendsLeaderboardWidget::IsOwnRowInSight() const
{
    auto const list = _leaderboard->GetNode();
    // A row counts as in sight while its centre lies within the list, so one that is cut off by
    // less than half still does.
    return std::ranges::any_of(list->GetComponentsInChildren<FriendStatRow>(), [list](FriendStatRow const* row) {
        return row->ShowsOwn() && list->ContainsWorldPoint(row->GetNode()->WorldRect().Center());
    });
}

void FriendsLeaderboardWidget::OnLateUpdate()
{
    // With 5 entries or fewer no search for the row is needed. With 12, the copy is wanted as soon
    // as the user's row scrolls off.
    bool const isNeeded = _isUnranked || (_entryCount > _elementsShown && !IsOwnRowInSight());
    // The exchange stores the new state and returns the old one, so a fade starts only on a change
    // and not at each update.
    if (std::exchange(_highlightElementDisplayed, isNeeded) != isNeeded)
        _fade = Tweens::Fade(_highLightElementCanvas.Get(), isNeeded ? 1 : 0, _fadeDuration);
}

void FriendsLeaderboardWidget::OnClick_OpenLeaderboardSelection()
{
    OpenRankingMenu(this, _ranking, [this](size_t ranking) {
        _ranking = ranking;
        PopulateLeaderboard();
    });
}

// Affects the label and the tick in the season menu. PopulateLeaderboard doesn't read the season.
void FriendsLeaderboardWidget::SelectSeason(int season)
{
    _selectedSeason = season;
    _season->SetText(Format::Text("{0}: {1}", Get("Season"), season));
}

// The rankings come for one season only.
void FriendsLeaderboardWidget::OnClick_OpenSeasonSelection()
{
    int const year = ServerTime::ThisYear();
    ChoiceMenu menu(this);
    menu.Add(std::to_string(year), year == _selectedSeason, [this, year] { SelectSeason(year); });
    menu.Open();
}

// _fadeDuration and _elementsShown aren't in the table, so they keep the defaults of their
// declarations.
MemberTable const& FriendsLeaderboardWidget::Members()
{
    static auto const table = MemberTable::Of<FriendsLeaderboardWidget>({
        Field<&FriendsLeaderboardWidget::_leaderboardSelection>(),
        Field<&FriendsLeaderboardWidget::_season>(),
        Field<&FriendsLeaderboardWidget::_leaderboard>(),
        Field<&FriendsLeaderboardWidget::_leaderboardElement>(),
        Field<&FriendsLeaderboardWidget::_highLightElement>(),
        Field<&FriendsLeaderboardWidget::_highLightElementCanvas>(),
        Field<&FriendsLeaderboardWidget::_noFriends>(),
        Field<&FriendsLeaderboardWidget::_emptyText>(),
        Handler<&FriendsLeaderboardWidget::Load>(),
        Handler<&FriendsLeaderboardWidget::OnClick_OpenLeaderboardSelection>(),
        Handler<&FriendsLeaderboardWidget::OnClick_OpenSeasonSelection>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FriendsLeaderboardWidget>("FriendsLeaderboardWidget");

}
