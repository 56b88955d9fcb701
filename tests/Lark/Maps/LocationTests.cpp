/*
 * Follows a position from the receiver through LocationService to those who listen, and checks
 * when the receiver runs at all. It takes a registered listener, the permission and a receiver
 * that is switched on; the tests take these away one at a time and give them back. The fixture
 * registers itself and gathers the changes it hears. The last tests look at users of the position:
 * the choice of a tournament's course and the developers' menu.
 */
#include <stdexcept>
#include <string>
#include <vector>

#include "Core/Deadline.h"
#include "Core/MainLoop.h"
#include "Core/UnhandledExceptions.h"
#include "Device/Location.h"
#include "Device/Permissions.h"
#include "Lark/AppTest.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Lark/Maps/Model/Geolocation.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Lark/Shell/DeviceManager.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Maps;
using Device::LocationStatus;

namespace {

// Nothing of ILocation is overridden here: the address given to Register marks the fixture as a
// listener, and the data arrives through OnLocationChanged.
struct LocationTest : Testing::AppTest, ILocation {
    void Follow()
    {
        Service.EnsurePermissions();
        Service.Register(this);
    }
    void MoveTo(double latitude, double longitude, float accuracy = 5)
    {
        Receiver.SetPosition({.Latitude = latitude, .Longitude = longitude, .HorizontalAccuracy = accuracy});
        Wait(2.5f);
    }

    // Members are initialised in this order, so the simulated permission is in place before the
    // service is fetched.
    Device::StandIn<Device::SimulatedPermission> Permissions;
    Device::SimulatedLocation& Receiver = Phone<Device::SimulatedLocation>();
    LocationService& Service = Services::Need<LocationService>();
    std::vector<LocationService::LocationData> Heard;
    // Comes after Heard, so the subscription ends before the list it writes to is destroyed.
    Subscription Hearing = Service.OnLocationChanged.Add([this](auto const& data) { Heard.push_back(data); });
};

}

TEST_CASE_FIXTURE(LocationTest, "Listeners hear each new fix once, and never the point that stands for none")
{
    Follow();
    MoveTo(59.5, 18.25);
    REQUIRE(Heard.size() == 1);
    // Both coordinates are exact in a float, so they can be compared without a tolerance.
    CHECK(Heard[0].LocationVector == Geolocation{.Latidute = 59.5f, .Longitude = 18.25f}.AsVector2());
    CHECK(Heard[0].LocationVector.X == 18.25f);
    MoveTo(59.5, 18.25);
    MoveTo(0, 0);
    CHECK(Heard.size() == 1);
    CHECK(Service.HasLocation());
    // The same point with another accuracy is news to listeners, although Equals treats the two as
    // the same location.
    MoveTo(59.5, 18.25, 12);
    REQUIRE(Heard.size() == 2);
    CHECK(Service.CurrentAccuracy().X == 12);
    CHECK(LocationService::LocationData::Equals(Heard[0], Heard[1]));

    int losses = 0;
    auto const losing = Service.OnLocationLost.Add([&] { ++losses; });
    Receiver.Simulate({}); // Switched off.
    Wait(5);
    // The loss is told once, however long the receiver stays off.
    CHECK(losses == 1);
    CHECK_FALSE(Service.HasLocation());
}

TEST_CASE_FIXTURE(
    LocationTest, "The receiver runs only for a listener, with the permission and while it is switched on")
{
    std::string answers;
    auto const ask = [&] { Service.EnsurePermissions([&] { answers += "granted "; }, [&] { answers += "missing "; }); };
    Permissions->Denied = {Device::Permission::Location};
    Service.Register(this);
    // Registering twice counts once, as the single Unregister further down is enough to stop the
    // receiver.
    Service.Register(this);
    ask();
    MoveTo(59.5, 18.25);
    CHECK(Receiver.Status() == LocationStatus::Stopped);
    CHECK_FALSE(Service.IsEnabledByUser);

    Permissions->Denied.clear();
    ask();
    Wait(2);
    CHECK((Service.IsEnabledByUser && Service.HasLocation()));
    // Once the permission is granted, the next call answers at once and doesn't ask the device
    // again.
    auto const timesAsked = Permissions->Asked.size();
    ask();
    CHECK(answers == "missing granted granted ");
    CHECK(Permissions->Asked.size() == timesAsked);

    Receiver.SwitchOff();
    Wait(2);
    CHECK_FALSE((Service.IsEnabledByUser || Service.HasLocation()));
    // The service picks up the new position without being asked for the permission or registered
    // with again.
    MoveTo(60, 18.25);
    CHECK(Service.CurrentLocation().LocationVector.Y == 60);

    Service.Unregister(this);
    Wait(2);
    CHECK(Receiver.Status() == LocationStatus::Stopped);
    CHECK_FALSE(Service.HasLocation());
    // The last location can still be read after the receiver has stopped; only HasLocation tells
    // that it is no longer current.
    CHECK(Service.CurrentLocation().LocationVector.Y == 60);

    // A screen that closes right after the start doesn't leave it running.
    Service.Register(this);
    REQUIRE(Receiver.Status() == LocationStatus::Running);
    Service.Unregister(this);
    Wait(2);
    CHECK(Receiver.Status() == LocationStatus::Stopped);
}

TEST_CASE("A listener that throws is logged and doesn't end the fixes")
{
    Device::StandIn<Device::SimulatedPermission> permissions;
    Device::StandIn<Device::SimulatedLocation> receiver;
    Shell::DeviceManager device;
    // Runs without the application, on a service of its own whose two times are a millisecond, so
    // they hardly delay the frames stepped below.
    LocationService service(device, TimeSpan::FromMilliseconds(1), TimeSpan::FromMilliseconds(1));
    auto const faulty =
        service.OnLocationChanged.Add([](auto const&) { throw std::runtime_error("Lost in the woods"); });
    int logged = 0;
    auto const log = OnExceptionLogged().Add([&](std::string const&) { ++logged; });
    ILocation const listener;
    service.EnsurePermissions();
    service.Register(&listener);
    // The second fix matters: if the first exception ended the listening, the count would stay at
    // 1. The latitudes 51 and 52 differ because a repeated position isn't reported.
    for (int fix = 1; fix <= 2; ++fix) {
        receiver->SetPosition({.Latitude = 50.0 + fix, .Longitude = 18});
        CHECK(Testing::Eventually([&] { return logged == fix; }, MainLoop::StepFrame));
    }
}

TEST_CASE_FIXTURE(LocationTest, "The wait for a first fix ends with the fix or with its time")
{
    auto const wait = [](LocationService* service) {
        return WaitForLocationOrTime(service, TimeSpan::FromSeconds(3)).Wait();
    };
    // Without a service there is nothing to wait for, so the wait is over at once.
    CHECK(wait(nullptr).IsCompleted());
    Follow();
    auto const inVain = wait(&Service);
    // 2.8 seconds fall short of the three allowed, and the next 0.4 go past them.
    Wait(2.8f);
    CHECK_FALSE(inVain.IsCompleted());
    Wait(0.4f);
    CHECK(inVain.IsCompleted());

    auto const answered = wait(&Service);
    MoveTo(59.5, 18.25);
    CHECK(answered.IsCompleted());
    // A location that is already known ends a new wait immediately.
    CHECK(wait(&Service).IsCompleted());
}

TEST_CASE_FIXTURE(LocationTest, "A tournament begins on the nearest course once the position is known")
{
    constexpr int64_t sweden = 204;
    auto const country = [] {
        auto const course = Tournaments::UserTournamentUtils::TryGetFallbackCourse(sweden);
        return course ? course->CountryCode : "";
    };
    SignIn("henrik.sandell"); // He has no favourites, which would go first.
    REQUIRE(WaitUntil([&] { return country() == "SE"; }));
    Follow();
    MoveTo(64.15, -21.94);
    // The country asked for is still Sweden, but with a known position the nearest course wins,
    // here one in Iceland.
    CHECK(country() == "IS");
}

TEST_CASE_FIXTURE(LocationTest, "Developers put the device on a course, and take it away again")
{
    Device::Location::SetStandIn(nullptr); // The desktop's own, which isn't started here.
    auto& desktop = Device::Location::Get();
    Developers::CheatMenu::Show();
    Step(2);
    Stage::Node* row = nullptr;
    auto const elements = FindNode("CheatMenu")->FindDeep("Elements");
    // The row is found by its title, so its place in the menu doesn't matter.
    for (int i = 0; i < int(elements->ChildCount()); ++i) {
        if (elements->Child(i)->FindDeep("Title")->GetComponent<Stage::Label>()->Text() == "Position")
            row = elements->Child(i);
    }
    REQUIRE(row);
    auto const set = [&](std::string const& text) {
        row->GetComponentInChildren<Stage::InputField>()->SetText(text);
        row->GetComponentInChildren<Stage::Button>()->OnClick();
    };

    set("59.5, -18.25");
    Follow();
    REQUIRE(WaitUntil([&] { return Service.HasLocation(); }));
    // The text gives the latitude first, the vector the longitude, and the minus sign has to
    // survive.
    CHECK(Service.CurrentLocation().LocationVector == Stage::Vec2{-18.25f, 59.5f});
    set("59,5 18,25");
    CHECK(Sees("A position is written"));
    // Decimal commas are refused with a message, and the position set before stays.
    CHECK(desktop.LastFix()->Longitude == -18.25);

    Service.Unregister(this);
    set("");
    // An empty text takes the position away again.
    CHECK_FALSE(desktop.LastFix());
    Device::Location::Reset();
    // Puts the fixture's own receiver back, which the start of the test had replaced.
    Device::Location::SetStandIn(&Receiver);
}
