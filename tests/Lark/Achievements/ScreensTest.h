/*
 * Builds waits for routes and errors on AppTest; an error counts as shown while either kind of
 * popup is open.
 */
#pragma once

#include <string_view>

#include "Lark/AppTest.h"
#include "Lark/Shell/Overlays/PopupWindow.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::Achievements {

// What the tests of the achievements' and the challenges' screens share.
struct ScreensTest : Testing::AppTest {
    static bool ShowsError() { return Shell::PopupManager::IsOpen() || Shell::PopupWindow::CurrentPopup(); }
    void CloseError()
    {
        REQUIRE(WaitUntil(ShowsError));
        PressBack();
        REQUIRE(WaitUntil([] { return !ShowsError(); }));
    }
    [[nodiscard]] bool Reaches(std::string_view route)
    {
        // The beginning is enough, so a route with an id behind it counts too.
        return WaitUntil([&] { return OpenRoute().starts_with(route); });
    }
};

}
