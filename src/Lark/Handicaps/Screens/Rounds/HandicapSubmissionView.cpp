/*
 * Shows the handicap before and after a card was sent, behind a progress bar that runs on a timer
 * and measures nothing. OnOpen takes the two values from the cache and plays the bar once, after
 * which ToggleElementStates swaps it for the result. Copying the new value into the profile plays
 * the bar again around the real request, and success leaves the page through OnClick_Close.
 */
#include "Lark/Handicaps/Screens/Rounds/HandicapSubmissionView.h"

#include "Core/TaskUtils.h"
#include "Lark/Ads/Screens/FullscreenAdObject.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/RateAppManager.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::Router;

void HandicapSubmissionView::OnOpen(Shell::ViewContext const& context, bool)
{
    // Checked before the cache is read, so leaving here doesn't consume the data.
    if (!Whs().Manager.Current()) {
        Router::PreviousOrDefault();
        return;
    }
    auto const textOf = [](std::string const& value) {
        // Text without a single digit, such as an empty string or a lone dash, shows as "-" and
        // never reaches the conversion.
        return value.find_first_of("0123456789") == std::string::npos ? "-" : Handicap::ServerToUserString(value);
    };
    auto const data = Storage::MemoryCache::Consume<Data>(context.GetParam("datakey"));
    _newHCPValue->SetText(textOf(data.NewHandicapValue));
    _oldHCPValue->SetText(textOf(data.OldHandicapValue));
    _progress = SimulateScorecardSending(1)->OnComplete([this] { ToggleElementStates(/*isSending=*/false); });
}

void HandicapSubmissionView::ToggleElementStates(bool isSending)
{
    _statusText->SetTerm(isSending ? "eBHCPDataSubmissionView_73_5" : Whs().Theme().ScorecardSubmittedKey);
    _sendCardProgressBar->GetNode()->SetActive(isSending);
    _result->SetActive(!isSending);
}

TweenPtr HandicapSubmissionView::SimulateScorecardSending(float seconds)
{
    ToggleElementStates(/*isSending=*/true);
    // OutQuart starts fast and slows down: after half the time the bar is already at about 94%.
    return Tweens::Value(0, 1, seconds, [this](float value) { _sendCardProgressBar->SetValue(value); })
        ->SetEase(Ease::OutQuart)
        ->SetOwner(this);
}

Task<> HandicapSubmissionView::OnClick_UpdateHCPToLark()
{
    Whs().Analytics.Log("LarkUpdateHCPtoLarkButton");
    // No OnComplete here: the answer ends the bar, early if it is quick, while a slow one leaves
    // it standing full after three seconds.
    _progress = SimulateScorecardSending(3);
    auto const error = co_await Whs().Manager.TrySyncHcpWithProvider();
    ToggleElementStates(/*isSending=*/false);
    ShowError(*this, error, "HandicapSubmissionView::OnClick_UpdateHCPToLark");
    // The golfer may have left during the wait, and closing would then navigate away from another
    // page.
    if (!error && ShouldUpdate())
        OnClick_Close();
}

// Not when the golfer is about to be asked for a rating.
static Task<> ShowPostRoundAd()
{
    // The returned error is a reason not to ask for a rating, so having one is what lets the ad
    // through.
    auto const reasonNotToAsk = co_await Shell::RateAppManager::GetShowRateAppError();
    if (reasonNotToAsk)
        Ads::FullscreenAdObject::TryShow(Ads::InHouseAdUnit::PostRound, Ads::AdManager::AdDisplayDurationSettingKey);
}

void HandicapSubmissionView::OnClick_Close()
{
    // Logged after a successful copy as well, since that also ends here.
    Whs().Analytics.Log("LarkUpdateHCPtoLarkButtonClose");
    TaskUtils::Forget(ShowPostRoundAd());
    // Cleared before moving on, so that going back from the landing page doesn't return to a card
    // already sent.
    Router::History().Clear(/*keepLatest=*/false);
    Router::Next("/landingpage");
}

MemberTable const& HandicapSubmissionView::Members()
{
    static auto const table = MemberTable::Of<HandicapSubmissionView, ViewBase>({
        Field<&HandicapSubmissionView::_statusText>(),
        Field<&HandicapSubmissionView::_sendCardProgressBar>(),
        Field<&HandicapSubmissionView::_result>(),
        Field<&HandicapSubmissionView::_newHCPValue>(),
        Field<&HandicapSubmissionView::_oldHCPValue>(),
        Handler<&HandicapSubmissionView::OnClick_UpdateHCPToLark>(),
        Handler<&HandicapSubmissionView::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HandicapSubmissionView>("HandicapSubmissionView");

}
