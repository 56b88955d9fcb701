/*
 * Puts the controls that tell of loading, messages and errors into a scene, lets simulated time
 * pass and checks what is on screen. Most cases define a small template, take one component out of
 * it and call it directly. The loading indicator is static instead: owners are handed to it, and
 * its case needs no template. The waits lie just before or after the moment at which a delay or
 * fade should end, so changing a duration in a control can break the checks here.
 */
#include "Lark/Controls/Lists/SkeletonLoader.h"
#include "Lark/Controls/Lists/Spinner.h"
#include "Lark/Controls/Overlays/ToastMessage.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"

#include <doctest/doctest.h>

#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

// It has no state, since the indicator is given just its address. Being Trackable matters in the
// last block of the first case, where an owner dies without calling Hide.
struct Owner : Trackable {};

struct LoadingTest : StageTest {
    template<typename T>
    T* Build(std::string const& content)
    {
        // The name is the same for all calls, so a second Build within a case, as with the toasts,
        // relies on the new content replacing the old one.
        Templates::Define("Test/Loading", content);
        return Templates::Instantiate("Test/Loading", Root)->template GetComponentInChildren<T>(true);
    }
};

}

TEST_CASE_FIXTURE(LoadingTest, "The loading indicator shows as long as somebody loads")
{
    int taps = 0;
    Root->AddComponent<Box>();
    Root->AddComponent<Button>()->OnClick.Add(Root, [&] { ++taps; });
    Owner a;
    Owner b;
    // Hiding an owner that has shown nothing must change nothing.
    Shell::LoadingIndicator::Hide(&a);

    // Quick work shows nothing, though it may block touches.
    Shell::LoadingIndicator::Show(&a, {.ForceShow = true, .PreventInput = true});
    Wait(0.3f);
    CHECK_FALSE(Shell::LoadingIndicator::IsVisible());
    Tap({500, 500});
    CHECK(taps == 0);
    Shell::LoadingIndicator::Hide(&a);
    // Long enough for a delayed show to turn up if Hide had not called it off.
    Wait(0.5f);
    CHECK_FALSE(Shell::LoadingIndicator::IsVisible());
    Tap({500, 500});
    CHECK(taps == 1);

    // Without PreventInput the indicator is visible, but the tap below still reaches the button
    // and makes it two.
    Shell::LoadingIndicator::Show(&a);
    Step(2);
    CHECK(Shell::LoadingIndicator::IsVisible());
    Tap({500, 500});
    CHECK(taps == 2);
    Shell::LoadingIndicator::Show(&b, {.PreventInput = true});
    // The owner a asks again without blocking, and b, which did ask for it, leaves first. The tap
    // is swallowed all the same, so blocking lasts as long as the indicator and doesn't end with
    // the owner that wanted it.
    Shell::LoadingIndicator::Show(&a);
    Shell::LoadingIndicator::Hide(&b);
    Step(2);
    CHECK(Shell::LoadingIndicator::IsVisible());
    Tap({500, 500}); // Blocked until the last one has gone.
    CHECK(taps == 2);
    Shell::LoadingIndicator::Hide(&a);
    // Checked without a step in between: the last Hide takes effect at once.
    CHECK_FALSE(Shell::LoadingIndicator::IsVisible());

    {
        // Goes out of scope while it is still loading. One step later the indicator must have
        // dropped it and given the input back, or a forgotten Hide would block the screen for
        // good.
        Owner gone;
        Shell::LoadingIndicator::Show(&gone, {.PreventInput = true});
        Step(2);
        CHECK(Shell::LoadingIndicator::IsVisible());
    }
    Step();
    CHECK_FALSE(Shell::LoadingIndicator::IsVisible());
    Tap({500, 500});
    CHECK(taps == 3);
}

TEST_CASE_FIXTURE(LoadingTest, "A spinner turns while its list is pulled down")
{
    auto const spinner =
        Build<Spinner>(R"(<Node><Node Name="Content"><Node Name="Spinner"><Box/><Spinner/></Node></Node></Node>)");
    // This is the node called Content, whose position stands for how far the list is pulled.
    auto const content = spinner->GetNode()->Parent();
    Step();
    auto const isShown = [&] { return spinner->GetComponent<Box>()->IsEnabled(); };
    CHECK_FALSE(isShown());
    // The limit is 150 and doesn't count itself: at -151 the box is enabled and the node turns, at
    // -150 it is hidden again.
    content->SetAnchoredY(-151);
    Step(2);
    CHECK(isShown());
    CHECK(spinner->GetNode()->EulerAngles().Z < 0);
    content->SetAnchoredY(-150);
    Step();
    CHECK_FALSE(isShown());
}

TEST_CASE_FIXTURE(LoadingTest, "More is shown when loading takes long")
{
    auto const spinner = Build<LoadingSpinnerComponent>(
        R"(<Node><LoadingSpinnerComponent _extraElements="More" _delayBeforeShowingExtraElements="0.5"/><Node Name="More"/></Node>)");
    auto const more = spinner->GetNode()->FindDeep("More");
    // The template doesn't make this node inactive, so the component has to switch it off before
    // the delay of 0.5 s begins.
    CHECK_FALSE(more->IsSelfActive());
    Wait(0.6f);
    CHECK(more->IsSelfActive());
    // Hiding the spinner takes the extra node with it at once, though it isn't a child of the
    // spinner's own component but named by a field.
    spinner->GetNode()->SetActive(false);
    CHECK_FALSE(more->IsSelfActive());
}

TEST_CASE_FIXTURE(LoadingTest, "A skeleton fades once")
{
    auto const skeleton = Build<SkeletonLoader>(
        R"(<Node><SkeletonLoader _visualParent="Visual" _canvasGroup="Visual"/><Node Name="Visual"><CanvasGroup/></Node></Node>)");
    auto const visual = skeleton->GetNode()->FindDeep("Visual");
    skeleton->Show();
    skeleton->Hide();
    // 0.2 s is in the middle of the fade, so the node is still active; the 0.6 s further down are
    // enough for a whole one.
    Wait(0.2f);
    CHECK(visual->IsSelfActive());
    skeleton->Hide(); // At once, as it isn't whole any more.
    CHECK_FALSE(visual->IsSelfActive());
    skeleton->Show();
    // The broken fade has left the group half transparent, so Show must set the alpha back to 1
    // and not just activate the node.
    CHECK(visual->GetComponent<CanvasGroup>()->Alpha() == 1);
    skeleton->Hide();
    Wait(0.6f);
    CHECK_FALSE(visual->IsSelfActive());
}

TEST_CASE_FIXTURE(LoadingTest, "Toasts come, stay long enough to be read and go")
{
    auto const toast = Build<ToastMessage>(R"(<Node><Use Template="Controls/ToastMessage" Text="Own text"/></Node>)");
    // The text written in the template must not be seen before the first Show.
    CHECK_FALSE(Shows("Own text"));
    toast->Show("Some term");
    Wait(0.6f);
    CHECK(Shows("Some term"));
    Wait(3);
    CHECK_FALSE(toast->GetNode()->IsSelfActive());
    // With two arguments it is the second one that can be read.
    toast->Show("Some term", "The password is wrong");
    Wait(0.6f);
    CHECK(Shows("The password is wrong"));

    auto const floating =
        Build<FloatDrivenToastMessage>(R"(<Node><Use Template="Controls/FloatingToast" Y="100"/></Node>)");
    auto const body = floating->GetNode()->FindDeep("Body");
    floating->Show({}, std::string(40, 'x'));
    // The body starts below the lower edge of the screen, where y is 0.
    CHECK(body->WorldRect().Top() <= 0);
    // At 4.4 s the body still rests with its lower edge at 100, the Y of the template. At 5.1 s it
    // must be fully transparent.
    Wait(4.4f);
    CHECK(body->WorldRect().Bottom() == Approx(100));
    Wait(0.7f);
    CHECK(floating->GetComponent<CanvasGroup>()->Alpha() == 0);
}

TEST_CASE_FIXTURE(LoadingTest, "An error takes the place of the hint below a field")
{
    auto const element = Build<ErrorMessageElement>(R"(<Node>
        <ErrorMessageElement _text="Error" _elementsToEnableWithError="Error" _elementsToDisableWithError="Hint"/>
        <Node Name="Hint"><Label Text="At least 8 characters"/></Node><Node Name="Error" Active="false"><Label Text="Too short"/></Node></Node>)");
    element->EnableErrorMessage(true);
    Wait(0.4f);
    CHECK(Shows("Too short"));
    CHECK_FALSE(Shows("At least"));
    // The way back needs no wait: the hint returns and the error goes within the call, while the
    // error was given 0.4 s to appear.
    element->EnableErrorMessage(false);
    CHECK(Shows("At least"));
    CHECK_FALSE(Shows("Too short"));
}

}
