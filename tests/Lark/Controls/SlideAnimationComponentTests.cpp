/*
 * Opens, closes and reverses a sliding panel, and checks its place, the dimmer, the nodes tied to
 * its state and the events it sends. SlideTest builds a panel of height 400 and adds a word to
 * Events for each event, so one string shows both their number and their order. Waits of half a
 * second let a movement finish; shorter ones catch it on its way.
 */
#include "Lark/Controls/Motion/SlideAnimationComponent.h"

#include <doctest/doctest.h>

#include "Lark/Shell/Overlays/DimmerImage.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

struct SlideTest : StageTest {
    SlideTest()
    {
        Templates::Define("Test/Slide", R"(<Node>
            <Node Name="Dimmer"><Box/><DimmerImage/></Node>
            <Node Name="Panel" Bottom="0" Height="400"><SlideAnimationComponent _dimmer="Dimmer" _openedStateElements="Shown" _closedStateElements="Closed"
                _fadeWithStateElements="Faded" _offsetForHiddenRect="20" YPosition="120"/></Node>
            <Node Name="Shown"/><Node Name="Closed"/><Node Name="Faded"><CanvasGroup/></Node></Node>)");
        auto const root = Templates::Instantiate("Test/Slide", Root);
        Slide = root->GetComponentInChildren<SlideAnimationComponent>();
        Slide->OnOpen.Add(Slide, [this] { Events += "open "; });
        Slide->OnClose.Add(Slide, [this] { Events += "close "; });
    }
    Node* Find(std::string_view name) { return Root->FindDeep(name); }
    Vec2 Place() const { return Slide->GetNode()->AnchoredPosition(); }

    SlideAnimationComponent* Slide;
    std::string Events;
};

}

TEST_CASE_FIXTURE(SlideTest, "A panel slides in and out, and takes along what belongs to it")
{
    Slide->Open();
    // The panel is put at its hidden place at once: its height of 400 and the offset of 20 make
    // 420 below.
    CHECK(Place().Y == -420);
    CHECK(Find("Shown")->IsSelfActive());
    CHECK_FALSE(Find("Closed")->IsSelfActive());
    CHECK(Find("Faded")->GetComponent<CanvasGroup>()->Alpha() == 0);
    Wait(0.5f);
    CHECK(Place().Y == 120);
    CHECK(Find("Faded")->GetComponent<CanvasGroup>()->Alpha() == 1);
    CHECK(Find("Dimmer")->GetComponent<CanvasGroup>()->Alpha() == Approx(0.6f));
    CHECK(Events == "open ");

    // It turns round where it is.
    Slide->OnClick_Open();
    Slide->OnClick_ToggleElement();
    Step();
    CHECK(Place().Y > 60);
    CHECK_FALSE(Find("Shown")->IsSelfActive());
    Wait(0.5f);
    CHECK(Place().Y == -420);
    // After a slide the node stays active, while closing without movement below deactivates it.
    CHECK(Slide->GetNode()->IsSelfActive());
    CHECK(Events == "open close ");

    Slide->Open();
    Wait(0.5f);
    Slide->Close();
    Wait(0.1f);
    auto const place = Place().Y;
    Slide->Open();
    CHECK(Place().Y == place);
    Wait(0.5f);
    CHECK(Place().Y == 120);
    Slide->Close();
    Wait(0.5f);
    // Two calls follow, but only one more "close" may be added.
    Events = "open close ";
    Slide->OnClick_Close();
    Slide->Close(); // Tells it, though it is closed already.
    Wait(0.5f);
    CHECK(Events == "open close close ");
}

TEST_CASE_FIXTURE(SlideTest, "Without movement a panel is there or gone at once")
{
    Slide->Open(true);
    // Opened this way the panel stands at 0, not at its YPosition of 120, and no event is sent.
    CHECK(Place().Y == 0);
    CHECK(Find("Dimmer")->GetComponent<CanvasGroup>()->Alpha() == Approx(0.6f));
    Slide->Close(true);
    CHECK_FALSE(Slide->GetNode()->IsSelfActive());
    CHECK(Events.empty());

    // The direction is that of opening, so the hidden place lies on the opposite side. Sideways it
    // is the width that counts, with the same 20 added.
    std::pair<Direction, Vec2> const cases[] = {{Direction::Up, {0, -420}}, {Direction::Down, {0, 420}},
        {Direction::Left, {1100, 0}}, {Direction::Right, {-1100, 0}}};
    for (auto const& [direction, hidden] : cases) {
        Slide->Open(true, direction);
        Events.clear();
        // Hide reports the closing even without movement, unlike Close above.
        Slide->Hide(true);
        CHECK(Place() == hidden);
        CHECK(Events == "close ");
        // Undoes the hidden place, so that the next case starts from zero.
        Slide->GetNode()->SetAnchoredPosition({});
    }
}

}
