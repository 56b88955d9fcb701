/*
 * Shows a golfer's result in one or two looks as pages, and shares the page that is chosen. OnOpen
 * settles whose result it is and which format comes first, then PopulateWithScorecards builds the
 * pages. A change of tab builds them anew for the other format. Sharing captures the current page,
 * so _cards must keep the order of the pager. Game, round and group are read from GameManager
 * whenever they are needed, while the golfer's id is kept from the opening on.
 */
#include "Core/StringExtensions.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/RoundAlone.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Results/Screens/Cards/RoundEnd.h"
#include "Lark/Results/Screens/Share/ScorecardShareTemplate.h"
#include "Lark/Settings/ABTestManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Controls/Control.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

using namespace Stage;
using Game::EventRoundPtr;
using Game::GameEventPtr;
using Game::RoundGroupPtr;
using Shell::Router;
using Look = ScorecardShareTemplate::Look;
namespace GameManager = GameSession::GameManager;

namespace {

// The user's card or match, or those of the user's team, with the place in the round.
Game::ScorecardsData CardsOf(BoardContext const& board, int64_t userId)
{
    if (!board.Round)
        return {};
    // It is a named variable so that it lives until the return, past both the leaderboard and the
    // search for the cards.
    GameSession::RoundAlone const alone(*board.Game, board.Round->Id());
    auto const leaderboard = Game::GameEngineBridge::GetLeaderboard(board.IsPrimary);
    if (!leaderboard)
        return {};
    return GameSession::LeaderboardWrapperExtensions::GetScorecards(
        *leaderboard, *board.Game, board.Round->Id(), userId);
}

// A match may come without cards and cards without a match, so only the lack of both counts as
// empty.
bool IsEmpty(Game::ScorecardsData const& data) { return data.Cards.empty() && data.Matches.empty(); }

std::vector<Look> LooksInOrder()
{
    // The test decides which look comes first, and with it whether there is a choice at all: any
    // value but these two gives the green page alone.
    auto const first = Services::Need<Settings::ABTestManager>().GetString("first_scorecard");
    if (first == "white")
        return {Look::Plain, Look::Green};
    if (first == "green")
        return {Look::Green, Look::Plain};
    return {Look::Green};
}

}

// A golfer's scorecard as pictures to choose from and share: the user's own, unless the route names another.
class ShareScorecardTemplateView final : public GameSession::GameView {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const& group) override;

    void SetupTabs(bool canChoose);
    void PopulateWithScorecards(bool isPrimary, int page);
    // Asks about the whole current group, not only about the golfer whose card is shown.
    static bool HasAllScores()
    {
        return GameSession::GameScoringUtils::IsHoleScoresEnteredForGroup(
            GameManager::Current(), GameManager::CurrentGroupId());
    }
    static BoardContext Board(bool isPrimary)
    {
        return {GameManager::Current(), GameManager::CurrentRound(), isPrimary};
    }

    // The page is kept, so whoever looks at the second look of one format gets the second look of
    // the other.
    void OnChosen_Tab(int tab) { PopulateWithScorecards(/*isPrimary=*/tab == 0, _pager->CurrentPage); }
    Task<> OnClick_Share();
    Task<> OnClick_EndGame();
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Node> _title;
    Handle<Node> _gameFormatTabs;
    Handle<Toggle> _primaryTab;
    Handle<Label> _primaryGameFormat;
    Handle<Label> _sideGameFormat;
    Handle<Controls::UIPagingComponent> _pager;
    Handle<Node> _pages;
    Handle<ScorecardShareTemplate> _pageTemplate;
    Handle<Controls::PageState> _state;
    Handle<Button> _shareButton;
    Handle<Node> _endButton;

    int64_t _userId = 0;
    std::vector<Handle<ScorecardShareTemplate>> _cards; // The pages that show, in their order.
};

void ShareScorecardTemplateView::OnOpen(
    Shell::ViewContext const& context, bool, GameEventPtr const&, EventRoundPtr const&, RoundGroupPtr const&)
{
    // Whoever looks at a finished round is a spectator too. A handicap card ends the round once it is sent.
    bool const isHandicapCard = Router::History().GetPreviousEntry().Uri.starts_with("/handicap/sendscorecard");
    // Ending is offered to a player of the round once all scores of the group are in.
    _endButton->SetActive(!GameManager::IsSpectating() && HasAllScores() && !isHandicapCard);
    // An id of 0 stands for none and leads to the signed-in user. The id must be set before
    // CardsOf is asked below.
    auto const subject = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
    _userId = subject != 0 ? subject : Shell::SignedInUserId();
    auto const wanted = context.GetParamOrDefault("isprimary");
    // A side game counts only if this golfer has a card or match in it.
    bool const hasSide = !IsEmpty(CardsOf(Board(/*isPrimary=*/false), _userId));
    // Without a side result the primary format shows, whatever the route says. With one, any value
    // but "primary" opens the side game, and no value opens the primary one with tabs to choose
    // from.
    bool const isPrimary = !hasSide || wanted.empty() || wanted == "primary";
    SetupTabs(/*canChoose=*/hasSide && wanted.empty());
    PopulateWithScorecards(isPrimary, /*page=*/0);
}

void ShareScorecardTemplateView::SetupTabs(bool canChoose)
{
    _title->SetActive(!canChoose);
    _gameFormatTabs->SetActive(canChoose);
    if (!canChoose)
        return;
    // Tabs show only when the primary format opens, so this one is right. A notification would
    // fill the pages here, and OnOpen would then fill them again.
    _primaryTab->SetIsOnWithoutNotify(true);
    _primaryGameFormat->SetText(Board(/*isPrimary=*/true).FormatTitle());
    _sideGameFormat->SetText(Board(/*isPrimary=*/false).FormatTitle());
}

void ShareScorecardTemplateView::PopulateWithScorecards(bool isPrimary, int page)
{
    auto const board = Board(isPrimary);
    auto const data = CardsOf(board, _userId);

    // The pages go back to the pool, so the handles to them in _cards have to go as well before
    // new ones are added.
    PoolingSystem::ReleaseChildren(_pages.Get());
    _cards.clear();
    // Without data there are no looks to go through, so the calls of front() below always find an
    // element.
    for (auto const look : IsEmpty(data) ? std::vector<Look>() : LooksInOrder()) {
        auto const card = PoolingExtensions::AddChildren(_pages.Get(), _pageTemplate->GetNode())
                              ->GetComponent<ScorecardShareTemplate>();
        // A match goes before a card if the golfer has both, and only the first of either is
        // shown.
        if (data.Matches.empty())
            card->SetData(board, *data.Cards.front(), look);
        else
            card->SetDataMatchplay(board, data.Matches.front(), look);
        _cards.emplace_back(card);
    }

    // Without a page there is nothing to capture, so sharing is switched off along with the empty
    // state.
    _shareButton->SetInteractable(!_cards.empty());
    if (_cards.empty())
        _state->ShowEmpty();
    else
        _state->ShowContent();
    // The new pages are laid out before the pager counts them, and counted before one is chosen.
    Layout::Rebuild(GetNode());
    _pager->RefreshPageCount();
    // The former page may be missing now: page 1 falls back to 0 when just one look is left.
    _pager->SetPage(_pager->IsValidPage(page) ? page : 0);
}

Task<> ShareScorecardTemplateView::OnClick_Share()
{
    auto const page = std::size_t(_pager->CurrentPage);
    // A page outside the list gives no picture, like a capture that fails, and both end in the
    // same error. A negative page becomes a huge number in the cast and fails the comparison too.
    auto const picture = page < _cards.size() ? _cards[page]->Capture() : nullptr;
    if (!picture) {
        Shell::PopupManager::Error(Error::MediaInvalid());
        co_return;
    }
    // Both reports go out before the share starts, so they count the attempt and not its outcome.
    Services::Need<GameSession::GameService>().Analytics.TrackShareScorecard(
        GameManager::Current(), GameManager::CurrentRound());
    Services::Need<Settings::ABTestManager>().SendAbAnalytics("scorecard_shared");
    co_await Media::SharingService::Share(
        "", "share_scorecard", {.Images = {picture}, .OverrideShareType = "scorecard", .FileName = "scorecard"});
}

// The golfer has answered all questions about the end on the way to the final cards, but not on the leaderboard, say.
Task<> ShareScorecardTemplateView::OnClick_EndGame()
{
    auto const former = Router::GetRouteInfo(Router::History().GetPreviousEntry());
    bool const isFromFinalCards = StringExtensions::AsBool(former.Context.GetParamOrDefault("endround"));
    // The scores are checked again because they can change while this view is open. In either case
    // TryEndGame takes over.
    if (!isFromFinalCards || !HasAllScores()) // A partner may have taken one back.
        co_return co_await GameSession::GamePopups::TryEndGame();
    // The id is stored before going back, so that it is already there when the former screen
    // returns.
    Storage::MemoryCache::Set(RoundEnd::RoundToEndKey, GameManager::CurrentRoundId());
    Router::Previous();
}

MemberTable const& ShareScorecardTemplateView::Members()
{
    static auto const table = MemberTable::Of<ShareScorecardTemplateView, GameView>({
        Field<&ShareScorecardTemplateView::_title>(),
        Field<&ShareScorecardTemplateView::_gameFormatTabs>(),
        Field<&ShareScorecardTemplateView::_primaryTab>(),
        Field<&ShareScorecardTemplateView::_primaryGameFormat>(),
        Field<&ShareScorecardTemplateView::_sideGameFormat>(),
        Field<&ShareScorecardTemplateView::_pager>(),
        Field<&ShareScorecardTemplateView::_pages>(),
        Field<&ShareScorecardTemplateView::_pageTemplate>(),
        Field<&ShareScorecardTemplateView::_state>(),
        Field<&ShareScorecardTemplateView::_shareButton>(),
        Field<&ShareScorecardTemplateView::_endButton>(),
        Handler<&ShareScorecardTemplateView::OnChosen_Tab>(),
        Handler<&ShareScorecardTemplateView::OnClick_Share>(),
        Handler<&ShareScorecardTemplateView::OnClick_EndGame>(),
        Handler<&ShareScorecardTemplateView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ShareScorecardTemplateView>("ShareScorecardTemplateView");

}
