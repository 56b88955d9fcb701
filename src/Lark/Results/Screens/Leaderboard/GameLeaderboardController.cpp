/*
 * Builds the rows of one list from the leaderboard it holds: a sponsor row first, if there is one,
 * then matches or cards. Init starts over, while Refresh first copies the open states from the old
 * leaderboard to the new one, as they live in the KeepOpen flags of the entries. Rows are handed
 * to the list as callbacks that hold their entry and their index, and this index is what scrolling
 * works with. Delayed scrolls all pass through _scrolling, which Init and Clear cancel.
 */
#include "Lark/Results/Screens/Leaderboard/GameLeaderboardController.h"

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Screens/Standing/RvBScoringWidget.h"
#include "Lark/Results/Screens/Leaderboard/LeaderboardListElement.h"
#include "Lark/Results/Screens/Leaderboard/MatchplayElements.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

#include <algorithm>
#include <set>
#include <utility>

namespace Lark::Results {

using namespace Stage;
using Controls::RowList;
using Game::LeaderboardWrapper;
using Texts::ScriptLocalization::Get;

namespace {

constexpr float RowHeight = 200; // At most, without the card.
constexpr int OpeningTime = 300; // Milliseconds, like the next.
constexpr float ScrollTimeLimit = 5000;

// Writes the flag both ways, so two or more entries all end up closed, whatever they held before.
// Players and matches are counted apart: one match opens even if its two players are listed as
// well.
void OpenOnlyCard(LeaderboardWrapper const& leaderboard)
{
    for (auto const& card : leaderboard.Players)
        card->KeepOpen = leaderboard.Players.size() == 1;
    for (auto const& match : leaderboard.MatchUps)
        match->KeepOpen = leaderboard.MatchUps.size() == 1;
}

// Entries are matched by key, not by place, since the order can differ. With 7 open in [5, 7], a
// new [7, 9, 5] gets 7 open and the others closed. Each entry of the target is written, so a new
// one starts closed.
template<typename Entry>
void CopyOpenStates(std::vector<Entry> const& from, std::vector<Entry> const& to, auto keyOf)
{
    // The operand of decltype is not evaluated, so from.front() only gives the type of the key and
    // an empty list does no harm.
    std::set<decltype(keyOf(from.front()))> open;
    for (auto const& entry : from) {
        if (entry->KeepOpen)
            open.insert(keyOf(entry));
    }
    for (auto const& entry : to)
        entry->KeepOpen = open.contains(keyOf(entry));
}

void CopyScorecardOpenStates(LeaderboardWrapper const& from, LeaderboardWrapper const& to)
{
    CopyOpenStates(from.Players, to.Players, [](auto const& card) { return card->PlayerId; });
    // The pair is ordered: 3 against 8 is not found again as 8 against 3 and would come back
    // closed.
    CopyOpenStates(from.MatchUps, to.MatchUps,
        [](auto const& match) { return std::pair(match->LeftPlayerId, match->RightPlayerId); });
}

// An empty list counts as having none.
bool HasNetScores(LeaderboardWrapper const& leaderboard)
{
    return std::ranges::any_of(leaderboard.Players, [](auto const& card) { return card->HasNetScores; });
}

}

void GameLeaderboardController::Init(BoardContext board, Game::LeaderboardWrapperPtr leaderboard)
{
    _scrolling.Cancel();
    // Without an old leaderboard, Refresh sets the open flags afresh instead of copying them and
    // does not compare net scores.
    _leaderboard = nullptr;
    Refresh(std::move(board), std::move(leaderboard));
    _list->ScrollToStart();
}

void GameLeaderboardController::Refresh(BoardContext board, Game::LeaderboardWrapperPtr leaderboard)
{
    if (_leaderboard && leaderboard) {
        // Has to come before the new leaderboard replaces the old one below.
        CopyScorecardOpenStates(*_leaderboard, *leaderboard);
        // Compares with the leaderboard shown last, so the game is asked for once per change and
        // not again while the state stays the same.
        if (HasNetScores(*_leaderboard) != HasNetScores(*leaderboard)) {
            _list->ScrollToStart();
            TaskUtils::Forget(GameSession::GameManager::ForceRefreshCurrentGame());
        }
    } else if (leaderboard) {
        OpenOnlyCard(*leaderboard);
    }
    _board = std::move(board);
    _leaderboard = std::move(leaderboard);
    // From here on only the fields may be read, as both parameters have been moved from.
    _viewportAd->Init(int(_board.Format()));
    ShowHeader();
    ShowRows();

    if (!_leaderboard) {
        auto const error = Error::InvalidGameLeaderboard();
        error->DebugLog("GameLeaderboardController::BuildElementList: ");
        Services::Need<GameSession::GameService>().Analytics.Error(error);
    }
}

void GameLeaderboardController::Clear()
{
    _scrolling.Cancel();
    _board = {};
    _leaderboard = nullptr;
    _viewportAd->Clear();
    // With no leaderboard this returns before it reads the board's game, which is gone by now.
    ShowHeader();
    _list->ShowLoading();
}

// All rows are rebuilt, because the flag is set and the index found while they are added. An id
// that no entry has leaves the list where it is.
void GameLeaderboardController::ScrollToElement(int64_t cardId) { ShowRows(cardId); }

void GameLeaderboardController::ScrollUp() { TaskUtils::Forget(ScrollTo(0, /*delay=*/1)); }

void GameLeaderboardController::ShowHeader()
{
    bool const hasColumns = _leaderboard && !_leaderboard->IsMatchplay() && !_leaderboard->Players.empty();
    auto const list = _list->GetNode();
    _headerRow->SetActive(hasColumns);
    // Keeps the header's height free above the list: a header of 80 gives -80, and without one the
    // list gets that space too.
    list->SetOffsetMax({list->OffsetMax().X, hasColumns ? -_headerRow->Height() : 0});
    if (!hasColumns)
        return;

    auto const& leader = *_leaderboard->Players.front();
    // Skins go before several rounds, as in the score column of LeaderboardListElement::ShowScore,
    // so that title and values fit together.
    if (leader.IsSkins)
        _scoreTitle->SetText(Get("Leaderboard_Skins"));
    else if (_board.Game->IsMultiround)
        _scoreTitle->SetText(Get("UIGameLeaderboardsScript_4"));
    else
        _scoreTitle->SetText(leader.UsePoints ? Get("Points") : Get("GameLeaderBoards_7"));
}

void GameLeaderboardController::ShowRows(int64_t wantedCardId)
{
    RowList rows;
    // Without a leaderboard the list is given no rows, which replaces those of the one before.
    if (_leaderboard) {
        AddSponsor(rows);
        if (_leaderboard->IsMatchplay())
            AddMatches(rows, wantedCardId);
        else
            AddCards(rows, wantedCardId);
    }
    _list->Show(std::move(rows));
}

void GameLeaderboardController::AddSponsor(RowList& rows) const
{
    auto const ad = _board.Game->GetSponsorAd("appSponsorGameLeaderboard");
    if (!ad)
        return;
    // Takes a place in the list like any other row, so the first card after it has index 1. That
    // is why indexes come from rows.Count().
    rows.AddWith(_sponsorElement, [ad](Ads::AdBannerListElement& row) {
        row.GetNode()
            ->GetComponentInChildren<Ads::AdElement>(/*includesInactive=*/true)
            ->TryShowAdFile(Ads::PlacementLark::appSponsorGameLeaderboard, ad);
    });
}

void GameLeaderboardController::AddCards(RowList& rows, int64_t wantedCardId)
{
    std::set<int64_t> withStatus; // Withdrawn, disqualified and the like.
    for (auto const& player : _board.Game->Players) {
        if (!Text::IsBlank(player->Status()))
            withStatus.insert(player->UserId);
    }

    bool isRanked = true;
    for (auto const& card : _leaderboard->Players) {
        // They are the last ones. Those who have only stopped playing have no status, but "WD" for a position.
        bool const isOut = withStatus.contains(card->PlayerId) || card->Position.starts_with("WD");
        // The exchange hands back true just once, so the header stands before the first of them
        // only. Without a sponsor, two ranked cards put it at index 2 and the next card at 3.
        if (isOut && std::exchange(isRanked, false))
            rows.AddHeader(Get("Leaderboard_NotRanked"));
        int const index = rows.Count();
        bool const isWanted = card->PlayerId == wantedCardId;
        card->KeepOpen |= isWanted;
        // The board is copied, so the row keeps the one it was built for. The card is the
        // leaderboard's own, so opening it changes the flag that the next Refresh copies.
        rows.AddWith(_standardElementTemplate, [this, board = _board, card, index](LeaderboardListElement& row) {
            row.SetData(board, card, KeepInView(index));
        });
        // The delay lets ShowRows finish first, as the list gets the rows only after the loop.
        if (isWanted)
            TaskUtils::Forget(ScrollTo(index, /*delay=*/1));
    }
}

void GameLeaderboardController::AddMatches(RowList& rows, int64_t wantedCardId)
{
    if (_board.Game->GetGameEventType() == Game::GameEventType::RedsVsBlue)
        rows.Add(_standingElement, _board.Game, _board.Round);
    for (auto const& match : _leaderboard->MatchUps) {
        int const index = rows.Count();
        // An id of 0 means that no match is wanted. A player in several matches has each of them
        // opened.
        bool const isWanted = wantedCardId != 0 && match->HasPlayer(wantedCardId);
        match->KeepOpen |= isWanted;
        rows.AddWith(_matchElementTemplate, [this, board = _board, match, index](LeaderBoardMatchPlayListElement& row) {
            row.SetData(board, match, KeepInView(index));
        });
        if (isWanted)
            TaskUtils::Forget(ScrollTo(index, /*delay=*/1));
    }
}

// What a row calls when its card has been opened.
std::function<void(float)> GameLeaderboardController::KeepInView(int index)
{
    return [this, index](float cardHeight) {
        auto const& scroll = _list->Scroll();
        // A row at 900 with a card of 500 ends at 1600. If the viewport starts at 400 and is 1000
        // high, it ends at 1400, so the list scrolls; a row at 600 would end at 1300 and stay.
        if (scroll.GetItemPosition(index) + RowHeight + cardHeight > scroll.ViewportPosition() + scroll.ViewportSize())
            TaskUtils::Forget(ScrollTo(index, OpeningTime));
    };
}

Task<> GameLeaderboardController::ScrollTo(int index, int delay)
{
    co_await _scrolling.Only(TaskUtils::SafeDelay(delay));
    auto& scroll = _list->Scroll();
    // Measured after the delay, when the new rows or the opened card count. Content that fits the
    // viewport is not scrolled.
    if (scroll.ContentSize() > scroll.ViewportSize())
        scroll.ScrollToListItem(index, /*offset=*/0, ScrollTimeLimit);
}

MemberTable const& GameLeaderboardController::Members()
{
    static auto const table = MemberTable::Of<GameLeaderboardController>({
        Field<&GameLeaderboardController::_list>(),
        Field<&GameLeaderboardController::_headerRow>(),
        Field<&GameLeaderboardController::_scoreTitle>(),
        Field<&GameLeaderboardController::_viewportAd>(),
        Field<&GameLeaderboardController::_standardElementTemplate>(),
        Field<&GameLeaderboardController::_matchElementTemplate>(),
        Field<&GameLeaderboardController::_sponsorElement>(),
        Field<&GameLeaderboardController::_standingElement>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<GameLeaderboardController>("GameLeaderboardController");

}
