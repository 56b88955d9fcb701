/*
 * Registers the map's services and the removal of its markers with the startup, and adds a
 * developer's entry that simulates a position. What is typed there goes through ParsePosition to
 * the device's location; text that is neither a position nor blank gives an error message instead.
 */
#include "Lark/Maps/Start.h"

#include <algorithm>
#include <cmath>
#include <locale>
#include <optional>
#include <sstream>
#include <string>

#include "Core/Text.h"
#include "Device/Location.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/Maps/Screens/CustomMarkerSystem.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Lark/Maps/Services/TileService.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::Maps {

namespace {

constexpr int64_t MaxTileCacheBytes = 128 << 20; // A course takes some 10 MB.

// "59.3293, 18.0686", with or without the comma.
std::optional<Device::LocationFix> ParsePosition(std::string text)
{
    std::ranges::replace(text, ',', ' ');
    std::istringstream numbers(text);
    // The decimal sign has to be a point, whatever locale the program has set.
    numbers.imbue(std::locale::classic());
    Device::LocationFix fix{.HorizontalAccuracy = 5, .VerticalAccuracy = 5};
    std::string rest;
    // Reading a rest succeeds only if something follows the two numbers, which makes the text
    // invalid. So "59,3293 18,0686", with decimal commas, is refused: it has become four numbers.
    if (!(numbers >> fix.Latitude >> fix.Longitude) || numbers >> rest || std::abs(fix.Latitude) > 90
        || std::abs(fix.Longitude) > 180)
        return std::nullopt;
    return fix;
}

void SimulatePosition(std::string const& typed)
{
    auto const position = ParsePosition(typed);
    // Blank text gives no position either, but is passed on as such instead of being reported as
    // an error.
    if (position || Text::Trim(typed).empty())
        Device::Location::Get().Simulate(position);
    else
        Shell::PopupManager::Error("A position is written 59.3293, 18.0686");
}

}

void Start(Shell::Startup& app)
{
    auto const& settings = Services::Need<AppConfig>().PerformanceSettings;
    app.Add<LocationService>(
        Services::Need<Shell::DeviceManager>(), settings.LocationPollRate, settings.LocationStartCheckRate);
    app.Add<TileService>(Services::Need<AppConfig>().CachingSettings.CachePath() + "/tiles", MaxTileCacheBytes);
    app.AddReset(CustomMarkerSystem::RemoveAllMarkers);
    Developers::CheatMenu::AddElement({.Title = "Position",
        .Text = "Latitude, longitude; or empty",
        .Button = "Set",
        .OnClick = SimulatePosition,
        .HasField = true});
}

}
