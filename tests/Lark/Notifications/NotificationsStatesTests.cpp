/*
 * Checks that an unanswered notification list shows placeholders and an error, and that nothing is
 * marked as seen until a retry brings the list.
 */
#include "Lark/AppTest.h"

using Lark::Testing::AppTest;

TEST_CASE_FIXTURE(AppTest, "Notifications that a silent server never sent don't count as seen")
{
    SignIn();
    Server.Silence("GET notifications");
    Open("/notifications");
    Wait(1);
    CHECK(FindNode("Skeleton"));
    CHECK(Sees("No answer"));
    CHECK(Server.Count("notifications/seen") == 0);

    Server.Restore();
    Tap("Try again");
    CHECK(Sees("Earlier"));
    CHECK(WaitUntil([&] { return Server.Count("notifications/seen") == 1; }));
}
