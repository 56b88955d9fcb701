/*
 * Opens bottom menus through the static functions of BottomMenuOverlay and works their rows by
 * taps and drags. Rows, close callbacks and hub messages all append a word to Events, so one
 * string shows what happened and in which order. Menus come from a pool, so several tests open a
 * second menu after the first has closed to see that nothing of the first remains. The waits let a
 * menu finish sliding in or out before it is touched or checked.
 */
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"

#include <doctest/doctest.h>

#include "Core/EnumNames.h"
#include "Core/Hub.h"
#include "Lark/Controls/Overlays/OverlayStatusMessage.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

struct MenuTest : Shell::ShellTest {
    // The callback keeps its own copy of the name but points to the fixture, so it must not run
    // after the test has ended. An ordinary row reports true, as "edit+ " shows, and a toggle its
    // new state.
    std::function<void(bool)> Note(std::string name)
    {
        return [this, name](bool isOn) { Events += name + (isOn ? "+ " : "- "); };
    }
    std::string Events;
};

}

TEST_CASE_FIXTURE(MenuTest, "A chosen row does its work and closes the menu")
{
    Hub::Subscribe<OverlayStatusMessage>(
        *Canvas, [this](OverlayStatusMessage const& message) { Events += message.IsOpen ? "opened " : "closed "; });
    auto const menu = BottomMenuOverlay::Open("Round", true,
        {{.Term = "Edit", .OnClickCallback = Note("edit")},
            {.Type = ButtonType::RegularNoAutoClose, .Term = "Refresh", .OnClickCallback = Note("refresh")},
            {.Type = ButtonType::Toggle, .Term = "Hide", .OnClickCallback = Note("hide")},
            {.Type = ButtonType::Spacer}});
    menu->AddOnCloseCallback([this] { Events += "told "; });
    Wait(0.4f);
    CHECK(Shows("Round"));
    Tap("Refresh");
    Tap(menu->GetNode()->FindDeep("Switch"));
    // Neither the row without automatic closing nor the toggle has closed the menu, or "told
    // closed" would stand here.
    CHECK(Events == "opened refresh+ hide+ ");
    Tap("Edit");
    Wait(0.4f);
    // The order matters to callers: first the work of the row, then the callback of this menu, and
    // last the message to everyone.
    CHECK(Events == "opened refresh+ hide+ edit+ told closed ");
    CHECK_FALSE(Shows("Round"));
    menu->OnClick_Close();
    CHECK(Events.ends_with("told closed "));

    // Other rows in the same menu, from the pool.
    BottomMenuOverlay::Open(
        "", false, {{.Type = ButtonType::Confirm, .Term = "Delete", .OnClickCallback = Note("delete")}});
    Wait(0.4f);
    CHECK_FALSE(Shows("Edit"));
    CHECK_FALSE(Shows("icon:close"));
    Events.clear();
    Tap("Cancel");
    Wait(0.4f);
    // Cancel does not run Delete. The missing "told" shows that the close callback of the first
    // menu was not carried over to this one.
    CHECK(Events == "closed ");
    // The handler writes to Events, so it is removed before the fixture that owns the string goes
    // away.
    Hub::Unsubscribe<OverlayStatusMessage>(*Canvas);
}

TEST_CASE_FIXTURE(MenuTest, "A menu can be flung away; behind a chat nothing gets darker")
{
    auto const darkness = [](BottomMenuOverlay* menu) {
        return menu->GetNode()->FindDeep("Dimmer")->GetComponent<CanvasGroup>()->Alpha();
    };
    auto menu = BottomMenuOverlay::OpenChatEditMenu(
        [this] { Events += "told "; }, {{.Term = "Reply"}, {.Term = "Copy"}, {.Term = "Edit"}});
    Wait(0.4f);
    CHECK(darkness(menu) == 0);
    auto const top = menu->GetNode()->FindDeep("Grip")->WorldRect().Center();
    // Y grows upwards, so this pulls the grip 200 units down. Flinging the menu away runs the
    // close callback just as a button does.
    Drag(top, top - Vec2{0, 200}, 5);
    Wait(0.5f);
    CHECK(Events == "told ");
    CHECK_FALSE(Shows("Reply"));

    menu = BottomMenuOverlay::Open("Again", true, {{.Term = "Reply"}});
    Wait(0.4f);
    // The zero of the chat menu must not stick to the next menu that is opened.
    CHECK(darkness(menu) > 0.5f);
    Tap("icon:close");
    Wait(0.4f);
    CHECK_FALSE(Shows("Again"));
}

TEST_CASE_FIXTURE(MenuTest, "A menu that is longer than the screen scrolls")
{
    std::vector<ButtonListButtonConfig> rows;
    for (int i = 1; i <= 30; ++i)
        rows.push_back({.Term = "Hole " + std::to_string(i), .OnClickCallback = Note(std::to_string(i))});
    auto const menu = BottomMenuOverlay::Open("Start", true, rows);
    Wait(0.4f);
    auto const sheet = menu->GetNode()->FindDeep("Sheet");
    // However many rows there are, the sheet leaves more than 50 units free at the top of the
    // screen.
    CHECK(sheet->WorldRect().Top() < menu->GetNode()->WorldRect().Top() - 50);
    for (int i = 0; i < 3; ++i)
        Drag({500, 300}, {500, 1500}, 5);
    Wait(1);
    // At 0 the sheet is scrolled to its end, with the last row in reach. Three drags of 1200 units
    // cover the way, and the pause lets the movement settle.
    CHECK(sheet->AnchoredPosition().Y == 0);
    Tap("Hole 30");
    Wait(0.4f);
    CHECK(Events == "30+ ");

    // The next one begins at its first row, and is only as high as it needs to be.
    BottomMenuOverlay::Open("Again", true, {{.Term = "Reply"}});
    Wait(0.4f);
    // The variable still points to the sheet of the first menu, so this check relies on the pool
    // having handed out the same menu again.
    CHECK(sheet->Height() < 400);
    CHECK(Shows("Reply"));
}

TEST_CASE("Every shared row has its text and icon")
{
    // Runs over the names of the enum, so a newly named entry without a row or an icon fails here
    // without any change to the test.
    for (auto const& entry : NamesOf(ButtonListType()).Entries()) {
        auto const button = ButtonListHelper::Get(ButtonListType(entry.Value), {});
        CAPTURE(entry.Name);
        REQUIRE(button);
        CHECK_FALSE(button->Sprite.empty());
    }
    CHECK(ButtonListHelper::Get(ButtonListType::HideFullTeams, {}, true)->Selected);
    // The value 17 belongs to no row, and the result is empty instead of a row without content.
    CHECK_FALSE(ButtonListHelper::Get(ButtonListType(17), {}));
}

}
