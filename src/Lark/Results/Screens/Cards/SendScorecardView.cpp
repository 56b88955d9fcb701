/*
 * Shows the final cards of a group as pages, with tabs if there is a side game, and lets the
 * golfer share them or end the round. OnOpen reads the parameters and fills the page; a change of
 * tab or of the current game calls ShowCards again, which rebuilds the cards from the engine's
 * leaderboard. OnClick_EndGame picks its course by _wasOver, _verifyScores and _isVerifyNotified,
 * and a confirmed round passes through VerifyAndEndGame and EndGame to RoundEnd. Group depends on
 * the state of the end button, so OnOpen must set that first.
 */
#include "Lark/Handicaps/Screens/Rounds/HCPRoundScoreCard.h"
#include "Core/Format.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Play/Screens/Keyboard/ScoreVerificationOverlay.h"
#include "Lark/Results/Screens/Cards/BetterSendScorecard.h"
#include "Lark/Results/Screens/Cards/RoundEnd.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/LatestLoad.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>

namespace Lark::Results {

using namespace Stage;
using Game::EventRoundPtr;
using Game::GameEventPtr;
using Game::RoundGroupPtr;
using GameSession::GameService;
using Shell::Router;
namespace GameManager = GameSession::GameManager;

namespace {

constexpr int VerifyScoreNotificationDelay = 300; // Milliseconds.

// The group's cards and matches, beginning with those of the user.
Game::ScorecardsData CardsOf(BoardContext const& board, Game::RoundGroup const& group, int64_t userId)
{
    auto const leaderboard = Game::GameEngineBridge::GetLeaderboard(board.IsPrimary);
    // Without a leaderboard the data is empty, and ShowCards shows the empty state.
    if (!leaderboard)
        return {};

    auto data = GameSession::LeaderboardWrapperExtensions::GetScorecards(*leaderboard, *board.Game, group);
    auto const ownId = board.CardId(userId);
    // Moves the user's matches to the front and keeps the order within both parts.
    std::ranges::stable_partition(data.Matches, [&](auto const& match) { return match->HasPlayer(ownId); });
    std::ranges::stable_sort(data.Cards, {}, [&](auto const& card) { // Some formats of teams have cards of players.
        auto const id = card->PlayerId;
        // False sorts before true, so the user's cards come first: for user 7 with Order 1 and a
        // partner with Order 0, the keys are (false, 1) and (true, 0). A team's card goes by its
        // id, since PlayerId names no single player there.
        return std::pair(id != ownId && id != userId, card->IsTeam ? id : group.GetPlayer(id).Order);
    });
    return data;
}

}

// The final cards of a group, to be checked and shared. The round ends here.
class SendScorecardView final : public GameSession::GameView {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void OnCurrentGameChanged(GameEventPtr const&, EventRoundPtr const& round, RoundGroupPtr const&) override;

    void SetupTabs(BoardContext const& board);
    void ShowCards(bool isPrimary);
    RoundGroupPtr Group() const;
    bool IsOwnGroup() const;
    bool IsOver() const;

    Task<> NotifyOfVerification(int delay);
    Task<> VerifyAndEndGame();
    Task<> EndGame();
    void OnClick_Back() { Router::PreviousOrDefault(); }
    void OnClick_Share();
    Task<> OnClick_EndGame();

    Handle<Controls::SlidingTabIndicator> _gameFormatTabs;
    Handle<Label> _primaryGameFormat;
    Handle<Label> _sideGameFormat;
    Handle<Controls::UIPagingComponent> _pager;
    Handle<Node> _cards;
    Handle<Node> _cardTemplate;
    Handle<Handicaps::HCPRoundScoreCard> _hcpCardTemplate;
    Handle<Controls::PageState> _state;
    Handle<Node> _shareButton;
    Handle<Node> _endButton;

    int64_t _userId = 0;
    bool _wasOver = false; // At any time since the page opened.
    // Set in OnOpen; the button then asks for a check of the scores before the round ends.
    bool _verifyScores = false;
    // False until the notification is due; up to then a press of the button leads to the
    // notification, not to the verification.
    bool _isVerifyNotified = false;
    // Used for both waits of the verification: the delay of the notification and the call of
    // VerifyScores.
    LatestLoad _verification{this};
};

void SendScorecardView::OnOpen(
    Shell::ViewContext const& context, bool, GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const&)
{
    _userId = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
    bool const hasRound = game && round;
    bool const endsRound = hasRound && StringExtensions::AsBool(context.GetParamOrDefault("endround"));
    // Comes before IsOwnGroup and ShowCards, because Group reads whether this button is active to
    // choose the group.
    _endButton->SetActive(endsRound);
    _shareButton->SetActive(hasRound && IsOwnGroup());
    SetupTabs({game, round});
    ShowCards(/*isPrimary=*/true);
    _pager->SetPage(0);

    _wasOver = hasRound && IsOver();
    _isVerifyNotified = false;
    _verifyScores = endsRound && RoundEnd::IsIndividualCard(*round)
        && (game->ForceRoundScoreVerification() || Developers::CheatMenu::VerifyScores);
    if (_verifyScores)
        TaskUtils::Forget(NotifyOfVerification(VerifyScoreNotificationDelay));
    // Last, because OnClick_EndGame reads _wasOver and _verifyScores. Consume is reached only when
    // the page is opened to end the round, so a mere look at the cards leaves the stored id in
    // place.
    if (endsRound && Storage::MemoryCache::Consume<int64_t>(RoundEnd::RoundToEndKey) == round->Id())
        TaskUtils::Forget(OnClick_EndGame());
}

// Nobody confirms a card that another phone has corrected meanwhile.
void SendScorecardView::OnCurrentGameChanged(GameEventPtr const&, EventRoundPtr const& round, RoundGroupPtr const&)
{
    if (!round)
        return;
    // Once true it stays true while the page is open, so OnClick_EndGame can notice a round that
    // was over and has been reopened.
    _wasOver |= IsOver(); // The engine knows the last answer only now.
    ShowCards(/*isPrimary=*/_gameFormatTabs->ActiveTabIndex() == 0);
}

void SendScorecardView::SetupTabs(BoardContext const& board)
{
    bool const hasSide = board.Game && board.Round && board.Round->SecondaryGame() > Game::GameFormat::NoSide;
    _gameFormatTabs->GetNode()->SetActive(hasSide);
    // Runs without a side game too, since OnCurrentGameChanged and OnClick_Share read
    // ActiveTabIndex in either case.
    _gameFormatTabs->Init(0, [this](int tab, int) { ShowCards(/*isPrimary=*/tab == 0); });
    if (!hasSide)
        return;

    _primaryGameFormat->SetText(BoardContext{board.Game, board.Round, /*IsPrimary=*/true}.FormatTitle());
    _sideGameFormat->SetText(BoardContext{board.Game, board.Round, /*IsPrimary=*/false}.FormatTitle());
    _gameFormatTabs->UpdateIndicatorNextFrame();
}

// Keeps the page: the golfer may be looking at a partner's card.
void SendScorecardView::ShowCards(bool isPrimary)
{
    // Read before the cards are released and the page count changes.
    int const page = _pager->CurrentPage;
    BoardContext const board{GameManager::Current(), GameManager::CurrentRound(), isPrimary};
    auto const group = Group();
    auto const data = board.Round && group ? CardsOf(board, *group, _userId) : Game::ScorecardsData();
    auto const addCard = [&] {
        return PoolingExtensions::AddChildren(_cards.Get(), _cardTemplate.Get())
            ->GetComponentInChildren<BetterSendScorecard>();
    };

    PoolingSystem::ReleaseChildren(_cards.Get());
    bool const isHcpGame = StringExtensions::AsBool(ViewContext().GetParamOrDefault("hcpgame"));
    for (auto const& card : data.Cards) {
        // Only the signed-in golfer's own card takes the handicap template; partners in the same
        // game get the common one.
        if (isHcpGame && card->PlayerId == Shell::SignedInUserId())
            PoolingExtensions::AddChildren(_cards.Get(), _hcpCardTemplate->GetNode())
                ->GetComponent<Handicaps::HCPRoundScoreCard>()
                ->SetData(board, *card);
        else
            addCard()->SetData(board, *card);
    }
    for (auto const& match : data.Matches)
        addCard()->SetDataMatchplay(board, match);

    if (_cards->ChildCount() == 0)
        _state->ShowEmpty();
    else
        _state->ShowContent();
    _pager->RefreshPageCount(); // Lays the cards out.
    // After RefreshPageCount, so that the test uses the new count. A page that is gone, as when
    // the other game has fewer cards, becomes 0.
    _pager->SetPage(_pager->IsValidPage(page) ? page : 0);
}

// Looked up each time, because an answer of the server replaces the groups.
RoundGroupPtr SendScorecardView::Group() const
{
    auto const current = GameManager::CurrentGroup();
    if (_endButton->IsSelfActive() && current) // The golfer may end the round of a group without playing in it.
        return current;
    // The page may be opened for a user of another group, so that user's group is preferred and
    // the current one is the fallback.
    auto const group = GameManager::Current()->GetGroupByUserId(GameManager::CurrentRoundId(), _userId);
    return group ? group : current;
}

bool SendScorecardView::IsOwnGroup() const
{
    auto const group = Group();
    return group && group->HasPlayer(Shell::SignedInUserId());
}

bool SendScorecardView::IsOver() const
{
    // Goes by the golfer's current group, even when the page shows the cards of another one.
    auto const round = GameSession::GameScoringUtils::GetGroupRound(
        GameManager::Current(), GameManager::CurrentRound(), GameManager::CurrentGroup());
    return round.IsValid() && round.IsOver();
}

void SendScorecardView::OnClick_Share()
{
    // Tab 0 is the primary game. Round 12, tab 1 and user 7 make a route that ends in 12/side/7.
    bool const isPrimary = _gameFormatTabs->ActiveTabIndex() == 0;
    Router::Next(Format::Text(
        "/round/sharescorecard/{0}/{1}/{2}", GameManager::CurrentRoundId(), isPrimary ? "primary" : "side", _userId));
}

Task<> SendScorecardView::NotifyOfVerification(int delay)
{
    co_await _verification.Only(TaskUtils::SafeDelay(delay));
    _isVerifyNotified = true;
    Play::ScoreVerificationOverlay::OpenAsNotification();
}

// With verification on, a press before the notification brings that up, a later one opens the
// overlay, and a confirmation there starts VerifyAndEndGame. The test for a reopened round comes
// first, so that no later branch ends a round that was over and no longer is.
Task<> SendScorecardView::OnClick_EndGame()
{
    Services::Need<GameService>().Analytics.Log("LarkShareScorecardViewEndGameButton");
    if (_wasOver && !IsOver()) { // A partner has played on, or chosen more holes. That isn't ended unasked.
        Router::PreviousOrDefault();
        co_await GameSession::GamePopups::TryEndGame();
    } else if (!_verifyScores) {
        co_await EndGame();
    } else if (!_isVerifyNotified) {
        // Reached by a press within the first 300 milliseconds, or by the call from OnOpen: the
        // notification then comes almost at once.
        co_await NotifyOfVerification(/*delay=*/1);
    } else {
        Play::ScoreVerificationOverlay::OpenAsVerification([this](bool isConfirmed) {
            if (isConfirmed)
                TaskUtils::Forget(VerifyAndEndGame());
        });
    }
}

Task<> SendScorecardView::VerifyAndEndGame()
{
    auto& games = Services::Need<GameService>();
    // The round ends only if this yields true; otherwise the page stays and nothing is ended.
    if (co_await _verification.Only(games.VerifyScores(GameManager::CurrentRound(), Group())))
        co_await EndGame();
}

Task<> SendScorecardView::EndGame()
{
    Shell::LoadingIndicator::Scope const loading({.PreventInput = true}); // One press ends the round.
    // Both are read before SwitchOffHandicap is awaited, since the current game can change
    // meanwhile. RoundEnd then gets the group as it was when the ending began.
    auto const group = Group();
    auto const roundId = GameManager::CurrentRoundId();
    if (IsOwnGroup()) // Also who has gone back meanwhile has ended the round.
        co_await GameSession::GamePopups::SwitchOffHandicap();
    if (GameManager::CurrentRoundId() == roundId) // Else a link has opened another one.
        co_await RoundEnd::EndGame(group);
}

MemberTable const& SendScorecardView::Members()
{
    static auto const table = MemberTable::Of<SendScorecardView, GameView>({
        Field<&SendScorecardView::_gameFormatTabs>(),
        Field<&SendScorecardView::_primaryGameFormat>(),
        Field<&SendScorecardView::_sideGameFormat>(),
        Field<&SendScorecardView::_pager>(),
        Field<&SendScorecardView::_cards>(),
        Field<&SendScorecardView::_cardTemplate>(),
        Field<&SendScorecardView::_hcpCardTemplate>(),
        Field<&SendScorecardView::_state>(),
        Field<&SendScorecardView::_shareButton>(),
        Field<&SendScorecardView::_endButton>(),
        Handler<&SendScorecardView::OnClick_Back>(),
        Handler<&SendScorecardView::OnClick_Share>(),
        Handler<&SendScorecardView::OnClick_EndGame>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<SendScorecardView>("SendScorecardView");

}
