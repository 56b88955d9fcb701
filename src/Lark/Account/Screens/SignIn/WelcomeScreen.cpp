/*
 * Shows a greeting whose two lines slide across the screen, then closes itself and may start the
 * tour of the page below. Open puts the screen on the canvas and stores it, together with the
 * pending tour, in a state shared by the static methods. From there Setup, the slides, DelaydClose
 * and Close follow one another without the caller waiting. The pending tour is taken once, by
 * Close or by a page that asks after the greeting has gone.
 */
#include "Lark/Account/Screens/SignIn/WelcomeScreen.h"

#include <utility>

#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Account {

using namespace Stage;

namespace {

struct State {
    Handle<WelcomeScreen> Greeting;
    bool IsTourDue = false;
};

PerUser<State> s_state;

}

void WelcomeScreen::Open(Gender gender, bool showOnboarding)
{
    auto const canvas = Shell::AppCanvas::Instance();
    if (auto const screen = canvas ? canvas->OpenResourceToView<WelcomeScreen>(
                                         "UI/Overlays/WelcomeScreen", /*ignoreStatusBarAndSafeArea=*/true)
                                   : nullptr) {
        *s_state = {.Greeting = screen, .IsTourDue = showOnboarding};
        screen->Setup(gender);
    }
}

// While the greeting is active, the exchange isn't reached and the tour stays due. Afterwards the
// first call returns the flag and clears it.
bool WelcomeScreen::TakeMissedTour()
{
    auto const& greeting = s_state->Greeting;
    return !(greeting && greeting->IsActiveAndEnabled()) && std::exchange(s_state->IsTourDue, false);
}

Task<> WelcomeScreen::Setup(Gender gender)
{
    _title->SetText(Texts::ScriptLocalization::Get(_titleTerm));
    // Any gender but male takes the "_Female" text, so the term needs both variants.
    _subtitle->SetText(Texts::ScriptLocalization::Get(_subtitleTerm + (gender == Gender::male ? "_Male" : "_Female")));
    ResetPosition(_titleRect.Get());
    ResetPosition(_subTitleRect.Get());
    co_await TaskUtils::SafeDelay(100);
    // Both slides start together and last equally long; only the second carries the closing, so
    // that it happens once.
    SlideAlignment(_titleRect.Get(), {});
    SlideAlignment(_subTitleRect.Get(), [this] { DelaydClose(); });
}

// Pivot and anchors share their x: at 1 the right edges of text and parent meet, at 0 the left
// ones. Sliding x therefore needs no widths.
void WelcomeScreen::ResetPosition(Node* rect)
{
    rect->SetPivot({1, 1});
    rect->SetAnchors({1, 1}, {1, 1});
}

// From the right edge to the left one, whatever the length of the text.
void WelcomeScreen::SlideAlignment(Node* rect, std::function<void()> onComplete)
{
    Tweens::Value(1, 0, _animationDuration,
        [rect = Handle<Node>(rect)](float x) {
            // The node may be gone before the tween ends.
            if (!rect)
                return;
            rect->SetPivot({x, 1});
            rect->SetAnchors({x, 1}, {x, 1});
        })
        ->SetEase(Ease::OutCubic)
        ->SetOwner(this)
        ->OnComplete(std::move(onComplete));
}

Task<> WelcomeScreen::DelaydClose()
{
    co_await TaskUtils::SafeDelay(_closingDelay);
    Close();
}

void WelcomeScreen::Close()
{
    // Released first, because TakeMissedTour refuses as long as the greeting is active.
    PoolingSystem::Release(this);
    auto const page = dynamic_cast<IOnboardingView*>(Shell::RouteViewController::CurrentView());
    // The page is tested before the flag is taken: if the current page has no tour, the flag
    // survives for a later TakeMissedTour.
    if (page && TakeMissedTour())
        page->StartOnBoarding();
}

MemberTable const& WelcomeScreen::Members()
{
    static auto const table = MemberTable::Of<WelcomeScreen>({
        Field<&WelcomeScreen::_titleRect>(),
        Field<&WelcomeScreen::_subTitleRect>(),
        Field<&WelcomeScreen::_title>(),
        Field<&WelcomeScreen::_subtitle>(),
        Field<&WelcomeScreen::_titleTerm>(),
        Field<&WelcomeScreen::_subtitleTerm>(),
        Field<&WelcomeScreen::_animationDuration>(),
        Field<&WelcomeScreen::_closingDelay>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<WelcomeScreen>("WelcomeScreen");

}
