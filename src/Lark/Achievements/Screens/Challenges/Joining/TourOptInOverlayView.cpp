/*
 * Shows a challenge's terms in an overlay whose accept button works only while a toggle is on.
 * Open obtains the overlay and Setup fills it and resets what an earlier use may have left, since
 * closing releases it to a pool. Accepting runs the callback and closes the overlay, while
 * cancelling just closes it. No join request is sent from here; what follows acceptance is up to
 * the callback.
 */
#include "Lark/Achievements/Screens/Challenges/Joining/TourOptInOverlayView.h"

#include <utility>

#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"
#include "Lark/Controls/Input/Buttons/ImageToggle.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using namespace Stage;

void TourOptInOverlayView::Open(Challenge const& challenge, std::function<void()> callback)
{
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<TourOptInOverlayView>("UI/Challenges/TourOptIn", /*ignoreStatusBarAndSafeArea=*/true)
        ->Setup(challenge, std::move(callback));
}

void TourOptInOverlayView::Setup(Challenge const& challenge, std::function<void()> callback)
{
    // A challenge without terms falls back on a default OptInfo, so the overlay opens for it too,
    // unlike ChallengeOptIn.
    auto const terms = challenge.OptIn.value_or(OptInfo());
    _acceptCallback = std::move(callback);
    _imageToggle->SetIsOn(false);
    // The button is disabled directly, so this does not depend on SetIsOn reporting a change when
    // the toggle was already off.
    Toggled(false);
    _contentText->SetText(terms.Text);
    // A reused overlay could otherwise open where the last reader stopped scrolling.
    _scrollRect->SetVerticalPosition(1);
    ShowPicture(*_headerLogo, terms.LogoImageUrl);
    ShowPicture(*_headerBackground, challenge.CoverImageUrl);
}

void TourOptInOverlayView::Toggled(bool isOn) { _acceptButton->SetInteractable(isOn); }

void TourOptInOverlayView::AcceptOptInClicked()
{
    // The member is emptied before the call, so a second click finds nothing to run and the
    // callback runs once for each Setup.
    if (auto const callback = std::exchange(_acceptCallback, {}))
        callback();
    PoolingSystem::Release(this);
}

// The callback is not run; the next Setup overwrites it.
void TourOptInOverlayView::CancelClicked() { PoolingSystem::Release(this); }

MemberTable const& TourOptInOverlayView::Members()
{
    static auto const table = MemberTable::Of<TourOptInOverlayView>({
        Field<&TourOptInOverlayView::_imageToggle>(),
        Field<&TourOptInOverlayView::_acceptButton>(),
        Field<&TourOptInOverlayView::_contentText>(),
        Field<&TourOptInOverlayView::_scrollRect>(),
        Field<&TourOptInOverlayView::_headerBackground>(),
        Field<&TourOptInOverlayView::_headerLogo>(),
        Handler<&TourOptInOverlayView::Toggled>(),
        Handler<&TourOptInOverlayView::AcceptOptInClicked>(),
        Handler<&TourOptInOverlayView::CancelClicked>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<TourOptInOverlayView>("TourOptInOverlayView");

}
