/*
 * Runs an overlay that leads through the settings of one round, page by page. Open makes the
 * round's game the current one, holds edits back and seeds _routeHistory, whose last entry is the
 * page on screen. Moving on goes through Proceed, which pushes a page, drops one, or syncs and
 * closes; moving back goes through GoBack. A new round passes Date, Course, GameFormatList,
 * GameFormatSettings, GameFormats and Contests to Summary, where Finish adds it to the event or
 * sends it. Once Summary is in the history, the pages opened from it lead back to it.
 */
#include "Lark/RedVsBlue/Screens/Rounds/RvBRoundConfig.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Screens/Formats/RvBFormatChange.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Lark/Setup/Screens/Formats/GameFormatSections.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundGameFormatSettings.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

using Texts::ScriptLocalization::Get;
using Tournaments::PageMove;
using enum RoundConfigPage;
namespace GameManager = GameSession::GameManager;

namespace {

GameSession::GameService& Games() { return Services::Need<GameSession::GameService>(); }

}

void RvBRoundConfig::Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, RoundConfigPage first,
    RvBRoundConfigOptions options)
{
    // With nothing to configure no overlay opens, but OnClose still runs, so a caller that waits
    // for it can go on.
    if (!game || !round) {
        if (options.OnClose)
            options.OnClose();
        return;
    }
    // Until the event has it, it is a draft. A configured game would go to the server by itself, as a single round.
    if (game->Id() < 0)
        game->SetIsConfigured(false);
    // The game is loaded before the overlay opens, because Begin takes the loaded game and its
    // current round. The round passed in serves only if there is no current one.
    auto const current = GameManager::Load(game, round->Id());
    Shell::RouteViewController::KeepGame();
    auto& overlay = *Shell::AppCanvas::Instance()->OpenResourceToView<RvBRoundConfig>("UI/Overlays/RvBRoundConfig");
    auto const currentRound = GameManager::CurrentRound();
    // IsFirstRound is tested first, so it wins when both flags are set.
    auto const subject = options.IsFirstRound ? Subject::FirstRound
        : options.IsNewRound                  ? Subject::NewRound
                                              : Subject::Round;
    overlay.Begin(current, currentRound ? currentRound : round, subject, std::move(options.OnClose));
    overlay.HoldBackEdits();
    // The history has to be set before GetButtons runs, since that reads its last entry.
    overlay._routeHistory = {{first}};
    overlay.SlideIn(first, overlay.GetButtons(),
        options.IsNewRound ? Get("NewRound") : Game::RoundUtils::GetOrderText(*round, Get("Round")));
    Games().Analytics.Log("RvBRoundConfig_Open");
}

void RvBRoundConfig::OnClosed()
{
    Log("RvBRoundConfig_Close");
    TaskUtils::Forget(GameManager::MarkCurrentAsDirty()); // What was held back, if it closes without Done.
}

// Adds the page on screen to the event. The steps log before they move on, so the type is that of
// the page being left.
void RvBRoundConfig::Log(std::string_view event) const
{
    Games().Analytics.Log(event, {{"currentType", EnumText(CurrentPage().Type)}});
}

// ---- Pages

bool RvBRoundConfig::HasSummary() const { return std::ranges::count(_routeHistory, Summary, &Page::Type) > 0; }

// Derives the buttons from the last page and from whether Summary is in the history. On the first
// pass of a new round a page has Back by default, and IsLastStep stays false until Summary is
// reached.
RvBRoundConfig::Buttons RvBRoundConfig::GetButtons() const
{
    auto const page = _routeHistory.back().Type;
    bool const isOnTheWay = IsNewRound() && !HasSummary();
    bool hasBack = isOnTheWay;
    // The first round has no Back on Date, because there Back means cancelling. For an existing
    // round that can be edited, Back on Date closes the overlay if it was opened on that page.
    if (page == Date)
        hasBack = !IsFirstRound() && _canEdit && !HasSummary();
    else if (page == GameFormatList || page == GameFormatSettings)
        hasBack = true;
    else if (page == GameFormats && !IsNewRound())
        hasBack = !_canEdit;
    return {.HasBack = hasBack,
        .HasCancel = page == Summary && IsNewRound() && !IsFirstRound() && _canEdit,
        .HasNext = _canEdit && page != GameFormatList,
        .IsLastStep = !isOnTheWay};
}

Stage::Node& RvBRoundConfig::SetupPage(Page const& page)
{
    if (page.Type != GameFormatList)
        return RoundConfigOverlay::SetupPage(page);
    _gameFormatList->Show(Setup::FormatChoice::GetOffered(_game, _round, page.IsPrimary, Game::EventType::RvB),
        [&](Setup::GameFormatListElement& row, int64_t id) {
            row.PopulateWithGameFormat(_game, id, page.IsPrimary, id == page.FormatId, /*badgeUrl=*/{});
            // The handler runs after this call has ended, so it copies isPrimary and id instead of
            // referring to page.
            row.OnSelect = [this, isPrimary = page.IsPrimary, id] { OnFormatSelected(isPrimary, id); };
        });
    return *_gameFormatList->GetNode();
}

// A real format is only carried to its settings page, and Proceed sets it from there. NoSide has
// nothing to configure, so it is set at once with default options and GameFormats follows.
void RvBRoundConfig::OnFormatSelected(bool isPrimary, int64_t formatId)
{
    if (formatId != Game::GameFormat::NoSide)
        return OpenConfigPage({GameFormatSettings, isPrimary, formatId});
    _game->SetFormatWithDefaultOptions(_round, isPrimary, formatId);
    OpenConfigPage({GameFormats});
}

void RvBRoundConfig::OpenConfigPage(Page page)
{
    _routeHistory.push_back(page);
    ShowLatest(PageMove::Forward);
    // A list that is opened anew starts at the top. Going back ends in ShowLatest instead, which
    // doesn't scroll.
    if (page.Type == GameFormatList)
        _gameFormatList->ScrollToStart();
}

void RvBRoundConfig::ShowLatest(PageMove move) { ShowPage(_routeHistory.back(), GetButtons(), move); }

void RvBRoundConfig::RemoveCurrentAndOpenPrevious()
{
    // The last page is not popped, because ShowLatest and GetButtons need one. Leaving it closes
    // the overlay.
    if (_routeHistory.size() < 2)
        return Close();
    _routeHistory.pop_back();
    ShowLatest(PageMove::Backward);
}

// This can empty the history, so a caller has to make sure that a page is left before it shows the
// latest one.
void RvBRoundConfig::ForgetFormatPages()
{
    std::erase_if(_routeHistory, [](Page const& page) {
        return page.Type == GameFormatList || page.Type == GameFormatSettings || page.Type == GameFormats;
    });
}

// ---- Steps

Task<> RvBRoundConfig::Proceed()
{
    Log("RvBRoundConfig_Next");
    auto const page = CurrentPage();
    // Comes before the test for a new round, because the settings work alike for both kinds: the
    // format is set on the game without a sync, and GameFormats follows. If it can't be set, the
    // page stays.
    if (page.Type == GameFormatSettings) {
        bool const isSet = co_await TrySetFormat(page.IsPrimary, _gameFormatSettings->Config());
        if (isSet)
            OpenConfigPage({GameFormats});
    } else if (IsNewRound()) {
        co_await ProceedInNewRound();
    } else if (page.Type == Contests) {
        // For an existing round, Contests returns to the page it was opened from, or closes if it
        // was the first. The other pages close after the sync. A failed sync leaves the page open
        // in both cases.
        Log("RvBRoundConfig_SyncAndOpenPrevious");
        bool const isSent = co_await Sync("SyncAndOpenPrevious");
        if (isSent)
            RemoveCurrentAndOpenPrevious();
    } else {
        bool const isSent = co_await Sync(page.Type == Date ? "ProceedFromDate"
                : page.Type == Course                       ? "ProceedFromCourses"
                                                            : "SyncAndOpenSummaryOrClose");
        if (isSent)
            Close();
    }
}

// Picks the next page of a new round. On the first pass that is Date, Course, GameFormatList, and
// from GameFormats on to Contests; the list itself has no Next, as choosing a row moves on.
Task<> RvBRoundConfig::ProceedInNewRound()
{
    auto const page = CurrentPage().Type;
    if (page == Summary) {
        co_await Finish();
    } else if (page == Contests || (page == GameFormats && HasSummary())) {
        // Summary becomes the only entry, so the pages before it can't be reached by going back.
        // From GameFormats, popping one page would show the format's settings again instead of
        // Summary.
        _routeHistory.clear();
        OpenConfigPage({Summary});
    } else if (HasSummary()) {
        // With {Summary, Course}, for instance, this pops Course and shows Summary again.
        RemoveCurrentAndOpenPrevious();
    } else {
        OpenConfigPage({page == Date ? Course : page == Course ? GameFormatList : Contests});
    }
}

Task<> RvBRoundConfig::Finish()
{
    Log("RvBRoundConfig_ProceedFromGameSummary");
    // A positive id means that the server has the game, so a sync is enough. A draft is added to
    // the event first. An error keeps the overlay open on Summary in either case.
    if (_game->Id() > 0) {
        bool const isSent = co_await Sync("OnClick_Next");
        if (!isSent)
            co_return;
    } else {
        // Keeps the game that was sent, because _game can be a different one after the wait.
        auto const game = _game;
        auto const added = co_await RvBUtils::AddRoundToSuperGame(game, Games().RvBService.CurrentSuperGameEvent());
        if (added.HasError()) {
            HandleError(added.Error(), "OnClick_Next");
            co_return;
        }
        if (game != _game) // Left, and open for another round.
            co_return;
    }
    Games().Analytics.TrackRvBTournamentEventAdd(GameManager::Current(), GameManager::CurrentRound());
    Close();
}

Task<bool> RvBRoundConfig::Sync(std::string_view step)
{
    auto const error = co_await GameManager::ForceIndependentSync();
    co_return !HandleError(error, step);
}

// On Date, a new round has no page to return to, so Back asks to cancel. Most other pages just
// leave the history.
void RvBRoundConfig::GoBack()
{
    Log("RvBRoundConfig_Previous");
    auto const page = CurrentPage().Type;
    if (IsNewRound() && page == Date)
        return TaskUtils::Forget(OnClick_Cancel());
    if (!IsNewRound() || page != GameFormats)
        return RemoveCurrentAndOpenPrevious();
    // Behind GameFormats lie the list and settings that led to it. {Date, Course, GameFormatList,
    // GameFormatSettings, GameFormats} becomes {Date, Course, GameFormatList}, while {Summary,
    // GameFormats} becomes {Summary}. Either way a page is left to show.
    ForgetFormatPages();
    if (!HasSummary())
        _routeHistory.push_back({GameFormatList});
    ShowLatest(PageMove::Backward);
}

Task<> RvBRoundConfig::OnConfirmCancel()
{
    Log("RvBRoundConfig_Canceled");
    // A draft is known only here, so clearing it is enough. A game with a server id is deleted
    // there for everyone, and if that fails the overlay stays open.
    if (_game->Id() < 0) {
        GameManager::Clear(/*retainSuperGame=*/true);
    } else {
        Shell::LoadingIndicator::Scope const loading;
        auto const error = co_await Services::Need<Results::UserRoundsService>().DeleteGame(
            _game->Id(), /*deleteForAll=*/true, /*newCreatorId=*/0);
        if (HandleError(error, "OnConfirmCancel"))
            co_return;
    }
    Close();
}

MemberTable const& RvBRoundConfig::Members()
{
    static auto const table = MemberTable::Of<RvBRoundConfig, RoundConfigOverlay>({
        Field<&RvBRoundConfig::_gameFormatList>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBRoundConfig>("RvBRoundConfig");

}
