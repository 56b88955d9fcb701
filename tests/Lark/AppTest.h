#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include <doctest/doctest.h>

#include "Lark/AppServer.h"
#include "Lark/Base/Services.h"
#include "Stage/Geometry.h"

namespace Lark {
class TimeSpan;
}

namespace Lark::Stage {
class Node;
class Scene;
}

namespace Lark::Testing {

// The whole application on a new phone, started as the program starts it, against the real server:
//
//     TEST_CASE_FIXTURE(AppTest, "Without a server nobody says that all is quiet")
//     {
//         SignIn();
//         Server.Fail("GET notifications");
//         Open("/notifications");
//         CHECK(Sees("Try again"));
//     }
//
// Time passes only with frames, a sixtieth of a second each, so the load of the machine changes nothing. An exception
// that nobody handles fails the test. LARK_TEST_LOG=1 prints the whole log, with every call of the server.
class AppTest {
    struct Parts;
    std::unique_ptr<Parts> _parts;

public:
    // A phone that keeps its data, and may share its server with phones in other processes. Empty folders are new ones.
    struct Installation {
        std::string PhoneFolder;
        std::string ServerFolder;
        bool HasNetwork = true; // At its start.
    };

    AppTest(); // Ends on the sign-in page.
    explicit AppTest(Installation const& installation);
    ~AppTest();

    AppServer& Server;

    // ---- The application

    // Ends on the home page, with everything loaded. Returns the golfer's id.
    int64_t SignIn(std::string_view golfer = "nora.lindqvist");
    void SignOut();
    static bool IsSignedIn();
    void RefreshUser(); // Fetches the signed-in golfer's record again.
    void Restart(); // Ends the application and starts it again on the same phone.
    void Open(std::string const& routeOrLink); // Returns after one frame, in which the first answers come.
    static std::string OpenRoute();
    // Stands in for a view that doesn't matter, until the end of the test.
    void DefineView(std::string templatePath, std::string const& xml = "<Node><ViewBase/></Node>");

    // ---- What a golfer does. A text may be a part of a longer one; "icon:search" is an icon.

    void Tap(std::string_view text); // Waits until it shows, stands still and isn't covered.
    void TapNode(std::string_view name); // The same for a node: "Window/Save".
    void Switch(std::string_view text); // Taps the switch at the end of this text's row.
    void Tap(Stage::Vec2 position);
    void TapAgain(Stage::Vec2 position, float pause = 0.1f); // The second half of a double tap.
    void Type(std::string_view field, std::string const& text); // Taps the field first.
    void Type(std::string const& text); // Into the selected field.
    void PressReturn();
    void PressBack();
    void Drag(Stage::Vec2 from, Stage::Vec2 to, int frames = 10); // Pixels from the lower left of 1080 x 1920.

    // ---- What a golfer sees

    bool Shows(std::string_view text); // Now.
    [[nodiscard]] bool Sees(std::string_view text); // Waits until it shows.
    [[nodiscard]] bool Gone(std::string_view text); // Waits until it doesn't.
    Stage::Node* FindNode(std::string_view name); // The first that shows, or none.
    std::string Screen(); // All texts and controls, to be printed.
    Stage::Scene& GetScene();
    static Stage::Node* Canvas(); // The parent of views and overlays, and of a piece that a test shows alone.

    // ---- Time

    void Step(int frames = 1);
    void Wait(float seconds);
    // False after a minute of the application's time; then it prints the screen.
    [[nodiscard]] bool WaitUntil(std::function<bool()> const& condition);
    auto Await(auto const& task) // Waits for a task, and returns its value.
    {
        REQUIRE(WaitUntil([&] { return task.IsCompleted(); }));
        return task.Value();
    }
    void Settle(); // Until all answers have come and nothing moves. An endless animation is left running.
    void AdvanceClock(TimeSpan time); // The phone's clock jumps, without frames.

    // ---- The phone

    // One of its simulated services: `Phone<Device::SimulatedLinks>().Opened`.
    template<typename Simulated>
    static Simulated& Phone()
    {
        return dynamic_cast<Simulated&>(Simulated::Get());
    }
    void SetFocus(bool hasFocus); // To the background, and back.
    bool HasLogged(std::string_view text) const;
    void AllowException(std::string text); // One that the test provokes: a part of what is logged of it.
};

}
