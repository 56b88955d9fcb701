/*
 * Starts the features one after another from a constant table and measures how long they take.
 * StartServices goes through the table from top to bottom and hands the same Startup to each
 * function, so the place in the table decides what a feature finds ready. The times end up in a
 * single line of the log once all have started.
 */
#include "App/ServiceList.h"

#include <chrono>

#include "Core/Format.h"
#include "Core/Log.h"
#include "Lark/Account/Start.h"
#include "Lark/Achievements/Start.h"
#include "Lark/Ads/Start.h"
#include "Lark/Analytics/Start.h"
#include "Lark/Api/Start.h"
#include "Lark/Chat/Start.h"
#include "Lark/Courses/Start.h"
#include "Lark/Developers/Start.h"
#include "Lark/Game/Start.h"
#include "Lark/GameSession/Start.h"
#include "Lark/Handicaps/Start.h"
#include "Lark/Maps/Start.h"
#include "Lark/Media/Start.h"
#include "Lark/Notifications/Start.h"
#include "Lark/Results/Start.h"
#include "Lark/ServerEvents/Start.h"
#include "Lark/Settings/Start.h"
#include "Lark/Setup/Start.h"
#include "Lark/Shell/Start.h"
#include "Lark/Social/Start.h"
#include "Lark/Statistics/Start.h"
#include "Lark/Storage/Start.h"
#include "Lark/WatchLink/Start.h"

namespace Lark::App {

namespace {

// Plain pointers, so that the whole table can be a constant and needs no set-up of its own at
// launch.
struct Step {
    char const* Name; // For the log.
    void (*Start)(Shell::Startup& app);
};

// A feature stands below those whose services it needs.
constexpr Step Steps[] = {
    {"Device", Shell::StartDevice},
    {"Storage", Storage::Start},
    {"Api", Api::Start},
    {"CrashReports", Analytics::StartCrashReports},
    {"Shell", Shell::Start},
    {"Analytics", Analytics::Start},
    {"Settings", Settings::Start},
    {"Developers", Developers::Start}, // Forces privileges before the features see the user.
    {"Prompts", Shell::StartPrompts},
    {"ServerEvents", ServerEvents::Start},
    {"Media", Media::Start},
    {"Game", Game::Start},
    {"Maps", Maps::Start},
    {"Courses", Courses::Start},
    {"Setup", Setup::Start},
    {"GameSession", GameSession::Start},
    {"Handicaps", Handicaps::Start},
    {"Statistics", Statistics::Start},
    {"Results", Results::Start},
    {"Social", Social::Start},
    {"Ads", Ads::Start},
    {"WatchLink", WatchLink::Start},
    {"Achievements", Achievements::Start},
    {"Chat", Chat::Start},
    {"Account", Account::Start}, // Its gates come before the reminder of notifications.
    {"Notifications", Notifications::Start},
    {"Loading", Shell::StartLoading},
};

// Fractions are kept, since StartServices compares the result with 1. The steady clock doesn't
// jump when the time of the device is changed.
double MillisecondsSince(std::chrono::steady_clock::time_point start)
{
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

}

void StartServices(Shell::Startup& app)
{
    auto const start = std::chrono::steady_clock::now();
    std::string slowSteps;
    for (auto const& step : Steps) {
        auto const stepStart = std::chrono::steady_clock::now();
        step.Start(app);
        // Only steps of at least a millisecond are named, which keeps the line short: one of 0.4
        // ms is left out, one of 12 ms is listed. Each entry brings its own leading spaces, so the
        // text can stay empty.
        if (auto const milliseconds = MillisecondsSince(stepStart); milliseconds >= 1)
            slowSteps += Format::Text("  {0} {1:F0} ms", step.Name, milliseconds);
    }
    // The total is measured over the whole loop, so it also holds the steps that aren't listed and
    // can exceed their sum.
    Log::Info(Format::Text("The services have started in {0:F0} ms{1}", MillisecondsSince(start), slowSteps));
}

}
