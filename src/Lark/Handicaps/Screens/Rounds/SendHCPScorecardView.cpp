/*
 * Lets a golfer check a handicap card, name a marker and send the card to the federation. OnOpen
 * decides which of the round's two formats counts, fills a card for each and prepares the marker
 * sheet. Each tap on the send button then takes the next missing step: marker, sign-in, score
 * check, sending. _shownStrokes ties these together: it holds what the marker saw, and a
 * difference from the current scores withdraws the marker. SendCard does the sending without
 * touching the page, so it can finish after the golfer has left.
 */
#include <string>
#include <vector>

#include "Lark/Results/Screens/Cards/RoundEnd.h"
#include "Core/Event.h"
#include "Core/Format.h"
#include "Core/ScopeGuard.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Controls/Tabs/SlidingTabIndicator.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Own/HandicapOverlay.h"
#include "Lark/Handicaps/Screens/Rounds/WHSLoadingWidget.h"
#include "Lark/Handicaps/Screens/Rounds/WHSRoundInfo.h"
#include "Lark/Handicaps/Screens/Rounds/WHSSubmit.h"
#include "Lark/Handicaps/Screens/WHSErrorPopups.h"
#include "Lark/Handicaps/Services/WHSRoundController.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSGameUtils.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Play/Screens/Keyboard/ScoreVerificationOverlay.h"
#include "Lark/Play/Screens/Players/HcpRoundMarkerComponent.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Lark/Results/Screens/Cards/BetterSendScorecard.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/WhileSignedIn.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Game::EventRoundPtr;
using Game::GameEventPtr;
using Game::RoundGroupPtr;
using Results::BoardContext;
using Shell::Router;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;

namespace {

// What the marker confirms of the golfer's card: each hole with its strokes.
std::vector<int> GetStrokes(Game::GameEvent const& game, Game::EventRound const& round)
{
    // A flat list of pairs: 4 strokes on hole 1 and 5 on hole 2 give {1, 4, 2, 5}. With the hole
    // numbers in it, comparing two lists also reveals a score that was added or moved to another
    // hole.
    std::vector<int> strokes;
    for (auto const& score : game.GetHoleScoresByUserId(round.Id(), Shell::SignedInUserId()))
        strokes.insert(strokes.end(), {score->HoleNumber, score->Strokes});
    return strokes;
}

}

// Sends the user's card of a handicap round to the federation, with the name of the marker.
class SendHCPScorecardView final : public GameSession::GameView {
public:
    static MemberTable const& Members();

private:
    static constexpr int VerifyScoreNotificationDelay = 300; // Milliseconds.
    static constexpr int MinNameLength = 1;

    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
        EventRoundPtr const& round, RoundGroupPtr const& group) override;
    void OnCurrentGameChanged(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const&) override;
    bool ShowCards(BoardContext const& board);
    bool VerifyGameSetup(GameEventPtr const& game, EventRoundPtr const& round);
    static bool ShowCard(Results::BetterSendScorecard& card, BoardContext const& board);
    void SetupTabs(BoardContext const& board, bool hasOtherCard);
    void OnTabChanged(int tab);

    void ShowMarkerPopup() { _markerSheet->Open(); }
    void SetMarker(std::string marker);
    void ClearMarkerNameField();

    Task<> NotifyOfVerification(int delay);
    Task<> VerifyAndSend();
    Task<> SendScorecard();

    void OnClick_SendScorecard();
    void OnClick_Previous();
    void OnClick_RoundInfo() { WHSRoundInfo::Open(); }
    void OnClick_ShareScorecard();

    Handle<Controls::SlidingTabIndicator> _gameTabs;
    Handle<Label> _primaryGameFormat;
    Handle<Label> _sideGameFormat;
    Handle<Results::BetterSendScorecard> _hcpScorecard;
    Handle<Results::BetterSendScorecard> _secondaryScorecard;
    Handle<Label> _markerField;
    Handle<Controls::BottomSheet> _markerSheet;
    Handle<Play::HcpRoundMarkerComponent> _markerEntry;
    Handle<WHSLoadingWidget> _loadingWidget;
    Handle<Label> _sendButtonText;

    std::string _fromRoute;
    std::string _marker; // Empty until one is chosen.
    int64_t _signInRoundId = 0; // Whose card has led to the federation's sign-in, which leads back to it.
    std::vector<int> _shownStrokes; // What the marker confirms.
    bool _primaryHCPRound = true; // Else the side format is the one that counts.
    bool _hasHcpCard = false;
    bool _verifyScores = false;
    bool _isVerifyNotified = false;
    // Blocks a second tap and holds back OnCurrentGameChanged while a card is on its way.
    bool _isSendingRound = false;
    LatestLoad _verification{this};
    Subscriptions _subscriptions;
};

void SendHCPScorecardView::OnCreate()
{
    GameView::OnCreate();
    _subscriptions += _markerEntry->Declined.Add([this] { _markerSheet->Close(); });
    _subscriptions += _markerEntry->Accepted.Add([this](std::string const& firstName, std::string const& lastName) {
        // One blank name is enough to leave the marker empty, and then the send button goes on
        // asking for one.
        SetMarker(Text::IsBlank(firstName) || Text::IsBlank(lastName) ? "" : firstName + " " + lastName);
        _markerSheet->Close();
    });
}

void SendHCPScorecardView::OnOpen(Shell::ViewContext const& context, bool isPrevious, GameEventPtr const& game,
    EventRoundPtr const& round, RoundGroupPtr const& group)
{
    // Everything below dereferences the game and the round. On failure this has already left the
    // page.
    if (!VerifyGameSetup(game, round))
        return;
    _fromRoute = context.GetParamOrDefault("from");
    // If the primary game is a team game or isn't legal for handicaps, the side format is taken as
    // the one that counts.
    _primaryHCPRound = !Game::GameFormatSettings::IsTeamGame({round->PrimaryGame()})
        && Game::GameFormatSettings::IsHcpLegal(/*primary=*/true, {round->PrimaryGame()});
    // The exchange stands first so that the remembered round is forgotten on every opening. A
    // return from the sign-in for the same round, or from a later page, keeps the marker; setting
    // it to itself renews the label and the button. A different round starts without one.
    if (std::exchange(_signInRoundId, 0) == round->Id() || isPrevious)
        SetMarker(_marker);
    else
        ClearMarkerNameField();
    _markerEntry->Setup(*game, group, MinNameLength);

    // ShowCards runs before the body of SetupTabs, which needs the _hasHcpCard that it sets.
    SetupTabs({game, round}, ShowCards({game, round}));

    _isVerifyNotified = false;
    // Only individual cards are checked, and only if the game demands it or the developer switch
    // is on.
    _verifyScores = Results::RoundEnd::IsIndividualCard(*round)
        && (game->ForceRoundScoreVerification() || Developers::CheatMenu::VerifyScores);
    if (_verifyScores)
        TaskUtils::Forget(NotifyOfVerification(VerifyScoreNotificationDelay));
}

// Another phone may correct the card. What golfer and marker have confirmed is what the federation gets.
void SendHCPScorecardView::OnCurrentGameChanged(
    GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const&)
{
    // The refresh inside SendCard can itself report a change. Reacting to it here would replace
    // the confirmed strokes during the sending, so SendScorecard calls this method again
    // afterwards.
    if (!round || _isSendingRound)
        return;
    // A copy, because ShowCards overwrites the member.
    auto const confirmed = _shownStrokes;
    ShowCards({game, round});
    // A card may have appeared or gone, so the visibility of the current tab is worked out again.
    OnTabChanged(_gameTabs->ActiveTabIndex());
    if (confirmed == _shownStrokes || _marker.empty())
        return;
    // Only the confirmation is withdrawn. The names in the entry sheet stay, unlike with
    // ClearMarkerNameField, so the marker needn't type them again.
    SetMarker({});
    TaskUtils::Forget(Shell::PopupManager::Ok(Get("SendHCP_Title"), Get("SendHCP_Corrected")));
}

// Returns whether there is one of the other format.
bool SendHCPScorecardView::ShowCards(BoardContext const& board)
{
    // Recorded together with the drawing of the cards, so that the list matches what is on the
    // screen.
    _shownStrokes = GetStrokes(*board.Game, *board.Round);
    _hasHcpCard = ShowCard(*_hcpScorecard, {board.Game, board.Round, _primaryHCPRound});
    return ShowCard(*_secondaryScorecard, {board.Game, board.Round, !_primaryHCPRound});
}

bool SendHCPScorecardView::VerifyGameSetup(GameEventPtr const& game, EventRoundPtr const& round)
{
    // The game and the round are tested before they are used. A user id of 0 means that nobody is
    // signed in.
    if (game && round && game->GetCourseById(round->CourseId()) && Shell::SignedInUserId() != 0)
        return true;
    Shell::PopupManager::Error(Get("SendHCPScoreCard_73_21"));
    for (auto const action : {"SendHCPScorecardView_VerificationFailure", "SendHCPScorecardView_MissingUserData"})
        Whs().Analytics.Log("Error_Popups_OnCourse", {{"event_action", action}});
    OnClick_Previous();
    return false;
}

// False if the user has neither a card nor a match in that format.
bool SendHCPScorecardView::ShowCard(Results::BetterSendScorecard& card, BoardContext const& board)
{
    auto const leaderboard = Game::GameEngineBridge::GetLeaderboard(board.IsPrimary);
    if (!leaderboard)
        return false;
    auto const own = GameSession::LeaderboardWrapperExtensions::GetScorecards(
        *leaderboard, *board.Game, board.Round->Id(), Shell::SignedInUserId());
    // A match takes precedence over a stroke card, and only the first of either is drawn. With
    // neither, the card keeps its old content, and the caller has to hide it by the result.
    if (!own.Matches.empty())
        card.SetDataMatchplay(board, own.Matches.front());
    else if (!own.Cards.empty())
        card.SetData(board, *own.Cards.front());
    return !own.Matches.empty() || !own.Cards.empty();
}

void SendHCPScorecardView::SetupTabs(BoardContext const& board, bool hasOtherCard)
{
    // Opens on the format that counts: tab 0 if that is the primary one, tab 1 if it is the side
    // format.
    int const tab = _primaryHCPRound ? 0 : 1;
    _gameTabs->GetNode()->SetActive(hasOtherCard);
    // Done even when the tabs are hidden, because other methods read the active index from them.
    _gameTabs->Init(tab, [this](int current, int) { OnTabChanged(current); });
    OnTabChanged(tab);
    if (!hasOtherCard)
        return;
    _primaryGameFormat->SetText(BoardContext{board.Game, board.Round, /*IsPrimary=*/true}.FormatTitle());
    _sideGameFormat->SetText(BoardContext{board.Game, board.Round, /*IsPrimary=*/false}.FormatTitle());
    _gameTabs->UpdateIndicatorNextFrame();
}

void SendHCPScorecardView::OnTabChanged(int tab)
{
    // True for tab 0 with a primary handicap round and for tab 1 with a side one. Tab 0 with a
    // side handicap round gives false == true and shows the other card.
    bool const isHcpTab = (tab == 0) == _primaryHCPRound;
    _hcpScorecard->GetNode()->SetActive(isHcpTab && _hasHcpCard);
    _secondaryScorecard->GetNode()->SetActive(!isHcpTab);
}

void SendHCPScorecardView::SetMarker(std::string marker)
{
    // Label and button are set together with the name, since the empty name also decides what the
    // next tap on the button does.
    _marker = std::move(marker);
    _markerField->SetText(_marker.empty() ? Get("SendHCPScoreCard_73_12") : Texts::Outside(_marker));
    _sendButtonText->SetTerm(_marker.empty() ? "SendHCPScoreCard_73_16" : "SendHCPScoreCard_73_23");
}

void SendHCPScorecardView::ClearMarkerNameField()
{
    _markerEntry->Clear();
    SetMarker({});
}

void SendHCPScorecardView::OnClick_SendScorecard()
{
    // The loading widget alone isn't relied on to keep a second tap away.
    if (_isSendingRound)
        return;
    if (_marker.empty()) {
        ShowMarkerPopup();
    } else if (!Whs().Manager.IsLoggedIn()) {
        // OnOpen compares this with its round to keep the marker when the sign-in leads back here.
        _signInRoundId = GameManager::CurrentRoundId();
        Whs().OpenProviderLogin(
            _fromRoute.empty() ? WHSService::RoutingIdentifierScorecard : _fromRoute, HandicapOverlay::Open);
    } else if (!_verifyScores) {
        TaskUtils::Forget(SendScorecard());
    } else if (!_isVerifyNotified) {
        // A tap before the delayed notice has appeared brings it up almost at once. The
        // confirmation then takes another tap.
        TaskUtils::Forget(NotifyOfVerification(/*delay=*/1));
    } else {
        Play::ScoreVerificationOverlay::OpenAsVerification([this](bool isConfirmed) {
            if (isConfirmed)
                TaskUtils::Forget(VerifyAndSend());
        });
    }
}

Task<> SendHCPScorecardView::NotifyOfVerification(int delay)
{
    co_await _verification.Only(TaskUtils::SafeDelay(delay));
    // Set only after the wait, so a notice that was never reached doesn't count as seen.
    _isVerifyNotified = true;
    Play::ScoreVerificationOverlay::OpenAsNotification();
}

Task<> SendHCPScorecardView::VerifyAndSend()
{
    auto& games = Services::Need<GameSession::GameService>();
    // A card that fails the check is not sent, and the marker stays for another attempt.
    bool const isVerified =
        co_await _verification.Only(games.VerifyScores(GameManager::CurrentRound(), GameManager::CurrentGroup()));
    if (isVerified)
        co_await SendScorecard();
}

namespace {

// A task of its own, so that SendCard can start it and return to the page without waiting for the
// golfer's answer.
Task<> OfferEndWithoutHandicap(ErrorPtr error)
{
    if (co_await WHSErrorPopups::OfferEndWithoutHandicap(error))
        (void)co_await WHSSubmit::EndWithoutHandicap();
}

// Goes on when the golfer leaves the page, who then hears of a failure, too. Returns whether the federation has the card.
Task<bool> SendCard(std::string marker, std::vector<int> confirmed, std::string fromRoute)
{
    // Taken before the first wait, because the golfer may open another round in the meantime.
    auto const game = GameManager::Current();
    auto const round = GameManager::CurrentRound();
    // The federation gets the card that the server has, so scores that wait on the device go first.
    auto error = co_await Shell::WhileSignedIn(GameManager::ForceRefreshCurrentGame());
    if (!error) {
        // The page withdraws the marker and explains the correction when it gets this false.
        if (GetStrokes(*game, *round) != confirmed)
            co_return false; // Another phone has changed it.
        error = co_await Shell::WhileSignedIn(
            Whs().Rounds.SendRound(marker, Shell::SignedInUserId(), round->Id(), /*force=*/false));
    }
    if (!error)
        co_return true;
    // The steps below add up: the link or the login is put in order first, and then the golfer
    // still gets a message unless the tee time conflict has opened its own.
    ReportError(error, "SendHCPScorecardView");
    // The next tap opens the login.
    if (error->CompareTo(Error::WHSLinkInvalid())) // Another phone has ended the link.
        TaskUtils::Forget(ProviderAPI::SyncLinkedAccounts());
    else if (error->CompareTo(Error::WHSExpiredToken(), true, /*compareStatusCode=*/true))
        TaskUtils::Forget(Whs().Manager.Logout());
    if (WHSRoundController::IsTeeTimeConflict(error))
        co_return false; // That has opened WHSSendConfirm.
    bool const isInRound = GameManager::Current() == game; // Else another one would be ended.
    // Ending the round without a handicap is offered only while the same game is still running and
    // the golfer didn't come from the round summary. Otherwise the message alone has to do.
    if (fromRoute == WHSService::RoutingIdentifierRoundSummary || !isInRound)
        WHSErrorPopups::ShowErrorPopup(error);
    else
        TaskUtils::Forget(OfferEndWithoutHandicap(error));
    co_return false;
}

}

Task<> SendHCPScorecardView::SendScorecard()
{
    _isSendingRound = true;
    _loadingWidget->StartLoading();
    // Set up before the first wait, so that each way out, early return included, frees the button
    // and stops the animation.
    ScopeGuard const done(this, [this] {
        _isSendingRound = false;
        _loadingWidget->CancelLoading();
    });
    // SendCard takes its arguments by value, so a later change of the marker or the strokes on the
    // page doesn't reach a card on its way. Only the waiting here depends on the page being open.
    bool const isSent = co_await Shell::WhilePageIsOpen(SendCard(_marker, _shownStrokes, _fromRoute));
    if (!isSent) {
        // The guard would reset this too late: the call below returns at once while the flag is
        // set. It catches up on changes held back during the sending.
        _isSendingRound = false;
        OnCurrentGameChanged(GameManager::Current(), GameManager::CurrentRound(), GameManager::CurrentGroup());
        co_return;
    }
    co_await Shell::WhilePageIsOpen(_loadingWidget->FinishLoading());
    // Cleared only after success, so a failed attempt can be repeated with the same marker, while
    // the next card needs a new confirmation.
    ClearMarkerNameField();
    Whs().Analytics.Log("LarkSendHCPScoreCard");
    WHSSubmit::Open(_fromRoute);
}

void SendHCPScorecardView::OnClick_Previous()
{
    // Leaving this way drops the marker, unlike a detour to the sign-in.
    ClearMarkerNameField();
    Router::PreviousOrDefault();
}

void SendHCPScorecardView::OnClick_ShareScorecard()
{
    // Tab 0 is the primary format whichever one counts for the handicap. Round 42 on tab 1 leads
    // to /round/sharescorecard/42/side.
    bool const isPrimary = _gameTabs->ActiveTabIndex() == 0;
    Router::Next(
        Format::Text("/round/sharescorecard/{0}/{1}", GameManager::CurrentRoundId(), isPrimary ? "primary" : "side"));
}

MemberTable const& SendHCPScorecardView::Members()
{
    // ShowMarkerPopup is listed as a handler too, so the sheet can be opened directly and not only
    // through the send button.
    static auto const table = MemberTable::Of<SendHCPScorecardView, GameView>({
        Field<&SendHCPScorecardView::_gameTabs>(),
        Field<&SendHCPScorecardView::_primaryGameFormat>(),
        Field<&SendHCPScorecardView::_sideGameFormat>(),
        Field<&SendHCPScorecardView::_hcpScorecard>(),
        Field<&SendHCPScorecardView::_secondaryScorecard>(),
        Field<&SendHCPScorecardView::_markerField>(),
        Field<&SendHCPScorecardView::_markerSheet>(),
        Field<&SendHCPScorecardView::_markerEntry>(),
        Field<&SendHCPScorecardView::_loadingWidget>(),
        Field<&SendHCPScorecardView::_sendButtonText>(),
        Handler<&SendHCPScorecardView::ShowMarkerPopup>(),
        Handler<&SendHCPScorecardView::OnClick_SendScorecard>(),
        Handler<&SendHCPScorecardView::OnClick_Previous>(),
        Handler<&SendHCPScorecardView::OnClick_RoundInfo>(),
        Handler<&SendHCPScorecardView::OnClick_ShareScorecard>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<SendHCPScorecardView>("SendHCPScorecardView");

}
