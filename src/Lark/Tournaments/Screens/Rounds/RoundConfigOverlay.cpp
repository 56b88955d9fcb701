/*
 * Runs a sheet of round settings from opening to closing and leaves the order of the pages to the
 * derived class. That class calls Begin() first, since SlideIn() and the pages read the game,
 * round and subject stored there. Button presses pass MayAct() and end up in Proceed(), GoBack()
 * or OnConfirmCancel(). While the sheet is open, the subscriptions in _whileOpen tell it of
 * changes to the game and the route.
 */
#include "Lark/Tournaments/Screens/Rounds/RoundConfigOverlay.h"

#include <utility>

#include "Core/Hub.h"
#include "Core/ScopeGuard.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Screens/Contests/ContestHolePicker.h"
#include "Lark/Setup/Screens/Round/RoundDateComponent.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundConfigSummary.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundCourseConfig.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundGameFormatSettings.h"
#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundGameFormats.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Shell::Router;
using Shell::RouteViewController;
using Texts::ScriptLocalization::Get;
using enum RoundConfigPage;
namespace GameManager = GameSession::GameManager;

// ---- Opening and closing

void RoundConfigOverlay::OnCreate()
{
    // Close() doesn't release the sheet itself; that waits until the slide component reports that
    // it has closed.
    _slideComponent->OnClose.Add(this, [this] { Stage::PoolingSystem::Release(this); });
}

void RoundConfigOverlay::Begin(
    Game::GameEventPtr game, Game::EventRoundPtr round, Subject subject, std::function<void()> onClose)
{
    _game = std::move(game);
    _round = std::move(round);
    _subject = subject;
    _onClose = std::move(onClose);
    // The sheet is pooled, so what the last round left behind has to be reset here.
    _holes = {};
    _isActionRunning = false;
    auto const user = Shell::SignedInUser();
    _canEdit = _game->IsCreator(Shell::SignedInUserId()) || (user && user->IsUserTournamentSupport());
}

// The limiter is kept with the subscriptions, so whatever clears _whileOpen also lets the edits go
// out again.
void RoundConfigOverlay::HoldBackEdits() { _whileOpen += GameManager::RegisterAutoSyncLimiter(); }

void RoundConfigOverlay::SlideIn(RoundConfigPage first, Buttons buttons, std::string const& subtitle)
{
    // OnRouteChanged() compares the view and the depth with these to tell whether the sheet is
    // covered, back on its view or left behind.
    _hostView = RouteViewController::CurrentView();
    _hostDepth = Router::History().Count();
    _whileOpen += Router::History().OnHistoryUpdated.Add([this](auto const&, bool) { OnRouteChanged(); });
    _whileOpen += GameManager::OnGameChanged().Add(
        [this](auto const& game, auto const& round, auto const&) { OnGameChanged(game, round); });
    // This one isn't part of _whileOpen, so it has to be unsubscribed separately wherever that is
    // cleared.
    Hub::Subscribe<OverlayRefreshMessage>(*this, [this](auto const&) { GetNode()->SetAsLastSibling(); });
    _pagingComponent->SetSubtitle(subtitle);
    // The page has to be in place before the rebuild, as its content counts towards the sheet's
    // height.
    ShowPage({first}, buttons, PageMove::None);
    Stage::Layout::Rebuild(_slideComponent->GetNode()); // It starts as far down as it is high.
    _slideComponent->Open();
}

void RoundConfigOverlay::Close()
{
    if (!_slideComponent->IsOpen)
        return;
    // Cleared first, so that changes made in OnClosed() or in the callback don't come back to a
    // sheet that is closing.
    _whileOpen.Clear();
    _slideComponent->CloseAndHide();
    OnClosed();
    // The member is emptied before the call, so a callback that opens this sheet again can store a
    // new one without losing it.
    if (auto const callback = std::exchange(_onClose, {}))
        callback();
}

void RoundConfigOverlay::OnDisable()
{
    // OnRouteChanged() hides a covered sheet by deactivating it, which leads here too. The
    // subscriptions must survive that, or the sheet would never learn that its view is back.
    if (_isCovered)
        return;
    _whileOpen.Clear();
    Hub::Unsubscribe<OverlayRefreshMessage>(*this);
}

void RoundConfigOverlay::OnRouteChanged()
{
    // Opened at depth 3, the sheet is covered at depth 4 and hides. Back at 3 on the same view it
    // shows again; at 3 or less on another view it has been left behind and is closed below. The
    // flag must be set before SetActive(), because OnDisable() reads it.
    _isCovered = Router::History().Count() > _hostDepth; // Also by the same view, which may show another event.
    bool const isOnHost = !_isCovered && RouteViewController::CurrentView() == _hostView.Get();
    if (isOnHost || _isCovered) {
        GetNode()->SetActive(isOnHost);
        GetNode()->SetAsLastSibling();
        return;
    }
    // Called while the subscriptions, and any hold on the edits, are still in place. Unlike
    // Close(), this way out doesn't call _onClose.
    OnAbandoned();
    _whileOpen.Clear();
    Hub::Unsubscribe<OverlayRefreshMessage>(*this);
    OnClosed();
    _slideComponent->Hide(/*skipMovementAnimation=*/true);
}

void RoundConfigOverlay::OnGameChanged(Game::GameEventPtr const& game, Game::EventRoundPtr const& currentRound)
{
    if (game != _game)
        return;
    Game::EventRoundPtr round = game->RoundTemplate;
    if (_subject != Subject::Template) {
        // A new round has a negative id until it is saved. If -1 has become 57, the search for -1
        // finds nothing and the round that came with the event takes its place.
        round = game->GetRoundById(_round->Id());
        if (!round && _round->Id() < 0)
            round = currentRound; // The server has given it its id.
    }
    // A round with a server id that the game no longer has keeps its last state on the page.
    if (!round)
        return;
    _round = round;
    if (_page.Type == Contests)
        _contests->Update(round);
    else if (_page.Type != GameFormatSettings) // What is being edited there stays.
        SetupPage(_page);
}

// ---- Pages

void RoundConfigOverlay::ShowPage(Page page, Buttons buttons, PageMove move)
{
    _page = page;
    _backButton->SetActive(buttons.HasBack);
    // Also takes back a Cancel::Closes that a failed last step had offered on the page before.
    OfferCancel(buttons.HasCancel ? Cancel::Discards : Cancel::None);
    _nextButton->SetActive(buttons.HasNext);
    _nextButtonLabel->SetTerm(buttons.IsLastStep ? "Done" : "Next");
    _pagingComponent->SetPage(SetupPage(page), GetTitle(page), move);
}

std::string RoundConfigOverlay::GetTitle(Page const& page) const
{
    // Summary breaks out to the return at the end, which also covers a value outside the enum.
    switch (page.Type) {
    case Date:
        return Get("StartDate");
    case Course:
        return Get("Course");
    case GameFormatList:
        return Get(page.IsPrimary ? "PrimaryGame" : "SideGame");
    case GameFormatSettings:
        return Get("GameFormat");
    case GameFormats:
        return Get("GameFormats");
    case Contests:
        return Get("Contests");
    case Summary:
        break;
    }
    return Get("Summary");
}

Stage::Node& RoundConfigOverlay::SetupPage(Page const& page)
{
    // Makes a callback that opens a page of a fixed type for the format that was tapped. A tap on
    // side game 12 with GameFormatSettings opens {GameFormatSettings, false, 12}.
    auto const linkTo = [this](RoundConfigPage type) {
        return [this, type](bool isPrimary, int64_t formatId) { OpenConfigPage({type, isPrimary, formatId}); };
    };
    switch (page.Type) {
    case Date:
        _date->Init(_game, _round);
        return *_datePage;
    case Course:
        // Only for a user who may edit, and before the course page is set up from the same round.
        if (_canEdit)
            _holes.Fit(*_game, _round);
        _course->Setup(_game, _round);
        return *_course->GetNode();
    case GameFormatSettings:
        _gameFormatSettings->Setup(*_round, page.IsPrimary, page.FormatId, _canEdit);
        return *_gameFormatSettings->GetNode();
    case Contests:
        _contests->Setup(_game, _round);
        return *_contests->GetNode();
    case Summary:
        _summary->Setup(_game, _round);
        return *_summary->GetNode();
    // This class has no separate list page. A derived class that offers one must override this
    // method, or the page of chosen formats comes up instead.
    case GameFormatList:
    case GameFormats:
        break;
    }
    _gameFormats->Setup(*_round,
        {.IsCreatingRound = IsNewRound(),
            .CanEdit = _canEdit,
            .CanReplaceFormats = CanReplaceFormats(),
            .OnEditGameFormat = linkTo(GameFormatSettings),
            .OnChangeGameFormat = linkTo(GameFormatList),
            .OnEditContests = [this] { OpenConfigPage({Contests}); }});
    return *_gameFormats->GetNode();
}

// ---- Buttons

bool RoundConfigOverlay::MayAct() const
{
    // A press during a running action is logged and then refused; one on a closed sheet is refused
    // silently.
    if (_isActionRunning)
        Services::Need<GameSession::GameService>().Analytics.Error(Error::DuplicateAction());
    return _slideComponent->IsOpen && !_isActionRunning;
}

Task<> RoundConfigOverlay::Run(Task<> step)
{
    _isActionRunning = true;
    // The guard also resets the flag when the step throws. Otherwise MayAct() would refuse each
    // press until the next Begin().
    ScopeGuard const done(this, [this] { _isActionRunning = false; });
    co_await step;
}

Task<> RoundConfigOverlay::OnClick_Next()
{
    if (!MayAct())
        co_return;
    // Noted beforehand, since the step may turn to another page.
    bool const isLastPage = _page.Type == Summary;
    co_await Run(Proceed());

    // A first round can't be discarded. If it can't be sent either, it may be left as it is, to go out later.
    if (isLastPage && _slideComponent->IsOpen && _cancel == Cancel::None)
        OfferCancel(Cancel::Closes);
}

void RoundConfigOverlay::OfferCancel(Cancel cancel)
{
    // State and button change together, because the back gesture goes by _cancel and not by the
    // button.
    _cancel = cancel;
    _cancelButton->SetActive(cancel != Cancel::None);
}

void RoundConfigOverlay::OnClick_Previous()
{
    if (MayAct())
        GoBack();
}

Task<> RoundConfigOverlay::OnClick_Cancel()
{
    if (!MayAct())
        co_return;
    // Nothing is discarded in this case, so there is no question to ask.
    if (_cancel == Cancel::Closes)
        co_return Close();
    bool const isConfirmed = co_await Shell::PopupManager::Confirm(Get("Popup_Cancel_Title"),
        Get("Popup_Cancel_Content"), Get("RoundConfig_Discard"), Get("RoundConfig_KeepEditing"));
    // Asked again because the popup doesn't count as a running action: the sheet may have closed
    // or another step begun while it was up.
    if (isConfirmed && MayAct())
        co_await Run(OnConfirmCancel());
}

void RoundConfigOverlay::OnClick_OpenConfigPage(RoundConfigPage type)
{
    // The template passes only the type, so the page opens with the defaults: the primary slot and
    // format 0.
    if (MayAct())
        OpenConfigPage({type});
}

void RoundConfigOverlay::OnBackNavigationRequested()
{
    // Goes from the front-most sibling down to this sheet. With a view, the sheet and a picker in
    // that order, back releases the picker and leaves the sheet open. It returns right after the
    // release, which may change the list.
    auto const& siblings = GetNode()->Parent()->Children();
    for (auto above = siblings.rbegin(); above->get() != GetNode(); ++above) {
        if ((*above)->IsSelfActive() && (*above)->Tag() != RouteViewController::ViewTag)
            return Stage::PoolingSystem::Release(above->get()); // A picker.
    }
    // Cancel comes first if it is offered. Otherwise back goes one step back, even without a back
    // button, except for a new round on its first or last page: there, without that button,
    // nothing happens.
    bool const isAtAnEnd = IsNewRound() && (_page.Type == Date || _page.Type == Summary);
    if (_cancel != Cancel::None)
        TaskUtils::Forget(OnClick_Cancel());
    else if (_backButton->IsSelfActive() || !isAtAnEnd)
        OnClick_Previous();
}

bool RoundConfigOverlay::HandleError(ErrorPtr const& error, std::string_view step) const
{
    return Setup::ReportError(error, Name(), step);
}

MemberTable const& RoundConfigOverlay::Members()
{
    // The class is abstract, so it is the derived classes that are registered as components; they
    // need these entries for the shared template.
    static auto const table = MemberTable::Of<RoundConfigOverlay>({
        Field<&RoundConfigOverlay::_slideComponent>(),
        Field<&RoundConfigOverlay::_pagingComponent>(),
        Field<&RoundConfigOverlay::_cancelButton>(),
        Field<&RoundConfigOverlay::_backButton>(),
        Field<&RoundConfigOverlay::_nextButton>(),
        Field<&RoundConfigOverlay::_nextButtonLabel>(),
        Field<&RoundConfigOverlay::_datePage>(),
        Field<&RoundConfigOverlay::_date>(),
        Field<&RoundConfigOverlay::_course>(),
        Field<&RoundConfigOverlay::_contests>(),
        Field<&RoundConfigOverlay::_gameFormats>(),
        Field<&RoundConfigOverlay::_gameFormatSettings>(),
        Field<&RoundConfigOverlay::_summary>(),
        Handler<&RoundConfigOverlay::OnClick_Next>(),
        Handler<&RoundConfigOverlay::OnClick_Previous>(),
        Handler<&RoundConfigOverlay::OnClick_Cancel>(),
        Handler<&RoundConfigOverlay::OnClick_Dimmer>(),
        Handler<&RoundConfigOverlay::OnClick_OpenConfigPage>(),
    });
    return table;
}

}
