/*
 * Runs the whole application in a test, on a simulated phone and against an AppServer. Time passes
 * only through Step, which lets workers finish, moves the phone's clock and runs one frame; waits,
 * taps and drags are all built on it. What a golfer sees is looked up in the scene by the
 * ScreenReader, and what he does goes into the scene's input. Restart replaces the application but
 * keeps the phone and the server, so stored data outlives it.
 */
#include "Lark/AppTest.h"

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

#include "App/Application.h"
#include "App/PictureCamera.h"
#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Core/TemporaryFolder.h"
#include "Core/UnhandledExceptions.h"
#include "Device/Camera.h"
#include "Device/Clock.h"
#include "Device/Gallery.h"
#include "Device/Haptics.h"
#include "Device/Lifecycle.h"
#include "Device/Links.h"
#include "Device/Location.h"
#include "Device/Notifications.h"
#include "Device/Permissions.h"
#include "Device/Preferences.h"
#include "Device/ScreenArea.h"
#include "Device/ShareSheet.h"
#include "Device/Speaker.h"
#include "Device/SystemInfo.h"
#include "Device/WatchService.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Screens/HomeSuggestions.h"
#include "Lark/TestWorld.h"
#include "Lark/Texts/Languages.h"
#include "Stage/Input/Input.h"
#include "Stage/Input/Pointer.h"
#include "Stage/ScreenReader.h"
#include "Stage/Templates/Template.h"

namespace Lark::Testing {

using namespace Stage;

namespace {

constexpr int FramesPerSecond = 60;
// 3600 frames, a minute on the phone's clock. The real time can be much shorter or longer.
constexpr int PatienceInFrames = 60 * FramesPerSecond;

// Keeps the log out of the output of the tests.
class KeptLog {
public:
    KeptLog()
        : _former(Log::SetSink([this](LogLevel, std::string_view text) {
              std::lock_guard const lock(_mutex);
              _text.append(text).append("\n");
              // Setting the variable to anything, even to nothing, also prints the log.
              if (std::getenv("LARK_TEST_LOG"))
                  fmt::print(stderr, "{}\n", text);
          }))
    {
    }
    ~KeptLog() { Log::SetSink(_former); }

    bool Contains(std::string_view text)
    {
        std::lock_guard const lock(_mutex);
        return _text.find(text) != std::string::npos;
    }

private:
    std::mutex _mutex;
    std::string _text;
    // Must stay the last member: its initializer installs the sink, which uses the mutex and the
    // text at once if something is logged.
    Log::Sink _former;
};

// Workers finish between two frames, however slow the machine is.
void AwaitWorkers()
{
    // Sleeps in real time without running a frame, so slow work costs no time on the phone.
    while (MainLoop::HasOutsideWork())
        std::this_thread::sleep_for(std::chrono::microseconds(200));
}

// A phone on which nothing has happened yet.
struct NewPhone {
    explicit NewPhone(std::string const& folder)
    {
        Info->DataFolder = folder;
        std::filesystem::create_directories(folder);
        Clock->Now = DateTime::FromUnixSeconds(double(WorldDate::Get()));
        // The main loop moves on by the same sixtieth of a second that Step adds to the phone's
        // clock, so both agree on how long something took.
        MainLoop::SteerClock(1.0 / FramesPerSecond);
        ResetOtherServices();
    }
    ~NewPhone()
    {
        ResetOtherServices();
        MainLoop::SteerClock(0);
    }

    // Files get the real time, which the phone's clock hasn't reached.
    void DateFiles()
    {
        AwaitWorkers();
        using Time = std::filesystem::file_time_type;
        // The file clock may count from another start than Unix time, so the phone's time has to
        // be converted before it is compared.
        auto const now =
            Time::clock::from_sys(std::chrono::sys_time(std::chrono::milliseconds(Clock->Now.UnixMilliseconds())));
        for (auto const& file : std::filesystem::recursive_directory_iterator(Info->DataFolder)) {
            // Only files from the phone's future are set back. A file dated by an earlier call
            // keeps its date and goes on growing older.
            if (file.is_regular_file() && file.last_write_time() > now)
                std::filesystem::last_write_time(file, now);
        }
    }

    // These services keep their state outside of this object. They are reset before and after, so
    // nothing passes from one test to the next.
    static void ResetOtherServices()
    {
        Device::Camera::Reset();
        Device::Gallery::Reset();
        Device::IHaptic::Reset();
        Device::IDevicePermission::Reset();
        Device::Lifecycle::Reset();
        Device::ScreenArea::Reset();
    }

    Device::StandIn<Device::SimulatedSystemInfo> Info;
    Device::StandIn<Device::MemoryPreferences> Preferences;
    Device::StandIn<Device::SimulatedClock> Clock;
    Device::StandIn<Device::SimulatedLinks> Links;
    Device::StandIn<Device::SimulatedLocation> Location;
    Device::StandIn<App::PictureCamera> Camera;
    Device::StandIn<Device::SimulatedSpeaker> Speaker;
    Device::StandIn<Device::SimulatedWatchService> Watch;
    Device::StandIn<Device::SimulatedShareSheet> ShareSheet;
    Device::StandIn<Device::SimulatedNotifications> Notifications;
};

// Waits until the first match that nothing covers has the same centre in two checks in a row, then
// taps there. With centres at 50, 40 and 40, the third check succeeds. If time runs out, the last
// problem tells why.
void TapWhenReachable(
    AppTest& test, std::string_view what, std::vector<ScreenReader::Seen> (*find)(Scene&, std::string_view))
{
    std::string problem;
    std::optional<Vec2> point;
    bool const isReachable = test.WaitUntil([&] {
        auto const found = find(test.GetScene(), what);
        // Emptying the point each time means that a frame without a reachable match starts the
        // comparison anew.
        auto const former = std::exchange(point, {});
        problem = "doesn't show";
        for (auto const& seen : found) {
            // A covered match doesn't end the search, as the same text may stand uncovered
            // elsewhere.
            if (auto const cover = ScreenReader::FindCover(test.GetScene(), seen)) {
                problem = "is covered by " + cover->Path();
                continue;
            }
            problem = "keeps moving";
            point = seen.Area.Center();
            return point == former;
        }
        return false;
    });
    REQUIRE_MESSAGE(isReachable, what, " ", problem);
    auto const hit = Pointers::Hit(test.GetScene(), *point);
    // Only a hint in the output. The tap is still made, since a test may want to show that nothing
    // happens.
    if (!Pointers::FindHandler<PointerClickHandler>(hit) && !Pointers::FindHandler<PointerDownHandler>(hit))
        MESSAGE(what, " takes no taps");
    test.Tap(*point);
}

}

// The order of the members matters: the folder comes first because phone and server put their data
// into it, and the application last because it needs all the others.
struct AppTest::Parts {
    explicit Parts(Installation const& kept)
        : Phone(kept.PhoneFolder.empty() ? Folder.Path + "/phone" : kept.PhoneFolder),
          Server(kept.ServerFolder.empty() ? Folder.Path + "/server" : kept.ServerFolder)
    {
        if (!kept.HasNetwork)
            Server.Disconnect();
        // What follows is only for a phone that keeps its data.
        if (kept.PhoneFolder.empty())
            return;
        // The folder serves as the identity, so a later test process with the same folder is the
        // same phone, and another folder is another phone.
        Phone.Info->Id = kept.PhoneFolder;
        Preferences =
            std::make_unique<Device::StandIn<Device::FilePreferences>>(kept.PhoneFolder + "/preferences.json");
    }
    ~Parts()
    {
        // Ends the application while server, phone and defined views are still there for its last
        // steps. Views and language belong to the whole process and would otherwise reach the next
        // test.
        Application.reset();
        for (auto const& path : DefinedViews)
            Templates::ForgetDefined(path);
        Texts::Languages::SetCurrent("en");
    }

    TemporaryFolder Folder;
    KeptLog Log;
    NewPhone Phone;
    std::unique_ptr<Device::StandIn<Device::FilePreferences>> Preferences; // Of a phone that keeps its data.
    AppServer Server;
    std::string AllowedException;
    // Subscribed before the application exists, so its start is covered too. FAIL_CHECK marks the
    // test as failed without throwing into the code that logs.
    Subscription Exceptions = OnExceptionLogged().Add([this](std::string const& text) {
        if (AllowedException.empty() || text.find(AllowedException) == std::string::npos)
            FAIL_CHECK("An exception was logged: ", text);
    });
    std::optional<App::Application> Application;
    std::vector<std::string> DefinedViews;
};

AppTest::AppTest() : AppTest(Installation()) {}

AppTest::AppTest(Installation const& installation)
    : _parts(std::make_unique<Parts>(installation)), Server(_parts->Server)
{
    Restart();
}

AppTest::~AppTest() = default;

// ---- The application

void AppTest::Restart()
{
    // emplace destroys the running application before it builds the next, so two never exist side
    // by side.
    _parts->Application.emplace();
    Services::Need<AppConfig>().WhatsNew.IsEnabled = false; // It would open after every first sign-in.
    Device::Preferences::Get().SetInt(Social::SkipHomePromptsKey, 1);
    REQUIRE(WaitUntil([this] {
        auto const splash = GetScene().Find("AppCanvas/SplashCanvas");
        return !splash || !splash->IsActiveInHierarchy();
    }));
    Settle();
}

// Uses the session directly instead of the login screen. The request still goes through the
// server, so its rules can make this fail.
int64_t AppTest::SignIn(std::string_view golfer)
{
    auto const login = Services::Need<Api::ISession>().Login(Server.Email(golfer), Server.Password());
    REQUIRE(WaitUntil([&] { return login.IsCompleted(); }));
    REQUIRE_MESSAGE(!login.Value().HasError(), golfer, " can't sign in: ", login.Value().Error()->ToString());
    Settle();
    return login.Value().Value().UserId;
}

void AppTest::SignOut()
{
    auto const logOut = Services::Need<Api::ISession>().LogOut();
    REQUIRE(WaitUntil([&] { return logOut.IsCompleted(); }));
    Settle();
}

bool AppTest::IsSignedIn() { return Services::Need<Api::ISession>().Data().IsValid(); }

void AppTest::RefreshUser()
{
    // Nobody awaits the task. Settle gives its requests the time to end.
    TaskUtils::Forget(Services::Need<Shell::CurrentUser>().Refresh());
    Settle();
}

void AppTest::Open(std::string const& routeOrLink)
{
    // A single frame follows, so the screen may still be loading. Use Sees or Settle before
    // relying on what it shows.
    REQUIRE_MESSAGE(_parts->Application->Open(routeOrLink), "There is no screen ", routeOrLink);
    Step();
}

std::string AppTest::OpenRoute() { return Shell::Router::History().GetLatestEntry().Uri; }

void AppTest::DefineView(std::string templatePath, std::string const& xml)
{
    Templates::Define(templatePath, xml);
    _parts->DefinedViews.push_back(std::move(templatePath));
}

// ---- What a golfer does

void AppTest::Tap(std::string_view text) { TapWhenReachable(*this, text, ScreenReader::FindText); }

void AppTest::TapNode(std::string_view name) { TapWhenReachable(*this, name, ScreenReader::FindNodes); }

void AppTest::Switch(std::string_view text)
{
    // The position is read only once below, without the checks of TapWhenReachable, so the screen
    // has to be at rest.
    Settle();
    auto const found = ScreenReader::FindText(GetScene(), text);
    // Looks for a node named "Switch" under the parent of the first text found.
    auto const control = found.empty() ? nullptr : found.front().Node->Parent()->Find("Switch");
    REQUIRE_MESSAGE(control, "There is no switch beside ", text);
    Tap(control->WorldPosition());
}

// With 0 frames the loop in Drag doesn't run, which leaves a press, one frame and a release at the
// same place.
void AppTest::Tap(Vec2 position) { Drag(position, position, 0); }

// Unlike Drag, this keeps the last tap in mind, so after a short pause it can count as the second
// half of a double tap.
void AppTest::TapAgain(Vec2 position, float pause)
{
    Wait(pause);
    GetScene().GetInput().PointerDown(0, position);
    Step();
    GetScene().GetInput().PointerUp(0, position);
    Step(2);
}

void AppTest::Type(std::string_view field, std::string const& text)
{
    Tap(field);
    Type(text);
}

void AppTest::Type(std::string const& text)
{
    GetScene().GetInput().Type(text);
    Step(2);
}

void AppTest::PressReturn()
{
    GetScene().GetInput().PressKey({.Key = Key::Return});
    Step(2);
}

void AppTest::PressBack()
{
    GetScene().GetInput().PressKey({.Key = Key::Escape});
    Step(2);
}

void AppTest::Drag(Vec2 from, Vec2 to, int frames)
{
    auto& input = GetScene().GetInput();
    input.ForgetLastTap(); // This is no second half of a double tap.
    input.PointerDown(0, from);
    Step();
    for (int i = 1; i <= frames; ++i) {
        // With 4 frames the finger stands at 1/4, 1/2, 3/4 and the end, so it is released where it
        // last moved to.
        input.PointerMove(0, Lerp(from, to, float(i) / float(frames)));
        Step();
    }
    input.PointerUp(0, to);
    Step(2);
}

// ---- What a golfer sees

bool AppTest::Shows(std::string_view text)
{
    Step(); // Lays out what is new.
    return !ScreenReader::FindText(GetScene(), text).empty();
}

bool AppTest::Sees(std::string_view text)
{
    // Shows runs a frame of its own, so each failed round takes two. The limit in WaitUntil counts
    // frames, not rounds, and stays the same.
    return WaitUntil([&] { return Shows(text); });
}

// Also true at once for a text that never appeared. Check with Sees first if it matters that it
// was there.
bool AppTest::Gone(std::string_view text)
{
    return WaitUntil([&] { return !Shows(text); });
}

Node* AppTest::FindNode(std::string_view name)
{
    Step();
    auto const found = ScreenReader::FindNodes(GetScene(), name);
    return found.empty() ? nullptr : found.front().Node;
}

std::string AppTest::Screen() { return ScreenReader::Describe(GetScene()); }

Scene& AppTest::GetScene() { return _parts->Application->GetScene(); }

Node* AppTest::Canvas() { return Shell::AppCanvas::Instance()->GetNode(); }

// ---- Time

void AppTest::Step(int frames)
{
    for (int i = 0; i < frames; ++i) {
        // Work started in the last frame has to be done before the next begins, or the frame of
        // its result would depend on the machine.
        AwaitWorkers();
        _parts->Phone.Clock->Advance(TimeSpan::FromSeconds(1.0 / FramesPerSecond));
        GetScene().Step();
    }
}

// Rounds to the nearest frame: 0.33 seconds are 19.8 frames and become 20.
void AppTest::Wait(float seconds) { Step(int(seconds * FramesPerSecond + 0.5f)); }

// Checks before the first step, so a condition that already holds costs no time. Running out of
// time returns false with a description of the screen; failing the test is up to the caller.
bool AppTest::WaitUntil(std::function<bool()> const& condition)
{
    auto const end = MainLoop::GetFrame() + PatienceInFrames;
    while (!condition()) {
        if (MainLoop::GetFrame() >= end) {
            MESSAGE("Waited in vain at ", OpenRoute(), ", which shows:\n", Screen());
            return false;
        }
        Step();
    }
    return true;
}

// Returns after 20 frames in a row without drawing or traffic; anything in between starts the
// count again. After 180 frames drawing no longer counts, so an endless animation can't block it.
// Traffic that goes on for 3600 frames fails the test. Held and silenced requests don't delay it.
void AppTest::Settle()
{
    constexpr int QuietFrames = FramesPerSecond / 3; // Longer than the pause before the gates open.
    constexpr int LongestMotion = 3 * FramesPerSecond;
    int quiet = 0;
    for (int frame = 0; quiet < QuietFrames; ++frame) {
        if (frame == PatienceInFrames)
            FAIL("The application never stops sending requests");
        auto const drawn = GetScene().DrawnFrames();
        Step();
        bool const isMoving = drawn != GetScene().DrawnFrames() && frame < LongestMotion;
        quiet = isMoving || Server.IsBusy() ? 0 : quiet + 1;
    }
}

void AppTest::AdvanceClock(TimeSpan time)
{
    // A file written just now gets the phone's present date first, so a jump of two days makes it
    // two days old.
    _parts->Phone.DateFiles(); // So that they grow old too.
    _parts->Phone.Clock->Advance(time);
}

// ---- The phone

void AppTest::SetFocus(bool hasFocus)
{
    Device::Lifecycle::Get().OnFocus(hasFocus);
    Step();
}

// Any exception whose text contains this one is accepted from now on. A second call replaces the
// first.
void AppTest::AllowException(std::string text) { _parts->AllowedException = std::move(text); }

bool AppTest::HasLogged(std::string_view text) const { return _parts->Log.Contains(text); }

}
