/*
 * Opens popups, dimmers, sheets and panels on a canvas of 1080 by 1920, moves time on and checks
 * position, opacity and answers. Popups are opened through static calls and looked up as the
 * current popup, while the other controls come from templates written in the cases. Many checks
 * are about reuse: a closed overlay goes back to a pool, so a second opening must not show
 * anything left over from the first. Answers are collected as text in the fixture, which makes
 * both a missing and a doubled answer visible.
 */
#include "Lark/Controls/Overlays/CloseOnOutsideClick.h"
#include "Lark/Controls/Overlays/FadeInPopup.h"
#include "Lark/Controls/Overlays/FadeOverlayCutOut.h"
#include "Lark/Controls/Overlays/InfoPopup.h"
#include "Lark/Controls/Overlays/SlideOverlay.h"
#include "Lark/Shell/Overlays/ConfirmationPopup.h"
#include "Lark/Shell/Overlays/DimmerImage.h"
#include "Lark/Shell/Overlays/OkPopup.h"
#include "Lark/Shell/Overlays/OverlayBase.h"

#include <doctest/doctest.h>

#include "Lark/Shell/ShellTest.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"

namespace Lark::Controls {

using namespace Stage;
using doctest::Approx;

namespace {

// Adds a log of answers and a way to open a template written in place.
class OverlayTest : public Shell::ShellTest {
public:
    // The name is copied into the callback, as it outlives the call. Note("end") answered with yes
    // adds "end yes".
    std::function<void(bool)> Note(std::string name)
    {
        return [this, name](bool isConfirmed) { Answers.push_back(name + (isConfirmed ? " yes" : " no")); };
    }
    template<typename T>
    T* Open(std::string const& content)
    {
        // The counter is static and goes on from case to case, so content opened later doesn't
        // share a name, or an instance from the pool, with earlier content.
        Templates::Define("Test/Overlay" + std::to_string(++_count), content);
        return Canvas->OpenResourceToView<T>("Test/Overlay" + std::to_string(_count), true);
    }

    std::vector<std::string> Answers;

private:
    static inline int _count = 0;
};

}

TEST_CASE_FIXTURE(OverlayTest, "One popup is open at a time")
{
    Shell::ConfirmationPopup::Open("First", "?", "", "", Note("first"));
    // Opening the second closes the first without an answer, which is why the log holds just
    // "second yes".
    Shell::ConfirmationPopup::Open("Second", "?", "Sure", "", Note("second"));
    CHECK_FALSE(Shows("First"));
    Wait(0.3f);
    Tap("Sure");
    CHECK(Answers == std::vector<std::string>{"second yes"});
    CHECK_FALSE(Shows("Second"));
    // The popup is given up with the answer itself and not after it has faded out, so that a
    // callback can open the next one.
    CHECK(Shell::PopupWindow::CurrentPopup() == nullptr);

    // The answer may lead to the next question, which takes the same popup from the pool.
    Shell::ConfirmationPopup::Open("Third", "?", "", "", [&](bool) {
        Shell::ConfirmationPopup::Open("Fourth", "?", "", "", Note("fourth"));
        Shell::ConfirmationPopup::Open("Fifth", "?", "", "", Note("fifth"));
    });
    Wait(0.3f);
    // The labels were left empty, and the button then reads Cancel.
    Tap("Cancel");
    Wait(0.3f);
    CHECK(Shows("Fifth"));
    Tap("Cancel");
    CHECK(Answers.back() == "fifth no");
    // The two are "second yes" and "fifth no". The third writes no note, and the fourth was
    // replaced before it could be answered.
    CHECK(Answers.size() == 2);
}

TEST_CASE_FIXTURE(OverlayTest, "A popup shows only what it was given")
{
    Shell::OkPopup::Open("", "Saved", "", {});
    Wait(0.3f);
    CHECK(Shows("Saved"));
    auto const popup = Shell::PopupWindow::CurrentPopup()->GetNode();
    // An empty title switches its node off, so that it takes up no room.
    CHECK_FALSE(popup->FindDeep("Title")->IsSelfActive());
    auto const window = popup->FindDeep("Window");
    // Kept as the height of a short message, to compare with the long one below.
    auto const height = window->Height();
    Tap("OK");

    Shell::OkPopup::Open("No connection", "", "Try again", {});
    // This is still the node of the first popup, so the check relies on the pool handing the same
    // one out again.
    CHECK_FALSE(popup->FindDeep("Text")->IsSelfActive());
    Wait(0.3f);
    CHECK(Shows("Try again"));
    // Answers by key instead of by touch. Nothing may stay selected afterwards, or the next key
    // would go to a popup that is gone.
    TheScene.GetInput().PressKey({Stage::Key::Return});
    Wait(0.3f);
    CHECK_FALSE(Shows("Try again"));
    CHECK_FALSE(TheScene.GetInput().Selected());

    std::string text;
    // 200 times 29 characters make 5800, far more than fits into a window.
    for (int i = 0; i < 200; ++i)
        text += "Long ago there was a golfer. ";
    Shell::OkPopup::Open("Story", text, "", {});
    Wait(0.3f);
    auto const story = Shell::PopupWindow::CurrentPopup()->GetNode()->FindDeep("Window");
    CHECK(story->Height() > height);
    CHECK(story->Height() < 1400); // The text can be scrolled.
    Tap("OK");
}

TEST_CASE_FIXTURE(OverlayTest, "A large question slides in and out and is answered once")
{
    Shell::ConfirmationPopup::Open("End the round?", "All holes are in.", "End round", "Back", Note("end"), true);
    auto const page = Shell::PopupWindow::CurrentPopup()->GetNode()->FindDeep("Page");
    Step();
    // After one step the top edge is still in the lower half of the screen: the page has just
    // begun to come up.
    CHECK(page->WorldRect().Top() < 960);
    Wait(0.3f);
    CHECK(page->WorldRect() == Rect{0, 0, 1080, 1920});
    // Taken before the first tap, since the page slides away after it. The second tap goes to the
    // same place and must not add another answer.
    auto const button = page->FindDeep("ConfirmButton")->WorldRect().Center();
    Tap(button);
    Tap(button);
    Wait(0.3f);
    CHECK(Answers == std::vector<std::string>{"end yes"});
    CHECK_FALSE(Shows("End the round?"));

    Shell::ConfirmationPopup::Open("Again?", "", "", "", Note("again"), true);
    Wait(0.3f);
    // The page is the same pooled node that has slid out before, so it must come all the way back
    // in.
    CHECK(page->WorldRect() == Rect{0, 0, 1080, 1920});
    Tap("Cancel");
}

TEST_CASE_FIXTURE(OverlayTest, "A dimmer fades between nothing and its preset")
{
    auto const dimmer =
        Open<Shell::DimmerImage>(R"(<Node><Box/><DimmerImage _dimmerPreset="Dim40" _fadeDuration="0.2"/></Node>)");
    auto const group = dimmer->GetComponent<CanvasGroup>();
    CHECK(group->Alpha() == 0);
    // The darkness is in the alpha of the group; the colour of the box stays opaque.
    CHECK(dimmer->GetComponent<Graphic>()->Color().A == 1);

    std::vector<float> shares;
    bool isDone = false;
    auto const note = [&](float share, bool) { shares.push_back(share); };
    dimmer->FadeIn(note, [&] { isDone = true; });
    Wait(0.1f);
    // Half of the 0.2 s gives half of the preset: 0.4 / 2 = 0.2.
    CHECK(group->Alpha() == Approx(0.2f).epsilon(0.1));
    Wait(0.2f);
    CHECK(isDone);
    CHECK(group->Alpha() == Approx(0.4f));
    // The share is measured against the preset, so it is 1 when the alpha has reached 0.4.
    CHECK(shares.back() == 1);

    // A new fade takes the place of the old one.
    isDone = false;
    // Cut off after 0.1 s by the next FadeIn. Its callback must be dropped, as the fade out was
    // never finished.
    dimmer->FadeOut({}, [&] { isDone = true; });
    Wait(0.1f);
    dimmer->FadeIn(note);
    Wait(0.3f);
    CHECK_FALSE(isDone);
    CHECK(group->Alpha() == Approx(0.4f));

    // Without a darkness there is nothing to show a share of.
    dimmer->SetPreset(Shell::DimmerPreset::Dim0);
    // Emptied so that the shares of the earlier fades don't count in the check below.
    shares.clear();
    dimmer->FadeIn(note);
    Wait(0.3f);
    CHECK(std::ranges::all_of(shares, [](float share) { return share == 0; }));
    CHECK(Shell::DimmerImage::ParseAlpha(Shell::DimmerPreset(7)) == 1);
}

TEST_CASE_FIXTURE(OverlayTest, "An overlay fades in and goes back to the pool after it has faded out")
{
    auto const overlay = Open<Shell::OverlayBase>(
        R"(<Node><OverlayBase _dimmer="Dimmer" _contentRect="Content" _contentCanvas="Content"/>
        <Node Name="Dimmer"><Box Color="black"/></Node><Node Name="Content"><CanvasGroup/></Node></Node>)");
    auto const content = overlay->GetNode()->FindDeep("Content");
    overlay->Open();
    // Open sets the starting state at once: 0.7 of the size and transparent. Without that the
    // content would flash up whole before the first step.
    CHECK(content->LocalScale().X == Approx(0.7f));
    CHECK(content->GetComponent<CanvasGroup>()->Alpha() == 0);
    Wait(0.3f);
    CHECK(content->LocalScale().X == 1);
    // In this overlay the darkness is in the colour of the dimmer's box.
    CHECK(overlay->GetNode()->FindDeep("Dimmer")->GetComponent<Box>()->Color().A == Approx(0.6f));
    overlay->Close();
    Wait(0.1f);
    // Still active in the middle of the fade, and given back once it is over.
    CHECK(overlay->GetNode()->IsSelfActive());
    Wait(0.2f);
    CHECK_FALSE(overlay->GetNode()->IsSelfActive());
}

TEST_CASE_FIXTURE(OverlayTest, "A popup waits before its body grows")
{
    // The delay is in milliseconds: after 0.05 s the body is still hidden, after 0.15 s it is
    // growing. The dot makes the popup's own node the dimmer.
    auto const popup = Open<FadeInPopup>(
        R"(<Node><CanvasGroup/><FadeInPopup _rect="Body" _dimmer="." _startDelay="100"/><Node Name="Body"/></Node>)");
    auto const body = popup->GetNode()->FindDeep("Body");
    bool isDone = false;
    popup->FadeIn([&] { isDone = true; });
    Wait(0.05f);
    CHECK_FALSE(body->IsSelfActive());
    // The dimmer doesn't wait for the delay and is already on its way in.
    CHECK(popup->GetComponent<CanvasGroup>()->Alpha() == Approx(0.1f));
    Wait(0.1f);
    CHECK(body->IsSelfActive());
    CHECK(body->LocalScale().X < 1);
    Wait(0.4f);
    CHECK(isDone);
    CHECK(body->LocalScale().X == 1);
    popup->FadeOut();
    Wait(0.4f);
    CHECK(popup->GetComponent<CanvasGroup>()->Alpha() == 0);
}

TEST_CASE_FIXTURE(OverlayTest, "A slide overlay comes up from below each time it is opened")
{
    auto const overlay = Open<SlideOverlay>(
        R"(<Node><SlideOverlay _root="Sheet" _yEndPosOffsetBase="-100" _yEndPosOffsetMax="-50" _openingDelay="0.1"/>
        <Node Name="Sheet"/></Node>)");
    auto const sheet = overlay->GetNode()->FindDeep("Sheet");
    auto const name = overlay->GetNode()->Name();
    // The first round closes with a slide, the second at once. Both must leave the sheet below the
    // screen for the next opening.
    for (int round = 0; round < 2; ++round) {
        CHECK(sheet->WorldRect().Top() < 0);
        Wait(0.6f);
        // The sheet rests at the base offset of -100. The wait covers the delay of 0.1 s and the
        // slide itself.
        CHECK(sheet->WorldRect() == Rect{0, -100, 1080, 1920});
        bool isClosed = false;
        overlay->Close(round == 1, [&] { isClosed = true; });
        // An immediate close calls back before it returns, while the sliding one does so during
        // the wait below.
        CHECK(isClosed == (round == 1));
        Wait(0.7f);
        CHECK(isClosed);
        CHECK_FALSE(overlay->GetNode()->IsSelfActive());
        // The closed overlay is put back on the canvas by hand. The parent comes before the
        // activation, because that is what starts the next opening.
        overlay->GetNode()->SetParent(Canvas->GetNode());
        overlay->GetNode()->SetActive(true);
    }
}

TEST_CASE_FIXTURE(OverlayTest, "Touches reach what shows through the hole")
{
    int taps = 0;
    // The button covers 100 to 300 from the left and from the top, the hole 100 to 200, so just a
    // quarter of the button shows through.
    auto const button = AddBox(Canvas->GetNode(), "Button", 100, 100, 200, 200);
    button->AddComponent<Box>();
    button->AddComponent<Button>()->OnClick.Add(Canvas, [&] { ++taps; });
    auto const layer = Open<FadeOverlayCutOut>(R"(<Node><Node Left="100" Top="100" Width="100" Height="100">
        <FadeOverlayCutOut _defaultAlpha="0.8"/></Node></Node>)");
    CHECK(layer == nullptr); // It isn't on the root.
    // The layer has been created all the same, so it can be found from the canvas.
    auto const hole = Canvas->GetNode()->GetComponentInChildren<FadeOverlayCutOut>();
    hole->FadeIn();
    Wait(0.3f);
    CHECK(hole->Color().A == Approx(0.8f));
    // Touches count from the bottom, hence 1920 - 150. This one is inside the hole; the next, at
    // 250, is over the button but beside the hole, and the layer keeps it.
    Tap({150, 1920 - 150});
    CHECK(taps == 1);
    Tap({250, 1920 - 250});
    CHECK(taps == 1);
    hole->FadeOut();
    Wait(0.3f);
    CHECK_FALSE(hole->GetNode()->IsSelfActive());
    // The alpha is back at its default after the fade out, so the node can be used again without
    // being set up anew.
    CHECK(hole->Color().A == Approx(0.8f));
}

TEST_CASE_FIXTURE(OverlayTest, "A press elsewhere closes a panel")
{
    auto const root = Open<Component>(R"(<Node>
        <Node Name="Switch" Left="0" Top="0" Width="100" Height="100"><Box/><Toggle/></Node>
        <Node Name="Panel" Left="200" Top="0" Width="100" Height="100"><CloseOnOutsideClick _toggle="Switch"/></Node></Node>)");
    REQUIRE(root);
    auto const toggle = root->GetNode()->FindDeep("Switch")->GetComponent<Toggle>();
    Tap(toggle->GetNode());
    CHECK(toggle->IsOn());
    // Inside the panel, which reaches from 200 to 300 across and from 1820 to 1920 upwards, so
    // nothing closes.
    Tap({250, 1870});
    CHECK(toggle->IsOn());
    Tap({500, 500});
    CHECK_FALSE(toggle->IsOn());
    // The switch lies outside its panel too, so one touch could both close the panel and open it
    // again.
    toggle->SetIsOn(true);
    Tap(toggle->GetNode()); // Switches itself off, and isn't switched on again.
    CHECK_FALSE(toggle->IsOn());
}

}
