/*
 * Runs a guided tour of two phases over two buttons of a view and checks where the bubble and its
 * arrow lie and when the tour counts as completed. The fixture signs in, replaces the view behind
 * the route, opens it and starts the tour, so a case begins in the first phase. Phases are set up
 * in the template, apart from the target of the second one, which is handed over in code. Both
 * ways of ending, through the last button and by navigation, must report completion exactly once.
 */
#include "Lark/Controls/Overlays/OnboardingBubble.h"

#include "Lark/AppTest.h"
#include "Lark/Controls/Overlays/FadeOverlayCutOut.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"

using namespace Lark;

namespace {

struct TourTest : Testing::AppTest {
    Controls::OnboardingBubble* Tour;
    int Completions = 0;

    TourTest()
    {
        SignIn();
        // Has to be defined before the route is opened, as the view is built from it. Pin is
        // disabled in the first phase and is the button that continues in the second.
        DefineView("UI/Maps/GameGPS", R"xml(<Node>
            <ViewBase/>
            <Use Template="Controls/IconButton" Name="Zoom" Icon="add" Left="0" Top="300"/>
            <Use Template="Controls/IconButton" Name="Pin" Icon="flag" Right="200" Bottom="300"/>
            <OnboardingBubble _bubble="Bubble" _bubbleArrow="Arrow" _fadeOverlay="Hole" _contentText="Text" _buttonText="Button/Content/Label">
                <_onBoardingPhases Target="Zoom" PointsUp="true" CutOutSize="160 160" ContentTerm="Back" ButtonTerm="GotIt" DisableButtons="Pin" CustomActionButtons="Zoom"/>
                <_onBoardingPhases CutOutSize="160 160" ContentTerm="EndRound" ButtonTerm="GotIt" ContinueButtons="Pin" FadeDimmerOnTouch="true"/>
            </OnboardingBubble>
            <Node Name="Hole" Width="1" Height="1" Active="false"><FadeOverlayCutOut/></Node>
            <Use Template="Controls/HintBubble" Name="Bubble" OnClick="GoToNextPhase" Active="false"><CanvasGroup/></Use>
        </Node>)xml");
        Open("/gps/5");
        Tour = Shell::RouteViewController::CurrentView()->GetNode()->GetComponent<Controls::OnboardingBubble>();
        // The second phase names no Target, so it is looked up by its ContentTerm and given one
        // before the tour starts.
        Tour->SetPhaseBubbleTargetTransform("EndRound", FindNode("Pin"));
        Tour->StartOnBoarding([this] { ++Completions; });
        Settle();
    }

    Stage::Rect Area(std::string_view name) { return FindNode(name)->WorldRect(); }
};

}

TEST_CASE_FIXTURE(TourTest, "A tour points at one control after the other, and ends after the last")
{
    // Y grows upwards, so this puts the bubble below Zoom, with the arrow pointing up as PointsUp
    // asks.
    CHECK(Area("Bubble").Top() < Area("Zoom").Bottom());
    CHECK(Area("Arrow").Left() > Area("Bubble").Left()); // The target is further out.
    std::vector<bool> actions;
    Tour->OnCustomAction.Add(Tour, [&](bool isOn) { actions.push_back(isOn); });
    // A custom action button switches between on and off, and tapping it doesn't move the tour on.
    TapNode("Zoom");
    TapNode("Zoom");
    CHECK(actions == std::vector{true, false});

    Tap("Got it");
    Settle();
    // Without PointsUp the bubble lies above its target.
    CHECK(Area("Bubble").Bottom() > Area("Pin").Top());
    CHECK(Area("Arrow").Center().X == doctest::Approx(Area("Pin").Center().X));
    // The pointer stays down during the wait, because the dimmer is lighter for as long as the
    // touch lasts. Releasing first would let it return before the check.
    GetScene().GetInput().PointerDown(0, {100, 100});
    Wait(0.5f);
    CHECK(FindNode("Hole")->GetComponent<Controls::FadeOverlayCutOut>()->Color().A == doctest::Approx(0.25));
    GetScene().GetInput().PointerUp(0, {100, 100});

    TapNode("Pin");
    Settle();
    // With the tour over, the hole can't be found any more.
    CHECK(!FindNode("Hole"));
    CHECK(Completions == 1);
}

TEST_CASE_FIXTURE(TourTest, "Navigation ends a tour, once, and frees the buttons")
{
    auto const pin = FindNode("Pin")->GetComponent<Stage::Button>();
    // Disabled by the first phase, so leaving in the middle of it has to undo that.
    CHECK(!pin->IsSelfInteractable());
    CHECK_THROWS(Tour->SetPhaseBubbleTargetTransform("Unknown", nullptr));
    Open("/notifications");
    CHECK(Completions == 1);
    CHECK(pin->IsSelfInteractable());
    // Cleaning up a tour that has already ended must not report completion a second time.
    Tour->CleanUpOnboarding();
    CHECK(Completions == 1);
}
