/*
 * Checks which taps count when a click puts new buttons under the finger. The second half of a
 * double tap must not press what the first half opened, while quick typing on a keyboard must lose
 * nothing. Each key adds its name to Clicks when clicked, so the string shows which keys got the
 * taps, and in what order.
 */
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Stage;

namespace {

struct DoubleTapTest : StageTest {
    // 200 units square at the upper edge. It writes its name down when it is clicked.
    Button* AddKey(Node* parent, std::string name, float x)
    {
        auto const node = AddBox(parent, name, x, 0, 200, 200);
        node->AddComponent<Box>();
        auto const button = node->AddComponent<Button>();
        button->OnClick.Add(button, [this, name] { Clicks += name; });
        return button;
    }

    // Ten units from the right edge of the key at x 0, so that a small step to the side already
    // lands on the key at x 200.
    static constexpr Vec2 Place{190, 1800};
    std::string Clicks;
};

}

TEST_CASE_FIXTURE(DoubleTapTest, "Only the second half of a double tap is kept from what the first half opened")
{
    struct Case {
        char const* Name;
        Vec2 Offset;
        float Seconds;
        char const* Clicks;
    };
    for (auto const& [name, offset, seconds, clicks] : {
             Case{"same place", {}, 0.15f, "a"},
             Case{"a little off", {40, 30}, 0.25f, "a"},
             Case{"later", {}, 0.5f, "ab"},
             Case{"elsewhere", {190, 0}, 0.15f, "ac"},
         }) {
        INFO(std::string(name));
        Clicks.clear();
        auto const page = AddBox(Root, "Page", 0, 0, 1080, 1920);
        AddKey(page, "a", 0)->OnClick.Add(page, [&] {
            // Later children lie on top, so the new "b" covers "a" and would get a second tap at
            // the same place.
            AddKey(page, "b", 0);
            AddKey(page, "c", 200);
        });
        Tap(Place);
        TapAgain(Place + offset, seconds);
        CHECK(Clicks == clicks);
        page->DestroyNow();
    }
}

TEST_CASE_FIXTURE(DoubleTapTest, "A page that takes long to open doesn't get the second tap either")
{
    AddKey(Root, "a", 0)->OnClick.Add(Root, [&] { AddKey(Root, "b", 0); });
    Press(Place);
    TheScene.GetInput().PointerUp(0, Place);
    Step();
    // The clock moves on between the click and the second tap, as if opening had taken that long.
    // A gap of 0.5 s lets a tap through in the test above, so this time must not count as the
    // user's pause.
    MainLoop::SteerClock(1);
    TapAgain(Place, 0);
    CHECK(Clicks == "a");
}

TEST_CASE_FIXTURE(DoubleTapTest, "Five presses a second all count, on one key and on its neighbour")
{
    auto const keyboard = AddBox(Root, "Keyboard", 0, 0, 1080, 200);
    // A named std::function, since the handler adds itself to the keys it makes. It captures by
    // reference, so changesKeys can still be set below, but before the first call.
    std::function<void()> addKeys;
    bool changesKeys = false;
    addKeys = [&] {
        for (auto const key : {AddKey(keyboard, "4", 0), AddKey(keyboard, "5", 200)}) {
            if (changesKeys)
                key->OnClick.Add(keyboard, addKeys);
        }
    };
    SUBCASE("keys that stay") {}
    SUBCASE("new keys after each press, as for the next player")
    {
        // Without this, keys made by one press would be kept from a quick second one, as in the
        // first test.
        keyboard->AddComponent<QuickTaps>();
        changesKeys = true;
    }
    addKeys();
    // The keys meet at x 200: 190 presses "4" and 210 presses "5".
    for (float const x : {190.f, 190.f, 210.f, 190.f, 210.f})
        TapAgain({x, Place.Y});
    CHECK(Clicks == "44545");
}
