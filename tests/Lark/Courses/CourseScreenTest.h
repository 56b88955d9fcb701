/*
 * Gives screen tests a signed-in user, a loaded catalogue and ways to reach a route and let it
 * settle.
 */
#pragma once

#include "Lark/AppTest.h"
#include "Lark/Courses/Services/CourseAPI.h"

namespace Lark::Courses {

// Nora is signed in, and the catalogue has come.
struct CourseScreenTest : Testing::AppTest {
    static constexpr int64_t Unplayed = 1200; // By Nora.

    // Set before the constructor's body runs, so the wait for the catalogue begins signed in.
    int64_t UserId = SignIn();

    CourseScreenTest()
    {
        REQUIRE(WaitUntil([] { return Find(Unplayed) != nullptr; }));
        Server.Disconnect("GET static/tiles/*/*/*/*");
    }

    static CoursePtr Find(int64_t courseId) { return Services::Need<CourseAPI>().GetById(courseId); }

    void Visit(std::string const& route)
    {
        Open(route);
        Settle();
    }

    void Reach(std::string const& route)
    {
        REQUIRE(WaitUntil([&] { return OpenRoute() == route; }));
        Settle();
    }
};

}
